// Which control hears the keys, and how arrows, pad and Tab find the next one.
#include "platform/controls/control_data.h"

namespace {
void change_focus(Control* to) {
    SceneData& s = scene_data();
    const Weak<Control> before = s.focus;
    if (before.get() == to) return;
    s.focus = to;
    if (before) {
        ControlData::state_changed(*before);   // its handler may remove a button that loses the focus while held
        if (before) before->unfocused.emit();
    }
    if (!to || s.focus.get() != to) return;   // a handler of `unfocused` chose another one
    ControlData::state_changed(*to);
    if (s.focus.get() == to) to->focused.emit();
    if (s.focus.get() == to) scene.focus_moved.emit(to);
}

// A modal control that opens takes the focus from what lies beneath; when it closes, the focus returns.
void follow_modals() {
    SceneData& s = scene_data();
    if (s.modals.empty() && s.modal_focus.empty()) return;
    Control* const top = scene.modal();
    Weak<Control> back;
    for (size_t i = s.modal_focus.size(); i-- > 0;) {
        SceneData::ModalFocus& entry = s.modal_focus[i];
        const bool open = entry.modal && ControlData::of(*entry.modal).modal, hidden = open && !entry.modal->shown();
        if (open && hidden == entry.hidden) continue;
        if (hidden || !open) back = entry.before;
        entry.hidden = hidden;   // a dialog that is only hidden for a while still knows where the focus came from
        if (!open) s.modal_focus.erase(s.modal_focus.begin() + int(i));
    }
    Control* focus = s.focus.get();
    if (focus && !focus->shown()) focus = nullptr;
    if (!focus && back && back->shown() && (!top || top->contains(back.get()))) change_focus(back.get());
    if (!top) return;
    const bool inside = top->contains(s.focus.get());
    if (std::none_of(s.modal_focus.begin(), s.modal_focus.end(), [&](auto& entry) { return entry.modal.get() == top; }))
        s.modal_focus.push_back({top, inside ? nullptr : s.focus.get()});
    if (!inside && s.focus) change_focus(nullptr);
}
}

void Control::take_focus() {
    SceneData& s = scene_data();
    if (!alive() || _data->focus_mode == Focus::none || s.focus.get() == this) return;
    follow_modals();
    if (Control* top = scene.modal(); top && !top->contains(this)) {   // later, when that dialog has closed
        for (auto& entry : s.modal_focus)
            if (entry.modal.get() == top) entry.before = this;
        return;
    }
    change_focus(this);
}
void Control::drop_focus() {
    if (scene_data().focus.get() == this) change_focus(nullptr);
}
bool Control::shows_focus() const {
    return scene_data().focus.get() == this && (scene_data().steering || _data->types);
}

Control* Scene::focus() const { return scene_data().focus.get(); }
bool Scene::typing() const {
    const Control* c = focus();
    return c && ControlData::of(*c).types && c->shown();
}
bool Scene::steering() const { return scene_data().steering; }
Control* Scene::modal() const {
    const auto& all = scene_data().modals;
    Control* only = nullptr;
    int shown = 0;
    for (const Weak<Control>& c : all)
        if (c && c->shown()) {
            only = c.get();
            ++shown;
        }
    if (shown < 2) return only;
    const auto& placed = placed_controls();
    for (size_t i = placed.size(); i-- > 0;)
        if (ControlData::of(*placed[i].control).modal) return placed[i].control;
    return only;
}

void settle_focus() {
    SceneData& s = scene_data();
    follow_modals();
    Control* focus = s.focus.get();
    if (focus && !focus->shown()) change_focus(nullptr);
    else if (focus) s.focus_rect = focus->rect_in(scene.root());
}
void set_steering(bool on) {
    if (std::exchange(scene_data().steering, on) == on) return;
    if (Control* c = scene.focus()) ControlData::state_changed(*c);
}

// ---- Finding the next control ----

