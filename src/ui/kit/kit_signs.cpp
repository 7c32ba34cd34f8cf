#include "ui/kit/kit.h"
#include <cstdlib>

// Shapes on a grid of 100 x 100. l: a line through points, p: a filled polygon, r: a frame, o: a ring, d: a disc, b: a
// filled box, a: an arc, as of sound waves.
struct Sign {
    std::string_view kind;
    const char* shapes;
};
static constexpr Sign SIGNS[] = {
    {"info", "o 50 50 34 d 50 36 5 l 50 49 50 65"},
    // Pages of the shell
    {"home", "l 12 48 50 14 88 48 l 24 44 24 86 76 86 76 44"},
    {"play", "r 14 14 30 30 r 56 14 30 30 r 14 56 30 30 r 56 56 30 30"},
    {"rooms", "l 12 22 88 22 l 12 50 88 50 l 12 78 88 78 d 28 22 9 d 50 50 9 d 72 78 9"},
    {"fighter", "r 26 20 52 40 l 26 34 14 42 26 54 r 34 60 36 24"},
    {"lobby", "r 12 16 76 50 l 30 66 24 88 48 66 l 28 34 72 34 l 28 48 56 48"},
    {"player", "r 10 22 80 56 o 33 42 9 l 20 66 26 58 40 58 46 66 l 60 42 78 42 l 60 58 78 58"},
    {"solo", "o 50 50 36 l 42 34 66 50 42 66 42 34"},
    {"settings", "o 50 50 17 l 78 50 92 50 l 64 74 71 86 l 36 74 29 86 l 22 50 8 50 l 36 26 29 14 l 64 26 71 14"},
    // Groups of settings
    {"display", "r 20 22 60 42 l 50 64 50 74 l 36 76 64 76"},
    {"effects", "l 50 20 50 80 l 20 50 80 50 d 74 26 5 d 26 74 4"},
    {"gameplay", "r 33 22 34 17 r 33 39 17 17 l 18 76 82 76"},
    {"chat", "r 16 24 68 40 l 34 64 30 80 48 64"},
    {"online", "o 50 50 32 l 18 50 82 50 l 50 18 50 82"},
    {"av", "b 18 40 12 20 p 30 34 46 24 46 76 30 66 a 50 50 16 a 50 50 28"},
    {"game", "r 14 36 72 30 l 26 50 40 50 l 33 42 33 58 d 64 46 5 d 73 54 5"},
    {"theme", "o 50 50 36 d 50 50 18"},
    {"spark", "l 50 12 50 88 l 12 50 88 50 l 32 32 68 68 l 68 32 32 68"},
    {"piece", "r 14 20 24 24 r 38 20 24 24 r 62 20 24 24 r 38 44 24 24 l 14 86 86 86"},
    {"pad", "r 8 28 84 44 l 20 50 40 50 l 30 40 30 60 d 64 56 6 d 78 44 6"},
    {"globe", "o 50 50 36 l 14 50 86 50 l 50 14 36 32 34 50 36 68 50 86 64 68 66 50 64 32 50 14"},
    // On buttons
    {"arrow_down", "p 22 32 78 32 50 70"},
    {"arrow_up", "p 22 68 78 68 50 30"},
    {"grid", "r 18 18 28 28 r 54 18 28 28 r 18 54 28 28 r 54 54 28 28"},
    {"carousel", "r 38 22 24 56 r 16 33 12 34 r 72 33 12 34"},
    {"eye", "l 8 50 24 34 50 26 76 34 92 50 76 66 50 74 24 66 8 50 d 50 50 12"},
    {"repeat",
        "l 16 42 26 24 50 16 72 24 84 40 l 84 18 84 40 62 40 l 84 58 74 76 50 84 28 76 16 60 l 16 82 16 60 38 60"},
    {"search", "o 42 42 26 l 62 62 86 86"},
    {"mail", "r 8 20 84 60 l 12 26 50 56 88 26"},
    {"pin", "l 10 90 45 55 d 56 44 14 d 66 34 18"},
    {"send", "l 14 18 88 50 14 82 32 50 14 18 l 32 50 70 50"},
    {"pause", "b 26 18 16 64 b 58 18 16 64"},
    {"resume", "p 28 16 82 50 28 84"},
    {"rewind", "p 52 20 52 80 12 50 p 90 20 90 80 50 50"},
    {"forward", "p 10 20 50 50 10 80 p 48 20 88 50 48 80"},
    {"discard", "l 14 28 86 28 l 38 28 38 14 62 14 62 28 l 24 28 30 88 70 88 76 28 l 43 42 44 74 l 57 42 56 74"},
    {"menu", "r 8 16 84 68 b 8 16 28 68"},
};

void draw_sign(Canvas& c, Rect r, std::string_view kind, Color color) {
    const Sign* sign = std::find_if(std::begin(SIGNS), std::end(SIGNS), [&](const Sign& s) { return s.kind == kind; });
    if (sign == std::end(SIGNS)) sign = SIGNS;
    const float side = std::min(r.w, r.h), pen = std::max(2.f, 0.06f * side);
    if (side <= 0) return;
    if (!kind.starts_with("arrow")) r = {r.center() - Vec2{side / 2, side / 2}, {side, side}};
    const char* at = sign->shapes;
    while (*at) {
        const char shape = *at++;
        std::vector<float> n;
        while (*at == ' ' && at[1] >= '0' && at[1] <= '9') {
            char* end = nullptr;
            n.push_back(float(std::strtol(at, &end, 10)));
            at = end;
        }
        if (*at == ' ') ++at;
        std::vector<Vec2> points;
        for (size_t i = 0; i + 1 < n.size(); i += 2)
            points.push_back({r.x + 0.01f * n[i] * r.w, r.y + 0.01f * n[i + 1] * r.h});
        const auto length = [&](size_t i) { return 0.01f * n[i] * side; };
        switch (shape) {
            case 'l': c.line(points, color, pen, Edge::smooth); break;
            case 'p': c.polygon(points, color, Edge::smooth); break;
            case 'r':
                c.box(Rect{points[0], {length(2), length(3)}}.grown(pen / 2),
                    {.edge = color, .radius = pen, .border = pen});
                break;
            case 'b': c.fill({points[0], {length(2), length(3)}}, color); break;
            case 'd': c.disc(points[0], length(2), color); break;
            case 'o': c.line(arc(points[0], length(2), 0, TAU), color, pen, Edge::smooth); break;
            case 'a': c.line(arc(points[0], length(2), -0.7f, 0.7f), color, pen, Edge::smooth); break;
        }
    }
}
void set_sign(Button& button, std::string kind, float side) {
    button.set_sign(
        [kind = std::move(kind)](Canvas& c, Rect r, Color color) { draw_sign(c, r, kind, color); }, {side, side});
}

IconGlyph::IconGlyph(std::string kind, Color color) : _kind(std::move(kind)), _color(color) {
    set_pointer(Pointer::ignore);
}
void IconGlyph::draw(Canvas& c) { draw_sign(c, {{}, size()}, _kind, _color); }
