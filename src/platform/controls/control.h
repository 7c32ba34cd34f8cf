// Everything on the screen is a control. A parent owns its children and draws them in their order.
// remove() takes a control and all inside it out at once, from its own handlers too; the memory goes at the end of the
// frame.
#pragma once
#include "base/counters.h"
#include "base/format.h"
#include "base/frame.h"
#include "platform/drawing/canvas.h"
#include "platform/system/input.h"
#include <typeinfo>

// pass: the control handles the event, then its parent does, too
enum class Pointer { stop, pass, ignore };
enum class Focus { none, click, all };
enum class Cursor { arrow, hand };
struct ControlData;
struct Motions;

class Control : public Owner {
public:
    Control();
    ~Control() override;

    // The tree
    template <class T = Control, class... A> T& add(A&&... args) {
        auto child = std::make_unique<T>(std::forward<A>(args)...);
        T& added = *child;
        _add(std::move(child));
        return added;
    }
    void remove();
    void clear();   // removes the children, but not the parts that a control is made of
    void move_to(Control& parent, int index = -1);   // keeps text, caret, scroll position and focus
    Control* parent() const;
    int index() const;
    std::vector<Control*> children() const;
    bool contains(const Control*) const;   // itself too
    int child_count() const;
    Control& child(int index) const;
    // Calls `enter` for itself, then for all inside. Where `enter` returns false, what is inside is skipped
    void walk(const std::function<bool(Control&)>& enter);
    template <class T> T* above() const {   // the nearest parent of that kind
        for (Control* c = parent(); c; c = c->parent())
            if (auto* found = dynamic_cast<T*>(c)) return found;
        return nullptr;
    }
    std::string name;   // for tests, and for finding a control again on a rebuilt screen
    Control* find(std::string_view name);
    template <class T, class... A> T& attach(A&&... args) {   // an object that lives as long as the control
        auto made = std::make_shared<T>(std::forward<A>(args)...);
        _attach(typeid(T), made);
        return *made;
    }
    template <class T> T* attached() const { return static_cast<T*>(_attached(typeid(T))); }

    // Size and place. A plain control lays its children over each other.
    float min_width() const;   // margins are part of it, as of the width given to min_height()
    float min_height(float width) const;
    Vec2 size() const;
    Rect rect() const;   // inside the parent
    Rect rect_in(const Control& other) const;
    Rect rect_in(const Control& other, Rect mine) const;
    void set_min_size(Vec2);
    void set_max_width(float);              // 0: no limit. Never narrower than its content; centred in wider room
    void set_margin(Sides);                 // room kept free around it
    void expand(float weight = 1);          // takes its share along a row, column or grid row
    void place(Align across, Align down);   // its place in the room it gets; both are `fill` at first
    void anchor(Rect part);                 // its room as a part of a plain parent, in fractions
    void set_rect(Rect in_parent);   // the room it gets: for arrange(), and for free children of a drawing parent
    void queue_layout();

    // Showing
    void set_visible(bool);
    bool visible() const;   // its own flag
    bool shown() const;     // on the screen, with all its parents
    void set_level(int);    // above 0: over its siblings; below: behind its parent's own drawing
    int level() const;
    // Cuts off what lies outside, in a panel along its round corners. room: kept for glows and lifted cards
    void set_clip(bool, Sides room = 0);
    void set_skin(const Skin&);
    const Skin& skin() const;   // its own, filled up from those around it
    // Its own drawing hides all that lies beneath it. Where it fills the window, nothing beneath is painted
    void set_opaque(bool);
    void set_tint(Color);       // with the children
    void set_own_tint(Color);   // without the children
    Color tint() const;
    Vec2 shift() const;
    // These never change the layout. The pivot is the middle at first
    void set_shift(Vec2);
    void set_scale(Vec2);
    void set_turn(float);
    void set_pivot(Vec2 part);
    // Animations: each replaces one of the same kind that still runs
    void fade_to(float alpha, int ms, Ease = Ease::linear);
    void tint_to(Color, int ms, Ease = Ease::linear);
    void shift_to(Vec2, int ms, Ease = Ease::linear);
    void scale_to(Vec2, int ms, Ease = Ease::linear);
    void set_filter(Filter);   // this and the next two are for the control's own drawing, not its children
    void set_blend(Blend);
    void set_effect(Effect);
    void set_screen_effect(Effect);   // changes all that lies beneath it
    void redraw();                    // when called while controls draw: draws in the next frame

