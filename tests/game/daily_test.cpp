// The puzzle of the day, and the library that comes with the game.
#include "base/clock.h"
#include "base/frame_internal.h"
#include "core/settings.h"
#include "game_fixture.h"
#include "support/puzzle_solver.h"
#include <set>

TEST(DailyPuzzles, ADayIsTheSameEverywhere) {
    EXPECT_EQ(DailyPuzzles::hash_str("abc"), 1677554u);
    EXPECT_EQ(DailyPuzzles::hash_str("—"), 0x2014u);   // characters, not bytes
    const DayRecord day = DailyPuzzles::for_day("2026-10-18");
    EXPECT_EQ(day.puzzle_id, int(DailyPuzzles::hash_str("zelvarin-daily-idx|2026-10-18") % 100));
    EXPECT_EQ(day.piece_seed, DailyPuzzles::hash_str("zelvarin-daily-pieces|2026-10-18"));
    EXPECT_EQ(day.puzzle["name"], DailyPuzzles::library()[size_t(day.puzzle_id)]["name"]);
    EXPECT_EQ(DailyPuzzles::library_for("2026-10-19").size(), DailyPuzzles::library_v2().size());
    EXPECT_EQ(DailyPuzzles::seq_types("tTo-SO"), (std::vector<int>{1, 4, 7}));
}

TEST(DailyPuzzles, TheBuiltInLibrary) {
    const List all = DailyPuzzles::library();
    ASSERT_EQ(all.size(), 100u);
    struct {
        size_t id;
        const char *name, *type;
        int goal, par;
    } cases[] = {
        {0, "The Slot", "fewest_moves", 1, 5},
        {9, "Cheese Grater", "dig", 10, 60000},
        {11, "Line Rush 10", "sprint", 10, 22000},
        {13, "Economy 4", "fewest_pieces", 4, 16},
        {14, "Freefall L30", "endurance", 30, 0},
        {15, "Line Rush 20", "sprint", 20, 44000},
        {99, "Line Rush 20", "sprint", 20, 44000},
    };
    for (auto [id, name, type, goal, par] : cases) {
        EXPECT_EQ(all[id]["name"].text(), name);
        EXPECT_EQ(all[id]["type"].text(), type);
        EXPECT_EQ(all[id]["goal"].integer(), goal);
        EXPECT_EQ(all[id]["par"].integer(), par);
    }
    EXPECT_EQ(all[0]["field"].list()[21].text(), "111110011111");
    EXPECT_EQ(all[8]["field"].list()[21].text(), "111111011111");
    EXPECT_EQ(all[8]["field"].list()[15].text(), "111111111011");
    EXPECT_EQ(all[8]["desc"].text(), "Clear all 7 garbage rows as fast as you can.");
}

// A day's puzzle is its place in this file: what was released never moves.
TEST(DailyPuzzles, TheLibraryOfTheGame) {
    const std::set<std::string> timed{"sprint", "dig", "fewest_pieces", "fewest_moves", "clear_board"};
    std::map<std::string, int> types;
    std::set<std::string> names;
    for (const Value& puzzle : DailyPuzzles::library_v2()) {
        const std::string name = puzzle["name"].text(), type = puzzle["type"].text();
        ++types[type];
        EXPECT_TRUE(!name.empty() && names.insert(name).second) << name;
        EXPECT_FALSE(puzzle["desc"].text().empty()) << name;
        EXPECT_GT(puzzle["goal"].integer(), 0) << name;
        EXPECT_EQ(puzzle["par"].integer() > 0, timed.contains(type)) << name;
        EXPECT_TRUE(!puzzle.map().has("pieces") || puzzle["pieces"].list().size() == 8) << name;
        EXPECT_EQ(puzzle.map().has("seq"), type == "clear_board")
            << name << ": only an emptied board ends with its pieces";

        Field field{};
        size_t at = 0;
        for (const Value& row : puzzle["field"].list()) {
            const std::string text = row.text();
            EXPECT_TRUE(
                text.empty()
                || (text.size() == 12 && text.find_first_not_of("012345") == text.npos && text.find('0') != text.npos))
                << name;
            for (size_t col = 0; col < text.size(); ++col) field[at + col] = uint8_t(text[col] - '0');
            at += 12;
        }
        EXPECT_TRUE(at == 0 || at == field.size()) << name;
        if (type != "clear_board") continue;
        const auto pieces = DailyPuzzles::seq_types(puzzle["seq"].text());
        EXPECT_FALSE(BoardEmptier(BlockStack(field), pieces).path.empty()) << name << " can't be solved";
    }
    EXPECT_GE(names.size(), 120u);
    EXPECT_EQ(types.size(), 8u);
}

