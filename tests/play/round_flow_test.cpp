#include "ui/play/round_flow.h"
#include "core/audio.h"
#include "platform/system/files.h"
#include "platform/system/window.h"
#include "support/online_fixture.h"
#include "support/tone.h"
#include "ui/connect/reconnect.h"
#include "ui/lobby/composer.h"
#include "ui/play/countdown.h"
#include "ui/play/game_over.h"
#include "ui/play/ingame_chat.h"
#include "ui/play/raid_hud.h"
#include "ui/play/room_controls.h"
#include "ui/records/records.h"
#include "ui/records/replays.h"

struct RoundFlowTest : OnlineTest {
    void lose(const std::string& nick) { server.act(nick, "playerlost $"); }
};

TEST_F(RoundFlowTest, WhoFallsWatchesTheOthers) {
    server.join("Bob");
    server.join("Cy");
    log_in();
    start_round();
    EXPECT_TRUE(on_game_screen() && Game->playing);
    play_to_the_top();
    advance_ms(6000);
    EXPECT_FALSE(main->game_view->watching());
    advance_ms(1500);
    EXPECT_TRUE(main->game_view->watching());
    lose("Bob");
    ASSERT_TRUE(wait_until([this] { return !main->round->in_progress; }));
    frame();
    EXPECT_FALSE(main->game_view->watching());
    EXPECT_TRUE(on_game_screen() && main->game_over->showing());
    EXPECT_FALSE(main->round->last_won);
    EXPECT_EQ(main->round->session.games, 1);
}

// Faults: whoever fell first got a better place, and Escape took the rest of the round away.
TEST_F(RoundFlowTest, WhoFallsFirstIsLastAndMayLookAround) {
    for (const char* nick : {"Bob", "Cy"}) server.join(nick);
    log_in();
    start_round();
    play_to_the_top();
    advance_ms(1000);
    press(Key::escape);
    frame();
    EXPECT_TRUE(in_room());
    EXPECT_TRUE(Game->in_game && main->round->in_progress);
    main->screens->show_game();
    lose("Bob");
    ASSERT_TRUE(wait_until([this] { return !main->round->in_progress; }));
    frame();
    std::vector<std::string> lines;
    main->game_over->notes()->walk([&lines](Control& control) {
        if (auto* label = dynamic_cast<Label*>(&control)) lines.push_back(label->text());
        return true;
    });
    EXPECT_EQ(lines, (std::vector<std::string>{"1st", "Cy", "2nd", "Bob", "3rd", "Ann"}));
}

// Fault: a finger that moves a piece from a phone's edge is Back there, and a card covered the round that went on.
TEST_F(RoundFlowTest, APhonesBackCoversNoRoundWithOthers) {
    server.join("Bob");
    log_in();
    start_round();
    press(Key::back);
    frame();
    EXPECT_FALSE(main->popups->any_open());
    main->ingame_chat->set_open(true);
    press(Key::back);
    frame();
    EXPECT_FALSE(main->ingame_chat->open());
    EXPECT_TRUE(on_game_screen() && Game->playing);
}

// Fault: a pad's button that turns pieces also leads back. Who fell while turning one was in the room at once.
TEST_F(RoundFlowTest, TheLastTurnsByPadLeadNowhere) {
    for (const char* nick : {"Bob", "Cy"}) server.join(nick);
    log_in();
    start_round();
    play_to_the_top();
    const auto turn = [this] {
        send({.kind = Event::pad_down, .button = Pad::b});
        send({.kind = Event::pad_up, .button = Pad::b});
        frame();
    };
    turn();
    EXPECT_TRUE(on_game_screen());
    advance_ms(2000);
    turn();
    EXPECT_TRUE(in_room());
}

