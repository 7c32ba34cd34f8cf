#include "ui/kit/scenes/audio_viz.h"
#include "base/counters.h"
#include "core/audio.h"
#include "core/cosmetics.h"
#include "core/effects.h"
#include "core/palette.h"
#include <algorithm>

void SpectrumLevels::measure(Source source, float seconds) {
    const float n = float(levels.size());
    const auto edge = [n](size_t i) { return FREQ_LO * std::pow(FREQ_HI / FREQ_LO, float(i) / n); };
    const float rise = 1 - std::pow(0.00015f, seconds), fall = 1 - std::pow(0.1f, seconds);
    for (size_t i = 0; i < levels.size(); ++i) {
        const float heard =
            source == sfx ? Audio->sfx_band(edge(i), edge(i + 1)) : Audio->music_band(edge(i), edge(i + 1));
        // High notes are quieter, so their bars are raised
        const float raw = std::clamp(heard * (0.95f + 0.9f * float(i) / n) * 1.25f, 0.f, 1.f);
        levels[i] += (raw - levels[i]) * (raw > levels[i] ? rise : fall);
        peaks[i] = std::max(levels[i], peaks[i] - 0.9f * seconds);
    }
}

// ---- Styles ----

namespace {
struct Bars {
    Canvas& c;
    const Rect area;
    const std::span<const float> levels, peaks;
    const EqSpectrum::Look& look;
    const float column = area.w / float(levels.size()), a = look.alpha;
    const Color bright = look.color.alpha(1).lighter(0.35f);

    float middle(size_t i) const { return area.x + (float(i) + 0.5f) * column; }
    static Color at(Color color, float a) { return color.alpha(std::min(a, 1.f)); }

    void dots(bool round) const {
        const float side = std::clamp(0.36f * column, 3.f, 8.f), step = std::max(2.3f * side, look.highest / 14);
        for (size_t i = 0; i < levels.size(); ++i) {
            const float height = levels[i] * look.highest;
            if (height < step / 2) continue;
            const int count = int(height / step);
            for (int j = 0; j <= count; ++j) {
                const Vec2 dot{middle(i), area.bottom() - (float(j) + 0.5f) * step};
                if (dot.y < area.bottom() - look.highest) break;
                const Color color = at(look.color, a * (1 - 0.6f * float(j) / float(count + 1)));
                if (round) c.disc(dot, side / 2, color);
                else c.fill(Rect(dot, {}).grown(side / 2), color);
            }
        }
    }
    void bars(bool segments) const {
        const float wide = 0.66f * column;
        for (size_t i = 0; i < levels.size(); ++i) {
            const float height = levels[i] * look.highest, left = middle(i) - wide / 2, top = area.bottom() - height;
            if (height >= 1 && segments) {
                stack(left, wide, height);
            } else if (height >= 1) {
                c.fill({left, top, wide, height}, at(look.color, 0.85f * a));
                c.fill({left, top, wide, std::min(height, 0.22f * look.highest)}, at(bright, 1.3f * a));
            }
            if (peaks.size() == levels.size() && peaks[i] * look.highest > 2)
                c.fill({left, area.bottom() - peaks[i] * look.highest, wide, 2}, at(bright, 1.8f * a));
        }
    }
    void stack(float left, float wide, float height) const {   // a bar of lit segments, brighter toward the top
        const float pitch = std::clamp(look.highest / 22, 4.f, 6.f), top = area.bottom() - height;
        for (float y = area.bottom(); y > top; y -= pitch) {
            const float upper = std::max(y - pitch + 2, top);
            const float part = std::min(1.2f * (area.bottom() - upper) / look.highest, 1.f);
            c.fill({left, upper, wide, y - upper}, at(look.color.mix(bright, part), 1.1f * a));
        }
    }
    void ribbon() const {   // one band, its lower edge a mirror image of the upper one
        std::vector<Vec2> upper, lower;
        for (size_t i = 0; i < levels.size(); ++i) {
            const float reach = levels[i] * look.highest / 2 + 1;
            upper.push_back({middle(i), area.center().y - reach});
            lower.push_back({middle(i), area.center().y + reach});
        }
        between(upper, lower, at(look.color, 0.55f * a));
        for (const auto& edge : {upper, lower}) c.line(edge, at(look.color.lighter(0.15f), 2.2f * a), 2, Edge::smooth);
    }
    void skyline() const {
        std::vector<Vec2> tops, halves, floor;
        for (size_t i = 0; i < levels.size(); ++i) {
            const float height = levels[i] * look.highest + 1;
            tops.push_back({middle(i), area.bottom() - height});
            halves.push_back({middle(i), area.bottom() - height / 2});
            floor.push_back({middle(i), area.bottom()});
        }
        between(halves, floor, at(look.color, 0.28f * a));
        between(tops, halves, at(look.color, 0.72f * a));
        c.line(tops, at(look.color.lighter(0.2f), 2.4f * a), 2, Edge::smooth);
    }
    void between(const std::vector<Vec2>& above, const std::vector<Vec2>& below, Color color) const {
        for (size_t i = 0; i + 1 < above.size(); ++i)
            c.polygon(std::array{above[i], above[i + 1], below[i + 1], below[i]}, color);
    }
};
}   // namespace

void EqSpectrum::draw(Canvas& canvas, std::string_view style, Rect area, std::span<const float> levels,
    std::span<const float> peaks, const Look& look) {
    if (levels.empty()) return;
    const Bars bars{canvas, area, levels, peaks, look};
    if (style == "orbs") bars.dots(true);
    else if (style == "bars") bars.bars(false);
    else if (style == "leds") bars.bars(true);
    else if (style == "ribbon") bars.ribbon();
    else if (style == "skyline") bars.skyline();
    else bars.dots(false);
}

// ---- AudioViz ----

AudioViz::AudioViz(SpectrumLevels::Source source, int bands) : Moving(each_beat), _source(source), _levels(bands) {
    set_pointer(Pointer::ignore);
}
static Counter measuring("hud_eq"), drawing("hud_eqdraw");

void AudioViz::set_style(std::string style) {
    _style = std::move(style);
    redraw();
}

void AudioViz::step(float seconds) {
    const bool blank = effects().ambience_mul() == 0;
    if (std::exchange(_blank, blank) != blank) redraw();
    if (blank || (_waited += seconds) < 0.033f) return;
    const Timed timed(measuring);
    _levels.measure(_source, std::exchange(_waited, 0.f));
    redraw();
}
void AudioViz::draw(Canvas& canvas) {
    const Timed timed(drawing);
    const float strength = effects().ambience_mul();
    if (strength == 0 || size().x <= 4 || size().y <= 4) return;
    const bool classic = Palette->chrome == "winxp";
    const Color color = tint.a > 0 ? tint : classic ? Color{0.2f, 0.32f, 0.55f} : Palette->NEON_CYAN;
    const EqSpectrum::Look look{color, alpha * strength * (classic ? 0.55f : 1), size().y * height_frac};
    EqSpectrum::draw(
        canvas, _style.empty() ? Cosmetics->eq_style() : _style, {{}, size()}, _levels.levels, _levels.peaks, look);
}
