#include "ui/people/friend_rows.h"
#include "base/clock.h"
#include "core/ago.h"
#include "core/os_notify.h"
#include "core/palette.h"
#include "core/room_name.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "ui/connect/channel_cards.h"
#include "ui/connect/channel_list.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/toasts.h"
#include "ui/lobby/friends.h"
#include "ui/people/people.h"
#include <algorithm>

namespace {
std::string wire_name(std::string_view room) { return room_name(room).empty() ? "" : "#" + room_name(room); }
bool on_our_server(const std::string& host, int port) {
    return Net->is_connected_to_server() && lower(host) == lower(Net->last_host) && port == Net->last_port;
}
bool round_runs_in(const std::string& room) {
    for (const Channel& channel : Net->channels)
        if (same_room(channel.name, room)) return channel.status != 0;
    return false;
}
std::map<std::string, std::string> all_friends() {   // nicks by key
    std::map<std::string, std::string> friends;
    for (const std::string& nick : Settings->friend_nicks) friends[kept_key(nick)] = nick;
    return friends;
}
// Rooms of this server, by the player who is in them
std::map<std::string, std::string> other_rooms(const std::string& our_room) {
    std::map<std::string, std::string> rooms;
    if (!Net->is_connected_to_server() || Net->channel_users_at == 0) return rooms;
    const std::string ours = room_key(our_room);
    for (const auto& [nick, room] : Net->sittings())
        if (room_key(room) != ours) rooms[kept_key(nick)] = room;
    return rooms;
}
std::set<std::string> people_here(const std::string& our_room) {
    std::set<std::string> here;
    if (our_room.empty()) return here;
    for (auto& [seat, player] : Net->server_table().players) here.insert(kept_key(player.nick));
    for (const std::string& nick : Net->spectators) here.insert(kept_key(nick));
    return here;
}
// A friend in another room of this server
FriendRows::Row row_here(const std::string& nick, const std::string& room) {
    const bool runs = round_runs_in(room);
    return {.nick = nick,
        .host = Net->last_host,
        .port = Net->last_port,
        .chan = room,
        .where = wire_name(room),
        .online = true,
        .joinable = !runs,
        .watchable = runs};
}
}

FriendRows::FriendRows(MainScreen& main) : _main(main) {
    Net->my_channel.connect(this, [this](const std::string& room) {
        if (_visit.watch_after_join.empty() || room_key(room) != _visit.watch_after_join) return;
        _visit.watch_after_join.clear();
        Net->send_seat_request(true);
    });
    Net->channel_users_updated.connect(this, [this] {
        if (!Settings->friend_nicks.empty()) _main.people->changed.emit();
    });
    const auto over = [this] { _visit = {}; };
    Net->disconnected.connect(this, over);
    Net->connect_failed.connect(this, over);
    Game->game_started.connect(this, [this] {
        if (Game->local_game) _visit.watch_after_join.clear();
    });
}

std::vector<FriendRows::Row> FriendRows::rows() {
    const bool connected = Net->is_connected_to_server();
    const std::string our_room = connected ? Net->current_channel : "";
    auto left = all_friends();   // friends whose place is not known yet
    std::vector<Row> out;
    const auto add = [&](const std::string& key, Row row) {
        left.erase(key);
        out.push_back(std::move(row));
    };

    auto rooms = other_rooms(our_room);
    const auto here = people_here(our_room);

    for (const auto& known : _main.friends->in_feed()) {   // the public feed
        const std::string key = kept_key(known.nick);
        const bool same_server = on_our_server(known.host, known.port);
        if (!left.contains(key) || here.contains(key)) continue;
        std::string room = trim(known.chan);
        // The feed is a little old: a friend who is still in our room would be in `here`
        if (same_server && same_room(room, our_room)) room.clear();
        if (same_server && rooms.contains(key)) room = rooms[key];
        const bool runs = same_server && round_runs_in(room);
        std::string where = room.empty() && same_server ? known.server : wire_name(room);
        if (!same_server) where = known.server + "  ·  " + (room.empty() ? tr("lobby") : where);
        if (known.watching && !room.empty()) where = tr("Watching %s", where);
        add(key, {.nick = known.nick,
                     .host = known.host,
                     .port = known.port,
                     .kind = known.kind,
                     .chan = room,
                     .where = where,
                     .online = true,
                     .joinable = !runs && (!room.empty() || !same_server),
                     .watchable = !room.empty() && runs});
    }
    if (!same_room(_visit.room, our_room))
        for (const std::string& key : _visit.friends_here) _visit.left_with[key] = {_visit.room, now_ms()};
    _visit.room = our_room;
    _visit.friends_here.clear();
    for (auto& [key, nick] : std::map(left))   // friends in our room
        if (here.contains(key)) {
            _visit.friends_here.push_back(key);
            add(key,
                {.nick = nick,
                    .host = Net->last_host,
                    .port = Net->last_port,
                    .chan = our_room,
                    .where = tr("%s · with you", our_room.empty() ? ChannelCards::own_room() : wire_name(our_room)),
                    .online = true,
                    .with_you = true});
        }
    for (auto& [key, nick] : std::map(left))   // friends in other rooms
        if (rooms.contains(key)) add(key, row_here(nick, rooms[key]));
    for (auto& [key, nick] : std::map(left)) {   // friends in the room that the player left a moment ago
        const auto seen = _visit.left_with.find(key);
        if (!connected || seen == _visit.left_with.end() || same_room(seen->second.room, our_room)) continue;
        if (Net->channel_users_at <= seen->second.at_ms && now_ms() - seen->second.at_ms <= FRIEND_LEFT_GRACE_MS)
            add(key, row_here(nick, seen->second.room));
    }
    for (auto& [key, nick] : std::map(left)) {
        const std::string when = ago(Settings->friend_seen[key].integer64());
        add(key, {.nick = nick, .where = when.empty() ? tr("Offline") : tr("Offline · %s", when)});
    }
    return out;
}

