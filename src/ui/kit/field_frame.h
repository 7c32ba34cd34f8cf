// A frame that goes round a field or a panel as a wide band: "chunky", "pixel", "stone", "marquee", "palisar".
// `Cosmetics` knows which one the player has chosen.
#pragma once
#include "platform/drawing/canvas.h"

struct FieldFrame {
    std::string_view id;
    Rect field{};   // the frame lies around it
    Vec2 band{};    // width of the frame beside and above the field
    int seat = 1;   // the vines have this seat's colours
    Color color{};
    float pulse = 0;      // how brightly the vines are lit, 0 to 1
    Vec2 tilt{};          // how far the field is shaken, which shifts the depth of "marquee"
    bool still = false;   // the lights and letters of "marquee" don't move

    void draw(Canvas&) const;

    static float width(std::string_view id);   // width of the band, in widths of the field
    // The same for the frame that the player has chosen; 0 if that frame doesn't go round every field
    static float chosen_width();
    static float panel_band(std::string_view id);   // in units
    // Draws the frame round a panel
    static void draw_round(Canvas&, std::string_view id, Rect panel, float band, int seat, Color);
    static Picture texture(std::string_view id);

private:
    void _draw_parts(Canvas&, Color) const, _draw_vines(Canvas&) const, _draw_marquee(Canvas&) const;
};
