// The tree, and what is set on a control. Layout: control_layout.cpp. Drawing: control_draw.cpp. Input:
// control_input.cpp.
#include "base/frame_loop.h"
#include "platform/controls/control_data.h"

Scene scene;

SceneData& scene_data() {
    static SceneData* data = new SceneData;   // never freed: controls of static objects may outlive everything else
    return *data;
}
Control& Scene::root() {
    SceneData& s = scene_data();
    if (!s.root) {
        s.root = std::make_unique<Control>();
        ControlData& d = ControlData::of(*s.root);
        d.draws = false;
        d.rect = d.room = {{}, s.size};
    }
    return *s.root;
}

Control::Control() : _data(std::make_unique<ControlData>()) { ++controls_alive; }
Control::~Control() {
    --controls_alive;
    _end();   // from here on, weak references find none of the children either
    _data->attached.clear();
}
void Control::_end() {
    if (!alive()) return;
    end_life();
    for (auto& child : _data->children) child->_end();
}

// ---- The tree ----

void Control::_add(std::unique_ptr<Control> child) {
    Control& added = *child;
    ControlData& d = *added._data;
    d.parent = this;
    _data->children.push_back(std::move(child));
    // The child may have measured itself without this control's skin
    if (!d.children.empty() || d.knows_sizes()) _restyle(added);
    _came(added);
}
void Control::_came(Control& child) {
    ControlData& d = *child._data;
    scene_data().tree_changed = scene_data().moved = true;
    d.stale = true;
    if (!d.visible) return;
    queue_layout();
    if (d.wants_draw || d.draw_inside) _ask_draw_inside();
}
void Control::_ask_draw_inside() {
    scene_data().asks_draw = true;
    for (Control* c = this; c; c = c->_data->parent) {
        if (c->_data->draw_inside) break;
        c->_data->draw_inside = true;
        if (!c->_data->visible) break;   // set_visible() does the rest when the control is shown again
    }
}
std::unique_ptr<Control> Control::_take(Control& child) {
    auto& all = _data->children;
    const auto at = std::find_if(all.begin(), all.end(), [&](auto& c) { return c.get() == &child; });
    std::unique_ptr<Control> taken = std::move(*at);
    all.erase(at);
    taken->_data->parent = nullptr;
    scene_data().tree_changed = scene_data().moved = true;
    if (taken->visible()) queue_layout();
    return taken;
}
void Control::remove() {
    if (!alive()) return;
    _end();
    if (Control* from = parent()) free_last(std::shared_ptr<void>(from->_take(*this)));
}
void Control::clear() {
    auto& all = _data->children;
    const auto first =
        std::stable_partition(all.begin(), all.end(), [](auto& child) { return child->_data->part_of_parent; });
    if (first == all.end()) return;
    auto gone = std::make_shared<std::vector<std::unique_ptr<Control>>>(
        std::make_move_iterator(first), std::make_move_iterator(all.end()));
    all.erase(first, all.end());
    for (auto& child : *gone) {
        child->_end();
        child->_data->parent = nullptr;
    }
    scene_data().tree_changed = scene_data().moved = true;
    queue_layout();
    free_last(gone);
}
void Control::move_to(Control& to, int index) {
    if (!alive() || !parent() || contains(&to)) return;
    const bool same = parent() == &to;
    if (same && index == this->index()) return;
    std::unique_ptr<Control> self = parent()->_take(*this);
    auto& all = to._data->children;
    all.insert(index < 0 || index >= int(all.size()) ? all.end() : all.begin() + index, std::move(self));
    _data->parent = &to;
    if (!same) _restyle(*this), scene_data().lent = true;
    to._came(*this);
}
Control* Control::parent() const { return _data->parent; }
int Control::index() const {
    if (!parent()) return 0;
    const auto& all = parent()->_data->children;
    return int(std::find_if(all.begin(), all.end(), [&](auto& c) { return c.get() == this; }) - all.begin());
}
std::vector<Control*> Control::children() const {
    std::vector<Control*> all;
    all.reserve(_data->children.size());
    for (auto& child : _data->children) all.push_back(child.get());
    return all;
}
int Control::child_count() const { return int(_data->children.size()); }
Control& Control::child(int index) const { return *_data->children[size_t(index)]; }
bool Control::contains(const Control* other) const {
    for (; other; other = other->parent())
        if (other == this) return true;
    return false;
}
void Control::walk(const std::function<bool(Control&)>& enter) {
    if (!alive() || !enter(*this)) return;
    for (Control* child : children()) child->walk(enter);   // children() is a copy, since `enter` may remove some
}
Control* Control::find(std::string_view wanted) {
    if (name == wanted) return this;
    for (auto& child : _data->children)
        if (Control* found = child->find(wanted)) return found;
    return nullptr;
}
void Control::_attach(const std::type_info& type, std::shared_ptr<void> made) {
    _data->attached.emplace_back(&type, std::move(made));
}
void* Control::_attached(const std::type_info& type) const {
    for (auto& [kind, object] : _data->attached)
        if (*kind == type) return object.get();
    return nullptr;
}

// ---- Showing ----

