#include "ui/kit/flourishes.h"
#include "core/effects.h"
#include "core/looks.h"
#include "core/palette.h"
#include "platform/controls/controls.h"
#include "ui/kit/layers.h"

static Control& add_layer(Control& main, int level, int ms) {
    auto& layer = main.add();
    layer.set_pointer(Pointer::ignore);
    layer.set_level(level);
    after_ms(&layer, ms, [&layer] { layer.remove(); });
    return layer;
}
static Panel& add_piece(Control& layer, const Box& box, Rect place) {
    auto& piece = layer.add<Panel>(box);
    piece.set_pointer(Pointer::ignore);
    piece.set_rect(place);
    return piece;
}

void start_transition(Control& main) {
    if (!effects().effects_enabled) return;
    auto& layer = add_layer(main, Layer::START_TRANSITION, 340);
    const Vec2 size = scene.size();
    const float half = std::ceil(size.y / 2);
    const struct {
        float from, edge, to;
        Color color;
    } halves[] = {{0, half - 3, -half, Palette->NEON_CYAN}, {size.y - half, 0, half, Palette->NEON_MAGENTA}};
    for (const auto& [from, edge, to, color] : halves) {
        auto& part = add_piece(layer, {.fill = {0.03f, 0.02f, 0.09f}}, {0, from, size.x, half});
        add_piece(part, {.fill = color.alpha(0.95f)}, {0, edge, size.x, 3});
        part.shift_to({0, to}, 320, Ease::quint_out);
    }
    add_piece(layer, {.fill = Palette->NEON_CYAN.alpha(0.35f)}, {{}, size}).fade_to(0, 180, Ease::sine);
}

void connect_sweep(Control& main) {
    if (!effects().lively() || classic_chrome()) return;
    const Vec2 size = scene.size();
    auto& bar = add_piece(
        add_layer(main, Layer::CONNECT_SWEEP, 600), {.fill = Palette->NEON_CYAN.alpha(0.35f)}, {0, -6, size.x, 5});
    bar.shift_to({0, size.y + 6}, 600, Ease::sine);
    bar.fade_to(0.2f, 600, Ease::sine);
}

void theme_wipe(Control& main) {
    if (!effects().lively() || classic_chrome()) return;
    const Vec2 size = scene.size(), band{size.x / 2, size.y * 2.4f};
    auto& bar = add_piece(add_layer(main, Layer::THEME_WIPE, 460), {.fill = Palette->NEON_CYAN.alpha(0.5f)},
        {{-1.6f * band.x, -0.7f * size.y}, band});
    bar.set_turn(TAU / 20);
    bar.shift_to({size.x + 2.6f * band.x, 0}, 450, Ease::quad);
    bar.fade_to(0, 450, Ease::quad);
}

void ripple(Control& main, const Control& around) {
    if (!effects().lively() || !around.shown()) return;
    constexpr float SIDE = 110;
    const Vec2 center = around.rect_in(main).center();
    auto& ring =
        add_piece(add_layer(main, Layer::TOASTS, 460), {.edge = Palette->NEON_MAGENTA, .radius = SIDE / 2, .border = 3},
            {center - Vec2{SIDE, SIDE} * 0.5f, {SIDE, SIDE}});
    ring.scale_to({2.4f, 2.4f}, 450, Ease::quad_out);
    ring.fade_to(0, 450);
}

void fade_in_anew(Control& control) {
    if (!effects().lively()) return;
    control.fade_to(0.12f, 0);
    control.fade_to(1, 280, Ease::quad_out);
}
void pulse(Control& control) {
    control.set_tint({1.7f, 1.7f, 1.7f});
    control.tint_to({1, 1, 1}, 500, Ease::quad_out);
}
