#include "base/clock.h"
#include "base/frame_internal.h"
#include <chrono>
#include <cmath>
#include <ctime>

HeldTime held_time;

namespace {

constexpr int64_t START_US = 1'000'000'000;        // 1,000,000 ms
constexpr double HELD_UNIX_TIME = 1'800'000'000;   // 15 January 2027, today's date in every test

Date date_of(const std::tm& t) {
    return {t.tm_year + 1900, t.tm_mon + 1, t.tm_mday, t.tm_wday, t.tm_hour, t.tm_min, t.tm_sec};
}

}

int64_t real_us() {
    using namespace std::chrono;
    static const auto start = steady_clock::now();
    return START_US + duration_cast<microseconds>(steady_clock::now() - start).count();
}

int64_t now_us() { return held_time.held ? held_time.us : real_us(); }
int64_t now_ms() { return now_us() / 1000; }

double unix_time() {
    if (held_time.held) return HELD_UNIX_TIME + double(held_time.us - START_US) / 1e6;
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

Date local_date(double unix_time) {
    const std::time_t seconds = std::time_t(std::floor(unix_time));
    std::tm parts{};
#ifdef _WIN32
    localtime_s(&parts, &seconds);
#else
    localtime_r(&seconds, &parts);
#endif
    return date_of(parts);
}

Date utc_date(double unix_time) {
    const std::time_t seconds = std::time_t(std::floor(unix_time));
    std::tm parts{};
#ifdef _WIN32
    gmtime_s(&parts, &seconds);
#else
    gmtime_r(&seconds, &parts);
#endif
    return date_of(parts);
}
