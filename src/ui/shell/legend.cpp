#include "ui/shell/legend.h"
#include "base/clock.h"
#include "core/looks.h"
#include "core/palette.h"
#include "platform/system/pad_signs.h"
#include "ui/shell/shell.h"

// Some pads also send a key for each button. A key within this time doesn't mean that the player uses a keyboard
static constexpr int ECHO_MS = 160;

Legend::Legend(Shell& shell)
    : Panel({.fill = Palette->BG_PANEL.alpha(0.92f),
          .edge = Palette->NEON_CYAN.alpha(0.5f),
          .radius = 12,
          .border = 1,
          .inner = {9, 7, 9, 7}}),
      _shell(shell) {
    const bool below = shell.shape().rail_below;   // false: the legend stands at the rail's lower end
    set_pointer(Pointer::ignore);
    set_level(5);
    place(below ? Align::center : Align::start, Align::end);
    set_margin({below ? 0.f : 4.f, 0, 0, 8});
    set_visible(false);
    auto& items = add<Strip>(below ? Strip::across : Strip::down, below ? 14.f : 7.f);
    for (const auto& [sign, word] :
        {std::pair("A", Text("Select")), {"B", Text("Back")}, {"Y", Text("Menu")}, {"RB", Text("Page")}}) {
        auto& item = items.add<Row>(5);
        auto& key = item.add<Panel>(Box{.fill = Palette->NEON_CYAN.alpha(0.16f),
            .edge = Palette->NEON_CYAN,
            .radius = 10,
            .border = 1,
            .inner = {4, 1, 4, 1}});
        key.add<Label>(pad_sign(sign), strong_ink(11)).set_align(Align::center);
        key.set_min_size({24, 20});
        item.add<Label>(word, quiet_ink(12)).set_overflow(Overflow::cut);
        item.child(1).expand();
        item.set_min_size({68, 0});
    }
    shell.panel()->first_look.connect(this, [this, last = int64_t(0)](const Event& e) mutable {
        const bool pad = e.kind == Event::pad_down || (e.kind == Event::pad_axis && std::abs(e.value) > 0.5f);
        if (pad) last = now_ms();
        if (pad || e.kind == Event::press || (e.kind == Event::key_down && now_ms() - last > ECHO_MS)) _by_pad = pad;
        _show();
    });
    shell.changed.connect(this, &Legend::_show);
}
void Legend::_show() {
    // There, the legend would cover the room's buttons
    const bool in_the_way = _shell.shape().rail_below && _shell.shows("lobby");
    set_visible(_by_pad && !in_the_way);
}
