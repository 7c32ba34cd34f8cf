// Play by keys and pad. What must act at once (turns, the first step aside, a drop between two pieces) acts on the press;
// what depends on holding is looked up once a frame.
#include "base/clock.h"
#include "core/audio.h"
#include "core/cosmetics.h"
#include "core/settings.h"
#include "ui/field/board_view.h"

static constexpr int LEAST_ARR_MS = 8, MOST_STEPS = FieldGrid::W;   // of auto-repeat within a frame

bool BoardView::_gate_open() const { return Game->playing && !scene.typing() && !_is_covered() && !Game->journey_frozen() && !Game->emote_wheel_open; }
bool BoardView::_is_covered() const {
    const Control* dialog = scene.modal();
    return dialog && !dialog->contains(this);
}
bool BoardView::_is_new(std::string_view action) const { return held(action) && !_prev.contains(action); }

void BoardView::_capture_prev() {
    for (const std::string_view action : GAME_ACTIONS) {
        if (held(action, false)) _prev.insert(action);
        else _prev.erase(action);
    }
    _let_go.clear();
}
// A view made within a round goes on where the last one stopped: a held direction needs no new press.
void BoardView::_take_over_keys() {
    _capture_prev();
    _move_active = int(held("move_right")) - int(held("move_left"));
    _das_t = now_ms() + Settings->das_ms;
}
void BoardView::_forget_input() {
    _buf_dx = _move_active = 0;
    _new_piece = _buf_hard_drop = false;
    _drop_das = -1;
}

// ---- The press ----

void BoardView::_on_event(Event& e) {
    if (e.kind == Event::press && e.touch() && shown() && _title_bar.has(e.at)) {
        _emit_own_profile();
        e.used = true;
        return;
    }
    if (e.kind < Event::key_down) return;          // mouse and fingers steer elsewhere
    for (const std::string_view action : GAME_ACTIONS) {     // up and down again within a frame is a press of its own
        if (e.releases(action) && !held(action, false)) _let_go.insert(action);
        else if (e.presses(action) && _let_go.contains(action)) _prev.erase(action);
    }
    if (!_gate_open() || (e.kind == Event::key_down && e.alt)) {     // Alt+Enter is for the window, a chat's Enter sends its line: such a key
        for (const std::string_view action : GAME_ACTIONS)   // counts as pressed long ago, also when the way is free within this frame
            if (e.presses(action)) _prev.insert(action);
        return;
    }
    const auto is_first = [&](std::string_view action) { return e.presses(action) && !_prev.contains(action); };
    for (const auto& [action, dir] : {std::pair("rotate_cw", 1), std::pair("rotate_ccw", -1)}) {
        if (!e.presses(action)) continue;
        Game->rotate(dir);
        if (_has_piece()) Audio->play_sfx("rotate");
        e.used = true;
        return;
    }
    for (const auto& [action, dx] : {std::pair("move_left", -1), std::pair("move_right", 1)}) {
        if (!is_first(action)) continue;
        _move_active = dx;
        _das_t = now_ms() + Settings->das_ms;
        _arr_t = 0;
        _buf_dx = _has_piece() ? 0 : dx;
        if (_has_piece()) {
            Game->move(dx);
            _new_piece = false;                    // it has had its step
        }
        e.used = true;
        return;
    }
    if (is_first("hard_drop") && !_has_piece() && !Game->paused) _buf_hard_drop = e.used = true;
    if (e.used || e.kind != Event::key_down) return;
    // While we play, no key of the game and no arrow moves the focus.
    e.used = e.key == Key::left || e.key == Key::right || e.key == Key::up || e.key == Key::down ||
             std::any_of(std::begin(GAME_ACTIONS), std::end(GAME_ACTIONS), [&](std::string_view action) { return e.presses(action) || e.repeats(action); });
}

// ---- Once a frame ----

bool BoardView::_acts(std::string_view action, float seconds, Pace pace) {
    const auto left = _repeat_t.find(action);
    if (!held(action)) {
        if (left != _repeat_t.end()) _repeat_t.erase(left);
        return false;
    }
    float& wait = left != _repeat_t.end() ? left->second : _repeat_t.emplace(action, pace.das).first->second;
    if (_is_new(action)) {
        wait = pace.das;
        return pace.at_once;
    }
    wait -= seconds;
    if (wait > 0) return false;
    wait = pace.arr;
    return true;
}
bool BoardView::_drop() {
    if (!Game->hard_drop()) return false;
    Audio->play_sfx("drop");
    return true;
}

