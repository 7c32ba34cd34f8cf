// The styles that players choose for their well. Each is drawn from a plain record, so that previews can show it, too.
// The caller adds the passed seconds to the record's `t`, and drops the record when `t` reaches `dur`.
//
// board_view_clears.cpp   cleared rows
// board_view_drops.cpp    hard drops, settling, spawning
// board_view_frames.cpp   frames and ghosts
#pragma once
#include "game/game.h"
#include "ui/field/cell_painter.h"
#include "ui/field/particles.h"

// ---- Cleared rows
// A piece of a burst block, which appears after `delay` seconds
struct Fragment {
    Vec2 pos, vel;
    float life = 0, max = 1;
    Color color;
    float size = 0, spin = 0, delay = 0;
};
struct ClearFx {
    std::string fx;   // id of CosmeticStore::CLEAR_FX
    float t = 0, dur = 0;
    std::vector<int> rows;                                   // the topmost row first
    std::vector<std::array<Color, FieldGrid::W>> colors{};   // colours of the cells in each row
    std::vector<Fragment> parts{};
    void step(float seconds);
};
// Adds the fragments of the kinds "ash", "shatter" and "cryo"; other kinds have none
void seed_fx_parts(ClearFx&, std::string_view kind, const FieldGrid&, Particles& budget);
// before: the field while it still had these rows
ClearFx clear_fx(
    std::string style, const std::vector<int>& rows, const Field& before, const FieldGrid&, Particles& budget);
void draw_clear_fx(Canvas&, const ClearFx&, const FieldGrid&);

// ---- Drop, settle, spawn
struct DropFx {
    struct Star {
        Vec2 p;
        float ph = 0, sz = 0;
        Color col;
    };
    std::string style;
    float t = 0, dur = 0;
    FieldCells cells;                           // where the piece landed
    int distance = 0;                           // rows fallen
    std::optional<std::vector<Star>> stars{};   // made when "crystal" is first drawn
};
struct SettleFx {
    std::string style;
    float t = 0, dur = 0.16f;
    FieldCells cells;
};
void draw_drop_fx(Canvas&, DropFx&, const FieldGrid&);
void draw_settle(Canvas&, const SettleFx&, const FieldGrid&);

struct SpawnLook {
    Vec2 moved;
    float alpha = 1;
};
// How one cell of a new piece looks. left: falls from 1 to 0; from_middle: the cell's place in the piece, in cells.
SpawnLook spawn_look(std::string_view style, float left, Vec2 from_middle, float cell);
// Draws over each cell of the new piece
void draw_spawn_overlay(Canvas&, std::string_view style, float left, Rect cell, Color);

// ---- An empty field (board_view_effects.cpp)
void draw_starburst(Canvas&, Rect field, float left);   // left: falls from 1 to 0

// ---- Specials that last (board_view.cpp)
void draw_shield(Canvas&, const FieldGrid&);
void draw_blackout(Canvas&, const FieldGrid&, float dark);   // clouds over the whole well

// ---- Frames and ghosts
void draw_sunken_frame(Canvas&, Rect, float thickness);
void draw_raised(Canvas&, Rect, Color);
void draw_neon_frame(Canvas&, Rect, Color);
// Draws a frame that goes round the well only, not as a wide band
void draw_cos_frame(Canvas&, Rect, std::string_view style);
Vec2 perimeter_point(Rect, float part);   // a lap clockwise from the top left corner, 0 to 1
// Draws one cell of the ghost. style: empty for the player's own style
void draw_ghost(Canvas&, const FieldGrid&, int col, int row, int value, float dx = 0, std::string_view style = {});
// A column of the field, and a row within the piece
struct RayCell {
    int col = 0, y = 0;
};
void draw_raycast(
    Canvas&, const FieldGrid&, const std::vector<RayCell>&, int piece_top, int land_top, Color, float dx = 0);
Color ghost_tint(Color piece);
