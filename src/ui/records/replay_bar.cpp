#include "ui/records/replay_bar.h"
#include "base/clock_text.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "game/replay.h"
#include "ui/kit/kit.h"

namespace {
constexpr double SPEEDS[] = {0.5, 1, 2, 4};
constexpr int COUNT = int(std::size(SPEEDS));
constexpr double JUMP_MS = 10000;

int speed_place() { return int(std::find(SPEEDS, SPEEDS + COUNT, Replay->speed()) - SPEEDS); }
}

ReplayBar::ReplayBar() : Panel(panel_box()) {
    Box ground = panel_box();
    ground.fill = Palette->BG_DEEP.alpha(0.94f);
    ground.edge = Palette->NEON_CYAN.alpha(0.5f);
    ground.border = {0, 0, 0, 1};
    ground.radius = 0;
    ground.inner = {12, 8, 12, 8};
    set_box(ground);
    set_pointer(Pointer::stop);
    place(Align::fill, Align::start);

    auto& rows = add<Column>(6);
    auto& row = rows.add<Row>(8);
    auto& title = row.add<Label>("REPLAY", strong_ink());
    title.place(Align::start, Align::center);
    fit_to_window(title, [&title] { title.set_visible(!phone_is_upright()); });   // upright the buttons need the width
    _pause_button = &_button(row, "pause", "Pause", [this] { _toggle(); });
    _button(row, "repeat", "From the start", [] { Replay->restart(); });
    _button(row, "rewind", "10 seconds back", [this] { _jump(-JUMP_MS); });
    _button(row, "forward", "10 seconds on", [this] { _jump(JUMP_MS); });
    _speed_button = &_button(row, "", "Speed", [this] { _set_speed((speed_place() + 1) % COUNT); });
    _button(row, "", "Leave the replay", [this] { leave_asked.emit(); }).set_text(std::string("✕"));
    _set_speed(speed_place());

    auto& foot = rows.add<Row>(12);
    _seek = &foot.add<Slider>(0.f, 1.f, 0.f, 0.f);
    _seek->expand();
    _seek->place(Align::fill, Align::center);
    _clock = &foot.add<Label>(Text(), Ink{.size = 14, .font = I18n->mono_font()});
    _seek->set_focus_mode(Focus::none);   // the arrow keys jump by ten seconds
    _seek->set_cursor(Cursor::hand);
    _seek->changed.connect(this, [this](float part) { _sought = part; });

    first_look.connect(this, &ReplayBar::_hear);
    each_frame(this, [this](float seconds) { _step(seconds); });
    _hide = after_ms(this, HIDE_MS, [this] { hide(); });
    later(this, [this] {
        if (pads.count() > 0) _pause_button->take_focus();   // else "Leave" would get the focus
    });
}

Button& ReplayBar::_button(Control& to, const char* sign, Text tooltip, Fn pressed) {
    Button& button = small_button(to, {});
    if (*sign) set_sign(button, sign, 16);
    button.set_tooltip(std::move(tooltip));
    button.set_min_size({phone_or(48, 36), phone_or(42, 30)});
    button.pressed.connect(this, std::move(pressed));
    return button;
}

void ReplayBar::_step(float) {
    if (_sought) {   // one jump a frame, as a jump rebuilds every board
        Replay->seek_to(*std::exchange(_sought, {}));
        reveal();
    }
    _seek->set_value(float(Replay->progress()));
    if (_runs != Replay->runs()) set_sign(*_pause_button, std::exchange(_runs, !_runs) ? "resume" : "pause", 16);
    _clock->set_text(clock_text(Replay->current_ms() / 1000.) + " / " + clock_text(Replay->duration_ms() / 1000.));
}

void ReplayBar::_toggle() {
    if (Replay->playing) Replay->set_paused(Replay->runs());
    else Replay->restart();   // the replay had ended
}
void ReplayBar::_jump(double ms) {
    Replay->seek(Replay->current_ms() + ms);
    reveal();
}
void ReplayBar::_set_speed(int place) {
    place = std::clamp(place, 0, COUNT - 1);
    Replay->set_speed(SPEEDS[place]);
    _speed_button->set_text(place ? fmt("%d×", SPEEDS[place]) : std::string("0.5×"));
}

// ---- coming and going

void ReplayBar::reveal() {
    if (std::exchange(_away, false) || !visible()) {
        set_visible(true);
        fade_to(1, 120);
    }
    _hide.start();
}
void ReplayBar::hide() {
    if (std::exchange(_away, true)) return;
    _hide.stop();
    fade_to(0, 350);
    after_ms(this, 350, [this] {
        if (_away) set_visible(false);
    });
}
void ReplayBar::show_end() {
    reveal();
    _hide.stop();
}

void ReplayBar::handle(Event& e) {   // a press on the bar does not reach the game screen
    if (e.kind == Event::press) e.used = true;
}
void ReplayBar::_hear(Event& e) {
    const bool inside = Rect({}, size()).has(e.at), brings_back = e.kind == Event::press && _away;
    if (e.kind == Event::press && visible() && !_away && !inside) hide();
    else if (e.kind != Event::pad_axis && e.kind != Event::release && e.kind != Event::key_up) reveal();
    // The first touch only shows the bar: the finger can't have meant a button that it didn't see
    if (_key(e) || brings_back) e.used = true;
}
bool ReplayBar::_key(const Event& e) {
    if (scene.typing() || scene.modal()) return false;
    if (e.kind == Event::pad_down && e.presses("ui_cancel")) return leave_asked.emit(), true;
    if (e.kind != Event::key_down || e.repeat) return false;
    if (e.character == Key(']')) return _set_speed(speed_place() + 1), true;
    if (e.character == Key('[')) return _set_speed(speed_place() - 1), true;
    switch (e.key) {
        case Key::space: return _toggle(), true;
        case Key::left: return _jump(-JUMP_MS), true;
        case Key::right: return _jump(JUMP_MS), true;
        case Key::escape:
        case Key::back: return leave_asked.emit(), true;
        default: return false;
    }
}
