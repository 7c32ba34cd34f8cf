// Where a piece goes. A board is valued by what a piece leaves behind; the boss compares whole plans.
#include "game/block_bot.h"
#include <algorithm>
#include <array>
#include <cmath>

namespace {

constexpr int WALL = BlockStack::H;   // a field's edge counts as a neighbour of this height
constexpr int HIGH = 12;              // rows; a higher stack makes CPU players nervous
constexpr double NERVES = 3.5;        // how many times as likely a nervous player's mistakes are

int deep_wells(const BlockStack::Heights& heights) {
    constexpr int WELL_DEPTH = 3;
    int wells = 0;
    for (size_t col = 0; col < heights.size(); ++col) {
        const int left = col ? heights[col - 1] : WALL, right = col + 1 < heights.size() ? heights[col + 1] : WALL;
        wells += std::min(left, right) - heights[col] >= WELL_DEPTH;
    }
    return wells;
}

// extra_wells: deep wells beyond the first, which every good stack has
struct Outline {
    int total = 0, bumps = 0, cliffs = 0, extra_wells = 0;
};
Outline outline_of(const BlockStack& stack) {
    const auto heights = stack.heights();
    Outline out{.total = heights[0], .extra_wells = std::max(0, deep_wells(heights) - 1)};
    for (size_t col = 1; col < heights.size(); ++col) {
        const int step = std::abs(heights[col] - heights[col - 1]);
        out.total += heights[col];
        out.bumps += step;
        out.cliffs += std::max(0, step - 2);
    }
    return out;
}

// Low, flat and clean, and any clear is welcome: with specials about, nobody keeps a tall stack.
double score_with_specials(const BlockStack& stack, int rows_cleared) {
    constexpr double WA = -0.510066, WC = -0.35663, WD = -0.184483, WELL_PEN_SPEC = 0.85;
    const Outline outline = outline_of(stack);
    return 1.35 * WA * outline.total + 1.6 * WC * stack.holes() + WD * outline.bumps - 0.4 * stack.cover()
         + 1.2 * rows_cleared - WELL_PEN_SPEC * outline.extra_wells;
}
double score_without_specials(const BlockStack& stack, int rows_cleared) {
    constexpr double WELL_PEN_PURE = 260;
    const Outline outline = outline_of(stack);
    return -100.0 * outline.total - 1000.0 * stack.holes() - 100.0 * stack.cover() - 50.0 * stack.transitions()
         - 200.0 * outline.cliffs + 500.0 * rows_cleared - WELL_PEN_PURE * outline.extra_wells
         + (rows_cleared == 4 ? 900000 : 0);
}

double score_of(const BlockStack& stack, int rows_cleared, bool specials) {
    return specials ? score_with_specials(stack, rows_cleared) : score_without_specials(stack, rows_cleared);
}

// Calls found(placement, stack after it, rows cleared) for each place inside the field, by rotation, then column.
template <class F> void each_placement(const BlockStack& stack, const std::vector<BlockStack::Shape>& shapes, F found) {
    for (int rot = 0; rot < int(shapes.size()); ++rot) {
        const auto& shape = shapes[size_t(rot)];
        for (int left = 1; left + shape.width - 1 <= BlockStack::W; ++left) {
            BlockStack after = stack;
            const int col = left - shape.lo, rows = after.drop(shape, col);
            if (rows != BlockStack::OVERFLOW) found(BlockBot::Placement{rot, col}, after, rows);
        }
    }
}
std::vector<BlockBot::Candidate> all_placements(
    const BlockStack& stack, const std::vector<BlockStack::Shape>& shapes, bool specials) {
    std::vector<BlockBot::Candidate> out;
    out.reserve(shapes.size() * BlockStack::W);
    each_placement(stack, shapes, [&](BlockBot::Placement place, const BlockStack& after, int rows) {
        out.push_back({place, score_of(after, rows, specials), after});
    });
    return out;
}
void best_first(std::vector<BlockBot::Candidate>& candidates) {
    std::stable_sort(candidates.begin(), candidates.end(), [](auto& a, auto& b) { return a.score > b.score; });
}

}

const BlockBot::Shapes& BlockBot::_shapes(int type, bool srs) {
    static std::array<std::array<Shapes, Pieces::TYPE_COUNT + 1>, 2> known;
    Shapes& shapes = known[srs][size_t(type)];
    if (shapes.empty())
        for (int rot = 0; rot < Pieces::rotation_count(type, srs); ++rot)
            shapes.emplace_back(Pieces::cells(type, rot, srs));
    return shapes;
}

