#include "app/side_panel.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "game/game.h"
#include "ui/field/cell_painter.h"
#include "ui/field/special_icons.h"
#include "ui/field/special_tex.h"

static constexpr float EDGE = 10, ROW = 23, ICON = 30, ICON_STEP = 32.5f;
static constexpr int ICONS_IN_ROW = 6;

// The piece in the middle of its place, as large as fits.
static void draw_piece(Canvas& c, const Cells& cells, Rect place, float largest, float alpha = 1) {
    int left = 9, top = 9, right = 0, bottom = 0;
    for (const Cell& at : cells) {
        left = std::min(left, at.x);
        top = std::min(top, at.y);
        right = std::max(right, at.x + 1);
        bottom = std::max(bottom, at.y + 1);
    }
    const float columns = float(right - left), rows = float(bottom - top);
    const float cell = std::floor(std::min({largest, place.w / columns, place.h / rows}));
    const Vec2 from = place.center() - Vec2{columns, rows} * (cell / 2);
    const CellPainter painter;
    for (const Cell& at : cells)
        painter.face(c, {std::round(from.x) + float(at.x - left) * cell, std::round(from.y) + float(at.y - top) * cell, cell - 1, cell - 1}, 0, 0, at.v, alpha);
}

float draw_panel_title(Canvas& c, Rect place, std::string_view title, Color color) {
    c.text({place.x, place.y + 16}, tr(title), {.size = 15, .color = color, .font = I18n->title_font(700)}, Align::start, place.w);
    c.fill({place.x, place.y + 23, place.w, 1}, color.alpha(0.45f));
    return place.y + 34;
}

SidePanel::SidePanel() {
    for (Signal<>* changed : {&Game->preview_changed, &Game->inventory_changed, &Game->stats_changed, &Game->hold_used, &Game->game_started, &Palette->theme_changed})
        changed->connect(this, &SidePanel::redraw);
    Game->level_changed.connect(this, &SidePanel::redraw);
    every_ms(this, 1000, [this] {
        if (Game->playing) redraw();               // pieces a minute
    });
}

void SidePanel::draw(Canvas& c) {
    Box box = panel_box(8);
    box.edge = Palette->NEON_CYAN;
    box.border = 2;
    c.box({{}, size()}, box);
    if (size().x < size().y) {
        const float width = size().x - 2 * EDGE;
        _draw_next(c, {EDGE, 8, width, 118});
        _draw_hold(c, {EDGE, 134, width, 98});
        _draw_inventory(c, {EDGE, 240, width, 0});
        _draw_numbers(c, {EDGE, 394, width, 0});
        return;
    }
    const float inventory = WIDTH - 2 * EDGE, rest = size().x - 2 * EDGE - inventory - 3 * GAP, height = size().y - 16;
    float x = EDGE;
    const auto place = [&](float width) {
        const Rect next{x, 8, width, height};
        x += width + GAP;
        return next;
    };
    _draw_next(c, place(0.42f * rest));
    _draw_hold(c, place(0.25f * rest));
    _draw_inventory(c, place(inventory));
    _draw_numbers(c, place(0.33f * rest));
}

void SidePanel::_draw_next(Canvas& c, Rect place) const {
    const float y = draw_panel_title(c, place, "NEXT", Palette->NEON_CYAN), height = place.bottom() - y, split = 0.58f * place.w;
    if (!Game->next_types.empty()) draw_piece(c, Pieces::cells(Game->next_types[0], Game->next_rots[0]), {place.x, y, split, height}, 24);
    if (Game->next_types.size() > 1) draw_piece(c, Pieces::cells(Game->next_types[1], Game->next_rots[1]), {place.x + split + 10, y, place.w - split - 10, height}, 14);
}

void SidePanel::_draw_hold(Canvas& c, Rect place) const {
    const float y = draw_panel_title(c, place, "HOLD", Palette->NEON_CYAN);
    if (Game->held_type <= 0) return;
    const Cells& cells = Game->held_mut.empty() ? Pieces::cells(Game->held_type, Game->held_rot) : Game->held_mut[0];
    draw_piece(c, cells, {place.x, y, place.w, place.bottom() - y}, 20, Game->can_hold ? 1 : 0.35f);
}

void SidePanel::_draw_inventory(Canvas& c, Rect place) const {
    const float y = draw_panel_title(c, place, "INVENTORY", Palette->NEON_CYAN);
    if (Game->inventory.empty()) {
        c.text({place.x, y + 10}, tr("Clear rows with specials"), {.size = 13, .color = quiet_color()}, Align::start, place.w);
        return;
    }
    c.text({place.x, y + 10}, tr(SpecialIcons::short_name(Game->inventory[0])), {.size = 13, .color = Palette->NEON_YELLOW, .font = I18n->title_font(600)});
    for (int i = 0; i < std::min(int(Game->inventory.size()), 3 * ICONS_IN_ROW); ++i) {
        const Rect icon{place.x + float(i % ICONS_IN_ROW) * ICON_STEP, y + 20 + float(i / ICONS_IN_ROW) * ICON_STEP, ICON, ICON};
        SpecialTex::draw(c, icon, Game->inventory[size_t(i)]);
        if (i == 0) c.outline(icon.grown(1), Palette->NEON_YELLOW, 2);
    }
}

void SidePanel::_draw_numbers(Canvas& c, Rect place) const {
    float y = draw_panel_title(c, place, "STATS", Palette->NEON_CYAN);
    const std::pair<std::string_view, std::string> rows[] = {{"LEVEL", fmt("%d", Game->level)},
                                                             {"LINES", fmt("%d", Game->total_lines)},
                                                             {"PIECES", fmt("%d", Game->pieces_dropped)},
                                                             {"PPM", fmt("%.1f", Game->ppm())}};
    for (const auto& [label, value] : rows) {
        c.text({place.x, y + 10}, tr(label), {.size = 13, .color = quiet_color()});
        c.text({place.x, y + 10}, value, {.size = 14, .color = Palette->TEXT_BRIGHT, .font = I18n->title_font(600)}, Align::end, place.w);
        y += ROW;
    }
}
