// Computes where the opponents' fields lie, in the view's own units. Each seat gets an area, with the title on top and
// the field with its frame below.
#pragma once
#include "base/geometry.h"
#include <map>
#include <vector>

// The parts of an area. Drawing, marks and questions about places all use them.
struct FieldPlace {
    static constexpr float TITLE = 26, HEAD = 32, FRAME_GAP = 4;   // head: the title and the gap below it
    // Gap between the cells and the line around them, in fields without a wide frame
    static constexpr float LINE_GAP = 3;

    Rect area{}, field{};   // field: without its frame
    float cell = 0;
    Vec2 band{};   // width of a frame that goes round the field: beside and above it

    FieldPlace() = default;
    // frame_k: the frame's width, in widths of the field; 0: no wide frame
    FieldPlace(Rect area, float frame_k);
};

// Computes the areas from all that they depend on.
struct FieldsLayout {
    enum Kind { grid, duel, spectator_band, raid };

    Kind kind = grid;
    std::vector<int> seats{};   // in the order in which they are placed
    Vec2 room{};
    float most_cell = 0;         // size of the cells in the player's own well, the limit for all others; 0: no limit
    float frame_k = 0;           // see FieldPlace
    bool to_the_right = false;   // the grid lies at the right edge, to leave the left for the fighters' stage
    bool at_top = false;         // the first row begins as high as the player's own well
    float wide = 0;              // 0 to 1: how much wider than usual the screen is

    std::map<int, Rect> areas() const;   // by seat
    bool operator==(const FieldsLayout&) const = default;

private:
    struct Shape {
        int columns = 1, rows = 1;
        float cell = 0;
    };
    Shape _grid_shape() const;
    Rect _duel_area() const;
    Vec2 _framed() const;             // a field with its frame, in cells
    float _head() const;              // height of a title in a grid
    float _top(float height) const;   // y at which a layout of this height begins
    void _place_grid(std::map<int, Rect>&) const, _place_band(std::map<int, Rect>&) const,
        _place_raid(std::map<int, Rect>&) const;
    float _capped(float cell) const;
};
