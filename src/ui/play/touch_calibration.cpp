#include "ui/play/touch_calibration.h"
#include "base/random.h"
#include "core/palette.h"
#include "core/settings.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/popups.h"
#include "ui/settings/settings_ui.h"
#include <algorithm>
#include <numeric>

// ---- Measuring ----

static constexpr int LIFT_MS = 90, HOLD_MS = 120;
static constexpr float HOLD_STEP = 0.3f, SPARE = 0.6f;   // cells

void SwipeMeasure::press(Sample at) { _samples = {at}; }
void SwipeMeasure::move(Sample at) { _samples.push_back(at); }
void SwipeMeasure::release(Sample end, float cell) {
    const auto before =
        std::find_if(_samples.rbegin(), _samples.rend(), [&](const Sample& s) { return s.ms <= end.ms - LIFT_MS; });
    _drift.push_back(before == _samples.rend() ? 0 : std::abs(end.x - before->x) / cell);

    float low = end.x, high = end.x, last = end.x;
    for (size_t i = _samples.size(); i-- > 0;) {
        const Sample& s = _samples[i];
        if (s.ms < end.ms - HOLD_MS || std::abs(s.x - last) > HOLD_STEP * cell) break;
        last = s.x;
        low = std::min(low, last);
        high = std::max(high, last);
    }
    _wobble.push_back((high - low) / cell);
    _samples.clear();
}
double SwipeMeasure::dead_zone() const {
    if (_drift.empty()) return Settings->touch_move_deadzone;
    const float drift = std::accumulate(_drift.begin(), _drift.end(), 0.f) / float(_drift.size());
    const double zone = std::max(*std::max_element(_wobble.begin(), _wobble.end()), drift) + SPARE;
    return std::round(std::clamp(zone, 0.5, 1.3) * 100) / 100;
}

// ---- The dialog ----

namespace {

class Surface : public Panel {   // a block is dragged onto a line
public:
    Surface() : Panel(card_box()) {
        set_pointer(Pointer::stop);
        _caption = &add<Label>(Text(), Ink{.size = 22});
        _caption->set_align(Align::center);
        _caption->set_overflow(Overflow::wrap);
        _caption->set_pointer(Pointer::ignore);
    }
    void show(Text caption, bool measures) {
        _caption->set_text(std::move(caption));
        _measures = measures;
        redraw();
    }
    SwipeMeasure measure;
    Signal<> dragged;

protected:
    void draw(Canvas& c) override {
        Panel::draw(c);
        if (!_measures) return;
        const Vec2 s = size();
        c.fill({_target * s.x - 1.5f, 0, 3, s.y}, Palette->NEON_MAGENTA);
        const float rest = (_target > 0.5f ? 0.12f : 0.88f) * s.x, x = _finger == NOBODY ? rest : _x;
        c.box({x - _cell() / 2, 0.2f * s.y, _cell(), 0.6f * s.y}, Box{.fill = Palette->NEON_CYAN, .radius = 4});
    }
    void handle(Event& e) override {
        if (!_measures || !e.touch()) return;
        const SwipeMeasure::Sample at{e.ms, e.at.x};
        if (e.kind == Event::press) {
            _finger = e.finger;
            measure.press(at);
        } else if (e.finger != _finger) return;
        else if (e.kind == Event::move) measure.move(at);
        _x = std::clamp(e.at.x, _cell() / 2, std::max(_cell() / 2, size().x - _cell() / 2));
        e.used = true;   // the dialog doesn't scroll
        redraw();
        if (e.kind != Event::release && e.kind != Event::cancel) return;
        _finger = NOBODY;
        if (e.kind == Event::cancel) return;
        measure.release(at, _cell());
        _target = Random().real(0.18f, 0.82f);
        dragged.emit();
    }

private:
    static constexpr int NOBODY = -1;
    float _cell() const { return std::max(1.f, size().x / 10); }

