// What a start begins with, one thing at most: a challenge from a link, the guide for a newcomer, the release notes, or
// a nudge. The guide leads a newcomer through the lessons into a first match, and can be left at any moment.
#pragma once
#include "base/owner.h"

class MainScreen;
struct Challenge;

class FirstRun : public Owner {
public:
    explicit FirstRun(MainScreen& main) : _main(main) {}
    void offer();
    static bool awaits_guide();               // a newcomer, whom the guide greets
    void show_tutorial(bool first = false);   // first: the newcomer's
    void show_whats_new();
    void start_solo_challenge(const Challenge&);

private:
    void _seen();
    void _teach();
    void _play();

    MainScreen& _main;
};
