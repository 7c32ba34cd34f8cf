// Pages of a dialog, all of one size and shown one at a time. They are turned by dragging, arrows, dots, keys and pad.
#pragma once
#include "ui/kit/kit.h"

class Pager : public Column {
public:
    explicit Pager(bool arrows = true);   // false: the caller has buttons of its own that turn the pages
    void set_page_size(Vec2);             // pages with arrows get narrower in a narrow window
    Column& add_page();
    int page() const { return _page; }
    void go(int page);   // slides to the page, at most to the first or last one
    Signal<int> turned;

private:
    void _drag(Event&);
    void _steer(Event&);
    Control& _stop();     // the control that gets the focus on this page
    void _show_place();   // shows with dots and arrows which page is open
    void _place(int page), _show_all(bool), _move_to(float x);
    const bool _arrows;
    Button *_before = nullptr, *_after = nullptr;   // the arrows, if the pager has them
    Vec2 _size;                                     // of a page
    Control *_window, *_track;
    Row* _dots;
    std::vector<Column*> _pages;
    int _page = 0;
    std::optional<float> _from;   // where a finger holds the pages
    float _x = 0;                 // how far the pages are shifted
    Wait _slide;
};
