// Files that are part of the program, by their names without folder and ending: "stage_harbor", "fx_explode",
// "Play-Bold".
#pragma once
#include <span>
#include <string_view>

std::span<const unsigned char> file_of(std::string_view name);   // throws when there is none
bool has_file(std::string_view name);
