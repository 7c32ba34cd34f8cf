#include "ui/trials/zodiac_map.h"
#include "core/audio.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/this_player.h"
#include "game/zodiac.h"
#include "ui/kit/fx_shapes.h"
#include "ui/kit/kit.h"
#include "ui/trials/star_show.h"
#include <algorithm>

namespace {
constexpr float NODE = 22, PANTHEON_NODE = 26, REACH = 34, PANTHEON_REACH = 40;
constexpr Color PANTHEON_GOLD{1, 0.86f, 0.45f}, DARK{0.05f, 0.04f, 0.1f, 0.95f}, GREY{0.6f, 0.6f, 0.7f};
}

ZodiacMap::ZodiacMap(int cleared, int& cursor, Action<int> chosen, Fn back)
    : _cleared(cleared), _cursor(cursor), _chosen(std::move(chosen)), _sky(160, Random(20260825)),
      _wheel(load_soon(Palette->backdrop)) {
    set_pointer(Pointer::stop);
    const auto button = [this](Text text, Color color, Fn pressed) {
        Button& made = neon_button(*this, std::move(text), color);
        solidify_overlay_button(made, color);
        made.set_focus_mode(Focus::none);   // keys steer the map's own cursor
        made.pressed.connect(this, std::move(pressed));
        return &made;
    };
    _back = button("◄ BACK", Palette->NEON_MAGENTA, std::move(back));
    _intro = button("↻ INTRO", Palette->NEON_CYAN, [this] { _choose(replay_intro); });
    if (cleared == Zodiac::GODS)
        _ending = button("▶ REPLAY ENDING", Palette->NEON_YELLOW, [this] { _choose(replay_ending); });
    _title = &add<Label>("THE ZODIAC TRIALS", Ink{.font = I18n->display_font()});
    _count = &add<Label>(tr("%d / %d gods ascended", cleared, Zodiac::GODS), Ink{.color = Palette->NEON_CYAN});
    for (Label* label : {_title, _count}) label->set_align(Align::center);
    each_frame(this, [this](float seconds) {
        _t += seconds;
        const Vec2 to = _place_of(_cursor);
        _drawn_cursor = _drawn_cursor.x < 0 ? to : _drawn_cursor + (to - _drawn_cursor) * (1 - std::exp(-14 * seconds));
        redraw();
    });
}

// ---- Places

void ZodiacMap::arrange() {
    const Vec2 room = size();
    const float edge = 14, low = 0.9f * room.y, step = std::max(64.f, 0.055f * room.x);
    const auto put = [](Control& control, Vec2 at) {
        control.set_rect({at, {control.min_width(), control.min_height(control.min_width())}});
        return control.rect();
    };
    const Font font = I18n->display_font();
    const float usual = std::round(std::clamp(0.045f * room.y, 18.f, 34.f)),
                big = usual * std::min(1.f, (room.x - 2 * edge) / std::max(1.f, font.width(_title->text(), usual))),
                small = std::round(std::clamp(0.028f * room.y, 13.f, 20.f));
    _title->set_ink({.size = big, .font = font});
    _count->set_ink({.size = small, .color = Palette->NEON_CYAN});
    const Rect left = put(*_back, {edge, edge}), right = put(*_intro, {room.x - edge - _intro->min_width(), edge});
    // A narrow window has the title below the buttons
    const bool narrow = _title->min_width() + 2 * right.w + 4 * edge > room.x;
    if (_ending)
        put(*_ending, narrow ? Vec2{right.x - 8 - _ending->min_width(), edge}
                             : Vec2{room.x - edge - _ending->min_width(), right.bottom() + 8});
    const float top = narrow ? left.bottom() + 12 : std::max(8.f, 0.085f * room.y - 1.1f * big);
    _title->set_rect({0, top, room.x, 1.3f * big});
    _count->set_rect({0, top + 1.3f * big, room.x, 1.4f * small});

    const float highest = std::max(0.16f * room.y, _count->rect().bottom() + NODE + 6);
    _nodes.clear();
    for (int i = 0; i < Zodiac::GODS; ++i) {
        const float part = float(i) / (Zodiac::GODS - 1);
        Vec2 at{room.x * (0.5f + 0.3f * std::sin(TAU * 1.5f * part)), low + (highest - low) * part};
        if (i > 0)
            if (const float before = _nodes.back().x; std::abs(at.x - before) < step)
                at.x = before < room.x / 2 ? before + step : before - step;
        _nodes.push_back(at);
    }
    _nodes.push_back({0.5f * room.x, 0.53f * room.y});
}
Vec2 ZodiacMap::_place_of(int target) const {
    if (target == replay_intro) return _intro->rect().center();
    if (target == replay_ending) return _ending ? _ending->rect().center() : Vec2();
    return target < int(_nodes.size()) ? _nodes[size_t(target)] : Vec2();
}
int ZodiacMap::_target_at(Vec2 at) const {
    const bool open = _cleared == Zodiac::GODS;
    if (open && (at - _place_of(Zodiac::PANTHEON)).length() < PANTHEON_REACH) return Zodiac::PANTHEON;
    for (int i = 0; i < std::min(_cleared + 1, Zodiac::GODS); ++i)
        if ((at - _place_of(i)).length() < REACH) return i;
    return -1;
}

