#include "ui/connect/reconnect.h"
#include "base/clock.h"
#include "core/palette.h"
#include "core/room_name.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "ui/connect/connection.h"
#include "ui/connect/host_game.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/toasts.h"
#include "ui/kit/popups.h"

namespace {

constexpr int PAUSES_MS[Reconnect::MAX_TRIES] = {1000, 2000, 3000, 4000, 6000, 8000};

bool is_generic(const std::string& reason) {   // the server gave no reason
    const std::string text = lower(trim(reason));
    return text.empty() || text == "connection closed" || text == "socket error";
}

class ReconnectCard : public Popup {
public:
    ReconnectCard(const std::string& message, Action<> on_cancel, Toasts& toasts) : Popup(on_cancel), _toasts(toasts) {
        auto& card = add<Panel>(dialog_box(Palette->NEON_CYAN));
        card.set_pointer(Pointer::stop);
        card.place(Align::center, Align::center);
        auto& column = card.add<Column>(16);
        fit_to_window(column, [&column] {   // an upright phone is narrower
            column.set_min_size({std::min(phone_or(420, 360), Dialog::most_width()), 0});
        });
        _message = &add_wrapped(column, message, {.size = phone_or(22, 18)});
        _message->set_align(Align::center);
        auto& cancel = neon_button(column, "CANCEL", Palette->NEON_MAGENTA);
        cancel.pressed.connect(this, &Popup::dismiss);
        cancel.set_focus_mode(Focus::none);   // else who goes on moving and dropping pieces gives up; Escape does, too
    }
    void say(const std::string& message) { _message->set_text(message); }

protected:
    void handle(Event& e) override {   // unlike in other pop-ups, a press beside the card does nothing
        if (e.kind == Event::key_down && e.key == Key::back
            && now_ms() > std::exchange(_back_ms, now_ms()) + AGAIN_MS) {
            e.used = true;   // a finger that moves a piece from a phone's edge is a Back, too
            _toasts.show_toast(rich("↩  [b]%s[/b]", tr("Press Back again to give up")), Palette->TEXT_DIM);
        } else if (e.kind > Event::wheel) Popup::handle(e);
    }

private:
    static constexpr int AGAIN_MS = 2000;
    Toasts& _toasts;
    Label* _message;
    int64_t _back_ms = -AGAIN_MS;
};

}

Reconnect::Reconnect(MainScreen& main) : _main(main) {
    Net->state_changed.connect(this, &Reconnect::_on_state);
    Net->logged_in.connect(this, &Reconnect::_on_logged_in);
    Net->disconnected.connect(this, &Reconnect::_on_disconnected);
    Net->connect_failed.connect(this, &Reconnect::_schedule_next);
    _main.screens->switched.connect(this, [this] {
        later(this, [this] {   // later, since the next game may begin in this frame
            if (!plays_without_line() && std::exchange(_waits, false)) _begin();
        });
    });
    _main.screens->rebuilt.connect(this, [this] {
        if (!_run.active) return;
        if (_run.card) _run.card->remove();
        _show(_run.message);
    });
}

// ---- Changes of the connection

void Reconnect::_on_state(ConnState state) {
    if (state == ConnState::CONNECTING && !_dialling) {   // the player connects to another server himself
        _waits = false;
        _stop();
        _back = {};
        _seated = false;
    }
    if (state != ConnState::DISCONNECTED) return;
    // Stored now, before Net->disconnected: that signal makes other classes forget the room and end the host
    const bool asked_for = _main.connection->user_disconnect && !Net->drop_refused;
    if (_run.active && !asked_for) return;   // only a further try has failed
    _stop();
    _line.watching = Net->server_table().is_spectating;
    // After a login the player has a seat in the lobby anyway, so no room has to be joined
    _line.room = room_key(Net->current_channel) == "lobby" && !_line.watching ? "" : Net->current_channel;
    _worth_it = Settings->auto_reconnect && _seated && !asked_for && !_main.host_game->running();
}
void Reconnect::_on_logged_in() {
    if (_run.active) return _succeed();
    _line = {.host = Net->last_host,
        .mode = Net->server_table().mode,
        .nick = Net->nick,
        .team = Net->team,
        .port = Net->last_port};
    _seated = true;
}
void Reconnect::_on_disconnected(const std::string& reason) {
    if (!takes(reason)) return;
    if (!_run.active && plays_without_line()) _waits = true;
    else if (!_run.active) _begin();
    else if (is_generic(reason)) _schedule_next();
    else _fail(reason);
}
bool Reconnect::plays_without_line() { return Game->local_game || Game->replay_out; }
bool Reconnect::takes(const std::string& reason) const { return _run.active || (_worth_it && is_generic(reason)); }

// ---- The tries after a lost connection

void Reconnect::_begin() {
    const ActsByItself lost;   // the card opens unasked, even if the player has just asked the server for something
    _run = {};
    _run.active = true;
    if (now_ms() - _back.at_ms < LASTS_MS) _run.attempt = _back.tries;
    _show(tr("Connection lost — reconnecting…"));
    _schedule_next();
}
void Reconnect::_schedule_next() {
    if (!_run.active) return;
    if (_run.attempt == MAX_TRIES) return _fail(tr("Couldn't reconnect."), "Disconnected");
    _run.next = after_ms(this, PAUSES_MS[_run.attempt], [this] { _try_once(); });
}
void Reconnect::_try_once() {
    ++_run.attempt;
    _show(tr("Reconnecting… (%d/%d)", _run.attempt, MAX_TRIES));
    _main.connection->head_for({_line.room, _line.watching});
    _dialling = true;
    Net->connect_to_server(_line.host, _line.port, _line.nick, _line.team, _line.mode);
    _dialling = false;
}
void Reconnect::_stop() {
    const bool was_active = _run.active;
    const Weak<Popup> card = _run.card;
    _run = {};
    if (!was_active) return;
    if (card) card->remove();
    changed.emit();
}

void Reconnect::_succeed() {
    _back = {_run.attempt, now_ms()};
    _seated = true;
    Settings->last_host = _line.host;
    Settings->last_port = _line.port;
    _stop();
    scene.came_by_itself(scene.root());   // the first presses are still meant for the card's CANCEL
    _main.toasts->notice("🔌", tr("Reconnected"), Palette->NEON_CYAN);
}
void Reconnect::_fail(const std::string& reason, const Text& title) {
    _stop();
    _main.screens->show_front();
    _main.connection->set_status(reason);
    if (shell_is_front() && !trim(reason).empty()) _main.popups->show_info_popup(title, reason);
}
void Reconnect::user_cancel() {
    if (!_run.active) return;
    _stop();
    _main.connection->leave();
    _main.screens->show_front();
}

void Reconnect::_show(const std::string& message) {
    _run.message = message;
    if (_run.card) static_cast<ReconnectCard&>(*_run.card).say(message);
    else
        _run.card = Weak<Popup>(
            _main.popups->open<ReconnectCard>(0, message, Action<>(this, &Reconnect::user_cancel), *_main.toasts));
    changed.emit();
}
