// What each special does, and whom to use it on. Their names: Protocol.
#pragma once
#include <string_view>

struct SpecialText {
    int code;                                      // as on the wire; from 18 on those of 2.0
    std::string_view effect, use;
};
inline constexpr SpecialText SPECIAL_TEXTS[] = {
    {6, "Adds a garbage line to the bottom of a field.", "use on opponents"},
    {7, "Removes the bottom line of a field.", "use on yourself"},
    {8, "Wipes an entire field clean.", "use on yourself"},
    {9, "Clears scattered random blocks from a field.", "use on yourself"},
    {10, "Swaps your field with the target's.", "tactical"},
    {11, "Removes all special blocks from a field.", "use on opponents"},
    {12, "Pulls every block straight down, closing gaps.", "use on yourself"},
    {13, "Jostles each row randomly left and right.", "use on opponents"},
    {14, "Detonates bomb blocks, scattering nearby blocks.", "use on opponents"},
    {15, "Clears every other column of a field.", "use on yourself"},
    {16, "Packs every block to the left side.", "tactical"},
    {17, "Swaps the target's current falling piece.", "use on opponents"},
    {18, "Fog blinds the target's field for a few seconds.", "use on opponents"},
    {19, "Wedges an indestructible steel row into a stack.", "use on opponents"},
    {20, "Absorbs the next hostile special fired at you.", "use on yourself"},
    {21, "The target's next pieces spawn with an extra block.", "use on opponents"},
};
