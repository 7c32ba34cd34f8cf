// The puzzle of the day as a solo mode. Everything random in a run comes from one generator with the day's seed.
#include "base/format.h"
#include "game/game.h"
#include <algorithm>

static constexpr int DAILY_COMPLETE_BONUS = 100000;

void GameRules::_start_daily() {
    daily.info = DailyPuzzles::for_today();
    const Map& puzzle = daily.info.puzzle;
    daily.type = puzzle["type"].text();
    daily.name = puzzle["name"].text();
    daily.desc = puzzle["desc"].text();
    daily.goal = puzzle["goal"].integer();
    daily.par = puzzle["par"].integer();
    daily.seq = DailyPuzzles::seq_types(puzzle["seq"].text());

    same_pieces = daily.info.piece_seed;
    piece_rng = rng = std::make_shared<DelphiRandom>(DelphiRandom::delegating(same_pieces));
    if (const List& weights = puzzle["pieces"].list(); weights.size() == piece_weights.size())
        for (size_t type = 1; type < piece_weights.size(); ++type) piece_weights[type] = std::clamp(weights[type].integer(), 0, 1000);

    if (daily.type == "endurance") {
        level = start_level = std::max(1, daily.goal);
        lines_per_level = 1;
        level_inc = 2;
    } else
        lines_per_level = 9999;                              // the level stays 1

    if (const List& rows = puzzle["field"].list(); !rows.empty()) {
        garbage = {};
        _show_layout(_map_layout(rows));
    }
}

void GameRules::_daily_tick() {
    if (!is_daily() || daily.done || !in_game || dead) return;
    const std::string& type = daily.type;
    bool over = false, met = false;
    if (type == "sprint" || type == "dig" || type == "fewest_pieces") over = met = total_lines >= daily.goal;
    else if (type == "fewest_moves") over = met = total_lines >= 1;
    else if (type == "score" || type == "quads") over = met = pieces_dropped >= daily.goal;
    else if (type == "clear_board") {
        met = total_lines > 0 && _field_empty();
        over = met || pieces_dropped >= int(daily.seq.size());
    }
    if (!over) return;
    daily.met = met;
    _finish_daily();
    end_game(met);                                           // its pieces may have run out before
}

void GameRules::_finish_daily() {
    if (daily.done) return;
    daily.done = true;
    _set_score(_daily_final_score());
}

int GameRules::_daily_final_score() const {
    const std::string& type = daily.type;
    if (type == "quads") return daily.quads * DAILY_COMPLETE_BONUS + score;
    if (!daily.met || type == "score" || type == "endurance") return score;
    const auto better_than_par = [this](int64_t result) { return int(std::max<int64_t>(0, daily.par - result)); };
    const int bonus = type == "fewest_moves"    ? better_than_par(moves_made) * 250
                      : type == "fewest_pieces" ? better_than_par(pieces_dropped) * 500
                                                : better_than_par(daily_share_stats().ms) / 10;
    return DAILY_COMPLETE_BONUS + bonus + score;
}

DayRecord GameRules::daily_meta() const { return daily.type.empty() ? DailyPuzzles::for_today() : daily.info; }

std::string GameRules::daily_hud() const {
    if (!is_daily()) return {};
    const std::string& type = daily.type;
    const int goal = daily.goal, rows = std::min(total_lines, goal), pieces = std::min(pieces_dropped, goal);
    if (type == "sprint") return tr("Clear %d — %d/%d lines", goal, rows, goal);
    if (type == "dig") return tr("Dig %d rows — %d/%d", goal, rows, goal);
    if (type == "fewest_pieces") return tr("Clear %d — %d/%d — %d pieces", goal, rows, goal, pieces_dropped);
    if (type == "fewest_moves") return tr("Complete a row — %d moves", moves_made);
    if (type == "score") return tr("Score attack — %d/%d pieces — %d pts", pieces, goal, score);
    if (type == "endurance") return tr("Freefall — L%d — %d pts", level, score);
    if (type == "clear_board") return tr("Clear the board — pieces to come: %s", daily_seq_left());
    if (type == "quads") return tr("4-line clears: %d — %d/%d pieces", daily.quads, pieces, goal);
    return {};
}

std::string GameRules::daily_seq_left() const {
    if (!_daily_seq_on()) return {};
    std::string text;
    const auto add = [&text](int type) { (text += text.empty() ? "" : " ") += DailyPuzzles::letter(type); };
    if (active.type) add(active.type);
    for (const int type : next_types) add(type);
    for (size_t i = daily.seq_i; i < daily.seq.size(); ++i) add(daily.seq[i]);
    return text.empty() ? "-" : text;
}

GameRules::DailyStats GameRules::daily_share_stats() const {
    if (!is_daily()) return {};
    const int64_t ms = (end_time_ms ? end_time_ms : clock_ms()) - start_time_ms;
    return {daily.type, daily.par, daily.goal, daily.quads, int(std::max<int64_t>(0, ms)), pieces_dropped, moves_made, daily.clears};
}
