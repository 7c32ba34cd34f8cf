// Scrolling by wheel, bar, finger and keys. Moving the content costs no layout and no draw callback but the bar's.
#include "platform/controls/control_data.h"
#include "platform/controls/controls.h"
#include "platform/system/system.h"

namespace {
constexpr float NOTCH = 70;   // units a step of the wheel
constexpr float SHORTEST_GRIP = 30;
// A glide loses this part of its speed in a second, and ends below so many units a second
constexpr float BRAKE = 4, STANDSTILL = 8;
float bar_width() { return is_phone() ? 18 : 11; }
}

namespace {
class ScrollBar : public Control {
public:
    ScrollBar(ScrollArea& area, bool down) : _area(area), _down(down) {
        ControlData& d = ControlData::of(*this);
        d.own_pointer = Pointer::stop;
        d.sleeps = true;
    }

protected:
    void draw(Canvas& c) override {
        const BarLook& look = bar_of(*this, &Skin::scroll_bar);
        const Rect all = Rect({}, size()).grown(-2);
        c.box(all, look.track);
        const auto [from, length] = _grip();
        Box grip = look.grip;
        if (!_held && !hovered()) grip.fill.a *= 0.8f;
        c.box(_down ? Rect(all.x, from, all.w, length) : Rect(from, all.y, length, all.h), grip);
    }
    void handle(Event& e) override {
        const float at = _down ? e.at.y : e.at.x;
        const auto [from, length] = _grip();
        if (e.kind == Event::press && e.button == 1) {
            e.used = _held = true;
            _from = at >= from && at < from + length ? at - from : length / 2;   // beside the grip: the grip comes here
        }
        if ((e.kind == Event::press || e.kind == Event::move) && _held) {
            e.used = true;
            const float room = (_down ? size().y : size().x) - length,
                        far = _down ? _area.furthest().y : _area.furthest().x;
            const float to = room > 0 ? (at - _from) / room * far : 0,
                        now = _down ? _area.offset().y : _area.offset().x;
            _area.scroll(_down ? Vec2{0, to - now} : Vec2{to - now, 0});
        }
        if (e.kind == Event::release || e.kind == Event::cancel) _held = false;
        redraw();
    }
    void state_changed() override { redraw(); }

private:
    std::pair<float, float> _grip() const {   // where it starts, how long it is
        const float whole = _down ? size().y : size().x, view = _down ? _area.size().y : _area.size().x;
        const float far = _down ? _area.furthest().y : _area.furthest().x,
                    at = _down ? _area.offset().y : _area.offset().x;
        const float length = std::min(whole, std::max(SHORTEST_GRIP, whole * view / std::max(1.f, view + far)));
        return {far > 0 ? (whole - length) * std::clamp(at / far, 0.f, 1.f) : 0, length};
    }
    ScrollArea& _area;
    bool _down, _held = false;
    float _from = 0;
};
class BarPane : public Control {   // the area's bar(): over the content, with one bar a direction
public:
    explicit BarPane(ScrollArea& area)
        : _area(area), _upright(add<ScrollBar>(area, true)), _lying(add<ScrollBar>(area, false)) {
        set_pointer(Pointer::ignore);
        ControlData::of(*this).draws = false;
        _upright.set_visible(false);
        _lying.set_visible(false);
    }
    void update() {   // after a change of offset or range
        const Vec2 far = _area.furthest();
        _upright.set_visible(far.y > 0.5f);
        _lying.set_visible(far.x > 0.5f);
        _upright.redraw();
        _lying.redraw();
    }

protected:
    void arrange() override {
        const float own = min_width(), w = own > 0 ? own : bar_width();   // set_min_size() makes it narrower
        _upright.set_rect({size().x - w, 0, w, size().y - (_lying.visible() ? w : 0)});
        _lying.set_rect({0, size().y - w, size().x - (_upright.visible() ? w : 0), w});
    }

private:
    ScrollArea& _area;
    ScrollBar &_upright, &_lying;
};
}

struct ScrollState : Scroller {
    ScrollArea& area;
    ScrollArea::Way way;
    Vec2 offset, content;   // content: how large it is
    Vec2 told_offset, told_furthest;
    // what stands at the top of the view, and where
    struct Anchor {
        Weak<Control> row;
        float y = 0;
    } read;
    bool keeps_end = false, at_end = true, draggable = true;
    bool tells = false;   // `moved` comes after this layout
    BarPane& bar;
    Control& over;
    Wait glide;
    float speed = 0;

