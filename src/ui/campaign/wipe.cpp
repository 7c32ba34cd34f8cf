#include "ui/campaign/wipe.h"
#include "base/clock.h"
#include "base/random.h"
#include "core/audio.h"
#include "platform/system/files.h"
#include "ui/campaign/campaign_kit.h"
#include "ui/kit/fx_shapes.h"

using CampaignKit::INK, CampaignKit::SIGNAL;

static constexpr float CLOSE_S = 0.28f, LOGO_S = 0.25f, LOGO_OFF_S = 0.12f, OPEN_S = 0.34f, SETTLE_MOST = 1;

static float back_out(float part) {
    const float b = part - 1;
    return 1 + 2.70158f * b * b * b + 1.70158f * b * b;
}
static void draw_scaled(Canvas& c, const Picture& picture, Rect room, float scale, float alpha) {
    if (!picture || alpha <= 0) return;
    const Rect at = fitted(picture.size(), room.size(), Fit::inside).moved(room.at());
    const Vec2 middle = room.center(), half = at.size() * (scale / 2);
    c.picture(picture, {middle - half, half * 2}, Color{1, 1, 1, alpha});
}

// ---- The wipe ----

Wipe::Style Wipe::style_of(int episode) { return episode >= 0 && episode < shutters ? Style(episode) : shutters; }
float Wipe::rest_of(float hold) { return LOGO_S + hold + LOGO_OFF_S + OPEN_S; }

Wipe::Wipe(Style style, float hold, Fn covered, Fn open)
    : _style(style), _hold(hold), _covered(std::move(covered)), _open(std::move(open)) {
    set_pointer(Pointer::stop);
    set_modal(true);
    load_soon(CampaignKit::LOGO);
    Audio->play_sfx("spec_whoosh");
    each_frame(this, [this](float seconds) { _step(seconds); });
}

void Wipe::_step(float seconds) {
    const auto done = [&](float length) {
        _t = std::min(length, _t + std::min(seconds, ANIM_STEP));
        redraw();
        if (_t < length) return false;
        _t = 0;
        return true;
    };
    switch (_part) {
        case closing:
            _calm = std::min(_calm, seconds);
            _shut = std::pow((_t + std::min(seconds, ANIM_STEP)) / CLOSE_S, 3.f);
            if (!done(CLOSE_S)) return;
            _shut = 1;
            _part = logo;
            Audio->play_sfx("spec_thud");
            return _covered();
        case logo:
            if (done(LOGO_S)) _part = settling;
            return;
        case settling:   // what was loaded may take some frames to come to rest
            redraw();
            _settled += seconds;
            _steady = seconds <= std::max(1.8f * _calm, 0.02f) ? _steady + 1 : 0;
            if (_settled < _hold || (_steady < 3 && _settled < _hold + SETTLE_MOST)) return;
            _part = logo_off;
            return;
        case logo_off:
            if (!done(LOGO_OFF_S)) return;
            _part = opening;
            return Audio->play_sfx("spec_sweep");
        case opening:
            _shut = std::pow(1 - (_t + std::min(seconds, ANIM_STEP)) / OPEN_S, 3.f);
            if (!done(OPEN_S)) return;
            const Fn open = std::move(_open);
            remove();
            open();
    }
}

void Wipe::draw(Canvas& c) {
    draw_style(c, _style, std::clamp(_shut, 0.f, 1.f), float(now_ms() % 3'600'000) / 1000);
    const Vec2 s = size();
    const float u = _part == logo ? _t / LOGO_S : 1, alpha = _part == logo     ? std::min(1.f, _t / 0.12f)
                                                           : _part == settling ? 1
                                                           : _part == logo_off ? 1 - _t / LOGO_OFF_S
                                                                               : 0;
    draw_scaled(c, load_soon(CampaignKit::LOGO), {0.2f * s.x, 0.36f * s.y, 0.6f * s.x, 0.28f * s.y},
        0.7f + 0.3f * back_out(u), alpha);
}

// ---- Styles: each frame repeats its pattern from the same seed ----

