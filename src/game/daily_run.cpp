#include "game/daily_run.h"
#include "base/format.h"
#include "game/game.h"
#include <algorithm>

static constexpr int GOAL_BONUS = 100000;

void DailyRun::begin() {
    info = DailyPuzzles::for_today();
    const Map& puzzle = info.puzzle;
    type = puzzle["type"].text();
    name = puzzle["name"].text();
    desc = puzzle["desc"].text();
    goal = puzzle["goal"].integer();
    par = puzzle["par"].integer();
    seq = DailyPuzzles::seq_types(puzzle["seq"].text());

    _game.same_pieces = info.piece_seed;
    _game.piece_rng = _game.rng = std::make_shared<DelphiRandom>(DelphiRandom::delegating(_game.same_pieces));
    if (const List& weights = puzzle["pieces"].list(); weights.size() == _game.piece_weights.size())
        for (size_t piece = 1; piece < weights.size(); ++piece)
            _game.piece_weights[piece] = std::clamp(weights[piece].integer(), 0, 1000);

    if (type == "endurance") {
        _game.level = _game.start_level = std::max(1, goal);
        _game.lines_per_level = 1;
        _game.level_inc = 2;
    } else _game.lines_per_level = 9999;   // the level stays 1

    if (const List& rows = puzzle["field"].list(); !rows.empty()) {
        _game.lay_field(MapRun::field_of(rows));
        _game.our_field_changed.emit();
    }
}

void DailyRun::rows_cleared(int count) {
    if (!on()) return;
    if (count >= 4) ++quads;
    clears.push_back(std::min(count, 4));
    _game.score_clear(count);
    check_goal();
}

void DailyRun::check_goal() {
    if (!on() || done || !_game.in_game || _game.dead) return;
    const int rows = _game.total_lines, pieces = _game.pieces_dropped;
    bool reached = false, out_of_pieces = false;
    if (type == "sprint" || type == "dig" || type == "fewest_pieces") reached = rows >= goal;
    else if (type == "fewest_moves") reached = rows >= 1;
    else if (type == "score" || type == "quads") reached = pieces >= goal;
    else if (type == "clear_board") {
        reached = rows > 0 && _game.field == Field{};
        out_of_pieces = pieces >= int(seq.size());
    }
    if (!reached && !out_of_pieces) return;
    met = reached;
    finish();
    _game.end_game(reached);
}

void DailyRun::finish() {
    if (done) return;
    done = true;
    _game.set_score(_final_score());
}

int DailyRun::_final_score() const {
    if (type == "quads") return quads * GOAL_BONUS + _game.score;
    if (!met || type == "score" || type == "endurance") return _game.score;
    const auto better_than_par = [this](int64_t result) { return int(std::max<int64_t>(0, par - result)); };
    const int bonus = type == "fewest_moves"  ? better_than_par(_game.moves_made) * 250
                    : type == "fewest_pieces" ? better_than_par(_game.pieces_dropped) * 500
                                              : better_than_par(stats().ms) / 10;
    return GOAL_BONUS + bonus + _game.score;
}

DayRecord DailyRun::puzzle() const { return type.empty() ? DailyPuzzles::for_today() : info; }

std::string DailyRun::progress() const {
    if (!on()) return {};
    const int rows = std::min(_game.total_lines, goal), pieces = std::min(_game.pieces_dropped, goal);
    if (type == "sprint") return tr("Clear %d — %d/%d lines", goal, rows, goal);
    if (type == "dig") return tr("Dig %d rows — %d/%d", goal, rows, goal);
    if (type == "fewest_pieces") return tr("Clear %d — %d/%d — %d pieces", goal, rows, goal, _game.pieces_dropped);
    if (type == "fewest_moves") return tr("Complete a row — %d moves", _game.moves_made);
    if (type == "score") return tr("Score attack — %d/%d pieces — %d pts", pieces, goal, _game.score);
    if (type == "endurance") return tr("Freefall — L%d — %d pts", _game.level, _game.score);
    if (type == "clear_board") return tr("Clear the board — pieces to come: %s", pieces_left());
    if (type == "quads") return tr("4-line clears: %d — %d/%d pieces", quads, pieces, goal);
    return {};
}

std::string DailyRun::pieces_left() const {
    if (seq.empty()) return {};
    std::string text;
    const auto add = [&text](int type) { (text += text.empty() ? "" : " ") += DailyPuzzles::letter(type); };
    if (_game.active.type) add(_game.active.type);
    for (const int type : _game.next_types) add(type);
    for (size_t i = seq_i; i < seq.size(); ++i) add(seq[i]);
    return text.empty() ? "-" : text;
}

DailyRun::Stats DailyRun::stats() const {
    if (!on()) return {};
    const int64_t ms = (_game.end_time_ms ? _game.end_time_ms : _game.clock_ms()) - _game.start_time_ms;
    return {type, par, goal, quads, int(std::max<int64_t>(0, ms)), _game.pieces_dropped, _game.moves_made, clears};
}
