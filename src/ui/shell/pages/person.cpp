#include "ui/shell/pages/person.h"
#include "core/ago.h"
#include "core/room_name.h"
#include "core/settings.h"
#include "net/net.h"
#include "ui/connect/channel_cards.h"
#include "ui/frame/main_screen.h"
#include "ui/lobby/chat_avatar.h"
#include "ui/lobby/friends.h"
#include "ui/people/people.h"
#include "ui/shell/kit.h"
#include "ui/shell/shell.h"

static FriendRows::Row in_room(FriendRows::Row row, const std::vector<Channel>& rooms) {
    row.online = true;
    row.with_you = Net->is_connected_to_server() && lower(row.host) == lower(Net->last_host)
                && row.port == Net->last_port && !row.chan.empty() && same_room(row.chan, Net->current_channel);
    if (row.chan.empty() || row.with_you) return row;
    const auto room =
        std::find_if(rooms.begin(), rooms.end(), [&row](const Channel& one) { return same_room(one.name, row.chan); });
    if (room != rooms.end()) row.chan = room->name;   // in capitals and small letters as the server has it
    row.watchable = room != rooms.end() && (room->status != 0 || (room->max > 0 && room->cur >= room->max));
    row.joinable = !row.watchable;
    return row;
}
void ask_who_is_where(Control& page, const Shell& shell) {
    const auto ask = [&shell] {
        if (shell.showing() && Net->is_connected_to_server()) Net->request_channel_users();
    };
    ask();
    every_ms(&page, 30000, ask);
}
FriendRows::Row whereabouts(const MainScreen& main, const std::string& nick, const std::string& told) {
    const std::string key = person_key(nick);
    if (key.empty()) return {};
    if (Net->is_connected_to_server() && slot_of_nick(nick) > 0)
        return in_room({.nick = nick, .host = Net->last_host, .port = Net->last_port, .chan = Net->current_channel},
            Net->channels);
    if (Net->is_connected_to_server())   // our server's own answer is newer than the feed
        for (const auto& [room, nicks] : Net->channel_users)
            if (std::any_of(
                    nicks.begin(), nicks.end(), [&key](const std::string& one) { return person_key(one) == key; }))
                return in_room(
                    {.nick = nick, .host = Net->last_host, .port = Net->last_port, .chan = room}, Net->channels);
    if (Net->is_connected_to_server() && !told.empty())
        return in_room(
            {.nick = nick, .host = Net->last_host, .port = Net->last_port, .chan = room_name(told)}, Net->channels);
    const auto is_wanted = same_nick_as(nick);
    for (const Presence::Server& server : main.friends->presence.servers)
        for (const Presence::Player& player : server.players)
            if (is_wanted(player.nick))
                return in_room({.nick = nick,
                                   .host = server.host,
                                   .port = server.port,
                                   .kind = server.kind,
                                   .chan = room_name(player.room)},
                    server.rooms);
    return {};
}

void add_way(Control& to, MainScreen& main, const FriendRows::Row& row) {
    if (!row.joinable && !row.watchable) return;
    auto& button = row_button(to, row.watchable ? Text("WATCH") : Text("JOIN"), true);
    button.name = "way to " + row.nick;
    const std::string room = ChannelCards::display_name(row.chan);
    button.set_tooltip(row.watchable ? tr("Watch %s", room) : tr("Go to %s", room));
    button.pressed.connect(&button, [&main, row] { main.people->friend_rows->join(row, row.watchable); });
}

std::string record_against(const std::string& nick) {
    const std::vector<int> record = Settings->h2h_record(nick);
    if (record.size() < 2) return "";
    return tr("You %d–%d", record[0], record[1]) + (Settings->is_rival(nick) ? " · " + tr("RIVAL") : "");
}
std::string short_ago(int64_t then) { return then <= 0 ? "" : ago(double(then), 90); }
