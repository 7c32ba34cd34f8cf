// Gestures: a finger pulls the rail in and out, swipes from page to page, and pulls a page down to refresh it.
#include "ui/kit/kit.h"
#include "ui/shell/pages.h"
#include "ui/shell/rail.h"
#include "ui/shell/shell.h"

// DEAD: a shorter movement is a tap. AXIS: a swipe has a direction if it goes this many times further along one axis
// than along the other
static constexpr float DEAD = 8, AXIS = 1.4f;

static bool goes_across(const Control* under) {   // a finger can move this control sideways
    for (const Control* c = under; c; c = c->parent()) {
        const auto* const area = dynamic_cast<const ScrollArea*>(c);
        if ((area && area->furthest().x > 1) || dynamic_cast<const Slider*>(c) || dynamic_cast<const ColorPicker*>(c)
            || dynamic_cast<const TextField*>(c))
            return true;
    }
    return false;
}

Shell::Gesture::Kind Shell::_gesture_at(Vec2 at) const {
    constexpr float ZONE = 28;
    if (scene.modal() && !scene.modal()->contains(panel())) return Gesture::none;
    const Vec2 rail = _rail->open() ? _rail->size() : Vec2();
    const float from_edge = _shape.rail_below ? panel()->size().y - rail.y - at.y : at.x - rail.x;
    if (std::abs(from_edge) <= ZONE) return Gesture::rail;
    return _scroll->rect_in(*panel()).has(at) ? Gesture::begins : Gesture::none;
}
Shell::Gesture::Kind Shell::_gesture_along(Vec2 way) {
    if (way.length() < DEAD) return Gesture::begins;
    const std::vector<std::string_view> order = _order();
    const bool turns = std::find(order.begin(), order.end(), _at) != order.end() && !goes_across(scene.pressed());
    if (std::abs(way.x) > AXIS * std::abs(way.y)) return turns ? Gesture::turn : Gesture::none;
    return way.y > 0 && _scroll->offset().y <= 0 && _page().fresh.says ? Gesture::pull : Gesture::none;
}

void Shell::_on_finger(Event& e) {
    constexpr float RAIL_WAY = 24, TURN_WAY = 56, FLICK = 420, CUE_FROM = 24, PULL_WAY = 80;
    Gesture& now = _gesture;
    if (e.kind == Event::press) now = {_gesture_at(e.at), e.at, e.ms, e.finger};
    if (e.finger != now.finger) return;
    const Vec2 way = e.at - now.from;
    if (e.kind == Event::move && now.kind == Gesture::begins) {
        now.kind = _gesture_along(way);
        if (now.kind == Gesture::turn) scene.cancel_press();
    }
    if (e.kind == Event::move && now.kind == Gesture::rail) {
        const float out = _shape.rail_below ? -way.y : way.x;
        if (_rail->open() ? out > -RAIL_WAY : out < RAIL_WAY) return;
        scene.cancel_press();
        _rail->set_open(!_rail->open());
        now.kind = Gesture::done;
    }
    if (e.kind == Event::move && now.kind == Gesture::pull && way.y > CUE_FROM) {
        scene.cancel_press();
        _show_pull(way.y >= PULL_WAY ? tr("Release to refresh") : tr("Pull to refresh"), way.y >= PULL_WAY);
    }
    e.used = e.used || now.kind >= Gesture::turn;
    if (e.kind != Event::release && e.kind != Event::cancel) return;
    const Gesture::Kind ended = std::exchange(now.kind, Gesture::none);
    if (e.kind == Event::release && ended == Gesture::turn) {
        const float across = std::abs(way.x), speed = across * 1000 / float(std::max<int64_t>(1, e.ms - now.ms));
        if ((across >= TURN_WAY || (across >= TURN_WAY / 2 && speed >= FLICK)) && across > AXIS * std::abs(way.y))
            _turn(way.x < 0 ? 1 : -1);
    }
    if (!_pull_cue || ended != Gesture::pull) return;
    if (e.kind == Event::cancel || way.y < PULL_WAY) return _pull_cue->remove();
    renew();
}
void Shell::renew() {
    const auto& fresh = _page().fresh;
    _show_pull(tr(fresh.says), true);
    after_ms(_pull_cue.get(), 1400, [cue = _pull_cue] { cue->remove(); });
    fresh.ask();
}
void Shell::_show_pull(const std::string& text, bool lit) {
    if (_pull_cue) _pull_cue->remove();
    auto& cue = add_pill(_scroll->over(), text, lit ? Palette->NEON_CYAN : quiet_color());
    cue.set_pointer(Pointer::ignore);
    cue.place(Align::center, Align::start);
    _pull_cue = cue;
}
