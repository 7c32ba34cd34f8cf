// What the player is shown at the program's start, at most one of these: a challenge from a link, the guide for a
// newcomer, the release notes, or a tip. The guide leads through the lessons into a first match, and can be left at any
// moment.
#pragma once
#include "base/owner.h"

class MainScreen;
struct Challenge;

class FirstRun : public Owner {
public:
    explicit FirstRun(MainScreen& main) : _main(main) {}
    void offer();
    static bool awaits_guide();               // true: a newcomer, who gets the guide at the start
    void show_tutorial(bool first = false);   // first: the guide opens by itself for a newcomer
    void show_whats_new();
    void start_solo_challenge(const Challenge&);

private:
    void _seen();
    void _teach();
    void _play();

    MainScreen& _main;
};
