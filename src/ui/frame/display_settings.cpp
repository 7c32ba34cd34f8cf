#include "ui/frame/display_settings.h"
#include "core/device.h"
#include "core/settings.h"
#include "platform/controls/control.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include <cmath>

static constexpr Vec2 DESIGN{1280, 860};   // the interface is laid out for this shape
// Part of a large screen that the window takes until the player changes its size
static constexpr float FIRST_PART = 0.8f;
static constexpr int MAXIMISED = 100'000;   // stands for a maximised window in Settings->window_width
static bool has_own_window() { return !is_phone() && !is_browser() && !SettingsStore::is_steam_deck(); }

// The size of a window with this width and the design's shape, made smaller if the screen has no room for it.
static Vec2 window_of(float width) {
    const Vec2 room = window.usable_pixels();
    if (room.x > 0 && room.y > 0) width = std::min({width, room.x, room.y * DESIGN.x / DESIGN.y});
    return {std::round(width), std::round(width * DESIGN.y / DESIGN.x)};
}
static Vec2 chosen_window() {
    const Vec2 room = window.usable_pixels();
    const float first = std::max(DESIGN.x, FIRST_PART * std::min(room.x, room.y * DESIGN.x / DESIGN.y));
    const int left = Settings->window_width;
    if (left <= 0 || left == MAXIMISED) return window_of(first);
    // The width that the player has left. If the screen is too low for the design's shape, only the height is reduced
    const Vec2 shaped = window_of(float(left));
    return {room.x > 0 ? std::min(float(left), room.x) : shaped.x, shaped.y};
}

void open_window_as_left() {
    if (is_browser()) return;
    if (has_own_window()) window.resize(chosen_window());
    if (is_phone() || SettingsStore::is_steam_deck()) window.set_mode(Window::fullscreen);
    else Settings->apply_fullscreen();
    if (has_own_window() && !Settings->start_fullscreen && Settings->window_width == MAXIMISED)
        window.set_mode(Window::maximised);
}

static void remember_fullscreen(DisplaySettings& display, bool on) {
    if (Settings->start_fullscreen == on) return;
    Settings->start_fullscreen = on;
    Settings->save_settings();
    display.fullscreen_changed.emit();
}

DisplaySettings::DisplaySettings(MainScreen&) {
    // Only once, so that the player's later changes stay
    if (SettingsStore::is_steam_deck() && !Settings->deck_perf_applied) {
        Settings->crt_effect = Settings->bg_effects = false;
        Settings->deck_perf_applied = true;
        Settings->save_settings();
    }
    Device::apply_cutout();
    apply_vsync();
    apply_fps_cap();
    if (is_browser()) {   // a page never begins in full screen, and Escape may end it at any time
        remember_fullscreen(*this, false);
        page_called.connect(this, [this](const std::string& what, const Value& on) {
            if (what == "zvFillsScreen") remember_fullscreen(*this, on.flag());
        });
    }
    if (!has_own_window()) return;
    window.set_min_pixels(window_of(DESIGN.x));   // smaller than DESIGN if a laptop's screen is too low
    _shape.ask();
    // The window may have been moved to a screen with another frame rate
    every_ms(this, 3000, [this] {
        if (_ceiling != auto_fps_ceiling()) apply_fps_cap();
    });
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

void DisplaySettings::toggle_fullscreen() {
    set_fullscreen(is_browser() ? !Settings->start_fullscreen : window.mode() != Window::fullscreen);
}
void DisplaySettings::set_fullscreen(bool on) {
    // The browser may refuse; the page reports when full screen has begun
    if (is_browser()) return void(call_page("zvFillScreen", {on}));
    window.set_mode(on ? Window::fullscreen : Window::normal);
    if (!on && has_own_window()) window.resize(chosen_window());
    remember_fullscreen(*this, on);
}

// Gives a window that the player has resized the design's shape again. Its width stays if the screen has room for it.
void DisplaySettings::_fit_window() {
    const Window::Mode mode = window.mode();
    const Vec2 now = window.pixels(), wanted = window_of(now.x);
    if (mode == Window::normal && std::abs(wanted.y - now.y) > 2) return window.reshape(wanted);
    if (mode == Window::fullscreen || mode == Window::minimised) return;
    const int width = mode == Window::maximised ? MAXIMISED : int(now.x), before = std::exchange(_width, width);
    if (before == 0 || std::abs(width - before) <= 2) return;   // the player hasn't resized the window
    Settings->window_width = width;
    Settings->save_settings_soon();
}

int chat_font_size() { return std::max(is_phone() ? 16 : 12, Settings->chat_font_size); }
int list_font_size() { return std::max(is_phone() ? 16 : 12, Settings->list_font_size); }
