#include "base/clock.h"
#include "base/encoding.h"
#include "base/format.h"
#include "core/room_name.h"
#include "net/protocol_chat.h"
#include "net/protocol_line.h"
#include "support/game_server_client.h"

using Protocol::parts;
using Protocol::Words;

namespace {

constexpr size_t MOST_HISTORY = 50, MOST_LINES = 100'000;
constexpr int SEATS = 6;

std::string joined(const std::set<std::string>& nicks) {
    std::string all;
    for (auto& nick : nicks) all += (all.empty() ? "" : ",") + nick;
    return all;
}
std::string after_word(const std::string& text) { return trim(Protocol::rest_after_int(text)); }

}

// ---- coming and going

void GameServer::_enter(const ClientPtr& client, const std::string& room, bool watch) {
    if (!_states.contains(room)) _states[room] = std::make_shared<State>();
    client->room = room;
    client->ready = false;
    client->lost = _states[room]->playing;   // who comes late waits
    client->slot = 0;
    std::set<int> taken;
    for (auto& other : _seated(room)) taken.insert(other->slot);
    for (int slot = SEATS; slot >= 1 && !watch; --slot)
        if (!taken.contains(slot)) client->slot = slot;
    _show_room(*client);
    if (client->slot == 0) return;
    if (client->native) _tell(room, fmt("user %d %s %s", client->slot, client->nick, client->team), client.get());
    else _tell(room, fmt("playerjoin %d %s", client->slot, client->nick), client.get());
    if (client->native && rooms[room].versus && !client->fighter.empty())
        _tell(room, fmt("vschar %d %s", client->slot, client->fighter), client.get());
    _send_ready(room);
    _tell_population(room);
}
void GameServer::_leave(const ClientPtr& client, const std::string& to) {
    const std::string room = client->room;
    const int slot = std::exchange(client->slot, 0);
    if (slot > 0 && client->native)
        _tell(room, trim(fmt("leave %d %s", slot, to.empty() ? to : "#" + to)), client.get());
    else if (slot > 0) _tell(room, fmt("playerleave %d", slot), client.get());
    client->room = "\x01";   // nowhere
    _send_ready(room);
    _check_end(room);
    _tell_population(room);
}
void GameServer::_tell_population(const std::string& room) {
    for (auto& client : _clients)
        if (client->native && !client->nick.empty() && !room.empty())
            client->send(fmt("chpop %s %d %d", room, _in(room).size(), int(_states[room]->playing)));
}

void GameServer::_show_room(Client& client) {
    const State& state = *_states[client.room];
    if (!client.native) {
        client.send(fmt(client.fast ? ")#)(!@(*3 %d" : "playernum %d", client.slot));
        for (auto& other : _seated(client.room))
            if (other.get() != &client)
                client.send(fmt("playerjoin %d %s", other->slot, other->nick)),
                    client.send(fmt("team %d %s", other->slot, other->team));
        if (state.playing) client.send("ingame");
        return;
    }
    const Room& room = rooms[client.room];
    if (client.slot > 0) client.send(fmt("playernum %d", client.slot));
    else client.send("spectate 1");
    client.send("mychan " + client.room);
    client.send("chanx " + room.flags);
    client.send("chlad " + room.ladder);
    client.send("chrules " + room.config);
    client.send("topic " + room.topic);
    client.send("pinned " + room.pinned);
    client.send("percent 14 14 14 14 14 13 12 19 12 3 13 3 12 6 11 10 3 8 5 10 10 8 8");
    std::string watching;
    int watchers = 0;
    for (auto& other : _in(client.room)) {
        if (other->slot == 0) {
            watching += " " + other->nick;
            ++watchers;
            continue;
        }
        client.send(fmt("user %d %s %s", other->slot, other->nick, other->team));
        if (other->away) client.send(fmt("away %d 1", other->slot));
    }
    _send_winlist(client);
    _send_ratings(client);
    _tell(client.room, fmt("specs %d%s", watchers, watching));
    if (room.versus) {
        for (const std::string line :
            {"vsmode 1", room.pairs ? "vslobby 1" : "vslobby 0", "vstauntok", "vschalok", "vscaps costume"})
            client.send(line);
        for (auto& other : _seated(client.room))
            if (!other->fighter.empty()) client.send(fmt("vschar %d %s", other->slot, other->fighter));
    }
    for (auto& line : room.lines) client.send(line);
    if (!state.playing) return;
    client.send("ingame");
    if (state.round > 0) client.send(_standing(client.room));
    for (auto& other : _seated(client.room))
        client.send(Protocol::encode_field_full_zelvarin(other->slot, other->field));
}

// ---- lines of who is logged in

