// The game's own keyboard on the screen, for devices without one, above all the Steam Deck. While
// Settings->osk_active(), a text field opens it that is touched, that a pad presses, or that a dialog begins with: pads
// pass other fields on the way to other things. Any other focus closes it. It types as keys would, at the caret. While
// it is open, pads steer a mark over its keys and nothing else: the field keeps the focus. Its letters lie as on the
// keyboards of the player's language; a letter that is held offers those with accents.
#pragma once
#include "ui/kit/kit.h"

class Osk : public Control {
public:
    explicit Osk(Control& main);   // where it hears the pads, before all that main shows
    void open(TextField&);
    void close();
    static float covered();                                          // of the window's foot, by the one that is open
    const Button& marked() const { return *_rows[_row][_column]; }   // the key that a pad presses; while open
    Signal<> submitted, closed;

private:
    enum Side { letters, symbols };
    void _follow(Control* focus);
    void _build(), _build_keys();
    void _add_row(std::string_view keys, bool framed);
    Button& _add_key(Control& row, const std::string& sign, float weight, Color);
    void _add_char(Control& row, const std::string& text, const std::string& sign, float weight = 1);
    void _type(const std::string&);
    void _offer_more(const Button& key, const std::string& letter), _take_back();
    void _erase(), _shift_pressed(), _return(), _show_text();
    void _hear(Event&), _steer(Event&), _push(std::string_view action), _repeat();
    bool _capital() const { return _shift || _caps; }
    Weak<TextField> _target;
    Label* _preview = nullptr;
    Column* _keys = nullptr;
    Drawing* _mark = nullptr;
    Panel* _more = nullptr;                    // the accents of a letter, over its key
    std::vector<std::vector<Button*>> _rows;   // all keys, that for closing first
    size_t _row = 0, _column = 0;              // of the marked one
    std::pair<size_t, size_t> _letter_at;      // whose accents are shown
    float _kept_x = -1;                        // where the way up or down began; -1: at the marked key
    std::string_view _held;                    // the pad's action that repeats
    int64_t _repeat_ms = 0, _pad_ms = -1000;   // when it does so next; when a pad was last heard
    Side _side = letters;
    bool _steps = false;                  // the focus moves by an arrow
    bool _latin = false;                  // in place of the language's own alphabet
    bool _shift = false, _caps = false;   // shift: of the next letter alone
    int64_t _shift_ms = 0;
    Wait _watch, _hold;
};
