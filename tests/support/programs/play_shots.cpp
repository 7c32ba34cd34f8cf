// Plays a round alone without a display and saves pictures to look at:
// play_shots FOLDER [SECOND…] [--size=1280x860] [--phone] [--theme=NAME] [--language=de] [--cpu=5] [--solo=marathon]
//     [--online] [--still] [--drop] [--orbit] [--watch] [--keys] [--wheel] [--over=won|lost] [--raid] [--frame=stone]
//     [--specials=18]
// A CPU player steers our well. still: nobody plays. drop: every piece falls where it is, until we are out. online: in
// a room of our own host, with chat. watch: only the others' fields. keys: the card of a pause. wheel: quick messages.
// over: the end of the round. raid: seat 7 is the boss. specials: how many are held. orbit: with its balls.
#include "game/game.h"
#include "net/net_server.h"
#include "support/shots.h"
#include "ui/frame/screens.h"
#include "ui/play/game_view.h"
#include "ui/play/ingame_chat.h"

int main(int count, char** words) {
    Shots shots(count, words);
    const CommandLine& options = shots.options;
    const bool drop = options.has("drop"), still = options.has("still") || drop;
    Settings->cos_frame = options.text("frame", "none");
    auto& main = shots.open();
    Game->round_seed = 7;
    NetServer server;
    if (options.has("online") && server.start(0, "127.0.0.1")) {
        Net->connect_to_server("127.0.0.1", server.port(), "Nova", "", Protocol::MODE_ZELVARIN);
        shots.wait_until([] { return Net->our_slot > 0; });
        Net->send_startgame(true);
        shots.wait_until([] { return Game->playing; });
        main.ingame_chat->game_chat(IngameChat::gmsg_markup(2, "KITE", "good luck everybody :fire:"));
        main.ingame_chat->set_open(true);
    } else {
        const std::string solo = options.text("solo");
        Game->solo_orbit = options.has("orbit");
        Game->start_local_game({.bots = int(options.number("cpu", 5)), .mode = solo});
    }
    if (options.has("raid")) {
        Net->raid_active = true;
        Net->raid_hull = 700, Net->raid_hull_max = 1000;
        Net->players[RAID_BOSS].nick = "OVERSEER";
        Game->ensure_opp(RAID_BOSS);
        Net->raid_state.emit(700, 1000, 1, 0, 0, 0, 0);
    }
    for (int i = 0; i < int(options.number("specials", 0)); ++i)
        Game->inventory.push_back(Protocol::FIRST_SPECIAL + i % 16);
    main.screens->show_game();
    if (!still) Game->autopilot.take_over();
    int passed = 0;
    for (const std::string& second : shots.words("3 20")) {
        for (; passed < std::stoi(second) * 20; ++passed) {
            if (drop) Game->hard_drop();
            if (!still && passed % 40 == 39) shots.press("special_fire");
            shots.advance_ms(50);
        }
        if (options.has("watch")) main.game_view->show_only_others(true);
        if (options.has("keys")) main.game_view->open_key_card();
        if (options.has("over")) Game->end_game(options.text("over") == "won");
        if (options.has("wheel")) main.ingame_chat->open_wheel(options.has("pad"));
        shots.shoot(fmt("play_%03d", std::stoi(second)), 1000);
    }
}
