#include "ui/shell/idle_sweep.h"
#include "base/clock.h"
#include "core/effects.h"
#include "core/palette.h"
#include "ui/frame/input_router.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/kit.h"
#include "ui/shell/shell.h"

static constexpr int AFTER_MS = 6000, EVERY_MS = 11000;
static constexpr float SPEED = 950, LEAN = 0.9f;   // SPEED: units per second

IdleSweep::IdleSweep(Shell& shell) : _shell(shell) {
    every_ms(this, 1000, [this] { _tick(); });
}
void IdleSweep::_tick() {
    if (!_shell.shows("home") || effects().ambience == 0) return;
    if (const Vec2 at = scene.root().pointer_at(); std::exchange(_pointer, at) != at) _pointed_ms = now_ms();
    const int64_t quiet_ms = now_ms() - std::max(_pointed_ms, _shell.main.input_router->last_input_ms);
    if (quiet_ms >= AFTER_MS && now_ms() - _last.start_ms >= EVERY_MS) _sweep();
}

std::vector<Card*> IdleSweep::_cards() const {
    std::vector<Card*> cards;
    _shell.panel()->walk([&cards](Control& control) {
        if (auto* const card = dynamic_cast<Card*>(&control); card && card->visible()) cards.push_back(card);
        return control.visible();
    });
    return cards;
}
void IdleSweep::_sweep() {
    if (_cards().empty()) return;
    float from = 1e9f, to = -1e9f;   // measured along x + LEAN * y
    for (const Card* card : _cards()) {
        const Rect r = card->rect_in(scene.root());
        from = std::min(from, r.x + LEAN * r.y);
        to = std::max(to, r.right() + LEAN * r.bottom());
    }
    const float width = std::clamp(0.2f * (to - from), 120.f, 320.f);
    _last = {.start_ms = now_ms(),
        .from = from - width,
        .to = to + width,
        .seconds = std::clamp((to - from + 2 * width) / SPEED, 1.4f, 3.2f),
        .width = width,
        .lean = LEAN,
        .color = Palette->TEXT_BRIGHT.mix(Palette->NEON_CYAN, 0.25f).alpha(0.42f)};
    rejoin();
}
void IdleSweep::rejoin() {
    if (float(now_ms() - _last.start_ms) > _last.seconds * 1000) return;
    for (Card* card : _cards()) light_across(*card).sweep_global(_last);
}
