// Tells where the cells of a field lie, and draws their blocks: for the player's own well, the opponents' fields and
// previews.
#pragma once
#include "game/pieces.h"
#include "net/protocol_field.h"
#include "platform/drawing/canvas.h"
#include <string>

struct FieldGrid {
    static constexpr int W = Protocol::FIELD_WIDTH, H = Protocol::FIELD_HEIGHT;

    Vec2 origin;         // top left corner of the cell in column 1 and row 1
    float cell = 24;     // side of a cell
    float density = 1;   // pixels per unit. Edges lie on whole pixels, or the gaps between cells would differ

    Rect cells(int col, int row, int columns, int rows) const {
        const float left = snap(float(col - 1) * cell), top = snap(float(row - 1) * cell);
        return {snap(origin.x) + left, snap(origin.y) + top, snap(float(col - 1 + columns) * cell) - left,
            snap(float(row - 1 + rows) * cell) - top};
    }
    Rect rect(int col, int row) const { return cells(col, row, 1, 1); }
    Rect field() const { return cells(1, 1, W, H); }
    float snap(float length) const { return std::round(length * density) / density; }
    Vec2 snap(Vec2 v) const { return {snap(v.x), snap(v.y)}; }
    bool operator==(const FieldGrid&) const = default;
};

Rect extent(const Cells&);   // the rectangle around a piece's cells, in cells

// All that decides how blocks look. A kept picture of blocks is painted anew when this changes.
struct BlockLook {
    std::string theme{}, skin = "default";               // block skin in effect; "default": the theme's own
    bool bevel = false, cosmic = false, sheet = false;   // how the theme draws blocks
    bool mono = false, lite = false, piece_glow = false, special_glow = false;   // the player's settings
    Color mono_color{};   // colour of plain garbage while `mono` is on
    static BlockLook now();
    bool operator==(const BlockLook&) const = default;
};

// Draws the blocks of a field. Make a new one for each pass over a field: the painter reads the time once.
class CellPainter {
public:
    // garbage: the field's garbage layer, with the senders' styles; must outlive the painter
    explicit CellPainter(const Field* garbage = nullptr, BlockLook = BlockLook::now());
    const BlockLook look;

    // A block of the player's well, with a gap to its neighbours. moved: shift in units; active: the falling piece.
    void block(Canvas&, const FieldGrid&, int col, int row, int value, float alpha = 1, Vec2 moved = {},
        bool active = false) const;
    // The same block in any rectangle
    void face(Canvas&, Rect, int col, int row, int value, float alpha = 1, bool active = false) const;
    void plain(Canvas&, Rect, Color) const;   // a block of the default skin, without its glow

    // Parts of a block that are also used for smaller fields
    std::string_view garbage_style(int index, int value) const;   // empty: looks like an ordinary block
    bool is_mono(int index, int value) const;   // plain garbage in the one colour that the player chose for it
    static void concrete(Canvas&, Rect, float alpha = 1, float line = 2);
    static void mono_bevel(Canvas&, Rect, Color, float alpha = 1);
    static Picture tile();   // a grey block to tint; empty when its file is missing

private:
    void _special(Canvas&, Rect, int value, Color, float alpha, bool halo) const;

    Picture _tile = tile();
    const Field* _garbage;
    float _pulse;   // brightness of pulsing specials, 0 to 1
};
