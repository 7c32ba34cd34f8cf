// The window of achievements that are earned on this device.
#pragma once
#include "ui/kit/popups.h"

Dialog& open_solo_achievements(Popups&);
Control& add_solo_badge(Control& to, std::string_view id, bool unlocked);   // a tile: picture, name, what it takes
