#include "ui/field/board_view.h"
#include "base/clock.h"
#include "core/cosmetics.h"
#include "core/effects.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "core/this_player.h"
#include "ui/field/round_panel.h"
#include "ui/field/seats.h"
#include "ui/field/well_backdrop.h"
#include "ui/kit/field_frame.h"
#include "ui/kit/fx_shapes.h"

static constexpr Color SHADOW{0, 0, 0}, FULL_RED{1, 0.32f, 0.32f};

// ---- Creation ----

BoardView::BoardView() {
    // A view that is made in a lost round shows the end of the animation
    if (Game->dead) _death_t = LOST.length();
    input.connect(this, [this](Event& e) {
        if (e.kind == Event::press && e.touch()) e.used = press_title_at_global(rect_in(scene.root()).at() + e.at);
    });
    each_frame(this, [this](float seconds) { _step(seconds); });
    _connect();
}
BoardView::~BoardView() = default;

void BoardView::_connect() {
    for (auto* changed :
        {&Game->our_field_changed, &Game->active_changed, &Game->preview_changed, &Game->assist.changed})
        changed->connect(this, &BoardView::redraw);
    Game->targets.changed.connect(this, &BoardView::redraw);
    Game->lasting.shield_changed.connect(this, &BoardView::redraw);
    Game->lasting.blackout_changed.connect(this, &BoardView::redraw);
    Palette->theme_changed.connect(this, &BoardView::redraw);

    const auto full = [this] {
        _cap_full_t = FULL_NOTICE;
        redraw();
    };
    Game->capsule_wasted.connect(this, full);
    Game->special_lost.connect(this, [full] {
        if (!Game->orbit.on) full();
    });
    Game->laser_fired.connect(this, [this](int col) {
        _laser_col = col;
        _laser_t = 1;
        redraw();
    });

    Game->lines_event.connect(this, &BoardView::_on_lines);
    Game->garbage_added.connect(this, &BoardView::_on_garbage);
    Game->special_event.connect(this, &BoardView::_on_special);
    Game->hard_dropped.connect(this, &BoardView::_on_hard_dropped);
    Game->piece_settled.connect(this, &BoardView::_on_piece_settled);
    Game->clear_notice.connect(this, &BoardView::_on_clear_notice);
    Game->level_changed.connect(this, &BoardView::_on_level_up);
    Game->piece_spawned.connect(this, [this] {
        _slide_type = 0;   // a new piece doesn't slide over from the place of the last one
        _on_piece_spawned();
    });
    Game->piece_kicked.connect(this, &BoardView::_on_piece_kicked);
    Game->move_blocked.connect(this, &BoardView::_on_move_blocked);
    Game->trial.column_marked.connect(this, &BoardView::_on_story_telegraph);
    Game->lesson.hint.connect(this, &BoardView::_on_tut_hint);
    Game->game_started.connect(this, &BoardView::_reset_round);
    Net->ingame.connect(this, &BoardView::_reset_round);
    Game->game_ended.connect(this, &BoardView::redraw);   // the line "2 still playing" vanishes
    Game->player_died.connect(this, &BoardView::_on_player_died);

    const auto standing_changed = [this] {   // the field of a player who is out tells how many still play
        if (Game->out_place > 0 && _death_t >= 0) redraw();
    };
    Net->player_lost.connect(this, standing_changed);
    Game->opp_removed.connect(this, standing_changed);
}

void BoardView::_reset_round() {
    static_cast<WellRound&>(*this) = {};
    redraw();
}

void BoardView::play_ko(KoFinisher::State state) {
    _ko = std::move(state);
    redraw();
}

// ---- Layout ----

float BoardView::cell_in(Vec2 size) {
    const float k = FieldFrame::chosen_width(), down = k * W / H;
    return std::min(size.x / (W * (1 + 2 * k)), (size.y - TOP) / (H * (1 + 2 * down)));
}
BoardView::Band BoardView::_lay_out(float density) {
    const Vec2 room = size();
    // The frame is as wide above the field as beside it
    const float cell = cell_in(room), band = FieldFrame::chosen_width() * W * cell;
    const Vec2 field{W * cell, H * cell};
    grid = {Vec2{(room.x - field.x) / 2, TOP + (room.y - TOP - field.y) / 2} + _shake_vec, cell, density};
    return {band, band};
}

BoardView::Shown BoardView::_shown() const {
    Shown out;
    const bool online = Net->is_connected_to_server() && Net->our_slot > 0;
    if (online) out.slot = Net->our_slot;
    out.title = seat_title(out.slot, online ? seat_name(out.slot) : this_player().nick, Net->team);
    out.accent = Palette->player_accent(out.slot);
    return out;
}

