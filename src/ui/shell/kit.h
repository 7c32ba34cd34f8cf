// What the shell's pages are built with, beyond the kit of all screens.
#pragma once
#include "core/looks.h"
#include "ui/kit/picker_popup.h"

class MainScreen;
class Shell;

Label& add_caption(Control& to, Text);                          // above a list
Panel& add_card(Control& to, Sides inner = {16, 12, 16, 14});   // dark ground: no text stands on the bare backdrop
Control& add_note(Control& to, Text);            // a card that explains why a list is empty; gives room for a way out
void add_way_to_servers(Control& to, Shell&);    // for who needs one; none in the browser
Panel& add_row(Control& to, bool own = false);   // of a list; lights up under the pointer
Column& text_column(Control& row);               // takes the room between its picture and its buttons
void add_line(Control& to);                      // between rows

inline float press_height() { return phone_or(42, 34); }   // of small buttons, tabs and fields
Look padded(Look, Sides inner, std::optional<float> radius = {});
// At the end of a row or head; all are as wide
Button& row_button(Control& to, Text, bool leads_into_game = false);
Button& add_star(Control& to, bool on, Text tooltip);
// Leads to the player's page
Button& add_name(Control& to, Shell&, const std::string& nick, const Ink& = strong_ink(15));
void press_through(Button&);                    // whatever stands on it presses it
void press_twice(Button&, Text sure, Fn act);   // the first press asks, for three seconds

struct SmallWindow {
    PickerPopup& popup;
    Column& content;
};
SmallWindow open_beside(Control& opener, MainScreen&);   // scrolls when the screen is too low for it
// warns: it leaves or deletes something; lit: its value is news
struct MenuRow {
    Text text;
    std::string value{};
    Fn act{};
    bool warns = false, lit = false;
};
Button& add_menu_row(const SmallWindow&, MenuRow);   // with `act`, a press closes the window first
Skin panel_skin();                                   // of the shell, and of what it opens

class SeatDots : public Control {   // who sits there: ●●●○○○, "+3" for more than there is room for
public:
    SeatDots(int taken, int seats);

protected:
    float measure_width() const override;
    void draw(Canvas&) override;

private:
    int _taken, _drawn, _more;
    Color _color;
};