namespace {

struct Surface {
    Canvas& c;
    float w, h, k, t;
    Rect all;
};

void fern(Canvas& c, Vec2 from, float angle, float length, int depth, Random& random, Color color) {
    if (length < 4 || depth < 0) return;
    const Vec2 to = from + at_angle(angle, length);
    c.line(from, to, color, std::max(1.f, 0.9f * float(depth) + 0.6f), Edge::smooth);
    for (int i = 0; i < 3; ++i) {
        const float turn = random.real(0.6f, 1), part = random.real(0.28f, 0.42f);
        fern(c, from + (to - from) * (0.3f + 0.22f * float(i)), angle + (i == 1 ? -turn : turn), length * part,
            depth - 1, random, color.alpha(0.85f * color.a));
    }
}
void draw_frost(const Surface& s) {
    constexpr Color DEEP{0.1f, 0.22f, 0.38f};
    if (s.k >= 0.999f) s.c.fill(s.all, DEEP);
    else if (s.k > 0.04f)
        for (int side = 0; side < 4; ++side) {
            std::vector<Vec2> ice;
            for (int i = 0; i <= 24; ++i) {
                const float u = float(i) / 24, n = float(side),
                            jag = 0.06f * (0.5f + 0.5f * std::sin(37 * u + 2.1f * n))
                                + 0.03f * (0.5f + 0.5f * std::sin(91 * u + n)),
                            d = std::max(0.f, 0.62f * s.k + jag * s.k - 0.02f);
                const Vec2 in[] = {{u * s.w, d * s.h}, {s.w - d * s.w, u * s.h}, {s.w - u * s.w, s.h - d * s.h},
                    {d * s.w, s.h - u * s.h}};
                ice.push_back(in[side]);
            }
            // Closes the shape along the window's edge
            const Vec2 corners[] = {{s.w, 0}, {0, 0}, {0, s.h}, {s.w, s.h}};
            ice.insert(ice.end(), {corners[(4 - side) % 4], corners[(5 - side) % 4]});
            s.c.polygon(ice, DEEP.mix({0.55f, 0.78f, 0.95f}, 0.25f));
        }
    Random random(7);
    for (int i = 0; i < 22; ++i) {
        const float u = random.real(), turn = random.real(-0.6f, 0.6f),
                    length = std::min(s.w, s.h) * random.real(0.35f, 0.6f) * s.k;
        const Vec2 from[] = {{u * s.w, 0}, {s.w, u * s.h}, {u * s.w, s.h}, {0, u * s.h}};
        fern(s.c, from[i % 4], TAU / 4 * float(1 + i % 4) + turn, length, 3, random, {0.92f, 0.97f, 1, 0.75f});
    }
    if (const float glint = wrap(0.6f * s.t, 1.4f); s.k > 0.6f && glint < 1) {
        const float x = s.w * (1.4f * glint - 0.2f);
        s.c.line({x, s.h}, {x + 0.5f * s.h, 0}, {1, 1, 1, 0.12f * s.k}, std::max(8.f, 0.02f * s.w));
    }
}

void draw_bubbles(const Surface& s) {
    constexpr Color WATER{0.03f, 0.16f, 0.3f};
    const float surface = s.h * (1.08f - 1.2f * s.k);
    if (s.k >= 0.999f) s.c.fill(s.all, WATER);
    else if (surface < s.h) {
        std::vector<Vec2> waves;
        for (int i = 0; i <= 32; ++i) {
            const float x = s.w * float(i) / 32;
            waves.push_back({x, surface + 0.025f * s.h * std::sin(0.012f * x + 3 * s.t)});
        }
        std::vector<Vec2> water = waves;
        water.insert(water.end(), {{s.w, s.h}, {0, s.h}});
        s.c.polygon(water, WATER);
        s.c.line(waves, {0.6f, 0.9f, 1, 0.6f}, 4, Edge::smooth);
    }
    const float most = 0.55f * s.all.size().length() * (1 - 0.85f * s.k);
    for (int i = 0; i < 60; ++i) {
        const float n = float(i) / 60, radius = (4 + 18 * n) * (0.4f + 0.6f * s.k) * std::clamp(s.h / 720, 0.6f, 1.6f);
        const Vec2 at = s.all.center() + at_angle(1.5f * TAU * 2 * n + s.t * (2 + 2 * n), most * (0.2f + 0.8f * n));
        ring(s.c, at, radius, {0.8f, 0.97f, 1, 0.25f + 0.55f * s.k}, 2);
        s.c.disc(at - Vec2{0.35f, 0.35f} * radius, 0.18f * radius, {1, 1, 1, 0.5f * s.k});
    }
}

void draw_storm(const Surface& s) {
    s.c.fill(s.all, {0.07f, 0.04f, 0.16f, s.k});
    const auto beat = uint64_t(9 * s.t), hash = beat * 2654435761u % 1000;
    if (s.k <= 0.15f || hash % 3) return;
    const float flash = 0.35f + 0.4f * float(hash % 7) / 6;
    s.c.fill(s.all, {0.9f, 0.88f, 1, 0.55f * flash * s.k});
    Random random(beat);
    for (int i = 0; i < 2; ++i) {
        std::vector<Vec2> bolt{{random.real(0.1f, 0.9f) * s.w, 0}};
        while (bolt.back().y < s.h) {
            const float down = random.real(0.06f, 0.12f) * s.h, aside = random.real(-0.07f, 0.07f) * s.w;
            bolt.push_back(bolt.back() + Vec2{aside, down});
        }
        s.c.line(bolt, {0.75f, 0.6f, 1, 0.6f * flash}, std::max(6.f, 0.014f * s.h), Edge::smooth);
        s.c.line(bolt, {1, 1, 1, flash}, std::max(2.f, 0.004f * s.h), Edge::smooth);
    }
}

void draw_tide(const Surface& s) {
    constexpr Color SEA{0.04f, 0.2f, 0.26f};
    if (s.k <= 0.001f) return;
    if (s.k >= 0.999f) return s.c.fill(s.all, SEA);
    const float front = 1.35f * s.w * s.k - 0.15f * s.w;
    std::vector<Vec2> crest;
    for (int i = 0; i <= 24; ++i) {
        const float y = s.h * float(i) / 24;
        crest.push_back({front - 0.18f * (s.h - y) + 0.012f * s.w * std::sin(0.02f * y + 4 * s.t), y});
    }
    std::vector<Vec2> sea = crest;
    sea.insert(sea.end(), {{0, s.h}, {0, 0}});
    s.c.polygon(sea, SEA);
    for (int i = 0; i < 6; ++i) {
        const float y = s.h * (0.15f + 0.14f * float(i)),
                    x = wrap(0.2f * s.w * s.t + 0.31f * s.w * float(i), std::max(1.f, front)),
                    end = std::min(front - 10, x + 0.12f * s.w);
        if (end > x) s.c.line({x, y}, {end, y}, {0.3f, 0.6f, 0.65f, 0.35f}, 3);
    }
    s.c.line(crest, {0.45f, 0.85f, 0.85f, 0.85f}, std::max(6.f, 0.008f * s.w), Edge::smooth);
    Random random(11);
    for (int i = 0; i < 70; ++i) {
        const float u = random.real(), radius = (4 + 10 * random.real()) * (1.4f - u),
                    x = random.real(-2 * radius, 0.8f * radius), y = random.real(-radius, radius),
                    alpha = 0.55f + 0.3f * random.real();
        s.c.disc(crest[size_t(24 * u)] + Vec2{x, y}, radius, {0.9f, 1, 1, alpha});
    }
}

void draw_eclipse(const Surface& s) {
    constexpr Color NIGHT{0.04f, 0.02f, 0.08f};
    if (s.k <= 0.001f) return;
    if (s.k >= 0.999f) return s.c.fill(s.all, NIGHT);
    const float radius = 0.62f * s.all.size().length() * (1 - std::pow(1 - s.k, 1 / 0.6f));
    const Vec2 at{-0.1f * s.w + 0.6f * s.w * (1 - (1 - s.k) * (1 - s.k)), s.h / 2};
    for (int i = 0; i < 6; ++i)
        ring(s.c, at, radius + (6 + 9 * float(i)) * (1 + 0.08f * std::sin(7 * s.t + float(i))),
            {0.75f, 0.45f, 1, 0.55f - 0.08f * float(i)}, 6);
    s.c.disc(at, radius, NIGHT);
    ring(s.c, at, radius, {1, 0.85f, 1, 0.85f}, 3);
}

void draw_shutters(const Surface& s) {
    constexpr Color PANEL{0.05f, 0.07f, 0.17f};
    const float slant = 0.18f * s.h, wide = 0.5f * s.w + slant, x = -wide + wide * s.k, right = s.w - wide * s.k;
    const Vec2 one[] = {{x, 0}, {x + wide, 0}, {x + wide - slant, s.h}, {x, s.h}},
               two[] = {{right + slant, 0}, {right + wide, 0}, {right + wide, s.h}, {right, s.h}};
    s.c.polygon(one, PANEL);
    s.c.polygon(two, PANEL);
    for (float y = 0; y < s.h; y += 14) {
        s.c.line({std::max(0.f, x), y}, {x + wide - slant * y / s.h, y}, {1, 1, 1, 0.025f}, 2);
        s.c.line({right + slant * (1 - y / s.h), y}, {std::min(s.w, right + wide), y}, {1, 1, 1, 0.025f}, 2);
    }
    for (const auto& [top, foot, in] : {std::tuple{one[1], one[2], -10.f}, {two[0], two[3], 10.f}}) {
        s.c.line(top + Vec2{in, 0}, foot + Vec2{in, 0}, SIGNAL, 10, Edge::smooth);
        s.c.line(top, foot, INK, 4, Edge::smooth);
    }
}

}

