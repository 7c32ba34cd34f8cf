// A frame that goes round a field or a panel as a wide band: "chunky", "pixel", "stone", "marquee", "palisar". Which one
// the player has, `Cosmetics` knows.
#pragma once
#include "platform/drawing/canvas.h"

struct FieldFrame {
    std::string_view id;
    Rect field{};   // lies inside the frame
    Vec2 band{};    // width of the frame beside and above the field
    int seat = 1;   // whose colours the vines have
    Color color{};
    float pulse = 0;      // of the vines, 0 to 1: how brightly they are lit
    Vec2 tilt{};          // of the marquee: the field shakes, and its depth follows
    bool still = false;   // the marquee's lights and letters don't move

    void draw(Canvas&) const;

    static float width(std::string_view id);   // of the band, in widths of the field
    // The same for the player's own frame; 0 if that one doesn't go round every field
    static float chosen_width();
    static float panel_band(std::string_view id);                                                    // in units
    static void draw_round(Canvas&, std::string_view id, Rect panel, float band, int seat, Color);   // a panel
    static Picture texture(std::string_view id);

private:
    void _draw_parts(Canvas&, Color) const, _draw_vines(Canvas&) const, _draw_marquee(Canvas&) const;
};
