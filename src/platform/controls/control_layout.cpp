// Sizes and places. Widths go down the tree, heights come back up; answers are kept until something inside changes.
#include "base/log.h"
#include "platform/controls/control_data.h"

Counter layouts("layouts");

// ---- Asking ----

float Control::min_width() const {
    ControlData& d = *_data;
    if (d.known_width < 0) {
        // A minimum is rounded as rectangles are; a measured width is rounded up, so that the content fits
        const float grid = scene_data().grid;
        d.known_width =
            std::max(to_pixel(d.min_size.x, grid), up_to_pixel(measure_width(), grid)) + d.margin.left + d.margin.right;
    }
    return d.known_width;
}
// How much of the offered width the control takes, without margins.
float Control::_taken_width(float offered) const {
    const ControlData& d = *_data;
    const float grid = scene_data().grid;
    const auto least = [&] { return min_width() - d.margin.left - d.margin.right; };
    if (d.max_width > 0) offered = std::min(offered, std::max(least(), to_pixel(d.max_width, grid)));
    return d.across == Align::fill ? offered : std::max(least(), std::min(offered, up_to_pixel(wanted_width(), grid)));
}
float Control::min_height(float width) const {
    ControlData& d = *_data;
    for (const Vec2 known : d.known_heights)
        if (std::abs(known.x - width) < 0.01f) return known.y;
    const float inside = _taken_width(std::max(0.f, width - d.margin.left - d.margin.right));
    const float grid = scene_data().grid,
                height = std::max(to_pixel(d.min_size.y, grid), up_to_pixel(measure_height(inside), grid));
    d.known_heights[1] = d.known_heights[0];
    d.known_heights[0] = {width, height + d.margin.top + d.margin.bottom};
    return d.known_heights[0].y;
}
float Control::wanted_width() const { return 0; }
float Control::measure_width() const {
    float widest = 0;
    for (auto& child : _data->children)
        if (child->visible() && !child->_data->free && !child->_data->part)
            widest = std::max(widest, child->min_width());
    return widest;
}
float Control::measure_height(float width) const {
    float highest = 0;
    for (auto& child : _data->children)
        if (child->visible() && !child->_data->free && !child->_data->part)
            highest = std::max(highest, child->min_height(width));
    return highest;
}
Vec2 Control::size() const { return _data->rect.size(); }
Rect Control::rect() const { return _data->rect; }

Matrix ControlData::place() const {
    Matrix m;
    if (turn != 0 || scale != Vec2{1, 1}) m = Matrix(Transform{{}, turn, scale, {rect.w * pivot.x, rect.h * pivot.y}});
    m.at = m.at + rect.at() + shift;
    return m;
}
Matrix to_root(const Control& control) {
    Matrix m = ControlData::of(control).place();
    for (const Control* c = control.parent(); c; c = c->parent()) m = ControlData::of(*c).place() * m;
    return m;
}
Rect rect_around(const Matrix& place, Rect r) {
    const Vec2 a = place(r.at()), b = place({r.right(), r.y}), c = place({r.right(), r.bottom()}),
               d = place({r.x, r.bottom()});
    const auto [left, right] = std::minmax({a.x, b.x, c.x, d.x});
    const auto [top, bottom] = std::minmax({a.y, b.y, c.y, d.y});
    return {left, top, right - left, bottom - top};
}
Rect Control::rect_in(const Control& other) const { return rect_in(other, {{}, size()}); }
Rect Control::rect_in(const Control& other, Rect mine) const {
    return rect_around(to_root(other).inverse() * to_root(*this), mine);
}

// ---- Setting ----

template <class T> void Control::_change_layout(T& member, const T& value) {
    if (member == value) return;
    member = value;
    queue_layout();
}
void Control::set_min_size(Vec2 size) { _change_layout(_data->min_size, size); }
void Control::set_max_width(float width) { _change_layout(_data->max_width, width); }
void Control::set_margin(Sides margin) { _change_layout(_data->margin, margin); }
void Control::expand(float weight) { _change_layout(_data->weight, weight); }
void Control::place(Align across, Align down) {
    _change_layout(_data->across, across);
    _change_layout(_data->down, down);
}
void Control::anchor(Rect part) {
    _data->free = false;
    _change_layout(_data->part, std::optional(part));
}
void Control::queue_layout() {
    for (Control* c = this; c; c = c->parent()) {
        ControlData& d = *c->_data;
        if (d.stale && !d.knows_sizes()) break;   // its parents know already
        d.stale = true;
        d.forget_sizes();
        if (!d.visible) break;   // set_visible() does the rest when the control is shown again
    }
}
void Control::set_rect(Rect room) {
    ControlData& d = *_data;
    const bool arranged = parent() && scene_data().arranging == parent();
    if (!arranged && !d.free) {   // placed by hand: its parent leaves it there
        d.free = true;
        if (visible() && parent()) parent()->queue_layout();
    }
    _take_room(room);
    if (arranged || !d.stale || !d.visible) return;
    // Marks the way to this control for the layout. No parent changes its size, so none has to measure anew
    for (Control* c = parent(); c && !c->_data->stale && c->visible(); c = c->parent()) c->_data->stale = true;
}
void Control::_take_room(Rect room) {
    ControlData& d = *_data;
    d.room = room;
    const Sides& m = d.margin;
    const auto in_place = [](float room, float own, Align how) {
        return how == Align::start ? 0 : how == Align::end ? room - own : (room - own) / 2;
    };
    Rect r{room.x + m.left, room.y + m.top, std::max(0.f, room.w - m.left - m.right),
        std::max(0.f, room.h - m.top - m.bottom)};
    const float offered = room.w;
    if (d.across != Align::fill || d.max_width > 0) {
        const float width = _taken_width(r.w);
        r.x += in_place(r.w, width, d.across);
        r.w = width;
    }
    if (d.down != Align::fill) {
        const float height = min_height(offered) - m.top - m.bottom;
        r.y += in_place(r.h, height, d.down);
        r.h = height;
    }
    const float grid = scene_data().grid, x = to_pixel(r.x, grid), y = to_pixel(r.y, grid);
    r = {x, y, to_pixel(r.right(), grid) - x, to_pixel(r.bottom(), grid) - y};
    if (r == d.rect) return;
    const bool grown = r.size() != d.rect.size();
    d.rect = r;
    scene_data().moved = true;
    if (!grown) return;
    d.stale = true;
    redraw();
    if (!resized.empty())
        tell_after_layout(*this, [this] {
            if (std::exchange(_data->told_size, size()) != size()) resized.emit();
        });
}
void Control::arrange() {
    const Vec2 s = size();
    for (auto& child : _data->children) {
        if (!child->visible()) continue;
        const ControlData& d = *child->_data;
        if (d.free) child->_take_room(d.room);
        else if (d.part) child->_take_room({d.part->x * s.x, d.part->y * s.y, d.part->w * s.x, d.part->h * s.y});
        else child->_take_room({{}, s});
    }
}

