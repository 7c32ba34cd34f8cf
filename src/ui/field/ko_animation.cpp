// The animations of the finishers. make() takes all random numbers, so a picture depends only on the state and its
// time.
#include "base/clock.h"
#include "base/random.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "net/protocol_field.h"
#include "ui/field/ko_finisher.h"
#include "ui/kit/fx_shapes.h"
#include <algorithm>

namespace {
constexpr int W = Protocol::FIELD_WIDTH, H = Protocol::FIELD_HEIGHT;
constexpr Color WHITE, CONCRETE{0.55f, 0.58f, 0.64f};

// A block that leaves the field. Lengths are measured in cells from the field's corner, speeds in cells per second.
struct Particle {
    Vec2 at;   // top left corner of the block's cell
    Color color;
    float delay = 0;   // seconds until it moves

    Vec2 speed{};   // shatter
    float spin = 0;
    float hot = 0;                              // meltdown
    float distance = 0, angle = 0, swirl = 0;   // blackhole; as seen from the middle of the field
    struct Quarter {
        Vec2 off, speed;
        float phase;
        bool cyan;
    };
    std::array<Quarter, 4> quarters{};   // pixel
    struct Strip {
        Vec2 speed;
        float phase;
        Color color;
    };
    std::array<Strip, 2> strips{};   // confetti

    Vec2 middle() const { return at + Vec2{0.5f, 0.5f}; }
};
}   // namespace

struct KoFinisher::Animation {
    std::string style;
    float t = 0;
    std::vector<Particle> parts;
    std::string by;
    Color accent;
    Vec2 impact;   // in cells, as the cracks are
    std::array<std::array<Vec2, 5>, 7> cracks;
};

namespace {
Particle make_particle(std::string_view style, Vec2 at, Color color, Vec2 impact, Random& random) {
    Particle p{.at = at, .color = color};
    if (style == "shatter") {
        const Vec2 way = p.middle() - impact;
        const float distance = std::max(0.5f, way.length());
        p.delay = 0.012f * distance;
        p.speed = way * (random.real(5, 11) / distance) + Vec2{random.real(-1.5f, 1.5f), -random.real(3, 8)};
        p.spin = random.real(-9, 9);
    } else if (style == "meltdown") {
        p.delay = random.real(0, 0.3f) + 0.25f * std::fabs(std::sin(1.7f * at.x));
        p.hot = random.real();
    } else if (style == "blackhole") {
        const Vec2 from_middle = p.middle() - Vec2{W / 2, H / 2};
        p.distance = from_middle.length();
        p.angle = std::atan2(from_middle.y, from_middle.x);
        p.swirl = random.real(2.6f, 4.2f);
        p.delay = 0.12f * (1 - std::clamp(p.distance / 12, 0.f, 1.f)) + random.real(0, 0.1f);
    } else if (style == "pixel") {
        p.delay = 0.03f * at.y + random.real(0, 0.14f);
        for (int k = 0; k < 4; ++k)
            p.quarters[size_t(k)] = {.off = {0.5f * float(k % 2), 0.5f * float(k / 2)},
                .speed = {random.real(-1.6f, 1.6f), -random.real(2, 6)},
                .phase = random.real(0, TAU),
                .cyan = random.range(0, 1) == 1};
    } else if (style == "confetti") {
        p.delay = random.real(0, 0.12f);
        for (auto& strip : p.strips)
            strip = {
                {random.real(-8, 8), -random.real(9, 18)}, random.real(0, TAU), from_hsv({random.real(), 0.75f, 1})};
    }
    return p;
}
// The point from + way, or where this way leaves the field: other fields may lie next to it
Vec2 within_field(Vec2 from, Vec2 way) {
    float part = 1;
    if (way.x != 0) part = std::min(part, ((way.x > 0 ? W : 0) - from.x) / way.x);
    if (way.y != 0) part = std::min(part, ((way.y > 0 ? H : 0) - from.y) / way.y);
    return from + way * std::max(0.f, part);
}
}   // namespace

