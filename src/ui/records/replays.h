// Watching replays on the game screen: starts one, keeps its bar, and finds the way back.
#pragma once
#include "base/signals.h"
#include "ui/records/replay_sharing.h"

class Control;
class MainScreen;
class ReplayBar;

class Replays : public Owner {
public:
    explicit Replays(MainScreen&);
    void play(const std::string& path);
    void show_list();                 // the window of all replays
    void watch_last();                // the round just played; else the list
    static std::string last_path();   // empty: nothing was saved, or it is gone
    void exit();
    bool watching() const { return _watching; }
    float bar_height() const;   // of what covers the upper edge; 0 while nothing does
    ReplaySharing sharing;

private:
    void _take_down();
    void _show_bar(), _show_end();
    void _choose_file();   // where no other program does it
    MainScreen& _main;
    Weak<ReplayBar> _bar;
    Weak<Control> _result;   // who has won, once it is over
    bool _watching = false;
};
