#include "ui/play/game_view.h"
#include "core/cosmetics.h"
#include "core/palette.h"
#include "core/settings.h"
#include "platform/controls/unseen.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include "ui/field/board_view.h"
#include "ui/field/opponents.h"
#include "ui/fight/versus_board_fx.h"
#include "ui/fight/versus_hud.h"
#include "ui/fight/versus_overflow.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/field_frame.h"
#include "ui/kit/kit.h"
#include "ui/kit/layers.h"
#include "ui/kit/popups.h"
#include "ui/people/people.h"
#include "ui/people/profile_card.h"
#include "ui/play/game_over.h"
#include "ui/play/hud.h"
#include "ui/play/ingame_chat.h"
#include "ui/play/key_card.h"
#include "ui/play/raid_hud.h"
#include "ui/play/room_controls.h"
#include "ui/play/round_flow.h"
#include "ui/play/round_fx.h"
#include "ui/play/round_layout.h"
#include "ui/play/round_lead.h"
#include "ui/play/touch_controls.h"

static constexpr float STICK_OPENS = 0.6f, STICK_SENDS = 0.5f;
static constexpr int MOST_SWIPES = 10;   // after so many swipes, or games, nobody needs the hint
static constexpr float FOOT_EDGE = 6;    // below the touch bar
// Least width of the fighters' or mission's stage and of the strip of numbers above it
static constexpr float STAGE_WIDTH = 440;

namespace {
struct PlayArea : Control {   // the screen places its parts
    explicit PlayArea(Fn place) : _place(std::move(place)) {}

protected:
    void arrange() override { _place(); }

private:
    Fn _place;
};
}

static bool can_pause() { return Game->playing || Game->versus_active(); }   // also between a fight's rounds
static bool in_mission() { return Game->local_game && Game->solo_mode == "episode"; }

GameView::GameView(MainScreen& main) : _main(main) {
    Game->game_started.connect(this, [this] {
        _seats = int(Game->opp_fields.size());
        _only_others = false;
        if (_key_card && !_main.round->without_pause()) _key_card->dismiss();   // opened in the room's last round
        clear_logs();
        refresh();
        if (showing() && scene.focus() && !scene.typing() && !_key_card)
            scene.focus()->drop_focus();   // keys and pad steer the piece now
        later(this, [this] {               // the screen shows by then
            // A question may have just closed by itself, but the player has to play at once
            if (showing()) hear_at_once(*panel());
            _pause_unseen();
        });
    });
    Game->opp_added.connect(this, [this] { refresh(); });
    Game->woken.connect(this, &GameView::pause_by_itself);
    // What follows the last piece of a round came by itself: presses were still meant for that piece
    each_frame(this, [this](float) {
        if (std::exchange(_plays, Game->playing) == Game->playing) return;
        if (_break) _break->remove();
        if (Game->playing || !showing() || _main.round->without_pause()) return;
        _break = panel()->add();
        scene.came_by_itself(*_break);
    });
    _keys.free = [this] { return !_main.ingame_chat->wheel_open(); };
    for (Signal<>* changed : {&main.round->changed, &main.room_controls->changed, &Net->ingame, &Net->endgame})
        changed->connect(this, &GameView::refresh);
    Net->state_changed.connect(this, &GameView::refresh);
    Net->spectate_state.connect(this, &GameView::refresh);
    Net->vs_mode_changed.connect(this, &GameView::refresh);
    main.screens->rebuilt.connect(this, [this] {   // the pause card was removed with the old screens
        if (showing() && Game->local_game && Game->playing && Game->paused && !_key_card) open_key_card();
    });
    scene.resized.connect(this, &GameView::refresh);   // a phone on its side has its chat elsewhere
    window.focus_changed.connect(this, [this] {
        _unseen = !window.focused();
        _pause_unseen();
    });
}

// ---- Parts ----

