// What six fields cost the processor: the own well and five opponents. Targets: 0.2 ms for a frame in which nothing
// happens, 1 ms in ordinary play, 3 ms for a clear of four rows with all effects; 30 drawing calls at most.
// Run it with GALLIUM_NOOP=1, which leaves out Mesa's software painter.
#include "base/frame_loop.h"
#include "core/looks.h"
#include "platform/system/headless.h"
#include "support/services.h"
#include "ui/field/board_view.h"
#include "ui/field/opponents.h"
#include <benchmark/benchmark.h>
#include <ctime>

namespace {
struct Round : GameServices, Headless {
    Opponents* opponents;

    Round() {
        set_painting(true);
        Control& root = scene.root();
        root.set_skin(ui_skin());
        root.add<PictureBox>(load_picture(Palette->backdrop), Fit::cover);
        auto& row = root.add<Row>(18);
        row.set_margin(20);
        row.add<BoardView>().expand();
        opponents = &row.add<Opponents>();
        opponents->expand(1.7f);
        Game->round_seed = 11;
        Game->start_local_game({.bots = 5});
        for (int i = 0; i < 60 * 20; ++i) FakeTime::frame();   // without drawing: stacks grow
        frame();
        frame();
    }
    ~Round() override {
        scene.root().clear();
        frame();
    }
};

double processor_us() {   // of this thread: other programs don't count
    timespec now{};
    ::clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) * 1e6 + double(now.tv_nsec) / 1e3;
}

void run(benchmark::State& state, const std::function<void(Round&, int)>& before_frame) {
    Round round;
    int64_t calls = 0, most = 0;
    double longest = 0;
    int i = 0;
    for (auto _ : state) {
        const double start = processor_us();
        before_frame(round, i++);
        round.frame();
        if (i > 60) longest = std::max(longest, processor_us() - start);   // after the first second
        calls += draw_calls.last();
        most = std::max(most, draw_calls.last());
    }
    state.counters["draw_calls"] = benchmark::Counter(double(calls), benchmark::Counter::kAvgIterations);
    state.counters["most_calls"] = double(most);
    state.counters["longest_us"] = longest;
}

void six_still_fields(benchmark::State& state) {
    run(state, [](Round&, int) { Game->set_paused(true); });
}
BENCHMARK(six_still_fields)->Unit(benchmark::kMicrosecond);

void ordinary_play(benchmark::State& state) {   // CPU players drop their pieces, we move ours
    run(state, [](Round&, int i) {
        if (i % 10 == 0) Game->move(i / 60 % 2 ? 1 : -1);
        if (Game->dead || !Game->in_game) Game->start_local_game({.bots = 5});
    });
}
BENCHMARK(ordinary_play)->Unit(benchmark::kMicrosecond);

void opponents_drawn_anew(benchmark::State& state) {   // all five, in every frame
    run(state, [](Round& round, int) {
        Game->set_paused(true);
        for (auto& [slot, field] : Game->opp_fields) field[100] ^= 1;
        round.opponents->redraw();
    });
}
BENCHMARK(opponents_drawn_anew)->Unit(benchmark::kMicrosecond);

void clear_of_four_rows(benchmark::State& state) {   // one a second
    run(state, [](Round&, int i) {
        if (i % 60) return;
        for (int cell = 18 * GameRules::W; cell < GameRules::W * GameRules::H; ++cell)
            Game->field[size_t(cell)] = uint8_t(1 + cell % 5);
        Game->lines_event.emit(4, {19, 20, 21, 22});
        Game->our_field_changed.emit();
    });
}
BENCHMARK(clear_of_four_rows)->Unit(benchmark::kMicrosecond);
}   // namespace
