#include "core/maker.h"
#include "core/room_name.h"
#include "net/net.h"
#include "ui/connect/channel_list.h"
#include "ui/connect/connect_screen.h"
#include "ui/connect/full_game.h"
#include "ui/fight/training.h"
#include "ui/frame/main_screen.h"
#include "ui/people/friend_rows.h"
#include "ui/people/people.h"
#include "ui/people/quick_play.h"
#include "ui/shell/shell.h"

void Shell::play(const std::string& room, bool watch) {
    if (only_in_full_game(*main.popups, WebLite::room_out(room))) return;
    const std::string home = maker_value("home_server");
    if (Net->is_connected_to_server()) {
        if (watch) return main.people->friend_rows->join({.host = Net->last_host, .port = Net->last_port, .chan = room, .online = true}, true);
        main.channel_list->join(room);
        go("lobby");
    } else if (home.empty() && room_key(room).starts_with("pugilox")) main.training->start_match();   // nobody to meet, but a CPU fighter
    else if (home.empty()) main.connect_screen->open_connect_dialog();
    else main.people->quick_play->join_friend(home, Protocol::PORT_ZELVARIN, "zelvarin", room, watch);
}
void Shell::quick_match() {
    QuickPlay& quick = *main.people->quick_play;
    if (!Net->is_connected_to_server() && maker_value("home_server").empty()) return quick.quick_play();   // no server is known
    const QuickRooms rooms = quick_match_rooms(wishes);
    quick.quick_match(rooms.room, rooms.cpu_room);
}
