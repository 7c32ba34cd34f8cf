#include "game/map_run.h"
#include "game/game.h"
#include "platform/system/files.h"
#include <algorithm>
#include <numeric>

static constexpr int W = GameRules::W, H = GameRules::H;

const List& MapRun::all() {
    if (_all.empty()) _all = parse_json(read_file("assets/maps.json").value_or("")).value_or(Value()).list();
    return _all;
}

Map MapRun::choose_any() {
    return _chosen = all().empty() ? Map() : all()[size_t(Random().range(0, int(all().size()) - 1))].map();
}

void MapRun::_show(const Field& to) {
    _game.lay_field(to);
    _game.our_field_changed.emit();
}

Field MapRun::enter(const Map& map, int64_t from_ms) {
    on = true;
    if (map.size()) _take_rules(map);
    const Field board = map.size() ? field_of(map["field"].list()) : _maze();
    _next_rows_ms = from_ms + _rows_every_s * int64_t(1000);
    return board;
}

void MapRun::begin() {
    if (all().empty()) return _show(_maze());
    Map map = std::exchange(_chosen, {});
    if (!map.size()) map = all()[size_t(_game.rng->random(int(all().size())))].map();
    on = true;
    _take_rules(map);
    score_key = "map:" + name;
    _show(field_of(map["field"].list()));
}

void MapRun::begin_with_bots() {
    if (!_chosen.size()) return;
    const Map map = std::exchange(_chosen, {});
    on = true;
    _take_rules(map);
    const Field layout = field_of(map["field"].list());
    for (const auto& bot : std::vector(_game.bots)) {
        bot->field = layout;
        bot->reset_queue();
        _game.push_bot(*bot);
    }
    _show(layout);
}

void MapRun::_take_rules(const Map& map) {
    name = map["name"].text("Map");
    designer = map["designer"].text("unknown");

    if (const List& block = map["block"].list(); block.size() == 7) {
        constexpr int TYPES[] = {3, 4, 7, 2, 5, 1, 6};   // J, S, O, L, Z, T, I
        std::array<int, 8> weights{};
        for (size_t i = 0; i < 7; ++i) weights[size_t(TYPES[i])] = std::clamp(block[i].integer(), 0, 1000);
        const bool any = std::accumulate(weights.begin(), weights.end(), 0) > 0;
        _game.piece_weights = any ? weights : std::array<int, 8>{0, 1, 1, 1, 1, 1, 1, 1};
    }
    if (const List& special = map["special"].list(); special.size() == 9) {
        _game.special_weights.assign(13, 0);
        for (size_t i = 0; i < 9; ++i) _game.special_weights[i + 1] = std::clamp(special[i].integer(), 0, 1000);
    }
    if (const List& rules = map["rules"].list(); rules.size() >= 7) {
        _game.classic = rules[0].integer() != 0;
        _game.lines_per_level = std::max(1, rules[1].integer());
        _game.level_inc = rules[2].integer();
        _game.lines_per_special = std::max(1, rules[3].integer());
        _game.inventory_cap = std::max(1, rules[5].integer());
        _game.specials_added = rules[6].integer();
    }

    const List& sudden = map["sd"].list();
    const auto number = [&sudden](size_t place, int otherwise) {
        return place < sudden.size() ? sudden[place].integer(otherwise) : otherwise;
    };
    _next_rows_ms = _game.start_time_ms + number(0, 180) * int64_t(1000);
    _rows = std::max(1, number(1, 1));
    _rows_every_s = std::max(1, number(2, 30));
}

void MapRun::step(int64_t now) {
    if (now < _next_rows_ms) return;
    _next_rows_ms = now + _rows_every_s * int64_t(1000);
    if (_game.playing && !_game.dead) _game.add_lines(_rows, false);
    _game.send_rows_to_bots(_rows, 1);
}

Field MapRun::_maze() {
    name = "Maze";
    designer = "generated";
    Field maze{};
    for (int r = 0; r < 10; ++r)
        for (int col = 1; col <= W; ++col) {
            const bool hole = col == 1 + r % W || col == 1 + (3 * r + 4) % W;
            maze[size_t(Protocol::idx(col, H - r))] = uint8_t(hole ? 0 : (col + r) % 5 + 1);
        }
    return maze;
}

Field MapRun::field_of(const List& rows) {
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
