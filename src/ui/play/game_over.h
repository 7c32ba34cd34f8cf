// The end of a round: place, standing and the way on, on one card over the own well. Who falls while others play on can
// start the next game at once; the card follows when the field has sunk.
#pragma once
#include "net/net.h"
#include "platform/controls/controls.h"
#include "ui/field/seats.h"

class MainScreen;

class GameOver : public Owner {
public:
    explicit GameOver(MainScreen&);
    void show_overlay(bool we_won);   // a second call brings the card up to date
    void hide_overlay();
    bool showing() const { return bool(_root); }
    void play_again();   // a new game of the same kind
    void leave();        // to the room, or to the front screen
    // The part of the card where a mode tells of its end; null while the card is hidden
    Control* notes() const { return _notes.get(); }

    // place 0: still plays. A team shares the place of its last player standing
    struct Rank {
        int place = 0, slot = 0;
        std::string name;
    };
    // Of this round, the best first. Undecided: the player has neither won nor lost
    std::vector<Rank> standing(bool we_won, bool undecided) const;
    static void add_ranks(Control& to, const std::vector<Rank>&);

private:
    struct Seat {
        int slot = 0;
        std::string name, side;
        bool stands = false;
    };
    static Seat _seat(int slot, bool stands) { return {slot, seat_name(slot), Net->side_of(slot), stands}; }
    bool _fell(int slot) const;
    void _on_out(int slot), _offer_next_round();
    Control& _make_root();
    void _add_standing(Control& to, bool we_won), _add_buttons(Control& to), _add_next_round(Control& to),
        _add_challenge(Control& to);
    void _compare();
    void _on_key(Event&);
    void _place();

    MainScreen& _main;
    struct Round {                  // forgotten when the next one begins
        std::vector<Seat> fallen;   // in the order in which they fell
        bool ended = false;         // for us: the card has been shown
        bool won = false;           // as the card says
        bool undecided = false;
    } _round;
    bool _up = false;   // the card shows
    Weak<Control> _root, _scrim, _card, _notes, _fighter;
    Weak<Button> _again;
};
