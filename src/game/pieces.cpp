#include "game/pieces.h"
#include <algorithm>
#include <array>

namespace {
constexpr std::array<uint8_t, 8> COLORS = {0, 2, 4, 3, 5, 1, 1, 2};

// x, y
struct Shape {
    uint8_t cells[4][2];
};

// The order of the cells is part of the rules: a mutant's extra cell is drawn along it.
const std::vector<Shape> CLASSIC[8] = {
    {},
    {{{{1, 1}, {2, 0}, {2, 1}, {3, 1}}}, {{{1, 0}, {1, 1}, {1, 2}, {2, 1}}}, {{{1, 0}, {2, 0}, {2, 1}, {3, 0}}},
        {{{1, 1}, {2, 0}, {2, 1}, {2, 2}}}},
    {{{{1, 0}, {1, 1}, {2, 0}, {3, 0}}}, {{{1, 0}, {2, 0}, {2, 1}, {2, 2}}}, {{{1, 1}, {2, 1}, {3, 0}, {3, 1}}},
        {{{1, 0}, {1, 1}, {1, 2}, {2, 2}}}},
    {{{{1, 0}, {2, 0}, {3, 0}, {3, 1}}}, {{{1, 2}, {2, 0}, {2, 1}, {2, 2}}}, {{{1, 0}, {1, 1}, {2, 1}, {3, 1}}},
        {{{1, 0}, {1, 1}, {1, 2}, {2, 0}}}},
    {{{{1, 0}, {2, 0}, {2, 1}, {3, 1}}}, {{{1, 1}, {1, 2}, {2, 0}, {2, 1}}}},
    {{{{1, 1}, {2, 0}, {2, 1}, {3, 0}}}, {{{1, 0}, {1, 1}, {2, 1}, {2, 2}}}},
    {{{{0, 0}, {1, 0}, {2, 0}, {3, 0}}}, {{{2, 0}, {2, 1}, {2, 2}, {2, 3}}}},
    {{{{1, 0}, {1, 1}, {2, 0}, {2, 1}}}},
};
const std::vector<Shape> SRS[8] = {
    {},
    {{{{1, 0}, {0, 1}, {1, 1}, {2, 1}}}, {{{1, 0}, {1, 1}, {2, 1}, {1, 2}}}, {{{0, 1}, {1, 1}, {2, 1}, {1, 2}}},
        {{{1, 0}, {0, 1}, {1, 1}, {1, 2}}}},
    {{{{2, 0}, {0, 1}, {1, 1}, {2, 1}}}, {{{1, 0}, {1, 1}, {1, 2}, {2, 2}}}, {{{0, 1}, {1, 1}, {2, 1}, {0, 2}}},
        {{{0, 0}, {1, 0}, {1, 1}, {1, 2}}}},
    {{{{0, 0}, {0, 1}, {1, 1}, {2, 1}}}, {{{1, 0}, {2, 0}, {1, 1}, {1, 2}}}, {{{0, 1}, {1, 1}, {2, 1}, {2, 2}}},
        {{{1, 0}, {1, 1}, {0, 2}, {1, 2}}}},
    {{{{1, 0}, {2, 0}, {0, 1}, {1, 1}}}, {{{1, 0}, {1, 1}, {2, 1}, {2, 2}}}, {{{1, 1}, {2, 1}, {0, 2}, {1, 2}}},
        {{{0, 0}, {0, 1}, {1, 1}, {1, 2}}}},
    {{{{0, 0}, {1, 0}, {1, 1}, {2, 1}}}, {{{2, 0}, {1, 1}, {2, 1}, {1, 2}}}, {{{0, 1}, {1, 1}, {1, 2}, {2, 2}}},
        {{{1, 0}, {0, 1}, {1, 1}, {0, 2}}}},
    {{{{0, 1}, {1, 1}, {2, 1}, {3, 1}}}, {{{2, 0}, {2, 1}, {2, 2}, {2, 3}}}, {{{0, 2}, {1, 2}, {2, 2}, {3, 2}}},
        {{{1, 0}, {1, 1}, {1, 2}, {1, 3}}}},
    {{{{1, 0}, {2, 0}, {1, 1}, {2, 1}}}, {{{1, 0}, {2, 0}, {1, 1}, {2, 1}}}, {{{1, 0}, {2, 0}, {1, 1}, {2, 1}}},
        {{{1, 0}, {2, 0}, {1, 1}, {2, 1}}}},
};

using States = std::array<std::vector<Cells>, 8>;   // by type, then state

States colored(const std::vector<Shape> (&shapes)[8]) {
    States out;
    for (int type = 1; type <= Pieces::TYPE_COUNT; ++type)
        for (const Shape& shape : shapes[type]) {
            Cells cells;
            for (auto& [x, y] : shape.cells) cells.push_back({x, y, COLORS[type]});
            out[type].push_back(std::move(cells));
        }
    return out;
}
const States& states(bool srs) {
    static const States classic = colored(CLASSIC), guideline = colored(SRS);
    return srs ? guideline : classic;
}

// By (from, to): 0-1, 1-0, 1-2, 2-1, 2-3, 3-2, 3-0, 0-3
constexpr Kick KICKS[8][5] = {
    {{0, 0}, {-1, 0}, {-1, -1}, {0, 2}, {-1, 2}},
    {{0, 0}, {1, 0}, {1, 1}, {0, -2}, {1, -2}},
    {{0, 0}, {1, 0}, {1, 1}, {0, -2}, {1, -2}},
    {{0, 0}, {-1, 0}, {-1, -1}, {0, 2}, {-1, 2}},
    {{0, 0}, {1, 0}, {1, -1}, {0, 2}, {1, 2}},
    {{0, 0}, {-1, 0}, {-1, 1}, {0, -2}, {-1, -2}},
    {{0, 0}, {-1, 0}, {-1, 1}, {0, -2}, {-1, -2}},
    {{0, 0}, {1, 0}, {1, -1}, {0, 2}, {1, 2}},
};
constexpr Kick I_KICKS[8][5] = {
    {{0, 0}, {-2, 0}, {1, 0}, {-2, 1}, {1, -2}},
    {{0, 0}, {2, 0}, {-1, 0}, {2, -1}, {-1, 2}},
    {{0, 0}, {-1, 0}, {2, 0}, {-1, -2}, {2, 1}},
    {{0, 0}, {1, 0}, {-2, 0}, {1, 2}, {-2, -1}},
    {{0, 0}, {2, 0}, {-1, 0}, {2, -1}, {-1, 2}},
    {{0, 0}, {-2, 0}, {1, 0}, {-2, 1}, {1, -2}},
    {{0, 0}, {1, 0}, {-2, 0}, {1, 2}, {-2, -1}},
    {{0, 0}, {-1, 0}, {2, 0}, {-1, -2}, {2, 1}},
};
constexpr int TURNS[8] = {1, 10, 12, 21, 23, 32, 30, 3};   // from * 10 + to
constexpr Kick NO_KICK[] = {{0, 0}};
}

