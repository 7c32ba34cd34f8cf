#include "ui/field/attack_fx.h"
#include "core/palette.h"
#include "ui/kit/fx_shapes.h"
#include <algorithm>

AttackFx::AttackFx() { set_pointer(Pointer::ignore); }

void AttackFx::launch(Vec2 from, Vec2 to, Color color, std::string_view style, int count, bool identify) {
    const Vec2 corner = rect_in(scene.root()).at(), a = from - corner, b = to - corner;
    const float lift = std::clamp(0.35f * (b - a).length(), 50.f, 260.f);
    _arcs.push_back({a, b, (a + b) * 0.5f - Vec2{0, lift}, color, std::string(style), count, identify});
    if (!_frames.running()) _frames = each_frame(this, [this](float seconds) { _step(seconds); });
    redraw();
}
void AttackFx::_step(float seconds) {
    for (Arc& arc : _arcs) arc.t += seconds;
    std::erase_if(_arcs, [](const Arc& arc) { return arc.t >= DUR + BURST; });
    if (_arcs.empty()) _frames.stop();
    redraw();
}

namespace {
constexpr Color WHITE;

float part_of(float value) { return value - std::floor(value); }
// A random number from 0 to 1, always the same one for the same `i`
float scatter(float i) { return part_of(std::sin(12.9898f * i) * 43758.5453f); }
}   // namespace

// One arc at one moment. The trail reaches from the start to the head; once the head has arrived, the impact follows.
struct ArcPainter {
    Canvas& c;
    const AttackFx::Arc& arc;
    Color color = arc.color;
    const float t = arc.t;
    const float f = std::clamp(t / AttackFx::DUR, 0.f, 1.f);   // part of the flight that has passed
    // Part of the impact that has passed
    const float ip = std::clamp((t - AttackFx::DUR) / AttackFx::BURST, 0.f, 1.f);
    const bool flying = f < 1;
    const float linger = 1 - ip * ip;   // opacity of the trail, which fades during the impact

    Vec2 at(float s) const {
        const Vec2 p = arc.a + (arc.c - arc.a) * s, q = arc.c + (arc.b - arc.c) * s;
        return p + (q - p) * s;
    }
    Vec2 normal(float s) const {
        const Vec2 way = at(std::min(1.f, s + 0.02f)) - at(std::max(0.f, s - 0.02f));
        const float length = way.length();
        return length < 0.001f ? Vec2{0, -1} : Vec2{way.y / length, -way.x / length};
    }
    // Calls point(place on the curve, part of the trail) for each of the trail's points
    template <class F> std::vector<TrailPoint> path(int parts, F point) const {
        std::vector<TrailPoint> out;
        for (int i = 0; i <= parts; ++i) out.push_back(point(f * float(i) / float(parts), float(i) / float(parts)));
        return out;
    }
    void impact_ring(Color with) const {
        if (!flying) ring(c, arc.b, 6 + 26 * ip, with.alpha(0.85f * (1 - ip)), std::max(1.5f, 4 * (1 - ip)));
    }

