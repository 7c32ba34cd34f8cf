// Every attack of a round, each told once: by whom, on which seat (0: all), a special's code or minus the rows.
#pragma once
#include "game/game.h"
#include "net/net.h"

template <class F> void hear_attacks(Owner* owner, F heard) {
    Game->attack_made.connect(owner, [heard](int to, int code) { heard(Net->our_slot, to, code); });
    Game->attack_event.connect(owner, heard);
    Net->special_received.connect(owner, [heard](int to, int code, int from) {
        if (from != Net->our_slot) heard(from, to, code);    // ours has been told already
    });
}
