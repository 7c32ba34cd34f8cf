#include "game/targets.h"
#include "core/steering.h"
#include "game/game.h"
#include "net/net.h"
#include <algorithm>

static constexpr int REVENGE_MS = 3000, IDLE_MS = 3000;

std::vector<int> Targets::all() const {
    std::vector<int> out;
    const int own = _game.online() ? Net->our_slot : 1;
    if (own) out.push_back(own);
    for (auto& [seat, board] : _game.opp_fields) out.push_back(seat);
    return out;
}

void Targets::_choose(int seat) {
    chosen = seat;
    _chosen_ms = _game.clock_ms();
    changed.emit(seat);
}
void Targets::ensure() {
    const auto seats = all();
    if (seats.empty()) chosen = 0;
    else if (std::find(seats.begin(), seats.end(), chosen) == seats.end()) _choose(seats[seats.size() > 1]);
}
void Targets::cycle(int dir) {
    const auto seats = all();
    if (seats.empty()) return;
    const auto at = std::find(seats.begin(), seats.end(), chosen);
    if (at == seats.end()) return ensure();
    const int n = int(seats.size());
    _choose(seats[size_t(((int(at - seats.begin()) + dir) % n + n) % n)]);
}

void Targets::step(int64_t now) {
    if (chosen > 0 && now - _chosen_ms > IDLE_MS) changed.emit(chosen = 0);
    if (attacker && now >= _revenge_ends_ms) forgive();
}
void Targets::clear() {
    if (chosen > 0) changed.emit(chosen = 0);
    forgive();
}

// ---- Numbers. With the setting for relative numbers, seats keep the number that was shown first: a seat that leaves
// takes its number along.

void Targets::_number_all() {
    if (!_numbers.empty()) return;
    for (const int seat : all()) _number(seat);
}
void Targets::_number(int seat) {
    const int number = int(_numbers.size()) + 1;
    _numbers[seat] = number;
    _seats[number] = seat;
}
int Targets::seat_for_key(int number) {
    if (steering().special_targeting != 1) return number;
    _number_all();
    const auto found = _seats.find(number);
    if (found == _seats.end()) return -1;
    const auto seats = all();
    return std::find(seats.begin(), seats.end(), found->second) == seats.end() ? -1 : found->second;
}
int Targets::number_of(int seat) {
    if (steering().special_targeting != 1) return seat;
    _number_all();
    if (!_numbers.contains(seat)) _number(seat);
    return _numbers[seat];
}

// ---- Revenge

void Targets::attacked_by(int seat) {
    if (seat <= 0 || seat == Net->our_slot) return;
    attacker = seat;
    _revenge_ends_ms = _game.clock_ms() + REVENGE_MS;
    revenge_changed.emit(seat);
}
void Targets::forgive() {
    if (!attacker) return;
    attacker = 0;
    _revenge_ends_ms = 0;
    revenge_changed.emit(0);
}
