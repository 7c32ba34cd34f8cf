#include "ui/people/quick_play.h"
#include "base/clock.h"
#include "core/audio.h"
#include "core/maker.h"
#include "core/palette.h"
#include "core/room_name.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "ui/connect/channel_list.h"
#include "ui/connect/connect_screen.h"
#include "ui/connect/connection.h"
#include "ui/connect/host_game.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/server_links.h"
#include "ui/frame/taskbar_flash.h"
#include "ui/frame/toasts.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/friends.h"
#include "ui/people/name_prompts.h"
#include "ui/people/people.h"
#include "ui/play/room_controls.h"
#include "ui/play/round_flow.h"
#include "ui/solo/solo_start.h"

namespace {
constexpr int BIG_ROOM = 20;     // a room with so many seats is for chat, not for games
constexpr int JOINS_MS = 5000;   // time that a server may take to let a player into a room
int company() {
    const Table& room = Net->server_table();   // the real room, also while a replay is shown
    int others = 0;
    for (auto& [seat, player] : room.players) others += seat != room.our_slot;
    return others;
}
}

QuickPlay::QuickPlay(MainScreen& main) : _main(main) {
    Net->logged_in.connect(this, &QuickPlay::_logged_in);
    Net->channel_list.connect(this, &QuickPlay::_channels_came);
    const auto over = [this] {
        _pending = false;
        cancel_queue();
        _main.toasts->end_status(_status);
    };
    Net->disconnected.connect(this, over);
    Net->connect_failed.connect(this, over);
    Game->game_started.connect(this, [over] {
        if (Game->local_game) over();
    });
}

std::string QuickPlay::best_room(const std::vector<Channel>& rooms) {
    const Channel* best = nullptr;
    for (const Channel& room : rooms) {
        if (room.name.empty() || lower(room.name).ends_with("lobby") || room.max >= BIG_ROOM) continue;
        if (room.cur >= 1 && room.cur < room.max && (!best || room.cur > best->cur)) best = &room;
    }
    return best ? best->name : "";
}
std::string QuickPlay::mode_of_kind(std::string_view kind) {
    return kind == "zelvarin"  ? Protocol::MODE_ZELVARIN
         : kind == "tetrinet"  ? Protocol::MODE_TETRINET
         : kind == "tetrifast" ? Protocol::MODE_TETRIFAST
                               : "";
}

bool QuickPlay::_has_name() const {
    if (!trim(Settings->nick).empty()) return true;
    _main.connect_screen->open_connect_dialog();
    return false;
}
void QuickPlay::_connect(const std::string& host, int port, const std::string& mode, const std::string& status,
    const std::string& room, bool watch) {
    _main.connection->connect(host, port, mode, {room, watch});
    // Still disconnected: the player is being asked for a name first
    if (Net->get_state() != ConnState::DISCONNECTED) _main.toasts->status(_status = status);
}

void QuickPlay::quick_play() {
    if (!_has_name()) return;
    std::string host = maker_value("home_server"), mode = Protocol::MODE_ZELVARIN, room;
    int port = Protocol::PORT_ZELVARIN;
    for (const Presence::Server& first : _main.friends->presence.servers) {
        if (mode_of_kind(first.kind).empty()) continue;   // the game doesn't know this server's protocol
        if (!first.host.empty()) host = first.host;
        if (first.port > 0) port = first.port;
        mode = mode_of_kind(first.kind);
        room = best_room(first.rooms);
        break;
    }
    if (host.empty() && !Settings->recent_servers.empty()) return _main.connect_screen->open_connect_dialog();
    // No server is known, but the player wants to play
    if (host.empty()) return _main.solo->start_cpu_game({.bots = Settings->solo_bots});
    _connect(host, port, mode, tr("Quick Play — connecting to %s…", host), room);
    _pending = room.empty();
}

void QuickPlay::join_friend(
    const std::string& host, int port, const std::string& kind, const std::string& room, bool watch) {
    if (!_has_name()) return;
    if (mode_of_kind(kind).empty()) return _main.toasts->status(tr("This game can't talk to %s.", host));
    _connect(host, port, mode_of_kind(kind), tr("Connecting to %s…", host), room, watch);
    _pending = false;
}

void QuickPlay::quick_match(const std::string& room, const std::string& cpu_room) {
    if (!_has_name() || _dials()) return;   // _dials(): the second press of a double click
    const ServerAddress home = _main.links->home_server();
    if (room.empty() || (home.host.empty() && !Net->is_connected_to_server())) return quick_play();
    if (Net->is_builtin_server) return _main.screens->show_room();   // such a host has no other room
    if (Net->is_connected_to_server()) {
        _main.channel_list->join(room);
        _main.screens->show_room();
        return start_queue(room, cpu_room);
    }
    if (_main.people->name_prompts->before_join({this, [this, room, cpu_room] { quick_match(room, cpu_room); }}))
        return;
    // Now, as the end of this attempt would also end the new search
    if (_main.connection->under_way()) _main.connection->leave();
    _search = {.queue = Queue{.room = room, .cpu_room = cpu_room}};   // before the connection, which may fail at once
    join_friend(home.host, home.port, "zelvarin", room);
}

