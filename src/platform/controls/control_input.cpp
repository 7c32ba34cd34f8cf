// The way of an event: first looks, controls, fallbacks. Presses, hover, fingers that scroll.
#include "base/clock.h"
#include "platform/controls/control_data.h"
#include "platform/controls/controls.h"
#include "platform/controls/unseen.h"

namespace {
constexpr float DRAG_FROM = 8;      // units; less is a tap
constexpr float FINGER = 40;        // units: a smaller control is pressed by fingers beside it, too
constexpr float GLIDE_FROM = 120;   // units a second
constexpr int GLIDE_MS = 100;       // a glide is as fast as the finger was in these last moments

// ---- Who lies there ----

Pointer pointer_of(const Control& c) {
    const ControlData& d = ControlData::of(c);
    if (d.pointer) return *d.pointer;
    if (d.own_pointer != Pointer::ignore) return d.own_pointer;
    const bool listens = !c.input.empty() || !c.entered.empty() || !c.left.empty() || d.tooltip || d.cursor;
    return listens ? Pointer::pass : Pointer::ignore;
}
Control* pick(Vec2 at) {
    const auto& placed = placed_controls();
    for (size_t i = placed.size(); i-- > 0;) {
        const Placed& p = placed[i];
        if (pointer_of(*p.control) == Pointer::ignore || !p.control->alive()) continue;
        if (ControlData::of(*p.control).sleeps && p.tint.a < 0.05f) continue;
        const Matrix back = p.place.inverse();
        if (back.xx == 0 && back.xy == 0) continue;
        if (Rect({}, p.control->size()).has(back(at)) && inside_clips(p.clip, at)) return p.control;
    }
    return nullptr;
}
// From the picked control up to the first that stops the pointer; `stopped` tells whether one did.
std::vector<Weak<Control>> path_from(Control* hit, bool& stopped, bool wheel = false) {
    std::vector<Weak<Control>> path;
    for (Control* c = hit; c; c = c->parent()) {
        const Pointer how = pointer_of(*c);
        if (how != Pointer::ignore) path.emplace_back(c);
        if (how != Pointer::stop) continue;
        stopped = true;
        if (!wheel) break;   // a button in a list doesn't keep the list from scrolling
    }
    return path;
}

// A finger beside a small control presses that control, unless the finger lies on something else to press, or on a
// surface that hears gestures.
struct Meant {
    Control* control = nullptr;
    Vec2 aside;
};
Meant meant_beside(Control* hit, Vec2 at) {
    const auto pressable = [](const Control& c) {
        return dynamic_cast<const Button*>(&c) || ControlData::of(c).focus_mode != Focus::none;
    };
    Control* on = hit;
    while (on && pointer_of(*on) != Pointer::stop) on = on->parent();
    if (on && !on->input.empty()) return {};
    Meant found;
    float nearest = FINGER;
    const auto& placed = placed_controls();
    for (size_t i = placed.size(); i-- > 0 && placed[i].control != hit;) {   // controls drawn above `hit`
        const Placed& p = placed[i];
        const Vec2 size = p.control->size();
        if (std::min(size.x, size.y) >= FINGER || pointer_of(*p.control) != Pointer::stop || !p.control->alive())
            continue;
        if (!pressable(*p.control) && p.control->input.empty()) continue;   // such as a scroll bar
        if (on && pressable(*on) && !on->contains(p.control)) continue;
        const Rect place{p.place({}), p.place(size) - p.place({})};
        const Vec2 to{
            std::clamp(at.x, place.x + 1, place.right() - 1), std::clamp(at.y, place.y + 1, place.bottom() - 1)};
        const Vec2 more{std::max(0.f, FINGER - size.x) / 2, std::max(0.f, FINGER - size.y) / 2};
        const Vec2 way = to - at;
        if (std::abs(way.x) > more.x + 1 || std::abs(way.y) > more.y + 1 || way.length() >= nearest
            || !inside_clips(p.clip, to))
            continue;
        nearest = way.length();
        found = {p.control, way};
    }
    return found;
}

// ---- Telling controls ----

Event local(const Event& e, const Control& c) {
    Event mine = e;
    const Matrix back = to_root(c).inverse();
    mine.at = back(e.at);
    if (e.kind != Event::wheel) mine.moved = back(e.at) - back(e.at - e.moved);   // the wheel counts notches, not units
    return mine;
}
void tell(const std::vector<Weak<Control>>& path, Event& e) {
    for (const auto copy = path; const Weak<Control>& c : copy) {
        if (!c || !c->shown()) continue;
        Event mine = local(e, *c);
        c->input.emit(mine);
        if (!mine.used && c) ControlData::handle(*c, mine);
        e.used = mine.used;
        if (e.used) return;
    }
}
void collect(Control& c, Signal<Event&> Control::* stage, std::vector<Weak<Control>>& into) {
    const auto& children = ControlData::of(c).children;
    for (size_t i = children.size(); i-- > 0;) collect(*children[i], stage, into);
    if (!(c.*stage).empty()) into.emplace_back(c);
}
void tell_stage(Signal<Event&> Control::* stage, Event& e) {
    std::vector<Weak<Control>> listeners;
    collect(scene.root(), stage, listeners);
    for (const Weak<Control>& c : listeners) {
        if (!c) continue;
        Event mine = local(e, *c);
        ((*c).*stage).emit(mine);
        e.used = mine.used;
        if (e.used) return;
    }
}

// ---- Presses ----

Press* press_of(int finger) {
    for (Press& press : scene_data().presses)
        if (press.finger == finger) return &press;
    return nullptr;
}
void cancel(int finger) {
    Press* press = press_of(finger);
    if (!press || press->cancelled) return;
    press->cancelled = true;
    Event e;
    e.kind = Event::cancel;
    e.finger = finger;
    e.at = scene_data().pointer;
    e.ms = now_ms();
    for (const auto path = press->path; const Weak<Control>& c : path) {   // each control may have heard the press
        Event mine = e;
        tell({c}, mine);
    }
}
void end_press(int finger) {   // without a release
    cancel(finger);
    std::erase_if(scene_data().presses, [&](const Press& p) { return p.finger == finger; });
}
void tell_press(const Press& press, Event& e) {
    e.at = e.at + press.aside;
    tell(press.path, e);
    e.at = e.at - press.aside;
}
void focus_from(const std::vector<Weak<Control>>& path) {
    for (const Weak<Control>& c : path)
        if (c && ControlData::of(*c).focus_mode != Focus::none && !ControlData::of(*c).disabled) return c->take_focus();
}

// The innermost scroll area that can move that way; else the largest one on the screen, inside the same modal control.
Control* area_for(const Press& press, Vec2 way) {
    const auto moves = [&](const Control& c) {
        return ControlData::of(c).scroller && ControlData::of(c).scroller->can_move(way);
    };
    bool at_end = false;
    for (Control* c = press.hit.get(); c; c = c->parent()) {
        if (moves(*c)) return c;
        const Scroller* const scroller = ControlData::of(*c).scroller;
        at_end |= scroller && scroller->can_move(way * -1);
    }
    if (at_end) return nullptr;   // the area under the finger has reached its end
    Control* largest = nullptr;
    const Control* within = scene.modal();
    for (const Placed& p : placed_controls()) {
        if (!moves(*p.control) || (within && !within->contains(p.control))) continue;
        if (!largest || p.control->size().x * p.control->size().y > largest->size().x * largest->size().y)
            largest = p.control;
    }
    return largest;
}
void scroll_by_finger(Press& press, const Event& e) {
    if (!press.area) {
        const Vec2 way = e.at - press.from;
        if (press.cancelled || way.length() < DRAG_FROM) return;
        const Vec2 mainly = std::abs(way.x) > std::abs(way.y) ? Vec2{way.x, 0} : Vec2{0, way.y};
        Control* area = area_for(press, mainly);
        if (!area) return;
        const int finger = press.finger;
        press.area = area;
        cancel(finger);
        if (!press_of(finger)) return;
    }
    Press& now = *press_of(e.finger);
    if (now.area) ControlData::of(*now.area).scroller->drag(e.moved);
    now.way.push_back({e.ms, e.at.y});
    std::erase_if(now.way, [&](const Press::Sample& sample) { return sample.ms < e.ms - GLIDE_MS; });
}
void let_go(const Press& press, const Event& e) {
    if (!press.area || press.way.empty() || press.way.back().ms < e.ms - GLIDE_MS) return;   // the finger rested
    const float seconds = std::max(8.f, float(press.way.back().ms - press.way.front().ms)) / 1000;
    const float speed = (press.way.back().y - press.way.front().y) / seconds;
    if (press.way.size() > 1 && std::abs(speed) > GLIDE_FROM) ControlData::of(*press.area).scroller->let_go(speed);
}
bool halt_glide(Control* under) {
    bool halted = false;
    for (Control* c = under; c; c = c->parent())
        if (ControlData::of(*c).scroller) halted |= ControlData::of(*c).scroller->halt();
    return halted;
}

// ---- Presses that were meant for what stood there before ----

bool is_press(const Event& e) {
    return e.kind == Event::press || e.kind == Event::key_down || e.kind == Event::typing || e.kind == Event::pad_down
        || (e.kind == Event::pad_axis && std::abs(e.value) >= 0.5f);
}
// The player doesn't see at once what has come by itself. No control hears a press that begins within UNSEEN_MS, nor
// the repeats of such a key. Players who were writing look at their keys, so each letter starts this time anew.
bool is_kept_off(const Event& e) {
    SceneData& s = scene_data();
    if (!is_press(e)) return false;
    if (!e.repeat) s.pressed_ms = e.ms;
    const Control* const came = s.unseen.get();
    if (!came || !came->shown() || s.pressed_ms >= s.came_ms + UNSEEN_MS) return false;
    const bool types = e.kind != Event::press && scene.typing();
    if (types && !came->contains(scene.focus())) return false;   // the player goes on writing in the same field
    const bool letter = e.kind == Event::key_down && e.key > Key::space && e.key < Key::del;
    if (s.came_over_text && letter && !types) s.came_ms = e.ms;
    return true;
}

// ---- The kinds of pointer events ----

void on_press(Event& e) {
    SceneData& s = scene_data();
    if (Press* held = press_of(e.finger)) {   // another button of the mouse
        held->buttons |= 1 << e.button;
        if (!held->cancelled) tell(held->path, e);
        e.used = true;
        return;
    }
    Press press;
    press.finger = e.finger;
    press.buttons = 1 << e.button;
    press.from = e.at;
    Control* hit = pick(e.at);
    press.hit = hit;
    bool stopped = false;
    // The touch that stops a glide presses nothing
    if (e.touch() && halt_glide(hit)) press.cancelled = e.used = true;
    else {
        const Meant beside = e.touch() ? meant_beside(hit, e.at) : Meant();
        press.aside = beside.aside;
        press.path = path_from(beside.control ? beside.control : hit, stopped);
    }
    const Press now = press;
    s.presses.push_back(std::move(press));
    if (!e.touch()) focus_from(now.path);   // a finger's press may still turn into scrolling
    if (!e.used) tell_press(now, e);
    e.used |= stopped;
}
void on_move(Event& e) {
    Press* press = press_of(e.finger);
    if (!press) {
        if (e.touch()) return;
        bool stopped = false;
        tell(path_from(pick(e.at), stopped), e);
        e.used |= stopped;
        return;
    }
    if (e.at.x < -1e5f) return;   // the pointer left the window; what it drags stays where it is
    if (!press->area) tell_press(Press(*press), e);
    press = press_of(e.finger);
    if (press && e.touch() && !e.used) scroll_by_finger(*press, e);
    e.used = true;
}
void on_release(Event& e) {
    Press* press = press_of(e.finger);
    if (!press) return;
    press->buttons &= ~(1 << e.button);
    const Press last = *press;
    if (!last.buttons || e.touch())
        std::erase_if(scene_data().presses, [&](const Press& p) { return p.finger == e.finger; });
    if (last.area) let_go(last, e);
    if (last.cancelled) return void(e.used = true);
    if (e.touch()) focus_from(last.path);
    tell_press(last, e);
    e.used |= !last.path.empty();
}
void on_wheel(Event& e) {
    bool stopped = false;
    tell(path_from(pick(e.at), stopped, true), e);
    e.used |= stopped;
}

// ---- Keys and pads ----

void on_key(Event& e) {
    std::vector<Weak<Control>> path;
    Control* modal = scene.modal();
    Control* from = scene.focus();
    if (!from || !from->shown()) from = modal ? modal : scene_data().screen.get();
    for (Control* c = from; c; c = c->parent()) {
        path.emplace_back(c);
        if (c == modal) break;
    }
    tell(path, e);
    if (!e.used) e.used = steer(e);
}
bool is_pointer(const Event& e) { return e.kind <= Event::wheel; }
bool steers(const Event& e) {
    if (e.kind == Event::pad_down) return true;
    if (e.kind == Event::key_down && e.key == Key::tab) return true;
    if (e.key == Key::back) return false;                            // of a phone, whose player uses fingers otherwise
    if (e.kind == Event::key_down && scene.typing()) return false;   // arrows and blanks are part of the text
    constexpr const char* ACTIONS[] = {"ui_accept", "ui_cancel", "ui_left", "ui_right", "ui_up", "ui_down"};
    return std::any_of(std::begin(ACTIONS), std::end(ACTIONS), [&](const char* action) { return e.presses(action); });
}
}

