// The maker's news.
#pragma once
#include "base/owner.h"

class MainScreen;

class NewsFeed : public Owner {
public:
    explicit NewsFeed(MainScreen&);

private:
    MainScreen& _main;
};