KoFinisher::State KoFinisher::make(
    std::string_view style, std::span<const uint8_t> field, std::string_view by_name, Color accent) {
    Random random(std::hash<std::string_view>()(by_name) ^ uint64_t(now_us()));
    auto state = std::make_shared<Animation>();
    state->style = style;
    state->by = by_name;
    state->accent = accent;
    state->impact = {random.real(2, 10), random.real(0.45f * H, 0.9f * H)};
    auto add = [&](Vec2 at, Color color) {
        state->parts.push_back(make_particle(style, at, color, state->impact, random));
    };
    for (int i = 0; i < std::min(int(field.size()), W * H); ++i)
        if (const int value = field[size_t(i)])
            add({float(i % W), float(i / W)}, value == Protocol::CONCRETE ? CONCRETE : Palette->block_color(value));
    if (state->parts.size() < 12)   // an almost empty field gets extra blocks that can break
        for (int i = 0; i < 18; ++i)
            add({random.real(0, W - 1), random.real(H - 4, H - 1)}, accent.lighter(0.3f).alpha(1));
    for (auto& crack : state->cracks) {
        float angle = random.real(0, TAU);
        crack[0] = state->impact;
        for (size_t i = 1; i < crack.size(); ++i) {
            angle += random.real(-0.6f, 0.6f);
            crack[i] = within_field(crack[i - 1], at_angle(angle, random.real(1.5f, 3.5f)));
        }
    }
    return state;
}
bool KoFinisher::step(State& state, float seconds) { return state && (state->t += seconds) < DUR; }

namespace {
struct Show {   // one moment of a finisher on the screen
    Canvas& c;
    const KoFinisher::Animation& a;
    const Vec2 o;
    const float cell;
    const float t = a.t, u = std::clamp(t / KoFinisher::DUR, 0.f, 1.f);
    const Rect field{o, Vec2{W, H} * cell};

    Vec2 at(Vec2 cells) const { return o + cells * cell; }
    void square(Vec2 center, float half, Color color) const {
        c.fill({center.x - half, center.y - half, 2 * half, 2 * half}, color);
    }
    void resting(const Particle& p) const { loose_block(c, at(p.middle()), 0.45f * cell, 0, p.color); }