// Fault: a player who was still typing as the round began dropped a piece with each blank.
TEST_F(RoundFlowTest, ALineHalfWrittenIsNoPlay) {
    server.join("Bob");
    log_in();
    main->chat_composer->field()->take_focus();
    type("ready when you");
    start_round();
    const auto dropped_by = [this](std::initializer_list<Key> keys) {
        const int before = Game->pieces_dropped;
        for (const Key key : keys) press(key), advance_ms(150);
        return Game->pieces_dropped - before;
    };
    EXPECT_EQ(dropped_by({Key::space, Key('a'), Key('r'), Key('e'), Key::space, Key::enter}), 0);
    EXPECT_EQ(dropped_by({Key::space}), 1) << "the line has ended";
    EXPECT_EQ(main->chat_composer->field()->text(), "ready when you");
}

TEST_F(RoundFlowTest, ALostLineComesBackIntoTheRunningRound) {
    for (const char* nick : {"Bob", "Cy"}) server.join(nick, "duel");
    log_in();
    enter("duel");
    start_round();
    server.drop("Ann");
    ASSERT_TRUE(wait_until([this] { return main->reconnect->active(); }));
    EXPECT_FALSE(main->round->in_progress || Game->in_game || main->game_view->watching());
    advance_ms(1100);
    ASSERT_TRUE(wait_until([this] { return main->round->in_progress; })) << "the others still play there";
    EXPECT_EQ(Net->current_channel, "duel");
    EXPECT_TRUE(on_game_screen() && main->round->spectating && main->game_view->watching());
    EXPECT_EQ(Game->opp_fields.size(), 2u);
    lose("Bob");
    EXPECT_TRUE(wait_until([this] { return in_room(); })) << "who came late goes to the room";
    EXPECT_FALSE(main->round->spectating);
}

// Fault: a room's name that came after its running round took the player away from it.
TEST_F(RoundFlowTest, ARunningRoundShowsWhetherItOrTheRoomsNameComesFirst) {
    log_in();
    const struct {
        std::string room, first, second;
    } cases[] = {{"one", "mychan one", "ingame"}, {"two", "ingame", "mychan two"},
        {"three", "ingame", "pline 0 Ann has joined channel #three"}};
    for (const auto& [room, first, second] : cases) {
        for (const std::string& line : {std::string("playernum 2"), std::string("user 1 Bob"), first, second})
            server.send("Ann", line);
        ASSERT_TRUE(wait_until([this, room = room] { return main->round->spectating && Net->current_channel == room; }))
            << room;
        frame();
        EXPECT_TRUE(on_game_screen() && main->round->in_progress && main->game_view->watching()) << room;
        server.send("Ann", "endgame");
        ASSERT_TRUE(wait_until([this] { return in_room(); })) << room;
        advance_ms(5000);   // rounds without pause take nobody back
    }
}

// Fault: the fighters' bows in one room took the player away from the next room's fight.
TEST_F(RoundFlowTest, AWatchedFightOutlivesTheLastOnesBows) {
    log_in();
    for (const char* room : {"one", "two"}) {
        for (const std::string& line : {std::string("playernum 2"), std::string("user 1 Bob"), fmt("mychan %s", room),
                 std::string("vsmode 1"), std::string("ingame")})
            server.send("Ann", line);
        ASSERT_TRUE(wait_until([this, room] { return main->round->spectating && Net->current_channel == room; }));
        if (Net->current_channel == "one") server.send("Ann", "endgame");
        ASSERT_TRUE(wait_until([this, room] { return main->round->in_progress == (std::string(room) == "two"); }));
    }
    advance_ms(4500);
    EXPECT_TRUE(on_game_screen() && main->game_view->watching());
}

// Fault: who tried out a room of his own, started and stopped, stayed in the room when the third round began.
TEST_F(RoundFlowTest, WhoeverStartsARoundIsTakenToIt) {
    log_in();
    for (int round = 0; round < 3; ++round)
        for (const bool plays : {true, false}) {
            main->room_controls->toggle_start();
            ASSERT_TRUE(wait_until([&] { return main->round->in_progress == plays; }));
            EXPECT_TRUE(on_game_screen()) << round;
            if (!plays) main->screens->show_room(), advance_ms(500);
        }
}

