#include "ui/kit/fx_shapes.h"
#include "base/clock.h"
#include <algorithm>

float swing(double per_ms, double phase) { return float(std::sin(per_ms * double(now_ms()) + phase)); }

std::array<Vec2, 4> turned_square(Vec2 center, float half, float angle) {
    const Vec2 p = at_angle(angle, half), q{-p.y, p.x};   // from the centre to the middles of two sides
    return {center - p - q, center + p - q, center + p + q, center - p + q};
}
void turned_outline(Canvas& canvas, const std::array<Vec2, 4>& square, Color color, float width) {
    const Vec2 closed[] = {square[0], square[1], square[2], square[3], square[0]};
    canvas.line(closed, color, width, Edge::smooth);
}
void ring(Canvas& canvas, Vec2 center, float radius, Color color, float width) {
    if (radius > 0) canvas.line(arc(center, radius, 0, TAU), color, width, Edge::smooth);
}
void corner_marks(Canvas& canvas, Rect r, float arm, Color color, float width) {
    // From each corner toward the middle
    for (const Vec2 way : {Vec2{1, 1}, Vec2{-1, 1}, Vec2{1, -1}, Vec2{-1, -1}}) {
        const Vec2 corner{way.x > 0 ? r.x : r.right(), way.y > 0 ? r.y : r.bottom()};
        canvas.line(corner, corner + Vec2{way.x * arm, 0}, color, width);
        canvas.line(corner, corner + Vec2{0, way.y * arm}, color, width);
    }
}

static Picture light_picture() {
    constexpr int SIDE = 64;
    constexpr float MIDDLE = (SIDE - 1) / 2.f;
    Pixels pixels(SIDE, SIDE);
    for (int y = 0; y < SIDE; ++y)
        for (int x = 0; x < SIDE; ++x) {
            const float distance = std::hypot(float(x) - MIDDLE, float(y) - MIDDLE) / MIDDLE;
            pixels.set(x, y, {1, 1, 1, std::pow(std::max(0.f, 1 - distance), 1.6f)});
        }
    return Picture(pixels);
}
void soft_light(Canvas& canvas, Vec2 center, float radius, Color color) {
    static const Picture light = light_picture();
    canvas.picture(light, {center.x - radius, center.y - radius, 2 * radius, 2 * radius}, color);
}

void soft_ellipse(Canvas& canvas, Vec2 center, Vec2 radius, Color color) {
    const Transform before = canvas.set_transform({});
    canvas.set_transform({.shift = before.shift, .scale = {1, radius.y / radius.x}, .pivot = center});
    soft_light(canvas, center, radius.x, color);
    canvas.set_transform(before);
}

static Picture cloud_picture() {
    constexpr int WIDTH = 160, HEIGHT = 96;
    constexpr struct {
        Vec2 at;
        float radius;
    } PUFFS[] = {{{40, 58}, 38}, {{70, 42}, 42}, {{104, 46}, 44}, {{124, 60}, 34}, {{84, 62}, 34}};
    Pixels pixels(WIDTH, HEIGHT);
    for (int y = 0; y < HEIGHT; ++y)
        for (int x = 0; x < WIDTH; ++x) {
            float clear = 1;
            for (const auto& [at, radius] : PUFFS) {
                const float part = std::max(0.f, 1 - (Vec2{float(x), float(y)} - at).length() / radius);
                clear *= 1 - 0.75f * part * part * (3 - 2 * part);
            }
            pixels.set(x, y, {1, 1, 1, 1 - clear});
        }
    return Picture(pixels);
}
void draw_cloud(Canvas& canvas, Rect r, Rect inside, Color color) {
    static const Picture cloud = cloud_picture();
    const Vec2 from{std::max(r.x, inside.x), std::max(r.y, inside.y)},
        to{std::min(r.right(), inside.right()), std::min(r.bottom(), inside.bottom())};
    if (from.x >= to.x || from.y >= to.y) return;
    const Vec2 all = cloud.size(), scale{all.x / r.w, all.y / r.h}, start = from - r.at(), size = to - from;
    canvas.picture(cloud.part({start.x * scale.x, start.y * scale.y, size.x * scale.x, size.y * scale.y}),
        Rect(from, size), color);
}

