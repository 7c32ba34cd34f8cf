// What the dialogs before a game are made of: the mode's picture, and options.
#pragma once
#include "ui/kit/kit.h"

void add_mode_picture(Control& to, std::string_view mode);   // nothing for a mode without one

// Below each other; beside each other on a phone that lies flat
Strip& add_options(Control& to);
Choice& add_option(Strip& options, const char* label, const std::vector<std::string>& items, int picked);
