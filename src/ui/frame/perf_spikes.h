// Frames that took too long, with what they were busy with: into perf_spikes.log and, with F3, over the game.
// Only in a run with --perf or --perfbench; a player's run counts nothing here.
#pragma once
#include "base/frame.h"
#include "platform/controls/controls.h"
#include <deque>

class MainScreen;

class PerfSpikes : public Owner {
public:
    static constexpr const char* LOG = "perf_spikes.log";
    explicit PerfSpikes(MainScreen&);
    bool on() const { return _frames.running(); }
    void frame(float seconds);   // of each frame; a suspended program's don't count
    void summary(const std::string& title);
    void toggle_overlay();

    static float percentile(const std::vector<float>& sorted, double part);

private:
    void _write(const std::string& line);
    void _log_frame(const char* tag, float ms);
    float _median_recent() const;
    void _refresh_overlay();

    MainScreen& _main;
    std::vector<float> _ring;    // ms of all frames, at most 40,000
    std::deque<float> _recent;   // of the last 12
    float _worst = 0;
    int _spikes = 0, _count = 0;
    int64_t _last_spike_ms = 0, _nodes = 0, _noted_ms = 0;
    bool _begun = false;
    Weak<Label> _overlay;
    Wait _frames, _redrawing;
};
