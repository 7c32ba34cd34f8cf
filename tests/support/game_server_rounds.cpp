#include "base/format.h"
#include "support/game_server_client.h"

namespace {

// Of fighting matches
constexpr int HEALTH = 100, KD_DMG = 40, SUPER_DMG = 20, CHIP_PER_LINE = 2, TAUNT_HEAL = 5, TAUNT_MS = 1800, ROUNDS = 2,
              BREAK_MS = 4000;
constexpr int COMBO_BONUS[] = {0, 2, 3, 4};
struct Super {
    const char *fighter, *kind;
    int ms;
    bool own;
};
constexpr Super SUPERS[] = {{"jolt", "overclock", 8000, false}, {"anvil", "deadweight", 10000, false},
    {"vex", "mirror", 10000, false}, {"kite", "crosswind", 8000, false}, {"bulwark", "riposte", 10000, true},
    {"havoc", "clothesline", 10000, false}, {"lynx", "pounce", 10000, false}, {"dread", "brimstone", 10000, false}};

}

// ---- rounds

void GameServer::_play(const ClientPtr& client, const Said& said) {
    const std::string room = client->room;
    if (said.is("sb", "al", "lvl", "gb")) return _tell(room, said.line, client.get());
    if (said.is("f", "fd")) {
        if (client->native) Protocol::decode_field_zelvarin(client->field, said.text);
        return _tell(room, said.line, client.get());
    }
    if (said.is("playerlost")) {
        client->lost = true;
        _tell(room, said.line, client.get());
        return _check_end(room);
    }
    if (said.is("pause", "unpause")) return _tell(room, said.keyword, client.get());
    if (said.is("startgame") && (client->native || said.words.number(0) == 1)) return _start(room);
    if (said.is("endgame", "startgame")) return _end(room, 0);
    if (!said.is("ready")) return;
    client->ready = said.words.number(0) == 1;
    _send_ready(room);
    if (rooms[room].pairs) return _look_for_pairs(room);
    const auto seated = _seated(room);
    if (seated.size() >= 2 && std::all_of(seated.begin(), seated.end(), [](auto& one) { return one->ready; }))
        _count(room, rooms[room].count);
}

void GameServer::_send_ready(const std::string& room) {
    if (const auto state = _states.find(room); state != _states.end() && state->second->paired) return;
    const auto seated = _seated(room);
    std::string flags;
    for (auto& one : seated) flags += fmt("%s%d:%d", flags.empty() ? "" : ",", one->slot, int(one->ready));
    for (auto& client : _in(room))
        if (client->native)
            client->send(trim(fmt("rdy %d %d %s", std::max<size_t>(seated.size(), 2), seated.size(), flags)));
}
void GameServer::_count(const std::string& room, int left) {
    State& state = *_states[room];
    if (state.playing || (left == rooms[room].count && std::exchange(state.counts, true))) return;
    if (left == 0 || _seated(room).size() < 2) {
        state.counts = false;
        return left == 0 ? _start(room) : void();
    }
    _tell(room, fmt("pline 0 Game starting in %d", left));
    after_ms(this, 1000, [this, room, left] { _count(room, left - 1); });
}
void GameServer::_start(const std::string& room) {
    State& state = *_states[room];
    const auto seated = _seated(room);
    if (state.playing || seated.empty()) return;
    state.playing = true;
    for (auto& client : seated) client->lost = client->ready = false, client->field = {};
    for (auto& client : _in(room)) {
        const std::string
            pieces =
                "1111111111111122222222222222333333333333334444444444444455555555555555666666666666667777777777777777",
            specials =
                "1111111111111112222222222222223333333333444444444455555555556666666666777777777788888888889999999999";
        client->send(client->native
                         ? "startgame " + rooms[room].config
                         : fmt("%s 0 1 2 1 1 1 18 %s %s 1 1", client->fast ? "*******" : "newgame", pieces, specials));
    }
    if (!rooms.contains(room) || !rooms[room].versus || seated.size() < 2) return;
    state.round = 1;
    state.pause = false;
    for (auto* numbers : {&state.health, &state.wins, &state.combo, &state.dealt, &state.supers, &state.knockdowns})
        numbers->clear();
    for (size_t i = 0; i < 2; ++i) state.health[seated[i]->slot] = HEALTH, state.wins[seated[i]->slot] = 0;
    _send_match(room);
}
void GameServer::_check_end(const std::string& room) {
    const auto state = _states.find(room);
    if (state == _states.end() || !state->second->playing) return;
    std::map<std::string, int> alive;   // each side that still plays, and one of its seats
    const auto seated = _seated(room);
    for (auto& client : seated)
        if (!client->lost)
            alive[client->team.empty() ? fmt("p%d", client->slot) : "t" + lower(client->team)] = client->slot;
    if (alive.empty() || (alive.size() == 1 && (seated.size() > 1 || state->second->round > 0)))
        _end(room, alive.empty() ? 0 : alive.begin()->second);
}
void GameServer::_end(const std::string& room, int winner) {
    State& state = *_states[room];
    if (!std::exchange(state.playing, false)) return;
    if (std::exchange(state.round, 0) > 0 && winner > 0) _tell(room, fmt("vsmatch %d", winner));
    if (winner > 0) _tell(room, fmt("playerwon %d", winner));
    std::string stats;
    for (auto& client : _seated(room)) {
        const bool won = client->slot == winner;
        stats += fmt("%s%d:40:12:1:%d:4:50:400:120:60:30", stats.empty() ? "" : ",", client->slot, won ? 9 : 6);
        if (won) _wins[client->team.empty() ? "p" + client->nick : "t" + client->team] += 3;
        if (const auto profile = profiles.find(lower(client->nick)); profile != profiles.end()) {
            client->rated = won ? 12 : -8;
            Map rating = profile->second["rating"].map();
            rating.set("rating", rating["rating"].integer() + client->rated);
            profile->second.set("rating", rating);
        }
    }
    for (auto& client : _in(room)) {
        if (client->native) client->send(fmt("gstats %d 0 %s", winner, stats));
        client->send("endgame");
        _send_winlist(*client);
        _send_ratings(*client);
    }
    _send_ready(room);
}
void GameServer::_send_winlist(Client& client) {
    constexpr int SHOWN = 10, AROUND = 2;   // the best, and who stands next to the player
    std::vector<std::pair<std::string, int>> places(_wins.begin(), _wins.end());
    std::stable_sort(places.begin(), places.end(), [](auto& a, auto& b) { return a.second > b.second; });
    const auto list = [&](int from, int to) {
        std::string entries;
        for (int i = std::max(from, 0); i < std::min(to, int(places.size())); ++i)
            entries += fmt(" %s;%d", places[size_t(i)].first, places[size_t(i)].second);
        return entries;
    };
    client.send("winlist" + list(0, SHOWN));
    const auto own =
        std::find_if(places.begin(), places.end(), [&](auto& one) { return one.first == "p" + client.nick; });
    if (!client.native || own == places.end()) return;
    const int place = int(own - places.begin());
    client.send(fmt("winrank %d %d %d%s", place + 1, places.size(), std::max(place - AROUND, 0) + 1,
        list(place - AROUND, place + AROUND + 1)));
}

