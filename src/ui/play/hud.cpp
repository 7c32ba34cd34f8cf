#include "ui/play/hud.h"
#include "base/counters.h"
#include "core/cosmetics.h"
#include "core/effects.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "game/game.h"
#include "game/special_codes.h"
#include "platform/controls/controls.h"
#include "ui/field/cell_painter.h"
#include "ui/field/round_panel.h"
#include "ui/field/special_icons.h"
#include "ui/field/special_tex.h"
#include "ui/kit/kit.h"
#include "ui/kit/scenes/audio_viz.h"
#include "ui/play/round_layout.h"

static Counter hud_draw("hud_draw");

static constexpr float TOP = 8, TITLE = PANEL_TITLE, SLOT = 44, STRIP_GAP = 14;
static constexpr float NARROW = 150;      // a narrower panel is a column beside a phone's well
static constexpr float NARROW_ROW = 36;   // a figure with its name above
// Units are smallest on a phone that lies flat, but there this panel has room for larger text.
static float text_size() { return phone_lies_flat() ? 18 : 14; }
static float row_height() { return phone_lies_flat() ? 25 : 20; }
static float margin_in(float width) { return width < NARROW ? 6 : 10; }
// The two previews: their scales, and the usual cell of the first one
static constexpr float FIRST = 1.35f, SECOND = 0.8f, FIRST_CELL = 15 * FIRST;
// The special that is fired next is drawn large. Sizes: its cell, its column, its name
static constexpr float BIG_CELL = 46;
static float big_column() { return phone_lies_flat() ? 100 : 64; }
static float name_size() { return phone_lies_flat() ? 17 : 12; }
static float name_height() { return 2 * (name_size() + 1) + 4; }   // two lines

// The sunken ground that the classic blocks lie on.
static void draw_classic_box(Canvas& c, Rect r) {
    if (Palette->block_style != "bevel") return;
    c.fill(r, sunken_color());
    for (const Rect edge : {Rect{r.x, r.y, r.w, 1}, Rect{r.x, r.y, 1, r.h}}) c.fill(edge, {0.5f, 0.5f, 0.5f});
    for (const Rect edge : {Rect{r.x, r.bottom() - 1, r.w, 1}, Rect{r.right() - 1, r.y, 1, r.h}})
        c.fill(edge, {1, 1, 1, 0.4f});
}
static Color front_ink() { return classic_chrome() ? Color{1, 0.86f, 0.32f} : Palette->NEON_YELLOW; }
// Red only in the classic look: elsewhere a bomb has a red edge of its own
Color Hud::front_color() { return classic_chrome() ? Color{0.86f, 0.1f, 0.1f} : Palette->NEON_YELLOW; }

// ---- Sections ----

Hud::Hud(bool big_next) : _big_next(big_next), _level_seen(Game->level) {
    auto& spectrum = add<AudioViz>(SpectrumLevels::music, 18);
    spectrum.height_frac = 1;
    spectrum.set_visible(!classic_chrome());
    _spectrum = &spectrum;
    _over = &add<Drawing>([this](Canvas& c) {
        _sparks.draw(c);
        if (_ring_shown) _draw_ring(c);
    });
    _over->set_pointer(Pointer::ignore);
    _hear();
}

// Lessons and journeys hand out specials in rounds without any
static bool shows_specials() { return Game->specials_in_play() || !Game->inventory.empty(); }
static int previews() { return Game->enhanced_features() ? 2 : 1; }

std::vector<Hud::Section> Hud::_sections() const {
    std::vector<Section> all{Section::next};
    if (Game->enhanced_features()) all.push_back(Section::hold);
    if ((_is_strip() && !_big_next && Game->solo_mode != "episode") || shows_specials())
        all.push_back(Section::inventory);
    all.push_back(Section::stats);
    return all;
}

Hud::Icons Hud::_icons(float width, bool strip) {
    const int cap = std::max(1, Game->inventory_cap), held = int(Game->inventory.size());
    const int in_row = strip ? std::clamp(int((width + 4) / 26), 6, std::max(6, cap)) : 6;
    // In wider panels the icons don't grow: the section would get higher
    if (!strip) width = std::min(width, RoundLayout::PANEL_WIDTH - 2 * margin_in(RoundLayout::PANEL_WIDTH));
    return {in_row, std::max((cap + in_row - 1) / in_row, (held + in_row - 1) / in_row),
        std::min(36.f, (width + 4) / float(in_row) - 4)};
}

