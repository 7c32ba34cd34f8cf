#include "base/random.h"
#include <chrono>
#include <random>

namespace {

uint64_t from_system() {
    std::random_device device;
    return (uint64_t(device()) << 32 | device())
         ^ uint64_t(std::chrono::steady_clock::now().time_since_epoch().count());
}

constexpr uint64_t STEP = 6364136223846793005u, INCREMENT = 1442695040888963407u;

uint32_t draw(uint64_t& state) {   // PCG32 (XSH RR)
    const uint64_t old = state;
    state = old * STEP + INCREMENT;
    const uint32_t mixed = uint32_t(((old >> 18) ^ old) >> 27), turn = uint32_t(old >> 59);
    return mixed >> turn | mixed << (-turn & 31);
}

}

Random::Random() : Random(from_system()) {}

Random::Random(uint64_t seed) : _state((seed + INCREMENT) * STEP + INCREMENT) {}

uint64_t Random::next() {
    const uint64_t high = draw(_state);
    return high << 32 | draw(_state);
}

// Each number takes one draw, whatever the range. Multiplying instead of dividing favours no number noticeably.
int Random::range(int low, int high) {
    if (high < low) std::swap(low, high);
    const uint64_t count = uint64_t(int64_t(high) - low) + 1;
    return int(low + int64_t(draw(_state) * count >> 32));
}

float Random::real(float low, float high) { return low + (high - low) * (float(draw(_state) >> 8) / 16777216.f); }
