#include "base/format.h"
#include "net/protocol_chat.h"
#include "net/protocol_line.h"
#include "support/game_server_client.h"

using Protocol::parts;
using Protocol::Words;

namespace {

constexpr size_t MOST_UNREAD = 16 << 20;   // bytes for a client that doesn't read

// The login of the TetriNET family hides its text behind an address that only the client knows. Its first word
// is known, and that gives the key away.
std::string read_login(const std::string& hex) {
    std::string bytes;
    for (size_t i = 0; i + 1 < hex.size(); i += 2) {
        const auto digit = [](char c) {
            return c >= 'A' && c <= 'F' ? c - 'A' + 10 : c >= '0' && c <= '9' ? c - '0' : 0;
        };
        bytes += char(digit(hex[i]) * 16 + digit(hex[i + 1]));
    }
    const auto at = [&](size_t i) { return int(uint8_t(bytes[i])); };
    for (const std::string word : {"tetrisstart ", "tetrifaster "}) {
        if (bytes.size() < word.size() + 1) return {};
        std::string key;
        for (size_t i = 0; i < word.size(); ++i) key += char(at(i + 1) ^ (at(i) + word[i]) % 255);
        size_t length = 1;   // length of the shortest part that repeats
        while (length < key.size() && key.substr(length) != key.substr(0, key.size() - length)) ++length;
        if (length == key.size()) continue;
        std::string text;
        for (size_t i = 0; i + 1 < bytes.size(); ++i) text += char(((at(i + 1) ^ key[i % length]) - at(i) + 510) % 255);
        if (text.starts_with(word)) return text;
    }
    return {};
}

}

GameServer::GameServer(int native_port, int tetrinet_port) {
    rooms["lobby"] = {.desc = "For everybody", .pri = 10, .featured = true};
    rooms["duel"] = {.desc = "One against one",
        .pri = 5,
        .rules = "classic srs",
        .config = "on 1 2 1 off 1 1 18 0 0 0 0 0 0 0 0 0 0 0 1",
        .ladder = "duel|Duel"};
    rooms["pugilox"] = {.desc = "Fighting matches", .pri = 4, .rules = "versus", .versus = true, .featured = true};
    _native.listen(native_port, "127.0.0.1");
    _tetrinet.listen(tetrinet_port, "127.0.0.1");
    _poll = each_poll(this, [this] { _pump(); });
}
GameServer::~GameServer() = default;

// ---- connections

void GameServer::_pump() {
    _accept(_native, true);
    _accept(_tetrinet, false);
    const auto clients = _clients;
    for (const auto& client : clients) _read(client);
    for (const auto& client : clients)
        if (client->gone && !client->nick.empty()) _leave(client);
    std::erase_if(_clients, [](const ClientPtr& client) { return client->gone; });
}
void GameServer::_accept(Listener& listener, bool native) {
    while (auto stream = listener.accept()) {
        const auto client = std::make_shared<Client>(Client{.stream = std::move(stream), .native = native});
        client->k1 = _random.range(1, Protocol::SCRAMBLE_SPAN - 1);
        if (native && !silent) client->send(fmt("hs %d", client->k1));
        _clients.push_back(client);
    }
}

void GameServer::_read(const ClientPtr& client) {
    if (!client->stream) return;
    client->gone |= client->stream->poll() != Stream::open || client->stream->waiting() > MOST_UNREAD;
    const std::string bytes = client->stream->read();
    if (silent) return;
    // A side question comes as plain text
    const bool asks = client->nick.empty() && !(client->in + bytes).starts_with('\xff');
    if (!client->native || asks) client->in += bytes;
    else client->frames.add(bytes);

    if (const size_t end = client->in.find('\n'); client->nick.empty() && end != std::string::npos)
        return _answer(client, trim(client->in.substr(0, end)));
    std::vector<std::string> lines;
    for (std::string body; client->native && !client->gone && client->frames.next(body);) {
        const std::string line = trim(client->key ? Protocol::sencrypt(-client->key, body) : body);
        if (!client->nick.empty()) _handle(client, line);
        else if (line.starts_with("hs "))
            client->key = Protocol::agree_key(client->k1, Protocol::first_int(line.substr(3)));
        else if (const Words words(line); words[0] == "login")
            _log_in(client, std::string(words[1]), words[2] == "(null)" ? "" : std::string(words[2]));
    }
    for (size_t end; !client->native && !client->gone && (end = client->in.find('\xff')) != std::string::npos;) {
        const std::string line = to_utf8(client->in.substr(0, end));
        client->in.erase(0, end + 1);
        if (!client->nick.empty()) {
            _handle(client, line);
            continue;
        }
        const std::string login = read_login(line);
        client->fast = login.starts_with("tetrifaster ");
        if (login.ends_with(" 1.13")) _log_in(client, login.substr(12, login.size() - 17), "");
        else client->gone = true;
    }
}

