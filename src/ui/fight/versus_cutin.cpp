#include "ui/fight/versus_cutin.h"
#include "core/i18n.h"
#include "game/fighters.h"
#include "ui/kit/fx_shapes.h"

VersusCutin::VersusCutin() { set_pointer(Pointer::ignore); }
void VersusCutin::call(Call call) {
    _call = std::move(call);
    _t = 0;
    wake();
}
void VersusCutin::step(float seconds) {
    if (_t >= 0) _t += seconds;
    if (_t > LASTS) _t = -1;
    if (_t < 0) rest();
    redraw();
}

void VersusCutin::draw(Canvas& canvas) {
    if (_t < 0 || canvas.size().y < 30) return;
    const Vec2 size = canvas.size();
    const float in = std::min(1.f, _t / IN), e = 1 - (1 - in) * (1 - in) * (1 - in),
                alpha = std::min(1.f, (LASTS - _t) / OUT), way = _call.right ? 1 : -1;
    const float slide = way * (1 - e) * size.x, slant = 0.1f * size.y;
    const Color color = _call.color.alpha(alpha);
    canvas.set_transform({.shift = {slide, 0}});
    const Vec2 band[] = {
        {-20, slant}, {size.x + 20, -slant * 0.2f}, {size.x + 20, size.y - slant}, {-20, size.y + 0.2f * slant}};
    canvas.polygon(
        band, std::array{Color{0.03f, 0.01f, 0.07f, 0.94f * alpha}, Color{0.03f, 0.01f, 0.07f, 0.94f * alpha},
                  _call.color.darker(0.62f).alpha(0.95f * alpha), _call.color.darker(0.62f).alpha(0.95f * alpha)});
    for (int i = 0; i < 7; ++i) {   // lines of speed
        const float y = size.y * (0.16f + 0.11f * float(i)), length = size.x * (0.18f + 0.07f * float(i * 3 % 5)),
                    run = std::fmod(0.31f * float(i * 3 % 7) + 1.7f * _t, 1.4f) - 0.2f;
        const float x = _call.right ? size.x * (1 - run) : size.x * run;
        canvas.line({x, y}, {x + way * length, y}, _call.color.alpha(0.3f * alpha), 2);
    }
    canvas.line(band[0], band[1], color, 3, Edge::smooth);
    canvas.line(band[3], band[2], color, 3, Edge::smooth);

    const Vec2 cell = Fighters::cell();
    const bool narrow = size.x < 360;   // a narrow band has room for the words alone
    const float height = 0.98f * size.y, from = 0.16f * cell.y, part = 0.56f * cell.y,
                width = narrow ? 0 : height * 0.72f * cell.x / part, x = _call.right ? size.x - width : 0;
    if (const Picture sheet = narrow ? Picture() : load_soon(Fighters::sheet(_call.skin, "ready"))) {
        const Transform before =
            canvas.set_transform({.shift = {slide, 0}, .scale = {way * -1, 1}, .pivot = {x + width / 2, 0}});
        canvas.picture(sheet.part({0.14f * cell.x, from, 0.72f * cell.x, part}), {x, size.y - height, width, height},
            Color().alpha(alpha));
        canvas.set_transform(before);
    }
    const float room = size.x - width - 22;
    _draw_words(canvas, {_call.right ? 14 : width + 8, 0, room, size.y});
}

void VersusCutin::_draw_words(Canvas& canvas, Rect room) const {
    const float alpha = std::min(1.f, (LASTS - _t) / OUT);
    const Font font = I18n->display_font(), small = I18n->title_font(600);
    const float text = std::clamp(0.115f * room.h, 12.f, 16.f);
    const std::vector<std::string> lines =
        _call.text.empty() ? std::vector<std::string>() : small.wrap(_call.text, text, room.w);
    const float wanted = std::min(44.f, 0.7f * room.h - 1.25f * text * float(lines.size())),
                width = font.width(_call.name, wanted),
                big = std::floor(std::min(wanted, wanted * (room.w - 8) / std::max(1.f, width)));
    const Align align = _call.right ? Align::end : Align::start;
    float y = room.y + (room.h - big - float(lines.size()) * 1.25f * text) / 2 + 0.8f * big;
    canvas.text({room.x, y}, _call.name,
        {.size = big,
            .color = Color().alpha(alpha),
            .font = font,
            .outline = 6,
            .outline_color = _call.color.darker(0.5f).alpha(0.9f * alpha)},
        align, room.w);
    y += 0.25f * big;
    for (const std::string& line : lines)
        canvas.text({room.x, y += 1.25f * text}, line, {.size = text, .color = Color().alpha(alpha), .font = small},
            align, room.w);
}
