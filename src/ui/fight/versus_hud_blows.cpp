// Attacks on their way, and what happens when they land.
#include "base/clock.h"
#include "core/audio.h"
#include "core/effects.h"
#include "core/palette.h"
#include "game/fighters.h"
#include "game/game.h"
#include "net/net.h"
#include "ui/fight/manners.h"
#include "ui/fight/versus_arena.h"
#include "ui/fight/versus_cutin.h"
#include "ui/fight/versus_fx.h"
#include "ui/fight/versus_hud.h"
#include "ui/field/particles.h"

namespace {

constexpr float SLOW_SECONDS = 0.4f, OUTCOME_AFTER = 0.9f, GATHERS = 0.3f;
// What a blow does to the stage. stop: seconds for which both fighters stand still
struct Force {
    float power, stop, shake, zoom, cheer;
};
constexpr Force JAB{0.8f, 0.05f, 3, 0.015f, 0.12f}, KNOCKDOWN{1.5f, 0.085f, 9, 0.05f, 0.6f},
    SUPER{1.9f, 0.11f, 13, 0.07f, 0.7f}, DECIDING{2.1f, 0.14f, 18, 0.12f, 1.2f};
constexpr float MOST_PAN = 48;
constexpr int TAUNT_HEALS = 5;   // all servers agree on it
constexpr int VOICE_GAP_MS = 320, VOICE_WINDOW_MS = 5000, VOICES_IN_WINDOW = 2;

}

// ---- From the rules

// Rows and specials alike. The server tells the damage in an event of its own, which joins the same blow.
void VersusHud::_on_attack(int from, int to, int code) {
    const int side = _side_of(from);
    if (!_live() || side < 0 || to == from || (code < 0 && from != Net->our_slot && !Game->local_vs)) return;
    _watch.note(fmt("exchange %d>%d", from, to));
    if (to == 0 || _side_of(to) == 1 - side) _strike(1 - side);
}
void VersusHud::_on_event(const std::string& kind, int seat, int amount) {
    const int side = _side_of(seat);
    if (!_live() || side < 0) return;
    _watch.note(fmt("vs_event %s %d", kind, seat));
    Blow& blow = _strike(side);
    blow.damage += std::max(0, amount);
    blow.weight = std::max(blow.weight, kind == "sup" ? super : kind == "kd" ? knockdown : jab);
}
void VersusHud::_on_super(const std::string& kind, int seat) {
    const FighterSuper* const super = Fighters::super_by_kind(kind);
    if (!_live() || !super) return;
    const auto has_it = [&](int i) {
        const FighterSkin* const skin = Fighters::skin(_sides[i].skin);
        return skin && skin->fighter == super->fighter;
    };
    // When both play that fighter, the seat on which the super lies tells who fired it.
    const int caster = has_it(0) != has_it(1) ? has_it(1) : super->on_self ? _side_of(seat) : 1 - _side_of(seat);
    if (caster < 0 || caster > 1) return;
    if (_word) _word->remove();
    _cutin->call({.skin = _sides[caster].skin,
        .name = std::string(super->name),
        .text = _seated() ? tr(caster == 0 ? super->to_caster : super->to_victim) : "",
        .color = on_stage(caster ? Palette->NEON_MAGENTA : Palette->NEON_CYAN),
        .right = caster == 1});
    _sides[caster].fighter->flash(caster ? Palette->NEON_MAGENTA : Palette->NEON_CYAN, 0.5f);
    _voice(caster, "super", true);
    if (super->on_self) _fx->super_burst(super->kind, _body(caster), _floor);
    Blow& blow = _strike(1 - caster);
    if (!super->on_self) blow.super = super->kind;
    const FighterView& fighter = *_sides[caster].fighter;
    if (fighter.pose() == FighterView::attack && fighter.seconds() == 0) _sides[caster].gathers = GATHERS;
}
void VersusHud::_on_taunt(int seat, int ms) {
    const int side = _side_of(seat);
    _watch.note(fmt("taunt %d %dms", seat, ms));
    if (!_live() || side < 0) return;
    const Color color = side ? Palette->NEON_MAGENTA : Palette->NEON_CYAN;
    FighterView& fighter = *_sides[side].fighter;
    if (!_sides[side].down && fighter.pose() != FighterView::win) {
        fighter.play(FighterView::taunt);
        _sides[side].taunts = float(ms) / 1000;
    }
    fighter.flash(color, 0.4f);
    _fx->burst(VersusFx::ground, {_body(side).x, _floor - 4}, color, 1.2f);
    _now.pops.push_back({side, -TAUNT_HEALS});
    _voice(side, "taunt", true);
}

