// The rules of a round: the player's own board, copies of everybody else's, and what all modes share. What has many
// rules of its own is a class beside this one, such as Orbit; the solo modes are rows in solo_modes.cpp.
//
// Screens read the members below when they draw and hear of changes by signal; they change a round only through
// the operations. Everything advances on the fixed step, 60 a second, and only while a game runs. All times of a round
// are on its own clock, clock_ms(), which stands still while the player takes a break.
//
// Lock, clear, death and start do their steps in a fixed order, and each draws a fixed number of random numbers.
// Players of a room rely on this: after one extra draw, their pieces would differ.
//
// Any operation, and any handler of a signal, may end the game. Code that goes on afterwards asks `in_game` again.
#pragma once
#include "base/frame.h"
#include "base/service.h"
#include "base/signals.h"
#include "game/autopilot.h"
#include "game/block_bot.h"
#include "game/challenge_run.h"
#include "game/daily_run.h"
#include "game/delphi_random.h"
#include "game/high_scores.h"
#include "game/journey_run.h"
#include "game/lasting.h"
#include "game/lesson_rules.h"
#include "game/local_game.h"
#include "game/map_run.h"
#include "game/mission_run.h"
#include "game/orbit.h"
#include "game/round_rules.h"
#include "game/round_state.h"
#include "game/solo_modes.h"
#include "game/targets.h"
#include "game/touch_assist.h"
#include "game/trial_run.h"
#include "game/tricks.h"
#include <array>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class GameRules : public Owner, public RoomRules, public RoundState, public SoloState, public FightState {
public:
    struct RoundResult {
        std::vector<int> winners;
        bool we_won = false;
    };
    struct Standing {
        int alive = 0, total = 0;
    };

    static constexpr int W = 12, H = 22;
    static constexpr int CONCRETE = 40;   // a row with one never counts as full

    GameRules();
    ~GameRules() override;

    bool local_game = false;   // the round began offline; it sends nothing

    // ---- Classes with a part of the rules. The first five are modes, and do nothing while another one is played.
    Orbit orbit{*this};              // the ball mode
    JourneyRun journey{*this};       // from map to map
    DailyRun daily{*this};           // the puzzle of the day
    TrialRun trial{*this};           // against a god of the zodiac
    MissionRun mission{*this};       // of the campaign
    ChallengeRun challenge{*this};   // a solo run that a friend may repeat
    MapRun map{*this};               // a designed map, in whatever mode
    HighScores scores{*this};        // of the solo mode that is played
    LessonRules lesson;              // what a lesson allows
    Targets targets{*this};          // whom our specials are aimed at
    Lasting lasting{*this};          // specials that act on us for a while
    Tricks tricks{*this};            // those that an opponent plays on us, the super meter, the taunt
    TouchAssist assist{*this};       // places that a finger can choose
    Autopilot autopilot{*this};      // plays by itself

    // ---- Other players' boards
    std::map<int, Field> opp_fields, opp_garbage;   // by seat
    std::vector<std::shared_ptr<BlockBot>> bots;    // CPU players, in seat order

    // ---- Random numbers. In a daily run both are the same object.
    std::shared_ptr<DelphiRandom> piece_rng, rng;   // the pieces; everything else
    uint32_t round_seed = 0;                        // unless 0, all of a round follows from it

    // ---- For rounds to come
    bool solo_orbit = false;
    TrainingReferee* local_vs = nullptr;   // of a fight against the CPU; null: none runs

    // Set while a replay is shown: has that seat lost by now?
    std::function<bool(int slot)> replay_out;

    // ---- Signals
    Signal<> our_field_changed, active_changed, preview_changed, inventory_changed, stats_changed;
    Signal<int> level_changed, score_changed;
    Signal<> piece_spawned, piece_locked, hold_used;
    Signal<FieldCells> piece_settled;                     // written into the field by a lock or a tear
    Signal<FieldCells, int> hard_dropped;                 // the landed cells, rows fallen
    Signal<int, int> piece_kicked, move_blocked;          // dx, dy
    Signal<int, std::vector<int>> lines_event;            // count, row numbers from the top
    Signal<std::string, std::string, int> clear_notice;   // text, kind (combo, b2b, allclear), strength
    Signal<int> garbage_added;                            // rows
    Signal<int> special_lost;                             // code; the inventory was full
    Signal<int, bool> special_event;                      // code, incoming
    Signal<int, int> attack_made;                         // seat (0: all), special or minus the rows
    Signal<int, int, int> attack_event;                   // from seat, to seat, special or minus the rows; offline
    Signal<> game_started, player_died;
    Signal<bool> game_ended;                                 // did we win?
    Signal<bool> pause_changed;                              // by the player or by the server
    Signal<> woken;                                          // the program was suspended; the round made a break
    Signal<int> opp_field_changed, opp_added, opp_removed;   // seat
    Signal<int> capsule_caught, capsule_wasted;              // code
    Signal<int> laser_fired;                                 // column

    // ---- Start and end (game.cpp)
    void start_local_game(LocalGame = {});
    void start_networked_game(const Map&);
    void end_game(bool we_won);
    // A game of our own goes on for a moment after the player's fall, to show it. Whoever leads the player elsewhere
    // calls this, and the fall counts at once
    void end_lost_game();
    void abort_game();          // without a result, unless it is lost
    void set_paused(bool);      // a break; in a room only the server can pause
    int64_t clock_ms() const;   // of this round
    void reset_watch_board();
    void clear_board_for_match();
    void clear_opponents();
    void step(float seconds);   // runs by itself while a game does

    // ---- Controls (game_step.cpp, game_pieces.cpp). What the rules refuse has no effect.
    bool move(int dx);
    void rotate(int dir = 1);   // 1: clockwise
    void soft_drop(bool can_lock = true);
    bool hard_drop();
    void slam(int dir);   // moves the piece sideways as far as it goes
    void hold();
    void rotate_next(int dir);        // turns the first preview piece
    bool can_act() const;             // a piece falls and the player may steer it
    double grav_ms() const;           // a row, with all that slows or hurries it
    float fall_progress() const;      // part of the way to the next row, 0 when it rests
    bool online() const;              // connected, and this round is the server's
    bool classic_server() const;      // online, and not natively
    bool enhanced_features() const;   // hold, turning the preview, buffered rotation
    const Cells& active_cells() const;
    FieldCells piece_cells() const;   // where the piece stands
    int middle_col() const;           // of the piece
    int wrap_col(int col) const { return orbit.on ? ((col - 1) % W + W) % W + 1 : col; }
    bool piece_straddles_seam() const;
    bool piece_is_torn() const { return _torn; }
    int ghost_row() const;
    bool collides(const Cells&, int col, int row) const;   // would a piece of that shape meet a block or a wall?
    void load_tspin();                                     // a board to practise that spin, and its piece
    void freeze() { _steps.stop(); }                       // nothing moves by itself any more in this round

    // ---- Specials (game_specials.cpp, game_effects.cpp)
    void use_special(int seat);
    void fire_at_target();
    void use_special_revenge();
    void discard_special();
    bool specials_in_play() const;
    int random_special();
    void apply_special_local(int code, int from_slot);   // to our own field
    void add_lines(int count, bool attack = true, int mark = 1);
    void resolve_overlap();        // after the field grew into the falling piece
    void take_capsule(int code);   // into the inventory
    int field_height() const { return stack_height(field); }
    float fill_ratio_bottom(int rows) const;
    static int stack_height(const Field&);

    // ---- The room (game_net.cpp)
    bool is_slot_dead(int slot) const;
    bool round_decided() const { return !round_result().winners.empty(); }
    RoundResult round_result() const;
    double ppm() const;   // pieces a minute, without the breaks of a match
    void send_field(bool force_full = false);
    void ensure_opp(int slot);

    // ---- CPU players (game_bots.cpp)
    // Keep the pointer while working on the player: an attack can end the game
    std::shared_ptr<BlockBot> bot_for_slot(int slot) const;
    Random bot_random(int slot) const;                   // a generator for the player of that seat
    void push_bot(const BlockBot&);                      // shows its board
    void step_bot_specials(BlockBot&, double seconds);   // may use one when its time has come
    bool bot_strategy(BlockBot&);                        // one decision about specials
    void bot_died(BlockBot&);
    void send_rows_to_bots(int rows, int mark, const BlockBot* sender = nullptr);
    void receive_special(int code, int from_slot);
    int own_garbage_mark() const;
    Standing round_standing() const;

    // ---- Solo modes (game.cpp)
    const SoloMode& solo() const;   // the one that is played; otherwise an empty row
    void set_score(int to);
    void score_clear(int count);   // adds the points for so many rows at this level
    std::string solo_timer_text() const;

    // ---- For classes with a part of the rules
    void seed_random(uint32_t seed);
    void lay_field(const Field&);      // in place of our board; the falling piece goes
    void deal_anew(int64_t from_ms);   // new pieces; the first one comes at that time
    void restart_gravity();            // the piece has just reached its row
    void postpone(int64_t ms);         // gravity, the next piece and running tricks go on so much later
    void get_up();                     // after a knockdown: an empty board, and the next piece

    // ---- Versus (game_versus.cpp)
    bool versus_active() const;
    bool vs_on_hold() const { return _vs_on_hold; }
    void vs_intermission(bool clear = true);

