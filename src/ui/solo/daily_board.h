// The daily puzzle's board on the maker's site. Each player sends one signed score a day. Without a connection the
// score waits in the settings, and goes out unchanged later: at the next start, or after a login to a server.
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
    // Sends the score of the run that has just ended. `done` gets a text for the player
    void send_score(const std::string& handle, Action<Result, std::string> done);
    void flush_pending();
    static bool submitted_today();   // true for a queued result, too
    static bool queued_today();

    void fetch_board(Action<Map> done);   // today's board, or a map with nothing but "error", a text for the player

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
