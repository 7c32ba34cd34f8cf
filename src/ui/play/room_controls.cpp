#include "ui/play/room_controls.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "ui/fight/fighter_picker.h"
#include "ui/frame/main_screen.h"
#include "ui/play/round_flow.h"

RoomControls::RoomControls(MainScreen& main) : _main(main) {
    const auto follow = [this](auto&... signals) { (signals.connect(this, [this] { _soon.ask(); }), ...); };
    follow(main.round->changed, Net->channel_changed, Net->state_changed, Net->logged_in, Net->player_joined,
        Net->player_left, Net->player_moved, Net->player_team, Net->player_lost, Net->ready_state, Net->spectate_state,
        Net->vs_lobby_changed);
}

bool RoomControls::is_moderator() const {
    const Table& table = Net->server_table();
    if (!Net->is_connected_to_server() || table.our_slot <= 0) return false;
    const auto lowest = table.players.upper_bound(0);
    return lowest == table.players.end() || lowest->first >= table.our_slot;
}
bool RoomControls::needs_fighter() const {
    const Table& table = Net->server_table();
    return table.versus_mode && !table.is_spectating && !_main.round->watch_mode
        && !table.vs_chars.contains(table.our_slot) && Settings->preferred_fighter.empty() && !Settings->fighter_random;
}
int RoomControls::others_still_playing() const {
    if (!Net->is_connected_to_server() || !_main.round->in_progress) return 0;
    const Table& table = Net->server_table();
    return int(std::count_if(table.players.begin(), table.players.end(), [&](auto& seat) {
        return seat.first != table.our_slot && !seat.second.cpu && !Game->is_slot_dead(seat.first);
    }));
}

// ---- What the buttons say

RoomControls::Face RoomControls::start() const {
    const bool online = Net->is_connected_to_server(), host = is_moderator();
    if (_main.round->watch_mode || Net->server_table().vs_lobby_kind > 0) return {};   // the server starts these rounds
    if (!_main.round->in_progress)
        return !online || host ? Face{true, tr("START GAME")} : Face{true, tr("WAITING FOR HOST…"), false};
    const int playing = others_still_playing();
    if (host && playing == 0) return {true, tr("STOP GAME")};
    return {true, tr("GAME IN PROGRESS"), false,
        !host          ? ""
        : playing == 1 ? tr("One other player is still playing.")
                       : tr("%d other players are still playing.", playing)};
}

RoomControls::Face RoomControls::seat() const {
    if (!Net->is_connected_to_server() || !Net->is_native() || Net->is_builtin_server) return {};
    if (_main.round->watch_mode) return {true, tr("TAKE A SEAT")};
    const bool in_lobby = lower(Net->current_channel).ends_with("lobby");
    return Net->server_table().our_slot > 0 && !in_lobby ? Face{true, tr("SPECTATE")} : Face{};
}

RoomControls::Face RoomControls::ready() const {
    const RoundFlow& round = *_main.round;
    const bool asked =
        Net->is_native() && Net->ready_available && !round.in_progress && !round.spectating && !round.watch_mode;
    if (!asked || Net->server_table().our_slot <= 0) return {};
    return {true, is_ready() ? tr("READY ✓") : needs_fighter() ? tr("CHOOSE FIGHTER") : tr("READY UP")};
}
bool RoomControls::is_ready() const {
    const auto own = Net->ready_map.find(Net->server_table().our_slot);
    return own != Net->ready_map.end() && own->second;
}
std::string RoomControls::ready_line() const {
    if (Net->ready_total < 2) return tr("waiting for another player…");
    return fmt("%d / %d %s · %s %d", Net->ready_count(), Net->ready_total, tr("ready"), tr("need"), Net->ready_need);
}

// ---- What they do

void RoomControls::toggle_ready() {
    if (!is_ready() && needs_fighter()) open_fighter_picker(_main);
    else Net->send_ready(!is_ready());
}
void RoomControls::toggle_start() {
    _main.round->player_goes();
    Net->send_startgame(!_main.round->in_progress);
}
void RoomControls::toggle_seat() { Net->send_seat_request(!Net->server_table().is_spectating); }
