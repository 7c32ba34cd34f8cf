// The painting, its weather, and the enemies' sonar and lamps. Each flake and drop has a number; the number and the
// time say where it is, so nothing is kept from frame to frame.
#include "base/random.h"
#include "ui/campaign/scene_colors.h"
#include "ui/campaign/scene_view.h"
#include "ui/kit/fx_shapes.h"

static float scattered(int i, float by) { return wrap(by * float(i), 1); }   // evenly, but without a pattern

void SceneView::_draw_stage(Canvas& c) const {
    if (!_painting) return c.fill(_stage, {0.1f, 0.12f, 0.2f});
    c.picture(_painting.part(_region()), _stage.grown(1));
    const float shade = 0.22f * _stage.h;
    const Color dark{0, 0, 0, 0.4f}, corners[] = {dark, dark, dark.alpha(0), dark.alpha(0)};
    const Vec2 top[] = {
        _stage.at(), {_stage.right(), _stage.y}, {_stage.right(), _stage.y + shade}, {_stage.x, _stage.y + shade}};
    c.polygon(top, corners);
}

// ---- Weather ----

namespace {

enum class Weather { none, snow, dust, water, rain, storm_inside, sea, night, dawn };

Weather weather_of(std::string_view stage) {
    static constexpr std::pair<std::string_view, Weather> ALL[] = {
        {"perimeter", Weather::snow},
        {"lake", Weather::snow},
        {"hangar", Weather::dust},
        {"icecave", Weather::water},
        {"moonpool", Weather::water},
        {"sublab", Weather::water},
        {"storm", Weather::rain},
        {"flightdeck", Weather::rain},
        {"bridge", Weather::storm_inside},
        {"harbor", Weather::sea},
        {"hull", Weather::night},
        {"foredeck", Weather::dawn},
        {"gate", Weather::rain},
        {"courtyard", Weather::night},
        {"summit", Weather::storm_inside},
    };
    for (const auto& [name, weather] : ALL)
        if (name == stage) return weather;
    return Weather::none;
}

struct Flakes {   // lengths in parts of the stage's width and height, speeds a second
    int count;
    Vec2 speed, vary, sway;
    float pace, radius, grow;
    Color color;
    float vary_alpha = 0, top = 0, band = 1;
};
constexpr Flakes SNOW{70, {0.1f, 0.16f}, {0.05f, 0.08f}, {0.01f, 0}, 1.7f, 0.004f, 0.004f, {1, 1, 1, 0.55f}, 0.3f};
constexpr Flakes DUST{26, {0.012f, -0.01f}, {}, {0, 0.02f}, 0.7f, 0.003f, 0, {1, 0.93f, 0.8f, 0.22f}};
constexpr Flakes SPECKS{40, {0, 0.025f}, {}, {0.01f, 0}, 0.5f, 0.0025f, 0, {0.8f, 0.95f, 1, 0.35f}};
constexpr Flakes SPRAY{30, {-0.5f, 0}, {-0.3f, 0}, {}, 1, 0.003f, 0, {1, 1, 1, 0.35f}, 0, 0.7f, 0.28f};

struct Air {   // what the weather is drawn into
    Canvas& c;
    Rect stage;
    float t;
    // Parts of the stage
    Vec2 at(float x, float y) const { return {stage.x + x * stage.w, stage.y + y * stage.h}; }
};

void draw_flakes(const Air& air, const Flakes& f) {
    for (int i = 0; i < f.count; ++i) {
        const float x = scattered(i, 0.6180339f) + air.t * (f.speed.x + f.vary.x * scattered(i, 0.37f))
                      + f.sway.x * std::sin(f.pace * air.t + float(i));
        const float y = scattered(i, 0.381966f) * f.band + air.t * (f.speed.y + f.vary.y * scattered(i, 0.53f))
                      + f.sway.y * std::sin(f.pace * air.t + float(i));
        const float radius = std::max(1.f, (f.radius + f.grow * scattered(i, 0.71f)) * air.stage.h);
        air.c.disc(air.at(wrap(x, 1), f.top + wrap(y, f.band)), radius,
            f.color.alpha(f.color.a + f.vary_alpha * scattered(i, 0.29f)));
    }
}
// wraps: after how many widths of the stage
struct Mist {
    int count;
    float speed, wraps, y, spread, alpha;
};
void draw_mist(const Air& air, const Mist& m) {
    for (int i = 0; i < m.count; ++i) {
        const float x = wrap(0.31f * float(i) + air.t * m.speed * (1 + 0.3f * float(i)), m.wraps) - 0.15f;
        soft_ellipse(air.c, air.at(x, m.y + m.spread * float(i % 3)), {0.34f * air.stage.w, 0.06f * air.stage.h},
            {0.85f, 0.92f, 1, m.alpha});
    }
}

void draw_bubbles(const Air& air) {   // four columns
    for (int i = 0; i < 36; ++i) {
        const float column = float(i / 9),
                    phase = wrap(air.t * (0.22f + 0.04f * column) + float(i % 9) / 9 + 0.17f * column, 1);
        const float x = 0.12f + 0.25f * column + 0.05f * std::sin(2.3f * column)
                      + std::sin(3 * air.t + 1.3f * float(i) + column) * 0.012f;
        ring(air.c, air.at(x, 1 - phase), std::max(1.5f, (0.006f + 0.012f * phase) * air.stage.h),
            {0.8f, 0.97f, 1, 0.55f * (1 - 0.6f * phase)}, 1.2f);
    }
}
void draw_ripples(const Air& air) {   // the light under water
    for (int k = 0; k < 5; ++k) {
        std::array<Vec2, 17> light;
        for (size_t i = 0; i < light.size(); ++i) {
            const float x = float(i) / 16;
            light[i] = air.at(
                x, 0.08f + 0.09f * float(k)
                       + std::sin(0.035f * x * air.stage.w + air.t * (1.1f + 0.2f * float(k)) + float(k)) * 0.018f);
        }
        air.c.line(light, {0.7f, 0.97f, 1, 0.07f}, std::max(1.5f, 0.008f * air.stage.h));
    }
}

void draw_rain(const Air& air, float flash) {
    const float w = air.stage.w, h = air.stage.h, length = 0.05f * h;
    for (int i = 0; i < 80; ++i) {
        const float x = wrap(scattered(i, 0.6180339f) * w + air.t * 0.35f * w, w + length),
                    y = wrap(scattered(i, 0.381966f) * h + air.t * (1.6f + 0.4f * scattered(i, 0.41f)) * h, h);
        const Vec2 from = air.stage.at() + Vec2{x - 0.3f * length, y};
        air.c.line(from, from + Vec2{0.3f * length, length}, {0.75f, 0.87f, 1, 0.32f + 0.3f * flash}, 1.2f);
    }
}

void draw_glints(const Air& air) {   // on the sea
    for (int i = 0; i < 24; ++i) {
        const Vec2 glint =
            air.at(wrap(scattered(i, 0.6180339f) - 0.05f * air.t, 1), 0.42f + 0.22f * scattered(i, 0.381966f));
        air.c.line(glint, glint + Vec2{0.02f * air.stage.h, 0},
            {1, 1, 1, 0.35f * (0.5f + 0.5f * std::sin(4 * air.t + 2.1f * float(i)))}, 1.5f);
    }
}
void draw_gulls(const Air& air) {
    for (int i = 0; i < 3; ++i) {
        const float n = float(i), span = (0.022f - 0.004f * n) * air.stage.h,
                    flap = std::sin(air.t * (6 + n)) * 0.012f * air.stage.h;
        const Vec2 p = air.at(wrap(0.37f * n + air.t * (0.04f + 0.015f * n), 1.2f) - 0.1f,
            0.1f + 0.07f * n + 0.02f * std::sin(0.8f * air.t + n));
        const Vec2 wings[] = {p + Vec2{-span, -flap}, p + Vec2{-span / 2, -0.4f * span}, p,
            p + Vec2{span / 2, -0.4f * span}, p + Vec2{span, -flap}};
        air.c.line(wings, {0.1f, 0.1f, 0.15f, 0.75f}, 2, Edge::smooth);
    }
}

void draw_turning_lamp(const Air& air) {
    const float h = air.stage.h, angle = 0.62f * TAU / 2 + 0.38f * std::sin(0.45f * air.t);
    const Vec2 lamp = air.at(0.94f, 0.04f);
    for (const auto& [half, alpha] : {std::pair{0.11f, 0.1f}, {0.044f, 0.08f}}) {
        const Vec2 cone[] = {lamp, lamp + at_angle(angle - half, 1.4f * h), lamp + at_angle(angle + half, 1.4f * h)};
        const Color light{1, 0.97f, 0.8f, 2 * alpha}, colors[] = {light, light.alpha(0), light.alpha(0)};
        air.c.polygon(cone, colors);
    }
    air.c.disc(lamp, 0.018f * h, {1, 0.98f, 0.85f, 0.9f});
}

void draw_sunrise(const Air& air) {
    for (int k = 0; k < 5; ++k)
        air.c.disc(air.at(0.16f, 0.3f), (0.06f + 0.07f * float(k)) * air.stage.h, {1, 0.7f, 0.35f, 0.05f});
}
void draw_breaker(const Air& air) {   // now and then, at the ship's bow
    const float part = wrap(air.t, 3.2f) / 3.2f / 0.4f, h = air.stage.h;
    for (int i = 0; i < 14 && part < 1; ++i) {
        const Vec2 fly = at_angle(
            -TAU / 2 * (0.55f + 0.35f * scattered(i, 0.618f)), (0.25f + 0.2f * scattered(i, 0.37f)) * h * part);
        air.c.disc(air.at(0.96f, 0.92f) + fly + Vec2{0, 0.5f * h * part * part}, std::max(1.5f, 0.008f * h),
            {1, 1, 1, 0.6f * (1 - part)});
    }
}

}

