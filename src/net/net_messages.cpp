#include "base/clock.h"
#include "base/counters.h"
#include "core/room_name.h"
#include "net/net_line.h"
#include "net/wire_text.h"
#include <unordered_map>

using Protocol::parts;
using Protocol::Words;

struct NetClient::Message {
    using Method = void (NetClient::*)(const Line&);
    using Function = void (*)(NetClient&, const Line&);

    std::string_view keyword;
    int counts;                // `Counts`, added up
    size_t least_words;        // shorter messages are ignored
    Method method = nullptr;   // either a method or a function
    Function function = nullptr;

    Message(std::string_view keyword, int counts, size_t least_words, Method method)
        : keyword(keyword), counts(counts), least_words(least_words), method(method) {}
    Message(std::string_view keyword, int counts, size_t least_words, Function function)
        : keyword(keyword), counts(counts), least_words(least_words), function(function) {}
};

namespace {
// Received lines: all of them, and the kinds of which most come
Counter net_lines("net_lines"), net_fields("net_fields"), net_specials("net_specials"), net_chat("net_chat");

void count_line(std::string_view keyword) {
    net_lines.add();
    if (keyword == "f" || keyword == "fd") net_fields.add();
    else if (keyword == "sb") net_specials.add();
    else
        for (const char* chat : {"pline", "plineact", "pact", "gmsg", "privmsg", "privact"})
            if (keyword == chat) net_chat.add();
}

std::vector<std::string> lower_words(std::string_view text) { return Words(lower(text)).from(0); }

}