// ---- Choosing

std::vector<int> ZodiacMap::_targets() const {
    std::vector<int> all;
    for (int i = 0; i <= std::min(_cleared, Zodiac::GODS - 1); ++i) all.push_back(i);
    if (_cleared == Zodiac::GODS) all.insert(all.end(), {Zodiac::PANTHEON, replay_ending});
    all.push_back(replay_intro);
    return all;
}

void ZodiacMap::_choose(int target) {
    Audio->play_ui("select");
    _chosen(target);
}
void ZodiacMap::handle(Event& e) {
    if (e.kind == Event::move && std::exchange(_hovered, _target_at(e.at)) != _hovered)
        set_cursor(_hovered < 0 ? Cursor::arrow : Cursor::hand);
    if (e.kind != Event::press) return;
    e.used = true;
    if (const int target = _target_at(e.at); target >= 0) _choose(target);
}
void ZodiacMap::steer(Event& e) {
    const auto all = _targets();
    const int last = int(all.size()) - 1,
              at = std::min(int(std::find(all.begin(), all.end(), _cursor) - all.begin()), last);
    const int step = e.presses("ui_up") || e.presses("ui_right")  ? 1
                   : e.presses("ui_down") || e.presses("ui_left") ? -1
                                                                  : 0;
    const bool accepts = e.presses("ui_accept");
    if (!step && !accepts) return;
    e.used = true;
    if (accepts) return _choose(all[size_t(at)]);
    if (std::exchange(_cursor, all[size_t(std::clamp(at + step, 0, last))]) != _cursor) Audio->play_ui("move");
}

// ---- Drawing

void ZodiacMap::draw(Canvas& c) {
    const Vec2 view = c.size();
    _sky.draw(c);
    soft_light(c, {0.5f * view.x, 0.35f * view.y}, 0.5f * std::max(view.x, view.y), Palette->NEON_PURPLE.alpha(0.2f));
    if (_wheel) c.picture(_wheel, cover(_wheel.size(), view), Color().alpha(0.22f));
    if (_nodes.empty() || view.x < 10 || view.y < 10) return;
    _draw_way(c);
    for (int i = 0; i < Zodiac::GODS; ++i) _draw_god(c, i);
    if (_cleared == Zodiac::GODS) _draw_pantheon(c);
    if (!scene.steering()) return;
    const float pulse = std::sin(5 * _t);
    if (_cursor >= 0) {
        ring(c, _drawn_cursor, 30 + 3 * pulse, Color().alpha(0.95f), 3);
        ring(c, _drawn_cursor, 35 + 3 * pulse, Color().alpha(0.35f), 2);
    } else {
        const Rect button = (_cursor == replay_intro ? _intro : _ending)->rect();
        c.outline(button.grown(5), Color().alpha(0.95f * (0.7f + 0.3f * pulse)), 2);
        c.outline(button.grown(9), Color().alpha(0.35f * (0.7f + 0.3f * pulse)), 2);
    }
}

