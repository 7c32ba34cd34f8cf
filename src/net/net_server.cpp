#include "net/net_server.h"
#include "base/clock.h"
#include "core/nick.h"
#include "net/person_commands.h"
#include "net/protocol_chat.h"

using Protocol::parts;
using Protocol::Words;

namespace {

constexpr int MAX_PENDING = 24, MAX_PENDING_OF_ONE = 8, HANDSHAKE_MS = 10'000;
constexpr size_t MAX_WAITING = 256 * 1024, MAX_PENDING_BYTES = 8192;
constexpr int64_t READ_BUDGET_US = 2000;   // a frame for each client; lines that are left wait
// Bytes that one player may send to the others: four times as many as in a fast round. Shorter lines count as
// LEAST_A_LINE, because they cost the others' games as much work as longer ones
constexpr int64_t BURST = 32 * 1024, BYTES_A_SECOND = 16 * 1024, LEAST_A_LINE = 64;

constexpr const char* PIECE_WEIGHTS = "14 14 14 14 14 13 12";
constexpr const char* SPECIAL_WEIGHTS = "19 12 3 13 3 12 6 11 10 3 8 5";

// Tags that only a server may send, or that are meant for one.
bool holds_server_tag(std::string_view text) {
    for (const auto prefix : {Protocol::IDENT_PREFIX, Protocol::MOTD_PREFIX, Protocol::RATING_VAL_PREFIX,
             Protocol::RATING_PIP_PREFIX, Protocol::DEVICE_PREFIX, Protocol::RATING_ID_PREFIX, Protocol::BUILD_PREFIX})
        if (Protocol::find_tag(text, prefix) != text.npos) return true;
    // A shown rank-up is "K2>3"; other tags with a K are stickers
    for (size_t at = 0; (at = text.find(Protocol::tag(Protocol::RANKUP_ACK_PREFIX), at)) != text.npos; at += 3) {
        const size_t end = text.find_first_not_of("0123456789", at + 3);
        if (end != text.npos && end > at + 3 && text[end] == '>') return true;
    }
    return false;
}

std::string name_of(std::string_view word, size_t length) { return one_word(word).substr(0, length); }

}

struct NetServer::Client {
    std::unique_ptr<Stream> stream;
    int64_t since = now_ms();
    Protocol::FrameReader frames{};
    int k1 = 0, key = 0;
    std::string nick{}, team{}, reply_to{}, out{};
    bool lost = false;    // topped out in this round
    bool waits = false;   // came during this round
    bool broken = false;
    Allowance allowed{BURST, now_ms()};

    void send(const std::string& line) {
        out += Protocol::frame(std::string_view(line).substr(0, Protocol::MAX_FRAME - 1), key);
    }
    void flush() {   // once a pump, since a write costs more than everything else here
        if (!out.empty()) stream->write(std::exchange(out, {}));
        if (stream->waiting() > MAX_WAITING) broken = true;
    }
    bool read() {   // false: the connection is over
        const auto state = stream->poll();
        frames.add(stream->read());
        return state == Stream::open && !broken;
    }
    bool may_speak() {   // false: the client has sent too much. Its lines wait, and in the end it loses the seat
        const int64_t now = now_ms(), passed = now - std::exchange(allowed.at_ms, now);
        allowed.bytes = std::min(BURST, allowed.bytes + passed * BYTES_A_SECOND / 1000);
        return allowed.bytes > 0;
    }
    bool next(std::string& line) {
        if (!frames.next(line)) return false;
        allowed.bytes -= std::max(int64_t(line.size()), LEAST_A_LINE);
        line = trim(key ? Protocol::sencrypt(-key, line) : line);
        std::replace_if(line.begin(), line.end(), [](char c) { return uint8_t(c) > 127; }, '?');
        return true;
    }
};

NetServer::NetServer() {
    _poll = each_poll(this, [this] { pump(); });
    _poll.stop();
}
NetServer::~NetServer() { stop(); }

