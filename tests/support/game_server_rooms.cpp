#include "base/clock.h"
#include "base/encoding.h"
#include "base/text.h"
#include "support/game_server_client.h"

using Protocol::parts;
using Protocol::Words;

namespace {

constexpr size_t MOST_HISTORY = 50;
constexpr int SEATS = 6;

// Of fighting matches
constexpr int HEALTH = 100, KD_DMG = 40, SUPER_DMG = 20, CHIP_PER_LINE = 2, TAUNT_HEAL = 5, TAUNT_MS = 1800, ROUNDS = 2, BREAK_MS = 4000;
constexpr int COMBO_BONUS[] = {0, 2, 3, 4};
struct Super { const char *fighter, *kind; int ms; bool own; };
constexpr Super SUPERS[] = {{"jolt", "overclock", 8000, false}, {"anvil", "deadweight", 10000, false}, {"vex", "mirror", 10000, false}, {"kite", "crosswind", 8000, false},
    {"bulwark", "riposte", 10000, true}, {"havoc", "clothesline", 10000, false}, {"lynx", "pounce", 10000, false}, {"dread", "brimstone", 10000, false}};

std::string after_word(const std::string& text) { return trim(Protocol::rest_after_int(text)); }

}

// ---- coming and going

void GameServer::_enter(const ClientPtr& client, const std::string& room, bool watch) {
    if (!_states.contains(room)) _states[room] = std::make_shared<State>();
    client->room = room;
    client->ready = client->lost = false;
    client->slot = 0;
    std::set<int> taken;
    for (auto& other : _seated(room)) taken.insert(other->slot);
    for (int slot = SEATS; slot >= 1 && !watch; --slot)
        if (!taken.contains(slot)) client->slot = slot;
    _show_room(*client);
    if (client->slot == 0) return;
    if (client->native) _tell(room, fmt("user %d %s %s", client->slot, client->nick, client->team), client.get());
    else _tell(room, fmt("playerjoin %d %s", client->slot, client->nick), client.get());
    _send_ready(room);
}
void GameServer::_leave(const ClientPtr& client, const std::string& to) {
    const std::string room = client->room;
    const int slot = std::exchange(client->slot, 0);
    if (slot > 0 && client->native) _tell(room, trim(fmt("leave %d %s", slot, to.empty() ? to : "#" + to)), client.get());
    else if (slot > 0) _tell(room, fmt("playerleave %d", slot), client.get());
    client->room = "\x01";                             // nowhere
    _send_ready(room);
    _check_end(room);
}

void GameServer::_show_room(Client& client) {
    const State& state = *_states[client.room];
    if (!client.native) {
        client.send(fmt(client.fast ? ")#)(!@(*3 %d" : "playernum %d", client.slot));
        for (auto& other : _seated(client.room))
            if (other.get() != &client) client.send(fmt("playerjoin %d %s", other->slot, other->nick)), client.send(fmt("team %d %s", other->slot, other->team));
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
        if (const auto profile = profiles.find(lower(other->nick)); profile != profiles.end()) {
            const Map& known = profile->second;
            client.send(fmt("pline %d %s", other->slot, Protocol::tag(Protocol::RATING_PIP_PREFIX, fmt("%d|1", known["tier"].integer()))));
            if (other.get() == &client) client.server_says(Protocol::tag(Protocol::RATING_VAL_PREFIX, fmt("%d|%d|1|0|%d|50", known["rating"].integer(1500), known["rd"].integer(80), known["tier"].integer())));
        }
    }
    _tell(client.room, fmt("specs %d%s", watchers, watching));
    if (room.versus) {
        for (const char* line : {"vsmode 1", "vslobby 0", "vstauntok", "vschalok", "vscaps costume"}) client.send(line);
        for (auto& other : _seated(client.room))
            if (!other->fighter.empty()) client.send(fmt("vschar %d %s", other->slot, other->fighter));
    }
    for (auto& line : room.lines) client.send(line);
    if (!state.playing) return;
    client.send("ingame");
    for (auto& other : _seated(client.room)) client.send(Protocol::encode_field_full_zelvarin(other->slot, other->field));
}

// ---- lines of who is logged in

