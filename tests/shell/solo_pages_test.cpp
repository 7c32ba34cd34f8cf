// The shell's pages for playing alone.
#include "base/clock.h"
#include "core/maker.h"
#include "support/shell_fixture.h"
#include "support/web_server.h"
#include "ui/connect/carousel.h"
#include "ui/solo/daily.h"

struct SoloPages : ShellTest {
    void go(const char* page) {
        main->shell->go(page);
        frame();
        frame();
    }
};

TEST_F(SoloPages, AGameIsTwoPressesAway) {
    go("solo");
    EXPECT_EQ(focused(), "marathon");
    press("ui_accept");
    frame();
    frame();
    ASSERT_TRUE(says("rack up the highest score"));
    press("ui_accept");
    frame();
    EXPECT_TRUE(Game->playing && Game->marathon);
}

// Fault: Back opened the classic choice of game types, wherever one had come from.
TEST_F(SoloPages, BackLeadsToThePage) {
    go("solo");
    for (const char* mode : {"sprint", "specials", "map"}) {
        click(*named(mode));
        frame();
        ASSERT_TRUE(main->popups->any_open()) << mode;
        press("ui_cancel");
        frame();
        frame();
        EXPECT_FALSE(main->popups->any_open()) << mode;
        EXPECT_EQ(main->shell->at(), "solo");
    }
    click(*named("map"));
    frame();
    click_text("CONTINUE");
    frame();
    press("ui_cancel");
    frame();
    frame();
    EXPECT_TRUE(says("designed by")) << "back to the map's card";
}

// Fault: pages stood still until something else happened, also when a new day began.
TEST_F(SoloPages, WhoWaitsForTheNextPuzzleSeesItCome) {
    Settings->daily_local_best_day = DailyPuzzles::utc_day();
    go("daily_board");
    ASSERT_TRUE(says("new puzzle in") && says("COPY RESULT"));
    set_frame_ms(600000);
    advance_ms(24 * 3600 * 1000);
    EXPECT_TRUE(says("play to keep it") && says("PLAY TODAY'S PUZZLE"));
}

TEST_F(SoloPages, ScoresOfAllVersionsAreShown) {
    go("solo_scores");
    EXPECT_TRUE(says("No scores yet."));
    Settings->mode_scores = {{"sprint", List{Map{{"name", "Ann"}, {"score", 45123}}}}, {"puresurvival", List{95}},
        {"marathon", 7}, {"map", List{3}}};
    main->shell->refresh();
    frame();
    EXPECT_TRUE(says("PURE SURVIVAL") && says("—") && says("95s"));
    EXPECT_FALSE(says("MARATHON"));
    click(*named("scores sprint"));
    frame();
    EXPECT_TRUE(says("Ann") && says("45.12s"));
    go("solo");
    EXPECT_TRUE(says("Best 45.12s"));
}

// Fault: with the largest texts, upright phones showed who had a best score, but not the score.
TEST_F(SoloPages, ScoresFitUprightPhonesWithLargeTexts) {
    set_phone(true);
    Settings->ui_size_touch = 150;
    resize({390, 844});
    Settings->mode_scores = {{"marathon", List{Map{{"name", "Ann"}, {"score", 12000}}}}};
    go("solo_scores");
    ASSERT_TRUE(says("12000"));
    EXPECT_LT(find_text("12000")->rect_in(scene.root()).right(), scene.size().x);
}

struct DailyBoardPages : SoloPages {
    WebServer site;
    ~DailyBoardPages() override { set_maker_values({}); }
    static constexpr const char* BOARD = "/daily/board.php";
    int asked() {
        int count = 0;
        for (const auto& request : site.take_requests()) count += request.path == BOARD;
        return count;
    }
};

TEST_F(DailyBoardPages, TheDaysBoard) {
    go("daily_board");
    EXPECT_TRUE(says(DailyPuzzles::for_today().puzzle["desc"].text())) << "without a site the puzzle is there";
    EXPECT_FALSE(says("TODAY'S TOP 20"));

    set_maker_values({{"site", site.url("")}, {"daily_key", "0123456789abcdef0123"}});
    site.answer(BOARD,
        {.body = fmt(R"({"ok": true, "day": "%s", "name": "Hooks", "total": 57, "me": {"rank": 2, "score": 1234567},
        "top": [{"handle": "[b]Bob", "score": 2000000}, {"handle": "ANN", "score": 1234567}, 7], "yesterday": {"handle": "Cid", "score": 9000}})",
             DailyPuzzles::utc_day())});
    go("home");
    main->shell->go("daily_board");
    EXPECT_TRUE(says("Loading today's board..."));
    ASSERT_TRUE(wait_for("#2 of 57  ·  1,234,567 points"));
    EXPECT_TRUE(says("[b]Bob") && says("57 players today") && says("Cid won with 9,000 points"));
    go("home");
    go("daily_board");
    EXPECT_TRUE(says("[b]Bob")) << "it is still fresh";
    EXPECT_EQ(asked(), 1);
    constexpr int DAY_S = 24 * 3600;
    const auto pass = [this](int seconds) { set_frame_ms(1000 * seconds), frame(), set_frame_ms(16); };
    pass(DAY_S - int(int64_t(unix_time()) % DAY_S) - 30);
    int boards = 0;
    click_text("REFRESH");   // fault: the new day began too soon after this for another board
    ASSERT_TRUE(wait_until([&] { return (boards += asked()) == 1; }));
    pass(31);
    main->shell->refresh();
    EXPECT_TRUE(wait_until([&] { return (boards += asked()) == 2; })) << "a new day has a new board";

    site.answer(BOARD, {.status = 500, .body = "no"});
    Settings->daily_handle = "Somebody else";   // so that no kept copy is shown
    click_text("REFRESH");
    EXPECT_TRUE(says("[b]Bob"));
    EXPECT_TRUE(wait_for("Couldn't reach the daily board"));

    site.answer(BOARD, {.body = R"({"ok": true, "total": 0})"});   // some sites leave out an empty list
    click_text("REFRESH");
    EXPECT_TRUE(wait_for("Nobody has posted a score today"));
}
