// What follows a run of the daily puzzle: streak, result, lines to share, and the board on the maker's site.
#include "ui/solo/daily.h"
#include "base/clock.h"
#include "core/i18n.h"
#include "core/maker.h"
#include "core/settings.h"
#include "platform/system/crypto.h"
#include "support/main_screen_fixture.h"
#include "support/web_server.h"
#include "ui/frame/screens.h"
#include "ui/frame/whats_new.h"
#include "ui/kit/popups.h"
#include "ui/records/achievements.h"
#include "ui/solo/daily_share.h"

namespace {

constexpr const char *SUBMIT = "/daily/submit.php", *BOARD = "/daily/board.php";

struct DailyTest : MainScreenTest {
    WebServer site;

    DailyTest() {
        set_maker_values({{"site", site.url("")}, {"daily_key", "0123456789abcdef0123"}});
        services = std::make_unique<Services>();
        Settings->whatsnew_seen = WHATS_NEW_ID;
        Settings->nick_chosen = true;
        Settings->nick = "Ann";
        open();
    }
    ~DailyTest() override { set_maker_values({}); }

    void play(int score) {   // a whole run
        Game->start_local_game({.mode = "daily"});
        main->screens->show_game();
        frame();
        Game->score = score;
        Game->end_game(false);
        advance_ms(1000);
    }
    std::vector<Map> submissions() {
        std::vector<Map> all;
        for (const WebServer::Request& request : site.take_requests())
            if (request.path == SUBMIT) all.push_back(parse_json(request.body).value_or(Value()).map());
        return all;
    }
    static std::string day(int from_today) {
        const Date date = utc_date(unix_time() + from_today * 86400.0);
        return fmt("%d-%02d-%02d", date.year, date.month, date.day);
    }
};

}

// Faults: a run that ended after midnight found its streak broken; after a day with a wrong clock, the streak stood
// still until that day.
TEST_F(DailyTest, TheStreakCountsTheRunsOwnDay) {
    const struct {
        int counted, run, before, after;
    } cases[] = {
        {-1, 0, 5, 6}, {-2, 0, 5, 1}, {0, 0, 5, 5}, {-2, -1, 5, 6}, {-1, -1, 5, 5}, {0, -1, 5, 5}, {90, 0, 5, 1}};
    for (auto [counted, run, before, after] : cases) {
        Settings->daily_streak_day = day(counted);
        Settings->daily_streak = before;
        Game->start_local_game({.mode = "daily"});
        Game->daily.info.day = day(run);
        main->daily->show_result();
        EXPECT_EQ(Settings->daily_streak, after) << counted << " " << run;
        EXPECT_EQ(Settings->daily_local_best_day, day(run));
    }
    Settings->daily_streak_day = day(-2);
    EXPECT_EQ(Daily::streak(), 0);
}

// Fault: the tasks were English in all languages.
TEST_F(DailyTest, TasksAreTranslatedSentenceBySentence) {
    I18n->set_language("de");
    EXPECT_EQ(Daily::task("No sticks, from level 40. Score before you top out."),
        "Keine Stangen, ab Level 40. Punkte, bevor das Feld voll ist.");
    ASSERT_FALSE(DailyPuzzles::library_v2().empty());
    for (const Value& puzzle : DailyPuzzles::library_v2()) {
        const std::string english = puzzle["desc"].text(), task = Daily::task(english);
        for (const std::string& sentence : split(english, '.')) {
            EXPECT_TRUE(sentence.empty() || task.find(sentence) == task.npos) << english;
        }
    }
    I18n->set_language("zh");
    EXPECT_EQ(Daily::task("Mostly Ts. 35 pieces, as many points as you can."), "多是 T。35 个方块，尽可能多拿分。");
}

TEST_F(DailyTest, ASubmissionReachesTheBoard) {
    site.answer(SUBMIT, {.body = R"({"ok": true})"});
    Settings->daily_local_best_day = day(-1);
    Settings->daily_local_best = 9000;
    play(4200);
    EXPECT_TRUE(says("RUN ENDED") && says("4200 pts"));
    click_text("SUBMIT SCORE");
    ASSERT_TRUE(wait_for("✓ SUBMITTED"));
    const std::vector<Map> sent = submissions();
    ASSERT_EQ(sent.size(), 1u);
    const Map& record = sent[0];
    const std::string text = fmt("%s|%d|4200|ann|%s|0123456789abcdef0123", record["day"].text(),
        record["puzzle_id"].integer(), record["device"].text());
    EXPECT_EQ(record["sig"].text(), sha256(text).substr(0, 16));
    EXPECT_EQ(record["handle"].text(), "Ann");
    EXPECT_EQ(record["device"].text().size(), 16u);
    EXPECT_FALSE(record.has("queued"));
    EXPECT_TRUE(Achievements::has("daily_first"));

    click_text("PLAY AGAIN");
    EXPECT_TRUE(Game->playing && Game->daily.on());
    Game->end_game(false);
    advance_ms(1000);
    EXPECT_TRUE(says("already submitted"));
    EXPECT_EQ(Settings->daily_local_best, 4200) << "the best run of this day";
    EXPECT_FALSE(says("SUBMIT SCORE"));
}

