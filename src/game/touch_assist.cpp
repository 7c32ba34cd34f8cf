#include "game/touch_assist.h"
#include "core/device.h"
#include "core/steering.h"
#include "game/game.h"
#include <algorithm>
#include <cmath>

namespace {

constexpr size_t MOST_SLOTS = 3;
constexpr float APART = 3;   // columns between their centres: a finger must hit one
constexpr int ASSIST_SCHEME = 3, SETTLE_MS = 220;

bool assist_on() { return Device::mobile() && steering().touch_scheme == ASSIST_SCHEME; }

}

void TouchAssist::piece_came() {
    _dismissed = false;
    find_slots();
}
void TouchAssist::piece_turned() {
    if (!slots.empty() || _stale) dismiss();
}
void TouchAssist::board_changed() {
    if (!assist_on()) return;
    _stale = true;
    _stale_since_ms = _game.clock_ms();
}
void TouchAssist::step(int64_t now) {
    if (_stale && now - _stale_since_ms >= SETTLE_MS) find_slots();
}

void TouchAssist::find_slots() {
    _stale = false;
    slots.clear();
    const Piece& piece = _game.active;
    const bool plain = piece.type && piece.mut.empty() && !_game.piece_is_torn();
    if (!_dismissed && assist_on() && _game.playing && !_game.dead && plain) _add_slots();
    changed.emit();
}

void TouchAssist::_add_slots() {
    const int type = _game.active.type;
    Field taken{};
    std::vector<float> centers;
    for (const auto& candidate : BlockBot::placements(_game.field, type, _game.srs)) {
        const Cells& cells = Pieces::cells(type, candidate.rot, _game.srs);
        int row = 1;
        if (_game.collides(cells, candidate.col, row)) continue;
        while (!_game.collides(cells, candidate.col, row + 1)) ++row;

        float center = 0;
        bool free = true;
        for (const Cell& cell : cells) {
            center += float(candidate.col + cell.x) / float(cells.size());
            free = free && !taken[size_t(Protocol::idx(candidate.col + cell.x, row + cell.y))];
        }
        const auto too_near = [center](float other) { return std::abs(center - other) < APART; };
        if (!free || std::any_of(centers.begin(), centers.end(), too_near)) continue;
        for (const Cell& cell : cells) taken[size_t(Protocol::idx(candidate.col + cell.x, row + cell.y))] = 1;
        centers.push_back(center);
        slots.push_back({candidate.rot, candidate.col, row});
        if (slots.size() == MOST_SLOTS) return;
    }
}

void TouchAssist::clear() {
    if (slots.empty()) return;
    slots.clear();
    changed.emit();
}
void TouchAssist::dismiss() {
    _dismissed = true;
    _stale = false;
    clear();
}

// The piece lands in the place that was offered, even if it has fallen below that place since.
void TouchAssist::drop_at(int index) {
    if (index < 0 || size_t(index) >= slots.size() || !_game.can_act() || !_game.lesson.allows("hard")) return;
    const Slot slot = slots[size_t(index)];
    Piece& piece = _game.active;
    const int row = std::min(piece.row, slot.row);
    const bool blocked = _game.collides(Pieces::cells(piece.type, slot.rot, _game.srs), slot.col, row);
    if (blocked) return find_slots();   // the board has changed since
    piece.rot = slot.rot;
    piece.col = slot.col;
    piece.row = row;
    _game.active_changed.emit();
    clear();
    _game.hard_drop();
}
