#include "ui/play/touch_bar.h"
#include "core/audio.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/steering.h"
#include "game/game.h"
#include "game/runner.h"
#include "net/net.h"
#include "ui/field/play_keys.h"
#include "ui/kit/kit.h"
#include "ui/play/touch_input.h"
#include <algorithm>
#include <cmath>

static constexpr float GAP = 8, LEAST_WIDTH = 78, DIMMED = 0.45f;
static constexpr float LEAST_TEXT = 13;   // a sign takes the place of smaller words
static constexpr int MOST_REPEATS = 24;   // in one frame

static float button_height() { return phone_is_upright() ? 60 : 50; }   // upright, there is room enough

// Opaque: the wells' glow and a busy backdrop lie behind them.
static Look button_look(const std::string& label, float width) {
    Look look = glass_look(Palette->NEON_CYAN);
    look.ink.size = utf8_length(label) <= 1 ? 24 : 16;
    if (phone_is_upright()) {   // up to eight share the width, and words are long in some languages
        look.normal.box->inner = {0, 4, 0, 4};
        const float needed = I18n->title_font(600).width(label, look.ink.size), room = width - 6;
        if (needed > room) look.ink.size = std::max(8.f, std::floor(look.ink.size * room / needed));
    }
    if (!classic_chrome()) {
        const Color panel = Palette->BG_PANEL.alpha(0.94f), accent = Palette->NEON_CYAN.alpha(0.94f);
        look.normal.box->fill = panel;
        look.hover.box->fill = panel.mix(accent, 0.2f);
        look.pressed.box->fill = panel.mix(accent, 0.34f);
    }
    look.disabled = look.normal;   // the whole button is dimmed
    return look;
}

// ---- What there is ----

TouchBar::Kind TouchBar::_wanted() const {
    const bool online = Net->is_connected_to_server() && !Game->local_game;
    return {.moves = steering().touch_scheme == TouchInput::buttons,
        .split = steering().touch_split,
        .ball = online ? !Net->ball_mode.empty() : Game->orbit.on,
        .versus = Game->local_vs || (online && Net->versus_mode),
        .episode = Game->local_game && Game->solo_mode == "episode",
        .specials = _specials,
        .tall = phone_is_upright(),
        .width = scene.size().x};
}

std::vector<TouchBar::Deed> TouchBar::_moving() {
    const auto aside = [] { return Deed::Pace{steering().das_ms, steering().arr_ms}; };
    const auto down = [] { return Deed::Pace{steering().soft_drop_ms, steering().soft_drop_ms}; };
    return {
        {.label = "◀", .act = [] { Game->move(-1); }, .repeats = aside},
        {.label = "▶", .act = [] { Game->move(1); }, .repeats = aside},
        {.label = "⟳", .act = [] { turn_piece(1); }},
        {.label = "▼", .act = [] { Game->soft_drop(); }, .repeats = down},
        {.label = "⤓", .act = [] { drop_piece(); }},
    };
}

std::vector<TouchBar::Deed> TouchBar::_acting(const Kind& kind) {
    const bool tall = kind.tall;   // then there is no room for words beside the signs
    std::vector<Deed> all{{.label = tall ? Text("⟲") : Text("⟲  TURN"), .act = [] { turn_piece(-1); }},
        {.label = "HOLD", .act = [] { Game->hold(); }}};
    const auto armed = [] { return !Game->inventory.empty(); };
    if (kind.specials && !kind.episode) {
        all.push_back({.label = "SELF", .act = [] { Game->use_special(Net->our_slot); }, .ready = armed});
        all.push_back({.label = tall ? Text("⚔") : Text("⚔  REVENGE"),
            .act = [] { Game->use_special_revenge(); },
            .ready = armed});
        all.push_back({.label = "DISCARD", .act = [] { Game->discard_special(); }, .ready = armed, .sign = "discard"});
    }
    if (kind.ball)
        all.push_back({.label = "✷",
            .act = fire_blaster,
            .ready = [] { return Game->orbit.shots > 0; },
            .left = [] { return Game->orbit.shots; }});
    if (kind.episode)
        all.push_back({.label = "SWAP",
            .act = [] { Game->mission.swap(1); },
            .ready =
                [] {
                    const auto mission = Runner::running();
                    return mission && !mission->done && mission->swap_left() <= 0 && !Game->mission.held();
                }});
    if (kind.versus) {
        all.push_back({.label = "TAUNT",
            .act = [] { Game->tricks.taunt(); },
            .ready =
                [] {
                    return Game->versus_active() && Game->playing && Net->vs_taunts_ok && Game->tricks.taunt_ready()
                        && !Game->tricks.taunting();
                }});
        all.push_back({.label = "SUPER",
            .act = [] { Game->tricks.fire_super(); },
            .ready = [] { return Game->tricks.meter >= 1 && !Game->tricks.taunting(); }});
    }
    return all;
}

// ---- The buttons ----