void BoardView::_handle_input(float seconds) {
    if (_buf_hard_drop && _has_piece()) {
        _buf_hard_drop = false;
        _drop();
        _drop_das = DROP_DAS;
        _prev.insert("hard_drop");                 // the press is spent, or it would take the next piece too
    }
    if (_is_new("hold_piece")) {
        const bool before = _new_piece;
        Game->hold();
        _new_piece = before;                       // an exchange is no gap: a held direction goes on as it was
    }
    if (_is_new("squad_swap")) Game->episode_swap(1);
    _handle_targets();
    if (_is_new("special_fire") && Game->solo_mode != "episode") Game->fire_at_target();   // missions have no targets
    if (_is_new("revenge")) Game->use_special_revenge();
    if (_is_new("fire_shot") && Game->fire_shot()) Audio->play_cue("orbit_shot");
    if (_is_new("vs_super")) Game->vs_fire_super();
    if (_is_new("vs_taunt")) Game->vs_taunt();

    constexpr Pace usual{REPEAT_DAS, REPEAT_ARR, true}, attack{ATK_DAS, ATK_ARR, true}, turn{ROT_DAS, ROT_ARR, false};
    if (_acts("discard_special", seconds, usual)) Game->discard_special();
    for (const auto& [action, dir] : {std::pair("far_left", -1), std::pair("far_right", 1)}) {
        if (!_acts(action, seconds, usual)) continue;
        Game->slam(dir);
        _drop();
    }
    if (_is_new("next_rotate_cw")) Game->rotate_next(1);
    if (_is_new("next_rotate_ccw")) Game->rotate_next(-1);
    for (const auto& [action, dir] : {std::pair("rotate_cw", 1), std::pair("rotate_ccw", -1)}) {
        if (!_has_piece()) _repeat_t.erase(action);          // every piece waits the full time again
        else if (_acts(action, seconds, turn)) Game->rotate(dir);
    }
    for (int n = 1; n <= 6; ++n) {
        if (!_acts("attack_" + std::to_string(n), seconds, attack)) continue;
        if (const int slot = Game->target_slot_for_key(n); slot > 0) Game->use_special(slot);
    }
    _handle_hard_drop(seconds);
    if (held("hard_drop")) return;
    _handle_sideways();
    _handle_soft_drop(seconds);
}

void BoardView::_handle_targets() {
    const int dir = _is_new("target_prev") ? -1 : _is_new("target_next") ? 1 : 0;
    if (!dir) return;
    if (Game->solo_mode == "episode" && Game->episode) Game->episode_swap(dir);
    else if (Game->versus_active() && Settings->pad_twin_active(dir < 0 ? "vs_taunt" : "vs_super")) dir < 0 ? Game->vs_taunt() : Game->vs_fire_super();
    else Game->cycle_target(dir);
}

// A key that was down before play began does nothing until it is pressed again: it may be the one that started the round.
void BoardView::_handle_hard_drop(float seconds) {
    if (!held("hard_drop")) _drop_das = -1;
    else if (_is_new("hard_drop")) {
        _drop();
        _drop_das = Game->paused ? -1 : DROP_DAS;
    } else if (_drop_das > 0) _drop_das = std::max(0.f, _drop_das - seconds);
    else if (_drop_das == 0 && _has_piece()) _drop();
}

void BoardView::_handle_soft_drop(float seconds) {
    if (!held("soft_drop")) {
        _soft_timer = 0;
        return;
    }
    const float late = _soft_timer > 0 ? seconds - _soft_timer : 0;   // of this row; the next one comes sooner by as much
    _soft_timer = std::max(0.f, late < 0 ? -late : float(Settings->soft_drop_ms) / 1000 - late);
    if (late >= 0) Game->soft_drop();
}

