// Pictures of the solo modes, as the choice and the dialogs before a game show them.
#pragma once
#include "ui/kit/kit.h"

std::string mode_picture(std::string_view mode);   // its path
void add_mode_picture(Control& to, std::string_view mode);   // nothing for a mode without one
