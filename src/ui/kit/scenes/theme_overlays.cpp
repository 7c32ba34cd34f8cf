// Moving overlays for each theme's picture. A particle's phase tells how far it has come on its way, 0 to 1.
#include "core/palette.h"
#include "ui/kit/fx_shapes.h"
#include "ui/kit/scenes/scene_brush.h"

void SceneBrush::floor_grid(float strength) const {
    const float bright = strength * (1 + 1.6f * flare), middle = w / 2, top = horizon();
    const Color color = Color{0.78f, 0.16f, 0.78f}.lighter(std::min(0.5f * flare, 0.6f));
    constexpr float OPACITY = 0.5f;
    for (int i = 0; i < 16; ++i) {
        const float f = part_of(i / 16. + scrolled), y = top + std::pow(f, 2.2f) * (h - top);
        c.line({0, y}, {w, y}, color.alpha(OPACITY * std::min(std::max(f, 0.05f) * bright, 1.f)), 1 + 1.5f * f);
    }
    for (int i = 0; i <= 18; ++i) {
        const float x = float(i) / 18;
        c.line({middle + (x - 0.5f) * 0.18f * w, top}, {x * w, h}, color.alpha(OPACITY * std::min(0.25f * bright, 1.f)),
            1, Edge::smooth);
    }
}

namespace {
constexpr Color WHITE;

struct Overlay : SceneBrush {
    const float am;   // strength of the overlay

    float phase(int i, double speed, double salt) const { return part_of(t * speed + double(scatter(i, salt))); }
    float across(float x) const { return wrap(x, w); }
    static float pass(float phase) { return std::sin(TAU / 2 * phase); }   // fades in and out on the way
    Transform turned(Vec2 at, float speed, int i) const {
        return {.shift = at, .turn = float(std::fmod(t * double(speed), double(TAU))) + float(i)};
    }
    void glowing(Vec2 at, float radius, float halo, Color color, float a, float faint = 0.16f, float strong = 1) const {
        c.disc(at, radius + halo, color.alpha(std::min(faint * a, 1.f)));
        c.disc(at, radius, color.alpha(std::min(strong * a, 1.f)));
    }

    // ---- Lights and sparks ----

