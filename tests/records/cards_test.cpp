#include "records_fixture.h"
#include "base/encoding.h"
#include "core/maker.h"
#include "core/palette.h"
#include "platform/system/files.h"
#include "support/web_server.h"
#include "ui/records/recap_card.h"
#include "ui/records/replay_list.h"
#include "ui/records/replays.h"
#include "ui/records/share_card.h"

using Cards = RecordsTest;

TEST_F(Cards, TilesOfAMonth) {
    const auto captions = [](const Map& month) {
        std::string all;
        for (auto& tile : RecapCard::tiles_of(month))
            all += tile.caption + "=" + tile.value + (tile.detail.empty() ? "" : " (" + tile.detail + ")") + "; ";
        return all;
    };
    EXPECT_EQ(captions({{"games", 3}, {"solo", 3}, {"secs", 59}, {"lines", 40}, {"mode", List{"Sprint", 2}}}),
        "GAMES=3 (3 solo); SOLO FAVOURITE=Sprint (2 runs); LINES CLEARED=40 (in solo play); ");
    EXPECT_EQ(
        captions({{"games", 8}, {"online", 8}, {"wins", 3}, {"streak", 1}, {"secs", 3660}, {"rival", List{"Bob", 1}}}),
        "GAMES=8 (8 online); WINS=3 (38% of online games); TIME PLAYED=1h 01m; ");
    EXPECT_EQ(captions({{"fights", 4}, {"fwins", 1}, {"fighter", List{"iron_fist", 3}}, {"secs", 600}}),
        "GAMES=0; TIME PLAYED=10m; PUGILOX=1 won (of 4 · mostly Iron Fist); ");
}

TEST_F(Cards, SavedInTheFirstFolderThatTakesIt) {
    write_file(folder.path + "/taken", "");
    std::string path;
    ShareCard{.nick = "Zoé B"}.save(
        &ear, [&](const std::string& saved) { path = saved; }, {folder.path + "/taken/x", folder.path + "/cards"});
    for (int i = 0; i < 200 && path.empty(); ++i) frame();
    ASSERT_TRUE(path.starts_with(folder.path + "/cards/zelvarin-Zo__B-")) << path;
    const Pixels card = load_pixels(path);
    EXPECT_EQ(card.width, 1200);
    EXPECT_EQ(card.height, 630);
}

// Fault: the light theme's dark letters stood on the cards' dark ground.
TEST_F(Cards, NamesStandOutInLightThemesToo) {
    for (const char* theme : {"Synthwave", "Classic"}) {
        Palette->apply_theme(theme);
        Target target(1);
        target.paint(CardExport::SIZE, [](Canvas& c) { ShareCard{.nick = "WWWWWW"}.draw(c); });
        const Pixels card = target.pixels();
        int bright = 0;
        for (int y = 220; y < 340; ++y)
            for (int x = 60; x < 360; ++x) bright += card.at(x, y).g > 0.86f;
        EXPECT_GT(bright, 1000) << theme;
    }
}

TEST_F(Cards, ReplayLabels) {
    ReplayRecord record{.players = {{1, {"Ann"}}, {2, {"\x03"
                                                       "Bob"}}},
        .duration_ms = 61999,
        .tag = "Orbit"};
    EXPECT_TRUE(replay_label(record).ends_with("\nAnn, Bob · 1m01s · Orbit"));
    record.duration_ms = 59999;
    record.players.clear();
    EXPECT_TRUE(replay_label(record, false).ends_with("\ngame · 59s"));
}

TEST_F(Cards, ReplayLinks) {
    WebServer site;
    set_maker_values({{"site", site.url("")}});
    const std::string path = ReplayFiles::path_of(7), link = "https://game.example/r/7";
    ReplayFiles::write(
        path, {{"date", 7}, {"events", List{Map{{"k", "f"}, {"s", 1}, {"b", to_base64(std::string(264, '\1'))}}}}});
    ReplaySharing& sharing = main->records->replays->sharing;
    const auto share = [&](const WebServer::Reply& reply) {
        site.answer("/replays/share.php", reply);
        sharing.share_link(path);
        sharing.share_link(path);   // nothing while the first one runs
        const size_t before = told.size();
        wait_until([&] { return told.size() > before; });
        return take_told().back();
    };
    const std::string host = site.url("").substr(7);
    EXPECT_EQ(share({.body = R"({"ok":false,"error":"Too long"})"}), "🎞 Too long");
    EXPECT_EQ(share({.body = R"({"error":")" + std::string(100'000, 'E') + "\"}"}), "🎞 " + std::string(300, 'E') + "…")
        << "fault: it covered the window";
    EXPECT_EQ(share({.status = 500}), "🎞 The replay could not be shared (500).");
    EXPECT_EQ(share({.body = R"({"ok":true})"}), "🎞 The replay could not be shared (200).") << "no address, no link";
    EXPECT_EQ(share({.how = WebServer::Reply::nonsense}), "🎞 " + host + " did not answer. Try again in a moment.");
    EXPECT_EQ(site.take_requests().size(), 5u);
    EXPECT_EQ(share({.body = R"({"ok":true,"url":")" + link + "\"}"}), "🔗 Link copied: " + link);
    EXPECT_EQ(Replay->list()[0].web_url, link);
    site.take_requests();
    sharing.share_link(path);
    EXPECT_EQ(take_told(), Lines{"🔗 Link copied: " + link});
    EXPECT_TRUE(site.take_requests().empty()) << "the link is known";
    set_maker_values({});
}
