// What drawing costs the processor. With GALLIUM_NOOP=1 Mesa takes every call and paints nothing, so that the time of
// its software painter stays out; without it, `frame` shows what a machine without graphics hardware needs.
#include "base/random.h"
#include "platform/controls/controls.h"
#include "platform/system/headless.h"
#include "platform/system/window.h"
#include <benchmark/benchmark.h>

namespace {
constexpr int COLUMNS = 12, ROWS = 22;

struct FieldControl : Control {   // 264 cells of 6 shapes each
    int shift = 0;

protected:
    void draw(Canvas& c) override {
        const float cell = size().x / COLUMNS;
        for (int i = 0; i < COLUMNS * ROWS; ++i) {
            const Rect r(float(i % COLUMNS) * cell, float(i / COLUMNS) * cell, cell - 1, cell - 1);
            const Color color = COLORS[(i + shift) % 5];
            c.fill(r, color);
            c.fill({r.x, r.y, r.w, 2}, {1, 1, 1, 0.45f});
            c.fill({r.x, r.y, 2, r.h}, {1, 1, 1, 0.2f});
            c.fill({r.right() - 2, r.y, 2, r.h}, {0, 0, 0, 0.22f});
            c.fill({r.x, r.bottom() - 2, r.w, 2}, {0, 0, 0, 0.38f});
            c.fill(r.grown(-5), {1, 1, 1, 0.1f});
        }
    }

private:
    static constexpr Color COLORS[] = {
        {1, 0.16f, 0.52f}, {0.27f, 0.92f, 1}, {0.7f, 0.36f, 1}, {1, 0.78f, 0.25f}, {0.36f, 1, 0.62f}};
};
struct TextControl : Control {   // 400 letters
protected:
    void draw(Canvas& c) override {
        for (int i = 0; i < 20; ++i) c.text({0, float(i + 1) * 16}, "Score 1234567 level 9", {.size = 13});
    }
};
struct ParticleControl : Control {
protected:
    void draw(Canvas& c) override {
        Random random(1);
        for (int i = 0; i < 300; ++i)
            c.disc({random.real(0, size().x), random.real(0, size().y)}, random.real(1, 5), {1, 0.8f, 0.3f, 0.8f});
    }
};

struct PlayScreen : Headless {
    std::vector<Control*> all;

    PlayScreen() {
        set_painting(true);
        for (int i = 0; i < 6; ++i)
            add<FieldControl>(i == 0 ? Rect(40, 100, 336, 616) : Rect(420 + float(i - 1) * 168, 100, 160, 293));
        add<TextControl>({420, 420, 300, 400});
        add<ParticleControl>({0, 0, 1280, 860});
        frame();
    }
    template <class T> void add(Rect r) {
        all.push_back(&scene.root().add<T>());
        all.back()->set_rect(r);
    }
};

void report(benchmark::State& state) {
    state.counters["draw_calls"] = double(draw_calls.last());
    state.counters["graphics_us"] = double(graphics_time.last());
}
void play_screen_redrawn(benchmark::State& state) {
    PlayScreen screen;
    for (auto _ : state) {
        for (Control* c : screen.all) c->redraw();
        screen.frame();
    }
    report(state);
}
void one_field_redrawn(benchmark::State& state) {
    PlayScreen screen;
    for (auto _ : state) {
        ++static_cast<FieldControl*>(screen.all[1])->shift;
        screen.all[1]->redraw();
        screen.frame();
    }
    report(state);
}
void still_screen(benchmark::State& state) {
    PlayScreen screen;
    for (auto _ : state) screen.frame();
    report(state);
}
void burst_fields(benchmark::State& state) {   // a knock-out: 1,056 turning squares in each of three fields
    Headless screen;
    screen.set_painting(true);
    Random random(1);
    auto& drawing = scene.root().add<Drawing>([&](Canvas& c) {
        for (int i = 0; i < 3 * 1056; ++i) {
            const Vec2 at{random.real(0, 1280), random.real(0, 860)};
            c.set_transform({.shift = at, .turn = random.real(0, TAU)});
            c.fill({-6, -6, 12, 12}, {1, 0.5f, 0.2f});
        }
    });
    for (auto _ : state) {
        drawing.redraw();
        screen.frame();
    }
    report(state);
}
void rain(benchmark::State& state) {   // a backdrop over the whole window
    Headless screen;
    screen.set_painting(true);
    Random random(1);
    auto& drawing = scene.root().add<Drawing>([&](Canvas& c) {
        c.fill({{}, c.size()}, {0.05f, 0.05f, 0.1f});
        for (int i = 0; i < 200; ++i) {
            const Vec2 at{random.real(0, 1280), random.real(0, 860)};
            c.line(at, at + Vec2{4, 30}, {0.6f, 0.7f, 1, 0.4f}, 1.5f, Edge::smooth);
        }
    });
    for (auto _ : state) {
        drawing.redraw();
        screen.frame();
    }
    report(state);
}
}

BENCHMARK(play_screen_redrawn)->Unit(benchmark::kMillisecond);
BENCHMARK(one_field_redrawn)->Unit(benchmark::kMillisecond);
BENCHMARK(still_screen)->Unit(benchmark::kMillisecond);
BENCHMARK(burst_fields)->Unit(benchmark::kMillisecond);
BENCHMARK(rain)->Unit(benchmark::kMillisecond);
