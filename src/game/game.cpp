// The life of a round: starts, resets, ends.
#include "game/game.h"
#include "base/clock.h"
#include "net/net.h"
#include "platform/system/window.h"
#include <algorithm>

static constexpr size_t MOST_HITS = 2000;   // hits of a round that are remembered: a server may send them without end

GameRules::GameRules() : piece_rng(std::make_shared<DelphiRandom>()), rng(std::make_shared<DelphiRandom>()) {
    piece_rng->randomize();
    rng->randomize();
    _steps = each_step(this, [this](float seconds) { step(seconds); });
    _steps.stop();

    window.closing.connect(this, &GameRules::end_lost_game);
    Net->field_update.connect(this, &GameRules::_on_net_field);
    Net->garbage_mask.connect(this, &GameRules::_on_net_garbage);
    Net->special_received.connect(this, &GameRules::_on_net_special);
    Net->newgame.connect(this, &GameRules::start_networked_game);
    Net->endgame.connect(this, &GameRules::_on_net_endgame);
    Net->player_lost.connect(this, &GameRules::_on_net_player_lost);
    Net->ingame.connect(this, &GameRules::_on_net_ingame);
    Net->level_update.connect(this, &GameRules::_on_player_level);
    Net->game_paused.connect(this, &GameRules::_on_net_pause);
    Net->vs_state.connect(this, &GameRules::_on_vs_state);
    Net->vs_round_over.connect(this, [this](int, int winner, int) { vs_intermission(winner >= 0); });
    Net->vs_fx.connect(this, &GameRules::_on_vs_fx);
    Net->player_joined.connect(this, &GameRules::_on_net_joined);
    Net->player_left.connect(this, &GameRules::_drop_opp);
    Net->player_moved.connect(this, &GameRules::_drop_opp);

    garbage_added.connect(this, [this](int rows) {
        if (in_game && start_time_ms && timeline_hits.size() < MOST_HITS)
            timeline_hits.push_back({int(clock_ms() - start_time_ms), rows});
    });
    lines_event.connect(this, [this](int count) {
        if (count >= 4 && in_game && start_time_ms) timeline_tetrises.push_back(int(clock_ms() - start_time_ms));
    });
}
GameRules::~GameRules() {
    if (local_game) Net->give_way = [] {};
}

// A game that began offline never turns into the server's, even when a connection comes up meanwhile.
bool GameRules::online() const { return !local_game && Net->is_connected_to_server() && Net->shows_server_table(); }

int64_t GameRules::clock_ms() const { return _break_from ? _break_from : now_ms() - _break_ms; }

void GameRules::set_paused(bool on) {
    if (on == paused || !in_game || online()) return;
    if (on) {
        _break_from = clock_ms();
        paused = true;
    } else _go_on();
    pause_changed.emit(on);
}
void GameRules::_go_on() {
    if (_break_from) _break_ms = now_ms() - std::exchange(_break_from, 0);
    paused = false;
}

void GameRules::start_local_game(LocalGame game) {
    end_lost_game();
    local_game = true;
    _forget_round();
    solo_mode = game.mode;
    marathon = game.mode == "marathon";
    if (!game.mode.empty()) {
        const bool on_mission = game.mode == "episode";
        game.bots = on_mission && mission.record()["type"].text() == "showdown" ? 1 : 0;
        game.specials = false;
        if (on_mission) game.cpu = {mission.record()["cpu_level"].integer(3), mission.record()["cpu_speed"].integer(2)};
    }

    static_cast<RoomRules&>(*this) = game.rules;
    solo_specials = game.specials;
    if (!game.specials) special_weights.assign(13, 0);

    if (!local_vs || Net->shows_server_table()) {   // training shows a table of its own already
        Table table;                                // covers the room's, which goes on behind it
        table.our_slot = 1;
        Net->show_table(std::move(table));
    }
    Net->give_way = [this] {
        if (_gives_way()) abort_game();
    };
    _prepare_board();
    _setup_bots(std::clamp(game.bots, 0, 5), game.cpu);

    playing = true;
    start_time_ms = clock_ms();
    challenge.begin();
    solo().set_rules(*this);
    srs = game.rules.srs || challenge.turns_srs();   // set first, since a journey deals its pieces as it begins
    solo().lay_board(*this);
    if (game.mode.empty() && game.on_map) map.begin_with_bots();
    if (!trial.god) grav_interval_ms = _interval_for_level(level);   // a trial has set its own
    _fill_next_queue();
    _spawn_next();

    in_game = true;
    _start_steps();
    score_changed.emit(score);
    game_started.emit();
}

void GameRules::start_networked_game(const Map& cfg) {
    local_game = false;
    local_vs = nullptr;   // training ends where a real round begins
    Net->local_vs = nullptr;
    _forget_round();
    clear_opponents();
    read(cfg);
    if (Net->is_spectating) {
        reset_watch_board();
        for (auto& [slot, player] : std::map(Net->players)) ensure_opp(slot);
        our_field_changed.emit();
        game_started.emit();
        return;
    }

    _prepare_board();
    playing = true;
    const std::vector<int> slots = _round_slots();
    began_alone = slots.size() == 1;
    had_opponents = std::any_of(
        slots.begin(), slots.end(), [](int slot) { return Net->side_of(slot) != Net->side_of(Net->our_slot); });
    for (auto& [slot, player] : std::map(Net->players)) ensure_opp(slot);
    start_time_ms = clock_ms();
    grav_interval_ms = _interval_for_level(level);
    srs = Net->is_srs_channel() || cfg["srs"].integer() == 1;
    if (same_pieces) piece_rng->set_seed(same_pieces);
    _fill_next_queue();   // the first piece comes once the delay has passed

    int rows = cfg["stack_height"].integer();
    const bool native = Net->mode == Protocol::MODE_ZELVARIN;
    if (native && Net->our_slot >= 1 && size_t(Net->our_slot) <= start_heights.size())
        rows = start_heights[size_t(Net->our_slot) - 1];
    if (rows > 0) {
        _sp_add_line(std::min(rows, 21));
        our_field_changed.emit();
    }
    if (native && mins_before_add > 0) _sd_next_ms = clock_ms() + mins_before_add * int64_t(60000);
    _player_levels[Net->our_slot] = level;
    _apply_room_speed();

    in_game = true;
    _start_steps();
    send_field();
    game_started.emit();
}

