#include "ui/help/nudges.h"
#include "base/encoding.h"
#include "core/maker.h"
#include "core/palette.h"
#include "core/settings.h"
#include "core/themes.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/server_links.h"
#include "ui/frame/toasts.h"
#include "ui/help/tips.h"
#include "ui/kit/popups.h"
#include <ctime>

namespace {

struct Task {
    std::string_view achievement;
    const char* text;
};
constexpr Task THEME_TASKS[] = {
    {"cipher_decrypt", "Clear 2,000 lines in solo play"},
    {"daily_first", "Submit a Daily Puzzle score"},
    {"zodiac_ascended", "Defeat the twelve Star Gods in the Zodiac Trials"},
    {"net_overclock", "Play a game of Zarerivor online"},
    {"net_orbit", "Play a game of Orbit online"},
    {"net_pugilox3", "Fight 3 Pugilox matches online"},
    {"palisar_expert", "Win the Palisar finale on EXPERT"},
};
const Task* task_of(std::string_view theme) {
    for (const auto& [name, achievement] : ACHV_THEMES)
        for (const Task& task : THEME_TASKS)
            if (name == theme && task.achievement == achievement) return &task;
    return nullptr;
}

constexpr const char* MESSAGE = "I'm playing Zelvarin, a free online block-battle game. Come play!";
std::string trailer() { return maker_value("trailer"); }
std::string share_text() {
    return MESSAGE + (trailer().empty() ? "" : " Trailer: " + trailer()) + "  Play free: " + site_url("/");
}

struct ShareWay {
    const char *name, *picture;
    Color color;
    std::string address;
};
std::vector<ShareWay> share_ways() {
    const std::string site = to_url(site_url("/")), message = to_url(MESSAGE);
    return {{"Facebook", "facebook", {0.094f, 0.467f, 0.949f}, "https://www.facebook.com/sharer/sharer.php?u=" + site},
        {"X", "x", {0.82f, 0.851f, 0.914f}, "https://x.com/intent/tweet?text=" + message + "&url=" + site},
        {"Reddit", "reddit", {1, 0.271f, 0}, "https://www.reddit.com/submit?url=" + site + "&title=" + message}};
}

}

Nudges::Nudges(MainScreen& main) : _main(main) {}

bool Nudges::can_share() { return !site_host().empty(); }

// Shows a hint, or asks the player to tell others of the game. If both are switched on, they take turns.
void Nudges::at_start() {
    const bool shares = can_share() && !Settings->share_prompt_dismissed;
    if (shares && !(Settings->tips_startup && Settings->startup_flip)) {
        Settings->startup_flip = true;
        Settings->save_settings();
        later(this, [this] { show_share_prompt(); });
    } else if (Settings->tips_startup) {
        if (shares) {
            Settings->startup_flip = false;
            Settings->save_settings();
        }
        _main.tips->show_at_start();
    }
}

// ---- Themes that wait

std::vector<std::string> Nudges::theme_reminder_pool() {
    std::vector<std::string> pool;
    for (const std::string& theme : Palette->theme_names())
        if (const Task* task = task_of(theme);
            task && Palette->theme_locked(theme)
            && (task->achievement != "palisar_expert" || Settings->episode_stars.size() > 0))
            pool.push_back(theme);
    return pool;
}
std::string Nudges::theme_reminder_due(int today) {
    std::string theme;
    const bool first = Settings->theme_nudge_day <= 0;   // the first time only notes the day to count from
    if (!first) {
        const std::vector<std::string> pool = theme_reminder_pool();
        if (today - Settings->theme_nudge_day < THEME_NUDGE_DAYS || pool.empty()) return {};
        const size_t next = size_t(std::max(0, Settings->theme_nudge_next)) % pool.size();
        theme = pool[next];
        Settings->theme_nudge_next = int(next) + 1;
    }
    Settings->theme_nudge_day = today;
    Settings->save_settings();
    return theme;
}
std::string Nudges::theme_reminder_text(const std::string& theme) {
    const Task* const task = task_of(theme);
    return tr("Free theme waiting: %s.", theme) + " " + tr("%s to unlock it.", task ? tr(task->text) : "");
}
bool Nudges::remind_of_theme(MainScreen& main) {
    if (!ServerLinks::plain_start()) return false;
    const std::string theme = theme_reminder_due(int(std::time(nullptr) / 86400));
    if (theme.empty()) return false;
    main.toasts->notice("🎨", theme_reminder_text(theme), Palette->NEON_YELLOW, "theme_hint", {{"theme", theme}});
    return true;
}

