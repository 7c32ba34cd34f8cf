#include "game/block_stack.h"
#include <algorithm>
#include <bit>

namespace {
constexpr uint32_t ALL_ROWS = (1u << BlockStack::H) - 1;

// A column is looked up in two halves.
constexpr int HALF = BlockStack::H / 2;
constexpr uint32_t LOWER = (1u << HALF) - 1;
// cover: pairs of a block and an empty cell below it
struct Half {
    uint8_t blocks = 0, cover = 0;
};
constexpr auto HALVES = [] {
    std::array<Half, LOWER + 1> out{};
    for (uint32_t bits = 0; bits <= LOWER; ++bits)
        for (int row = 0, holes = 0; row < HALF; ++row)
            if (bits >> row & 1) {
                ++out[bits].blocks;
                out[bits].cover = uint8_t(out[bits].cover + holes);
            } else ++holes;
    return out;
}();

int count(uint32_t column) { return HALVES[column & LOWER].blocks + HALVES[column >> HALF].blocks; }
int height_of(uint32_t column) { return 32 - std::countl_zero(column); }
}

BlockStack::Shape::Shape(const Cells& cells) {
    const auto [left, right] =
        std::minmax_element(cells.begin(), cells.end(), [](auto& a, auto& b) { return a.x < b.x; });
    lo = left->x;
    width = right->x - lo + 1;
    lowest = std::max_element(cells.begin(), cells.end(), [](auto& a, auto& b) { return a.y < b.y; })->y;
    for (const Cell& cell : cells) columns[size_t(cell.x - lo)] |= 1u << (lowest - cell.y);
}

BlockStack::BlockStack(const Field& field) {
    for (size_t i = 0; i < field.size(); i += W)
        for (size_t col = 0; col < W; ++col) _columns[col] = _columns[col] << 1 | (field[i + col] != 0);
}

// A piece that falls from above can only meet the topmost block of each column.
int BlockStack::_rows_below(const Shape& shape, int col) const {
    int rows = 0;
    for (int i = 0; i < shape.width; ++i)
        rows = std::max(
            rows, height_of(_columns[size_t(col + shape.lo + i - 1)]) - std::countr_zero(shape.columns[size_t(i)]));
    return rows;
}
int BlockStack::landing_row(const Shape& shape, int col) const { return H - _rows_below(shape, col) - shape.lowest; }

int BlockStack::drop(const Shape& shape, int col) {
    const int below = _rows_below(shape, col);
    uint32_t touched = 0;
    for (int i = 0; i < shape.width; ++i)
        touched |= _columns[size_t(col + shape.lo + i - 1)] |= shape.columns[size_t(i)] << below;
    if (touched & ~ALL_ROWS) return OVERFLOW;

    uint32_t full = ALL_ROWS;
    for (const uint32_t column : _columns) full &= column;
    const int cleared = count(full);
    while (full) {   // from the top, so that the rows below stay where they are
        const uint32_t under = (1u << (height_of(full) - 1)) - 1;
        for (uint32_t& column : _columns) column = (column & under) | (column >> 1 & ~under);
        full &= under;
    }
    return cleared;
}

BlockStack::Heights BlockStack::heights() const {
    Heights out;
    std::transform(_columns.begin(), _columns.end(), out.begin(), height_of);
    return out;
}
int BlockStack::height() const {
    uint32_t any = 0;
    for (const uint32_t column : _columns) any |= column;
    return height_of(any);
}
int BlockStack::blocks() const {
    int out = 0;
    for (const uint32_t column : _columns) out += count(column);
    return out;
}
int BlockStack::holes() const {
    int out = 0;
    for (const uint32_t column : _columns) out += height_of(column) - count(column);
    return out;
}
int BlockStack::cover() const {
    int out = 0;
    for (const uint32_t column : _columns) {
        const Half above = HALVES[column >> HALF], below = HALVES[column & LOWER];
        out += above.cover + below.cover + above.blocks * (HALF - below.blocks);
    }
    return out;
}
int BlockStack::transitions() const {
    int out = 0;
    uint32_t before = ALL_ROWS;
    for (const uint32_t column : _columns) {
        out += count(column ^ before) + count((column ^ (column << 1 | 1)) & ALL_ROWS);
        before = column;
    }
    return out + count(before ^ ALL_ROWS);
}
int BlockStack::ready_rows() const {
    uint32_t complete = ALL_ROWS, one_short = 0;
    for (const uint32_t column : _columns) {
        one_short = (one_short & column) | (complete & ~column);
        complete &= column;
    }
    int most = 0;
    for (const uint32_t column : _columns) most = std::max(most, count(one_short & ~column));
    return most;
}
