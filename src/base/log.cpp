#include "base/log.h"
#include "base/clock.h"
#include <atomic>
#include <cstdio>
#include <mutex>

namespace {

std::mutex lock;   // workers log too
std::atomic<int> warnings = 0;
FILE* file = nullptr;

}

void log_line(bool warning, const std::string& line) {
    if (warning) ++warnings;
    const std::lock_guard guard(lock);
    std::fprintf(warning ? stderr : stdout, "%s%s\n", warning ? "warning: " : "", line.c_str());
    std::fflush(stdout);
    if (!file) return;
    const Date d = local_date(unix_time());
    std::fprintf(file, "%04d-%02d-%02d %02d:%02d:%02d %s%s\n", d.year, d.month, d.day, d.hour, d.minute, d.second,
        warning ? "warning: " : "", line.c_str());
    std::fflush(file);
}

void log_to(std::string_view path) {
    const std::lock_guard guard(lock);
    if (file) std::fclose(file);
    file = path.empty() ? nullptr : std::fopen(std::string(path).c_str(), "a");
}

int log_warnings() { return warnings; }
