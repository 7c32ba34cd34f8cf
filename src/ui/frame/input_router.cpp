#include "ui/frame/input_router.h"
#include "base/clock.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/controls/controls.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include "ui/frame/display_settings.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/toasts.h"
#include "ui/help/in_hand.h"
#include "ui/kit/popups.h"
#include "ui/lobby/chat_view.h"
#include "ui/play/game_view.h"
#include "ui/play/ingame_chat.h"
#include "ui/play/round_flow.h"
#include "ui/solo/two_players.h"

InputRouter::InputRouter(MainScreen& main) : last_input_ms(now_ms()), _main(main), _pads(pads.count()) {
    main.first_look.connect(this, &InputRouter::_first_look);
    main.fallback.connect(this, &InputRouter::_fallback);
    pads.changed.connect(this, &InputRouter::_on_pads_changed);
    every_ms(this, 2000, [this] { _check_away(); });
    each_frame(this, [this](float seconds) { _scroll_by_stick(seconds); });
}

void InputRouter::_first_look(Event& e) {
    _note_activity(e);
    if (!_pad_action.empty()) _take_pad(e);
    else if (!_key_action.empty()) _take_key(e);
    else if (_is_echo(e)) e.used = true;
    if (e.used || e.kind != Event::key_down || e.repeat || !e.alt) return;
    if (e.key == Key::enter || e.key == Key::keypad_enter) {
        _main.display->toggle_fullscreen();
        e.used = true;
    }
}

void InputRouter::_fallback(Event& e) {
    if (e.kind == Event::key_down && e.key == Key::back) {
        _system_back();
        e.used = true;
    } else if (e.presses("ui_cancel") && scene.typing()) {   // Back first leaves the text field
        scene.focus()->drop_focus();
        e.used = true;
    } else if (e.presses("ui_cancel")) e.used = back();
}

// ---- Away, and echoes of pads ----

void InputRouter::_note_activity(const Event& e) {
    if (e.kind != Event::key_down && e.kind != Event::press && e.kind != Event::pad_down) return;
    last_input_ms = now_ms();
    if (!_auto_away) return;
    _auto_away = false;
    if (Net->am_away && Net->is_connected_to_server()) Net->send_pline("/back");
}
void InputRouter::_check_away() {
    const bool free = !_main.round->in_progress && !Game->playing && !Net->is_spectating;
    if (!Settings->auto_away || _auto_away || !free || !Net->is_connected_to_server() || !Net->away_ok || Net->am_away)
        return;
    if (now_ms() - last_input_ms < AUTO_AWAY_S * 1000) return;
    _auto_away = true;
    Net->send_pline("/away");
}

// Some pads also send a key or a click for each button. So a key right after a pad's button, or the same action twice
// at once, is an echo. Not for two players on one device, who may really press at the same time.
bool InputRouter::_is_echo(const Event& e) {
    if (!Settings->pad_ignores_arrows || !SettingsStore::has_gamepad() || _main.two_players->showing()) return false;
    const int64_t now = now_ms();
    if (e.kind == Event::pad_down) _pad_button_ms = now;
    if ((e.kind == Event::key_down || e.kind == Event::press) && !scene.typing() && now - _pad_button_ms < 90)
        return true;
    if (Game->playing) return false;   // during play, fast presses are real
    for (auto [action, last] : {std::pair{"ui_accept", &_accept_ms}, {"ui_cancel", &_cancel_ms}}) {
        if (!e.presses(action)) continue;
        if (now - *last < 90) return true;
        *last = now;
    }
    return false;
}

// ---- A new binding ----

