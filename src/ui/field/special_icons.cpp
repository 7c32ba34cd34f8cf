#include "ui/field/special_icons.h"
#include "base/clock.h"
#include "net/protocol.h"
#include "ui/field/fx_shapes.h"
#include <algorithm>

namespace {
constexpr int FIRST_CAPSULE = 22;
constexpr struct { Color color; const char* art; } CAPSULES[] = {{{0.36f, 0.95f, 1}, "laser"}, {{1, 0.85f, 0.27f}, "break"}, {{1, 0.13f, 0.62f}, "multi"},
    {{0.61f, 0.27f, 1}, "slow"}, {{0.36f, 1, 0.62f}, "ammo"}, {{1, 0.42f, 0.42f}, "life"}, {{0.62f, 0.72f, 0.82f}, "rubber"}};
constexpr const char* SHORT_NAMES[] = {"Add Line", "Clear Line", "Nuke", "Random Clear", "Switch", "Clear Specials", "Gravity", "Quake", "Bomb", "Zebra", "Left Gravity",
    "Piece Change", "Blackout", "Concrete", "Shield", "Mutation", "Laser", "Break", "Multi Ball", "Slow", "Ammo", "Extra Ball", "Rubber"};

bool is_capsule(int code) { return code >= FIRST_CAPSULE && code < FIRST_CAPSULE + int(std::size(CAPSULES)); }

// A glyph's points are counted from the middle, 1 being its radius; widths are in strokes.
struct Glyph {
    Canvas& c;
    const Vec2 center;
    const float r, stroke;
    const Color color;

    Vec2 at(Vec2 p) const { return center + p * r; }
    void line(std::initializer_list<Vec2> points, float width = 1) const {
        std::vector<Vec2> path;
        for (const Vec2 p : points) path.push_back(at(p));
        const bool straight = path.size() == 2 && (path[0].x == path[1].x || path[0].y == path[1].y);
        c.line(path, color, stroke * width, straight ? Edge::hard : Edge::smooth);   // straight ones lie on whole pixels
    }
    void disc(Vec2 p, float radius) const { c.disc(at(p), radius, color); }
    void circle(Vec2 p, float radius, int points, float width = 1) const { ring(c, at(p), radius * r, color, stroke * width, points); }
    void bow(float from, float to, int points) const { c.line(arc(center, r, from / 360 * TAU, to / 360 * TAU, points), color, stroke, Edge::smooth); }
    void ray(Vec2 from, float degrees, float length, float width) const { line({from, from + at_angle(degrees / 360 * TAU, length)}, width); }
    void arrow(Vec2 from, Vec2 to) const {
        const Vec2 head = (to - from) * 0.34f, side = Vec2{-head.y, head.x} * 0.6f;
        line({from, to});
        line({to - head + side, to, to - head - side});
    }

    void piece_change() const {
        bow(-90, 162, 18);
        const Vec2 end = at_angle(0.45f * TAU), along{-end.y, end.x};
        const Vec2 head[] = {at(end * 0.5f), at(end * 1.5f), at(end + along * 0.75f)};
        c.polygon(head, color, Edge::smooth);
    }
    void mutation() const {
        const float u = 0.62f;
        auto square = [&](Vec2 p, float side) {
            const Rect cell{at(p - Vec2{side, side} * 0.5f), Vec2{side, side} * r};
            c.fill(cell, color);
            return cell;
        };
        for (const Vec2 p : {Vec2{-u, 0}, {0, 0}, {0, u}}) square(p, 0.86f * u);
        c.outline(square({u, -u}, 0.82f * 0.86f * u), color.lighter(0.5f), 0.7f * stroke);   // the one that came to it
    }

