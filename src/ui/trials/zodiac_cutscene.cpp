#include "ui/trials/zodiac_cutscene.h"
#include "core/audio.h"
#include "ui/kit/fx_shapes.h"
#include <algorithm>

static constexpr float DARK_S = 0.9f, GATHER_S = 2, FLIGHT_S = 1.9f, SILENCE_S = 2.2f, ROAR_S = 1.25f, FALL_S = 5.8f;
static constexpr float LETTERS_A_SECOND = 26;
static constexpr float REST = 52;   // a whole line stays for as long as so many letters take

ZodiacCutscene::ZodiacCutscene(const StarGod& god, Kind kind, bool known)
    : _god(god), _kind(kind), _known(known || kind == stands) {
    const std::string path = "assets/images/zodiac/" + std::string(god.id);
    _hero = load_soon(path + ".jpg");
    _breath = load_soon(path + "_b.jpg");
    _roar = load_soon(path + "_roar.jpg");
    if (kind == appears)
        for (const auto line : god.dialogue) _lines.push_back(tr(line));
    else if (kind == stands) _lines = {tr("The trial is not yet passed…"), tr("%s stands unbroken.", tr(god.name))};
    else _lines = {tr(god.defeat)};
    if (kind == falls) {
        _seen = 1;
        _turn(shatters);
    }
    _dust.load(this, path + ".jpg", 900, god.accent, [this] {
        _join_stars();
        if (_kind == falls) _dust.burst(_god_rect(scene.size()), {0.5f * scene.size().x, 0.45f * scene.size().y});
    });
}

Rect ZodiacCutscene::_god_rect(Vec2 view, float zoom) const {
    return cover(_hero ? _hero.size() : Vec2{1376, 768}, view, zoom);
}

void ZodiacCutscene::_turn(Phase phase) {
    _phase = phase;
    _t = 0;
    if (phase == roars) Audio->play_sfx("attack");
}

// Each press ends a step: the god is there, he has said everything, he roars, the fight begins.
void ZodiacCutscene::press() {
    if (_known || _phase == roars) return end();
    if (_phase == dark) return _turn(gathers);
    if (_phase == gathers) return _turn(speaks);
    if (_said) return _phase == speaks ? _turn(roars) : end();
    _at = _lines.size() - 1;
    _letters = float(utf8_length(_line()));
    _said = true;
}

void ZodiacCutscene::advance(float seconds) {
    _t += seconds;
    _all += seconds;
    sky.step(seconds, 60);
    _dust.step(seconds);
    switch (_phase) {
        case dark: return _t > DARK_S ? _turn(gathers) : void();
        case gathers: return _t > GATHER_S ? _turn(speaks) : void();
        case speaks:
            if (_t > 0.6f) _seen = std::min(1.f, _seen + seconds / 1.4f);
            _speak(seconds);
            if (_silent > SILENCE_S) _turn(roars);
            break;
        case roars:
            if (_t > ROAR_S) end();
            break;
        case shatters:
            _speak(seconds);
            if (_t > FALL_S) end();
    }
    if (_kind == stands && _said) end();
}
void ZodiacCutscene::_speak(float seconds) {
    if (_said) return void(_silent += seconds);
    const float length = float(utf8_length(_line()));
    _letters += LETTERS_A_SECOND * seconds;
    if (_letters < length + REST) return;
    if (_at + 1 < _lines.size()) {
        ++_at;
        _letters = 0;
    } else _said = true;
}

// ---- What one sees

void ZodiacCutscene::add_words(Control& to) {
    const float size = size_of_words(0.045f, 17, 34), edge = 0.06f * scene.size().y;
    const auto column = [&to](Align down, float margin) -> Column& {
        auto& words = to.add<Column>(8);
        words.place(Align::center, down);
        words.set_margin({16, margin, 16, margin});
        return words;
    };
    _name = Caption(column(Align::start, edge),
        {.size = size_of_words(0.036f, 15, 30), .outline = 4, .outline_color = {0, 0, 0, 0.9f}}, 0.34f);
    auto& foot = column(Align::end, edge);
    _words = Caption(foot, {.size = size, .outline = 4, .outline_color = {0, 0, 0, 0.9f}});
    _rule = Caption(foot, {.size = std::max(15.f, std::round(0.6f * size)), .color = _god.accent.lighter(0.5f)}, 0.72f);
}
void ZodiacCutscene::show_words() {
    const float left = _phase == roars ? std::clamp(1 - _t / 0.2f, 0.f, 1.f) : 1;   // the roar wipes the words away
    const bool speaking = _phase >= speaks;
    _name.show(fmt("%s  %s  ·  %s", _god.sign, tr(_god.name), tr(_god.title)), _seen * left);
    _words.show(speaking ? _line() : std::string(), left, _letters);
    _rule.show(_kind == appears ? tr(_god.blurb) : std::string(), _seen * left);
}