TEST_F(DailyTest, WithoutAConnectionTheScoreWaits) {
    site.answer(SUBMIT, {.status = 502, .body = R"({"ok": false, "error": "busy"})"});
    play(300);
    click_text("SUBMIT SCORE");
    ASSERT_TRUE(wait_for("✓ SAVED"));
    const Map first = submissions().at(0);
    close();

    site.answer(SUBMIT, {.body = R"({"ok": true, "rank": 3, "total": 17})"});
    open();
    advance_ms(5000);
    EXPECT_TRUE(submissions().empty());
    advance_ms(1100);
    ASSERT_TRUE(wait_for("#3 of 17"));
    const std::vector<WebServer::Request> asked = site.take_requests();
    const auto again = std::find_if(asked.begin(), asked.end(), [](auto& request) { return request.path == SUBMIT; });
    ASSERT_NE(again, asked.end());
    const Value record = parse_json(again->body).value_or(Value());
    EXPECT_EQ(record["sig"], first["sig"]);
    EXPECT_TRUE(record["queued"].flag());
    EXPECT_EQ(again->body, to_json(record, Order::by_key));
    EXPECT_EQ(Settings->daily_pending.size(), 0u);
    EXPECT_EQ(Settings->daily_submit_day, first["day"].text());
}

// Fault: the answer to an old score also dropped the one that had been kept meanwhile.
TEST_F(DailyTest, OnlyTheScoreThatWasSentLeavesTheQueue) {
    site.answer(SUBMIT, {.body = R"({"ok": true})"});
    Settings->daily_submit_day = day(0);
    Settings->daily_pending = {{"day", day(-1)}, {"score", 1}};
    main->daily->board.flush_pending();
    main->daily->board.flush_pending();   // nothing while the first one is on its way
    Settings->daily_pending = {{"day", day(0)}, {"score", 2}};
    ASSERT_TRUE(wait_for("Your Daily score is on the board"));
    EXPECT_EQ(submissions().size(), 1u);
    EXPECT_EQ(Settings->daily_pending["score"].integer(), 2);
    EXPECT_EQ(Settings->daily_submit_day, day(0)) << "a late score doesn't open today's board again";
}

// Fault: a refusal without a reason counted as accepted.
TEST_F(DailyTest, ARefusalNeedsNoReason) {
    site.answer(SUBMIT, {.body = R"({"ok": false, "error": ""})"});
    play(300);
    click_text("SUBMIT SCORE");
    EXPECT_TRUE(wait_for("Network error"));
    EXPECT_EQ(Settings->daily_submit_day, "");
}

TEST_F(DailyTest, ARefusalIsShownAndNotKept) {
    site.answer(SUBMIT, {.status = 404, .body = R"({"ok": false, "error": "[b]That name is taken"})"});
    play(300);
    click_text("SUBMIT SCORE");
    EXPECT_TRUE(wait_for("[b]That name is taken"));
    EXPECT_EQ(Settings->daily_pending.size(), 0u);
    EXPECT_FALSE(dynamic_cast<Button*>(find_text("SUBMIT SCORE"))->disabled());
}

TEST_F(DailyTest, TheBoardOrTodaysCopy) {
    Map got;
    const auto ask = [&] {
        got = {};
        main->daily->board.fetch_board({&ear, [&got](const Map& board) { got = board; }});
        wait_until([&got] { return got.size() > 0; });
    };
    site.answer(BOARD, {.body = fmt(R"({"ok": true, "day": "%s", "total": 9})", day(0))});
    Settings->daily_handle = "A&B";
    ask();
    EXPECT_EQ(got["total"].integer(), 9);
    EXPECT_EQ(got["me_handle"].text(), "A&B");
    site.answer(BOARD, {.status = 500});
    ask();
    EXPECT_EQ(got["total"].integer(), 9);
    Settings->daily_handle = "C";
    ask();
    EXPECT_EQ(got["error"].text(), "Couldn't reach the daily board at 127.0.0.1:" + std::to_string(site.port()) + ".");
}

TEST_F(DailyTest, WhatIsShared) {
    const DayRecord today = DailyPuzzles::for_today();
    const std::string title = fmt("Zelvarin Daily #%d · %s", today.puzzle_id + 1, today.puzzle["name"].text()),
                      page = DailyBoard::page_name();
    EXPECT_EQ(main->daily->share_text(today, 1234, false, {3, 17}), title + " · 1,234 pts · #3 of 17 · " + page);
    Settings->daily_streak_day = day(-1);
    Settings->daily_streak = 1;
    play(900);
    const std::string text = main->daily->share_text(today, 900);
    EXPECT_TRUE(text.starts_with(title + "\n❌ ")) << text;
    EXPECT_TRUE(text.ends_with("\n🔥 2-day streak\n" + page)) << text;
}

TEST(DailyShare, OneLineAboutARun) {
    const struct {
        const char* type;
        int par, quads, ms, pieces, moves, score;
        bool met;
        const char* line;
    } cases[] = {
        {"sprint", 90'000, 0, 83'456, 0, 0, 0, true, "1:23.4 · par 1:30"},
        {"sprint", 90'000, 0, 83'456, 0, 0, 12'345, false, "12,345 pts"},
        {"fewest_moves", 4, 0, 0, 0, 6, 0, true, "6 moves · par 4"},
        {"fewest_pieces", 4, 0, 0, 6, 0, 0, false, "6 pieces"},
        {"quads", 0, 1, 0, 0, 0, 0, true, "1 Quad"},
        {"endurance", 0, 0, 0, 0, 0, 1'234'567, false, "1,234,567 pts"},
    };
    for (const auto& one : cases)
        EXPECT_EQ(DailyShare::measure(
                      {one.type, one.par, 0, one.quads, one.ms, one.pieces, one.moves, {}}, one.score, one.met),
            one.line);
    EXPECT_EQ(DailyShare::clears_grid({1, 2, 3, 4, 9}), "🟦🟩🟧🟪🟪");
    EXPECT_EQ(DailyShare::clears_grid({}), "");
    const std::string many = DailyShare::clears_grid(std::vector<int>(31, 1));
    EXPECT_EQ(std::count(many.begin(), many.end(), '\n'), 2);
    EXPECT_TRUE(many.ends_with("🟦 +1"));
}
