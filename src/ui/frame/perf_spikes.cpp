#include "ui/frame/perf_spikes.h"
#include "ui/frame/main_screen.h"

PerfSpikes::PerfSpikes(MainScreen& main) : _main(main) {}
void PerfSpikes::frame(float) {}
void PerfSpikes::summary(const std::string&) {}
