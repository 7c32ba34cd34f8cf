// What the system tells of keys, pointers, pads and the window, as events of the scene.
#include "base/clock.h"
#include "base/format.h"
#include "platform/system/display.h"
#include "platform/system/pad_signs.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include <SDL.h>
#include <algorithm>
#include <map>

bool sticks_swapped = false;
void window_hidden(bool hidden);   // window.cpp

namespace {
// ---- Keys ----

// What a US keyboard prints at each place.
Key place_of(SDL_Scancode code) {
    if (code >= SDL_SCANCODE_A && code <= SDL_SCANCODE_Z) return Key('a' + code - SDL_SCANCODE_A);
    if (code >= SDL_SCANCODE_1 && code <= SDL_SCANCODE_9) return Key('1' + code - SDL_SCANCODE_1);
    if (code >= SDL_SCANCODE_F1 && code <= SDL_SCANCODE_F12) return Key(int(Key::f1) + code - SDL_SCANCODE_F1);
    if (code >= SDL_SCANCODE_KP_1 && code <= SDL_SCANCODE_KP_9)
        return Key(int(Key::keypad_0) + 1 + code - SDL_SCANCODE_KP_1);
    static const std::map<SDL_Scancode, Key> others{{SDL_SCANCODE_0, Key('0')}, {SDL_SCANCODE_MINUS, Key('-')},
        {SDL_SCANCODE_EQUALS, Key('=')}, {SDL_SCANCODE_LEFTBRACKET, Key('[')}, {SDL_SCANCODE_RIGHTBRACKET, Key(']')},
        {SDL_SCANCODE_BACKSLASH, Key('\\')}, {SDL_SCANCODE_NONUSHASH, Key('#')},
        {SDL_SCANCODE_NONUSBACKSLASH, Key('<')}, {SDL_SCANCODE_SEMICOLON, Key(';')},
        {SDL_SCANCODE_APOSTROPHE, Key('\'')}, {SDL_SCANCODE_GRAVE, Key('`')}, {SDL_SCANCODE_COMMA, Key(',')},
        {SDL_SCANCODE_PERIOD, Key('.')}, {SDL_SCANCODE_SLASH, Key('/')}, {SDL_SCANCODE_BACKSPACE, Key::backspace},
        {SDL_SCANCODE_TAB, Key::tab}, {SDL_SCANCODE_RETURN, Key::enter}, {SDL_SCANCODE_ESCAPE, Key::escape},
        {SDL_SCANCODE_SPACE, Key::space}, {SDL_SCANCODE_DELETE, Key::del}, {SDL_SCANCODE_LEFT, Key::left},
        {SDL_SCANCODE_RIGHT, Key::right}, {SDL_SCANCODE_UP, Key::up}, {SDL_SCANCODE_DOWN, Key::down},
        {SDL_SCANCODE_HOME, Key::home}, {SDL_SCANCODE_END, Key::end}, {SDL_SCANCODE_PAGEUP, Key::page_up},
        {SDL_SCANCODE_PAGEDOWN, Key::page_down}, {SDL_SCANCODE_INSERT, Key::insert},
        {SDL_SCANCODE_CAPSLOCK, Key::caps_lock}, {SDL_SCANCODE_PRINTSCREEN, Key::print},
        {SDL_SCANCODE_PAUSE, Key::pause}, {SDL_SCANCODE_APPLICATION, Key::menu}, {SDL_SCANCODE_LSHIFT, Key::shift},
        {SDL_SCANCODE_RSHIFT, Key::shift}, {SDL_SCANCODE_LCTRL, Key::ctrl}, {SDL_SCANCODE_RCTRL, Key::ctrl},
        {SDL_SCANCODE_LALT, Key::alt}, {SDL_SCANCODE_RALT, Key::alt}, {SDL_SCANCODE_LGUI, Key::meta},
        {SDL_SCANCODE_RGUI, Key::meta}, {SDL_SCANCODE_AC_BACK, Key::back}, {SDL_SCANCODE_KP_ENTER, Key::keypad_enter},
        {SDL_SCANCODE_KP_0, Key::keypad_0}, {SDL_SCANCODE_KP_PLUS, Key::keypad_plus},
        {SDL_SCANCODE_KP_MINUS, Key::keypad_minus}, {SDL_SCANCODE_KP_MULTIPLY, Key::keypad_times},
        {SDL_SCANCODE_KP_DIVIDE, Key::keypad_divide}, {SDL_SCANCODE_KP_PERIOD, Key::keypad_point}};
    const auto found = others.find(code);
    return found == others.end() ? Key::none : found->second;
}
// Where Greek, Russian or other letters are printed, shortcuts are found by their place
Key character_of(const SDL_Keysym& key) {
    constexpr int OTHER_ALPHABETS = 0x370;
    const Key place = place_of(key.scancode);
    return key.sym > 0 && !(key.sym & SDLK_SCANCODE_MASK) && (key.sym < OTHER_ALPHABETS || place == Key::none)
             ? Key(key.sym)
             : place;
}

// ---- Pointers ----

Vec2 units(float x, float y) { return Vec2{x, y} * (1 / (display.points_a_pixel() * scene.density())); }

void on_mouse(const SDL_Event& e) {
    if (e.motion.which == SDL_TOUCH_MOUSEID) return;
    Event out;
    if (e.type == SDL_MOUSEMOTION) {
        out.at = units(float(e.motion.x), float(e.motion.y));
        out.moved = units(float(e.motion.xrel), float(e.motion.yrel));
        out.button = e.motion.state & SDL_BUTTON_LMASK ? 1
                   : e.motion.state & SDL_BUTTON_RMASK ? 2
                   : e.motion.state & SDL_BUTTON_MMASK ? 3
                                                       : 0;
    } else {
        out.kind = e.type == SDL_MOUSEBUTTONDOWN ? Event::press : Event::release;
        out.at = units(float(e.button.x), float(e.button.y));
        out.button = e.button.button == SDL_BUTTON_RIGHT  ? 2
                   : e.button.button == SDL_BUTTON_MIDDLE ? 3
                                                          : e.button.button;
        out.double_click = e.button.clicks % 2 == 0;
    }
    out.ms = now_ms();
    scene_event(out);
}
void on_wheel(const SDL_MouseWheelEvent& e) {
    int x = 0, y = 0;
    SDL_GetMouseState(&x, &y);
    const float way = e.direction == SDL_MOUSEWHEEL_FLIPPED ? -1 : 1;
    Event out{.kind = Event::wheel,
        .at = units(float(x), float(y)),
        .moved = {e.preciseX * way, e.preciseY * way},
        .ms = now_ms()};
    scene_event(out);
}
// Fingers get the numbers 0, 1 ... in the order in which they come, the first free one each.
void on_touch(const SDL_TouchFingerEvent& e) {
    static std::vector<SDL_FingerID> fingers;   // -1: free
    auto place = std::find(fingers.begin(), fingers.end(), e.fingerId);
    if (place == fingers.end()) {
        if (e.type != SDL_FINGERDOWN) return;
        place = std::find(fingers.begin(), fingers.end(), SDL_FingerID(-1));
        if (place == fingers.end()) place = fingers.insert(place, e.fingerId);
        *place = e.fingerId;
    }
    const Vec2 size = scene.size();
    Event out{.kind = e.type == SDL_FINGERDOWN ? Event::press : e.type == SDL_FINGERUP ? Event::release : Event::move};
    out.finger = int(place - fingers.begin());
    out.at = {e.x * size.x, e.y * size.y};
    out.moved = {e.dx * size.x, e.dy * size.y};
    out.button = 1;
    out.ms = now_ms();
    if (e.type == SDL_FINGERUP) *place = -1;
    scene_event(out);
}

// ---- Keys, text, pads ----

void on_key(const SDL_KeyboardEvent& e) {
    Event out{.kind = e.type == SDL_KEYDOWN ? Event::key_down : Event::key_up};
    out.key = place_of(e.keysym.scancode);
    out.character = character_of(e.keysym);
    out.repeat = e.repeat != 0;
    out.shift = (e.keysym.mod & KMOD_SHIFT) != 0;
    out.ctrl = (e.keysym.mod & (KMOD_CTRL | KMOD_GUI)) != 0;
    out.alt = (e.keysym.mod & KMOD_ALT) != 0;
    out.ms = now_ms();
    scene_event(out);
}
void on_typing(const char* text, bool unfinished) {
    // With Ctrl it is a shortcut, whatever letter the key has
    if ((SDL_GetModState() & KMOD_CTRL) && !(SDL_GetModState() & (KMOD_ALT | KMOD_MODE))) return;
    Event out{.kind = Event::typing, .text = text, .unfinished = unfinished, .ms = now_ms()};
    scene_event(out);
}

int stick_axis(int axis) { return sticks_swapped && axis <= Pad::right_y ? axis ^ 2 : axis; }
std::vector<SDL_GameController*> controllers;   // the first one is the player's
int number_of(SDL_JoystickID pad) {
    const auto found = std::find(controllers.begin(), controllers.end(), SDL_GameControllerFromInstanceID(pad));
    return found == controllers.end() ? 0 : int(found - controllers.begin());
}

void on_pad(const SDL_Event& e) {
    if (e.type == SDL_CONTROLLERDEVICEADDED) {
        if (SDL_GameController* pad = SDL_GameControllerOpen(e.cdevice.which)) controllers.push_back(pad);
        pads.changed.emit();
    } else if (e.type == SDL_CONTROLLERDEVICEREMOVED) {
        SDL_GameController* gone = SDL_GameControllerFromInstanceID(e.cdevice.which);
        std::erase(controllers, gone);
        if (gone) SDL_GameControllerClose(gone);
        pads.changed.emit();
    } else if (e.type == SDL_CONTROLLERAXISMOTION) {
        Event out{.kind = Event::pad_axis,
            .pad = number_of(e.caxis.which),
            .axis = stick_axis(e.caxis.axis),
            .value = std::max(-1.f, float(e.caxis.value) / 32767),
            .ms = now_ms()};
        scene_event(out);
    } else {
        Event out{.kind = e.type == SDL_CONTROLLERBUTTONDOWN ? Event::pad_down : Event::pad_up,
            .button = e.cbutton.button,
            .pad = number_of(e.cbutton.which),
            .ms = now_ms()};
        scene_event(out);
    }
}

// What is still down when the window loses the focus will send no release.
void let_go() {
    int count = 0;
    const Uint8* keys = SDL_GetKeyboardState(&count);
    for (int i = 0; i < count; ++i)
        if (keys[i]) {
            Event out{.kind = Event::key_up, .key = place_of(SDL_Scancode(i)), .ms = now_ms()};
            out.character = character_of({SDL_Scancode(i), SDL_GetKeyFromScancode(SDL_Scancode(i)), 0, 0});
            scene_event(out);
        }
}
void on_window(const SDL_WindowEvent& e) {
    switch (e.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED: display.resize(window.pixels()); break;
        case SDL_WINDOWEVENT_EXPOSED: display.redraw(); break;
        case SDL_WINDOWEVENT_HIDDEN:
        case SDL_WINDOWEVENT_MINIMIZED: window_hidden(true); break;
        case SDL_WINDOWEVENT_SHOWN:
        case SDL_WINDOWEVENT_RESTORED: window_hidden(false); break;
        case SDL_WINDOWEVENT_FOCUS_LOST: let_go(); [[fallthrough]];
        case SDL_WINDOWEVENT_FOCUS_GAINED: window.focus_changed.emit(); break;
        case SDL_WINDOWEVENT_LEAVE: {
            Event out{.at = {-1e6f, -1e6f}, .ms = now_ms()};
            scene_event(out);
        }
    }
}
}

