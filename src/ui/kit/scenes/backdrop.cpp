#include "ui/kit/scenes/backdrop.h"
#include "base/beat.h"
#include "base/clock.h"
#include "core/effects.h"
#include "core/palette.h"
#include "core/themes.h"
#include "game/game.h"
#include "platform/system/files.h"
#include "ui/kit/layers.h"
#include "ui/kit/scenes/synth_background.h"

Backdrop::Backdrop(Control& screen) : _layers(&screen.add()), _post(&screen.add()) {
    for (Control* part : {_layers, _post}) part->set_pointer(Pointer::ignore);
    _post->set_level(Layer::POST_EFFECT);
    _post->set_screen_effect({"synth_post"});
    apply_theme();
    apply_crt();
    Palette->theme_changed.connect(this, [this] { _new_theme.ask(); });
    Game->lines_event.connect(this, &Backdrop::_clear_react);
    scene.resized.connect(this, [this] {   // an upright window may have a picture of its own
        if (_tall != (scene.size().y > scene.size().x)) _new_theme.ask();
    });
}

// ---- The layers ----

std::string Backdrop::_picture_path() const {
    if (Palette->chrome == "winxp") return {};
    const std::string upright(live_theme().upright_backdrop);
    return _tall && !upright.empty() && file_exists(upright) ? upright : Palette->backdrop;
}
static PictureBox* add_picture(Control& layers, const Picture& picture) {
    return picture ? &layers.add<PictureBox>(picture, Fit::cover) : nullptr;
}

void Backdrop::apply_theme() {
    const bool classic = Palette->chrome == "winxp";
    _layers->clear();
    _tall = scene.size().y > scene.size().x;
    _picture = _lobby = nullptr;
    _animated = nullptr;
    if (classic) {
        _layers->add<Panel>(Box{.fill = Palette->BG_DEEP});
    } else {
        const std::string path = _picture_path();
        _picture = add_picture(*_layers, path.empty() ? Picture() : load_picture(path));
        if (_picture && _tall) _picture->keep_in_view({live_theme().motif, 0.5f});
        _animated = &_layers->add<SynthBackground>(_picture ? Ground::picture : Ground::own);
    }
    _wash = &_layers->add<Panel>(Box{.fill = Color()});
    if (const std::string_view lobby = live_theme().lobby; !classic && !lobby.empty())
        _lobby = add_picture(*_layers, _in_lobby ? load_picture(lobby) : load_soon(lobby));
    _layers->walk([](Control& c) { return c.set_pointer(Pointer::ignore), true; });
    show_lobby_picture(_in_lobby);
    set_calm(_calm);
    _show_reaction();
    apply_hue();
}
void Backdrop::apply_hue() {
    const float degrees = float(effects().backdrop_hue);
    const Effect effect = std::fabs(degrees) > 0.01f ? Effect{"hue", {degrees * TAU / 360}} : Effect{};
    for (Control* part : std::initializer_list<Control*>{_picture, _animated, _lobby})
        if (part) part->set_effect(effect);
}
void Backdrop::apply_bg_effects() {
    const bool covered = _lobby && _in_lobby;
    if (_animated) _animated->set_visible(!covered && (effects().bg_effects || !_picture));
}
void Backdrop::apply_crt() { _post->set_visible(effects().effects_enabled && effects().crt_effect); }

void Backdrop::show_lobby_picture(bool on) {
    _in_lobby = on;
    if (_lobby) _lobby->set_visible(on);
    apply_bg_effects();
}
void Backdrop::set_calm(bool on) {
    _calm = on;
    // Themes without a picture have animated letters and bars, which distract more
    const float calm = _picture ? 0.6f : 0.35f;
    if (_animated) _animated->fade_to(on ? calm : 1, 600, Ease::sine);
}

// ---- Answers to cleared rows ----

void Backdrop::_clear_react(int rows) {
    _combo = _last_clear_ms && now_ms() - _last_clear_ms < 4000 ? _combo + 1 : 1;
    _last_clear_ms = now_ms();
    _react = std::min(1.6f, _react + 0.35f + 0.18f * float(std::min(rows, 4)) + 0.06f * float(std::min(_combo, 8)));
    if (rows >= 4) _white = 1;
    if (!_reacting.running()) _reacting = each_beat(this, [this](float seconds) { _react_step(seconds); });
}
void Backdrop::_react_step(float seconds) {
    _react = std::max(0.f, _react - 1.1f * seconds);
    _white = std::max(0.f, _white - 1.6f * seconds);
    _show_reaction();
    if (_react == 0 && _white == 0) _reacting.stop();
}
void Backdrop::_show_reaction() {
    const float strength = effects().effects_enabled ? effects().ambience_mul() : 0, lit = _react * strength,
                white = _white * strength;
    if (_animated) _animated->flare = lit;
    const Color rest = Palette->backdrop_tint;
    const float more = std::min(lit, 1.f) * 0.5f;
    if (_picture) _picture->set_own_tint({rest.r + more, rest.g + more, rest.b + more, rest.a});
    _wash->set_own_tint(
        Palette->NEON_MAGENTA.lighter(std::min(white, 1.f)).alpha(std::min(lit * 0.1f + white * 0.16f, 1.f)));
}
