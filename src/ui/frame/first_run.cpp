#include "ui/frame/first_run.h"
#include "core/i18n.h"
#include "core/maker.h"
#include "core/palette.h"
#include "core/settings.h"
#include "core/web_lite.h"
#include "game/game.h"
#include "platform/system/system.h"
#include "ui/fight/pugilox.h"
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
#include "ui/solo/solo_start.h"

// The challenge that the page's address names: ?ch=CODE&by=NAME&map=MAP.
static std::optional<Challenge> challenge_of_page() {
    const auto parameter = [](const char* name) { return call_page("zvParameter", {name}).text(); };
    std::string code = parameter("ch");
    if (code.empty()) code = parameter("sprint");
    return SoloChallenge::parse(code, parameter("by"), parameter("map"));
}

void FirstRun::offer() {
    // A link or a switch leads elsewhere, so the greeting waits for the next start
    if (!ServerLinks::plain_start()) return;
    if (const auto challenge = challenge_of_page()) {
        later(this, [this, challenge] { start_solo_challenge(*challenge); });
        return;
    }
    const bool newcomer = awaits_guide();
    const bool knows_news = newcomer || Settings->whatsnew_seen == WHATS_NEW_ID;   // news mean nothing to a newcomer
    if (Settings->whatsnew_seen != WHATS_NEW_ID) {
        Settings->whatsnew_seen = WHATS_NEW_ID;
        Settings->save_settings();
    }
    if (newcomer) later(this, [this] { show_tutorial(true); });
    else if (!knows_news) later(this, [this] { show_whats_new(); });
    else _main.nudges->at_start();
}

// ---- A newcomer

// After Escape the guide comes back at the next start, unless the player has played a game by then
bool FirstRun::awaits_guide() {
    const bool has_played = Settings->solo_games > 0 || Settings->playtime["online"].integer() > 0;
    return !Settings->tutorial_seen && !has_played;
}

void FirstRun::show_tutorial(bool first) {
    first = first && !Settings->tutorial_seen;
    auto& guide = _main.popups->open<Tutorial>(Layer::PREVIEW, first);
    const auto learn = [this, first] {
        if (first) _seen();
        later(this, [this, first] { first ? _teach() : _main.lessons->start(); });   // by then the guide has closed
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
void FirstRun::_teach() { _main.lessons->start({this, &FirstRun::_play}); }
// Starts a first match after the last lesson: an easy fight against the CPU, which needs no server and no name. The
// fight's opening film is left for the next fight.
void FirstRun::_play() {
    constexpr int EASY = 1;
    if (!WebLite::has("pugilox")) return _main.solo->start_cpu_game({.bots = 1});
    _main.pugilox->film_waits = true;
    _main.training->start_match(EASY);
    _main.pugilox->film_waits = false;
}

// ---- News and challenges

void FirstRun::show_whats_new() {
    Dialog& dialog = _main.popups->make_dialog("WHAT'S NEW", Palette->NEON_MAGENTA);
    std::string notes(WHATS_NEW_BODY);
    if (!site_host().empty()) notes += WHATS_NEW_MORE;
    auto& body = dialog.content().add<RichText>(LanguageStore::wrap_emoji({std::move(notes)}),
        Ink{.size = is_phone() ? 17.f : 15.f, .color = Palette->TEXT_BRIGHT});
    body.set_overflow(Overflow::wrap);
    dialog.set_width(360);
    dialog.button("Got it", Palette->NEON_CYAN).pressed.connect(&dialog, [&dialog] { dialog.remove(); });
}

void FirstRun::start_solo_challenge(const Challenge& challenge) {
    if (!challenge) return;
    Game->challenge.answer(challenge);
    _main.solo->start(challenge.mode, true);
    if (!Game->challenge.answered())
        return _main.toasts->notice(
            "🗺", tr("This version lacks the map of that challenge: %s", challenge.map), Palette->NEON_ORANGE);
    const std::string goal = SoloChallenge::score_text(challenge.mode, challenge.score);
    _main.toasts->notice("🏁", challenge.by.empty() ? tr("Beat this: %s", goal) : tr("Beat %s: %s", challenge.by, goal),
        Palette->NEON_YELLOW);
}
