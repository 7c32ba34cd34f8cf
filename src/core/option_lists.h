// Choices that not only the table of options needs. Names and hints are English; they are translated where they show.
#pragma once
#include "core/option_table.h"

std::vector<Option> languages();
std::vector<Option> themes();
std::vector<Option> music_themes();
std::vector<Option> avatars();
std::vector<Option> death_fields();
std::vector<Option> clear_effects();
std::vector<Option> text_sizes();
std::vector<Option> ghost_colors();                      // with the player's own one, and CUSTOM_COLOR
std::vector<Option> garbage_colors();                    // with the player's own one, and CUSTOM_COLOR
std::string theme_unlock_hint(std::string_view theme);   // how a locked theme is earned