private:
    // game.cpp
    void _forget_round();    // nothing of it is left
    void _prepare_board();   // for the first piece
    void _show_board();      // all of it has changed
    void _start_steps();
    void _go_on();   // ends a pause
    bool _gives_way() const;
    void _back_to_room();   // shows its seats again

    // game_pieces.cpp: sequence, spawn, rotation, collisions
    void _fill_next_queue();
    int _random_piece(DelphiRandom&);
    int _bag_next();
    void _spawn_next();
    void _spawn_type(int type, int spawn_rot = 0);
    const Cells& _active_cells_rot(int rot) const;
    int _active_rot_count() const;
    bool _can_move(int dx, int dy) const { return !collides(active_cells(), active.col + dx, active.row + dy); }
    bool _turn_to(int rot, int col, int row, int dx, int dy);
    int _inside_walls(const Cells&, int col) const;

    // game_step.cpp
    void _notice_gap();
    bool _step_room(int64_t now, float seconds);   // what also runs for a dead player; false: the step ends
    bool _step_solo(int64_t now);                  // false: the step ends
    void _gravity(int64_t now);
    void _restore_from_hold(int type, int rot, std::vector<Cells> mut);

    // game_lock.cpp
    void _lock_piece();
    bool _try_seam_tear();
    int _clear_lines();
    void _send_cleared(int count);
    void _update_combo(int count);
    void _maybe_level_up();
    void _change_level(int to);
    void _apply_room_speed();
    int _speed_level() const;
    int _interval_for_level(int level) const;   // ms
    void _on_player_level(int slot, int level);

    // game_specials.cpp
    void _place_specials_if_due();
    void _insert_special(int code, int amount);

    // game_effects.cpp
    auto _draw() {
        return [this](int low, int high) { return rng->randi_range(low, high); };
    }
    void _run_effect(int code, int from_slot);
    void _sp_add_line(int count, int mark = 1);
    void _sp_switch(int from_slot);
    void _sp_piece_change();
    int _next_garbage_hole();
    int _garbage_mark(int from_slot) const;

    // game_net.cpp
    void _player_dead();
    void _paint_death_field();
    void _on_net_ingame();
    void _on_net_pause(bool on);
    void _sit_out_round();
    void _on_net_joined(int slot);
    void _on_net_field(int slot, const std::string& raw);
    void _on_net_garbage(int slot, const Field& mask);
    void _on_net_special(int to_slot, int code, int from_slot);
    void _on_net_endgame();
    void _on_net_player_lost(int slot);
    void _drop_opp(int slot);
    std::vector<int> _round_slots() const;
    void _timeline_sample(int64_t now);

    // game_bots.cpp
    void _setup_bots(int count, CpuSkill);
    void _tick_bots(float seconds);
    bool _tick_bot(BlockBot&, float seconds, bool may_place);   // true: it placed a piece
    void _attack_bot(BlockBot&, int code);                      // our special lands there
    void _apply_to_bot(BlockBot&, int code, int mark);
    void _switch_with_bot(BlockBot&);
    int _alive_bots() const;

    // game_versus.cpp
    void _versus_knockdown();
    void _knock_down();   // the board goes; the piece that topped out doesn't count
    void _clear_for_round();
    void _vs_clear_round_effects();
    void _on_vs_state(int round_no);
    void _on_vs_fx(const std::string& kind, int slot, int ms);
    void _vs_go_on();

    Wait _steps, _sit_out;
    int _game_gen = 0;   // timers of an earlier game do nothing
};

inline Service<GameRules> Game;