void GameServer::_handle(const ClientPtr& client, const std::string& line) {
    if (client->lines.size() >= MOST_LINES) client->lines.clear();   // no test takes them
    client->lines.push_back(line);
    if (on_line(client->nick, line)) return;
    const Said said(line);
    const std::string room = client->room;

    if (said.is("pline", "pact", "plineact")) return _chat(client, said);
    if (said.is("gmsg", "gact")) return _tell(room, line);
    if (said.is("privmsg", "privact"))
        return _private(*client, std::string(said.words[0]), std::string(Protocol::rest_after_int(said.text)),
            said.is("privact"), false);
    if (said.is("typing")) return _tell(room, fmt("typing %d", client->slot), client.get());
    if (said.is("awayok", "mwaitok", "vschalok")) return client->send(line);
    if (said.is("histreq")) return _send_history(*client);
    if (said.is("histreact"))
        return _react(*client, said.words.number(0), said.words.number(1), said.words.number(2) == 1);
    if (said.is("whoisq")) return _tell_who(*client, trim(said.args));
    if (said.is("team")) {
        client->team = trim(said.text);
        return _tell(room, line, client.get());
    }
    if (said.is("specreq")) {
        if ((said.words.number(0) == 1) == (client->slot == 0)) return;
        const bool watch = client->slot > 0;
        if (watch) _leave(client);
        else client->send("spectate 0");
        return _enter(client, room, watch);
    }
    if (said.keyword.starts_with("vs")) return _fight(client, said);
    _play(client, said);
}

void GameServer::_chat(const ClientPtr& client, const Said& said) {
    const bool line = said.is("pline");
    if (line && trim(said.text).starts_with('/')) return _command(client, trim(said.text));
    if (line)
        if (const auto flair = Protocol::find_flair(said.text)) client->avatar = flair->avatar;
    if (line && client->native
        && (said.text.find(Protocol::ESCAPE) == said.text.npos || Protocol::find_sticker_idx(said.text) >= 0)) {
        State& state = *_states[client->room];
        state.history.push_back({state.next_id++, int64_t(unix_time()), client->nick, said.text, client->avatar});
        if (state.history.size() > MOST_HISTORY) state.history.erase(state.history.begin());
    }
    _tell(client->room,
        client->slot > 0 ? said.line : fmt("%s %s %s", line ? "specpline" : "specpact", client->nick, said.text),
        client.get());
}

void GameServer::_command(const ClientPtr& client, const std::string& text) {
    const std::string verb = lower(parts(text, ' ')[0]), rest = after_word(text), word(parts(rest, ' ')[0]);
    if (verb == "/join" && !rest.empty()) {
        const auto known = std::find_if(
            rooms.begin(), rooms.end(), [&word](auto& room) { return room_key(room.first) == room_key(word); });
        const std::string to = known == rooms.end() ? room_key(word) : known->first;
        if (to == client->room || to.empty()) return;
        // A new seat empties the client's table. A spectator gets none, so the others leave his table one by one
        for (auto& other : _seated(client->room))
            if (other != client) client->send(fmt("leave %d", other->slot));
        _leave(client, to);
        _enter(client, to);
    } else if (verb == "/watch" && rooms.contains(room_key(word))) {
        _leave(client, room_key(word));
        _enter(client, room_key(word), true);
    } else if (verb == "/msg") _private(*client, word, after_word(rest), false, true);
    else if (verb == "/reply" || verb == "/r") _private(*client, client->partner, rest, false, true);
    else if (verb == "/away" || verb == "/back") {
        client->away = verb == "/away";
        _tell(client->room, trim(fmt("away %d %d %s", client->slot, int(client->away), rest)));
    } else if (verb == "/topic" || verb == "/pin" || verb == "/unpin") {
        const bool topic = verb == "/topic";
        (topic ? rooms[client->room].topic : rooms[client->room].pinned) = rest;
        _tell(client->room, (topic ? "topic " : "pinned ") + rest);
    } else if (verb == "/motd") _send_motd(*client);
    else if (verb == "/who" || verb == "/list") {
        std::string names;
        for (auto& other : _in(client->room)) names += " " + other->nick;
        client->server_says(fmt("#%s:%s", client->room, names));
    } else if (verb == "/register" && !rest.empty()) {
        const bool taken = !passwords.emplace(lower(client->nick), rest).second;
        client->server_says(taken ? "This name is registered" : Protocol::tag(Protocol::IDENT_PREFIX, "0"));
    } else if (verb == "/identify") {
        const auto known = passwords.find(lower(client->nick));
        const bool right = known != passwords.end() && known->second == rest;
        if (!right) client->server_says("Wrong password");
        if (known != passwords.end()) client->server_says(Protocol::tag(Protocol::IDENT_PREFIX, right ? "0" : "1"));
    } else if (verb == "/poll" || verb == "/vote" || verb == "/pollend") _handle_poll(*client, verb, rest);
    else client->server_says("Unknown command " + verb);
}

