// Captions, rows, buttons and small windows of the shell's pages, beyond the kit of all screens.
#pragma once
#include "core/looks.h"
#include "ui/kit/picker_popup.h"

class MainScreen;
class Shell;

Label& add_caption(Control& to, Text);                          // the heading of a list
Panel& add_card(Control& to, Sides inner = {16, 12, 16, 14});   // texts stand on a card, never on the bare backdrop
Control& add_note(Control& to, Text);   // a card that explains why a list is empty; gives the place for buttons below
void add_way_to_servers(Control& to, Shell&);    // a button to the page of servers; none in the browser
Panel& add_row(Control& to, bool own = false);   // a row of a list; it lights up under the pointer
Column& text_column(Control& row);               // the words of a row, between its picture and its buttons
void add_line(Control& to);                      // a thin line between rows

inline float press_height() { return phone_or(42, 34); }   // height of small buttons, tabs and fields
Look padded(Look, Sides inner, std::optional<float> radius = {});
// A button at the end of a row or head; all of them are equally wide
Button& row_button(Control& to, Text, bool leads_into_game = false);
Button& add_star(Control& to, bool on, Text tooltip);
// The nick as a link to that player's page
Button& add_name(Control& to, Shell&, const std::string& nick, const Ink& = strong_ink(15));
void press_through(Button&);                    // controls on the button let presses through to it
void press_twice(Button&, Text sure, Fn act);   // the first press shows `sure`, a second one within three seconds acts

struct SmallWindow {
    PickerPopup& popup;
    Column& content;
};
SmallWindow open_beside(Control& opener, MainScreen&);   // the window scrolls when the screen is too low
// warns: the row leaves or deletes something; lit: its value is new to the player
struct MenuRow {
    Text text;
    std::string value{};
    Fn act{};
    bool warns = false, lit = false;
};
Button& add_menu_row(const SmallWindow&, MenuRow);   // with `act`, a press closes the window first
Skin panel_skin();                                   // skin of the shell and of its small windows

class SeatDots : public Control {   // taken and free seats: ●●●○○○, or ●●●●●● +3
public:
    SeatDots(int taken, int seats);

protected:
    float measure_width() const override;
    void draw(Canvas&) override;

private:
    int _taken, _drawn, _more;
    Color _color;
};