    void embers(Color color, float speed, int count, float largest) const {
        for (int i = 0; i < count; ++i) {
            const float way = phase(i, double(speed), 4.4), a = pass(way) * am * (1 + 1.5f * flare);
            const Vec2 at{(scatter(i, 1.1) + 0.03f * wave(0.6, i)) * w, h - 0.92f * h * way};
            if (a > 0.01f) glowing(at, 1 + largest * scatter(i, 5.5), 1.6f, color, a, 0.16f, 0.85f);
        }
    }
    void motes(Color color) const {
        for (int i = 0; i < 28; ++i) {
            const Vec2 at{(scatter(i, 1.7) + 0.04f * wave(0.5, 1.3 * i)) * w,
                (scatter(i, 9.2) + 0.04f * wave(0.4, 0.7 * i + double(TAU) / 4)) * h};
            c.disc(at, 1 + 2 * scatter(i, 3.3), color.alpha((0.35f + 0.65f * pulse(1.6, i)) * am * 0.55f));
        }
    }
    void bokeh(Color color) const {
        for (int i = 0; i < 18; ++i) {
            const float way = phase(i, 0.045, 2.6), radius = 8 + 22 * scatter(i, 4.1), a = pass(way) * am * 0.55f;
            const Vec2 at{(scatter(i, 1.9) + 0.06f * wave(0.3, i)) * w, h - way * h};
            if (a <= 0.005f) continue;
            c.disc(at, radius, color.alpha(0.55f * a));
            c.disc(at, 0.45f * radius, color.alpha(a));
        }
    }
    void pixel_fireflies() const {
        const Color colors[] = {Palette->NEON_CYAN, Palette->NEON_MAGENTA, Palette->NEON_YELLOW, Palette->NEON_PURPLE,
            Palette->BLOCK_COLORS[5]};
        for (int i = 0; i < 40; ++i) {
            const float x = across((scatter(i, 1.1) + 0.05f * wave(double(0.15f + 0.2f * scatter(i, 2.0)), i)) * w);
            const float y = wrap(
                (scatter(i, 9.2) + 0.05f * wave(double(0.12f + 0.18f * scatter(i, 3.0)), 0.7 * i + double(TAU) / 4))
                    * h,
                h);
            const float blink = pulse(double(1.4f + 2.2f * scatter(i, 5.1)), double(TAU * scatter(i, 7.3)));
            const float a = std::min(blink * blink * am * 0.9f * (1 + 1.4f * flare), 1.f),
                        half = 2 + 2 * scatter(i, 4.4);
            if (a <= 0.02f) continue;
            const Rect dot = Rect({std::round(x), std::round(y)}, {}).grown(half);
            c.fill(dot.grown(1), colors[i % 5].alpha(0.22f * a));
            c.fill(dot, colors[i % 5].alpha(a));
        }
    }
    void lanterns() const {
        const Color glow = Palette->NEON_ORANGE, body{glow.r, glow.g * 0.92f, glow.b * 0.8f};
        for (int i = 0; i < 22; ++i) {
            const float depth = scatter(i, 3.7), way = phase(i, double(0.018f + 0.03f * depth), 4.4);
            const float sway = wave(double(0.25f + 0.3f * scatter(i, 2.0)), 1.3 * i) * (6 + 10 * depth);
            const float x = across(scatter(i, 1.1) * w + sway), y = (1 - way) * (h + 60) - 30, wide = 5 + 9 * depth,
                        high = 1.25f * wide;
            const float flicker = 0.85f + 0.15f * wave(double(5 + 3 * scatter(i, 6.6)), i);
            const float fade = std::min(6 * way, 1.f) * std::min(3 * (1 - way), 1.f);
            const float a = (0.35f + 0.45f * depth) * fade * std::clamp(am + 0.3f, 0.5f, 1.f);
            c.disc({x, y + 0.2f * high}, 1.6f * wide, glow.alpha(0.1f * a * flicker));
            const float top = y - high / 2, bottom = y + high / 2;
            const Vec2 shape[] = {
                {x - 0.5f * wide, top}, {x + 0.5f * wide, top}, {x + 0.36f * wide, bottom}, {x - 0.36f * wide, bottom}};
            c.polygon(shape, body.alpha(a * flicker), Edge::smooth);
            c.disc({x, y + 0.42f * high}, std::max(1.2f, 0.18f * wide),
                Palette->NEON_YELLOW.alpha(std::min(1.3f * a, 1.f)));
        }
    }

    // ---- The sky ----

