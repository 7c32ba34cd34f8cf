// The daily puzzle's board on the maker's site. Each player sends one signed score a day. One that finds no connection
// waits in the settings and goes out unchanged later: after the start, and after each login to a server.
#pragma once
#include "base/frame.h"
#include "base/value.h"
#include <string>

class MainScreen;

class DailyBoard : public Owner {
public:
    explicit DailyBoard(MainScreen&);
    static bool is_there();           // the maker has a site, and a key to sign with
    static std::string page();        // the board's address; empty without a site
    static std::string page_name();   // the same without "https://"

    enum Result { taken, queued, refused };
    // Of the run that has just ended; the text is for the player
    void send_score(const std::string& handle, Action<Result, std::string> done);
    void flush_pending();
    static bool submitted_today();   // true for a queued result, too
    static bool queued_today();

    void fetch_board(Action<Map> done);   // today's, or a record whose only entry is "error", for the player

private:
    // no error: the score was taken
    struct Reply {
        bool offline = false;
        std::string error{};
        Map body{};
    };
    void _post(const Map& record, std::function<void(const Reply&)> done);
    void _mark_submitted(const Map& record);
    MainScreen& _main;
    bool _flushing = false;
};
