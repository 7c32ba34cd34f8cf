// What there is to choose, where more than the table of options asks for it. Names and hints are English; they are
// translated where they show.
#pragma once
#include "core/option_table.h"

std::vector<Option> languages(), themes(), music_themes(), avatars(), death_fields(), clear_effects(), text_sizes();
std::vector<Option> ghost_colors(), garbage_colors();    // with the player's own one, and CUSTOM_COLOR
std::string theme_unlock_hint(std::string_view theme);   // how a locked one is earned
