// Frames that took too long, with what they were busy with, into perf_spikes.log. Only with --perf or --perfbench.
#pragma once
#include "base/owner.h"
#include <string>

class MainScreen;

class PerfSpikes : public Owner {
public:
    explicit PerfSpikes(MainScreen&);
    void frame(float seconds);
    void summary(const std::string& title);

private:
    MainScreen& _main;
};
