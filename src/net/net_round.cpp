#include "core/settings.h"
#include "net/classic_rows.h"
#include "net/net_line.h"
#include <cmath>

using Protocol::parts;
using Protocol::Words;

namespace {

std::vector<std::string_view> filled_parts(std::string_view text, char separator) {
    auto found = parts(text, separator);
    std::erase(found, std::string_view());
    return found;
}
bool contains(const std::vector<std::string>& list, const std::string& one) {
    return std::find(list.begin(), list.end(), one) != list.end();
}

}

// ---- the room's configuration: a record that replays store, so keys and types stay as they are

Map NetClient::_parse_newgame(std::string_view args) const {
    const Words words(args);
    const auto text = [&](size_t i) { return Value(words[i - 1]); };   // words count from 1
    const auto number = [&](size_t i) { return Value(words.number(i - 1)); };
    Map config{{"raw", args}};
    List fields;
    for (size_t i = 0; i < words.size(); ++i) fields.push_back(words[i]);
    config.set("fields", fields);
    if (is_native() && words.size() >= 19) {
        config.set("classic", text(1));
        config.set("start_level", number(2));
        config.set("lines_per_level", number(3));
        config.set("level_inc", number(4));
        config.set("average_levels", text(5));
        config.set("lines_per_special", number(6));
        config.set("specials_added", number(7));
        config.set("inventory_cap", number(8));
        config.set("heights", List{number(9), number(10), number(11), number(12), number(13), number(14)});
        config.set("mins_before_add", number(15));
        config.set("secs_between_add", number(16));
        config.set("piece_delay", number(17));
        config.set("same_pieces", number(18));
        config.set("bot_ppm", number(19));
        if (words.size() >= 20) config.set("srs", number(20));
    } else if (words.size() >= 11) {
        config.set("stack_height", number(1));
        config.set("start_level", number(2));
        config.set("lines_per_level", number(3));
        config.set("level_inc", number(4));
        config.set("lines_per_special", number(5));
        config.set("specials_added", number(6));
        config.set("inventory_cap", number(7));
        config.set("piece_set", text(8));
        config.set("special_set", text(9));
        config.set("average_levels", text(10));
        config.set("classic", text(11));
    }
    return config;
}

// ---- rounds

void NetClient::_handle_ingame(const Line&) {   // the round began before the player came
    round_runs = true;
    _tell(ingame);
}
void NetClient::_handle_newgame(const Line& in) {
    round_runs = true;
    rules_known = true;
    _spend_rating_delta();
    const Map config = _parse_newgame(in.args);
    const int run = _run;
    if (const auto ask = give_way; _server_table) ask();   // a copy, since the call replaces `give_way`
    if (run == _run) _tell(newgame, config);
}

void NetClient::_handle_sb(const Line& in) {
    const std::string_view what = in.words()[1];
    const auto number = Words::as_int(what);
    if (what.starts_with("cs"))   // "0 cs2 3": two rows to every seat, from seat 3
        _tell(special_received, in.number(0), -std::clamp(Words::to_int(what.substr(2)), 0, Protocol::FIELD_HEIGHT),
            in.number(2));
    else if (is_native() && number)   // native: target, sender, code
        _tell(special_received, in.number(0), _special_code(in.number(2)), *number);
    else
        _tell(special_received, in.number(0), number ? _special_code(*number) : Protocol::spec_to_num(what),
            in.number(2));
}
// A code below 0 would be taken for rows of garbage
int NetClient::_special_code(int code) {
    return code >= Protocol::FIRST_SPECIAL && code <= Protocol::LAST_SPECIAL ? code : 0;
}

void NetClient::_handle_al(const Line& in) {   // a seat cleared rows, in a room where that attacks all others
    const int from = in.seat(), rows = classic_rows(Protocol::first_int(in.rest()));
    if (from != _table().our_slot && rows > 0) _tell(special_received, 0, -rows, from);
}

void NetClient::_handle_gb(const Line& in) {
    Field mask = Protocol::decode_garbage_mask(in.words()[1]);
    Protocol::apply_garbage_styles(mask, in.words()[2]);
    _tell(garbage_mask, in.seat(), mask);
}

void NetClient::_handle_gstats(const Line& in) {
    std::vector<GameStats> rows;
    for (const auto piece : filled_parts(in.words()[2], ',')) {
        const auto fields = filled_parts(piece, ':');
        if (fields.size() < 11 || rows.size() >= MOST_SEATS) continue;   // each becomes a row on the screen
        const auto number = [&](size_t i) { return Words::to_int(fields[i]); };
        rows.push_back({number(0), number(1), number(2), number(3), number(4), number(5), number(6), number(7) / 10.0,
            number(8) / 10.0, number(9) / 10.0, number(10)});
    }
    if (!rows.empty()) _tell(game_stats, in.number(0), rows);
}

void NetClient::_handle_winrank(const Line& in) {
    winrank = {};
    if (in.number(0) > 0 && in.words().size() >= 3)
        winrank = {in.number(0), in.number(1), in.number(2), in.words().from(3)};
    winrank_changed.emit(winrank);
}

// ---- versus

