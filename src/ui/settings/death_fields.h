// The death field: the picture that fills the board of a player who is out. Players choose one, paint it on a grid,
// make it from an image, or enter a friend's code. The settings keep the designs.
//
// death_fields.cpp   the dialog to choose one, and codes
// death_painter.cpp  the grid to paint on
#pragma once
#include "base/signals.h"
#include "platform/drawing/picture.h"

class MainScreen;

namespace DeathFields {
void show_designer(MainScreen&);
// name: the design to change; empty: a new design
void show_editor(MainScreen&, const std::string& name, Action<> done);
std::string cells_of(const std::string& token);   // "preset:heart", "user:Mine"; empty: random blocks
std::string name_of(const std::string& token);
// Stores a design, in place of the one that is named, if any
void keep(const std::string& name, const std::string& cells, const std::string& instead_of = {});
}

// An image laid over the grid. It can be moved and scaled; each cell takes the block colour nearest to the image there.
class LaidPicture {
public:
    explicit LaidPicture(Pixels);   // begins in the middle, as high as the field
    void shift(Vec2 cells) { _at = _at + cells; }
    void scale(float);   // 1: as high as the field. The middle of the image stays where it is
    std::string cells() const;

private:
    static constexpr int MOST = 512;   // pixels a side
    Vec2 _size() const;
    Pixels _pixels;
    Vec2 _at;
    float _scale = 1;
};