    void starfield() const {
        const float seen = std::min(2.4f * am, 1.f);
        for (int i = 0; i < 90; ++i) {
            const float twinkle = 0.4f + 0.6f * wave(3, double(TAU * scatter(i, 3.1)));
            const Color color = scatter(i, 8.8) > 0.8f ? Palette->NEON_CYAN : Palette->TEXT_BRIGHT;
            glowing({scatter(i, 1.3) * w, scatter(i, 7.7) * h}, 0.8f + 2 * scatter(i, 2.2), 1.2f, color,
                std::max(twinkle * seen, 0.f), 0.18f);
        }
        const float way = part_of(0.11 * t);
        const Vec2 head{1.3f * w * way - 0.15f * w, (0.16f + 0.22f * way) * h};
        c.line(head, head - Vec2{30, 12}, Palette->TEXT_BRIGHT.alpha((1 - way) * seen), 2, Edge::smooth);
    }
    void zodiac() const {
        const float seen = std::min(2.2f * am, 1.f);
        for (int i = 0; i < 110; ++i) {
            const float twinkle = 0.4f + 0.6f * wave(2.2, double(TAU * scatter(i, 3.1)));
            const Color color = scatter(i, 8.8) > 0.78f ? Palette->NEON_YELLOW
                              : scatter(i, 4.4) > 0.9f  ? Palette->NEON_CYAN
                                                        : Palette->TEXT_BRIGHT;
            const float a = std::max(twinkle * seen * (0.35f + 0.65f * scatter(i, 9.2)), 0.f);
            glowing({scatter(i, 1.3) * w, scatter(i, 7.7) * h}, 0.6f + 1.7f * scatter(i, 2.2), 1, color, a);
        }
        zodiac_wheel();
        meteor(seen);
    }
    void zodiac_wheel() const {
        const Vec2 center{0.5f * w, 0.46f * h};
        const float radius = 0.42f * std::min(w, h), turn = float(std::fmod(0.05 * t, double(TAU)));
        const Color gold = Palette->NEON_YELLOW;
        ring(c, center, radius, gold.alpha(0.42f * am), 1.5f);
        ring(c, center, 0.72f * radius, gold.alpha(0.28f * am), 1);
        for (int k = 0; k < 12; ++k) {
            const Vec2 way = at_angle(turn + float(k) * TAU / 12, radius);
            c.line(center + way * 0.72f, center + way, gold.alpha(0.3f * am), 1, Edge::smooth);
            const float lit = pulse(1.8, k);
            c.disc(center + way, 1.8f + 1.4f * lit, gold.alpha(am * (0.45f + 0.5f * lit)));
        }
    }
    void meteor(float seen) const {   // one every five seconds, each from another place
        const float s = part_of(t / 5) / 0.16f;
        if (s >= 1) return;
        const int number = int(std::floor(t / 5));
        const Vec2 way{-0.82f, 0.57f},
            head = Vec2{scatter(number, 2.2) * w, scatter(number, 5.5) * 0.5f * h} + way * (0.7f * w * s);
        const Color light = WHITE.alpha(0.9f * (1 - s) * seen);
        c.line(head - way * 64, head, light, 2, Edge::smooth);
        c.disc(head, 2.4f, light);
    }
    void aurora() const {
        const Color colors[] = {Palette->NEON_CYAN, Palette->NEON_PURPLE, Palette->NEON_MAGENTA};
        for (int b = 0; b < 3; ++b) {
            const float base = h * (0.28f + 0.16f * float(b));
            std::array<Vec2, 400> points;
            size_t count = 0;
            points[count++] = {0, base};
            for (float x = 0; x <= w && count < points.size(); x += 14)
                points[count++] = {
                    x, base + 0.05f * h * wave(1.3, double(0.012f * x) + 2.1 * b) + 8 * wave(-0.8, double(0.03f * x))};
            const std::span<const Vec2> band(points.data() + 1, count - 1);
            c.line(band, colors[b].alpha(0.16f * am), 7, Edge::smooth);
            c.line(band, colors[b].alpha(0.3f * am), 2, Edge::smooth);
        }
    }

    // ---- Weather and water ----