void NetServer::configure(bool srs, const std::string& specials, const std::string& speed) {
    _srs = srs;
    _specials = specials;
    _piece_delay = speed == "relaxed" ? 1000 : 0;
}

bool NetServer::start(int p_port, const std::string& address) {
    stop();
    if (const std::string error = _listener.listen(p_port, address); !error.empty()) {
        log_line.emit(tr("Couldn't listen on port %d (%s)", p_port, error), false);
        return false;
    }
    const bool found = _udp.bind(discovery_port, address).empty();
    if (found) discovery_port = _udp.port();
    _poll.start();
    log_line.emit(tr("Zelvarin server listening on port %d.", port()), false);
    if (!found)
        log_line.emit(
            tr("Another program keeps this game out of the list of local games. Others can join by its address."),
            false);
    return true;
}
void NetServer::stop() {
    _poll.stop();
    _broadcast("err The host has ended the game.");   // so that guests don't try to reconnect
    for (auto& [slot, client] : _clients) {
        client->flush();
        client->stream->close();
    }
    _pending.clear();
    _clients.clear();
    _listener.close();
    _udp.close();
    _playing = false;
}

void NetServer::pump() {
    _answer_discovery();
    while (auto stream = _listener.accept()) add_connection(std::move(stream));
    const auto pending = _pending;
    for (const auto& client : pending)
        // A handler may have stopped the host
        if (std::find(_pending.begin(), _pending.end(), client) != _pending.end()) _read_pending(client);
    for (int slot = 1; slot <= MAX_PLAYERS; ++slot)
        if (_clients.contains(slot)) _read_client(slot);
    for (auto& [slot, client] : _clients) client->flush();
}

void NetServer::_answer_discovery() {
    for (int answers = 0; answers < 50; ++answers) {
        const auto packet = _udp.receive();
        if (!packet) return;
        if (!trim(packet->bytes).starts_with("ZVX?")) continue;
        const std::string name = _clients.empty() ? "Zelvarin host" : _clients.begin()->second->nick;
        _udp.send({fmt("ZVX! %d %d %d %s", port(), _clients.size(), MAX_PLAYERS, name), packet->address, packet->port});
    }
}

// ---- new connections

void NetServer::add_connection(std::unique_ptr<Stream> stream) {
    const auto is_same = [peer = stream->peer()](auto& one) { return one->stream->peer() == peer; };
    const bool too_many = std::count_if(_pending.begin(), _pending.end(), is_same) >= MAX_PENDING_OF_ONE;
    // The oldest connection without a login goes, so that silent ones can't keep players out
    if (too_many || _pending.size() >= MAX_PENDING) {
        const auto oldest = too_many ? std::find_if(_pending.begin(), _pending.end(), is_same) : _pending.begin();
        (*oldest)->stream->cut();
        _pending.erase(oldest);
    }
    const auto client = std::make_shared<Client>(Client{.stream = std::move(stream)});
    client->k1 = _random.range(1, Protocol::SCRAMBLE_SPAN - 1);
    client->send(fmt("hs %d", client->k1));
    client->flush();
    _pending.push_back(client);
}
void NetServer::_read_pending(const std::shared_ptr<Client>& client) {
    const bool open = client->read();
    for (std::string line; client->next(line);) {
        if (line.starts_with("hs ")) client->key = Protocol::agree_key(client->k1, Protocol::first_int(line.substr(3)));
        else if (line.starts_with("login")) return _log_in(client, Protocol::rest_after_int(line));
    }
    if (!open || client->frames.oversized() || client->frames.waiting() > MAX_PENDING_BYTES
        || now_ms() - client->since > HANDSHAKE_MS)
        std::erase(_pending, client);
}

