// Core services. Targets: all of them started in 50 ms, the settings saved in 2 ms, a sound effect computed in 5 ms.
#include "base/frame.h"
#include "base/frame_loop.h"
#include "core/audio.h"
#include "core/cosmetics.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/patch_loader.h"
#include "core/settings.h"
#include "support/scratch_folder.h"
#include <benchmark/benchmark.h>

namespace {

void fill_settings() {   // as after a year of playing
    for (int i = 0; i < SettingsStore::H2H_MAX; ++i) Settings->h2h_add("player" + std::to_string(i), true);
    Map counts;
    for (int i = 0; i < 300; ++i) counts.set("player" + std::to_string(i), i);
    for (const char* month : {"2026-08", "2026-09", "2026-10", "2026-11"})
        Settings->month_stats.set(month, Map{{"online", 500}, {"opp", counts}});
    for (int i = 0; i < 60; ++i)
        Settings->channel_history.set(
            "room" + std::to_string(i), Map{{"name", "Room"}, {"games", i}, {"wins", 3}, {"last", "2026-11-03"}});
    for (int i = 0; i < 20; ++i)
        Settings->mode_scores.set("mode" + std::to_string(i), List(10, Map{{"name", "Vex"}, {"score", 123456}}));
    for (int i = 0; i < 20; ++i)
        Settings->death_fields.push_back(Map{{"name", std::to_string(i)}, {"cells", std::string(264, '3')}});
}

void settings_save(benchmark::State& state) {
    const ScratchFolder folder;
    FakeTime time;
    Settings.start();
    fill_settings();
    for (auto _ : state) {
        Settings->save_settings();
        time.frame();
    }
    Settings.stop();
}
BENCHMARK(settings_save)->Unit(benchmark::kMillisecond);

void services_start(benchmark::State& state) {
    const ScratchFolder folder;
    Settings.start();
    fill_settings();
    Settings->save_settings();
    for (auto _ : state) {
        Settings.start();
        PatchLoader.start();
        Palette.start();
        I18n.start();
        Cosmetics.start();
        Audio.start();
    }
    Audio.stop();
    Cosmetics.stop();
    I18n.stop();
    Palette.stop();
    PatchLoader.stop();
    Settings.stop();
}
BENCHMARK(services_start)->Unit(benchmark::kMillisecond);

void sound_made(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(make_cue("rumble"));
}
BENCHMARK(sound_made)->Unit(benchmark::kMillisecond);

}
