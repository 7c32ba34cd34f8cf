#include "platform/system/window.h"
#include "base/beat.h"
#include "base/clock.h"
#include "base/frame.h"
#include "base/frame_loop.h"
#include "base/jobs.h"
#include "base/log.h"
#include "platform/drawing/gl.h"
#include "platform/drawing/shaders.h"
#include "platform/sound/audio.h"
#include "platform/system/display.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include <SDL.h>
#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <thread>
#ifdef __EMSCRIPTEN__
#include <emscripten/html5.h>
#endif
#ifdef __linux__
#include <pwd.h>
#include <unistd.h>
#endif

std::vector<std::string> arguments;
Window window;
Pads pads;

std::optional<std::string> argument(std::string_view name) {
    for (const std::string_view word : arguments)
        if (word.starts_with(name) && (word.size() == name.size() || word[name.size()] == '='))
            return std::string(word.substr(std::min(word.size(), name.size() + 1)));
    return {};
}

void read_window_events();   // window_events.cpp
void open_pads(), close_pads();

namespace {
struct Program {
    volatile std::sig_atomic_t ends = false;
    bool loads = true, restarts = false, vsync = true, hidden = false;
    int exit_code = 0, frame_cap = 0;
} program;

SDL_Window* handle() { return display.window; }
int screen_index() { return handle() ? std::max(0, SDL_GetWindowDisplayIndex(handle())) : 0; }

// The frame is over: waits until the next one is due.
void wait_for_next(int64_t began, bool shown) {
    const float rate = std::max(60.f, window.refresh_rate());
    float frames = rate;   // the rate for a still screen, where nothing else waits
    // Showing a picture has already waited for the screen, unless the driver doesn't wait
    if (shown) frames = program.vsync ? rate * 1.1f : 1e6f;
    if (program.frame_cap > 0) frames = std::min(frames, float(program.frame_cap));
    const int64_t left = began + int64_t(1e6f / frames) - now_us();
    if (left > 0) std::this_thread::sleep_for(std::chrono::microseconds(left));
}
bool one_frame() {   // true: the window shows a new picture
    bool changed = false;
    {
        const Timed timed(frame_time);
        run_frame({read_window_events, [] { display.layout(); },
            [&changed] {
                if (program.hidden) free_dead_textures();
                else changed = display.draw() && display.paint();
            }});
    }
    if (!changed) return false;
    display.screen->show_in_window(window.pixels());
    SDL_GL_SwapWindow(handle());
    return true;
}
}