// ---- All layers, from the ground up ----

void BoardView::draw(Canvas& c) {
    const int64_t start = now_us();
    if (Palette->block_style == "bevel") c.set_filter(Filter::smooth);
    const Band band = _lay_out(c.density());
    if (grid.cell <= 0) return;
    const Rect field = grid.field();
    const bool covered = band.side > 0;
    const Rect panel = field.grown(covered ? 0.02f * std::max(field.w, field.h) : MARGIN);
    const Rect frame =
        covered ? Rect(field.x - band.side, field.y - band.top, field.w + 2 * band.side, field.h + 2 * band.top)
                : panel;
    const Shown shown = _shown();

    _draw_ground(c, panel);
    _draw_frame(c, panel, band, shown);
    _draw_title(c, field.y - band.top, shown);
    if (Game->targets.chosen == shown.slot && !Game->opp_fields.empty()) {   // without opponents there is no target
        _draw_target_marker(c, panel);
        redraw();   // the marker pulses
    }
    const int64_t field_start = now_us();
    _draw_field(c);
    _field_us = now_us() - field_start;

    if (_assist_on()) _draw_assist(c);
    if (Game->orbit.on) _draw_seam(c);
    _draw_next_in_well(c);
    _draw_ghost_piece(c);
    _draw_active_piece(c);
    _draw_events(c, frame, shown.accent);
    _draw_danger(c, panel);
    if (Game->lasting.shield()) draw_shield(c, grid);
    if (Game->lasting.blackout()) draw_blackout(c, grid, 0.9f);
    _words.draw(c, grid);   // above a blackout, so that the star trials can announce a god who brings one
    _draw_counters(c);
    if (Game->orbit.on) _draw_ball_mode(c);
    else if (_cap_full_t > 0)
        _draw_full_notice(c, tr("INVENTORY FULL"), tr("that special was lost - use or discard one"));
    if (Game->paused && Game->playing) _draw_paused(c);
    _draw_us = now_us() - start;
}

void BoardView::_draw_ground(Canvas& c, Rect panel) const {
    const Rect field = grid.field();
    const bool classic = Palette->block_style == "bevel";
    if (classic) {
        draw_raised(c, panel, Palette->BG_PANEL.alpha(1).lighter(0.12f));
        c.fill(field, well_color());
    } else c.fill(panel, well_color().alpha(Cosmetics->frame_covers_all() ? 1 : 0.9f));
    if (const Picture picture = Palette->field_bg.empty() ? Picture() : load_picture(Palette->field_bg)) {
        c.fill(field, {0, 0, 0});
        c.picture(picture, field);
    }
    if (const std::string style = Cosmetics->well_style(); style != "none")
        WellBackdrop::draw(c, field, style, double(now_ms()) / 1000, grid.cell);
}

void BoardView::_draw_frame(Canvas& c, Rect panel, Band band, const Shown& shown) const {
    const Rect field = grid.field();
    const std::string frame = Cosmetics->field_frame();
    if (band.side > 0) {
        const float lit = _vines_t / VINES_DUR;
        return FieldFrame{.id = frame,
            .field = field,
            .band = {band.side, band.top},
            .seat = shown.slot,
            .color = shown.accent,
            .pulse = lit * lit,
            .tilt = _shake_vec}
            .draw(c);
    }
    if (Palette->block_style == "bevel") draw_sunken_frame(c, field.grown(2), 2);
    else if (frame != "cosmic") draw_neon_frame(c, panel, Palette->NEON_CYAN);
    if (frame != "none") draw_cos_frame(c, panel.grown(1), frame);
}

void BoardView::_draw_title(Canvas& c, float frame_top, const Shown& shown) {
    const Rect field = grid.field();
    // joined: the bar touches the rim, as a window's title does
    const bool covered = frame_top < field.y, joined = !covered && Palette->block_style == "bevel";
    const float line = covered ? 0 : 4;   // width of the neon frame
    const float reach = covered ? field.y - frame_top : MARGIN;
    const Rect bar{field.x - reach, frame_top - NAME_BAR_GAP - BAR_HEIGHT - line, field.w + 2 * reach,
        BAR_HEIGHT + (joined ? line : 0)};
    _title_bar = bar;
    Box box{.fill = shown.accent.alpha(0.9f), .radius = joined ? 0.f : 6.f};
    Color ink = badge_ink(shown.accent);
    if (Palette->chrome == "winxp") box = {.fill = {0.03f, 0.14f, 0.42f}}, ink = {1, 1, 1};
    c.box(bar, box);
    const float beside = _title_covered.right() + 8;
    const bool moves = _title_covered.meets(bar) && beside + LEAST_TITLE < bar.right();
    const float x = moves ? std::max(beside, bar.x + 8) : bar.x + 8;
    c.text({x, bar.center().y + 6}, shown.title, {.size = 18, .color = ink, .font = I18n->title_font(600)},
        Align::start, bar.right() - 6 - x);
}
void BoardView::keep_title_off(Rect covered) {
    if (std::exchange(_title_covered, covered) != covered) redraw();
}