// The specials behind the front one: in a column beside it, or below it; smaller where they wouldn't fit.
Hud::Icons Hud::_queue(float width, float most) {
    const int count = std::max(std::max(1, Game->inventory_cap), int(Game->inventory.size())) - 1;
    if (width >= NARROW) width -= big_column() + 8;
    Icons icons{1, count, std::floor(std::min(24.f, (width - 12) / 4))};
    for (;; --icons.side) {
        icons.in_row = std::max(1, int((width + 4) / (icons.side + 4)));
        icons.rows = (count + icons.in_row - 1) / icons.in_row;
        if (icons.height() <= most || icons.side <= 8) return icons;
    }
}

float Hud::_height_of(Section section, float width) const {
    switch (section) {
        case Section::next: return TITLE + SLOT * FIRST + 6 + float(previews() - 1) * (SLOT * SECOND + 6) + 6;
        case Section::hold: return TITLE + SLOT * SECOND + 8;
        case Section::inventory: {
            if (!_big_next) return TITLE + 18 + _icons(width, false).height() + 14;
            const float queue = _queue(width, 1e6f).height();
            return TITLE + 14 + (width < NARROW ? BIG_CELL + 34 + queue : std::max(BIG_CELL + name_height(), queue));
        }
        case Section::stats: return TITLE + (width < NARROW ? NARROW_ROW : row_height()) * (Game->marathon ? 5 : 4);
    }
    return 0;
}
float Hud::_plain_height(float width) const {
    const float band = round_panel_band();
    float height = 2 * band + 2 * TOP;
    for (const Section section : {Section::next, Section::hold, Section::inventory, Section::stats})
        if ((section != Section::hold || Game->enhanced_features())
            && (section != Section::inventory || shows_specials()))
            height += _height_of(section, width - 2 * margin_in(width) - 2 * band);
    return height;
}

float Hud::_most_grow() const {
    if (effects().next_preview_size == 0) return 1;
    return (effects().next_preview_size == 1 ? 28 : std::max(28.f, _own_cell)) / FIRST_CELL;
}
void Hud::set_own_cell(float cell) {
    if (std::exchange(_own_cell, cell) != cell) redraw();
}
static float height_per_grow() { return SLOT * (FIRST + (previews() > 1 ? SECOND : 0)); }

float Hud::column_height(float width, float most) const {
    const float plain = _plain_height(width);
    return plain + std::clamp((_most_grow() - 1) * height_per_grow(), 0.f, std::max(0.f, most - plain));
}
float Hud::_next_grow() const {
    return 1
         + std::clamp((size().y - _plain_height(size().x)) / height_per_grow(), 0.f, std::max(0.f, _most_grow() - 1));
}

void Hud::arrange() { _over->set_rect({{}, size()}); }

void Hud::draw(Canvas& c) {
    const Timed timed(hud_draw);
    if (Palette->block_style == "bevel") c.set_filter(Filter::smooth);
    const Rect in = Rect({}, size()).grown(-draw_round_panel(c, {{}, size()}, Palette->NEON_CYAN));
    _free = {};
    _draw_sections(c, in);
    _spectrum->set_rect(_free);
}
void Hud::_draw_sections(Canvas& c, Rect in) {
    const std::vector<Section> sections = _sections();
    if (!_is_strip()) {
        _grown = _next_grow();
        float y = in.y + TOP;
        for (const Section section : sections) {
            const float side = margin_in(in.w),
                        height = _height_of(section, in.w - 2 * side)
                               + (section == Section::next ? (_grown - 1) * height_per_grow() : 0);
            if (y + height > in.bottom() + 2 * TOP) break;   // a low screen has no room for the last section
            _draw_section(c, section, {in.x + side, y, in.w - 2 * side, height});
            y += height;
        }
        return;
    }
    static constexpr float WIDE[] = {156, 92, 300, 162}, PHONE[] = {130, 74, 130, 130};   // widths by section
    const auto& STRIP_W = _big_next ? PHONE : WIDE;
    float wanted = STRIP_GAP * float(sections.size() - 1);
    for (const Section section : sections) wanted += STRIP_W[section];
    const float k = (in.w - 2 * margin_in(in.w)) / wanted;   // the sections fill the whole strip
    float x = in.x + margin_in(in.w);
    _grown = 1;
    for (const Section section : sections) {
        _draw_section(c, section, {x, in.y + TOP, STRIP_W[section] * k, in.h - 2 * TOP});
        x += (STRIP_W[section] + STRIP_GAP) * k;
    }
}

