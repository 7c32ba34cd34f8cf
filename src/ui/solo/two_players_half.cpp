#include "ui/solo/two_players_half.h"
#include "core/cosmetics.h"
#include "core/effects.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "ui/field/round_panel.h"
#include "ui/field/special_icons.h"
#include "ui/field/special_tex.h"
#include "ui/kit/field_frame.h"
#include "ui/kit/fx_shapes.h"

namespace {
constexpr int W = FieldGrid::W, H = FieldGrid::H, DANGER_ROWS = 15;
// GAP: between the field's frame and what stands beside it
constexpr float MARGIN = 10, HEAD = 24, GAP = 14, BETWEEN = 8;
constexpr float SIDE_PART = 0.24f, WIDEST_SIDE = 210, LEAST_CELL = 6, BUTTON_INK = 18;
constexpr float BOX_HEAD = 22, BOX_FOOT = 6, NAME = 18;   // boxes beside the well: title, lower edge, a special's name
constexpr LostField LOST{.fills = 1, .glows = 0.8f, .darkens = 0.5f};
constexpr Color WHITE{1, 1, 1}, RED{1, 0.12f, 0.18f};

Look button_look(Color accent, float letters = BUTTON_INK) {
    const Box box{.fill = sunken_color().alpha(0.9f), .edge = accent, .radius = 10, .border = 2, .inner = {4, 2, 4, 2}};
    Box lit = box;
    lit.fill = accent.mix(box.fill, 0.55f);
    return {.normal = {box, WHITE}, .pressed = {lit, WHITE}, .ink = {.size = letters, .font = I18n->title_font(700)}};
}

void draw_mini(Canvas& c, const Cells& cells, Rect slot, float side) {   // in the slot's middle
    const Vec2 from = slot.center() - extent(cells).center() * side;
    const CellPainter painter;
    for (const Cell& at : cells)
        painter.face(
            c, {from.x + float(at.x) * side, from.y + float(at.y) * side, side - 1, side - 1}, at.x, at.y, at.v);
}
}

// ---- Places and buttons

TwoPlayersHalf::TwoPlayersHalf(LocalVersus& match, int player, Hands hands)
    : _match(match), _player(player), _accent(Palette->player_accent(player + 1)), _hands(std::move(hands)) {
    set_pointer(Pointer::stop);
    input.connect(this, [this](Event& e) { _on_pointer(e); });
    _add_button("HOLD", [this] { _match.hold(_player); });
    if (!match.rules.specials) return;
    _add_button("SEND", [this] { _match.use_special(_player, false); });
    _add_button("SELF", [this] { _match.use_special(_player, true); });
    _add_button("DISCARD", [this] { _match.discard(_player); });
}
void TwoPlayersHalf::_add_button(const char* text, Fn deed) {
    auto& button = add<Button>(tr(text));
    button.set_look(button_look(_accent));
    button.set_focus_mode(Focus::none);
    button.set_overflow(Overflow::cut);
    button.pressed.connect(this, std::move(deed));
    _buttons.push_back(&button);
    _labels.push_back(tr(text));
}
void TwoPlayersHalf::_on_pointer(Event& e) {
    if (e.kind != Event::press || (e.button == 1 && e.at.y >= _hands.seam)) _finger.handle(e, _grid.cell);
    e.used = true;
}

void TwoPlayersHalf::arrange() {
    const Vec2 room = size();
    const float k = FieldFrame::chosen_width(), down = k * W / H, high = room.y - HEAD - 2 * MARGIN;
    const float cell = std::max(
        LEAST_CELL, std::min(((1 - SIDE_PART) * room.x - 2 * MARGIN) / (W * (1 + 2 * k)), high / (H * (1 + 2 * down))));
    _band = Vec2{k * W, down * H} * cell;
    const Vec2 field{W * cell, H * cell};
    const float side = std::clamp(room.x - field.x - 2 * _band.x - 2 * MARGIN - GAP, 0.f, WIDEST_SIDE),
                whole = field.x + 2 * _band.x + GAP + side;
    _grid.cell = cell;
    _grid.origin = {(room.x - whole) / 2 + _band.x, MARGIN + HEAD + (high - field.y) / 2};
    _side = {_grid.origin.x + field.x + _band.x + GAP, _grid.origin.y, side, field.y};

    // One above the other; two in a row where the boxes above wouldn't fit otherwise.
    const float height = std::max(44.f, 1.3f * cell);
    const bool paired = _buttons.size() > 1 && field.y - float(_buttons.size()) * (height + BETWEEN) < _boxes_height();
    const float width = paired ? (side - BETWEEN) / 2 : side, fits = width - 12;
    const Font font = I18n->title_font(700);
    float letters = BUTTON_INK;   // the same size for all
    for (const std::string& label : _labels)
        letters = std::min(letters, std::floor(BUTTON_INK * fits / std::max(1.f, font.width(label, BUTTON_INK))));
    for (size_t i = 0; i < _buttons.size(); ++i) {
        const size_t row = paired ? i / 2 : i;
        const float top = _side.y + field.y - float(row + 1) * height - float(row) * BETWEEN;
        const std::string with_key = i < _hands.signs.size() ? _labels[i] + "  " + _hands.signs[i] : _labels[i];
        _buttons[i]->set_look(button_look(_accent, letters));
        _buttons[i]->set_text(font.width(with_key, letters) <= fits ? with_key : _labels[i]);
        _buttons[i]->set_rect({_side.x + (paired ? float(i % 2) * (width + BETWEEN) : 0), top, width, height});
    }
    _side.h = _buttons.back()->rect().y - BETWEEN - _side.y;
}

