// The specials by name. Their numbers travel to other players and lie in files.
#pragma once

namespace Special {

enum Code {
    ADD_LINE = 6,
    CLEAR_LINE,
    NUKE,
    RANDOM_CLEAR,
    SWITCH,
    CLEAR_SPECIALS,
    GRAVITY,
    QUAKE,
    BOMB,
    ZEBRA,
    LEFT_GRAVITY,
    PIECE_CHANGE,
    BLACKOUT,
    CONCRETE,
    SHIELD,
    MUTATION,   // BLACKOUT to MUTATION: the specials of 2.0
    // Capsules of the ball mode, which are never blocks of a field
    LASER,
    BREAK,
    MULTI_BALL,
    SLOW,
    AMMO,
    EXTRA_BALL,
    RUBBER,
};
constexpr int FIRST_OF_TWO_OH = BLACKOUT;

constexpr bool is_block(int code) { return code >= ADD_LINE && code <= MUTATION; }
constexpr bool is_capsule(int code) { return code >= LASER && code <= RUBBER; }

}