void GameView::build(Control& panel) {
    panel.fallback.connect(&panel, [this](Event& e) { _on_event(e); });
    auto& root = panel.add<Column>();
    _root = &root;
    _raid = &root.add();
    _main.raid_hud->build(*_raid);
    play_area = &root.add<PlayArea>([this] { _arrange(); });
    play_area->expand();
    touch_foot = nullptr;
    if (is_phone()) {
        touch_foot = &root.add();
        touch_foot->set_margin({0, 6, 0, 0});
    }

    board_view = &play_area->add<BoardView>();
    _keys.play_on(*board_view);
    hud = &play_area->add<Hud>(is_phone());
    _attacks = &play_area->add<AttackLog>(_attack_lines);
    opponents = &play_area->add<Opponents>(_others_kept);
    fight = &play_area->add<VersusHud>();
    _swipe = nullptr;
    if (is_phone()) {
        _swipe = &play_area->add<Panel>(panel_box(10));
        _swipe->set_pointer(Pointer::ignore);
        auto& hint = _swipe->add<Label>("↕\nSWIPE\nHERE", strong_ink(20));
        hint.set_align(Align::center);
        hint.set_overflow(Overflow::wrap);
    }
    const auto show_card = [this](int slot, Rect bar) {
        if (!Game->replay_out) _main.people->profile_card->show_card(slot, {bar.x, bar.bottom() + 4}, true, bar);
    };
    board_view->profile_requested.connect(play_area, show_card);
    opponents->profile_requested.connect(play_area, show_card);
    _add_buttons(panel);
    panel.add<RoundFx>(*board_view, *opponents);
    panel.add<VersusBoardFx>(*board_view, *opponents);
    panel.add<VersusOverflow>(*board_view, *fight);
    _main.ingame_chat->build(panel);
    if (touch_foot) add_touch_controls(*this, *_main.ingame_chat);
    refresh();
}

void GameView::_add_buttons(Control& panel) {
    _ways = &play_area->add<Row>(6);
    const auto add = [](Control& to, Text text, Color accent, Fn pressed) {
        Button& button = neon_button(to, std::move(text), accent);
        solidify_overlay_button(button, accent);
        button.set_focus_mode(Focus::none);
        button.pressed.connect(&button, std::move(pressed));
        return &button;
    };
    _partyline_btn = add(*_ways, "◂ PARTYLINE", Palette->NEON_CYAN, [this] { _main.screens->show_room(); });
    _stop_btn = add(*_ways, is_phone() ? Text(std::string("■")) : Text("■ STOP"), Palette->NEON_MAGENTA,
        [] { Net->send_startgame(false); });
    _partyline_btn->expand(3);
    _stop_btn->expand(2);
    _exit_btn = add(panel, std::string("✕"), Palette->NEON_MAGENTA, [this] {
        // On phones "✕" pauses: it is easily hit by accident, and nothing else there pauses. In missions the pause card
        // has a way out of its own.
        if (Game->playing && (is_phone() || in_mission())) open_key_card();
        else _main.game_over->leave();
    });
    _exit_btn->place(Align::end, Align::start);
    const float side = phone_or(56, 36);
    _exit_btn->set_min_size({side, side});
    _exit_btn->set_margin({0, 8, 8, 0});
}

const Control* GameView::way_out() const {
    if (_exit_btn && _exit_btn->visible()) return _exit_btn;
    return _ways;
}
void GameView::refresh() {
    if (!play_area) return;
    // A replay has its own bar with buttons
    const bool replay = bool(Game->replay_out), online = Net->is_connected_to_server() && !Game->local_game && !replay;
    const RoomControls::Face stop = _main.room_controls->start();
    _exit_btn->set_visible(!online && !replay && !(_main.round->lead() && _main.round->lead()->has_way_out()));
    _exit_btn->set_text(std::string(in_mission() ? "II" : "✕"));
    if (touch_foot) touch_foot->set_visible(!replay && !watching());
    // The raid's panel leaves room for the button in the corner
    _raid->set_margin({0, 0, _exit_btn->visible() ? phone_or(56, 36) : 0, 0});
    _partyline_btn->set_visible(online);
    _stop_btn->set_visible(online && _main.round->in_progress && stop.shown && stop.enabled);   // as in the room
    _ways->set_visible(online);
    _partyline_btn->set_text(is_phone() ? Text(std::string("◂")) : Text("◂ PARTYLINE"));
    const float edge = phone_or(8, 14), foot = _main.ingame_chat->foot_height();
    _root->set_margin({edge + 2, edge, !is_phone() && Net->is_connected_to_server() ? IngameChat::RAIL + 8 : edge + 2,
        is_phone() ? FOOT_EDGE : edge});
    play_area->set_margin({0, 0, 0, phone_lies_flat() ? 0 : foot});
    play_area->queue_layout();
}

// ---- Places ----

bool GameView::watching() const { return Net->is_spectating || _only_others; }
void GameView::show_only_others(bool on) {
    if (std::exchange(_only_others, on) != on) refresh();
}

// Places the buttons in the top right corner. Returns the width that they need.
float GameView::_place_corner() {
    const float side = phone_or(56, 36), chat = is_phone() && Settings->hide_game_chat ? side : 0;
    if (!is_phone() || !_ways->visible()) return _exit_btn->visible() || chat > 0 ? side + 4 : 0;
    const bool upright = phone_is_upright();   // true: buttons beside each other, false: one below the other
    Vec2 size{side, side};
    if (_stop_btn->visible()) size = size + (upright ? Vec2{side + 6, 0} : Vec2{0, side + 6});
    _ways->set_way(upright ? Strip::across : Strip::down);
    _ways->set_rect({{play_area->size().x - chat - size.x, 0}, size});
    return chat + size.x + 6;
}