// ---- All layers, from the ground up

void TwoPlayersHalf::draw(Canvas& c) {
    if (Palette->block_style == "bevel") c.set_filter(Filter::smooth);
    _grid.density = c.density();
    const bool lives = _me().board.alive;
    _draw_head(c);
    _draw_ground(c);
    if (!lives) draw_lost_field(c, _grid, _me().board.field, CellPainter(), LOST, float(_match.over_s));
    else if (_cascade) draw_cascade(c, *_cascade, _grid);
    else _draw_stack(c);
    if (_has_piece() && _match.state == LocalVersus::play) _draw_piece(c);
    _draw_events(c);
    if (lives) _draw_danger(c);
    if (_me().board.shield) _draw_shield(c);
    if (lives && _me().fog > 0) _draw_blackout(c);
    if (_match.state == LocalVersus::count) _draw_count(c);
    if (_match.state == LocalVersus::over) _draw_outcome(c);
    _draw_side(c);
}

void TwoPlayersHalf::_draw_head(Canvas& c) const {
    const std::string won = _match.winner == _player ? "  ★" : "";
    // Across, the pause button stands beside this text, else at the field's corner
    const bool across = _hands.seam > 0;
    c.text({across ? _grid.origin.x : _grid.field().center().x, _grid.origin.y - _band.y - 12},
        tr("PLAYER %d  ·  Lv %d", _player + 1, _me().level) + won,
        {.size = 17,
            .color = legible(_accent, {0.1f, 0.08f, 0.16f}),
            .font = I18n->title_font(700),
            .shadow = {0, 0, 0, 0.8f}},
        across ? Align::start : Align::center);
}

void TwoPlayersHalf::_draw_ground(Canvas& c) const {
    const Rect field = _grid.field();
    const std::string frame = Cosmetics->field_frame();
    c.fill(field, well_color().alpha(0.88f));
    if (!Palette->field_bg.empty()) c.picture(load_picture(Palette->field_bg), field);
    if (_band.x > 0)
        return FieldFrame{.id = frame, .field = field, .band = _band, .seat = _player + 1, .color = _accent}.draw(c);
    if (Palette->block_style == "bevel") draw_sunken_frame(c, field.grown(2), 2);
    else if (frame != "cosmic") draw_neon_frame(c, field.grown(1), _accent);
    if (frame != "none") draw_cos_frame(c, field.grown(1), frame);
}

void TwoPlayersHalf::_draw_stack(Canvas& c) const {
    std::array<bool, W * H> wobbles{};
    for (const Wobble& wobble : _wobbles)
        for (const FieldCell& cell : wobble.cells) wobbles[size_t(Protocol::idx(cell.col, cell.row))] = true;
    const CellPainter painter(&_me().board.garbage);
    for (int i = 0; i < W * H; ++i)
        if (const int value = _me().board.field[size_t(i)]; value && !wobbles[size_t(i)])
            painter.block(c, _grid, i % W + 1, i / W + 1, value);
    for (const Wobble& wobble : _wobbles) draw_wobble(c, wobble, _grid, painter);
}

void TwoPlayersHalf::_draw_piece(Canvas& c) const {
    const LocalVersus::Player& me = _me();
    const Cells& cells = _match.cells(me);
    const int landing = _match.landing_row(me);
    if (effects().fx_ghost && landing != me.piece.row)
        for (const Cell& cell : cells) draw_ghost(c, _grid, me.piece.col + cell.x, landing + cell.y, cell.v);
    const float fallen = _match.falls(me) ? float(std::min(1., me.drop_t / LocalVersus::row_seconds(me.level))) : 0;
    const CellPainter painter;
    for (const Cell& cell : cells)
        painter.block(
            c, _grid, me.piece.col + cell.x, me.piece.row + cell.y, cell.v, 1, {0, fallen * _grid.cell}, true);
}