void GameServer::_log_in(const ClientPtr& client, std::string nick, const std::string& team) {
    if (!refusal.empty() || nick.empty() || _find(nick)) {
        client->send((client->native ? "err " : "noconnecting ") + (refusal.empty() ? "That name is taken" : refusal));
        client->stream->close();
        client->gone = true;
        return;
    }
    client->nick = std::move(nick);
    client->team = team;
    if (!client->native) return _enter(client, "");   // one room without a name
    _enter(client, "lobby");
    _send_motd(*client);
    _send_account(*client);
    for (auto& line : login_lines) client->send(line);
}
void GameServer::_send_motd(Client& client) {
    if (motd.empty()) return;
    client.server_says(Protocol::tag(Protocol::MOTD_PREFIX, "0"));
    for (auto& line : motd) client.server_says(line);
    client.server_says(Protocol::tag(Protocol::MOTD_PREFIX, "1"));
}
void GameServer::_send_account(Client& client) {
    const std::string key = lower(client.nick);
    if (passwords.contains(key)) client.server_says(Protocol::tag(Protocol::IDENT_PREFIX, "1"));
    if (const auto earned = achievements.find(key); earned != achievements.end()) {
        std::string ids;
        for (auto& id : earned->second) {
            ids += " " + id;
            client.send(fmt("achvpct %s 12", id));
        }
        client.send("myachv" + ids);
    }
    const auto profile = profiles.find(key);
    if (profile == profiles.end()) return;
    std::string history;
    for (auto& [ladder, points] : profile->second["history"].map()) {
        history += " " + ladder + "|";
        for (const Value& point : points.list())
            if (point.list().size() > 1) history += point.list()[1].text() + ",";
    }
    client.send("myhist" + history);
}

std::vector<GameServer::ClientPtr> GameServer::_in(const std::string& room) const {
    std::vector<ClientPtr> found = _seated(room);
    for (auto& client : _clients)
        if (!client->nick.empty() && client->room == room && client->slot == 0) found.push_back(client);
    return found;
}
std::vector<GameServer::ClientPtr> GameServer::_seated(const std::string& room) const {
    std::vector<ClientPtr> found;
    for (auto& client : _clients)
        if (client->slot > 0 && client->room == room) found.push_back(client);
    std::sort(found.begin(), found.end(), [](auto& a, auto& b) { return a->slot < b->slot; });
    return found;
}
void GameServer::_tell(const std::string& room, const std::string& line, const Client* but) {
    for (auto& client : _in(room))
        if (client.get() != but) client->send(line);
}

// ---- players without a game of their own

void GameServer::join(const std::string& nick, const std::string& room, const std::string& team) {
    const auto client =
        std::make_shared<Client>(Client{.stream = nullptr, .native = !room.empty(), .nick = nick, .team = team});
    _clients.push_back(client);
    _enter(client, room);
}
void GameServer::say(const std::string& nick, const std::string& text) { act(nick, "pline $ " + text); }
void GameServer::act(const std::string& nick, const std::string& line) {
    const auto client = _find(nick);
    if (!client) return;
    const size_t seat = line.find('$');
    _handle(
        client, seat == line.npos ? line : line.substr(0, seat) + std::to_string(client->slot) + line.substr(seat + 1));
}

// ---- scripts

