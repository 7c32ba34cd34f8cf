#include "base/clock.h"
#include "core/cosmetics.h"
#include "core/room_name.h"
#include "core/settings.h"
#include "core/web_lite.h"
#include "net/net.h"
#include "net/person_commands.h"
#include "net/protocol_line.h"
#include <cmath>

namespace {

constexpr int FLAIR_EVERY_MS = 1500;

// "/msg Jörg hello" for a player whom the server calls "Jorg"
std::string with_sent_nick(const std::string& line) {
    const auto words = Protocol::parts(line, ' ', 3);
    const PersonCommand kind = person_command(words[0]);
    if (kind == PersonCommand::none || kind == PersonCommand::answer || words.size() < 2) return line;
    return std::string(words[0]) + " " + sent_nick(words[1]) + line.substr(words[0].size() + 1 + words[1].size());
}

}

// ---- chat

bool NetClient::keeps_nicks() const { return is_native() && !is_builtin_server; }

void NetClient::send_pline(const std::string& text) {
    if (Protocol::holds_password(text) && !keeps_nicks()) return;   // other servers pass it on to everybody
    // What follows from the server's answer counts as the player's wish, such as the room that "/join" opens
    if (text.starts_with('/') && _poll.running() && !acts_by_itself()) _poll.start();
    _send(fmt("pline %d %s", server_table().our_slot, wire_form(is_native() ? with_sent_nick(text) : text)));
}
void NetClient::send_plineact(const std::string& text) {
    _send(fmt(is_native() ? "pact %d %s" : "plineact %d %s", server_table().our_slot, wire_form(text)));
}
void NetClient::send_gmsg(const std::string& text) {
    _send(is_native() ? fmt("gmsg %d %s", server_table().our_slot, wire_form(text)) : fmt("gmsg <%s> %s", nick, text));
}
void NetClient::send_identify(const std::string& password) {
    if (!password.empty()) send_pline("/identify " + password);
}
void NetClient::send_typing() { _send_if_native("typing"); }
void NetClient::send_whois_query(const std::string& who) {
    if (!trim(who).empty()) _send_if_native("whoisq " + sent_nick(who));
}
void NetClient::send_seat_request(bool want_spec) { _send_if_native(fmt("specreq %d", int(want_spec))); }
void NetClient::send_privmsg(const std::string& target_nick, const std::string& text, bool action) {
    if (!trim(target_nick).empty())
        _send_if_native(
            fmt("%s %s %s %s", action ? "privact" : "privmsg", sent_nick(target_nick), nick, wire_form(text)));
}
void NetClient::send_react(const Reaction& reaction) {
    if (const int slot = server_table().our_slot; slot > 0)
        _send(fmt("pline %d %s", slot, Protocol::react_tag(reaction)));
}
void NetClient::send_histreact(int mid, int emoji_idx, bool on) {
    _send(fmt("histreact %d %d %d", mid, emoji_idx, int(on)));
}
void NetClient::request_history() { _send_if_native("histreq"); }
void NetClient::join_channel(const std::string& name) { send_pline("/join #" + room_name(name)); }

// ---- room and round

// The team's name as others get it, because teams are compared
std::string NetClient::_sent_team(const std::string& typed) const {
    return utf8_first(is_native() ? one_word(typed) : typed, MAX_TEAM);
}
void NetClient::send_team(const std::string& new_team) {
    Table& table = _table();
    team = _sent_team(new_team);
    if (const auto player = table.players.find(table.our_slot); player != table.players.end())
        player->second.team = team;
    _send(fmt("team %d %s", table.our_slot, team));
    _tell(player_team, table.our_slot, team);
}
void NetClient::send_startgame(bool start) {
    const int slot = server_table().our_slot;
    if (!is_native()) return _send(fmt("startgame %d %d", int(start), slot));
    _send(start ? fmt("startgame %d", slot) : "endgame");
}
void NetClient::send_ready(bool on) {
    if (!is_native()) return;
    const Table& table = server_table();
    if (on && table.versus_mode) {
        if (Settings->fighter_random && table.vs_lobby_kind != 0) send_vs_char(Settings->roll_random_fighter());
        if (Settings->preferred_arena == "random") send_vs_arena("random");
    }
    _send(fmt("ready %d", int(on)));
}
void NetClient::send_level(int level) { _send(fmt("lvl %d %d", server_table().our_slot, level)); }
void NetClient::send_playerlost() { _send(fmt("playerlost %d", server_table().our_slot)); }

