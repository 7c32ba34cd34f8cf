// All that is played without a server, in one table: the classic choice of game types and the shell's page SOLO both
// show it. A new mode needs a row with its rules in game/solo_modes.cpp, one in solo_games.cpp, and its pictures in
// tools/art.
#pragma once
#include "base/frame.h"
#include <span>
#include <string>
#include <vector>

class MainScreen;

struct SoloGame {
    std::string_view id;   // names the game's pictures and, for a mode, its row in SOLO_MODES
    const char *title, *blurb, *group;
    int place;   // in the classic choice; 0: other menus lead to the game
    void (*open)(MainScreen&, const Action<>& back) = nullptr;   // null: shows the rules, then starts the game
};
std::span<const SoloGame> solo_games();
// back: where Back leads from the game's set-up
void open_solo_game(MainScreen&, std::string_view id, const Action<>& back = {});

std::string solo_task();   // what the running game asks for, in a few lines; empty for one against others

struct SoloTable {   // the best runs of a mode on this device
    struct Run {
        std::string name, score;
        bool operator==(const Run&) const = default;
    };
    std::string id, label;
    std::vector<Run> runs;
    bool operator==(const SoloTable&) const = default;
};
std::vector<SoloTable> solo_tables();   // only modes with scores
