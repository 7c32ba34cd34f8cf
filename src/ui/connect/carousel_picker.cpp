#include "ui/connect/carousel_picker.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "platform/system/input.h"
#include "platform/system/system.h"

namespace {

constexpr float LARGEST = 1.7f;               // the tile in the middle
float side() { return phone_or(104, 140); }   // side of a tile's picture
float gap() { return 1.5f * side(); }         // distance from one tile's middle to the next
Vec2 tile_size() { return {side(), side() + 39}; }
Vec2 strip_size() { return {std::min(3 * gap(), scene.size().x - 140), LARGEST * (side() + 50) + 18}; }

struct Tile {
    Control* picture;
    Panel* border;
};
Tile add_tile(Control& to, const CarouselItem& item) {
    const bool classic = classic_chrome();
    const float corner = classic ? 3 : 12;
    auto& column = to.add<Column>(5);
    auto& square = column.add();
    square.set_min_size({side(), side()});
    if (item.content) item.content(square);
    else {
        auto& picture = square.add<PictureBox>(load_soon(item.picture), Fit::cover);
        picture.set_radius(corner);
    }
    if (item.locked) {
        square.add<Panel>(Box{.fill = {0, 0, 0, 0.62f}, .radius = corner});
        square.add<Label>("LOCKED", Ink{.size = std::max(11.f, std::floor(0.16f * side())), .color = Color{1, 1, 1}})
            .set_align(Align::center);
    }
    auto& border = square.add<Panel>(classic ? Box{.edge = Palette->NEON_CYAN, .radius = corner, .border = 2}
                                             : Box{.edge = Palette->NEON_CYAN,
                                                   .glow = Palette->NEON_MAGENTA.alpha(0.45f),
                                                   .radius = corner,
                                                   .border = 3,
                                                   .glow_size = 6});
    auto& label =
        add_wrapped(column, item.label, {.size = 13, .color = Palette->TEXT_BRIGHT.alpha(item.locked ? 0.5f : 1)});
    label.set_align(Align::center, Align::start);
    label.set_max_lines(2);
    column.walk([](Control& part) {
        part.set_pointer(Pointer::ignore);
        return true;
    });
    return {&square, &border};
}

void wake_tile(const Tile& tile, bool on) {
    tile.picture->scale_to(on ? Vec2{1.06f, 1.06f} : Vec2{1, 1}, 130, Ease::quad_out);
    tile.border->tint_to(on ? Color{1.55f, 1.55f, 1.55f} : Color{}, 130);
}

}

// ---- The strip

CarouselStrip::CarouselStrip(const std::vector<CarouselItem>& items, int start)
    : _size(strip_size()), _current(std::clamp(start, 0, int(items.size()) - 1)) {
    set_clip(true);
    set_pointer(Pointer::stop);
    set_focus_mode(Focus::all);
    _track = &add();
    // Wide enough for all tiles: a control whose rectangle lies outside the window isn't drawn
    _track->set_rect({0, 0, float(items.size() + 1) * gap(), _size.y});
    for (const CarouselItem& item : items) {
        auto& tile = _track->add();
        add_tile(tile, item);
        const Vec2 size = tile_size();
        tile.set_rect({float(_tiles.size()) * gap() - size.x / 2, (_size.y - size.y) / 2, size.x, size.y});
        _tiles.push_back(&tile);
    }
    fit_to_window(*this, [this] {
        _size = strip_size();
        set_min_size(_size);
        _slide.stop();
        _move(_place_of(_current));
    });
}
float CarouselStrip::_place_of(int item) const { return _size.x / 2 - float(item) * gap(); }
void CarouselStrip::_move(float x) {
    _x = x;
    _track->set_shift({x, 0});
    for (size_t i = 0; i < _tiles.size(); ++i) {
        const float away = std::min(1.f, std::abs(float(i) * gap() + x - _size.x / 2) / gap()),
                    scale = LARGEST - (LARGEST - 1) * away;
        _tiles[i]->set_scale({scale, scale});
        _tiles[i]->set_tint(Color().alpha(1 - 0.5f * away));
    }
}
void CarouselStrip::go(int to) {
    _current = std::clamp(to, 0, int(_tiles.size()) - 1);
    _slide = animate(this, {220, [this](float x) { _move(x); }, Ease::cubic_out, _x, _place_of(_current)});
    turned.emit();
}

