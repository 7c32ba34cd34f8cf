// Tells the player when somebody waits in a starred room, and when the room has enough players for a game. A server's
// first list of rooms raises no alert. After an alert, the room raises no further one for two minutes.
#pragma once
#include "net/net_state.h"

class Toasts;

class ChannelAlerts {
public:
    static constexpr int STAR_ALERT_GAP_S = 120;
    void look_at(const std::vector<Channel>&, Toasts&);

private:
    std::string _server;   // the server that `_seen` belongs to
    std::map<std::string, int> _seen;
    std::map<std::string, int64_t> _alerted;   // Unix time, in seconds, of a room's last alert; kept for all servers
};
