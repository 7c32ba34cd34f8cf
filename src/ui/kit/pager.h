// Pages of one size, one at a time: turned by dragging, by arrows and dots, by keys and pad. For dialogs.
#pragma once
#include "ui/kit/kit.h"

class Pager : public Column {
public:
    explicit Pager(bool arrows = true);   // without them the caller has a way on
    void set_page_size(Vec2);             // with arrows narrower where the window is
    Column& add_page();
    int page() const { return _page; }
    void go(int page);   // slides there; held at the ends
    Signal<int> turned;

private:
    void _drag(Event&);
    void _steer(Event&);
    Control& _stop();     // where keys land on the page
    void _show_place();   // by the dots and arrows
    void _place(int page), _show_all(bool), _move_to(float x);
    const bool _arrows;
    Button *_before = nullptr, *_after = nullptr;   // the arrows, if there are any
    Vec2 _size;                                     // of a page
    Control *_window, *_track;
    Row* _dots;
    std::vector<Column*> _pages;
    int _page = 0;
    std::optional<float> _from;   // where a finger holds the track
    float _x = 0;                 // of the track
    Wait _slide;
};
