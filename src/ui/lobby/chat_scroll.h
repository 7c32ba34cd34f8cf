// The chat's rows in a scrolled area, which follows the newest row while the player reads at the end. Rows that come
// while the player reads further up or looks elsewhere don't move the view: a divider marks where they begin, and a
// button counts them and leads there.
#pragma once
#include "platform/controls/controls.h"

class ChatScroll : public Control {
public:
    explicit ChatScroll(std::function<bool()> looked_at);
    static constexpr int MAX_CHAT_ROWS = 300, DIVIDER_MS = 5000;
    static constexpr float AT_END = 6;

    Column& rows() { return *_rows; }
    ScrollArea& area() { return *_area; }
    // Call both around every row that is added, and around a line that joins a row
    bool begin_add();   // true: a divider was added, so the next line may not join the row above it
    void after_add();

    int unread() const { return _unread; }
    Signal<> unread_changed;
    bool at_end() const;
    void mark_next() { _marks_next = true; }   // the divider comes above the next row, followed or not
    void to_end();                             // follows the newest row again
    void reveal_divider();                     // scrolls to it when the player looks at the chat again
    void reveal(const Control& inside);        // scrolls there and no longer follows
    // Around the history of a room that the player enters: the view ends at its newest or at its oldest row
    void begin_load(bool to_end);
    void end_load();
    bool redrawing = false;   // known rows are drawn again: none counts as unread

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