static void set_icon() {
    const Pixels icon = load_pixels("assets/images/icon.png").scaled(64, 64);
    if (!icon) return;
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(
        const_cast<uint8_t*>(icon.rgba.data()), 64, 64, 32, 64 * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(handle(), surface);
    SDL_FreeSurface(surface);
}

void window_hidden(bool hidden) {   // nothing is shown meanwhile, the rest goes on
    program.hidden = hidden;
    if (!hidden) display.redraw();
}

#ifdef __linux__
// Finds HOME where it is missing, as when a service started the game. This happens before main(), because settings,
// fonts and folders are looked for there.
[[maybe_unused]] static const bool home_found = [] {
    const char* home = std::getenv("HOME");
    const passwd* user = home && *home ? nullptr : ::getpwuid(::getuid());
    return user && user->pw_dir && ::setenv("HOME", user->pw_dir, 1) == 0;
}();
#endif

#ifdef __EMSCRIPTEN__
void type_from_page(const Value& change);         // web/typing.cpp
void finish_pictures(), look_for_fonts_again();   // drawing/picture.cpp, text/font.cpp

// The page calls for each frame, so main() ends here while the game goes on: what it needs may not lie on the stack.
static void run_in_page() {
    const auto frame = [] {
        one_frame();
        // The page has shown its own picture until now
        if (program.loads && frame_number() >= 2 && cold_shaders() == 0) {
            program.loads = false;
            call_page("zvStarted", {});
            open_sound();
            open_pads();
        }
        if (!program.ends) return;
        emscripten_cancel_main_loop();
        window.closing.emit();
        finish_jobs();
        call_page(program.restarts ? "zvRestart" : "zvLeave", {});
    };
    static Owner page;
    page_called.connect(&page, [](const std::string& what, const Value& value) {
        if (what == "zvTyped") type_from_page(value);
        if (what == "zvKeyboard") pretended_devices.keyboard_height = float(value.real()) * window.pixels().y;
        if (what == "zvLater" && mount_pack(value.text())) finish_pictures(), look_for_fonts_again();
        if (what == "zvTouched") one_frame();   // a phone opens its keyboard only while the page hears of the touch
        if (what != "zvClosing") return;
        window.closing.emit();
        finish_jobs();   // what is saved then
    });
    // A hidden page gets no frames
    const auto on_visibility = [](int, const EmscriptenVisibilityChangeEvent* event, void*) -> EM_BOOL {
        static long timer = 0;
        // We ask for 100 ms; browsers grant hidden pages one call a second
        if (event->hidden && !timer) timer = emscripten_set_interval([](void*) { one_frame(); }, 100, nullptr);
        if (!event->hidden) emscripten_clear_interval(std::exchange(timer, 0));
        window_hidden(event->hidden);
        return true;
    };
    emscripten_set_visibilitychange_callback(nullptr, false, on_visibility);
    emscripten_set_main_loop(frame, 0, true);
}
#endif

int run_program(std::string_view title, Vec2 pixels, const std::function<void()>& start) {
    if (!display.open(title, pixels, window.compatible || is_browser(), false)) return 1;
    window.set_vsync(program.vsync);
    set_slow_beat(gl.painted_by_processor);
    display.resize(window.pixels());
    display.layout();
#ifndef __EMSCRIPTEN__
    open_sound();
#endif
    SDL_StopTextInput();
    start();
    warm_shaders();             // one a frame
    SDL_ShowWindow(handle());   // with the size and mode that it was given meanwhile
#ifdef __EMSCRIPTEN__
    run_in_page();
#endif
#ifdef SIGHUP
    std::signal(SIGHUP, [](int) { program.ends = true; });   // the terminal was closed
#endif
    while (!program.ends) {
        const int64_t began = now_us();
        const bool shown = one_frame();
        if (frame_number() == 2) set_icon(), open_pads();   // they take a while: the first picture comes first
        wait_for_next(began, shown);
    }
    SDL_HideWindow(handle());   // before saving, which may take a moment
    window.closing.emit();
    finish_jobs();
    scene.root().clear();
    close_sound();
    close_pads();
    display.close();
    SDL_Quit();
    if (program.restarts) {
        std::vector<std::string> command{program_path()};
        command.insert(command.end(), arguments.begin(), arguments.end());
        Process next;
        if (!next.start(command)) return 1;
    }
    return program.exit_code;
}
void quit(int code) {
    program.ends = true;
    program.exit_code = code;
}
void restart_program() {
    program.restarts = true;
    quit();
}

// ---- The window ----

Window::Mode Window::mode() const {
    const Uint32 flags = handle() ? SDL_GetWindowFlags(handle()) : 0;
    return flags & SDL_WINDOW_FULLSCREEN ? fullscreen
         : flags & SDL_WINDOW_MINIMIZED  ? minimised
         : flags & SDL_WINDOW_MAXIMIZED  ? maximised
                                         : normal;
}
void Window::set_mode(Mode wanted) {
    if (!handle() || mode() == wanted) return;
    if (wanted != minimised)
        SDL_SetWindowFullscreen(handle(), wanted == fullscreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    if (wanted == normal) SDL_RestoreWindow(handle());
    if (wanted == maximised) SDL_MaximizeWindow(handle());
    if (wanted == minimised) SDL_MinimizeWindow(handle());
}
void Window::set_turn(Turn turn) {
    constexpr const char* SIDES[] = {"LandscapeLeft LandscapeRight Portrait PortraitUpsideDown",
        "LandscapeLeft LandscapeRight", "Portrait PortraitUpsideDown"};
    SDL_SetHint(SDL_HINT_ORIENTATIONS, SIDES[turn]);
}
void Window::set_vsync(bool on) {
    program.vsync = on;
    if (!handle()) return;
    // In the browser, the page's frames would no longer wait for the screen
    if (!is_browser()) SDL_GL_SetSwapInterval(on ? 1 : 0);
    display.redraw();
}
void Window::set_frame_cap(int frames) { program.frame_cap = std::max(0, frames); }
void Window::flash() {
    if (handle()) SDL_FlashWindow(handle(), SDL_FLASH_UNTIL_FOCUSED);
}
void Window::come_forward() {
    if (!handle()) return;
    if (mode() == minimised) SDL_RestoreWindow(handle());
    SDL_RaiseWindow(handle());
    flash();   // where the system lets no window take the focus
}
Vec2 Window::pixels() const {
    int w = 0, h = 0;
    if (handle()) SDL_GL_GetDrawableSize(handle(), &w, &h);
    return {float(w), float(h)};
}
Vec2 Window::usable_pixels() const {
    SDL_Rect r{};
    int top = 0, left = 0, bottom = 0, right = 0;
    SDL_GetDisplayUsableBounds(screen_index(), &r);
    if (handle()) SDL_GetWindowBordersSize(handle(), &top, &left, &bottom, &right);   // known once it is shown
    return Vec2{float(r.w - left - right), float(r.h - top - bottom)} * (1 / display.points_a_pixel());
}
void Window::reshape(Vec2 pixels) {
    const Vec2 points = pixels * display.points_a_pixel();
    if (handle()) SDL_SetWindowSize(handle(), int(points.x), int(points.y));
}
void Window::resize(Vec2 pixels) {
    if (!handle()) return;
    reshape(pixels);
    SDL_SetWindowPosition(handle(), int(SDL_WINDOWPOS_CENTERED_DISPLAY(screen_index())),
        int(SDL_WINDOWPOS_CENTERED_DISPLAY(screen_index())));
}
void Window::set_min_pixels(Vec2 pixels) {
    // Phones and browsers have windows of any size, also when a desktop pretends to be one
    if (!handle() || is_phone() || is_browser()) return;
    const Vec2 room = usable_pixels();
    if (room.x > 0) pixels = {std::min(pixels.x, room.x), std::min(pixels.y, room.y)};
    pixels = pixels * display.points_a_pixel();
    SDL_SetWindowMinimumSize(handle(), std::max(1, int(pixels.x)), std::max(1, int(pixels.y)));
}
float Window::dpi() const {
    float dpi = 0;
    return SDL_GetDisplayDPI(screen_index(), &dpi, nullptr, nullptr) || dpi <= 0 ? 96 : dpi;
}
float Window::refresh_rate() const {
    SDL_DisplayMode mode{};
    if (!SDL_GetCurrentDisplayMode(screen_index(), &mode) && mode.refresh_rate > 0) return float(mode.refresh_rate);
    return !SDL_GetCurrentDisplayMode(0, &mode) ? float(mode.refresh_rate) : 0;
}
bool Window::focused() const { return handle() && SDL_GetWindowFlags(handle()) & SDL_WINDOW_INPUT_FOCUS; }

// ---- What the tree asks ----

void window_show_cursor(Cursor cursor) {
    if (!handle()) return;
    static SDL_Cursor* const cursors[] = {
        SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_ARROW), SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_HAND)};
    SDL_SetCursor(cursors[size_t(cursor)]);
}
void window_typing(bool on, Rect caret) {
    if (!handle()) return;
    const float points = scene.density() * display.points_a_pixel();
    const SDL_Rect area{int(caret.x * points), int(caret.y * points), std::max(1, int(caret.w * points)),
        std::max(1, int(caret.h * points))};
    if (on) SDL_SetTextInputRect(&area);
    if (on != bool(SDL_IsTextInputActive())) on ? SDL_StartTextInput() : SDL_StopTextInput();
    call_page("zvTyping", {on});
}
float window_keyboard_height() { return pretended_devices.keyboard_height; }
