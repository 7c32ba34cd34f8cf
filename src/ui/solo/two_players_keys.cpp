#include "ui/solo/two_players_keys.h"
#include "core/steering.h"
#include "platform/system/pad_signs.h"
#include <algorithm>

namespace {
using Deed = TwoPlayersKeys::Deed;
// clang-format off
constexpr struct { Deed deed; Key keys[2]; const char *action, *pad; } KEYS[] = {   // keys: by place, of each player
    {Deed::left, {Key::left, Key('a')}, "move_left", "←"},
    {Deed::right, {Key::right, Key('d')}, "move_right", "→"},
    {Deed::faster, {Key::down, Key('s')}, "soft_drop", "↓"},
    {Deed::turn, {Key::up, Key('w')}, "rotate_cw", "A"},
    {Deed::turn, {Key::up, Key('w')}, "rotate_ccw", "B"},
    {Deed::drop, {Key::space, Key('q')}, "hard_drop", "Y"},
    {Deed::hold, {Key::shift, Key::tab}, "hold_piece", "X"},
    {Deed::send, {Key::enter, Key('e')}, "special_fire", "RT"},
    {Deed::self, {Key('\\'), Key('r')}, "target_prev", "LB"},
    {Deed::discard, {Key(']'), Key('f')}, "discard_special", "LT"},
};
// clang-format on
constexpr int FIRST = 0, SECOND = 1;
int owner_of(int pad) { return pads.count() < 2 ? SECOND : std::min(pad, SECOND); }
bool has_pad(int player) { return pads.count() > 1 || (pads.count() == 1 && player == SECOND); }
constexpr float LEAST_S = 0.005f;   // between two steps
float seconds(int ms) { return std::max(LEAST_S, float(ms) / 1000); }
}

std::string TwoPlayersKeys::sign(int player, Deed deed) {
    const auto row =
        std::find_if(std::begin(KEYS), std::end(KEYS), [deed](const auto& row) { return row.deed == deed; });
    if (has_pad(player)) return pad_sign(row->pad);
    switch (const Key key = row->keys[player]) {
        case Key::left: return "←";
        case Key::right: return "→";
        case Key::up: return "↑";
        case Key::down: return "↓";
        case Key::enter: return "Enter";
        case Key::shift: return "Shift";   // either Shift key
        default: return key_name(key);
    }
}

void TwoPlayersKeys::handle(const Event& e) {
    for (const auto& row : KEYS) {
        if (e.kind == Event::key_down || e.kind == Event::key_up) {
            for (const int player : {FIRST, SECOND}) {
                if (e.key != row.keys[player] || e.repeat) continue;
                e.kind == Event::key_down ? _press(player, row.deed) : _release(player, row.deed);
                return;
            }
        } else if (e.presses(row.action)) _press(owner_of(e.pad), row.deed);
        else if (e.releases(row.action)) _release(owner_of(e.pad), row.deed);
    }
}

void TwoPlayersKeys::_press(int player, Deed deed) {
    Held& held = _held[player];
    switch (deed) {
        case left:
        case right:
            (deed == left ? held.left : held.right) = true;
            held.side = deed == left ? -1 : 1;
            held.side_s = seconds(steering().das_ms);
            _match.move(player, held.side);
            break;
        case faster:
            held.faster = true;
            held.faster_s = seconds(steering().soft_drop_ms);
            _match.soft_drop(player);
            break;
        case turn: _match.turn(player); break;
        case drop: _match.hard_drop(player); break;
        case send:
        case self:
            if (_match.rules.specials) _match.use_special(player, deed == self);
            else _match.hold(player);
            break;
        case hold: _match.hold(player); break;
        case discard: _match.discard(player); break;
    }
}
void TwoPlayersKeys::_release(int player, Deed deed) {
    Held& held = _held[player];
    if (deed == faster) held.faster = false;
    if (deed != left && deed != right) return;
    (deed == left ? held.left : held.right) = false;
    held.side = held.left ? -1 : held.right ? 1 : 0;
}

void TwoPlayersKeys::step(float passed) {
    for (const int player : {FIRST, SECOND}) {
        Held& held = _held[player];
        if (held.side)
            for (held.side_s -= passed; held.side_s <= 0; held.side_s += seconds(steering().arr_ms))
                _match.move(player, held.side);
        if (held.faster)
            for (held.faster_s -= passed; held.faster_s <= 0; held.faster_s += seconds(steering().soft_drop_ms))
                _match.soft_drop(player);
    }
}
