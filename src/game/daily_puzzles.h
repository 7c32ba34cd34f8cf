// One puzzle a day, the same for everybody: puzzle and pieces follow from the UTC date alone. The date picks a place
// in the library, so the number and order of a library's puzzles are final once players have seen it.
//
// A puzzle is a map of
//   name, desc    its title and its task in one line
//   type, goal    sprint, dig, fewest_pieces: rows to clear; fewest_moves: one row; score, quads: pieces to play;
//                 clear_board: an empty field before `seq` is over; endurance: the level it starts at
//   par           what beats it earns a bonus: milliseconds, moves or pieces, by type
//   field         rows as in a designed map; none for an empty field
//   pieces, seq   weights of the seven pieces by type, from entry 1; or just these pieces, by letter
#pragma once
#include "base/value.h"
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

struct DayRecord {
    std::string day;     // "2026-10-19"
    int puzzle_id = 0;   // place in the day's library; shown increased by 1
    Map puzzle;
    uint32_t piece_seed = 0;
};

class DailyPuzzles {
public:
    static constexpr std::string_view V2_FROM = "2026-10-19";   // from this day on the second library deals

    static std::string utc_day();
    static uint32_t hash_str(std::string_view text);
    static List library();             // the built-in 100
    static const List& library_v2();   // the packaged file; empty when missing
    static List library_for(std::string_view day);
    static List well_rows(int ws, int ww, int h, int col);
    static std::string letter(int type);   // "?" for a type without one
    static std::vector<int> seq_types(std::string_view letters);
    static DayRecord for_day(std::string_view day);
    static DayRecord for_today();
};
