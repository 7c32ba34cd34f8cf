#include "ui/connect/channel_list.h"
#include "core/room_name.h"
#include "core/this_player.h"
#include "net/net.h"
#include "ui/connect/channel_cards.h"
#include "ui/connect/channel_column.h"
#include "ui/connect/full_game.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/toasts.h"
#include "ui/lobby/lobby.h"
#include "ui/play/round_flow.h"

ChannelList::ChannelList(MainScreen& main) : _main(main) {
    Net->channel_list.connect(this, &ChannelList::_on_list);
    Net->my_channel.connect(this, [](const std::string& room) { Net->enter_channel(room); });
    // Asks who is in the other rooms, where friends may be
    Net->channel_changed.connect(this, [this] {
        if (_ask_people.running()) return;
        _ask_people = after_ms(this, PAUSE_MS, [] {
            if (Net->in_room() && !this_player().friend_nicks.empty()) Net->request_channel_users();
        });
    });
    const auto read = [](const std::string& line) {
        if (const std::string room = room_in(line, Net->nick); !room.empty()) Net->enter_channel(room);
    };
    Net->pline.connect(this, [read](int seat, const std::string& line) {
        if (seat == 0) read(line);
    });
    Net->server_message.connect(this, read);
    Net->disconnected.connect(this, [this] {
        for (Wait* wait : {&_own_room, &_ask_rooms, &_ask_people}) wait->stop();
        _asked_own_room = false;
        Net->enter_channel({});
    });
}

void ChannelList::build(Control& holder) { holder.add<ChannelColumn>(_main); }
void ChannelList::join(const std::string& room) {
    if (only_in_full_game(*_main.popups, WebLite::room_out(room))) return;
    if (Net->is_builtin_server) return _main.toasts->status(tr("This game has one room, and you are in it."));
    _main.round->player_goes();
    Net->join_channel(room);
    _main.lobby->show_room_chat();
}

void ChannelList::refresh() {
    if (!_ask_rooms.running()) _ask_rooms = after_ms(this, PAUSE_MS, [] { Net->request_channels(); });
    _refresh = every_ms(this, REFRESH_MS,
        [this] { _needs_asking() && _main.screens->shows_room() ? Net->request_channels() : _refresh.stop(); });
}
bool ChannelList::_needs_asking() const {
    return Net->is_connected_to_server() && !Net->is_native() && Net->is_multichannel;
}

void ChannelList::_on_list() {
    _alerts.look_at(Net->channels, *_main.toasts);
    if (Net->is_connected_to_server() && Net->current_channel.empty() && !std::exchange(_asked_own_room, true))
        _own_room = after_ms(this, OWN_ROOM_MS, [] {
            if (Net->current_channel.empty()) Net->request_my_channel(Net->nick);
        });
    changed.emit();
}

std::string ChannelList::room_in(const std::string& line, const std::string& our_nick) {
    const std::string plain = plain_text(line), text = lower(plain);
    const size_t mark = text.find('#');
    if (mark == text.npos) return {};
    std::string before = trim(text.substr(0, mark));
    const auto cut = [&before](std::string_view end) {
        const bool found = before.ends_with(end);
        if (found) before = trim(before.substr(0, before.size() - end.size()));
        return found;
    };
    const auto says = [&before](std::string_view words) { return (" " + before).ends_with(" " + std::string(words)); };
    bool names_channel = cut("channel"), ours = false;
    // "*** Ann has joined channel #pure"
    if (names_channel && cut("has joined")) ours = says(lower(trim(plain_text(our_nick))));
    else {
        if (!cut("-")) cut(":");
        names_channel = cut("channel") || names_channel;
        for (const char* words : {"you are in", "you are on", "you are now in", "you are now on", "you joined",
                 "you have joined", "now talking in", "now talking on", "now chatting in", "now chatting on"})
            ours = ours || says(words);
        ours = ours || (names_channel && (before == "joined" || before == "joined existing"));
    }
    const size_t end =
        plain.find_first_not_of("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_-", mark + 1);
    return ours ? plain.substr(mark + 1, std::min(end, plain.size()) - mark - 1) : std::string();
}
