// The server's message of the day, as the player likes it (Settings->motd_mode): a window for each new text, a card
// above the chat, chat lines, or nothing until he asks for it. A button in the chat's head brings it back.
#pragma once
#include "platform/controls/controls.h"

class MainScreen;
class Popup;

class Motd : public Owner {
public:
    explicit Motd(MainScreen&);
    void build_card(Control& holder), build_button(Control& head);
    void apply_mode();   // after another one was chosen
    bool there() const { return !_lines.empty(); }
    void read() { _open_window(); }
    bool asked = false;   // by "/motd": the next one shows in any mode

private:
    void _on_block(std::vector<std::string> lines);
    void _show();   // the player wants to read it, or not any more
    void _open_window(), _show_card(bool), _post();
    Markup _markup() const;
    std::string _hash() const;   // colours don't count

    MainScreen& _main;
    std::vector<std::string> _lines;   // raw
    bool _rooms_known = false;
    Weak<Control> _card, _button;
    Weak<ScrollArea> _card_area;
    Weak<Popup> _window;
};