// ---- Blows

VersusHud::Blow& VersusHud::_strike(int to) {
    for (Blow& blow : _now.blows)
        if (blow.to == to) return blow;
    Side& attacker = _sides[1 - to];
    if (!_now.outcome && !_over && !attacker.down) {
        attacker.fighter->play(FighterView::attack);
        _voice(1 - to, "attack");
    }
    return _now.blows.emplace_back(Blow{.to = to, .in = Fighters::impact_seconds(attacker.skin)});
}
void VersusHud::_step_blows(float seconds) {
    for (Blow& blow : _now.blows)
        if (_sides[1 - blow.to].fighter->pace > 0) blow.in -= seconds;
    for (size_t i = 0; i < _now.blows.size();) {
        if (_now.blows[i].in > 0) {
            ++i;
            continue;
        }
        Blow blow = _now.blows[i];
        _now.blows.erase(_now.blows.begin() + long(i));
        blow.decides = blow.damage > 0 && _health(blow.to) <= 0;   // servers tell blow and health in either order
        _land(blow);
    }
    if (!_now.outcome || !_now.blows.empty() || _sides[0].flies || _sides[1].flies) return;
    _now.outcome_in -= seconds;
    if (_now.outcome_in <= 0) _show_outcome();
}

void VersusHud::_land(const Blow& blow) {
    if (!_sides[blow.to].seat) return;
    const Force& force = blow.decides             ? DECIDING
                       : blow.weight == super     ? SUPER
                       : blow.weight == knockdown ? KNOCKDOWN
                                                  : JAB;
    const bool heavy = &force != &JAB;
    const Manner& manner = *_sides[1 - blow.to].manner;
    const float power = force.power + (heavy ? 0 : std::min(0.5f, 0.04f * float(blow.damage)));
    const Rect view = _sides[blow.to].fighter->rect();
    const Vec2 at{_body(blow.to).x + (blow.to ? -0.05f : 0.05f) * view.h, view.y + manner.hits.y * view.h};
    _throw_back(blow, power, heavy);
    _light_up(blow, at, power, heavy);
    _arena->cheer(force.cheer);
    _stop_for(force.stop * manner.weight);
    if (blow.decides || blow.weight == super) {   // for a moment only the blow shows
        _arena->blaze(at, on_stage(Palette->NEON_MAGENTA), 0.7f * force.stop);
        for (Side& side : _sides) side.fighter->darken(0.7f * force.stop);
    }
    if (blow.decides) {
        _now.slow = SLOW_SECONDS + force.stop;
        _now.outcome_in = OUTCOME_AFTER * 0.5f;
        _cutin->end();
        _say("K.O.", Palette->NEON_YELLOW, {}, 1300, 130);
        Audio->announce("ann_ko");
    }
    _shake_by(force.shake * manner.weight);
    _zoom = std::max(_zoom, force.zoom);
    _camera->set_pivot({at.x / std::max(1.f, size().x), at.y / std::max(1.f, size().y)});
    Audio->play_sfx(manner.sound, manner.pitch);
    if (heavy) Audio->play_sfx("spec_crash");
    _voice(blow.to, "hit");
}

void VersusHud::_throw_back(const Blow& blow, float power, bool heavy) {
    Side& victim = _sides[blow.to];
    const Vec2 throws = _sides[1 - blow.to].manner->throws;
    FighterView& fighter = *victim.fighter;
    const bool strikes_too =
        fighter.pose() == FighterView::attack && fighter.seconds() < Fighters::impact_seconds(victim.skin);
    if (!victim.down && (heavy || !strikes_too)) {
        fighter.play(FighterView::hit);
        victim.hurt = victim.gathers = 0;
    }
    fighter.flash({1, 1, 1}, heavy ? 0.2f : 0.12f);
    victim.speed = {(260 + 330 * power) * throws.x, blow.decides ? 720 : (heavy ? 240 : 90) * power * throws.y};
    victim.took_off = victim.speed.y;
    victim.flies = heavy;
    victim.down |= blow.decides && _now.outcome.has_value();
    victim.ghost_waits = 0.45f;
    victim.flash = 0.18f;
    if (blow.damage > 0 && !blow.decides) _now.pops.push_back({blow.to, blow.damage});
}

