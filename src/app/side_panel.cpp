#include "app/side_panel.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "game/game.h"
#include "ui/field/cell_painter.h"
#include "ui/field/special_icons.h"
#include "ui/field/special_tex.h"

namespace {

constexpr float EDGE = 10, ROW = 23, ICON = 30, ICON_STEP = 32.5f, ATTACKS = 250;
constexpr int MOST_ATTACKS = 9;

// The piece in the middle of its place, as large as fits.
void draw_piece(Canvas& c, const Cells& cells, Rect place, float largest, float alpha = 1) {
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

std::string name_of(int seat) {
    const auto player = Net->players.find(seat);
    return player == Net->players.end() ? tr("Player %d", seat) : plain_text(player->second.nick);
}

}

SidePanel::SidePanel() {
    for (Signal<>* changed : {&Game->preview_changed, &Game->inventory_changed, &Game->stats_changed, &Game->hold_used, &Palette->theme_changed})
        changed->connect(this, &SidePanel::redraw);
    Game->level_changed.connect(this, &SidePanel::redraw);
    Game->game_started.connect(this, &SidePanel::_forget_attacks);
    Game->attack_event.connect(this, &SidePanel::_on_attack);
    Net->special_received.connect(this, [this](int to, int code, int from) { _on_attack(from, to, code); });
    every_ms(this, 1000, [this] {
        if (Game->playing) redraw();               // pieces a minute
    });
}

void SidePanel::_forget_attacks() {
    _attacks.clear();
    redraw();
}

void SidePanel::_on_attack(int from, int to, int code) {
    std::string text = name_of(from) + "  ";
    if (code < 0) text += code == -1 ? tr("sends 1 row") : tr("sends %d rows", -code);
    else text += tr(SpecialIcons::short_name(code)) + (to == from || to == 0 ? std::string() : " › " + name_of(to));
    _attacks.push_back({text, Palette->player_accent(from)});
    if (_attacks.size() > MOST_ATTACKS) _attacks.pop_front();
    redraw();
}

void SidePanel::draw(Canvas& c) {
    const float split = size().y - ATTACKS;
    Box box = panel_box(8);
    box.edge = Palette->NEON_CYAN;
    box.border = 2;
    c.box({0, 0, size().x, split - 12}, box);
    float y = _draw_pieces(c, 8);
    y = _draw_hold(c, y);
    y = _draw_inventory(c, y);
    _draw_numbers(c, y);
    box.edge = Palette->NEON_ORANGE;
    c.box({0, split, size().x, ATTACKS}, box);
    _draw_attacks(c, split + 8);
}

float SidePanel::_draw_title(Canvas& c, float y, std::string_view title, Color color) const {
    c.text({EDGE, y + 16}, tr(title), {.size = 15, .color = color, .font = I18n->title_font(700)});
    c.fill({EDGE, y + 23, size().x - 2 * EDGE, 1}, color.alpha(0.45f));
    return y + 34;
}

float SidePanel::_draw_pieces(Canvas& c, float y) const {
    y = _draw_title(c, y, "NEXT", Palette->NEON_CYAN);
    const float half = size().x / 2;
    if (!Game->next_types.empty()) draw_piece(c, Pieces::cells(Game->next_types[0], Game->next_rots[0]), {EDGE, y, half, 82}, 24);
    if (Game->next_types.size() > 1) draw_piece(c, Pieces::cells(Game->next_types[1], Game->next_rots[1]), {half + 14, y + 14, half - 24, 54}, 14);
    return y + 92;
}

float SidePanel::_draw_hold(Canvas& c, float y) const {
    y = _draw_title(c, y, "HOLD", Palette->NEON_CYAN);
    if (Game->held_type > 0) {
        const Cells& cells = Game->held_mut.empty() ? Pieces::cells(Game->held_type, Game->held_rot) : Game->held_mut[0];
        draw_piece(c, cells, {EDGE, y, size().x - 2 * EDGE, 62}, 20, Game->can_hold ? 1 : 0.35f);
    }
    return y + 72;
}

float SidePanel::_draw_inventory(Canvas& c, float y) const {
    y = _draw_title(c, y, "INVENTORY", Palette->NEON_CYAN);
    if (!Game->inventory.empty())
        c.text({EDGE + 2, y + 10}, tr(SpecialIcons::short_name(Game->inventory[0])), {.size = 13, .color = Palette->NEON_YELLOW, .font = I18n->title_font(600)});
    for (size_t i = 0; i < std::min<size_t>(Game->inventory.size(), 18); ++i) {
        const Rect icon{EDGE + float(i % 6) * ICON_STEP, y + 20 + float(i / 6) * ICON_STEP, ICON, ICON};
        SpecialTex::draw(c, icon, Game->inventory[i]);
        if (i == 0) c.outline(icon.grown(1), Palette->NEON_YELLOW, 2);
    }
    return y + 26 + 3 * ICON_STEP;
}

void SidePanel::_draw_numbers(Canvas& c, float y) const {
    y = _draw_title(c, y, "STATS", Palette->NEON_CYAN);
    const std::pair<std::string_view, std::string> rows[] = {{"LEVEL", fmt("%d", Game->level)},
                                                             {"LINES", fmt("%d", Game->total_lines)},
                                                             {"PIECES", fmt("%d", Game->pieces_dropped)},
                                                             {"PPM", fmt("%.1f", Game->ppm())}};
    for (const auto& [label, value] : rows) {
        c.text({EDGE, y + 10}, tr(label), {.size = 13, .color = quiet_color()});
        c.text({EDGE, y + 10}, value, {.size = 14, .color = Palette->TEXT_BRIGHT, .font = I18n->title_font(600)}, Align::end, size().x - 2 * EDGE);
        y += ROW;
    }
}

void SidePanel::_draw_attacks(Canvas& c, float top) const {
    float y = _draw_title(c, top, "ATTACKS / DEFENSES", Palette->NEON_ORANGE);
    for (const Attack& attack : _attacks) {
        const Font font = I18n->title_font(600);
        c.text({EDGE, y + 10}, font.shorten(attack.text, 13, size().x - 2 * EDGE), {.size = 13, .color = legible(attack.color, Palette->BG_PANEL), .font = font});
        y += ROW;
    }
}
