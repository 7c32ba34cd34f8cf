// On touch screens: up to three places for the piece, to be tapped.
#include "game/game.h"
#include "core/device.h"
#include "core/settings.h"
#include <algorithm>
#include <cmath>

namespace {
constexpr size_t MOST_SLOTS = 3;
constexpr float APART = 3;                                   // columns between their centres: a finger must hit one
constexpr int ASSIST_SCHEME = 3;

bool assist_on() { return Device::mobile() && Settings->touch_scheme == ASSIST_SCHEME; }
}

void GameRules::_assist_new_piece() {
    _assist_dismissed = false;
    compute_assist();
}
void GameRules::mark_assist_dirty() {
    if (!assist_on()) return;
    _assist_dirty = true;
    _assist_dirty_ms = clock_ms();
}

void GameRules::compute_assist() {
    _assist_dirty = false;
    assist_slots.clear();
    if (!_assist_dismissed && assist_on() && playing && !dead && active.type && active.mut.empty() && !_torn) _find_assist_slots();
    assist_changed.emit();
}

void GameRules::_find_assist_slots() {
    Field taken{};
    std::vector<float> centers;
    for (const auto& candidate : BlockBot::placements(field, active.type)) {
        const Cells& cells = Pieces::cells(active.type, candidate.rot);
        int row = 1;
        if (_collides(cells, candidate.col, row)) continue;
        while (!_collides(cells, candidate.col, row + 1)) ++row;

        float center = 0;
        bool free = true;
        for (const Cell& cell : cells) {
            center += float(candidate.col + cell.x) / float(cells.size());
            free = free && !taken[size_t(Protocol::idx(candidate.col + cell.x, row + cell.y))];
        }
        if (!free || std::any_of(centers.begin(), centers.end(), [center](float other) { return std::abs(center - other) < APART; })) continue;
        for (const Cell& cell : cells) taken[size_t(Protocol::idx(candidate.col + cell.x, row + cell.y))] = 1;
        centers.push_back(center);
        assist_slots.push_back({candidate.rot, candidate.col, row});
        if (assist_slots.size() == MOST_SLOTS) return;
    }
}

void GameRules::clear_assist() {
    if (assist_slots.empty()) return;
    assist_slots.clear();
    assist_changed.emit();
}
void GameRules::dismiss_assist() {
    _assist_dismissed = true;
    _assist_dirty = false;
    clear_assist();
}

// The piece lands where the player saw it, also when it has sunk below that place by now.
void GameRules::place_assist(int index) {
    if (index < 0 || size_t(index) >= assist_slots.size() || !can_act() || !_allowed("hard")) return;
    const AssistSlot slot = assist_slots[size_t(index)];
    const int row = std::min(active.row, slot.row);
    if (_collides(Pieces::cells(active.type, slot.rot), slot.col, row)) return compute_assist();   // the field has changed since
    active.rot = slot.rot;
    active.col = slot.col;
    active.row = row;
    active_changed.emit();
    clear_assist();
    hard_drop();
}
