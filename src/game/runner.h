// The rules of a mission while it runs: who is on point, what threatens the squad, what a cleared row does about it,
// and how it ends. The well belongs to Game, which steps this and tells it of clears, top-outs and swaps; in return it
// pushes rows, patches the well and ends the game, through Game's operations.
//
// All state is plain data that the picture reads. Whatever happens is added to `events`, which the picture empties from
// the front. Times are seconds of the mission's own clock. Any call of Game may end the mission, so loops over enemies
// stop at `done`.
//
// runner.cpp           what all missions share: clears, signatures, team-ups, the squad, the end
// runner_fire.cpp      shots at the squad and its defences, damage, the fire rule, firefights
// runner_ways.cpp      ways to a goal: advance, stealth
// runner_chase.cpp     a boat ahead that drops mines
// runner_posts.cpp     demolition, hold, intercept
// runner_showdown.cpp  a villain with a well of his own
#pragma once
#include "base/random.h"
#include "game/mission_record.h"
#include "game/round_rules.h"
#include <array>
#include <deque>
#include <limits>
#include <map>
#include <memory>
#include <set>

struct MissionEvent {
    enum Kind {
        begin,
        radio,
        front,
        swap,
        squad_down,
        revive,
        no_revive,
        patch,
        signature,
        teamup,
        jammed,
        air_strike,
        dodge,
        crit,
        squad_fire,
        hit,
        enemy_down,
        enemy_aim,
        enemy_fire,
        wave,
        advance,
        pinned,
        unpinned,
        knocked_back,
        sonar_warn,
        sonar_ping,
        sonar_clear,
        detected,
        torpedo,
        patrol,
        patrol_gone,
        launch,
        escaped,
        rocket,
        rocket_hit,
        rocket_down,
        gap,
        mine,
        mine_hit,
        mine_shot,
        courier_hit,
        throttle,
        guard,
        knocked,
        charge,
        troop,
        breach,
        retreat,
        trick,
        ice_block,
        ice_shatter,
        villain,
        phase2,
        finish
    } kind = begin;
    // who: member or villain; with: the other member of a team-up; text: line, name, banner, reason, effect of a hit
    std::string who{}, with{}, text{};
    // n, of: a count and its goal; for a hit the damage and the health that is left
    int slot = -1, id = 0, n = 0, of = 0, lines = 0;
    float seconds = 0;
    bool blocked = false, beat = false, swapped = false, won = false;   // beat: the round waits while the line is said
};

struct MissionEnemy {
    int id = 0, slot = 0, hp = 0, max = 0;
    std::string kind{};   // id of its figure
    bool alive = true, sniper = false;
    // fire_at: when the enemy shoots, gets through or arrives. aim_at: when the enemy began to aim; -1 for none
    double fire_at = 0, aim_at = -1;
    double dist = 1, march = 0, halt_until = -1;   // of a trooper who marches to the line. dist: the part still to go
};

class Runner : public MissionRunner {
public:
    // A rocket or a mine, and when it arrives
    struct Flying {
        int id = 0, slot = 0;
        double at = 0;
    };

    // mission: a record that Episode has finished
    Runner(const Map& mission, std::vector<std::string> squad, Random = Random());
    static std::shared_ptr<Runner> running();   // the mission that Game plays; null without one

    void begin(GameRules&) override;
    void tick(GameRules&, int64_t now) override;
    void on_clear(GameRules&, int count, const std::vector<int>& rows) override;
    bool swap_front(int dir) override;
    bool on_topout(GameRules&) override;
    bool on_bot_out(GameRules&, BlockBot*) override;

    std::string front_id() const;
    bool stands(std::string_view member) const;   // in the squad and not down
    double teamup_left() const;
    double swap_left() const;
    const MissionEnemy* enemy_in(int slot) const;   // a living enemy, if there is any
    bool pinging() const { return ping_end >= 0 && clock < ping_end; }
    bool iced() const { return clock < ice_until; }
    bool darkened() const { return clock < dark_until; }
    int phases() const;
    double progress_part() const;   // of the whole mission, 0 to 1

    // ---- Every mission
    const MissionRecord cfg;
    const std::string kind;
    const std::vector<std::string> squad;   // the first one starts on point
    int front = 0;                          // who is on point
    std::set<std::string> down;
    int fell = 0, revives_left = 1;
    double clock = 0, time_left = 0;
    bool won = false;
    std::string why;   // reason of the end
    int stars = 0;
    std::deque<MissionEvent> events;
    std::vector<MissionEnemy> enemies;
    std::string villain;
    double silenced_until = 0, swap_ready_at = 0;
    std::string quad_from;   // the member whose Quad waits for another member's, for a team-up
    double quad_at = 0;
    int teamups = 0, swaps = 0, garbage_in = 0;
    std::array<int, 4> clears{};