void GameRules::_start_steps() {
    _last_step_ms = clock_ms();
    _steps.start();
}

void GameRules::end_game(bool we_won) {
    if (!in_game) return;
    in_game = playing = false;
    _go_on();
    if (!end_time_ms) end_time_ms = clock_ms();
    _steps.stop();
    targets.clear();
    bots.clear();   // their boards stay on view
    if (!inventory.empty()) {
        inventory.clear();
        inventory_changed.emit();
    }
    game_ended.emit(we_won);
}

void GameRules::end_lost_game() {
    if (local_game && in_game && dead) end_game(false);
}

// When a round begins in the room meanwhile, a solo run goes on and any other game of our own ends.
bool GameRules::_gives_way() const { return local_game && !autopilot.demo && (solo_mode.empty() || !playing); }
void GameRules::_back_to_room() {
    if (!local_game) return;
    local_game = false;
    Net->give_way = [] {};
    Net->show_server_table();
}

void GameRules::abort_game() {
    end_lost_game();
    const bool ours = local_game;
    in_game = false;
    _back_to_room();
    clear_opponents();
    playing = dead = false;
    _go_on();
    _steps.stop();
    // The room's seats show, not what is left of our run
    if (ours && Net->is_connected_to_server()) clear_board_for_match();
}

void GameRules::clear_opponents() {
    const auto gone = std::move(opp_fields);
    opp_fields.clear();
    opp_garbage.clear();
    bots.clear();
    for (auto& [slot, board] : gone) opp_removed.emit(slot);
}

void GameRules::_forget_round() {
    targets.clear();
    if (tricks.meter != 0) tricks.set_meter(0);
    ++_game_gen;
    static_cast<RoundState&>(*this) = {};
    targets.forget();
    lasting.forget();
    static_cast<SoloState&>(*this) = {};
    journey.forget();
    daily.forget();
    map.forget();
    challenge.forget();
    trial.forget();
    mission.forget();
    static_cast<FightState&>(*this) = {};
    tricks.forget();
    orbit.forget();
    assist.forget();
    autopilot.forget();
    lesson.forget();
}

void GameRules::_show_board() {
    our_field_changed.emit();
    active_changed.emit();
    inventory_changed.emit();
    preview_changed.emit();
    stats_changed.emit();
}

void GameRules::reset_watch_board() {
    _back_to_room();
    _steps.stop();
    _forget_round();
    orbit.on = online() && Net->ball_mode == "orbit";
    clear_opponents();
    level_changed.emit(level);
    score_changed.emit(score);
    _show_board();
}

void GameRules::clear_board_for_match() {
    if (in_game) return;
    _sit_out.stop();
    _back_to_room();
    _forget_round();
    score_changed.emit(score);

    for (auto& [slot, board] : std::map(opp_fields))
        if (!Net->players.contains(slot)) {
            opp_fields.erase(slot);
            opp_garbage.erase(slot);
            opp_removed.emit(slot);
        }
    for (auto& [slot, player] : std::map(Net->players)) ensure_opp(slot);
    for (auto& [slot, board] : opp_fields) board = {};
    for (auto& [slot, layer] : opp_garbage) layer = {};
    for (auto& [slot, board] : std::map(opp_fields)) opp_field_changed.emit(slot);
    _show_board();
}

void GameRules::_prepare_board() {
    piece_rng = std::make_shared<DelphiRandom>();   // new ones: in a daily run both pointers lead to one generator
    rng = std::make_shared<DelphiRandom>();
    if (round_seed) seed_random(round_seed);
    else {
        piece_rng->randomize();
        rng->randomize();
    }
    level = start_level;
    restart_gravity();
    if (online() ? Net->ball_mode == "orbit" : solo_orbit) orbit.begin();
    _show_board();
}

// The pieces have a random generator of their own. The seed of the second generator, for everything else, follows from
// theirs.
void GameRules::seed_random(uint32_t seed) {
    constexpr uint32_t EFFECTS = 1540483477;
    piece_rng->set_seed(seed);
    rng->set_seed(seed ^ EFFECTS);
}

void GameRules::lay_field(const Field& to) {
    field = to;
    garbage = {};
    active = {};
}

// ---- Solo modes

// Rounds outside of the solo modes have an empty row, whose functions do nothing.
const SoloMode& GameRules::solo() const {
    static constexpr SoloMode NONE{};
    const SoloMode* const mode = find_solo_mode(solo_mode);
    return mode ? *mode : NONE;
}

static constexpr int CLEAR_POINTS[] = {0, 100, 300, 500, 800};   // times the level

void GameRules::set_score(int to) {
    if (to != score) score_changed.emit(score = to);
}
void GameRules::score_clear(int count) { set_score(score + CLEAR_POINTS[std::min(count, 4)] * std::max(1, level)); }