    void shatter() const {
        for (const Particle& p : a.parts) {
            const float tt = t - p.delay, fade = 1 - std::clamp((tt - 0.7f) / 0.7f, 0.f, 1.f);
            if (tt <= 0) resting(p);
            if (tt <= 0 || fade <= 0) continue;
            const Vec2 center = at(p.middle() + p.speed * tt + Vec2{0, 17 * tt * tt});
            const float half = 0.46f * (1 - 0.35f * std::clamp(tt / 1.2f, 0.f, 1.f)) * cell;
            loose_block(c, center, half, p.spin * tt, p.color.lighter(0.15f * (1 - fade)).alpha(fade));
            c.line(center - Vec2{half, half} * 0.6f, center + Vec2{0.2f, -0.6f} * half, WHITE.alpha(0.5f * fade), 1,
                Edge::smooth);
        }
        if (t >= 0.35f) return;
        for (const auto& crack : a.cracks) {
            Vec2 points[5];
            std::transform(crack.begin(), crack.end(), points, [&](Vec2 p) { return at(p); });
            c.line(points, WHITE.alpha(0.9f * (1 - t / 0.35f)), std::max(1.f, 0.08f * cell), Edge::smooth);
        }
    }
    void meltdown() const {
        static constexpr Color HOT{1, 0.45f, 0.1f};
        if (const float pool = std::clamp(t / 0.7f, 0.f, 1.f) * (1 - u); pool > 0) {
            const float height = (0.6f + 1.2f * std::clamp(t, 0.f, 1.f)) * cell;
            c.fill({o.x, field.bottom() - height, field.w, height}, HOT.alpha(0.45f * pool));
            c.fill({o.x, field.bottom() - height, field.w, std::max(1.f, 0.12f * cell)},
                Color{1, 0.9f, 0.5f, 0.8f * pool});
        }
        for (const Particle& p : a.parts) {
            const float tt = t - p.delay, fade = 1 - std::clamp((tt - 0.75f) / 0.6f, 0.f, 1.f);
            if (tt <= 0) resting(p);
            if (tt <= 0 || fade <= 0) continue;
            const float wide = 0.9f * cell * (1 - std::min(0.55f * tt, 0.55f)),
                        heat = std::clamp(1.6f * tt + 0.3f * p.hot, 0.f, 1.f);
            const Vec2 corner = at(p.at);
            const float left = corner.x + (cell - wide) / 2, top = corner.y + 7 * tt * tt * cell,
                        floor = field.bottom() - wide / 2;
            if (top >= floor) continue;
            const float height = std::min(cell * (0.9f + std::min(3.2f * tt, 3.f)), floor - top);
            auto glow = [&](float heat) { return p.color.mix(HOT, heat).lighter(0.2f * heat).alpha(fade); };
            // A drop is hotter than the block from which it hangs
            const Color above = glow(heat * heat), below = glow(std::min(1.f, 2 * heat));
            const Vec2 body[] = {{left, top}, {left + wide, top}, {left + wide, top + height}, {left, top + height}};
            c.disc({left + wide / 2, top + height}, wide / 2, below);
            c.polygon(body, std::array{above, above, below, below});
            const Color core{1, 0.95f, 0.6f, 0.5f * fade * heat}, rim = core.alpha(0);
            const float middle = left + wide / 2, bottom = top + height;
            for (const float side : {left, left + wide}) {
                const Vec2 corners[] = {{side, top}, {middle, top}, {middle, bottom}, {side, bottom}};
                c.polygon(corners, std::array{rim, core, core, rim});
            }
        }
    }
    void blackhole() const {
        static constexpr Color PURPLE{0.66f, 0.35f, 1};
        const Vec2 center = field.center();
        const float shrink = std::clamp((u - 0.78f) / 0.12f, 0.f, 1.f),
                    radius = (0.3f + 2.6f * std::clamp(t / 0.4f, 0.f, 1.f)) * (1 - shrink) * cell;
        const bool open = radius > 0.5f;
        if (open)
            for (int k = 0; k < 4; ++k) {
                std::vector<TrailPoint> halo;
                for (const Vec2 p : arc(center, radius * (1.15f + 0.18f * float(k)), 0, TAU, 48))
                    halo.push_back({p, std::max(2.f, 0.3f * cell), PURPLE.alpha(0.35f / float(k + 1))});
                glowing_trail(c, halo);
            }
        for (const Particle& p : a.parts) {
            const float q = std::clamp((t - p.delay) / 1.25f, 0.f, 1.f), k = q * q;
            const float fade = 1 - std::clamp((k - 0.86f) / 0.14f, 0.f, 1.f);
            if (fade <= 0) continue;
            const float distance = p.distance * (1 - k), angle = p.angle + p.swirl * k * (1 + 2.5f / (distance + 0.6f));
            const float size = p.distance > 0.01f ? 0.12f + 0.88f * distance / p.distance : 0.2f;
            const Color pale = p.color.mix({0.9f, 0.8f, 1}, 0.7f * k).alpha(fade);
            loose_block(c, center + at_angle(angle, distance * cell), 0.45f * cell * size, (angle - p.angle) / 2, pale);
        }
        if (open) {
            c.disc(center, radius, {0, 0, 0});
            ring(c, center, radius, {1, 0.85f, 1, 0.9f}, std::max(1.5f, 0.12f * cell));
        }
        if (shrink > 0 && shrink < 1)
            ring(c, center, ((1 - shrink) * 2 + shrink * 9) * cell, WHITE.alpha(0.8f * (1 - shrink)),
                std::max(2.f, 0.35f * cell));
    }
    void pixel() const {
        static constexpr Color CYAN{0.18f, 1, 1}, MAGENTA{1, 0.2f, 0.75f};
        for (const Particle& p : a.parts) {
            const float tt = t - p.delay, fade = 1 - std::clamp(tt / 0.9f, 0.f, 1.f);
            if (fade <= 0) continue;
            for (const auto& quarter : p.quarters) {
                const Vec2 corner = at(p.at + quarter.off);
                if (tt <= 0) {
                    c.fill({corner + Vec2{0.02f, 0.02f} * cell, Vec2{0.46f, 0.46f} * cell}, p.color);
                    continue;
                }
                const float jitter = tt < 0.3f ? 0.12f * std::sin(40 * tt + quarter.phase) : 0;
                const float side = 0.46f * (1 - 0.7f * std::clamp(tt / 0.8f, 0.f, 1.f)) * cell;
                const Color color =
                    p.color.mix(quarter.cyan ? CYAN : MAGENTA, std::clamp(2 * tt, 0.f, 1.f)).alpha(fade);
                c.fill({corner + (quarter.speed * tt + Vec2{jitter, 0}) * cell, {side, side}}, color);
            }
        }
        if (const float part = t / 1.1f; part < 1) {
            const float y = o.y + part * field.h;
            c.fill({o.x, y - 0.7f * cell, field.w, 0.55f * cell}, {0.3f, 0.9f, 1, 0.12f});
            c.fill({o.x, y - 0.15f * cell, field.w, 0.3f * cell}, {0.6f, 1, 1, 0.7f});
        }
    }
    void confetti() const {
        for (const Particle& p : a.parts) {
            const float tt = t - p.delay, fade = 1 - std::clamp((tt - 1.1f) / 0.5f, 0.f, 1.f);
            if (tt <= 0) {
                resting(p);
                continue;
            }
            if (tt < 0.08f) square(at(p.middle()), 0.5f * cell, WHITE.alpha(1 - tt / 0.08f));
            for (const auto& strip : p.strips) {
                const Vec2 center =
                    at(p.middle() + strip.speed * tt + Vec2{0.45f * std::sin(9 * tt + strip.phase), 13 * tt * tt});
                const float facing = std::cos(8 * tt + strip.phase);   // below 0: the strip shows its darker back
                const Vec2 size{0.55f * std::fabs(facing) * cell + 1, 0.28f * cell};
                c.fill({center - size * 0.5f, size}, strip.color.darker(facing < 0 ? 0.25f : 0).alpha(fade));
            }
        }
    }

