// Knock-outs: who gets the credit, and the animation that the winner's finisher plays over the fallen field.
// Start-up code connects the attacks and knock-outs of a round; see note(), resolve() and reset().
#pragma once
#include "base/owner.h"
#include "platform/drawing/canvas.h"
#include <map>
#include <span>

class KoFinisher {
public:
    static constexpr float DUR = 1.8f;        // seconds of one finisher
    static constexpr int WINDOW_MS = 12000;   // an attack earns a knock-out that follows within this time

    // Who knocked out a player. Until the next round the answer stays the same, whoever asks.
    struct Credit {
        int by = 0;   // the attacker's seat; 0: nobody, or one without a finisher
        std::string style{};
        explicit operator bool() const { return by > 0; }
    };
    static void note(int to, int from);   // remembers an attack; to: the seat, 0 for everybody
    static Credit resolve(int victim);
    static std::string style_of(int slot);   // the finisher that a seat has picked
    static void reset();                     // forgets attacks and answers: a new round begins

    // The animation: each well has one state, and drops it when step() says false. An empty state plays nothing.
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
    static inline std::map<int, Attack> _last;   // by victim
    static inline std::map<int, Credit> _resolved;
};
