#include "ui/settings/frame_rate.h"
#include "base/counters.h"
#include "core/settings.h"
#include "game/game.h"
#include "platform/system/window.h"
#include "ui/field/board_view.h"
#include "ui/frame/display_settings.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/version_check.h"
#include "ui/play/game_view.h"

FrameRate::FrameRate(MainScreen& main) : _main(main) {
    each_frame(this, [this](float seconds) { _frame(seconds); });
}

static bool is_release() {
    static const bool release = build_info()["release"].flag();
    return release;
}
void FrameRate::Worst::note(float seconds) {
    const auto raise = [](double& worst, double ms) { worst = std::max(worst, ms); };
    raise(frame, 1000 * double(seconds));
    raise(draw, double(Counter::last_of("draw_time")) / 1000);
    raise(graphics, double(Counter::last_of("graphics_time")) / 1000);
    int64_t us = 0;
    for (const Counter* counter : Counter::all())
        if (std::string_view(counter->name()).starts_with("vs_")) us += counter->last();
    raise(fight, double(us) / 1000);
}
std::string FrameRate::Worst::line() const {
    return fmt("\nworst ms  frame %.1f · draw %.1f · GPU %.1f · vs %.1f", frame, draw, graphics, fight);
}

void FrameRate::_frame(float seconds) {
    ++_frames;
    _seconds += seconds;
    if (Settings->show_fps && !is_release()) _worst.note(seconds);
    if (_seconds >= 1) {
        _note = Settings->show_fps && !is_release() ? std::exchange(_worst, {}).line() : "";
        _rate = float(_frames) / _seconds;
        _frames = 0;
        _seconds = 0;
    }
    if (Game->playing && _rate > 0) _track();
    _show();
}
// Figures measured with another frame cap are worthless.
bool FrameRate::_outdated() const { return _cap != Settings->fps_cap || _vsync != Settings->vsync; }
void FrameRate::_track() {
    if (_outdated()) _counted = 0;
    if (!_counted) _sum = 0, _low = _high = _rate;
    _cap = Settings->fps_cap;
    _vsync = Settings->vsync;
    ++_counted;
    _sum += _rate;
    _low = std::min(_low, _rate);
    _high = std::max(_high, _rate);
}
void FrameRate::_show() {
    const bool on = Settings->show_fps && _main.game_view->showing();
    if (!on && !_figure) return;
    if (!_figure) {
        const Ink ink{.size = 15, .color = Color{0.6f, 1, 0.72f}, .outline = 5, .outline_color = {0, 0, 0, 0.95f}};
        _figure = _main.game_view->panel()->add<Label>(Text(), ink);
        _figure->place(Align::start, Align::start);
        _figure->set_margin({8, 6, 0, 0});
        _figure->set_level(1);
    }
    _figure->set_visible(on);
    _figure->set_text(fmt("%d FPS", _rate) + _note);
    BoardView& well = *_main.game_view->board_view;
    well.keep_title_off(on ? _figure->rect_in(well) : Rect());
}

std::string FrameRate::advice() const {
    if (_counted < ENOUGH || _outdated())
        return tr("Play for a few seconds, then reopen Settings for a recommendation.");
    const double average = _sum / _counted;
    const int screen = window.refresh_rate() > 0 ? int(std::lround(window.refresh_rate())) : 60;
    const int wanted = _cap > 0 ? _cap : _vsync ? screen : _main.display->auto_fps_ceiling();
    std::string advice;
    if (average >= wanted - 5) {
        advice = tr("Runs smoothly at your current settings — no change needed.");
        if (_low < average - 25) advice += tr(" (Brief dips to %d FPS are momentary, not a sustained problem.)", _low);
    } else {
        int cap = 30;
        for (const int step : {60, 120, 144})
            if (step <= screen + 4 && average >= step - 4) cap = step;
        advice = tr("Averages %d FPS — for steadier pacing, cap at %d FPS.", average, cap);
    }
    return tr("Measured: avg %d · low %d · high %d FPS.", average, _low, _high) + "\n" + advice;
}
