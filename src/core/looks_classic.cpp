// Buttons are stretched pictures with a rim, everything else has thin borders and dark letters.
#include "core/looks_classic.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include <algorithm>

static constexpr Color INK{0.05f, 0.05f, 0.08f}, FRAME_GREY{0.5f, 0.55f, 0.62f}, BLUE{0, 0.24f, 0.45f},
    GOLD{1, 0.72f, 0}, SELECTION{0.2f, 0.42f, 0.86f};
static constexpr Color WHITE{1, 1, 1};

static float outside(Vec2 p, Vec2 size, float radius) {   // distance from a rounded rectangle; negative inside
    const Vec2 q{
        std::abs(p.x - size.x / 2) - (size.x / 2 - radius), std::abs(p.y - size.y / 2) - (size.y / 2 - radius)};
    return Vec2{std::max(q.x, 0.f), std::max(q.y, 0.f)}.length() + std::min(std::max(q.x, q.y), 0.f) - radius;
}
static Box button_box(Color top, Color bottom, Color rim) {
    constexpr int W = 48, H = 56;
    Pixels pixels(W, H);
    for (int y = 0; y < H; ++y)
        for (int x = 0; x < W; ++x) {
            const float d = outside({float(x) + 0.5f, float(y) + 0.5f}, {W, H}, 5);
            if (d <= 0.6f)
                pixels.set(x, y,
                    (d > -1.4f ? rim : top.mix(bottom, float(y) / (H - 1))).alpha(std::clamp(0.6f - d, 0.f, 1.f)));
        }
    return {.picture = Picture(pixels), .unstretched = 8};
}
Look classic_button_look() {
    static const Box rest = button_box(WHITE, {0.83f, 0.83f, 0.76f}, BLUE),
                     hover = button_box({1, 1, 0.97f}, {0.97f, 0.89f, 0.62f}, GOLD),
                     pressed = button_box({0.8f, 0.8f, 0.74f}, {0.9f, 0.9f, 0.85f}, BLUE),
                     off = button_box({0.92f, 0.91f, 0.87f}, {0.85f, 0.84f, 0.8f}, {0.62f, 0.62f, 0.58f});
    const auto inner = [](Box box) {
        box.inner = phone_or(16, 9);
        return box;
    };
    return {.normal = {inner(rest), INK},
        .hover = {inner(hover), INK},
        .pressed = {inner(pressed), INK},
        .disabled = {inner(off), Color{0.55f, 0.55f, 0.52f}},
        .focus = {Box{.edge = GOLD, .radius = 4, .border = 2}, INK},
        .ink = {.size = phone_or(20, 17)}};
}

Look classic_small_button_look(bool strong) {
    Look look = classic_button_look();
    for (auto* state : {&look.normal, &look.hover, &look.pressed, &look.disabled}) state->box->inner = {10, 5, 10, 5};
    look.ink = {.size = 12, .font = I18n ? I18n->title_font(strong ? 700 : 600) : Font()};
    return look;
}

Box classic_panel_box() {
    return {
        .fill = Palette->BG_PANEL, .edge = {0.66f, 0.65f, 0.58f}, .radius = 4, .border = 1, .inner = phone_or(14, 12)};
}
Box classic_window_box() { return {.fill = Palette->BG_PANEL, .edge = BLUE, .radius = 7, .border = 1}; }
Box title_bar_box() {
    static const Picture gradient = [] {
        Pixels pixels(256, 8);
        for (int y = 0; y < 8; ++y)
            for (int x = 0; x < 256; ++x)
                pixels.set(x, y, Color{0.04f, 0.14f, 0.42f}.mix({0.22f, 0.55f, 0.95f}, float(x) / 255));
        return Picture(pixels);
    }();
    return {.inner = {10, 6, 6, 6}, .picture = gradient};
}

void add_classic_looks(Skin& skin) {
    const Box field{.fill = WHITE, .edge = FRAME_GREY, .radius = 2, .border = 1, .inner = 8};
    Box typing = field, field_off = field;
    typing.edge = BLUE;
    field_off.fill = {0.92f, 0.91f, 0.87f};
    skin.field =
        Look{.normal = {field, INK}, .disabled = {field_off, Color{0.4f, 0.4f, 0.43f}}, .focus = {typing, INK}};

    const Box choice{.fill = {0.96f, 0.95f, 0.9f}, .edge = BLUE, .radius = 3, .border = 1, .inner = 8};
    Box lit = choice, open = choice;
    lit.fill = {1, 0.99f, 0.91f};
    lit.edge = GOLD;
    open.fill = {0.86f, 0.85f, 0.79f};
    skin.choice = Look{.normal = {choice, INK},
        .hover = {lit, INK},
        .pressed = {open, INK},
        .disabled = {field_off, Color{0.4f, 0.4f, 0.43f}},
        .focus = {Box{.edge = GOLD, .radius = 3, .border = 2}, INK}};

    const Box list{.fill = WHITE, .edge = BLUE, .radius = 2, .border = 1, .inner = 4},
        row{.fill = SELECTION, .inner = {8, 5, 8, 5}};
    skin.menu = Look{.normal = {list, INK},
        .hover = {row, WHITE},
        .pressed = {row, WHITE},
        .disabled = {Box{.inner = row.inner}, Color{0.4f, 0.4f, 0.42f}},
        .focus = {row, WHITE}};

    const Box off{.fill = WHITE, .edge = FRAME_GREY, .radius = 3, .border = 1};
    Box on = off;
    on.fill = on.edge = BLUE;
    skin.check = Look{.normal = {off, FRAME_GREY},
        .pressed = {on, WHITE},
        .disabled = {field_off, FRAME_GREY.alpha(0.5f)},
        .focus = {Box{.edge = GOLD, .radius = 3, .border = 2}, {}}};
    skin.slider = BarLook{{.fill = {0.6f, 0.6f, 0.62f}, .radius = 3}, {.fill = BLUE, .radius = 3},
        {.fill = {0.93f, 0.92f, 0.88f}, .edge = BLUE, .radius = 9, .border = 1}};
}
