// Plays a whole match against the CPU, from the fighters' page to the rematch, and saves a picture of each of its
// moments:
// match_shots FOLDER [--me=anvil] [--cpu=lynx] [--arena=random] [--lose] and the options in support/shots.h
#include "game/fight_training.h"
#include "support/shots.h"
#include "ui/fight/training.h"
#include "ui/play/game_over.h"
#include "ui/shell/shell.h"

int main(int count, char** words) {
    Shots shots(count, words);
    const CommandLine& options = shots.options;
    const bool loses = options.has("lose");
    Settings->pugilox_intro_seen = true;
    auto& main = shots.open();
    main.shell->go("fighter");
    shots.shoot("page");
    main.training->start({.cpu = FightTraining::fights,
        .endless = false,
        .fighter = options.text("me", "anvil"),
        .cpu_fighter = options.text("cpu", "lynx"),
        .arena = options.text("arena", "random")});
    shots.shoot("card", 1500);
    shots.shoot("ready", 700);
    shots.advance_ms(900);
    shots.shoot("fight", 500);
    for (const std::string round : {"1", "2"}) {   // the first Super hurts, the second decides; or our well is full
        for (const int health : {100, 15}) {
            shots.advance_ms(4100);
            Net->vs_hp[loses ? 1 : 2] = health;
            Game->tricks.meter_changed.emit(Game->tricks.meter = 1);
            if (health == 100) shots.shoot("meter_" + round, 300);
            loses ? Net->local_vs->on_knockdown(1) : shots.press("vs_super");
            shots.shoot(round + (health == 100 ? "_hit" : "_ko"), 950);
        }
        shots.shoot(round + "_ko_2", 500);
        shots.shoot(round + "_over", 1200);
        shots.shoot(round + "_next", 2400);
    }
    shots.shoot("result", 2500);
    main.game_over->play_again();
    shots.shoot("again", 1500);
    main.game_over->leave();
    shots.shoot("left", 900);
}