void NetClient::send_field_full(const Field& field) {
    const int slot = server_table().our_slot;
    _send(is_native() ? Protocol::encode_field_full_zelvarin(slot, field)
                      : fmt("f %d %s", slot, Protocol::encode_field_full_tnet(field)));
}
void NetClient::send_field_partial(const Field& field, Field& last_sent) {
    if (!is_connected_to_server()) return;   // `last_sent` keeps the changes for later
    if (is_native()) {
        if (const std::string line = Protocol::encode_field_partial_zelvarin(server_table().our_slot, field, last_sent);
            !line.empty())
            _send(line);
        return;
    }
    const std::string change = Protocol::encode_field_partial_tnet(field, last_sent);
    const bool special = std::any_of(change.begin(), change.end(), [](char c) { return c >= 39 && c <= 50; });
    // A text of that length would be read as a full field
    if (special || change.size() >= field.size()) send_field_full(field);
    else if (!change.empty()) _send(fmt("f %d %s", server_table().our_slot, change));
}
void NetClient::send_garbage_mask(const Field& mask) {
    const int slot = server_table().our_slot;
    const std::string styles = Protocol::encode_garbage_styles(mask);
    if (slot > 0)
        _send_if_native(
            fmt("gb %d %s%s", slot, Protocol::encode_garbage_mask(mask), styles.empty() ? styles : " " + styles));
}
void NetClient::send_special(int to_slot, int code) {
    const int slot = server_table().our_slot;
    _send(is_native() ? fmt("sb %d %d %d", to_slot, slot, code)
                      : fmt("sb %d %s %d", to_slot, Protocol::num_to_spec(code), slot));
}
void NetClient::send_lines_to_all(int cleared, int add_count) {
    const int slot = server_table().our_slot;
    _send(is_native() ? fmt("al %d %d", slot, cleared) : fmt("sb 0 cs%d %d", add_count, slot));
}
void NetClient::send_lines_to(int to_slot, int count) {
    if (count > 0) _send(fmt("sb %d cs%d %d", to_slot, count, server_table().our_slot));
}

// ---- what others see of us

void NetClient::send_flair_tags(bool force) {
    Table& table = _table();
    const int slot = table.our_slot;
    if (slot == 0) return;
    const int64_t now = now_ms(), next = _flair_last_ms + FLAIR_EVERY_MS;
    if (!force && now < next) {   // too soon: one line at the end of the pause tells everybody who came meanwhile
        if (_flair_last_ms > now) return;   // that line is planned already
        _flair_last_ms = next;
        return void(after_ms(this, int(next - now), [this, next] {
            if (_flair_last_ms == next) send_flair_tags(true);
        }));
    }
    _flair_last_ms = now;
    if (WebLite::on() || !Cosmetics) return;
    const Flair mine{
        .emblem = std::max(position_of(Cosmetics->EMBLEMS, Settings->cos_emblem), 0),
        .style = Cosmetics->name_style_idx(),
        .avatar = Cosmetics->avatar_idx(),
        .banner = Cosmetics->banner_idx(),
        .garbage = Cosmetics->garbage_style_idx(),
        .well = Cosmetics->well_style_idx(),
        .finisher = Cosmetics->finisher_idx(),
        .entrance = Cosmetics->entrance_idx(),
        .sting = Cosmetics->sting_idx(),
    };
    // Other programs show the tag as a line of chat, and no tag means the same as an empty one
    if (!is_native() && mine == Flair() && !_flair_told) return;
    _flair_told = true;
    _send(fmt("pline %d %s", slot, Protocol::flair_chain(mine)));
    _set_flair(slot, mine);
}
void NetClient::_set_flair(int slot, const Flair& flair) {
    auto& known = _table().flair;
    if (const auto old = known.find(slot); old != known.end() && old->second == flair) return;
    known[slot] = flair;
    _tell(flair_changed, slot);
}
void NetClient::_read_flair(int slot) {   // tags may come before the player's name
    const auto line = _flair_tags.find(slot);
    const auto player = _table().players.find(slot);
    if (line == _flair_tags.end() || player == _table().players.end() || player->second.nick.empty()) return;
    if (const auto flair = Protocol::find_flair(line->second)) _set_flair(slot, *flair);
}