    // Input. An event goes to all handlers of `first_look`, then to the controls under the pointer or with the focus,
    // then to all handlers of `fallback`, until one of them uses it. Children come before parents, later children
    // before earlier ones. Hidden controls hear first looks and fallbacks, too.
    Signal<Event&> first_look, input, fallback;
    // When this was never called, a plain control passes events on once it has a handler, a tooltip or a cursor
    void set_pointer(Pointer);
    void set_cursor(Cursor);
    void set_tooltip(Text);
    void set_focus_mode(Focus);
    void take_focus();
    void drop_focus();
    Focus focus_mode() const;
    void steer_to();   // takes the focus and comes into view
    // Arrows move the focus inside this control until nothing lies that way. When the focus comes from outside, it lands
    // on `first`; without one, where it was last.
    void set_focus_group(Control* first = nullptr);
    void set_modal(bool);       // while shown, focus stays inside the topmost modal control
    bool shows_focus() const;   // has the focus, and the player steers by keys or pad
    bool hovered() const;       // the pointer is on it or on something inside
    Vec2 pointer_at() const;    // of mouse or finger, in its own units

    Signal<> entered, left, focused, unfocused;   // by the pointer, which may be on a child
    Signal<> resized, shown_changed;              // after layout, whoever caused it

protected:
    virtual float measure_width() const;   // of what is inside; margins and set_min_size() are added by themselves
    virtual float measure_height(float width) const;
    virtual float wanted_width() const;   // when it doesn't fill its room; for a text, the width of the unwrapped line
    virtual void arrange();               // gives the children their rectangles
    virtual void draw(Canvas&);           // after redraw(), when first shown and when resized
    virtual void handle(Event&);    // after the handlers of `input`; for the pointer's events, set_pointer() first
    virtual void restyled();        // the skin has changed, also because of a new parent
    virtual void state_changed();   // hover, focus or look has changed: redraws

private:
    friend ControlData;
    void _add(std::unique_ptr<Control>);
    void _attach(const std::type_info&, std::shared_ptr<void>);
    void* _attached(const std::type_info&) const;
    void _came(Control& child), _end(), _ask_draw_inside();
    std::unique_ptr<Control> _take(Control& child);
    static void _restyle(Control& tree);
    float _taken_width(float offered) const;
    void _take_room(Rect);
    template <class T> void _change_layout(T& member, const T& value);
    void _move(Wait Motions::* kind, int ms, Ease, std::function<void(float)> set);
    std::unique_ptr<ControlData> _data;
};

// All that the window shows, in units.
struct Scene {
    Control& root();
    Vec2 size() const;
    float density() const;   // pixels a unit
    void set_content_scale(float);
    Sides safe_area() const;         // what notches and system bars cover
    float keyboard_height() const;   // of the on-screen keyboard

    Control* focus() const;
    Control* pressed() const;
    Control* hovered() const;
    Control* modal() const;
    bool typing() const;     // a text field has the focus
    bool steering() const;   // the player uses keys or a pad, so the focus is marked
    void cancel_press();     // cancels a press, as when a drag became scrolling; moves still come
    // This control hears keys and pads while nothing has the focus, and the first step of the focus begins there
    void set_screen(Control&);
    // Call this for a control that opens without the player's doing. The player doesn't see it at once, so for a
    // moment, or until it closes, no control hears a press: that was meant for what stood there before.
    void came_by_itself(Control&);
    Signal<Control*> focus_moved;
    Signal<> resized;
};
extern Scene scene;
extern Counter draw_callbacks, draw_calls, layouts, frame_time;
extern Counter live_controls, loose_controls;   // loose: outside of the tree
