#include "ui/field/opponents.h"
#include "base/clock.h"
#include "core/cosmetics.h"
#include "core/device.h"
#include "core/effects.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "platform/system/window.h"
#include "ui/field/opponents_god.h"
#include "ui/field/opponents_panels.h"
#include "ui/field/seats.h"
#include "ui/kit/field_frame.h"

// ---- Creation ----

Opponents::Opponents(std::shared_ptr<Kept> kept)
    : _fields(&add<Control>()), _titles(nullptr), _marks(&add<Drawing>([this](Canvas& c) { _draw_marks(c); })),
      _god(nullptr), _kept(std::move(kept)) {
    _marks->name = "MarkerOverlay";
    _titles = &add<Control>();
    _god = &add<GodBox>();
    if (const auto& god = _kept->god; god.hero) _god->set_god(god.hero, god.roar, god.accent);
    input.connect(this, &Opponents::_on_event);
    first_look.connect(this, &Opponents::_on_first_look);
    each_frame(this, [this](float seconds) { _step(seconds); });
    _connect();

    // A round may already have begun
    for (auto& [slot, board] : Game->opp_fields) _add_seat(slot);
    for (auto& [slot, seat] : _seats) seat.area.reset();
    _target = Game->targets.chosen;
    _revenge_slot = Game->targets.attacker;
}
Opponents::~Opponents() = default;

void Opponents::_connect() {
    const auto redraws = [this] { redraw(); };
    const auto fields_changed = [this] { _content_changed = true; };
    Game->opp_field_changed.connect(this, fields_changed);
    Game->opp_added.connect(this, &Opponents::_add_seat);
    Game->opp_removed.connect(this, &Opponents::_remove_seat);
    Game->score_changed.connect(this, redraws);
    Game->targets.changed.connect(this, &Opponents::_set_target);
    Game->targets.revenge_changed.connect(this, &Opponents::_set_revenge);
    Game->attack_event.connect(this, [this](int from, int to) {
        if (to != from) _hit(to);
    });
    Game->game_started.connect(this, &Opponents::_clear_round);
    Game->game_ended.connect(this, redraws);
    Net->ingame.connect(this, &Opponents::_clear_round);
    Net->garbage_mask.connect(this, fields_changed);
    Net->player_won.connect(this, [this](int slot) {
        _kept->winner = slot;
        redraw();
    });
    Net->player_team.connect(this, redraws);
    Net->player_joined.connect(this, redraws);
    Net->flair_changed.connect(this, redraws);
    Palette->theme_changed.connect(this, redraws);
    shown_changed.connect(this, redraws);   // the mode may have changed while the view was hidden
    resized.connect(this, [this] {   // after a change of the window's size the fields take their new places at once
        for (auto& [slot, seat] : _seats) seat.area.reset();
        redraw();
    });
}

void Opponents::_clear_round() {
    _kept->winner = 0;
    _dying.clear();
    for (auto& [slot, seat] : _seats) {
        seat.area.reset();
        seat.impact = 0;
        seat.field->set_hit(0);
        seat.shift({});
    }
    redraw();
    _marks->redraw();
}

// ---- Seats ----

void Opponents::_add_seat(int slot) {
    if (_seats.contains(slot)) return;
    auto& field = _fields->add<OpponentField>();
    auto& title = _titles->add<Button>(std::to_string(slot));
    title.set_align(Align::start);
    title.set_overflow(Overflow::cut);
    title.set_focus_mode(Focus::none);
    title.pressed.connect(this, [this, slot] { Device::mobile() ? _ask_profile(slot) : _attack(slot); });
    for (Control* part : {static_cast<Control*>(&field), static_cast<Control*>(&title)}) part->set_visible(false);
    Seat& seat = _seats.emplace(slot, Seat{&field, &title}).first->second;

    constexpr float START = 0.84f;   // a new field starts at this part of its size, then grows
    if (const Rect area = _layout().areas()[slot]; area.w > 4)
        seat.area = {area.center() - area.size() * (START / 2), area.size() * START};
    redraw();
}

