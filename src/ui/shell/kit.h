// Captions, rows, buttons and small windows that only the shell's pages use.
#pragma once
#include "core/looks.h"
#include "ui/kit/picker_popup.h"

class MainScreen;
class Shell;

Label& add_caption(Control& to, Text);   // the heading of a list
// The ground for texts, which never stand on the bare backdrop
Panel& add_card(Control& to, Sides inner = {16, 12, 16, 14});
// A card that explains why a list is empty; returns a place for buttons below the text
Control& add_note(Control& to, Text);
void add_way_to_servers(Control& to, Shell&);    // a button that opens the page of servers; not in the browser
Panel& add_row(Control& to, bool own = false);   // a row of a list; it lights up under the pointer
Column& text_column(Control& row);               // a column for the words of a row, between picture and buttons
void add_line(Control& to);                      // a thin line between rows

inline float press_height() { return phone_or(42, 34); }   // height of small buttons, tabs and fields
Look padded(Look, Sides inner, std::optional<float> radius = {});
// A button at the end of a row or heading. All such buttons have the same least width
Button& row_button(Control& to, Text, bool leads_into_game = false);
Button& add_star(Control& to, bool on, Text tooltip);
// Adds a nick that links to the player's page
Button& add_name(Control& to, Shell&, const std::string& nick, const Ink& = strong_ink(15));
void press_through(Button&);   // a press on a control inside the button counts for the button
// The first press shows the text `sure`, a second one within three seconds calls `act`
void press_twice(Button&, Text sure, Fn act);

struct SmallWindow {
    PickerPopup& popup;
    Column& content;
};
SmallWindow open_beside(Control& opener, MainScreen&);   // the window scrolls when the screen is too low
// warns: the row leaves or deletes something; lit: the player hasn't seen this value yet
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
