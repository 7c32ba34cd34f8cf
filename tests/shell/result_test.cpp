// The page that follows each online round, and the player's own pages.
#include "base/clock.h"
#include "core/audio.h"
#include "game/replay.h"
#include "support/shell_fixture.h"
#include "ui/kit/scenes/crest_evolve.h"
#include "ui/records/career.h"
#include "ui/records/last_round.h"
#include "ui/shell/pages.h"

struct Result : ShellTest {
    void play_and_lose() {                         // against Bob, who has no game of his own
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
    advance_ms(900);                               // sooner, Enter belongs to the round
    press("ui_accept");
    EXPECT_TRUE(wait_until([this] { return main->round->in_progress; }) || Net->ready_map[Net->our_slot]);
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

// The summary may come before the end or seconds after it; what comes with the next round is not of this one.
TEST_F(Result, FillsInAsServersTell) {
    log_in();
    server.on_line = [](auto&, auto& line) { return line.starts_with("playerlost"); };
    enter("duel");
    server.join("Bob", "duel");
    start_round();
    advance_ms(1200);
    play_to_the_top();
    server.send("Ann", "endgame");
    ASSERT_TRUE(wait_until([this] { return at_result() || (advance_ms(500), false); }));
    EXPECT_TRUE(says("Standings arrive"));
    server.send("Ann", "gstats 2 0 1:40:12:1:3:4:50:400:120:60:30,2:40:12:1:9:4:50:400:120:60:30");
    EXPECT_TRUE(wait_for("HOW IT WENT"));
    EXPECT_TRUE(says("BERSERKER") && says("Bob"));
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
}