    void tag() const {
        if (t < 0.25f) return;
        const float pop = std::clamp((t - 0.25f) / 0.18f, 0.f, 1.f),
                    scale = 0.6f + 0.4f * pop + 0.12f * std::sin(pop * TAU / 2);
        const float fade = 1 - std::clamp((u - 0.86f) / 0.14f, 0.f, 1.f);
        auto write = [&](float baseline, const std::string& text, const Font& font, float size, float outline,
                         Color color) {
            const Color dark{0, 0, 0, 0.85f * color.a};
            c.text({field.center().x, baseline}, text,
                {.size = size, .color = color, .font = font, .outline = outline, .outline_color = dark}, Align::center);
        };
        const float size = std::floor(std::clamp(3 * cell * scale, 12.f, 120.f)),
                    baseline = o.y + 0.42f * field.h + 0.35f * size;
        write(baseline, "K.O.", I18n->display_font(), size, std::max(3.f, std::floor(size / 7)),
            a.accent.lighter(0.25f).alpha(fade));
        const float small = std::floor(std::clamp(0.85f * cell, 9.f, 30.f));
        if (!a.by.empty())
            write(baseline + 1.5f * small, KoFinisher::tr_by(a.by), I18n->ui_font(), small, 4, WHITE.alpha(fade * pop));
    }
};
constexpr struct {
    std::string_view id;
    void (Show::*draw)() const;
} STYLES[] = {{"shatter", &Show::shatter}, {"meltdown", &Show::meltdown}, {"blackhole", &Show::blackhole},
    {"pixel", &Show::pixel}, {"confetti", &Show::confetti}};
}   // namespace

void KoFinisher::draw(Canvas& canvas, const State& state, Vec2 corner, float cell) {
    if (!state || cell <= 0) return;
    const Show show{canvas, *state, corner, cell};
    // Hides the field, which comes back at the end
    canvas.fill(show.field, {0.02f, 0.01f, 0.05f, show.u < 0.8f ? 1 : 1 - (show.u - 0.8f) / 0.2f});
    for (const auto& [id, draw] : STYLES)
        if (id == state->style) (show.*draw)();
    if (show.t < 0.12f) canvas.fill(show.field, WHITE.alpha(0.5f * (1 - show.t / 0.12f)));
    show.tag();
}
