// Designed maps, read from assets/maps.json, and the maze that takes their place when there are none.
//
// A map may have: name, designer; field (rows from the top, "0" to "5" or a special's letter for each cell);
// block (weights of J, S, O, L, Z, T, I); special (weights of the specials 6 to 14); rules (rows sent by clears,
// rows a level, levels a step, rows a special, unused, places in the inventory, specials a time);
// sd (sudden death: seconds until the first garbage, rows each time, seconds between).
#include "game/game.h"
#include "platform/system/files.h"
#include <algorithm>
#include <numeric>

const List& GameRules::designed_maps() {
    if (_maps_cache.empty())
        _maps_cache = parse_json(read_file("assets/maps.json").value_or("")).value_or(Value()).list();
    return _maps_cache;
}

Map GameRules::pick_random_map() {
    const List& maps = designed_maps();
    return pending_map = maps.empty() ? Map() : maps[size_t(Random().range(0, int(maps.size()) - 1))].map();
}

// The room knows it already, as far as it sees the round.
void GameRules::lay_field(const Field& to) {
    _last_sent = field = to;
    garbage = {};
    active = {};
}

void GameRules::_show_layout(const Field& to) {
    _last_sent = field = to;
    our_field_changed.emit();
}

Field GameRules::enter_map(const Map& map, int64_t from_ms) {
    map_active = true;
    if (map.size()) _apply_map_rules(map);
    const Field board = map.size() ? map_field(map["field"].list()) : _generated_maze();
    _map_sd_next_ms = from_ms + _map_sd_secs * int64_t(1000);
    return board;
}

void GameRules::start_on_map() {
    const List& maps = designed_maps();
    if (maps.empty()) return _show_layout(_generated_maze());
    Map map = std::exchange(pending_map, {});
    if (!map.size()) map = maps[size_t(rng->random(int(maps.size())))].map();
    map_active = true;
    _apply_map_rules(map);
    _map_key = "map:" + map_name;
    _show_layout(map_field(map["field"].list()));
}

void GameRules::_apply_map_to_game() {
    if (!pending_map.size()) return;
    const Map map = std::exchange(pending_map, {});
    map_active = true;
    _apply_map_rules(map);
    const Field layout = map_field(map["field"].list());
    for (const auto& bot : std::vector(bots)) {
        bot->field = layout;
        bot->reset_queue();
        push_bot(*bot);
    }
    _show_layout(layout);
}

void GameRules::_apply_map_rules(const Map& map) {
    map_name = map["name"].text("Map");
    map_designer = map["designer"].text("unknown");

    if (const List& block = map["block"].list(); block.size() == 7) {
        constexpr int TYPES[] = {3, 4, 7, 2, 5, 1, 6};   // J, S, O, L, Z, T, I
        std::array<int, 8> weights{};
        for (size_t i = 0; i < 7; ++i) weights[size_t(TYPES[i])] = std::clamp(block[i].integer(), 0, 1000);
        const bool any = std::accumulate(weights.begin(), weights.end(), 0) > 0;
        piece_weights = any ? weights : std::array<int, 8>{0, 1, 1, 1, 1, 1, 1, 1};
    }
    if (const List& special = map["special"].list(); special.size() == 9) {
        special_weights.assign(13, 0);
        for (size_t i = 0; i < 9; ++i) special_weights[i + 1] = std::clamp(special[i].integer(), 0, 1000);
    }
    if (const List& rules = map["rules"].list(); rules.size() >= 7) {
        classic = rules[0].integer() != 0;
        lines_per_level = std::max(1, rules[1].integer());
        level_inc = rules[2].integer();
        lines_per_special = std::max(1, rules[3].integer());
        inventory_cap = std::max(1, rules[5].integer());
        specials_added = rules[6].integer();
    }

    const List& sudden = map["sd"].list();
    const auto number = [&sudden](size_t place, int otherwise) {
        return place < sudden.size() ? sudden[place].integer(otherwise) : otherwise;
    };
    _map_sd_next_ms = start_time_ms + number(0, 180) * int64_t(1000);
    _map_sd_lpa = std::max(1, number(1, 1));
    _map_sd_secs = std::max(1, number(2, 30));
}

void GameRules::_step_map(int64_t now) {
    if (now < _map_sd_next_ms) return;
    _map_sd_next_ms = now + _map_sd_secs * int64_t(1000);
    if (playing && !dead) add_lines(_map_sd_lpa, false);
    _send_rows_to_bots(_map_sd_lpa, 1);
}

Field GameRules::_generated_maze() {
    map_name = "Maze";
    map_designer = "generated";
    Field maze{};
    for (int r = 0; r < 10; ++r)
        for (int col = 1; col <= W; ++col) {
            const bool hole = col == 1 + r % W || col == 1 + (3 * r + 4) % W;
            maze[size_t(Protocol::idx(col, H - r))] = uint8_t(hole ? 0 : (col + r) % 5 + 1);
        }
    return maze;
}

Field GameRules::map_field(const List& rows) {
    Field board{};
    for (size_t row = 0; row < std::min(rows.size(), size_t(H)); ++row) {
        const std::string text = rows[row].text();
        for (size_t col = 0; col < std::min(text.size(), size_t(W)); ++col) {
            const char c = text[col];
            board[row * W + col] = uint8_t(c >= '0' && c <= '5' ? c - '0' : Protocol::spec_to_num({&c, 1}));
        }
    }
    return board;
}
