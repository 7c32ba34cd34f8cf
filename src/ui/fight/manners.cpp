#include "ui/fight/manners.h"
#include "game/fighters.h"

// clang-format off
static constexpr Manner MANNERS[] = {              // hits, sets_off, weight, throws, squeezes, shivers, tumbles, sound
    {"anvil", {0.44f, 0.68f}, 0.68f, 1.6f, {1.3f, 0.6f}, {1.24f, 0.72f}, 0, false, "spec_thud", 0.75f},     // a hammer: down, and far along the floor
    {"bulwark", {0.42f, 0.55f}, 0.3f, 1.3f, {1.15f, 0.8f}, {0.5f, 1.14f}, 0, false, "spec_stone", 0.9f},    // a wall that moves forward
    {"dread", {0.42f, 0.42f}, 0.6f, 1.2f, {0.6f, 1.9f}, {0.84f, 1.24f}, 0, false, "spec_dark", 1.7f},       // an uppercut
    {"havoc", {0.4f, 0.5f}, 0.2f, 1, {0.9f, 1.6f}, {1, 1}, 0, true, "spec_thud", 1},                        // across the throat, at a run
    {"jolt", {0.44f, 0.52f}, 0.75f, 0.9f, {0.5f, 0.6f}, {1, 1}, 11, false, "arc_lightning", 1},             // the victim shakes under current
    {"kite", {0.44f, 0.46f}, 0.35f, 0.7f, {0.9f, 1.5f}, {1, 1}, 0, false, "spec_whoosh", 1.4f},             // a light blow, and the wind takes the victim
    {"lynx", {0.27f, 0.6f}, 0.4f, 0.8f, {0.8f, 0.9f}, {1.1f, 0.94f}, 5, false, "spec_sweep", 1.5f},         // one claw after the other
    {"vex", {0.42f, 0.48f}, 0.7f, 0.8f, {0.7f, 0.7f}, {-1, 1}, 0, false, "spec_chime", 1.3f},               // a slap that turns the victim round
};
// clang-format on

const Manner& manner_of(std::string_view skin) {
    const FighterSkin* const known = Fighters::skin(skin);
    for (const Manner& manner : MANNERS)
        if (known && manner.fighter == known->fighter) return manner;
    return MANNERS[0];
}
