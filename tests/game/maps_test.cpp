// Designed maps: their rules, sudden death, and the file that comes with the game.
#include "base/clock.h"
#include "core/settings.h"
#include "game_fixture.h"
#include "platform/system/files.h"
#include <set>

class Maps : public GameTest {
protected:
    void start(const Map& map, int bots = -1) {
        Game->map.choose(map);
        if (bots < 0) Game->start_local_game({.mode = "map"});
        else Game->start_local_game({.bots = bots, .on_map = true});
    }
    std::vector<int> seconds_of_rows(int until) {   // when garbage came, and how much
        std::vector<int> out;
        Game->garbage_added.connect(this, [&](int rows) {
            out.push_back(int((now_ms() - Game->start_time_ms + 50) / 1000));
            out.push_back(rows);
        });
        for (int second = 0; second < until; ++second) {
            Game->field = {};
            Game->active.row = 1;
            advance_ms(1000);
        }
        Game->garbage_added.disconnect(this);
        return out;
    }
};

TEST_F(Maps, AMapBringsItsRules) {
    List rows(20, "");
    rows.insert(rows.end(), {"12345a6A!0000999", "x1", "222222222222"});   // the last is one too many
    start({{"name", "Test"}, {"designer", "Ann"}, {"field", rows}, {"block", List{3, 4, 7, 2, 5, 1, 6}},
        {"rules", List{0, 5, 3, 0, 0, 0, 2}}, {"sd", List{60, 2, 15}}});
    EXPECT_EQ(rows_of(Game->field), (Board{"12345a......", ".1.........."}));
    EXPECT_EQ(Game->piece_weights, (std::array<int, 8>{0, 1, 2, 3, 4, 5, 6, 7}));
    EXPECT_TRUE(!Game->classic && Game->lines_per_level == 5 && Game->level_inc == 3 && Game->inventory_cap == 1);
    EXPECT_EQ(Game->map.name + Game->map.designer + Game->challenge.map(), "TestAnnTest");
    EXPECT_FALSE(Game->map.chosen().size());
    EXPECT_EQ(seconds_of_rows(95), (std::vector<int>{60, 2, 75, 2, 90, 2}));

    Game->score = 12;
    Game->scores.record("Ann");
    EXPECT_TRUE(Settings->mode_scores.has("map:Test"));
}

TEST_F(Maps, WhatIsMalformedFallsBack) {
    start({{"block", List{0, 0, 0, 0, 0, 0, 0}}, {"special", List{1}}, {"rules", List{0, 9}}, {"field", "none"},
        {"sd", List{1}}});
    EXPECT_EQ(Game->map.name + Game->map.designer, "Mapunknown");
    EXPECT_EQ(Game->piece_weights, (std::array<int, 8>{0, 1, 1, 1, 1, 1, 1, 1}));
    EXPECT_TRUE(Game->classic);
    EXPECT_EQ(Game->lines_per_level, 2);
    EXPECT_EQ(seconds_of_rows(40), (std::vector<int>{1, 1, 31, 1}));
}

TEST_F(Maps, CpuPlayersStartOnTheMapAndShareItsSuddenDeath) {
    start({{"name", "Test"}, {"field", List(22, "000000000001")}, {"special", List{1, 2, 3, 4, 5, 6, 7, 8, 9}},
              {"sd", List{0, 1, 30}}},
        2);
    EXPECT_EQ(Game->special_weights, (std::vector<int>{0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 0, 0, 0}));
    ASSERT_EQ(Game->bots.size(), 2u);
    EXPECT_EQ(Game->opp_fields[2], Game->field);
    EXPECT_EQ(Game->solo_mode, "");
    int won = 0;
    Game->game_ended.connect(this, [&](bool we_won) { won += we_won; });
    Game->field = {};
    frame();
    EXPECT_EQ(won, 1);   // the row buried both of them
}

TEST_F(Maps, WithoutAFileAMazeTakesTheirPlace) {
    const std::string pack = make_pack({{"assets/maps.json", "[oops"}});
    ASSERT_TRUE(write_file("test.pack", pack) && mount_pack("test.pack"));
    EXPECT_FALSE(Game->map.choose_any().size());
    Game->start_local_game({.mode = "map"});
    find_assets();
    EXPECT_EQ(Game->map.name, "Maze");
    EXPECT_FALSE(Game->map.on);
    EXPECT_EQ(Game->challenge.map(), "");
    const Board maze = rows_of(Game->field);
    ASSERT_EQ(maze.size(), 10u);
    for (int row = 0; row < 10; ++row)
        EXPECT_EQ(std::count(maze[size_t(9 - row)].begin(), maze[size_t(9 - row)].end(), '.'), row == 4 ? 1 : 2);
}

// What players see must be well formed: the readers forgive mistakes silently.
TEST_F(Maps, TheFileOfTheGame) {
    const Value maps = parse_json(read_file("assets/maps.json").value_or("")).value_or(Value());
    EXPECT_GE(maps.list().size(), 40u);
    std::set<std::string> names;
    for (const Value& map : maps.list()) {
        const std::string name = map["name"].text();
        EXPECT_TRUE(names.insert(name).second && !name.empty() && name.size() <= 40) << name;
        EXPECT_EQ(map["block"].list().size(), 7u) << name;
        EXPECT_EQ(map["special"].list().size(), 9u) << name;
        EXPECT_EQ(map["rules"].list().size(), 7u) << name;
        EXPECT_EQ(map["sd"].list().size(), 3u) << name;
        const List& rows = map["field"].list();
        EXPECT_TRUE(rows.empty() || rows.size() == 22) << name;
        for (size_t row = 0; row < rows.size(); ++row) {
            const std::string text = rows[row].text();
            EXPECT_TRUE(text.empty() || (row >= 6 && text.size() == 12)) << name << ", row " << row;
            EXPECT_EQ(text.find_first_not_of("012345abcgnoqrs"), text.npos) << name << ", row " << row;
            EXPECT_TRUE(text.empty() || text.find('0') != text.npos) << name << ": row " << row << " is full";
        }
    }
}
