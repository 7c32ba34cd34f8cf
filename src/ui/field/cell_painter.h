// Where the cells of a field lie and how each of them looks: for the own well, the opponents' fields and previews.
#pragma once
#include "net/protocol.h"
#include "platform/canvas.h"
#include <string>

struct FieldGrid {
    static constexpr int W = Protocol::FIELD_WIDTH, H = Protocol::FIELD_HEIGHT;

    Vec2 origin;                                   // top left corner of the cell in column 1 and row 1
    float cell = 24;                               // its side

    Rect rect(int col, int row) const { return {origin.x + float(col - 1) * cell, origin.y + float(row - 1) * cell, cell, cell}; }
    Rect rows(int first, int count = 1) const { return {origin.x, origin.y + float(first - 1) * cell, W * cell, float(count) * cell}; }
    Rect field() const { return rows(1, H); }
    bool operator==(const FieldGrid&) const = default;
};

// Make one for each pass over a field: it asks theme, skin and settings once.
class CellPainter {
public:
    explicit CellPainter(const Field* garbage = nullptr);   // the layer over the field; must outlive the pass
    std::string skin;                              // block skin in effect, "default" for that of the theme

    // The own well's cell. It fills the grid's cell but for a gap; `moved` shifts it, `active`: of the falling piece.
    void block(Canvas&, const FieldGrid&, int col, int row, int value, float alpha = 1, Vec2 moved = {}, bool active = false) const;
    void face(Canvas&, Rect, int col, int row, int value, float alpha = 1, bool active = false) const;   // the same in any rectangle

    // Parts of it, which smaller fields use as well
    std::string_view garbage_style(int index, int value) const;   // of a cell; empty: looks like an ordinary block
    bool is_mono(int index, int value) const;      // plain garbage in the one colour that the player chose for it
    static Color mono_garbage_color();
    static void concrete(Canvas&, Rect, float alpha = 1, float line = 2);
    static void mono_bevel(Canvas&, Rect, Color, float alpha = 1);
    static const Picture& tile();                  // a grey block to tint; empty when its file is missing

private:
    void _special(Canvas&, Rect, int value, Color, float alpha, bool halo) const;

    const Field* _garbage;
    bool _bevel, _cosmic, _sheet;                  // the theme's blocks
    bool _mono, _lite, _piece_glow;
    Color _mono_color;
    float _pulse;                                  // of specials, 0 to 1
};