void BoardView::_draw_target_marker(Canvas& c, Rect panel) const {
    const Color yellow = Palette->NEON_YELLOW;
    const float pulse = 0.55f + 0.45f * swing(0.005), arm = std::max(12.f, 1.4f * grid.cell);
    const Rect edge = panel.grown(3);
    c.fill(panel, yellow.alpha(0.1f + 0.12f * pulse));
    c.outline(edge, yellow.alpha(pulse), 4);
    corner_marks(c, edge, -arm, yellow, 4);
    c.text({panel.center().x, grid.origin.y + 22}, tr("▼ YOU — TARGET"),
        {.size = 18, .color = yellow, .font = I18n->title_font(700), .shadow = SHADOW.alpha(0.85f)}, Align::center);
}

void BoardView::_draw_field(Canvas& c) {
    _draw_grid(c);
    if (_death_t >= 0) {
        _way = "death";
        _draw_death(c);
    } else if (_cascade) {
        _way = "cascade";
        draw_cascade(c, *_cascade, grid);
    } else if (effects().multimesh_field && !_skin_animated()
               && (!effects().multimesh_keep_skins || _has_plain_cells())) {
        _way = "mmesh";
        _draw_plain_stack(c);
    } else _draw_kept_stack(c);
    _draw_brand_fx(c);
    _draw_wobbles(c);
    if (_ko) KoFinisher::draw(c, _ko, grid.origin, grid.cell);
}

void BoardView::_draw_ghost_piece(Canvas& c) const {
    if (!effects().fx_ghost || !_has_piece() || _assist_on()) return;
    const int landing = Game->ghost_row();
    if (landing == Game->active.row) return;
    const Cells& cells = Game->active_cells();
    if (Cosmetics->ghost_style() == "raycast") {
        std::vector<RayCell> rays;
        for (const Cell& cell : cells) rays.push_back({Game->wrap_col(Game->active.col + cell.x), cell.y});
        if (!rays.empty())
            draw_raycast(
                c, grid, rays, Game->active.row, landing, ghost_tint(Palette->block_color(cells.front().v)), _slide_px);
        return;
    }
    for (const Cell& cell : cells)
        draw_ghost(c, grid, Game->wrap_col(Game->active.col + cell.x), landing + cell.y, cell.v, _slide_px);
}

void BoardView::_draw_active_piece(Canvas& c) {
    if (!_has_piece()) return;
    const Cells& cells = Game->active_cells();
    const float left = _spawn_t / SPAWN_DUR, torn = Game->piece_is_torn() ? 0.72f : 1;
    const Vec2 middle = _piece_middle();
    const CellPainter painter;
    for (const Cell& cell : cells) {
        const SpawnLook look =
            left > 0 ? spawn_look(_spawn_style, left, Vec2{float(cell.x), float(cell.y)} - middle, grid.cell)
                     : SpawnLook();
        painter.block(c, grid, Game->wrap_col(Game->active.col + cell.x), Game->active.row + cell.y, cell.v,
            look.alpha * torn, _piece_shift() + look.moved, true);
    }
    if (left > 0)
        _draw_spawn_fx(c, left,
            _piece_shift() + (_spawn_style == "rise" ? spawn_look(_spawn_style, left, {}, grid.cell).moved : Vec2()));
}

void BoardView::_draw_events(Canvas& c, Rect frame, Color accent) {
    _draw_flash(c);
    _particles.draw(c);
    _draw_hit_flash(c);
    if (_special) _draw_special_fx(c, std::clamp(_special_t / SPECIAL_DUR, 0.f, 1.f));
    _draw_waves(c);
    for (const ClearFx& fx : _clear_fx) draw_clear_fx(c, fx, grid);
    _draw_grav_ripple(c);
    for (DropFx& fx : _drop_fx) draw_drop_fx(c, fx, grid);
    for (const SettleFx& fx : _settle) draw_settle(c, fx, grid);
    _draw_levelup(c);
    draw_starburst(c, grid.field(), _starburst_t / STARBURST_DUR);
    _draw_telegraph(c);
    _draw_tut_ghost(c);
    _draw_garbage_warn(c);
    _draw_bump_segments(c, accent, frame);
}

