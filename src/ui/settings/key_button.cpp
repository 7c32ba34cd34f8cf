#include "ui/settings/key_button.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "ui/frame/input_router.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/toasts.h"
#include "ui/settings/options.h"

KeyButton::KeyButton(MainScreen& main, std::string action, bool pad)
    : _main(main), _action(std::move(action)), _pad(pad) {
    set_tooltip(pad ? tr("Tap, then press the new button")
                    : tr("Click, then press the new key. Hold to put back the default."));
    main.options->changed.connect(this, [this] {
        if (!_waits) _show();
    });
    _show();
    if (pad) return;
    went_down.connect(this, [this] {
        _was_reset = false;
        _hold = after_ms(this, HOLD_MS, [this] { _reset(); });
    });
    went_up.connect(this, [this] { _hold.stop(); });
}
void KeyButton::_show() {
    _waits = false;
    set_text(
        _pad ? Settings->pad_name(Settings->pad_input_for(_action)) : key_name(Key(Settings->keycode_for(_action))));
}
void KeyButton::press() {
    Button::press();
    if (_was_reset) return;   // the button was held to reset the key, and is let go now
    const Action<> done(this, [this] {
        _show();
        _main.options->changed.emit();   // others may have lost that key, or share it
    });
    if (_pad) _main.input_router->capture_pad(_action, done);
    else _main.input_router->capture_key(_action, done);
    _waits = true;
    set_text(_pad ? tr("press a button…") : tr("press a key…"));
}
void KeyButton::_reset() {
    if (!shown()) return;
    _was_reset = true;
    if (_waits) _main.input_router->capture_key({}, {});   // stops waiting for a key
    Settings->keybinds.erase(_action);
    Settings->refresh_input_map();
    Settings->save_settings();
    _main.options->changed.emit();
    _main.toasts->notice("⌨", tr("%s: back to its default key", label(_action)), Palette->NEON_CYAN);
}
void KeyButton::reset_all(MainScreen& main, bool pad) {
    (pad ? Settings->padbinds : Settings->keybinds) = {};
    Settings->refresh_input_map();
    Settings->save_settings();
    main.options->changed.emit();
    main.toasts->notice(pad ? "🎮" : "⌨",
        pad ? tr("Controller buttons back to the defaults") : tr("Keys back to the defaults"), Palette->NEON_CYAN);
}

std::string KeyButton::label(std::string_view action) {
    if (action == "target_prev") return tr("Previous target");
    if (action == "target_next") return tr("Next target");
    for (const auto& known : SettingsStore::ACTIONS)
        if (known.action == action) return tr(known.label);
    return std::string(action);
}
std::string KeyButton::clash(std::string_view action) {
    const int key = Settings->keycode_for(action);
    std::string others;
    for (const auto& other : SettingsStore::ACTIONS)
        if (key != 0 && other.action != action && Settings->keycode_for(other.action) == key)
            others += (others.empty() ? "" : ", ") + tr(other.label);
    return others;
}
