// The style of the game's scroll areas: bars that hide themselves, and arrows that point to more.
#pragma once
#include "platform/controls/controls.h"

// All three also show the bar while the area scrolls
enum class BarShows { while_scrolling, while_hovered, while_pointer_moves };
void style_scrollbar(ScrollArea&, BarShows = BarShows::while_scrolling);
void suppress_scrollbar_flash(ScrollArea&);   // keeps the bar hidden when the program itself scrolls in this frame
void hide_scrollbar(ScrollArea&);             // hides the bar for ever
void attach_scroll_hint(ScrollArea&);         // shows arrows at the bar while there is more above or below

// A column in a scroll area, with a margin at both sides, which is wider on phones.
struct ScrollColumn {
    ScrollArea& area;
    Column& column;
};
ScrollColumn scroll_column(Control& to, float gap = 12, float phone_side = 96);

void select_by_long_press(RichText&);   // on phones a swipe scrolls, and a held finger selects text
std::string key_name(int code);         // name of a key from the settings; "—" if there is none
