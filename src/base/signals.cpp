#include "base/signals.h"
#include <algorithm>

bool AnySignal::Slot::take() {
    if (!is_live()) return false;
    connected = !once;
    return true;
}

void AnySignal::disconnect(const Owner* owner) {
    for (auto& slot : _slots)
        if (slot->owner == owner) slot->connected = false;
}

bool AnySignal::is_connected(const Owner* owner) const {
    return std::any_of(
        _slots.begin(), _slots.end(), [&](auto& slot) { return slot->owner == owner && slot->is_live(); });
}

static void drop_dead(auto& slots) {
    std::erase_if(slots, [](auto& slot) { return !slot->is_live(); });
}
void AnySignal::add(std::shared_ptr<Slot> slot) {
    // A signal that is never emitted drops dead slots only here
    if (_slots.size() == _slots.capacity()) drop_dead(_slots);
    _slots.push_back(std::move(slot));
}
AnySignal::Slots AnySignal::live() {
    drop_dead(_slots);
    return _slots;
}
