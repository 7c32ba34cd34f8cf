#include "ui/kit/field_frame.h"
#include "base/clock.h"
#include "core/cosmetics.h"
#include "core/i18n.h"
#include "core/palette.h"
#include <algorithm>

struct FrameKind {
    std::string_view id, texture;
    Rect hole;   // the picture's clear middle, in parts of its size
    float field_k = 0.08f, panel_band = 13;
    bool tinted = true;
};
static const FrameKind FRAME_KINDS[] = {
    {"chunky", "assets/images/chunky_frame.png", {0.1981f, 0.1067f, 0.6148f, 0.7753f}},
    {"pixel", "assets/images/pixel_frame.png", {0.1654f, 0.0879f, 0.668f, 0.8198f}, 0.135f, 17},
    {"stone", "assets/images/stone_frame.png", {0.2982f, 0.186f, 0.4036f, 0.6083f}, 0.08f, 14},
    {"marquee", "", {}, 0.1f, 15},
    {"palisar", "assets/images/palisar_frame.png", {0.1125f, 0.0643f, 0.775f, 0.8714f}, 0.075f, 13, false},
};
static const FrameKind& kind_of(std::string_view id) {
    static const FrameKind other{{}, {}, FRAME_KINDS[0].hole};
    const auto found =
        std::find_if(std::begin(FRAME_KINDS), std::end(FRAME_KINDS), [&](auto& kind) { return kind.id == id; });
    return found == std::end(FRAME_KINDS) ? other : *found;
}

// "ZELVARIN  ✦  ", letter by letter
static constexpr std::string_view MARQUEE_TEXT[] = {"Z", "E", "L", "V", "A", "R", "I", "N", " ", " ", "✦", " ", " "};

float FieldFrame::width(std::string_view id) { return kind_of(id).field_k; }
float FieldFrame::chosen_width() { return Cosmetics->frame_covers_all() ? width(Cosmetics->field_frame()) : 0; }
float FieldFrame::panel_band(std::string_view id) { return kind_of(id).panel_band; }
Picture FieldFrame::texture(std::string_view id) {
    const auto path = kind_of(id).texture;
    return path.empty() ? Picture() : load_picture(path);
}

void FieldFrame::draw(Canvas& c) const {
    if (band.x <= 0 || band.y <= 0) return;
    const Filter before = c.set_filter(Filter::smooth);
    if (id == "pixel") _draw_vines(c);
    else if (id == "marquee") _draw_marquee(c);
    else _draw_parts(c, color);
    c.set_filter(before);
}

// The picture's corners keep their shape, its sides are stretched
void FieldFrame::_draw_parts(Canvas& c, Color color) const {
    const auto [ex, ey] = band;
    const FrameKind& kind = kind_of(id);
    const Picture picture = texture(id);
    if (!picture) return c.outline(field.grown(std::max(ex, ey)), color.alpha(0.85f), std::max(2.f, std::min(ex, ey)));

    const Color tint = kind.tinted ? color : Color{1, 1, 1, color.a};
    const Vec2 all = picture.size();
    const float from_x[] = {0, kind.hole.x * all.x, kind.hole.right() * all.x, all.x};
    const float from_y[] = {0, kind.hole.y * all.y, kind.hole.bottom() * all.y, all.y};
    const float to_x[] = {field.x - ex, field.x, field.right(), field.right() + ex};
    const float to_y[] = {field.y - ey, field.y, field.bottom(), field.bottom() + ey};
    for (int row = 0; row < 3; ++row)
        for (int col = 0; col < 3; ++col) {
            if (row == 1 && col == 1) continue;
            const Rect part{from_x[col], from_y[row], from_x[col + 1] - from_x[col], from_y[row + 1] - from_y[row]};
            c.picture(
                picture.part(part), {to_x[col], to_y[row], to_x[col + 1] - to_x[col], to_y[row + 1] - to_y[row]}, tint);
        }
}

static void draw_chunky_frame(Canvas& c, Rect r, float band, Color color) {
    if (band <= 0 || r.w <= 2 * band || r.h <= 2 * band) return;
    const Color ink = color.alpha(1).darker(0.62f);
    const float line = std::max(2.f, band * 0.2f), length = 1.9f * band, thick = 0.52f * band;
    c.outline(r.grown(-band / 2), color.alpha(0.95f), band);
    c.outline(r, ink, line);
    c.outline(r.grown(-band), ink, line);
    for (const Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{0, 1}, Vec2{1, 1}}) {
        c.fill({r.x + corner.x * (r.w - length), r.y + corner.y * (r.h - thick), length, thick}, ink);
        c.fill({r.x + corner.x * (r.w - thick), r.y + corner.y * (r.h - length), thick, length}, ink);
    }
}

