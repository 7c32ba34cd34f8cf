#include "core/merge.h"
#include <algorithm>

namespace {

bool contains(const List& list, const Value& value) { return std::find(list.begin(), list.end(), value) != list.end(); }
bool all_numbers(const List& list) {
    return std::all_of(list.begin(), list.end(), [](const Value& value) { return value.is_number(); });
}

int64_t counted(const Value& before, const Value& mine, const Value& theirs) {
    const int64_t a = mine.integer64(), b = theirs.integer64();
    // When a counter has begun anew, as in a new week, the sum is too small
    return std::max({a, b, a + b - before.integer64()});
}

List added(const List& before, const List& mine, const List& theirs) {
    List result;
    for (const Value& value : mine)
        if (contains(theirs, value) || !contains(before, value)) result.push_back(value);
    for (const Value& value : theirs)
        if (!contains(mine, value) && !contains(before, value)) result.push_back(value);
    return result;
}

Map merged_entries(Merge how, const Map& before, const Map& mine, const Map& theirs) {
    Map result = theirs;
    for (const auto& [key, value] : mine)
        if (!(before[key] == value)) result.set(key, merged(how, before[key], value, theirs[key]));
    for (const auto& [key, value] : before)
        if (!mine.has(key)) result.erase(key);
    return result;
}

}

Value merged(Merge how, const Value& before, const Value& mine, const Value& theirs) {
    if (theirs.is_null()) return mine;
    if (mine == before) return theirs;
    if (theirs == before) return mine;
    if (mine.is_map() && theirs.is_map()) return merged_entries(how, before.map(), mine.map(), theirs.map());
    if (how == Merge::best && mine.is_number()) return theirs.real() > mine.real() ? theirs : mine;
    if (how == Merge::count && mine.is_number()) return counted(before, mine, theirs);
    if ((how != Merge::count && how != Merge::all) || !mine.is_list()) return mine;
    const List &old = before.list(), &own = mine.list(), &other = theirs.list();
    if (how == Merge::all || own.size() != other.size() || !all_numbers(own)) return added(old, own, other);
    List numbers;   // wins and losses
    for (size_t i = 0; i < own.size(); ++i)
        numbers.push_back(counted(i < old.size() ? old[i] : Value(), own[i], other[i]));
    return numbers;
}

Map with_new_keys(const Map& stored, const std::function<std::string(std::string_view old)>& key_of, Merge how) {
    Map result;
    for (const auto& [old, value] : stored) {
        const std::string key = key_of(old);
        const Value& other = result[key];
        result.set(key, key == old ? merged(how, {}, value, other) : merged(how, {}, other, value));
    }
    return result;
}