// clang-format off
const NetClient::Message NetClient::MESSAGES[] = {
    // connection and server
    {"hs", NATIVE, 0, &NetClient::_handle_hs},
    {"playernum", ALL, 0, &NetClient::_handle_playernum},
    {")#)(!@(*3", ALL, 0, &NetClient::_handle_playernum},
    {"noconnecting", ALL, 0, &NetClient::_handle_refusal},
    {"noconnect", ALL, 0, &NetClient::_handle_refusal},
    {"error", ALL, 0, &NetClient::_hear_error},
    {"err", ALL, 0, &NetClient::_hear_error},
    {"ping", ALL, 0, [](auto& net, auto& in) { net._send(trim("pong " + in.text())); }},
    {"pong", ALL, 0, [](auto&, auto&) {}},
    {"lat", ALL, 0, [](auto& net, auto& in) {
        net._latency_pushed = true;
        net.latency_changed.emit(net.latency_ms = in.seat());
    }},
    {"srvcaps", ALL, 0, [](auto& net, auto& in) {
        net.is_builtin_server |= in.args.find("builtin") != in.args.npos;
        net._tell(net.vs_lobby_changed, net._table().vs_lobby_kind);   // the lobby of a built-in host has fewer buttons
    }},
    {"options", ALL, 0, [](auto& net, auto& in) { net.options_text = in.args; }},
    {"awayok", ALL, 0, [](auto& net, auto&) { net.away_ok = true; }},
    {"pd", ALL, 0, [](auto&, auto&) {}},
    {"stats", ALL, 0, [](auto&, auto&) {}},
    {"user2", ALL, 0, [](auto&, auto&) {}},

    // seats
    {"playerjoin", ALL, 0, &NetClient::_handle_playerjoin},
    {"user", ALL, 0, &NetClient::_handle_user},
    {"leave", ALL, 0, &NetClient::_handle_leave},
    {"playerleave", ALL, 0, &NetClient::_handle_leave},
    {"team", SEAT, 0, &NetClient::_handle_team},
    {"cpu", ALL, 0, [](auto& net, auto& in) {
        auto& players = net._table().players;
        if (const auto player = players.find(in.seat()); player != players.end()) player->second.cpu = true;
    }},
    {"adminip", SEAT, 2, [](auto& net, auto& in) { net.player_ips[in.number(0)] = in.word(1); }},
    {"spectate", NATIVE, 0, &NetClient::_handle_spectate},
    {"specs", NATIVE, 0, [](auto& net, auto& in) { net.spectators_changed.emit(net.spectators = in.words().from(1)); }},
    {"away", NATIVE | SEAT, 0, &NetClient::_handle_away},
    {"typing", NATIVE | SEAT, 0, [](auto& net, auto& in) { net.typing.emit(in.seat()); }},
    {"rdy", NATIVE, 0, &NetClient::_handle_rdy},

    // rooms
    {"mychan", ALL, 0, [](auto& net, auto& in) {
        net.server_has_rooms = true;
        net._send("gbcap 1");                      // we read garbage masks
        net.my_channel.emit(in.text());
    }},
    {"chpop", NATIVE, 2, &NetClient::_handle_chpop},
    {"chanx", ALL, 0, [](auto& net, auto& in) {
        net.chan_flags_known = true;
        net.chan_flags_changed.emit(net.chan_flags = lower_words(in.args));
    }},
    {"topic", NATIVE, 0, [](auto& net, auto& in) { net.topic_changed.emit(std::string(in.args)); }},
    {"pinned", NATIVE, 0, [](auto& net, auto& in) { net.pinned_changed.emit(std::string(in.args)); }},

    // chat
    {"pline", ALL, 0, &NetClient::_handle_pline},
    {"plineact", ALL, 0, [](auto& net, auto& in) { net.plineact.emit(in.seat(), in.rest()); }},
    {"pact", ALL, 0, [](auto& net, auto& in) { net.plineact.emit(in.seat(), in.rest()); }},
    {"specpline", ALL, 0, [](auto& net, auto& in) { net.spec_chat.emit(in.word(0), in.rest(), false); }},
    {"specpact", ALL, 0, [](auto& net, auto& in) { net.spec_chat.emit(in.word(0), in.rest(), true); }},
    {"privmsg", NATIVE, 2, &NetClient::_handle_privmsg},
    {"privact", NATIVE, 2, &NetClient::_handle_privmsg},
    {"privmsgself", NATIVE, 1, [](auto& net, auto& in) { net.privmsg_self.emit(in.word(0), in.rest(), false); }},
    {"privactself", NATIVE, 1, [](auto& net, auto& in) { net.privmsg_self.emit(in.word(0), in.rest(), true); }},
    {"pmflair", NATIVE, 3, [](auto& net, auto& in) { net.pm_flair.emit(in.word(0), in.number(1), in.word(2)); }},
    {"pmoff", NATIVE, 1, [](auto& net, auto& in) { net.pm_offline.emit(in.text()); }},
    {"gmsg", ALL, 0, &NetClient::_handle_gmsg},
    {"gact", ALL, 0, &NetClient::_handle_gmsg},
    {"whoisr", NATIVE, 0, &NetClient::_handle_whoisr},

    // rounds
    {"newgame", ALL, 0, &NetClient::_handle_newgame},
    {"startgame", ALL, 0, &NetClient::_handle_newgame},
    {"*******", ALL, 0, &NetClient::_handle_newgame},
    {"ingame", ALL, 0, &NetClient::_handle_ingame},
    {"gip", ALL, 0, &NetClient::_handle_ingame},
    {"pause", ALL, 0, [](auto& net, auto& in) { net._tell(net.game_paused, net.is_native() || in.seat() == 1); }},
    {"unpause", ALL, 0, [](auto& net, auto&) { net._tell(net.game_paused, false); }},
    {"playerlost", SEAT, 0, [](auto& net, auto& in) { net._tell(net.player_lost, in.seat()); }},
    {"playerwon", SEAT, 0, [](auto& net, auto& in) { net._tell(net.player_won, in.seat()); }},
    {"endgame", ALL, 0, [](auto& net, auto&) {
        net.round_runs = false;
        net._tell(net.endgame);
    }},
    {"f", ALL, 0, [](auto& net, auto& in) { net._tell(net.field_update, in.seat(), in.rest()); }},
    {"fd", ALL, 0, [](auto& net, auto& in) { net._tell(net.field_update, in.seat(), in.rest()); }},
    {"gb", SEAT, 0, &NetClient::_handle_gb},
    {"sb", SEAT, 3, &NetClient::_handle_sb},
    {"al", ALL, 0, &NetClient::_handle_al},
    {"lvl", SEAT, 0, [](auto& net, auto& in) { net._tell(net.level_update, in.seat(), Protocol::first_int(in.rest())); }},
    {"gstats", NATIVE, 3, &NetClient::_handle_gstats},
    {"winlist", ALL, 0, [](auto& net, auto& in) { net.winlist.emit(net.winlist_rows = in.words().from(0)); }},
    {"winrank", ALL, 0, &NetClient::_handle_winrank},
    {"smode", ALL, 0, [](auto& net, auto& in) { net.sniper_mode = in.text() == "1"; }},
    {"bmode", ALL, 0, [](auto& net, auto& in) {
        const std::string kind = lower(in.text());
        net._table().ball_mode = in.text() == "off" ? "" : kind;
    }},
    {"cgmode", ALL, 0, [](auto& net, auto& in) {
        net.clean_garbage = in.words()[0] == "1";
        net.hole_change_chance = std::clamp(in.number(1), 0, 100);
    }},
    {"percent", ALL, 19, [](auto& net, auto& in) {
        net.native_piece_pct.clear();
        net.native_special_pct.clear();
        for (size_t i = 0; i < in.words().size(); ++i) (i < 7 ? net.native_piece_pct : net.native_special_pct).push_back(in.number(i));
    }},

    // versus
    {"vschalok", ALL, 0, [](auto& net, auto&) { net.vs_challenges_ok = true; }},
    {"mwaitok", ALL, 0, [](auto& net, auto&) { net.match_wait_ok = true; }},
    {"vstauntok", ALL, 0, [](auto& net, auto&) { net._table().vs_taunts_ok = true; }},
    {"vstrainok", ALL, 0, [](auto&, auto&) {}},
    {"vscaps", ALL, 0, [](auto& net, auto& in) {
        for (size_t i = 0; i < in.words().size(); ++i) net.server_vschar_costume |= in.words()[i] == "costume";
    }},
    {"vsmode", ALL, 0, &NetClient::_handle_vsmode},
    {"vslobby", ALL, 0, [](auto& net, auto& in) {
        net._table().vs_lobby_known = true;
        net._tell(net.vs_lobby_changed, net._table().vs_lobby_kind = Words::to_int(in.text()));
    }},
    {"vswait", ALL, 0, [](auto& net, auto& in) { net.vs_waiting.emit(in.text() == "1"); }},
    {"mwait", ALL, 1, &NetClient::_handle_mwait},
    {"vschal", ALL, 1, [](auto& net, auto& in) { net.vs_challenge.emit(in.word(0)); }},
    {"vschalr", ALL, 2, [](auto& net, auto& in) { net.vs_challenge_reply.emit(in.word(0), in.word(1)); }},
    {"vs", ALL, 7, &NetClient::_handle_vs},
    {"vsstat", ALL, 0, &NetClient::_handle_vsstat},
    {"vsmatch", ALL, 0, [](auto& net, auto& in) { net._tell(net.vs_match_over, net._table().vs_winner = in.seat()); }},
    {"vsround", ALL, 2, [](auto& net, auto& in) { net._tell(net.vs_round_over, in.number(0), in.number(1), in.number(2)); }},
    {"vsev", SECOND_IS_SEAT, 3, [](auto& net, auto& in) { net._tell(net.vs_event, in.word(0), in.number(1), in.number(2)); }},
    {"vsfx", SECOND_IS_SEAT, 3, [](auto& net, auto& in) { net._tell(net.vs_fx, in.word(0), in.number(1), in.number(2)); }},
    {"vscombo", SEAT, 3, [](auto& net, auto& in) { net._tell(net.vs_combo_changed, in.number(0), in.number(1), in.number(2)); }},
    {"vstaunt", SEAT, 2, [](auto& net, auto& in) { net._tell(net.vs_taunt, in.number(0), in.number(1)); }},
    {"vsmeter", SEAT, 2, [](auto& net, auto& in) {
        const float part = std::clamp(float(in.number(1)) / 100, 0.f, 1.f);
        net._tell(net.vs_meter_state, in.number(0), net._table().vs_meters[in.number(0)] = part);
    }},
    {"vstitle", SEAT, 2, [](auto& net, auto& in) {
        net._tell(net.vs_title_changed, in.number(0), net._table().vs_titles[in.number(0)] = std::clamp(in.number(1), 0, 4));
    }},
    {"vschar", SEAT, 2, &NetClient::_handle_vschar},
    {"vscostume", SEAT, 2, [](auto& net, auto& in) {
        net._tell(net.vs_costume_changed, in.number(0), net._table().vs_costumes[in.number(0)] = in.word(1) == "-" ? "" : lower(in.word(1)));
    }},
    {"vsarena", ALL, 0, &NetClient::_handle_vsarena},

    // raids
    {"raid", NATIVE, 0, &NetClient::_handle_raid},
    {"raidcast", NATIVE, 3, [](auto& net, auto& in) { net._tell(net.raid_cast, in.number(0), in.number(1), in.number(2)); }},
    {"raidhit", NATIVE, 0, [](auto& net, auto& in) { net._tell(net.raid_hit, in.seat()); }},
    {"raidnews", NATIVE, 2, [](auto& net, auto& in) { net.raid_news.emit(in.word(0) == "1", trim(in.rest())); }},
    {"raidfell", NATIVE, 0, [](auto& net, auto& in) { net._tell(net.raid_fell, in.text()); }},
    {"raidstats", NATIVE, 0, &NetClient::_handle_raidstats},

    // history and records
    {"histbegin", ALL, 0, [](auto& net, auto& in) { net.hist_begin.emit(in.seat()); }},
    {"histmsg", ALL, 0, &NetClient::_handle_histmsg},
    {"histrx", ALL, 0, &NetClient::_handle_histrx},
    {"histrset", ALL, 0, &NetClient::_handle_histrx},
    {"histend", ALL, 0, [](auto& net, auto&) { net.hist_end.emit(); }},
    {"histdel", ALL, 1, &NetClient::_handle_histdel},
    {"pollst", ALL, 0, &NetClient::_handle_pollst},
    {"achvpct", NATIVE, 2, [](auto& net, auto& in) {
        if (const auto percent = Words::as_int(in.words()[1]); percent && net.achv_pct.size() < MOST_ROWS) net.achv_pct[in.word(0)] = *percent;
    }},
    {"achv", NATIVE, 1, [](auto& net, auto& in) {   // each is earned once
        const std::string id = in.word(0);
        if (net._earned.size() < MOST_ACHIEVEMENTS && net._earned.insert(id).second) net.achievement_earned.emit(id);
    }},
    {"myachv", ALL, 0, [](auto& net, auto& in) {
        net.my_achv_known = true;
        net.my_achv = in.words().from(0);
    }},
    {"mylad", ALL, 0, &NetClient::_handle_mylad},
    {"myhist", ALL, 0, &NetClient::_handle_myhist},
    {"chlad", ALL, 0, &NetClient::_handle_chlad},
    {"chrules", ALL, 0, &NetClient::_handle_chrules},
    {"feat", ALL, 0, [](auto& net, auto& in) {
        const auto row = _parse_feat(in.args);
        if (!row || net.featured.size() >= MOST_FEATURED) return;
        net.featured.push_back(*row);
        net.featured_changed.emit(net.featured);
    }},
    {"featx", ALL, 2, [](auto& net, auto& in) {
        _mark_featured(net.featured, in.args);
        net.featured_changed.emit(net.featured);
    }},
};
// clang-format on

