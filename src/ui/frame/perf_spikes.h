// Writes slow frames, and what took their time, to perf_spikes.log. F3 shows the figures over the game. All this
// happens only with --perf or --perfbench.
#pragma once
#include "base/frame.h"
#include "ui/play/perf_overlay.h"
#include <deque>

class MainScreen;

class PerfSpikes : public Owner {
public:
    static constexpr const char* LOG = "perf_spikes.log";
    explicit PerfSpikes(MainScreen&);
    bool on() const { return _frames.running(); }
    void frame(float seconds);   // to be called in each frame; pauses of a suspended program don't count
    void summary(const std::string& title);
    void toggle_overlay() { _overlay.toggle(); }

    static float percentile(const std::vector<float>& sorted, double part);

private:
    void _write(const std::string& line);
    void _log_frame(const char* tag, float ms);
    float _median_recent() const;

    MainScreen& _main;
    std::vector<float> _ring;    // ms of all frames, at most 40,000
    std::deque<float> _recent;   // ms of the last 12 frames
    float _worst = 0;
    int _spikes = 0, _count = 0;
    int64_t _last_spike_ms = 0, _nodes = 0;
    bool _begun = false;
    PerfOverlay _overlay;
    Wait _frames;
};