std::vector<BlockBot::Candidate> BlockBot::placements(const Field& board, int type, bool srs) {
    auto out = all_placements(BlockStack(board), _shapes(type, srs), true);
    best_first(out);
    return out;
}
double BlockBot::_best_next_score(const BlockStack& stack, int type) const {
    double best = -1e30;   // nothing fits
    each_placement(stack, _shapes(type, _rules->srs), [&](Placement, const BlockStack& after, int rows) {
        best = std::max(best, score_of(after, rows, specials_enabled));
    });
    return best;
}

std::optional<BlockBot::Placement> BlockBot::_choose_for(int type, const Skill& with) {
    if (boss)
        if (const auto planned = _choose_as_boss()) return planned;
    return _choose(_shapes(type, _rules->srs), with);
}

std::optional<BlockBot::Placement> BlockBot::_choose(const Shapes& shapes, const Skill& with) {
    const BlockStack now(field);
    auto candidates = all_placements(now, shapes, specials_enabled);
    if (candidates.empty()) return {};
    best_first(candidates);
    const auto avoid = [&candidates](auto bad) {
        if (!std::all_of(candidates.begin(), candidates.end(), bad)) std::erase_if(candidates, bad);
    };

    // Near the top players get nervous: they build no tower beside free room, but they err more, and then leave holes.
    const int top = now.height();
    const bool nervous = top >= HIGH, errs = with.mistake > 0 && rng.real() < with.mistake * (nervous ? NERVES : 1);
    if (nervous) avoid([top](const Candidate& candidate) { return candidate.after.height() > top; });
    if (!nervous || !errs)
        avoid([holes = now.holes()](const Candidate& candidate) { return candidate.after.holes() > holes; });
    const int count = int(candidates.size());
    if (errs && count > 1) return candidates[size_t(rng.range(1, std::min(count, with.fumble_pool) - 1))];
    if (with.look_beam < 2 || _types.size() < 2) return candidates[0];

    const Candidate* best = nullptr;
    double most = 0;
    for (int i = 0; i < std::min(count, with.look_beam); ++i) {
        const Candidate& candidate = candidates[size_t(i)];
        const double value = _best_next_score(candidate.after, _types[1]) + 0.001 * candidate.score;
        if (best && value <= most) continue;
        best = &candidate;
        most = value;
    }
    return *best;
}

namespace {

// The boss stacks for clears of three and four rows; smaller ones count against a plan.
constexpr int BOSS_DEPTH = 3, BOSS_BEAM = 8;
constexpr int BOSS_CLEAR[] = {0, -18, -2, 45, 520};

int boss_score(const BlockStack& stack) {
    constexpr int BW_HOLES = 240, BW_AGG = 3, BW_BUMP = 6, BW_MAXH = 6, BW_READY = 48;
    const Outline outline = outline_of(stack);
    return -BW_HOLES * stack.holes() - BW_AGG * outline.total - BW_BUMP * outline.bumps - BW_MAXH * stack.height()
         + BW_READY * std::min(stack.ready_rows(), 4);
}

struct Plan {
    BlockStack stack{};
    std::optional<BlockBot::Placement> first{};
    int bonus = 0, score = 0;   // bonus: for the clears so far; score: with the value of the board they lead to
};

}

// The best plans for one piece are carried on with the next one; only the first step of the best is played.
std::optional<BlockBot::Placement> BlockBot::_choose_as_boss() {
    _refill();
    std::vector<Plan> beam{{.stack = BlockStack(field)}};
    for (size_t depth = 0; depth < BOSS_DEPTH; ++depth) {
        std::vector<Plan> next;   // best first, equal ones as they came
        next.reserve(BOSS_BEAM + 1);
        for (const Plan& plan : beam)
            each_placement(plan.stack, _shapes(_types[depth], _rules->srs),
                [&](Placement place, const BlockStack& after, int rows) {
                    const int bonus = plan.bonus + BOSS_CLEAR[std::min(rows, 4)], score = boss_score(after) + bonus;
                    if (next.size() == BOSS_BEAM && score <= next.back().score) return;
                    const auto at = std::upper_bound(next.begin(), next.end(), score,
                        [](int value, const Plan& other) { return value > other.score; });
                    next.insert(at, {after, plan.first ? plan.first : place, bonus, score});
                    if (next.size() > BOSS_BEAM) next.pop_back();
                });
        if (next.empty()) break;
        beam = std::move(next);
    }
    return beam[0].first;
}