void Control::set_visible(bool on) {
    if (on == _data->visible) return;
    _data->visible = on;
    scene_data().tree_changed = scene_data().moved = true;
    if (!parent()) return;
    parent()->queue_layout();
    if (on && (_data->wants_draw || _data->draw_inside)) parent()->_ask_draw_inside();
}
bool Control::visible() const { return _data->visible; }
bool Control::shown() const {
    const Control* c = this;
    for (; c->visible(); c = c->parent())
        if (!c->parent()) return c == scene_data().root.get() && alive();
    return false;
}
void Control::redraw() {
    if (_data->wants_draw) return;
    _data->wants_draw = scene_data().asks_draw = true;
    if (visible() && parent()) parent()->_ask_draw_inside();
}

namespace {
// For changes that need a new composition, but no draw callback
template <class T> void change(T& member, const T& value) {
    if (member == value) return;
    member = value;
    scene_data().moved = true;
}
}
void Control::set_level(int level) { change(_data->level, level); }
int Control::level() const { return _data->level; }
Color Control::tint() const { return _data->tint; }
Vec2 Control::shift() const { return _data->shift; }
void Control::set_clip(bool on, Sides room) {
    change(_data->clip, on);
    change(_data->clip_room, room);
}
void Control::set_opaque(bool on) { change(_data->opaque, on); }
void Control::set_tint(Color c) { change(_data->tint, c); }
void Control::set_own_tint(Color c) { change(_data->own_tint, c); }
void Control::set_shift(Vec2 by) { change(_data->shift, by); }
void Control::set_scale(Vec2 by) { change(_data->scale, by); }
void Control::set_turn(float angle) { change(_data->turn, angle); }
void Control::set_pivot(Vec2 part) { change(_data->pivot, part); }
void Control::set_filter(Filter filter) {
    if (std::exchange(_data->filter, filter) != filter) redraw();
}
void Control::set_blend(Blend blend) {
    if (std::exchange(_data->blend, blend) != blend) redraw();
}
namespace {
void change_effect(std::unique_ptr<Effect>& member, Effect&& effect) {
    if (effect.name.empty() && !member) return;
    if (member && member->name == effect.name && member->values == effect.values) return;
    member = effect.name.empty() ? nullptr : std::make_unique<Effect>(std::move(effect));
    scene_data().moved = true;
}
}
void Control::set_effect(Effect effect) { change_effect(_data->effect, std::move(effect)); }
void Control::set_screen_effect(Effect effect) { change_effect(_data->screen_effect, std::move(effect)); }

// Animations begin at the present value; without a length they are over at once.
void Control::_move(Wait Motions::* kind, int ms, Ease ease, std::function<void(float)> set) {
    if (!_data->motions) _data->motions = std::make_unique<Motions>();
    Wait& wait = _data->motions.get()->*kind;
    wait.stop();
    if (ms <= 0) return set(1);
    wait = animate(this, {ms, std::move(set), ease});
}
void Control::fade_to(float alpha, int ms, Ease ease) {
    _move(&Motions::fade, ms, ease, [this, from = _data->tint.a, alpha](float t) {
        set_tint(_data->tint.alpha(t == 1 ? alpha : from + (alpha - from) * t));
    });
}
void Control::tint_to(Color to, int ms, Ease ease) {
    _move(
        &Motions::tint, ms, ease, [this, from = _data->tint, to](float t) { set_tint(t == 1 ? to : from.mix(to, t)); });
}
void Control::shift_to(Vec2 to, int ms, Ease ease) {
    _move(&Motions::shift, ms, ease,
        [this, from = _data->shift, to](float t) { set_shift(t == 1 ? to : from + (to - from) * t); });
}
void Control::scale_to(Vec2 to, int ms, Ease ease) {
    _move(&Motions::scale, ms, ease,
        [this, from = _data->scale, to](float t) { set_scale(t == 1 ? to : from + (to - from) * t); });
}

// ---- Input ----

void Control::set_pointer(Pointer how) { _data->pointer = how; }
void Control::set_cursor(Cursor cursor) {
    if (_data->cursor == cursor) return;
    _data->cursor = cursor;
    if (hovered()) update_hover();
}
void Control::set_tooltip(Text text) {
    if (_data->tooltip ? _data->tooltip->shown == text.shown : text.shown.empty()) return;
    _data->tooltip = text.shown.empty() ? nullptr : std::make_unique<Text>(std::move(text));
    update_tooltip();
}
void Control::set_focus_mode(Focus mode) { _data->focus_mode = mode; }
Focus Control::focus_mode() const { return _data->focus_mode; }
void Control::set_focus_group(Control* first) {
    _data->focus_group = true;
    _data->first_stop = first;
}
void Control::set_modal(bool on) {
    if (std::exchange(_data->modal, on) == on) return;
    auto& all = scene_data().modals;
    std::erase_if(all, [&](const Weak<Control>& c) { return !c || c.get() == this; });
    if (on) all.emplace_back(this);
}
void Control::draw(Canvas&) {
    if (typeid(*this) == typeid(Control)) _data->draws = false;   // a plain control never draws
}
void Control::handle(Event&) {}
void Control::restyled() {}
void Control::state_changed() {}
