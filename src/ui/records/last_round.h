// The report of the last online round, for the page RESULT. Figures and ratings that servers tell after the end are
// filled in. LastRound also opens that page: 3.5 seconds after the round, later while the announcer speaks, at once if
// the player wants to leave, and not at all if another round has begun or the player has gone elsewhere.
#pragma once
#include "base/frame.h"
#include "game/round_state.h"
#include "platform/system/sockets.h"
#include "ui/lobby/round_stats.h"
#include "ui/records/ranks.h"

class MainScreen;

struct RoundReport {
    struct Change {             // a rating after the round; rating 0: there is none
        std::string ladder{};   // the ladder's name; empty: this is the overall rating
        int rating = 0, delta = 0;
        std::string tier{};
        RankSpan span{};
        bool operator==(const Change&) const = default;
    };
    struct Seat {
        std::string nick{}, style{};   // nick: plain text. style: how the name is drawn
        int emblem = 0;
        bool own = false, won = false;
        GameStats stats{};
        bool operator==(const Seat&) const = default;
    };
    struct Fight {
        VsStats own{}, theirs{};   // `wins` is always set
        std::string nick{};        // the opponent's, as plain text
        bool operator==(const Fight&) const = default;
    };

    int64_t id = 0;   // when the round began
    bool won = false, ranked = false;
    bool undecided = false;   // neither won nor lost
    ServerAddress server{};
    std::string room{}, next_room{};   // without "#". next_room: the room for a rematch
    int own_s = 0, match_s = 0;        // seconds until we fell, and until the end
    int lines = 0, quads = 0, pieces = 0, ppm = 0, combo = 0, b2b = 0;
    std::vector<std::string> achievements{};   // their names, in English
    Change overall{}, on_ladder{};
    std::optional<Fight> fight{};
    struct Summary {   // empty until the server has told
        std::vector<Seat> seats{};
        std::vector<Award> awards{};
        bool operator==(const Summary&) const = default;
    };
    Summary summary{};
    struct Place {
        int place = 0;
        std::string nick{};   // plain
        bool own = false;
        bool operator==(const Place&) const = default;
    };
    std::vector<Place> places{};              // the last one standing first, for servers without a summary
    std::vector<TimelineSample> timeline{};   // the course of the round, which is complete at its end
    std::vector<TimelineHit> hits{};
    std::vector<int> quads_at{};

    std::string outcome() const;   // "VICTORY", "DEFEAT", or "GAME OVER" for an undecided one
};

class LastRound : public Owner {
public:
    static constexpr int PAGE_MS = 3500, VOICE_MS = 6000, SILENCE_MS = 200, END_MS = 2500;
    explicit LastRound(MainScreen&);
    // null: no online round has ended in this run of the program
    const RoundReport* report() const { return _report ? &*_report : nullptr; }
    bool takes_room();   // Called when the player asks for the room. True: the result is shown first
    // Whether we have won the round that ends now. A raid's outcome decides, else the winner that the server has named,
    // else who stood last. Undecided: the round was stopped before anybody had won, or nobody else took part
    bool won(bool last_standing) const;
    bool was_undecided() const;

private:
    void _over(bool we_won), _summary(int winner, const std::vector<GameStats>&), _earned(const std::string& id);
    void _fill_in();   // the report, with what has been told since
    void _rate();
    bool _page_fits() const, _is_coming() const;
    void _wait_for_voice(int64_t until), _open();

    MainScreen& _main;
    std::optional<RoundReport> _report;

    struct Round {           // the room's round, since it began
        bool over = false;   // `_report` is about this round: what servers tell now belongs there
        int winner = 0;      // seat that the server named; 0: none
        ChanLadder ladder{};
        RoundReport::Summary summary{};
        std::vector<std::string> achievements{};
    } _round;
    struct Coming {               // after a round, until another one begins, solo games included
        Wait page{};              // the page opens when this is over
        Wait room{};              // the player wants the room, and waits for the round's end, which is near
        bool held_once = false;   // the second wish for the room is granted at once
    } _coming;
};