// ---- To tell others

void Nudges::show_share_prompt() {
    const bool tight = scene.size().y < 560;
    Dialog& dialog = _main.popups->make_dialog("ENJOYING ZELVARIN?", Palette->NEON_CYAN);
    Column& to = dialog.content();
    auto& banner = to.add<Panel>(Box{.fill = Palette->BG_DEEP, .radius = 8});
    banner.set_min_size({0, phone_or(96, 150)});
    banner.set_clip(true);
    auto& backdrop = banner.add<PictureBox>(load_picture("assets/images/backdrop.jpg"), Fit::cover);
    backdrop.set_own_tint({0.5f, 0.5f, 0.5f});
    banner.add<PictureBox>(load_picture("assets/images/logo.png")).set_margin(8);
    add_wrapped(to,
        is_phone()
            ? Text("Having fun? Share Zelvarin with a friend — or watch the trailer:")
            : Text(
                  "Having fun? The best way to help Zelvarin grow is to share it with a friend. Watch the trailer, or post it and bring someone new into the game:"),
        {.size = tight ? 14.f : 15.f, .color = Palette->TEXT_BRIGHT});
    Control& links = is_phone() || tight ? static_cast<Control&>(to.add<ButtonRow>()) : to;
    if (!trailer().empty())
        neon_button(links, "Watch the trailer", Palette->NEON_MAGENTA).pressed.connect(&dialog, [] {
            open_url(trailer());
        });
    auto& grid = to.add<Grid>(2, Vec2{10, 10});
    fit_to_window(dialog, [&dialog, &banner, &grid] {
        const bool low = scene.size().y < 560;
        dialog.set_width(low ? 660 : phone_or(400, 460));
        banner.set_visible(!low);
        grid.set_columns(low ? 4 : scene.size().x < 320 ? 1 : 2);   // 1: with the largest texts
    });
    const auto add = [&grid](const char* name, const char* picture, Color color) -> Button& {
        Button& button = neon_button(grid, std::string(name), color);
        const auto draw_sign = [sign = load_picture(fmt("assets/images/social/%s.png", picture))](
                                   Canvas& c, Rect at, Color ink) { c.picture(sign, at, ink); };
        button.set_sign(draw_sign, {22, 22});
        button.expand();
        return button;
    };
    for (const ShareWay& way : share_ways())
        add(way.name, way.picture, way.color).pressed.connect(&dialog, [&dialog, address = way.address] {
            open_url(address);
            dialog.remove();
        });
    Button& chat = add("Discord", "discord", {0.345f, 0.396f, 0.949f});
    chat.pressed.connect(&dialog, [&chat] {
        set_clipboard(share_text());
        open_url("https://discord.com/channels/@me");
        chat.set_text("Copied — paste it");
    });
    Button& copy = neon_button(links, "Copy link", Palette->NEON_CYAN);
    copy.pressed.connect(&dialog, [&copy] {
        set_clipboard(share_text());
        copy.set_text("Copied!");
    });
    auto& no_more = to.add<CheckBox>("Don't show this again");
    no_more.set_overflow(Overflow::wrap);
    no_more.toggled.connect(&dialog, [](bool on) {
        Settings->share_prompt_dismissed = on;
        Settings->save_settings();
    });
    dialog.button("Maybe later", Palette->NEON_MAGENTA).pressed.connect(&dialog, &Popup::dismiss);
}
