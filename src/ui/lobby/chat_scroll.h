// The chat's rows in a scrolled area. While the player reads at the end, the view follows the newest row. While he
// reads further up or has the chat hidden, new rows don't move the view: a divider marks where they begin, and a button
// shows their number and scrolls to them.
#pragma once
#include "platform/controls/controls.h"

class ChatScroll : public Control {
public:
    explicit ChatScroll(std::function<bool()> looked_at);
    static constexpr int MAX_CHAT_ROWS = 300, DIVIDER_MS = 5000;
    static constexpr float AT_END = 6;

    Column& rows() { return *_rows; }
    ScrollArea& area() { return *_area; }
    // Call begin_add() before adding a row, or a line to a row, and after_add() afterwards
    bool begin_add();   // true: a divider was added, so the next line may not join the row above it
    void after_add();

    int unread() const { return _unread; }
    Signal<> unread_changed;
    bool at_end() const;
    void mark_next() { _marks_next = true; }   // puts the divider above the next row, even if the view follows it
    void to_end();                             // follows the newest row again
    void reveal_divider();                     // scrolls to the divider when the player opens the chat again
    void reveal(const Control& inside);        // scrolls to a row and stops following the newest one
    // Call both around loading the history of a room that the player has entered. to_end: the view then shows the
    // newest row, else the oldest
    void begin_load(bool to_end);
    void end_load();
    bool redrawing = false;   // true while old rows are drawn again, which don't count as unread

private:
    void _settle(bool pinned);
    void _show_jump();
    std::function<bool()> _looked_at;
    ScrollArea* _area;
    Column* _rows;
    Button* _jump;
    Weak<Control> _divider;
    Wait _clear_divider;
    int _unread = 0;
    bool _pinned = true, _follows = true, _loading = false, _marks_next = false;
};
