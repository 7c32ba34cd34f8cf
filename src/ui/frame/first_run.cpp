#include "ui/frame/first_run.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"
#include "platform/system/system.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/toasts.h"
#include "ui/frame/whats_new.h"
#include "ui/kit/popups.h"
#include "ui/solo/solo_start.h"

FirstRun::FirstRun(MainScreen& main) : _main(main) {}

// The challenge that the page's address names: ?ch=CODE&by=NAME&map=MAP.
static std::optional<Challenge> challenge_of_page() {
    const auto parameter = [](const char* name) { return call_page("zvParameter", {name}).text(); };
    std::string code = parameter("ch");
    if (code.empty()) code = parameter("sprint");
    return SoloChallenge::parse(code, parameter("by"), parameter("map"));
}

void FirstRun::offer() {
    if (const auto challenge = challenge_of_page()) {
        later(this, [this, challenge] { start_solo_challenge(*challenge); });
        return;
    }
    const bool is_new_player = Settings->whatsnew_seen.empty() && !Settings->tutorial_seen;
    if (Settings->whatsnew_seen == WHATS_NEW_ID) return;
    Settings->whatsnew_seen = WHATS_NEW_ID;
    Settings->save_settings();
    if (!is_new_player) later(this, [this] { show_whats_new(); });   // who starts for the first time knows no older version
}

void FirstRun::show_whats_new() {
    Dialog& dialog = _main.popups->make_dialog("WHAT'S NEW", Palette->NEON_MAGENTA);
    auto& body = dialog.content().add<RichText>(LanguageStore::wrap_emoji({std::string(WHATS_NEW_BODY)}), Ink{.size = is_phone() ? 17.f : 15.f, .color = Palette->TEXT_BRIGHT});
    body.set_overflow(Overflow::wrap);
    body.set_min_size({360, 0});
    dialog.button("Got it", Palette->NEON_CYAN).pressed.connect(&dialog, [&dialog] { dialog.remove(); });
}

void FirstRun::start_solo_challenge(const Challenge& challenge) {
    if (!challenge) return;
    Game->solo_challenge = challenge;
    _main.solo->start(challenge.mode, true);
    if (!Game->solo_challenge) return _main.toasts->notice("🗺", tr("This version lacks the map of that challenge: %s", challenge.map), Palette->NEON_ORANGE);
    const std::string goal = SoloChallenge::score_text(challenge.mode, challenge.score);
    _main.toasts->notice("🏁", challenge.by.empty() ? tr("Beat this: %s", goal) : tr("Beat %s: %s", challenge.by, goal), Palette->NEON_YELLOW);
}
