// CPU players. Targets: a step with five of them takes 0.2 ms on average and 1 ms at worst, and a game of six CPU seats
// runs 500 times faster than real time.
#include "base/frame.h"
#include "base/frame_loop.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "support/scratch_folder.h"
#include <benchmark/benchmark.h>
#include <algorithm>
#include <ctime>

namespace {

struct World : FakeTime {
    World(int difficulty, int speed) {
        Settings.start();
        Settings->bot_difficulty = difficulty;
        Settings->bot_speed = speed;
        Net.start();
        Game.start();
    }
    ~World() override {
        Game.stop();
        Net.stop();
        Settings.stop();
    }
    const ScratchFolder folder;
};

void choice(benchmark::State& state) {
    const World world(5, 3);
    BlockBot bot(2, int(state.range(0)), 3, Random(1));
    bot.boss = state.range(0) > 5;
    for (auto _ : state) {
        bot.tick(3);   // places one piece, whatever its pace
        if (!bot.alive) bot.field = {}, bot.alive = true;
    }
}
BENCHMARK(choice)->Arg(1)->Arg(5)->Arg(6)->Unit(benchmark::kMicrosecond);   // 6: the boss

void six_seats(benchmark::State& state) {
    World world(int(state.range(0)), int(state.range(1)));
    Game->autopilot.start_demo();   // begins anew whenever somebody has won
    for (auto _ : state) world.frame();
    state.counters["times_real_time"] =
        benchmark::Counter(double(state.iterations()) / 60, benchmark::Counter::kIsRate);
}
BENCHMARK(six_seats)->Args({3, 3})->Args({5, 5})->Unit(benchmark::kMicrosecond);

// Plays the same rounds several times and keeps each step's best time, because other programs only make steps longer.
void worst_step(benchmark::State& state) {
    std::vector<std::clock_t> took(60'000, CLOCKS_PER_SEC);
    for (auto _ : state) {
        World world(5, 5);
        Game->round_seed = 5;
        Game->autopilot.start_demo();
        for (auto& best : took) {
            const auto start = std::clock();
            world.frame();
            best = std::min(best, std::clock() - start);
        }
    }
    state.counters["worst_us"] = double(*std::max_element(took.begin(), took.end())) * 1e6 / CLOCKS_PER_SEC;
}
BENCHMARK(worst_step)->Iterations(5)->Unit(benchmark::kMillisecond);

}
