// What the sources of controls share; nobody else includes it.
#pragma once
#include "platform/controls/control.h"
#include "platform/drawing/renderer.h"

struct Scroller {   // what input asks of a scroll area
    virtual ~Scroller() = default;
    virtual bool can_move(Vec2 way) const = 0;   // way: of the finger
    virtual void drag(Vec2 by) = 0;
    virtual void let_go(float speed) = 0;   // downwards, units a second
    virtual bool halt() = 0;                // whether it was gliding
    virtual void show(const Control& inside) = 0;
};
struct Motions {
    Wait fade, tint, shift, scale;
};

struct ControlData {
    static ControlData& of(const Control& c) { return *c._data; }

    // The tree
    Control* parent = nullptr;
    std::vector<std::unique_ptr<Control>> children;
    std::vector<std::pair<const std::type_info*, std::shared_ptr<void>>> attached;
    bool part_of_parent = false;   // made by its parent's own class: clear() leaves it

    // Layout. `stale`: it or something inside has to be arranged; then its parents are stale too, up to a hidden one.
    Rect rect, room;
    Vec2 min_size;
    float max_width = 0;   // 0: any
    Sides margin;
    float weight = 0;   // 0: doesn't expand
    Align across = Align::fill, down = Align::fill;
    std::optional<Rect> part;
    bool free = false, visible = true, stale = true;
    mutable float known_width = -1;
    mutable Vec2 known_heights[2]{{-1, 0}, {-1, 0}};   // width and height of the last two questions
    Vec2 told_size{};                                  // what `resized` reported last
    bool told_shown = false;

    // Showing
    bool wants_draw = true, draw_inside = true, draws = true, clip = false, popup = false, opaque = false;
    int level = 0;
    Corners clip_corners;
    Sides clip_room;
    Rect clip_area() const {
        return {-clip_room.left, -clip_room.top, rect.w + clip_room.left + clip_room.right,
            rect.h + clip_room.top + clip_room.bottom};
    }
    Color tint, own_tint;
    Vec2 shift, scale{1, 1}, pivot{0.5f, 0.5f};
    float turn = 0;
    Filter filter = Filter::smooth;
    Blend blend = Blend::mix;
    std::unique_ptr<Effect> effect, screen_effect;
    Recording recording;
    std::unique_ptr<Skin> skin, whole_skin;   // as set; filled up from those around it
    std::unique_ptr<Motions> motions;

    // Input
    std::optional<Pointer> pointer;
    Pointer own_pointer = Pointer::ignore;   // what its class uses while nobody has set `pointer`
    std::optional<Cursor> cursor;
    std::unique_ptr<Text> tooltip;
    Focus focus_mode = Focus::none;
    bool focus_group = false;
    Weak<Control> first_stop, last_stop;   // of the group
    bool disabled = false, modal = false, types = false;
    bool sleeps = false;   // the pointer passes through while it is faded out, as scroll bars are
    Rect caret;            // of a text field, for input methods
    Scroller* scroller = nullptr;

    Matrix place() const;   // from its units to its parent's
    void forget_sizes() const { known_width = known_heights[0].x = known_heights[1].x = -1; }
    bool knows_sizes() const { return known_width >= 0 || known_heights[0].x >= 0; }

    // Access to what is protected in Control
    template <class T> static T& as_part(T& child) { return of(child).part_of_parent = true, child; }
    static void arrange(Control& c) { c.arrange(); }
    static void draw(Control& c, Canvas& canvas) { c.draw(canvas); }
    static void handle(Control& c, Event& e) { c.handle(e); }
    static void restyle(Control& c) { Control::_restyle(c); }
    static void state_changed(Control& c) { c.state_changed(); }
    static float wanted_width(const Control& c) { return c.wanted_width(); }
};

struct Placed {   // something shown, where it is on the screen
    Control* control;
    Matrix place;   // to units of the root
    Color tint;
    int clip, level;
};

struct Press {                         // what a finger or the mouse holds down
    int finger = 0, buttons = 0;       // buttons: one bit each
    std::vector<Weak<Control>> path;   // who hears it, from the innermost up
    Weak<Control> hit;
    Vec2 from, aside;   // aside: from the finger to the small control that it means
    bool cancelled = false;
    Weak<Control> area;   // that the finger scrolls
    struct Sample {
        int64_t ms;
        float y;
    };
    std::vector<Sample> way;   // of the last moments, for gliding on
};

