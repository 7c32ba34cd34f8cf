#include "game/replay.h"
#include "base/clock.h"
#include "base/encoding.h"
#include "core/maker.h"
#include "game_fixture.h"
#include "platform/system/files.h"

namespace {

class ReplayFilesTest : public GameTest {
protected:
    ReplayFilesTest() { Replay.start(); }
    ~ReplayFilesTest() override { Replay.stop(); }

    static Value board(int cell) { return to_base64(std::string(264, char(cell))); }
    static Map document(int64_t date, bool fav = false) {
        return {{"date", date}, {"players", Map{{"1", Map{{"nick", "Ann"}}}}}, {"fav", fav}, {"duration_ms", 5000},
            {"events", List{Map{{"k", "f"}, {"t", 100}, {"s", 1}, {"b", board(3)}}}}};
    }
};

TEST_F(ReplayFilesTest, TheOldestPlainOnesGo) {
    for (int i = 1; i <= 106; ++i) ReplayFiles::write(ReplayFiles::path_of(i), document(i, i % 20 == 0));
    write_file("replays/7.txt", "{}");
    write_file("replays/list.json", "[1]");
    write_file("replays/odd.json", R"({"date": "today", "events": 5})");   // fault: listed as "Jan 1, 1970"
    const int64_t now = int64_t(unix_time());
    const std::string being_saved = ReplayFiles::path_of(now), left = ReplayFiles::path_of(now - 2 * 3600);
    write_file(being_saved, "");
    write_file(left, "");   // fault: a killed game left this file for good
    const auto before = ReplayFiles::records();
    ASSERT_EQ(before.size(), 106u);
    ReplayFiles::prune(before);
    EXPECT_FALSE(file_exists(ReplayFiles::path_of(1)));
    EXPECT_EQ(ReplayFiles::records().size(), 105u) << "those with a star take no room from others";
    EXPECT_TRUE(file_exists("replays/list.json") && file_exists(being_saved));
    EXPECT_FALSE(file_exists(left));

    // Fault: a replay that was starred while a job looked for old ones was deleted all the same.
    Replay->set_favorite(ReplayFiles::path_of(7), true);
    ReplayFiles::prune(before, 0);
    EXPECT_TRUE(file_exists(ReplayFiles::path_of(7)));
    EXPECT_EQ(ReplayFiles::records().size(), 6u);
}

TEST_F(ReplayFilesTest, ListShowsChangesAtOnce) {
    ReplayFiles::write(ReplayFiles::path_of(50), document(50));
    ReplayFiles::write(ReplayFiles::path_of(60), document(60));
    ASSERT_EQ(Replay->list().size(), 2u);
    EXPECT_EQ(Replay->list()[0].date, 60);
    EXPECT_EQ(Replay->list()[0].players[1].nick, "Ann");
    Replay->set_favorite(ReplayFiles::path_of(50), true);
    EXPECT_TRUE(Replay->list()[1].fav);
    Replay->set_favorite(ReplayFiles::path_of(70), true);
    EXPECT_FALSE(file_exists(ReplayFiles::path_of(70)));
    Replay->remove(ReplayFiles::path_of(60));
    EXPECT_EQ(Replay->list().size(), 1u);
}

TEST_F(ReplayFilesTest, FilesFromStrangers) {
    set_maker_values({{"site", "https://game.example"}});
    const std::string file = folder.path + "/sent.json";
    const auto take_in = [&](const std::string& name) {
        std::string path = "?";
        Replay->import_replay(name, {this, [&path](const std::string& its) { path = its; }});
        frame(), frame();   // a job reads it
        return path;
    };
    const auto import = [&](const Map& document) {
        write_file(file, to_json(document));
        return take_in(file);
    };
    for (int i = 0; i < 3; ++i) EXPECT_EQ(import(document(1000)), ReplayFiles::path_of(1000 + i));
    EXPECT_TRUE(Replay->list()[0].fav);

    EXPECT_EQ(import({{"date", 5}}), "");
    EXPECT_EQ(import(document(0)), "");
    Map played = document(3000);   // fault: "You vs Ann, WON" for somebody else's
    played.set("seat", 1), played.set("won", true);
    ReplayFiles::write(ReplayFiles::path_of(3000), played);
    import(played);   // as 3001
    const auto records = Replay->list();
    EXPECT_EQ(records[0].own_seat, 0);
    EXPECT_FALSE(records[0].won);
    EXPECT_TRUE(records[1].own_seat == 1 && records[1].won.value_or(false));

    std::string swollen = R"({"date":1000,"events":[{})";
    for (int i = 0; i < ReplayFiles::MOST_VALUES / 2; ++i) swollen += ",{}";
    write_file(file, swollen + "]}");
    EXPECT_EQ(take_in(file), "") << "small on disk, huge in memory";
    write_file(file, "no JSON");
    EXPECT_EQ(take_in(file), "");
    EXPECT_EQ(take_in(folder.path + "/none"), "");

    Map hostile = document(2000);
    hostile.set("web_url", "https://elsewhere.example/x");
    hostile.set("run", "me");
    hostile.set("vs_chars", Map{{"1", "../../etc"}, {"99", "volt"}});
    hostile.set("players", Map{{"1", Map{{"nick", "Ann"}, {"x", 1}}}, {"12", Map{{"nick", "No seat"}}}});
    hostile.set(
        "events", List{Map{{"k", "f"}, {"t", 100}, {"s", 99}, {"b", board(200)}},
                      Map{{"k", "f"}, {"t", -5}, {"s", 2}, {"b", board(200)}}, Map{{"k", "?"}}, 7,
                      Map{{"k", "f"}, {"t", 200}, {"s", 2}, {"b", "AAAA"}}, Map{{"k", "sp"}, {"c", -2000000000}},
                      Map{{"k", "b"}, {"b", "x"}, {"cp", List{1, List{}}}}});
    const std::string path = import(hostile);
    const Map kept = Replay->read_full(path);
    for (const char* key : {"web_url", "run"}) EXPECT_FALSE(kept.has(key)) << key;
    EXPECT_EQ(kept["vs_chars"], Value(Map{{"1", ""}}));
    EXPECT_EQ(kept["players"], Value(Map{{"1", Map{{"nick", "Ann"}}}}));
    EXPECT_EQ(kept["events"].list().size(), 5u);
    ASSERT_TRUE(Replay->play(path));
    advance_ms(1000);
    EXPECT_EQ(Game->opp_fields[2], Field{}) << "cells that no field has are empty";
    set_maker_values({});
}

TEST_F(ReplayFilesTest, CopiesForOthers) {
    struct {
        std::vector<std::string> nicks;
        const char* name;
    } cases[] = {
        {{"~~", "!!"}, "zelvarin-replay-20240229-120000.json"},
        {{"", "Bob"}, "zelvarin-replay-20240229-120000-Bob.json"},
        {{"a.b/c_d-e", "abcdefghijklmnopqrst", "third"},
            "zelvarin-replay-20240229-120000-abc_d-e-vs-abcdefghijklmnop.json"},
    };
    for (auto& [nicks, name] : cases) {
        Map players;
        for (size_t i = 0; i < nicks.size(); ++i) players.set(std::to_string(i + 1), Map{{"nick", nicks[i]}});
        Map stored = document(1709208000, true);
        stored.set("players", players);
        const std::string path = ReplayFiles::path_of(1709208000);
        ReplayFiles::write(path, stored);
        write_file(folder.path + "/file", "");
        const std::string copy = Replay->export_replay(path, {"", folder.path + "/file/x", folder.path + "/out"});
        EXPECT_EQ(copy, folder.path + "/out/" + name);
        EXPECT_FALSE(ReplayFiles::read(copy).has("fav"));
        EXPECT_TRUE(ReplayFiles::read(path)["fav"].flag());
    }
    EXPECT_EQ(Replay->export_replay("replays/none.json"), "");
}

TEST_F(ReplayFilesTest, WebDocument) {
    Map round = document(100);
    round.set("winner", 2);
    round.set("channel", "#arena");
    round.set("players", Map{{"2", Map{{"nick", " [Bob] "}}}, {"1", Map{{"nick", "Ann"}}}});
    round.set(
        "events", List{Map{{"k", "f"}, {"t", 1000}, {"s", 1}, {"b", board(40)}},
                      Map{{"k", "f"}, {"t", 1150}, {"s", 1}, {"b", board(21)}},
                      Map{{"k", "sp"}, {"t", 1200}, {"to", 0}, {"c", -4}, {"fr", 2}},
                      Map{{"k", "sp"}, {"t", 1200}, {"to", 1}, {"c", 8}, {"fr", 2}},
                      Map{{"k", "vc"}, {"t", 1200}, {"s", 1}, {"key", "volt"}}, Map{{"k", "d"}, {"t", 1300}, {"s", 1}},
                      Map{{"k", "f"}, {"t", 1300}, {"s", 2}, {"b", board(30)}}});
    const Map web = ReplayDeck::to_web(round);
    EXPECT_EQ(web["frames"], Value(List{List{1000, 1, std::string(264, 'm')}, List{1150, 1, std::string(264, 'l')},
                                 List{1300, 2, std::string(264, '0')}}));
    EXPECT_EQ(web["events"], Value(List{List{1200, 2, 0, 22, 4}, List{1200, 2, 1, 8, 1}}));
    EXPECT_EQ(web["winner"].text(), "[Bob]");
    EXPECT_EQ(web["ch"].text(), "arena");
    EXPECT_EQ(to_json(web["players"]),
        R"([{"slot":1,"name":"Ann","died":1,"outcome":"l"},{"slot":2,"name":"[Bob]","died":0,"outcome":"w"}])");
    EXPECT_FALSE(web.has("versus"));

    round.set("versus", true);
    round.set("vs_seats", List{1, 2});
    round.set("vs_open", Map{{"r", 0}, {"hp", Map{{"1", 100}}}});
    round.set("events", List{Map{{"k", "f"}, {"t", 0}, {"s", 1}, {"b", board(1)}},
                            Map{{"k", "ve"}, {"t", 5}, {"n", "Big Hit"}, {"s", 2}, {"a", 12}},
                            Map{{"k", "vm2"}, {"t", 6}, {"s", 1}, {"f", 0.456}},
                            Map{{"k", "vs"}, {"t", 7}, {"r", 2}, {"hp", Map{{"1", 0}}}, {"w", Map{{"2", 1}}}},
                            Map{{"k", "vr"}, {"t", 8}, {"r", 2}, {"w", 2}}, Map{{"k", "vm"}, {"t", 9}, {"w", 2}}});
    EXPECT_EQ(ReplayDeck::to_web(round)["versus"]["log"],
        Value(List{List{0, "vs 1 1 100 0 2 100 0"}, List{5, "vsev bighit 2 12"}, List{6, "vsmeter 1 46"},
            List{7, "vs 2 1 0 0 2 100 1"}, List{8, "vsround 2 2"}, List{9, "vsmatch 2"}}));
    EXPECT_EQ(ReplayDeck::to_web({{"events", List{Map{{"k", "f"}, {"s", 0}, {"b", board(1)}}}}}).size(), 0u);
}

}   // namespace
