#include "ui/fight/versus_hud.h"
#include "core/audio.h"
#include "core/palette.h"
#include "game/fighters.h"
#include "game/game.h"
#include "platform/controls/controls.h"
#include "ui/fight/manners.h"
#include "ui/fight/versus_arena.h"
#include "ui/fight/versus_cutin.h"
#include "ui/fight/versus_fx.h"
#include "ui/play/attack_log.h"

static constexpr float LONGEST_STEP = 1 / 30.f, LONGEST_FRAME = 1;   // seconds; a longer frame counts as this one
static constexpr float MOST_HEIGHT = 430;                            // of a fighter's view
// From a fighter's middle to the point that blows hit, in widths of the view
static constexpr float BODY = 0.1f;

namespace {
struct Placed : Control {
    explicit Placed(Fn place) : _place(std::move(place)) {}

protected:
    void arrange() override { _place(); }

private:
    Fn _place;
};
}

VersusHud::VersusHud() {
    set_pointer(Pointer::ignore);
    set_clip(true);
    _camera = &add<Placed>([this] { _place_fighters(); });
    _arena = &_camera->add<VersusArena>();
    for (Side& side : _sides) side.fighter = &_camera->add<FighterView>();
    _fx = &_camera->add<VersusFx>();
    _cutin = &add<VersusCutin>();
    _cutin->set_level(1);   // above combos, below words
    _front = &add<Drawing>([this](Canvas& canvas) { _draw_front(canvas); });
    for (Control* layer : {_camera, _front}) layer->set_pointer(Pointer::ignore);
    _connect();
    _read_seats();
    _round = Net->vs_round;
    _over = Net->vs_winner != 0;
}
VersusHud::~VersusHud() {
    if (Audio) Audio->set_music_danger(false);   // the services may have stopped before
}

void VersusHud::_connect() {
    hear_attacks(this, [this](int from, int to, int code) { _on_attack(from, to, code); });
    Net->vs_event.connect(this, &VersusHud::_on_event);
    Net->vs_fx.connect(this, &VersusHud::_on_super);
    Net->vs_taunt.connect(this, &VersusHud::_on_taunt);
    Net->vs_combo_changed.connect(this, &VersusHud::_on_combo);
    Net->vs_state.connect(this, &VersusHud::_on_state);
    Net->vs_round_over.connect(this, &VersusHud::_on_round_over);
    Net->vs_match_over.connect(this, [this](int winner) {
        _now.outcome = {winner, _round, true};
        _now.break_left = 0;
        _over = true;
    });
    Net->player_left.connect(this, [this](int seat, const std::string& nick) {
        if (const int side = _side_of(seat); side >= 0) _sides[side].gone = trim(plain_text(nick));
    });
    Game->game_started.connect(this, &VersusHud::_on_started);
    const auto read = [this] { _read_seats(); };
    for (auto* changed : {&Net->vs_char_changed, &Net->vs_costume_changed}) changed->connect(this, read);
    Net->vs_arena_changed.connect(this, read);
    Net->vs_mode_changed.connect(this, &VersusHud::stage);   // after a change of the room, whose state follows
}

// ---- Seats ----

std::vector<int> versus_seats() {
    std::vector<int> seats = Net->vs_seats;
    for (const auto& [seat, player] : Net->players)
        if (seats.size() < 2 && std::find(seats.begin(), seats.end(), seat) == seats.end()) seats.push_back(seat);
    if (seats.size() == 2 && seats[1] == Net->our_slot) std::swap(seats[0], seats[1]);
    return seats;
}

// When the server names no arena, room and players decide, so that card and stage show the same one to everybody.
std::string match_arena() {
    const std::vector<std::string>& all = Fighters::arenas();
    if (Fighters::knows_arena(Net->vs_arena)) return Net->vs_arena;
    std::string match = Net->current_channel;
    std::vector<int> seats = versus_seats();   // the own seat first
    std::sort(seats.begin(), seats.end());
    for (const int seat : seats) match += " " + seat_name(seat);
    return all.empty() ? "training" : all[std::hash<std::string>()(match) % all.size()];
}
std::string seat_skin(int seat) {
    const std::string chosen = Net->vs_skin(seat);
    const std::vector<std::string>& all = Fighters::roster();
    return chosen.empty() && !all.empty() ? all[size_t(seat) % all.size()] : chosen;
}

