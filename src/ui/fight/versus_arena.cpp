#include "ui/fight/versus_arena.h"
#include "base/counters.h"
#include "core/effects.h"
#include "core/palette.h"
#include "game/fighters.h"
#include "platform/controls/controls.h"
#include "ui/field/particles.h"
#include "ui/kit/fx_shapes.h"

static constexpr float CALM_EVERY = 0.07f;   // seconds between two drawings while only the lamps sway
// What is drawn beyond the view's edges, and shows when the stage shakes or moves sideways
static constexpr float SPARE = 16, SIDEWAYS = 48;

VersusArena::VersusArena() { set_pointer(Pointer::ignore); }
void VersusArena::set_arena(const std::string& key) {
    if (key == _key) return;
    _key = key;
    _picture = load_soon(Fighters::arena(key));
    redraw();
}

void VersusArena::cheer(float strength) {
    _heat = std::min(1.4f, _heat + strength);
    if (effects().ambience <= 0) return;
    for (int i = int(26 * strength * effects().ambience_mul()); i > 0; --i)
        _photos.push_back({{fx_random.real(0.02f, 0.98f), fx_random.real(0.24f, HORIZON - 0.04f)},
            fx_random.real(7, 20), fx_random.real(0, 0.9f * strength)});
}
void VersusArena::light(Vec2 at, Color color, float strength) { _blow = {at, color, strength}; }

void VersusArena::blaze(Vec2 at, Color color, float seconds) {
    if (effects().lively()) _blaze = {at, color, seconds};
    redraw();
}
void VersusArena::celebrate(float x) {
    _winner = x;
    _won = 0;
}
void VersusArena::calm_down() { _winner.reset(); }

void VersusArena::step(float seconds) {
    _t += seconds;
    _won += seconds;
    _blaze.left = std::max(0.f, _blaze.left - seconds);
    _heat = std::max(0.f, _heat - 0.55f * seconds * pace);
    _blow.strength = std::max(0.f, _blow.strength - 4 * seconds * pace);
    for (Photo& photo : _photos) photo.t += seconds;
    std::erase_if(_photos, [](const Photo& photo) { return photo.t > photo.wait + 0.22f; });
    const bool calm = _photos.empty() && _heat <= 0 && _blow.strength <= 0 && !_winner;
    if (calm && (effects().ambience <= 0 || _t - _drawn < CALM_EVERY)) return;
    _drawn = _t;
    redraw();
}

static Counter drawing("vs_arena");
void VersusArena::draw(Canvas& canvas) {
    const Timed timed(drawing);
    const Rect all{-SPARE - SIDEWAYS, -SPARE, canvas.size().x + 2 * (SPARE + SIDEWAYS), canvas.size().y + 2 * SPARE};
    canvas.fill(all, {0.03f, 0.02f, 0.07f});
    if (_blaze.left > 0) return _draw_blaze(canvas);
    if (_picture) {
        Rect at = fitted(_picture.size(), all.size(), Fit::cover).moved(all.at());
        at.y = all.bottom() - at.h;   // only sky is cut off
        const float light = (0.74f + 0.26f * std::min(1.f, _heat + _blow.strength)) * (_winner ? 0.7f : 1);
        canvas.picture(_picture, at, {light, light, light});
    }
    _draw_lamps(canvas);
    _draw_photos(canvas);
    if (_winner && effects().ambience > 0) _draw_rain(canvas);
    const Color dark{0.02f, 0.01f, 0.05f, 0.96f}, clear = dark.alpha(0);   // behind the bars
    const float low = std::min(150.f, 0.36f * all.h);
    canvas.polygon(
        std::array{all.at(), Vec2{all.right(), all.y}, Vec2{all.right(), all.y + low}, Vec2{all.x, all.y + low}},
        std::array{dark, dark, clear, clear});
    canvas.polygon(std::array{Vec2{all.x, all.bottom() - 50}, Vec2{all.right(), all.bottom() - 50},
                       Vec2{all.right(), all.bottom()}, Vec2{all.x, all.bottom()}},
        std::array{clear, clear, dark.alpha(0.5f), dark.alpha(0.5f)});
}

