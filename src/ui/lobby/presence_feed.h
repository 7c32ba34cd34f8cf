// Keeps Friends::presence up to date: the maker's site tells who is online on the public servers. The site is asked
// regularly while a screen needs the answer, and less often after failures.
#pragma once
#include "core/feed_fetch.h"

class MainScreen;

class PresenceFeed : public Owner {
public:
    static constexpr int ONLINE_POLL_S = 30, PRESENCE_POLL_S = 90, PRESENCE_FRIENDS_POLL_S = 300,
                         PRESENCE_FAIL_MAX_S = 600, BACK_S = 20;
    explicit PresenceFeed(MainScreen&);
    void ask();   // asks at once

private:
    int _period() const;   // seconds between two requests; 0: no request is needed
    void _ask_if_due();
    void _on_answer(const Answer&);

    MainScreen& _main;
    FeedFetch _fetch;
    bool _in_background = false;   // the game's window is in the background
    int _failures = 0;             // number of failures in a row
    int64_t _asked_ms = 0;         // time of the last request; 0: none yet
};