    void snow() const {
        for (int i = 0; i < 48; ++i) {
            const float way = phase(i, double(0.04f + 0.06f * scatter(i, 6.1)), 4.4);
            const Vec2 at{
                across(scatter(i, 1.1) * w + 16 * wave(double(0.4f + scatter(i, 2.0)), i)), way * (h + 20) - 10};
            c.disc(at, 1 + 2.2f * scatter(i, 5.5),
                Palette->TEXT_BRIGHT.alpha(0.8f * std::clamp((0.55f + 0.3f * wave(1.5, i)) * am, 0.f, 1.f)));
        }
    }
    void rain() const {
        const Vec2 down = Vec2{-2, 16} * (1 / Vec2{-2, 16}.length());
        const auto streak = [&](Vec2 at, float length, float width, float a) {
            c.line(at, at + down * length, Palette->NEON_CYAN.alpha(a), width, Edge::smooth);
        };
        for (int i = 0; i < 170; ++i) {
            const float way = phase(i, double(0.9f + 0.8f * scatter(i, 3.3)), 1.7),
                        x = wrap(scatter(i, 2.2) * (w + 80) - 40, w + 80) - 40;
            streak({x, way * (h + 50) - 25}, 12 + 20 * scatter(i, 4.8), 1.5f, (0.22f + 0.3f * scatter(i, 5.1)) * am);
        }
        for (int i = 0; i < 30; ++i) {
            const float way = phase(i, double(1.4f + 0.7f * scatter(i, 7.2)), 8.4);
            streak({scatter(i, 6.6) * w, way * (h + 60) - 30}, 28 + 14 * scatter(i, 9.1), 2.5f, 0.5f * am);
        }
    }
    void bubbles() const {
        static const std::vector<Vec2> rim = arc({}, 1, 0, TAU, 13);
        const Color color = Palette->NEON_CYAN;
        for (int i = 0; i < 40; ++i) {
            const float way = phase(i, double(0.05f + 0.09f * scatter(i, 3.3)), 1.7),
                        radius = 1.5f + 5 * scatter(i, 5.5), a = pass(way) * am * 0.7f;
            const Vec2 at{
                across(scatter(i, 2.2) * w + 12 * wave(double(0.6f + scatter(i, 2.0)), i)), h - way * (h + 30) + 15};
            if (a <= 0.02f) continue;
            c.set_transform({.shift = at, .scale = {radius, radius}});
            c.line(rim, color.alpha(a), 1.4f / radius, Edge::smooth);
            c.set_transform({});
            c.disc(at, radius, color.alpha(0.12f * a));
            c.disc(at - Vec2{0.3f * radius, 0.3f * radius}, std::max(0.6f, 0.22f * radius), WHITE.alpha(0.5f * a));
        }
    }

    // ---- Falling and flying things ----