void NetServer::_log_in(const std::shared_ptr<Client>& client, std::string_view args) {   // nick, team, version
    std::erase(_pending, client);
    const Words words(args);
    const std::string wanted = name_of(words[0], MAX_NICK);
    int slot = 1;
    while (_clients.contains(slot)) ++slot;
    if (wanted.empty() || slot > MAX_PLAYERS) {
        client->send(wanted.empty() ? "err Bad login" : "err Server is full!");
        client->flush();
        return client->stream->close();
    }
    client->nick = wanted;
    for (int number = 2; _find_partner(0, client->nick); ++number) {
        const std::string suffix = std::to_string(number);
        client->nick = wanted.substr(0, MAX_NICK - suffix.size()) + suffix;
    }
    client->team = words[1] == "(null)" ? "" : name_of(words[1], MAX_TEAM);
    client->waits = _playing;
    if (const auto before = _allowances.find(slot); before != _allowances.end()) client->allowed = before->second;
    _clients[slot] = client;

    client->send(fmt("playernum %d", slot));
    _broadcast(fmt("user %d %s %s", slot, client->nick, client->team), slot);
    client->send(fmt("percent %s %s", PIECE_WEIGHTS,
        _specials == "pure" ? "0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0"
                            : SPECIAL_WEIGHTS + std::string(_specials == "classic" ? " 0 0 0 0" : " 10 10 8 8")));
    client->send("winlist ");
    for (auto& [seat, player] : _clients) client->send(fmt("user %d %s %s", seat, player->nick, player->team));
    client->send("srvcaps builtin");
    if (_playing) client->send("ingame");
    log_line.emit(tr("%s joined as player %d.", client->nick, slot), true);
}

// ---- players

void NetServer::_read_client(int slot) {
    const auto client = _clients[slot];
    const bool open = client->read();
    const int64_t until = now_us() + READ_BUDGET_US;
    const auto here = [&] { return _clients.contains(slot) && _clients[slot] == client; };
    for (std::string line; here() && (!open || now_us() <= until) && client->may_speak() && client->next(line);)
        _handle_line(slot, line);
    if (here() && (!open || client->frames.oversized() || client->frames.waiting() > MAX_WAITING)) _drop(slot);
}

void NetServer::_handle_line(int slot, const std::string& line) {
    const size_t blank = std::min(line.find(' '), line.size());
    const std::string_view keyword = std::string_view(line).substr(0, blank),
                           args = std::string_view(line).substr(std::min(blank + 1, line.size()));
    const auto is = [&](auto... words) { return ((keyword == words) || ...); };
    Client& client = *_clients[slot];

    // The line names its sender's seat; one that names another seat is dropped.
    const Words words(args);
    if (is("pline", "pact", "gmsg", "gact", "al", "fd", "lvl", "team") && words.number(0) != slot) return;
    if (is("playerlost") && words.size() > 0 && words.number(0) != slot) return;
    if (is("sb") && (Words::as_int(words[1]) ? words.number(1) : words.number(2)) != slot) return;

    if (is("pline", "pact", "gmsg", "gact")) {
        const std::string_view text = Protocol::rest_after_int(args);
        if (holds_server_tag(text)) return;
        if (const std::string command = trim(plain_text(text)); keyword == "pline" && command.starts_with('/'))
            return _handle_command(slot, command);
        if (Protocol::holds_password(text)) return;
        _broadcast(line, slot);
    } else if (is("sb", "al", "pd", "fd", "lvl")) _broadcast(line, slot);
    else if (is("team")) {
        client.team = name_of(Protocol::rest_after_int(args), MAX_TEAM);
        _broadcast(trim(fmt("team %d %s", slot, client.team)), slot);
    } else if (is("privmsg", "privact")) _handle_private(slot, keyword, args);
    else if (is("pause", "unpause")) {
        _paused_by = keyword == "pause" ? slot : 0;
        _broadcast(std::string(keyword), slot);
    } else if (is("playerlost")) {
        client.lost = true;
        // To the loser, too: when two players fall at once, this tells who was first
        _broadcast(fmt("playerlost %d", slot));
        _check_endgame();
    } else if (is("startgame")) _start_game();
    else if (is("endgame")) _end_game();
    else if (is("leave")) _drop(slot);
}

