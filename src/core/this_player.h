// The part of the settings about the player: the name, friends and muted people, and what was reached.
// `Settings` has these values, too; they are changed there.
#pragma once
#include "base/value.h"

struct PlayerValues {
    std::string nick = "Player";   // own_nick() is the one that the server knows
    bool nick_chosen = false;      // by the player
    std::vector<std::string> muted_nicks, friend_nicks;
    std::vector<std::string> starred_rooms;   // lower case, without #

    std::vector<std::string> solo_achv;
    int solo_games = 0, solo_lines_total = 0, pugilox_played = 0;
    int zodiac_cleared = 0, pantheon_best = 0;
    int episode_difficulty = 1;   // 0 to 3
    Map episode_stars;            // by mission
    Map episode_medals;           // mission: highest difficulty won
    Map mode_scores;              // score key: up to 10 maps of name and score, best first; or one old number
    std::string last_winlist_name;
    Map fighter_record;
    Map month_stats;   // MonthLog
};
const PlayerValues& this_player();   // this_player().friend_nicks
