// The light window theme's looks. Other code asks the functions of looks.h, which return these looks in that theme.
#pragma once
#include "platform/drawing/look.h"

Look classic_button_look();
Look classic_small_button_look(bool strong);
Box classic_panel_box();
Box classic_window_box();        // of a dialog
void add_classic_looks(Skin&);   // fields, lists, check boxes and sliders