namespace {
struct Stop {
    Control* control;
    Rect rect;
};

std::vector<Stop> stops() {   // in the order of the tree
    std::vector<Stop> all;
    const auto add = [&](const auto& self, Control& c, const Matrix& place) -> void {
        const ControlData& d = ControlData::of(c);
        if (!d.visible) return;
        if (d.focus_mode == Focus::all && !d.disabled) {
            const Vec2 a = place({}), b = place(c.size());
            all.push_back({&c, {{std::min(a.x, b.x), std::min(a.y, b.y)}, {std::abs(b.x - a.x), std::abs(b.y - a.y)}}});
        }
        for (auto& child : d.children) self(self, *child, place * ControlData::of(*child).place());
    };
    Control* const modal = scene.modal();
    Control& within = modal ? *modal : scene.root();
    add(add, within, to_root(within));
    return all;
}

const Control* group_of(const Control* c) {   // the innermost group around it
    for (c = c->parent(); c && !ControlData::of(*c).focus_group;) c = c->parent();
    return c;
}
// Returns the stop with the lowest gap + 4 x separation + 0.2 x offset, so a neighbour in the same row beats a nearer
// one beside the row.
Control* toward(const std::vector<Stop>& all, const Stop& from, Vec2 way, const Control* inside) {
    const auto turned = [&](Rect r) {   // as if the step went to the right
        if (way.x < 0) return Rect(-r.right(), r.y, r.w, r.h);
        if (way.y > 0) return Rect(r.y, r.x, r.h, r.w);
        if (way.y < 0) return Rect(-r.bottom(), r.x, r.h, r.w);
        return r;
    };
    const Rect mine = turned(from.rect);
    Control* best = nullptr;
    float least = 0;
    for (const Stop& stop : all) {
        const Rect r = turned(stop.rect);
        if (stop.control == from.control || (inside && !inside->contains(stop.control)) || r.x <= mine.x + 1
            || r.right() <= mine.right() + 1)
            continue;
        const float gap = std::max(0.f, r.x - mine.right());
        const float separation = std::max({0.f, r.y - mine.bottom(), mine.y - r.bottom()});
        const float cost = gap + 4 * separation + 0.2f * std::abs(r.center().y - mine.center().y);
        if (best && cost >= least) continue;
        best = stop.control;
        least = cost;
    }
    return best;
}
// Finds the control that took the focused one's place on a rebuilt screen
Control* nearest(const std::vector<Stop>& all, Rect to) {
    Control* best = nullptr;
    float least = 0;
    for (const Stop& stop : all) {
        const float distance = (stop.rect.center() - to.center()).length();
        if (best && distance >= least) continue;
        best = stop.control;
        least = distance;
    }
    return best;
}
void go_to(Control* control) {
    if (control) control->steer_to();
}
}
void Control::steer_to() {
    take_focus();
    if (scene.focus() != this) return;
    for (Control* c = parent(); c; c = c->parent())
        if (Scroller* scroller = ControlData::of(*c).scroller) scroller->show(*this);
}
void Scene::set_screen(Control& screen) { scene_data().screen = screen; }

// A pad doesn't repeat a held arrow, so this does.
void repeat_steps(const Event& e) {
    constexpr int FIRST_MS = 350, NEXT_MS = 110;
    if (e.repeat || (e.kind != Event::pad_down && e.kind != Event::pad_axis)) return;
    for (const char* way : {"ui_left", "ui_right", "ui_up", "ui_down"}) {
        if (!e.presses(way)) continue;
        Event again = e;
        again.repeat = true;
        again.used = false;
        again.before = again.value;
        const auto go_on = [way, again] {
            SceneData& s = scene_data();
            if (!held(way, false)) return s.stepping.stop();
            Event next = again;
            next.ms = 0;
            scene_event(next);
        };
        scene_data().stepping = after_ms(&scene.root(), FIRST_MS, [go_on] {
            scene_data().stepping = every_ms(&scene.root(), NEXT_MS, go_on);
            go_on();
        });
    }
}

bool steer(Event& e) {
    Vec2 way;
    const auto asks = [&](const char* action) { return e.presses(action) || e.repeats(action); };
    if (asks("ui_left")) way = {-1, 0};
    else if (asks("ui_right")) way = {1, 0};
    else if (asks("ui_up")) way = {0, -1};
    else if (asks("ui_down")) way = {0, 1};
    const bool tab = e.kind == Event::key_down && e.key == Key::tab && !e.ctrl && !e.alt;
    if (way == Vec2() && !tab) return false;
    const auto all = stops();
    if (all.empty()) return false;
    Control* const focus = scene.focus();
    const auto here = std::find_if(all.begin(), all.end(), [&](const Stop& stop) { return stop.control == focus; });
    if (!focus) {
        const Rect last = scene_data().focus_rect;
        const Control* const screen = scene_data().screen.get();
        Control* const first = screen ? ControlData::of(*screen).first_stop.get() : nullptr;
        Control* to = last.w > 0 ? nearest(all, last) : first && first->shown() ? first : all.front().control;
        if (ControlData::of(*to).types && way != Vec2())   // from a text field that Escape has left, go on at once
            if (Control* const next = toward(all, {to, to->rect_in(scene.root())}, way, nullptr)) to = next;
        go_to(to);
    } else if (tab) {
        const int count = int(all.size()), at = here == all.end() ? -1 : int(here - all.begin());
        go_to(all[size_t((at + (e.shift ? count - 1 : 1) + (at < 0 && e.shift ? 1 : 0)) % count)].control);
    } else {
        const Stop from{focus, focus->rect_in(scene.root())};
        const Control* inside = group_of(focus);
        Control* to = toward(all, from, way, inside);
        while (!to && inside) {
            ControlData::of(*inside).last_stop = focus;
            to = toward(all, from, way, inside = group_of(inside));
        }
        if (!to) return false;   // a fallback may know where to go
        for (const Control* group = group_of(to); group && !group->contains(focus); group = group_of(group)) {
            const ControlData& d = ControlData::of(*group);
            for (const Weak<Control>& stop : {d.last_stop, d.first_stop})
                if (stop && stop->shown()) to = stop.get();
        }
        go_to(to);
    }
    return true;
}
