// Fights on a server: the way into a match, both sides of it, and what is left when a line breaks.
#include "game/replay.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "support/net_fixture.h"
#include "support/online_fixture.h"
#include "ui/fight/pugilox.h"
#include "ui/fight/versus_hud.h"
#include "ui/fight/versus_intro.h"
#include "ui/play/game_over.h"
#include "ui/play/room_controls.h"
#include "ui/records/records.h"
#include "ui/records/replays.h"
#include <filesystem>

namespace {

struct FightOnline : OnlineTest {
    std::vector<std::string> screens;   // as they showed

    FightOnline() {
        Settings->pugilox_intro_seen = true;
        Settings->preferred_fighter = "jolt";
        Settings->auto_reconnect = false;
        set_frame_ms(50);
        server.rooms["ring"] = {.desc = "Fights", .versus = true, .pairs = true};
        server.rooms["hall"] = {.desc = "Fights among friends", .versus = true, .count = 3};
        main->screens->switched.connect(&ear, [this] {
            screens.emplace_back(in_room() ? "room" : on_game_screen() ? "game" : "front");
        });
    }
    void into_match() {   // the server finds Bob, and both get a room of their own
        log_in();
        enter("ring");
        server.join("Bob", "ring");
        server.act("Bob", "vschar lynx");
        server.act("Bob", "ready 1");
        Net->send_ready(true);
        screens.clear();
        ASSERT_TRUE(wait_until([] { return Net->current_channel.starts_with("ring-") && Net->players.size() == 2; }));
    }
    void into_round() {
        into_match();
        ASSERT_TRUE(wait_until([] { return Net->vs_round == 1 && Game->playing; }));
    }
    void win_round(const std::string& against = "Bob") {   // the opponent tops out three times
        const int round = Net->vs_round;
        for (int i = 0; i < 3; ++i) server.act(against, "vskd");
        ASSERT_TRUE(wait_until([round] { return Net->vs_wins[Net->our_slot] == round && !Game->playing; }));
    }
    bool nothing_is_left() { return !main->pugilox->holding_board() && !part<VersusIntro>() && !Game->in_game; }
};

}

TEST_F(FightOnline, TheRoomNeverShowsBetweenCardAndBoard) {
    into_match();
    ASSERT_TRUE(wait_until([] { return part<VersusIntro>(); }));
    EXPECT_TRUE(wait_for("LYNX") && wait_for("JOLT") && says("BEST OF 3"));
    ASSERT_TRUE(wait_until([] { return Game->playing; }));
    advance_ms(1000);
    EXPECT_FALSE(part<VersusIntro>());
    EXPECT_EQ(screens, std::vector<std::string>{"game"});
    const auto sent = server.take_lines("Ann");
    EXPECT_EQ(std::count(sent.begin(), sent.end(), "vsstage"), 1);
}

TEST_F(FightOnline, TheCardFollowsItsFighters) {
    into_match();
    ASSERT_TRUE(wait_for("LYNX"));
    server.act("Bob", "vschar vex");
    EXPECT_TRUE(wait_for("VEX"));
    press("ui_cancel");
    advance_ms(300);
    EXPECT_TRUE(in_room()) << "who goes back wants no fight";
    EXPECT_TRUE(nothing_is_left());
}

TEST_F(FightOnline, TheServerMayTakeUsOutOfTheMatch) {
    into_match();
    ASSERT_TRUE(wait_until([] { return part<VersusIntro>(); }));
    server.say("Ann", "/join lobby");
    ASSERT_TRUE(wait_until([] { return Net->current_channel == "lobby"; }));
    advance_ms(500);
    EXPECT_TRUE(in_room());
    EXPECT_TRUE(nothing_is_left());
}