void scene_event(Event& e) {
    SceneData& s = scene_data();
    if (!e.ms) e.ms = now_ms();
    const bool pads_repeat = e.repeat && (e.kind == Event::pad_down || e.kind == Event::pad_axis);
    if (!pads_repeat) note_event(e);
    repeat_steps(e);
    if (is_pointer(e)) {
        if (e.touch()) e.button = 1;
        else s.mouse = e.at;
        s.pointer = e.at;
        if (e.kind == Event::press) set_steering(false);
    } else if (steers(e)) set_steering(true);
    if (is_kept_off(e)) return void(e.used = true);
    const int outer = std::exchange(s.finger, is_pointer(e) ? e.finger : -1);
    if (is_pointer(e) && !e.touch()) update_hover();
    tell_stage(&Control::first_look, e);
    if (!e.used) {
        switch (e.kind) {
            case Event::press: on_press(e); break;
            case Event::move: on_move(e); break;
            case Event::release: on_release(e); break;
            case Event::wheel: on_wheel(e); break;
            case Event::cancel: end_press(e.finger); break;
            default: on_key(e);
        }
    } else if (e.kind == Event::release) end_press(e.finger);   // kept from the control that heard the press
    if (!e.used) tell_stage(&Control::fallback, e);
    if (e.kind == Event::release) update_hover();
    s.finger = outer;
}
void Scene::came_by_itself(Control& control) {
    SceneData& s = scene_data();
    const Control* const dialog = modal();
    if (dialog && !dialog->contains(&control) && !control.contains(dialog)) return;   // it lies beneath the dialog
    s.unseen = control;
    s.came_ms = now_ms();
    s.came_over_text = focus() && ControlData::of(*focus()).types && !control.contains(focus());
}
void hear_at_once(const Control& control) {
    Weak<Control>& unseen = scene_data().unseen;
    if (unseen && unseen->contains(&control)) unseen = {};   // not a dialog that has opened over the control
}
void Scene::cancel_press() {
    SceneData& s = scene_data();
    if (press_of(s.finger)) return cancel(s.finger);
    std::vector<int> fingers;
    for (const Press& press : s.presses) fingers.push_back(press.finger);
    for (const int finger : fingers) cancel(finger);
}
Control* Scene::pressed() const {
    for (const Press& press : scene_data().presses)
        if (!press.cancelled)
            for (const Weak<Control>& c : press.path)
                if (c) return c.get();
    return nullptr;
}

