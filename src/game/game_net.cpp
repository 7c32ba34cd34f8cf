// What goes to the room and comes from it: fields, attacks, who is out, and who has won.
#include "game/game.h"
#include "core/cosmetics.h"
#include "game/special_codes.h"
#include "net/net.h"
#include <algorithm>
#include <cmath>
#include <set>

namespace {
constexpr int FIELD_RESYNC_EVERY = 12;   // the others may have missed a change
constexpr int OPP_DEATH_LINGER_MS = 7000, DEATH_VFX_MS = 4400;
constexpr int TIMELINE_STEP_MS = 1000;
constexpr size_t TIMELINE_MAX = 1800;
}

void GameRules::send_field(bool force_full) {
    if (!online() || Net->our_slot <= 0) return;
    if (++_partial_since_full < FIELD_RESYNC_EVERY && !force_full) return Net->send_field_partial(field, _last_sent);
    Net->send_field_full(field);
    _last_sent = field;
    _partial_since_full = 0;
    Net->send_garbage_mask(garbage);
}

void GameRules::_player_dead() {
    if (dead || autopilot.takes_topout()) return;
    if (versus_active()) return _versus_knockdown();
    if (mission.takes_topout()) return;
    const int game = _game_gen;
    dead = true;
    if (!end_time_ms) end_time_ms = clock_ms();
    active = {};
    lasting.end_shield_and_blackout();
    if (solo().lower) set_score(0);   // an unfinished race scores nothing
    solo().died(*this);
    _paint_death_field();
    garbage = {};
    if (const Standing now = round_standing(); now.total >= 2 && !Net->raid_active && !orbit.on) {
        out_place = now.alive + 1;
        out_total = now.total;
    }
    player_died.emit();   // `playing` still holds: listeners tell a death from an end by it
    our_field_changed.emit();
    if (game != _game_gen || !dead) return;   // a listener began or left a game
    send_field(true);
    playing = false;
    _go_on();
    targets.clear();
    if (online()) Net->send_playerlost();

    const bool watching = !online() && _alive_bots() >= 2;   // the CPU players play on
    if (!watching) _steps.stop();
    if (online()) return;
    after_ms(this, DEATH_VFX_MS, [this, game, watching] {
        if (game != _game_gen || !in_game || !dead) return;
        if (watching) game_ended.emit(false);
        else end_game(false);
    });
}

void GameRules::_paint_death_field() {
    const std::string design = Cosmetics ? Cosmetics->death_field_cells() : std::string();
    for (size_t i = 0; i < field.size(); ++i)
        field[i] = uint8_t(design.size() == field.size() ? std::clamp(design[i] - '0', 0, 5) : rng->randi_range(1, 5));
}

void GameRules::ensure_opp(int slot) {
    if (slot == Net->our_slot || opp_fields.contains(slot)) return;
    if (!Net->players.contains(slot) && !local_game && !replay_out) return;
    opp_fields[slot] = {};
    opp_added.emit(slot);
}

void GameRules::_on_net_joined(int slot) {
    if (Net->round_runs) late_seats.insert(slot);
    ensure_opp(slot);
    if (in_game) send_field(true);   // whoever comes into a round has seen nothing of our board yet
}

// The room's round began without us.
void GameRules::_on_net_ingame() {
    _steps.stop();
    _forget_round();
    if (!Net->is_spectating) {
        _sit_out = later(this, [this] { _sit_out_round(); });
        return;
    }
    clear_opponents();
    for (auto& [slot, player] : std::map(Net->players)) ensure_opp(slot);
    our_field_changed.emit();
}

void GameRules::_on_net_pause(bool on) {
    if (!playing || !online() || on == paused) return;
    paused = on;
    pause_changed.emit(on);
}

void GameRules::_sit_out_round() {
    if (in_game || Net->is_spectating) return;
    dead = true;
    end_time_ms = clock_ms();
    _paint_death_field();
    sitting_out = true;
    player_died.emit();
    sitting_out = false;
    _show_board();
    send_field(true);
    if (online()) Net->send_playerlost();
}

void GameRules::_on_net_field(int slot, const std::string& raw) {
    if (slot == Net->our_slot && !Net->is_spectating) {   // only what the server prescribes for a start or a pause
        const bool before_start = playing && !pieces_dropped;
        if (!before_start && !_vs_on_hold) return;
        Protocol::decode_field(field, Net->mode, raw);
        _last_sent = field;
        return our_field_changed.emit();
    }
    ensure_opp(slot);
    const auto board = opp_fields.find(slot);
    if (board == opp_fields.end()) return;
    Protocol::decode_field(board->second, Net->mode, raw);
    opp_field_changed.emit(slot);
}

