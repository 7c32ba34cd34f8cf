// Draws the small picture on the tile of each group of settings. It shows the group's present choices: "audio" the
// volume of music and effects, "controls" the keys that move a piece.
#pragma once
#include <string_view>

class Control;
class Shell;

Control& add_group_picture(Control& to, Shell&, std::string_view group);
