// What belongs to one round, a struct for each concern. `Game` has all of it as its own fields and sets every struct to {} where
// the next round begins: nothing is put back line by line, so nothing of the last round is left. What only the rules read is
// protected.
#pragma once
#include "base/geometry.h"
#include "base/value.h"
#include "game/daily_puzzles.h"
#include "game/pieces.h"
#include "net/protocol_field.h"
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

class MissionRunner;
class StoryTrial;

constexpr int RAID_BOSS = 7;                                 // his seat

struct Piece {
    int type = 0, rot = 0;                                   // type 0: none
    int col = 5, row = 0;                                    // of its 4 x 4 box, which may reach outside the field
    std::vector<Cells> mut;                                  // a mutant's own cells, a list per state
    bool operator==(const Piece&) const = default;
};
struct FieldCell {
    int col = 0, row = 0, v = 0;
    bool operator==(const FieldCell&) const = default;
};
using FieldCells = std::vector<FieldCell>;

struct TimelineSample { int t = 0, h = 0; double ppm = 0; }; // ms since the start, height, pieces per minute
struct TimelineHit { int t = 0, n = 0; };                    // garbage rows that arrived

struct Ball { float x = 0, y = 0, vx = 0, vy = 0; int straight = 0; };   // in cells, from the top left corner
struct Capsule { float x = 0, y = 0; int code = 0; };

struct DailyRun {
    DayRecord info;
    std::string type, name, desc;
    int goal = 0, par = 0;
    bool done = false, met = false;
    std::vector<int> seq;                                    // a fixed sequence; empty: the usual pieces
    size_t seq_i = 0;                                        // the next of them
    int quads = 0;
    std::vector<int> clears;                                 // rows of each clear, at most 4
};

struct RoundState {
    // The board. Field cells: 0 empty, 1-5 colours, 6-21 specials, 40 concrete. The garbage layer lies over the
    // field cell for cell: 0 none, 1 plain, 2-16 a sender's style, 101-105 campaign fire.
    Field field{}, garbage{};
    FieldCells cleared_cells, cleared_garbage;               // of the rows cleared last: blocks; branded ones, where v is the mark
    Piece active;
    std::vector<int> next_types, next_rots;                  // front first
    int held_type = 0, held_rot = 0;
    std::vector<Cells> held_mut;
    bool can_hold = true;
    std::string rotation_mode = "classic";                   // or "srs"
    std::vector<int> inventory;                              // special codes, front first
    std::set<int> late_seats;                                // taken since the room's round began: they aren't in it

    bool playing = false;                                    // our board runs
    bool paused = false;                                     // see set_paused()
    bool dead = false;                                       // topped out, or sitting the round out
    bool in_game = false;                                    // from the start to the end, also while dead
    bool sitting_out = false;                                // only while player_died says so
    int out_place = 0, out_total = 0;                        // as we fell; 0: alone, or in a mode without places
    int64_t start_time_ms = 0, end_time_ms = 0;              // the end also of our own part; 0 while running
    int level = 1, total_lines = 0, lines_cleared = 0;       // lines_cleared: since specials were last placed
    int pieces_dropped = 0, moves_made = 0;                  // spawned, not locked
    int g_tetris = 0, best_combo = 0, best_b2b = 0;
    int score = 0;                                           // in the solo mode's unit
    std::vector<TimelineSample> timeline;
    std::vector<TimelineHit> timeline_hits;
    std::vector<int> timeline_tetrises;                      // ms since the start
    int grav_interval_ms = 990;                              // a row, before slow and overclock; a trial may set it

    int last_attacker = 0;                                   // the revenge target
    int solo_bots = 0;                                       // how many CPU players the game began with
    bool solo_specials = true;

protected:
    int64_t _last_step_ms = 0, _break_ms = 0, _break_from = 0;   // all breaks of the round; clock at which the present one began, or 0
    std::vector<int> _bag;                                   // types still to deal; SRS only
    int _buf_rot = 0, _sticks_spawned = 0, _mutate_left = 0;
    int64_t _moved_down_ms = 0, _dropped_ms = 0;             // clocks of gravity and of the next spawn
    bool _down_check = false;                                // the piece rests; the next row locks it
    int64_t _sd_next_ms = 0;                                 // next row of sudden death, 0: none

