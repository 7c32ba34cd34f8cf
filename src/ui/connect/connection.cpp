#include "ui/connect/connection.h"
#include "base/clock.h"
#include "base/encoding.h"
#include "core/maker.h"
#include "core/patch_loader.h"
#include "core/room_name.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include "ui/connect/channel_list.h"
#include "ui/connect/host_game.h"
#include "ui/connect/reconnect.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/toasts.h"
#include "ui/frame/version_check.h"
#include "ui/kit/flourishes.h"
#include "ui/kit/popups.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/lobby.h"
#include "ui/people/name_prompts.h"
#include "ui/people/people.h"
#include "ui/people/quick_play.h"
#include "ui/play/game_view.h"

Connection::Connection(MainScreen& main) : _main(main) {
    Net->state_changed.connect(this, &Connection::_on_state);
    Net->connect_failed.connect(this, &Connection::_on_failed);
    Net->disconnected.connect(this, &Connection::_on_disconnected);
    Net->logged_in.connect(this, &Connection::_on_logged_in);
    Net->my_channel.connect(this, &Connection::_on_room);
}

bool Connection::under_way() const { return Net->get_state() == ConnState::CONNECTING || _login.running(); }
void Connection::set_status(std::string text) {
    status = std::move(text);
    status_changed.emit();
}

// ---- Connecting

void Connection::connect(const std::string& host, int port, const std::string& mode, Goal goal) {
    const auto dial = [this, host, port, mode, goal = std::move(goal)] { _dial(host, port, mode, goal); };
    _main.host_game->before_end({this, [this, dial] {
                                     if (!_main.people->name_prompts->before_join({this, dial})) dial();
                                 }});
}
void Connection::_dial(const std::string& host, int port, const std::string& mode, const Goal& goal) {
    leave();
    if (_problem) _problem->remove();   // the message about the last attempt may still be open when a link connects
    _goal = goal;
    Settings->last_host = host;
    Settings->last_port = port;
    Settings->mode = mode;
    Settings->save_settings();
    Net->connect_to_server(host, port, Settings->nick, Settings->team, mode);
}

void Connection::_on_state(ConnState state) {   // the status has the same words in every language
    if (state == ConnState::CONNECTING) {
        _answered = false;
        Game->abort_game();   // also clears the fields of an earlier round
    } else if (state == ConnState::CONNECTED) _answered = true;
    _login.stop();
    if (state == ConnState::CONNECTED)
        _login = after_ms(this, LOGIN_MS, [this] {
            Net->disconnect_from_server(
                _main.reconnect->active()
                    ? ""
                    : tr("The server doesn't answer the login. Does it really speak %s?", Net->server_table().mode));
        });
    set_status(state == ConnState::CONNECTED    ? "Connected. Logging in…"
               : state == ConnState::CONNECTING ? "Connecting…"
                                                : "");
}

void Connection::_on_logged_in(int slot) {
    user_disconnect = false;
    _login.stop();
    if (dialog) {
        dialog->remove();
        connect_sweep(_main);
    }
    set_status({});
    // The player's own host isn't remembered as a recent server: it won't run at the next start
    if (!_main.host_game->running())
        Settings->add_recent_server(Net->last_host, Net->last_port, Net->server_table().mode);
    Settings->save_settings();
    _main.chat->say(rich("[color=#50fa7b]Joined as player %d[/color]", slot));
    // The lobby is still open if a lost connection is back
    if (_main.lobby->showing()) _main.channel_list->refresh();
    // After a lost connection there are two logins: one to the server, and one into the old room, with a new seat
    const bool back = _main.reconnect->active(), in_old_room = std::exchange(_returns, back && !_goal.room.empty());
    // After a lost connection the player stays on the same screen
    const bool in_round = _main.game_view->showing();
    if (!(back || in_old_room) || in_round) _main.screens->show_room();
    if (const Goal goal = std::exchange(_goal, {}); !goal.room.empty()) {
        _watch_room = goal.watch ? room_key(goal.room) : "";
        _enter = each_frame(this, [this, back, room = goal.room, latest = now_ms() + KIND_MS](float) {
            const bool unknown = Net->is_native() && !Net->server_has_rooms && !Net->is_builtin_server;
            if (unknown && now_ms() < latest) return;
            _enter.stop();
            if (Net->is_builtin_server) return;   // a built-in host has just one room
            if (same_room(Net->current_channel, room)) _on_room(room);
            // Without ChannelList::join(), which would close an open conversation
            else if (back) Net->join_channel(room);
            else _main.channel_list->join(room);
        });
    }
    _tags = after_ms(this, KIND_MS, &Connection::_introduce_program);
}
void Connection::_on_room(const std::string& name) {
    if (_watch_room.empty() || room_key(name) != _watch_room) return;
    _watch_room.clear();
    Net->send_seat_request(true);
}