void CarouselStrip::handle(Event& e) {
    const int way = e.presses("ui_right") - e.presses("ui_left");
    if (way != 0) _steer(way, 460);
    else if (e.presses("ui_accept")) chosen.emit();
    else if (e.presses("ui_down")) left_down.emit();
    else if (e.kind == Event::press && e.button == 1) {
        _slide.stop();
        _drag = {e.at.x, _x};
    } else if (e.kind == Event::move && _drag) {
        const float by = e.at.x - _drag->pointer;
        _drag->moved |= std::abs(by) > 8;
        _move(std::clamp(
            _drag->track + by, _place_of(int(_tiles.size()) - 1) - 0.4f * gap(), _place_of(0) + 0.4f * gap()));
    } else if (e.kind == Event::release && _drag) return _let_go(e.at.x);
    else if (e.kind == Event::cancel) {
        _drag.reset();
        go(_current);
    } else if (!e.repeats("ui_left") && !e.repeats("ui_right")) return;
    e.used = true;
}
void CarouselStrip::_steer(int way, int again_ms) {
    go(_current + way);
    _again = after_ms(this, again_ms, [this, way] {
        if (held(way > 0 ? "ui_right" : "ui_left") && scene.focus() == this) _steer(way, 110);
    });
}
void CarouselStrip::_let_go(float pointer) {
    const bool moved = std::exchange(_drag, {})->moved;
    const float middle = _size.x / 2, beside = pointer - middle;
    if (moved) go(int(std::lround((middle - _x) / gap())));
    else if (std::abs(beside) >= 0.5f * gap()) go(_current + (beside > 0 ? 1 : -1));
    else {
        go(_current);   // moves on to its place, in case the press has stopped a sliding strip
        chosen.emit();
    }
}

// ---- The card

CarouselPicker::CarouselPicker(Text title, std::vector<CarouselItem> items, int start, bool& as_grid)
    : _items(std::move(items)), _as_grid(as_grid) {
    dark = 0.65f;
    Box box = dialog_box(Palette->NEON_CYAN);
    if (!classic_chrome()) box.fill = Palette->BG_DEEP.mix(Palette->BG_PANEL, 0.4f).alpha(0.97f);
    box.inner = 18;
    auto& card = add<Panel>(box);
    card.place(Align::center, Align::center);
    card.set_pointer(Pointer::stop);
    auto& column = card.add<Column>(12);
    _add_head(column, std::move(title));
    _add_strip(column, start);
    _add_grid(column);
    _add_buttons(column);
    _show_place();
    later(this, [this] { _show_as(_as_grid); });
}