void ZodiacCutscene::draw(Canvas& c) {
    const Vec2 view = c.size();
    sky.draw(c);
    soft_light(c, {0.5f * view.x, 0.42f * view.y}, 0.6f * std::max(view.x, view.y), _god.accent.alpha(0.17f));
    _draw_god(c);
    _dust.draw(c, _god_rect(view),
        _phase == dark      ? -1
        : _phase == gathers ? _t
                            : 100,
        FLIGHT_S, _phase == shatters ? 1 : 1 - 0.5f * _seen);
    if (_phase >= speaks) _draw_constellation(c);
    draw_bars(c, 0.05f);
}

void ZodiacCutscene::_draw_god(Canvas& c) {
    const float alpha = _phase == shatters ? std::clamp(1 - _t / 3.4f, 0.f, 1.f) : _seen,
                roar = _phase == roars ? std::min(1.f, _t / 0.2f) : 0;
    if (alpha < 0.01f || !_hero) return;
    const Vec2 view = c.size();
    const Rect place = _god_rect(view, 1.02f + 0.02f * std::sin(_all / 1.8f) + 0.03f * roar);
    c.picture(_hero, place, Color().alpha(alpha));
    if (_breath) c.picture(_breath, place, Color().alpha(alpha * (0.5f + 0.5f * std::sin(_all / 2.6f))));
    if (_roar && roar > 0) c.picture(_roar, place, Color().alpha(alpha * roar));
    const float fade = 0.3f * place.h;   // the picture's upper and lower edge fade where the view is higher
    const auto shade = [&](float from, float to) {
        const Vec2 corners[] = {{0, from}, {view.x, from}, {view.x, to}, {0, to}};
        const Color colors[] = {
            DEEP_SPACE.alpha(alpha), DEEP_SPACE.alpha(alpha), DEEP_SPACE.alpha(0), DEEP_SPACE.alpha(0)};
        c.polygon(corners, colors);
    };
    if (place.y > 0) {
        c.fill({0, 0, view.x, place.y}, DEEP_SPACE.alpha(alpha));
        c.fill({0, place.bottom(), view.x, view.y - place.bottom()}, DEEP_SPACE.alpha(alpha));
        shade(place.y, place.y + fade);
        shade(place.bottom(), place.bottom() - fade);
    }
    if (_phase == roars && _t < 0.5f)
        soft_light(c, {0.5f * view.x, 0.34f * view.y}, 0.7f * std::max(view.x, view.y),
            {1, 0.9f, 0.6f, 0.8f * (1 - _t / 0.5f)});
}

// ---- Gold lines between his brightest stars

void ZodiacCutscene::_join_stars() {
    constexpr size_t MOST = 16;
    constexpr float APART = 0.11f;   // of the picture's height
    const auto& grains = _dust.grains;
    const auto gap = [&](size_t a, size_t b) {
        return Vec2{(grains[a].to.x - grains[b].to.x) * 16 / 9, grains[a].to.y - grains[b].to.y}.length();
    };
    std::vector<size_t> bright, stars;
    for (size_t i = 0; i < grains.size(); ++i)
        if (grains[i].bright()) bright.push_back(i);
    std::stable_sort(
        bright.begin(), bright.end(), [&](size_t a, size_t b) { return grains[a].light > grains[b].light; });
    for (const size_t i : bright)
        if (stars.size() < MOST
            && std::all_of(stars.begin(), stars.end(), [&](size_t star) { return gap(i, star) >= APART; }))
            stars.push_back(i);
    for (const size_t star : stars) {
        std::vector<size_t> others = stars;
        std::erase(others, star);
        std::sort(others.begin(), others.end(), [&](size_t a, size_t b) { return gap(star, a) < gap(star, b); });
        for (size_t i = 0; i < std::min<size_t>(2, others.size()); ++i) {
            const std::pair edge = std::minmax(star, others[i]);
            if (std::find(_edges.begin(), _edges.end(), std::pair<size_t, size_t>(edge)) == _edges.end())
                _edges.push_back(edge);
        }
    }
}
void ZodiacCutscene::_draw_constellation(Canvas& c) const {
    const Rect place = _god_rect(c.size());
    const float grown = _phase == shatters ? 1 - _t / 1.1f
                      : _phase == roars    ? 1
                                           : _t / 1.4f,
                reveal = std::clamp(grown, 0.f, 1.f);
    for (size_t i = 0; i < _edges.size(); ++i) {
        const StarDust::Grain &a = _dust.grains[_edges[i].first], &b = _dust.grains[_edges[i].second];
        const Vec2 from = _dust.place(a, place), to = _dust.place(b, place);
        const float part = std::clamp((reveal - 0.55f * float(i) / float(_edges.size())) / 0.4f, 0.f, 1.f);
        if (part > 0) c.line(from, from + (to - from) * part, Color{1, 0.88f, 0.55f, 0.42f * part}, 1, Edge::smooth);
        for (const auto& [at, star] : {std::pair(from, &a), std::pair(to, &b)}) {
            const float twinkle = 0.7f + 0.3f * std::sin(3 * _all + star->delay * 12), arm = 5 * twinkle;
            const Color color{1, 0.88f, 0.55f, 0.6f * std::min(1.f, 1.2f * reveal) * twinkle};
            c.disc(at, 2, color);
            c.line(at - Vec2{arm, 0}, at + Vec2{arm, 0}, color);
            c.line(at - Vec2{0, arm}, at + Vec2{0, arm}, color);
        }
    }
}