void NetClient::_versus_off(Table& table) {
    const bool was_on = std::exchange(table.versus_mode, false);
    static_cast<VersusTable&>(table) = {};
    _arena_named.clear();
    _meter_sent = -1;
    if (was_on && &table == static_cast<Table*>(this)) vs_mode_changed.emit(false);
}
void NetClient::reset_match_leftovers() {
    if (vs_winner == 0) return;
    vs_winner = vs_round = 0;
    vs_seats.clear();
    vs_hp.clear();
    vs_wins.clear();
    vs_meters.clear();
}
std::string NetClient::vs_skin(int slot) const {
    const std::string fighter = fighter_of(slot);
    const auto costume = vs_costumes.find(slot);
    const bool fits = !fighter.empty() && costume != vs_costumes.end() && !costume->second.empty()
                   && costume_base(costume->second) == fighter;
    return fits ? costume->second : fighter;
}

void NetClient::_handle_vsmode(const Line& in) {
    const int run = _run;
    if (in.seat() == 1)
        for (const char* extra : {"vsstatok", "vscombook", "vstauntok", "vstitleok"}) _send(extra);
    const bool on = in.text() == "1";
    if (!on) return _versus_off(_table());
    if (!std::exchange(_table().versus_mode, true) && run == _run) _tell(vs_mode_changed, true);
}

void NetClient::_handle_vs(const Line& in) {   // "1 2 100 0 3 80 1": round, then seat, health and wins of both
    Table& table = _table();
    const int round = in.number(0);
    if (round == 1 && table.vs_round != 1) {   // a new match
        table.vs_stats.clear();
        table.vs_meters.clear();
        table.vs_winner = 0;
    }
    table.vs_round = round;
    table.vs_seats.clear();
    table.vs_hp.clear();
    table.vs_wins.clear();
    for (const size_t at : {1, 4}) {
        const int seat = in.number(at);
        if (seat < 0) continue;   // the seat is empty
        table.vs_seats.push_back(seat);
        table.vs_hp[seat] = in.number(at + 1);
        table.vs_wins[seat] = in.number(at + 2);
    }
    _tell(vs_state, round);
}

void NetClient::_handle_vsstat(const Line& in) {
    Table& table = _table();
    table.vs_stats.clear();
    for (size_t i = 0; i < in.words().size(); ++i) {
        const auto fields = parts(in.words()[i], ':');
        const auto number = [&](size_t field) { return Words::to_int(fields[field]); };
        if (fields.size() < 4 || !_is_seat(number(0))) continue;
        VsStats& stats = table.vs_stats[number(0)] = {number(1), number(2), number(3)};
        if (fields.size() > 4) table.vs_wins[number(0)] = *(stats.wins = number(4));
        if (fields.size() > 5) stats.combo = number(5);
    }
}

void NetClient::_handle_vschar(const Line& in) {
    const int slot = in.number(0), run = _run;
    const std::string key = lower(in.word(1)), costume = in.word(2) == "-" ? "" : lower(in.word(2));
    const bool named = in.words().size() > 2;
    _table().vs_chars[slot] = key;
    if (named) _table().vs_costumes[slot] = costume;
    _tell(vs_char_changed, slot, key);
    if (named && run == _run) _tell(vs_costume_changed, slot, costume);
    if (run != _run || slot <= 0 || slot != _table().our_slot || _table().is_spectating) return;
    const std::string saved = Settings->costume_for(key);
    if (!saved.empty() && saved != _table().vs_costumes[slot]) send_vs_costume(saved);
}

std::string NetClient::arena_view(
    const std::string& named, const std::string& preference, const std::string& rolled) const {
    const auto known = arenas();
    if (named.empty() || contains(known, named)) return named;
    const std::string& wanted = preference == "random" ? rolled : preference;
    if (contains(known, wanted)) return wanted;
    return known.empty() ? named : known[size_t(Random().range(0, int(known.size()) - 1))];
}
void NetClient::_handle_vsarena(const Line& in) {
    const std::string key = lower(in.text());
    std::string& shown = _table().vs_arena;
    if (key != _arena_named || shown.empty()) {
        _arena_named = key;
        shown = arena_view(key, lower(Settings->preferred_arena), _arena_rolled);
    }
    _tell(vs_arena_changed, shown);
}
void NetClient::_handle_mwait(const Line& in) {
    const std::string room = in.word(2);
    match_waiting.emit(in.words()[0] == "1", in.number(1, -1), room.empty() || room == "-" ? current_channel : room);
}

// ---- raids

void NetClient::_handle_raid(const Line& in) {
    Table& table = _table();
    if (in.args.starts_with("over")) {
        table.raid_active = false;
        return _tell(raid_over, Protocol::first_int(in.args.substr(4)) == 1);
    }
    if (in.words().size() < 7) return;
    int* const values[] = {&table.raid_hull, &table.raid_hull_max, &table.raid_phase, &table.raid_shields,
        &table.raid_shield_dmg, &table.raid_shield_max, &table.raid_aggro};
    for (size_t i = 0; i < std::size(values); ++i) *values[i] = in.number(i);
    table.raid_active = true;
    _tell(raid_state, in.number(0), in.number(1), in.number(2), in.number(3), in.number(4), in.number(5), in.number(6));
}
void NetClient::_handle_raidstats(const Line& in) {
    std::map<int, RaidStats> seats;
    for (const auto piece : filled_parts(in.words()[1], ','))
        if (const auto fields = filled_parts(piece, ':'); fields.size() >= 2 && _is_seat(Words::to_int(fields[0])))
            seats[Words::to_int(fields[0])] = {
                Words::to_int(fields[1]), fields.size() > 2 && Words::to_int(fields[2]) == 1};
    _tell(raid_stats, in.number(0), seats);
}