void CarouselPicker::_add_head(Control& to, Text title) {
    const float button = phone_or(40, 34);
    auto& head = to.add<Row>();
    head.add().set_min_size({button, 0});
    auto& name = head.add<Label>(
        std::move(title), Ink{.size = phone_or(26, 22), .color = Palette->NEON_MAGENTA, .font = I18n->display_font()});
    name.set_align(Align::center);
    name.expand();
    _view = &flat_button(head, std::string(), Palette->NEON_CYAN, 14, "Switch between carousel and grid view");
    _view->name = "view";
    _view->set_min_size({button, button});
    _view->pressed.connect(this, [this] { _show_as(!_as_grid); });
}
void CarouselPicker::_add_strip(Control& to, int start) {
    auto& column = to.add<Column>(12);
    auto& row = column.add<Row>(4);
    row.place(Align::center, Align::center);
    const auto arrow = [&](const char* sign, int by) {
        auto& button = flat_button(row, std::string(sign), quiet_color(), 30);
        button.set_min_size({34, 40});
        button.place(Align::fill, Align::center);
        button.pressed.connect(this, [this, by] { _strip->go(_strip->current() + by); });
        return &button;
    };
    _before = arrow("‹", -1);
    _strip = &row.add<CarouselStrip>(_items, start);
    _after = arrow("›", 1);
    _dots = &column.add<Row>();
    _dots->place(Align::center, Align::center);
    for (size_t i = 0; i < _items.size(); ++i) _dots->add<Panel>().set_min_size({9, 9});
    fit_to_window(*_dots, [this] {
        const float beside = std::clamp(strip_size().x / float(_items.size()) - 9, 2.f, 9.f) / 2;
        for (Control* dot : _dots->children()) dot->set_margin({beside, 0, beside, 0});
    });
    _strip->turned.connect(this, &CarouselPicker::_show_place);
    _strip->chosen.connect(this, [this] { _choose(_strip->current()); });
    _strip->left_down.connect(this, [this] { _select->steer_to(); });
    _reel = &column;
}
void CarouselPicker::_add_grid(Control& to) {
    auto& area = to.add<ScrollArea>();
    fit_to_window(area, [&area] {
        area.set_min_size({strip_size().x + 68, phone_is_upright() ? 0.5f * scene.size().y : strip_size().y});
    });
    style_scrollbar(area);
    attach_scroll_hint(area);
    auto& grid = area.add<Grid>(std::clamp(int(_items.size()), 1, 3), Vec2{14, 14});
    grid.place(Align::center, Align::start);
    grid.set_margin({12, 12, 12, 12});
    for (int i = 0; i < int(_items.size()); ++i) {
        auto& cell = grid.add<Button>();
        cell.set_look({});
        cell.set_min_size(tile_size());
        const Tile tile = add_tile(cell, _items[size_t(i)]);
        const auto follow = [&cell, tile] { wake_tile(tile, (cell.hovered() && !is_phone()) || cell.shows_focus()); };
        for (Signal<>* signal : {&cell.entered, &cell.left, &cell.focused, &cell.unfocused})
            signal->connect(&cell, follow);
        cell.pressed.connect(this, [this, i] { _choose(i); });
        cell.focused.connect(this, [this, i] { _marked = i; });
        _cells.push_back(&cell);
    }
    _area = &area;
}
void CarouselPicker::_add_buttons(Control& to) {
    auto& buttons = to.add<ButtonRow>();
    _select = &buttons.button("SELECT", Palette->NEON_MAGENTA, true);
    _select->pressed.connect(this, [this] { _choose(_as_grid ? _marked : _strip->current()); });
    buttons.button("CANCEL", Palette->TEXT_DIM).pressed.connect(this, &Popup::dismiss);
}

void CarouselPicker::_show_place() {
    for (int i = 0; i < _dots->child_count(); ++i)
        static_cast<Panel&>(_dots->child(i))
            .set_box(
                {.fill = i == _strip->current() ? Palette->NEON_CYAN : Palette->TEXT_DIM.alpha(0.4f), .radius = 2});
    _before->set_disabled(_strip->current() == 0);
    _after->set_disabled(_strip->current() + 1 == int(_items.size()));
}
void CarouselPicker::_show_as(bool grid) {
    _as_grid = grid;
    _reel->set_visible(!grid);
    _area->set_visible(grid);
    set_sign(*_view, grid ? "carousel" : "grid", phone_or(28, 24));
    if (grid) _cells[size_t(_marked = _strip->current())]->steer_to();
    else _strip->take_focus();
}
void CarouselPicker::_choose(int item) {
    const Fn choose = _items[size_t(item)].choose;   // the call may close this picker
    if (choose) choose();
}