void ZodiacMap::_draw_way(Canvas& c) const {
    constexpr float DASH = 9, GAP = 7, SPEED = 38;
    float passed = 0;   // length of the way so far: the dashes run on across its joints
    for (int i = 0; i + 1 < Zodiac::GODS; ++i) {
        const Vec2 from = _nodes[size_t(i)], way = _nodes[size_t(i) + 1] - from;
        const float length = way.length();
        const bool lit = i < _cleared;
        c.line(from, from + way, lit ? Palette->NEON_CYAN.alpha(0.22f) : GREY.alpha(0.22f), lit ? 2 : 1, Edge::smooth);
        if (!lit) continue;
        for (float at = wrap(SPEED * _t - passed, DASH + GAP) - DASH - GAP; at < length; at += DASH + GAP) {
            const float a = std::max(0.f, at), b = std::min(length, at + DASH);
            if (b > a)
                c.line(from + way * (a / length), from + way * (b / length), Palette->NEON_CYAN.alpha(0.9f), 2.4f,
                    Edge::smooth);
        }
        passed += length;
    }
}

void ZodiacMap::_draw_sign(Canvas& c, Vec2 middle, std::string_view sign, float size, Color color) const {
    const Rect ink = I18n->ui_font().ink(sign, size);
    c.text(middle - ink.center(), sign, {.size = size, .color = color});
}

void ZodiacMap::_draw_god(Canvas& c, int stage) const {
    const StarGod& god = Zodiac::stage(stage);
    const Vec2 at = _nodes[size_t(stage)];
    const bool cleared = stage < _cleared, current = stage == _cleared;
    const float radius = NODE + (current ? 3 * std::sin(3 * _t) : 0) + (_hovered == stage ? 2 : 0);
    if (cleared || current) soft_light(c, at, 2.2f * radius, god.accent.alpha(0.5f));
    c.disc(at, radius, cleared ? god.accent.darker(0.35f) : DARK);
    ring(c, at, radius, cleared || current ? god.accent : GREY.alpha(0.5f), 2);
    _draw_sign(c, at, god.sign, 26, cleared || current ? Color() : GREY.alpha(0.5f));
    const float ring_room = scene.steering() && _cursor == stage ? 14 : 0;   // the cursor lies round the disc
    if (cleared || current)
        c.text(at + Vec2{0, radius + 16 + ring_room}, tr(god.name),
            {.size = 12,
                .color = current ? god.accent : Color{0.8f, 0.8f, 0.88f},
                .outline = 3,
                .outline_color = DEEP_SPACE},
            Align::center);
}

void ZodiacMap::_draw_pantheon(Canvas& c) const {
    const StarGod& pantheon = Zodiac::stage(Zodiac::PANTHEON);
    const Vec2 at = _place_of(Zodiac::PANTHEON);
    const float radius = PANTHEON_NODE + 3 * std::sin(2.5f * _t), from = std::fmod(0.55f * _t, TAU);
    soft_light(c, at, 2.2f * (radius + 12), PANTHEON_GOLD.alpha(0.45f));
    c.disc(at, radius, DARK);
    ring(c, at, radius, PANTHEON_GOLD, 2.5f);
    c.line(arc(at, radius + 6, from, from + 0.82f * TAU), PANTHEON_GOLD.alpha(0.45f), 2, Edge::smooth);
    c.disc(at + at_angle(from, radius + 6), 3, PANTHEON_GOLD.lighter(0.5f));
    _draw_sign(c, at, pantheon.sign, 30, PANTHEON_GOLD);
    const Ink ink{.size = 13, .color = PANTHEON_GOLD, .outline = 3, .outline_color = DEEP_SPACE};
    c.text(at + Vec2{0, radius + 22}, tr("THE PANTHEON"), ink, Align::center);
    const bool shown = _hovered == Zodiac::PANTHEON || (scene.steering() && _cursor == Zodiac::PANTHEON);
    if (const int best = this_player().pantheon_best; best > 0 && shown)
        c.text(at + Vec2{0, radius + 40}, tr("Best: %d:%02d", best / 60, best % 60), ink, Align::center);
}
