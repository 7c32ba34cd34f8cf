#include "recorded_rounds.h"
#include "game_fixture.h"
#include <cstdlib>
#include <fstream>

class RecordedRounds : public GameTest, public testing::WithParamInterface<std::pair<const char*, const char*>> {
protected:
    std::string path() const { return std::string("tests/game/rounds/") + GetParam().first + ".txt"; }
    void wait_for_piece() {
        for (int i = 0; i < 600 && Game->playing && !Game->active.type; ++i) frame();
    }
    void record() {
        std::ofstream file(path());
        file << GetParam().second << '\n';
        start_recorded(parse_json(GetParam().second)->map());
        uint32_t chance = 1;
        for (int pieces = 0; pieces < 150 && Game->playing; ++pieces) {
            wait_for_piece();
            if (!Game->active.type) break;
            const std::string inputs = play_piece(*this, chance);
            file << inputs << ' ' << checksum() << '\n';
        }
    }
};

TEST_P(RecordedRounds, PlayAgainToTheSameChecksums) {
    if (std::getenv("RECORD_ROUNDS")) return record();
    std::ifstream file(path());
    std::string line, inputs, sum;
    ASSERT_TRUE(std::getline(file, line)) << path();
    start_recorded(parse_json(line)->map());
    for (int piece = 1; file >> inputs >> sum; ++piece) {
        wait_for_piece();
        play_inputs(*this, inputs);
        ASSERT_EQ(checksum(), sum) << path() << ", piece " << piece;
    }
    EXPECT_GT(Game->total_lines, 20);
}

INSTANTIATE_TEST_SUITE_P(, RecordedRounds,
    testing::Values(
        std::pair("room",
            R"({"seed":11,"room":{"same_pieces":4711,"heights":[3],"mins_before_add":1,"secs_between_add":7,"inventory_cap":5}})"),
        std::pair(
            "guideline", R"({"seed":12,"room":{"same_pieces":4712,"srs":1,"lines_per_special":2,"specials_added":2}})"),
        std::pair("classic",
            R"({"seed":13,"protocol":"TetriNET","room":{"piece_set":"1234567123456712","special_set":"123456789","stack_height":2,"start_level":5}})"),
        std::pair("practice", R"({"seed":14,"local":{"specials":true}})"),
        std::pair("survival", R"({"seed":16,"local":{"mode":"puresurvival"}})"),
        std::pair("marathon", R"({"seed":17,"local":{"mode":"marathon"}})")),
    [](const auto& info) { return info.param.first; });