void read_window_events() {
    SDL_Event e;
    while (SDL_PollEvent(&e)) {
        switch (e.type) {
            case SDL_QUIT: quit(); break;
            case SDL_WINDOWEVENT: on_window(e.window); break;
            case SDL_MOUSEMOTION:
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP: on_mouse(e); break;
            case SDL_MOUSEWHEEL: on_wheel(e.wheel); break;
            case SDL_FINGERDOWN:
            case SDL_FINGERMOTION:
            case SDL_FINGERUP: on_touch(e.tfinger); break;
            case SDL_KEYDOWN:
            case SDL_KEYUP: on_key(e.key); break;
            case SDL_TEXTINPUT: on_typing(e.text.text, false); break;
            case SDL_TEXTEDITING: on_typing(e.edit.text, true); break;
#ifdef SDL_HINT_IME_SUPPORT_EXTENDED_TEXT
            case SDL_TEXTEDITING_EXT:   // more than 31 bytes
                on_typing(e.editExt.text, true);
                SDL_free(e.editExt.text);
                break;
#endif
            case SDL_CONTROLLERDEVICEADDED:
            case SDL_CONTROLLERDEVICEREMOVED:
            case SDL_CONTROLLERAXISMOTION:
            case SDL_CONTROLLERBUTTONDOWN:
            case SDL_CONTROLLERBUTTONUP: on_pad(e); break;
        }
    }
}

