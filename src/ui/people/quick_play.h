// Gets the player into a game with one press: joins the best room, then waits there. When nobody comes within 25 seconds,
// the player goes to a room with a CPU opponent. The search ends with the connection, when somebody comes, and when any
// game begins.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "net/net_state.h"

class MainScreen;

class QuickPlay : public Owner {
public:
    static constexpr int QUEUE_WAIT_S = 25;
    explicit QuickPlay(MainScreen&);

    void quick_play();   // to the first server of the public feed; against CPU players when none is known at all
    // To a room of the home server, where the search goes on
    void quick_match(const std::string& room, const std::string& cpu_room);
    void join_friend(
        const std::string& host, int port, const std::string& kind, const std::string& room, bool watch = false);

    void start_queue(const std::string& room, const std::string& cpu_room);
    void cancel_queue();   // the player goes elsewhere
    void stop_looking();   // the player no longer wants a game; an attempt to connect for it ends, too
    // Called when no server answers. True: the player wanted a match, and gets one against the CPU
    bool plays_alone();
    struct Queue {   // waited and total in seconds; company: other players in the room
        std::string room{}, cpu_room{};
        int waited = 0, total = QUEUE_WAIT_S, company = 0;
    };
    std::optional<Queue> queue() const;

    static std::string best_room(const std::vector<Channel>&);   // with players and a free seat; empty: none
    std::string room_hint() const;                               // what the player may do now
    std::string label() const;                                   // of the button: "QUICK PLAY  ·  12 online"
    static std::string mode_of_kind(std::string_view kind);      // "tetrinet" -> "TetriNET"; empty: unknown

private:
    bool _has_name() const;                                              // if not, asks for one
    bool _dials() const { return _search.queue && !_search.since_ms; }   // connects for a match
    void _connect(const std::string& host, int port, const std::string& mode, const std::string& status,
        const std::string& room, bool watch = false);
    void _logged_in();
    void _channels_came();
    void _tick();
    void _found_cue();
    MainScreen& _main;
    bool _pending = false;   // the next server's first list of rooms decides
    struct Search {
        std::optional<Queue> queue{};
        std::string from{};     // the room where the search began
        int64_t since_ms = 0;   // 0: the queue begins after the login
        Wait timer{};
    } _search;
};