std::vector<std::string> NetClient::known_messages() {
    std::vector<std::string> keywords;
    for (const Message& one : MESSAGES) keywords.emplace_back(one.keyword);
    return keywords;
}

void NetClient::_handle_message(std::string_view message) {
    message = Protocol::trimmed(message);
    if (message.empty()) return;
    static const auto by_keyword = [] {
        std::unordered_map<std::string_view, const Message*> found;
        for (const Message& one : MESSAGES) found[one.keyword] = &one;
        return found;
    }();
    const size_t blank = std::min(message.find(' '), message.size());
    const Line line(message.substr(0, blank), message.substr(std::min(blank + 1, message.size())));
    count_line(line.keyword);
    const auto found = by_keyword.find(line.keyword);
    if (found == by_keyword.end())
        return server_message.emit(fmt("[%s] %s", std::string(line.keyword), std::string(line.args)));
    const Message& known = *found->second;
    if ((known.counts & NATIVE) && !is_native()) return;
    if ((known.counts & SEAT) && !_is_seat(line.seat())) return;
    if ((known.counts & SECOND_IS_SEAT) && !_is_seat(line.number(1))) return;
    if (known.least_words > 0 && line.words().size() < known.least_words) return;
    if (known.method) (this->*known.method)(line);
    else known.function(*this, line);
}

