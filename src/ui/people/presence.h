// Who plays where on the public servers, as the maker's site tells.
#pragma once
#include "net/net_state.h"

struct Presence {
    struct Player { std::string nick{}, room{}; bool watching = false; };   // plain; no room: in the server's lobby
    struct Server {
        std::string host{}, name{}, kind = "zelvarin";
        int port = 0;
        std::vector<Channel> rooms{};
        std::vector<Player> players{};
    };
    std::vector<Server> servers{};
    int online = 0;                                // in all, as the site counts
    int64_t at = 0;                                // Unix seconds; 0: it has told nothing yet

    static Presence read(const Map& answer);
};