// Fault: who had looked for a place in a replay stayed in the room when its next round began.
TEST_F(RoundFlowTest, AReplayIsNoRoundOfTheServer) {
    server.join("Bob");
    log_in();
    start_round();
    play_to_the_top();
    const Replays& replays = *main->records->replays;
    ASSERT_TRUE(wait_until([&] { return !main->round->in_progress && !replays.last_path().empty(); }));
    advance_ms(10'000);
    main->records->replays->watch_last();
    for (const double place : {500., 200., 800.}) Replay->seek(place);
    main->records->replays->exit();
    EXPECT_FALSE(on_game_screen());
    start_round();
    EXPECT_TRUE(on_game_screen());
}

// Fault: a dialog that was open as a round began kept its keys.
TEST_F(RoundFlowTest, ARoundClosesWhatIsOpen) {
    log_in();
    main->popups->make_dialog("CHANGE TEAM", Color());
    start_round();
    EXPECT_FALSE(main->popups->any_open());
}

// Faults: a solo run counted only when its falling blocks were gone, so whoever was taken away before lost his best
// score; and the dialog for the score's name kept the keys of a fight.
TEST_F(RoundFlowTest, AFallCountsWhateverFollowsAtOnce) {
    log_in();
    const struct {
        const char* what;
        std::function<void()> follows;
        bool asks = false;   // for the score's name
    } cases[] = {{"the program is closed", [] { window.closing.emit(); }, true},
        {"another connection", [this] { log_in(); }, true},
        {"another room", [this] { enter(Net->current_channel == "duel" ? "lobby" : "duel"); }},
        {"another screen", [this] { main->screens->show_settings(); }},
        {"the next run", [] { Game->start_local_game({.mode = "sprint"}); }},
        {"a round of the room", [this] { start_round(); }},
        {"a fight", [this] {
             for (const char* line : {"vsmode 1", "newgame on 1 2 1 off 1 1 18 0 0 0 0 0 0 0 0 0 0 0 0"})
                 server.send("Ann", line);
             ASSERT_TRUE(wait_until([] { return Net->versus_mode && Game->playing; }));
         }}};
    const auto best = [] {
        const List& scores = Settings->mode_scores["marathon"].list();
        return scores.empty() ? 0 : scores[0]["score"].integer();
    };
    int score = 100;
    for (const auto& [what, follows, asks] : cases) {
        Game->start_local_game({.mode = "marathon"});
        main->screens->show_game();
        Game->score = ++score;
        Game->field.fill(1);
        Game->add_lines(1);
        ASSERT_TRUE(Game->dead) << what;
        advance_ms(1000);
        ASSERT_LT(best(), score) << what;
        follows();
        EXPECT_EQ(best(), score) << what;
        EXPECT_EQ(main->popups->any_open(), asks) << what;
        main->popups->close_all();
        server.send("Ann", "endgame");
        ASSERT_TRUE(wait_until([this] { return !main->round->in_progress; })) << what;
        Game->abort_game();
    }
}

// Fault: resetting the board for watching also dropped the copies of the watched fields.
TEST_F(RoundFlowTest, AWatcherSeesAllFields) {
    for (const char* nick : {"Bob", "Cy"}) server.join(nick, "duel");
    log_in();
    enter("duel");
    main->room_controls->toggle_seat();
    ASSERT_TRUE(wait_until([this] { return main->round->watch_mode; }));
    server.act("Bob", "startgame 1");
    ASSERT_TRUE(wait_until([this] { return main->round->in_progress; }));
    EXPECT_TRUE(on_game_screen() && main->game_view->watching() && !Game->playing);
    EXPECT_EQ(Game->opp_fields.size(), 2u);
    lose("Bob");
    ASSERT_TRUE(wait_until([this] { return !main->round->in_progress; }));
    EXPECT_TRUE(on_game_screen()) << "and waits for the next round";
    main->room_controls->toggle_seat();
    EXPECT_TRUE(wait_until([this] { return !main->round->watch_mode; }));
}

// Everybody hears the sound that the winner chose.
TEST_F(RoundFlowTest, WinnersBringTheirStings) {
    constexpr float OURS = 9000, BOBS = 11000;   // higher than all else that sounds then
    write_file("tones.pack", make_pack({{"assets/audio/sfx/sting_bells.wav", tone(OURS)},
                                 {"assets/audio/sfx/sting_coins.wav", tone(BOBS)}}));
    ASSERT_TRUE(mount_pack("tones.pack"));
    Settings->cos_sting = "bells";
    server.join("Bob");
    log_in();
    server.say("Bob", Protocol::flair_chain({.sting = 2}));
    ASSERT_TRUE(wait_until([] { return Net->flair[1].sting == 2; }));
    const auto hears = [this](float hz) {
        advance_ms(150);
        return Audio->effects.peak(hz - 50, hz + 50).length() > 0.1f;
    };

    start_round();
    lose("Bob");
    ASSERT_TRUE(wait_until([this] { return !main->round->in_progress; }));
    EXPECT_TRUE(main->round->last_won && hears(OURS));
    EXPECT_FALSE(hears(BOBS));
    advance_ms(1500);
    start_round();
    play_to_the_top();
    ASSERT_TRUE(wait_until([this] { return !main->round->in_progress; }));
    EXPECT_TRUE(hears(BOBS));
    EXPECT_FALSE(hears(OURS));
    find_assets();
}

// Fault: whoever sat in the room when a round ended sat in silence.
TEST_F(RoundFlowTest, TheRoomHasMusicAfterARound) {
    for (const char* nick : {"Bob", "Cy"}) server.join(nick);
    log_in();
    start_round();
    main->screens->show_room();
    for (const char* nick : {"Bob", "Cy"}) lose(nick);
    ASSERT_TRUE(wait_until([this] { return !main->round->in_progress; }));
    advance_ms(500);
    EXPECT_GT(Audio->music_band(50, 5000), 0);
}

TEST_F(RoundFlowTest, AnotherRoomEndsTheRound) {
    server.join("Bob");
    log_in();
    start_round();
    enter("duel");
    EXPECT_TRUE(in_room());
    EXPECT_FALSE(main->round->in_progress || Game->in_game);
}

// Fault: when a round gave way to the room, a press that was still meant for the round pressed a button there.
TEST_F(RoundFlowTest, TheRoomHearsNoPressThatWasMeantForARound) {
    for (const char* nick : {"Bob", "Cy"}) server.join(nick, "duel");
    log_in();
    start_round();
    const auto view_fields = [this] {
        click_text("VIEW FIELDS");
        return on_game_screen();
    };
    {
        const ActsByItself server;
        enter("duel");
    }
    EXPECT_FALSE(view_fields()) << "moved";
    advance_ms(1000);
    EXPECT_TRUE(view_fields());

    enter("lobby");
    server.act("Bob", "startgame 1");
    enter("duel");
    ASSERT_TRUE(wait_until([this] { return on_game_screen() && main->round->spectating; }));
    advance_ms(700);
    lose("Bob");
    ASSERT_TRUE(wait_until([this] { return in_room(); }));
    EXPECT_FALSE(view_fields()) << "watched";
    advance_ms(1000);
    EXPECT_TRUE(view_fields());
}

// Fault: a phone was turned for the round. The room was built anew as it showed, and heard a press that was meant for
// the round.
TEST_F(RoundFlowTest, TheRoomOfATurnedPhoneHearsNoSuchPress) {
    set_phone(true);
    resize({390, 844});
    frame();
    main->screens->rebuild();
    frame();
    server.join("Bob", "duel");
    log_in();
    start_round();
    resize({844, 390});
    frame();
    enter("duel");
    frame();
    click_text("VIEW FIELDS");
    EXPECT_TRUE(in_room());
    advance_ms(1000);
    click_text("VIEW FIELDS");
    EXPECT_TRUE(on_game_screen());
}

TEST_F(RoundFlowTest, WhoLeavesAResultSeesTheRoomsSeatsAgain) {
    Game->start_local_game({.bots = 2});
    main->screens->show_game();
    Game->end_game(false);
    frame();
    EXPECT_TRUE(main->game_over->showing());
    EXPECT_FALSE(Net->shows_server_table());
    main->screens->show_settings();
    EXPECT_TRUE(Net->shows_server_table());
}

TEST_F(RoundFlowTest, ABestScoreGetsAName) {
    Game->start_local_game({.mode = "sprint"});
    main->screens->show_game();
    frame();
    Game->total_lines = 40;
    Game->score = 61'500;
    Game->end_game(true);
    frame();
    EXPECT_TRUE(says("Score: 61.50s"));
    press(Key::escape);
    press(Key::escape);
    frame();
    EXPECT_TRUE(says("Score: 61.50s")) << "Back doesn't lose it";
    click_text("SAVE SCORE");
    EXPECT_TRUE(main->popups->any_open()) << "nor does a finger's last tap on the well save it";
    advance_ms(1000);
    click_text("SAVE SCORE");
    EXPECT_FALSE(main->popups->any_open());
    EXPECT_EQ(Game->scores.all().size(), 1u);

    // Fault: who closed the window instead lost the score
    Game->start_local_game({.mode = "sprint"});
    Game->score = 50'000;
    Game->end_game(true);
    frame();
    ASSERT_TRUE(says("Score: 50.00s") && says("NEW BEST!"));
    close();
    open();
    EXPECT_EQ(Settings->mode_scores["sprint"].list().size(), 2u);
}

TEST_F(RoundFlowTest, WhatTheRoomsButtonsSay) {
    const RoomControls& controls = *main->room_controls;
    const auto start = [&controls] {
        const RoomControls::Face face = controls.start();
        return face.text + (face.enabled ? "" : " -") + face.tooltip;
    };
    EXPECT_EQ(start(), "START GAME");
    EXPECT_FALSE(controls.seat().shown || controls.ready().shown);
    server.join("Bob");
    log_in();
    EXPECT_FALSE(controls.is_moderator());
    EXPECT_EQ(start(), "WAITING FOR HOST… -");
    EXPECT_FALSE(controls.seat().shown) << "nobody watches a lobby";

    enter("duel");
    server.join("Cy", "duel");
    ASSERT_TRUE(wait_until([] { return Net->players.size() == 2 && Net->ready_total == 2; }));
    EXPECT_EQ(start(), "START GAME");
    EXPECT_EQ(controls.seat().text, "SPECTATE");
    EXPECT_EQ(controls.ready().text, "READY UP");
    EXPECT_EQ(controls.ready_line(), "0 / 2 ready · need 2");
    main->room_controls->toggle_ready();
    ASSERT_TRUE(wait_until([&controls] { return controls.is_ready(); }));
    EXPECT_EQ(controls.ready().text, "READY ✓");
    start_round();
    EXPECT_EQ(start(), "GAME IN PROGRESS -One other player is still playing.");
    for (auto& [seat, player] : Net->players) player.cpu = true;
    EXPECT_EQ(start(), "STOP GAME") << "nobody else would lose a round";
}

// Fault: in a room that asks who is ready, the card told whoever isn't its host to wait.
TEST_F(RoundFlowTest, TheCardOfARoundAsksWhoIsReady) {
    server.join("Cy", "duel");
    log_in();
    enter("duel");
    start_round();
    lose("Cy");
    ASSERT_TRUE(wait_until([this] { return main->game_over->showing(); }));
    advance_ms(1000);
    click_text("READY UP");
    EXPECT_TRUE(wait_until([this] { return main->room_controls->is_ready(); }));
}

// Fault: a player whom the server had renamed saw his own lines under the old name.
TEST_F(RoundFlowTest, TheChatOfARoundKnowsTheServersName) {
    server.join("Bob");
    log_in();
    start_round();
    Net->nick = "Ann2";
    main->ingame_chat->submit("hi");
    frame();
    EXPECT_TRUE(says("Ann2"));
}

TEST(Countdown, StepsOfServerLines) {
    const struct {
        const char *line, *step;
    } cases[] = {{"Game starting in 3", "3"},
        {" \x0cGAME STARTING IN \x02"
         "2 s",
            "2"},
        {"Go! Go!", "GO!"}, {"Game starting in a moment", ""}, {"Let's go!", ""}};
    for (auto [line, step] : cases) EXPECT_EQ(Countdown::step_in(line), step) << line;
}

TEST_F(RoundFlowTest, ARaidShowsItsBossAndItsOutcome) {
    server.join("Bob");
    log_in();
    start_round();
    server.send("Ann", "raid 900 1000 1 2 10 50 2");
    EXPECT_TRUE(wait_for("SHIELDS 2 · 10/50"));
    EXPECT_TRUE(says("PHASE 1 · ONLINE") && says("HULL SHIELDED"));
    server.send("Ann", "raid 500 1000 3 0 0 50 2");
    EXPECT_TRUE(wait_for("core exposed"));
    EXPECT_TRUE(says("HULL 50%") && says("MELTDOWN"));
    server.send("Ann", "raidcast 0 8 500");
    EXPECT_TRUE(wait_for("INCOMING: NUKE → THE SQUAD"));
    advance_ms(1100);
    EXPECT_FALSE(says("INCOMING"));

    play_to_the_top();
    frame();
    EXPECT_TRUE(says("You're DOWN"));
    EXPECT_FALSE(main->game_over->showing());
    server.send("Ann", "raidstats 1 1:300:1,2:200");
    server.send("Ann", "raid over 1");
    ASSERT_TRUE(wait_for("SQUAD DAMAGE"));
    EXPECT_TRUE(says("1. Bob") && says("KILL") && says("2. Ann (you)"));
    EXPECT_FALSE(says("You're DOWN"));
    main->connection->leave();
    EXPECT_EQ(main->raid_hud->last_result, 0);
}

TEST_F(RoundFlowTest, PadsReachTheChatOfARound) {
    log_in();
    start_round();
    main->ingame_chat->open_wheel(true);   // by the right stick
    press(Key::left);                      // the wheel's last place
    frame();
    main->ingame_chat->close_wheel();
    frame();
    frame();
    EXPECT_TRUE(scene.typing());
    send({.kind = Event::pad_down, .button = Pad::b});
    frame();
    EXPECT_FALSE(scene.typing());
    EXPECT_TRUE(on_game_screen()) << "the way back leads into the round first";
}

// Fault: the card of the end took the keys, and each blank of the line asked for a rematch.
TEST_F(RoundFlowTest, ALineBeingWrittenOutlivesTheRound) {
    server.join("Bob");
    log_in();
    start_round();
    main->ingame_chat->start_typing();
    advance_ms(100);
    type("well pl");
    lose("Bob");
    ASSERT_TRUE(wait_until([this] { return main->game_over->showing(); }));
    advance_ms(1000);
    type("ayed");
    frame();
    const auto* const field = dynamic_cast<TextField*>(scene.focus());
    ASSERT_TRUE(field);
    EXPECT_EQ(field->text(), "well played");

    press(Key::enter);   // nobody would read it now
    frame();
    EXPECT_EQ(field->text(), "well played");
    server.join("Cy");
    start_round();
    EXPECT_EQ(field->text(), "") << "fault: it began the next round's line";
}

TEST_F(RoundFlowTest, TheChatOfARoundShowsWhatTheOthersRead) {
    log_in();
    start_round();
    main->ingame_chat->submit("Grüße");
    main->ingame_chat->submit("你好");
    frame();
    EXPECT_TRUE(says("Gruesse"));
    EXPECT_TRUE(says("reach the server unchanged")) << "nothing of it would arrive";
    EXPECT_FALSE(says("你好"));
}

// Fault: resetting the board for watching also forgot that a latecomer is out, and servers waited for him.
TEST_F(RoundFlowTest, WhoComesLateIsOutOfThatRound) {
    for (const char* nick : {"Bob", "Cy"}) server.join(nick, "duel");
    server.act("Bob", "startgame 1");
    log_in();
    enter("duel");
    ASSERT_TRUE(wait_until([this] { return main->round->in_progress; }));
    EXPECT_TRUE(sends("playerlost"));
    EXPECT_TRUE(Game->dead && main->game_view->watching());
}
