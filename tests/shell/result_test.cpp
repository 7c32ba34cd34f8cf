// The page that follows each online round, and the player's own pages.
#include "base/clock.h"
#include "core/audio.h"
#include "core/month_log.h"
#include "core/palette.h"
#include "game/replay.h"
#include "support/shell_fixture.h"
#include "ui/frame/toasts.h"
#include "ui/kit/rank_crest.h"
#include "ui/kit/scenes/crest_evolve.h"
#include "ui/people/auto_ready.h"
#include "ui/people/people.h"
#include "ui/records/career.h"
#include "ui/records/last_round.h"
#include "ui/shell/pages.h"

struct Result : ShellTest {
    void play_and_lose() {   // against Bob, who is only simulated
        enter("duel");
        server.join("Bob", "duel");
        ASSERT_TRUE(wait_until([] { return Net->players.size() > 1; }));
        start_round();
        advance_ms(1200);
        play_to_the_top();
        ASSERT_TRUE(wait_until([this] { return !main->round->in_progress; }));
    }
    bool at_result() const { return main->shell->shows("result"); }
};

TEST_F(Result, ComesAfterTheRoundAndOnePressAsksForARematch) {
    server.rooms["duel"] = {.desc = "Duel", .ladder = "duel|Duel"};
    log_in();
    play_and_lose();
    EXPECT_FALSE(at_result());
    advance_ms(LastRound::PAGE_MS - 100);
    EXPECT_FALSE(at_result());
    ASSERT_TRUE(wait_until([this] { return at_result(); }));
    EXPECT_TRUE(says("DEFEAT") && says("THIS MATCH") && says("HOW IT WENT"));
    EXPECT_EQ(focused(), "again");
    press("ui_accept");
    EXPECT_FALSE(sends("ready")) << "that one was meant for the card";
    advance_ms(1300);
    press("ui_accept");
    EXPECT_TRUE(wait_until([this] { return main->round->in_progress; }) || Net->ready_map[Net->our_slot]);
}

TEST_F(Result, WhoIsReadyMayTakeItBack) {
    log_in();
    play_and_lose();
    server.rooms["duel"].count = 60;
    ASSERT_TRUE(wait_until([this] { return at_result(); }));
    main->people->auto_ready->set_auto_ready(true);
    ASSERT_TRUE(wait_for("READY - CANCEL"));
    advance_ms(1000);
    click_text("READY - CANCEL");
    advance_ms(6000);
    EXPECT_FALSE(Net->ready_map[Net->our_slot]);
    EXPECT_TRUE(says("REMATCH"));
}

TEST_F(Result, StaysAwayWhenAnotherRoundBeginsOrThePlayerLeaves) {
    log_in();
    play_and_lose();
    start_round();
    advance_ms(5000);
    EXPECT_TRUE(on_game_screen());
    play_to_the_top();
    ASSERT_TRUE(wait_until([this] { return !main->round->in_progress; }));
    main->screens->show_settings();
    advance_ms(5000);
    EXPECT_FALSE(at_result());
}

TEST_F(Result, ComesAtOnceForWhoWantsToLeave) {
    log_in();
    play_and_lose();
    main->screens->show_room();
    EXPECT_TRUE(at_result());
    main->screens->show_room();
    EXPECT_TRUE(main->shell->shows("lobby")) << "the second wish counts";
}

// Fault: a second press on BACK TO MENU asked for a rematch.
TEST_F(Result, HearsNoPressThatWasMeantForTheWayOut) {
    log_in();
    play_and_lose();
    advance_ms(1500);
    sent();
    for (const int pause : {200, 500}) {
        press(Key::enter);
        advance_ms(pause);
    }
    EXPECT_TRUE(at_result());
    EXPECT_FALSE(sends("ready"));
}

// Fault: on phones that lie flat, the notice of the new rating lay over the buttons.
TEST_F(Result, ANoticeOfTheRoundLeavesTheButtonsFree) {
    close();
    set_phone(true);
    resize({640, 360});
    open_shell();
    log_in();
    play_and_lose();
    advance_ms(1000);
    main->toasts->notice("📊", "Rating -8 — Platinum (1676) · top 20%", Palette->NEON_PURPLE);
    ASSERT_TRUE(wait_until([this] { return at_result(); }));
    advance_ms(500);
    Control* const words = find_text("Rating -8");
    ASSERT_TRUE(words);
    const Rect notice = words->parent()->rect_in(scene.root());
    for (const char* button :
        {"REMATCH", "NEXT GAME", "ANOTHER ROOM", "WATCH THE REPLAY", "☆ KEEP", "VIEW MATCH STATS"}) {
        ASSERT_TRUE(says(button)) << button;
        EXPECT_FALSE(find_text(button)->rect_in(scene.root()).meets(notice)) << button;
    }
}

