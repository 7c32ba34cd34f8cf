// The game's own keyboard on the screen, for devices without a real one, above all the Steam Deck. While
// Settings->osk_active(), it opens when a text field is touched, is pressed with a pad, or has the focus as a dialog
// opens. It closes when another control gets the focus. It types at the field's caret. While it is open, the field
// keeps the focus, and pads only move a mark over the keys. The letters are arranged as in the player's language, and a
// held letter offers its accented forms.
#pragma once
#include "ui/kit/kit.h"

class Osk : public Control {
public:
    explicit Osk(Control& main);   // hears the pad before the controls of `main`
    void open(TextField&);
    void close();
    static float covered();   // height of the window's lower part that the open keyboard covers
    // The key that a pad presses; only while the keyboard is open
    const Button& marked() const { return *_rows[_row][_column]; }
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
    Panel* _more = nullptr;                    // the accented forms of a letter, shown over its key
    std::vector<std::vector<Button*>> _rows;   // all keys; the first row is the key that closes
    size_t _row = 0, _column = 0;              // of the marked key
    std::pair<size_t, size_t> _letter_at;      // row and column of the letter whose accents are shown
    float _kept_x = -1;                        // where the mark's way up or down began; -1: at the marked key
    std::string_view _held;                    // the held action of the pad, which repeats
    int64_t _repeat_ms = 0, _pad_ms = -1000;   // when the action repeats next; when a pad's button was last pressed
    Side _side = letters;
    bool _steps = false;                  // a pad's arrow moves the focus now
    bool _latin = false;                  // the Latin alphabet takes the place of the language's own
    bool _shift = false, _caps = false;   // shift: only the next letter is a capital
    int64_t _shift_ms = 0;
    Wait _watch, _hold;
};
