#include "base/clock.h"
#include "core/device.h"
#include "ui/field/opponents.h"
#include "ui/field/opponents_panels.h"
#include "ui/field/particles.h"
#include "ui/kit/fx_shapes.h"

void Opponents::_step(float seconds) {
    _look_at_pointer();
    _step_content(seconds);
    _step_hits(seconds);
    _step_target(seconds);
    _step_danger(seconds);
    _step_boss(seconds);
    _step_dying(seconds);
    _step_places(seconds);
}

// Opens a player's card when the mouse moves onto a title, but not when a title glides under a resting mouse.
void Opponents::_look_at_pointer() {
    const Vec2 now = scene.root().pointer_at();
    const bool moved = std::exchange(_pointer, now) != now;
    if (Device::mobile()) return;
    int over = 0;
    for (auto& [slot, seat] : _seats)
        if (seat.title->hovered()) over = slot;
    if (over == _pointed_at || (over && !moved)) return;
    _pointed_at = over;
    if (over) _ask_profile(over);
}

// Fields change many times a second, so their changes are collected and shown a few times a second.
void Opponents::_step_content(float seconds) {
    if (_content_changed && _content_beat.passes(seconds)) {
        _content_changed = false;
        redraw();
    }
    const bool backdrops_move = _backdrop_beat.passes(seconds);
    for (auto& [slot, seat] : _seats) {
        if (backdrops_move && seat.shown && seat.field->animated()) seat.field->redraw();
        if (Replay->ball_state.contains(slot)) seat.field->redraw();
    }
    if (shows_fields() || !Game->playing) return;
    if (std::string news = score_panel_news(); news != _panel_news) {
        _panel_news = std::move(news);
        redraw();
    }
}

static Vec2 shake(float reach) {   // on whole pixels, or the field would blur
    const auto way = [reach] { return std::round(fx_random.real(-reach, reach) * scene.density()) / scene.density(); };
    return {way(), way()};
}

void Opponents::_step_hits(float seconds) {
    for (auto& [slot, seat] : _seats) {
        if (seat.impact > 0) {
            seat.impact = std::max(0.f, seat.impact - seconds);
            const float part = seat.impact / IMPACT_DUR;
            seat.shift(shake(6 * part));
            seat.field->set_hit(part);
        }
        if (!seat.ko) continue;
        if (!KoFinisher::step(seat.ko, seconds)) seat.ko = {};
        _marks->redraw();
    }
    if (_flash_t <= 0) return;
    _flash_t = std::max(0.f, _flash_t - seconds);
    _marks->redraw();
}

void Opponents::_step_target(float seconds) {
    const auto shown = [this](int slot) {
        const auto seat = _seats.find(slot);
        return seat != _seats.end() && seat->second.shown ? &seat->second : nullptr;
    };
    const bool pulse = (_target || _revenge_slot) && _pulse_beat.passes(seconds);
    if (const Seat* seat = shown(_target)) {
        _pulse += seconds;
        const Vec2 aim = seat->place.field.center();
        _reticle = _reticle ? *_reticle + (aim - *_reticle) * std::clamp(14 * seconds, 0.f, 1.f) : aim;
        if (pulse || (aim - *_reticle).length() > 1) _marks->redraw();
    } else if (_reticle) {
        _reticle.reset();
        _marks->redraw();
    }
    if (!shown(_revenge_slot)) return;
    _revenge_pulse += seconds;
    if (pulse || _revenge_flash_t > 0) _marks->redraw();
    _revenge_flash_t = std::max(0.f, _revenge_flash_t - seconds);
}