// ---- versus

void NetClient::send_vs_challenge(const std::string& target_nick) {
    if (const std::string who = sent_nick(target_nick); vs_challenges_ok && !who.empty())
        _send_if_native("vschal " + who);
}
void NetClient::answer_vs_challenge(const std::string& from_nick, bool accept, const std::string& why) {
    const std::string who = trim(from_nick);
    if (!who.empty()) _send_if_native(accept ? "vschalyes " + who : trim(fmt("vschalno %s %s", who, why)));
}
void NetClient::send_vs_clear(int lines) {
    if (local_vs) local_vs->on_clear(our_slot, lines);
    else if (lines > 0 && server_table().versus_mode) _send(fmt("vsclr %d", lines));
}
void NetClient::send_vs_meter(float part) {
    const int percent = int(std::lround(std::clamp(part, 0.f, 1.f) * 100));
    if (!server_table().versus_mode || !is_connected_to_server() || percent == _meter_sent) return;
    _meter_sent = percent;
    _send(fmt("vsmeter %d", percent));
}
void NetClient::send_vs_bot_diff(int level) { _send(fmt("vsdiff %d", std::clamp(level, 1, 5))); }
void NetClient::send_vs_title(const std::string& key) {
    Table& table = _table();
    const std::string fighter = key.empty() ? table.fighter_of(table.our_slot) : key;
    if (!is_native() || fighter.empty()) return;
    const int tier = own_mastery_tier(fighter);
    if (table.our_slot > 0) table.vs_titles[table.our_slot] = tier;
    _send(fmt("vstitle %d", tier));
}
void NetClient::send_vs_char(const std::string& chosen) {
    if (!is_native() || chosen.empty()) return;
    const std::string key = lower(chosen), costume = lower(Settings->costume_for(key));
    later(this, [this, key] { send_vs_title(key); });
    _send(server_vschar_costume ? fmt("vschar %s %s", key, costume.empty() ? "-" : costume) : "vschar " + key);
    if (Table& table = _table(); table.our_slot > 0) table.vs_chars[table.our_slot] = key;
    if (server_vschar_costume) _wear_locally(costume);
    else send_vs_costume(costume);
    if (!Settings->preferred_arena.empty()) send_vs_arena(Settings->preferred_arena);
}
void NetClient::send_vs_arena(const std::string& chosen) {
    if (!is_native()) return;
    const auto known = arenas();
    std::string key = lower(chosen);
    if (key == "random")
        key = _arena_rolled = known.empty() ? "" : known[size_t(_random.range(0, int(known.size()) - 1))];
    else if (std::find(known.begin(), known.end(), key) == known.end()) key.clear();
    _send("vsarena " + (key.empty() ? "-" : key));
}
void NetClient::send_vs_costume(const std::string& costume) {
    _send_if_native("vscostume " + (costume.empty() ? "-" : lower(costume)));
    _wear_locally(lower(costume));
}
void NetClient::_wear_locally(const std::string& costume) {
    Table& table = local_vs ? *this : _table();
    const int slot = table.our_slot;
    if (slot <= 0 || (!costume.empty() && costume_base(costume) != table.fighter_of(slot))
        || table.vs_costumes[slot] == costume)
        return;
    table.vs_costumes[slot] = costume;
    if (local_vs) vs_costume_changed.emit(slot, costume);
    else _tell(vs_costume_changed, slot, costume);
}
void NetClient::send_vs_knockdown() {
    if (local_vs) local_vs->on_knockdown(our_slot);
    else _send_if_native("vskd");
}
void NetClient::send_vs_taunt() {
    if (local_vs) local_vs->on_taunt(our_slot);
    else if (server_table().vs_taunts_ok) _send_if_native("vstaunt");
}
void NetClient::send_vs_super() {
    if (local_vs) local_vs->on_super(our_slot);
    else _send_if_native("vssuper");
}
void NetClient::send_vs_staged() { _send_if_native("vsstage"); }
