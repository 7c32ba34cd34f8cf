// The field that shows when the player is out: chosen among pictures, painted on a grid, made from an image, or taken
// over by a code. All of it stands in the settings; what leads to a dialog here may last for a moment only.
//
// death_fields.cpp   the choice, codes
// death_painter.cpp  the grid to paint on
#pragma once
#include "base/signals.h"
#include "platform/drawing/picture.h"

class MainScreen;

namespace DeathFields {
void show_designer(MainScreen&);
void show_editor(MainScreen&, const std::string& name, Action<> done);   // name: of an own design; empty: a new one
std::string cells_of(const std::string& token);   // "preset:heart", "user:Mine"; empty: random blocks
std::string name_of(const std::string& token);
// And chooses it
void keep(const std::string& name, const std::string& cells, const std::string& instead_of = {});
}

// A picture over the grid, in its cells. It can be shifted and scaled; each cell takes the block colour that is nearest
// to it.
class LaidPicture {
public:
    explicit LaidPicture(Pixels);   // as high as the field, in its middle
    void shift(Vec2 cells) { _at = _at + cells; }
    void scale(float);   // 1: that height. Its middle stays
    std::string cells() const;

private:
    static constexpr int MOST = 512;   // pixels a side
    Vec2 _size() const;
    Pixels _pixels;
    Vec2 _at;
    float _scale = 1;
};