void GameServer::_handle(const ClientPtr& client, const std::string& line) {
    client->lines.push_back(line);
    if (on_line(client->nick, line)) return;
    const std::string keyword(parts(line, ' ')[0]), args(line.substr(std::min(keyword.size() + 1, line.size()))), text(Protocol::rest_after_int(args));
    const Words words(args);
    const auto is = [&](auto... names) { return ((keyword == names) || ...); };
    const std::string room = client->room;
    State& state = *_states[room];

    if (is("pline") && trim(text).starts_with('/')) return _command(client, trim(text));
    if (is("pline") && text.find(Protocol::ESCAPE) == text.npos && client->native) {
        state.history.push_back({state.next_id++, client->slot, client->nick, text});
        if (state.history.size() > MOST_HISTORY) state.history.erase(state.history.begin());
    }
    if (is("pline", "pact", "plineact") && client->slot == 0) return _tell(room, fmt("%s %s %s", keyword == "pline" ? "specpline" : "specpact", client->nick, text), client.get());
    if (is("pline", "pact", "plineact", "sb", "al", "lvl", "gb")) return _tell(room, line, client.get());
    if (is("gmsg", "gact")) return _tell(room, line);
    if (is("f", "fd")) {
        if (client->native) Protocol::decode_field_zelvarin(client->field, text);
        return _tell(room, line, client.get());
    }
    if (is("team")) {
        client->team = trim(text);
        return _tell(room, line, client.get());
    }
    if (is("playerlost")) {
        client->lost = true;
        _tell(room, line, client.get());
        return _check_end(room);
    }
    if (is("pause", "unpause")) return _tell(room, keyword, client.get());
    if (is("startgame") && (client->native || words.number(0) == 1)) return _start(room);
    if (is("endgame") || is("startgame")) return _end(room, 0);
    if (is("ready")) {
        client->ready = words.number(0) == 1;
        _send_ready(room);
        const auto seated = _seated(room);
        if (seated.size() >= 2 && std::all_of(seated.begin(), seated.end(), [](auto& one) { return one->ready; })) _start(room);
        return;
    }
    if (is("specreq")) {
        if ((words.number(0) == 1) == (client->slot == 0)) return;
        const bool watch = client->slot > 0;
        if (watch) _leave(client);
        else client->send("spectate 0");
        return _enter(client, room, watch);
    }
    if (is("privmsg", "privact")) return _private(*client, std::string(words[0]), std::string(Protocol::rest_after_int(text)), is("privact"));
    if (is("typing")) return _tell(room, fmt("typing %d", client->slot), client.get());
    if (is("awayok")) return client->send("awayok");
    if (is("mwaitok")) return client->send("mwaitok");
    if (is("vschalok")) return client->send("vschalok");
    if (is("histreq")) return _send_history(*client);
    if (is("histreact")) {                             // id, emoji, on
        for (auto& message : state.history) {
            if (message.id != words.number(0)) continue;
            auto& who = message.reactions[words.number(1)];
            if (words.number(2)) who.insert(client->nick);
            else who.erase(client->nick);
            std::string nicks;
            for (auto& nick : who) nicks += (nicks.empty() ? "" : ",") + nick;
            _tell(room, fmt("histrset %d %d %s", message.id, words.number(1), to_base64(nicks)));
        }
        return;
    }
    if (is("whoisq")) {
        const auto who = _find(trim(args));
        return client->send(who ? fmt("whoisr %s\x1froom=%s\x1fteam=%s", who->nick, who->room, who->team) : "whoisr " + trim(args));
    }
    if (is("vschal")) return send(trim(args), "vschal " + client->nick);
    if (is("vschalyes", "vschalno")) return send(std::string(words[0]), fmt("vschalr %s %s", client->nick, is("vschalyes") ? "yes" : "no"));
    if (keyword.starts_with("vs")) _fight(client, keyword, words.number(0));
    if (is("vschar", "vscostume") && words.size() > 0) {
        if (is("vschar")) client->fighter = lower(words[0]);
        _tell(room, fmt("%s %d %s", keyword, client->slot, args));
    }
    if (is("vsarena") && words[0] != "-") _tell(room, "vsarena " + args);
    if (is("vsmeter", "vstitle")) _tell(room, fmt("%s %d %s", keyword, client->slot, args), client.get());
}

