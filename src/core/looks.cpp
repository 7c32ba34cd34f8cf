#include "core/looks.h"
#include "core/i18n.h"
#include "core/looks_classic.h"
#include "core/palette.h"
#include "platform/system/system.h"
#include <algorithm>

static constexpr Color WHITE{1, 1, 1}, BLACK{0, 0, 0};

static float linear(float part) { return part <= 0.04045f ? part / 12.92f : std::pow((part + 0.055f) / 1.055f, 2.4f); }
static float luminance(Color c) { return 0.2126f * linear(c.r) + 0.7152f * linear(c.g) + 0.0722f * linear(c.b); }
float contrast(Color a, Color b) {
    const auto [low, high] = std::minmax({luminance(a), luminance(b)});
    return (high + 0.05f) / (low + 0.05f);
}
Color legible(Color c, Color ground, float ratio) {
    const Color to = (luminance(ground) > 0.18f ? BLACK : WHITE).alpha(c.a);
    for (int i = 0; i < 14 && contrast(c, ground) < ratio; ++i) c = c.mix(to, 0.12f);
    return c;
}

bool classic_chrome() { return Palette->chrome == "winxp"; }
static float corner(float radius) { return classic_chrome() ? std::min(radius, 3.f) : radius; }
static Color panel() { return Palette->BG_PANEL.alpha(1); }
static Color deep() { return classic_chrome() ? WHITE : Palette->BG_DEEP; }   // under fields
static Color toward(Color c, Color to, float part) { return c.mix(to.alpha(c.a), part); }
static Sides sides(float across, float down) { return {across, down, across, down}; }
static Ink strong(float size, int weight) { return {.size = size, .font = I18n ? I18n->title_font(weight) : Font()}; }
static Color text() { return Palette->TEXT_BRIGHT; }

Color quiet_color() { return toward(Palette->TEXT_DIM, text(), 0.2f); }
Color good_color() { return legible({0.36f, 1, 0.62f}, panel(), 5.5f); }
Color warn_color() { return legible({1, 0.72f, 0.2f}, panel(), 5.5f); }

float phone_or(float phone, float desktop) { return is_phone() ? phone : desktop; }
static Ink written(float size, int weight, Color c) {
    Ink ink = strong(size, weight);
    ink.color = c;
    return ink;
}
static Font display_font() { return I18n ? I18n->display_font() : Font(); }
Ink card_ink(bool first) { return written(first ? 25 : 19, 700, text()); }
Ink title_ink(float size) { return written(size, 700, text()); }
Ink dialog_ink(Color accent) { return {.size = phone_or(24, 22), .color = accent, .font = display_font()}; }
Ink section_ink() { return {.size = phone_or(21, 16), .color = Palette->NEON_CYAN, .font = display_font()}; }
Ink label_ink() { return {.size = phone_or(20, 17), .color = quiet_color()}; }
Ink strong_ink(float size) { return written(size, 600, text()); }
Ink quiet_ink(float size) { return {.size = size, .color = quiet_color()}; }
Ink small_ink(float size) { return written(size, 600, quiet_color()); }

static Color ink_on(Color block) {   // dark letters on bright blocks, light ones on dark blocks
    const Color dark = classic_chrome() ? text() : deep(), light = classic_chrome() ? WHITE : text();
    return contrast(dark, block) >= 4 || contrast(dark, block) >= contrast(light, block) ? dark : light;
}

Look block_look(Color c) {
    if (classic_chrome()) {   // a button like all others, in strong letters
        Look look = classic_button_look();
        look.ink = strong(phone_or(20, 17), 700);
        return look;
    }
    const Color lit = toward(c, WHITE, 0.15f), dark = toward(c, BLACK, 0.15f);
    const Box rest{
        .fill = c, .glow = c.alpha(0.4f), .radius = corner(10), .inner = sides(16, 10), .glow_size = 8, .cut = 3};
    Box hover = rest, pressed = rest, focus = rest, off = rest;
    hover.fill = lit;
    hover.glow = c.alpha(0.7f);
    pressed.fill = dark;
    pressed.glow_size = 3;
    pressed.inner = {16, 11, 16, 9};
    focus = hover;
    focus.edge = text();
    focus.border = 2;
    off = Box{.fill = quiet_color().alpha(0.14f),
        .edge = quiet_color().alpha(0.5f),
        .radius = corner(10),
        .border = 2,
        .inner = sides(16, 10)};
    return {.normal = {rest, ink_on(c)},
        .hover = {hover, ink_on(lit)},
        .pressed = {pressed, ink_on(dark)},
        .disabled = {off, quiet_color()},
        .focus = {focus, ink_on(lit)},
        .ink = strong(17, 700)};
}

