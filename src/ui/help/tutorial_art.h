// Still illustrations of the guide and the lessons, in the theme's colours and in any size.
#pragma once
#include "core/palette.h"
#include "platform/controls/control.h"

class TutorialArt : public Control {
public:
    // "controls", "lineclear", "garbage", "collect", "online_host"; "glyph": a special's sign;
    // of lessons: "move", "rotate", "drop", "hold", "targets"
    explicit TutorialArt(std::string kind, int code = 0);
    std::string own, other;   // "targets": what to press for each

protected:
    void draw(Canvas&) override;

private:
    using Rows = std::vector<std::vector<int>>;             // of a small field, from the top
    Rect _part(float x, float y, float w, float h) const;   // in parts of the picture's size
    void _arrow(Canvas&, Vec2 from, Vec2 to, Color, float width = 3, float head = 12) const;
    void _label(Canvas&, Vec2 at, const char* text, Color, float size, Align = Align::start, float width = 0) const;
    void _box(Canvas&, Rect, Color, float fill = 0, float width = 2) const;
    // Returns where the field lies
    Rect _mini_field(Canvas&, Rect room, int columns, int rows, const Rows&, Color edge = Palette->GRID_LINE) const;
    void _block(Canvas&, Rect cell, int value) const,
        _piece(Canvas&, Vec2 at, float cell, int type, int rot, bool ghost = false) const;
    void _draw_controls(Canvas&) const, _draw_lineclear(Canvas&) const, _draw_garbage(Canvas&) const;
    void _draw_move(Canvas&) const, _draw_rotate(Canvas&) const, _draw_drop(Canvas&) const, _draw_hold(Canvas&) const;
    void _draw_collect(Canvas&) const, _draw_targets(Canvas&) const, _draw_online_host(Canvas&) const;

    std::string _kind;
    int _code;
};