namespace {
// In pixels. A clear rim around the block smooths its edges when it is turned
constexpr int BLOCK = 32, CUT = 4;

template <class F> Picture block_picture(F color) {
    Pixels out(BLOCK + 2, BLOCK + 2);
    for (int y = 0; y < BLOCK; ++y)
        for (int x = 0; x < BLOCK; ++x) out.set(x + 1, y + 1, color(x, y));
    return Picture(out);
}
Color edge_light(int x, int y) {
    const int right = BLOCK - 1 - x, nearest = std::min({x, y, right, BLOCK - 1 - y});
    if (nearest >= CUT) return CLEAR;
    if (nearest == y) return {1, 1, 1, 0.45f};
    if (nearest == x) return {1, 1, 1, 0.2f};
    return {0, 0, 0, nearest == right ? 0.22f : 0.38f};
}
// The transform `outer`, with a further turn around a point.
Transform turned(const Transform& outer, Vec2 around, float angle) {
    const Vec2 from_pivot = around - outer.pivot, across = at_angle(outer.turn, from_pivot.x * outer.scale.x);
    const Vec2 place =
        outer.pivot + outer.shift + across + at_angle(outer.turn + TAU / 4, from_pivot.y * outer.scale.y);
    return {.shift = place - around, .turn = outer.turn + angle, .scale = outer.scale, .pivot = around};
}
}   // namespace

void loose_block(Canvas& canvas, Vec2 center, float half, float angle, Color color) {
    static const Picture face = block_picture([](int, int) { return Color(); }), light = block_picture(edge_light);
    const float reach = half * float(BLOCK + 2) / BLOCK;
    const Rect r{center.x - reach, center.y - reach, 2 * reach, 2 * reach};
    if (angle == 0) {
        canvas.fill({center.x - half, center.y - half, 2 * half, 2 * half}, color);
        return canvas.picture(light, r, Color().alpha(color.a));
    }
    const Transform outer = canvas.set_transform({});
    canvas.set_transform(turned(outer, center, angle));
    canvas.picture(face, r, color);
    canvas.picture(light, r, Color().alpha(color.a));
    canvas.set_transform(outer);
}

namespace {
// The direction at point `i` from the line's middle to its side
Vec2 across(std::span<const TrailPoint> points, size_t i) {
    const Vec2 way = points[std::min(i + 1, points.size() - 1)].at - points[i ? i - 1 : 0].at;
    const float length = way.length();
    return length > 0.001f ? Vec2{way.y / length, -way.x / length} : Vec2{0, -1};
}
// Draws a line that is solid up to inner(width) from its middle, then fades until outer(width).
template <class F, class G> void band(Canvas& canvas, std::span<const TrailPoint> points, F inner, G outer) {
    struct Cut {
        Vec2 out, in, in2, out2;
        Color color;
    };
    auto cut = [&](size_t i) {
        const auto& [at, width, color] = points[i];
        const Vec2 side = across(points, i), in = side * inner(width), out = side * outer(width);
        return Cut{at + out, at + in, at - in, at - out, color};
    };
    Cut a = cut(0);
    for (size_t i = 1; i < points.size(); ++i) {
        const Cut b = cut(i);
        const Color clear_a = a.color.alpha(0), clear_b = b.color.alpha(0);
        canvas.polygon(std::array{a.out, b.out, b.in, a.in}, std::array{clear_a, clear_b, b.color, a.color});
        canvas.polygon(std::array{a.in, b.in, b.in2, a.in2}, std::array{a.color, b.color, b.color, a.color});
        canvas.polygon(std::array{a.in2, b.in2, b.out2, a.out2}, std::array{a.color, b.color, clear_b, clear_a});
        a = b;
    }
}
}   // namespace

void trail(Canvas& canvas, std::span<const TrailPoint> points) {
    const float pixel = 1 / canvas.density();
    auto inner = [pixel](float width) { return std::max(0.f, (width - pixel) / 2); };
    band(canvas, points, inner, [&](float width) { return inner(width) + pixel; });
}
void glowing_trail(Canvas& canvas, std::span<const TrailPoint> points) {
    band(canvas, points, [](float) { return 0.f; }, [](float width) { return width; });
}
