// The light window theme outside its looks: title bars, and what theme pickers show of it.
#pragma once
#include "ui/kit/kit.h"

// rest: the room below the bar
struct TitledWindow {
    Panel& bar;
    Control& rest;
};
TitledWindow add_title_bar(Panel& window, Text title);
Panel& window_preview(Control& to, Text title);   // a small window with a title bar and five blocks
