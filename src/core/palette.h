// The live colour theme: everything on the screen takes its colours, backdrop, logo, tracks and block style from here.
// Read it when building or drawing. After a switch the front-end rebuilds its screens; long-lived views hear
// theme_changed.
#pragma once
#include "base/service.h"
#include "base/signals.h"
#include "platform/drawing/canvas.h"

struct Theme;

class PaletteStore : public Owner {
public:
    PaletteStore();   // applies the default theme

    std::string current_theme;   // never "Random"
    Color BG_DEEP, BG_PANEL, GRID_LINE;
    Color NEON_MAGENTA, NEON_PINK, NEON_CYAN, NEON_PURPLE, NEON_ORANGE, NEON_YELLOW;
    Color TEXT_BRIGHT, TEXT_DIM;
    std::array<Color, 6> BLOCK_COLORS;     // by cell value; 0 is clear
    std::array<Color, 6> PLAYER_ACCENTS;   // of seats 1 to 6; better ask player_accent()
    std::string backdrop;                  // empty: the animated background alone
    Color backdrop_tint;                   // other code may change it until the next theme is applied
    std::string logo;
    Color logo_tint;
    std::string music, ambient;          // tracks of the round and of the menus
    std::string block_style;             // "neon", "bevel" or "cosmic"
    std::string field_bg;                // empty: none
    std::string chrome;                  // "neon" or "winxp", the light desktop look
    Picture block_sheet, sblock_sheet;   // cell values 1 to 21 side by side; for large and small cells

    void apply_theme(std::string_view name);   // "Random" picks one; what cannot be applied becomes "Synthwave"
    Signal<> theme_changed;                    // also when the same theme was applied again

    std::vector<std::string> theme_names() const;   // what pickers offer, locked ones too
    bool theme_hidden(std::string_view name) const;
    bool theme_locked(std::string_view name) const;   // its achievement is not earned yet
    // "music" or "ambient"; empty: the theme has no track of its own
    std::string theme_track(std::string_view name, std::string_view kind) const;
    struct Logo {
        std::string path;
        Color tint;
    };
    static Logo logo_of(const Theme&);

    // palette_blocks.cpp: colours of cells and seats
    Color block_color(int value) const;   // clear for empty cells, concrete and unknown values
    Color player_accent(int slot) const;
    static Color arc_player_color(int slot);   // the same in every theme
    static Color vine_color(int slot);
    static char special_letter(int code);   // 6 to 28, as on the wire; 0 for anything else
};
inline Service<PaletteStore> Palette;