void InputRouter::capture_key(const std::string& action, Action<> done) {
    _end_capture();
    _key_action = action;
    _captured = done;
}
void InputRouter::capture_pad(const std::string& action, Action<> done) {
    _end_capture();
    _pad_action = action;
    _captured = done;
}
void InputRouter::_end_capture() {
    _key_action.clear();
    _pad_action.clear();
    std::exchange(_captured, {})();
}
void InputRouter::_take_key(Event& e) {
    const bool gives_up = e.presses("ui_cancel");   // Escape, or a pad's button for Back
    if (!gives_up && (e.kind != Event::key_down || e.repeat)) return;
    e.used = true;
    if (!gives_up) {
        Settings->rebind(_key_action, int(e.key != Key::none ? e.key : e.character));
        Settings->save_settings();
    }
    _end_capture();
}
void InputRouter::_take_pad(Event& e) {
    const bool pad = e.kind == Event::pad_down || e.kind == Event::pad_up || e.kind == Event::pad_axis;
    const bool escape = e.kind == Event::key_down && e.key == Key::escape;
    if (!pad && !escape) return;
    e.used = true;   // else the input would also move the focus
    std::string code;
    if (e.kind == Event::pad_down && e.button != Pad::start) {
        const bool for_focus = (e.button >= Pad::up && e.button <= Pad::right) || e.button == Pad::guide;
        if (for_focus) return;
        code = fmt("btn:%d", e.button);
    } else if (e.kind == Event::pad_axis && (e.axis == Pad::left_trigger || e.axis == Pad::right_trigger)
               && e.value > 0.6f)
        code = fmt("axis:%d", e.axis);
    else if (!escape && e.kind != Event::pad_down) return;
    if (!code.empty()) {
        Settings->pad_rebind(_pad_action, code);
        Settings->save_settings();
    }
    _end_capture();
}

// ---- Back ----

bool InputRouter::back() {
    if (_main.popups->back()) return true;
    Screen* const screen = _main.screens->current();
    return screen && screen->back();
}
// The Back of phones. Where nothing is left to close, a second press ends the game. A finger that moves a piece from
// the screen's edge also counts as Back, so Back does nothing during a round with others.
void InputRouter::_system_back() {
    const bool goes_on = _main.game_view->showing() && Game->playing && !Game->local_game;
    if (goes_on && !_main.popups->any_open() && !_main.ingame_chat->open()) return;
    if (back() || (_main.round->in_progress && Game->playing)) return;
    if (now_ms() < _back_exit_ms) return quit();
    _back_exit_ms = now_ms() + BACK_EXIT_MS;
    call_page("zvNextBackLeaves", {});
    _main.toasts->show_toast(rich("↩  [b]%s[/b]", tr("Press Back again to exit")), Palette->TEXT_DIM);
}

void InputRouter::_on_pads_changed() {
    Settings->refresh_input_map();
    const int before = std::exchange(_pads, pads.count());
    const bool more = _pads > before;
    // The pad's battery may be empty
    if (_pads < before && Game->local_game && Game->playing) _main.game_view->pause_by_itself();
    if (!more) return;
    InHand hand;
    hand.device = InHand::pad;
    const Markup hint = rich(
        "[color=#9fe7ff]🎮 Controller ready — D-pad/stick move · %s/%s rotate · %s up-drop · %s hold · %s/%s aim · %s fire special · %s discard[/color]",
        hand.press("rotate_cw"), hand.press("rotate_ccw"), hand.press("hard_drop"), hand.press("hold_piece"),
        hand.press("target_prev"), hand.press("target_next"), hand.press("special_fire"),
        hand.press("discard_special"));
    _main.chat->say(hint);
    _main.ingame_chat->game_chat(hint);
}

// The right stick scrolls the dialog or screen on top.
void InputRouter::_scroll_by_stick(float seconds) {
    const float push = pads.count() > 0 ? pads.axis(Pad::right_y) : 0;
    const Screen* const screen = _main.screens->current();
    if (std::abs(push) < 0.2f || !screen || Game->playing) return;
    ScrollArea* area = nullptr;
    (_main.popups->top() ? static_cast<Control*>(_main.popups->top()) : screen->panel())
        ->walk([&area](Control& control) {
            if (!area && control.visible()) area = dynamic_cast<ScrollArea*>(&control);
            return !area && control.visible();
        });
    if (area) area->scroll({0, push * 1200 * seconds});
}
