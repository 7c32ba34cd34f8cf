// The statistics that the chat shows after a round: awards, and a table with the best value of each column marked.
#pragma once
#include "base/format.h"
#include "base/geometry.h"
#include "net/net_state.h"
#include <span>

class Control;

struct StatColumn {
    const char* title;
    double (*value)(const GameStats&);
    bool hi, one_decimal = false, percent = false;   // hi: the highest value is the best
};
std::span<const StatColumn> gstat_cols();
std::string gstat_fmt(const GameStats&, const StatColumn&);
std::vector<double> best_values(const std::vector<GameStats>&);   // the best value of each column; 0: nothing to mark

struct Award {
    const char* emoji;
    std::string title;
    Color accent;
    std::string nick, detail;
    bool operator==(const Award&) const = default;
};
std::vector<Award> mvp_winners(const std::vector<GameStats>&);

void add_round_stats(Control& to, int winner, const std::vector<GameStats>&);
Markup gstats_markup(int winner, const std::vector<GameStats>&);   // for the classic log
