#include "game/delphi_random.h"
#include "base/clock.h"

DelphiRandom DelphiRandom::delegating(uint64_t with_seed) {
    DelphiRandom made{uint32_t(with_seed)};
    made._platform.emplace(with_seed);
    return made;
}
void DelphiRandom::set_seed(uint64_t seed) {
    _seed = uint32_t(seed);
    if (_platform) _platform.emplace(seed);
}
void DelphiRandom::randomize() {
    if (_platform) _platform.emplace();
    else _seed = uint32_t(uint64_t(now_us()) ^ uint64_t(unix_time() * 1000) ^ (reinterpret_cast<uintptr_t>(this) << 7));
}

uint32_t DelphiRandom::randi() {
    if (_platform) return uint32_t(_platform->next() >> 32);
    return _seed = _seed * MULT + 1;
}
int DelphiRandom::random(int n) {
    if (_platform) return n > 0 ? _platform->range(0, n - 1) : 0;
    const uint64_t step = randi();
    return n > 0 ? int((step * uint64_t(n)) >> 32) : 0;
}
int DelphiRandom::randi_range(int lo, int hi) {
    if (_platform) return _platform->range(lo, hi);
    return hi < lo ? lo : lo + random(hi - lo + 1);
}
double DelphiRandom::randf() {
    if (_platform) return double(_platform->next() >> 11) * 0x1p-53;
    return randi() / 4294967296.0;
}
