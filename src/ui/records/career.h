// What servers know about the player, and the tables of the best. An answer for somebody else than was asked about
// changes nothing.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "base/value.h"
#include "ui/records/ranks.h"

class MainScreen;

struct LadderRow {   // how the player stands on one
    std::string id{}, name{}, room{};
    int rating = 0, rd = 0, games = 0;   // no games: still to be placed
    std::optional<int> delta{};          // of the last game
    std::string tier{};
    RankSpan span{};
    std::vector<int> history{};   // oldest first
    bool operator==(const LadderRow&) const = default;
};
struct CareerRecord {         // what servers have told, now or last time
    int rating = 0, rd = 0;   // overall; rating 0: none is known
    bool verified = false;
    std::string tier{};
    RankSpan span{};
    std::vector<int> history{};
    std::vector<LadderRow> ladders{};   // always all of them
    Map online{};                       // games, wins, lines and averages; empty until they are known
    int64_t cached_at = 0;              // Unix seconds; 0: all of it is of today
    bool operator==(const CareerRecord&) const = default;

    int crest() const;               // a number of RankCrest
    const LadderRow* best() const;   // null: no ladder was played
};

class Career : public Owner {   // the own one; what Net doesn't keep for a player without connection lies in a file
public:
    explicit Career(MainScreen&);
    void request();
    void wanted();    // asks where too little is known, and not too often
    void refresh();   // replaces what is known already
    void nick_changed();
    CareerRecord now() const;
    // "", "unreachable", "unregistered", or "nowhere": no server is known
    const std::string& missing() const { return _missing; }

private:
    void _on_profile(const Map&), _save();
    const Map& _kept() const;   // of this player, else empty
    MainScreen& _main;
    Map _record;   // the online one
    std::string _missing;
    bool _force = false;
    int64_t _asked_ms = 0;
    int _pause_ms = 0;                   // before the next question; longer after each failure
    mutable std::optional<Map> _cache;   // the file; nothing: not read yet
    Soon _changed{this, [this] { _save(); }};
};

class LadderBoards : public Owner {   // tables of the best: overall, whose key is empty, and by ladder
public:
    struct Row {
        std::string nick{}, tier{};   // plain
        int rating = 0, games = 0;
        bool operator==(const Row&) const = default;
    };
    struct Board {
        enum State { loading, failed, there } state = loading;
        std::vector<Row> rows{};   // the best first
        bool operator==(const Board&) const = default;
    };
    struct Kind {
        std::string id{}, name{};
    };

    explicit LadderBoards(MainScreen&);
    // What is newer than three minutes is good enough, but for `again`
    void ask(const std::string& ladder, bool again = false);
    const Board& board(const std::string& ladder) const;        // as it is known now
    const std::vector<Kind>& kinds() const { return _kinds; }   // as the server names them; empty: no answer yet

private:
    static constexpr int STALE_MS = 180000, WAIT_MS = 15000;
    // 0: not
    struct Known {
        Board board{};
        int64_t asked_ms = 0, came_ms = 0;
    };
    void _came(const std::string& ladder, const Map& answer);
    MainScreen& _main;
    std::map<std::string, Known> _boards;
    std::vector<Kind> _kinds;
};
