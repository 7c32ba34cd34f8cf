// What servers know about the player, and the tables of the best players. Answers about somebody else are ignored.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "base/value.h"
#include "ui/records/ranks.h"

class MainScreen;

struct LadderRow {   // the player's place on one ladder
    std::string id{}, name{}, room{};
    int rating = 0, rd = 0, games = 0;   // games 0: not placed yet
    std::optional<int> delta{};          // change by the last game
    std::string tier{};
    RankSpan span{};
    std::vector<int> history{};   // oldest first
    bool operator==(const LadderRow&) const = default;
};
struct CareerRecord {         // the player's record as servers have told it, today or on an earlier day
    int rating = 0, rd = 0;   // overall; rating 0: none is known
    bool verified = false;
    std::string tier{};
    RankSpan span{};
    std::vector<int> history{};
    std::vector<LadderRow> ladders{};   // every ladder there is, also those never played
    Map online{};                       // games, wins, lines and averages; empty until they are known
    int64_t cached_at = 0;              // when the record was told, in Unix seconds; 0: in this run of the program
    bool operator==(const CareerRecord&) const = default;

    int crest() const;               // a number of RankCrest
    const LadderRow* best() const;   // null: no ladder was played
};

class Career : public Owner {   // the player's own record. A file keeps it for starts without a connection
public:
    explicit Career(MainScreen&);
    void request();
    void wanted();    // asks a server if something is unknown, but not too often
    void refresh();   // asks again, and replaces what is known
    void nick_changed();
    CareerRecord now() const;
    // "", "unreachable", "unregistered", or "nowhere": no server is known
    const std::string& missing() const { return _missing; }

private:
    void _on_profile(const Map&), _save();
    const Map& _kept() const;   // what the file has about this player; empty if the file is about another player
    MainScreen& _main;
    Map _record;   // figures of online play
    std::string _missing;
    bool _force = false;
    int64_t _asked_ms = 0;
    int _pause_ms = 0;                   // least time between two questions; doubled by each of them
    mutable std::optional<Map> _cache;   // contents of the file; nothing: not read yet
    Soon _changed{this, [this] { _save(); }};
};

// Tables of the best players: one a ladder, and the overall one, whose key is empty
class LadderBoards : public Owner {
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
        bool operator==(const Kind&) const = default;
    };

    explicit LadderBoards(MainScreen&);
    // Asks only if the table is older than three minutes, or always with `again`
    void ask(const std::string& ladder, bool again = false);
    const Board& board(const std::string& ladder) const;        // what is known of the ladder now
    const std::vector<Kind>& kinds() const { return _kinds; }   // the tables that the server has; empty: no answer yet

private:
    static constexpr int STALE_MS = 180000, WAIT_MS = 15000;
    // The times are 0 until that has happened
    struct Known {
        Board board{};
        int64_t asked_ms = 0, came_ms = 0;
    };
    void _came(const std::string& ladder, const Map& answer);
    MainScreen& _main;
    std::map<std::string, Known> _boards;
    std::vector<Kind> _kinds;
};
