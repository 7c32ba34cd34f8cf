#include "ui/connect/server_row.h"
#include "core/looks.h"
#include "core/palette.h"

Button& add_server_row(Control& to, const std::string& host, const std::string& about) {
    const Color cyan = Palette->NEON_CYAN;
    const Box box{
        .fill = cyan.alpha(0.1f), .edge = cyan.alpha(0.35f), .radius = 6, .border = 1, .inner = phone_or(10, 8)};
    Look look{.normal = {.box = box},
        .hover = {.box = box},
        .pressed = {.box = box},
        .focus = {.box = Box{.edge = Color{1, 1, 1, 0.9f}, .radius = 6, .border = 2}}};
    look.hover.box->fill = look.pressed.box->fill = cyan.alpha(0.26f);
    auto& row = to.add<Button>();
    row.set_look(look);
    auto& lines = row.add<Column>(2);
    lines.set_margin(phone_or(10, 8));
    lines.add<Label>(host, Ink{.size = phone_or(20, 16), .color = Palette->TEXT_BRIGHT}).set_overflow(Overflow::cut);
    lines.add<Label>(about, Ink{.size = phone_or(15, 12), .color = quiet_color()}).set_overflow(Overflow::wrap);
    row.set_min_size({0, lines.min_height(400)});
    return row;
}
