// Who plays where on the public servers, as the maker's site tells.
#pragma once
#include "net/net_state.h"

struct Presence {
    // Plain texts. An empty room: the player is in the server's lobby
    struct Player {
        std::string nick{}, room{};
        bool watching = false;
    };
    struct Server {
        std::string host{}, name{}, kind = "zelvarin";
        int port = 0;
        std::vector<Channel> rooms{};
        std::vector<Player> players{};
    };
    std::vector<Server> servers{};
    struct Waiting {
        std::string nick{}, room{};
        bool operator==(const Waiting&) const = default;
    };
    std::vector<Waiting> waiting{};       // players who wait for an opponent; plain texts, rooms without "#"
    std::vector<std::string> discord{};   // names of people in the community's own chat
    int online = 0;                       // all players, as the site counts them
    int busy_hour = -1;                   // the hour, in UTC, at which most people play; -1: not known
    bool offline = false;                 // the site couldn't be reached
    int64_t at = 0;                       // Unix time, in seconds, of this answer; 0: none yet

    static Presence read(const Map& answer);
};