    Label* _caption;
    bool _measures = false;
    int _finger = NOBODY;
    float _x = 0, _target = Random().real(0.18f, 0.82f);
};

class CalibrationDialog : public Popup {
public:
    explicit CalibrationDialog(MainScreen& main) : _main(main) {
        dark = 0.93f;   // so dark that nobody reads the settings behind the dialog
        auto& page = add<ScrollArea>().add();
        auto& column = page.add<Column>(14);
        column.place(Align::center, Align::center);
        column.set_max_width(560);
        column.set_margin({20, 10, 20, 10});
        add_wrapped(column, "CONTROLS CALIBRATION", Ink{.size = 30, .color = on_black(Palette->NEON_CYAN)})
            .set_align(Align::center);
        _words = &add_wrapped(column, {}, Ink{.size = 19, .color = on_black(Palette->TEXT_BRIGHT)});
        _words->set_align(Align::center);
        _surface = &column.add<Surface>();
        fit_to_window(*this, [this, &column] {
            column.set_min_size({std::min(560.f, scene.size().x - 40), 0});
            // On a phone lying flat, the buttons below have to fit too
            _surface->set_min_size({0, std::clamp(scene.size().y - 320, 140.f, 280.f)});
        });
        _surface->dragged.connect(this, &CalibrationDialog::_on_dragged);
        _progress = &add_wrapped(column, {}, Ink{.size = 18, .color = on_black(Palette->NEON_YELLOW)});
        _progress->set_align(Align::center);
        _buttons = &column.add<Flow>(Vec2{12, 12}, Align::center);
        _choose();
    }

private:
    static Color on_black(Color color) { return legible(color, {0, 0, 0}); }
    struct Way {
        Text label;
        Fn chosen;
    };
    void _show(Text words, Text caption, Text progress, std::vector<Way> ways, bool measures = false) {
        _words->set_text(std::move(words));
        _surface->set_visible(measures || !caption.shown.empty());
        _surface->show(std::move(caption), measures);
        _progress->set_visible(!progress.shown.empty());
        _progress->set_text(std::move(progress));
        _buttons->clear();
        for (Way& way : ways)
            neon_button(*_buttons, std::move(way.label), Palette->NEON_CYAN)
                .pressed.connect(this, std::move(way.chosen));
        neon_button(*_buttons, "Cancel", Palette->TEXT_DIM).pressed.connect(this, &Popup::dismiss);
        later(this, [this] { focus_first(*_buttons); });
    }

    void _choose() {
        _surface->measure = {};
        _show(
            "What do you want to calibrate? (Each is independent — touch calibration won't change your button repeat speed.)",
            {}, {}, {{"Buttons / D-pad", [this] { _ask_speed(); }}, {"Touch swipe", [this] { _ask_drag(); }}});
    }

    // Held directions
    struct Speed {
        int das_ms, arr_ms, soft_drop_ms;
    };
    void _ask_speed() {
        const auto pick = [this](Speed speed) { return [this, speed] { _tell(speed); }; };
        _show(
            "Pick a repeat speed for held directions (D-pad / buttons / keys). You can fine-tune DAS / ARR on the sliders after.",
            "REPEAT SPEED", {},
            {{"Snappy", pick({120, 16, 30})}, {"Normal", pick({170, 30, 50})}, {"Relaxed", pick({240, 55, 80})}});
    }
    void _tell(Speed speed) {
        _show_result(tr("DAS %d · ARR %d · Soft %d ms", speed.das_ms, speed.arr_ms, speed.soft_drop_ms), [speed] {
            Settings->das_ms = speed.das_ms;
            Settings->arr_ms = speed.arr_ms;
            Settings->soft_drop_ms = speed.soft_drop_ms;
        });
    }

    // Swipes
    void _ask_drag() {
        _show("Drag the block onto the bright line, HOLD it steady a second, then lift.", {},
            tr("%d / %d drags", _surface->measure.drags(), SwipeMeasure::DRAGS), {}, true);
    }
    void _on_dragged() {
        if (_surface->measure.drags() < SwipeMeasure::DRAGS) return _ask_drag();
        _show(
            "Anti-drift helps small / handheld screens (roughly under 5.5\") where a piece can slip a column as you lift your finger. "
            "Is your screen small like that?",
            "SCREEN SIZE?", {},
            {{"Yes — small (Anti-drift ON)", [this] { _tell(true); }},
                {"No — large (Anti-drift OFF)", [this] { _tell(false); }}});
    }
    void _tell(bool anti_drift) {
        const double dead_zone = _surface->measure.dead_zone();
        _show_result(tr("Swipe deadzone %.2f cells\nAnti-drift: %s", dead_zone, tr(anti_drift ? "ON" : "OFF")),
            [dead_zone, anti_drift] {
                Settings->touch_move_deadzone = dead_zone;
                Settings->touch_creep_guard = anti_drift;
            });
    }

    void _show_result(std::string caption, Fn write) {
        _show("Calibrated! Starter values from your input:", std::move(caption),
            "Fine-tune any of these on the sliders later.",
            {{"Apply", [this, write] { _apply(write); }}, {"Redo", [this] { _choose(); }}});
    }
    void _apply(const Fn& write) {
        write();
        Settings->save_settings();
        if (_main.settings_ui->showing()) _main.screens->rebuild();   // its sliders have new values
        remove();
    }

    MainScreen& _main;
    Label *_words, *_progress;
    Surface* _surface;
    Flow* _buttons;
};

}

TouchCalibration::TouchCalibration(MainScreen& main) : _main(main) {}
void TouchCalibration::open() { _main.popups->open<CalibrationDialog>(0, _main); }
