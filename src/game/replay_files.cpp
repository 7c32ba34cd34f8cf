#include "game/replay_files.h"
#include "base/clock.h"
#include "base/encoding.h"
#include "net/names.h"
#include "platform/system/files.h"
#include <algorithm>
#include <cctype>

namespace {

constexpr const char* INDEX = "replays/index";   // what records() found out, so that it reads each file once
constexpr int LONGEST_TEXT = 200;
constexpr int LONGEST_ROUND_MS = 24 * 3600 * 1000;
constexpr int BASE64_BOARD = 352;   // 264 bytes

bool is_replay_name(std::string_view name) { return name.ends_with(".json"); }

std::string mode_tag(const Map& head) {
    if (head["raid"].flag()) return "Zarerivor";
    if (head["versus"].flag()) return "Pugilox";
    return head["ball_mode"].text() == "orbit" ? "Orbit" : "";
}
ReplayRecord record_of(const std::string& path, const Map& head) {
    ReplayRecord record{.path = path, .date = head["date"].integer64()};
    for (auto& [seat, player] : head["players"].map())
        if (const auto number = whole_number(seat))
            record.players[int(*number)] = {player["nick"].text(), player["team"].text()};
    record.winner = head["winner"].integer();
    record.duration_ms = head["duration_ms"].integer();
    record.server = head["server"].text();
    record.web_url = head["web_url"].text();
    record.channel = head["channel"].text();
    record.tag = mode_tag(head);
    record.fav = head["fav"].flag();
    if (head["imported"].flag()) return record;
    record.own_seat = head["seat"].integer();
    if (head.has("won")) record.won = head["won"].flag();
    return record;
}
Map head_of(const Map& document) {
    Map head;
    for (const char* key : {"date", "players", "winner", "duration_ms", "server", "web_url", "channel", "raid",
             "versus", "ball_mode", "fav", "won", "seat", "imported"})
        if (const Value* value = document.find(key)) head.set(key, *value);
    return head;
}

// ---- what a document may hold. A value that doesn't fit reads as its default.

int in_range(const Value& value, int low, int high) { return std::clamp(value.integer(), low, high); }

Value seat(const Value& value) {
    const int n = value.integer();
    return n >= 1 && n <= 7 ? n : 0;
}
Value count(const Value& value) { return in_range(value, 0, 1'000'000); }
Value flag(const Value& value) { return value.flag(); }
Value part(const Value& value) { return std::clamp(value.real(), 0.0, 1.0); }
Value code(const Value& value) { return in_range(value, -Protocol::FIELD_HEIGHT, Protocol::LAST_SPECIAL); }
Value name(const Value& value) { return utf8_first(value.text(), LONGEST_NAME); }
Value text(const Value& value) { return utf8_first(value.text(), LONGEST_TEXT); }
Value key(const Value& value) { return ReplayFiles::is_key(value.text()) ? value.text() : ""; }
Value board(const Value& value) {
    const std::string cells = value.text();
    return cells.size() == BASE64_BOARD ? cells : "";
}
Value place(const Value& value) { return std::clamp(value.real(), -100.0, 100.0); }
Value config(const Value& value) { return value.map(); }   // the rules bring it into bounds, as they do for servers

using Check = Value (*)(const Value&);
template <Check check> Value by_seat(const Value& value) {
    Map out;
    for (auto& [at, one] : value.map())
        if (seat(at).integer()) out.set(at, check(one));
    return out;
}
template <Check check, size_t most> Value list_of(const Value& value) {
    List out;
    for (const Value& one : value.list())
        if (out.size() < most) out.push_back(check(one));
    return out;
}

struct Known {
    const char* key;
    Check check;
};
using Keys = std::vector<Known>;
Map only(const Keys& known, const Map& map) {
    Map out;
    for (auto& [key, check] : known)
        if (const Value* value = map.find(key)) out.set(key, check(*value));
    return out;
}

Value player(const Value& value) { return only({{"nick", name}, {"team", name}}, value.map()); }
Value point(const Value& value) { return only({{"x", place}, {"y", place}}, value.map()); }
Value standing(const Value& value) {
    return only({{"r", count}, {"hp", by_seat<count>}, {"w", by_seat<count>}}, value.map());
}
Value paddle(const Value& value) { return only({{"t", count}, {"c", list_of<list_of<place, 2>, 16>}}, value.map()); }

const Keys HEAD = {{"v", count}, {"mode", name}, {"server", text}, {"config", config}, {"players", by_seat<player>},
    {"winner", seat}, {"channel", text}, {"seat", seat}, {"raid", flag}, {"ball_mode", key}, {"ball_slot", seat},
    {"versus", flag}, {"vs_seats", list_of<seat, 2>}, {"vs_chars", by_seat<key>}, {"vs_costumes", by_seat<key>},
    {"vs_open", standing}, {"won", flag}, {"fav", flag}, {"web_url", text}, {"imported", flag}};

const std::map<std::string, Keys> EVENTS = {
    {"f", {{"s", seat}, {"b", board}}},
    {"sp", {{"to", seat}, {"c", code}, {"fr", seat}}},
    {"d", {{"s", seat}, {"ko", key}, {"by", seat}, {"byn", name}}},
    {"b", {{"s", seat}, {"b", list_of<point, 64>}, {"l", count}, {"p", paddle}, {"cp", list_of<list_of<place, 3>, 64>},
              {"bu", list_of<list_of<place, 2>, 64>}}},
    {"vs", {{"r", count}, {"hp", by_seat<count>}, {"w", by_seat<count>}}},
    {"ve", {{"n", name}, {"s", seat}, {"a", count}}},
    {"vx", {{"n", name}, {"s", seat}, {"ms", count}}},
    {"vc", {{"s", seat}, {"key", key}}},
    {"vk", {{"s", seat}, {"key", key}}},
    {"vm2", {{"s", seat}, {"f", part}}},
    {"vr", {{"r", count}, {"w", seat}, {"d", count}}},
    {"vm", {{"w", seat}}},
};

}   // namespace