void BoardView::_handle_sideways() {
    const bool left = held("move_left"), right = held("move_right");
    const int before = _move_active;
    if (_is_new("move_left")) _move_active = -1;
    if (_is_new("move_right")) _move_active = 1;
    if ((_move_active < 0 && !left) || (_move_active > 0 && !right)) _move_active = left ? -1 : right ? 1 : 0;   // the older of two gets its turn back

    const int64_t now = now_ms(), arr = std::max(LEAST_ARR_MS, Settings->arr_ms);
    if (_move_active && _move_active != before) {
        _buf_dx = _move_active;
        _das_t = now + Settings->das_ms;
        _arr_t = 0;
    }
    const bool has_piece = _has_piece();
    if (has_piece && std::exchange(_new_piece, false)) {     // a held direction moves each new piece at once
        _arr_t = 0;
        if (_move_active && !_buf_dx) _buf_dx = _move_active;
    }
    if (_buf_dx) {
        if (!has_piece) return;
        Game->move(std::exchange(_buf_dx, 0));
        if (_move_active && now >= _das_t) _arr_t = now + arr;
        return;
    }
    if (!_move_active || !has_piece || now < _das_t) return;
    if (!_arr_t) {                                 // counted from when the delay ran out, whatever the frames
        if (!Game->move(_move_active)) return;
        _arr_t = _das_t + arr;
    }
    for (int i = 0; now >= _arr_t && i < MOST_STEPS; ++i) {
        if (!Game->move(_move_active)) {
            _arr_t = now + arr;
            return;
        }
        _arr_t += arr;
    }
}

// ---- Where the piece is drawn ----

void BoardView::_update_slide(float seconds) {
    const Piece& piece = Game->active;
    const bool dragged = Device::mobile() && Settings->touch_scheme == 0;   // then it lies under the finger
    if (!piece.type || piece.type != _slide_type || !Settings->smooth_slide || dragged) {
        _slide_px = 0;
        _slide_col = piece.col;
        _slide_type = piece.type;
        return;
    }
    if (piece.col != _slide_col) {
        _slide_px = std::clamp(_slide_px - float(piece.col - _slide_col) * grid.cell, -grid.cell, grid.cell);
        _slide_col = piece.col;
    }
    if (_slide_px == 0) return;
    const float way = SLIDE_CELLS_PER_SEC * grid.cell * seconds;
    _slide_px = _slide_px > 0 ? std::max(0.f, _slide_px - way) : std::min(0.f, _slide_px + way);
    redraw();
}
float BoardView::_fall_shift() const { return Settings->smooth_fall ? Game->fall_progress() * grid.cell : 0; }
Vec2 BoardView::_piece_middle() {
    const Cells& cells = Game->active_cells();
    Vec2 middle;
    for (const Cell& cell : cells) middle = middle + Vec2{float(cell.x), float(cell.y)} * (1 / float(cells.size()));
    return middle;
}

// ---- Places ----

Rect BoardView::board_rect_global() const { return rect_in(scene.root(), field_rect_local()); }
Rect BoardView::field_rect_local() const { return grid.cell > 0 && _title_bar.w > 0 ? Rect(grid.origin, {W * grid.cell, H * grid.cell}) : Rect({}, size()); }
Rect BoardView::field_outer_rect_local() const {
    const Rect field = field_rect_local();
    if (grid.cell <= 0 || _title_bar.w <= 0) return field;
    return field.grown(Cosmetics->frame_covers_all() ? CosmeticStore::frame_field_k(Cosmetics->field_frame()) * field.w : MARGIN + 2.5f);
}
Rect BoardView::active_piece_rect_local() const {
    if (!_has_piece() || grid.cell <= 0) return {};
    float left = 1e9f, top = 1e9f, right = -1e9f, bottom = -1e9f;
    for (const Cell& cell : Game->active_cells()) {
        const Vec2 at = grid.origin + Vec2{float(Game->wrap_col(Game->active.col + cell.x) - 1), float(Game->active.row + cell.y - 1)} * grid.cell + _piece_shift();
        left = std::min(left, at.x), right = std::max(right, at.x + grid.cell);
        top = std::min(top, at.y), bottom = std::max(bottom, at.y + grid.cell);
    }
    return {left, top, right - left, bottom - top};
}
