#include "ui/frame/display_settings.h"
#include "core/device.h"
#include "core/settings.h"
#include "platform/controls/control.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include <cmath>

static constexpr Vec2 DESIGN{1280, 860};           // the interface is laid out for this shape
static bool has_own_window() { return !is_phone() && !is_browser() && !SettingsStore::is_steam_deck(); }

DisplaySettings::DisplaySettings(MainScreen&) {
    if (SettingsStore::is_steam_deck() && !Settings->deck_perf_applied) {   // once: what the player changes later stays
        Settings->crt_effect = Settings->bg_effects = false;
        Settings->deck_perf_applied = true;
        Settings->save_settings();
    }
    Device::apply_cutout();
    apply_vsync();
    apply_fps_cap();
    if ((is_phone() && !is_browser()) || SettingsStore::is_steam_deck()) window.set_mode(Window::fullscreen);
    else if (!is_browser()) Settings->apply_fullscreen();
    if (!has_own_window()) return;
    const Vec2 usable = window.usable_pixels();    // a small laptop's screen is lower than the first window
    const float part = usable.x > 0 && usable.y > 0 ? std::min({1.f, usable.x / DESIGN.x, usable.y / DESIGN.y}) : 1;
    window.set_min_pixels({std::floor(DESIGN.x * part), std::floor(DESIGN.y * part)});
    _shape.ask();
    every_ms(this, 3000, [this] { if (_ceiling != auto_fps_ceiling()) apply_fps_cap(); });   // it was moved to another screen
    scene.resized.connect(this, [this] { _shape.ask(); });
}

int DisplaySettings::auto_fps_ceiling() const { return std::max(60, int(std::lround(window.refresh_rate()))); }
void DisplaySettings::apply_fps_cap() {
    int cap = Settings->fps_cap;
    _ceiling = auto_fps_ceiling();
    if (cap <= 0) cap = SettingsStore::is_steam_deck() ? 60 : is_phone() || is_browser() ? 0 : _ceiling;
    window.set_frame_cap(cap);
}
void DisplaySettings::apply_vsync() {
    if (!is_phone()) window.set_vsync(Settings->vsync && !SettingsStore::is_steam_deck());
}

void DisplaySettings::toggle_fullscreen() { set_fullscreen(window.mode() != Window::fullscreen); }
void DisplaySettings::set_fullscreen(bool on) {
    window.set_mode(on ? Window::fullscreen : Window::normal);
    if (!on && has_own_window()) {
        const Vec2 usable = window.usable_pixels();
        window.resize({std::min(DESIGN.x, usable.x), std::min(DESIGN.y, usable.y)});
    }
    if (Settings->start_fullscreen != on) {
        Settings->start_fullscreen = on;
        Settings->save_settings();
    }
    fullscreen_changed.emit();
}

// A dragged window keeps the interface's shape, as long as the screen has room for it; its width decides.
void DisplaySettings::_fit_window() {
    if (window.mode() != Window::normal) return;
    const Vec2 now = window.pixels(), usable = window.usable_pixels();
    Vec2 wanted{now.x, std::round(now.x * DESIGN.y / DESIGN.x)};
    if (usable.y > 0 && wanted.y > usable.y) wanted = {std::round(usable.y * DESIGN.x / DESIGN.y), usable.y};
    if (std::abs(wanted.y - now.y) > 2) window.reshape(wanted);
}

int chat_font_size() { return std::max(is_phone() ? 16 : 12, Settings->chat_font_size); }
int list_font_size() { return std::max(is_phone() ? 16 : 12, Settings->list_font_size); }