void GameServer::_command(const ClientPtr& client, const std::string& text) {
    const std::string verb = lower(parts(text, ' ')[0]), rest = after_word(text), word(parts(rest, ' ')[0]);
    State& state = *_states[client->room];
    if (verb == "/join" && !rest.empty()) {
        const std::string to = lower(word.starts_with('#') ? word.substr(1) : word);
        if (to == client->room || to.empty()) return;
        for (auto& other : _seated(client->room))      // who watches gets no new seat, and with it no empty table
            if (other != client) client->send(fmt("leave %d", other->slot));
        _leave(client, to);
        _enter(client, to);
    } else if (verb == "/msg")
        _private(*client, word, after_word(rest), false);
    else if (verb == "/reply" || verb == "/r")
        _private(*client, client->partner, rest, false);
    else if (verb == "/away" || verb == "/back") {
        client->away = verb == "/away";
        _tell(client->room, trim(fmt("away %d %d %s", client->slot, int(client->away), rest)));
    } else if (verb == "/register" && !rest.empty()) {
        passwords[lower(client->nick)] = rest;
        client->server_says(Protocol::tag(Protocol::IDENT_PREFIX, "0"));
    } else if (verb == "/identify") {
        const auto known = passwords.find(lower(client->nick));
        const bool right = known != passwords.end() && known->second == rest;
        client->server_says(right ? Protocol::tag(Protocol::IDENT_PREFIX, "0") : "Wrong password");
    } else if (verb == "/poll" || verb == "/vote") {   // "/poll Tea?|yes|no"
        if (verb == "/poll") {
            state.options = split(rest, '|');
            state.question = state.options[0];
            state.options.erase(state.options.begin());
            state.votes.clear();
        } else
            state.votes[client->nick] = Words::to_int(rest);
        List options, votes;
        for (size_t i = 0; i < state.options.size(); ++i) {
            options.push_back(state.options[i]);
            votes.push_back(std::count_if(state.votes.begin(), state.votes.end(), [&](auto& vote) { return vote.second == int(i) + 1; }));
        }
        _tell(client->room, "pollst " + to_base64(to_json(Map{{"q", state.question}, {"opts", options}, {"votes", votes}})));
    } else
        client->server_says("Unknown command " + verb);
}

void GameServer::_private(Client& from, const std::string& to, const std::string& text, bool action) {
    const auto partner = _find(to);
    if (!partner) return from.send("pmoff " + to);
    partner->send(fmt("%s %s %s %s", action ? "privact" : "privmsg", partner->nick, from.nick, text));
    from.send(fmt("%s %s %s", action ? "privactself" : "privmsgself", partner->nick, text));
    partner->partner = from.nick;
    from.partner = partner->nick;
}
void GameServer::_send_history(Client& client) {
    const auto& history = _states[client.room]->history;
    client.send(fmt("histbegin %d", history.size()));
    for (auto& message : history) client.send(fmt("histmsg %d %d - %s %s 0", message.id, int64_t(unix_time()), to_base64(message.nick), to_base64(message.text)));
    client.send("histend");
}

// ---- rounds

void GameServer::_send_ready(const std::string& room) {
    const auto seated = _seated(room);
    std::string flags;
    for (auto& one : seated) flags += fmt("%s%d:%d", flags.empty() ? "" : ",", one->slot, int(one->ready));
    for (auto& client : _in(room))
        if (client->native) client->send(trim(fmt("rdy %d %d %s", std::max<size_t>(seated.size(), 2), seated.size(), flags)));
}
void GameServer::_start(const std::string& room) {
    State& state = *_states[room];
    const auto seated = _seated(room);
    if (state.playing || seated.empty()) return;
    state.playing = true;
    for (auto& client : seated) client->lost = client->ready = false, client->field = {};
    for (auto& client : _in(room)) {
        const std::string pieces = "1111111111111122222222222222333333333333334444444444444455555555555555666666666666667777777777777777",
                          specials = "1111111111111112222222222222223333333333444444444455555555556666666666777777777788888888889999999999";
        client->send(client->native ? "startgame " + rooms[room].config : fmt("%s 0 1 2 1 1 1 18 %s %s 1 1", client->fast ? "*******" : "newgame", pieces, specials));
    }
    if (!rooms.contains(room) || !rooms[room].versus || seated.size() < 2) return;
    state.round = 1;
    state.pause = false;
    for (auto* numbers : {&state.health, &state.wins, &state.combo, &state.dealt, &state.supers, &state.knockdowns}) numbers->clear();
    for (size_t i = 0; i < 2; ++i) state.health[seated[i]->slot] = HEALTH, state.wins[seated[i]->slot] = 0;
    _send_match(room);
}
void GameServer::_check_end(const std::string& room) {
    const auto state = _states.find(room);
    if (state == _states.end() || !state->second->playing) return;
    std::map<std::string, int> alive;                  // a side and one of its seats
    const auto seated = _seated(room);
    for (auto& client : seated)
        if (!client->lost) alive[client->team.empty() ? fmt("p%d", client->slot) : "t" + lower(client->team)] = client->slot;
    if (alive.empty() || (alive.size() == 1 && (seated.size() > 1 || state->second->round > 0))) _end(room, alive.empty() ? 0 : alive.begin()->second);
}
void GameServer::_end(const std::string& room, int winner) {
    State& state = *_states[room];
    if (!std::exchange(state.playing, false)) return;
    state.round = 0;
    if (winner > 0) _tell(room, fmt("playerwon %d", winner));
    std::string stats, winlist;
    for (auto& client : _seated(room)) {
        stats += fmt("%s%d:40:12:1:6:4:50:400:120:60:30", stats.empty() ? "" : ",", client->slot);
        if (client->slot == winner) _wins[client->team.empty() ? "p" + client->nick : "t" + client->team] += 3;
    }
    for (auto& [name, points] : _wins) winlist += fmt(" %s;%d", name, points);
    for (auto& client : _in(room)) {
        if (client->native) client->send(fmt("gstats %d 0 %s", winner, stats));
        client->send("endgame");
        client->send("winlist" + winlist);
    }
    _send_ready(room);
}

