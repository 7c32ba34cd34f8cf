// The maker's site as HOME hears it: news, and what is kept for a start without a network.
#include "core/i18n.h"
#include "core/maker.h"
#include "support/main_screen_fixture.h"
#include "support/web_server.h"
#include "ui/frame/screens.h"
#include "ui/kit/popups.h"
#include "ui/lobby/friends.h"
#include "ui/records/feed_cache.h"
#include "ui/records/news_feed.h"
#include "ui/records/records.h"

static Value rows(std::string_view json) { return *parse_json(json); }

TEST(News, Dates) {
    struct {
        const char *text, *shown;
    } cases[] = {{"Nov 18, 2026", "Nov 18, 2026"}, {"Sept 3, 2026", "Sep 3, 2026"}, {"sep 3, 2026", "Sep 3, 2026"},
        {"Nov. 1, 2026", "Nov 1, 2026"}, {"SEPT 3, 2026", ""}, {"Nov  3, 2026", ""}, {"ovD 3, 2026", ""},
        {"Nov 3 2026", ""}, {"3, 2026", ""}, {"", ""}};
    for (const auto& [text, shown] : cases) {
        const double date = NewsFeed::date_unix(text);
        EXPECT_EQ(date == 0 ? "" : NewsFeed::date_text(date), shown) << text;
    }
}
TEST(News, ReleaseNotesComeFirstWhileTheyAreTheNewest) {
    const double now = NewsFeed::date_unix("Nov 20, 2026");
    const auto shown = NewsFeed::read(
        rows(
            R"([{"title": "One", "date": "Nov 1, 2026"}, {"title": "Old", "date": "Oct 1, 2026"}, {"title": " "}, 7, {"title": "No date"}])"),
        now);
    ASSERT_EQ(shown.size(), 3u);
    EXPECT_EQ(shown[0].date, "Nov 18, 2026");
    EXPECT_EQ(shown[1].title, "One");
    EXPECT_EQ(shown[2].title, "No date");
    const auto newer = NewsFeed::read(rows(R"([{"title": "New", "date": "Nov 19, 2026"}])"), now);
    EXPECT_EQ(newer[0].title, "New");
}

struct FeedsTest : MainScreenTest {
    FeedsTest() { shell = true; }
    ~FeedsTest() override { set_maker_values({}); }
};

TEST_F(FeedsTest, KeepsTheLastNewsWhenTheSiteFails) {
    WebServer site;
    site.answer(
        "/news.json", {.body = R"({"news": [{"title": "A cup", "date": "Nov 19, 2026", "image": "/cup.png"}]})"});
    site.answer("/cup.png", {.body = "no picture at all"});
    set_maker_values({{"site", site.url("")}});
    open();
    ASSERT_TRUE(wait_for("A cup"));
    for (const char* body : {"<html>", R"([{"date": "Nov 20, 2026"}])"}) {
        close();
        site.answer("/news.json", {.body = body});
        open();
        advance_ms(500);
        EXPECT_TRUE(says("A cup")) << body;
        EXPECT_EQ(cached_feed("news").list()[0]["title"].text(), "A cup") << body;
    }
}
// Fault: a press that came just as the news turned opened an item that nobody had read yet.
TEST_F(FeedsTest, APressOnNewsThatJustTurnedMeansTheItemBefore) {
    WebServer site;
    site.answer(
        "/news.json", {.body = R"({"news": [{"title": "A cup"}, {"title": "A storm"}]})"});   // undated: never old
    set_maker_values({{"site", site.url("")}});
    open();
    ASSERT_TRUE(wait_for("A cup"));   // after this release
    ASSERT_TRUE(wait_for("A storm"));
    click(*scene.root().find("news"));
    advance_ms(500);   // the item before has faded
    ASSERT_TRUE(main->popups->top());
    EXPECT_TRUE(says("A cup"));
}
TEST_F(FeedsTest, TheReleaseIsToldInThePlayersLanguage) {
    open();
    const std::string english = main->records->news->all().at(0).text;
    I18n->set_language("de");
    main->screens->rebuild();
    frame();
    const std::string german = main->records->news->all().at(0).text;
    EXPECT_NE(german, english) << "the first words of whats_new.h need a translation";
    EXPECT_TRUE(says(german));
}
TEST_F(FeedsTest, BusiestHourIsKept) {
    WebServer site;
    site.answers("/servers/counts.php",
        {{.body = R"({"ok": true, "busy": {"peak": 42}, "waiting": [{"n": "Bob", "c": "#pure"}, {"c": "x"}, 3]})"},
            {.body = R"({"ok": true})"}});
    set_maker_values({{"site", site.url("")}});
    open();
    ASSERT_TRUE(wait_until([this] { return main->friends->presence.busy_hour == 18; }));
    ASSERT_EQ(main->friends->presence.waiting.size(), 1u);
    main->friends->ask_feed();
    ASSERT_TRUE(wait_until([this] { return main->friends->presence.waiting.empty(); }));
    EXPECT_EQ(main->friends->presence.busy_hour, 18);
}