    void beam() const {
        const float fade = (1 - 0.25f * f) * linger;
        glowing_trail(
            c, path(26, [&](float s, float part) { return TrailPoint{at(s), 5, color.alpha(0.5f * part * fade)}; }));
        trail(c, path(26, [&](float s, float part) { return TrailPoint{at(s), 2, color.alpha(0.95f * part * fade)}; }));
        if (flying) {
            c.disc(at(f), 10, color.alpha(0.25f));
            c.disc(at(f), 5, color.alpha(0.95f));
            c.disc(at(f), 2, WHITE.alpha(0.95f));
        }
        impact_ring(color);
    }
    void lightning() const {   // takes another shape in every frame, between fixed ends
        const Color bolt = arc.id ? color.mix(WHITE, 0.06f) : color.mix({0.7f, 0.85f, 1}, 0.5f);
        Vec2 points[19] = {arc.a};
        for (int i = 1; i <= 18; ++i) {
            const float s = f * float(i) / 18;
            points[i] = at(s);
            if (i < 18)
                points[i] = points[i] + normal(s) * ((scatter(float(i) + 40 * t) - 0.5f) * 32 * std::sin(s * TAU / 2));
        }
        std::vector<TrailPoint> glow;
        for (const Vec2 p : points)
            glow.push_back({p, arc.id ? 10.f : 6.f, bolt.alpha((arc.id ? 0.32f : 0.35f) * linger)});
        glowing_trail(c, glow);
        if (arc.id) c.line(points, bolt.alpha(0.95f * linger), 4, Edge::smooth);
        c.line(points, WHITE.alpha((arc.id ? 0.65f : 0.95f) * linger), arc.id ? 1 : 2, Edge::smooth);
        impact_ring(bolt);
    }
    void comet() const {
        glowing_trail(c, path(26, [&](float s, float part) {
            return TrailPoint{at(s), 2.4f + 5.6f * part, color.alpha(0.6f * part * linger)};
        }));
        if (flying) {
            c.disc(at(f), 13, color.alpha(0.3f));
            c.disc(at(f), 7, {1, 0.92f, 0.6f, 0.85f});
            c.disc(at(f), 3, WHITE.alpha(0.95f));
            for (int k = 0; k < 3; ++k)
                c.disc(at(std::max(0.f, f - 0.05f * float(k + 1))), 2, color.alpha(0.5f - 0.15f * float(k)));
        }
        impact_ring(color);
    }
    void ribbon() const {
        auto wave = [&](float width, Color with, float opacity) {
            return path(30, [&](float s, float part) {
                return TrailPoint{
                    at(s) + normal(s) * (6 * std::sin(12 * s + 5 * t)), width, with.alpha(opacity * part * linger)};
            });
        };
        trail(c, wave(10, color, 0.3f));
        trail(c, wave(3, WHITE, 0.55f));
        impact_ring(color);
    }

    // The upper outline of half a heart, from its widest point to its notch
    static std::vector<Vec2> arc_of_lobe(Vec2 p, float size, float side) {
        std::vector<Vec2> out = ::arc({}, 0.6f, 0.43f, -2.55f, 10);
        for (Vec2& q : out) q = p + Vec2{side * (0.5f + q.x), q.y - 0.35f} * size;
        return out;
    }
    void heart(Vec2 p, float size, Color with) const {
        if (size < 0.5f) return;
        std::vector<Vec2> outline = arc_of_lobe(p, size, 1);
        const std::vector<Vec2> left = arc_of_lobe(p, size, -1);
        outline.insert(outline.end(), left.rbegin(), left.rend());
        outline.push_back(p + Vec2{0, size});
        c.polygon(outline, with, Edge::smooth);
    }
    void hearts() const {
        const Color pink = arc.id ? color.mix(WHITE, 0.12f) : Color{1, 0.45f, 0.7f};
        const float base = arc.id ? 4.5f : 3, span = arc.id ? 3.5f : 2.5f, lead = arc.id ? 11 : 8,
                    spark = arc.id ? 5.5f : 4;
        for (int i = 0; i < 9; ++i) {
            const float twinkle = 0.6f + 0.4f * std::sin(8 * t + float(i));
            heart(at(f * float(i) / 8), base + span * float(i) / 9, pink.alpha(twinkle * linger));
        }
        if (flying) return heart(at(f), lead, pink.alpha(0.95f));
        for (int k = 0; k < 6; ++k)
            heart(arc.b + at_angle(TAU * float(k) / 6, 8 + 22 * ip), spark * (1 - ip), pink.alpha(1 - ip));
    }

