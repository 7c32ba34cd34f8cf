// Whatever comes in whatever order, a board stays a board. Ends and starts happen inside each other's calls here, as
// referees, missions and screens cause them.
#include "game_fixture.h"

namespace {

struct Anything : GameTest, VsReferee, TrainingReferee {
    struct Trial : StoryTrial {
        void begin(GameRules& game) override { game.build_garbage(4); }
        void tick(GameRules& game, int64_t now) override { if (now % 41 == 0) game.add_lines(1, false); if (now % 997 == 0) game.end_game(true); }
        void on_clear(GameRules&, int, const std::vector<int>&) override {}
        int current_god_idx() const override { return 0; }
    };
    struct Mission : MissionRunner {
        int squad = 3;
        void begin(GameRules&) override {}
        void tick(GameRules& game, int64_t now) override { if (now % 37 == 0) game.add_lines(1, true, 102); }
        void on_clear(GameRules& game, int count, const std::vector<int>&) override { if (count >= 3) game.episode_finish(true); }
        bool swap_front(int) override { return true; }
        bool on_topout(GameRules&) override { return --squad > 0; }
        bool on_bot_out(GameRules&, BlockBot*) override { return false; }
    };

    Random random;
    int any(int low, int high) { return random.range(low, high); }
    bool rarely() { return any(0, 30) == 0; }

    void on_clear(int, int) override {}
    void on_taunt(int) override {}
    void on_super(int) override { Net->vs_fx.emit("mirror", 1, 3000); }
    void on_knockdown(int) override { any(0, 2) ? Game->vs_intermission() : Game->end_game(false); }
    void player_sent(int) override { if (any(0, 4) == 0) Game->vs_intermission(); }
    void tick_bot(BlockBot& bot, double seconds) override { if (bot.tick(seconds).placed) Game->push_bot(bot); }
    void bot_topped(BlockBot&) override {}

    void start() {
        const int kind = any(0, 16);
        Game->local_vs = nullptr;
        Net->local_vs = nullptr;
        Game->solo_ball_mode = kind == 14 ? "orbit" : "";
        if (kind < 13) return Game->start_local_game(0, false, std::string(GameRules::SOLO_MODES[size_t(kind)].id));
        if (kind == 13) return start_room({{"heights", List{any(0, 25)}}, {"srs", any(0, 1)}, {"specials_added", 3}, {"level_inc", any(-3, 60)}}, Protocol::MODE_ZELVARIN, {1, 2, 3});
        Game->start_local_game(any(1, 5), true, "", kind == 15);
        if (kind == 16) Game->local_vs = this, Net->local_vs = this;
    }
    const std::vector<std::function<void()>> ACTS = {
        [this] { Game->move(any(0, 1) ? 1 : -1); }, [this] { Game->slam(any(0, 1) ? 1 : -1); }, [] { Game->rotate(); }, [] { Game->hold(); },
        [] { Game->soft_drop(); }, [] { Game->hard_drop(); }, [] { Game->fire_shot(); }, [] { Game->rotate_next(1); },
        [this] { Game->use_special(any(0, 6)); }, [this] { Game->apply_special_local(any(6, 28), any(0, 7)); }, [this] { Game->add_lines(any(1, 4)); },
        [this] { Game->episode_fx(any(0, 1) ? "crosswind" : "overclock", 2000); }, [this] { Game->episode_hold(any(-1, 300), "test"); }, [] { Game->episode_release("test"); },
        [this] { Net->vs_state.emit(any(0, 5)); }, [this] { if (rarely()) Game->vs_intermission(any(0, 1)); }, [] { Game->apply_journey_stage(); },
        [this] { if (rarely()) Game->abort_game(); }, [this] { if (rarely()) Game->reset_watch_board(); }, [this] { if (!Game->in_game || rarely()) start(); },
    };

    std::string fault() const {
        for (size_t i = 0; i < Game->field.size(); ++i) {
            if (Game->field[i] > 21 && Game->field[i] != GameRules::CONCRETE) return "no block has value " + std::to_string(Game->field[i]);
            if (Game->garbage[i] && !Game->field[i]) return "garbage without a block";
        }
        if (int(Game->inventory.size()) > Game->inventory_cap) return "more specials than there is room for";
        if (!Game->playing) return "";
        if (Game->dead || !Game->in_game) return "a dead player plays, or one outside a game";
        for (const auto& [col, row] : Game->paddle_cells())
            if (col < 0 || col >= GameRules::W || row >= GameRules::H || (row >= 0 && Game->field[size_t(Protocol::idx(col + 1, row + 1))])) return "the piece lies in a wall or a block";
        return "";
    }
};

}

TEST_F(Anything, LeavesAWholeBoard) {
    Game->make_story = [](int) { return std::make_shared<Trial>(); };
    Game->make_episode = [](const Map&, const std::vector<std::string>&) { return std::make_shared<Mission>(); };
    for (uint32_t seed = 1; seed <= 150; ++seed) {
        random = Random(seed);
        Game->round_seed = seed;
        start();
        for (int i = 0; i < 600; ++i) {
            const size_t act = size_t(any(0, int(ACTS.size()) - 1));
            ACTS[act]();
            if (i % 2) steps(any(1, 20));
            ASSERT_EQ(fault(), "") << "seed " << seed << ", act " << act << ", mode " << Game->solo_mode;
        }
    }
}