    void petals() const {
        static const Picture petal = load_picture("assets/images/petal.png");
        for (int i = 0; i < 40; ++i) {
            const bool big = i % 3 == 0;
            const float speed = big ? 0.07f + 0.08f * scatter(i, 6.1) : 0.05f + 0.05f * scatter(i, 6.1);
            const float way = phase(i, double(speed), 4.4),
                        sway = wave(double(0.5f + scatter(i, 2.0)), 1.7 * i) * (big ? 34 : 24);
            const float half = 1.2f * (big ? 10 + 8 * scatter(i, 5.5) : 4 + 4 * scatter(i, 5.5));
            const Color color = i % 4 ? Palette->NEON_PINK : Palette->TEXT_BRIGHT;
            c.set_transform(
                turned({across(scatter(i, 1.1) * w + sway), way * (h + 30) - 15}, 0.7f + 1.3f * scatter(i, 3.1), i));
            c.picture(petal, {-half, -half, 2 * half, 2 * half},
                color.alpha((0.55f + 0.32f * scatter(i, 7.7)) * std::clamp(am + 0.4f, 0.6f, 1.f)));
        }
        c.set_transform({});
    }
    void paper_scraps() const {
        static const Picture folded = folded_picture();
        const Color colors[] = {
            Palette->NEON_YELLOW, Palette->NEON_ORANGE, Palette->NEON_MAGENTA, Palette->NEON_CYAN, Palette->TEXT_DIM};
        for (int i = 0; i < 26; ++i) {
            const float way = phase(i, double(0.04f + 0.06f * scatter(i, 6.1)), 4.4),
                        sway = 30 * wave(double(0.5f + scatter(i, 2.0)), 1.7 * i);
            const float wide = 7 + 8 * scatter(i, 5.5), high = wide * (0.6f + 0.3f * scatter(i, 8.2)),
                        rim = float(FOLDED + 2) / FOLDED / 2;
            c.set_transform(
                turned({across(scatter(i, 1.1) * w + sway), way * (h + 34) - 17}, 0.5f + 1.1f * scatter(i, 3.1), i));
            const float a = (0.5f + 0.3f * scatter(i, 7.7)) * std::clamp(am + 0.35f, 0.55f, 1.f);
            c.picture(folded, {-wide * rim, -high * rim, 2 * wide * rim, 2 * high * rim}, colors[i % 5].alpha(a));
        }
        c.set_transform({});
    }
    static constexpr int FOLDED = 16;
    static Picture folded_picture() {   // its lower half is shaded, a clear rim smooths its edges
        Pixels pixels(FOLDED + 2, FOLDED + 2);
        for (int y = 1; y <= FOLDED; ++y)
            for (int x = 1; x <= FOLDED; ++x) pixels.set(x, y, y <= FOLDED / 2 ? WHITE : Color{0.55f, 0.55f, 0.55f});
        return Picture(pixels);
    }
    void stone_dust() const {
        for (int i = 0; i < 46; ++i) {
            const float way = phase(i, double(0.02f + 0.04f * scatter(i, 6.1)), 4.4);
            const Vec2 at{
                across(scatter(i, 1.1) * w + 10 * wave(double(0.2f + scatter(i, 2.0)), i)), way * (h + 20) - 10};
            c.disc(
                at, 0.8f + 1.6f * scatter(i, 5.5), Palette->TEXT_DIM.alpha((0.28f + 0.3f * pulse(1.2, i)) * am * 0.6f));
        }
        for (int i = 0; i < 10; ++i) {   // only near the left and right edge
            const float way = phase(i, double(0.06f + 0.05f * scatter(i, 3.3)), 8.4),
                        a = pass(way) * am * 0.8f * (1 + 1.4f * flare);
            const Vec2 at{w * (i % 2 ? 0.9f : 0.1f) + 22 * wave(0.8, i), h - 0.7f * h * way};
            if (a > 0.02f) glowing(at, 1.2f + 1.8f * scatter(i, 5.5), 1.6f, Palette->NEON_ORANGE, a, 0.16f, 0.85f);
        }
    }
    void confetti() const {
        const Color colors[] = {Palette->NEON_MAGENTA, Palette->NEON_CYAN, Palette->NEON_YELLOW, Palette->NEON_PURPLE};
        for (int i = 0; i < 24; ++i) {
            const float way = phase(i, double(0.05f + 0.05f * scatter(i, 6.1)), 4.4), a = pass(way) * am * 0.85f,
                        s = 6 + 10 * scatter(i, 5.5);
            if (a <= 0.02f) continue;
            c.set_transform(turned({across((scatter(i, 1.1) + 0.05f * wave(0.5, i)) * w), h - way * (h + 40) + 20},
                0.6f + scatter(i, 3.1), i));
            paper(i % 3, s, colors[i % 4].alpha(a));
        }
        c.set_transform({});
    }
    void paper(int shape, float s, Color color) const {
        if (shape == 0)
            return c.polygon(
                std::array<Vec2, 3>{{{0, -s}, {0.9f * s, 0.7f * s}, {-0.9f * s, 0.7f * s}}}, color, Edge::smooth);
        if (shape == 1) return c.disc({}, 0.6f * s, color);
        std::array<Vec2, 6> streamer;
        for (int k = 0; k < 6; ++k) {
            const float u = s * (0.4f * float(k) - 1);
            streamer[size_t(k)] = {u, 0.35f * s * std::sin(0.6f * u)};
        }
        c.line(streamer, color, 2.5f, Edge::smooth);
    }

    // ---- Machines and stages ----

