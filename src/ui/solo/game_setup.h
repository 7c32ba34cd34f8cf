// What the dialogs before a game are made of: the mode's picture, and options.
#pragma once
#include "ui/kit/kit.h"

void add_mode_picture(Control& to, std::string_view mode);   // nothing for a mode without one

// Options stand below each other, on a phone that lies flat beside each other
Strip& add_options(Control& to);
Choice& add_option(Strip& options, const char* label, const std::vector<std::string>& items, int picked);
