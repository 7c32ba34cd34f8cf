// A raid: the room fights one boss together. Above the wells stands the boss's panel with hull, shields, phase and what
// it casts next; over a beaten own field a veil, while the others fight on; on the card of the end the outcome, and
// what everybody has done.
#pragma once
#include "net/net_state.h"
#include "platform/controls/controls.h"

class MainScreen;

class RaidHud : public Owner {
public:
    explicit RaidHud(MainScreen&);
    void build(Control& holder);
    void go_down();         // our field is beaten, the others fight on
    void show_outcome();    // the card of the end, with what this raid came to
    void clear_outcome();   // nothing of the last raid shows any more
    int last_result = 0;    // 1 won, -1 lost, 0 undecided
    // The round that ends
    bool won(bool last_standing) const { return last_result ? last_result > 0 : last_standing; }

    static std::string special_name(int code);   // as the boss calls it

private:
    static constexpr int WATCH_OTHERS_MS = 7000;
    struct Parts {
        Progress *hull, *shield;
        Label *hull_text, *shield_text, *phase, *cast;
    };
    // -1: not known yet
    struct State {
        int hull = -1, shields = -1, shield_damage = -1;
    };

    void _on_state(), _on_cast(int target, int code, int ms), _on_over(bool won);
    void _show_hit(const State& now);
    void _set_glow(bool), _stand_up();
    void _add_overseer(Control& notes), _add_table(Control& to);

    MainScreen& _main;
    Weak<Panel> _panel;
    Parts _parts{};   // of the panel
    struct Raid {     // forgotten when the next one begins
        State last{};
        int killer = 0;                     // seat of the last blow
        std::map<int, RaidStats> stats{};   // by seat
        Wait cast_over{}, watch_others{};
    } _raid;
    Weak<Panel> _veil;   // over our beaten field
    Wait _glow;
    Weak<Control> _table;
};
