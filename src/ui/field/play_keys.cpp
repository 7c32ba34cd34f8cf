#include "ui/field/play_keys.h"
#include "base/clock.h"
#include "core/audio.h"
#include "core/steering.h"
#include "game/game.h"
#include "net/net.h"

// Auto-repeat: the shortest interval, and the most steps within a frame
static constexpr int LEAST_ARR_MS = 8, MOST_STEPS = GameRules::W;
// For a player who is writing a line when a round begins: the longest pause between two of its keys, and the longest
// time after the round's start in which keys still count as text
static constexpr int PAUSE_MS = 800, TYPES_ON_MS = 3000;

void turn_piece(int dir) {
    const int before = Game->active.rot;
    Game->rotate(dir);
    if (Game->active.rot != before) Audio->play_sfx("rotate");
}
bool drop_piece() {
    if (!Game->hard_drop()) return false;
    Audio->play_sfx("drop");
    return true;
}

void fire_blaster() {
    if (Game->orbit.fire()) Audio->play_cue("orbit_shot");
}

PlayKeys::PlayKeys() {
    each_frame(this, [this](float seconds) { _step(seconds); });
    Game->piece_spawned.connect(this, [this] { _play.new_piece = true; });
    const auto begin = [this] {
        _play = {};
        _types_until = scene.typing() && now_ms() - _typed_ms < PAUSE_MS ? now_ms() + TYPES_ON_MS : 0;
        _capture();
        // The key that started the round must not move the piece, even if it is released within this frame
        for (const std::string_view action : ACTIONS)
            if (held(action)) _prev.insert(action);
    };
    Game->game_started.connect(this, begin);
    Net->ingame.connect(this, begin);
}
void PlayKeys::play_on(Control& well) {
    _well = well;
    well.first_look.connect(this, &PlayKeys::_on_event);
}

bool PlayKeys::_is_covered() const {
    const Control* dialog = scene.modal();
    return dialog && !dialog->contains(_well.get());
}
bool PlayKeys::_is_free() const {
    return Game->playing && _well && _well->shown() && !scene.typing() && !_is_covered() && !Game->journey.frozen()
        && free();
}
bool PlayKeys::_is_new(std::string_view action) const { return held(action) && !_prev.contains(action); }

void PlayKeys::_capture() {
    for (const std::string_view action : ACTIONS) {
        if (held(action, false)) _prev.insert(action);
        else _prev.erase(action);
    }
    _let_go.clear();
}

void PlayKeys::_step(float seconds) {
    // The key that closed a dialog must not move the piece
    const bool uncovered = std::exchange(_covered, _is_covered());
    if (_is_free() && !uncovered) _act(seconds);
    else _play.drop_das = -1;
    if (!Game->playing) _play = {};
    _capture();
}

static bool has_piece() { return Game->active.type != 0; }
// True for up on the D-pad in ball mode; in other modes this button drops the piece
static bool fires_blaster(const Event& e) {
    return e.kind == Event::pad_down && e.button == Pad::up && Game->orbit.on
        && steering().pad_twin_active("fire_shot");
}

// ---- The press ----

// A round may begin while the player is writing to the room. The keys that he goes on to type must not move the piece:
// until the line is sent, he pauses, or he presses a key that types nothing.
bool PlayKeys::_is_typed_on(const Event& e) {
    if ((e.kind != Event::key_down && e.kind != Event::typing) || e.key == Key::shift) return false;
    const int64_t now = now_ms();
    const bool writes = scene.typing(), sends = e.key == Key::enter || e.key == Key::keypad_enter,
               part_of_text =
                   e.kind == Event::typing || e.key == Key::backspace || (e.key >= Key::space && e.key < Key::del),
               typed_on = !writes && (part_of_text || sends) && now < _types_until && now - _typed_ms < PAUSE_MS;
    if (!typed_on || sends) _types_until = 0;
    _typed_ms = part_of_text && (writes || typed_on) ? now : 0;
    return typed_on;
}