    ScrollState(ScrollArea& area, ScrollArea::Way way)
        : area(area), way(way), bar(ControlData::as_part(area.add<BarPane>(area))),
          over(ControlData::as_part(area.add<Control>())) {}
    Vec2 size_of(const Control& child) const;   // at least the area's own
    void place_content();
    Vec2 shown_offset() const {   // on whole pixels, so letters stay sharp
        const float grid = scene_data().grid;
        return {to_pixel(offset.x, grid), to_pixel(offset.y, grid)};
    }
    void tell();
    void note_read(), keep_read();
    bool can_move(Vec2 finger) const override {
        const Vec2 far = area.furthest();
        const auto can = [](float way, float at, float far) { return (way > 0 && at > 0) || (way < 0 && at < far); };
        return draggable && (can(finger.x, offset.x, far.x) || can(finger.y, offset.y, far.y));
    }
    void drag(Vec2 by) override { area.scroll(by * -1); }
    void let_go(float fingers_speed) override;
    bool halt() override {
        const bool was = glide.running();
        glide.stop();
        return was;
    }
    void show(const Control& inside) override { area.reveal(inside); }
};

ScrollArea::ScrollArea(Way way) : _state(std::make_unique<ScrollState>(*this, way)) {
    ControlData& d = ControlData::of(*this);
    d.own_pointer = Pointer::pass;
    d.draws = false;
    d.scroller = _state.get();
    set_clip(true);
}
ScrollArea::~ScrollArea() { ControlData::of(*this).scroller = nullptr; }

Control& ScrollArea::bar() { return _state->bar; }
Control& ScrollArea::over() { return _state->over; }

Vec2 ScrollArea::furthest() const {
    const Vec2 content = _state->content, s = size();
    return {std::max(0.f, content.x - s.x), std::max(0.f, content.y - s.y)};
}
Vec2 ScrollArea::offset() const { return _state->offset; }

namespace {
Vec2 clamped(Vec2 at, Vec2 furthest) { return {std::clamp(at.x, 0.f, furthest.x), std::clamp(at.y, 0.f, furthest.y)}; }
}
void ScrollArea::set_offset(Vec2 offset) {
    ScrollState& s = *_state;
    s.at_end = false;
    const bool settled = !ControlData::of(*this).stale;
    s.offset = settled ? clamped(offset, furthest()) : offset;   // else clamped once the content has its size
    if (settled) s.place_content();
}
void ScrollArea::scroll(Vec2 by) {
    ScrollState& s = *_state;
    const Vec2 before = s.offset;
    s.offset = clamped(s.offset + by, furthest());
    s.at_end = s.offset.y >= furthest().y - 1;
    if (s.offset == before) return;
    s.place_content();
    scrolled.emit();
}
void ScrollArea::reveal(const Control& inside) {
    if (!contains(&inside) || &inside == this) return;
    const Rect r = inside.rect_in(*this);
    const auto way = [](float from, float to, float room) {
        return from < 0 || to - from > room ? from : to > room ? to - room : 0;
    };
    const Vec2 by{way(r.x, r.right(), size().x), way(r.y, r.bottom(), size().y)};
    if (by != Vec2()) set_offset(_state->shown_offset() + by);
    _state->at_end = _state->offset.y >= furthest().y - 1;
}
void ScrollArea::keep_end(bool on) {
    ScrollState& s = *_state;
    const bool changes = on && !(s.keeps_end && s.at_end);
    s.keeps_end = on;
    if (!changes) return;
    s.at_end = true;
    queue_layout();
}
void ScrollArea::set_draggable(bool on) { _state->draggable = on; }

// ---- Layout ----

