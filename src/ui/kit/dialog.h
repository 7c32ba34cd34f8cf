// Pop-ups and dialogs, which `Popups` opens.
#pragma once
#include "ui/kit/kit.h"
#include "ui/kit/scrolling.h"

// A layer over the whole window that dims the screen. The player closes it with Back or a press beside its card, which
// calls `on_close`. Code closes it with remove(), which doesn't.
class Popup : public Control {
public:
    explicit Popup(Action<> on_close = {}, bool modal = true);   // not modal: the screen beneath can still be used
    void dismiss();                                              // closes the pop-up as the player does
    bool dismissable = true;                                     // false: Back and presses beside the card do nothing
    std::function<bool()> may_close;                             // asked by dismiss(); false: the pop-up stays open

protected:
    void draw(Canvas&) override;
    void handle(Event&) override;
    bool modal() const { return _modal; }
    float dark = 0.7f;   // how much the screen beneath is dimmed

private:
    friend class Popups;
    Action<> _on_close;
    bool _modal;
    int64_t _opened_ms;
    std::optional<Vec2> _pressed;   // where a press beside the card began
};

// A titled card around a column that grows with what is put into it, and scrolls when the window is too low. The
// buttons at its foot are always in view.
class Dialog : public Popup {
public:
    Dialog(Text title, Color accent, Action<> on_close = {}, bool modal = true);
    Column& content() { return *_content; }
    void set_width(float);         // least width of the content, at most most_width(); 0: the usual width
    static float most_width();     // the widest content that fits into this window
    Column& foot();                // stays in view below the scrolling content
    Button& button(Text, Color);   // adds a button to the foot; the first one glows
    Panel& card() { return *_card; }
    ScrollArea& scroll() { return *_scroll; }

protected:
    void arrange() override;

private:
    void _add_title(Text, Color accent);
    void _follow_window();
    void _drop_cells(Color);
    void _appear();
    Panel* _card;
    Column* _parts;   // holds `_scroll` and `_foot`
    ScrollArea* _scroll;
    // `_column` scrolls. `_content` lies below the title bar of the classic chrome; elsewhere both are the same column
    Column *_column, *_content;
    Column* _foot = nullptr;
    ButtonRow* _buttons = nullptr;
    Button* _close;
    float _width;   // as given to set_width()
};

// The standard drop-down list of dialogs and settings, with a caption above it.
Choice& dialog_option(Control& to, Text label, const std::vector<std::string>& items, int picked);
