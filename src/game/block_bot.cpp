#include "game/block_bot.h"
#include "game/pieces.h"
#include <algorithm>
#include <numeric>

namespace {
constexpr int W = BlockStack::W, H = BlockStack::H;

// "Overclock" makes CPU players hurry: a piece comes early, often in a worse place, and may not get all the way there.
constexpr double OC_PACE = 0.7, OC_MISS = 0.6, OC_SHORT = 0.35;
constexpr int OC_TOPK = 6, OC_MIN_PIECES = 3, SPAWN_COL = 5;
// "Pounce" hides the pieces to come, and whoever plays without a plan errs more.
constexpr double POUNCE_MISS = 0.9;
constexpr int POUNCE_TOPK = 6;
constexpr double MIRROR_FOOLS = 0.4;   // part of the pieces that "mirror" misleads; people see through it at times, too
// Part of the pace by which placements come sooner or later: nobody plays like a clock
constexpr double UNEVEN = 0.6;
constexpr double SPEEDUP = 0.015;   // seconds that each cleared row takes off the pace

double by_speed(int speed, double slowest, double fastest) {
    return slowest + (fastest - slowest) * (std::clamp(speed, 1, 5) - 1) / 4;
}
}

BlockBot::BlockBot(int slot, int difficulty, int speed, Random rng, const RoomRules& rules)
    : slot(slot), drop_interval(by_speed(speed, 2.6, 0.85)), difficulty(std::clamp(difficulty, 1, 5)), rng(rng),
      _rules(&rules), _drop_floor(by_speed(speed, 1.6, 0.65)) {
    apply_difficulty(difficulty);
    _drop_t = this->rng.real() * 0.8 * drop_interval;   // CPU players that are made together don't move in step
    _refill();
}

void BlockBot::apply_difficulty(int level) {
    constexpr Skill BY_LEVEL[] = {{0.45, 9, 0}, {0.36, 9, 0}, {0.28, 7, 1}, {0.23, 5, 2}, {0, 3, 3}};
    skill = BY_LEVEL[std::clamp(level, 1, 5) - 1];
}

int BlockBot::height() const { return BlockStack(field).height(); }
int BlockBot::holes() const { return BlockStack(field).holes(); }
int BlockBot::danger_height() const {
    for (int row = 1; row <= H; ++row) {
        const auto cells = field.begin() + Protocol::idx(1, row);
        if (W - std::count(cells, cells + W, 0) >= 4) return H + 1 - row;
    }
    return 0;
}
bool BlockBot::in_trouble() const {
    const BlockStack stack(field);
    return stack.blocks() >= 24 && (stack.height() >= 16 || (stack.height() >= 11 && stack.holes() >= 6));
}

BlockBot::Tick BlockBot::tick(double seconds, bool may_place) {
    Tick out;
    if (!alive) return out;
    if (shield_t > 0 && (shield_t -= seconds) <= 0) shield = false;
    if (_blackout_t > 0 && (_blackout_t -= seconds) <= 0) apply_difficulty(difficulty);
    for (auto& [trick, left] : vs_fx) left -= seconds;
    std::erase_if(vs_fx, [](const auto& trick) { return trick.second <= 0; });
    _drop_t += seconds;
    if (_drop_t < _pace()) return out;
    out.due = true;
    if (!may_place) {
        _drop_t = drop_interval;   // due again next time
        return out;
    }
    _drop_t = (rng.real() - 0.5) * UNEVEN * drop_interval;
    out.placed = _place_next();
    if (!alive) return out;

    out.lines = clear_lines();
    lines += out.lines;
    if (out.lines) drop_interval = std::max(_drop_floor, drop_interval - SPEEDUP * out.lines);
    if (specials_enabled) _earn_specials(out.lines);
    alive = height() < H;
    return out;
}

double BlockBot::_pace() const {
    if (vs_fx.empty() && !_oc_left) return drop_interval;
    double pace = drop_interval;
    // Without drops the piece comes down at the speed of gravity
    if (vs_fx_on("deadweight")) pace = std::max(pace, std::max(1, H - 2 - height()) * row_seconds);
    return _overclocked() ? pace * OC_PACE : pace;
}

