// Everything around a fight, on a scripted server: saves pictures of the fighters' page, the dialogs, the card and the
// count.
// fight_tour FOLDER [--size=1280x860] [--phone] [--theme=NAME] [--language=de] [--only=WORD] [--me=jolt]
#include "game/fight_training.h"
#include "net/net.h"
#include "support/game_server.h"
#include "support/shots.h"
#include "ui/connect/connection.h"
#include "ui/fight/fighter_picker.h"
#include "ui/fight/pugilox.h"
#include "ui/fight/training.h"
#include "ui/frame/screens.h"
#include "ui/kit/pager.h"
#include "ui/play/game_over.h"
#include "ui/shell/shell.h"

int main(int count, char** words) {
    Shots tour(count, words);
    const std::string me = tour.options.text("me", "jolt");
    Settings->pugilox_intro_seen = true;
    Settings->preferred_fighter = me;
    Settings->fighter_record = {{me, Map{{"games", 41}, {"wins", 27}}}};
    auto& main = tour.open();

    main.shell->go("fighter");
    tour.shoot("page");
    main.shell->rebuild_page();
    if (auto* looks = dynamic_cast<Button*>(main.find("looks"))) looks->press();
    main.pugilox->pick("random");
    main.shell->refresh();
    tour.shoot("page_random");
    main.pugilox->pick(me);
    main.training->open();
    Pager* pager = nullptr;
    main.walk([&pager](Control& control) { return pager = pager ? pager : dynamic_cast<Pager*>(&control), true; });
    for (int page = 0; page < 4 && pager; ++page) {
        pager->go(page);
        tour.shoot(fmt("training_%d", page + 1));
    }
    main.popups->close_all();
    open_fighter_picker(main);
    tour.shoot("picker");
    main.popups->close_all();

    main.training->start_match();
    tour.shoot("card", 1200);
    tour.shoot("card_2", 700);
    tour.shoot("ready", 300);
    tour.shoot("fight", 800);
    tour.wait_until([] { return Game->in_game; });
    for (int i = 0; i < 200 && Game->in_game; ++i) {   // until the player has won two rounds
        Net->local_vs->on_knockdown(FightTraining::CPU);
        tour.advance_ms(200);
    }
    tour.shoot("won", 3000);
    tour.shoot("won_card", 1800);
    main.game_over->leave();

    GameServer server;
    server.join("Bea", "ring");
    server.rooms["ring"] = {.desc = "Fights", .versus = true};
    Settings->h2h_add("Bea", true);
    Settings->h2h_add("Bea", true);
    Settings->h2h_add("Bea", false);
    server.add_profile("Bea", 1640);
    server.act("Bea", "vschar lynx");
    main.connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
    tour.advance_ms(1000);
    Net->match_waiting.emit(true, 75, "Pugilox");
    tour.shoot("waiting");
    Net->match_waiting.emit(false, -1, "Pugilox");
    Net->join_channel("ring");
    tour.shoot("room", 1000);
    main.screens->show_lobby();
    tour.shoot("classic_room");
    server.send_all("pline 0 Game starting in 3");
    tour.shoot("server_card", 900);
    server.act("Bea", "startgame");
    tour.shoot("server_fight", 1500);
    for (int i = 0; i < 2; ++i) server.act("Bea", "vskd");
    tour.advance_ms(1500);
    Palette->apply_theme("Emerald");
    tour.shoot("server_fight_in_green", 100);
    server.send_all("vsround 1 -1 30000");
    tour.shoot("server_fight_paused", 800);
    server.act("Bea", "endgame");
    tour.advance_ms(300);
    server.rooms["cpu"] = {.desc = "Against the CPU", .versus = true, .count = 3, .lines = {"vslobby 2"}};
    server.join("Robot", "cpu");
    server.act("Robot", "vschar dread");
    Net->join_channel("cpu");
    tour.advance_ms(500);
    server.send_all(fmt("cpu %d", 1));
    main.shell->refresh();
    tour.shoot("cpu_room", 500);
    server.act("Robot", "ready 1");
    Net->send_ready(true);
    tour.shoot("cpu_card", 1500);
    tour.shoot("cpu_fight", 3500);
    server.act("Robot", "endgame");
    tour.shoot("cpu_over", 4600);
    main.game_over->leave();
    tour.shoot("cpu_room_again", 500);
    server.rooms["show"] = {.desc = "Others fight", .versus = true};
    for (const char* nick : {"Cid", "Dan"}) server.join(nick, "show");
    server.act("Cid", "vschar vex");
    server.act("Dan", "vschar bulwark");
    server.act("Cid", "startgame");
    server.act("Cid", "vsmeter 70");
    Net->join_channel("show");
    tour.advance_ms(1500);
    server.act("Dan", "vskd");
    tour.shoot("watching", 450);
    tour.shoot("watching_on", 700);
}
