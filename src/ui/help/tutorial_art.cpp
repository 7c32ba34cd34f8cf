#include "ui/help/tutorial_art.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "game/pieces.h"
#include "ui/field/cell_painter.h"
#include "ui/field/special_icons.h"

static constexpr int GARBAGE = 40;   // drawn in grey

TutorialArt::TutorialArt(std::string kind, int code) : _kind(std::move(kind)), _code(code) {
    set_pointer(Pointer::ignore);
}

void TutorialArt::draw(Canvas& c) {
    static const std::map<std::string_view, void (TutorialArt::*)(Canvas&) const> KINDS = {
        {"controls", &TutorialArt::_draw_controls}, {"lineclear", &TutorialArt::_draw_lineclear},
        {"garbage", &TutorialArt::_draw_garbage}, {"collect", &TutorialArt::_draw_collect},
        {"targets", &TutorialArt::_draw_targets}, {"move", &TutorialArt::_draw_move},
        {"rotate", &TutorialArt::_draw_rotate}, {"drop", &TutorialArt::_draw_drop}, {"hold", &TutorialArt::_draw_hold},
        {"online_host", &TutorialArt::_draw_online_host}};
    if (_kind == "glyph") {
        const float side = std::min(size().x, size().y);
        SpecialIcons::draw_icon(c, Rect((size() - Vec2{side, side}) * 0.5f, {side, side}).grown(-0.12f * side), _code,
            Palette->block_color(_code));
    } else if (const auto kind = KINDS.find(_kind); kind != KINDS.end()) (this->*kind->second)(c);
}

// ---- Parts

Rect TutorialArt::_part(float x, float y, float w, float h) const {
    return {x * size().x, y * size().y, w * size().x, h * size().y};
}

void TutorialArt::_arrow(Canvas& c, Vec2 from, Vec2 to, Color color, float width, float head) const {
    c.line(from, to, color, width, Edge::smooth);
    const Vec2 way = to - from;
    if (way.length() <= 0) return;
    const Vec2 along = way * (head / way.length()), aside{-0.6f * along.y, 0.6f * along.x};
    const Vec2 tip[] = {to - along + aside, to, to - along - aside};
    c.line(tip, color, width, Edge::smooth);
}
void TutorialArt::_label(
    Canvas& c, Vec2 at, const char* text, Color color, float size, Align align, float width) const {
    const std::string words = tr(text);
    const Font font = I18n->title_font(600);
    const float room = this->size().x, letters = size * std::clamp(room / 900, 1.f, 1.2f);
    // Words stay within the picture
    if (align == Align::start) at.x = std::min(at.x, room - font.width(words, letters));
    c.text(at, words, {.size = letters, .color = color, .font = font}, align, width);
}
void TutorialArt::_box(Canvas& c, Rect at, Color color, float fill, float width) const {
    c.box(at, {.fill = color.alpha(fill), .edge = color, .radius = 4, .border = width});
}
Rect TutorialArt::_mini_field(Canvas& c, Rect room, int columns, int rows, const Rows& cells, Color edge) const {
    const float cell = std::min(room.w / float(columns), room.h / float(rows));
    const Vec2 field = Vec2{float(columns), float(rows)} * cell;
    const Rect at{room.center() - field * 0.5f, field};
    _box(c, at, edge, 0.12f);
    for (size_t row = 0; row < cells.size(); ++row)
        for (size_t col = 0; col < std::min(cells[row].size(), size_t(columns)); ++col)
            _block(c, {at.x + float(col) * cell, at.y + float(row) * cell, cell, cell}, cells[row][col]);
    return at;
}
void TutorialArt::_block(Canvas& c, Rect cell, int value) const {
    const Rect at{cell.x, cell.y, cell.w - 1.5f, cell.h - 1.5f};
    if (value == GARBAGE) CellPainter().plain(c, at, {0.5f, 0.5f, 0.56f});
    else if (value >= 6) {
        c.fill(at, {0.1f, 0.07f, 0.18f, 0.9f});
        SpecialIcons::draw_icon(c, at.grown(-1.5f), value, Palette->NEON_CYAN);
    } else if (value > 0) CellPainter().plain(c, at, Palette->block_color(value));
}
void TutorialArt::_piece(Canvas& c, Vec2 at, float cell, int type, int rot, bool ghost) const {
    for (const auto& [x, y, v] : Pieces::cells(type, rot)) {
        const Rect place{at.x + float(x) * cell, at.y + float(y) * cell, cell, cell};
        ghost ? c.outline(place.grown(-1.5f), Palette->block_color(v), 1.5f) : _block(c, place, v);
    }
}