// ---- Hover ----

void update_hover() {
    SceneData& s = scene_data();
    placed_controls();
    if (s.hover_list == s.lists && s.hover_at == s.mouse) return;
    s.hover_list = s.lists;
    s.hover_at = s.mouse;
    const Press* press = press_of(Event::MOUSE);
    const Control* captured = press ? press->hit.get() : nullptr;
    Control* hit = pick(s.mouse);
    std::vector<Weak<Control>> now;
    for (Control* c = hit; c; c = c->parent())
        // While one control is pressed, others hear nothing of the mouse
        if (!captured || captured->contains(hit) || c->contains(captured)) now.emplace_back(c);
    const auto has = [](const std::vector<Weak<Control>>& all, const Control* c) {
        return std::any_of(all.begin(), all.end(), [&](const Weak<Control>& other) { return other.get() == c; });
    };
    const auto before = std::exchange(s.under, now);
    for (const Weak<Control>& c : before)
        if (c && !has(now, c.get())) {
            ControlData::state_changed(*c);   // may call a handler that removes the control, as for a link
            if (c) c->left.emit();
        }
    for (size_t i = now.size(); i-- > 0;)
        if (now[i] && !has(before, now[i].get())) {
            ControlData::state_changed(*now[i]);
            if (now[i]) now[i]->entered.emit();
        }
    update_tooltip();
}
bool Control::hovered() const {
    const auto& under = scene_data().under;
    return std::any_of(under.begin(), under.end(), [&](const Weak<Control>& c) { return c.get() == this; });
}
Control* Scene::hovered() const {
    const auto& under = scene_data().under;
    return under.empty() ? nullptr : under.front().get();
}
Vec2 Control::pointer_at() const { return to_root(*this).inverse()(scene_data().pointer); }

