// The server's message of the day. Settings->motd_mode tells how to show it: in a window for each new text, on a card
// above the chat, as chat lines, or only when the player asks. A button above the chat shows the message again.
#pragma once
#include "platform/controls/controls.h"

class MainScreen;
class Popup;

class Motd : public Owner {
public:
    explicit Motd(MainScreen&);
    void build_card(Control& holder);
    void build_button(Control& head);
    void apply_mode();   // to be called after a change of the setting
    bool there() const { return !_lines.empty(); }
    void read() { _open_window(); }
    bool asked = false;   // the player has typed "/motd": the next message is shown in every mode

private:
    void _on_block(std::vector<std::string> lines);
    void _show();   // shows the message, or hides it if it is open
    bool _fits_card() const;
    void _open_window();
    void _show_card(bool);
    void _post();
    Markup _markup() const;
    std::string _hash() const;   // hash of the text without its colours

    MainScreen& _main;
    std::vector<std::string> _lines;             // raw
    bool _rooms_known = false, _waits = false;   // _waits: until open dialogs have closed
    Weak<Control> _card, _button;
    Weak<ScrollArea> _card_area;
    Weak<Popup> _window;
};
