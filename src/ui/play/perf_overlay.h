// The developers' figures over the game, with F3 in a run with --perf or --perfbench: what the last frame did and where
// its time went. While they show, perf.log gets them once a second.
#pragma once
#include "platform/controls/controls.h"

class MainScreen;

class PerfOverlay : public Owner {
public:
    static constexpr const char* LOG = "perf.log";
    explicit PerfOverlay(MainScreen& main) : _main(main) {}
    void toggle();

private:
    std::string _text(float seconds) const;
    void _show(float seconds);   // of the last frame

    MainScreen& _main;
    Weak<Label> _label;
    Wait _frames;
    int64_t _logged_ms = 0;
};
