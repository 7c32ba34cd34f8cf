// Tricks that an opponent plays on us, and the super meter and the taunt of fights. Campaign villains use the same
// tricks. While one lasts, GameRules asks on() wherever a control, gravity or an attack works differently.
#pragma once
#include "base/signals.h"
#include <cstdint>
#include <map>
#include <string>
#include <string_view>

class GameRules;

struct TrickState {    // of one round
    float meter = 0;   // 1: the super is ready

protected:
    int64_t _taunt_ends_ms = 0;
    int64_t _taunt_at_ms = -1'000'000;                      // when the last taunt began
    int64_t _gust_at_ms = 0;                                // when the wind pushes next
    std::map<std::string, int64_t, std::less<>> _ends_ms;   // by trick
};

class Tricks : public TrickState {
public:
    static constexpr int TAUNT_MS = 1800;

    explicit Tricks(GameRules& game) : _game(game) {}
    void forget() { static_cast<TrickState&>(*this) = {}; }

    void start(const std::string& trick, int ms);
    bool on(std::string_view trick) const;
    void end_all();
    void postpone(int64_t ms);                       // all running ones end so much later
    void step(int64_t now);                          // the wind pushes the piece
    int shown_type(int real, int index = 0) const;   // of a preview piece: one trick shows wrong ones

    void set_meter(float to);
    void fill_meter(int lines, int combo, int four_rows);   // four_rows: clears of four in a row, with this one
    bool fire_super();
    bool taunt();
    bool taunting() const;
    bool taunt_ready() const;

    Signal<std::string, int> felt;   // trick, direction
    Signal<float> meter_changed;

private:
    GameRules& _game;
};