namespace {
bool is_content(const Control& child) {   // no bar, no open menu
    const ControlData& d = ControlData::of(child);
    return d.visible && !d.part_of_parent && !d.free;
}
}
float ScrollArea::measure_width() const {
    if (_state->way != down) return 0;
    float widest = 0;
    for (auto& child : ControlData::of(*this).children)
        if (is_content(*child)) widest = std::max(widest, child->min_width());
    return widest;
}
float ScrollArea::measure_height(float width) const {
    if (_state->way != across) return 0;
    float highest = 0;
    for (auto& child : ControlData::of(*this).children)
        if (is_content(*child)) highest = std::max(highest, child->min_height(std::max(width, child->min_width())));
    return highest;
}
void ScrollState::note_read() {   // remembers the first row in view, and its place in the last layout
    read = {};
    if (way == ScrollArea::across || offset.y <= 0 || (keeps_end && at_end)) return;
    for (auto& page : ControlData::of(area).children) {
        if (!is_content(*page)) continue;
        for (auto& row : ControlData::of(*page).children)
            if (row->visible() && row->size().y > 0 && row->rect().bottom() > offset.y)
                return void(read = {*row, row->rect().y});
    }
}
void ScrollState::keep_read() {   // keeps that row in place when rows above it came or went
    const float moved = read.row && read.row->visible() ? read.row->rect().y - read.y : 0;
    read = {};
    if (moved == 0) return;
    offset = clamped({offset.x, offset.y + moved}, area.furthest());
    place_content();
}
void ScrollArea::arrange() {
    ScrollState& s = *_state;
    s.note_read();
    if (s.read.row) tell_after_layout(*this, [this] { _state->keep_read(); });
    auto& children = ControlData::of(*this).children;
    std::stable_partition(
        children.begin(), children.end(), [](auto& c) { return !ControlData::of(*c).part_of_parent; });
    const Vec2 room = size();
    s.content = {};
    for (size_t i = 0; i + 2 < children.size(); ++i) {
        Control& child = *children[i];
        if (!is_content(child)) continue;
        const Vec2 needs = s.size_of(child);
        s.content = {std::max(s.content.x, needs.x), std::max(s.content.y, needs.y)};
    }
    const Vec2 far = furthest();
    if (s.keeps_end && s.at_end) s.offset = {s.offset.x, far.y};
    s.offset = clamped(s.offset, far);
    s.place_content();

    s.over.set_rect({{}, room});
    s.bar.set_rect({{}, room});
}
Vec2 ScrollState::size_of(const Control& child) const {
    const Vec2 room = area.size();
    const float width = way == ScrollArea::down ? room.x : std::max(room.x, child.min_width());
    return {width, way == ScrollArea::across ? room.y : std::max(room.y, child.min_height(width))};
}
void ScrollState::place_content() {
    SceneData& scene = scene_data();
    Control* const outer = std::exchange(scene.arranging, &area);
    const Vec2 at = shown_offset() * -1;
    for (auto& child : ControlData::of(area).children)
        if (is_content(*child)) child->set_rect({at, size_of(*child)});
    scene.arranging = outer;
    tell();
}
void ScrollState::tell() {
    const Vec2 far = area.furthest();
    if (offset == told_offset && far == told_furthest) return;
    told_offset = offset;
    told_furthest = far;
    bar.update();
    if (area.moved.empty() || std::exchange(tells, true)) return;
    tell_after_layout(area, [this] {
        tells = false;
        area.moved.emit();
    });
}

// ---- Input ----

void ScrollState::let_go(float fingers_speed) {
    if (way == ScrollArea::across) return;
    speed = fingers_speed;
    glide = each_frame(&area, [this](float seconds) {
        const float before = offset.y;
        area.scroll({0, -speed * seconds});
        speed -= speed * std::min(1.f, BRAKE * seconds);
        if (std::abs(speed) < STANDSTILL || offset.y == before) glide.stop();
    });
}
void ScrollArea::handle(Event& e) {
    const Vec2 before = _state->offset;
    if (e.kind == Event::wheel) {
        _state->halt();
        const bool sideways = _state->way == across || (e.shift && furthest().x > 0);
        const Vec2 by = e.moved * -NOTCH;   // up is positive
        scroll(sideways ? Vec2{by.y != 0 ? by.y : -by.x, 0} : Vec2{-by.x, by.y});
    } else if (e.kind == Event::key_down) {
        const float page = std::max(40.f, size().y - 40);
        if (e.key == Key::page_down) scroll({0, page});
        if (e.key == Key::page_up) scroll({0, -page});
    }
    e.used |= _state->offset != before;
}