// ---- connection

void NetClient::_handle_refusal(const Line& in) {
    const std::string text(in.args);
    const int run = _run;
    server_message.emit(text);
    if (run == _run) disconnect_from_server("Server refused: " + text);
}

void NetClient::_hear_error(const Line& in) {
    _server_err_ms = now_ms();
    server_message.emit(_last_server_err = in.args);
}

void NetClient::_handle_playernum(const Line& in) {
    Table& table = _table();
    const int old = table.our_slot, slot = table.our_slot = _is_seat(in.seat()) ? in.seat() : 0;
    if (old != slot) _forget_looks(old);
    round_runs = sniper_mode = clean_garbage = false;   // values of the last room; the new one sends its own
    hole_change_chance = 0;
    const int run = _run;
    if (is_native()) {
        _clear_room();
        for (const char* known : {"vschalok", "mwaitok", "awayok"}) _send(known);
    }
    if (run != _run) return;
    logged_in.emit(slot);
    if (run != _run) return;
    {
        const ActsByItself server;   // the server's next lines don't count as an answer to the player's press
        _poll.start();
    }
    if (!is_native()) _send(fmt("team %d %s", slot, team));
    _flair_last_ms = 0;
    _flair_soon.ask();
}

// ---- seats

bool NetClient::is_cpu(int slot) const {
    const auto player = players.find(slot);
    return player != players.end() && player->second.cpu;
}
std::string NetClient::side_of(int slot) const {
    const auto player = players.find(slot);
    std::string key;   // stays empty for a seat without a player, such as a raid's boss
    if (slot == our_slot) key = Protocol::name_key(team);
    else if (player != players.end()) key = Protocol::name_key(player->second.team);
    return key.empty() ? "p" + std::to_string(slot) : "t" + key;
}
int NetClient::ready_count() const {
    return int(std::count_if(ready_map.begin(), ready_map.end(), [](auto& seat) { return seat.second; }));
}

