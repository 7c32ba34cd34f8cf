// The small picture on the tile of each group of settings: what is chosen in that group, drawn as the player will meet
// it. "audio" shows how loud music and effects are, "controls" the keys that move a piece.
#pragma once
#include <string_view>

class Control;
class Shell;

Control& add_group_picture(Control& to, Shell&, std::string_view group);