// The summary may come before the end or seconds after it. What comes once the next round runs doesn't belong to this
// one.
TEST_F(Result, FillsInAsServersTell) {
    log_in();
    server.on_line = [](auto&, auto& line) { return line.starts_with("playerlost"); };
    enter("duel");
    server.join("Bob", "duel");
    start_round();
    advance_ms(1200);
    play_to_the_top();
    advance_ms(5000);   // Bob plays on
    server.send("Ann", "endgame");
    ASSERT_TRUE(wait_until([this] { return at_result() || (advance_ms(500), false); }));
    EXPECT_TRUE(says("1st") && says("2nd")) << "as far as we saw it ourselves";
    EXPECT_TRUE(says("Survived"));
    server.send("Ann", "gstats 2 0 1:40:12:1:3:4:50:400:120:60:30,2:40:12:1:9:4:50:400:120:60:30");
    EXPECT_TRUE(wait_for("BERSERKER"));
    EXPECT_TRUE(says("Yld%") && says("Bob"));
}

// Fault: after a duel that one of the two had left, nobody was listed.
TEST_F(Result, ListsWhoLeftDuringTheRound) {
    log_in();
    server.on_line = [](auto&, auto& line) { return line.starts_with("playerlost"); };   // a server without a summary
    enter("duel");
    server.join("Zoe", "duel");
    ASSERT_TRUE(wait_until([] { return Net->players.size() > 1; }));
    start_round();
    advance_ms(1200);
    server.drop("Zoe");
    ASSERT_TRUE(wait_until([] { return Net->players.size() == 1; }));
    play_to_the_top();
    server.send("Ann", "endgame");
    ASSERT_TRUE(wait_until([this] { return at_result() || (advance_ms(500), false); }));
    for (const char* word : {"HOW IT WENT", "2nd", "Zoe"}) EXPECT_TRUE(says(word)) << word;
}

