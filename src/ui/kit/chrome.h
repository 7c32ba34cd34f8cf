// Title bars of the light window theme, and the small window by which theme pickers show that theme.
#pragma once
#include "ui/kit/kit.h"

// `rest`: the space below the bar
struct TitledWindow {
    Panel& bar;
    Control& rest;
};
TitledWindow add_title_bar(Panel& window, Text title);
Panel& window_preview(Control& to, Text title);   // a small window with a title bar and five blocks
