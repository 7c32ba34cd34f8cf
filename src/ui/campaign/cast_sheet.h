// Pictures of one figure of the campaign, in rows of cells, with the places of feet and muzzle. All figures look to the
// right. Also the strips of explosions and flashes.
#pragma once
#include "platform/drawing/picture.h"
#include <array>
#include <string>

enum class Pose { idle, aim, hit, lose, win };

struct CastSheet {
    struct State {
        int first = 0, count = 1;
        float fps = 1;
        bool loops = false;
    };

    CastSheet() = default;
    // Of a member, a villain or a kind of enemy; empty when a file is missing
    explicit CastSheet(const std::string& id);
    explicit operator bool() const { return bool(sheet); }
    Picture cell_at(Pose, float seconds) const;   // seconds since the pose began
    bool over(Pose, float seconds) const;         // the pose has played to its end; never true for one that loops

    Picture sheet, face;
    Vec2 cell, muzzle;                            // pixels; the muzzle's place within a cell
    float height = 1, centre_x = 0, feet_y = 0;   // of the standing body, within a cell
    int columns = 1;
    std::array<State, 5> states{};   // by pose
};

struct FxStrip {   // "flash", "hit_red", "hit_blue" or "explode"
    Picture strip;
    int frames = 1;
    float fps = 12;
    float seconds() const { return float(frames) / fps; }
    Picture frame_at(float seconds) const;
};
const FxStrip& fx_strip(const std::string& name);   // read once; empty when missing
