// Starts games without a server: the choice of the game type, the dialogs before a game, and the game itself.
// solo_start.cpp: the choice, the modes' rules and every start; solo_opponents.cpp: CPU players and designed maps.
#pragma once
#include "base/frame.h"
#include "base/value.h"
#include "game/local_game.h"
#include <string>

class MainScreen;

class SoloStart : public Owner {
public:
    explicit SoloStart(MainScreen&);
    void open();   // the choice of the game type

    // What comes before a game. `back`: where Back leads; empty: to the screen beneath.
    void show_solo_rules(const std::string& mode, const Action<>& back = {});
    void show_map_info(Map map = {}, const Action<>& back = {});   // without a map: a random one
    void show_bot_settings(bool specials, const Map& map = {}, const Action<>& back = {});

    void leave_server();   // shows the front screen at once

    // Both leave a server first.
    void start(const std::string& mode, bool keep_challenge = false);
    void start_cpu_game(const LocalGame&);
    Map last_map;   // the map that the last game began on: PLAY AGAIN keeps it

private:
    void _begin(const Fn& game);
    MainScreen& _main;
};
