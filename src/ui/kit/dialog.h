// Pop-ups themselves. Popups opens them.
#pragma once
#include "ui/kit/kit.h"
#include "ui/kit/scrolling.h"

// A full-window layer over a dimmed screen, which Back and a tap beside its card dismiss.
// Code that closes it calls remove(): `on_close` is for the player alone.
class Popup : public Control {
public:
    explicit Popup(Action<> on_close = {}, bool modal = true);   // not modal: the screen beneath goes on as before
    void dismiss();                                              // for the player
    bool dismissable = true;                                     // false: it uses up Back and stays
    std::function<bool()> may_close;                             // asked before dismiss(); false: it stays this time

protected:
    void draw(Canvas&) override;
    void handle(Event&) override;
    bool modal() const { return _modal; }
    float dark = 0.7f;   // of the screen beneath

private:
    friend class Popups;
    Action<> _on_close;
    bool _modal;
    int64_t _opened_ms;
    std::optional<Vec2> _pressed;   // where, beside the card
};

// A titled card around a column that grows with what is put into it, and scrolls when the window is too low. The
// buttons at its foot are always in view.
class Dialog : public Popup {
public:
    Dialog(Text title, Color accent, Action<> on_close = {}, bool modal = true);
    Column& content() { return *_content; }
    void set_width(float);         // of the content, at least; 0: the usual one. Never above most_width()
    static float most_width();     // that a card's content can have in this window
    Column& foot();                // below the content
    Button& button(Text, Color);   // in one line there; the first one glows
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
    Column* _parts;   // what scrolls, and the foot
    ScrollArea* _scroll;
    Column *_column, *_content;   // the same, but for the classic chrome: there a title bar comes first
    Column* _foot = nullptr;
    ButtonRow* _buttons = nullptr;
    Button* _close;
    float _width;   // as asked for
};

// The standard drop-down of dialogs and settings: a caption, the list below it.
Choice& dialog_option(Control& to, Text label, const std::vector<std::string>& items, int picked);
