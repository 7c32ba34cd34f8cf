// What a start begins with, one thing at most: a challenge from a link, the release notes, or nothing.
#pragma once
#include "base/owner.h"

class MainScreen;
struct Challenge;

class FirstRun : public Owner {
public:
    explicit FirstRun(MainScreen&);
    void offer();
    void show_whats_new();
    void start_solo_challenge(const Challenge&);

private:
    MainScreen& _main;
};
