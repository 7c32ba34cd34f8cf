#include "base/jobs.h"
#include "core/cosmetics.h"
#include "core/option_table.h"
#include "core/palette.h"
#include "core/web_files.h"
#include "platform/system/system.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/popups.h"
#include "ui/settings/death_fields.h"
#include "ui/settings/options.h"

static constexpr int W = CosmeticStore::DEATH_W, H = CosmeticStore::DEATH_H;
static constexpr Color EMPTY{0.06f, 0.05f, 0.12f}, GRID{0.3f, 0.24f, 0.48f};
static Color cell_color(int value) { return value > 0 ? Palette->block_color(value) : EMPTY; }

// ---- A picture becomes blocks

LaidPicture::LaidPicture(Pixels pixels) : _pixels(std::move(pixels)) {
    if (const int longer = std::max(_pixels.width, _pixels.height); longer > MOST)
        _pixels =
            _pixels.scaled(std::max(1, _pixels.width * MOST / longer), std::max(1, _pixels.height * MOST / longer));
    _at = {(W - _size().x) / 2, 0};
}
Vec2 LaidPicture::_size() const {
    const float height = _scale * H;
    return {height * float(_pixels.width) / float(_pixels.height), height};
}
void LaidPicture::scale(float to) {
    const Vec2 middle = _at + _size() * 0.5f;
    _scale = to;
    _at = middle - _size() * 0.5f;
}
std::string LaidPicture::cells() const {
    const auto nearest = [](Color c) {
        const auto distance = [c](int value) {
            const Color block = Palette->block_color(value);
            return (block.r - c.r) * (block.r - c.r) + (block.g - c.g) * (block.g - c.g)
                 + (block.b - c.b) * (block.b - c.b);
        };
        int best = 1;
        for (int value = 2; value <= 5; ++value)
            if (distance(value) < distance(best)) best = value;
        return best;
    };
    std::string cells(size_t(W * H), '0');
    for (int i = 0; i < W * H; ++i) {
        const float u = (float(i % W) + 0.5f - _at.x) / _size().x, v = (float(i / W) + 0.5f - _at.y) / _size().y;
        if (u < 0 || u >= 1 || v < 0 || v >= 1) continue;
        const Color c = _pixels.at(int(u * float(_pixels.width - 1)), int(v * float(_pixels.height - 1)));
        if (c.a >= 0.5f) cells[size_t(i)] = char('0' + nearest(c));
    }
    return cells;
}

// ---- The grid, painted by pointer, fingers or keys

