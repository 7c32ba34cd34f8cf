// Modes of the command line, for tests of the whole game: --attract and --tspin play by themselves, --perfbench
// measures, --fight (--fight=4: the CPU's level) begins a fight, --netbot= and --netwatch= play or watch on a server
// ("host:port:nick:channel[:games[:mode]]"), --srsdebug opens a practice board. They never change the player's saved
// settings.
#pragma once
#include "base/frame.h"
#include <string>

class MainScreen;

class DevModes : public Owner {
public:
    explicit DevModes(MainScreen&);
    void start_from_arguments();
    static bool asked();   // true: the command line names such a mode, so no dialog greets the player

    void start_attract();
    void start_tspin_demo();
    void start_perfbench();
    void start_netbot(const std::string& spec, bool watch);

private:
    void _load_practice_board();
    void _join(const std::string& channel, const std::string& mode, bool watch);
    void _follow_games(const std::string& nick, bool watch);

    MainScreen& _main;
    int _games_left = 1;
    bool _seen_start = false;
};