void NetClient::_clear_room() {   // a native server lists the seats anew
    Table& table = _table();
    table.players.clear();
    table.flair.clear();
    table.ratings.clear();
    table.raid_active = false;
    table.ball_mode.clear();
    static_cast<RoomPeople&>(*this) = {};
    spectators_changed.emit(spectators);
    ready_state.emit(false, 0, 0, ready_map);
    _versus_off(_table());
}
void NetClient::_forget_looks(int slot) {
    _table().flair.erase(slot);
    _flair_tags.erase(slot);
}
void NetClient::_forget_slot(int slot) {
    Table& table = _table();
    table.players.erase(slot);
    table.ratings.erase(slot);
    player_ips.erase(slot);
    _forget_looks(slot);
}
bool NetClient::_seat(int slot, const SeatPlayer& player) {
    if (slot == 0 || !_is_seat(slot)) return false;
    const bool is_new = !_table().players.contains(slot);
    _table().players[slot] = player;
    if (is_new) _tell(player_joined, slot, player.nick);
    return true;
}
void NetClient::_handle_playerjoin(const Line& in) {
    const int slot = in.seat();
    if (!_seat(slot, {in.name()})) return;
    _read_flair(slot);
    send_flair_tags();
}
void NetClient::_handle_user(const Line& in) {
    const int slot = in.number(0);
    const SeatPlayer player{in.word(1), in.word(2)};
    const bool ours = slot == _table().our_slot;
    if (ours) team = player.team;
    // The server changes a nick that another player has
    if (ours && is_native() && !player.nick.empty()) nick = player.nick;
    if (!_seat(slot, player)) return;
    if (!player.team.empty() || ours) _tell(player_team, slot, player.team);
    _read_flair(slot);
    send_flair_tags();
}
// "2" left, "2 #side" went to another room; "playerleave" never says where
void NetClient::_handle_leave(const Line& in) {
    const int slot = in.number(0);
    const std::string channel = in.word(1);
    const auto player = _table().players.find(slot);
    const bool seated = player != _table().players.end();
    if (!seated && (slot != _table().our_slot || channel.empty())) return;
    const std::string name = !seated ? nick : player->second.nick.empty() ? fmt("P%d", slot) : player->second.nick;
    if (seated) _forget_slot(slot);
    if (channel.empty()) _tell(player_left, slot, name);
    else _tell(player_moved, slot, name, channel);
}
void NetClient::_handle_team(const Line& in) {
    const int slot = in.seat();
    const std::string name = in.name();
    if (const auto player = _table().players.find(slot); player != _table().players.end()) player->second.team = name;
    if (slot == _table().our_slot) team = name;
    _tell(player_team, slot, name);
}
void NetClient::_handle_spectate(const Line& in) {
    Table& table = _table();
    table.is_spectating = in.seat() == 1;
    if (table.is_spectating) {
        _forget_slot(table.our_slot);
        table.our_slot = 0;
    }
    _tell(spectate_state, table.is_spectating);
}
void NetClient::_handle_away(const Line& in) {
    const int slot = in.seat();
    const std::string rest = in.rest();
    const bool on = rest.starts_with('1');
    if (slot > 0 && slot == _table().our_slot && !_table().is_spectating) am_away = on;
    player_away.emit(slot, on, on ? std::string(Protocol::rest_after_int(rest)) : std::string());
}
void NetClient::_handle_rdy(const Line& in) {   // "2 3 1:1,2:0": need, total, seats
    ready_need = in.number(0);
    ready_total = in.number(1);
    ready_map.clear();
    for (const auto piece : parts(in.words()[2], ','))
        if (const auto pair = parts(piece, ':'); pair.size() == 2 && !pair[0].empty() && !pair[1].empty())
            ready_map[Words::to_int(pair[0])] = pair[1] == "1";
    ready_available = true;
    ready_state.emit(true, ready_need, ready_total, ready_map);
}

