// Goes through the zodiac trials, or a journey, without a display and saves pictures to look at:
// trial_shots FOLDER [intro|map|god|fight|won|lost|ending|pantheon|journey …] [--size=1280x860] [--phone] [--pad]
//     [--theme=NAME] [--language=de] [--stage=3] [--cleared=5] [--at=3,8]
// Without names: all of them. at: the seconds of each scene at which pictures are taken.
#include "game/game.h"
#include "game/zodiac.h"
#include "support/shots.h"
#include "ui/frame/screens.h"
#include "ui/solo/solo_start.h"
#include "ui/trials/zodiac_trials.h"

int main(int count, char** words) {
    Shots shots(count, words);
    const bool pad = shots.options.has("pad");
    const int stage = int(shots.options.number("stage", -1)), cleared = int(shots.options.number("cleared", 5));
    Settings->pantheon_best = 95;
    auto& main = shots.open();
    const auto press_until_fight = [&] {
        for (int presses = 0; presses < 20 && !Game->in_game; ++presses) {
            shots.advance_ms(500);
            shots.press(Key::space);
        }
    };
    for (const std::string& name : shots.words("intro map god fight won lost ending pantheon journey")) {
        const bool all = name == "ending" || name == "pantheon";
        Settings->zodiac_cleared = all ? Zodiac::GODS : cleared;
        Settings->zodiac_intro_seen = name != "intro";
        Game->round_seed = 7;
        if (name == "journey") main.solo->start("journey");
        else main.trials->start();
        shots.advance_ms(500);
        if (pad) shots.press("ui_down");
        if (pad && name == "map") shots.press("ui_up");
        if (name == "god" || name == "fight" || name == "won" || name == "lost" || name == "pantheon") {
            const int at_first = std::min(Settings->zodiac_cleared, Zodiac::GODS - 1);
            for (int target = name == "pantheon" ? Zodiac::PANTHEON
                            : stage < 0          ? at_first
                                                 : stage,
                     at = at_first;
                at != target; at += at < target ? 1 : -1)
                shots.press(at < target ? "ui_up" : "ui_down");
            shots.press("ui_accept");
            shots.frame();
        }
        if (name == "ending") {
            for (int i = 0; i < 2; ++i) shots.press("ui_up");
            shots.press("ui_accept");
        }
        if (name == "fight" || name == "won" || name == "lost" || name == "pantheon") press_until_fight();
        if (name == "fight" || name == "pantheon") {
            Game->autopilot.take_over();
            shots.advance_ms(name == "fight" ? 0 : 10'000);
        }
        if (name == "won" || name == "lost" || name == "pantheon") Game->end_game(name == "won");
        shots.shoot_at(name, "3");
        main.screens->show_front();
        Game->autopilot.on = false;
        shots.advance_ms(200);
    }
}