// ---- After layout ----

void settle_input() {
    settle_focus();
    for (Press& press : scene_data().presses) {   // what was hidden under a finger hears no release
        std::vector<Weak<Control>> hidden;
        std::erase_if(press.path, [&](const Weak<Control>& c) {
            if (c && !c->shown()) hidden.push_back(c);
            return !c || !c->shown();
        });
        if (press.cancelled || hidden.empty()) continue;
        const int finger = press.finger;
        for (const Weak<Control>& c : hidden)
            tell_after_layout(*c, [c, finger] {
                Event e;
                e.kind = Event::cancel;
                e.finger = finger;
                c->input.emit(e);
                if (c) ControlData::handle(*c, e);
            });
    }
}
void tell_window() {
    SceneData& s = scene_data();
    Cursor cursor = Cursor::arrow;
    for (const Weak<Control>& c : s.under)
        if (c && ControlData::of(*c).cursor) {
            cursor = *ControlData::of(*c).cursor;
            break;
        }
    if (std::exchange(s.cursor_told, cursor) != cursor) window_show_cursor(cursor);
    const bool typing = scene.typing();
    const Rect caret = typing ? scene.focus()->rect_in(scene.root(), ControlData::of(*scene.focus()).caret) : Rect();
    if (typing == s.typing_told && caret == s.caret_told) return;
    s.typing_told = typing;
    s.caret_told = caret;
    window_typing(typing, caret);
}
void scene_reset() {
    SceneData& s = scene_data();
    if (s.root) s.root->clear();
    const Vec2 pixels = s.pixels;
    auto root = std::move(s.root);
    s = SceneData();
    root.reset();
    s = SceneData();
    scene.resized = {};
    scene.focus_moved = {};
    release_all();
    scene_resize(pixels, {});
}
