// All that servers know about a player, read from two answers. "whois" tells where the player is, and the figures of
// this visit. The public profile has the record of a registered name.
#pragma once
#include "base/value.h"
#include <string>
#include <vector>

struct WhoRecord {
    // The player's rank on a ladder; rating 0: none yet
    struct Ladder {
        std::string id{}, name{}, tier{};
        int rating = 0;
        bool operator==(const Ladder&) const = default;
    };
    // A place on an old winlist
    struct Finish {
        std::string list{}, nick{};
        int rank = 0, of = 0;
        bool operator==(const Finish&) const = default;
    };

    bool online = false, away = false, cpu = false, registered = false;
    std::string room{}, page{};   // page: the player's page on the web
    int banner = 0;

    int rating = 0, rated_games = 0;
    std::string tier{};
    bool rated_name = false;   // the rating belongs to a registered name

    Map figures{};             // texts: games, wins, winpct, ppm, apm, tetpct, yield, down
    bool this_visit = false;   // `figures` are of this visit to the server, not of all time

    std::vector<Ladder> ladders{};
    std::vector<std::string> achievements{};
    std::vector<Finish> finishes{};
    bool operator==(const WhoRecord&) const = default;

    static WhoRecord of(const Map& whois, const Map& profile);   // an empty map stands for a missing answer
};
