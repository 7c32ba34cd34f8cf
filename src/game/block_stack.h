// A field as CPU players think of it: filled or not, one integer a column with the bottom row as its lowest bit.
// A piece is dropped on a copy and the outcome measured in a fraction of a microsecond, so a search tries hundreds.
// Concrete counts as filled, and here it even clears.
#pragma once
#include "game/pieces.h"
#include "net/protocol_field.h"
#include <array>
#include <cstdint>

class BlockStack {
public:
    static constexpr int W = Protocol::FIELD_WIDTH, H = Protocol::FIELD_HEIGHT;
    static constexpr int OVERFLOW = -1;
    using Heights = std::array<int, W>;

    struct Shape {   // one state of a piece
        explicit Shape(const Cells&);
        int lo, width;                       // of its box: the first column that it fills, how many
        int lowest;                          // of its box: the last row that it fills
        std::array<uint32_t, 4> columns{};   // from lo; the lowest bit is row `lowest`
    };

    BlockStack() = default;
    explicit BlockStack(const Field&);

    int landing_row(const Shape&, int col) const;   // of the box, as Piece::row; col as Piece::col
    int drop(const Shape&, int col);                // how many rows it cleared, or OVERFLOW: not all of it fits

    Heights heights() const;
    int height() const;
    int blocks() const;
    int holes() const;         // empty cells under a block
    int cover() const;         // the blocks above each hole, added up
    int transitions() const;   // changes between filled and empty, walls and floor filled
    int ready_rows() const;    // the most rows that miss the same single cell
    bool operator==(const BlockStack&) const = default;

private:
    int _rows_below(const Shape&, int col) const;   // rows under its lowest cells once it has landed

    std::array<uint32_t, W> _columns{};
};
