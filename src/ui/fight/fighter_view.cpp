#include "ui/fight/fighter_view.h"
#include "core/palette.h"
#include "game/fighters.h"
#include "platform/controls/controls.h"
#include "ui/field/particles.h"
#include "ui/kit/fx_shapes.h"

static constexpr std::string_view NAMES[] = {"idle", "habit", "ready", "attack", "hit", "win", "lose", "taunt"};
// Of a fighter who stands ready: cells counted back from the last one
static constexpr size_t BOUNCE[] = {0, 0, 1, 2, 2, 1};

FighterView::FighterView() {
    set_pointer(Pointer::ignore);
    _figure = &add<Drawing>([this](Canvas& canvas) { _draw_figure(canvas, _tint); });
    _figure->set_pointer(Pointer::ignore);
    _figure->set_pivot({0.5f, BELT});
}

void FighterView::_draw_figure(Canvas& canvas, Color tint, float aside) const {
    const Vec2 cell = Fighters::cell(), size = canvas.size();
    const Picture sheet = _sheet();
    if (!sheet || size.y <= 0) return;
    const float width = size.y * cell.x / cell.y;
    const bool turned = _faces_left != (_pose == taunt && _skin == "vex");   // Vex turns her back to taunt
    if (turned) canvas.set_transform({.scale = {-1, 1}, .pivot = {size.x / 2, 0}});
    canvas.picture(sheet.part({float(_order[_at]) * cell.x, 0, cell.x, cell.y}),
        {(size.x - width) / 2 + (turned ? -aside : aside), 0, width, size.y}, tint);
    canvas.set_transform({});
}
void FighterView::bend(float up, float lean, Vec2 shape) {
    _figure->set_shift({0, (FEET - BELT) * size().y * (1 - shape.y) - up});
    _figure->set_turn(lean);
    _figure->set_scale(shape);
}
void FighterView::blur(float units, Color color) {
    if (std::abs(units) < 3) units = 0;
    if (units == _blur) return;
    _blur = units;
    _blur_color = color;
    redraw();
}

void FighterView::set_skin(const std::string& key, bool faces_left) {
    if (key == _skin && faces_left == _faces_left) return;
    _skin = key;
    _faces_left = faces_left;
    const FighterSkin* const skin = Fighters::skin(key);
    for (const Pose pose : {idle, ready, attack, hit, win, lose, taunt, habit})   // loaded in this order
        _sheets[pose] =
            skin && skin->frames.contains(NAMES[pose]) ? load_soon(Fighters::sheet(key, NAMES[pose])) : Picture();
    play(idle);
}
void FighterView::set_figure_tint(Color tint) {
    if (tint == _tint) return;
    _tint = tint;
    _figure->redraw();
}

int FighterView::_cells(Pose pose) const {
    const FighterSkin* const skin = Fighters::skin(_skin);
    const auto cells = skin ? skin->frames.find(NAMES[pose]) : decltype(skin->frames.end())();
    return skin && cells != skin->frames.end() ? cells->second : 1;
}
Picture FighterView::_sheet() const {
    return _sheets[_pose].ready() || !_sheets[idle] ? _sheets[_pose] : _sheets[idle];
}

void FighterView::play(Pose pose) {
    _pose = _sheets[pose] ? pose : idle;
    const int count = _cells(_pose);
    _order.clear();
    for (int i = 0; i < count; ++i) _order.push_back(i);
    const auto back = [&](int last) {
        for (int i = count - 2; i >= last; --i) _order.push_back(i);
    };
    if (_pose == idle) {   // back and forth
        back(1);
        _habit_in = fx_random.real(2.5f, 7);
    }
    if (_pose == habit)   // the cells in its middle three times
        for (const int i : {7, 6, 5, 4, 7, 6, 5, 4}) _order.insert(_order.begin() + 8, i);
    if (_pose == win)
        for (int round = 0; round < 2; ++round) {
            back(0);
            for (int i = 1; i < count; ++i) _order.push_back(i);
        }
    _at = 0;
    _seconds = 0;
    wake();
    _figure->redraw();
}

std::string_view FighterView::name(Pose pose) { return NAMES[pose]; }
bool FighterView::holds() const {
    const bool stays = _pose == win || _pose == lose || _pose == ready || _pose == taunt;
    return stays && size_t(_seconds * Fighters::FPS) >= _order.size();
}