void open_pads() { SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER); }   // tells of each pad by an event
void close_pads() {
    for (SDL_GameController* pad : controllers) SDL_GameControllerClose(pad);
    controllers.clear();
}
int Pads::count() const { return std::max(int(controllers.size()), pretended_devices.pads); }
float Pads::axis(Pad::Axis axis) const {
    return controllers.empty()
             ? 0
             : std::max(
                   -1.f, float(SDL_GameControllerGetAxis(controllers.front(), SDL_GameControllerAxis(stick_axis(axis))))
                             / 32767);
}
void vibrate(int ms) {
    call_page("zvVibrate", {ms});
    if (!controllers.empty())
        SDL_GameControllerRumble(controllers.front(), 0x8000, 0x8000, Uint32(std::clamp(ms, 0, 5000)));
}
std::string pad_sign(const std::string& usual) {
    static constexpr struct {
        std::string_view usual;
        const char *sony, *nintendo;
    } SIGNS[] = {{"A", "Cross", "A"}, {"B", "Circle", "B"}, {"X", "Square", "X"}, {"Y", "Triangle", "Y"},
        {"LB", "L1", "L"}, {"RB", "R1", "R"}, {"LT", "L2", "ZL"}, {"RT", "R2", "ZR"}, {"Back", "Share", "−"},
        {"View / Select", "Share", "−"}, {"Start", "Options", "+"}, {"Menu / Start", "Options", "+"}};
    const SDL_GameControllerType type =
        controllers.empty() ? SDL_CONTROLLER_TYPE_UNKNOWN : SDL_GameControllerGetType(controllers.front());
    const bool sony =
        type == SDL_CONTROLLER_TYPE_PS3 || type == SDL_CONTROLLER_TYPE_PS4 || type == SDL_CONTROLLER_TYPE_PS5;
    const bool nintendo =
        type == SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_PRO || type >= SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_JOYCON_LEFT;
    for (const auto& sign : SIGNS)
        if (sign.usual == usual && (sony || nintendo)) return sony ? sign.sony : sign.nintendo;
    return usual;
}

std::string key_name(Key place) {
    for (int i = 1; i < SDL_NUM_SCANCODES; ++i)
        if (place != Key::none && place_of(SDL_Scancode(i)) == place) {
            const SDL_Keycode key = SDL_GetKeyFromScancode(SDL_Scancode(i));
            const std::string name = SDL_GetKeyName(key);
            return tr(name.empty() ? SDL_GetScancodeName(SDL_Scancode(i)) : name);
        }
    return {};
}