    // ---- By kind
    int wave = 0;                                      // firefight
    int progress = 0, alarms = 0, alarms_patrol = 0;   // advance, stealth
    bool pinned = false;
    double ping_end = -1;
    int kills = 0, escaped = 0;           // intercept, hold
    std::vector<Flying> rockets, mines;   // intercept; chase. The oldest first
    int gap = 0, gap_min = 0, mines_shot = 0, mines_hit = 0;
    int charges = 0, guard_hits = 0;                                                            // demolition
    int breaches = 0, blocked = 0;                                                              // hold
    int phase = 1, armor = 0, armor_max = 0, shatters = 0, ice_blocked = 0, downs_phase2 = 0;   // showdown
    double ice_until = -1, dark_until = -1;

private:
    struct Rules {   // of one kind of mission
        std::string_view kind;
        void (Runner::*begin)(), (Runner::*step)(double seconds), (Runner::*clear)(int rows, bool signature),
            (Runner::*team_up)(const std::string& who);
    };
    static const Rules KINDS[];
    static constexpr int STEPS[] = {1, 2, 3, 5}, TEAM_UP_STEPS = 4;   // toward the goal, by rows cleared
    static constexpr int ANY_ARMOR = 99;                              // damage that fells everybody
    static constexpr double TEAM_UP_SILENCE = 6;                      // seconds without a shot, a mine or a ping

    // ---- runner.cpp
    int _int(MissionKey key) const { return cfg[key].integer(); }
    double _seconds(MissionKey ms_key) const { return cfg[ms_key].real() / 1000; }
    double _within(const Value& range_ms);   // seconds
    double _draw(MissionKey key) { return _within(cfg[key]); }
    void _tell(MissionEvent);
    void _radio(const std::string& who, std::string_view cue), _bark(std::string_view voice);
    void _bark_at_most(std::string_view voice, double every);   // only while the speaker stands; `every`: seconds
    void _team_up(const std::string& first, const std::string& second);
    bool _rally();
    void _patch(int rows), _patch_up(), _jam(double seconds), _air_strike(double delay);
    bool _bonus_met() const;
    void _finish(bool won, std::string why, bool end_game = true);
    void _run_clock(double seconds, std::string_view lost);   // lost: why, when the time is up
    void _push_rows(int rows);

    const Rules* _rules;
    Random _random;
    std::map<std::string_view, double> _barked;   // when
    double _swap_bark_at = 0;
    int _triage = 0;

    // ---- runner_fire.cpp
    MissionEnemy* _target();
    void _damage(MissionEnemy&, int amount, const char* effect);
    void _damage_all(int amount, const char* effect, const MissionEnemy* but = nullptr);
    void _shoot_toughest();
    void _enemies_fire(double seconds), _put_off_shots();
    bool _lands(MissionEvent shot);   // adds the event; false when the squad's defence stopped the shot
    bool _jinks(), _jams();
    void _fire_clear(int rows, bool signature), _fire_signature(const std::string& who, MissionEnemy& target);
    void _next_wave(), _firefight_clear(int rows, bool signature), _firefight_team_up(const std::string& who);
    bool _any_enemy() const;

    bool _shielded = false;
    int _jink = 0, _intercept = 0, _singles = 0;

    // ---- runner_ways.cpp
    void _begin_advance(), _step_advance(double seconds), _advance_clear(int rows, bool signature);
    void _begin_stealth(), _step_stealth(double seconds), _stealth_clear(int rows, bool signature);
    void _way_team_up(const std::string& who);
    void _move_on(int steps), _knock_back(int steps);
    void _step_sonar(), _step_patrol(), _spotted(), _heard(), _hit_patrol(int rows, bool signature), _hush();

    double _ping_at = 0, _patrol_at = 0;
    bool _ping_warned = false;

    // ---- runner_chase.cpp
    void _begin_chase(), _step_chase(double seconds), _chase_clear(int rows, bool signature),
        _chase_team_up(const std::string& who);
    double _pull_interval() const;
    void _change_gap(int by), _shoot_mines(const std::string& who, size_t most);
    int _chase_signature(const std::string& who);   // gives by how much more the gap closes

    double _mine_at = 0, _pull_at = 0, _slow_until = 0;
    int _mine_id = 0;

    // ---- runner_posts.cpp
    void _begin_demolition(), _step_demolition(double seconds), _demolition_clear(int rows, bool signature),
        _demolition_team_up(const std::string& who);
    void _place_guard(int post, double fire_at), _plant(int count, const std::string& who);
    void _begin_hold(), _step_hold(double seconds), _hold_team_up(const std::string& who);
    void _start_trooper(), _arrive(size_t trooper);
    void _begin_intercept(), _step_intercept(double seconds), _intercept_team_up(const std::string& who);
    void _land_rockets(), _dive_in(), _get_through(MissionEnemy&), _shoot_rockets(const std::string& who, size_t most);

    std::map<int, double> _respawn;   // post: when its next guard climbs up
    double _spawn_at = 0, _steady_at = 0;
    int _launched = 0, _rocket_id = 0;

    // ---- runner_showdown.cpp
    void _begin_showdown(), _step_showdown(double seconds), _showdown_clear(int rows, bool signature),
        _showdown_team_up(const std::string& who);
    List _tricks() const;   // tricks of this phase; a phase without tricks repeats the last ones
    void _hit_villain(int amount, bool quad), _send_villain(int rows), _put_off_tricks(double seconds);
    std::string _of_phase(MissionKey list) const;

    double _trick_at = 0;
    int _trick_i = 0;
};
