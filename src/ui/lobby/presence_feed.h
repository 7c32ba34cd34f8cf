// Who is online on the public servers, as the maker's site tells (Friends::presence). Asked for again and again while
// somebody looks at what follows from it, and less often while the site fails.
#pragma once
#include "core/feed_fetch.h"

class MainScreen;

class PresenceFeed : public Owner {
public:
    static constexpr int ONLINE_POLL_S = 30, PRESENCE_POLL_S = 90, PRESENCE_FRIENDS_POLL_S = 300,
                         PRESENCE_FAIL_MAX_S = 600, BACK_S = 20;
    explicit PresenceFeed(MainScreen&);
    void ask();   // now

private:
    int _period() const;   // seconds; 0: nobody needs it
    void _ask_if_due(), _on_answer(const Answer&);

    MainScreen& _main;
    FeedFetch _fetch;
    bool _in_background = false;   // the window
    int _failures = 0;             // in a row
    int64_t _asked_ms = 0;         // 0: not yet
};
