#include "ui/help/in_hand.h"
#include "core/palette.h"
#include "core/steering.h"
#include "platform/system/pad_signs.h"
#include "platform/system/system.h"
#include "ui/play/key_card.h"
#include "ui/play/touch_input.h"

static constexpr const char* NOTHING = "—";

namespace {

// what a finger does for an action, by steering().touch_scheme
struct Way {
    std::string_view action;
    const char *drag, *zones, *buttons;
};
constexpr Way WAYS[] = {
    {"move_left", "Drag left", "Hold the left half", "◀"},
    {"move_right", "Drag right", "Hold the right half", "▶"},
    {"rotate_cw", "Tap", "Swipe up", "⟳"},
    {"rotate_ccw", "⟲", "⟲", "⟲"},
    {"soft_drop", "Drag down", "Drag down", "▼"},
    {"hard_drop", "Flick down", "Flick down", "⤓"},
    {"hold_piece", "HOLD", "HOLD", "HOLD"},
    {"special_fire", "SELF", "SELF", "SELF"},
};
std::string by_finger(std::string_view action) {
    for (const Way& way : WAYS)
        if (way.action == action)
            return tr(steering().touch_scheme == TouchInput::zones     ? way.zones
                      : steering().touch_scheme == TouchInput::buttons ? way.buttons
                                                                       : way.drag);
    return NOTHING;
}
std::string by_pad(std::string_view action) {   // the D-pad moves and drops, too, if no button is bound to that
    if (const std::string bound = steering().pad_input_for(action); !bound.empty()) return steering().pad_name(bound);
    return action == "move_left"  ? "D-Pad ←"
         : action == "move_right" ? "D-Pad →"
         : action == "soft_drop"  ? "D-Pad ↓"
         : action == "hard_drop"  ? "D-Pad ↑"
                                  : NOTHING;
}

}

InHand::InHand() : device(pads.count() > 0 ? pad : is_phone() ? touch : keys) {}
bool InHand::note(const Event& e) {
    Device now = device;
    if (e.kind == Event::key_down) now = keys;
    else if (e.kind == Event::pad_down) now = pad;
    else if (e.kind == Event::press && e.touch() && is_phone()) now = touch;
    return std::exchange(device, now) != now;
}
std::string InHand::press(std::string_view action) const {
    const std::string name = device == touch ? by_finger(action) : device == pad ? by_pad(action) : key_sign(action);
    return name.empty() ? NOTHING : name;
}

void add_key_caps(Control& row, const InHand& hand, std::string_view actions, float size) {
    Ink ink = strong_ink(size);
    ink.color = Palette->TEXT_BRIGHT;
    const auto add_plain = [&](const std::string& text) {
        row.add<Label>(text, ink).place(Align::start, Align::center);
    };
    int bound = 0;
    for (const std::string& action : split(actions, ' ')) {
        const std::string name = hand.press(action);
        if (action == "–" && bound > 0) add_plain(action);
        if (action == "–" || name == NOTHING) continue;
        ++bound;
        auto& cap = row.add<Panel>(Box{.fill = Color{0, 0, 0, 0.45f},
            .edge = Palette->NEON_CYAN.alpha(0.7f),
            .radius = 5,
            .border = {1, 1, 1, 3},
            .inner = {0.55f * size, 2, 0.55f * size, 3}});
        cap.place(Align::start, Align::center);
        cap.set_pointer(Pointer::ignore);
        Ink white = ink;
        white.color = Color{1, 1, 1};
        cap.add<Label>(name, white);
    }
    if (bound == 0) add_plain(NOTHING);
}
