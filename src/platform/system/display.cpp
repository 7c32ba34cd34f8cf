#include "platform/system/display.h"
#include "base/clock.h"
#include "base/frame_loop.h"
#include "base/log.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include <SDL.h>
#include <cstdlib>
#ifdef __GLIBC__
#include <dlfcn.h>
#include <malloc.h>
#endif

Display display;
PretendedDevices pretended_devices;
Counter frame_time("frame_time"), graphics_time("graphics_time"), used_memory("used_memory"),
    texture_memory("texture_memory");
static Counter draw_time("draw_time");

static SDL_Window* make_window(const std::string& title, Vec2 pixels, bool es, bool offscreen, void*& context) {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, es ? SDL_GL_CONTEXT_PROFILE_ES : SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, es ? 0 : 3);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    const Uint32 flags =
        SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_HIDDEN | (offscreen ? 0 : SDL_WINDOW_RESIZABLE);
    SDL_Window* made = SDL_CreateWindow(
        title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(pixels.x), int(pixels.y), flags);
    context = made ? SDL_GL_CreateContext(made) : nullptr;
    if (context && gl.load()) return made;
    log_warning("OpenGL%s: %s", es ? " ES 3.0" : " 3.3", SDL_GetError());
    if (context) SDL_GL_DeleteContext(context);
    if (made) SDL_DestroyWindow(made);
    return nullptr;
}

void tell_problem(std::string_view title, std::string_view text) {
    log_warning("%s", text);
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, std::string(title).c_str(), std::string(text).c_str(), nullptr);
}

bool Display::open(std::string_view title, Vec2 pixels, bool compatible, bool offscreen) {
#ifdef __GLIBC__
    // Pictures come and go. Keeping their memory is quicker than asking the system for new memory each time
    mallopt(M_MMAP_THRESHOLD, 4 << 20);
    mallopt(M_TRIM_THRESHOLD, 16 << 20);   // but memory for large pictures that workers have read goes back

    // By itself, Xlib ends the program at the first error, such as that of an updated graphics driver before a restart.
    // The player has to read what is wrong instead.
    using OnError = int (*)(void* display, void* error);
    void* const x11 = offscreen ? nullptr : ::dlopen("libX11.so.6", RTLD_LAZY);
    if (void* const set = x11 ? ::dlsym(x11, "XSetErrorHandler") : nullptr)
        reinterpret_cast<OnError (*)(OnError)>(set)([](void*, void*) { return 0; });
#endif
    if (offscreen) {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");   // else SDL turns Ctrl+C into an event that nobody reads
    }
#ifdef SDL_HINT_IME_SUPPORT_EXTENDED_TEXT
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
#endif
    if (SDL_InitSubSystem(SDL_INIT_VIDEO)) {
        log_warning("No display: %s", SDL_GetError());
        return false;
    }
    if (!SDL_GetHint(SDL_HINT_VIDEODRIVER) && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen") {
        const bool hosts = !arguments.empty();   // or does something else that a switch asks for
        log_warning(hosts ? "There is no display: the game runs, but nobody sees it" : "There is no display.");
        if (!hosts) return false;
    }
    for (const bool es : {compatible, !compatible})
        if (!window) window = make_window(std::string(title), pixels, es, offscreen, _context);
    if (!window && !offscreen)
        tell_problem(title,
            "This needs OpenGL 3.3 or OpenGL ES 3.0. A newer graphics driver may bring it. If yours has just been updated, restart the computer first.");
    // Global objects may free textures after the driver has ended
    static const int once = std::atexit([] { gl.ready = false; });
    (void)once;
    return window != nullptr;
}
void Display::close() {
    screen.reset();
    free_dead_textures();
    gl.ready = false;
    if (_context) SDL_GL_DeleteContext(_context);
    if (window) SDL_DestroyWindow(window);
    _context = nullptr;
    window = nullptr;
}

void Display::resize(Vec2 pixels) { _resized = pixels; }
void Display::layout() {
    if (!(_resized == _pixels)) {
        _pixels = _resized;
        scene_resize(_pixels, {});
    }
    scene_layout();
}
float Display::points_a_pixel() const {
    int points = 0, pixels = 0;
    if (window) SDL_GetWindowSize(window, &points, nullptr), SDL_GL_GetDrawableSize(window, &pixels, nullptr);
    return pixels > 0 ? float(points) / float(pixels) : 1;
}
void Display::redraw() {
    screen.reset();
    _unpainted = false;
}

static void count_memory() {
    static int64_t memory = 0, next = 0;
    if (now_ms() >= next) memory = memory_used() / 1024, next = now_ms() + 1000;
    used_memory.add(memory);
    texture_memory.add((texture_bytes + atlas.bytes()) / 1024);
}

// Letters and small pictures that nobody shows any more go when nothing moves, or when they have become many.
void Display::_empty_atlas(int spare_pages) {
    if (!_pages_needed || atlas.pages() <= _pages_needed + spare_pages || frame_number() < _atlas_emptied + 600) return;
    _atlas_emptied = frame_number();
    _pages_needed = 0;
    // Shows the last frame while its letters are still there. Before a new frame this is impossible: some of its
    // controls may be gone
    if (spare_pages == 0) paint();
    atlas.clear();
    scene_redraw_all();
}

bool Display::draw() {
    const Timed timed(draw_time);
    count_memory();
    free_dead_textures();
    _empty_atlas(3);
    const int w = std::max(1, int(_pixels.x)), h = std::max(1, int(_pixels.y));
    const bool fresh = !screen || screen->width() != w || screen->height() != h;
    if (fresh) screen = std::make_unique<Surface>(w, h);
    const bool changed = scene_draw(_listed, fresh || Texture::any_painted);
    Texture::any_painted = false;
    if (!changed) {
        _empty_atlas(0);
        return false;
    }
    if (!_pages_needed) _pages_needed = atlas.pages();
    return _unpainted = true;
}
bool Display::paint() {
    const Timed timed(graphics_time);
    return std::exchange(_unpainted, false) && screen->update(_listed);
}

Map graphics_facts() {
    if (!gl.ready) return {};
    const auto read = [](GLenum what) { return std::string(reinterpret_cast<const char*>(gl.GetString(what))); };
    return {{"adapter", read(GL_RENDERER)}, {"maker", read(GL_VENDOR)}, {"version", read(GL_VERSION)},
        {"compatible", gl.es}};
}
