// Whatever comes in whatever order, a board stays a board. Ends and starts happen inside each other's calls here, as
// referees, missions and screens cause them.
#include "base/format.h"
#include "game_fixture.h"
#include "recorded_rounds.h"

namespace {

struct Anything : GameTest, VsReferee, TrainingReferee {
    struct Trial : StoryTrial {
        void begin(GameRules& game) override { game.add_lines(4, false); }
        void tick(GameRules& game, int64_t now) override {
            if (now % 41 == 0) game.add_lines(1, false);
            if (now % 997 == 0) game.end_game(true);
        }
        void on_clear(GameRules&, int, const std::vector<int>&) override {}
        int current_god_idx() const override { return 0; }
    };
    struct Mission : MissionRunner {
        int squad = 3;
        void begin(GameRules&) override {}
        void tick(GameRules& game, int64_t now) override {
            if (now % 37 == 0) game.add_lines(1, true, 102);
        }
        void on_clear(GameRules& game, int count, const std::vector<int>&) override {
            if (count >= 3) game.mission.finish(true);
        }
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
    void player_sent(int) override {
        if (any(0, 4) == 0) Game->vs_intermission();
    }
    void tick_bot(BlockBot& bot, double seconds) override {
        if (bot.tick(seconds).placed) Game->push_bot(bot);
    }
    void bot_topped(BlockBot&) override {}

    void start() {
        const int modes = int(SOLO_MODES.size()), kind = any(0, modes + 3) - modes;   // below 0: a solo mode
        Game->local_vs = nullptr;
        Net->local_vs = nullptr;
        Game->solo_orbit = kind == 1;
        if (kind < 0) return Game->start_local_game({.mode = std::string(SOLO_MODES[size_t(-kind - 1)].id)});
        if (kind == 0)
            return start_room(
                {{"heights", List{any(0, 25)}}, {"srs", any(0, 1)}, {"specials_added", 3}, {"level_inc", any(-3, 60)}},
                Protocol::MODE_ZELVARIN, {1, 2, 3});
        Game->start_local_game({.bots = any(1, 5), .on_map = kind == 2});
        if (kind == 3) Game->local_vs = this, Net->local_vs = this;
    }
    const std::vector<std::function<void()>> ACTS = {
        [this] { Game->move(any(0, 1) ? 1 : -1); },
        [this] { Game->slam(any(0, 1) ? 1 : -1); },
        [] { Game->rotate(); },
        [] { Game->hold(); },
        [] { Game->soft_drop(); },
        [] { Game->hard_drop(); },
        [] { Game->orbit.fire(); },
        [] { Game->rotate_next(1); },
        [this] { Game->use_special(any(0, 6)); },
        [this] { Game->apply_special_local(any(6, 28), any(0, 7)); },
        [this] { Game->add_lines(any(1, 4)); },
        [this] { Game->mission.play_trick(any(0, 1) ? "crosswind" : "overclock", 2000); },
        [this] { Game->mission.hold(any(-1, 300), "test"); },
        [] { Game->mission.release("test"); },
        [this] { Net->vs_state.emit(any(0, 5)); },
        [this] {
            if (rarely()) Game->vs_intermission(any(0, 1));
        },
        [] { Game->journey.enter_stage(); },
        [this] {
            if (rarely()) Game->abort_game();
        },
        [this] {
            if (rarely()) Game->reset_watch_board();
        },
        [this] {
            if (!Game->in_game || rarely()) start();
        },
    };

    void play(uint32_t seed, int acts, const std::function<void()>& after_each) {
        random = Random(seed);
        Game->round_seed = seed;
        start();
        for (int i = 0; i < acts; ++i) {
            ACTS[size_t(any(0, int(ACTS.size()) - 1))]();
            if (i % 2) steps(any(1, 20));
            after_each();
        }
    }

