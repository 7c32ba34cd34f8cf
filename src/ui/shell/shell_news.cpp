#include "base/clock.h"
#include "game/replay.h"
#include "net/net.h"
#include "ui/connect/channel_list.h"
#include "ui/connect/connection.h"
#include "ui/fight/pugilox.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/toasts.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/friends.h"
#include "ui/people/auto_ready.h"
#include "ui/people/people.h"
#include "ui/play/room_controls.h"
#include "ui/play/round_flow.h"
#include "ui/records/records.h"
#include "ui/settings/options.h"
#include "ui/shell/shell.h"

static constexpr int HELD_MS = 1500, RESTS_MS = 2500;

void Shell::_follow_game() {
    const auto follow = [this](auto&... signals) { (signals.connect(this, [this] { refresh(); }), ...); };
    follow(Net->state_changed, Net->latency_changed, Net->channel_list, Net->featured_changed,
        Net->channel_users_updated, Net->my_channel, Net->topic_changed);
    follow(Net->player_joined, Net->player_left, Net->player_moved, Net->player_team, Net->player_away,
        Net->flair_changed, Net->rating_pip);
    follow(Net->ready_state, Net->spectate_state, Net->spectators_changed, Net->chan_flags_changed,
        Net->chan_ladder_changed, Net->newgame, Net->endgame);
    follow(Net->winlist, Net->winrank_changed, Net->rating_update, Net->ladders_changed, Net->disconnected,
        Net->vs_mode_changed, Net->vs_lobby_changed);
    follow(Replay->list_changed, main.records->changed, main.people->changed, main.channel_list->changed,
        Net->channel_changed, main.connection->status_changed, main.friends->changed);
    follow(main.room_controls->changed, main.round->changed, main.toasts->inbox_changed, main.chat->unread_changed,
        main.options->changed, main.pugilox->wait.changed, main.people->auto_ready->changed);
}

// Tells the pages of changes. A row that is built anew under a finger would lose the press, so this waits until the
// finger is up, but only for a while.
void Shell::_tell() {
    if (!showing()) return;   // opened() will call refresh()
    const Control* const held = scene.pressed();
    if (held && panel()->contains(held)) {
        if (_held_since == 0) _held_since = now_ms();
        if (now_ms() - _held_since < HELD_MS) return void(_retry = after_frames(this, 1, [this] { refresh(); }));
    }
    _held_since = 0;
    changed.emit();
    if (is_aimed_at()) _rests = after_ms(this, RESTS_MS, [this] { refresh(); });
    if (!scene.focus() && !scene.modal()) _land();   // the focused control may have gone with a lost connection
}
bool Shell::is_aimed_at() const {
    const Control* const held = scene.pressed();
    return acts_by_itself() && (now_ms() - _aimed_ms < RESTS_MS || (held && _body && _body->contains(held)));
}
