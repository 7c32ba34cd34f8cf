#include "ui/people/auto_ready.h"
#include "base/clock.h"
#include "core/room_name.h"
#include "game/game.h"
#include "net/net.h"
#include "ui/connect/channel_list.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/toasts.h"
#include "ui/lobby/roster.h"
#include "ui/play/room_controls.h"
#include "ui/play/round_flow.h"
#include "ui/shell/shell.h"
#include <cctype>

static bool own_ready() {
    const auto own = Net->ready_map.find(Net->our_slot);
    return own != Net->ready_map.end() && own->second;
}

AutoReady::AutoReady(MainScreen& main) : _main(main) {
    every_ms(this, 1000, [this] { _tick(); });
    Net->ready_state.connect(this, [this] { _tick(); });
    Net->endgame.connect(this, &AutoReady::_round_over);
    Net->my_channel.connect(this, [this](const std::string& room) {
        if (_rematch.room.empty() || room_key(room) != _rematch.room) return;
        _rematch = {.arrived = after_ms(this, 600, [this] { _rematch_ready(); })};
    });
    Net->disconnected.connect(this, &AutoReady::_drop);
    Game->game_started.connect(this, [this] {
        if (Game->local_game) _drop();
    });
}

bool AutoReady::on() const { return !_auto.room.empty() && _auto.room == room_key(Net->current_channel); }

void AutoReady::set_auto_ready(bool on) {
    const Auto before = std::exchange(_auto, {.room = on ? room_key(Net->current_channel) : ""});
    if (!on && before.readied && !_main.round->in_progress && Net->is_connected_to_server() && own_ready())
        Net->send_ready(false);
    if (_auto.room != before.room) changed.emit();
    _tick();
}

void AutoReady::_drop() {
    _rematch = {};
    if (!std::exchange(_auto, {}).room.empty()) changed.emit();
}

void AutoReady::_tick() {
    if (_auto.room.empty()) return;
    if (!Net->is_connected_to_server() || Net->versus_mode || !on()) return _drop();
    if (_main.round->in_progress || Net->is_spectating || _main.round->watch_mode
        || _main.roster->is_away(Net->our_slot) || !Net->ready_available)
        return;
    if (_auto.wait_for_shell) {
        if (!_main.shell->showing()) return;
        _auto.wait_for_shell = false;
        _auto.not_before_ms = now_ms() + AUTO_READY_DELAY_MS;
    }
    if (now_ms() < _auto.not_before_ms || own_ready()) return;
    _auto.readied = true;
    Net->send_ready(true);
}
void AutoReady::_round_over() {
    if (_auto.room.empty()) return;
    _auto = {.room = _auto.room, .not_before_ms = now_ms() + AUTO_READY_DELAY_MS, .wait_for_shell = shell_is_front()};
}

std::string AutoReady::rematch_room(const std::string& room) {
    if (!Net->versus_mode || Net->vs_lobby_kind != 0) return room;
    size_t end = room.size();
    while (end > 0 && std::isdigit(uint8_t(room[end - 1]))) --end;
    return end < room.size() && end > 1 && room[end - 1] == '-' ? room.substr(0, end - 1) : room;
}
void AutoReady::rematch(const std::string& room) {
    if (!Net->is_connected_to_server()) return _main.toasts->status(tr("Connect to a server to play again."));
    if (same_room(room, Net->current_channel)) return _rematch_ready();
    _rematch = {.room = room_key(room)};
    _main.channel_list->join(room);
}
void AutoReady::_rematch_ready() {
    if (!Net->is_connected_to_server()) return;
    if (Net->versus_mode && Net->fighter_of(Net->our_slot).empty()) {
        _main.shell->go("fighter");
        return _main.screens->show(*_main.shell);
    }
    if (Net->ready_available) {
        Net->send_ready(true);
        return _main.toasts->status(tr("Ready — waiting for the others."));
    }
    if (_main.room_controls->is_moderator()) return Net->send_startgame(true);
    _main.toasts->status(tr("Waiting for the host to start the next game."));
}
