// A raid: the room fights one boss together. This class shows the boss's panel above the wells, with hull, shields,
// phase and the next cast; a veil over our own field once it is beaten; and, on the card at the end, the outcome and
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
    // last_standing decides if the server has told no result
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
    Parts _parts{};   // the panel's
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
