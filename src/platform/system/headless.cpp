#include "platform/system/headless.h"
#include "base/counters.h"
#include "platform/system/display.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include <stdexcept>

Headless::Headless(Vec2 size) : _pretended(pretended) {
    if (!display.window) {
        if (!display.open("Headless", {16, 16}, window.compatible, true))
            throw std::runtime_error("No OpenGL without a display");
        // The first picture of all: Mesa's painter rounds its colours unlike those of later ones, and tests compare them
        Target(1).paint({1, 1}, [](Canvas& c) { c.fill({0, 0, 1, 1}, Color()); });
        Counter::end_frame();   // so that the first frame doesn't count it
    }
    if (atlas.pages() > 1) atlas.clear();   // else the first frame of a test counts this as drawing
    resize(size);
    display.redraw();
    display.layout();
}
Headless::~Headless() {
    scene_reset();
    window.set_mode(Window::normal);   // so that the next test finds it as it was
    pretended = _pretended;
    pretended_devices = {};
}
void Headless::resize(Vec2 pixels) { display.resize(pixels); }

void Headless::frame() {
    run({.input =
             [this] {
                 for (size_t i = 0; i < _events.size(); ++i) {   // a handler may send more
                     Event event = _events[i];
                     scene_event(event);
                 }
                 _events.clear();
             },
        .layout = [] { display.layout(); },
        .draw =
            [this] {
                display.draw();
                if (_paints) display.paint();
            }});
}
Pixels Headless::picture() const {
    display.paint();
    return display.screen ? display.screen->read() : Pixels();
}

void Headless::send(Event event) { _events.push_back(std::move(event)); }
void Headless::hold(Key key) { send({.kind = Event::key_down, .key = key, .character = key}); }
void Headless::release(Key key) { send({.kind = Event::key_up, .key = key, .character = key}); }
void Headless::press(Key key) {
    hold(key);
    release(key);
}
void Headless::press(std::string_view action) {
    const auto bound = bindings.find(action);
    if (bound == bindings.end() || bound->second.empty())
        throw std::runtime_error("Nothing is bound to " + std::string(action));
    const Input& input = bound->second.front();
    if (input.is_key()) return press(Key(input.code));
    if (input.kind == Input::pad_button) {
        send({.kind = Event::pad_down, .button = input.code});
        send({.kind = Event::pad_up, .button = input.code});
    } else
        for (const float value : {input.direction, 0.f})
            send({.kind = Event::pad_axis, .axis = input.code, .value = value});
}
void Headless::click(Vec2 at) {
    send({.kind = Event::move, .at = at});
    send({.kind = Event::press, .at = at, .button = 1});
    send({.kind = Event::release, .at = at, .button = 1});
}
void Headless::click(const Control& control) { click(control.rect_in(scene.root()).center()); }
void Headless::drag(Vec2 from, Vec2 to) {
    constexpr int STEPS = 8;
    const Vec2 step = (to - from) * (1.f / STEPS);
    send({.kind = Event::move, .at = from});
    send({.kind = Event::press, .at = from, .button = 1});
    for (int i = 1; i <= STEPS; ++i)
        send({.kind = Event::move, .at = from + step * float(i), .moved = step, .button = 1});
    send({.kind = Event::release, .at = to, .button = 1});
}
void Headless::type(std::string_view text) {
    for (const Font::Letter& letter : default_font.letters(text, 1))
        send({.kind = Event::typing, .text = std::string(text.substr(letter.start, letter.length))});
}

void Headless::set_phone(bool on) { pretended.phone = on; }
void Headless::set_pad(bool connected) {
    pretended_devices.pads = connected;
    pads.changed.emit();
}
void Headless::set_keyboard_height(float pixels) { pretended_devices.keyboard_height = pixels; }