float SceneView::_flash() const {
    const float age = _s.age(_s.struck);
    return age < 0 || age > 0.5f ? 0
         : age < 0.07f           ? 1
         : age < 0.13f           ? 0.25f
         : age < 0.2f            ? 0.75f
                                 : 0.75f * (0.5f - age) / 0.3f;
}
void SceneView::_draw_lightning(Canvas& c) const {
    const float flash = _flash();
    if (flash <= 0) return;
    c.fill(_stage, {0.8f, 0.88f, 1, 0.32f * flash});
    Random random(_s.bolt_seed);
    std::vector<Vec2> bolt{{random.real(0.25f, 0.85f), 0}};
    while (bolt.back().y < 0.42f)
        bolt.push_back(bolt.back() + Vec2{random.real(-0.06f, 0.06f), random.real(0.05f, 0.09f)});
    for (Vec2& p : bolt) p = _stage.at() + Vec2{p.x * _stage.w, p.y * _stage.h};
    c.line(bolt, {0.7f, 0.5f, 1, 0.5f * flash}, std::max(4.f, 0.02f * _stage.h), Edge::smooth);
    c.line(bolt, Color{1, 1, 1, flash}, std::max(1.5f, 0.006f * _stage.h), Edge::smooth);
}

void SceneView::_draw_weather_behind(Canvas& c) const {
    const Air air{c, _stage, _t};
    switch (weather_of(_s.mission["stage"].text())) {
        case Weather::snow:
            return draw_mist(air, {4, 0.02f, 1.3f, (_ground() - _stage.y) / _stage.h + 0.02f, 0, 0.12f});
        case Weather::water: return draw_ripples(air);
        case Weather::rain:
        case Weather::storm_inside: return _draw_lightning(c);
        case Weather::sea: draw_glints(air); return draw_gulls(air);
        case Weather::night: return draw_turning_lamp(air);
        case Weather::dawn: return draw_sunrise(air);
        case Weather::dust:
        case Weather::none: return;
    }
}
void SceneView::_draw_weather_before(Canvas& c) const {
    const Air air{c, _stage, _t};
    switch (weather_of(_s.mission["stage"].text())) {
        case Weather::snow: return draw_flakes(air, SNOW);
        case Weather::dust: return draw_flakes(air, DUST);
        case Weather::water: draw_flakes(air, SPECKS); return draw_bubbles(air);
        case Weather::rain: return draw_rain(air, _flash());
        case Weather::sea: return draw_flakes(air, SPRAY);
        case Weather::night: return draw_mist(air, {5, 0.025f, 1.4f, 0.7f, 0.05f, 0.1f});
        case Weather::dawn: return draw_breaker(air);
        case Weather::storm_inside:
        case Weather::none: return;
    }
}

