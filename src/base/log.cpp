#include "base/log.h"
#include <atomic>
#include <cstdio>
#include <mutex>

static std::mutex lock;   // workers log too
static std::atomic<int> warnings = 0;

void log_line(bool warning, const std::string& line) {
    if (warning) ++warnings;
    const std::lock_guard guard(lock);
    std::fprintf(warning ? stderr : stdout, "%s%s\n", warning ? "warning: " : "", line.c_str());
    std::fflush(stdout);
}

int log_warnings() { return warnings; }