// The place of a watched fight, without the corner, whose buttons would cover the fighters' bars.
Rect GameView::_watched_stage(float corner) const {
    const Rect stage = opponents->watched_stage();
    if (stage.w <= 0) return {};
    const Vec2 at = stage.at() - play_area->rect_in(scene.root()).at();
    const float right = std::min(at.x + stage.w - 8, play_area->size().x - corner);
    return {at.x + 8, at.y, right - at.x - 8, stage.h};
}

RoundLayout GameView::_layout(float corner) const {
    const float least = RoundLayout::LEAST_ATTACKS + RoundLayout::PANEL_GAP + _ways_height();
    const auto phone = !is_phone()        ? RoundLayout::Round::none
                     : phone_is_upright() ? RoundLayout::Round::upright
                                          : RoundLayout::Round::on_its_side;
    const bool online = Net->is_connected_to_server() && !Game->local_game;
    RoundLead* const lead = _main.round->lead();
    const bool staged = Net->versus_mode || in_mission() || (lead && lead->has_panel());
    return RoundLayout({.size = play_area->size(),
        .opponents = std::max(_seats, online ? 1 : 0),
        .frame_k = FieldFrame::chosen_width(),
        .numbers_height = hud->column_height(RoundLayout::PANEL_WIDTH, play_area->size().y - least),
        .low_height = Hud::LOW_HEIGHT,
        .corner = corner,
        .phone = phone,
        .watching = watching(),
        .scores = !opponents->shows_fields(),
        .raid = Net->raid_active || Replay->playing_raid,
        .stage = staged ? STAGE_WIDTH : 0});
}

void GameView::_arrange() {
    const Vec2 size = play_area->size();
    if (size.x <= 0 || size.y <= 0) return;
    _seats = std::max(_seats, int(Game->opp_fields.size()));
    const bool own = !watching();
    const float corner = _place_corner();
    // The previews may have cells as large as the well's
    hud->set_own_cell(own ? BoardView::cell_in(_layout(corner).well.size()) : 0);
    const RoundLayout layout = _layout(corner);
    board_view->set_visible(own);
    board_view->set_rect(layout.well);
    hud->set_visible(own);
    hud->set_rect(layout.numbers);

    // On a phone lying flat the chat lies below the others' fields
    const float chat = phone_lies_flat() ? _main.ingame_chat->foot_height() : 0;
    Rect others = layout.opponents;
    others.h -= chat;
    if (touch_foot)
        _main.ingame_chat->set_strip_corner(
            {chat > 0 ? others.x : 0, FOOT_EDGE + (touch_foot->visible() ? touch_foot->min_height(size.x) : 0)});
    // While the own well is hidden, the others' fields may be larger than that well would be
    opponents->set_own_cell(own ? BoardView::cell_in(layout.well.size()) : 0);
    opponents->set_visible(others.w > 0);
    opponents->set_rect(others);

    Rect attacks = layout.attacks;
    _stage = own ? layout.stage : Net->versus_mode ? _watched_stage(corner) : Rect();
    if (attacks.w > 0) _put_ways_below(attacks);
    else if (_stage.h > _ways_height()) _put_ways_below(_stage);
    fight->set_visible(_stage.w > 0 && Net->versus_mode);
    fight->set_rect(_stage);
    if (!AttackLog::expected()) attacks.h = is_phone() ? 0 : std::min(attacks.h, _attacks->keys_height());
    _attacks->set_visible(attacks.h >= 50);   // else not even a line would fit
    _attacks->set_rect(attacks);
    if (_swipe) _place_swipe(others, attacks, layout.tall);
}

// On desktops the buttons that leave the round stand below a panel, which gives them this much height.
float GameView::_ways_height() const {
    return _ways->visible() && !is_phone() ? _ways->min_height(RoundLayout::PANEL_WIDTH) + RoundLayout::PANEL_GAP : 0;
}
void GameView::_put_ways_below(Rect& panel) {
    const float height = _ways_height();
    if (height <= 0) return;
    panel.h = std::max(0.f, panel.h - height);
    _ways->set_rect({panel.x, panel.bottom() + RoundLayout::PANEL_GAP, panel.w, height - RoundLayout::PANEL_GAP});
}

