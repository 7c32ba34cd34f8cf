// What a start begins with, one thing at most: a challenge, the release notes, or nothing.
#pragma once
#include "base/value.h"
#include "base/owner.h"

class MainScreen;

class FirstRun : public Owner {
public:
    explicit FirstRun(MainScreen&);
    void offer();
    void show_whats_new(bool mark_seen = false);
    void start_solo_challenge(const Map&);

private:
    MainScreen& _main;
};
