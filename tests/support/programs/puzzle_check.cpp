// Plays the daily puzzles of the coming days with the real rules, and says of each whether it can be solved and whether
// its par is fair. Then plays every designed map, one piece a second, and says whether a player can live there, and
// whether the round ends.
//
//   puzzle_check [DAYS] [NAME]    after every change of assets/data/daily_puzzles_v2.json or assets/maps.json
//
// A par is fair when good play beats it on most days, but not by more than half: a bonus has to be earned, and has to
// be there to earn. Pars in milliseconds count pieces, at the pace of a practised player.
#include "base/clock.h"
#include "base/frame_internal.h"
#include "base/frame_loop.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/system/files.h"
#include "support/puzzle_solver.h"
#include "support/scratch_folder.h"
#include <algorithm>
#include <cstdio>

namespace {

// How long a player takes for a piece, and MS_TO_PLAN once before he empties a board
constexpr int MS_RACING = 1000, MS_DIGGING = 2000, MS_PLANNING = 5000, MS_TO_PLAN = 10'000;
constexpr size_t BEAM = 16;
constexpr int MOST_PIECES = 250, ENDURANCE_PIECES = 60;
constexpr int MAP_RUNS = 5, MOST_SECONDS = 900;

std::vector<int> known_pieces() {
    std::vector<int> types{Game->active.type};
    types.insert(types.end(), Game->next_types.begin(), Game->next_types.end());
    types.insert(types.end(), Game->daily.seq.begin() + long(Game->daily.seq_i), Game->daily.seq.end());
    return types;
}

void put_down(const Place& place) {
    const int states = Pieces::rotation_count(place.type);
    const int turns = (place.rot - Game->active.rot + states) % states;
    if (turns == 3) Game->rotate(-1);
    else
        for (int i = 0; i < turns; ++i) Game->rotate(1);
    while (Game->active.col != place.col && Game->move(place.col < Game->active.col ? -1 : 1)) {}
    Game->hard_drop();
}

// ---- Rows, points and four-row clears: the most promising ways through the pieces that a player sees

struct Way {
    BlockStack stack;
    const Place* first = nullptr;
    double gained = 0, value = 0;
};

double tidiness(const BlockStack& stack, bool for_quads) {
    double value = -3.0 * stack.transitions() - 20 * stack.holes() - stack.cover() - 0.2 * stack.blocks();
    if (stack.height() > 10) value -= 15.0 * (stack.height() - 10);
    return for_quads ? value + 40 * std::min(8, stack.ready_rows()) : value;
}
const Place* best_place(const std::vector<int>& types, bool for_quads) {
    std::vector<Way> ways{{BlockStack(Game->field)}};
    for (size_t i = 0; i < std::min<size_t>(3, types.size()); ++i) {
        std::vector<Way> next;
        for (const Way& way : ways)
            for (const Place& place : places(types[i])) {
                Way to = way;
                const int rows = to.stack.drop(place.shape, place.col);
                if (rows == BlockStack::OVERFLOW) continue;
                if (!to.first) to.first = &place;
                to.gained += for_quads ? (rows == 4 ? 400 : -10 * rows) : 30 * rows;
                to.value = to.gained + tidiness(to.stack, for_quads);
                next.push_back(to);
            }
        if (next.empty()) break;
        std::stable_sort(next.begin(), next.end(), [](const Way& a, const Way& b) { return a.value > b.value; });
        if (next.size() > BEAM) next.resize(BEAM);
        ways = std::move(next);
    }
    return ways[0].first;
}

// ---- The first row in the fewest moves

struct Fewest {
    int moves = 99;
    std::vector<const Place*> path;
};
void find_fewest(const BlockStack& stack, const std::vector<int>& types, const std::vector<int>& rots, size_t i,
    int moves, std::vector<const Place*>& path, Fewest& best) {
    if (i == types.size() || moves + 1 >= best.moves) return;
    const int states = Pieces::rotation_count(types[i]);
    for (const Place& place : places(types[i])) {
        const int turns = (place.rot - rots[i] + states) % states;
        const int sum = moves + std::min(turns, states - turns) + std::abs(place.col - 5) + 1;
        if (sum >= best.moves) continue;
        BlockStack after = stack;
        const int rows = after.drop(place.shape, place.col);
        if (rows == BlockStack::OVERFLOW) continue;
        path.push_back(&place);
        if (rows) best = {sum, path};
        else find_fewest(after, types, rots, i + 1, sum, path, best);
        path.pop_back();
    }
}
std::vector<const Place*> fewest_moves(const std::vector<int>& types) {
    std::vector<int> rots{Game->active.rot};
    rots.insert(rots.end(), Game->next_rots.begin(), Game->next_rots.end());
    Fewest best;
    std::vector<const Place*> path;
    find_fewest(BlockStack(Game->field), types, rots, 0, 0, path, best);
    return best.path;
}

void play() {
    const std::string type = Game->daily.type;
    std::vector<const Place*> plan;
    if (type == "clear_board") plan = BoardEmptier(BlockStack(Game->field), known_pieces()).path;
    if (type == "fewest_moves") plan = fewest_moves(known_pieces());
    const int most = type == "endurance" ? ENDURANCE_PIECES : MOST_PIECES;
    for (size_t i = 0; Game->in_game && !Game->dead && Game->pieces_dropped < most;) {
        if (Game->active.type) {
            const Place* place =
                i < plan.size() ? plan[i++] : best_place(known_pieces(), type == "quads" || type == "score");
            if (!place) break;
            put_down(*place);
        }
        Game->step(0.016f);
    }
}

struct Record {
    Map puzzle;
    int plays = 0, solved = 0;
    std::vector<int> results{};
};

int result_of(const std::string& type) {
    if (type == "fewest_moves") return Game->moves_made;
    if (type == "quads") return Game->daily.quads;
    if (type == "score" || type == "endurance") return Game->score;
    if (type == "clear_board") return MS_TO_PLAN + Game->pieces_dropped * MS_PLANNING;
    return Game->pieces_dropped * (type == "sprint" ? MS_RACING : type == "dig" ? MS_DIGGING : 1);
}
bool solved(const std::string& type) {
    if (type == "quads") return Game->daily.met && Game->daily.quads > 0;
    if (type == "endurance") return Game->total_lines >= 5;
    return Game->daily.met;
}

const char* fault_of(const Record& of) {
    if (!of.plays) return "never dealt: ask for more days";
    const std::string type = of.puzzle["type"].text();
    if (type == "clear_board" ? of.solved < of.plays : of.solved * 10 < of.plays * 9) return "CAN'T BE SOLVED";
    if (type == "score" || type == "endurance" || type == "quads") return "";
    const int par = of.puzzle["par"].integer(), usual = of.results[of.results.size() / 2];
    const auto beaten =
        std::count_if(of.results.begin(), of.results.end(), [par](int result) { return result <= par; });
    if (size_t(beaten) * 10 < of.results.size() * 7) return "PAR TOO HARD";
    return par > usual * 3 / 2 + 1 ? "PAR TOO EASY" : "";
}

int check_puzzles(int days, const std::string& only) {
    std::vector<Record> records;
    for (const Value& puzzle : DailyPuzzles::library_v2()) records.push_back({puzzle.map()});
    for (int day = 0; day < days; ++day) {
        held_time.us += 86'400'000'000;
        const DayRecord today = DailyPuzzles::for_today();
        if (!only.empty() && today.puzzle["name"].text() != only) continue;
        Game->start_local_game({.mode = "daily"});
        play();
        Record& record = records[size_t(today.puzzle_id)];
        const std::string type = record.puzzle["type"].text();
        ++record.plays;
        record.solved += solved(type);
        record.results.push_back(result_of(type));
        Game->abort_game();
    }

    int faults = 0;
    for (Record& record : records) {
        if (!only.empty() && !record.plays) continue;
        std::sort(record.results.begin(), record.results.end());
        const char* fault = fault_of(record);
        faults += *fault != 0;
        const auto result = [&record](size_t tenths) {
            return record.plays ? record.results[(record.results.size() - 1) * tenths / 10] : 0;
        };
        std::printf("%-13s %-22s solved %2d/%2d  par %6d  results %d %d %d %d  %s\n",
            record.puzzle["type"].text().c_str(), record.puzzle["name"].text().c_str(), record.solved, record.plays,
            record.puzzle["par"].integer(), result(0), result(5), result(7), result(10), fault);
    }
    return faults;
}

int check_maps(FakeTime& time, const std::string& only) {
    int faults = 0;
    const Value maps = parse_json(read_file("assets/maps.json").value_or("")).value_or(Value());
    for (const Value& map : maps.list()) {
        if (!only.empty() && map["name"].text() != only) continue;
        std::vector<int> rows, seconds;
        for (int run = 0; run < MAP_RUNS; ++run) {
            Game->map.choose(map.map());
            Game->start_local_game({.mode = "map"});
            while (Game->playing && now_ms() - Game->start_time_ms < MOST_SECONDS * 1000) {
                if (Game->active.type)
                    if (const Place* place = best_place(known_pieces(), false)) put_down(*place);
                time.advance_ms(1000);
            }
            rows.push_back(Game->total_lines);
            seconds.push_back(int(((Game->end_time_ms ? Game->end_time_ms : now_ms()) - Game->start_time_ms) / 1000));
            Game->abort_game();
        }
        std::sort(rows.begin(), rows.end());
        std::sort(seconds.begin(), seconds.end());
        const char* fault = rows[MAP_RUNS / 2] < 15               ? "TOO HARD"
                          : seconds[MAP_RUNS / 2] >= MOST_SECONDS ? "NEVER ENDS"
                                                                  : "";
        faults += *fault != 0;
        std::printf("map           %-22s rows %3d %3d %3d  seconds %3d %3d %3d  %s\n", map["name"].text().c_str(),
            rows.front(), rows[MAP_RUNS / 2], rows.back(), seconds.front(), seconds[MAP_RUNS / 2], seconds.back(),
            fault);
    }
    return faults;
}

}

int main(int count, char** words) {
    const int days = count > 1 ? std::atoi(words[1]) : 3000;
    const std::string only = count > 2 ? words[2] : "";
    const ScratchFolder folder;
    FakeTime time;
    Settings.start();
    Net.start();
    Game.start();
    const int faults = check_puzzles(days, only) + check_maps(time, only);
    std::printf("%d faults\n", faults);
    Game.stop();
    Net.stop();
    Settings.stop();
    return faults != 0;
}