    void lcd() const {
        for (float y = 0; y < h; y += 4) c.fill({0, y, w, 1}, Color{0, 0.12f, 0}.alpha(0.1f * am));
        const float y = part_of(0.35 * t) * h;
        c.fill({0, y - 3, w, 6}, Palette->NEON_PINK.alpha(0.1f * am));
        c.fill({0, y - 1, w, 2}, Palette->NEON_PINK.alpha(0.18f * am));
    }
    void code_rain() const {
        constexpr float STEP = 16, SHEAR = 0.45f;
        const int columns = int(std::min(60.f, w / STEP)) + 8, flicker = int(std::floor(6 * t));
        const float span = w + SHEAR * h + STEP;
        for (int column = 0; column < columns; ++column) {
            const float head = phase(column, double(0.15f + 0.35f * scatter(column, 3.3)), 7.1) * (h + 120) - 60;
            const int length = 6 + int(6 * scatter(column, 2.2));
            for (int k = 0; k < length; ++k) {
                const float y = head - STEP * float(k),
                            x = wrap((float(column) + 0.5f) * STEP + SHEAR * y, span) - STEP;
                if (y < -STEP || y > h || (k && scatter(31 * column + k + flicker, 9.9) > 0.7f)) continue;
                const Color color = k ? Palette->NEON_CYAN : Palette->TEXT_BRIGHT;
                c.fill({x - 3, y - 5, 6, 9}, color.alpha((1 - float(k) / float(length)) * am * (k ? 0.5f : 0.9f)));
            }
        }
    }
    void prism() const {
        const Color colors[] = {Palette->NEON_CYAN, Palette->NEON_MAGENTA, Palette->NEON_PURPLE, Palette->NEON_ORANGE};
        for (int b = 0; b < 3; ++b) {
            const float x = part_of(t * (0.04 + 0.02 * b) + 0.33 * b) * (w + h);
            c.line({x - h, 0}, {x, h}, colors[b].alpha(0.06f * am), 40, Edge::smooth);
            c.line({x - h, 0}, {x, h}, colors[b].alpha(0.1f * am), 8, Edge::smooth);
        }
        for (int i = 0; i < 16; ++i) {
            const float way = phase(i, double(0.03f + 0.03f * scatter(i, 6.1)), 4.4), s = 5 + 9 * scatter(i, 5.5),
                        a = pass(way) * am * 0.7f;
            if (a <= 0.02f) continue;
            const Vec2 at{across((scatter(i, 1.1) + 0.04f * wave(0.4, i)) * w), h - way * (h + 40) + 20};
            c.set_transform(turned(at, 0.3f + 0.6f * scatter(i, 3.1), i));
            const Vec2 crystal[] = {{0, -s}, {0.6f * s, 0}, {0, s}, {-0.6f * s, 0}, {0, -s}};
            c.polygon(crystal, colors[i % 4].alpha(0.5f * a), Edge::smooth);
            c.line(crystal, WHITE.alpha(0.7f * a), 1.5f, Edge::smooth);
        }
        c.set_transform({});
    }
    void heroes() const {
        const Vec2 origin{w / 2, 0.18f * h};
        const float reach = w + h, turn = float(std::fmod(0.07 * t, double(TAU))), beam = part_of(0.25 * t) * TAU;
        const Color gold = Palette->NEON_YELLOW;
        for (int i = 0; i < 20; ++i) {
            const Vec2 way = at_angle(TAU * float(i) / 20 + turn);
            c.line(origin + way * 40, origin + way * reach, gold.alpha(0.05f * am), 2, Edge::smooth);
        }
        c.polygon(std::array{origin, origin + at_angle(beam, reach), origin + at_angle(beam + 0.06f, reach)},
            gold.alpha(0.1f * am), Edge::smooth);
        const Color colors[] = {Palette->NEON_MAGENTA, Palette->NEON_CYAN, gold};
        for (int i = 0; i < 30; ++i) {
            const float way = phase(i, double(0.04f + 0.05f * scatter(i, 6.1)), 4.4), a = pass(way) * am * 0.5f;
            const Vec2 at{across((scatter(i, 1.1) + 0.04f * wave(0.4, i)) * w), h - way * (h + 30) + 15};
            if (a > 0.02f) c.disc(at, 2 + 3 * scatter(i, 5.5), colors[i % 3].alpha(a));
        }
    }
    void stage_lights() const {
        const Color colors[] = {Palette->NEON_MAGENTA, Palette->NEON_CYAN, Palette->NEON_PURPLE, Palette->NEON_PINK};
        const float reach = 1.2f * h;
        for (int i = 0; i < 4; ++i) {
            const Vec2 lamp{w * (0.18f + 0.64f * float(i) / 3), -10};
            const float aim = TAU / 4 + 0.5f * wave(0.5 + 0.12 * i, 1.7 * i), half = 0.06f + 0.02f * float(i);
            const Vec2 beam[] = {lamp, lamp + at_angle(aim - half, reach), lamp + at_angle(aim + half, reach)};
            c.polygon(beam, colors[i].alpha(0.1f * am), Edge::smooth);
            c.line(lamp, lamp + at_angle(aim, reach), colors[i].alpha(0.18f * am), 2, Edge::smooth);
            c.disc(lamp + Vec2{0, 10}, 3, colors[i].alpha(0.5f * am));
        }
        for (int i = 0; i < 26; ++i) {
            const float way = phase(i, double(0.12f + 0.16f * scatter(i, 3.3)), 1.7), a = pass(way) * am * 0.8f;
            const Vec2 at{across(scatter(i, 2.2) * w + 6 * wave(2, i)), h - 0.9f * h * way};
            if (a > 0.02f) c.disc(at, 1 + 1.6f * scatter(i, 5.5), Color{1, 0.88f, 0.62f, a});
        }
    }
};

constexpr struct {
    std::string_view theme;
    void (*draw)(const Overlay&);
} OVERLAYS[] = {
    {"Aurora", [](const Overlay& o) { o.aurora(); }},
    {"Cosmos", [](const Overlay& o) { o.starfield(); }},
    {"Aurelin", [](const Overlay& o) { o.embers(Palette->NEON_YELLOW, 0.05f, 30, 2.6f); }},
    {"Crimson", [](const Overlay& o) { o.embers(Palette->NEON_MAGENTA, 0.1f, 40, 2); }},
    {"Emerald", [](const Overlay& o) { o.motes(Palette->NEON_YELLOW); }},
    {"Daybreak", [](const Overlay& o) { o.motes(Palette->NEON_YELLOW); }},
    {"Sunny", [](const Overlay& o) { o.bokeh(Palette->NEON_ORANGE); }},
    {"Frost", [](const Overlay& o) { o.snow(); }},
    {"Rainy Day", [](const Overlay& o) { o.rain(); }},
    {"Ukiyo-e", [](const Overlay& o) { o.petals(); }},
    {"Cartoon", [](const Overlay& o) { o.confetti(); }},
    {"Abyss", [](const Overlay& o) { o.bubbles(); }},
    {"Cipher", [](const Overlay& o) { o.code_rain(); }},
    {"Prism", [](const Overlay& o) { o.prism(); }},
    {"Heroes", [](const Overlay& o) { o.heroes(); }},
    {"Glam", [](const Overlay& o) { o.stage_lights(); }},
    {"Retro", [](const Overlay& o) { o.lcd(); }},
    {"Pixel", [](const Overlay& o) { o.pixel_fireflies(); }},
    {"Paper", [](const Overlay& o) { o.paper_scraps(); }},
    {"Lantern", [](const Overlay& o) { o.lanterns(); }},
    {"Stone", [](const Overlay& o) { o.stone_dust(); }},
    {"Zodiac", [](const Overlay& o) { o.zodiac(); }},
    {"Classic", [](const Overlay&) {}},
};
}   // namespace

void draw_theme_overlay(const SceneBrush& brush, std::string_view theme, float strength) {
    for (const auto& overlay : OVERLAYS)
        if (overlay.theme == theme) return overlay.draw({brush, strength});
    brush.floor_grid(strength);
}