// "/poll Tea? | yes | no"
void GameServer::_handle_poll(const Client& client, const std::string& verb, const std::string& rest) {
    State::Poll& poll = _states[client.room]->poll;
    if (verb == "/poll") {
        std::vector<std::string> texts = split(rest, '|');
        for (std::string& text : texts) text = trim(text);
        poll = {
            .id = poll.id + 1, .by = client.nick, .question = texts[0], .options = {texts.begin() + 1, texts.end()}};
    } else if (!poll.open || poll.id == 0) return;
    else if (verb == "/vote") poll.votes[client.nick] = Words::to_int(rest);
    else poll.open = false;
    for (auto& one : _in(client.room)) _send_poll(*one);
}
void GameServer::_send_poll(Client& client) {
    const State::Poll& poll = _states[client.room]->poll;
    List options, counts;
    for (size_t i = 0; i < poll.options.size(); ++i) {
        options.push_back(poll.options[i]);
        counts.push_back(
            std::count_if(poll.votes.begin(), poll.votes.end(), [&](auto& vote) { return vote.second == int(i) + 1; }));
    }
    const auto mine = poll.votes.find(client.nick);
    const Map state{{"id", poll.id}, {"by", poll.by}, {"q", poll.question}, {"opts", options}, {"counts", counts},
        {"open", poll.open}, {"mine", mine == poll.votes.end() ? -1 : mine->second - 1}};
    client.send("pollst " + to_base64(to_json(state)));
}

void GameServer::_private(Client& from, const std::string& to, const std::string& text, bool action, bool by_command) {
    const auto partner = _find(to);
    if (!partner) return from.send("pmoff " + to);
    if (from.partner != partner->nick) {   // both learn each other's looks
        from.send(fmt("pmflair %s %d 0", partner->nick, partner->avatar));
        partner->send(fmt("pmflair %s %d 0", from.nick, from.avatar));
    }
    partner->send(fmt("%s %s %s %s", action ? "privact" : "privmsg", partner->nick, from.nick, text));
    // A client shows its own line itself
    if (by_command) from.send(fmt("%s %s %s", action ? "privactself" : "privmsgself", partner->nick, text));
    partner->partner = from.nick;
    from.partner = partner->nick;
}
void GameServer::_send_history(Client& client) {
    const State& state = *_states[client.room];
    client.send(fmt("histbegin %d", state.history.size()));
    for (auto& message : state.history) {
        client.send(fmt("histmsg %d %d - %s %s %d", message.id, message.at, to_base64(message.nick),
            to_base64(message.text), message.avatar));
        for (auto& [emoji, who] : message.reactions)
            client.send(fmt("histrx %d %d %s", message.id, emoji, to_base64(joined(who))));
    }
    if (state.poll.id > 0) _send_poll(client);
    client.send("histend");
}
void GameServer::_react(const Client& client, int id, int emoji, bool on) {
    for (auto& message : _states[client.room]->history) {
        if (message.id != id) continue;
        auto& who = message.reactions[emoji];
        if (on) who.insert(client.nick);
        else who.erase(client.nick);
        _tell(client.room, fmt("histrset %d %d %s", id, emoji, to_base64(joined(who))));
    }
}

// ---- what is known of players

void GameServer::_tell_who(Client& client, const std::string& nick) {
    const auto who = _find(nick);
    if (!who) return client.send("whoisr " + nick);
    std::string answer = fmt("whoisr %s\x1f"
                             "chan=#%s\x1f"
                             "away=%d\x1fidle=90\x1fping=24\x1freg=%d",
        who->nick, who->room, int(who->away), int(passwords.contains(lower(nick))));
    if (const auto profile = profiles.find(lower(nick)); profile != profiles.end()) {
        const Map &known = profile->second, &rating = known["rating"].map();
        for (const char* key : {"games", "wins", "winpct", "ppm", "apm", "tetpct", "yield", "down"})
            answer += fmt("\x1f%s=%s", key, known[key].text());
        answer +=
            fmt("\x1frating=%d|%s|%d|1", rating["rating"].integer(), rating["tier"].text(), rating["games"].integer());
    }
    client.send(answer);
}
void GameServer::_send_ratings(Client& client) {
    if (!client.native) return;
    static const std::vector<std::string> TIERS = {"Bronze", "Silver", "Gold", "Platinum", "Diamond", "Master"};
    for (auto& other : _seated(client.room)) {
        const auto profile = profiles.find(lower(other->nick));
        if (profile == profiles.end()) continue;
        const Map& rating = profile->second["rating"].map();
        const std::string tier = rating["tier"].text();
        client.send(fmt("pline %d %s", other->slot,
            Protocol::tag(Protocol::RATING_PIP_PREFIX,
                fmt("%d|1", std::find(TIERS.begin(), TIERS.end(), tier) - TIERS.begin()))));
        if (other.get() != &client) continue;
        client.server_says(Protocol::tag(Protocol::RATING_VAL_PREFIX,
            fmt("%d|%d|1|%d|%s|20|", rating["rating"].integer(), rating["rd"].integer(80), client.rated, tier)));
        std::string ladders;
        for (const Value& ladder : profile->second["ladders"].list())
            ladders += fmt(" %s|%d|%d|%d|%d", ladder["ladder"].text(), ladder["rating"].integer(),
                ladder["rd"].integer(), ladder["games"].integer(), client.rated);
        client.send("mylad" + ladders);
    }
}
