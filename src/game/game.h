// The rules of a round: the player's own board, copies of everybody else's, and every mode's state.
// Screens read the members below when they draw and hear of changes by signal; they change a round only through
// the operations. Everything advances on the fixed step, 60 a second, and only while a game runs. All times of a round
// are on its own clock, clock_ms(), which stands still while the player takes a break.
//
// What the steps of lock, clear, death and start do in which order, and how many random numbers each draws, is a
// contract between the players of a room: one extra draw and their pieces part.
//
// Any operation, and any handler of a signal, may end the game. Code that goes on afterwards asks `in_game` again.
#pragma once
#include "base/frame.h"
#include "base/service.h"
#include "base/signals.h"
#include "game/block_bot.h"
#include "game/delphi_random.h"
#include "game/room_rules.h"
#include "game/round_rules.h"
#include "game/round_state.h"
#include "game/solo_challenge.h"
#include <array>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

struct CpuSkill { int level = 0, speed = 0; };               // 1 to 5; 0: as the player has set it
struct SoloMode {
    std::string_view id, label;
    bool lower;                                              // less is better: the score is a time in ms
    std::string_view unit, desc;
};

class GameRules : public Owner, public RoomRules, public RoundState, public SoloState, public JourneyState, public FightState, public BallState,
                  public AssistState, public LessonState {
public:
    struct RoundResult { std::vector<int> winners; bool we_won = false; };
    struct Standing { int alive = 0, total = 0; };
    struct JourneyWindow { std::vector<Vec2> points; int cur_index = 0, first_stage = 1; };
    struct DailyStats { std::string type; int par = 0, goal = 0, quads = 0, ms = 0, pieces = 0, moves = 0; std::vector<int> clears; };

    static constexpr int W = 12, H = 22;
    static constexpr int CONCRETE = 40;                      // a row with one never counts as full
    static constexpr float BALL_R = 0.32f;                   // in cells
    static constexpr int SPRINT_LINES = 40, SNS_PIECES = 200;
    static constexpr int VS_TAUNT_MS = 1800, VS_TAUNT_COOLDOWN_MS = 15000;
    static const std::span<const SoloMode> SOLO_MODES;       // in the order in which screens show them
    static const SoloMode* find_solo_mode(std::string_view id);

    GameRules();
    ~GameRules() override;

    bool local_game = false;                                 // the round began offline; it sends nothing

    // ---- The others
    std::map<int, Field> opp_fields, opp_garbage;            // by seat
    int spec_focus = 0;                                      // seat that a spectator watches large
    std::vector<std::shared_ptr<BlockBot>> bots;             // CPU players, in seat order

    // ---- Random numbers. In a daily run both are the same object.
    std::shared_ptr<DelphiRandom> piece_rng, rng;            // the pieces; everything else
    uint32_t round_seed = 0;                                 // not 0: all of a round follows from it, for recorded rounds

    // ---- For rounds to come
    Challenge solo_challenge;                                // the one to beat
    Map pending_map;                                         // chosen ahead of a run
    std::string solo_ball_mode;                              // "orbit" or empty
    int story_stage = 0;
    Map episode_cfg;
    std::vector<std::string> episode_squad;
    std::function<std::shared_ptr<StoryTrial>(int stage)> make_story;                       // set by whoever has them
    std::function<std::shared_ptr<MissionRunner>(const Map& cfg, const std::vector<std::string>& squad)> make_episode;
    std::function<std::string(const std::string& villain)> villain_name;
    TrainingReferee* local_vs = nullptr;                     // while it runs
    bool attract_mode = false, netbot = false, netbot_drain = false, netbot_showcase = false;   // game_demo.cpp

    // Set by a replay while it is shown: is that seat out by now?
    std::function<bool(int slot)> replay_out;

    // ---- Signals
    Signal<> our_field_changed, active_changed, preview_changed, inventory_changed, stats_changed;
    Signal<int> level_changed, score_changed;
    Signal<> piece_spawned, piece_locked, hold_used;
    Signal<FieldCells> piece_settled;                        // written into the field by a lock or a tear
    Signal<FieldCells, int> hard_dropped;                    // the landed cells, rows fallen
    Signal<int, int> piece_kicked, move_blocked;             // dx, dy
    Signal<int, std::vector<int>> lines_event;               // count, row numbers from the top
    Signal<std::string, std::string, int> clear_notice;      // text, kind (combo, b2b, allclear), strength
    Signal<int> garbage_added;                               // rows
    Signal<int> special_lost;                                // code; the inventory was full
    Signal<int, bool> special_event;                         // code, incoming
    Signal<int, int> attack_made;                            // seat (0: all), special or minus the rows
    Signal<int, int, int> attack_event;                      // from seat, to seat, special or minus the rows; offline
    Signal<int> target_changed, revenge_target_changed;      // seat, 0: none
    Signal<bool> shield_changed;
    Signal<int64_t> blackout_changed;                        // its end, 0: over
    Signal<> game_started, player_died;
    Signal<bool> game_ended;                                 // did we win?
    Signal<bool> pause_changed;                              // by the player or by the server
    Signal<> woken;                                          // the program had stood still; alone, the round did as well
    Signal<int> opp_field_changed, opp_added, opp_removed;   // seat
    Signal<> balls_changed, paddle_hit;
    Signal<int, int> ball_broke;                             // column, row
    Signal<int> capsule_caught, capsule_wasted;              // code
    Signal<int> laser_fired, pierce_changed;                 // column; hits left
    Signal<FieldCells> piece_torn;                           // the part that stayed
    Signal<> versus_knockdown, assist_changed;
    Signal<std::string, int> vs_fx_changed;                  // trick, ms
    Signal<std::string, int> trick_felt;                     // trick, direction
    Signal<float> vs_meter_changed;
    Signal<int, std::string, std::string, int, std::string> journey_advanced;   // stage, map, theme, seconds to survive, track
    Signal<> story_anger;                                    // these four are the trials'
    Signal<int, int> story_telegraph;                        // column, ms
    Signal<int> story_pantheon_god;
    Signal<float> story_progress;
    Signal<bool, int, int> tut_hint;                         // the lessons': shown, column, rows

    // ---- Start and end (game.cpp)
    void start_local_game(int num_bots = 0, bool specials = true, const std::string& mode = {}, bool use_map = false, CpuSkill = {});
    void start_networked_game(const Map&);
    void end_game(bool we_won);
    void abort_game();                                       // without a result
    void set_paused(bool);                                   // a break; in a room the others play on, and only the server pauses
    int64_t clock_ms() const;                                // of this round
    void reset_watch_board();
    void clear_board_for_match();
    void clear_opponents();
    void step(float seconds);                                // runs by itself while a game does

    // ---- Controls (game_step.cpp, game_pieces.cpp). What the rules refuse has no effect.
    bool move(int dx);
    void rotate(int dir = 1);                                // 1: clockwise
    void soft_drop(bool can_lock = true);
    bool hard_drop();
    void slam(int dir);                                      // as far as it goes
    void hold();
    void rotate_next(int dir);                               // turns the first preview piece
    bool can_act() const;                                    // a piece falls and the player may steer it
    double grav_ms() const;                                  // a row, with all that slows or hurries it
    float fall_progress() const;                             // part of the way to the next row, 0 when it rests
    bool classic_server() const;                             // connected, and not natively
    bool enhanced_features() const;                          // hold, turning the preview, buffered rotation
    const Cells& active_cells() const;
    int ghost_row() const;

    // ---- Specials (game_specials.cpp, game_effects.cpp)
    void use_special(int target_slot);
    void fire_at_target();
    void use_special_revenge();
    void discard_special();
    std::vector<int> valid_targets() const;                  // ourselves first
    int target_slot() const { return _special_target; }
    void cycle_target(int dir);
    int target_slot_for_key(int n);                          // -1: none
    int display_number_for_slot(int slot);
    bool specials_in_play() const;
    int random_special();
    void apply_special_local(int code, int from_slot);       // to our own field
    void add_lines(int count, bool attack = true, int mark = 1);
    void build_garbage(int rows);
    void resolve_overlap();                                  // after the field grew into the falling piece
    bool shield_active() const, blackout_active() const;
    double shield_remaining() const, blackout_remaining() const;
    void set_blackout(int64_t until_ms);
    int field_height() const { return stack_height(field); }
    float fill_ratio_bottom(int rows) const;
    static int stack_height(const Field&);

    // ---- The room (game_net.cpp)
    bool is_slot_dead(int slot) const;
    bool round_decided() const { return !round_result().winners.empty(); }
    RoundResult round_result() const;
    double ppm() const;                                      // pieces a minute, without the breaks of a match
    void send_field(bool force_full = false);
    void ensure_opp(int slot);

    // ---- CPU players (game_bots.cpp)
    std::shared_ptr<BlockBot> bot_for_slot(int slot) const;  // hold it: an attack on it can end the game
    void push_bot(const BlockBot&);                          // shows its board
    void step_bot_specials(BlockBot&, double seconds);       // may use one when its time has come
    bool bot_strategy(BlockBot&);                            // one decision about specials
    void bot_died(BlockBot&);
    void receive_special(int code, int from_slot);
    int own_garbage_mark() const;
    Standing round_standing() const;

    // ---- Solo modes (game_modes.cpp)
    bool solo_lower_better() const;
    List solo_scores() const;                                // the best ones first, each with name and score
    std::string solo_timer_text() const;
    bool solo_qualifies() const;
    void record_solo_score(const std::string& name);
    bool challenge_ready() const;
    std::string challenge_map() const;
    Map pick_random_map();

    // ---- Daily puzzle (game_daily.cpp)
    bool is_daily() const { return solo_mode == "daily" && !daily.type.empty(); }
    DayRecord daily_meta() const;
    std::string daily_hud() const, daily_seq_left() const;
    DailyStats daily_share_stats() const;

    // ---- Campaign and journey (game_story.cpp)
    void episode_villain(const std::string& id);
    void episode_finish(bool we_won);
    bool episode_swap(int dir = 1);
    void episode_fx(const std::string& kind, int ms);
    void episode_patch(int rows);
    void episode_hold(int ms, std::string_view who);         // -1: until released. Everybody holds under a name of his own
    void episode_release(std::string_view who);
    bool episode_held() const;
    void apply_journey_stage();
    bool journey_frozen() const;
    JourneyWindow journey_map_window(int center_stage, int show);

    // ---- Versus (game_versus.cpp)
    bool versus_active() const;
    bool vs_on_hold() const { return _vs_on_hold; }
    void vs_intermission(bool clear = true);
    bool vs_taunting() const, vs_taunt_ready() const;
    bool vs_taunt(), vs_fire_super();
    bool vs_fx_active(std::string_view kind) const;
    int vs_preview_type(int real, int index = 0) const;      // a trick shows wrong ones

    // ---- Ball mode (game_ball.cpp)
    bool ball_active() const { return ball_mode == "orbit"; }
    double ball_grace_left() const;                          // seconds
    int ball_grace_locks_left() const;
    bool ball_grace_pending() const;
    bool slow_active() const, rubber_active() const, pierce_active() const;
    int pierce_left() const;
    std::vector<std::array<int, 2>> paddle_cells() const;    // column - 1, row - 1
    bool fire_shot();
    int fire_col() const, fire_target_row() const;
    int wrap_col(int col) const { return ball_active() ? ((col - 1) % W + W) % W + 1 : col; }
    bool piece_straddles_seam() const;
    bool piece_is_torn() const { return _torn; }

    // ---- Touch assist (game_assist.cpp)
    void compute_assist(), clear_assist(), dismiss_assist();
    void place_assist(int index);
    void mark_assist_dirty();

    // ---- Lessons (game_step.cpp): which controls act ("move", "rotate", "soft", "hard", "hold", "special")
    void tut_gate(std::vector<std::string> names);
    void tut_ungate();
    void tut_scenario(const List& rows, const std::vector<int>& weights, int cur_type, int cur_col);

    // ---- Demonstrations and test clients (game_demo.cpp)
    void start_attract(int num_bots = 5);
    void enable_netbot();
    void start_tspin_demo();
    void debug_srs_tspin();

private:
    static constexpr int SPECIAL_COOLDOWN_MS = 55, REVENGE_MS = 3000, TARGET_IDLE_MS = 3000;
    static constexpr int BLACKOUT_MS = 8000, SHIELD_MS = 12000, MUTATE_PIECES = 5;
    static constexpr int ASSIST_SETTLE_MS = 220;
    static constexpr int VS_CROSSWIND_MS = 620;
    static constexpr double VS_OVERCLOCK_MULT = 3.0;
    static constexpr int QUICK_MS = 180000, ULTRA_MS = 120000;
    static constexpr uint32_t EFFECT_SEED = 1540483477;      // one seed gives two: the effects' is the pieces' XOR this

    // game.cpp
    void _forget_round();                                    // nothing of it is left
    void _prepare_board();                                   // for the first piece
    void _show_board();                                      // all of it has changed
    void _start_steps();
    void _go_on();                                           // no pause any more
    void _remove_active();
    bool _online() const;                                    // connected, and this round is the server's
    bool _gives_way() const;
    void _back_to_room();                                    // shows its seats again

    // game_room.cpp
    void _apply_config(const Map&);
    void _apply_native_percent();
    void _set_piece_weights(std::string_view piece_set);
    void _set_special_weights(std::string_view special_set);

    // game_pieces.cpp: sequence, spawn, rotation, collisions
    void _fill_next_queue();
    int _random_piece(DelphiRandom&);
    int _bag_next();
    void _set_rotation_mode(bool srs);
    void _spawn_next();
    void _spawn_type(int type, int spawn_rot = 0);
    const Cells& _active_cells_rot(int rot) const;
    int _active_rot_count() const;
    bool _collides(const Cells&, int col, int row) const;
    bool _can_move(int dx, int dy) const { return !_collides(active_cells(), active.col + dx, active.row + dy); }
    bool _turn_to(int rot, int col, int row, int dx, int dy);
    int _inside_walls(const Cells&, int col) const;

    // game_step.cpp
    void _notice_gap();
    bool _step_room(int64_t now, float seconds);             // what also runs for a dead player; false: the step ends
    void _gravity(int64_t now);
    void _restart_gravity();
    bool _allowed(std::string_view control) const;
    void _restore_from_hold(int type, int rot, std::vector<Cells> mut);

    // game_lock.cpp
    void _lock_piece();
    FieldCells _landed_cells() const;                        // of the piece, where it stands
    FieldCells _settle_cells(const FieldCells&);             // writes those inside the field and gives them back
    int _clear_lines();
    void _send_cleared(int count);
    void _update_combo(int count);
    bool _field_empty() const;
    void _maybe_level_up();
    void _change_level(int to);
    void _vs_round_level_reset();
    void _apply_room_speed();
    int _speed_level() const;
    int _interval_for_level(int level) const;                // ms
    void _on_player_level(int slot, int level);

    // game_specials.cpp
    void _ensure_target();
    void _place_specials_if_due();
    bool _place_one_special();                               // false: no room for any
    void _insert_special(int code, int amount);
    void _set_last_attacker(int slot);
    void _clear_revenge();
    void _select_target(int slot);
    void _number_targets();
    void _give_number(int slot);
    void _step_targets(int64_t now);
    void _forget_targets();                                  // at the end of our game: no step will

    // game_effects.cpp
    static constexpr int RANDOM_CELLS = 10;                  // that "Random Blocks Clear" takes
    auto _draw() { return [this](int low, int high) { return rng->randi_range(low, high); }; }
    void _run_effect(int code, int from_slot);
    void _drop_shield();
    void _end_blackout();                                    // a running one
    void _sp_add_line(int count, int mark = 1);
    void _sp_switch(int from_slot);
    void _sp_piece_change();
    static void _trim_to_16(Field&, Field& garbage);
    void _timed_add_line();
    int _next_garbage_hole();
    int _garbage_mark(int from_slot) const;

    // game_net.cpp
    void _player_dead();
    void _paint_death_field();
    void _on_net_ingame(), _on_net_pause(bool on);
    void _sit_out_round();
    void _on_net_joined(int slot);
    void _on_net_field(int slot, const std::string& raw);
    void _on_net_garbage(int slot, const Field& mask);
    void _on_net_special(int to_slot, int code, int from_slot);
    void _on_net_endgame();
    void _on_net_player_lost(int slot);
    void _drop_opp(int slot);
    bool _same_team(int slot) const;
    std::vector<int> _round_slots() const;
    void _timeline_sample(int64_t now);

    // game_bots.cpp
    void _setup_bots(int count, CpuSkill);
    Random _bot_random(int slot) const;
    void _tick_bots(float seconds);
    bool _tick_bot(BlockBot&, float seconds, bool may_place);    // true: it placed a piece
    void _send_rows_to_bots(int rows, int mark, const BlockBot* sender = nullptr);
    void _attack_bot(BlockBot&, int code);                   // our special lands there
    void _apply_to_bot(BlockBot&, int code, int mark);
    void _switch_with_bot(BlockBot&);
    void _switch_bots(BlockBot&, BlockBot&);
    int _alive_bots() const;

    // game_modes.cpp, game_maps.cpp, game_daily.cpp: called at fixed points of start, step, clear, lock and death
    void _start_solo_clocks(int64_t now);                    // start: counters, deadlines, seeds, rules of the mode
    void _start_solo_board(bool use_map);                    // start: field, map, puzzle, trial, mission
    bool _solo_srs() const;                                  // start: which rotation system
    void _step_map(int64_t now);                             // step: sudden death of a map
    bool _step_solo(int64_t now);                            // step: clocks and goals; false: the step ends
    void _score_clear(int count);                            // clear: points
    bool _solo_clear(int count, const std::vector<int>& rows);   // clear: goals; false: the game is over
    void _survival_bonus(int count);                         // clear: rows taken from the bottom
    void _quick_sent(int rows);                              // clear: rows sent
    void _solo_lock();                                       // the end of a lock
    void _solo_death();                                      // death: the final score
    bool _is_challenged() const;                             // a friend's run of this mode is to be beaten
    void _seed_solo_run();
    void _set_score(int to);
    void _finish_timed_run();
    std::string _score_key() const;
    const List& _load_maps();
    void _build_map_stack();
    void _apply_map_rules(const Map&);
    void _apply_map_to_game();
    Field _generated_maze();                                 // named as the running map
    static Field _map_layout(const List& rows);
    void _show_layout(const Field&);                         // on our board
    void _start_daily();
    void _daily_tick();                                      // ends the run at its goal
    void _finish_daily();
    bool _daily_seq_on() const { return is_daily() && !daily.seq.empty(); }
    int _daily_final_score() const;

    // game_story.cpp
    void _start_story(), _start_episode(), _start_journey(), _advance_journey();
    int _journey_score() const;
    void _gen_journey_nodes(int count);
    bool _step_held(int64_t now);                            // the campaign's clock stands still
    bool _episode_takes_topout();
    void _episode_knockdown();
    void _end_hold();
    void _take_journey_field();

    // game_versus.cpp
    void _versus_knockdown();
    void _knock_down();                                      // the board goes; the piece that topped out doesn't count
    void _clear_for_round();
    void _vs_clear_round_effects();
    void _on_vs_state(int round_no);
    void _on_vs_fx(const std::string& kind, int slot, int ms);
    void _vs_add_meter(int lines);
    void _vs_crosswind_tick(int64_t now);
    void _vs_go_on();
    void _set_meter(float to);
    void _start_trick(const std::string& kind, int ms);

    // game_ball.cpp
    void _start_balls();
    void _step_ball_modes(float seconds);
    void _bat_balls(int dx);
    void _sweep_catch(int from_row, int to_row);
    bool _try_seam_tear();
    void _gun_reward(int count);
    void _capsule_effect(int code);                          // 22 to 28
    void _seed_floor(), _add_ball(), _show_broken(), _bank_capsule(int code);
    void _step_balls(float seconds), _step_caps(float seconds), _step_bullets(float seconds);
    bool _move_ball(Ball&, float seconds);
    void _push_out_of_piece(Ball&) const, _deflect(Ball&) const;
    bool _piece_covers(int cx, int cy) const, _ball_solid(int cx, int cy) const, _ball_break(int cx, int cy), _pierces(int cx, int cy);
    int _draw_capsule(), _lowest_piece_row(int col) const, _filled_cells() const;
    std::set<int> _paddle_columns() const;                   // 0-based
    void _catch_capsules(const std::function<bool(const Capsule&)>& reached);
    std::map<int, Cells> _seam_parts() const;                // the piece's cells by lap round the field

    // game_assist.cpp
    void _assist_new_piece();                                // spawned, or back from the hold
    void _find_assist_slots();

    // game_demo.cpp
    void _step_autopilot(int64_t now);
    void _steer(), _steer_to_drain(), _steer_to_ball();
    void _fire_at_random();
    bool _demo_takes_topout();
    void _attract_again();
    void _tspin(int step);

    Wait _steps, _sit_out;
    int _game_gen = 0;                                       // timers of an earlier game do nothing
    List _maps_cache;

    std::unique_ptr<BlockBot> _ap_bot;                       // its search plays our board
    int64_t _ap_next_ms = 0;
    BlockBot::Placement _sc_place;
    Wait _demo;                                              // its next start, or the next step of the T-spin
};

inline Service<GameRules> Game;