void Opponents::_step_danger(float seconds) {
    constexpr int SAFE_ROWS = 15;   // height of a stack above which its field glows
    const auto any = [this] {
        return std::any_of(_seats.begin(), _seats.end(), [](auto& seat) { return seat.second.danger > 0; });
    };
    if (_danger_scan.passes(seconds)) {
        const bool before = any(),
                   live = !Net->versus_mode
                       && (Game->in_game || Game->replay_out || (Net->round_runs && Net->is_spectating));
        for (auto& [slot, seat] : _seats) {
            const auto board = Game->opp_fields.find(slot);
            const bool counts =
                live && seat.shown && slot != BOSS && board != Game->opp_fields.end() && !Game->is_slot_dead(slot);
            seat.danger = counts ? std::clamp(float(GameRules::stack_height(board->second) - SAFE_ROWS)
                                                  / float(GameRules::H - SAFE_ROWS),
                                       0.f, 1.f)
                                 : 0;
        }
        if (before && !any()) _marks->redraw();
    }
    if (!any()) return;
    _danger_t += seconds;
    if (_danger_beat.passes(seconds)) _marks->redraw();
}

float Opponents::_boss_shake() {
    const float hull = Net->raid_hull_max > 0 ? float(Net->raid_hull) / float(Net->raid_hull_max) : 1;
    return hull <= 0.5f ? std::lerp(1.6f, 6.5f, std::clamp((0.5f - hull) / 0.5f, 0.f, 1.f)) : 0;
}

void Opponents::_step_boss(float seconds) {
    const auto boss = _seats.find(BOSS);
    if (boss != _seats.end()) {
        Seat& seat = boss->second;
        const float hull = _boss_shake(), reach = !Net->raid_active            ? 0
                                                : hull > 0                     ? hull
                                                : now_ms() < _boss_shake_until ? 3.4f
                                                                               : 0;
        // Not while a blow shakes the boss anyway
        if (seat.impact <= 0 && (reach == 0 || _boss_beat.passes(seconds))) seat.shift(shake(reach));
        seat.field->set_boss_lit(std::clamp(1 - float(now_ms() - _boss_hit_ms) / BOSS_LIT_MS, 0.f, 1.f));
    }
    if (_boss_flash_t <= 0 && _boss_pops.empty()) return;
    _boss_flash_t = std::max(0.f, _boss_flash_t - seconds);
    for (Pop& pop : _boss_pops) pop.t += seconds;
    std::erase_if(_boss_pops, [](const Pop& pop) { return pop.t >= POP_DUR; });
    _marks->redraw();
}

// ---- Seats that have left ----

void Opponents::_burst(Rect rect, Color color) {
    constexpr int PARTS = 34;
    Dying dying{rect, color, 0, {}};
    for (int i = 0; i < PARTS; ++i) {
        const float angle = fx_random.real(0, TAU), speed = fx_random.real(150, 460);
        dying.parts.push_back(
            {rect.center(), at_angle(angle, speed), 0, fx_random.real(0.35f, 0.75f), fx_random.real(3, 8)});
    }
    _dying.push_back(std::move(dying));
}

void Opponents::_step_dying(float seconds) {
    if (_dying.empty()) return;
    for (Dying& dying : _dying) {
        dying.t += seconds;
        for (auto& part : dying.parts) {
            part.vel.y += 120 * seconds;
            part.vel = part.vel * std::max(0.f, 1 - 1.6f * seconds);
            part.pos = part.pos + part.vel * seconds;
            part.life += seconds;
        }
    }
    std::erase_if(_dying, [](const Dying& dying) { return dying.t >= DYING_DUR; });
    _marks->redraw();
    if (_dying.empty()) redraw();   // if nobody is left, the view tells that the player waits for opponents
}

// ---- Fields glide into their places ----

void Opponents::_step_places(float seconds) {
    constexpr float NEAR = 0.4f;
    if (!shows_fields() || _zoomed() || _seats.empty()) return;
    const float part = std::clamp(9 * seconds, 0.f, 1.f);
    const std::map<int, Rect> areas = _layout().areas();
    for (auto& [slot, seat] : _seats) {
        const Rect& to = areas.at(slot);
        if (!seat.area || *seat.area == to) continue;
        Rect& now = *seat.area;
        const bool there =
            (to.at() - now.at()).length() <= NEAR && std::abs(to.w - now.w) <= NEAR && std::abs(to.h - now.h) <= NEAR;
        now = there ? to : Rect(now.at() + (to.at() - now.at()) * part, now.size() + (to.size() - now.size()) * part);
        redraw();
        _marks->redraw();
    }
}