void FieldFrame::draw_round(Canvas& c, std::string_view id, Rect panel, float band, int seat, Color color) {
    if (band <= 0 || panel.w <= 2 * band || panel.h <= 2 * band) return;
    if (id == "chunky") return draw_chunky_frame(c, panel, band, color);
    FieldFrame{.id = id, .field = panel.grown(-band), .band = {band, band}, .seat = seat, .color = color}.draw(c);
}

void FieldFrame::_draw_vines(Canvas& c) const {
    const Color accent = Palette->player_accent(seat);
    Color vine = PaletteStore::vine_color(seat);
    if (pulse > 0) vine = vine.mix({0.62f, 1, 0.48f, vine.a}, 0.75f * pulse).lighter(0.25f * pulse);
    const float t = std::clamp(std::min(band.x, band.y) * 0.32f, 2.f, 6.f);
    c.outline(field.grown(t + 1), accent.alpha(0.2f), 0.9f * t);
    c.outline(field.grown(t / 2), accent.alpha(0.95f), t);
    c.outline(field.grown(-0.5f), {1, 1, 1, 0.1f});
    _draw_parts(c, vine);
}

static Vec2 on_perimeter(Rect r, float part) {   // clockwise from the top left
    float d = wrap(part, 1) * 2 * (r.w + r.h);
    if (d < r.w) return {r.x + d, r.y};
    if ((d -= r.w) < r.h) return {r.right(), r.y + d};
    if ((d -= r.h) < r.w) return {r.right() - d, r.bottom()};
    return {r.x, r.bottom() - (d - r.w)};
}

static void gradient(Canvas& c, Rect r, Color from, Color to, bool down) {
    if (r.w <= 0 || r.h <= 0) return;
    const Vec2 points[] = {r.at(), {r.right(), r.y}, {r.right(), r.bottom()}, {r.x, r.bottom()}};
    const Color colors[] = {from, down ? from : to, to, down ? to : from};
    c.polygon(points, colors);
}

static void draw_marquee_text(
    Canvas& c, Vec2 from, float length, bool down, float size, float scroll, float hue, float seconds) {
    if (length < 2 * size) return;
    const Font font = I18n ? I18n->display_font() : Font();
    float steps[std::size(MARQUEE_TEXT)], period = 0;
    for (size_t i = 0; i < std::size(MARQUEE_TEXT); ++i) period += steps[i] = font.width(MARQUEE_TEXT[i], size);
    if (period <= 0) return;

    const Transform before = c.set_transform({});
    c.set_transform(before);
    float at = wrap(scroll, period) - period;
    for (int i = 0; at < length && i < 400; ++i) {
        const size_t letter = size_t(i) % std::size(MARQUEE_TEXT);
        const float step = steps[letter],
                    fade = std::clamp(std::min(at, length - (at + step)) / (1.5f * size), 0.f, 1.f);
        if (fade > 0 && MARQUEE_TEXT[letter] != " ") {
            const Color ink = from_hsv({wrap(hue + 0.045f * float(i) + 0.12f * seconds, 1), 0.5f, 1}, fade);
            const Ink look{
                .size = size, .color = ink, .font = font, .outline = 2, .outline_color = ink.alpha(0.28f * fade)};
            if (down) {   // turns the letters by 90 degrees, so that they read downward
                Transform turned = before;
                turned.shift = before.shift + Vec2{from.x - 0.36f * size, from.y + at};
                turned.turn += TAU / 4;
                turned.pivot = {};
                c.set_transform(turned);
                c.text({}, MARQUEE_TEXT[letter], look);
                c.set_transform(before);
            } else c.text({from.x + at, from.y}, MARQUEE_TEXT[letter], look);
        }
        at += step;
    }
}

