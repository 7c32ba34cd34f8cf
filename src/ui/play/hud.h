// The panel beside the own well: what comes next, what is held, the specials and the round in numbers. A column, or,
// where it is wider than high, a strip with everything side by side. The music's spectrum dances where the specials
// leave room.
//
// hud.cpp          sections and their places
// hud_motion.cpp   what moves: counting figures, the held piece, the level's hop, the special in front
#pragma once
#include "ui/field/particles.h"
#include "ui/kit/scenes/moving.h"

class Hud : public Moving {
public:
    static constexpr float LOW_HEIGHT = 150;   // a strip's height

    explicit Hud(bool big_next = false);                  // big_next: the special in front is large, for fingers
    void set_own_cell(float);                             // the own well's cells: those of the previews may be as large
    float column_height(float width, float most) const;   // previews grow until the column is as high as `most`
    Rect next_rect() const { return _next_rect; }         // where the next pieces were last drawn
    static Color front_color();                           // marks the special that is fired next

protected:
    void arrange() override;
    void draw(Canvas&) override;
    void step(float seconds) override;

private:
    enum Section { next, hold, inventory, stats };
    bool _is_strip() const { return size().x > size().y && size().y < 1.3f * LOW_HEIGHT; }
    std::vector<Section> _sections() const;
    float _height_of(Section, float width) const;   // in a column, with its title and the room below it
    float _plain_height(float width) const;         // of a column without larger previews
    float _next_grow() const;
    void _draw_section(Canvas&, Section, Rect);
    void _draw_next(Canvas&, Rect), _draw_hold(Canvas&, Rect), _draw_inventory(Canvas&, Rect),
        _draw_big_inventory(Canvas&, Rect), _draw_stats(Canvas&, Rect);
    static void _draw_special(Canvas&, Rect, int code, bool front);
    void _draw_sections(Canvas&, Rect in);
    struct Icons {
        int in_row, rows;
        float side;
        float height() const { return float(rows) * (side + 4) - 4; }
    };
    static Icons _icons(float width, bool strip);
    static Icons _queue(float width, float most);   // the specials behind a large front one
    float _most_grow() const;                       // how much the player lets the previews grow

    bool _big_next;
    float _own_cell = 24;
    float _grown = 1;                           // scale of the previews in this drawing
    Rect _next_rect, _front_rect, _held_rect;   // as last drawn
    Control* _spectrum;
    Rect _free;   // free room for _spectrum, as last drawn

    // ---- hud_motion.cpp
    static constexpr float HOLD_SWAP_DUR = 0.3f, LEVEL_BUMP_DUR = 0.32f, LEVEL_BUMP_PX = 3, FRONT_POP_DUR = 0.35f;
    static constexpr int HOLD_BURST_N = 12;

    struct Figure {                          // a number that counts up or down to its new value
        float shown = -1;                    // -1: not shown yet
        bool count(int to, float seconds);   // true: still counting
        std::string text(int value) const;
    };
    void _hear();
    void _burst();
    // How far the animations are; _glint(): -1 for none
    float _hold_swap_progress() const, _level_bump() const, _glint() const;
    void _draw_glint(Canvas&) const, _draw_ring(Canvas&) const;

    Figure _score, _level, _lines;
    int _held = -1, _front = -1, _level_seen;
    double _held_at = 0, _swap_at = -10, _bump_at = -10;   // seconds of the clock
    bool _burst_due = false, _ring_shown = false;
    float _front_pop = 0, _ppm_wait = 0;   // pop: 1, falling to 0
    std::string _ppm_shown;
    Particles _sparks;
    Control* _over;   // sparks and the ring around the front special, which move without a new drawing of the sections
};
