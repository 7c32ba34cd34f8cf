#include "ui/kit/pager.h"
#include "core/palette.h"

static constexpr float ARROW = 34, BESIDE = 160;   // beside: the width that a dialog needs next to a page

Pager::Pager(bool arrows) : Column(8), _arrows(arrows) {
    auto& line = add<Row>(4);
    line.place(Align::center, Align::start);
    const auto arrow = [&](const char* sign, int by) -> Button* {
        if (!_arrows) return nullptr;
        auto& button = flat_button(line, std::string(sign), quiet_color(), 28);
        button.set_min_size({ARROW, 0});
        button.pressed.connect(this, [this, by] { go(_page + by); });
        return &button;
    };
    _before = arrow("‹", -1);
    _window = &line.add();
    _window->set_clip(true, {0, 6, 0, 6});
    _window->set_pointer(Pointer::stop);
    _window->name = "window";
    _window->set_focus_mode(Focus::all);
    _window->input.connect(this, &Pager::_drag);
    _after = arrow("›", 1);
    _track = &_window->add();
    _dots = &add<Row>(12);
    _dots->place(Align::center, Align::start);
    first_look.connect(this, &Pager::_steer);
    later(this, [this] { _stop(); });   // by then the caller has filled the pages
}
void Pager::set_page_size(Vec2 wanted) {
    _size = {_arrows ? std::min(wanted.x, scene.size().x - BESIDE) : wanted.x, wanted.y};
    _window->set_min_size(_size);
    for (size_t i = 0; i < _pages.size(); ++i) _place(int(i));
    _slide.stop();
    _move_to(-float(_page) * _size.x);
    _show_all(false);
}
void Pager::_place(int page) { _pages[size_t(page)]->set_rect({float(page) * _size.x, 0, _size.x, _size.y}); }
Column& Pager::add_page() {
    const int index = int(_pages.size());
    auto& page = _track->add<Column>(10);
    page.set_visible(index == _page);
    _pages.push_back(&page);
    _place(index);
    auto& dot = _dots->add<Panel>();
    dot.set_pointer(Pointer::stop);
    dot.set_min_size({13, 13});
    dot.input.connect(this, [this, index](Event& e) {
        if (e.kind == Event::press) go(index);
    });
    _show_place();
    return page;
}
void Pager::_show_place() {
    for (int i = 0; i < _dots->child_count(); ++i)
        static_cast<Panel&>(_dots->child(i))
            .set_box({.fill = i == _page ? Palette->NEON_CYAN : Palette->TEXT_BRIGHT.alpha(0.25f), .radius = 2});
    if (!_arrows) return;
    _before->set_disabled(_page == 0);
    _after->set_disabled(_page + 1 >= int(_pages.size()));
}
void Pager::_show_all(bool on) {   // hidden pages can't take the focus
    for (int i = 0; i < int(_pages.size()); ++i) _pages[size_t(i)]->set_visible(on || i == _page);
}
// Moves the pages, not their parent: a parent out of view would not draw its children.
void Pager::_move_to(float x) {
    _x = x;
    for (Column* page : _pages) page->set_shift({x, 0});
}
void Pager::go(int page) {
    const int before = std::exchange(_page, std::clamp(page, 0, std::max(0, int(_pages.size()) - 1)));
    _show_place();
    _show_all(true);
    const auto slide = [this](float x) { _move_to(x); };
    _slide =
        animate(this, {{180, slide, Ease::cubic_out, _x, -float(_page) * _size.x}, {[this] { _show_all(false); }}});
    _stop();
    if (_page != before) turned.emit(_page);
}
void Pager::_drag(Event& e) {
    const float x = e.at.x;
    if (e.kind == Event::press && e.button == 1) {
        _slide.stop();
        _from = x - _x;
    } else if (e.kind == Event::move && _from) {
        if (std::abs(x - *_from + float(_page) * _size.x) < 4) return;
        e.used = true;   // else the same finger would scroll the dialog, too
        _show_all(true);
        _move_to(x - *_from);
    } else if ((e.kind == Event::release || e.kind == Event::cancel) && _from) {
        _from.reset();
        const float way = (_x + float(_page) * _size.x) / _size.x;
        go(_page + (way < -0.18f ? 1 : way > 0.18f ? -1 : 0));
    }
}
// Left and right turn the pages, unless the control with the focus needs these keys.
void Pager::_steer(Event& e) {
    Control* const focus = scene.focus();
    const int way = e.presses("ui_right") - e.presses("ui_left");
    if (way == 0 || !focus || !_window->contains(focus) || scene.typing() || dynamic_cast<Slider*>(focus)) return;
    e.used = true;
    go(_page + way);
    _stop().take_focus();
}
Control& Pager::_stop() {
    Control* const inside = _pages.empty() ? nullptr : first_stop(*_pages[size_t(_page)]);
    // On a page with nothing to press, the window gets the focus
    _window->set_focus_mode(inside ? Focus::none : Focus::all);
    return inside ? *inside : *_window;
}
