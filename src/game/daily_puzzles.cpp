#include "game/daily_puzzles.h"
#include "base/clock.h"
#include "base/format.h"
#include "base/utf8.h"
#include "platform/system/files.h"

namespace {

constexpr std::string_view LETTERS = "?TLJSZIO";   // by type
constexpr size_t WIDTH = 12, HEIGHT = 22;

struct Well {
    const char* name;
    int ws, ww, h, col, par;
};
constexpr Well WELLS[] = {
    {"The Slot", 5, 2, 5, 1, 5},
    {"Left Chute", 2, 2, 6, 2, 5},
    {"Right Chute", 8, 2, 6, 3, 5},
    {"Deep Shaft", 5, 2, 8, 4, 6},
    {"Edge Drop", 0, 2, 5, 5, 4},
    {"Quick Slot", 6, 2, 4, 1, 4},
    {"Center Gap", 4, 2, 7, 2, 6},
    {"Offset Well", 7, 2, 6, 3, 5},
};

// From the bottom row up, columns from 1
struct DigField {
    const char* name;
    char color;
    std::vector<int> holes;
    int par;
};
const DigField DIG_FIELDS[] = {
    {"Trench Run", '1', {7, 4, 9, 3, 8, 6, 10}, 45000},
    {"Cheese Grater", '2', {6, 8, 2, 10, 7, 4, 9, 3, 8, 6}, 60000},
    {"Fault Line", '3', {6, 10, 3, 7, 4, 9}, 33000},
};

// par: for each unit of the goal
struct Kind {
    const char *name, *type;
    int goals[3], par;
    const char* desc;
};
constexpr Kind KINDS[] = {
    {"Line Rush %d", "sprint", {10, 20, 40}, 2200, "Clear %d lines as fast as possible."},
    {"Score Attack %d", "score", {20, 30, 50}, 0, "Score as many points as you can in %d pieces."},
    {"Economy %d", "fewest_pieces", {4, 6, 8}, 4, "Clear %d lines using the fewest pieces."},
    {"Freefall L%d", "endurance", {30, 50, 70}, 0, "Survive from level %d — score before you top out."},
};
constexpr int KINDS_MADE = 89;

Map puzzle(std::string name, const char* type, int goal, int par, List field, std::string desc) {
    return {{"name", std::move(name)}, {"type", type}, {"goal", goal}, {"par", par}, {"field", std::move(field)},
        {"desc", std::move(desc)}};
}

List dig_rows(const DigField& dig) {
    List rows(HEIGHT, std::string(WIDTH, '0'));
    for (size_t i = 0; i < dig.holes.size(); ++i) {
        std::string row(WIDTH, dig.color);
        row[size_t(dig.holes[i] - 1)] = '0';
        rows[HEIGHT - 1 - i] = row;
    }
    return rows;
}

}

std::string DailyPuzzles::utc_day() {
    const Date date = utc_date(unix_time());
    return fmt("%d-%02d-%02d", date.year, date.month, date.day);
}

uint32_t DailyPuzzles::hash_str(std::string_view text) {
    uint64_t hash = 0;
    for (size_t at = 0; at < text.size();) hash = (hash * 131 + next_character(text, at)) % 2000000011;
    return uint32_t(hash);
}

List DailyPuzzles::library() {
    List all;
    for (const Well& well : WELLS)
        all.push_back(puzzle(well.name, "fewest_moves", 1, well.par, well_rows(well.ws, well.ww, well.h, well.col),
            "Drop into the well and clear a line — in the fewest moves."));
    for (const DigField& dig : DIG_FIELDS) {
        const int goal = int(dig.holes.size());
        all.push_back(puzzle(
            dig.name, "dig", goal, dig.par, dig_rows(dig), fmt("Clear all %d garbage rows as fast as you can.", goal)));
    }
    for (int i = 0; i < KINDS_MADE; ++i) {
        const Kind& kind = KINDS[i % 4];
        const int goal = kind.goals[i / 4 % 3];
        all.push_back(puzzle(fmt(kind.name, goal), kind.type, goal, goal * kind.par, {}, fmt(kind.desc, goal)));
    }
    return all;
}

const List& DailyPuzzles::library_v2() {
    static List puzzles;
    if (puzzles.empty())
        puzzles = parse_json(read_file("assets/data/daily_puzzles_v2.json").value_or("")).value_or(Value()).list();
    return puzzles;
}

List DailyPuzzles::library_for(std::string_view day) {
    return day >= V2_FROM && !library_v2().empty() ? library_v2() : library();
}

List DailyPuzzles::well_rows(int ws, int ww, int h, int col) {
    std::string filled(WIDTH, char('0' + col));
    filled.replace(size_t(ws), size_t(ww), size_t(ww), '0');
    List rows(HEIGHT, std::string(WIDTH, '0'));
    std::fill(rows.end() - h, rows.end(), Value(filled));
    return rows;
}

std::string DailyPuzzles::letter(int type) {
    return std::string(1, LETTERS[type > 0 && size_t(type) < LETTERS.size() ? size_t(type) : 0]);
}
std::vector<int> DailyPuzzles::seq_types(std::string_view letters) {
    std::vector<int> types;
    for (const char c : letters)
        if (const size_t type = LETTERS.find(c, 1); type != LETTERS.npos) types.push_back(int(type));
    return types;
}

DayRecord DailyPuzzles::for_day(std::string_view day) {
    const List puzzles = library_for(day);
    const size_t id = hash_str("zelvarin-daily-idx|" + std::string(day)) % puzzles.size();
    return {std::string(day), int(id), puzzles[id].map(), hash_str("zelvarin-daily-pieces|" + std::string(day))};
}
DayRecord DailyPuzzles::for_today() { return for_day(utc_day()); }