// ---- The pictures

void TutorialArt::_draw_controls(Canvas& c) const {
    const bool narrow = size().x < 560;   // then the opponent is below
    const Rect field = narrow ? _part(0.04f, 0.03f, 0.92f, 0.58f) : _part(0.06f, 0.12f, 0.42f, 0.76f);
    const Rect rival = narrow ? _part(0.3f, 0.73f, 0.4f, 0.16f) : _part(0.62f, 0.2f, 0.28f, 0.5f);
    const float radius = std::clamp(0.13f * field.h, 9.f, 22.f), low = field.bottom() - 14;
    const Vec2 middle{field.center().x, std::min(field.y + 0.58f * field.h, low - 30 - radius)};
    _box(c, field, Palette->NEON_CYAN, 0.06f);
    c.line(arc(middle, radius, -2.2f, 1.6f), Palette->NEON_YELLOW, 3, Edge::smooth);
    _label(c, {middle.x, middle.y - radius - 8}, "tap = rotate", Palette->NEON_YELLOW, 16, Align::center);
    _arrow(c, {middle.x, low}, {field.x + 24, low}, Palette->TEXT_BRIGHT);
    _arrow(c, {middle.x, low}, {field.right() - 24, low}, Palette->TEXT_BRIGHT);
    _label(c, {middle.x, low - 10}, "drag ←→ move", Palette->TEXT_BRIGHT, 15, Align::center);

    const float left = field.x + 20, right = field.right() - 20, from = field.y + 0.07f * field.h,
                to = field.y + 0.5f * field.h;
    _arrow(c, {left, from}, {left, to}, Palette->NEON_ORANGE);
    _label(c, {left + 14, from + 12}, "drag ↓ soft", Palette->NEON_ORANGE, 14);
    _label(c, {left + 14, from + 30}, "flick ↓ hard", Palette->NEON_ORANGE, 14);
    _arrow(c, {right, to}, {right, from}, Palette->NEON_MAGENTA);
    _label(c, {right - 14, from + 12}, "flick ↑ = use", Palette->NEON_MAGENTA, 14, Align::end);
    _label(c, {right - 14, from + 30}, "special on SELF", Palette->NEON_MAGENTA, 14, Align::end);

    _label(c, {rival.x, rival.y - 8}, "OPPONENT", Palette->NEON_PINK, 14);
    _box(c, rival, Palette->NEON_PINK, 0.06f);
    c.disc(rival.center(), 7, Palette->NEON_PINK);
    _label(
        c, {rival.center().x, rival.bottom() + 22}, "tap field = attack them", Palette->NEON_PINK, 15, Align::center);
}

