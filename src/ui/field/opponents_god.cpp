#include "ui/field/opponents_god.h"
#include "base/clock_text.h"
#include "core/i18n.h"
#include "core/this_player.h"
#include "game/game.h"
#include "game/special_codes.h"
#include "game/zodiac.h"

GodBox::GodBox() {
    set_visible(false);
    Game->lines_event.connect(this, [this](int count) {
        if (count >= 4) react();
    });
    Game->special_event.connect(this, [this](int code, bool incoming) {
        if (code == Special::NUKE && !incoming) react();
    });
    const auto set_progress = [this](float part) {
        _progress = part;
        redraw();
    };
    Game->trial.progressed.connect(this, set_progress);
    Game->game_started.connect(this, [set_progress] { set_progress(-1); });
}

void GodBox::set_god(Picture hero, Picture roar, Color accent) {
    _hero = std::move(hero);
    _roar = std::move(roar);
    _accent = accent;
    _left = _time = 0;
    _rage = false;
    set_visible(bool(_hero));
    if (_hero) _frames = each_frame(this, [this](float seconds) { _step(seconds); });
    else _frames.stop();
    redraw();
}
void GodBox::react() { _start(REACT_SECONDS, false); }
void GodBox::rage() { _start(RAGE_SECONDS, true); }
void GodBox::_start(float seconds, bool rage) {
    if (!_hero) return;
    _left = _length = seconds;
    _rage = rage;
}
void GodBox::_step(float seconds) {
    _time += seconds;
    _left = std::max(0.f, _left - seconds);
    if (_left == 0) _rage = false;
    redraw();
}

void GodBox::draw(Canvas& c) {
    constexpr float MARGIN = 6;
    const Vec2 room = size();
    if (!_hero || room.x < 20 || room.y < 20) return;
    const float roar = _roar ? std::clamp(_left / _length, 0.f, 1.f) : 0;
    const bool raging = _rage && roar > 0;
    const Vec2 box{room.x - 2 * MARGIN, std::min(room.y - 2 * MARGIN, 1.3f * (room.x - 2 * MARGIN))};
    const Vec2 shake = raging ? Vec2{std::sin(90 * _time), std::cos(73 * _time)} * (6 * roar) : Vec2();
    const Rect r(Vec2{MARGIN, (room.y - box.y) / 2} + shake, box);
    _draw_portrait(c, r, roar);
    _draw_tag(c, r, raging);
    _draw_progress(c, r);
}

std::string GodBox::_figures() const {
    if (!Game->trial.god || !Game->in_game) return {};
    const StarGod::Goal& goal = Zodiac::stage(Game->trial.stage()).win;
    const float part = std::clamp(_progress, 0.f, 1.f);
    if (goal.type == "endless")
        return clock_text(Game->score)
             + (this_player().pantheon_best > 0 ? "  ·  " + tr("Best %s", clock_text(this_player().pantheon_best))
                                                : "");
    if (goal.type == "survive") return clock_text(part * float(goal.target)) + " / " + clock_text(goal.target);
    if (goal.type == "lines")
        return fmt("%d / %d %s", std::min(Game->total_lines, goal.target), goal.target, tr("lines"));
    // Progress toward a goal for the stack's height, or for how full the field is
    return fmt("%d%%", int(100 * part));
}

// Draws pictures that fill the box. They grow and shrink slowly, and come closer in a rage.
void GodBox::_draw_portrait(Canvas& c, Rect box, float roar) const {
    const float zoom = 1 - 0.04f * (0.5f + 0.5f * std::sin(1.8f * _time)) - (_rage ? 0.05f * roar : 0);
    const auto part = [&](const Picture& picture) {
        const Vec2 all = picture.size(), cut = box.size() * (zoom / std::max(box.w / all.x, box.h / all.y));
        return picture.part({(all - cut) * 0.5f, cut});
    };
    c.fill(box, {0.03f, 0.02f, 0.07f, 0.92f});
    c.picture(part(_hero), box);
    if (roar > 0) {
        c.picture(part(_roar), box, Color().alpha(roar));
        c.outline(box, {1, 0.85f, 0.4f, (_rage ? 0.7f : 0.55f) * roar}, _rage ? 3 + 4 * roar : 3);
        if (_rage) c.fill(box, {1, 0.95f, 0.75f, 0.18f * roar});
    }
    c.outline(box, _accent.alpha(0.85f), 2);
}

void GodBox::_draw_tag(Canvas& c, Rect box, bool raging) const {
    Ink ink{.size = raging ? 15.f : 12.f,
        .color = raging ? Color{1, 0.55f, 0.35f} : _accent.alpha(0.95f),
        .font = I18n->title_font(700),
        .shadow = {0, 0, 0, 0.8f},
        .shadow_width = 2};
    c.text({box.center().x, box.bottom() - 8}, raging ? tr("ENRAGED") : tr("THE GOD WATCHES"), ink, Align::center);
}

void GodBox::_draw_progress(Canvas& c, Rect box) const {
    const float size = std::clamp(0.06f * box.w, 15.f, 22.f);
    c.text({box.center().x, box.y + 1.3f * size}, _figures(),
        {.size = size,
            .color = Color{1, 1, 1},
            .font = I18n->title_font(700),
            .shadow = {0, 0, 0, 0.9f},
            .shadow_width = 3},
        Align::center);
    if (_progress < 0) return;
    const Rect bar{box.x, std::max(2.f, box.y - 11), box.w, 6};
    c.fill(bar, {0, 0, 0, 0.6f});
    c.fill({bar.x, bar.y, bar.w * std::clamp(_progress, 0.f, 1.f), bar.h}, _accent);
    c.outline(bar, _accent.alpha(0.55f));
}