void GameRules::_on_net_garbage(int slot, const Field& mask) {
    if (slot != Net->our_slot) opp_garbage[slot] = mask;
}

static bool same_team(int slot) { return slot != Net->our_slot && Net->side_of(slot) == Net->side_of(Net->our_slot); }

void GameRules::_on_net_special(int to_slot, int code, int from_slot) {
    if (Net->is_spectating || !in_game || dead) return;
    const bool to_all = to_slot == 0;
    if (!to_all && to_slot != Net->our_slot) return;
    if (code >= Protocol::FIRST_SPECIAL) {
        apply_special_local(code, from_slot);
        return targets.attacked_by(from_slot);
    }
    if (code >= 0 || (to_all && (!classic || same_team(from_slot)))) return;
    const int rows = -std::max(code, -H);
    if (to_all && from_slot != Net->our_slot && tricks.on("riposte")) {
        Net->send_lines_to(from_slot, rows);
        return special_event.emit(Special::ADD_LINE, true);
    }
    add_lines(rows, true, _garbage_mark(from_slot));
}

void GameRules::_on_net_endgame() {
    if (Net->versus_mode) {
        const int winner = Net->vs_winner;
        if (winner && winner != Net->our_slot) Net->player_won.emit(winner);
        return end_game(winner && winner == Net->our_slot);
    }
    const RoundResult result = round_result();
    for (const int slot : result.winners)
        if (slot != Net->our_slot) Net->player_won.emit(slot);
    end_game(result.we_won);
}

void GameRules::_on_net_player_lost(int slot) {
    _fallen.insert(slot);
    if (slot == Net->our_slot) return;
    after_ms(this, OPP_DEATH_LINGER_MS, [this, slot, game = _game_gen] {
        if (game != _game_gen || !(in_game || Net->round_runs) || !_fallen.contains(slot)) return;
        _drop_opp(slot);
    });
}
void GameRules::_drop_opp(int slot) {
    opp_garbage.erase(slot);
    if (opp_fields.erase(slot)) opp_removed.emit(slot);
}

std::vector<int> GameRules::_round_slots() const {
    std::vector<int> out;
    if (Net->our_slot > 0) out.push_back(Net->our_slot);
    for (auto& [slot, player] : Net->players)
        if (slot != Net->our_slot && !late_seats.contains(slot)) out.push_back(slot);
    return out;
}

GameRules::RoundResult GameRules::round_result() const {
    if (Net->is_builtin_server && began_alone) return {};   // other servers may have a goal that one can reach alone
    std::set<std::string> sides, sides_in;
    std::vector<int> in;
    const std::vector<int> slots = _round_slots();
    for (const int slot : slots) {
        const std::string side = Net->side_of(slot);
        sides.insert(side);
        if (slot == Net->our_slot ? dead : _fallen.contains(slot)) continue;
        sides_in.insert(side);
        in.push_back(slot);
    }
    // A built-in host ends a round with the fall that decides it, so a player who falls before hearing of that has won.
    // When all others have left, the round goes on until the last player falls
    if (Net->is_builtin_server && in.empty() && (slots.size() == 1 || !_fallen.contains(Net->our_slot)))
        return {{Net->our_slot}, true};
    if (sides_in.size() != 1) return {};
    if (sides.size() == 1 && !had_opponents) {   // everybody began on one side: the last one standing wins
        if (in.size() != 1) return {};
        return {in, in[0] == Net->our_slot};
    }
    return {in, Net->our_slot > 0 && Net->side_of(Net->our_slot) == *sides_in.begin()};
}

bool GameRules::is_slot_dead(int slot) const {
    if (replay_out) return replay_out(slot);
    if (online()) return _fallen.contains(slot);
    const auto bot = bot_for_slot(slot);
    return bot && !bot->alive;
}

double GameRules::ppm() const {
    const int64_t end = end_time_ms ? end_time_ms : clock_ms();
    int64_t ms = end - start_time_ms - _vs_paused_ms;
    if (_vs_pause_from >= 0) ms -= std::max<int64_t>(0, end - _vs_pause_from);   // the match ended during a break
    return ms > 0 ? pieces_dropped * 60000.0 / double(ms) : 0;
}

void GameRules::_timeline_sample(int64_t now) {
    if (!playing || !start_time_ms || now < _next_sample_ms || timeline.size() >= TIMELINE_MAX) return;
    timeline.push_back({int(now - start_time_ms), field_height(), std::round(ppm() * 10) / 10});
    _next_sample_ms = now + TIMELINE_STEP_MS;
}