void VersusHud::_light_up(const Blow& blow, Vec2 at, float power, bool heavy) {
    const Color color = on_stage(heavy ? Palette->NEON_MAGENTA : Palette->NEON_YELLOW);
    if (!blow.super.empty()) _fx->super_burst(blow.super, at, _floor);
    _fx->blow(_sides[1 - blow.to].mark, at, _tall * (0.48f + 0.19f * power), blow.to == 0);
    if (heavy) {
        _fx->burst(VersusFx::ground, {at.x, _floor - 2}, on_stage(Palette->NEON_CYAN), power);
        _fx->burst(VersusFx::dust, {at.x, _floor}, {0.8f, 0.78f, 0.9f}, power);
        _fx->burst(VersusFx::cells, at, color, power, _floor);
    }
    _arena->light(at, color, heavy ? 1 : 0.4f);
}

void VersusHud::_fall(int side) {   // a fighter who was thrown into the air hits the floor
    const Vec2 at{_body(side).x, _floor};
    _fx->burst(VersusFx::dust, at, {0.8f, 0.78f, 0.9f}, 1.3f);
    _fx->burst(VersusFx::ground, at, {0.8f, 0.78f, 0.9f, 0.6f}, 0.8f);
    _shake_by(5);
    Audio->play_sfx("spec_thud", 0.8f);
}

void VersusHud::_stop_for(float seconds) { _now.stopped = std::max(_now.stopped, seconds); }
void VersusHud::_shake_by(float units) {
    if (effects().screen_shake) _shake = std::max(_shake, units);
}
void VersusHud::_step_camera(float seconds) {
    // The camera follows both fighters
    const float middle = (_sides[0].fighter->shift().x + _sides[1].fighter->shift().x) / 2;
    _pan += ((effects().screen_shake ? std::clamp(-0.8f * middle, -MOST_PAN, MOST_PAN) : 0) - _pan)
          * std::min(1.f, 14 * seconds);
    if (std::abs(_pan) < 0.2f) _pan = 0;
    if (_shake <= 0 && _zoom <= 0 && _pan == 0 && _camera->shift() == Vec2()) return;
    _shake = std::max(0.f, _shake - (7.5f * _shake + 6) * seconds);
    if (_now.stopped <= 0) _zoom = std::max(0.f, _zoom - (5 * _zoom + 0.02f) * seconds);
    _camera->set_shift({_pan + fx_random.real(-_shake, _shake), 0.6f * fx_random.real(-_shake, _shake)});
    _camera->set_scale({1 + _zoom, 1 + _zoom});
}

// ---- Voices: seldom enough that they don't wear out

void VersusHud::_voice(int side, const std::string& event, bool forced) {
    const std::string who = Fighters::voice(_sides[side].skin);
    if (who.empty() || !_live()) return;
    const int64_t now = now_ms();
    std::deque<int64_t>& times = _voices[who];
    while (!times.empty() && now - times.front() > VOICE_WINDOW_MS) times.pop_front();
    const float chance = event == "attack" ? 0.28f : 0.45f;
    if (!forced && (now - _voice_ms < VOICE_GAP_MS || times.size() >= VOICES_IN_WINDOW || fx_random.real() > chance))
        return;
    times.push_back(now);
    _voice_ms = now;
    const std::string take = event == "attack" && fx_random.range(0, 1) ? "attack2" : event,
                      path = fmt("assets/audio/sfx/vs_%s_%s.wav", who, take);
    const int busy = event == "super" ? 0 : Audio->voice_busy_ms();
    _watch.note(fmt("voice %s_%s", who, take));
    const auto speak = [this, path, side] {
        if (_live()) Audio->play_voice_side(path, side ? 1 : -1);
    };
    if (forced && busy > 0) after_ms(this, busy + 90, speak);
    else speak();
}