void TutorialArt::_draw_move(Canvas& c) const {
    const Rect field = _mini_field(c, _part(0.1f, 0.15f, 0.8f, 0.7f), 12, 4, {}, Palette->NEON_CYAN);
    const float cell = field.w / 12, y = field.center().y;
    _piece(c, {field.x + 4 * cell, field.y + cell - cell * Pieces::cells(Pieces::SQUARE, 0)[0].y}, cell, Pieces::SQUARE,
        0);
    _arrow(c, {field.x + 4.6f * cell, y}, {field.x + 8, y}, Palette->NEON_YELLOW, 3, 14);
    _arrow(c, {field.right() - 4.6f * cell, y}, {field.right() - 8, y}, Palette->NEON_YELLOW, 3, 14);
}
void TutorialArt::_draw_rotate(Canvas& c) const {
    const float step = 0.24f * size().x, cell = std::min(0.13f * size().x / 3, 0.2f * size().y), y = 0.5f * size().y;
    for (int rot = 0; rot < 4; ++rot) {
        const Vec2 middle{0.14f * size().x + step * float(rot), y};
        _piece(c, middle - Vec2{2.5f * cell, 1.5f * cell}, cell, Pieces::T_PIECE, rot);
        if (rot < 3)
            _arrow(c, {middle.x + 0.5f * step - 14, y}, {middle.x + 0.5f * step + 14, y}, Palette->NEON_YELLOW, 3, 12);
    }
}
void TutorialArt::_draw_drop(Canvas& c) const {
    const Rect field = _mini_field(c, _part(0.1f, 0.04f, 0.8f, 0.92f), 12, 8,
        {{}, {}, {}, {}, {}, {}, {1, 1, 0, 0, 0, 0, 0, 0, 0, 0, 4, 0}, {1, 1, 5, 5, 0, 0, 0, 0, 3, 3, 4, 4}},
        Palette->NEON_CYAN);
    const float cell = field.w / 12;
    _piece(c, field.at() + Vec2{4 * cell, 0}, cell, Pieces::T_PIECE, 0);
    _piece(c, field.at() + Vec2{4 * cell, 6 * cell}, cell, Pieces::T_PIECE, 0, true);
    _arrow(c, field.at() + Vec2{6.5f * cell, 2.4f * cell}, field.at() + Vec2{6.5f * cell, 5.7f * cell},
        Palette->NEON_YELLOW, 3, 14);
}
void TutorialArt::_draw_hold(Canvas& c) const {
    const Rect field = _mini_field(c, _part(0.08f, 0.12f, 0.4f, 0.76f), 8, 6,
        {{}, {}, {}, {}, {3, 3, 3, 0, 0, 2, 2, 0}, {3, 4, 4, 4, 0, 2, 2, 1}}, Palette->NEON_CYAN);
    const float cell = field.w / 8;
    const Rect box{0.66f * size().x, field.y + 0.5f * cell, 5 * cell, 3 * cell};
    _label(c, {box.x, box.y - 6}, "HOLD", Palette->NEON_YELLOW, 14);
    _box(c, box, Palette->NEON_YELLOW, 0.08f);
    const Cells& stick = Pieces::cells(Pieces::STICK, 0);
    const Vec2 off{-float(stick[0].x), -float(stick[0].y)};
    _piece(c, box.at() + (off + Vec2{0.5f, 1}) * cell, cell, Pieces::STICK, 0);
    _piece(c, field.at() + (off + Vec2{2, 1}) * cell, cell, Pieces::STICK, 0, true);
    _arrow(
        c, {field.right() + 10, box.center().y - 8}, {box.x - 10, box.center().y - 8}, Palette->NEON_YELLOW, 2.5f, 11);
    _arrow(c, {box.x - 10, box.center().y + 10}, {field.right() + 10, box.center().y + 10}, Palette->NEON_YELLOW, 2.5f,
        11);
}

void TutorialArt::_draw_lineclear(Canvas& c) const {
    const std::vector<int> partial{0, 2, 0, 4, 0, 1};
    const Rect before =
        _mini_field(c, _part(0.08f, 0.16f, 0.34f, 0.76f), 6, 6, {{}, {}, {}, {}, partial, {3, 3, 3, 3, 3, 3}});
    const Rect after = _mini_field(c, _part(0.58f, 0.16f, 0.34f, 0.76f), 6, 6, {{}, {}, {}, {}, {}, partial});
    _label(c, {before.x, before.y - 8}, "full row", Palette->NEON_YELLOW, 15);
    _label(c, {after.x, after.y - 8}, "cleared!", Palette->NEON_CYAN, 15);
    const float y = 0.49f * size().y;
    _arrow(c, {before.right() + 12, y}, {after.x - 12, y}, Palette->NEON_CYAN, 3, 14);
}

void TutorialArt::_draw_garbage(Canvas& c) const {
    const Rect you = _mini_field(c, _part(0.06f, 0.22f, 0.22f, 0.6f), 6, 6,
        {{}, {}, {3, 3, 3, 3, 3, 0}, {2, 2, 2, 2, 2, 0}, {3, 3, 3, 3, 3, 0}, {4, 4, 4, 4, 4, 0}}, Palette->NEON_CYAN);
    _label(c, {you.x, you.y - 8}, "YOU", Palette->NEON_CYAN, 15);
    constexpr const char* SENT[] = {"2 lines → 1", "3 lines → 2", "4 lines → 4"};
    constexpr int ROWS[] = {1, 2, 4};
    for (int i = 0; i < 3; ++i) {
        Rows rows(size_t(6 - ROWS[i]));
        rows.resize(
            6, {GARBAGE, GARBAGE, GARBAGE, GARBAGE, GARBAGE, GARBAGE, GARBAGE, 0, GARBAGE, GARBAGE, GARBAGE, GARBAGE});
        const Rect other =
            _mini_field(c, _part(0.62f, 0.03f + 0.33f * float(i), 0.32f, 0.28f), 12, 6, rows, Palette->NEON_PINK);
        const Vec2 from{you.right(), you.center().y}, to{other.x, other.center().y};
        _arrow(c, from, to, Palette->NEON_ORANGE, 2.5f, 11);
        _label(c, {0.5f * (from.x + to.x), to.y + (i == 2 ? 18.f : -6.f)}, SENT[i], Palette->NEON_ORANGE, 14,
            Align::center);
    }
}