void BoardView::_draw_danger(Canvas& c, Rect panel) const {
    if (_danger <= 0.01f) return;
    // The square root makes the glow visible as soon as danger begins
    const float pulse = 0.55f + 0.45f * swing(0.012),
                alpha = std::sqrt(_danger) * (0.3f + 0.5f * pulse) * effects().ambience_mul();
    const Color red{1, 0.12f, 0.18f};
    c.box(panel.grown(3),
        {.edge = red.alpha(alpha), .glow = red.alpha(alpha), .radius = 4, .border = 5, .glow_size = 18});
    c.fill(grid.field(), red.alpha(0.12f * alpha));
}

void draw_shield(Canvas& c, const FieldGrid& grid) {
    const float pulse = 0.5f + 0.5f * swing(0.006);
    c.outline(grid.field().grown(3), Palette->NEON_CYAN.alpha(0.3f + 0.4f * pulse), 3);
    c.fill(grid.field(), Palette->NEON_CYAN.alpha(0.05f + 0.05f * pulse));
}

void draw_blackout(Canvas& c, const FieldGrid& grid, float dark) {
    const Rect field = grid.field();
    const float seconds = float(now_ms() % 3'600'000) / 1000;
    c.fill(field, {0.09f, 0.1f, 0.15f, dark});
    for (int i = 0; i < 6; ++i) {
        const float across = field.w * (1.7f + 0.2f * float(i % 3)), way = field.w + across;
        const float x = wrap(seconds * float(9 + 4 * (i * 2 % 5)) + 0.37f * float(i) * way, way) - across;
        const float y = field.h * (0.15f * float(i) - 0.08f) + std::sin(0.4f * seconds + float(i)) * 0.5f * grid.cell;
        draw_cloud(c, Rect(field.at() + Vec2{x, y}, {across, 0.5f * across}), field, {0.72f, 0.76f, 0.86f, 0.4f});
    }
}

void BoardView::_draw_counters(Canvas& c) const {
    const float size = std::floor(std::max(11.f, 0.5f * grid.cell));
    Vec2 at = grid.origin + Vec2{4, 3 + size};
    const auto line = [&](const std::string& text, Color color) {
        c.text(at, text, {.size = size, .color = color, .shadow = SHADOW.alpha(0.6f)});
        at.y += size + 3;
    };
    if (Game->lasting.blackout()) line(tr("BLACKOUT %.0f", std::ceil(Game->lasting.blackout_left())), {1, 1, 1, 0.85f});
    if (Game->lasting.shield()) line(tr("SHIELD %.0f", std::ceil(Game->lasting.shield_left())), {0.4f, 0.9f, 1, 0.9f});
}

void BoardView::_draw_full_notice(Canvas& c, std::string_view text, std::string_view hint) const {
    const Rect field = grid.field();
    const float left = std::clamp(_cap_full_t / FULL_NOTICE, 0.f, 1.f),
                size = std::floor(std::max(12.f, 0.62f * grid.cell)),
                small = std::floor(std::max(11.f, 0.5f * grid.cell));
    Vec2 at{field.center().x, field.y + 0.47f * field.h};   // below the rising words
    c.text(at, text,
        {.size = size,
            .color = FULL_RED.alpha(left),
            .font = I18n->title_font(700),
            .shadow = SHADOW.alpha(0.7f * left)},
        Align::center);
    at.y += size;
    for (const std::string& line : I18n->ui_font().wrap(hint, small, field.w - 12)) {
        c.text(at, line,
            {.size = small, .color = Color{0.95f, 0.85f, 0.85f, left}, .shadow = SHADOW.alpha(0.7f * left)},
            Align::center);
        at.y += 1.25f * small;
    }
}

void BoardView::_draw_paused(Canvas& c) const {
    const Rect field = grid.field();
    c.fill(field, SHADOW.alpha(0.45f));
    const float size = std::floor(std::max(14.f, 0.9f * grid.cell));
    c.text(field.center(), tr("PAUSED"),
        {.size = size,
            .color = Palette->NEON_YELLOW,
            .font = I18n->title_font(700),
            .shadow = SHADOW.alpha(0.7f),
            .shadow_shift = {2, 2}},
        Align::center);
}
