#include "ui/kit/scenes/menu_logo.h"
#include "base/beat.h"
#include "core/audio.h"
#include "core/effects.h"
#include "core/palette.h"
#include "core/themes.h"

MenuLogo::MenuLogo() : PictureBox(load_picture(Palette->logo)) {
    set_own_tint(Palette->logo_tint);
    if (effects().lively()) _power_on();
    if (!live_theme().logo_wobbles) return;
    shown_changed.connect(
        this, [this] { _frames = shown() ? each_beat(this, [this](float seconds) { _wobble(seconds); }) : Wait(); });
}

void MenuLogo::_power_on() {
    const Color base = Palette->logo_tint, bright = base.mix(Color().alpha(base.a), 0.35f);
    const Color soft{base.r * 0.66f, base.g * 0.66f, base.b * 0.66f, base.a * 0.72f};
    const auto blend = [this](int ms, Color from, Color to, Ease ease = Ease::linear) {
        return Move(ms, [this, from, to](float part) { set_own_tint(from.mix(to, part)); }, ease);
    };
    set_own_tint(base.alpha(0));
    _light = animate(this, {{500}, blend(100, base.alpha(0), bright), blend(60, bright, soft), blend(50, soft, bright),
                               blend(300, bright, base), Move([this, blend, base, soft] {
                                   _light = animate(this,
                                       {blend(2000, base, soft, Ease::sine), blend(2000, soft, base, Ease::sine)}, 0);
                               })});
}
void MenuLogo::_wobble(float seconds) {
    if (effects().ambience == 0) return set_turn(0);
    _seconds += seconds;
    _beat += (std::clamp(Audio->music_band(40, 150), 0.f, 1.f) - _beat) * std::min(seconds * 5, 1.f);
    set_turn(std::sin(2.4f * _seconds) * (3 + 2.5f * _beat) * TAU / 360);
}
