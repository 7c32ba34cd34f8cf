#include "ui/trials/zodiac_slides.h"
#include "core/i18n.h"
#include "platform/system/files.h"
#include "ui/kit/fx_shapes.h"
#include "ui/trials/trial_slideshows.h"
#include <algorithm>

static constexpr float IN_S = 0.8f, OUT_S = 0.7f;
// The last frame forms out of dust: the dust gathers, then the picture shows through. LAST_S: all of that frame
static constexpr float GATHER_S = 1.6f, REVEAL_S = 1.1f, LAST_S = 5.4f;

struct ZodiacSlides::Story {
    const char* folder;
    std::span<const std::string_view> lines;
    float hold_s, title_s;
    const char *title, *subtitle;
    bool last_forms;
};

ZodiacSlides::ZodiacSlides(Kind kind)
    : _story([kind]() -> const Story& {
          static const Story STORIES[] = {
              {"intro", INTRO_LINES, 3.2f, 3.6f, "✦  THE ZODIAC TRIALS  ✦", "Twelve gods. One ascension.", false},
              {"ending", ENDING_LINES, 3, 4.5f, "✦  YOU HAVE ASCENDED  ✦", "The Zodiac Trials — complete", true}};
          return STORIES[kind];
      }()) {
    for (size_t i = 0; i < _story.lines.size(); ++i) {
        const std::string path = fmt("assets/images/zodiac/%s/%s_%d.jpg", _story.folder, _story.folder, i + 1);
        if (!file_exists(path)) continue;
        _frames.push_back({load_soon(path), tr(_story.lines[i])});
        if (_story.last_forms && i + 1 == _story.lines.size()) _dust.load(this, path, 700, STAR_GOLD);
    }
}

bool ZodiacSlides::_forms() const { return _story.last_forms && _at + 1 == _frames.size(); }
float ZodiacSlides::_length() const {
    return _on_title() ? _story.title_s : _forms() ? LAST_S : IN_S + _story.hold_s + OUT_S;
}
float ZodiacSlides::_seen() const {
    if (_forms()) return std::clamp((_t - GATHER_S) / REVEAL_S, 0.f, 1.f);
    return std::clamp(std::min(_t / IN_S, (_length() - _t) / OUT_S), 0.f, 1.f);
}

void ZodiacSlides::press() {
    if (_on_title()) return _t > 0.6f ? end() : void();
    const float whole = _forms() ? GATHER_S + REVEAL_S : _length() - OUT_S;
    if (_t < whole) _t = whole;
    else if (_forms()) _t = _length();
}

void ZodiacSlides::advance(float seconds) {
    _t += seconds;
    sky.step(seconds);
    _dust.step(seconds);
    if (_t < _length()) return;
    if (_on_title()) return end();
    ++_at;
    _t = 0;
}

void ZodiacSlides::add_words(Control& to) {
    auto& line = to.add<Column>();
    line.place(Align::center, Align::end);
    line.set_margin({16, 0, 16, 0.1f * scene.size().y});
    _line =
        Caption(line, {.size = size_of_words(0.045f, 17, 34), .outline = 4, .outline_color = {0, 0, 0, 0.9f}}, 0.55f);
    auto& title = to.add<Column>(4);
    title.place(Align::center, Align::center);
    title.set_margin(16);
    _title = Caption(title,
        {.size = size_of_words(0.06f, 22, 48),
            .font = I18n->display_font(),
            .outline = 4,
            .outline_color = {0, 0, 0, 0.9f}},
        0);
    _subtitle = Caption(title, {.size = size_of_words(0.03f, 15, 24), .color = STAR_GOLD}, 0);
    if (_story.last_forms) return;   // the last picture of the ending can't be skipped
    auto& skip = neon_button(to, "SKIP ▸", STAR_GOLD);
    skip.set_focus_mode(Focus::none);
    skip.place(Align::end, Align::start);
    skip.set_margin(14);
    skip.pressed.connect(this, &ZodiacSlides::end);
}
void ZodiacSlides::show_words() {
    const bool title = _on_title();
    const float alpha = title ? std::min(1.f, _t / 0.9f) : 0;
    _line.show(title ? std::string() : _frames[_at].line, title ? 0 : _forms() ? std::min(1.f, _t) : _seen());
    _title.show(tr(_story.title), alpha);
    _subtitle.show(tr(_story.subtitle), alpha);
}

void ZodiacSlides::draw(Canvas& c) {
    const Vec2 view = c.size();
    sky.draw(c);
    if (_on_title())
        return soft_light(
            c, view * 0.5f, 0.55f * std::max(view.x, view.y), STAR_GOLD.alpha(0.2f * std::min(1.f, _t / 0.9f)));
    const Picture& picture = _frames[_at].picture;
    const float way = _t / _length();   // the picture comes closer, and rises
    c.picture(picture, cover(picture.size(), view, 1 + 0.08f * way).moved({0, -0.02f * view.y * way}),
        Color().alpha(_seen()));
    if (_forms()) _dust.draw(c, cover(picture.size(), view), _t, GATHER_S, 1 - _seen());
    draw_bars(c, 0.08f);
}