// ---- fighting matches, by the rules of the offline referee

void GameServer::_send_match(const std::string& room) {
    const State& state = *_states[room];
    std::string line = fmt("vs %d", state.round);
    for (auto& [seat, health] : state.health) line += fmt(" %d %d %d", seat, health, state.wins.at(seat));
    _tell(room, line);
}
void GameServer::_hit(const std::string& room, int victim, int amount, const std::string& kind) {
    State& state = *_states[room];
    if (state.pause || state.health[victim] <= 0) return;
    const int attacker = state.health.begin()->first == victim ? state.health.rbegin()->first : state.health.begin()->first;
    const int bonus = COMBO_BONUS[std::min(++state.combo[attacker], 4) - 1];
    state.combo[victim] = 0;
    _tell(room, fmt("vscombo %d %d %d", attacker, state.combo[attacker], bonus));
    state.health[victim] = std::max(0, state.health[victim] - amount - bonus);
    state.dealt[attacker] += amount + bonus;
    _tell(room, fmt("vsev %s %d %d", kind, victim, amount + bonus));
    _send_match(room);
    if (state.health[victim] > 0) return;
    if (++state.wins[attacker] < ROUNDS) {
        _tell(room, fmt("vsround %d %d %d", state.round, attacker, BREAK_MS));
        state.pause = true;
        after_ms(this, BREAK_MS, [this, room] {
            State& next = *_states[room];
            if (next.round == 0 || !next.pause) return;
            next.pause = false;
            ++next.round;
            next.combo.clear();
            for (auto& [seat, health] : next.health) health = HEALTH;
            _send_match(room);
        });
        return;
    }
    std::string stats;
    for (auto& [seat, wins] : state.wins) stats += fmt(" %d:%d:%d:%d:%d", seat, state.dealt[seat], state.supers[seat], state.knockdowns[seat], wins);
    _tell(room, "vsstat" + stats);
    _tell(room, fmt("vsmatch %d", attacker));
    _end(room, attacker);
}
void GameServer::_fight(const ClientPtr& client, const std::string& keyword, int number) {
    const std::string room = client->room;
    State& state = *_states[room];
    const int own = client->slot;
    if (state.round == 0 || !state.health.contains(own)) return;
    const int other = state.health.begin()->first == own ? state.health.rbegin()->first : state.health.begin()->first;
    if (keyword == "vsclr" && number >= 2) _hit(room, other, CHIP_PER_LINE * (number >= 4 ? 4 : number - 1), "chip");
    if (keyword == "vskd") {
        ++state.knockdowns[other];
        _hit(room, own, KD_DMG, "kd");
    }
    if (keyword == "vssuper") {
        const auto super = std::find_if(std::begin(SUPERS), std::end(SUPERS), [&](auto& one) { return one.fighter == client->fighter; });
        const Super& used = super == std::end(SUPERS) ? SUPERS[0] : *super;
        ++state.supers[own];
        _tell(room, fmt("vsfx %s %d %d", used.kind, used.own ? own : other, used.ms));
        _hit(room, other, SUPER_DMG, "sup");
    }
    if (keyword == "vstaunt") {
        state.health[own] = std::min(HEALTH, state.health[own] + TAUNT_HEAL);
        _tell(room, fmt("vstaunt %d %d", own, TAUNT_MS));
        _send_match(room);
    }
}
