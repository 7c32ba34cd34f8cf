// What colours mean in the picture of a mission.
#pragma once
#include "game/episode.h"

namespace SceneColors {

constexpr Color SIGNAL = Episode::SIGNAL, INK{0.03f, 0.03f, 0.07f};
constexpr Color SQUAD{0.45f, 0.85f, 1}, VEIL{1, 0.28f, 0.35f};   // what our side does, and the enemy's
constexpr Color SONAR{0.35f, 0.95f, 1}, LAMP{1, 0.95f, 0.75f};   // the nets that listen, and look
constexpr Color MINE{1, 0.25f, 0.22f}, ICE{0.7f, 0.93f, 1};

}
