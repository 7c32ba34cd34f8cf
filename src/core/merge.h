// Several running games share the player's files. Each one brings in what it changed itself: compared with what it knew
// before, and merged with what the others have saved since.
#pragma once
#include "base/value.h"
#include <functional>

// What holds when two programs have changed the same value. Maps are merged entry by entry.
enum class Merge {
    newest,   // the value that was saved last
    best,     // the larger number
    count,    // the old value and what both programs have added to it, so no win is lost
    all,      // a list: what either program added, without what either removed
};
Value merged(Merge, const Value& before, const Value& mine, const Value& theirs);
// Gives a stored map this version's keys, such as "jorg" where older versions wrote "jörg". Values that get the same
// key are merged. Where that is impossible, the value stays that had the key before.
Map with_new_keys(const Map& stored, const std::function<std::string(std::string_view old)>& key_of, Merge);
