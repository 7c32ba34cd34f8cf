#include "ui/fight/match_wait.h"
#include "base/clock.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/room_name.h"
#include "net/net.h"
#include "ui/connect/channel_cards.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/popups.h"
#include "ui/shell/shell.h"

// After three waits within this time, no dialog shows: the dialogs would take the focus from a player who steers to the
// way out
static constexpr int THREE_WAITS_MS = 10'000;

MatchWait::MatchWait(MainScreen& main) : _main(main) {
    Net->match_waiting.connect(this, &MatchWait::_hear);
    Net->vs_waiting.connect(
        this, [this](bool on) { _hear(on, -1, Net->current_channel.empty() ? "Pugilox" : Net->current_channel); });
    const auto over = [this] { _end(); };
    Net->newgame.connect(this, over);
    Net->logged_in.connect(this, over);
    Net->disconnected.connect(this, over);
    const auto sync = [this] { _sync(); };
    for (Signal<>* changed : {&main.screens->switched, &main.screens->rebuilt}) changed->connect(this, sync);
    // The shell is made last, so it doesn't exist yet
    later(this, [this, sync] { _main.shell->changed.connect(this, sync); });
}

void MatchWait::_hear(bool on, int seconds, const std::string& room) {
    if (!on) return _end();
    const std::string key = room_name(room);
    const int64_t until = seconds < 0 ? -1 : now_ms() + 1000 * int64_t(seconds);
    if (_now && same_room(_now->room, key)) _now->until_ms = until;
    else {
        if (_dialog) _dialog->remove();   // the dialog speaks of another room
        _now = {key, now_ms(), until};
        _hidden = false;
        _begun = {_begun[1], _begun[2], now_ms()};
        _restless = _begun[0] && now_ms() - *_begun[0] < THREE_WAITS_MS;
    }
    changed.emit();
    _sync();
}
void MatchWait::_end() {
    if (!_now) return;
    _now.reset();
    changed.emit();
    _sync();
}
void MatchWait::cancel() {
    _begun = {};
    Net->send_ready(false);
    _end();
}
void MatchWait::show() {
    _hidden = _restless = false;
    _sync();
}

void MatchWait::_sync() {
    const bool elsewhere = _restless || (_main.shell->showing() && (_hidden || !_main.shell->shows("lobby")));
    if (_now && !elsewhere) {
        if (!_dialog) _open();
    } else if (_dialog) _dialog->remove();
}

std::string MatchWait::_left() const {
    if (!_now || _now->until_ms < 0) return {};
    const int left = int((_now->until_ms - now_ms() + 999) / 1000);
    return left > 0 ? tr("If no opponent is found in %d:%02d, a CPU match starts.", left / 60, left % 60)
                    : tr("No opponent found - starting a CPU match…");
}

void MatchWait::_open() {
    const Weak<Control> typed = scene.typing() ? scene.focus() : nullptr;
    const bool fight = Net->versus_mode || room_key(_now->room).starts_with("pugilox");
    Dialog& dialog =
        _main.popups->make_dialog(fight ? std::string("PUGILOX") : upper(ChannelCards::display_name(_now->room)),
            Palette->NEON_CYAN, {this, &MatchWait::cancel}, false);
    _dialog = dialog;
    Control& content = dialog.content();
    add_wrapped(content, "Waiting for opponent…",
        {.size = phone_or(22, 18), .color = legible(Palette->NEON_CYAN, Palette->BG_PANEL)})
        .set_align(Align::center);
    add_wrapped(content,
        fight ? Text("You will be moved into the match as soon as someone else is ready.")
              : Text("The game starts as soon as someone else is ready."),
        quiet_ink(phone_or(16, 14)))
        .set_align(Align::center);
    Label& left = add_wrapped(content, std::string(),
        {.size = phone_or(16, 13),
            .color = legible(Palette->NEON_YELLOW, Palette->BG_PANEL),
            .font = I18n->mono_font()});
    left.set_align(Align::center);
    const auto count = [this, &left] {
        left.set_text(_left());
        left.set_visible(!left.text().empty());
    };
    count();
    every_ms(&left, 250, count);
    changed.connect(&left, count);
    if (_main.shell->showing()) {
        Button& hide = dialog.button("HIDE", Palette->NEON_CYAN);
        hide.set_tooltip("Keep waiting - the QUEUED pill at the top brings this back");
        hide.pressed.connect(this, [this] {
            _hidden = true;
            _sync();
        });
    }
    dialog.button("CANCEL", Palette->NEON_MAGENTA).pressed.connect(this, &MatchWait::cancel);
    later(&dialog, [typed] {
        if (typed) typed->take_focus();
    });   // the dialog leaves typing to the chat
}