// Places the hint for swipes to the right of the others' fields, below the attacks if they stand there too.
void GameView::_place_swipe(Rect others, Rect attacks, bool tall) {
    const float left = others.right() + 8, top = attacks.x > others.x ? attacks.bottom() + 8 : others.y;
    const Rect free{left, top, std::max(0.f, play_area->size().x - left), std::max(0.f, others.bottom() - top)};
    _swipe->set_visible(!watching() && _swipes < MOST_SWIPES && Settings->solo_games < MOST_SWIPES && !tall
                        && free.w >= 100 && free.h >= 100);
    _swipe->set_rect(free);
}

void GameView::count_swipe() {
    if (++_swipes == MOST_SWIPES) refresh();
}

// Larger units in tall and in small windows, where text would be tiny.
float GameView::scale() const {
    if (phone_is_upright()) return menu_scale();
    const Vec2 pixels = window_pixels();
    const float scale = RoundLayout::scale_for(pixels);
    // Tablets are less wide, and larger
    return is_phone() ? std::max(scale, std::clamp(0.82f * pixels.x / pixels.y, 1.1f, 1.45f)) : scale;
}

// ---- Coming and going ----

void GameView::opened() {
    _main.ingame_chat->opened();
    refresh();
    board_view->redraw();
    if (scene.focus()) scene.focus()->drop_focus();
}
void GameView::closed() {
    if (_key_card) _key_card->remove();   // a link in another program can open another screen during a pause
    _main.ingame_chat->close_type_bar();
    _main.ingame_chat->force_hide_wheel();
}
void GameView::clear_logs() {
    if (_attacks) _attacks->clear();
    _main.ingame_chat->clear();
}

bool GameView::back() {
    if (_main.ingame_chat->open()) _main.ingame_chat->set_open(false);
    else if (can_pause()) open_key_card();
    else _main.game_over->leave();
    return true;
}

void GameView::_pause_unseen() {
    if (_unseen && showing() && Game->local_game && can_pause() && !Game->autopilot.demo) open_key_card();
}
void GameView::pause_by_itself() {
    const ActsByItself pause;   // else a pad that is unplugged would count as the player's doing
    if (showing()) open_key_card();
}
void GameView::open_key_card() {
    if (_key_card || scene.modal() || (_main.round->lead() && _main.round->lead()->pause())) return;
    const bool alone = Game->local_game;
    if (alone) Game->set_paused(true);
    _key_card = _main.popups->open<KeyCard>(Layer::PAUSE,
        KeyCard::Ways{.out = alone && !Net->is_connected_to_server() ? Text("BACK TO MENU") : Text("BACK TO THE ROOM"),
            .leave = {this, [this, alone] { alone ? _main.game_over->leave() : _main.screens->show_room(); }},
            .on_close = {this, [this, alone] {
                             if (alone && !_key_card) Game->set_paused(false);   // the card may have been opened again
                         }}});
}

// ---- Keys ----

bool GameView::_round_runs() const { return (_main.round->in_progress || Game->in_game) && !Game->replay_out; }

void GameView::_on_event(Event& e) {
    if (!showing() || scene.modal()) return;
    IngameChat& chat = *_main.ingame_chat;
    if (e.kind == Event::press) {
        chat.fold_at(scene.pressed());
        return;
    }
    if (e.kind == Event::pad_axis) return _on_stick(e);
    const bool typing = scene.typing();
    if (e.releases("emote_wheel") && chat.wheel_open()) chat.close_wheel();
    else if (e.kind != Event::key_down && e.kind != Event::pad_down) return;
    else if (typing && e.presses("ui_cancel")) {
        chat.close_type_bar();
        chat.set_open(false);
        if (scene.focus()) scene.focus()->drop_focus();
    } else if (typing || e.repeat) return;
    else if (e.presses("emote_wheel") && _round_runs()) {
        _wheel_by_stick = false;   // the stick at rest must not send
        chat.open_wheel(e.kind == Event::pad_down);
    } else if (e.character == Key('t') && _main.round->in_progress && _round_runs()) chat.start_typing();
    // Escape comes as Back
    else if (KeyCard::is_pause_key(e) && e.key != Key::escape && Game->playing) open_key_card();
    else return;
    e.used = true;
}

// The right stick opens the wheel of quick messages, and sends when it is let go.
void GameView::_on_stick(const Event& e) {
    if (e.axis != Pad::right_x && e.axis != Pad::right_y) return;
    const float reach = Vec2{pads.axis(Pad::right_x), pads.axis(Pad::right_y)}.length();
    IngameChat& chat = *_main.ingame_chat;
    if (!chat.wheel_open() && reach > STICK_OPENS && _round_runs() && !scene.typing()) {
        _wheel_by_stick = true;
        chat.open_wheel(true);
    } else if (chat.wheel_open() && _wheel_by_stick && reach < STICK_SENDS) {
        _wheel_by_stick = false;
        chat.close_wheel();
    }
}
