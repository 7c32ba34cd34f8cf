// The game's own keyboard on the screen, for devices without one, above all the Steam Deck. It follows the focus: a text
// field opens it while Settings->osk_active(), anything else closes it. It types as keys would, at the caret.
#pragma once
#include "ui/frame/kit.h"

class Osk : public Control {
public:
    Osk();
    void open(TextField&), close();
    std::function<bool(const TextField&)> waits_for_accept = [](const TextField&) { return false; };   // opens only when the player presses it
    Signal<> submitted, closed;

private:
    enum Side { letters, symbols };
    void _follow(Control* focus);
    void _build(), _build_keys();
    void _add_row(const char* keys, bool framed);
    Button& _add_key(Control& row, const std::string& sign, float weight, Color);
    void _add_char(Control& row, const std::string& text, const std::string& sign, float weight = 1);
    void _type(const std::string&);
    void _erase(), _shift_pressed(), _return(), _show_text();
    bool _capital() const { return _shift || _caps; }
    Weak<TextField> _target;
    Label* _preview = nullptr;
    Column* _keys = nullptr;
    Side _side = letters;
    bool _shift = false, _caps = false;            // shift: of the next letter alone
    int64_t _shift_ms = 0;
    Wait _watch;
};