void TwoPlayersHalf::_draw_danger(Canvas& c) const {
    const float danger = std::clamp(float(_me().board.height() - DANGER_ROWS) / float(H - DANGER_ROWS), 0.f, 1.f);
    if (danger <= 0) return;
    const float alpha = danger * (0.22f + 0.32f * (0.55f + 0.45f * swing(0.012)));
    c.outline(_grid.field().grown(2), RED.alpha(alpha), 6);
    c.fill(_grid.field(), RED.alpha(0.12f * alpha));
}
void TwoPlayersHalf::_draw_shield(Canvas& c) const {
    draw_shield(c, _grid);
    c.text(_grid.origin + Vec2{6, 18}, tr("SHIELD %.0f", std::ceil(_me().board.shield_t)),
        {.size = 14, .color = Palette->NEON_CYAN, .font = I18n->title_font(600), .shadow = {0, 0, 0, 0.6f}});
}
void TwoPlayersHalf::_draw_blackout(Canvas& c) const {
    draw_blackout(c, _grid, 0.96f);
    c.text(_grid.origin + Vec2{6, 38}, tr("BLACKOUT %.0f", std::ceil(_me().fog)),
        {.size = 14, .color = Color{0.8f, 0.87f, 1}, .font = I18n->title_font(600), .shadow = {0, 0, 0, 0.6f}});
}

void TwoPlayersHalf::_draw_count(Canvas& c) const {
    const Rect field = _grid.field();
    const Color yellow = Palette->NEON_YELLOW;
    const std::string step = _match.left > 0.25 ? fmt("%.0f", std::ceil(_match.left)) : std::string("GO!");
    const Ink ink{.size = std::max(72.f, 3 * _grid.cell),
        .color = yellow,
        .font = I18n->display_font(),
        .shadow = {0, 0, 0, 0.8f},
        .shadow_shift = {2, 2}};
    c.text({field.center().x, field.y + 0.4f * field.h}, step, ink, Align::center);
    float y = field.y + 0.55f * field.h;
    const float line = std::clamp(1.5f * _grid.cell, 24.f, 34.f), size = 0.58f * line;
    for (const Hint& hint : _hands.hints) {
        c.text({field.center().x - 8, y}, hint.what, {.size = size, .color = Color{0.75f, 0.78f, 0.88f}}, Align::end);
        c.text({field.center().x + 8, y}, hint.how, {.size = size, .color = WHITE, .font = I18n->title_font(700)});
        y += line;
    }
}

// ---- Beside the well

float TwoPlayersHalf::_mini() const { return std::min(0.6f * _grid.cell, (_side.w - 14) / 4.4f); }
float TwoPlayersHalf::_boxes_height() const {   // with one row of specials
    const float around = BOX_HEAD + BOX_FOOT + BETWEEN, slot = 2.6f * _mini();
    const float pieces = 2 * around + float(_me().nexts.size() + 1) * slot;
    return _match.rules.specials ? pieces + around + NAME + std::max(1.3f * _mini(), 18.f) + 4 : pieces;
}
void TwoPlayersHalf::_draw_side(Canvas& c) const {
    const float mini = _mini(), slot = 2.6f * mini;
    if (_side.w < 44 || mini < 5) return;
    float y = _side.y;
    const auto box = [&](const char* label, float height) {
        const Rect r{_side.x, y, _side.w, BOX_HEAD + height + BOX_FOOT};
        c.box(r, {.fill = sunken_color().alpha(0.85f), .edge = _accent.alpha(0.5f), .radius = 6, .border = 1.5f});
        c.text({r.x + 8, r.y + 16}, tr(label),
            {.size = 12, .color = Color{0.7f, 0.73f, 0.85f}, .font = I18n->title_font(700)}, Align::start, r.w - 16);
        y = r.bottom() + BETWEEN;
        return Rect{r.x + 7, r.y + BOX_HEAD, r.w - 14, height};
    };
    const Rect next = box("NEXT", float(_me().nexts.size()) * slot);
    for (size_t i = 0; i < _me().nexts.size(); ++i)
        draw_mini(c, Pieces::cells(_me().nexts[i], 0, _match.rules.srs),
            {next.x, next.y + float(i) * slot, next.w, slot}, mini);
    const Rect held = box("HOLD", slot);
    if (_me().held) draw_mini(c, Pieces::cells(_me().held, 0, _match.rules.srs), held, mini);
    if (!_match.rules.specials) return;

    const std::vector<int>& inventory = _me().board.inventory;
    const float side = std::max(1.3f * mini, 18.f), step = side + 4;
    const int in_row = std::max(1, int((_side.w - 14 + 4) / step)),
              rows = std::max(1, (int(inventory.size()) + in_row - 1) / in_row);
    const Rect specials =
        box("SPECIALS", NAME + std::min(float(rows) * step, std::max(step, _side.y + _side.h - y - 46)));
    if (inventory.empty()) return;
    c.text({specials.x, specials.y + 11}, tr(SpecialIcons::short_name(inventory.front())),
        {.size = 14, .color = _accent.lighter(0.3f), .font = I18n->title_font(600)}, Align::start, specials.w);
    for (int i = 0; i < int(inventory.size()); ++i) {
        const Rect place{
            specials.x + float(i % in_row) * step, specials.y + NAME + float(i / in_row) * step, side, side};
        if (place.bottom() > specials.bottom() + 1) break;
        SpecialTex::draw(c, place, inventory[size_t(i)]);
        if (i == 0) c.outline(place.grown(1), _accent, 2);
    }
}