// Sends lines about this program, which native servers read and don't pass on. A built-in host gets none, as it would
// show them to all players.
void Connection::_introduce_program() {
    if (!Net->is_native() || Net->is_builtin_server) return;
    if (is_phone()) Net->send_pline(Protocol::tag(Protocol::DEVICE_PREFIX) + "m");
    Net->send_pline(Protocol::rating_id_tag(Settings->get_install_id()));
    Net->send_pline(build_tag());
}

// ---- Disconnecting

void Connection::leave() {
    user_disconnect = Net->get_state() != ConnState::DISCONNECTED;
    if (user_disconnect) Net->disconnect_from_server("You left");
}

void Connection::ask_to_leave() { _main.host_game->before_end({this, &Connection::leave}); }

void Connection::_tell_problem(Text heading, Text body) {
    _problem = _main.popups->show_info_popup(std::move(heading), std::move(body));
}

void Connection::_on_failed(const std::string& reason) {
    _goal = {};
    if (_main.reconnect->active() || _main.people->quick_play->plays_alone()) return;
    set_status("Failed: " + reason);
    if (shell_is_front() || dialog)
        _tell_problem(
            "Couldn't connect", tr("%s doesn't answer. Check the address, or try again later.", Net->last_host));
}

void Connection::_on_disconnected(const std::string& reason) {
    const bool asked_for = std::exchange(user_disconnect, false) && !Net->drop_refused;
    _enter.stop();
    _tags.stop();
    _watch_room.clear();
    _goal = {};
    if (_main.host_game->running()) _main.host_game->stop();
    if (_main.reconnect->takes(reason)) return;
    if (!_answered && !asked_for) return _on_failed(reason);

    if (!asked_for) _main.chat->say(rich("[color=#ff5555]%s[/color]", tr("Disconnected: %s", reason)));
    const bool worth_telling = !asked_for && !trim(reason).empty();
    if (dialog) {
        set_status("Not connected.");
        if (worth_telling) _tell_problem("Couldn't connect", tr(reason));
        return;
    }
    if (Reconnect::plays_without_line()) return worth_telling ? _main.toasts->status(tr(reason)) : void();
    _main.screens->show_front();
    set_status(asked_for ? "" : "Disconnected: " + reason);
    if (!shell_is_front() || !worth_telling) return;
    // The message opens unasked, even if the player has just asked the server for something else
    const ActsByItself lost;
    _tell_problem("Disconnected", tr(reason));
}

// ---- The program's version, as servers get it

std::string Connection::build_tag() {
    std::string version;   // "2.13.0"
    for (const int part : VersionCheck::ver_tuple(VersionCheck::APP_VERSION))
        version += (version.empty() ? "" : ".") + std::to_string(part);
    const Map info = build_info();
    std::string base = PatchLoader->base_commit;
    if (base.empty()) base = info["commit"].text();
    return Protocol::build_tag(version, base.empty() ? "dev" : base,
        PatchLoader->active ? PatchLoader->patch_commit : "", info["release"].flag());
}

std::string Connection::bug_report_url() {
    std::string version = version_text();
    if (const size_t gap = version.find("  ·  "); gap != version.npos)
        version.replace(gap, std::string_view("  ·  ").size(), " · ");
    if (PatchLoader->active && !PatchLoader->base_commit.empty())
        version += fmt(" (patch over %s)", PatchLoader->base_commit);

    const Map facts = system_facts();
    const std::string system = facts["system"].text();
    std::string platform = "all", specs;
    for (const char* known : {"windows", "linux", "macos", "android"})
        if (lower(system).find(known) != system.npos) platform = known;
    const int64_t gigabytes = (facts["memory"].integer64() + (1 << 29)) >> 30;
    for (const std::string& part : {facts["processor"].text(), facts["adapter"].text(),
             fmt("%s renderer", window.compatible ? "OpenGL ES 3.0" : "OpenGL 3.3"),
             gigabytes > 0 ? fmt("%d GB RAM", gigabytes) : std::string()})
        if (!part.empty()) specs += (specs.empty() ? "" : " · ") + part;

    std::string query;
    for (const auto& [key, value] :
        {std::pair{"app_version", version}, {"platform", platform}, {"os_version", system}, {"specs", specs}})
        query += (query.empty() ? "?" : "&") + std::string(key) + "=" + to_url(utf8_first(value, 120));
    const std::string page = site_url("/bugs/");
    return page.empty() ? "" : page + query + "#report";
}
