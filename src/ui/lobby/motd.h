// The server's message of the day, shown as Settings->motd_mode says: as a window for each new text, as a card above the
// chat, as chat lines, or only when the player asks. A button in the chat's head shows it again.
#pragma once
#include "platform/controls/controls.h"

class MainScreen;
class Popup;

class Motd : public Owner {
public:
    explicit Motd(MainScreen&);
    void build_card(Control& holder);
    void build_button(Control& head);
    void apply_mode();   // after the setting was changed
    bool there() const { return !_lines.empty(); }
    void read() { _open_window(); }
    bool asked = false;   // by "/motd": the next message shows in any mode

private:
    void _on_block(std::vector<std::string> lines);
    void _show();   // or hides it, when it is open
    bool _fits_card() const;
    void _open_window();
    void _show_card(bool);
    void _post();
    Markup _markup() const;
    std::string _hash() const;   // of the text without its colours

    MainScreen& _main;
    std::vector<std::string> _lines;             // raw
    bool _rooms_known = false, _waits = false;   // waits for a dialog to close
    Weak<Control> _card, _button;
    Weak<ScrollArea> _card_area;
    Weak<Popup> _window;
};