void Wipe::draw_style(Canvas& c, Style style, float shut, float seconds) {
    static constexpr void (*STYLES[])(const Surface&) = {
        draw_frost, draw_bubbles, draw_storm, draw_tide, draw_eclipse, draw_shutters};
    STYLES[style]({c, c.size().x, c.size().y, shut, seconds, {{}, c.size()}});
}

// ---- The count ----

static constexpr float COME_S = 0.22f, STAY_S = 0.42f, GO_STAYS_S = 0.55f, LEAVE_S = 0.14f;

GoCount::GoCount(Fn go) : _go(std::move(go)) {
    set_pointer(Pointer::ignore);
    for (const char* name : {"count_3", "count_2", "count_1", "count_go"})
        if (const std::string path = CampaignKit::picture_path(name) + ".png"; file_exists(path))
            _pictures.push_back(load_soon(path));
    each_frame(this, [this](float seconds) { _step(seconds); });
    _begin();
}
void GoCount::_begin() {
    if (_at >= _pictures.size()) {
        remove();
        return std::exchange(_go, [] {})();   // nothing to show: the mission begins at once
    }
    Audio->play_sfx(_is_go() ? "ep_boom" : "spec_thud");
    if (_is_go()) std::exchange(_go, [] {})();
}
void GoCount::_step(float seconds) {
    _age += seconds;
    redraw();
    if (_age < COME_S + (_is_go() ? GO_STAYS_S : STAY_S) + LEAVE_S) return;
    _age = 0;
    ++_at;
    if (_at < _pictures.size()) _begin();
    else remove();
}
void GoCount::draw(Canvas& c) {
    if (_at >= _pictures.size()) return;
    const Vec2 s = size();
    const float leaves = COME_S + (_is_go() ? GO_STAYS_S : STAY_S),
                going = std::clamp((_age - leaves) / LEAVE_S, 0.f, 1.f), half = _is_go() ? 0.15f : 0.21f;
    const float scale = _age < leaves ? 2.2f - 1.2f * back_out(std::min(1.f, _age / COME_S))
                                      : 1 + ((_is_go() ? 1.5f : 0.55f) - 1) * going;
    draw_scaled(c, _pictures[_at], {0.07f * s.x, (0.5f - half) * s.y, 0.86f * s.x, 2 * half * s.y}, scale,
        std::min(1.f, _age / 0.08f) * (1 - going));
}
