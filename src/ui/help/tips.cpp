#include "ui/help/tips.h"
#include "core/palette.h"
#include "core/settings.h"
#include "core/web_lite.h"
#include "platform/system/system.h"
#include "ui/frame/main_screen.h"
#include "ui/help/hints.h"
#include "ui/kit/popups.h"

namespace {

struct Path {
    std::string_view topic, shell, classic;
};
constexpr Path PATHS[] = {
    {"theme", "Settings → APPEARANCE → Theme", "Settings → Display → Theme"},
    {"key bindings", "Settings → CONTROLS → KEYBOARD", "Settings → Controls"},
    {"special targeting", "Settings → GAMEPLAY → Special targeting", "Settings → Gameplay → Special targeting"},
    {"emote wheel", "Settings → CHAT → Emote wheel", "Settings → Chat → Emote wheel"},
    {"language", "Settings → APPEARANCE → Language", "Settings → Display → Language"},
    {"landing-preview tint", "Settings → GRAPHICS → Ghost colour", "Settings → Effects → Ghost color"},
    {"graphics quality", "Settings → GRAPHICS → Quality", "Settings → Effects → Graphics quality"},
    {"touch schemes", "Settings → CONTROLS → Touch controls", "Settings → Controls → Touch controls"},
};
std::string filled(std::string_view what, const Tips::Context& now) {
    for (const Path& path : PATHS)
        if (path.topic == what) return std::string(now.shell ? path.shell : path.classic);
    return now.key(what);
}
bool fits(const Hint& hint, const Tips::Context& now) {
    for (const std::string& word : split(hint.when, ' '))
        if ((word == "keyboard" && now.touch) || (word == "touch" && !now.touch) || (word == "gamepad" && !now.pad)
            || (word == "shell" && !now.shell) || (word == "classic" && now.shell))
            return false;
    if (!WebLite::on()) return true;
    constexpr std::string_view LEFT_OUT[] = {
        "Pugilox", "Zodiac", "Journey", "Orbit", "Zarerivor", "Cracktro", "2 PLAYERS", "Super"};
    return std::none_of(std::begin(LEFT_OUT), std::end(LEFT_OUT),
        [&hint](std::string_view word) { return hint.text.find(word) != hint.text.npos; });
}

}

std::vector<Markup> Tips::build(const Context& now) {
    std::vector<Markup> all;
    for (const Hint& hint : HINTS)
        if (fits(hint, now))
            all.push_back(Markup{tr(hint.text, filled(hint.fill[0], now), filled(hint.fill[1], now),
                filled(hint.fill[2], now), filled(hint.fill[3], now))});
    return all;
}

Tips::Tips(MainScreen& main) : _main(main) {}

void Tips::show_at_start() {
    constexpr int AFTER_START_MS = 900;
    after_ms(this, AFTER_START_MS, [this] {
        if (Settings->tips_startup && !_main.popups->any_open() && !scene.modal()) show();
    });
}

void Tips::show() {
    const auto press = [](std::string_view action) {   // the pad's button for the action, if there is one, else the key
        const std::string pad = pads.count() > 0 ? Settings->pad_input_for(action) : "";
        return rich("[b]%s[/b]", pad.empty() ? key_name(Settings->keycode_for(action)) : Settings->pad_name(pad)).code;
    };
    const std::vector<Markup> hints =
        build({.touch = is_phone(), .pad = pads.count() > 0, .shell = Settings->shell_ui, .key = press});
    const int count = int(hints.size());
    Dialog& dialog = _main.popups->make_dialog("DID YOU KNOW?", Palette->NEON_YELLOW);
    auto& number = dialog.content().add<Label>(Text(), quiet_ink());
    number.set_align(Align::center);
    auto& text = dialog.content().add<RichText>(Markup(), Ink{.size = phone_or(18, 16), .color = Palette->TEXT_BRIGHT});
    text.set_overflow(Overflow::wrap);
    fit_to_window(dialog, [&dialog, &text] {
        const bool low = scene.size().y < 560;   // a low window gets a wider dialog, so that all of it fits
        dialog.set_width(low ? 660 : phone_or(400, 440));
        text.set_min_size({0, low ? 72 : phone_or(140, 110)});   // so that the buttons stay where they are
    });
    const auto show = [hints, count, &number, &text](int hint) {
        const int at = (hint % count + count) % count;
        number.set_text(tr("Hint %d of %d", at + 1, count));
        text.set_markup(hints[size_t(at)]);
        Settings->tip_next = (at + 1) % count;
        Settings->save_settings();
    };
    show(Settings->tip_next);
    auto& ways = dialog.content().add<ButtonRow>();
    ways.button("◀ Back", Palette->NEON_MAGENTA).pressed.connect(&dialog, [show] { show(Settings->tip_next - 2); });
    Button& next = ways.button("Next hint ▶", Palette->NEON_CYAN, true);
    next.pressed.connect(&dialog, [show] { show(Settings->tip_next); });
    auto& at_start = dialog.content().add<CheckBox>("Show a hint when Zelvarin starts");
    at_start.set_overflow(Overflow::wrap);
    at_start.set_on(Settings->tips_startup);
    at_start.toggled.connect(&dialog, [](bool on) {
        Settings->tips_startup = on;
        Settings->save_settings();
    });
    dialog.button("Got it", Palette->NEON_YELLOW).pressed.connect(&dialog, &Popup::dismiss);
    after_frames(&next, 1, [&next] { next.take_focus(); });
}
