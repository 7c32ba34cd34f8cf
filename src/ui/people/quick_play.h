// One press into a game: the best room there is, then a queue. When nobody comes within 25 seconds, a room with a CPU
// opponent takes the player in. The queue ends with the connection, with company, and with a game of any kind.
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
    // To a room of the home server; then the queue
    void quick_match(const std::string& room, const std::string& cpu_room);
    void join_friend(
        const std::string& host, int port, const std::string& kind, const std::string& room, bool watch = false);

    void start_queue(const std::string& room, const std::string& cpu_room);
    void cancel_queue();
    bool plays_alone();   // no server answers the player who wanted a match: he plays against the CPU
    // seconds; other seats
    struct Queue {
        std::string room{}, cpu_room{};
        int waited = 0, total = QUEUE_WAIT_S, company = 0;
    };
    std::optional<Queue> queue() const;

    static std::string best_room(const std::vector<Channel>&);   // with players and a free seat; empty: none
    std::string room_hint() const;                               // what the player may do now
    std::string label() const;                                   // of the button: "QUICK PLAY  ·  12 online"
    static std::string mode_of_kind(std::string_view kind);      // "tetrinet" -> "TetriNET"; empty: unknown

private:
    bool _has_name() const;   // else it is asked for
    void _connect(const std::string& host, int port, const std::string& mode, const std::string& status,
        const std::string& room, bool watch = false);
    void _logged_in(), _channels_came(), _tick(), _found_cue();
    MainScreen& _main;
    bool _pending = false;   // the next server's first list of rooms decides
    std::optional<Queue> _queue;
    int64_t _since_ms = 0;   // 0: it begins after the login
    Wait _timer;
};