void Opponents::_remove_seat(int slot) {
    const auto found = _seats.find(slot);
    if (found == _seats.end()) return;
    const Seat& seat = found->second;
    if (seat.area) _burst(*seat.area, Palette->player_accent(slot));
    seat.field->remove();
    seat.title->remove();
    _seats.erase(found);
    redraw();
    _marks->redraw();
}

void Opponents::_ask_profile(int slot) {
    if (const auto seat = _seats.find(slot); seat != _seats.end())
        profile_requested.emit(slot, seat->second.title->rect_in(scene.root()));
}
void Opponents::_attack(int slot) {
    if (!Game->playing || Game->inventory.empty()) return;
    Game->use_special(slot);
    flash_slot(slot);
}

void Opponents::set_own_cell(float cell) {
    if (std::exchange(_own_cell, cell) != cell) redraw();
}

// ---- Drawing: who is shown, and where ----

bool Opponents::shows_fields() const { return Game->solo_mode.empty() || Game->solo_mode == "episode"; }

void Opponents::draw(Canvas& c) {
    const Timed timed(opp_draw);
    for (auto& [slot, seat] : _seats) seat.shown = false;
    if (!shows_fields()) {
        if (Game->solo_mode != "zodiac") draw_score_panel(c, size());
    } else if (_seats.empty()) {
        // After a fight no further opponent is expected
        if (Net->is_connected_to_server() && !Game->local_game && _dying.empty() && Net->vs_winner == 0)
            _draw_waiting(c);
    } else if (const int zoomed = _zoomed()) _show(zoomed, {Rect({}, size()), Rect({}, size())}, false);
    else {
        const FieldsLayout layout = _layout();
        const std::map<int, Rect> areas = layout.areas();
        for (auto& [slot, seat] : _seats) {
            const Rect& place = areas.at(slot);
            if (!seat.area) seat.area = place;
            _show(slot, {*seat.area, place}, layout.kind == FieldsLayout::duel);
        }
    }
    for (auto& [slot, seat] : _seats) {
        seat.field->set_visible(seat.shown);
        seat.title->set_visible(seat.shown);
    }
}

void Opponents::_draw_waiting(Canvas& c) const {
    const Font font = I18n->ui_font();
    const std::string text = tr("Waiting for opponents…");
    const float room = size().x - 16;
    float longest = 1;   // width of the longest word, which may not fit into a phone's narrow column
    for (const std::string& word : split(text, ' ')) longest = std::max(longest, font.width(word, 14));
    const float size = std::clamp(std::floor(14 * room / longest), 8.f, 14.f);
    float y = 24;
    for (const std::string& line : font.wrap(text, size, room)) {
        c.text({8, y}, line, {.size = size, .color = Palette->TEXT_DIM});
        y += 1.3f * size;
    }
}

FieldsLayout Opponents::_layout() const {
    FieldsLayout out;
    for (auto& [slot, seat] : _seats) out.seats.push_back(slot);
    const std::vector<int>& fighters = Net->vs_seats;
    // Who joins during a fight only watches it, even with a seat
    const bool came_late =
        !fighters.empty() && std::find(fighters.begin(), fighters.end(), Net->our_slot) == fighters.end();
    const bool watching = Net->is_spectating || came_late;
    if (_is_raid() && _seats.contains(BOSS)) out.kind = FieldsLayout::raid;
    else if (Net->versus_mode && watching && _seats.size() == 2) {
        out.kind = FieldsLayout::spectator_band;
        if (!Net->vs_seats.empty() && out.seats[1] == Net->vs_seats[0]) std::swap(out.seats[0], out.seats[1]);
    } else if ((Net->versus_mode || Game->solo_mode == "episode") && !watching && _seats.size() == 1 && _own_cell > 0)
        out.kind = FieldsLayout::duel;
    out.room = size();
    out.most_cell = watching ? 0 : _own_cell;
    out.at_top = out.most_cell > 0;
    out.frame_k = FieldFrame::chosen_width();
    out.to_the_right = Net->versus_mode;
    const Vec2 screen = scene.size();
    out.wide = std::clamp(
        (std::max(screen.x, screen.y) / std::max(1.f, std::min(screen.x, screen.y)) - 1.6f) / 0.55f, 0.f, 1.f);
    return out;
}