// Arguments: recipient, perhaps the sender, text
void NetServer::_handle_private(int slot, std::string_view keyword, std::string_view args) {
    const std::string key = lower(_clients[slot]->nick);
    const auto fields = parts(args, ' ', 3);
    const bool named = fields.size() == 3 && lower(fields[1]) == key;
    if (const int to = _find_partner(slot, fields[0]))
        _deliver(slot, to, keyword, named ? fields[2] : Protocol::rest_after_int(args));
}
// "/msg Bob hello", "/r thanks". Other commands are not passed on, because they may hold a password.
void NetServer::_handle_command(int slot, const std::string& line) {
    const PersonCommand kind = person_command(line);
    std::string rest = trim(Protocol::rest_after_int(line)), to;
    if (kind == PersonCommand::answer) to = _clients[slot]->reply_to;
    else if (kind == PersonCommand::message) {
        to = parts(rest, ' ')[0];
        rest = trim(Protocol::rest_after_int(rest));
    } else
        return _clients[slot]->send(
            "pline 0 " + fmt("This host doesn't know %s. It knows /msg and /reply.", lower(parts(line, ' ')[0])));
    const int partner = _find_partner(slot, to);
    if (!partner || rest.empty()) return;
    _deliver(slot, partner, "privmsg", rest);
    _clients[slot]->send(fmt("privmsgself %s %s", _clients[partner]->nick, rest));
}
int NetServer::_find_partner(int slot, std::string_view nick) const {
    for (auto& [seat, client] : _clients)
        if (seat != slot && lower(client->nick) == lower(nick)) return seat;
    return 0;
}
void NetServer::_deliver(int slot, int to, std::string_view keyword, std::string_view text) {
    Client &sender = *_clients[slot], &receiver = *_clients[to];
    if (holds_server_tag(text)) return;
    receiver.send(fmt("%s %s %s %s", keyword, receiver.nick, sender.nick, text));
    receiver.reply_to = sender.nick;
    sender.reply_to = receiver.nick;
}

void NetServer::_broadcast(const std::string& line, int but) {
    for (auto& [slot, client] : _clients)
        if (slot != but) client->send(line);
}

void NetServer::_drop(int slot) {
    const auto found = _clients.find(slot);
    if (found == _clients.end()) return;
    const auto client = found->second;
    _allowances[slot] = client->allowed;
    _clients.erase(found);
    client->stream->close();
    _broadcast(fmt("leave %d", slot));
    if (_paused_by == slot) {
        _paused_by = 0;
        _broadcast("unpause");
    }
    log_line.emit(tr("%s (player %d) left.", client->nick, slot), true);
    _check_endgame();
}
// ---- rounds

void NetServer::_start_game() {
    if (_playing || _clients.empty()) return;
    _playing = true;
    for (auto& [slot, client] : _clients) client->lost = client->waits = false;
    _broadcast(fmt(
        "startgame on 1 2 1 off 1 %d 18 0 0 0 0 0 0 0 0 %d 0 0 %d", int(_specials != "pure"), _piece_delay, int(_srs)));
    log_line.emit(tr("Game started."), false);
}
void NetServer::_end_game() {
    if (!_playing) return;
    _playing = false;
    _broadcast("endgame");
    log_line.emit(tr("Game over."), false);
}
void NetServer::_check_endgame() {   // over when at most one side is left, of those who play
    if (!_playing) return;
    std::map<std::string, bool> sides;   // whether anybody of the side is alive
    int players = 0, alive = 0;
    for (auto& [slot, client] : _clients) {
        if (client->waits) continue;
        ++players;
        alive += !client->lost;
        sides[client->team.empty() ? "p" + std::to_string(slot) : "t" + lower(client->team)] |= !client->lost;
    }
    const auto living = std::count_if(sides.begin(), sides.end(), [](auto& side) { return side.second; });
    if (alive == 0 || (alive <= 1 && players >= 2) || (living <= 1 && sides.size() >= 2)) _end_game();
}
