// The list of a round's attacks and of who is out, numbered, the newest at the bottom. Whoever creates the list keeps
// its lines, so they outlive a change of theme, and then show in the new theme's colours.
#pragma once
#include "game/replay.h"
#include "platform/controls/controls.h"
#include "ui/field/seats.h"
#include <deque>

// Calls `heard` once for each attack of a round: who attacks, which seat (0: all), a special's code or minus the rows.
template <class F> void hear_attacks(Owner* owner, F heard) {
    Game->attack_made.connect(owner, [heard](int to, int code) { heard(Net->our_slot, to, code); });
    Game->attack_event.connect(owner, heard);
    Net->special_received.connect(owner, [heard](int to, int code, int from) {
        if (from != Net->our_slot || Net->is_spectating) heard(from, to, code);   // attack_made has told our own
    });
}
// Calls `heard` once with the seat of each player who is out. That includes CPU players and the players of a replay,
// but nobody who came too late to play.
template <class F> void hear_who_is_out(Owner* owner, F heard) {
    Net->player_lost.connect(owner, [heard](int slot) {
        // A server may echo our own end
        if (slot != Net->our_slot && !Game->late_seats.contains(slot)) heard(slot);
    });
    Game->opp_removed.connect(owner, [heard](int slot) {
        if (Game->local_game && Game->in_game) heard(slot);
    });
    Game->player_died.connect(owner, [heard] {
        if (!Game->sitting_out) heard(Net->our_slot);
    });
    Replay->seat_lost.connect(owner, heard);
}

class AttackLog : public Control {
public:
    struct Line {
        enum Kind { ours, at_us, others, we_are_out, seat_is_out } kind;
        int number, seat;   // seat: whom the line is about
        Markup text;
    };
    struct Kept {
        std::deque<Line> lines;
        int last_number = 0;
    };

    explicit AttackLog(Kept&);
    void clear();
    static bool expected();      // somebody may attack
    float keys_height() const;   // of the panel while it explains the keys

protected:
    void arrange() override;
    void draw(Canvas&) override;

private:
    static constexpr size_t MOST = 100;
    void _on_attack(int from, int to, int code);
    void _add(Line::Kind, int seat, const Markup& text);
    static Markup _shown(const Line&);
    void _draw_keys(Canvas&, Rect place) const;

    Kept& _kept;
    Control* _spectrum;
    ScrollArea* _scroll;
    RichText* _text;
};