int Opponents::_zoomed() const { return !Net->versus_mode && _seats.contains(_kept->zoomed) ? _kept->zoomed : 0; }

void Opponents::_show(int slot, const Way& area, bool duel) {
    opp_fields.add();
    Seat& seat = _seats.at(slot);
    seat.shown = true;
    seat.place = {area.now, FieldFrame::chosen_width()};
    seat.field->set_rect(seat.place.field);
    OpponentField::Content content = _content(slot, seat.place);
    content.rest_cell = FieldPlace(area.to, FieldFrame::chosen_width()).cell;
    seat.field->show(content);
    _place_title(slot, seat, duel);
}

OpponentField::Content Opponents::_content(int slot, const FieldPlace& place) const {
    OpponentField::Content out{.slot = slot, .cell = place.cell, .band = place.band, .boss = _is_boss(slot)};
    if (const auto board = Game->opp_fields.find(slot); board != Game->opp_fields.end()) out.field = board->second;
    if (const auto garbage = Game->opp_garbage.find(slot); garbage != Game->opp_garbage.end())
        out.garbage = garbage->second;
    if (const auto flair = Net->flair.find(slot); flair != Net->flair.end()) out.well = flair->second.well;
    out.frame = Cosmetics->field_frame();
    out.look = BlockLook::now();
    out.plain = effects().multimesh_field && !effects().multimesh_keep_skins;
    return out;
}

// ---- Titles ----

void Opponents::_place_title(int slot, Seat& seat, bool duel) {
    constexpr float DUEL_HEIGHT = 24, DUEL_REACH = 6;
    const Rect field = seat.place.field;
    const float top = seat.place.area.y, reach = duel ? DUEL_REACH : std::max(FieldPlace::LINE_GAP, seat.place.band.x),
                height = duel ? DUEL_HEIGHT : FieldPlace::TITLE;
    const float touch = Device::mobile() ? std::clamp(window.dpi() / 408, 1.f, 1.3f) : 1;
    const float usual = Net->raid_active ? std::round((slot == BOSS ? 16 : 13) * touch)
                      : duel             ? 16
                                         : 18,
                size = std::min(usual, std::max(12.f, 0.19f * field.w));
    seat.title->set_rect({field.x - reach, top + FieldPlace::TITLE - height, field.w + 2 * reach, height});
    const Look look = _title_look(slot, size);
    const Sides inner = look.normal.box->inner;
    std::string title = _title(slot);
    if (_is_boss(slot) && look.ink.font.width(title, size) > seat.title->size().x - inner.left - inner.right)
        title = "◎ " + seat_name(slot);   // the panel above already calls him the boss
    seat.title->set_text(title);
    const bool only_watched = Net->is_spectating || Game->replay_out;
    seat.title->set_tooltip(
        // The number is also the key that attacks this player
        only_watched ? "" : tr("Attack player %d", Game->targets.number_of(slot)));
    seat.title->set_look(look);
}

std::string Opponents::_title(int slot) const {
    const auto player = Net->players.find(slot);
    std::string out = _is_boss(slot)
                        ? "◎ RAID BOSS · " + seat_name(slot)
                        : seat_title(slot, seat_name(slot), player == Net->players.end() ? "" : player->second.team);
    if (slot == _kept->winner) out += "  - " + tr("WINNER");
    return out;
}

