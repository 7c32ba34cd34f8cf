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

    void grant(const std::string& id);   // does nothing for one that is earned already
    void credit_solo(int lines);         // counts a solo game that `Game` did not end: a trial, a mission, two players
    void credit_day();                   // counts today as a day played
    void remind();                       // tells a player whose streak is in danger that today is not played yet
    static bool has(std::string_view id);

    static constexpr int RITUAL_DAYS = 7;   // days in a row that earn an achievement
    struct Streak {
        int days = 0;
        bool played_today = false, alive = false;
    };
    static Streak streak();
    static bool on_official_server();

private:
    static constexpr int TOAST_MS = 1900;   // how long a notice has the place for itself
    // Notices wait so long after a fight, so that they do not cover the fighters
    static constexpr int BOWS_MS = 4000;
    void _solo_over(bool we_won);
    void _earn(const std::vector<std::string>& ids);
    void _toast(const std::string& glyph, const std::string& title, const std::string& kind, const Map& data);
    void _round_began(), _fight_over(), _server_grants(const std::string& id);

    enum Play { none, versus, orbit, plain };
    bool _take(Play);   // true, once, if such a round has been played
    MainScreen& _main;
    Play _net_play = none;     // the round on the official server that may earn something
    bool _counted = false;     // the solo game on the screen is in the figures already
    std::string _began_on;     // the day on which that game began
    int64_t _free_at_ms = 0;   // when the next notice may show
};
