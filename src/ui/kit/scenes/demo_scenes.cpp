// The whole scenes of four themes: a sunset over the grid, two intros of old home computers, and a text screen with a
// release box.
#include "core/palette.h"
#include "platform/text/font.h"
#include "ui/kit/scenes/demo_texts.h"
#include "ui/kit/scenes/scene_brush.h"

BallPlace ball_place(Vec2 background, double t) {
    // The ball moves to the right edge and back
    const float side = std::clamp(0.34f * background.y, 90.f, 320.f), way = 2 * part_of(0.07 * t);
    const float bounce = std::fabs(float(std::sin(1.7 * t)));
    return {
        {(background.x - side) * (way < 1 ? way : 2 - way), 0.9f * background.y - side - 0.42f * background.y * bounce},
        side};
}

namespace {
constexpr Color WHITE, BLACK{0, 0, 0};

// Sizes mean the height of a line. The font's letters are smaller, so they are enlarged by this factor.
constexpr float FACE = 1.25f;
const Font& demo_font() {
    static const Font font = load_font({"assets/fonts/VT323-Regular.ttf", "JetBrains Mono"});
    return font;
}
float text_width(std::string_view text, float size) { return demo_font().width(text, FACE * size); }

struct Scene : SceneBrush {
    // Horizontal strips, from the top down
    void strips(int count, float height, const std::function<Color(float)>& color) const {
        for (int i = 0; i < count; ++i)
            c.fill({0, height * float(i) / float(count), w, height / float(count) + 1}, color(float(i) / float(count)));
    }

    // ---- Synthwave ----

    void sunset() const {
        strips(24, horizon(), [](float f) { return Palette->BG_DEEP.mix({0.32f, 0.06f, 0.34f}, f); });
        sun();
        c.fill({0, horizon(), w, h - horizon()}, {0.05f, 0.02f, 0.1f});
        floor_grid(1);
    }
    void sun() const {
        constexpr int LINES = 40;
        const float radius = 0.2f * std::min(w, h), middle = horizon() - 0.35f * radius;
        for (int i = 0; i < LINES; ++i) {
            const float f = float(i) / LINES, from_middle = (2 * f - 1) * radius, y = middle + from_middle;
            if (y >= horizon()) break;
            if (from_middle > 0 && int(from_middle / 6) % 2) continue;
            const float half = std::sqrt(radius * radius - from_middle * from_middle);
            c.line({w / 2 - half, y}, {w / 2 + half, y}, Color{1, 0.82f, 0.25f}.mix({1, 0.2f, 0.55f}, f), 2);
        }
    }

    // ---- Cracktro ----

    void cracktro() const {
        c.fill({0, 0, w, h}, BLACK);
        for (int i = 0; i < 80; ++i) {   // the near stars drift faster
            const float depth = 0.3f + 1.7f * scatter(i, 5.5), side = depth < 1.1f ? 1 : 2;
            const float x = part_of(double(scatter(i, 1.1)) - t * double(depth * 55 / w)) * w;
            const float twinkle = 0.6f + 0.4f * wave(3, double(TAU * scatter(i, 3.1)));
            c.fill({x, scatter(i, 9.2) * h, side, side}, WHITE.alpha((0.3f + 0.25f * depth) * twinkle));
        }
        raster_bars();
        static const Picture logo = load_picture("assets/images/logo_cracktro.png");
        if (logo) {
            const float wide = std::min(0.6f * w, logo.size().x);
            c.picture(
                logo, {(w - wide) / 2, (0.05f + 0.012f * wave(1.4)) * h, wide, wide * logo.size().y / logo.size().x});
        }
        scroller(CRACKTRO_GREETZ, 1);
    }
    void raster_bars() const {
        constexpr Color BARS[] = {{0.72f, 0.41f, 0.38f}, {0.85f, 0.52f, 0.24f}, {0.749f, 0.808f, 0.447f},
            {0.58f, 0.88f, 0.54f}, {0.4f, 0.71f, 0.74f}, {0.47f, 0.41f, 0.77f}, {0.545f, 0.247f, 0.588f}};
        const float high = std::clamp(0.045f * h, 18.f, 34.f), swing = 0.28f * h * (1 + 0.25f * energy);
        for (int i = 0; i < 7; ++i) {
            const float y = 0.44f * h + swing * wave(0.85, i * double(TAU) / 7 + 0.6 * double(wave(0.3)));
            for (int k = 0; k < 8; ++k) {
                const float u = float(k) / 7;
                c.fill({0, y + (u - 0.5f) * high, w, high / 8 + 1},
                    BARS[i].alpha(0.12f + 0.55f * (1 - 2 * std::fabs(u - 0.5f))));
            }
            c.fill({0, y - 1, w, 2}, WHITE.alpha(0.45f));
        }
    }
    void scroller(std::string_view text, float scale) const {
        const float size = std::floor(std::clamp(0.05f * h * scale, 22.f, 54.f)), step = 0.72f * size,
                    length = float(text.size()) * step;
        const float scrolled_by = part_of(t * 120 / double(length)) * length;
        for (int i = 0; i < int(text.size()); ++i) {
            if (text[size_t(i)] == ' ') continue;
            for (const float start : {w - scrolled_by, w - scrolled_by + length}) {
                const float x = start + float(i) * step;
                if (x < -step || x > w) continue;
                const Vec2 at{x, h - 1.3f * size + 0.5f * size * wave(3.2, double(0.014f * x))};
                write(text.substr(size_t(i), 1), at + Vec2{2, 2}, 1.2f * size, BLACK.alpha(0.7f));
                write(text.substr(size_t(i), 1), at, 1.2f * size,
                    from_hsv({part_of(double(0.0016f * x) + 0.08 * t), 0.45f, 1}));
            }
        }
    }
    void write(std::string_view text, Vec2 at, float size, Color color) const {
        c.text(at, text, {.size = FACE * size, .color = color, .font = demo_font()});
    }