GameServer::ClientPtr GameServer::_find(const std::string& nick) const {
    for (auto& client : _clients)
        if (!client->nick.empty() && !client->gone && lower(client->nick) == lower(nick)) return client;
    return nullptr;
}
void GameServer::send(const std::string& nick, const std::string& line) {
    if (const auto client = _find(nick)) client->send(line);
}
void GameServer::send_all(const std::string& line) {
    for (auto& client : _clients)
        if (!client->nick.empty()) client->send(line);
}
std::vector<std::string> GameServer::take_lines(const std::string& nick) {
    const auto client = _find(nick);
    return client ? std::exchange(client->lines, {}) : std::vector<std::string>();
}
std::vector<std::string> GameServer::nicks() const {
    std::vector<std::string> all;
    for (auto& client : _clients)
        if (!client->nick.empty()) all.push_back(client->nick);
    return all;
}
void GameServer::drop(const std::string& nick) {
    const auto client = _find(nick);
    if (!client) return;
    if (client->stream) client->stream->close();
    client->gone = true;
}
void GameServer::kick(const std::string& nick, const std::string& reason) {
    send(nick, "err " + reason);
    drop(nick);
}
void GameServer::add_profile(const std::string& nick, int rating) {
    const std::string tier = rating < 1200 ? "Bronze" : rating < 1400 ? "Silver" : rating < 1600 ? "Gold" : "Platinum";
    const List curve{List{1, rating - 40}, List{2, rating - 15}, List{3, rating}};
    profiles[lower(nick)] = {{"found", true}, {"nick", nick}, {"banner", 0}, {"games", 120}, {"wins", 48},
        {"winpct", 40}, {"ppm", 62.5}, {"apm", 31.2}, {"tetpct", 18}, {"yield", 84}, {"down", 35}, {"cleared", 3900},
        {"tetris", 210}, {"server", "Test server"},
        {"rating", Map{{"rating", rating}, {"rd", 60}, {"tier", tier}, {"games", 80}}},
        {"ladders",
            List{Map{{"ladder", "duel"}, {"name", "Duel"}, {"rating", rating + 30}, {"rd", 70}, {"games", 30}}}},
        {"history", Map{{"all", curve}, {"duel", curve}}}, {"achv", List{"first_win", "veteran"}}};
}
void GameServer::earn(const std::string& nick, const std::string& achievement) {
    achievements[lower(nick)].push_back(achievement);
    send(nick, "achv " + achievement);
}

// ---- side questions: a line of plain text, an answer that ends with "+OK"

void GameServer::_answer(const ClientPtr& client, const std::string& question) {
    const auto scripted = answers.find(question);
    client->stream->write(scripted != answers.end() ? scripted->second : _own_answer(question));
    client->stream->close();
    client->gone = true;
}
std::string GameServer::_own_answer(const std::string& question) const {
    const Words words(question);
    std::string text;
    if (question == "query") {
        text = "players:";
        for (auto& client : _clients)
            if (!client->nick.empty()) text += " " + client->nick + "@#" + client->room;
        return text + "\n";
    }
    std::map<std::string, int> people;
    for (auto& client : _clients)
        if (!client->nick.empty()) ++people[client->room];
    for (auto& [name, room] : rooms) {
        const auto state = _states.find(name);
        if (question == "listchan")
            text += fmt("\"#%s\" \"%s\" %d 6 %d %d\n", name, room.desc, people[name], room.pri,
                int(state != _states.end() && state->second->playing));
        if (question == "listrules") text += fmt("\"#%s\" %s\n", name, room.rules);
        if (question == "featured" && room.featured)
            text += fmt("feat %d %s %s %s\x1f%s\nfeatx %s %s\n", room.pri, room.versus ? "fight" : "plain", name,
                upper(name), room.desc, name, room.rules);
    }
    if (words[0] == "profile") {
        const auto profile = profiles.find(lower(words[1]));
        text = to_json(profile == profiles.end() ? Map{{"found", false}} : profile->second) + "\n";
    }
    if (words[0] == "ladder") {
        List rows, boards{Map{{"id", ""}, {"name", "Overall"}}, Map{{"id", "duel"}, {"name", "Duel"}}};
        for (auto& [nick, profile] : profiles)
            rows.push_back(Map{{"nick", profile["nick"]}, {"tier", profile["rating"]["tier"]},
                {"rating", profile["rating"]["rating"]}, {"games", profile["rating"]["games"]}});
        std::sort(
            rows.begin(), rows.end(), [](auto& a, auto& b) { return a["rating"].integer() > b["rating"].integer(); });
        text = to_json(Map{{"ladder", rows}, {"boards", boards}}) + "\n";
    }
    return text + "+OK\n";
}
