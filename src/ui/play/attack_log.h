// Who sent what to whom and who is out, numbered, the newest at the bottom. The lines are kept by whoever made it, so that
// they outlive a change of theme.
#pragma once
#include "game/game.h"
#include "net/net.h"
#include "net/net.h"
#include "platform/controls/controls.h"
#include <deque>

// Every attack of a round, each told once: by whom, on which seat (0: all), a special's code or minus the rows.
template <class F> void hear_attacks(Owner* owner, F heard) {
    Game->attack_made.connect(owner, [heard](int to, int code) { heard(Net->our_slot, to, code); });
    Game->attack_event.connect(owner, heard);
    Net->special_received.connect(owner, [heard](int to, int code, int from) {
        if (from != Net->our_slot) heard(from, to, code);    // ours has been told already
    });
}
// Everybody who falls, CPU players too. Seat
template <class F> void hear_who_is_out(Owner* owner, F heard) {
    Net->player_lost.connect(owner, heard);
    Game->opp_removed.connect(owner, [heard](int slot) {
        if (Game->local_game && Game->in_game) heard(slot);
    });
    Game->player_died.connect(owner, [heard] {
        if (Game->local_game && !Game->sitting_out) heard(Net->our_slot);
    });
}
std::string seat_name(int slot);                   // plain; "P3" for a seat without a name

class AttackLog : public Control {
public:
    struct Kept { std::deque<Markup> lines; int last_number = 0; };

    explicit AttackLog(Kept&);
    void clear();

protected:
    void arrange() override;
    void draw(Canvas&) override;

private:
    static constexpr size_t MOST = 100;
    void _on_attack(int from, int to, int code);
    void _add(const Markup& text, std::string_view color);
    void _draw_keys(Canvas&, Rect place) const;

    Kept& _kept;
    ScrollArea* _scroll;
    RichText* _text;
};
