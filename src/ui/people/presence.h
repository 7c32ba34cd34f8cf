// The maker's answer to who plays where on the public servers.
#pragma once
#include "net/net_state.h"

struct Presence {
    // plain; no room: in the server's lobby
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
    std::vector<Waiting> waiting{};       // for somebody to play with; plain, rooms without "#"
    std::vector<std::string> discord{};   // who is in the lobby of the community's own chat
    int online = 0;                       // in all, as the site counts
    int busy_hour = -1;                   // UTC, when most people play; -1: not known
    bool offline = false;                 // the site couldn't be reached
    int64_t at = 0;                       // Unix seconds; 0: it has told nothing yet

    static Presence read(const Map& answer);
};
