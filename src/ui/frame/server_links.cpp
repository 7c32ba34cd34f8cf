#include "ui/frame/server_links.h"
#include "base/frame.h"
#include "core/maker.h"
#include "core/settings.h"
#include "core/url_scheme.h"
#include "net/net.h"
#include "net/protocol_chat.h"
#include "net/protocol_field.h"
#include "platform/system/second_start.h"
#include "platform/system/sockets.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include "ui/connect/connect_screen.h"
#include "ui/connect/connection.h"
#include "ui/connect/host_game.h"
#include "ui/frame/dev_modes.h"
#include "ui/frame/first_run.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/popups.h"
#include "ui/lobby/friends.h"
#include "ui/shell/shell.h"

ServerLinks::ServerLinks(MainScreen& main) : _main(main) {
    Net->logged_in.connect(this, [this] { _silent.clear(); });
    Net->rooms_unknown.connect(this, [this](const std::string& host) {
        const std::string home = home_server().host;
        _silent.insert(host);
        if (home_server().host != home) _main.shell->ask_rooms();
    });
}

bool ServerLinks::plain_start() {
    return !DevModes::asked() && !argument("--host") && !argument("--join")
        && UrlScheme::find_in_args(arguments).empty();
}
void ServerLinks::open_arguments() {
    if (is_installed() && !is_browser()) UrlScheme::register_desktop(program_path());
    const std::string link = UrlScheme::find_in_args(arguments), server = call_page("zvParameter", {"server"}).text();
    if (!link.empty()) later(this, [this, link] { open(link); });
    hear_later_starts(this, [this](const std::string& link) {
        window.come_forward();
        open(link);
    });
    if (!server.empty()) _of_page = read_address(server, Protocol::PORT_ZELVARIN);
    if (argument("--host")) later({this, &ServerLinks::_host});
    if (const auto address = argument("--join")) later(this, [this, address] { _open_address(*address); });
    if (Settings->start_in_lobby && shell_is_front() && !trim(Settings->nick).empty() && !FirstRun::awaits_guide()
        && plain_start())
        later(this, [this] {
            if (Net->get_state() == ConnState::DISCONNECTED && _main.shell->lobby_known()) _main.shell->go_home_lobby();
        });
}

ServerAddress ServerLinks::home_server(bool or_last) const {
    if (!_of_page.host.empty()) return _of_page;
    const std::string last = trim(Settings->last_host);
    const auto& known = Settings->recent_servers;   // only servers that have let the player in, so no mistyped address
    const bool native =
        std::find(known.begin(), known.end(), fmt("%s:%d|%s", last, Protocol::PORT_ZELVARIN, Protocol::MODE_ZELVARIN))
        != known.end();
    const std::string official = maker_value("home_server");
    const bool gives_way = _silent.contains(last) && !official.empty() && !_silent.contains(official);
    if (or_last && native && !gives_way && last != "localhost" && !last.starts_with("127.") && !is_private(last))
        return {last, Protocol::PORT_ZELVARIN};
    if (or_last && official.empty())
        for (const Presence::Server& server : _main.friends->presence.servers)
            if (server.kind == "zelvarin" && !server.host.empty())
                return {server.host, server.port > 0 ? server.port : Protocol::PORT_ZELVARIN};
    return {official, Protocol::PORT_ZELVARIN};
}

void ServerLinks::_host() {
    const std::string problem = _main.host_game->start(Protocol::PORT_ZELVARIN);
    if (!problem.empty()) _main.popups->show_info_popup("HOST A GAME", problem);
}

void ServerLinks::open(const std::string& url) {
    const auto link = UrlScheme::parse(url);
    if (!link) return;
    _connect(link->host, link->port, link->mode, link->room, link->watch);
}
void ServerLinks::_open_address(const std::string& text) {
    const ServerAddress address = read_address(text, Protocol::PORT_ZELVARIN);
    _connect(address.host, address.port, Protocol::MODE_ZELVARIN);
}
void ServerLinks::_connect(
    const std::string& host, int port, const std::string& mode, const std::string& room, bool watch) {
    Settings->last_host = host;
    Settings->last_port = port;
    Settings->mode = mode;
    Settings->save_settings();
    _main.screens->show_front();
    // Later, because leaving a game may change the theme, which closes all dialogs
    later(this, [this, host, port, mode, room, watch] {
        if (trim(Settings->nick).empty()) return _main.connect_screen->open_connect_dialog();
        _main.connection->connect(host, port, mode, {room, watch});
    });
}