static bool specials_now() { return !Game->inventory.empty() || Game->specials_in_play(); }
TouchBar::TouchBar() : _specials(specials_now()), _kind(_wanted()) {
    Game->game_started.connect(this, [this] { _specials = specials_now(); });
    _build();
}

void TouchBar::_build() {
    clear();
    _deeds.clear();
    _moves = _kind.moves ? _add(_moving()) : Line();
    _chip = _kind.episode ? nullptr : &add<NextSpecialChip>();
    _actions = _add(_acting(_kind));
    if (_chip) _actions.insert(_actions.begin(), _chip);
    _refresh();
    queue_layout();
}
TouchBar::Line TouchBar::_add(std::vector<Deed> deeds) {
    Line line;
    const float width = (_kind.width - 2 * GAP - (_chip ? button_height() : 0)) / float(deeds.size()) - GAP;
    for (Deed& deed : deeds) {
        Button& button = neon_button(*this, deed.label, Palette->NEON_CYAN);
        const Look look = button_look(deed.label.shown, width);
        button.set_look(look);
        if (*deed.sign && look.ink.size < LEAST_TEXT) {
            button.set_text(Text());
            set_sign(button, deed.sign, 24);
        }
        button.set_focus_mode(Focus::none);
        button.set_min_size({});
        button.went_down.connect(this, [this, i = _deeds.size()] {   // at once, before the finger lifts
            Deed& pressed = _deeds[i];
            if (pressed.repeats) pressed.wait = float(pressed.repeats().first_ms) / 1000;
            pressed.act();
        });
        deed.button = &button;
        line.push_back(&button);
        _deeds.push_back(std::move(deed));
    }
    return line;
}

void TouchBar::step(float seconds) {
    _specials |= specials_now();   // lessons hand specials out in the middle of a round
    if (std::exchange(_kind, _wanted()) != _kind) _build();
    for (Deed& deed : _deeds)
        if (deed.repeats && deed.button->down()) _repeat(deed, seconds);
    _refresh();
}
void TouchBar::_repeat(Deed& deed, float seconds) {
    deed.wait -= seconds;
    for (int times = 0; deed.wait <= 0 && times < MOST_REPEATS; ++times) {
        deed.wait += float(std::max(10, deed.repeats().next_ms)) / 1000;
        deed.act();
    }
}
void TouchBar::_refresh() {
    if (_chip) _chip->set_visible(specials_now());
    const bool plays = Game->playing && !Game->dead;
    for (const Deed& deed : _deeds) {
        const bool ready = plays && (!deed.ready || deed.ready());
        deed.button->set_disabled(!ready);
        deed.button->set_tint(Color().alpha(ready ? 1 : DIMMED));
        if (deed.left) deed.button->set_text(fmt("%s%d", deed.label.shown, deed.left()));
    }
}

// ---- Places ----

float TouchBar::_width_of(const Control& item, bool wide_chip) const {
    if (&item == _chip) return (wide_chip ? NextSpecialChip::WIDE : 1) * button_height();
    return std::max(LEAST_WIDTH, item.min_width());
}
float TouchBar::_width(const Line& line, bool wide_chip) const {
    float width = -GAP;
    for (const Control* item : line)
        if (item->visible()) width += GAP + _width_of(*item, wide_chip);
    return std::max(0.f, width);
}
bool TouchBar::_needs_two_lines(float width) const {
    return !_moves.empty() && _width(_moves, false) + GAP + _width(_actions, false) > width;
}
float TouchBar::measure_height(float width) const {
    return _needs_two_lines(width) ? 2 * button_height() + GAP : button_height();
}

void TouchBar::arrange() {
    const Vec2 room = size();
    const float height = button_height();
    if (_needs_two_lines(room.x)) {
        _place(_moves, {0, 0, room.x, height});
        _place(_actions, {0, height + GAP, room.x, height});
    } else if (_kind.split) {   // moves to the left thumb, the rest to the right one
        const float moves = _width(_moves, false), left = room.x - moves - GAP;
        const float actions = std::min(left, _width(_actions, _width(_actions, true) <= left));
        _place(_moves, {0, 0, moves, height});
        _place(_actions, {room.x - actions, 0, actions, height});
    } else {
        Line all = _moves;
        all.insert(all.end(), _actions.begin(), _actions.end());
        _place(all, {{}, {room.x, height}});
    }
}
// Fills the room; the buttons share what is left or lacking.
void TouchBar::_place(const Line& line, Rect room) {
    const bool wide_chip = _width(line, true) <= room.w + 0.5f;
    const auto buttons = std::count_if(
        line.begin(), line.end(), [this](const Control* item) { return item->visible() && item != _chip; });
    const float more = (room.w - _width(line, wide_chip)) / float(std::max<ptrdiff_t>(1, buttons));
    for (Control* item : line) {
        if (!item->visible()) continue;
        const float width = _width_of(*item, wide_chip) + (item == _chip ? 0 : more);
        item->set_rect({room.x, room.y, width, room.h});
        room.x += width + GAP;
    }
}