Look glass_look(Color c, bool first) {
    if (classic_chrome()) return classic_button_look();
    Box rest{
        .fill = c.alpha(0.16f), .edge = c, .radius = 8, .border = 2, .inner = is_phone() ? sides(16, 4) : Sides(10)};
    if (first) {
        rest.glow = c.alpha(0.45f);
        rest.glow_size = 8;
    }
    Box hover = rest, pressed = rest, focus = rest, off = rest;
    hover.fill = c.alpha(0.32f);
    pressed.fill = c.alpha(0.42f);
    focus.fill = deep().alpha(0.85f);
    focus.edge = text().alpha(0.95f);
    focus.border = 4;
    off.fill = c.alpha(0.05f);
    off.edge = c.alpha(0.25f);
    off.glow_size = 0;
    return {.normal = {rest, text()},
        .hover = {hover, legible(c, panel().mix(c, 0.32f))},
        .pressed = {pressed, text()},
        .disabled = {off, quiet_color()},
        .focus = {focus, text()},
        .ink = strong(phone_or(20, 17), first ? 700 : 600)};
}

Look flat_look(Color c, float size) {
    const Box none{.radius = corner(6), .inner = sides(6, 3)};
    Box focus = none;
    focus.edge = Palette->NEON_CYAN;
    focus.border = 2;
    return {.normal = {none, c},
        .hover = {none, text()},
        .pressed = {none, text()},
        .disabled = {none, c.alpha(0.35f)},
        .focus = {focus, {}},
        .ink = strong(size, 600)};
}

Look small_look(bool leads_into_game) {
    if (classic_chrome()) return classic_small_button_look(leads_into_game);
    const Color cyan = Palette->NEON_CYAN, dim = Palette->TEXT_DIM;
    Box rest{.fill = panel().alpha(leads_into_game ? 0.9f : 0.7f),
        .edge = dim.alpha(0.45f),
        .radius = corner(8),
        .border = 1,
        .inner = sides(10, 5)};
    if (leads_into_game) rest.edge = cyan.alpha(0.6f);
    Box lit = rest, off = rest;
    lit.fill = panel().mix(cyan, 0.12f).alpha(0.9f);
    lit.edge = cyan;
    lit.glow.a *= 1.5f;
    Box focus = lit;
    focus.border = 2;
    off.edge = dim.alpha(0.25f);
    off.glow_size = 0;
    return {.normal = {rest, text()},
        .hover = {lit, text()},
        .pressed = {lit, text()},
        .disabled = {off, dim},
        .focus = {focus, text()},
        .ink = strong(12, 600)};
}

static Look choosing_look(float radius, Sides inner) {
    const Color cyan = Palette->NEON_CYAN, chosen = legible(cyan, panel());
    const Color ground = classic_chrome() ? panel().mix(WHITE, 0.45f) : panel().alpha(0.85f);
    const Box rest{
        .fill = ground, .edge = Palette->TEXT_DIM.alpha(0.35f), .radius = corner(radius), .border = 1, .inner = inner};
    Box hover = rest, on = rest, focus = rest, off = rest;
    hover.edge = cyan.alpha(0.7f);
    on.fill = panel().mix(cyan, 0.12f).alpha(0.9f);
    on.edge = cyan;
    focus.fill = CLEAR;
    focus.edge = cyan;
    focus.border = 2;
    off.edge.a = 0.2f;
    return {.normal = {rest, quiet_color()},
        .hover = {hover, text()},
        .pressed = {on, chosen},
        .disabled = {off, Palette->TEXT_DIM},
        .focus = {focus, {}},
        .ink = strong(14, 600)};
}
Look tab_look() { return choosing_look(8, sides(14, 7)); }
Look chip_look() {
    Look look = choosing_look(6, sides(10, 4));
    look.ink.size = 13;
    return look;
}

Look row_look(bool own) {
    const Color cyan = Palette->NEON_CYAN;
    const Box rest{.fill = own ? cyan.alpha(0.1f) : CLEAR, .radius = corner(5), .inner = sides(14, 6)};
    Box lit = rest, focus = rest;
    lit.fill = toward(panel(), text(), 0.06f).alpha(0.9f);
    focus = lit;
    focus.edge = cyan;
    focus.border = {4, 0, 0, 0};
    return {.normal = {rest, text()},
        .hover = {lit, text()},
        .pressed = {lit, text()},
        .disabled = {rest, Palette->TEXT_DIM},
        .focus = {focus, text()}};
}