    // A shade of the attacker's colour if the arc identifies the attacker, else a colour of the rainbow
    Color tone(float own_hue, float rainbow_hue, float saturation) const {
        return from_hsv({part_of(arc.id ? color.hsv().hue + own_hue : rainbow_hue), saturation, 1});
    }
    void neon_square(Vec2 center, float half, float angle, Color with, float strength) const {
        if (half < 0.6f || strength <= 0.02f) return;
        const float inner = half - std::max(3.f, 0.34f * half);
        for (const float z : {half, inner}) {
            if (z == inner && inner <= 2) return;
            const auto square = turned_square(center, z, angle);
            turned_outline(c, square, with.alpha(0.15f * strength), std::max(2.5f, 0.16f * z));
            turned_outline(c, square, with.alpha(0.95f * strength), std::max(1.2f, 0.08f * z));
            turned_outline(c, square, with.mix(WHITE, 0.6f).alpha(0.9f * strength), 1);
        }
    }
    void squares() const {   // one square for each row of garbage
        if (arc.count <= 0) return special_squares();
        const int n = std::min(arc.count, 6);
        const float lead = n >= 3 ? 18 : 20;
        Vec2 before;
        for (int k = 0; k < n; ++k) {
            const float s = f - 0.042f * float(k);
            if (s < 0) break;
            const float half = lead * std::pow(0.86f, float(k)), strength = (1 - 0.12f * float(k)) * linger;
            const float own = 0.07f * float(k) + 0.04f * t, rainbow = 0.55f + 1.4f * s + 0.3f * t;
            if (k)
                c.line(before, at(s), tone(own, rainbow, 0.7f).alpha(0.22f * strength), std::max(1.5f, 0.4f * half),
                    Edge::smooth);
            neon_square(at(s), half, 0.8f * TAU * s + 0.5f * float(k), tone(own, rainbow, 0.82f),
                std::max(strength, 0.3f * linger));
            before = at(s);
        }
        if (!flying) square_impact(n);
    }
    void square_impact(int count) const {
        const float left = 1 - ip, e = 1 - left * left, reach = 34 + 12 * float(std::min(count, 4));
        if (ip < 0.55f) {
            const float flash = 1 - ip / 0.55f;
            c.disc(arc.b, 8 + 0.7f * reach * e, WHITE.alpha(0.26f * flash));
            c.disc(arc.b, 3 + 0.3f * reach * e, WHITE.alpha(0.55f * flash));
        }
        ring(c, arc.b, 8 + (reach + 30) * e, color.alpha(0.75f * left), std::max(1.5f, 5 * left));
        ring(c, arc.b, 4 + 0.65f * reach * e, WHITE.alpha(0.4f * left), std::max(1.f, 3 * left));
        const int pieces = 4 * count + 8;
        for (int i = 0; i < pieces; ++i) {
            const float part = float(i) / float(pieces), angle = TAU * part + 1.4f * t;
            const float distance = (12 + (reach + 26) * e) * (0.55f + 0.5f * scatter(float(i + 3)));
            const float half = (3.5f + 5.5f * left) * (0.65f + 0.7f * scatter(float(i + 11)));
            const Color with = tone(0.28f * part + 0.04f * t, 0.55f + 0.09f * float(i) + 0.3f * t, 0.85f);
            neon_square(arc.b + at_angle(angle, distance), half, 2 * angle + 3 * t, with, 0.9f * left);
        }
    }
    void special_squares() const {
        auto outline = [&](Vec2 center, float half, float angle, float strength) {
            if (half < 1 || strength <= 0.01f) return;
            const auto square = turned_square(center, half, angle);
            turned_outline(c, square, color.alpha(0.16f * strength), 6);
            turned_outline(c, square, color.alpha(0.95f * strength), 2.5f);
        };
        for (int i = 0; i < 3; ++i) {
            const float k = float(i);
            if (flying) outline(at(f), 14 - 4 * k + 2 * std::sin(9 * t - k), 3.2f * t + 0.35f * k, 0.9f - 0.18f * k);
            else outline(arc.b, 10 + 26 * ip + 6 * k, 3.2f * t + 0.4f * k, 0.9f * (1 - ip));
        }
        if (flying) c.disc(at(f), 3, WHITE.alpha(0.9f));
    }
};

void AttackFx::draw(Canvas& canvas) {
    static constexpr struct {
        std::string_view style;
        void (ArcPainter::*draw)() const;
    } STYLES[] = {{"lightning", &ArcPainter::lightning}, {"comet", &ArcPainter::comet}, {"ribbon", &ArcPainter::ribbon},
        {"hearts", &ArcPainter::hearts}, {"squares", &ArcPainter::squares}};
    for (const Arc& arc : _arcs) {
        const auto* style =
            std::find_if(std::begin(STYLES), std::end(STYLES), [&](const auto& s) { return s.style == arc.style; });
        (ArcPainter{canvas, arc}.*(style == std::end(STYLES) ? &ArcPainter::beam : style->draw))();
    }
}