void FieldFrame::_draw_marquee(Canvas& c) const {
    const auto [ex, ey] = band;
    // Seconds of this hour: a float is too inexact for larger numbers
    const float t = still ? 0 : float(now_ms() % 3'600'000) / 1000;
    const float least = std::min(ex, ey);
    const Rect outer{field.x - ex, field.y - ey, field.w + 2 * ex, field.h + 2 * ey};
    const Vec2 depth{std::max(2.f, 0.16f * ex - 0.6f * tilt.x), std::max(2.f, 0.22f * ey - 0.6f * tilt.y)};

    // The solid sides, below and to the right
    const Vec2 top_right{outer.right(), outer.y}, low_right{outer.right(), outer.bottom()},
        low_left{outer.x, outer.bottom()};
    const Color side = color.alpha(1).darker(0.72f);
    c.polygon(std::array{low_left, low_right, low_right + depth, low_left + depth}, {0.02f, 0.01f, 0.05f, 0.95f});
    c.polygon(std::array{top_right, top_right + depth, low_right + depth, low_right}, {0.03f, 0.015f, 0.07f, 0.95f});
    c.line(low_right, low_right + depth, side.lighter(0.4f).alpha(0.7f));
    c.line(low_left + depth, low_right + depth, side.alpha(0.9f));
    c.line(top_right + depth, low_right + depth, side.alpha(0.9f));

    const Color lit{0.15f, 0.1f, 0.27f, 0.97f}, deep{0.04f, 0.02f, 0.1f, 0.97f};
    const Rect top{outer.x, outer.y, outer.w, ey}, bottom{outer.x, field.bottom(), outer.w, ey};
    gradient(c, top, lit, deep, true);
    gradient(c, bottom, deep, lit, true);
    gradient(c, {outer.x, field.y, ex, field.h}, lit, deep, false);
    gradient(c, {field.right(), field.y, ex, field.h}, deep, lit, false);

    const int parts = std::clamp(int(2 * (outer.w + outer.h) / 14), 24, 160);
    for (int k = 0; k < parts; ++k) {
        const float from = float(k) / float(parts), to = float(k + 1) / float(parts);
        c.line(on_perimeter(outer, from), on_perimeter(outer, to),
            from_hsv({wrap(2 * from + 0.08f * t, 1), 0.55f, 1}, 0.6f), 2);
    }
    c.line(outer.at(), top_right, {1, 1, 1, 0.32f});
    c.line(outer.at(), low_left, {1, 1, 1, 0.22f});
    c.line(low_left, low_right, {0, 0, 0, 0.6f});
    c.line(top_right, low_right, {0, 0, 0, 0.5f});

    // A shine that sweeps over the upper and lower band
    const float at = outer.x + (wrap(0.18f * t, 1.6f) - 0.3f) * outer.w, wide = std::max(16.f, 1.6f * ex);
    const float x0 = std::clamp(at, outer.x, outer.right()), x1 = std::clamp(at + wide, outer.x, outer.right()),
                middle = (x0 + x1) / 2;
    const Color shine = from_hsv({wrap(0.1f * t + 0.55f, 1), 0.35f, 1}, 0.18f);
    for (const Rect beam : {top, bottom}) {
        if (x1 - x0 <= 1) break;
        gradient(c, {x0, beam.y, middle - x0, beam.h}, shine.alpha(0), shine, false);
        gradient(c, {middle, beam.y, x1 - middle, beam.h}, shine, shine.alpha(0), false);
    }

    c.outline(field.grown(2.5f), color.alpha(0.22f), 4);
    c.outline(field.grown(0.5f), color.alpha(0.95f).lighter(0.15f), 1.5f);
    const Vec2 light = on_perimeter(field.grown(1), 0.22f * t);
    c.disc(light, std::max(3.f, 0.28f * least), {1, 1, 1, 0.22f});
    c.disc(light, std::max(1.5f, 0.12f * least), {1, 1, 1, 0.85f});

    const float bolt = std::clamp(0.16f * least, 1.5f, 4.f);
    for (const Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{0, 1}, Vec2{1, 1}}) {
        const Vec2 p{outer.x + ex / 2 + corner.x * (outer.w - ex), outer.y + ey / 2 + corner.y * (outer.h - ey)};
        c.disc(p, bolt + 1, {0, 0, 0, 0.6f});
        c.disc(p, bolt, {0.62f, 0.66f, 0.78f, 0.9f});
        c.disc(p - Vec2{0.35f * bolt, 0.35f * bolt}, 0.4f * bolt, {1, 1, 1, 0.8f});
    }

    const Vec2 lift = tilt * 0.4f;
    if (ey >= 9) {
        const float size = std::floor(std::clamp(0.52f * ey, 8.f, 22.f)), x = outer.x + 0.9f * ex,
                    length = outer.w - 1.8f * ex;
        const float drop = ey / 2 + 0.36f * size + lift.y, run = 2.2f * size * t;
        draw_marquee_text(c, {x, outer.y + drop}, length, false, size, lift.x - run, 0, t);
        draw_marquee_text(c, {x, field.bottom() + drop}, length, false, size, lift.x + run, 0.5f, t);
    }
    if (ex >= 9) {
        const float size = std::floor(std::clamp(0.52f * ex, 8.f, 22.f)), y = outer.y + 0.9f * ey,
                    length = outer.h - 1.8f * ey;
        const float run = 2.2f * size * t + lift.y;
        draw_marquee_text(c, {outer.x + ex / 2 + lift.x, y}, length, true, size, run, 0.25f, t);
        draw_marquee_text(c, {field.right() + ex / 2 + lift.x, y}, length, true, size, run + 3 * size, 0.75f, t);
    }
}
