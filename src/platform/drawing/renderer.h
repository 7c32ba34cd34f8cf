// Between the tree of controls, the renderer and the window; nobody else includes it.
//
// A control draws into its Recording. To show a frame, the tree lists the recordings from bottom to top, levels
// sorted, each with its place, tint, clip and effect. Recordings stay valid until the control draws again:
// moving, tinting and clipping cost no draw callback.
#pragma once
#include "platform/drawing/canvas.h"
#include "platform/controls/control.h"
#include "platform/system/input.h"

struct Matrix {   // x' = xx x + xy y + at.x
    float xx = 1, xy = 0, yx = 0, yy = 1;
    Vec2 at{};

    Matrix() = default;
    explicit Matrix(const Transform&);
    static Matrix scaled(float factor) {
        Matrix m;
        m.xx = m.yy = factor;
        return m;
    }
    Vec2 operator()(Vec2 p) const { return {xx * p.x + xy * p.y + at.x, yx * p.x + yy * p.y + at.y}; }
    Matrix operator*(const Matrix& inner) const;   // first the inner one, then this
    Matrix inverse() const;                        // all zero when there is none
    float scale() const;                           // how much lengths grow, on average
    bool operator==(const Matrix&) const = default;
};

class Recording {
public:
    Recording();
    Recording(Recording&&) noexcept;
    Recording& operator=(Recording&&) noexcept;
    ~Recording();
    // Calls draw at once, for a control of that size. density: pixels a unit with all scales, as `place.scale()`.
    // Letters are made for this density, so record again when it has changed for good, but not in every frame of an
    // animation. Ink: for whatever texts leave out.
    void record(Vec2 size, float density, const Ink&, const std::function<void(Canvas&)>& draw, Filter = Filter::smooth,
        Blend = Blend::mix);
    bool empty() const;
    float density() const;   // 0: nothing recorded yet
    bool sharp() const;      // false: letters kept changing their size; draw again once they may stand still
    const struct Strokes* strokes() const { return _data.get(); }

private:
    std::unique_ptr<Strokes> _data;
};

struct Clip {       // what a control with set_clip() leaves of itself and its children
    Matrix place;   // as of the control
    Rect area;      // in its units
    Corners radius{};
    int outer = -1;   // the clip around this one, by index
};
struct Layer {   // one control's drawing
    const Recording* recording = nullptr;
    Matrix place;    // from the control's units to pixels
    Vec2 size{};     // of the control, for effects
    Color tint{};    // all multipliers
    int clip = -1;   // index in `clips`
    const Effect* effect = nullptr;
    bool beneath = false;   // the effect changes all that lies below, over the control's whole size
};
struct Composition {
    std::vector<Clip> clips;
    std::vector<Layer> layers;   // from bottom to top
};

// ---- What the tree does (control.cpp); the window and Headless call it in this order ----

// Before the first frame, and at each change; covered: notches and system bars
void scene_resize(Vec2 pixels, Sides covered_pixels);
void scene_reset();         // tests: an empty scene, nothing held down
void scene_event(Event&);   // `at` and `moved` in units of the root; the window has turned them
void scene_layout();
// Runs draw callbacks and lists what is shown. When nothing has changed, it lists nothing and returns false, except
// with `anyway`, for a shown Target that was painted anew.
bool scene_draw(Composition&, bool anyway);
void scene_redraw_all();   // letters or sharpness of the window are gone: every control draws anew

// Target::paint(size, tree): lays the tree out for that size, draws all of it for that density and lists it.
// The tree may have no parent; one that is on the screen stays there as it was.
void scene_list_tree(Control& tree, Vec2 size, float density, Composition&);

// ---- What the tree asks of the window (window.cpp) ----

void window_show_cursor(Cursor);
// A text field has the focus: input method, on-screen keyboard; in root units
void window_typing(bool on, Rect caret);
float window_keyboard_height();   // in pixels

// Positions and sizes on whole pixels keep letters, borders and pictures sharp and leave no seams:
// layout rounds measured sizes up, and the edges of every rectangle to the nearest, in steps of 1 / density.
inline float to_pixel(float units, float density) { return std::round(units * density) / density; }
inline float up_to_pixel(float units, float density) { return std::ceil(units * density - 0.01f) / density; }