void VersusArena::_draw_lamps(Canvas& canvas) const {
    const Vec2 size = canvas.size();
    const Blend before = canvas.set_blend(Blend::add);
    const float strength = 0.1f + 0.16f * std::min(1.f, _heat) + (_winner ? 0.14f : 0);
    for (const float side : {0.f, 1.f}) {
        const Color color = side > 0 ? Palette->NEON_MAGENTA : Palette->NEON_CYAN;
        const float sway = effects().ambience > 0
                             ? 0.05f * std::sin(0.7f * _t + 2 * side) + 0.04f * _heat * std::sin(5 * _t + 3 * side)
                             : 0;
        const float rests = (side > 0 ? 0.68f : 0.32f) * size.x,
                    aims = _winner ? std::lerp(rests, *_winner, std::min(1.f, 2 * _won)) : rests;
        const Vec2 lamp{size.x * (side > 0 ? 0.9f : 0.1f), -SPARE}, foot{aims + sway * size.x, _floor};
        const float wide = 0.2f * size.x;
        const Color from = color.alpha(strength), to = color.alpha(0);
        for (const float way : {-1.f, 1.f})   // each half of the beam fades toward its edge
            canvas.polygon(
                std::array{lamp, Vec2{lamp.x + way * 0.3f * wide, lamp.y}, Vec2{foot.x + way * wide, foot.y}, foot},
                std::array{from, to, to, from.alpha(0.5f * strength)});
        soft_ellipse(canvas, foot, Vec2{1.5f, 0.3f} * wide, color.alpha(1.8f * strength));
    }
    if (_blow.strength > 0)
        soft_light(canvas, _blow.at, 0.75f * size.x, _blow.color.alpha(0.6f * std::min(1.f, _blow.strength)));
    canvas.set_blend(before);
}

void VersusArena::_draw_blaze(Canvas& canvas) const {
    constexpr int RAYS = 18;
    canvas.fill(Rect({}, canvas.size()).grown(SPARE + SIDEWAYS), _blaze.color);
    for (int i = 0; i < RAYS; ++i) {
        const float angle = (float(i) + 0.25f * std::sin(9.7f * float(i))) * TAU / RAYS,
                    wide = 0.06f + 0.05f * std::sin(5.1f * float(i));
        const Vec2 ray[] = {
            _blaze.at, _blaze.at + at_angle(angle - wide, 2000), _blaze.at + at_angle(angle + wide, 2000)};
        canvas.polygon(ray, Color());
    }
    soft_light(canvas, _blaze.at, 0.5f * canvas.size().x, Color());
}
void VersusArena::_draw_rain(Canvas& canvas) const {
    const Color colors[] = {Palette->NEON_CYAN, Palette->NEON_YELLOW, Palette->NEON_MAGENTA, Palette->NEON_PURPLE};
    const Vec2 size = canvas.size();
    for (int i = 0; i < 44; ++i) {
        const float speed = 0.24f + 0.16f * std::sin(3.7f * float(i)), fallen = _won * speed - 0.019f * float(i);
        if (fallen < 0) continue;
        const float x = wrap(0.618f * float(i) + 0.02f * std::sin(2 * _won + float(i)), 1) * size.x,
                    half = 3 + 2 * std::sin(7.3f * float(i));
        canvas.polygon(
            turned_square({x, wrap(fallen, 1) * _floor}, half, 3 * _won + float(i)), colors[i % 4].alpha(0.9f));
    }
}

void VersusArena::_draw_photos(Canvas& canvas) const {
    const Blend before = canvas.set_blend(Blend::add);
    for (const auto& [at, side, wait, t] : _photos) {
        if (t < wait) continue;
        const float k = 1 - (t - wait) / 0.22f;
        const Vec2 place{at.x * canvas.size().x, at.y * canvas.size().y};
        soft_light(canvas, place, side, Color{0.85f, 0.92f, 1}.alpha(k));
        canvas.line(place - Vec2{side * k, 0}, place + Vec2{side * k, 0}, Color().alpha(0.8f * k), 1.5f);
        canvas.line(place - Vec2{0, 0.6f * side * k}, place + Vec2{0, 0.6f * side * k}, Color().alpha(0.8f * k), 1.5f);
    }
    canvas.set_blend(before);
}
