// Scroll areas as the game has them: bars that hide themselves, arrows that tell of more.
#pragma once
#include "platform/controls/controls.h"

// The latter two also while scrolling
enum class BarShows { while_scrolling, while_hovered, while_pointer_moves };
void style_scrollbar(ScrollArea&, BarShows = BarShows::while_scrolling);
void suppress_scrollbar_flash(ScrollArea&);   // for a jump that the program makes in this frame
void hide_scrollbar(ScrollArea&);             // for good
void attach_scroll_hint(ScrollArea&);         // arrows at its bar while there is more above or below

// A column in a scroll area, with the bar's style and margins at both sides; phones have wider ones.
struct ScrollColumn {
    ScrollArea& area;
    Column& column;
};
ScrollColumn scroll_column(Control& to, float gap = 12, float phone_side = 96);

void select_by_long_press(RichText&);   // on phones a flick scrolls and a held finger selects
std::string key_name(int code);         // of a settings' key; "—" for none
