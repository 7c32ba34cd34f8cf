// The arcade shell's roads from a cold start, by keys, pad, mouse and fingers alone.
#include "game/game.h"
#include "net/net.h"
#include "support/by_input.h"
#include "support/game_server.h"

struct ShellRoads : ByInput {
    GameServer server;

    ShellRoads() {
        for (const char* room : {"Pure", "Cookies", "Sniper"}) server.rooms[room] = {.desc = room, .pri = 1};
        for (const char* nick : {"Bob", "Cid"}) server.join(nick, "Pure");
        for (const char* nick : {"Dee", "Eve"}) server.join(nick, "Sniper");
        shell = true;
        first_start();
    }
    void dial() {
        choose("line");
        write(*dynamic_cast<TextField*>(thing("address")), fmt("127.0.0.1:%d", server.port()));
        choose("mode");
        choose("Zelvarin");
        choose("connect");
        choose("PLAY AS PLAYER");
        ASSERT_TRUE(wait_until([] { return Net->in_room() && !Net->channels.empty(); }));
    }
    void quick_match() {
        dial();
        for (int steps = 0; steps < 4 && !thing("quick"); ++steps)
            back();   // the first press may only leave the writing line
        choose("quick");
        ASSERT_TRUE(wait_until([] { return Net->current_channel == "Pure"; }));
    }
    void play() {   // Bob and Cid get ready when we are
        for (const char* nick : {"Bob", "Cid"}) server.act(nick, "ready 1");
        ASSERT_TRUE(wait_until([] { return Game->playing; }));
    }
    void lose() {
        for (int drops = 0; !Game->dead && drops < 80; ++drops) {
            drop();
            advance_ms(100);
        }
        ASSERT_TRUE(Game->dead);
        server.act("Bob", "playerlost $");
        ASSERT_TRUE(wait_for("DEFEAT"));
        advance_ms(1500);   // until then, buttons ignore presses that may be meant for the round
    }
};
INSTANTIATE_TEST_SUITE_P(By, ShellRoads, EVERY_WAY, name_of);

TEST_P(ShellRoads, LeadToAQuickMatchAndARematch) {
    quick_match();
    choose("ready");
    play();
    lose();
    choose("again");
    play();
}

TEST_P(ShellRoads, LeadIntoARoomByItsName) {
    dial();
    if (GetParam() == By::touch) choose("rail_toggle");
    choose("rail rooms");
    write(*dynamic_cast<TextField*>(thing("search")), "snip");
    advance_ms(100);
    frame();
    EXPECT_FALSE(scene.root().find("join Pure"));
    choose("join Sniper");
    EXPECT_TRUE(wait_until([] { return Net->current_channel == "Sniper"; }));
}

TEST_P(ShellRoads, LeadBackIntoTheRoomWhenTheLineBreaksInARound) {
    quick_match();
    choose("ready");
    play();
    server.drop("Player");
    ASSERT_TRUE(wait_for("Connection lost"));
    advance_ms(1100);
    ASSERT_TRUE(wait_until([] { return Net->current_channel == "Pure" && Net->round_runs; }));
    server.act("Bob", "playerlost $");
    ASSERT_TRUE(wait_until([] { return thing("ready") && !Net->round_runs; }));
    advance_ms(1500);
    choose("ready");
    play();
}
