// A few lines beside the pointer, once the mouse has rested on a control for a moment.
#include "platform/controls/control_data.h"
#include "platform/controls/controls.h"

namespace {
constexpr int REST_MS = 500;
constexpr float WIDEST = 420, FROM_POINTER = 18;
constexpr int LEVEL = 1000;

Control* owner_under_mouse() {
    SceneData& s = scene_data();
    if (!s.presses.empty()) return nullptr;
    for (const Weak<Control>& c : s.under) {
        if (c && ControlData::of(*c).tooltip) return c.get();
        if (c && ControlData::of(*c).popup) break;   // an open list hangs in its opener, but covers it
    }
    return nullptr;
}

void show_tip(Control& owner) {
    SceneData& s = scene_data();
    if (s.tip) s.tip->remove();
    const std::string& text = ControlData::of(owner).tooltip->shown;
    Box box = *box_of(look_of(owner, &Skin::menu), look_of(owner, &Skin::menu).normal);
    box.inner = {10, 7, 10, 7};
    Panel& tip = scene.root().add<Panel>(box);
    tip.set_pointer(Pointer::ignore);
    tip.set_level(LEVEL);
    tip.first_look.connect(&tip, [&tip](const Event& e) {
        if (e.kind == Event::press) tip.remove();
    });
    tip.set_skin(owner.skin());
    Label& label = tip.add<Label>(text, Ink{13});
    label.set_overflow(Overflow::wrap);
    const float words = widest_line(text, whole_ink(label, Ink{13})) + 1, width = std::min(words, WIDEST) + 20,
                height = tip.min_height(width);
    const Vec2 room = scene.size();
    const float below = s.mouse.y + FROM_POINTER,
                y = below + height < room.y ? below : std::max(0.f, s.mouse.y - height - 6);
    tip.set_rect({std::max(0.f, std::min(s.mouse.x, room.x - width - 4)), y, width, height});
    tip.fade_to(0, 0);
    tip.fade_to(1, 100);
    s.tip = tip;
    s.tip_text = text;
}
}

void update_tooltip() {
    SceneData& s = scene_data();
    Control* const owner = owner_under_mouse();
    const bool shown = bool(s.tip);
    if (owner && owner == s.tip_for.get() && (!shown || ControlData::of(*owner).tooltip->shown == s.tip_text)) return;
    s.tip_wait.stop();
    if (owner && owner == s.tip_for.get()) return show_tip(*owner);   // its text has changed
    s.tip_for = owner;
    if (shown) s.tip->remove();
    if (owner)
        s.tip_wait = after_ms(owner, REST_MS, [] {
            if (Control* still = owner_under_mouse(); still && still == scene_data().tip_for.get()) show_tip(*still);
        });
}
