#include "ui/field/well_backdrop.h"
#include "core/audio.h"
#include "core/cosmetics.h"
#include "ui/kit/fx_shapes.h"
#include <algorithm>

namespace {
constexpr Color WHITE, GREEN{0.3608f, 1, 0.6196f}, PINK{1, 0.1294f, 0.6196f}, CYAN{0.1804f, 0.949f, 1},
    PURPLE{0.6118f, 0.2706f, 1};

float scatter(int a, int b) {   // a random number from 0 to 1, always the same one for the same `a` and `b`
    int64_t h = (int64_t(a) * 374761393 + int64_t(b) * 668265263) & 0x7fffffff;
    h = ((h ^ (h >> 13)) * 1274126177) & 0x7fffffff;
    return float(h % 10000) / 10000;
}
float part_of(double value) { return float(value - std::floor(value)); }

struct Backdrop {
    Canvas& c;
    const Rect r;
    const double t;
    const float cell;
    const bool lite;
    const float a;   // opacity

    void line(Vec2 from, Vec2 to, Color color, float width = 1) const { c.line(from, to, color, width, Edge::smooth); }

    void matrix() const {   // streams of falling signs
        const int columns = std::max(4, int(r.w / std::max(4.f, cell))), length = lite ? 5 : 9;
        const float wide = r.w / float(columns), high = 1.1f * wide, rows = std::floor(r.h / high) + float(length);
        for (int column = 0; column < columns; ++column) {
            const float speed = 0.35f + 0.5f * scatter(column, 1);
            const int head = int(part_of(t * double(speed) + double(3 * scatter(column, 2))) * rows);
            for (int k = 0; k < std::min(length, head + 1); ++k) {
                const Vec2 at{r.x + float(column) * wide, r.y + float(head - k) * high};
                if (at.y > r.bottom() - 0.5f * high) continue;
                const float fade = a * (1 - float(k) / float(length));
                // The sign changes three times a second
                const int shape = int(7 * scatter(31 * column + head - k, int(std::floor(3 * t)) + k));
                sign(at, {wide, high}, shape, k ? GREEN.alpha(0.9f * fade) : GREEN.lighter(0.6f).alpha(1.3f * fade));
            }
        }
    }
    void sign(Vec2 at, Vec2 size, int shape, Color color) const {   // a sign of up to four strokes
        const float stroke = std::max(1.f, 0.14f * size.x), left = 0.25f * size.x, right = 0.75f * size.x;
        const float top = 0.15f * size.y, middle = 0.45f * size.y;
        const bool down = shape % 2 == 0, across = shape % 3 != 0;   // the strokes meet without overlapping
        auto bar = [&](float x, float y, float to_x, float to_y) {
            c.fill({at.x + x, at.y + y, to_x - x, to_y - y}, color);
        };
        bar(left, top, right, top + stroke);
        if (down) bar(left, top + stroke, left + stroke, 0.75f * size.y);
        if (across) bar(down ? left + stroke : left, middle, right, middle + stroke);
        if (shape >= 4) bar(right - stroke, across ? middle + stroke : middle, right, 0.75f * size.y);
    }

    void synthwave() const {   // a neon horizon, with a floor that moves toward the player
        const float horizon = r.y + 0.58f * r.h, middle = r.x + 0.5f * r.w, floor = r.bottom() - horizon;
        c.disc({middle, horizon}, 0.22f * r.w, PINK.alpha(0.18f * a));
        c.fill({r.x, horizon - 1, r.w, 2}, PINK.alpha(0.55f * a));
        const int across = lite ? 7 : 12, ahead = lite ? 7 : 11;
        for (int i = 0; i < across; ++i) {
            const float z = (float(i) + part_of(0.45 * t)) / float(across), y = horizon + floor * z * z;
            const float tilt = floor * 0.025f * z * float(std::sin(1.3 * t + double(5 * z)));
            line({r.x, y + tilt}, {r.right(), y - tilt}, CYAN.alpha(a * (0.25f + 0.75f * z)));
        }
        for (int i = 0; i <= ahead; ++i) {
            Vec2 end{r.x - 0.6f * r.w + 2.2f * r.w * float(i) / float(ahead), r.bottom()};
            const Vec2 start{middle + 0.04f * (end.x - middle), horizon};
            const float side = std::clamp(end.x, r.x, r.right());
            if (side != end.x) end = start + (end - start) * ((side - start.x) / (end.x - start.x));
            line(start, end, PURPLE.alpha(0.8f * a));
        }
    }

    void starfield() const {
        const Vec2 center = r.center();
        const float reach = 0.55f * r.size().length();
        for (int i = 0; i < (lite ? 26 : 64); ++i) {
            const Vec2 way = at_angle(TAU * scatter(i, 7));
            const float k = part_of(t * double(0.12f + 0.22f * scatter(i, 8)) + double(scatter(i, 9))),
                        distance = k * k * reach;
            const Vec2 head = center + way * distance, tail = center + way * std::max(0.f, distance - (2 + 22 * k * k));
            if (r.has(head))
                line(tail, head, (i % 5 ? WHITE : CYAN).alpha(a * std::clamp(2.2f * k, 0.f, 1.f)), 1 + 1.2f * k);
        }
    }

    void soundwave() const {   // moves with the music, and a little even in silence
        const int n = lite ? 18 : 40;
        const float base = r.y + 0.7f * r.h;
        std::vector<Vec2> upper, lower;
        for (int i = 0; i <= n; ++i) {
            const float x = float(i) / float(n), low = 45 * std::pow(6000.f / 45, x);
            const float level = std::clamp(3 * (Audio ? Audio->music_band(low, 1.35f * low) : 0), 0.f, 1.f);
            const float sway = 0.18f + 0.12f * float(std::sin(2 * t + double(9 * x))),
                        wobble = float(std::sin(3.1 * t + double(14 * x)));
            const float height = 0.16f * r.h * std::max(level, sway) * std::sin(x * TAU / 2) * (0.6f + 0.4f * wobble);
            upper.push_back({r.x + x * r.w, base - height});
            lower.push_back({r.x + x * r.w, base + 0.5f * height});
        }
        c.line(upper, CYAN.alpha(1.2f * a), lite ? 1 : 1.6f, Edge::smooth);
        c.line(lower, PINK.alpha(0.8f * a), 1, Edge::smooth);
        line({r.x, base}, {r.right(), base}, PURPLE.alpha(0.5f * a));
    }
};
constexpr struct {
    std::string_view style;
    void (Backdrop::*draw)() const;
} STYLES[] = {{"matrix", &Backdrop::matrix}, {"synthwave", &Backdrop::synthwave}, {"starfield", &Backdrop::starfield},
    {"soundwave", &Backdrop::soundwave}};
}   // namespace

bool WellBackdrop::known(std::string_view style) { return position_of(CosmeticStore::WELL_STYLES, style) > 0; }
std::string_view WellBackdrop::style_of(int index) { return id_at(CosmeticStore::WELL_STYLES, index); }
void WellBackdrop::draw(
    Canvas& canvas, Rect r, std::string_view style, double seconds, float cell, bool lite, float alpha) {
    if (r.w < 4 || r.h < 4) return;
    for (const auto& [id, draw] : STYLES)
        if (id == style) (Backdrop{canvas, r, seconds, cell, lite, ALPHA * alpha}.*draw)();
}
