// The rules themselves, without CPU players. Targets: the collision test allocates nothing; a step costs next to
// nothing.
#include "base/frame.h"
#include "base/frame_loop.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "support/scratch_folder.h"
#include <benchmark/benchmark.h>
#include <cstdlib>
#include <new>

static thread_local int64_t allocations = 0;
[[gnu::noinline]] void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace {

struct World : FakeTime {
    World() {
        Settings.start();
        Net.start();
        Game.start();
        Game->round_seed = 1;
        Game->start_local_game();
    }
    ~World() override {
        Game.stop();
        Net.stop();
        Settings.stop();
    }
    const ScratchFolder folder;
};

void count_allocations(benchmark::State& state, int64_t before) {
    state.counters["allocations"] =
        benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
}

void landing_row(benchmark::State& state) {   // about 20 collision tests
    const World world;
    const int64_t before = allocations;
    for (auto _ : state) benchmark::DoNotOptimize(Game->ghost_row());
    count_allocations(state, before);
}
BENCHMARK(landing_row);

void step_of_a_game(benchmark::State& state) {
    World world;
    const int64_t before = allocations;
    for (auto _ : state) {
        Game->step(1 / 60.f);
        benchmark::ClobberMemory();
    }
    count_allocations(state, before);
}
BENCHMARK(step_of_a_game);

void piece(benchmark::State& state) {   // from its spawn to the next one
    World world;
    for (auto _ : state) {
        Game->slam(state.iterations() % 2 ? 1 : -1);
        Game->hard_drop();
        Game->field = {};
        Game->step(1 / 60.f);
    }
}
BENCHMARK(piece);

}