void PlayKeys::_on_event(Event& e) {
    if (e.kind < Event::key_down) return;   // other controls handle mouse and touch
    // A key that was released and pressed within one frame counts as a new press
    for (const std::string_view action : ACTIONS) {
        if (e.releases(action) && !held(action, false)) _let_go.insert(action);
        else if (e.presses(action) && _let_go.contains(action)) _prev.erase(action);
    }
    // Some keys are not for play: a text, Alt+Enter for the window, the chat's Enter
    const bool typed_on = _is_typed_on(e);
    if (typed_on || !_is_free() || (e.kind == Event::key_down && e.alt)) {
        // The key counts as held already, so it does nothing even if play goes on within this frame
        for (const std::string_view action : ACTIONS)
            if (e.presses(action)) _prev.insert(action);
        e.used |= typed_on;
        return;
    }
    if (fires_blaster(e)) {
        fire_blaster();
        _prev.insert("hard_drop");   // this press must not drop the piece, too
        e.used = true;
        return;
    }
    const auto is_first = [&](std::string_view action) { return e.presses(action) && !_prev.contains(action); };
    for (const auto& [action, dir] : {std::pair("rotate_cw", 1), std::pair("rotate_ccw", -1)}) {
        if (!e.presses(action)) continue;
        turn_piece(dir);
        e.used = true;
        return;
    }
    for (const auto& [action, dx] : {std::pair("move_left", -1), std::pair("move_right", 1)}) {
        if (!is_first(action)) continue;
        _play.move_active = dx;
        _play.das_t = now_ms() + steering().das_ms;
        _play.arr_t = 0;
        _play.buf_dx = has_piece() ? 0 : dx;
        if (has_piece()) {
            Game->move(dx);
            _play.new_piece = false;   // this press was the new piece's first step
        }
        e.used = true;
        return;
    }
    if (is_first("hard_drop") && !has_piece() && !Game->paused) _play.buf_hard_drop = e.used = true;
    if (e.used || e.kind != Event::key_down) return;
    // During play, neither the game's keys nor arrows move the focus.
    e.used = e.key == Key::left || e.key == Key::right || e.key == Key::up || e.key == Key::down
          || std::any_of(std::begin(ACTIONS), std::end(ACTIONS),
              [&](std::string_view action) { return e.presses(action) || e.repeats(action); });
}

// ---- Once a frame ----

bool PlayKeys::_acts(std::string_view action, float seconds, Pace pace) {
    const auto left = _play.repeat_t.find(action);
    if (!held(action)) {
        if (left != _play.repeat_t.end()) _play.repeat_t.erase(left);
        return false;
    }
    float& wait = left != _play.repeat_t.end() ? left->second : _play.repeat_t.emplace(action, pace.das).first->second;
    if (_is_new(action)) {
        wait = pace.das;
        return pace.at_once;
    }
    wait -= seconds;
    if (wait > 0) return false;
    wait = pace.arr;
    return true;
}
void PlayKeys::_act(float seconds) {
    if (_play.buf_hard_drop && has_piece()) {
        _play.buf_hard_drop = false;
        drop_piece();
        _play.drop_das = DROP_DAS;
        _prev.insert("hard_drop");   // this press must not drop the next piece, too
    }
    if (_is_new("hold_piece")) {
        const bool before = _play.new_piece;
        Game->hold();
        _play.new_piece = before;   // an exchange with the held piece doesn't interrupt a held direction
    }
    if (_is_new("squad_swap")) Game->mission.swap(1);
    _pick_target();
    // Missions have no targets
    if (_is_new("special_fire") && Game->solo_mode != "episode") Game->fire_at_target();
    if (_is_new("revenge")) Game->use_special_revenge();
    if (_is_new("fire_shot")) fire_blaster();
    if (_is_new("vs_super")) Game->tricks.fire_super();
    if (_is_new("vs_taunt")) Game->tricks.taunt();

    constexpr Pace usual{REPEAT_DAS, REPEAT_ARR, true}, attack{ATK_DAS, ATK_ARR, true}, turn{ROT_DAS, ROT_ARR, false};
    if (_acts("discard_special", seconds, usual)) Game->discard_special();
    for (const auto& [action, dir] : {std::pair("far_left", -1), std::pair("far_right", 1)}) {
        if (!_acts(action, seconds, usual)) continue;
        Game->slam(dir);
        drop_piece();
    }
    if (_is_new("next_rotate_cw")) Game->rotate_next(1);
    if (_is_new("next_rotate_ccw")) Game->rotate_next(-1);
    for (const auto& [action, dir] : {std::pair("rotate_cw", 1), std::pair("rotate_ccw", -1)}) {
        if (!has_piece()) _play.repeat_t.erase(action);   // each piece waits for the full delay again
        else if (_acts(action, seconds, turn)) Game->rotate(dir);
    }
    for (int n = 1; n <= 6; ++n) {
        if (!_acts("attack_" + std::to_string(n), seconds, attack)) continue;
        if (const int slot = Game->targets.seat_for_key(n); slot > 0) Game->use_special(slot);
    }
    _drop(seconds);
    if (_play.drop_das >= 0) return;   // while a held drop repeats, nothing else moves the piece
    _move_aside();
    _soft_drop(seconds);
}

