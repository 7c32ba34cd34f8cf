#include "base/clock.h"
#include "core/room_kind.h"
#include "core/settings.h"
#include "net/net.h"
#include "ui/connect/channel_cards.h"
#include "ui/connect/channel_list.h"
#include "ui/connect/full_game.h"
#include "ui/fight/training.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/server_links.h"
#include "ui/frame/toasts.h"
#include "ui/people/friend_rows.h"
#include "ui/people/people.h"
#include "ui/people/quick_play.h"
#include "ui/records/career.h"
#include "ui/records/records.h"
#include "ui/shell/shell.h"
#include "ui/solo/solo_start.h"

void Shell::play(const std::string& room, bool watch) {
    if (only_in_full_game(*main.popups, WebLite::room_out(room))) return;
    const ServerAddress home = main.links->home_server();
    if (Net->is_connected_to_server()) {
        if (const std::string why = out_of_reach(main, room); !why.empty())
            return main.toasts->status(upper(ChannelCards::display_name(room)) + ": " + why);
        // The queue for another game would take the player out of the new room
        main.people->quick_play->cancel_queue();
        if (watch)
            return main.people->friend_rows->join(
                {.host = Net->last_host, .port = Net->last_port, .chan = room, .online = true}, true);
        main.channel_list->join(room);
        go("lobby");
    } else if (home.host.empty()) _play_alone(room_key(room));
    else main.people->quick_play->join_friend(home.host, home.port, "zelvarin", room, watch);
}
// For a player without a server: starts the room's mode against CPU players, if they can play it.
void Shell::_play_alone(const std::string& room) {
    const auto has = [&room](const char* word) { return room.find(word) != room.npos; };
    if (has("pugilox")) main.training->start_match();
    else if (has("sprint")) main.solo->show_solo_rules("sprint");
    else if (has("sns")) main.solo->show_solo_rules("snsracer");
    else if (has("maps")) main.solo->show_map_info();
    else if (only_online(room)) {
        main.toasts->status(
            tr("%s is played on a server. Connect to one first.", upper(ChannelCards::display_name(room))));
        go("servers");
    } else {
        LocalGame game{.bots = Settings->solo_bots,
            .specials = has("cookies") || has("garbage") || has("sniper") || has("chamber")};
        game.rules.srs = has("srs");
        game.rules.classic = !has("sniper");
        if (has("chamber")) game.rules.inventory_cap = 1;
        main.solo->start_cpu_game(game);
    }
}
void Shell::quick_match() {
    if (!server_known(main)) return main.solo->start_cpu_game({.bots = Settings->solo_bots});
    const QuickRooms rooms = quick_match_rooms(wishes);
    main.people->quick_play->quick_match(rooms.room, rooms.cpu_room);
}

// ---- The main lobby of the home server

static bool is_home(const ServerAddress& home) {
    return Net->is_connected_to_server() && lower(trim(Net->last_host)) == lower(home.host);
}

bool Shell::lobby_known() const { return !main.links->home_server(false).host.empty(); }
void Shell::go_home_lobby() {
    const ServerAddress home = main.links->home_server(false);
    if (!is_home(home)) return main.people->quick_play->join_friend(home.host, home.port, "zelvarin", "Lobby");
    if (room_key(Net->current_channel) != "lobby") {
        main.people->quick_play->cancel_queue();
        main.channel_list->join("Lobby");
    }
    main.screens->show_room();
}

// ---- The list of rooms, even without a connection

void Shell::ask_rooms() {
    if (Net->is_connected_to_server()) return main.channel_list->refresh();
    const ServerAddress home = main.links->home_server();
    if (home.host.empty()) return;
    _asked_rooms_ms = now_ms();
    Net->request_channels(home.host, home.port);
    if (Net->featured.empty()) Net->request_featured(home.host, home.port);
    main.records->career->wanted();
}
// Asks the home server for its rooms while the player isn't connected. A server that doesn't answer is asked less and
// less often. While the game's window is in the background, only notices of starred rooms need the answers.
void Shell::_look_for_rooms() {
    constexpr int PAUSE_MS = 20000, LONGEST_MS = 600000;
    if (Net->is_connected_to_server()) return void(_asked_rooms_ms = _rooms_pause_ms = 0);
    const bool needed = !_in_background || (Settings->os_notify && !Settings->starred_rooms.empty());
    if (!showing() || !needed
        || (_asked_rooms_ms > 0 && now_ms() - _asked_rooms_ms < std::max(PAUSE_MS, _rooms_pause_ms)))
        return;
    _rooms_pause_ms = Net->channels.empty() && _asked_rooms_ms > 0
                        ? std::min(LONGEST_MS, 2 * std::max(PAUSE_MS, _rooms_pause_ms))
                        : 0;
    ask_rooms();
}
