// What belongs to one round, a struct for each concern. `Game` has all of it as its own fields and sets every struct to
// {} where the next round begins: nothing is put back line by line, so nothing of the last round is left. What only the
// rules read is protected.
#pragma once
#include "base/geometry.h"
#include "base/value.h"
#include "game/pieces.h"
#include "net/protocol_field.h"
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

constexpr int RAID_BOSS = 7;   // his seat

struct Piece {
    int type = 0, rot = 0;    // type 0: none
    int col = 5, row = 0;     // of its 4 x 4 box, which may reach outside the field
    std::vector<Cells> mut;   // a mutant's own cells, a list per state
    bool operator==(const Piece&) const = default;
};
struct FieldCell {
    int col = 0, row = 0, v = 0;
    bool operator==(const FieldCell&) const = default;
};
using FieldCells = std::vector<FieldCell>;

// Ms since the start, height, pieces per minute
struct TimelineSample {
    int t = 0, h = 0;
    double ppm = 0;
};
// Garbage rows that arrived
struct TimelineHit {
    int t = 0, n = 0;
};

struct RoundState {
    // The board. Field cells: 0 empty, 1-5 colours, 6-21 specials, 40 concrete. The garbage layer lies over the
    // field cell for cell: 0 none, 1 plain, 2-16 a sender's style, 101-105 campaign fire.
    Field field{}, garbage{};
    FieldCells cleared_cells;     // the blocks of the rows cleared last,
    FieldCells cleared_garbage;   // and those with a sender's style, which stands in `v`
    Piece active;
    std::vector<int> next_types, next_rots;   // front first
    int held_type = 0, held_rot = 0;
    std::vector<Cells> held_mut;
    bool can_hold = true;
    std::vector<int> inventory;   // special codes, front first
    std::set<int> late_seats;     // seats taken since the room's round began: their players aren't in it
    bool began_alone = false;     // the room's round had no other player
    bool had_opponents = false;   // players of several sides began it

    bool playing = false;       // our board runs
    bool paused = false;        // see set_paused()
    bool dead = false;          // topped out, or sitting the round out
    bool in_game = false;       // from the start to the end, also while dead
    bool sitting_out = false;   // true only while player_died tells that the player sits the round out
    int out_place = 0;          // the place that we fell to; 0: alone, or in a mode without places
    int out_total = 0;          // how many players those places are for
    int64_t start_time_ms = 0;
    int64_t end_time_ms = 0;   // of the round, or of our own part when we fall earlier; 0 while running
    int level = 1, total_lines = 0;
    int lines_cleared = 0;    // since specials were last placed
    int pieces_dropped = 0;   // pieces that have appeared, locked or not
    int moves_made = 0;
    int g_tetris = 0, best_combo = 0, best_b2b = 0;
    int score = 0;   // in the solo mode's unit
    std::vector<TimelineSample> timeline;
    std::vector<TimelineHit> timeline_hits;
    std::vector<int> timeline_tetrises;   // ms since the start
    int grav_interval_ms = 990;           // a row, before slow and overclock; a trial may set it

    int solo_bots = 0;   // how many CPU players the game began with
    bool solo_specials = true;

protected:
    int64_t _last_step_ms = 0;
    int64_t _break_ms = 0;     // length of all breaks of the round so far
    int64_t _break_from = 0;   // when the present break began; 0: there is none
    std::vector<int> _bag;     // types still to deal; SRS only
    int _buf_rot = 0, _sticks_spawned = 0, _mutate_left = 0;
    int64_t _moved_down_ms = 0;   // when gravity last moved the piece
    int64_t _dropped_ms = 0;      // when the last piece locked: the next one appears piece_delay_ms later
    bool _down_check = false;     // the piece rests; the next row locks it
    bool _torn = false;           // a part of the piece stayed at the seam
    int64_t _sd_next_ms = 0;      // next row of sudden death, 0: none

    int _level_lines_base = 0, _combo = 0, _b2b = 0;
    std::map<int, int> _player_levels;

    int64_t _last_special_ms = 0;
    int _gb_hole_col = 0;   // of the last clean garbage row

    std::set<int> _fallen;   // seats of which the server has told that they lost this round
    Field _last_sent{};      // our field as the others know it
    int _partial_since_full = 0;
    int64_t _next_sample_ms = 0;
};

struct SoloState {           // solo modes
    std::string solo_mode;   // stays after the end, for the result
    bool marathon = false;
    int64_t run_ends_ms = 0;    // of a run with a fixed length
    int64_t next_rise_ms = 0;   // Pure Survival: when the next row rises
    int rise_pause_ms = 0;      // Pure Survival: the time between two rows
};

struct FightState {   // the fighting mode
protected:
    int _vs_seen_round = 0;
    bool _vs_on_hold = false;
    int64_t _vs_paused_ms = 0;     // length of all breaks of the match so far
    int64_t _vs_pause_from = -1;   // when the present break began; -1: there is none
};
