// Achievements that are earned on this device, the streak of days played, and the notices of those that servers grant.
// Kept in the settings. Modes with an end of their own call credit_solo().
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "base/value.h"

class MainScreen;

class Achievements : public Owner {
public:
    explicit Achievements(MainScreen&);

    void grant(const std::string& id);   // once
    void credit_solo(int lines);         // a game that ended outside the rules: a trial, a mission, two players
    void credit_day();                   // the same for the streak
    void remind();                       // after the start: today is not played yet
    static bool has(std::string_view id);

    static constexpr int RITUAL_DAYS = 7;   // in a row, for an achievement
    struct Streak {
        int days = 0;
        bool played_today = false, alive = false;
    };
    static Streak streak();
    static bool on_official_server();

private:
    static constexpr int TOAST_MS = 1900;   // one after the other
    static constexpr int BOWS_MS = 4000;    // at the end of a fight nothing covers the fighters
    void _solo_over(bool we_won);
    void _earn(const std::vector<std::string>& ids);
    void _toast(const std::string& glyph, const std::string& title, const std::string& kind, const Map& data);
    void _round_began(), _fight_over(), _server_grants(const std::string& id);

    enum Play { none, versus, orbit, plain };
    bool _take(Play);   // ends it
    MainScreen& _main;
    Play _net_play = none;     // a round on the official server that may earn something
    bool _counted = false;     // the solo game on show
    int64_t _free_at_ms = 0;   // for the next toast
};
