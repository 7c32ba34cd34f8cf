#include "ui/connect/channel_alerts.h"
#include "base/clock.h"
#include "core/os_notify.h"
#include "core/palette.h"
#include "core/room_name.h"
#include "core/this_player.h"
#include "game/game.h"
#include "net/net.h"
#include "ui/connect/channel_cards.h"
#include "ui/frame/toasts.h"

void ChannelAlerts::look_at(const std::vector<Channel>& rooms, Toasts& toasts) {
    const std::string server = fmt("%s:%d", Net->last_host, Net->last_port);
    const bool first = std::exchange(_server, server) != server;
    if (first) _seen.clear();
    const auto& starred = this_player().starred_rooms;
    const int64_t now = int64_t(unix_time());
    for (const Channel& room : rooms) {
        const std::string key = room_key(room.name);
        if (key.empty() || std::find(starred.begin(), starred.end(), key) == starred.end()) continue;
        const auto known = _seen.find(key);
        const int before = known == _seen.end() ? -1 : known->second;
        _seen[key] = room.cur;
        if (first || before < 0 || key == room_key(Net->current_channel) || Game->playing || room.status != 0) continue;
        if (const auto last = _alerted.find(key); last != _alerted.end() && now - last->second < STAR_ALERT_GAP_S)
            continue;

        const std::string name = ChannelCards::display_name(room.name);
        std::string text;
        if (before == 0 && room.cur >= 1) text = tr("Someone is waiting in %s", name);
        else if (before < 2 && room.cur >= 2) text = tr("%s has %d players - enough for a game", name, room.cur);
        else continue;
        _alerted[key] = now;
        toasts.notice("★", text, Palette->NEON_YELLOW, "room", {{"room", room.name}});
        OsNotify::send(text);
    }
}
