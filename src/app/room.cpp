#include "app/room.h"
#include "core/settings.h"
#include "game/game.h"
#include "platform/system/sockets.h"

RoomAddress::RoomAddress(std::string_view text, int usual_port) : host(text), port(usual_port) {
    const size_t colon = text.rfind(':'), bracket = text.find(']');
    const bool names_port = colon != text.npos && (bracket != text.npos ? colon > bracket : text.find(':') == colon);   // of several, none does
    if (names_port) {
        host = text.substr(0, colon);
        port = int(std::clamp<int64_t>(whole_number(text.substr(colon + 1)).value_or(usual_port), 1, 65535));
    }
    if (host.starts_with('[') && host.ends_with(']')) host = host.substr(1, host.size() - 2);
}

Room::Room(bool host, const std::string& address, int port) : _host(host), _port(port) {
    if (!host) {
        const RoomAddress there(address, port);
        if (!there.host.empty()) _address = there.host;
        _port = there.port;
    }
    Net->logged_in.connect(this, [this] {
        _was_in = true;
        changed.emit();
    });
    Net->connect_failed.connect(this, &Room::_on_lost);
    Net->disconnected.connect(this, &Room::_on_lost);
    Net->player_joined.connect(this, [this] {
        if (!Game->round_live && !_next_round.running()) _next_round = after_ms(this, 1000, [this] { _go_on(); });   // his seat first
        changed.emit();
    });
    Net->player_left.connect(this, [this] {
        if (_host && Game->playing && Game->round_standing().alive == 0) Net->send_startgame(false);   // nobody is left to play against
        changed.emit();
    });
    Net->ingame.connect(this, [this] { changed.emit(); });
    Net->endgame.connect(this, [this] {
        _next_round = after_ms(this, PAUSE_MS, [this] { _go_on(); });
        changed.emit();
    });
    _open();
}

void Room::_open() {
    if (_host && !_server) {
        _server = std::make_unique<NetServer>();
        if (!_server->start(_port)) {
            _server.reset();
            _problem = {tr("Port %d is taken", _port), tr("If another game hosts on this computer, join it with  ./play --join=127.0.0.1")};
            return changed.emit();
        }
        _port = _server->port();
    }
    Net->connect_to_server(_address, _port, Settings->nick, Settings->team, Protocol::MODE_ZELVARIN);
}

void Room::try_again() {
    _problem = {};
    _was_in = false;
    _open();
    changed.emit();
}

void Room::_on_lost(const std::string& reason) {
    _next_round.stop();
    if (Game->in_game) Game->abort_game();         // else it went on without the others
    if (Net->drop_refused) _problem = {tr("The host refuses"), reason};
    else if (_was_in) _problem = {tr("The connection ended"), _host ? reason : tr("The host has left, or the network is down.")};
    else _problem = {tr("Nobody answers"), tr("There is no game at %s, port %d.", _address, _port)};
    changed.emit();
}

void Room::_go_on() {
    if (_host && Net->players.size() > 1) Net->send_startgame(true);
    changed.emit();
}

Room::News Room::news() const {
    if (lost()) return _problem;
    if (!_was_in) return {tr("Connecting"), fmt("%s:%d", _address, _port)};
    if (Game->in_game) return {};
    if (Game->round_live) return {tr("A round is running"), tr("You play the next one.")};
    if (Net->players.size() > 1) return {tr("Get ready"), tr("The round begins soon.")};
    if (!_host) return {tr("Waiting for players"), tr("The round begins when another one is there.")};
    const std::vector<std::string> own = local_addresses();
    const std::string port = _port == Protocol::PORT_ZELVARIN ? "" : fmt(":%d", _port);
    return {tr("Waiting for players"), tr("They join with  %s", "./play --join=" + (own.empty() ? _address : own[0]) + port)};
}