void PlayKeys::_pick_target() {
    const int dir = _is_new("target_prev") ? -1 : _is_new("target_next") ? 1 : 0;
    if (!dir) return;
    if (Game->solo_mode == "episode" && Game->mission.runner) Game->mission.swap(dir);
    else if (Game->versus_active() && steering().pad_twin_active(dir < 0 ? "vs_taunt" : "vs_super"))
        dir < 0 ? Game->tricks.taunt() : Game->tricks.fire_super();
    else Game->targets.cycle(dir);
}

// A key that was already down when play began does nothing until it is pressed again: it may have started the round.
void PlayKeys::_drop(float seconds) {
    if (!held("hard_drop")) _play.drop_das = -1;
    else if (_is_new("hard_drop")) {
        drop_piece();
        _play.drop_das = Game->paused ? -1 : DROP_DAS;
    } else if (_play.drop_das > 0) _play.drop_das = std::max(0.f, _play.drop_das - seconds);
    else if (_play.drop_das == 0 && has_piece()) drop_piece();
}

void PlayKeys::_soft_drop(float seconds) {
    if (!held("soft_drop")) {
        _play.soft_timer = 0;
        return;
    }
    // How many seconds too late this row comes, below 0: it is not due yet. The next row then comes sooner by this time
    const float late = _play.soft_timer > 0 ? seconds - _play.soft_timer : 0;
    _play.soft_timer = std::max(0.f, late < 0 ? -late : float(steering().soft_drop_ms) / 1000 - late);
    if (late >= 0) Game->soft_drop();
}

void PlayKeys::_move_aside() {
    const bool left = held("move_left"), right = held("move_right");
    const int before = _play.move_active;
    if (_is_new("move_left")) _play.move_active = -1;
    if (_is_new("move_right")) _play.move_active = 1;
    // After the newer of two held directions is released, the older one moves the piece again
    if ((_play.move_active < 0 && !left) || (_play.move_active > 0 && !right))
        _play.move_active = left ? -1 : right ? 1 : 0;

    const int64_t now = now_ms(), arr = std::max(LEAST_ARR_MS, steering().arr_ms);
    if (_play.move_active && _play.move_active != before) {
        _play.buf_dx = _play.move_active;
        _play.das_t = now + steering().das_ms;
        _play.arr_t = 0;
    }
    const bool there = has_piece();
    if (there && std::exchange(_play.new_piece, false)) {   // a held direction moves each new piece at once
        _play.arr_t = 0;
        if (_play.move_active && !_play.buf_dx) _play.buf_dx = _play.move_active;
    }
    if (_play.buf_dx) {
        if (!there) return;
        Game->move(std::exchange(_play.buf_dx, 0));
        if (_play.move_active && now >= _play.das_t) _play.arr_t = now + arr;
        return;
    }
    if (!_play.move_active || !there || now < _play.das_t) return;
    if (!_play.arr_t) {   // the first repeat is due at the end of the delay, which may lie before this frame
        if (!Game->move(_play.move_active)) return;
        _play.arr_t = _play.das_t + arr;
    }
    for (int i = 0; now >= _play.arr_t && i < MOST_STEPS; ++i) {
        if (!Game->move(_play.move_active)) {
            _play.arr_t = now + arr;
            return;
        }
        _play.arr_t += arr;
    }
}
