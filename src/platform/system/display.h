// The graphics context and the picture of the screen, for the window and for Headless.
#pragma once
#include "platform/drawing/surface.h"

struct SDL_Window;

struct Display {
    SDL_Window* window = nullptr;
    std::unique_ptr<Surface> screen;

    // Opens the window with OpenGL 3.3, or ES 3.0 when compatible; the other one when that fails. Offscreen: without
    // any display.
    bool open(std::string_view title, Vec2 pixels, bool compatible, bool offscreen);
    void close();
    void resize(Vec2 pixels);       // takes effect with the next frame, once for many calls
    void layout();                  // stage of a frame
    bool draw();                    // stage of a frame: lists what is to be seen; false when nothing has changed
    bool paint();                   // what was listed last; false when the screen shows it already
    void redraw();                  // all of it
    float points_a_pixel() const;   // the system counts in points, 2 or 3 pixels each on fine screens

private:
    void _empty_atlas(int spare_pages);

    void* _context = nullptr;
    Vec2 _pixels{}, _resized{};
    Composition _listed;
    bool _unpainted = false;      // whether `_listed` is still to be painted
    int64_t _atlas_emptied = 0;   // in which frame
    int _pages_needed = 1;        // by all that was shown since then; 0: not drawn yet
};
extern Display display;

// by Headless
struct PretendedDevices {
    int pads = 0;
    float keyboard_height = 0;
};
extern PretendedDevices pretended_devices;