// ---- The frame's layout ----

void lay_out(Control& c) {
    ControlData& d = ControlData::of(c);
    d.stale = false;
    layouts.add();
    Control*& arranging = scene_data().arranging;
    Control* const outer = std::exchange(arranging, &c);
    ControlData::arrange(c);
    arranging = outer;
    for (size_t i = 0; i < d.children.size(); ++i)
        if (ControlData& child = ControlData::of(*d.children[i]); child.visible && child.stale) lay_out(*d.children[i]);
}
void tell_after_layout(Control& control, std::function<void()> tell) {
    scene_data().news.push_back({control, std::move(tell)});
}

namespace {
void tell_shown(Control& c, bool shown, bool lent) {   // tells which controls were shown or hidden since the last time
    ControlData& d = ControlData::of(c);
    shown = shown && d.visible;
    // Nothing inside was shown before either, unless it came from another parent
    if (!shown && !d.told_shown && !lent) return;
    if (d.told_shown != shown) {
        d.told_shown = shown;
        if (!c.shown_changed.empty()) tell_after_layout(c, [&c] { c.shown_changed.emit(); });
    }
    for (auto& child : d.children) tell_shown(*child, shown, lent);
}
std::string restless(const Control& c) {   // the path to a control that still wants layout
    std::string way = c.name.empty() ? typeid(c).name() : c.name;
    for (auto& child : ControlData::of(c).children)
        if (child->visible() && ControlData::of(*child).stale) return way + " / " + restless(*child);
    return way;
}
int count(const Control& c) {
    int all = 1;
    for (auto& child : ControlData::of(c).children) all += count(*child);
    return all;
}
}

void scene_layout() {
    constexpr int MOST_ROUNDS = 30;
    SceneData& s = scene_data();
    Control& root = scene.root();
    s.grid = s.density;
    if (std::exchange(s.size_changed, false)) scene.resized.emit();
    for (int round = 0; round < MOST_ROUNDS; ++round) {
        if (ControlData::of(root).stale) lay_out(root);
        if (std::exchange(s.tree_changed, false)) {
            tell_shown(root, true, std::exchange(s.lent, false));
            s.in_tree = count(root);
        }
        if (s.news.empty()) settle_input();
        if (s.news.empty() && !s.tree_changed && !ControlData::of(root).stale) return;
        for (auto& [control, tell] : std::exchange(s.news, {}))
            if (control) tell();
    }
    log_warning("The layout doesn't come to rest: %s", restless(root));
    s.news.clear();
}

void scene_resize(Vec2 pixels, Sides covered_pixels) {
    SceneData& s = scene_data();
    s.pixels = pixels;
    const float density = std::max(0.01f, std::min(pixels.x / 1280, pixels.y / 860) * s.content_scale);
    const Vec2 size = pixels * (1 / density);
    const Sides covered{covered_pixels.left / density, covered_pixels.top / density, covered_pixels.right / density,
        covered_pixels.bottom / density};
    if (size == s.size && density == s.density && covered == s.covered) return;
    const bool other_grid = density != s.density;
    s.size = size;
    s.density = s.grid = density;
    s.covered = covered;
    s.size_changed = true;
    Control& root = scene.root();
    if (other_grid) ControlData::restyle(root);   // other pixels: all sizes are rounded anew
    root.set_rect({{}, size});
}
Vec2 Scene::size() const { return scene_data().size; }
float Scene::density() const { return scene_data().density; }
void Scene::set_content_scale(float scale) {
    SceneData& s = scene_data();
    if (scale <= 0 || std::exchange(s.content_scale, scale) == scale) return;
    const Sides c = s.covered;
    const float k = s.density;
    scene_resize(s.pixels, {c.left * k, c.top * k, c.right * k, c.bottom * k});
}
Sides Scene::safe_area() const { return scene_data().covered; }
float Scene::keyboard_height() const { return window_keyboard_height() / density(); }