Look Opponents::_title_look(int slot, float size) const {
    const bool square = Palette->block_style == "bevel";
    const Color accent = Palette->player_accent(slot), dark{0.05f, 0.02f, 0.1f};
    Box rest{.fill = accent.alpha(0.9f),
        .radius = square ? 0.f : 6.f,
        .inner = {size < 16 ? 4.f : 8.f, 0, size < 16 ? 2.f : 6.f, 0}},
        lit = rest;
    lit.fill = {1, 1, 1, 0.95f};
    return {.normal = {rest, badge_ink(accent)},
        .hover = {lit, dark},
        .pressed = {lit, dark},
        .ink = {.size = size, .font = I18n->title_font(600)}};
}

// ---- One field alone, by double click ----

void Opponents::_on_first_look(const Event& e) {
    const bool trigger =
        e.kind == Event::pad_axis && (e.axis == Pad::left_trigger || e.axis == Pad::right_trigger) && e.value > 0.5f;
    if (e.kind == Event::pad_down || trigger) _last_pad_ms = now_ms();
}
void Opponents::_on_event(Event& e) {
    if (e.kind != Event::press || e.button != 1 || !e.double_click || Net->versus_mode) return;
    e.used = true;
    _zoom_click = after_ms(this, ZOOM_CLICK_WAIT_MS, [this, at = e.at, clicked = now_ms()] {
        if (std::abs(clicked - _last_pad_ms) > ZOOM_PAD_WINDOW_MS) _toggle_zoom(at);
    });
}
void Opponents::_toggle_zoom(Vec2 at) {
    if (_zoomed()) _kept->zoomed = 0;
    else if (const int slot = _slot_at(at)) _kept->zoomed = slot;
    else _kept->zoomed = _seats.empty() ? 0 : _seats.begin()->first;
    redraw();
    _marks->redraw();
}

// ---- Questions about places ----

int Opponents::_slot_at(Vec2 at) const {
    for (auto& [slot, seat] : _seats)
        if (seat.shown && seat.place.area.has(at)) return slot;
    return 0;
}
int Opponents::slot_at_global(Vec2 at) const { return _slot_at(at - rect_in(scene.root()).at()); }
bool Opponents::press_title_at_global(Vec2 at) {
    constexpr float FINGER = 40;
    for (auto& [slot, seat] : _seats) {
        Rect title = seat.title->rect_in(scene.root());
        title.h = std::max(title.h, FINGER);
        if (!seat.shown || !title.has(at)) continue;
        seat.title->press();
        return true;
    }
    return false;
}
Vec2 Opponents::slot_center_global(int slot) const {
    const auto seat = _seats.find(slot);
    const Rect whole = rect_in(scene.root());
    return seat != _seats.end() && seat->second.shown ? whole.at() + seat->second.place.area.center() : whole.center();
}
Rect Opponents::slot_rect_local(int slot) const {
    const auto seat = _seats.find(slot);
    return seat != _seats.end() && seat->second.shown ? seat->second.place.field : Rect();
}

Rect Opponents::watched_stage() const {
    constexpr float NARROWEST = 80;
    const FieldsLayout layout = _layout();
    if (layout.kind != FieldsLayout::spectator_band) return {};
    const std::map<int, Rect> areas = layout.areas();
    const Rect left = areas.at(layout.seats[0]), right = areas.at(layout.seats[1]);
    Rect stage{left.right(), 0, right.x - left.right(), size().y};
    if (stage.w < NARROWEST) stage = {0, 0, size().x, left.y};   // the fields stand side by side below the stage
    return stage.h < NARROWEST ? Rect() : rect_in(scene.root(), stage);
}

// ---- The god of the star trials ----

void Opponents::set_story_god(Picture hero, Picture roar, Color accent) {
    _kept->god = {hero, roar, accent};
    _god->set_god(std::move(hero), std::move(roar), accent);
}
void Opponents::clear_story_god() { set_story_god({}, {}, {}); }
void Opponents::story_god_rage() { _god->rage(); }
