// What a start begins with, one thing at most: a challenge from a link, the guide for a newcomer, the release notes, or
// a nudge. A newcomer goes from the guide through the lessons to a first match, and may leave that way at any moment.
#pragma once
#include "base/owner.h"

class MainScreen;
struct Challenge;

class FirstRun : public Owner {
public:
    explicit FirstRun(MainScreen&);
    void offer();
    void show_tutorial(bool first = false);   // first: the newcomer's
    void show_whats_new();
    void start_solo_challenge(const Challenge&);

private:
    void _seen(), _teach();
    void _offer_first_match(), _fight();

    MainScreen& _main;
    bool _first_fight = false;   // begins as soon as its room is there
};
