// Days, as records keep them.
#pragma once
#include "base/clock.h"
#include "base/format.h"
#include <chrono>

inline std::string local_day(int ago = 0) {   // "2026-10-05"; ago: so many days before today
    constexpr int HOUR = 3600, DAY = 24 * HOUR;
    // At noon, a change to summer time can't lead into another day
    const double now = unix_time(), noon = now - (local_date(now).hour - 12) * HOUR;
    const Date date = local_date(noon - double(ago) * DAY);
    return fmt("%04d-%02d-%02d", date.year, date.month, date.day);
}

inline int day_number(int64_t year, int64_t month, int64_t day) {   // since 1970; 0: there is no such day
    using namespace std::chrono;
    const year_month_day date{
        std::chrono::year(int(year)), std::chrono::month(unsigned(month)), std::chrono::day(unsigned(day))};
    return date.ok() ? int(sys_days(date).time_since_epoch().count()) : 0;
}