const Cells& Pieces::cells(int type, int rot, bool srs) {
    static const Cells none;
    if (type < 1 || type > TYPE_COUNT) return none;
    const auto& all = states(srs)[type];
    const int n = int(all.size());
    return all[(rot % n + n) % n];
}

int Pieces::rotation_count(int type, bool srs) {
    return type < 1 || type > TYPE_COUNT ? 1 : int(states(srs)[type].size());
}
int Pieces::color(int type) { return type < 1 || type > TYPE_COUNT ? 0 : COLORS[type]; }

std::span<const Kick> Pieces::srs_kicks(int type, int from_rot, int to_rot) {
    if (type == SQUARE) return NO_KICK;
    for (int i = 0; i < 8; ++i)
        if (TURNS[i] == from_rot * 10 + to_rot) return type == STICK ? I_KICKS[i] : KICKS[i];
    return NO_KICK;
}

std::vector<Cells> Pieces::mutant(int type, bool srs, const std::function<size_t(size_t count)>& pick) {
    const Cells& shape = cells(type, 0, srs);
    const auto taken = [](const Cells& cells, int x, int y) {
        return std::any_of(cells.begin(), cells.end(), [&](const Cell& c) { return c.x == x && c.y == y; });
    };
    Cells free;
    for (const Cell& cell : shape)
        for (auto [dx, dy] : {Kick{1, 0}, Kick{-1, 0}, Kick{0, 1}, Kick{0, -1}}) {
            const int x = cell.x + dx, y = cell.y + dy;
            if (x < 0 || x > 3 || y < 0 || y > 3 || taken(shape, x, y) || taken(free, x, y)) continue;
            free.push_back({x, y, cell.v});
        }
    if (free.empty()) return {};

    std::vector<Cells> states{shape};
    states[0].push_back(free[pick(free.size())]);
    for (int i = 0; i < 3; ++i) {
        Cells turned = states.back();
        for (Cell& cell : turned) cell = {3 - cell.y, cell.x, cell.v};
        states.push_back(std::move(turned));
    }
    return states;
}
