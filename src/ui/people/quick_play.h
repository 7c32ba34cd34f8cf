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

    // Joins the first server of the public feed; if no server is known, starts a game against the CPU
    void quick_play();
    // Joins a room of the home server and waits there for players
    void quick_match(const std::string& room, const std::string& cpu_room);
    void join_friend(
        const std::string& host, int port, const std::string& kind, const std::string& room, bool watch = false);

    void start_queue(const std::string& room, const std::string& cpu_room);
    void cancel_queue();   // for a player who goes elsewhere
    void stop_looking();   // for a player who no longer wants a game; also stops connecting
    // To be called when no server answers. True: the player wanted a match, and now gets one against the CPU
    bool plays_alone();
    struct Queue {   // waited and total in seconds; company: other players in the room
        std::string room{}, cpu_room{};
        int waited = 0, total = QUEUE_WAIT_S, company = 0;
    };
    std::optional<Queue> queue() const;

    // A room with players and a free seat; empty: there is none
    static std::string best_room(const std::vector<Channel>&);
    std::string room_hint() const;                            // tells the player what to do now
    std::string label() const;                                // text of the button: "QUICK PLAY · 12 online"
    static std::string mode_of_kind(std::string_view kind);   // "tetrinet" -> "TetriNET"; empty: unknown

private:
    bool _has_name() const;                                              // false: asks the player for a name
    bool _dials() const { return _search.queue && !_search.since_ms; }   // true: still connecting for a match
    void _connect(const std::string& host, int port, const std::string& mode, const std::string& status,
        const std::string& room, bool watch = false);
    void _logged_in();
    void _channels_came();
    void _tick();
    void _found_cue();
    MainScreen& _main;
    std::string _status;     // what the player last read of a connection: "Connecting to…"
    bool _pending = false;   // the room is chosen when the next server sends its first list of rooms
    struct Search {
        std::optional<Queue> queue{};
        std::string from{};     // the room where the search began
        int64_t since_ms = 0;   // 0: the queue begins after the login
        Wait timer{};
    } _search;
};
