// Gestures: changes to the way people stand. A clip may define its own:
//
//     longsight.act([](Pose& p) { p.hand[1] = {8, 0.5f}, p.nod = 8; });
//
// Hands are an angle and a reach from the shoulder: 90 hangs down, 0 points ahead, -90 up. Hand 0 is the near one.
#pragma once
#include <functional>

#include "rig.h"

using Gesture = std::function<void(Pose&)>;

inline const Gesture STAND = [](Pose&) {};
inline const Gesture POINT = [](Pose& p) { p.hand[1] = {-6, 1}, p.elbow[1] = 0, p.lean = 5, p.brow = 0.5f; };
inline const Gesture POINT_UP = [](Pose& p) {
    p.hand[1] = {-68, 1}, p.elbow[1] = 0, p.nod = -12, p.gaze = {0.4f, -0.8f};
};
inline const Gesture REACH = [](Pose& p) {
    p.hand[1] = {20, 1}, p.elbow[1] = 0.3f, p.lean = 14, p.hips.x = 6, p.gaze = {0.7f, 0.4f};
};
inline const Gesture SHRUG = [](Pose& p) {
    p.hand[0] = {150, 0.72f}, p.hand[1] = {30, 0.72f}, p.elbow[0] = -1, p.elbow[1] = 1, p.stretch = 1.05f,
    p.brow = -0.8f, p.smile = -0.3f, p.nod = -8;
};
inline const Gesture HANDS_UP = [](Pose& p) {
    p.hand[0] = {-118, 0.9f}, p.hand[1] = {-62, 0.9f}, p.stretch = 1.05f, p.nod = -6;
};
inline const Gesture CHEER = [](Pose& p) { HANDS_UP(p), p.smile = 1, p.mouth = 0.7f, p.brow = -0.3f; };
inline const Gesture PROUD = [](Pose& p) {   // hands on the hips
    p.hand[0] = {92, 0.6f}, p.hand[1] = {88, 0.6f}, p.elbow[0] = 1, p.elbow[1] = -1, p.lean = -5, p.stretch = 1.05f,
    p.smile = 0.8f, p.nod = -8;
};
inline const Gesture PEER = [](Pose& p) {
    p.hand[1] = {-52, 0.62f}, p.elbow[1] = 1, p.lean = 10, p.nod = 6, p.lids = 0.35f, p.brow = 0.6f;
};
inline const Gesture STOOP = [](Pose& p) {
    p.hips = {-4, 16}, p.lean = 34, p.curl = 12, p.nod = 28, p.hand[1] = {74, 1}, p.elbow[1] = 0, p.gaze = {0.5f, 0.7f};
};
inline const Gesture BOW = [](Pose& p) {
    p.hips = {-8, 4}, p.lean = 42, p.curl = 14, p.nod = 40, p.hand[1] = {110, 0.6f}, p.hand[0] = {150, 0.8f},
    p.lids = 1;
};
inline const Gesture STARTLED = [](Pose& p) {
    p.hips.x = -6, p.lean = -12, p.stretch = 1.08f, p.hand[0] = {140, 0.7f}, p.hand[1] = {10, 0.6f}, p.lids = -0.35f,
    p.brow = -1, p.mouth = 0.5f, p.smile = -0.3f;
};
inline const Gesture TIRED = [](Pose& p) {
    p.hips.y = 5, p.lean = 8, p.curl = 14, p.nod = 22, p.hand[0] = {94, 1}, p.hand[1] = {86, 1}, p.lids = 0.7f,
    p.brow = -0.7f, p.smile = -0.7f;
};
inline const Gesture ASLEEP = [](Pose& p) { TIRED(p), p.lids = 1, p.nod = 30, p.smile = 0.2f, p.mouth = 0.15f; };
inline const Gesture LOOK_BACK = [](Pose& p) { p.look.x = -0.4f, p.gaze.x = 0.6f; };
inline const Gesture LOOK_AT_US = [](Pose& p) { p.look = {0.05f, 0}, p.gaze = {0, 0}; };
inline const Gesture LOOK_UP = [](Pose& p) {
    p.nod = -18, p.look = {0.35f, -0.5f}, p.gaze = {0.3f, -0.8f}, p.lids = -0.15f;
};
inline const Gesture LOOK_DOWN = [](Pose& p) { p.nod = 18, p.look = {0.35f, 0.4f}, p.gaze = {0.3f, 0.9f}; };
inline const Gesture SAD = [](Pose& p) {
    p.nod = 14, p.brow = -1, p.smile = -0.9f, p.lids = 0.4f, p.gaze = {0.2f, 0.7f};
};
inline const Gesture PUZZLED = [](Pose& p) { p.brow = -1, p.smile = -0.5f, p.mouth = 0, p.lids = -0.2f; };
inline const Gesture HAPPY = [](Pose& p) { p.smile = 1, p.mouth = 0.5f, p.brow = -0.3f, p.nod = -5; };
inline const Gesture PUSH = [](Pose& p) {
    p.hand[0] = {38, 0.86f}, p.hand[1] = {44, 0.86f}, p.elbow[0] = p.elbow[1] = 0.6f, p.lean = 12, p.nod = 4;
};   // pushes a barrow

inline const Gesture SIT = [](Pose& p) {   // on something 35 high
    p.hips = {-12, 30}, p.lean = -2, p.foot[0] = {18, 0}, p.foot[1] = {32, 0}, p.hand[0] = {80, 0.8f},
    p.hand[1] = {60, 0.75f};
};

// Two at once: both(POINT, HAPPY).
inline Gesture both(Gesture first, Gesture then) {
    return [=](Pose& p) { first(p), then(p); };
}
