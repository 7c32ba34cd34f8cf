// Follows the newest row while the player reads at the end. What comes while he reads further up, or looks elsewhere,
// leaves the view where it is: a divider marks where it begins, and a button counts it and leads there.
#pragma once
#include "platform/controls/controls.h"

class ChatScroll : public Control {
public:
    explicit ChatScroll(std::function<bool()> looked_at);
    static constexpr int MAX_CHAT_ROWS = 300, DIVIDER_MS = 5000;
    static constexpr float AT_END = 6;

    Column& rows() { return *_rows; }
    ScrollArea& area() { return *_area; }
    // Both around every row, or line that joins one
    bool begin_add();   // true: the divider came in, so no row above may be continued
    void after_add();

    int unread() const { return _unread; }
    Signal<> unread_changed;
    bool at_end() const;
    void to_end();                        // follows again
    void reveal_divider();                // the player is back
    void reveal(const Control& inside);   // and stays there
    // Rows of another room come in; it ends at their end or at their start
    void begin_load(bool to_end), end_load();
    bool redrawing = false;   // rows come anew: none is unread

private:
    void _settle(bool pinned), _show_jump();
    std::function<bool()> _looked_at;
    ScrollArea* _area;
    Column* _rows;
    Button* _jump;
    Weak<Control> _divider;
    Wait _clear_divider;
    int _unread = 0;
    bool _pinned = true, _follows = true, _loading = false;
};
