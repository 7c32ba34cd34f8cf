// What each special does, and whom to use it on. Their names: Protocol.
#pragma once
#include "game/special_codes.h"
#include <string_view>

struct SpecialText {
    Special::Code code;
    std::string_view effect, use;
};
inline constexpr SpecialText SPECIAL_TEXTS[] = {
    {Special::ADD_LINE, "Adds a garbage line to the bottom of a field.", "use on opponents"},
    {Special::CLEAR_LINE, "Removes the bottom line of a field.", "use on yourself"},
    {Special::NUKE, "Wipes an entire field clean.", "use on yourself"},
    {Special::RANDOM_CLEAR, "Clears scattered random blocks from a field.", "use on yourself"},
    {Special::SWITCH, "Swaps your field with the target's.", "tactical"},
    {Special::CLEAR_SPECIALS, "Removes all special blocks from a field.", "use on opponents"},
    {Special::GRAVITY, "Pulls every block straight down, closing gaps.", "use on yourself"},
    {Special::QUAKE, "Jostles each row randomly left and right.", "use on opponents"},
    {Special::BOMB, "Detonates bomb blocks, scattering nearby blocks.", "use on opponents"},
    {Special::ZEBRA, "Clears every other column of a field.", "use on yourself"},
    {Special::LEFT_GRAVITY, "Packs every block to the left side.", "tactical"},
    {Special::PIECE_CHANGE, "Swaps the target's current falling piece.", "use on opponents"},
    {Special::BLACKOUT, "Fog blinds the target's field for a few seconds.", "use on opponents"},
    {Special::CONCRETE, "Wedges an indestructible steel row into a stack.", "use on opponents"},
    {Special::SHIELD, "Absorbs the next hostile special fired at you.", "use on yourself"},
    {Special::MUTATION, "The target's next pieces spawn with an extra block.", "use on opponents"},
};
