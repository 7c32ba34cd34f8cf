// The generator behind every draw of the rules. Players who share a seed must draw the same numbers in the
// same order, so each operation says how many steps it takes.
#pragma once
#include "base/random.h"
#include <cstdint>
#include <optional>

class DelphiRandom {
public:
    static constexpr uint32_t MULT = 134775813;

    DelphiRandom() = default;
    explicit DelphiRandom(uint32_t seed) : _seed(seed) {}
    static DelphiRandom delegating(uint64_t with_seed);   // passes every draw to a Random; deals the daily puzzle

    uint32_t seed() const { return _seed; }
    void set_seed(uint64_t seed);   // keeps the low 32 bits
    void randomize();

    uint32_t randi();                  // one step
    int random(int n);                 // 0 to n - 1; one step, also for n <= 0
    int randi_range(int lo, int hi);   // both included; no step when hi < lo
    double randf();                    // from 0 up to, not including, 1
    double randf_range(double a, double b) { return a + (b - a) * randf(); }

private:
    uint32_t _seed = 0;
    std::optional<Random> _platform;
};