    void draw(int code) const {
        const float dot = 0.9f * stroke;
        switch (code) {
        case 6: line({{-1, 0}, {1, 0}}), line({{0, -1}, {0, 1}}); break;
        case 7: line({{-1, 0}, {1, 0}}, 1.6f); break;
        case 8:
            for (int i = 0; i < 6; ++i) ray({}, float(60 * i), 1, 1);
            break;
        case 9:
            for (const Vec2 p : {Vec2{-0.62f, -0.62f}, {0.62f, -0.62f}, {0, 0}, {-0.62f, 0.62f}, {0.62f, 0.62f}}) disc(p, dot);
            break;
        case 10: arrow({-1, -0.45f}, {1, -0.45f}), arrow({1, 0.45f}, {-1, 0.45f}); break;
        case 11: circle({}, 1, 24), line({{-0.72f, 0.72f}, {0.72f, -0.72f}}); break;
        case 12: arrow({0, -1}, {0, 1}); break;
        case 13: line({{-1, 0.6f}, {-0.5f, -0.6f}, {0, 0.6f}, {0.5f, -0.6f}, {1, 0.6f}}); break;
        case 14:
            disc({0, 0.25f}, 0.72f * r), line({{0.2f, -0.3f}, {0.4f, -0.5f}});
            c.disc(at({0.4f, -0.5f}), dot, color.lighter(0.4f));
            break;
        case 15:
            for (const float x : {-0.7f, 0.f, 0.7f}) line({{x, -1}, {x, 1}});
            break;
        case 16: arrow({1, 0}, {-1, 0}); break;
        case 17: piece_change(); break;
        case 18: bow(21.6f, 158.4f, 12), bow(201.6f, 338.4f, 12), disc({}, 0.26f * r), line({{-1, 1}, {1, -1}}); break;
        case 19:
            for (const float y : {-1.f, 0.f, 1.f}) line({{-1, y}, {1, y}});
            line({{0, -1}, {0, -0.34f}}), line({{-0.5f, -0.34f}, {-0.5f, 0.34f}}), line({{0.5f, -0.34f}, {0.5f, 0.34f}}), line({{0, 0.34f}, {0, 1}});
            break;
        case 20: line({{0, -1}, {0.85f, -0.5f}, {0.85f, 0.35f}, {0, 1}, {-0.85f, 0.35f}, {-0.85f, -0.5f}, {0, -1}}); break;
        case 21: mutation(); break;
        case 22:
            line({{0, -1}, {0, 0.3f}}, 1.2f), line({{-0.5f, -1}, {-0.5f, 0}}, 0.6f), line({{0.5f, -1}, {0.5f, 0}}, 0.6f);
            for (const float degrees : {35.f, 90.f, 145.f}) ray(Vec2{0, 0.4f} + at_angle(degrees / 360 * TAU, 0.15f), degrees, 0.5f, 0.6f);
            break;
        case 23:
            line({{-1, 0.35f}, {-0.18f, 0.05f}}, 1.5f), line({{0.18f, -0.05f}, {1, -0.35f}}, 1.5f), line({{0, -0.75f}, {0, -0.3f}}, 0.7f);
            line({{-0.4f, -0.6f}, {-0.55f, -0.25f}}, 0.6f), line({{0.4f, -0.6f}, {0.55f, -0.25f}}, 0.6f);
            break;
        case 24: disc({-0.42f, 0.34f}, 0.36f * r), disc({0.44f, 0.02f}, 0.28f * r), circle({0.02f, -0.5f}, 0.32f, 14, 0.8f); break;
        case 25:
            line({{-0.7f, -0.85f}, {0.7f, -0.85f}, {-0.7f, 0.85f}, {0.7f, 0.85f}, {-0.7f, -0.85f}}, 0.7f);
            disc({0, 0.55f}, 0.7f * dot);
            break;
        case 26:
            for (const float x : {-0.62f, 0.f, 0.62f}) line({{x, 0.7f}, {x, -0.25f}}, 1.2f), line({{x, -0.25f}, {x, -0.8f}}, 0.55f);
            break;
        default: circle({}, 1, 16);
        }
    }
};
}   // namespace

void SpecialIcons::draw_icon(Canvas& canvas, Rect r, int code, Color color) {
    const float side = std::min(r.w, r.h);
    Glyph{canvas, r.center(), 0.34f * side, std::max(1.5f, 0.11f * side), color}.draw(code);
}
const char* SpecialIcons::short_name(int code) {
    return code >= Protocol::FIRST_SPECIAL && code <= Protocol::LAST_SPECIAL ? SHORT_NAMES[code - Protocol::FIRST_SPECIAL] : "";
}

Color SpecialIcons::capsule_color(int code) { return is_capsule(code) ? CAPSULES[code - FIRST_CAPSULE].color : Color{0.36f, 1, 0.62f}; }
Picture SpecialIcons::capsule_texture(int code) {
    return is_capsule(code) ? load_picture("assets/images/capsules/cap_" + std::string(CAPSULES[code - FIRST_CAPSULE].art) + ".png") : Picture();
}
void SpecialIcons::draw_capsule(Canvas& canvas, Vec2 center, float cell, int code) {
    const Color color = capsule_color(code);
    const Picture picture = capsule_texture(code);
    if (!picture) {
        const Vec2 size{cell, 0.7f * cell};
        return canvas.box({center - size * 0.5f, size}, {.fill = color, .radius = size.y / 2});
    }
    const float pulse = 0.5f + 0.5f * float(std::sin(double(now_ms()) * 0.005 + code));
    const Vec2 size{1.16f * cell, 1.16f * cell * picture.size().y / picture.size().x};
    auto draw = [&](float scale, float alpha) { canvas.picture(picture, {center - size * (scale / 2), size * scale}, color.alpha(alpha)); };
    draw(1.55f, 0.13f * (0.75f + 0.25f * pulse));
    draw(1.24f, 0.17f * (0.75f + 0.25f * pulse));
    draw(1, 1);
}