    static std::string all_that_shows() {
        std::string text = checksum() + Game->solo_mode + (Game->srs ? "srs" : "classic") + Game->solo_timer_text()
                         + Game->map.name + Game->daily.progress();
        const auto add = [&text](auto... values) { ((text += fmt(" %s", values)), ...); };
        add(Game->active.type, Game->active.col, Game->active.row, Game->held_rot, Game->can_hold, Game->can_act(),
            Game->in_game, Game->paused, Game->ghost_row());
        add(Game->grav_ms(), Game->fall_progress(), Game->ppm(), Game->moves_made, Game->lines_cleared,
            Game->best_combo, Game->best_b2b, Game->g_tetris);
        add(Game->lasting.shield_left(), Game->lasting.blackout_left(), Game->targets.attacker, Game->targets.chosen,
            Game->round_standing().alive, Game->round_decided());
        add(Game->tricks.meter, Game->tricks.taunting(), Game->tricks.taunt_ready(), Game->vs_on_hold(),
            Game->tricks.on("crosswind"), Game->tricks.on("overclock"));
        add(Game->orbit.on, Game->orbit.balls.size(), Game->orbit.balls_left, Game->orbit.shots,
            Game->orbit.grace_left(), Game->orbit.grace_locks_left(), Game->orbit.pierce_left(), Game->lasting.slow(),
            Game->orbit.rubber_active());
        add(Game->mission.held(), Game->journey.frozen(), Game->timeline.size(), Game->timeline_hits.size(),
            Game->timeline_tetrises.size(), Game->solo_bots);
        return text;
    }

    std::string fault() const {
        for (size_t i = 0; i < Game->field.size(); ++i) {
            if (Game->field[i] > 21 && Game->field[i] != GameRules::CONCRETE)
                return "no block has value " + std::to_string(Game->field[i]);
            if (Game->garbage[i] && !Game->field[i]) return "garbage without a block";
        }
        if (int(Game->inventory.size()) > Game->inventory_cap) return "more specials than there is room for";
        if (!Game->playing) return "";
        if (Game->dead || !Game->in_game) return "a dead player plays, or one outside a game";
        for (const auto& [col, row, v] : Game->piece_cells())
            if (col < 1 || col > GameRules::W || row > GameRules::H
                || (row >= 1 && Game->field[size_t(Protocol::idx(col, row))]))
                return "the piece lies in a wall or a block";
        return "";
    }
};

}

TEST_F(Anything, LeavesAWholeBoard) {
    Game->trial.make = [](int) { return std::make_shared<Trial>(); };
    Game->mission.make = [](const Map&, const std::vector<std::string>&) { return std::make_shared<Mission>(); };
    for (uint32_t seed = 1; seed <= 150 && !HasFailure(); ++seed)
        play(seed, 600, [&] { ASSERT_EQ(fault(), "") << "seed " << seed << ", mode " << Game->solo_mode; });
}

// Fault: what the last round had left lay in the next one: a held piece, a shield, a trick, a pause.
TEST_F(Anything, ARoundAfterOthersIsThatOfAFreshGame) {
    set_frame_ms(50);   // three whole steps a frame, so clocks read the same in both games
    for (uint32_t seed = 1; seed <= 60; ++seed) {
        std::vector<std::string> rounds[2];
        for (const bool fresh : {true, false}) {
            Game.stop();
            Net.stop();
            Net.start();
            Game.start();
            for (uint32_t before = 1; before <= 4 && !fresh; ++before) play(seed * 1000 + before, 40, [] {});
            play(seed, 80, [&] { rounds[fresh].push_back(all_that_shows()); });
        }
        const auto [other, same] = std::mismatch(rounds[0].begin(), rounds[0].end(), rounds[1].begin());
        ASSERT_TRUE(other == rounds[0].end()) << "seed " << seed << ", act " << other - rounds[0].begin()
                                              << "\nafter others: " << *other << "\nin a fresh game: " << *same;
    }
}
