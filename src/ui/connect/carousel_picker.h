// What Carousel opens: a strip of pictures that slides, the middle one enlarged, and the same pictures as a grid.
#pragma once
#include "ui/connect/carousel.h"
#include "ui/kit/popups.h"

class CarouselStrip : public Control {
public:
    CarouselStrip(const std::vector<CarouselItem>&, int start);
    void go(int to);   // slides there; held at the ends
    int current() const { return _current; }
    Signal<> turned, chosen, left_down;   // left_down: the player steers away, to what lies below

protected:
    void handle(Event&) override;

private:
    struct Drag {
        float pointer, track;
        bool moved = false;
    };
    void _move(float x);
    float _place_of(int item) const;   // of the track, with that item in the middle
    void _steer(int way, int again_ms);
    void _let_go(float pointer);

    const Vec2 _size;
    std::vector<Control*> _tiles;
    Control* _track;
    int _current = 0;
    float _x = 0;   // of the track
    std::optional<Drag> _drag;
    Wait _slide, _again;
};

class CarouselPicker : public Popup {
public:
    CarouselPicker(Text title, std::vector<CarouselItem>, int start, bool& as_grid);

private:
    void _add_head(Control& to, Text title), _add_strip(Control& to, int start), _add_grid(Control& to),
        _add_buttons(Control& to);
    void _show_as(bool grid), _color_dots(), _choose(int item);

    const std::vector<CarouselItem> _items;
    bool& _as_grid;
    Control *_reel = nullptr, *_area = nullptr;   // the two views
    CarouselStrip* _strip = nullptr;
    Row* _dots = nullptr;
    int _marked = 0;   // in the grid
    std::vector<Button*> _cells;
    Button *_view = nullptr, *_select = nullptr;
};
