#include "core/month_log.h"
#include "base/clock.h"
#include "base/format.h"
#include "core/room_name.h"
#include "core/settings.h"

namespace {

constexpr size_t MOST_NAMES = 300, NAMES_LEFT = 200;

Map most_counted(const Map& counts) {
    std::vector<Map::Entry> most(counts.begin(), counts.end());
    std::stable_sort(
        most.begin(), most.end(), [](auto& a, auto& b) { return a.second.integer64() > b.second.integer64(); });
    Map kept;
    for (size_t i = 0; i < NAMES_LEFT; ++i) kept.set(most[i].first, most[i].second);
    return kept;
}

class Row {   // this month's row of the log, stored when this object ends
public:
    ~Row() {
        Map& months = Settings->month_stats;
        months.set(_key, _row);
        while (months.size() > MonthLog::MONTHS_KEPT) months.erase(_oldest());
    }
    void add(std::string_view field, int64_t by = 1) { _row.set(field, _row[field].integer64() + by); }
    void count(std::string_view table, std::string_view name) {
        Map counts = _row[table].map();
        counts.set(name, counts[name].integer64() + 1);
        _row.set(table, counts.size() > MOST_NAMES ? most_counted(counts) : counts);
    }
    Map& operator*() { return _row; }

private:
    std::string _oldest() const {
        std::string oldest;
        for (const auto& [key, row] : Settings->month_stats)
            if (key != _key && (oldest.empty() || key < oldest)) oldest = key;
        return oldest;
    }
    std::string _key = MonthLog::key_of();
    Map _row = MonthLog::get_month(_key);
};

List top(const Value& counts) {   // the highest count with its name; of equals, the first in the alphabet
    List best;
    for (const auto& [name, count] : counts.map())
        if (best.empty() || count.integer64() > best[1].integer64()
            || (count.integer64() == best[1].integer64() && name < best[0].text()))
            best = {name, count.integer64()};
    return best;
}

}

std::string MonthLog::key_of(double time) {
    const Date date = time < 0 ? local_date(unix_time()) : utc_date(time);
    return fmt("%04d-%02d", date.year, date.month);
}

std::string MonthLog::prev_key(std::string_view key) {
    const std::string from = key.empty() ? key_of() : std::string(key);
    const int month = int(whole_number(from.substr(std::min<size_t>(5, from.size()))).value_or(1)),
              year = int(whole_number(from.substr(0, 4)).value_or(0));
    return month > 1 ? fmt("%04d-%02d", year, month - 1) : fmt("%04d-12", year - 1);
}

std::string MonthLog::month_name(std::string_view key) {
    constexpr const char* NAMES[] = {"January", "February", "March", "April", "May", "June", "July", "August",
        "September", "October", "November", "December"};
    const int64_t month = key.size() > 5 ? whole_number(key.substr(5)).value_or(1) : 1;
    return NAMES[std::clamp<int64_t>(month, 1, 12) - 1];
}

Map MonthLog::get_month(std::string_view key) { return Settings->month_stats[key].map(); }

Map MonthLog::summary(std::string_view key) {
    const Map row = get_month(key);
    const int64_t games = row["online"].integer64() + row["solo"].integer64();
    if (games <= 0 && row["fights"].integer64() <= 0) return {};
    Map result{{"key", key}, {"month", month_name(key)}, {"year", key.substr(0, 4)}, {"games", games}};
    for (const char* field : {"online", "wins", "streak", "solo", "secs", "lines", "fights", "fwins"})
        result.set(field, row[field].integer64());
    result.set("room", top(row["rooms"]));
    result.set("rival", top(row["opp"]));
    result.set("mode", top(row["modes"]));
    result.set("fighter", top(row["fighters"]));
    result.set("achv", row["achv"].list());
    return result;
}

std::string MonthLog::recap_due() {
    const std::string month = prev_key();
    if (local_date(unix_time()).day > RECAP_DAYS || Settings->recap_offered == month) return "";
    return summary(month)["games"].integer64() >= RECAP_MIN_GAMES ? month : "";
}

void MonthLog::online_game(std::string_view room, bool won) {
    Row row;
    row.add("online");
    if (const std::string name = room_name(room); !name.empty()) row.count("rooms", name);
    if (won) {
        row.add("wins");
        row.add("run");
        (*row).set("streak", std::max((*row)["streak"].integer64(), (*row)["run"].integer64()));
    } else (*row).set("run", 0);
}

void MonthLog::opponents(const std::vector<std::string>& nicks) {
    Row row;
    for (const std::string& nick : nicks)
        if (!nick.empty()) row.count("opp", nick);
}

void MonthLog::solo_game(std::string_view mode, int rows) {
    Row row;
    row.add("solo");
    row.count("modes", mode.empty() ? "Solo" : mode);
    row.add("lines", std::max(rows, 0));
}

void MonthLog::play_secs(int seconds) {
    if (seconds > 0) Row().add("secs", seconds);
}

void MonthLog::fight(std::string_view fighter, bool won) {
    Row row;
    row.add("fights");
    if (won) row.add("fwins");
    if (!fighter.empty()) row.count("fighters", fighter);
}

void MonthLog::achievement(std::string_view glyph, std::string_view name) {
    Row row;
    List earned = (*row)["achv"].list();
    if (std::any_of(earned.begin(), earned.end(),
            [&](const Value& one) { return one.list().size() > 1 && one.list()[1].text() == name; }))
        return;
    earned.push_back(List{glyph, name});
    (*row).set("achv", earned);
}