void Hud::_draw_section(Canvas& c, Section section, Rect place) {
    static constexpr const char* TITLES[] = {"NEXT", "HOLD", "INVENTORY", "STATS"};
    if (section == Section::stats) place.y -= _level_bump();
    const float y = draw_panel_title(c, place, TITLES[section], Palette->NEON_CYAN);
    const Rect body{place.x, y, place.w, place.bottom() - y};
    if (section == Section::next) _draw_next(c, body);
    else if (section == Section::hold) _draw_hold(c, body);
    else if (section == Section::inventory)
        _big_next && !_is_strip() ? _draw_big_inventory(c, body) : _draw_inventory(c, body);
    else _draw_stats(c, body);
}

// Draws a piece in the middle of its slot, with the same blocks as the wells. Returns what the piece covers
static Rect draw_cells(Canvas& c, const Cells& cells, Rect slot, float scale, float alpha = 1) {
    if (cells.empty()) return {};
    const Rect box = extent(cells);
    const float side =
        std::max(4.f, std::floor(std::min(std::min(15.f, 38 / box.h) * scale, std::max(4.f, slot.w) / box.w)));
    const Vec2 whole = box.size() * side, from = slot.center() - whole * 0.5f;
    const CellPainter painter;
    for (const Cell& at : cells)
        painter.face(c,
            {std::round(from.x) + (float(at.x) - box.x) * side, std::round(from.y) + (float(at.y) - box.y) * side,
                side - 1, side - 1},
            at.x, at.y, at.v, alpha);
    return {from, whole};
}

void Hud::_draw_next(Canvas& c, Rect body) {
    const int shown = std::min(previews(), int(Game->next_types.size()));
    const bool side_by_side = _is_strip();
    const float height = side_by_side ? SLOT * 1.15f + 6 : body.h - 8;
    _next_rect = {body.x - 2, body.y - 3, body.w + 4, height};
    draw_classic_box(c, _next_rect);
    float y = body.y;
    for (int i = 0; i < shown; ++i) {
        const int type = Game->tricks.shown_type(Game->next_types[size_t(i)], i),
                  rot = i < int(Game->next_rots.size()) ? Game->next_rots[size_t(i)] : 0;
        if (side_by_side) {
            const float half = body.w / float(shown);
            const float scale = (i == 0 ? 1.15f : 0.85f) * (_big_next ? 1.4f : 1);
            draw_cells(c, Pieces::cells(type, rot, Game->srs),
                {body.x + float(i) * half, body.y, half - 6, SLOT * 1.15f}, scale);
            continue;
        }
        const float scale = (i == 0 ? FIRST : SECOND) * _grown;
        draw_cells(c, Pieces::cells(type, rot, Game->srs), {body.x, y, body.w, SLOT * scale}, scale);
        y += SLOT * scale + 6;
    }
}

void Hud::_draw_hold(Canvas& c, Rect body) {
    const Rect slot{body.x, body.y, body.w, SLOT * SECOND};
    draw_classic_box(c, {slot.x - 2, slot.y - 3, slot.w + 4, slot.h + 6});
    _held_rect = {};
    if (Game->held_type <= 0) return;
    const float pop = _hold_swap_progress(), alpha = Game->can_hold ? 1 : 0.4f;
    const float scale = (_is_strip() ? 1 : SECOND * 1.15f) * (0.35f + 0.65f * pop);
    _held_rect = draw_cells(c,
        Game->held_mut.empty() ? Pieces::cells(Game->held_type, Game->held_rot, Game->srs) : Game->held_mut[0], slot,
        scale, alpha);
    _draw_glint(c);
}

void Hud::_draw_special(Canvas& c, Rect icon, int code, bool front) {
    const bool capsule = Special::is_capsule(code);
    if (Palette->block_style == "bevel" && !capsule) CellPainter().face(c, icon, 0, 0, code);   // as in the wells
    else SpecialTex::draw(c, icon, code);
    // Capsules have no tile
    if (capsule) SpecialIcons::draw_icon(c, icon.grown(-3), code, Palette->block_color(code).lighter(0.45f));
    if (front) c.outline(icon.grown(1), front_color(), 2);
}