void VersusHud::_read_seats() {
    const std::vector<int> seats = versus_seats();
    for (size_t i = 0; i < 2; ++i) {
        Side& side = _sides[i];
        const int seat = i < seats.size() ? seats[i] : 0;
        if (std::exchange(side.seat, seat) != seat || Net->players.contains(seat)) side.gone.clear();
        const std::string skin = side.seat ? seat_skin(side.seat) : "";
        if (skin != side.skin) side.ghost = _health(int(i));
        side.skin = skin;
        side.manner = &manner_of(skin);
        side.mark = load_soon(Fighters::sheet(side.manner->fighter, "blow"));
        side.fighter->set_skin(skin, i == 1);
        side.fighter->set_visible(!skin.empty());
    }
    _tell_twins_apart();
    _arena->set_arena(match_arena());
    _front->redraw();
}
void VersusHud::_tell_twins_apart() {
    _sides[1].fighter->set_figure_tint(_sides[0].skin == _sides[1].skin ? Color{1, 0.74f, 0.72f} : Color());
}
int VersusHud::_side_of(int seat) const {
    return seat <= 0 ? -1 : seat == _sides[0].seat ? 0 : seat == _sides[1].seat ? 1 : -1;
}
std::string VersusHud::_name(const Side& side) const { return side.gone.empty() ? seat_name(side.seat) : side.gone; }
bool VersusHud::_live() const { return shown() && Net->versus_mode && !_jumped; }
bool VersusHud::_seated() const { return !Net->is_spectating && _side_of(Net->our_slot) == 0; }

// ---- Places ----

void VersusHud::arrange() {
    Control::arrange();
    const Vec2 room = size(), cell = Fighters::cell();
    _floor = room.y - std::clamp(0.055f * room.y, 6.f, 34.f);
    _tall = std::min({(_floor - _bars_height()) / FIGURE, 0.8f * room.x * cell.y / cell.x, MOST_HEIGHT});
    const float free = _floor - FIGURE * _tall - _bars_height(), band = std::clamp(0.25f * room.y, 64.f, 190.f);
    _low = free < 40 * _k();
    _cutin->set_rect({0, free < band ? room.y - band : _bars_height() + 12 * _k(), room.x, band});
    _front->redraw();
}
void VersusHud::_place_fighters() {
    const Vec2 room = size(), cell = Fighters::cell();
    const float width = _tall * cell.x / cell.y;
    // Leaves room behind both fighters, for those who are thrown back
    _stride = std::clamp(room.x - 0.62f * width, 0.62f * width, 0.8f * width);
    for (const int i : {0, 1}) {
        const float middle = room.x / 2 + (i ? 0.5f : -0.5f) * _stride;
        _sides[i].fighter->set_rect({middle - width / 2, _floor - FighterView::FEET * _tall, width, _tall});
    }
    _arena->set_floor(_floor);
    for (Control* layer : std::initializer_list<Control*>{_arena, _fx}) layer->set_rect({{}, room});
}

// How far an attacker has left the own place: a step while winding up, the whole way to the victim for the blow, then back.
float VersusHud::_lunge(const Side& side) const {
    if (side.fighter->pose() != FighterView::attack) return 0;
    const float width = side.fighter->size().x, t = side.fighter->seconds(),
                impact = std::max(0.1f, Fighters::impact_seconds(side.skin));
    const Side& other = &side == &_sides[0] ? _sides[1] : _sides[0];
    const float way = std::max(0.08f * width, _stride - (side.manner->hits.x + BODY) * width + 0.6f * other.thrown.x),
                step = 0.12f * width;
    const float start = side.manner->sets_off * impact, stay = impact + 0.16f;
    if (t < start) return step * std::sin(t / start * TAU / 4);
    if (t < impact) {
        const float k = (t - start) / (impact - start);
        return step + (way - step) * k * k;
    }
    return t < stay ? way : way * std::max(0.f, 1 - (t - stay) / 0.28f);
}
Vec2 VersusHud::_body(int side) const {
    const Control& fighter = *_sides[side].fighter;
    const Rect at = fighter.rect();
    return {at.center().x + fighter.shift().x + (side ? -BODY : BODY) * at.w, at.y + FighterView::BELT * at.h};
}