void TutorialArt::_draw_collect(Canvas& c) const {
    const Rect field = _mini_field(c, _part(0.08f, 0.14f, 0.34f, 0.8f), 6, 6,
        {{}, {}, {}, {0, 2, 0, 0, 0, 0}, {1, 8, 3, 0, 4, 0}, {2, 1, 3, 5, 4, 1}});
    const Rect bar = _part(0.56f, 0.42f, 0.36f, 0.14f);
    _label(c, {field.x, field.y - 8}, "clear the line with a special…", Palette->TEXT_BRIGHT, 14);
    const float y = 0.49f * size().y;
    _arrow(c, {field.right() + 12, y}, {bar.x - 12, y}, Palette->NEON_CYAN, 2.5f);
    _box(c, bar, Palette->NEON_CYAN, 0.06f);
    constexpr int HELD[] = {8, 14, 6, 12};
    for (int i = 0; i < 5; ++i) {
        const Rect slot = Rect(bar.x + bar.w / 5 * float(i), bar.y, bar.w / 5, bar.h).grown(-3);
        _box(c, slot, Palette->NEON_CYAN.alpha(0.4f), 0, 1);
        if (i < 4) SpecialIcons::draw_icon(c, slot.grown(-2), HELD[i], Palette->NEON_CYAN);
    }
    _label(c, {bar.x, bar.y - 8}, "…banks it in your INVENTORY", Palette->NEON_CYAN, 14);
}

void TutorialArt::_draw_targets(Canvas& c) const {
    const Rect special = _part(0.42f, 0.36f, 0.16f, 0.3f);
    const float side = std::min(special.w, special.h);
    const Rect icon{special.center() - Vec2{side, side} * 0.5f, {side, side}};
    _box(c, icon, Palette->NEON_YELLOW, 0.1f);
    SpecialIcons::draw_icon(c, icon.grown(-0.16f * side), 7, Palette->NEON_YELLOW);
    const std::vector<int> low{2, 2, 3, 0, 1, 1}, full{4, 4, 0, 5, 5, 3};
    for (const bool self : {true, false}) {
        const Color color = self ? Palette->NEON_CYAN : Palette->NEON_PINK;
        const Rect field = _mini_field(c, _part(self ? 0.04f : 0.72f, 0.14f, 0.24f, 0.68f), 6, 6,
            {{}, {}, {}, {0, 0, 3, 0, 0, 0}, low, full}, color);
        _label(c, {field.center().x, field.y - 8}, self ? "YOU" : "OPPONENT", color, 14, Align::center);
        c.text({field.center().x, field.bottom() + 18}, self ? own : other,
            {.size = 14, .color = color, .font = I18n->title_font(600)}, Align::center);
        const float y = icon.center().y;
        _arrow(
            c, {self ? icon.x - 8 : icon.right() + 8, y}, {self ? field.right() + 8 : field.x - 8, y}, color, 2.5f, 11);
    }
}

void TutorialArt::_draw_online_host(Canvas& c) const {
    const Rect host = _part(0.08f, 0.2f, 0.3f, 0.5f), router = _part(0.46f, 0.24f, 0.18f, 0.18f),
               friends = _part(0.72f, 0.24f, 0.2f, 0.18f);
    _box(c, host, Palette->NEON_MAGENTA, 0.06f);
    _label(c, {host.center().x, host.center().y - 2}, "HOST", Palette->NEON_MAGENTA, 18, Align::center);
    _label(c, {host.center().x, host.center().y + 20}, "port 30777", Palette->TEXT_BRIGHT, 14, Align::center);
    _box(c, router, Palette->NEON_YELLOW, 0.08f);
    _label(c, {router.center().x, router.center().y + 5}, "ROUTER", Palette->NEON_YELLOW, 13, Align::center);
    _box(c, friends, Palette->NEON_CYAN, 0.08f);
    _label(c, {friends.center().x, friends.center().y + 5}, "FRIENDS", Palette->NEON_CYAN, 13, Align::center);
    const float y = 0.33f * size().y;
    _arrow(c, {host.right() + 4, y}, {router.x - 4, y}, Palette->TEXT_BRIGHT, 2.5f);
    _arrow(c, {router.right() + 4, y}, {friends.x - 4, y}, Palette->TEXT_BRIGHT, 2.5f);
    _label(c, {router.x, router.bottom() + 24}, "forward port 30777 → your PC", Palette->NEON_YELLOW, 14);
    _label(c, {host.x, host.bottom() + 26}, "Share your external IP so friends can join.", Palette->TEXT_BRIGHT, 14);
}
