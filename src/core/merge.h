// Several running games share the player's files. Each one brings in what it changed itself: compared with what it knew
// before, and merged with what the others have saved since.
#pragma once
#include "base/value.h"

enum class Merge {   // when two of them changed the same value; maps are merged entry by entry
    newest,          // who saves last
    best,            // the larger number
    count,           // both counted on: no win and no second is lost
    all,             // a list: what either of them added, without what either removed
};
Value merged(Merge, const Value& before, const Value& mine, const Value& theirs);