void VersusHud::_move_fighters(float seconds) {
    for (const int i : {0, 1}) {
        Side& side = _sides[i];
        side.speed.x -= (9 * side.speed.x + (side.down ? 0 : 26) * side.thrown.x) * seconds;
        side.speed.y -= 1700 * seconds;
        side.thrown = side.thrown + side.speed * seconds;
        const Rect at = side.fighter->rect();
        // Nobody is thrown off the stage
        const float most = std::max(0.f, (i ? size().x - at.center().x : at.center().x) - 0.3f * at.w);
        side.thrown.x = std::min(side.thrown.x, most);
        if (side.thrown.y <= 0) {
            side.thrown.y = side.speed.y = 0;
            if (std::exchange(side.flies, false)) _fall(i);
        }
        if (side.down && side.fighter->waits()) side.fighter->play(FighterView::lose);
        side.taunts -= seconds;
        const FighterView::Pose pose = side.fighter->pose();
        if ((pose == FighterView::ready && !side.fighter->busy()) || (pose == FighterView::taunt && side.taunts <= 0))
            side.fighter->play(FighterView::idle);
        const float away = side.thrown.x - _lunge(side),
                    speed = (away - std::exchange(side.away, away)) / std::max(0.001f, seconds);
        if (seconds > 0)
            side.fighter->blur(std::clamp((i ? -0.07f : 0.07f) * speed, -90.f, 90.f),
                on_stage(i ? Palette->NEON_MAGENTA : Palette->NEON_CYAN));
        side.fighter->set_shift({i ? away : -away, 0});
        side.hurt += seconds;
        _bend(i);
    }
}
void VersusHud::_bend(int i) {
    const Side& side = _sides[i];
    const Manner& by = *_sides[1 - i].manner;
    const float back = std::min(1.f, side.hurt / 0.32f), left = 1 - back * back * (3 - 2 * back), way = i ? 1 : -1;
    const float flown =
        side.thrown.y > 0 && side.took_off > 0 ? std::clamp(0.5f - 0.5f * side.speed.y / side.took_off, 0.f, 1.f) : 0;
    const float lean = by.tumbles && side.flies ? TAU * flown : 0.55f * std::min(2.f, side.thrown.y / 100);
    const float shiver = side.fighter->pace == 0
                           ? 2 * std::sin(60 * side.gathers)
                           : by.shivers * std::sin(75 * side.hurt) * std::max(0.f, 1 - side.hurt / 0.45f);
    side.fighter->set_shift(side.fighter->shift() + Vec2{shiver, 0});
    side.fighter->bend(side.thrown.y, way * lean, {1 + (by.squeezes.x - 1) * left, 1 + (by.squeezes.y - 1) * left});
}

// ---- A frame ----

void VersusHud::step(float seconds) {
    if (!Net->versus_mode) return _hear_danger();   // the music may still be muffled
    for (float left = std::min(seconds, LONGEST_FRAME); left > 0; left -= LONGEST_STEP)
        _advance(std::min(left, LONGEST_STEP));
    _watch.look(*_sides[0].fighter, *_sides[1].fighter,
        {.seconds = seconds,
            .pace = _pace(),
            .stopped = _now.stopped,
            .plays = _live() && Game->playing && !Game->paused});
    if (_step_bars(seconds)) _front->redraw();
    _hear_danger();
}

float VersusHud::_pace() const { return Game->paused || _now.stopped > 0 ? 0 : _now.slow > 0 ? 0.25f : 1; }
// One short step: in long ones blows land late, and flights go too far.
void VersusHud::_advance(float seconds) {
    const float pace = _pace();
    for (Side& side : _sides) {   // before a super's blow the attacker stands still, wound up
        const bool wound = side.gathers > 0 && side.fighter->pose() == FighterView::attack
                        && side.fighter->seconds() > Fighters::impact_seconds(side.skin) - 2.1f / Fighters::FPS;
        if (wound) side.gathers -= seconds * pace;
        side.fighter->pace = wound ? 0 : pace;
    }
    _fx->pace = _arena->pace = pace;
    if (Game->paused) return;
    _now.stopped = std::max(0.f, _now.stopped - seconds);
    _now.slow = std::max(0.f, _now.slow - seconds);
    _step_blows(seconds * pace);
    _move_fighters(seconds * pace);
    _step_camera(seconds);
}
