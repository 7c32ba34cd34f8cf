// What the game shows by itself at its start, at most one thing a time: a hint, or a request to tell others of the
// game. Now and then also a theme that can still be won.
#pragma once
#include "base/frame.h"
#include <string>
#include <vector>

class MainScreen;

class Nudges : public Owner {
public:
    static constexpr int THEME_NUDGE_DAYS = 3;
    explicit Nudges(MainScreen&);
    void at_start();
    void show_share_prompt();
    static bool can_share();   // there is a site to point to

    // A theme to remind of: at most one every few days, in turn. Days are counted since 1970.
    static bool remind_of_theme(MainScreen&);           // false: none is due
    static std::string theme_reminder_due(int today);   // the theme's name; empty: none is due
    static std::vector<std::string> theme_reminder_pool();
    static std::string theme_reminder_text(const std::string& theme);

private:
    MainScreen& _main;
};