// ---- Stealth ----

using namespace SceneColors;

void SceneView::_draw_heard(Canvas& c) const {
    if (const float left = 1 - _s.age(_s.heard) / 0.5f; left > 0 && left <= 1)
        c.fill(_stage, {1, 0.15f, 0.2f, 0.25f * left});
}
void SceneView::_draw_sonar(Canvas& c) const {
    if (_s.kind != "stealth") return;
    const Vec2 source{_stage.right() - 6, _stage.y + 0.55f * _stage.h};
    const float blink = 0.5f + 0.5f * std::sin(_t * (_ping_comes() || _pings() ? 22 : 3));
    if (_pings()) {
        c.fill(_stage, SONAR.alpha(0.06f + 0.04f * blink));
        for (int i = 0; i < 3; ++i) {
            const float part = wrap(_s.age(_s.pinged) / std::max(0.3f, _s.ping_seconds) + float(i) / 3, 1);
            c.line(arc(source, part * 1.15f * _stage.w, 0.31f * TAU, 0.69f * TAU, 49), SONAR.alpha(0.55f * (1 - part)),
                3, Edge::smooth);
        }
    }
    c.disc(source, 7, SONAR.alpha(0.35f + 0.55f * blink));
    c.line(arc(source, 12, TAU / 4, 3 * TAU / 4), SONAR.alpha(0.6f), 2, Edge::smooth);
    _draw_heard(c);
}
void SceneView::_draw_lamps(Canvas& c) const {
    const bool on = _pings();
    const float alpha = on            ? 0.2f + 0.06f * std::sin(9 * _t)
                      : _ping_comes() ? 0.06f + 0.1f * std::fabs(std::sin(26 * _t))
                                      : 0.07f;
    for (int i = 0; i < 2; ++i) {
        const Vec2 lamp = _lamp(i);
        const Vec2 aim{
            _stage.x + (0.45f + 0.35f * std::sin(_t * (on ? 1.7f : 0.6f) + 2.1f * float(i))) * _stage.w, _ground()};
        const Vec2 way = aim - lamp, end = lamp + way * 1.05f,
                   side = Vec2{-way.y, way.x} * (1 / std::max(1.f, way.length()));
        const float spread = way.length() * 1.05f * (on ? 0.16f : 0.1f);
        const Vec2 beam[] = {lamp - side * 3, lamp + side * 3, end + side * spread, end - side * spread};
        c.polygon(beam, LAMP.alpha(alpha));
        soft_ellipse(c, end, {1.3f * spread, 0.4f * spread}, LAMP.alpha(1.6f * alpha));
        c.disc(lamp, 6, LAMP.alpha(std::min(1.f, 0.5f + 1.2f * alpha)));
    }
    if (on) c.fill(_stage, LAMP.alpha(0.05f));
    _draw_heard(c);
}
