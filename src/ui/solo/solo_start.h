// Starts games without a server: the choice of mode, its rules, CPU players and maps.
#pragma once
#include "base/owner.h"
#include <string>

class MainScreen;

class SoloStart : public Owner {
public:
    explicit SoloStart(MainScreen&);
    void open();                                   // the choice of the game type
    void open_cpu_setup();
    void start(const std::string& mode, bool keep_challenge = false);
    void start_cpu_game();                         // with the players, difficulty and speed that are saved

private:
    MainScreen& _main;
};
