// Knock-outs: who gets the credit, and the finisher, an animation that the attacker has picked and that plays over the
// loser's field.
#pragma once
#include "base/owner.h"
#include "platform/drawing/canvas.h"
#include <map>
#include <span>

class KoFinisher {
public:
    static constexpr float DUR = 1.8f;        // seconds of one finisher
    static constexpr int WINDOW_MS = 12000;   // an attacker gets the credit for a knock-out within this time

    // Who knocked out a player. The answer stays the same until the next round.
    struct Credit {
        int by = 0;   // the attacker's seat; 0: nobody, or an attacker without a finisher
        std::string style{};
        explicit operator bool() const { return by > 0; }
    };
    static void note(int to, int from);   // remembers an attack; to: the attacked seat, 0 for all seats
    static Credit resolve(int victim);
    static std::string style_of(int slot);   // the finisher that a seat has picked
    static void reset();                     // forgets attacks and answers: a new round begins

    // The animation. Each well keeps a state, and drops it when step() returns false. An empty state draws nothing.
    struct Animation;
    using State = std::shared_ptr<Animation>;
    static State make(std::string_view style, std::span<const uint8_t> field, std::string_view by_name, Color accent);
    static bool step(State&, float seconds);
    static void draw(Canvas&, const State&, Vec2 field, float cell);   // field: its top left corner

    static std::string tr_by(std::string_view nick);   // "by Ann"

private:
    struct Attack {
        int from;
        int64_t ms;
    };
    static inline std::map<int, Attack> _last;   // the last attack on each seat
    static inline std::map<int, Credit> _resolved;
};
