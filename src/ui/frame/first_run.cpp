#include "ui/frame/first_run.h"
#include "base/random.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "core/url_scheme.h"
#include "core/web_lite.h"
#include "game/fighters.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include "ui/fight/training.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/server_links.h"
#include "ui/frame/toasts.h"
#include "ui/frame/whats_new.h"
#include "ui/help/nudges.h"
#include "ui/help/tutorial.h"
#include "ui/help/tutorial_practice.h"
#include "ui/kit/layers.h"
#include "ui/kit/popups.h"
#include "ui/people/name_prompts.h"
#include "ui/people/people.h"
#include "ui/shell/shell.h"
#include "ui/solo/solo_start.h"

static constexpr int CPU_LOBBY = 2;   // as the server counts its kinds

FirstRun::FirstRun(MainScreen& main) : _main(main) {
    Net->vs_lobby_changed.connect(this, [this](int kind) {
        if (kind != CPU_LOBBY || !std::exchange(_first_fight, false)) return;
        const std::vector<std::string>& roster = Fighters::roster();
        if (Settings->preferred_fighter.empty() && !Settings->fighter_random && !roster.empty())
            Net->send_vs_char(roster[size_t(Random().range(0, int(roster.size()) - 1))]);
        _main.popups->after_dialogs(this, [] { Net->send_ready(true); });   // the server's greeting is read first
    });
    Net->disconnected.connect(this, [this] { _first_fight = false; });
}

// The challenge that the page's address names: ?ch=CODE&by=NAME&map=MAP.
static std::optional<Challenge> challenge_of_page() {
    const auto parameter = [](const char* name) { return call_page("zvParameter", {name}).text(); };
    std::string code = parameter("ch");
    if (code.empty()) code = parameter("sprint");
    return SoloChallenge::parse(code, parameter("by"), parameter("map"));
}

void FirstRun::offer() {
    // Friends wait there; the next start greets
    if (argument("--join") || !UrlScheme::find_in_args(arguments).empty()) return;
    if (const auto challenge = challenge_of_page()) {
        later(this, [this, challenge] { start_solo_challenge(*challenge); });
        return;
    }
    // Who starts for the first time knows no older version
    const bool knows_news = !Settings->tutorial_seen || Settings->whatsnew_seen == WHATS_NEW_ID;
    if (Settings->whatsnew_seen != WHATS_NEW_ID) {
        Settings->whatsnew_seen = WHATS_NEW_ID;
        Settings->save_settings();
    }
    if (!Settings->tutorial_seen) later(this, [this] { show_tutorial(true); });
    else if (!knows_news) later(this, [this] { show_whats_new(); });
    else _main.nudges->at_start();
}

// ---- A newcomer

void FirstRun::show_tutorial(bool first) {
    first = first && !Settings->tutorial_seen;
    auto& guide = _main.popups->open<Tutorial>(Layer::PREVIEW, first);
    const auto learn = [this, first] {
        if (first) _seen();
        later(this, [this, first] { first ? _teach() : _main.lessons->start(); });   // the guide has gone then
    };
    guide.practice_requested.connect(this, learn);
    if (!first) return;
    guide.finished.connect(this, learn);
    guide.skipped.connect(this, [this] {
        _seen();
        _main.toasts->notice(
            "💡", tr("How to play and the interactive lessons are in Settings any time."), Palette->NEON_CYAN);
    });
}
void FirstRun::_seen() {
    Settings->tutorial_seen = true;
    Settings->save_settings();
}
void FirstRun::_teach() {
    _main.lessons->start({this, [this] {
                              _main.people->name_prompts->welcome();
                              _main.popups->after_dialogs(this, [this] { _offer_first_match(); });
                          }});
}

void FirstRun::_offer_first_match() {
    Dialog& dialog = _main.popups->make_dialog("YOUR FIRST MATCH", Palette->NEON_CYAN);
    // All of it fits on a phone that lies flat
    dialog.content().set_min_size({std::min(560.f, scene.size().x - 72), 0});
    add_wrapped(dialog.content(), "You know the moves. Try them on an opponent:", {.color = Palette->TEXT_BRIGHT})
        .set_align(Align::center);
    const auto add = [&dialog](Text text, Color color, Text about, Fn play) {
        neon_button(dialog.content(), std::move(text), color)
            .pressed.connect(&dialog, [&dialog, play = std::move(play)] {
                dialog.remove();
                play();
            });
        if (!about.shown.empty()) add_wrapped(dialog.content(), std::move(about), small_ink()).set_align(Align::center);
    };
    if (WebLite::has("pugilox"))
        add("PUGILOX vs CPU  ·  EASY", Palette->NEON_MAGENTA,
            "One on one with fighters and health bars. The CPU is always there.", [this] { _fight(); });
    else
        add("PLAY THE CPU", Palette->NEON_MAGENTA, "A classic room where the CPU is always there.",
            [this] { _main.shell->play("BOT"); });
    add("QUICK MATCH", Palette->NEON_CYAN, "The busiest room with someone waiting - or a CPU if nobody comes.",
        [this] { _main.shell->quick_match(); });
    add("LATER - PLAY SOLO", Palette->TEXT_DIM, {}, [this] { _main.solo->open(); });
}
void FirstRun::_fight() {
    constexpr int EASY = 1;
    if (_main.links->home_server().host.empty()) return _main.training->start_match(EASY);
    Settings->vs_bot_diff = EASY;
    Settings->save_settings();
    _first_fight = true;
    _main.shell->play("PugiloxBot");
}

// ---- News and challenges

void FirstRun::show_whats_new() {
    Dialog& dialog = _main.popups->make_dialog("WHAT'S NEW", Palette->NEON_MAGENTA);
    auto& body = dialog.content().add<RichText>(LanguageStore::wrap_emoji({std::string(WHATS_NEW_BODY)}),
        Ink{.size = is_phone() ? 17.f : 15.f, .color = Palette->TEXT_BRIGHT});
    body.set_overflow(Overflow::wrap);
    body.set_min_size({360, 0});
    dialog.button("Got it", Palette->NEON_CYAN).pressed.connect(&dialog, [&dialog] { dialog.remove(); });
}

void FirstRun::start_solo_challenge(const Challenge& challenge) {
    if (!challenge) return;
    Game->solo_challenge = challenge;
    _main.solo->start(challenge.mode, true);
    if (!Game->solo_challenge)
        return _main.toasts->notice(
            "🗺", tr("This version lacks the map of that challenge: %s", challenge.map), Palette->NEON_ORANGE);
    const std::string goal = SoloChallenge::score_text(challenge.mode, challenge.score);
    _main.toasts->notice("🏁", challenge.by.empty() ? tr("Beat this: %s", goal) : tr("Beat %s: %s", challenge.by, goal),
        Palette->NEON_YELLOW);
}