class Daily : public GameTest {
protected:
    Daily() {
        Game->game_ended.connect(this, [this](bool won) { ended += won ? "won " : "lost "; });
    }

    void start(std::string_view type) {   // the next day with one of that type
        do held_time.us += 86'400'000'000;
        while (DailyPuzzles::for_today().puzzle["type"].text() != type);
        Game->start_local_game({.mode = "daily"});
        Game->field = {};
    }
    void clear(int rows) {
        Game->field = board(Board(size_t(rows), "11111111111."));
        drop(6, 1, 10);
    }
    std::string ended;
};

TEST_F(Daily, EverybodyGetsTheSamePieces) {
    const auto pieces = [this] {
        Game->start_local_game({.mode = "daily"});
        std::vector<int> out;
        for (int i = 0; i < 12 && Game->active.type; ++i) {
            out.push_back(Game->active.type * 4 + Game->active.rot);
            Game->add_lines(1);   // garbage draws from the same stream, in the same order
            Game->field = {};
            Game->daily.goal = 999;
            Game->hard_drop();
            steps(2);
        }
        return out;
    };
    start("sprint");
    Settings->solo_rotation = "srs";
    const auto first = pieces();
    EXPECT_EQ(first, pieces());
    EXPECT_FALSE(Game->srs);
    EXPECT_EQ(Game->daily.puzzle().day, DailyPuzzles::utc_day());
}

TEST_F(Daily, ABonusForBeatingPar) {
    struct {
        const char* type;
        int par, bonus;
    } cases[] = {
        {"sprint", 22'000, 700},
        {"sprint", 14'000, 0},
        {"dig", 16'000, 100},
        {"fewest_moves", 3, 500},
        {"fewest_moves", 0, 0},
        {"fewest_pieces", 5, 2000},
    };
    for (auto [type, par, bonus] : cases) {
        start(type);
        Game->daily.goal = 2;
        Game->daily.par = par;
        Game->start_time_ms = now_ms() - 15'000;
        clear(2);
        EXPECT_TRUE(Game->daily.met && !Game->in_game) << type;
        EXPECT_EQ(Game->score, 100'000 + bonus + 300) << type << ", par " << par;
    }
}

TEST_F(Daily, PiecesThatRunOut) {
    start("quads");
    Game->daily.goal = 2;
    clear(4);
    EXPECT_EQ(Game->daily.progress(), "4-line clears: 1 — 1/2 pieces");
    steps(2);
    clear(3);
    EXPECT_EQ(Game->score, 100'000 + 800 + 500);
    EXPECT_EQ(Game->daily.stats().clears, (std::vector<int>{4, 3}));

    start("score");
    Game->daily.goal = 1;
    clear(1);
    EXPECT_EQ(Game->score, 100);
    EXPECT_EQ(ended, "won won ");
}

TEST_F(Daily, AnEmptyBoard) {
    start("clear_board");
    const size_t count = Game->daily.seq.size();
    EXPECT_EQ(Game->daily.pieces_left().size(), count * 2 - 1);
    Game->hold();
    EXPECT_EQ(Game->held_type, 0);
    clear(4);
    EXPECT_TRUE(Game->daily.met);
    EXPECT_GT(Game->score, 100'000);

    start("clear_board");   // its pieces run out with blocks left
    for (int i = 0; i < 20 && Game->in_game; ++i) {
        Game->field = {};
        Game->hard_drop();
        steps(2);
    }
    EXPECT_EQ(Game->pieces_dropped, int(Game->daily.seq.size()));
    EXPECT_FALSE(Game->daily.met);
    EXPECT_EQ(Game->score, 0);
    EXPECT_EQ(Game->daily.pieces_left(), "-");
    EXPECT_EQ(ended, "won lost ");
}

TEST_F(Daily, EnduranceStartsFastAndNeverWins) {
    start("endurance");
    const int level = Game->daily.goal;
    EXPECT_EQ(Game->level, level);
    clear(1);
    EXPECT_EQ(Game->level, level + 2);
    EXPECT_EQ(Game->score, 100 * level);
    Game->field = board(Board(22, "1..........."));
    Game->add_lines(1);
    EXPECT_TRUE(Game->daily.done && !Game->daily.met);
    EXPECT_EQ(Game->score, 100 * level);
}
