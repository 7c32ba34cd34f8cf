#include "ui/frame/perf_spikes.h"
#include "base/clock.h"
#include "base/counters.h"
#include "base/log.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include "ui/field/board_view.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/version_check.h"
#include "ui/play/game_view.h"
#include "ui/play/round_flow.h"

static int fps(float ms) { return int(std::lround(1000 / std::max(ms, 0.001f))); }

PerfSpikes::PerfSpikes(MainScreen& main) : _main(main), _overlay(main) {
    if (!argument("--perf") && !argument("--perfbench")) return;
    log_info("[PERF] frame-spike capture ON — drops log to %s (F3 = live overlay)", full_path(LOG));
    _frames = each_frame(this, [this](float seconds) { frame(seconds); });
    Net->disconnected.connect(this, [this] { summary("disconnect"); });
    main.first_look.connect(this, [this](Event& e) {
        if (e.kind == Event::key_down && e.key == Key(int(Key::f1) + 2) && !e.repeat) _overlay.toggle();
    });
}

void PerfSpikes::frame(float seconds) {
    if (seconds > 5) return;
    const float ms = seconds * 1000;
    _ring.push_back(ms);
    if (_ring.size() > 40'000) _ring.erase(_ring.begin(), _ring.begin() + 20'000);
    _recent.push_back(ms);
    if (_recent.size() > 12) _recent.pop_front();
    _worst = std::max(_worst, ms);
    ++_count;
    if (_count % 1800 == 0) summary("periodic");
    if (_count % 120 == 0) _log_frame("BASE ", ms);
    if (ms < std::max(24.f, _median_recent() * 2.2f)) return;
    ++_spikes;
    if (now_ms() - _last_spike_ms < 80) return;
    _last_spike_ms = now_ms();
    _log_frame("SPIKE", ms);
}
float PerfSpikes::_median_recent() const {
    std::vector<float> sorted(_recent.begin(), _recent.end());
    std::sort(sorted.begin(), sorted.end());
    return sorted.empty() ? 16.7f : sorted[sorted.size() / 2];
}

void PerfSpikes::_write(const std::string& line) {
    if (!_begun) {
        const bool capped = Settings->vsync || Settings->fps_cap > 0;
        const std::string head =
            fmt("# Zelvarin perf spikes — %s — %s — refresh %d Hz vsync %s\n", version_text(),
                graphics_facts()["adapter"].text(), window.refresh_rate(), Settings->vsync ? "true" : "false")
            + "# BASE = a normal frame (every ~2s) to diff against; SPIKE = a dropped frame.\n"
            + fmt("# CAP: %s — so `UNACCT` here is %s.\n",
                capped ? "vsync/max_fps ON" : "UNCAPPED (vsync off, no max_fps)",
                capped ? "mostly present-wait IDLE (not a cost): read `acct`"
                       : "real work that no timer measures, not idle: read both sums")
            + "# Draw calls are the currency on weak graphics cards: `draws` alone predicts most of a frame's time. The vfx "
              "counts name what has grown.\n"
              "# Columns, times in ms: frame | sum of the times below, and the rest | all work, fixed steps | draw calls, "
              "controls, those outside the tree, memory | network: bytes, lines, fields, specials, chat | backdrop, own "
              "well (blocks[way] effects) | what the well shows | side panel, opponents, network, the well's step, rules, "
              "graphics | where | the last frames\n";
        if (!write_file(LOG, head)) return;   // the next slow frame tries again
        _begun = true;
        log_info("[PERF] spike log → %s", full_path(LOG));
    }
    append_file(LOG, line + "\n");
}

void PerfSpikes::_log_frame(const char* tag, float ms) {
    const auto time = [](std::string_view name) { return double(Counter::last_of(name)) / 1000; };
    const BoardView* const well = _main.game_view->board_view;
    const Map shown = well ? well->prof() : Map();
    const auto of_well = [&shown](const char* what) { return shown[what].real() / 1000; };
    double known = of_well("total");
    for (const char* name : {"backdrop_time", "hud_draw", "opp_draw", "net", "bv_proc", "game_step", "graphics_time"})
        known += time(name);
    std::string line = fmt("[%d] %s %.1fms (%dfps) | acct %.2f UNACCT %.2f | proc %.2f phys %.2f", now_ms(), tag, ms,
        fps(ms), known, double(ms) - known, time("frame_time"), time("game_step"));
    line += fmt(" | draws %d nodes %d(%+d) orph %d mem %.1fMB", draw_calls.last(), live_controls.last(),
        live_controls.last() - _nodes, loose_controls.last(), double(memory_used()) / (1 << 20));
    _nodes = live_controls.last();
    line += fmt(" | net b=%d m=%d f=%d sp=%d ch=%d", Counter::last_of("net_bytes"), Counter::last_of("net_lines"),
        Counter::last_of("net_fields"), Counter::last_of("net_specials"), Counter::last_of("net_chat"));
    line += fmt(" | bg %.2f board %.2f(fld %.2f[%s] fx %.2f)", time("backdrop_time"), of_well("total"),
        of_well("field"), well ? shown["fmode"].text() : "-", of_well("fx"));
    line += fmt(" | vfx cells=%d spcl=%d part=%d clr=%d set=%d drp=%d grv=%d", shown["cells"].integer(),
        shown["specials"].integer(), shown["particles"].integer(), shown["clearfx"].integer(),
        shown["settle"].integer(), shown["drop"].integer(), shown["grav"].integer());
    line += fmt(" | hud_dr %.2f opp_dr %.2f (fields %d repaint %d) net %.2f bv_p %.2f phys_gs %.2f gfx %.2f",
        time("hud_draw"), time("opp_draw"), Counter::last_of("opp_fields"), Counter::last_of("opp_repainted"),
        time("net"), time("bv_proc"), time("game_step"), time("graphics_time"));
    line += fmt(" | theme %s amb %d lvl %d online %s game %s spec %s | recent[", Palette->current_theme,
        Settings->ambience, Game->level, Net->is_connected_to_server() ? "true" : "false",
        _main.round->in_progress ? "true" : "false", _main.round->spectating ? "true" : "false");
    for (const float each : _recent) line += fmt("%.0f ", each);
    line.back() = ']';
    _write(line);
}

float PerfSpikes::percentile(const std::vector<float>& sorted, double part) {
    return sorted[size_t(std::clamp(part * double(sorted.size() - 1), 0., double(sorted.size() - 1)))];
}
void PerfSpikes::summary(const std::string& title) {
    if (!on() || _ring.size() < 60) return;
    std::vector<float> sorted = _ring;
    std::sort(sorted.begin(), sorted.end());
    const float half = percentile(sorted, 0.5), slow = percentile(sorted, 0.99);
    const std::string line = fmt(
        "[%d] SUMMARY(%s) frames %d spikes %d | p50 %.1f p95 %.1f p99 %.1f p99.9 %.1f max %.1f ms | ≈fps p50 %d p99 %d worst %d",
        now_ms(), title, _ring.size(), _spikes, half, percentile(sorted, 0.95), slow, percentile(sorted, 0.999), _worst,
        fps(half), fps(slow), fps(_worst));
    _write(line);
    log_info("[PERF] %s", line);
}
