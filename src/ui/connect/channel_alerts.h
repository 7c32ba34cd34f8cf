// Tells the player when somebody waits in a starred room, and when it has enough players for a game. A server's first list
// of rooms raises no alert, and each room is quiet for two minutes after one.
#pragma once
#include "net/net_state.h"

class Toasts;

class ChannelAlerts {
public:
    static constexpr int STAR_ALERT_GAP_S = 120;
    void look_at(const std::vector<Channel>&, Toasts&);

private:
    std::string _server;   // whose counts these are
    std::map<std::string, int> _seen;
    std::map<std::string, int64_t> _alerted;   // Unix seconds; for all servers
};
