// Which actions an event means, and what is held down, no matter who used the event.
#include "platform/controls/control_data.h"
#include <set>

namespace {
constexpr float THRESHOLD = 0.5f;   // of axes

struct Held {
    std::set<std::pair<Input::Kind, int>> down, tapped;   // tapped: down at some time in this frame
    std::map<std::pair<int, int>, float> axes;            // by axis and pad
    bool has(Input::Kind kind, int code, bool taps) const {
        return down.contains({kind, code}) || (taps && tapped.contains({kind, code}));
    }
};
Held& devices() {
    static Held held;
    return held;
}

const std::vector<Input>* bound_to(std::string_view action) {
    const auto found = bindings.find(action);
    return found == bindings.end() ? nullptr : &found->second;
}
// Whether an axis with this value presses the input. Called for its present value and for the one before.
bool over(const Input& input, float value) { return value * input.direction >= THRESHOLD; }

bool means(const Event& e, const Input& input) {
    switch (input.kind) {
        case Input::place: return int(e.key) == input.code;
        case Input::character: return int(e.character) == input.code;
        case Input::pad_button: return e.button == input.code;
        case Input::pad_axis: return e.axis == input.code;
    }
    return false;
}
bool is_key(const Event& e) { return e.kind == Event::key_down || e.kind == Event::key_up; }

bool turns(const Event& e, std::string_view action, bool down) {
    const auto* inputs = bound_to(action);
    if (!inputs) return false;
    for (const Input& input : *inputs) {
        if (!means(e, input)) continue;
        if (is_key(e) && input.is_key()) {
            if (e.kind == (down ? Event::key_down : Event::key_up) && !e.repeat) return true;
        } else if (input.kind == Input::pad_button) {
            if (e.kind == (down ? Event::pad_down : Event::pad_up) && !e.repeat) return true;
        } else if (input.kind == Input::pad_axis && e.kind == Event::pad_axis) {
            if (over(input, e.value) == down && over(input, e.before) != down) return true;
        }
    }
    return false;
}
}

std::map<std::string, std::vector<Input>, std::less<>> ui_bindings() {
    const auto key = [](Key place) { return Input{Input::place, int(place)}; };
    const auto button = [](Pad::Button b) { return Input{Input::pad_button, b}; };
    const auto stick = [](Pad::Axis axis, float direction) { return Input{Input::pad_axis, axis, direction}; };
    return {
        {"ui_accept", {key(Key::enter), key(Key::keypad_enter), key(Key::space), button(Pad::a)}},
        {"ui_cancel", {key(Key::escape), key(Key::back), button(Pad::b)}},
        {"ui_left", {key(Key::left), button(Pad::left), stick(Pad::left_x, -1)}},
        {"ui_right", {key(Key::right), button(Pad::right), stick(Pad::left_x, 1)}},
        {"ui_up", {key(Key::up), button(Pad::up), stick(Pad::left_y, -1)}},
        {"ui_down", {key(Key::down), button(Pad::down), stick(Pad::left_y, 1)}},
    };
}
bool Event::presses(std::string_view action) const { return turns(*this, action, true); }
bool Event::releases(std::string_view action) const { return turns(*this, action, false); }
bool Event::repeats(std::string_view action) const {
    if (!repeat || kind == key_up || kind == pad_up) return false;
    const auto* inputs = bound_to(action);
    return inputs && std::any_of(inputs->begin(), inputs->end(), [&](const Input& input) {
        const bool same_kind = kind == key_down ? input.is_key()
                             : kind == pad_down ? input.kind == Input::pad_button
                                                : input.kind == Input::pad_axis && over(input, value);
        return same_kind && means(*this, input);
    });
}

bool held(std::string_view action, bool taps) {
    const auto* inputs = bound_to(action);
    if (!inputs) return false;
    const Held& d = devices();
    for (const Input& input : *inputs) {
        if (input.kind != Input::pad_axis) {
            if (d.has(input.kind, input.code, taps)) return true;
        } else if (std::any_of(d.axes.begin(), d.axes.end(),
                       [&](const auto& axis) { return axis.first.first == input.code && over(input, axis.second); }))
            return true;
    }
    return false;
}

void note_event(Event& e) {
    Held& d = devices();
    const auto change = [&](Input::Kind kind, int code, bool down) {
        if (down) {
            d.down.emplace(kind, code);
            d.tapped.emplace(kind, code);
        } else d.down.erase({kind, code});
    };
    if (is_key(e)) {
        if (e.key != Key::none) change(Input::place, int(e.key), e.kind == Event::key_down);
        if (e.character != Key::none) change(Input::character, int(e.character), e.kind == Event::key_down);
    } else if (e.kind == Event::pad_down || e.kind == Event::pad_up)
        change(Input::pad_button, e.button, e.kind == Event::pad_down);
    else if (e.kind == Event::pad_axis) e.before = std::exchange(d.axes[{e.axis, e.pad}], e.value);
}
void forget_taps() { devices().tapped.clear(); }
void release_all() { devices() = {}; }