// ---- fighting matches, by the rules of the offline referee

void GameServer::_look_for_pairs(const std::string& room) {
    std::vector<ClientPtr> ready = _seated(room);
    std::erase_if(ready, [](const ClientPtr& client) { return !client->ready; });
    if (ready.size() >= 2) return _pair(ready[0], ready[1]);
    for (auto& client : _seated(room)) client->send(fmt("mwait %d 60 %s", int(client->ready), room));
}
void GameServer::_pair(const ClientPtr& one, const ClientPtr& other) {
    const std::string lobby = one->room, room = fmt("%s-%d", lobby, ++_states[lobby]->rooms);
    rooms[room] = {.desc = "A match", .versus = true, .count = 3};
    _states[room] = std::make_shared<State>(State{.paired = true});
    for (auto& client : {one, other}) {
        client->send("mwait 0");
        _leave(client, room);
        _enter(client, room);
    }
    after_ms(this, 1000, [this, room] { _count(room, rooms[room].count); });
}
int GameServer::match_round(const std::string& room) const {
    const auto state = _states.find(room);
    return state == _states.end() ? 0 : state->second->round;
}
std::string GameServer::_standing(const std::string& room) const {
    const State& state = *_states.at(room);
    std::string line = fmt("vs %d", state.round);
    for (auto& [seat, health] : state.health) line += fmt(" %d %d %d", seat, health, state.wins.at(seat));
    return line;
}
void GameServer::_send_match(const std::string& room) { _tell(room, _standing(room)); }
void GameServer::_hit(const std::string& room, int victim, int amount, const std::string& kind) {
    State& state = *_states[room];
    if (state.pause || state.health[victim] <= 0) return;
    const int attacker =
        state.health.begin()->first == victim ? state.health.rbegin()->first : state.health.begin()->first;
    const int bonus = COMBO_BONUS[std::min(++state.combo[attacker], 4) - 1];
    state.combo[victim] = 0;
    _tell(room, fmt("vscombo %d %d %d", attacker, state.combo[attacker], bonus));
    state.health[victim] = std::max(0, state.health[victim] - amount - bonus);
    state.dealt[attacker] += amount + bonus;
    _tell(room, fmt("vsev %s %d %d", kind, victim, amount + bonus));
    _send_match(room);
    if (state.health[victim] > 0) return;
    ++state.wins[attacker];
    _send_match(room);
    if (state.wins[attacker] < ROUNDS) {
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
    for (auto& [seat, wins] : state.wins)
        stats += fmt(" %d:%d:%d:%d:%d", seat, state.dealt[seat], state.supers[seat], state.knockdowns[seat], wins);
    _tell(room, "vsstat" + stats);
    _end(room, attacker);
}
void GameServer::_fight(const ClientPtr& client, const Said& said) {
    const std::string room = client->room, nick(said.words[0]),
                      about = fmt("%s %d %s", said.keyword, client->slot, said.args);
    if (said.is("vschal")) {
        send(nick, "vschal " + client->nick);
        client->send(fmt("vschalr %s %s", nick, _find(nick) ? "sent" : "unavailable"));
    } else if (said.is("vschalyes", "vschalno")) {
        const auto other = _find(nick);
        if (other) other->send(fmt("vschalr %s %s", client->nick, said.is("vschalyes") ? "accepted" : "declined"));
        if (other && said.is("vschalyes")) _pair(other, client);
    } else if (said.is("vschar", "vscostume") && !nick.empty()) {
        if (said.is("vschar")) client->fighter = lower(nick);
        _tell(room, about);
    } else if (said.is("vsarena") && nick != "-") _tell(room, "vsarena " + said.args);
    else if (said.is("vsmeter", "vstitle")) _tell(room, about, client.get());
    else _strike(client, said.keyword, said.words.number(0));
}
void GameServer::_strike(const ClientPtr& client, const std::string& keyword, int number) {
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
        const auto super = std::find_if(
            std::begin(SUPERS), std::end(SUPERS), [&](auto& one) { return one.fighter == client->fighter; });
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
