// Skins: what a control leaves out comes from those around it, at last from the plain dark look below.
#include "platform/controls/control_data.h"

namespace {
constexpr Color TEXT{0.96f, 0.96f, 1}, DIM{0.66f, 0.6f, 0.86f}, CYAN{0.18f, 0.95f, 1}, PANEL{0.094f, 0.055f, 0.18f},
    GROUND{0.043f, 0.024f, 0.094f};

Box framed(Color fill, Color edge, float width = 1, Sides inner = {12, 7, 12, 7}) {
    Box box;
    box.fill = fill;
    box.edge = edge;
    box.radius = 8;
    box.border = width;
    box.inner = inner;
    return box;
}
Look button_look() {
    const Color lit = PANEL.mix(CYAN, 0.12f), down = PANEL.mix(CYAN, 0.26f);
    Look look;
    look.normal = {framed(PANEL.alpha(0.9f), DIM.alpha(0.45f)), TEXT};
    look.hover = {framed(lit, CYAN), {}};
    look.pressed = {framed(down, CYAN), {}};
    look.disabled = {framed(PANEL.alpha(0.5f), DIM.alpha(0.25f)), DIM.alpha(0.7f)};
    look.focus = {framed(CLEAR, CYAN, 2), {}};
    return look;
}
Look field_look() {
    const Sides inner{10, 7, 10, 7};
    Look look;
    look.normal = {framed(GROUND.alpha(0.92f), CYAN.alpha(0.45f), 1, inner), TEXT};
    look.disabled = {framed(GROUND.alpha(0.5f), DIM.alpha(0.25f), 1, inner), DIM.alpha(0.7f)};
    look.focus = {framed(CLEAR, CYAN, 2, inner), {}};
    look.focus.box->glow = CYAN.alpha(0.35f);
    look.focus.box->glow_size = 6;
    return look;
}
Look menu_look() {   // the list itself is `normal`, its rows the others
    const Box row = framed(CLEAR, CLEAR, 0, {10, 6, 10, 6});
    Look look;
    look.normal = {framed(PANEL, DIM.alpha(0.6f), 1, 4), TEXT};
    look.hover = {row, {}};
    look.hover.box->fill = CYAN.alpha(0.18f);
    look.hover.box->radius = 5;
    look.pressed = look.hover;
    look.disabled = {row, DIM.alpha(0.6f)};
    look.focus = look.hover;
    return look;
}
Look check_look() {
    Look look;
    look.normal = {framed(GROUND.alpha(0.9f), DIM.alpha(0.7f), 1, 0), TEXT};
    look.normal.box->radius = 11;
    look.hover = look.normal;
    look.hover.box->edge = CYAN;
    look.pressed = {look.normal.box, CYAN};   // a check box that is on
    look.pressed.box->fill = CYAN.alpha(0.25f);
    look.pressed.box->edge = CYAN;
    look.disabled = {look.normal.box, DIM.alpha(0.6f)};
    look.disabled.box->edge = DIM.alpha(0.3f);
    look.focus.box = look.normal.box;
    look.focus.box->fill = CLEAR;
    look.focus.box->edge = CYAN;
    look.focus.box->border = 2;
    return look;
}
Box bar(Color fill, float radius) {
    Box box;
    box.fill = fill;
    box.radius = radius;
    return box;
}
const Skin& plain_skin() {
    static const Skin skin = [] {
        Skin s;
        s.ink = {.size = 14, .color = TEXT};
        s.button = s.choice = button_look();
        s.field = field_look();
        s.menu = menu_look();
        s.check = check_look();
        s.slider = {bar(DIM.alpha(0.35f), 3), bar(CYAN, 3), bar(CYAN, 9)};
        s.progress = {bar(DIM.alpha(0.25f), 4), bar(CYAN, 4), {}};
        s.scroll_bar = {bar(CYAN.alpha(0.1f), 5), {}, bar(CYAN.alpha(0.8f), 5)};
        return s;
    }();
    return skin;
}

Ink filled_up(Ink ink, const Ink& from) {
    if (ink.size <= 0) ink.size = from.size;
    if (!ink.color) ink.color = from.color;
    if (!ink.font) ink.font = from.font;
    return ink;
}
Skin filled_up(Skin skin, const Skin& from) {
    skin.ink = filled_up(skin.ink, from.ink);
    if (!skin.small_text_bump) skin.small_text_bump = from.small_text_bump;
    for (auto look : {&Skin::button, &Skin::field, &Skin::choice, &Skin::menu, &Skin::check})
        if (!(skin.*look)) skin.*look = from.*look;
    for (auto look : {&Skin::slider, &Skin::progress, &Skin::scroll_bar})
        if (!(skin.*look)) skin.*look = from.*look;
    return skin;
}
}

const Skin& Control::skin() const {
    const Control* at = this;
    while (at && !at->_data->skin) at = at->parent();
    if (!at) return plain_skin();
    ControlData& d = *at->_data;
    if (!d.whole_skin)
        d.whole_skin = std::make_unique<Skin>(filled_up(*d.skin, at->parent() ? at->parent()->skin() : plain_skin()));
    return *d.whole_skin;
}
void Control::set_skin(const Skin& skin) {
    if (_data->skin && *_data->skin == skin) return;
    _data->skin = std::make_unique<Skin>(skin);
    _restyle(*this);
}
void Control::_restyle(Control& tree) {
    ControlData& d = *tree._data;
    d.whole_skin.reset();
    for (auto& child : d.children) _restyle(*child);
    d.forget_sizes();
    tree.restyled();
    tree.queue_layout();
    tree.redraw();
}

Ink whole_ink(const Control& control, const Ink& ink) {
    const Skin& skin = control.skin();
    Ink whole = filled_up(ink, skin.ink);
    if (!whole.font) whole.font = default_font;
    if (whole.size <= 13) whole.size += skin.small_text_bump;
    return whole;
}
const Look& look_of(const Control& control, std::optional<Look> Skin::* kind) { return *(control.skin().*kind); }
const BarLook& bar_of(const Control& control, std::optional<BarLook> Skin::* kind) { return *(control.skin().*kind); }
const Box* box_of(const Look& look, const Look::State& state) {
    return state.box ? &*state.box : look.normal.box ? &*look.normal.box : nullptr;
}
Sides inner_of(const Look& look, const Look::State& state) {
    const Box* box = box_of(look, state);
    return box ? box->inner : Sides();
}