bool BlockBot::_place_next() {
    const bool pounced = vs_fx_on("pounce");
    if (!pounced) _maybe_hold();
    const int type = _types.front();
    std::vector<Cells> mutant;
    if (_mutate_left > 0) {
        mutant =
            Pieces::mutant(type, _rules->srs, [this](size_t places) { return size_t(rng.range(0, int(places) - 1)); });
        --_mutate_left;
    }

    Skill now = skill;
    if (pounced || !mutant.empty()) now.look_beam = 0;
    const auto err_more = [&now](double mistake, int pool) {
        now.mistake = std::max(now.mistake, mistake);
        now.fumble_pool = std::max(now.fumble_pool, pool);
    };
    if (pounced) err_more(POUNCE_MISS, POUNCE_TOPK);
    if (_overclocked()) err_more(OC_MISS, OC_TOPK);
    auto place = mutant.empty() ? _choose_for(type, now) : _choose(Shapes(mutant.begin(), mutant.end()), now);
    if (!place) {
        alive = false;
        return false;
    }
    if (mutant.empty() && (!vs_fx.empty() || _oc_left)) place = _vs_bend(type, *place);
    _oc_left = std::max(0, _oc_left - 1);

    alive =
        _settle(mutant.empty() ? Pieces::cells(type, place->rot, _rules->srs) : mutant[size_t(place->rot)], place->col);
    _types.erase(_types.begin());
    _refill();
    return true;
}

bool BlockBot::_settle(const Cells& cells, int col) {
    const int row = BlockStack(field).landing_row(BlockStack::Shape(cells), col);
    bool inside = true;
    for (const Cell& cell : cells) {
        if (row + cell.y < 1) inside = false;
        else field[size_t(Protocol::idx(col + cell.x, row + cell.y))] = cell.v;
    }
    return inside;
}

void BlockBot::_earn_specials(int rows) {
    _lines_for_special += rows;
    const int each = std::max(1, _rules->lines_per_special), batches = _lines_for_special / each;
    _lines_for_special -= batches * each;
    for (int left = batches * std::max(0, _rules->specials_added); left > 0; --left) _insert_special_block();
}

void BlockBot::reset_queue() {
    _types.clear();
    _hold = 0;
    _refill();
}
void BlockBot::_refill() {
    while (_types.size() < (boss ? 3 : 2)) _types.push_back(_weighted_piece());
}
int BlockBot::_weighted_piece() {
    const auto& weights = _rules->piece_weights;
    const int total = std::accumulate(weights.begin() + 1, weights.end(), 0);
    if (total <= 0) return rng.range(1, Pieces::TYPE_COUNT);
    int left = rng.range(1, total), type = 1;
    while ((left -= weights[size_t(type)]) > 0) ++type;
    return type;
}

void BlockBot::_maybe_hold() {
    if (boss || _mutate_left > 0 || _types.size() < 2 || in_trouble()) return;
    const BlockStack stack(field);
    if (_best_next_score(stack, _hold ? _hold : _types[1]) <= _best_next_score(stack, _types[0])) return;
    if (_hold) std::swap(_hold, _types[0]);
    else {
        _hold = _types[0];
        _types.erase(_types.begin());   // nothing is known of the next piece this time
    }
}

void BlockBot::vs_fx_arm(const std::string& kind, int ms) {
    vs_fx[kind] = ms / 1000.0;
    if (kind == "overclock") _oc_left = OC_MIN_PIECES;
}
void BlockBot::vs_fx_clear() {
    vs_fx.clear();
    _oc_left = 0;
}

// Where an opponent's tricks put the piece, in place of the chosen place. If the piece can't land there, the choice
// stands.
BlockBot::Placement BlockBot::_vs_bend(int type, Placement chosen) {
    Placement bent = chosen;
    if (vs_fx_on("clothesline")) bent.rot = 0;
    const BlockStack::Shape shape(Pieces::cells(type, bent.rot, _rules->srs));
    const int lo = shape.lo, hi = lo + shape.width - 1;
    if (vs_fx_on("mirror") && rng.real() < MIRROR_FOOLS) bent.col = W + 1 - bent.col - hi - lo;
    if (vs_fx_on("crosswind")) bent.col += rng.range(0, 1) ? 1 : -1;
    if (_overclocked() && bent.col != SPAWN_COL && rng.real() < OC_SHORT) {
        const int short_of = std::min(std::abs(bent.col - SPAWN_COL), rng.range(1, 2));
        bent.col += bent.col < SPAWN_COL ? short_of : -short_of;
    }
    const bool in_field = bent.col + lo >= 1 && bent.col + hi <= W;
    return in_field && BlockStack(field).drop(shape, bent.col) != BlockStack::OVERFLOW ? bent : chosen;
}