    // ---- Amigo ----

    void amigo() const {
        strips(64, h, [&](float u) {
            return from_hsv(
                {0.62f + 0.16f * wave(0.4, double(3 * u)), 0.58f, 0.24f + 0.12f * wave(0.5, double(6 * u))});
        });
        wire_room();
        const BallPlace ball = ball_place({w, h}, t);
        std::array<Vec2, 20> shadow;
        for (size_t i = 0; i < shadow.size(); ++i) {
            const float angle = TAU * float(i) / float(shadow.size());
            shadow[i] = {
                ball.at.x + ball.side / 2 * (1 + std::cos(angle)), 0.9f * h + 0.1f * ball.side * std::sin(angle)};
        }
        c.polygon(shadow, BLACK.alpha(0.32f), Edge::smooth);
        scroller(AMIGA_GREETZ, 1.25f);
    }
    void wire_room() const {
        const float wall = 0.62f * h;
        const auto wire = [&](Vec2 from, Vec2 to) {
            c.line(
                from, to, {0.62f, 0.42f, 1, 0.5f}, 1.5f, from.x == to.x || from.y == to.y ? Edge::hard : Edge::smooth);
        };
        for (int i = 0; i <= 16; ++i) {
            const float x = w * float(i) / 16;
            wire({x, 0}, {x, wall});
            wire({x, wall}, {w / 2 + (x - w / 2) * 3, h});
        }
        for (int j = 0; j <= 8; ++j) wire({0, wall * float(j) / 8}, {w, wall * float(j) / 8});
        for (int j = 1; j <= 6; ++j) {
            const float y = wall + (h - wall) * float(j * j) / 36;
            wire({0, y}, {w, y});
        }
    }

    // ---- Warez ----

    void warez() const {
        c.fill({0, 0, w, h}, BLACK);
        release_box();
        for (float y = 0; y < h; y += 3) c.fill({0, y, w, 1}, BLACK.alpha(0.28f));
        c.fill({0, 0, w, h}, Color{0.1f, 0.4f, 0.15f}.alpha(0.04f * pulse(30)));
        for (const float y : {0.f, 0.9f * h}) c.fill({0, y, w, 0.1f * h}, BLACK.alpha(0.35f));
        prompt();
    }
    void release_box() const {
        static const Picture title = load_picture("assets/images/nfo_zelvarin.png");
        constexpr Color GREEN{0.42f, 1, 0.52f, 0.85f};
        const float wide = std::min(0.52f * w, 920.f), high = title ? wide * title.size().y / title.size().x : 0;
        float size = std::floor(std::clamp(0.028f * h, 13.f, 22.f));
        size *= std::min(1.f, (w - 16) / text_width(NFO_LINES[0], size));   // smaller if an upright phone is too narrow
        const float line = 1.15f * size, gap = 0.05f * h;
        const float block = std::max(high + 2.5f * gap + float(std::size(NFO_LINES)) * line, h);
        const float left = std::max(8.f, (w - text_width(NFO_LINES[0], size)) / 2);
        for (float top = -part_of(t * 22 / double(block)) * block; top < h; top += block) {
            c.picture(title, {(w - wide) / 2, top, wide, high}, GREEN);
            float y = top + high + gap;
            for (const std::string_view text : NFO_LINES) {
                if (y > 0 && y < h + line) write(text, {left, y}, size, GREEN);
                y += line;
            }
        }
    }
    void prompt() const {
        constexpr std::string_view TEXT = "C:\\WAREZ> zelvarin.exe";
        constexpr Color GREEN{0.55f, 1, 0.65f};
        const float size = std::floor(std::clamp(0.03f * h, 14.f, 24.f));
        // The box scrolls behind this line
        c.fill({0, h - 14 - size, 22 + text_width(TEXT, size) + 0.55f * size, 1.4f * size}, BLACK.alpha(0.75f));
        write(TEXT, {16, h - 14}, size, GREEN);
        if (part_of(t) < 0.5f)
            c.fill({22 + text_width(TEXT, size), h - 14 - 0.85f * size, 0.55f * size, 0.9f * size}, GREEN);
    }
};
constexpr struct {
    std::string_view theme;
    void (Scene::*draw)() const;
} SCENES[] = {
    {"Synthwave", &Scene::sunset}, {"Cracktro", &Scene::cracktro}, {"Amigo", &Scene::amigo}, {"Warez", &Scene::warez}};
}   // namespace

bool draw_demo_scene(const SceneBrush& brush, std::string_view theme) {
    for (const auto& scene : SCENES)
        if (scene.theme == theme) return (Scene{brush}.*scene.draw)(), true;
    return false;
}