// ---- rooms and chat

void NetClient::_handle_chpop(const Line& in) {
    const std::string room = room_key(in.words()[0]);
    const auto channel =
        std::find_if(channels.begin(), channels.end(), [&](auto& one) { return room_key(one.name) == room; });
    if (channel == channels.end() || (channel->cur == in.number(1) && channel->status == in.number(2))) return;
    channel->cur = in.number(1);
    channel->status = in.number(2);
    channel_list.emit(channels);
}

void NetClient::_handle_pline(const Line& in) {
    const int slot = in.seat();
    const std::string text = in.rest();
    if (is_native() && _handle_server_tags(slot, text)) return;

    // The answer itself follows as the next line
    if (const std::string tag = Protocol::find_quote_tag(text); !tag.empty()) {
        const Quote quote = Protocol::parse_quote(tag);
        return quote_hint.emit(slot, quote.author, quote.snippet);
    }
    const bool flair = Protocol::find_tag(text, Protocol::FLAIR_PREFIX) != text.npos
                    || Protocol::find_tag(text, Protocol::LOOK2_PREFIX) != text.npos;
    const std::string reaction = Protocol::find_react_tag(text);
    if (!flair && reaction.empty()) return pline.emit(slot, text);
    if (flair) {
        if (slot > 0 && _is_seat(slot)) _flair_tags[slot] = text;
        _read_flair(slot);
    }
    if (const auto r = Protocol::parse_react(reaction); r && _is_seat(slot))
        react.emit(slot, r->slot, r->hash, r->occ, r->emoji, r->on);
}

// Marks that only the server may send stand in lines of seat 0 or about our own seat, never in another player's.
bool NetClient::_handle_server_tags(int slot, const std::string& text) {
    const bool from_player = slot > 0 && slot != _table().our_slot;
    if (!from_player) {
        const int motd = Protocol::find_motd_mark(text);
        if (motd >= 0) {
            _motd_capturing = motd == 0;
            const auto lines = std::exchange(_motd_lines, {});
            if (motd == 1) motd_block.emit(lines);
            return true;
        }
    }
    if (_motd_capturing) {
        if (_motd_lines.size() < MOST_MOTD_LINES) _motd_lines.push_back(text);
        return true;
    }
    if (!from_player) {
        if (const int mark = Protocol::find_ident_mark(text); mark >= 0) {
            nick_registered = true;
            nick_identified = mark == 0;
            needs_identify.emit(mark == 1);
            return true;
        }
        if (const auto rating = Protocol::find_rating_val(text)) {
            my_rating = rating;
            rating_update.emit(rating->rating, rating->rd, rating->verified, rating->delta, rating->tier, rating->pct);
            return true;
        }
    }
    if (const auto pip = Protocol::find_rating_pip(text)) {
        if (slot > 0 && _is_seat(slot)) _table().ratings[slot] = *pip;
        _tell(rating_pip, slot);
        return true;
    }
    return false;
}

void NetClient::_handle_privmsg(const Line& in) {   // recipient, sender, text; some servers leave the recipient out
    const auto fields = parts(in.args, ' ', 3);
    const size_t from = fields.size() == 3 ? 1 : 0;
    if (fields.size() < 2 || fields[from].empty()) return;
    privmsg.emit(utf8_first(fields[from], LONGEST_NAME), std::string(fields[from + 1]), in.keyword == "privact");
}
void NetClient::_handle_gmsg(const Line& in) {
    const int seat = _table().our_slot;
    const bool own = is_native() ? seat > 0 && in.seat() == seat : in.args.starts_with("<" + nick + ">");
    if (!own) gmsg.emit(std::string(in.args));
}
void NetClient::_handle_whoisr(const Line& in) {
    const auto fields = parts(in.args, '\x1f');
    Map found{{"nick", std::string(fields[0])}};
    for (size_t i = 1; i < fields.size(); ++i)
        if (const auto pair = parts(fields[i], '=', 2); pair.size() == 2 && !pair[0].empty() && !pair[1].empty())
            found.set(pair[0], std::string(pair[1]));
    whois_result.emit(found);
}