TEST_F(FightOnline, AChallengeLeadsIntoAMatch) {
    log_in();
    server.join("Bob", "ring");
    ASSERT_TRUE(wait_until([] { return Net->vs_challenges_ok; }));
    Net->send_vs_challenge("Bob");
    ASSERT_TRUE(wait_for("Challenge sent to Bob"));
    server.act("Bob", "vschalno Ann");
    ASSERT_TRUE(wait_for("Bob declined"));
    advance_ms(34'000);
    EXPECT_FALSE(says("No answer from Bob"));
    Net->send_vs_challenge("Bob");
    ASSERT_TRUE(wait_for("Challenge sent to Bob"));
    server.act("Bob", "vschalyes Ann");
    ASSERT_TRUE(wait_for("Bob accepted"));
    EXPECT_TRUE(wait_until([] { return part<VersusIntro>(); }));
    EXPECT_TRUE(wait_until([] { return Game->playing && Net->vs_round == 1; }));
}

TEST_F(FightOnline, WhoLeavesTheFighterToChanceIsNotAsked) {
    Settings->preferred_fighter = "";
    log_in();
    enter("hall");
    ASSERT_TRUE(wait_until([] { return Net->versus_mode && Net->ready_available; }));
    EXPECT_EQ(main->room_controls->ready().text, "CHOOSE FIGHTER");
    Settings->fighter_random = true;
    EXPECT_EQ(main->room_controls->ready().text, "READY UP");
}

TEST_F(FightOnline, WhoWatchesGetsNoCard) {
    for (const char* nick : {"Bob", "Cy"}) server.join(nick, "hall");
    log_in();
    Net->send_pline("/watch hall");
    ASSERT_TRUE(wait_until([] { return Net->is_spectating && Net->current_channel == "hall"; }));
    for (const char* nick : {"Bob", "Cy"}) {
        server.act(nick, "vschar lynx");
        server.act(nick, "ready 1");
    }
    EXPECT_TRUE(wait_until([] { return part<VersusIntro>() || Net->vs_round == 1; }));
    EXPECT_FALSE(part<VersusIntro>());
}

TEST_F(FightOnline, AWholeMatch) {
    into_round();
    win_round();
    ASSERT_TRUE(wait_until([] { return Net->vs_round == 2 && Game->playing; }));
    set_frame_ms(25);   // the fighters take no longer steps than that
    win_round();
    EXPECT_EQ(Net->vs_winner, Net->our_slot);
    advance_ms(3200);
    EXPECT_TRUE(says("YOU WIN")) << "the fighters take their bows";
    advance_ms(2000);
    EXPECT_TRUE(says("BACK TO MENU") && !says("YOU WIN!")) << "then the card comes";
}

TEST_F(FightOnline, TheServersCpuFightsTwice) {
    server.rooms["cpu"] = {.desc = "Fights against the CPU", .versus = true, .count = 3, .lines = {"vslobby 2"}};
    log_in();
    enter("cpu");
    advance_ms(500);
    EXPECT_TRUE(in_room()) << "nobody is there yet";
    const auto sent = server.take_lines("Ann");
    EXPECT_EQ(std::count(sent.begin(), sent.end(), "vsdiff " + std::to_string(Settings->vs_bot_diff)), 1);
    server.join("Bob", "cpu");
    server.act("Bob", "vschar lynx");
    server.send("Ann", "cpu 2");
    for (int match = 1; match <= 2; ++match) {
        advance_ms(500);
        EXPECT_TRUE(in_room()) << "it comes when the count does: " << match;
        server.act("Bob", "ready 1");
        Net->send_ready(true);
        ASSERT_TRUE(wait_until([] { return part<VersusIntro>(); })) << match;
        EXPECT_TRUE(wait_for("Bob") && wait_for("LYNX"));
        ASSERT_TRUE(wait_until([] { return Net->vs_round == 1 && Game->playing; })) << match;
        const int seat = Net->our_slot;
        server.act("Bob", "vsclr 4");
        ASSERT_TRUE(wait_until([seat] { return Net->vs_hp[seat] < 100; }));
        server.act("Bob", "vssuper");
        ASSERT_TRUE(wait_until([] { return Game->tricks.on("pounce"); }));
        win_round();
        ASSERT_TRUE(wait_until([] { return Net->vs_round == 2 && Game->playing; }));
        win_round();
        EXPECT_EQ(Net->vs_winner, seat);
        advance_ms(6000);
        EXPECT_TRUE(says("BACK TO MENU"));
        main->game_over->leave();
        ASSERT_TRUE(wait_until([this] { return in_room(); }));
    }
}

TEST_F(FightOnline, AReplayShowsTheFightAgain) {
    into_round();
    win_round();
    ASSERT_TRUE(wait_until([] { return Net->vs_round == 2 && Game->playing; }));
    win_round();
    ASSERT_TRUE(wait_until([] { return !Replay->list().empty(); }));
    advance_ms(6000);
    main->records->replays->play(Replay->list()[0].path);
    for (const char* words : {"FIGHT!", "K.O.", "ROUND 1 — Ann", "Ann WINS"}) EXPECT_TRUE(wait_for(words)) << words;
    main->records->replays->exit();
    frame();
    EXPECT_TRUE(nothing_is_left());
}

// Fault: the second opponent was shown as the first one, in the replay, too.
TEST_F(FightOnline, ASecondOpponentTakesThePlaceOfTheFirst) {
    log_in();
    enter("hall");
    const auto fight = [this](const std::string& nick, const std::string& fighter) {
        server.act(nick, "vschar " + fighter);
        server.act(nick, "ready 1");
        Net->send_ready(true);
        ASSERT_TRUE(wait_until([] { return Net->vs_round == 1 && Game->playing; }));
    };
    const auto opponent = [] { return part<VersusHud>()->fighter(1).skin(); };
    server.join("Bob", "hall");
    fight("Bob", "lynx");
    EXPECT_EQ(opponent(), "lynx");
    server.join("Carl", "hall");
    server.act("Bob", "/leave");
    server.drop("Bob");
    ASSERT_TRUE(wait_until([] { return !Game->in_game; }));
    advance_ms(6000);
    main->game_over->leave();
    fight("Carl", "vex");
    frame();
    EXPECT_EQ(Net->vs_seats, (std::vector{Net->our_slot, 3}));
    EXPECT_EQ(opponent(), "vex");
    win_round("Carl");
    server.drop("Carl");
    ASSERT_TRUE(wait_until([] { return !Replay->list().empty(); })) << "of the second one: the first was too short";
    advance_ms(6000);
    main->records->replays->play(Replay->list()[0].path);
    ASSERT_TRUE(wait_for("FIGHT!"));
    advance_ms(500);
    EXPECT_EQ(opponent(), "vex");
}

TEST_F(FightOnline, AMatchThatNeverStartsLeadsBack) {
    into_match();
    ASSERT_TRUE(wait_until([] { return part<VersusIntro>(); }));
    server.on_line = [](auto&, auto&) { return true; };
    server.rooms["ring-1"].count = 1000;   // the server's own count finds no end
    server.act("Bob", "/leave");
    server.drop("Bob");
    advance_ms(14'000);
    EXPECT_TRUE(in_room());
    EXPECT_TRUE(nothing_is_left());
}

TEST_F(FightOnline, ALineLostInAnyStateLeavesNothingBehind) {
    const std::function<void()> states[] = {
        [this] { into_match(), wait_until([] { return part<VersusIntro>(); }); },
        [this] { into_match(), wait_until([this] { return main->pugilox->holding_board() && !part<VersusIntro>(); }); },
        [this] { into_round(); },
        [this] { into_round(), win_round(); },
    };
    for (const auto& reach : states) {
        const int state = int(&reach - states);
        reach();
        server.drop("Ann");
        server.drop("Bob");
        ASSERT_TRUE(wait_until([] { return !Net->is_connected_to_server(); })) << state;
        advance_ms(10'000);
        EXPECT_TRUE(nothing_is_left()) << state;
        EXPECT_FALSE(Net->versus_mode) << state;
        EXPECT_FALSE(on_game_screen()) << state;
    }
}

// Fault: the card of a match that was over showed for twelve seconds.
TEST_F(FightOnline, NoCardComesAfterALostLine) {
    Settings->auto_reconnect = true;
    into_round();
    const std::string room = Net->current_channel;
    server.drop("Ann");
    ASSERT_TRUE(wait_until([] { return !Net->is_connected_to_server(); }));
    ASSERT_TRUE(wait_until([&room] { return Net->current_channel == room; }, 10'000));
    advance_ms(1000);
    EXPECT_FALSE(part<VersusIntro>());
}

// Fault: a pad's button that turns pieces also leads back. Pressed as a round ended, it took the player out of the fight.
TEST_F(FightOnline, ATurnBetweenRoundsLeadsNowhere) {
    into_round();
    win_round();
    const auto turn = [this] {
        send({.kind = Event::pad_down, .button = Pad::b});
        send({.kind = Event::pad_up, .button = Pad::b});
        frame();
    };
    turn();
    EXPECT_TRUE(on_game_screen() && !main->popups->any_open());
    advance_ms(1600);
    turn();
    EXPECT_TRUE(says("BACK TO THE ROOM")) << "the fight still runs";
}

TEST_F(FightOnline, APauseKeepsTheBoard) {
    into_round();
    press("hard_drop");
    advance_ms(500);
    const Field field = Game->field;
    server.send("Ann", "vsround 1 -1 30000");
    ASSERT_TRUE(wait_for("PAUSED"));
    EXPECT_FALSE(Game->playing);
    server.send("Ann", "vsround 1 -2 3000");
    ASSERT_TRUE(wait_for("RESUMING"));
    EXPECT_EQ(Game->field, field);
}

// ---- Several programs on one server

namespace {

struct FightOfPrograms : NetTest {
    GameServer server;
    const std::string place = program_path().substr(0, program_path().rfind('/')), out = folder.path;

    FightOfPrograms() { server.rooms["ring"] = {.desc = "Fights", .versus = true, .count = 3}; }
    Process start(const std::string& nick, const std::string& way = {}) {
        Process player;
        EXPECT_TRUE(player.start(
            {place + "/fight_player", out + "/" + nick, std::to_string(server.port()), nick, "ring", way}));
        return player;
    }
    template <class F> bool wait_until(F done) {   // the others' frames take longer than ours
        for (int i = 0; i < 20'000 && !done(); ++i) {
            frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(4));
        }
        return done();
    }
    std::string seen_by(const std::string& nick) const { return read_file(out + "/" + nick).value_or(""); }
};

}

TEST_F(FightOfPrograms, BothSidesAndWhoWatchesSeeTheSameFight) {
    Process eve = start("Eve", "watch");   // first: on a busy machine the fight is over before she would come
    ASSERT_TRUE(wait_until([this] { return server.nicks().size() == 1; }));
    Process ann = start("Ann"), bob = start("Bob");
    ASSERT_TRUE(wait_until([&] { return !ann.running() && !bob.running() && !eve.running(); }));
    const std::string one = seen_by("Ann"), other = seen_by("Bob"), third = seen_by("Eve");
    EXPECT_NE(one.find("READY?"), one.npos) << one;
    EXPECT_NE(one.find("FIGHT!"), one.npos) << one;
    EXPECT_NE(one.find("K.O."), one.npos) << one;
    EXPECT_NE(one.find("YOU WIN") == one.npos, other.find("YOU WIN") == other.npos) << one << "\n" << other;
    const std::string winner = one.find("YOU WIN") == one.npos ? "Bob" : "Ann";
    EXPECT_NE(third.find(winner + " WINS"), third.npos) << third;
}

TEST_F(FightOfPrograms, WhoLeavesHasLost) {
    Process ann = start("Ann"), bob = start("Bob", "leave");
    ASSERT_TRUE(wait_until([&] { return !bob.running(); }));
    ASSERT_TRUE(wait_until([&] { return !ann.running(); }));
    EXPECT_NE(seen_by("Ann").find("YOU WIN"), std::string::npos) << seen_by("Ann");
}