std::string FriendRows::ago(int64_t then) {
    if (then <= 0) return "";
    return unix_time() - double(then) < 30 * 86400 ? ::ago(double(then), 120) : tr("a while ago");
}

void FriendRows::invite(const std::string& nick) {
    const std::string room = room_name(Net->current_channel), name = trim(plain_text(nick));
    if (name.empty()) return;
    if (!Net->is_connected_to_server() || room.empty())
        return _main.toasts->status(tr("Join a room first — an invite has to be to somewhere."));
    // The invitation is in English, since the friend's language is not known
    Net->send_privmsg(nick, fmt("Come play — I'm in #%s on %s", room, Settings->last_host));
    _main.toasts->notice("✉", tr("Invited %s to #%s", name, room), Palette->NEON_CYAN);
}
void FriendRows::join(const Row& row, bool watch) {
    _visit.watch_after_join.clear();
    if (!on_our_server(row.host, row.port)) return join_elsewhere.emit(row.host, row.port, row.kind, row.chan, watch);
    if (row.chan.empty()) return;
    if (watch) _visit.watch_after_join = room_key(row.chan);
    _main.channel_list->join(row.chan);
    _main.screens->show_room();
}

void FriendRows::_tell(
    const std::string& glyph, const std::string& text, Color accent, const std::string& kind, const Map& data) const {
    _main.toasts->notice(glyph, text, accent, kind, data);
    OsNotify::send(text);
}
void FriendRows::feed_came() {
    _notify_friends();
    _notify_rooms();
}
void FriendRows::_notify_friends() {
    std::map<std::string, std::string> online;
    std::vector<std::string> newcomers;
    for (const auto& known : _main.friends->in_feed()) {
        const std::string key = kept_key(known.nick);
        online[key] = known.nick;
        Settings->friend_seen.set(key, int64_t(unix_time()));
        if (_online_before && !_online_before->contains(key)) newcomers.push_back(plain_text(known.nick));
    }
    if (newcomers.size() == 1)
        _tell("🟢", tr("%s is online", newcomers[0]), Palette->NEON_CYAN, "friend", {{"nick", newcomers[0]}});
    if (newcomers.size() > 1)
        _tell("🟢", tr("%d friends are online", newcomers.size()), Palette->NEON_CYAN, "friends", {});
    if (!online.empty() || (_online_before && !_online_before->empty())) Settings->save_settings();
    _online_before = std::move(online);
}

void FriendRows::_notify_rooms() {
    std::map<std::string, int> players;
    std::map<std::string, std::string> names;
    for (const Presence::Server& server : _main.friends->presence.servers)
        for (const Channel& room : server.rooms) {
            const std::string key = room_key(room.name);
            if (std::find(Settings->starred_rooms.begin(), Settings->starred_rooms.end(), key)
                == Settings->starred_rooms.end())
                continue;
            players[key] += room.cur;
            names[key] = room_name(room.name);
        }
    const auto before = std::exchange(_stars_before, players);
    if (!before || Net->is_connected_to_server() || Game->playing) return;
    for (auto& [key, count] : players) {
        const auto old = before->find(key);
        if (count < STAR_FILL || (old != before->end() && old->second >= STAR_FILL)) continue;
        const auto told = _star_told.find(key);
        if (told != _star_told.end() && unix_time() - told->second < STAR_FILL_GAP_S) continue;
        _star_told[key] = unix_time();
        _tell("★", tr("%s has %d players - enough for a game", ChannelCards::display_name(names[key]), count),
            Palette->NEON_YELLOW, "room", {{"room", names[key]}});
    }
}
