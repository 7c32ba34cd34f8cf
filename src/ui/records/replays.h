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
    void watch_last();                // the round that was played last; without one, the list
    static std::string last_path();   // empty: no replay was saved, or it was deleted
    void exit();
    bool watching() const { return _watching; }
    float bar_height() const;   // height of the bar over the upper edge; 0 while it is hidden
    ReplaySharing sharing;

private:
    void _take_down();
    void _show_bar(), _show_end();
    void _choose_file();   // a list of the replays in the folder for downloads
    MainScreen& _main;
    Weak<ReplayBar> _bar;
    Weak<Control> _result;   // the card that says who has won
    bool _watching = false;
};
