// How long the player has played: online and solo, by mode, and this week. Kept in the settings.
#pragma once
#include "base/signals.h"
#include "base/value.h"

class MainScreen;

class Playtime : public Owner {
public:
    explicit Playtime(MainScreen&);
    ~Playtime() override { stop(); }
    void stop();   // the running game ends, or the player has left it

    static std::string mode_label();        // of the game on the screen
    static std::string text(int seconds);   // "1h 05m", "12m", "45s"
    static std::string week_start();        // this week's Monday in local time, "2026-10-05"
    struct Summary {
        int total = 0, online = 0, solo = 0, week = 0;
        std::string top_mode{};
        int top_secs = 0;
    };
    Summary summary() const;   // seconds

private:
    void _start();
    void _count();   // adds the running game's time to the record, without what was added before
    MainScreen& _main;
    int64_t _from_ms = 0;   // 0: nothing is timed
    int _counted_s = 0;     // of the running game
    std::string _mode;
    bool _online = false;
};
