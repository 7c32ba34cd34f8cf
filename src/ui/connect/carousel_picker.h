// The picker that Carousel opens: a sliding strip of pictures with the middle one enlarged, or the same as a grid.
#pragma once
#include "ui/connect/carousel.h"
#include "ui/kit/popups.h"

class CarouselStrip : public Control {
public:
    CarouselStrip(const std::vector<CarouselItem>&, int start);
    void go(int to);   // slides to a picture; stops at the ends
    int current() const { return _current; }
    Signal<> turned, chosen, left_down;   // left_down: the player presses Down, to leave the strip

protected:
    void handle(Event&) override;

private:
    struct Drag {
        float pointer, track;
        bool moved = false;
    };
    void _move(float x);
    float _place_of(int item) const;   // where the track has to be for this item to be in the middle
    void _steer(int way, int again_ms);
    void _let_go(float pointer);

    Vec2 _size;
    std::vector<Control*> _tiles;
    Control* _track;
    int _current = 0;
    float _x = 0;   // where the track is
    std::optional<Drag> _drag;
    Wait _slide, _again;
};

class CarouselPicker : public Popup {
public:
    CarouselPicker(Text title, std::vector<CarouselItem>, int start, bool& as_grid);

private:
    void _add_head(Control& to, Text title);
    void _add_strip(Control& to, int start);
    void _add_grid(Control& to);
    void _add_buttons(Control& to);
    void _show_as(bool grid);
    void _show_place();   // updates dots and arrows
    void _choose(int item);

    const std::vector<CarouselItem> _items;
    bool& _as_grid;
    Control *_reel = nullptr, *_area = nullptr;   // the two views
    CarouselStrip* _strip = nullptr;
    Row* _dots = nullptr;
    int _marked = 0;   // the picked item in the grid
    std::vector<Button*> _cells;
    Button *_view = nullptr, *_select = nullptr, *_before = nullptr, *_after = nullptr;   // the last two: arrows
};