Box panel_box(float radius) {
    if (classic_chrome()) return classic_panel_box();
    return {.fill = Palette->BG_PANEL, .edge = Palette->GRID_LINE, .radius = corner(radius), .border = 1, .inner = 12};
}
Box card_box() {
    return {.fill = Palette->BG_PANEL,
        .edge = Palette->TEXT_DIM.alpha(0.35f),
        .radius = corner(8),
        .border = 1,
        .inner = 12};
}
Box field_box() {
    return {.fill = toward(panel(), deep(), 0.8f).alpha(0.92f),
        .edge = Palette->NEON_CYAN.alpha(0.45f),
        .radius = corner(8),
        .border = 2,
        .inner = sides(12, 7)};
}
Box dialog_box(Color accent) {
    if (classic_chrome()) return classic_window_box();
    return {.fill = panel().alpha(0.97f),
        .edge = accent,
        .glow = accent.alpha(0.22f),
        .radius = corner(14),
        .border = 2,
        .inner = 24,
        .glow_size = 12};
}
Box pill_box(Color c) {
    return {.fill = panel().mix(c.alpha(1), 0.12f).alpha(0.9f),
        .edge = c.alpha(0.5f),
        .radius = corner(6),
        .border = 1,
        .inner = sides(8, 3)};
}
Color pill_ink(Color c) { return legible(c, panel().mix(c.alpha(1), 0.12f), 5); }
Box badge_box(Color c) { return {.fill = c, .radius = corner(12), .inner = sides(7, 2)}; }
Color badge_ink(Color c) { return ink_on(c); }

Skin ui_skin() {
    const Color cyan = Palette->NEON_CYAN, dim = Palette->TEXT_DIM;
    Box field = field_box(), typing = field, choice = field, lit_choice = field, off = field;
    typing.edge = cyan;
    typing.glow = cyan.alpha(0.35f);
    typing.glow_size = 6;
    choice.edge = dim.alpha(0.45f);
    choice.border = lit_choice.border = 1;
    lit_choice.edge = cyan;
    off.edge = dim.alpha(0.25f);

    const Box track_off{.fill = dim.alpha(0.18f), .edge = dim.alpha(0.6f), .radius = corner(11), .border = 1};
    Box track_on = track_off, track_focus = track_off;
    track_on.fill = cyan.alpha(0.55f);
    track_on.edge = cyan;
    track_focus.fill = CLEAR;
    track_focus.edge = text();
    track_focus.border = 2;

    const Box item{.radius = corner(5), .inner = sides(12, 6)};
    Box lit_item = item;
    lit_item.fill = panel().mix(cyan, 0.16f);
    Box list{.fill = panel().alpha(1),
        .edge = cyan.alpha(0.6f),
        .glow = BLACK.alpha(classic_chrome() ? 0.2f : 0.4f),
        .radius = corner(8),
        .border = 1,
        .inner = 4,
        .glow_size = 8};

    Skin skin;
    skin.ink = {.size = 14, .color = text()};
    if (I18n) skin.ink.font = I18n->ui_font();
    skin.button = small_look();
    skin.button->ink.size = 14;
    skin.field =
        Look{.normal = {field, text()}, .hover = {}, .pressed = {}, .disabled = {off, dim}, .focus = {typing, text()}};
    skin.choice = Look{.normal = {choice, text()},
        .hover = {lit_choice, text()},
        .pressed = {lit_choice, text()},
        .disabled = {off, dim},
        .focus = {typing, text()}};
    skin.menu = Look{.normal = {list, text()},
        .hover = {lit_item, text()},
        .pressed = {lit_item, legible(cyan, panel())},
        .disabled = {item, dim},
        .focus = {}};
    skin.check = Look{.normal = {track_off, dim.alpha(0.8f)},
        .hover = {},
        .pressed = {track_on, text()},
        .disabled = {track_off, dim.alpha(0.4f)},
        .focus = {track_focus, {}}};
    const float round = corner(9);
    skin.slider = BarLook{{.fill = cyan.alpha(0.2f), .radius = corner(3)}, {.fill = cyan, .radius = corner(3)},
        {.fill = cyan, .radius = round}};
    skin.progress = BarLook{{.fill = cyan.alpha(0.16f), .radius = corner(4)},
        {.fill = cyan, .glow = cyan.alpha(0.4f), .radius = corner(4), .glow_size = 4}, {}};
    skin.scroll_bar =
        BarLook{{.fill = cyan.alpha(0.08f), .radius = corner(9)}, {}, {.fill = cyan, .radius = corner(9)}};
    if (classic_chrome()) add_classic_looks(skin);
    return skin;
}
Skin dialog_skin() {
    Skin skin = ui_skin();
    skin.ink.size = phone_or(19, 17);
    return skin;
}