void QuickPlay::_logged_in() {
    _main.toasts->end_status(_status);
    if (!_dials()) return;
    const Queue wanted = *_search.queue;
    start_queue(wanted.room, wanted.cpu_room);
}
void QuickPlay::_channels_came() {
    if (!Net->is_native() || !std::exchange(_pending, false)) return;
    const std::string room = best_room(Net->channels);
    if (room.empty()) return;
    _main.chat->say(rich("[color=#7dffa8]⚡ %s[/color]", tr("Quick Play — joining %s…", "#" + room_name(room))));
    _main.channel_list->join(room);
}

void QuickPlay::start_queue(const std::string& room, const std::string& cpu_room) {
    _search = {.queue = Queue{.room = room, .cpu_room = cpu_room},
        .from = room_key(Net->current_channel),
        .since_ms = now_ms(),
        .timer = every_ms(this, 1000, [this] { _tick(); })};
    _main.people->changed.emit();
}
void QuickPlay::cancel_queue() {
    if (!_search.queue) return;
    _search = {};
    _main.people->changed.emit();
}
void QuickPlay::stop_looking() {
    const bool dials = _dials();
    cancel_queue();
    if (dials) _main.connection->leave();
}
bool QuickPlay::plays_alone() {
    if (!_dials()) return false;
    cancel_queue();
    _main.toasts->notice("🤖", tr("The server doesn't answer — matching you with a CPU."), Palette->NEON_CYAN);
    _main.solo->start_cpu_game({.bots = Settings->solo_bots});
    return true;
}
std::optional<QuickPlay::Queue> QuickPlay::queue() const {
    if (!_search.queue) return {};
    Queue now = *_search.queue;
    now.waited = _search.since_ms ? int((now_ms() - _search.since_ms) / 1000) : 0;
    now.company = company();
    return now;
}

void QuickPlay::_tick() {
    if (Net->is_builtin_server) return cancel_queue();   // such a host has no other room
    if (Game->replay_out) return;                        // a replay shortens the wait
    // Ends the search if the player has gone to another room. "Pure-2" counts as "Pure", since a server may open it
    // when "Pure" is full. Some classic servers don't tell the new room's name, so the old name proves nothing
    const std::string here = room_key(Net->current_channel);
    const bool is_named = Net->is_native() || here != _search.from;
    if (is_named && !here.starts_with(room_key(_search.queue->room)))
        return now_ms() - _search.since_ms < JOINS_MS ? void() : cancel_queue();
    if (company() > 0 || _main.round->in_progress) {
        cancel_queue();
        return _found_cue();
    }
    if (now_ms() - _search.since_ms < QUEUE_WAIT_S * 1000) return _main.people->changed.emit();
    const std::string room = _search.queue->cpu_room;
    cancel_queue();
    if (room.empty() || same_room(room, Net->current_channel))
        return _main.toasts->status(tr("Still waiting — nobody has joined yet."));
    _main.toasts->notice("🤖", tr("No one around — matching you with a CPU."), Palette->NEON_CYAN);
    _main.channel_list->join(room);
    _main.screens->show_room();
}
void QuickPlay::_found_cue() {
    Audio->play_sfx("game_start", 1.12f);
    Audio->vibrate(120);
    after_ms(this, 220, [] { Audio->vibrate(120); });
    _main.taskbar->flash();
}

std::string QuickPlay::room_hint() const {
    if (_main.round->in_progress) return tr("Match in progress.");
    if (Net->chan_is_idle()) return tr("Chat only in this room. Pick a room from Play to get a game.");
    if (Net->is_spectating) return tr("Watching. The next game shows here when the players start it.");
    const std::string waiting = tr("Waiting for opponents…");
    if (Net->ready_available) {
        const auto own = Net->ready_map.find(Net->our_slot);
        if (own == Net->ready_map.end() || !own->second) return tr("Press READY when you are ready to play.");
        const int ready = Net->ready_count();
        return Net->ready_need > 0 && ready < Net->ready_need
                 ? tr("Waiting for opponents… %d of %d ready.", ready, Net->ready_need)
                 : waiting;
    }
    if (Net->players.size() <= 1)
        return _main.host_game->running()
                 ? waiting + "\n" + tr("Others on your network can join at %s.", _main.host_game->address())
                 : waiting;
    // Other players read on the button who starts the game
    return _main.room_controls->is_moderator() ? tr("Press START GAME when everyone is here.") : "";
}
std::string QuickPlay::label() const {
    const int online = _main.friends->presence.online;
    return online > 0 ? tr("QUICK PLAY  ·  %d online", online) : tr("QUICK PLAY");
}
