#include "ui/play/perf_overlay.h"
#include "base/clock.h"
#include "base/counters.h"
#include "core/effects.h"
#include "core/i18n.h"
#include "game/game.h"
#include "platform/system/files.h"
#include "ui/field/board_view.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/layers.h"
#include "ui/play/game_view.h"

static constexpr int LOG_MS = 1000;

void PerfOverlay::toggle() {
    if (_label) {
        _frames.stop();
        return _label->remove();
    }
    const Ink ink{.size = 14,
        .color = Color{0.6f, 1, 0.72f},
        .font = I18n->mono_font(),
        .outline = 5,
        .outline_color = Color{0, 0, 0, 0.95f}};
    _label = _main.add<Label>(Text(), ink);
    _label->set_level(Layer::DEVELOPER);
    _label->place(Align::start, Align::start);
    _label->set_margin({10, 8, 0, 0});
    _label->set_pointer(Pointer::ignore);
    _frames = each_frame(this, [this](float seconds) { _show(seconds); });
    _show(0);
}

static double ms(const char* counter) { return double(Counter::last_of(counter)) / 1000; }   // microseconds to ms

std::string PerfOverlay::_text(float seconds) const {
    std::string text = fmt("FPS %d\nframe: proc %.1fms · phys %.1fms\ndraws %d · nodes %d · amb %d\nbackdrop %.2fms",
        seconds > 0 ? 1 / seconds : 0, ms("main"), ms("steps"), Counter::last_of("draw_calls"),
        Counter::last_of("live_controls"), effects().ambience, ms("backdrop_time"));
    if (const BoardView* const well = _main.game_view->board_view) {
        const Map drawn = well->prof();
        const auto drawn_ms = [&drawn](const char* what) { return drawn[what].real() / 1000; };
        text += fmt("\nboard %.2fms (field %.2f · fx %.2f)", drawn_ms("total"), drawn_ms("field"), drawn_ms("fx"));
        text += fmt("\nvfx: part %d · clr %d · set %d · drp %d · grv %d", drawn["particles"].integer(),
            drawn["clearfx"].integer(), drawn["settle"].integer(), drawn["drop"].integer(), drawn["grav"].integer());
        if (Game->playing) text += fmt(" · lvl %d", Game->level);
    }
    text += fmt("\nnodes: hud_eq %.2f · hud_dr %.2f · opp_dr %.2f · net %.2f · main %.2f · bv_p %.2f", ms("hud_eq"),
        ms("hud_draw"), ms("opp_draw"), ms("net"), ms("main"), ms("bv_proc"));
    // The network is read once a frame, so the fixed steps have no share of it
    return text + fmt("\nphys: gs %.2f · net %.2f · hud_eqdraw %.2f", ms("game_step"), 0., ms("hud_eqdraw"));
}

void PerfOverlay::_show(float seconds) {
    const std::string text = _text(seconds);
    if (_label) _label->set_text(text);
    if (now_ms() - _logged_ms < LOG_MS) return;
    _logged_ms = now_ms();
    std::string line;
    for (const char c : text) line += c == '\n' ? " | " : std::string(1, c);
    append_file(LOG, fmt("[%d] %s\n", now_ms(), line));
}
