// Where the parts of a round lie: plain arithmetic, in units. Wide windows show the panels between the wells, tall ones
// above them, whichever makes the wells larger; in tall ones the others' fields are a strip beside the own well. The
// own well comes first: where several others leave too little, their fields are smaller. Room that the wells can't use
// widens the panels. On a phone held upright the others stand in a row above the own well, and the numbers in a narrow
// column beside it; on its side the own well has all the height.
#pragma once
#include "base/geometry.h"

struct RoundLayout {
    struct Round {
        Vec2 size{};   // the whole room
        // How many others the round began with, so that the own well keeps its size and place when one of them falls
        int opponents = 0;
        float frame_k = 0;                              // a frame's width, as a part of the field's
        float numbers_height = 500, low_height = 164;   // heights of the side panel, as a column and as a strip
        float corner = 0;                               // kept free at the top right, for a button
        enum Phone { none, upright, on_its_side } phone = none;
        bool watching = false;   // the own well is hidden, and the others get its room
        bool scores = false;     // of a solo mode, in the place of the others' fields
        bool raid = false;       // the others' fields aren't alike, and take all that is left
        float stage = 0;         // least width of a stage beside the own well, 0: none
    };
    explicit RoundLayout(const Round&);

    bool tall = false;       // the panels lie above the wells
    Rect well, opponents;    // as BoardView and Opponents want them, with room for their titles
    Rect stage;              // of fighters, or a mission
    Rect numbers, attacks;   // the two panels; numbers and well are empty while watching

    static constexpr float PANEL_WIDTH = 232, MOST_EXTRA = 200, LEAST_ATTACKS = 72, PANEL_GAP = 12;
    static float extra_width(float spare);   // what the panels gain when the wells leave room
    static float scale_for(Vec2 pixels);     // scale of the contents: text in tall and in small windows would be tiny

private:
    void _place_on_desktop(const Round&), _place_watched(const Round&), _place_upright(const Round&),
        _place_on_its_side(const Round&);
    void _place_around_stage(const Round&), _place_stage_upright(Round);
};