std::string ReplayFiles::path_of(int64_t date) { return fmt("replays/%s.json", std::to_string(date)); }
int64_t ReplayFiles::claim_date(int64_t date) {
    // A claim may also fail because the folder can't be written
    while (!claim_file(path_of(date)) && file_exists(path_of(date))) ++date;
    return date;
}

double ReplayFiles::share_of_most(std::string_view json) {
    const auto begins_value = [](char c) { return c == ',' || c == '[' || c == '{'; };
    const auto values = std::count_if(json.begin(), json.end(), begins_value);
    return std::max(double(json.size()) / MOST_BYTES, double(values) / MOST_VALUES);
}
Map ReplayFiles::read(std::string_view path) {
    if (file_size(path) > MOST_BYTES) return {};
    const auto bytes = read_file(path);
    const auto document = bytes && share_of_most(*bytes) <= 1 ? parse_json(*bytes) : std::nullopt;
    return document ? document->map() : Map();
}
bool ReplayFiles::write(std::string_view path, const Map& document) {
    const std::string bytes = to_json(document);
    return share_of_most(bytes) <= 1 && write_file(path, bytes);
}
bool ReplayFiles::change(std::string_view path, std::string_view key, const Value& value) {
    Map document = read(path);
    if (!document.size()) return false;
    document.set(key, value);
    return write(path, document);
}

std::vector<ReplayRecord> ReplayFiles::records() {
    const auto known = parse_json(read_file(INDEX).value_or("{}"));
    const Map before = known ? known->map() : Map();
    Map index;
    std::vector<ReplayRecord> out;
    for (const std::string& name : list_files("replays")) {
        if (!is_replay_name(name)) continue;
        const std::string path = "replays/" + name;
        // The first number rises when head_of() keeps more: older entries are read anew then
        const std::string stamp =
            fmt("2 %s %s", std::to_string(file_size(path)), std::to_string(int64_t(file_time(path) * 1000)));
        const Map& entry = before[name].map();
        const Map head = entry["stamp"].text() == stamp ? entry["head"].map() : head_of(read(path));
        index.set(name, Map{{"stamp", stamp}, {"head", head}});
        if (head["date"].integer64() > 0) out.push_back(record_of(path, head));   // else it is no replay
    }
    if (!(index == before)) write_file(INDEX, to_json(index));
    std::stable_sort(out.begin(), out.end(), [](auto& a, auto& b) { return a.date > b.date; });
    return out;
}

void ReplayFiles::prune(const std::vector<ReplayRecord>& newest_first, int keep) {
    constexpr int HOUR = 3600;
    for (const std::string& name : list_files("replays")) {
        const auto date = is_replay_name(name) ? whole_number(name.substr(0, name.find('.'))) : std::nullopt;
        const bool is_old = date && double(*date) < unix_time() - HOUR;
        // An empty file was claimed by a game that was killed before it could save
        if (is_old && file_size(path_of(*date)) == 0) remove_file(path_of(*date));
    }
    for (const ReplayRecord& record : newest_first) {
        if (record.fav || keep-- > 0) continue;
        // The player may have starred the replay since the list was read
        if (const Map now = read(record.path); now.size() && !now["fav"].flag()) remove_file(record.path);
    }
}

bool ReplayFiles::is_key(std::string_view key) {
    return !key.empty() && key.size() <= 40
        && std::all_of(key.begin(), key.end(), [](char c) { return std::isalnum(uint8_t(c)) || c == '_'; });
}

std::optional<Field> ReplayFiles::board_of(const Value& base64) {
    const std::string bytes = from_base64(base64.text());
    Field field;
    if (bytes.size() != field.size()) return {};
    std::transform(bytes.begin(), bytes.end(), field.begin(), [](char byte) {
        const uint8_t cell = uint8_t(byte);
        return uint8_t(cell <= 21 || cell == Protocol::CONCRETE ? cell : 0);
    });
    return field;
}

Map ReplayFiles::checked(const Map& document) {
    const List& events = document["events"].list();
    if (!document["events"].is_list() || events.size() > size_t(MOST_EVENTS)) return {};
    Map out = only(HEAD, document);
    out.set("date", document["date"].integer64());
    out.set("duration_ms", in_range(document["duration_ms"], 0, LONGEST_ROUND_MS));
    List kept;
    kept.reserve(events.size());
    int last = 0;
    for (const Value& event : events) {
        const auto known = EVENTS.find(event["k"].text());
        if (known == EVENTS.end()) continue;
        Map one{{"k", known->first}, {"t", last = in_range(event["t"], last, LONGEST_ROUND_MS)}};
        for (auto& [key, check] : known->second)
            if (const Value* value = event.map().find(key)) one.set(key, check(*value));
        kept.push_back(std::move(one));
    }
    out.set("events", std::move(kept));
    return out;
}