struct SceneData {
    std::unique_ptr<Control> root;
    Vec2 pixels{1280, 860}, size{1280, 860};
    Sides covered;
    float density = 1, content_scale = 1;
    float grid = 1;   // pixels a unit of the tree that is being laid out
    bool size_changed = false;

    std::vector<Placed> placed;   // bottom to top
    int64_t lists = 0;            // how often that list was made
    std::vector<Clip> clips;
    bool moved = true;                         // `placed` is out of date
    bool changed = true;                       // since the last composition
    bool asks_draw = true, left_out = false;   // a control wants to draw; one out of view still does
    bool lent = false;                         // something went to another parent
    bool tree_changed = true;                  // something came, went, was shown or hidden
    int in_tree = 0;                           // controls
    Control* arranging = nullptr;
    struct News {
        Weak<Control> control;
        std::function<void()> tell;
    };
    std::vector<News> news;                                 // told after layout
    std::vector<std::pair<Weak<Control>, float>> blurred;   // drawn for another density than they are shown with

    Weak<Control> focus, screen;
    Rect focus_rect;   // where the focus was last: the next step starts there when that control is gone
    bool steering = false;
    Wait stepping;   // a pad's arrow that is held
    struct ModalFocus {
        Weak<Control> modal, before;
        bool hidden = false;
    };
    std::vector<ModalFocus> modal_focus;   // where the focus returns to, one for each open modal control
    std::vector<Weak<Control>> modals;
    std::vector<Press> presses;
    Weak<Control> unseen;                  // the last control that came by itself
    int64_t came_ms = INT64_MIN / 2;       // when that was; letters typed meanwhile put it off
    bool came_over_text = false;           // while the player was writing elsewhere
    int64_t pressed_ms = INT64_MIN / 2;    // the last press began
    std::vector<Weak<Control>> under;      // the controls under the mouse, innermost first
    Vec2 mouse{-1, -1}, pointer{-1, -1};   // pointer: mouse or finger, whichever came last
    Vec2 hover_at{-2, -2};
    int64_t hover_list = 0;
    int finger = -1;   // the finger whose event is being handled
    Cursor cursor_told = Cursor::arrow;
    bool typing_told = false;
    Rect caret_told;

    Weak<Control> tip_for, tip;
    Wait tip_wait;
    std::string tip_text;
};
SceneData& scene_data();
inline int controls_alive = 0;

Matrix to_root(const Control&);
Rect rect_around(const Matrix& place, Rect);    // the bounding box, in the root's axes, of a turned rectangle
const std::vector<Placed>& placed_controls();   // brought up to date
bool inside_clips(int clip, Vec2 at);
void lay_out(Control&);
void tell_after_layout(Control&, std::function<void()>);
void settle_input();   // after layout: what is gone or hidden loses press, focus and hover
void update_hover();
void update_tooltip();
void tell_window();   // pointer's look, text entry

// control_focus.cpp
void settle_focus();   // keeps the focus on something shown, inside the topmost modal control
void set_steering(bool);
void repeat_steps(const Event&);
bool steer(Event&);   // moves the focus; false: the event meant something else

// input.cpp
void note_event(Event&);   // what devices hold down, for held()
void forget_taps();        // a new frame
void release_all();

// label.cpp
enum class Overflow;
float line_height(const Ink&);
float widest_line(const std::string&, const Ink&);
std::vector<std::string> wrapped_lines(const std::string&, const Ink&, float width, Overflow, int most = 0);
void draw_lines(Canvas&, Rect in, const std::vector<std::string>&, const Ink&, Align across, Align down);

enum class Fit;
// kept: the part that stays in view, see PictureBox
void draw_fitted(Canvas&, const Picture&, Vec2 room, Fit, Corners radius = {}, Vec2 kept = {0.5f, 0.5f});
// Lays the children over each other, in the room that the inner margins leave
void arrange_inside(Control& parent, const Sides& inner);
Ink whole_ink(const Control&, const Ink&);   // filled up from the skin
const Look& look_of(const Control&, std::optional<Look> Skin::* kind);
const BarLook& bar_of(const Control&, std::optional<BarLook> Skin::* kind);
// The box and text colour of a look in one state; what the state leaves out comes from `normal`.
const Box* box_of(const Look&, const Look::State&);
Sides inner_of(const Look&, const Look::State&);   // the inner margins of that box; 0 without a box