TEST_F(Result, RanksRiseOnce) {
    log_in();
    const auto report = [this](const char* line) {
        server.send("Ann", std::string("pline 0 \x18`g") + line);
        for (int i = 0; i < 10; ++i) frame();
    };
    Settings->crest_seen_tier = -2;
    report("1760|60|1|12|Diamond|8|4>5");
    ASSERT_TRUE(part<CrestEvolve>());
    EXPECT_EQ(Settings->crest_seen_tier, 5);
    int told = 0;
    for (const std::string& line : server.take_lines("Ann")) told += line.find("`K4>5") != line.npos;
    EXPECT_EQ(told, 1);
    advance_ms(5000);
    report("1760|60|1|12|Diamond|8|");
    EXPECT_FALSE(part<CrestEvolve>());
    // Fault: a server that told of one rise after the other kept the pointer from every button
    report("1860|60|1|12|Diamond|8|5>6");
    EXPECT_FALSE(part<CrestEvolve>());
    advance_ms(60'000);
    report("1860|60|1|12|Diamond|8|5>6");
    EXPECT_TRUE(part<CrestEvolve>());
}

// ---- The player's own pages

struct OwnPages : ShellTest {
    void show(const char* page) {
        main->shell->go(page);
        frame();
        frame();
    }
};

TEST_F(OwnPages, ACareerIsStillThereWithoutConnection) {
    server.add_profile("Ann", 1710);
    server.profiles["ann"].set("ppm", std::string(20'000, '9'));
    log_in();
    ASSERT_TRUE(wait_until([this] {
        return main->records->career->now().online["games"].integer() > 0 || (main->records->career->request(), false);
    }));
    Net->ladders["pure"] = {.rating = 2350, .games = 80, .rank = RankCrest::RANK_MAX};
    Net->ladders_changed.emit(Net->ladders);
    frame();
    close();   // the program ends, and starts without a network
    open_shell();
    show("career");
    EXPECT_TRUE(says("Last updated just now"));
    const CareerRecord known = main->records->career->now();
    EXPECT_EQ(known.rating, 1710);
    EXPECT_EQ(known.ladders.front().tier, "Legend") << "no rating alone makes one";
    EXPECT_GT(known.cached_at, 0);
    EXPECT_LE(known.online["ppm"].text().size(), 80u) << "a server's endless words stay on the page";
    Settings->nick = "Bob";
    EXPECT_EQ(main->records->career->now().rating, 0) << "another one's";
}

// Fault: where texts are large, "No password saved" left three letters a line for the text beside it.
TEST_F(OwnPages, LargeTextsLeaveRoomForWords) {
    set_phone(true);
    Settings->ui_size_touch = 140;
    resize({390, 844});
    show("career");
    advance_ms(400);
    ASSERT_TRUE(says("No password saved"));
    EXPECT_GT(find_text("Identifies you automatically")->size().x, 120);
    resize({640, 360});   // side by side, cards had no room for whole words
    show("solo_achv");
    advance_ms(400);
    ASSERT_TRUE(says("First Steps"));
    EXPECT_GT(find_text("First Steps")->size().x, 120);
}

TEST_F(OwnPages, MyMonthBeginsWithTheNewestOne) {
    const std::string now = MonthLog::key_of(), before = MonthLog::prev_key();
    for (const std::string& month : {now, before}) Settings->month_stats.set(month, Map{{"solo", 3}});
    const auto shows = [this](const std::string& month) {
        const auto* const tab = dynamic_cast<Toggle*>(named("month " + month));
        return tab && tab->on();
    };
    show("recap");
    EXPECT_TRUE(shows(now));
    click(*named("month " + before));
    frame();
    EXPECT_TRUE(shows(before));
    resize({900, 600});
    frame();
    EXPECT_TRUE(shows(before));
    show("career");
    show("recap");
    EXPECT_TRUE(shows(now));
}

TEST_F(OwnPages, CrestsTurnAndLeadIntoTheirRoomByPadAlone) {
    set_pad(true);
    log_in();
    show("ranked");
    press_pad(Pad::down);
    named("ladder pure")->steer_to();
    EXPECT_FALSE(says("PLAY PURE"));
    press_pad(Pad::a);
    advance_ms(400);
    ASSERT_TRUE(says("PLAY PURE"));
    EXPECT_EQ(focused(), "ladder pure");
    press_pad(Pad::down);
    EXPECT_EQ(focused(), "play pure");
    press_pad(Pad::a);
    EXPECT_TRUE(wait_until([] { return Net->current_channel == "Pure"; }));
}

TEST_F(OwnPages, HomeCallsALadderByItsName) {
    Net->ladders["fastpure"] = {.rating = 1500, .games = 3, .delta = -12, .has_delta = true};
    show("home");
    EXPECT_TRUE(says("FAST PURE RATING"));
}

TEST_F(OwnPages, BoardsAreThoseThatTheServerHas) {
    server.answers["ladder"] = "{\"ladder\":[]}\n+OK\n";   // the server names its ladders only with the second answer
    log_in();
    show("ranked");
    click(*named("view board"));
    ASSERT_TRUE(wait_for("Nobody is on this board yet."));
    click(*named("board orbit"));
    ASSERT_TRUE(wait_until([this] { return named("board duel"); }));
    EXPECT_FALSE(named("board orbit"));
    EXPECT_TRUE(dynamic_cast<Toggle&>(*named("board ")).on()) << "its table has taken the place of the other";
}

TEST_F(OwnPages, ABoardIsAskedForOnceAndSaysWhereThePlayerStands) {
    int asked = 0;
    server.answers["ladder"] =
        R"({"ladder":[{"nick":"Bob","tier":"Gold","rating":1500,"games":9}, 3],"boards":[{"id":"","name":"Overall"},{"id":"../x","name":"no"}]})"
        "\n+OK\n";
    Net->ladder_result.connect(&ear, [&asked](const std::string&, const Map&) { ++asked; });
    log_in();
    show("ranked");
    click(*named("view board"));
    ASSERT_TRUE(wait_for("1500"));
    EXPECT_TRUE(says("Not on this board yet."));
    EXPECT_FALSE(named("board ../x"));
    for (const char* page : {"home", "ranked"}) show(page);
    advance_ms(1000);
    EXPECT_EQ(asked, 1);
    click(*named("friends only"));
    frame();
    EXPECT_TRUE(says("None of your friends"));
}
