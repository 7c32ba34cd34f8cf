// Keeps Friends::presence up to date: the maker's site tells who is online on the public servers. The site is asked
// regularly while a screen shows any of it, and less often while it fails.
#pragma once
#include "core/feed_fetch.h"

class MainScreen;

class PresenceFeed : public Owner {
public:
    static constexpr int ONLINE_POLL_S = 30, PRESENCE_POLL_S = 90, PRESENCE_FRIENDS_POLL_S = 300,
                         PRESENCE_FAIL_MAX_S = 600, BACK_S = 20;
    explicit PresenceFeed(MainScreen&);
    void ask();   // at once

private:
    int _period() const;   // seconds between two questions; 0: none is needed
    void _ask_if_due();
    void _on_answer(const Answer&);

    MainScreen& _main;
    FeedFetch _fetch;
    bool _in_background = false;   // the game's window is
    int _failures = 0;             // in a row
    int64_t _asked_ms = 0;         // 0: not yet
};
