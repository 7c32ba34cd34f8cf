#include "ui/records/room_records.h"
#include "core/month_log.h"
#include "core/room_name.h"
#include "core/settings.h"
#include "game/fighters.h"
#include "game/game.h"
#include "net/net.h"
#include "ui/connect/channel_cards.h"
#include "ui/frame/main_screen.h"
#include "ui/records/days.h"
#include "ui/records/last_round.h"
#include "ui/records/records.h"
#include <algorithm>
#include <tuple>

namespace {

struct {
    const char *art, *key, *label;
} constexpr MODE_OF[] = {{"pure", "pure", "Pure"}, {"cookies", "specials", "Specials"},
    {"nova", "specials", "Specials"}, {"arena", "pugilox", "Pugilox"}, {"orbit", "orbit", "Orbit"},
    {"sniper", "sniper", "Sniper"}, {"raid", "raid", "Zarerivor"}, {"survival", "survival", "Survival"},
    {"bot", "cpu", "vs CPU"}};

void add(Map& entry, const char* key, int by = 1) { entry.set(key, entry[key].integer() + by); }

// Of the rooms with the fewest games the one played longest ago: a server may make up rooms without end.
void forget_least(Map& rooms, std::string_view running) {
    const auto worth = [running](const Map::Entry& room) {
        return std::tuple(room.first == running, room.second["games"].integer(), room.second["last"].text());
    };
    while (rooms.size() > RoomRecords::MOST_ROOMS) {
        const auto least =
            std::min_element(rooms.begin(), rooms.end(), [&worth](auto& a, auto& b) { return worth(a) < worth(b); });
        rooms.erase(std::string(least->first));
    }
}

}

RoomRecords::RoomRecords(MainScreen& main) : _main(main) {
    Game->game_started.connect(this, &RoomRecords::_start);
    Game->game_ended.connect(this, [this](bool we_won) {
        if (Net->raid_active) return;
        const LastRound& last = *_main.records->last_round;
        if (last.was_undecided()) _game_key.clear();   // counted as played, but neither as won nor as lost
        else _end(last.won(we_won));
    });
    Net->raid_over.connect(this, &RoomRecords::_end);   // comes before or after `game_ended`
    Net->vs_match_over.connect(this, &RoomRecords::_fight_over);
    Net->disconnected.connect(this, [this] { _game_key.clear(); });
}

std::string RoomRecords::history_key(std::string_view room) {
    const std::string name = room_key(room);
    const size_t dash = name.rfind('-');
    return dash != name.npos && dash > 0 && whole_number(name.substr(dash + 1)) ? name.substr(0, dash) : name;
}

Map RoomRecords::merged() const {
    Map out;
    for (auto& [stored, value] : Settings->channel_history) {
        if (!value.is_map()) continue;
        const std::string key = history_key(stored);
        Map entry = out[key].map();
        for (auto& [field, one] : value.map()) {
            if (field == "games" || field == "wins") add(entry, field.c_str(), one.integer());
            else if (field == "last") entry.set(field, std::max(entry[field].text(), one.text()));
            else if (!entry.has(field) || stored == key) entry.set(field, one);
        }
        out.set(key, entry);
    }
    return out;
}

void RoomRecords::_start() {
    _game_key.clear();
    const std::string room = room_name(Net->current_channel);
    if (Game->local_game || Game->replay_out || Net->is_spectating || !Net->is_connected_to_server() || room.empty())
        return;
    _game_key = history_key(room);
    Map entry = Settings->channel_history[_game_key].map();
    const auto& weights = Game->special_weights;
    entry.set("name", room.substr(0, _game_key.size()));   // keeps its letter case, unlike the key
    entry.set("last", local_day());
    add(entry, "games");
    entry.set("delay", Game->piece_delay_ms);
    entry.set("specials",
        weights.size() > 1 && std::any_of(weights.begin() + 1, weights.end(), [](int weight) { return weight > 0; }));
    entry.set("sniper", Net->sniper_mode);
    entry.set("clean", Net->clean_garbage);
    entry.set("lps", Game->lines_per_special);
    entry.set("cap", Game->inventory_cap);
    Settings->channel_history.set(_game_key, entry);
    forget_least(Settings->channel_history, _game_key);
    Settings->save_settings();
}

void RoomRecords::_end(bool we_won) {
    const std::string key = std::exchange(_game_key, {});
    if (key.empty() || !Settings->channel_history.has(key)) return;
    Map entry = Settings->channel_history[key].map();
    if (we_won) add(entry, "wins");
    Settings->channel_history.set(key, entry);
    MonthLog::online_game(entry["name"].text(key), we_won);
    Settings->win_streak = we_won ? Settings->win_streak + 1 : 0;
    Settings->best_win_streak = std::max(Settings->best_win_streak, Settings->win_streak);
    Settings->save_settings();
}

void RoomRecords::_fight_over(int winner) {
    const std::string fighter = Net->fighter_of(Net->our_slot);
    const auto& roster = Fighters::roster();
    const bool known = std::binary_search(roster.begin(), roster.end(), fighter);   // a server may name anybody
    if (Net->is_spectating || Game->replay_out || Net->our_slot <= 0 || !known) return;
    const bool won = winner == Net->our_slot;
    Map record = Settings->fighter_record[fighter].map();
    add(record, "games");
    if (won) add(record, "wins");
    Settings->fighter_record.set(fighter, record);
    MonthLog::fight(fighter, won);
    Settings->save_settings();
    Net->send_vs_title(fighter);   // a game more may have brought the next title
}

RoomRecords::Mode RoomRecords::mode_of(const std::string& room) {
    const std::string art = ChannelCards::art_key(room);
    for (auto& mode : MODE_OF)
        if (art == mode.art) return {mode.key, mode.label};
    return {"other", "Other"};
}
std::vector<RoomRecords::Mode> RoomRecords::mode_rows() const {
    std::vector<Mode> rows;
    for (auto& [key, entry] : merged()) {
        const Mode mode = mode_of(entry["name"].text(key));
        auto row = std::find_if(rows.begin(), rows.end(), [&](auto& one) { return one.key == mode.key; });
        if (row == rows.end()) row = rows.insert(rows.end(), mode);
        row->games += entry["games"].integer();
        row->wins += entry["wins"].integer();
    }
    std::erase_if(rows, [](auto& row) { return row.games <= 0; });
    std::stable_sort(rows.begin(), rows.end(), [](auto& a, auto& b) { return a.games > b.games; });
    return rows;
}