namespace {

class Painter : public Control {
public:
    Painter() {
        set_pointer(Pointer::stop);
        set_focus_mode(Focus::all);
        place(Align::center, Align::center);
    }
    void set_cell(float side) {
        _cell = side;
        set_min_size({W * (side + 1) + 1, H * (side + 1) + 1});
    }
    std::string cells = std::string(size_t(W * H), '0');
    int value = 4;          // colour to paint with; 0 erases
    bool moves = false;     // dragging moves the image, and paints nothing
    Signal<Vec2> dragged;   // the image was dragged, by so many cells

protected:
    void draw(Canvas&) override;
    void handle(Event&) override;

private:
    void _paint(int column, int row) {
        cells[size_t(row * W + column)] = char('0' + value);
        redraw();
    }
    void _hold(bool on) {   // the dialog must not scroll under a finger that paints
        _held = on;
        if (auto* const area = above<ScrollArea>()) area->set_draggable(!on);
    }
    bool _step(Event&);
    float _cell = 0;
    bool _held = false;
    int _column = W / 2, _row = H / 2;   // cell that keys would paint
};

void Painter::draw(Canvas& c) {
    // On whole pixels: in small windows a unit is less than one, and some lines of the grid would be missing
    const float step = _cell + 1, pixel = 1 / c.density(), line = std::max(pixel, std::round(c.density()) * pixel);
    const auto edge = [&](int place) { return std::round(float(place) * step * c.density()) * pixel; };
    c.fill({{}, size()}, GRID);
    for (int i = 0; i < W * H; ++i) {
        const int column = i % W, row = i / W;
        c.fill({edge(column) + line, edge(row) + line, edge(column + 1) - edge(column) - line,
                   edge(row + 1) - edge(row) - line},
            cell_color(cells[size_t(i)] - '0'));
    }
    if (shows_focus())
        c.outline({float(_column) * step + 0.5f, float(_row) * step + 0.5f, step, step}, Palette->TEXT_BRIGHT, 2);
}
void Painter::handle(Event& e) {
    if (e.kind == Event::press && e.button == 1) _hold(true);
    if (e.kind == Event::release || e.kind == Event::cancel) _hold(false);
    const bool pointer = e.kind == Event::press || e.kind == Event::move;
    if (pointer && _held && moves) dragged.emit({e.moved.x / (size().x / W), e.moved.y / (size().y / H)});
    else if (pointer && _held)
        _paint(std::clamp(int(e.at.x / (size().x / W)), 0, W - 1), std::clamp(int(e.at.y / (size().y / H)), 0, H - 1));
    else if (_step(e)) e.used = true;
    else if (e.presses("ui_accept") && !moves) _paint(_column, _row), e.used = true;
}
bool Painter::_step(Event& e) {   // false at the edge: there the key leads to the next control
    const auto steps = [&e](const char* way) { return e.presses(way) || e.repeats(way); };
    const int x = steps("ui_right") - steps("ui_left"), y = steps("ui_down") - steps("ui_up");
    if ((x == 0 && y == 0) || _column + x < 0 || _column + x >= W || _row + y < 0 || _row + y >= H) return false;
    if (moves) dragged.emit({float(x), float(y)});
    else _column += x, _row += y;
    redraw();
    return true;
}

struct Draft {
    std::string edited;   // name of the design that this draft replaces; empty: a new design
    std::string name, cells;
};
std::optional<Draft> left_open;   // its dialog was closed by a round that began, or by another theme

class Editor {   // lives as long as its dialog
public:
    Editor(MainScreen& main, Dialog& dialog, const Draft& draft, Action<> done)
        : _main(main), _dialog(dialog), _edited(draft.edited), _done(std::move(done)) {
        Column& to = dialog.content();
        _name = &to.add<TextField>(draft.name);
        _name->set_hint("Design name");
        _name->set_max_length(CosmeticStore::LONGEST_NAME);
        auto& parts = to.add<Strip>(Strip::down, 14.f);
        _board = &parts.add<Painter>();
        fit_to_window(parts, [this, &parts] {   // in a low window the board stands beside its tools
            const bool beside = !phone_is_upright() && scene.size().y < 760;
            _dialog.set_width(beside ? 520 : 0);
            parts.set_way(beside ? Strip::across : Strip::down);
            const float room = (scene.size().y - (beside ? 220 : 470)) / H - 1;
            _board->set_cell(std::floor(std::clamp(room, 8.f, phone_or(20, 15))));
        });
        _board->name = "board";
        if (CosmeticStore::valid_cells(draft.cells)) _board->cells = draft.cells;
        if (const std::string known = DeathFields::cells_of("user:" + _edited); CosmeticStore::valid_cells(known))
            _saved = known;
        _board->dragged.connect(&dialog, [this](Vec2 by) {
            if (!_picture) return;
            _picture->shift(by);
            _bake();
        });
        auto& tools = parts.add<Column>(12);
        tools.expand();
        _add_palette(tools);
        _hint = &add_wrapped(tools, "Tap or drag to paint (first swatch erases). Or load an image below.", quiet_ink());
        _add_image_row(tools);
        dialog.button("Save", Palette->NEON_CYAN).pressed.connect(&dialog, [this] { _save(); });
        dialog.button("Clear", Palette->NEON_MAGENTA).pressed.connect(&dialog, [this] { _clear(); });
        dialog.button("Cancel", Palette->NEON_MAGENTA).pressed.connect(&dialog, [this] { _leave(); });
        dialog.may_close = [this] { return _may_close(); };
    }
    ~Editor() {
        if (!_left && _is_painted()) left_open = _draft();
    }

private:
    bool _is_painted() const { return _board->cells != _saved; }
    Draft _draft() const { return {_edited, _name->text(), _board->cells}; }
    void _leave() {
        _left = true;
        _dialog.remove();
    }
    bool _may_close() {
        if (!_is_painted()) return true;
        _main.popups->ask("PAINT DEATH FIELD", "Leave without saving?", "Don't save", {&_dialog, [this] { _leave(); }},
            "Keep painting");
        return false;
    }
    void _add_palette(Control& to) {
        auto& row = to.add<Row>(6);
        for (int value = 0; value <= 5; ++value) {
            auto& swatch = row.add<Toggle>();
            Look look;
            look.normal.box = Box{.fill = cell_color(value), .edge = {0.4f, 0.4f, 0.5f}, .radius = 6, .border = 1};
            look.pressed.box = Box{.fill = cell_color(value), .edge = Palette->NEON_CYAN, .radius = 6, .border = 3};
            swatch.set_look(look);
            swatch.set_min_size({phone_or(44, 34), phone_or(44, 34)});
            swatch.set_group(&row);
            swatch.set_on(value == _board->value);
            swatch.set_tooltip(value == 0 ? Text("Erase") : Text());
            swatch.pressed.connect(&_dialog, [this, value] { _board->value = value; });
        }
    }
    void _add_image_row(Control& to) {
        auto& row = to.add<Row>(10);
        small_button(row, "Load image").pressed.connect(&_dialog, [this] { _load(); });
        _move = &add_tab(row, "Move", true);
        _move->toggled.connect(&_dialog, [this](bool on) { _board->moves = on && _picture; });
        auto& scale = to.add<Row>(10);
        scale.add<Label>("Scale", quiet_ink());
        _scale = &scale.add<Slider>(0.2f, 3.f, 0.02f, 1.f);
        _scale->expand();
        _scale->changed.connect(&_dialog, [this](float to) {
            _picture->scale(to);
            _bake();
        });
        _show_picture(false);
    }
    void _show_picture(bool there) {
        _board->moves = there;
        _move->set_on(there);
        _move->set_disabled(!there);
        _scale->set_disabled(!there);
        _scale->set_value(1);
    }
    void _load() {
        if (is_browser())
            return WebFiles::pick("image/png,image/jpeg,image/webp,image/bmp",
                {&_dialog, [this](const std::string&, const std::string& bytes) {
                     _read([bytes] { return decode_pixels(bytes); });
                 }});
        choose_file(tr("Load image"), "png,jpg,jpeg,webp,bmp", {&_dialog, [this](const std::string& path) {
                                                                    if (!path.empty())
                                                                        _read([path] { return load_pixels(path); });
                                                                }});
    }
    void _read(const std::function<Pixels()>& pixels) {   // a photo takes half a second
        const auto lay = [pixels]() -> std::optional<LaidPicture> {
            if (Pixels read = pixels()) return LaidPicture(std::move(read));
            return {};
        };
        run_job(&_dialog, lay, [this](const std::optional<LaidPicture>& picture) { _use(picture); });
    }
    void _use(const std::optional<LaidPicture>& picture) {
        if (!picture) return _hint->set_text("Couldn't load that image.");
        _picture = picture;
        _show_picture(true);
        _hint->set_text("Move ON: drag the grid to position · Scale to resize · turn Move off to paint over it.");
        _bake();
    }
    void _bake() {
        _board->cells = _picture->cells();
        _board->redraw();
    }
    void _clear() {
        _picture.reset();
        _show_picture(false);
        _board->cells.assign(size_t(W * H), '0');
        _board->redraw();
    }
    void _save() {
        const std::string name = trim(_name->text());
        if (name.empty()) return _name->set_text(""), _name->set_hint("Please enter a name");
        DeathFields::keep(name, _board->cells, _edited);
        _main.options->set("cos_death_field", "user:" + name);
        const Action<> done = _done;
        _leave();
        done();
    }

    MainScreen& _main;
    Dialog& _dialog;
    std::string _edited, _saved = std::string(size_t(W * H), '0');   // _saved: the cells as last saved
    Action<> _done;
    bool _left = false;   // the player has taken care of what was painted
    TextField* _name;
    Painter* _board;
    Label* _hint = nullptr;
    Toggle* _move = nullptr;
    Slider* _scale = nullptr;
    std::optional<LaidPicture> _picture;
};

}

void DeathFields::show_editor(MainScreen& main, const std::string& name, Action<> done) {
    const Draft kept = std::exchange(left_open, {}).value_or(Draft());
    Dialog& dialog = main.popups->make_dialog("PAINT DEATH FIELD", Palette->NEON_MAGENTA);
    dialog.attach<Editor>(main, dialog,
        kept.edited == name && !kept.cells.empty() ? kept : Draft{name, name, cells_of("user:" + name)},
        std::move(done));
}