void FighterView::flash(Color color, float seconds) {
    _light = 1;
    _light_time = seconds;
    _light_color = color;
    _show_light();
    wake();
}
void FighterView::darken(float seconds) {
    _dark = seconds;
    _show_light();
}
void FighterView::_show_light() {
    if (_dark > 0) return _figure->set_effect(Effect{"flash", {1, 0, 0.05f, 0, 0.1f}});
    const float part = std::clamp(_light, 0.f, 1.f), rim = std::max(part, _glow);
    const Color color = part > 0 ? _light_color : _glow_color;
    _figure->set_effect(rim > 0 ? Effect{"flash", {0.85f * part, rim, color.r, color.g, color.b}} : Effect());
}
void FighterView::glow(Color color, float strength) {
    if (strength == 0 && _glow == 0) return;
    _glow = strength;
    _glow_color = color;
    _show_light();
}

void FighterView::burn(float strength) {
    if (strength == 0 && _burns == 0) return;
    _burns = strength;
    redraw();
}

void FighterView::step(float seconds) {
    _burnt += seconds;
    if (_dark > 0) {
        _dark -= seconds;
        _show_light();
    }
    if (_light > 0) {
        _light -= seconds / _light_time;
        _show_light();
    }
    _seconds += seconds * pace;
    _habit_in -= seconds * pace;
    const size_t at = size_t(_seconds * Fighters::FPS);
    if (at == _at) return;
    if (at < _order.size()) _at = at;
    else if (holds()) _at = _order.size() - 1 - (_pose == ready ? BOUNCE[int(7 * _seconds) % 6] : 0);
    else if (_pose == idle && _habit_in <= 0) return play(habit);
    else if (_pose == idle) _seconds = 0, _at = 0;
    else return play(idle);
    _figure->redraw();
}

// The aura of the last health. The less health is left, the faster the aura beats.
void FighterView::_draw_aura(Canvas& canvas, Vec2 foot) const {
    const Vec2 size = canvas.size();
    const float beat = 0.5f + 0.5f * std::sin(_burnt * (4 + 5 * _burns)), wide = 0.34f * size.y;
    const Blend before = canvas.set_blend(Blend::add);
    soft_ellipse(canvas, {foot.x, 0.56f * size.y}, Vec2{0.66f, 0.78f} * (size.y * (1 + 0.05f * beat)),
        Palette->NEON_MAGENTA.alpha(0.9f * _burns * (0.7f + 0.3f * beat)));
    soft_ellipse(
        canvas, foot, {1.6f * wide, 0.3f * wide}, Palette->NEON_ORANGE.alpha(0.9f * _burns * (0.6f + 0.4f * beat)));
    for (int i = 0; i < 9; ++i) {   // embers rise from the floor
        const float rise = wrap(_burnt * (0.55f + 0.07f * float(i % 4)) + 0.379f * float(i), 1),
                    lane = std::sin(12.9898f * float(i)) * wide;
        const Vec2 at{foot.x + lane + 4 * std::sin(2.5f * _burnt + float(i)), foot.y - 0.85f * size.y * rise};
        soft_light(
            canvas, at, 0.028f * size.y * (1.4f - rise), Palette->NEON_ORANGE.lighter(0.3f).alpha((1 - rise) * _burns));
    }
    canvas.set_blend(before);
}

void FighterView::draw(Canvas& canvas) {   // what lies behind the figure: aura, shadow, blur
    const Vec2 size = canvas.size(), foot{size.x / 2 + (_faces_left ? 0.03f : -0.03f) * size.y, FEET * size.y};
    if (_burns > 0) _draw_aura(canvas, foot);
    soft_ellipse(canvas, foot, Vec2{0.42f, 0.084f} * size.y, {0, 0, 0.05f, 0.85f});
    soft_ellipse(canvas, foot, Vec2{0.28f, 0.056f} * size.y, {0, 0, 0.05f, 0.6f});
    if (_blur == 0) return;
    const Blend before = canvas.set_blend(Blend::add);
    for (const float part : {1.f, 0.66f, 0.33f})
        _draw_figure(canvas, _blur_color.alpha(0.34f * (1.2f - part)), part * _blur);
    canvas.set_blend(before);
}