    int _level_lines_base = 0, _combo = 0, _b2b = 0;
    std::map<int, int> _player_levels;

    int _special_target = 0;
    int64_t _target_set_ms = 0, _revenge_until_ms = 0, _last_special_ms = 0;
    std::map<int, int> _rel_number, _rel_by_number;          // seat -> number shown, and back
    bool _shield = false;
    int64_t _shield_until = 0, _blackout_until = 0;
    int _gb_hole_col = 0;                                    // of the last clean garbage row

    std::map<int, bool> _opp_dead;                           // seats that lost in this round
    Field _last_sent{};                                      // our field as the others know it
    int _partial_since_full = 0;
    int64_t _next_sample_ms = 0;
    int _nb_steered = -1, _sc_piece = -1;                    // for which piece the autopilot has steered, by its number
};

struct SoloState {                                           // solo modes, maps, daily puzzle, trials, campaign
    std::string solo_mode;                                   // stays after the end, for the result
    bool marathon = false;
    int solo_seed = 0;                                       // 0: the run can't be repeated
    std::string map_name, map_designer;
    bool map_active = false;
    DailyRun daily;
    std::shared_ptr<StoryTrial> story;
    std::shared_ptr<MissionRunner> episode;

protected:
    int _tetris_count = 0, _quick_lines = 0;
    int64_t _quick_deadline_ms = 0, _surv_next_ms = 0;
    int _surv_interval = 0;
    std::string _map_key;
    int _map_sd_lpa = 1, _map_sd_secs = 30;
    std::map<std::string, int64_t, std::less<>> _holds;      // of the campaign's clock: who -> end, -1: until released
    int64_t _hold_from = 0;
};

struct JourneyState {
protected:
    int _journey_stage = 0, _journey_banked_s = 0;
    std::vector<Map> _journey_order;
    std::vector<std::string> _journey_music;
    int64_t _journey_deadline_ms = 0, _journey_stage_start_ms = 0, _journey_frozen_until = 0;
    std::optional<Field> _journey_pending_field;
    std::vector<Vec2> _journey_nodes;
    float _journey_dir = 0;
};

struct FightState {                                          // the fighting mode, and tricks, which the campaign has too
    float vs_meter = 0;
    int64_t vs_taunt_until_ms = 0;

protected:
    int64_t _vs_taunt_at_ms = -1000000, _crosswind_at = 0;
    std::map<std::string, int64_t, std::less<>> _vs_fx;      // trick -> its end
    int _vs_seen_round = 0;
    bool _vs_on_hold = false;
    int64_t _vs_paused_ms = 0, _vs_pause_from = -1;
};

struct BallState {
    static constexpr int LIVES = 3, GUN_START = 3, GRACE_LOCKS = 3;

    std::string ball_mode;                                   // "orbit" or empty
    std::vector<Ball> balls;
    std::vector<Capsule> caps;
    std::vector<Vec2> bullets;
    int balls_left = LIVES, shots = GUN_START;

protected:
    int64_t _ball_log_ms = 0, _ball_grace_ms = 0, _slow_until_ms = 0, _rubber_until_ms = 0;
    int _ball_grace_locks = GRACE_LOCKS, _pierce_left = 0;
    std::vector<int> _pierced;                               // cells that a ball is passing through, each paid for once
    bool _torn = false;                                      // a part of the piece stayed at the seam
};

struct AssistState {                                         // touch assist
    struct AssistSlot { int rot = 0, col = 0, row = 0; };
    std::vector<AssistSlot> assist_slots;

protected:
    bool _assist_dirty = false, _assist_dismissed = false;
    int64_t _assist_dirty_ms = 0;
};

struct LessonState {
    bool tut_no_gravity = false;

protected:
    std::vector<std::string> _tut_allow;                     // controls that act; empty: all
};
