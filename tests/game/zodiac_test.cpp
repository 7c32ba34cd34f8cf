#include "game/zodiac_trial.h"
#include "base/clock.h"
#include "game_fixture.h"

namespace {

constexpr int GEMINI = 3, LIBRA = 6;

struct ZodiacTest : GameTest {
    void start(int stage, uint32_t seed = 7) {
        Game->round_seed = seed;
        Game->trial.start(stage);
    }
    void live_on(int ms) {   // on an empty board, whatever happens
        for (int t = 0; t < ms && Game->in_game; t += 100) {
            Game->field = Game->garbage = {};
            Game->active = {};
            advance_ms(100);
        }
    }
};

// Sees a god's rule as a player would, a key every 70 ms and a piece every `pace`.
class Player {
public:
    explicit Player(int pace) : _pace(pace) {}
    void play() {
        if (!Game->can_act() || now_ms() < _next_ms) return;
        _next_ms = now_ms() + 70;
        if (Game->pieces_dropped != std::exchange(_piece, Game->pieces_dropped)) _since = now_ms(), _turns = 0;
        const BlockBot::Placement to = _place();
        if (Game->active.rot != to.rot && _turns++ < 4) return Game->rotate(1);
        if (Game->active.col != to.col && Game->move(Game->active.col < to.col ? 1 : -1)) return;
        if (now_ms() - _since >= _pace) Game->hard_drop();
    }

private:
    static int apart(const BlockStack& stack) {
        const auto heights = stack.heights();
        const auto middle = heights.begin() + heights.size() / 2;
        return std::abs(*std::max_element(heights.begin(), middle) - *std::max_element(middle, heights.end()));
    }
    static BlockBot::Placement _place() {
        const auto all = BlockBot::placements(Game->field, Game->active.type, Game->srs);
        const auto worth = [](const BlockBot::Candidate& place) {
            return place.score - (Game->trial.stage() == LIBRA ? 4 * apart(place.after) : 0);
        };
        const auto best =
            std::max_element(all.begin(), all.end(), [&](auto& a, auto& b) { return worth(a) < worth(b); });
        if (best == all.end()) return {Game->active.rot, Game->active.col};
        return *best;
    }
    int _pace, _piece = -1, _turns = 0;
    int64_t _next_ms = 0, _since = 0;
};

}

TEST_F(ZodiacTest, EachGodCanBeBeatenButNotByWaiting) {
    for (int stage = 0; stage < Zodiac::GODS; ++stage) {
        bool won = false, idle_won = false;
        const auto run = [&](uint32_t seed, bool& result, bool plays) {
            start(stage, seed);
            Game->game_ended.connect_once(this, [&result](bool we_won) { result |= we_won; });
            Player player(700);
            for (int frames = 0; Game->in_game && frames < 60 * 400; ++frames) {
                if (plays) player.play();
                frame();
            }
            Game->game_ended.disconnect(this);
        };
        for (uint32_t seed = 1; seed <= 12 && !won; ++seed) run(seed, won, true);
        for (uint32_t seed = 1; seed <= 12; ++seed) run(seed, idle_won, false);
        EXPECT_TRUE(won) << Zodiac::stage(stage).name;
        EXPECT_FALSE(idle_won) << Zodiac::stage(stage).name;
    }
}

TEST_F(ZodiacTest, TheTwinsSwapTheSides) {
    start(GEMINI);
    Game->field = board({"12..........", "123455......"});
    Game->garbage = board({"............", "1..........."});
    Game->active = {};
    frame();
    const Board swapped{"..........21", "......554321"};
    EXPECT_EQ(rows_of(Game->field), swapped);
    EXPECT_EQ(Game->garbage.back(), 1);
    const int swaps_until = [this] {   // in ms
        const Field before = Game->field;
        int passed = 0;
        for (; Game->field == before && passed < 20'000; passed += 50) {
            Game->active = {};
            advance_ms(50);
        }
        return passed;
    }();
    EXPECT_NEAR(swaps_until, 11'000, 100);
}

// Faults: a break counted as time survived; and a win after a break was scored with it.
TEST_F(ZodiacTest, ABreakIsNoTrial) {
    bool won = false;
    Game->game_ended.connect(this, [&won](bool we_won) { won = we_won; });
    start(0);
    live_on(50'000);
    Game->set_paused(true);
    advance_ms(60'000);
    Game->set_paused(false);
    live_on(4000);
    EXPECT_TRUE(Game->in_game);
    live_on(2000);
    EXPECT_TRUE(won);
    EXPECT_EQ(Game->score, 55);
}

TEST_F(ZodiacTest, ThePantheonChangesItsGods) {
    std::vector<int> gods;
    std::vector<float> progress;
    int64_t announced = 0;   // an arrow, by the god who still reigns
    Game->trial.god_changed.connect(this, [&](int god) {
        EXPECT_FALSE(!gods.empty() && god == gods.back()) << "reigns twice running";
        gods.push_back(god);
        announced = 0;
    });
    Game->trial.progressed.connect(this, [&](float part) { progress.push_back(part); });
    Game->trial.column_marked.connect(this, [&](int, int) { announced = Game->clock_ms(); });
    Game->special_event.connect(this, [&](int code, bool) {
        if (code != 14) return;
        EXPECT_NEAR(double(Game->clock_ms() - std::exchange(announced, 0)), 1000, 20)
            << "the arrow of a god who is gone";
    });
    start(Zodiac::PANTHEON);
    live_on(20 * 60'000);
    EXPECT_EQ(gods.size(), 41u);
    EXPECT_EQ(progress, std::vector<float>{-1});
    EXPECT_TRUE(Game->in_game);
    EXPECT_EQ(Game->score, 20 * 60);
}

TEST_F(ZodiacTest, TheTableHoldsTogether) {
    EXPECT_EQ(Zodiac::stage(-3).id, "aries");
    EXPECT_EQ(Zodiac::stage(40).id, "pantheon");
    std::set<std::string_view> ids;
    for (int i = 0; i < Zodiac::GODS; ++i) {
        const StarGod& god = Zodiac::stage(i);
        EXPECT_TRUE(ids.insert(god.id).second);
        EXPECT_NE(Zodiac::backdrop_tint_for(god.element), Color()) << god.element;
        EXPECT_NE(god.dialogue.back().find(std::to_string(god.win.target)), std::string_view::npos)
            << "names no goal: " << god.name;
    }
}
