// What the moving backgrounds cost the processor in each frame, all of it drawn anew. Target: 0.5 ms, and 8 drawing
// calls with the picture behind it. Run it with GALLIUM_NOOP=1, which leaves out Mesa's software painter.
#include "platform/system/headless.h"
#include "support/services.h"
#include "ui/kit/scenes/audio_viz.h"
#include "ui/kit/scenes/backdrop.h"
#include "ui/kit/scenes/floating_pieces.h"
#include <benchmark/benchmark.h>

namespace {
void frames(benchmark::State& state, const char* theme, const std::function<void(Control&)>& add = [](Control&) {}) {
    const GameServices services;
    Palette->apply_theme(theme);
    Headless screen({1920, 1080});
    screen.set_painting(true);
    Control& panel = scene.root().add();
    {
        const Backdrop backdrop(panel);
        add(panel);
        screen.advance_ms(500);
        int64_t calls = 0;
        for (auto _ : state) {
            screen.frame();
            calls += draw_calls.last();
        }
        state.counters["draw_calls"] = benchmark::Counter(double(calls), benchmark::Counter::kAvgIterations);
        panel.remove();
        screen.frame();
    }
}
BENCHMARK_CAPTURE(frames, rain, "Rainy Day")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(frames, code, "Cipher")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(frames, stars, "Zodiac")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(frames, aurora, "Aurora")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(frames, raster_bars, "Cracktro")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(frames, ball, "Amigo")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(frames, release_box, "Warez")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(frames, menu, "Synthwave", [](Control& panel) {
    panel.add<FloatingPieces>();
    panel.add<AudioViz>();
})->Unit(benchmark::kMicrosecond);
}   // namespace
