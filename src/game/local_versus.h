// Two people at one device: two wells, rows and specials sent across, and whoever tops out first has lost. Its rules
// are its own: no server, no score, no CPU player. Each well lies in a BlockBot that never plays.
// It draws nothing and has no clock: whoever shows it calls step(), and takes what happened from the front of `events`.
#pragma once
#include "game/block_bot.h"
#include "game/round_state.h"
#include <deque>

class LocalVersus {
public:
    struct Rules {
        bool specials = true, srs = false, same_pieces = false;
    };
    enum State { count, play, over };
    static constexpr double COUNT_S = 3, RESULT_S = 2.6;   // before the play; from the end to the result

    struct Player {
        Player(int number, const Rules&, Random own, Random pieces);
        BlockBot board;           // field, inventory, shield, and whether the player still lives
        Piece piece;              // row 1 is the top
        std::vector<int> nexts;   // three types, front first
        int held = 0;
        bool can_hold = true;
        double drop_t = 0, lock_t = 0;   // seconds since it fell a row; since it came to rest
        bool resting = false;
        double fog = 0;                                   // seconds for which a blackout hides the field
        int level = 1, lines = 0, combo = 0, quads = 0;   // in a row: clears, and those of four rows

    private:
        friend LocalVersus;
        Random _pieces;
        std::vector<int> _bag;
    };
    struct Event {
        enum Kind {
            turned,
            dropped,
            settled,
            cleared,
            sent_special,
            hit,
            combo,
            back_to_back,
            all_clear,
            level,
            died
        } kind;
        int player;                 // to whom it happened, from 0
        int n = 0;                  // by kind: rows fallen, cleared or risen; special; clears in a row; level
        FieldCells cells{};         // dropped, settled: of the piece, where it lies
        std::vector<int> rows{};    // cleared: from the top
        Field field{}, garbage{};   // cleared: before they went
    };

    explicit LocalVersus(Rules, Random = Random());
    void step(double seconds);

    // What a player does. Before the start and after the end that has no effect.
    bool move(int player, int dx);
    void turn(int player);
    void soft_drop(int player);
    void hard_drop(int player);
    void hold(int player);
    void use_special(int player, bool on_oneself);
    void discard(int player);

    void set_paused(bool on) { _paused = on; }   // no time passes, and nobody can do anything
    bool paused() const { return _paused; }

    const Rules rules;
    State state = count;
    double left = COUNT_S, over_s = 0;   // seconds to the start; since the end
    int winner = -1;
    Player players[2];
    std::deque<Event> events;

    const Cells& cells(const Player& p) const { return Pieces::cells(p.piece.type, p.piece.rot, rules.srs); }
    int landing_row(const Player&) const;
    static double row_seconds(int level);   // that a piece takes for a row
    bool falls(const Player& p) const { return !p.resting && _fits(p, p.piece.row + 1); }
    int total_lines() const { return players[0].lines + players[1].lines; }

private:
    bool _paused = false;

    LocalVersus(Rules, Random&, uint64_t pieces);
    Player* _active(int player);   // null: he can't act now
    bool _fits(const Player& p, int row) const { return _fits(p, {p.piece.type, p.piece.rot, p.piece.col, row, {}}); }
    bool _fits(const Player&, const Piece&) const;
    int _states(int type) const;
    int _next_type(Player&);
    FieldCells _lying(const Player&) const;   // the piece's cells inside the field
    void _tell(Event::Kind, const Player&, int n = 0);
    void _spawn(Player&), _place(Player&, const Piece&), _fall(Player&, double seconds), _lock(Player&);
    void _count_clear(Player&, int rows), _insert_special(Player&);
    void _send_rows(Player& to, int rows), _apply(Player& to, int special), _change_piece(Player&);
    void _resettle(Player&), _lose(Player&);
    int _number(const Player& p) const { return int(&p - players); }
    Player& _other(const Player& p) { return players[1 - _number(p)]; }
};