void Hud::_draw_inventory(Canvas& c, Rect body) {
    Icons icons = _icons(body.w, _is_strip());
    if (_is_strip())   // a frame around the panel leaves less height
        icons.side = std::min(icons.side, std::floor((body.h - 20) / float(icons.rows)) - 4);
    draw_classic_box(c, {body.x - 2, body.y - 4, body.w + 4, 18 + icons.height() + 10});
    if (Game->inventory.empty()) {
        const Color ink = Palette->block_style == "bevel" ? Color{0.8f, 0.8f, 0.8f} : quiet_color();
        float y = body.y + 10;
        for (const std::string& line : I18n->ui_font().wrap(tr("Clear rows with specials"), 13, body.w - 2)) {
            c.text({body.x + 2, y}, line, {.size = 13, .color = ink}, Align::start, body.w - 2);
            y += 17;
        }
        _free = {body.x, y, body.w, body.y + 18 + icons.height() - y};
        return;
    }
    c.text({body.x + 2, body.y + 10}, tr(Protocol::num_to_name(Game->inventory[0])),
        {.size = 13, .color = front_ink(), .font = I18n->title_font(600)}, Align::start, body.w - 2);
    for (int i = 0; i < int(Game->inventory.size()); ++i) {
        const Vec2 at{float(i % icons.in_row) * (icons.side + 4), 18 + float(i / icons.in_row) * (icons.side + 4)};
        _draw_special(c, {body.at() + at, {icons.side, icons.side}}, Game->inventory[size_t(i)], i == 0);
    }
    const int rows = (int(Game->inventory.size()) + icons.in_row - 1) / icons.in_row;
    _free = {body.x, body.y + 18 + float(rows) * (icons.side + 4), body.w,
        std::max(0.f, float(icons.rows - rows) * (icons.side + 4) - 4)};
}

// Draws the special that is fired next large on the left, the others beside it.
void Hud::_draw_big_inventory(Canvas& c, Rect body) {
    draw_classic_box(c, {body.x - 2, body.y - 4, body.w + 4, body.h - 2});
    const bool narrow = body.w < NARROW;
    const float column = narrow ? body.w : big_column();
    const Rect front{body.x + (column - BIG_CELL) / 2, body.y, BIG_CELL, BIG_CELL};
    _front_rect = front;
    if (Game->inventory.empty()) {
        c.box(front, {.fill = sunken_color().alpha(0.6f), .edge = Palette->TEXT_DIM.alpha(0.3f), .border = 1});
        return;
    }
    _draw_special(c, front.grown(3 * _front_pop), Game->inventory[0], true);
    const Font font = I18n->title_font(600);
    const std::string words = tr(SpecialIcons::short_name(Game->inventory[0]));
    float size = name_size();   // smaller text before a word breaks
    for (const std::string& word : split(words, ' '))
        if (const float width = font.width(word, size); width > column) size *= 0.98f * column / width;
    const auto name = font.wrap(words, size, column);
    for (size_t i = 0; i < std::min<size_t>(2, name.size()); ++i)
        c.text({body.x, front.bottom() + 4 + (name_size() + 1) * float(i + 1)}, name[i],
            {.size = size, .color = front_ink(), .font = font}, Align::center, column);
    const Vec2 from = narrow ? Vec2{body.x, front.bottom() + 34} : Vec2{body.x + big_column() + 8, body.y};
    const Icons icons = _queue(body.w, body.bottom() - from.y);
    for (int i = 0; i + 1 < int(Game->inventory.size()); ++i) {
        const Vec2 at{float(i % icons.in_row) * (icons.side + 4), float(i / icons.in_row) * (icons.side + 4)};
        _draw_special(c, {from + at, {icons.side, icons.side}}, Game->inventory[size_t(i) + 1], false);
    }
}

void Hud::_draw_stats(Canvas& c, Rect body) {
    _ppm_shown = fmt("%.1f", Game->ppm());
    std::vector<std::pair<const char*, std::string>> rows{{"LEVEL", _level.text(Game->level)},
        {"LINES", _lines.text(Game->total_lines)}, {"PIECES", fmt("%d", Game->pieces_dropped)}, {"PPM", _ppm_shown}};
    if (Game->marathon) rows.insert(rows.begin(), {"SCORE", _score.text(Game->score)});
    const bool narrow = !_is_strip() && body.w < NARROW;
    const Color ink =
        Palette->block_style == "bevel" ? legible(Palette->NEON_CYAN, Palette->BG_PANEL) : Palette->TEXT_BRIGHT;
    const float below_first = body.h - 14, apart = std::min(row_height(), below_first / float(rows.size() - 1));
    float y = body.y + 10;
    for (const auto& [label, value] : rows) {
        c.text({body.x + 2, y}, tr(label), {.size = narrow ? 13.f : text_size(), .color = quiet_color()}, Align::start,
            body.w - 2);
        c.text({body.x, narrow ? y + 17 : y}, value,
            {.size = narrow ? 17.f : text_size() + 1, .color = ink, .font = I18n->title_font(600)},
            narrow ? Align::start : Align::end, body.w - 2);
        y += narrow ? NARROW_ROW : apart;
    }
}
