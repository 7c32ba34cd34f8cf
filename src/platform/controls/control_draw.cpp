// The draw callbacks of a frame, parents first; then the list of what is shown, from bottom to top. Picking reads that
// list too.
#include "platform/controls/control_data.h"

Counter draw_callbacks("draw_callbacks"), live_controls("live_controls"), loose_controls("loose_controls");

// ---- What lies where ----

namespace {
// A control's level is added to those of its parents, and the whole screen is sorted by these sums. A negative level
// puts a control behind its parent's drawing.
class Lister {
public:
    Lister(std::vector<Placed>& placed, std::vector<Clip>& clips) : _placed(placed), _clips(clips) {
        placed.clear();
        clips.clear();
    }
    void list(Control& control, const Matrix& place) {
        _list(control, place, {}, -1, 0);
        if (_levels)
            std::stable_sort(
                _placed.begin(), _placed.end(), [](const Placed& a, const Placed& b) { return a.level < b.level; });
    }

private:
    void _list(Control& control, const Matrix& place, Color tint, int clip, int level) {
        ControlData& d = ControlData::of(control);
        const auto times = [](Color a, Color b) { return Color{a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; };
        tint = times(tint, d.tint);
        if (d.popup) clip = -1;   // an open list may reach beyond the scroll area of its opener
        if (d.clip) {
            _clips.push_back({place, d.clip_area(), d.clip_corners, clip});
            clip = int(_clips.size()) - 1;
        }
        const auto list_child = [&](Control& child) {
            const ControlData& c = ControlData::of(child);
            const int lift = std::max(c.level, 0) * 2 + (c.popup ? 1 : 0);
            _levels = _levels || lift > 0;
            _list(child, place * c.place(), tint, clip, level + lift);
        };
        std::vector<Control*> behind;
        for (auto& child : d.children)
            if (child->visible() && ControlData::of(*child).level < 0) behind.push_back(child.get());
        const auto deeper = [](Control* a, Control* b) {
            return ControlData::of(*a).level < ControlData::of(*b).level;
        };
        std::stable_sort(behind.begin(), behind.end(), deeper);
        for (Control* child : behind) list_child(*child);
        _placed.push_back({&control, place, times(tint, d.own_tint), clip, level});
        for (auto& child : d.children)
            if (child->visible() && ControlData::of(*child).level >= 0) list_child(*child);
    }

    std::vector<Placed>& _placed;
    std::vector<Clip>& _clips;
    bool _levels = false;
};

constexpr float JUTS_OUT = 100;   // how far glows and the like may reach beyond their control

void compose(
    const std::vector<Placed>& placed, const std::vector<Clip>& clips, Vec2 whole, float density, Composition& into) {
    const Matrix pixels = Matrix::scaled(density);
    into.clips = clips;
    for (Clip& clip : into.clips) clip.place = pixels * clip.place;
    std::vector<Rect> seen;   // the part of the screen that each clip shows
    for (const Clip& clip : clips) seen.push_back(rect_around(clip.place, clip.area));
    into.layers.clear();
    for (const Placed& p : placed) {
        const ControlData& d = ControlData::of(*p.control);
        if (p.clip >= 0
            && !rect_around(p.place, Rect({}, p.control->size()).grown(JUTS_OUT)).meets(seen[size_t(p.clip)]))
            continue;
        Layer layer{&d.recording, pixels * p.place, p.control->size(), p.tint, p.clip, d.effect.get(), false};
        if (d.opaque && p.tint.a == 1 && p.clip < 0 && p.place == Matrix() && p.control->size() == whole)
            into.layers.clear();   // all that lies beneath
        if (!d.recording.empty() && p.tint.a > 0) into.layers.push_back(layer);
        if (!d.screen_effect) continue;
        layer.recording = nullptr;
        layer.effect = d.screen_effect.get();
        layer.beneath = true;
        into.layers.push_back(layer);
    }
}
}

const std::vector<Placed>& placed_controls() {
    SceneData& s = scene_data();
    if (std::exchange(s.moved, false)) {
        s.changed = true;
        ++s.lists;
        Lister(s.placed, s.clips).list(scene.root(), {});
    }
    return s.placed;
}
bool inside_clips(int clip, Vec2 at) {
    const auto& clips = scene_data().clips;
    for (; clip >= 0; clip = clips[size_t(clip)].outer)
        if (!clips[size_t(clip)].area.has(clips[size_t(clip)].place.inverse()(at))) return false;
    return true;
}

// ---- Draw callbacks ----

namespace {
struct View {
    Matrix place;
    float density;
    std::optional<Rect> clip;   // in units of the root
};
struct Pass {
    bool all = false, drew = false;
};

// Returns whether something was left out: rows outside their scroll area draw when they come into view.
bool draw_tree(Control& control, View view, Pass& pass) {
    ControlData& d = ControlData::of(control);
    if (view.clip && !d.popup && !rect_around(view.place, Rect({}, control.size()).grown(JUTS_OUT)).meets(*view.clip))
        return true;
    if (d.stale) lay_out(control);   // a draw callback above placed or relabelled it
    const bool draws = (d.wants_draw || pass.all) && d.draws;
    d.wants_draw = d.draw_inside = false;
    if (draws) {
        draw_callbacks.add();
        pass.drew = true;
        d.recording.record(
            control.size(), std::max(view.density, 0.05f * scene.density()), whole_ink(control, {}),
            [&](Canvas& canvas) { ControlData::draw(control, canvas); }, d.filter, d.blend);
    }
    if (d.popup) view.clip.reset();
    // Outer clips don't matter, since leaving out controls only saves work
    if (d.clip && !pass.all) view.clip = rect_around(view.place, d.clip_area());
    bool left_out = false;
    for (size_t i = 0; i < d.children.size(); ++i) {   // callbacks may add and remove
        Control& child = *d.children[i];
        const ControlData& c = ControlData::of(child);
        if (!c.visible || !(c.wants_draw || c.draw_inside || c.stale || pass.all)) continue;
        left_out |= draw_tree(child,
            {view.place * c.place(), view.density * std::sqrt(std::abs(c.scale.x * c.scale.y)), view.clip}, pass);
    }
    d.draw_inside |= left_out;
    return left_out;
}

// Letters are made for the density they were drawn with. After a change of scale they are drawn again, but not in every
// frame of an animation: only once the scale stands still.
void sharpen(SceneData& s) {
    for (auto& [control, density] : std::exchange(s.blurred, {})) {
        if (!control || !control->shown()) continue;
        const float now = to_root(*control).scale() * s.density;
        if (std::abs(now - density) > 0.001f * density) s.blurred.emplace_back(control, now);
        else control->redraw();
    }
}
void find_blurred(SceneData& s) {
    s.blurred.clear();
    for (const Placed& p : s.placed) {
        const Recording& recording = ControlData::of(*p.control).recording;
        const float drawn = recording.density(), shown = p.place.scale() * s.density;
        if (drawn <= 0 || shown <= 0.05f * s.density) continue;
        if (std::abs(shown - drawn) > 0.02f * drawn || !recording.sharp()) s.blurred.emplace_back(*p.control, shown);
    }
}
}

bool scene_draw(Composition& into, bool anyway) {
    SceneData& s = scene_data();
    Control& root = scene.root();
    update_hover();
    if (ControlData::of(root).stale || !s.news.empty()) scene_layout();
    if (!s.blurred.empty()) sharpen(s);
    Pass pass;
    if (std::exchange(s.asks_draw, false) || (s.left_out && (s.moved || s.changed)))
        s.left_out = draw_tree(root, {{}, s.density, {}}, pass);
    placed_controls();
    live_controls.add(controls_alive);
    loose_controls.add(controls_alive - s.in_tree);
    tell_window();
    forget_taps();
    if (!std::exchange(s.changed, false) && !pass.drew && !anyway) return false;
    find_blurred(s);
    compose(s.placed, s.clips, root.size(), s.density, into);
    return true;
}
void scene_redraw_all() {
    scene.root().walk([](Control& c) { return c.redraw(), true; });
}

void scene_list_tree(Control& tree, Vec2 size, float density, Composition& into) {
    SceneData& s = scene_data();
    ControlData& d = ControlData::of(tree);
    const float grid = std::exchange(s.grid, density);
    const Rect before = std::exchange(d.rect, {{}, size});
    const bool was_shown = tree.shown(), moved = s.moved;
    ControlData::restyle(tree);   // other pixels, other sizes
    lay_out(tree);
    Pass pass{.all = true};
    draw_tree(tree, {{}, density, {}}, pass);
    std::vector<Placed> placed;
    std::vector<Clip> clips;
    Lister(placed, clips).list(tree, {});
    compose(placed, clips, size, density, into);
    s.grid = grid;
    if (!was_shown) return void(s.moved = moved);
    d.rect = before;   // it stays on the screen as it was
    ControlData::restyle(tree);
}
