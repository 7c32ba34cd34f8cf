#include "ui/fight/pugilox.h"
#include "base/clock.h"
#include "core/audio.h"
#include "core/room_name.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/system/files.h"
#include "ui/fight/versus_hud.h"
#include "ui/fight/versus_intro.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/film.h"
#include "ui/kit/layers.h"
#include "ui/kit/popups.h"
#include "ui/play/game_view.h"
#include "ui/play/round_flow.h"

static constexpr const char* FILM = "assets/video/pugilox_intro.ogv";

Pugilox::Pugilox(MainScreen& main) : wait(main), _main(main) {
    Net->vs_mode_changed.connect(this, &Pugilox::_on_mode);
    Net->vs_lobby_changed.connect(this, [this](int kind) {
        if (kind == 2) Net->send_vs_bot_diff(Settings->vs_bot_diff);
        _look.ask();
    });
    const auto look = [this] { _look.ask(); };
    Net->player_joined.connect(this, look);
    Net->vs_char_changed.connect(this, look);
    Net->my_channel.connect(this, look);
    Net->ready_state.connect(this, look);
    Net->endgame.connect(this, [this] { _fought = true; });
    Net->state_changed.connect(this, [this](ConnState state) {
        if (state != ConnState::DISCONNECTED) return;
        _lost_room = Net->current_channel;
        if (!Game->local_vs) close();
    });
    Net->channel_changed.connect(this, [this] {
        // After a lost line the match may be over, with both players still in its room
        _fought = !_lost_room.empty() && same_room(Net->current_channel, _lost_room);
        _look.ask();
    });
    Game->game_started.connect(this, &Pugilox::_on_started);
    main.screens->rebuilt.connect(this, [this] {   // in a new theme
        if (_state == card) _show_card();
    });
}
Pugilox::~Pugilox() = default;

bool Pugilox::_may_fight() {
    return Net->versus_mode && !Net->is_spectating && !Net->round_runs && !Game->in_game && !Game->replay_out;
}

// ---- The film

void Pugilox::_on_mode(bool on) {
    if (!on) return _give_up();
    if (Game->replay_out) return;
    if (!Game->local_vs) _choose_fighter();
    if (!Settings->pugilox_intro_seen && !film_waits && _may_fight()) play_film();
}
void Pugilox::play_film() {
    Settings->pugilox_intro_seen = true;
    Settings->save_settings();
    if (_film || !file_exists(FILM)) return;
    auto& film = _main.add<Film>(std::vector<std::string>{FILM}, [this] {
        if (_film) _film->remove();
        if (!Game->in_game) Audio->play_ambient();
        _look.ask();
        std::exchange(_after_film, {})();
    });
    film.set_level(Layer::INTRO_VIDEO);
    _film = film;
}
void Pugilox::after_film(Action<> then) { _film ? void(_after_film = std::move(then)) : then(); }

// ---- The card

void Pugilox::_look_at_room() {
    // Where players get ready first, the match waits for that: the card would cover their button
    const bool all_are_ready = !Net->ready_available || Net->ready_count() >= Net->ready_need;
    if (!Game->local_vs && !_fought && !_film && Net->vs_lobby_known && Net->vs_lobby_kind == 0 && all_are_ready)
        _open_match();
}
void Pugilox::_open_match() {
    if (_state == none && _may_fight() && versus_seats().size() == 2)
        open_card({.format = tr("BEST OF 3"), .on_back = {this, &Pugilox::_back_to_room}});
}

void Pugilox::open_card(Card what) {
    _state = card;
    _left = -1;
    _what = std::move(what);
    Game->clear_board_for_match();
    Net->reset_match_leftovers();
    _main.popups->close_all();   // an open dialog would take the keys of the match
    _main.game_view->fight->stage();
    _main.screens->show_game();
    _show_card();
    Audio->play_matchup();
    if (Game->local_vs) return;
    after_frames(this, 2, [this] {
        if (_state == card) Net->send_vs_staged();
    });
    _fallback = after_ms(this, CARD_MS, [this] { _back_to_room(); });
}
void Pugilox::_show_card() {
    const int left = _left;
    _card = _main.popups->open<VersusIntro>(Layer::VS_CARD, VersusIntro::Words{_what.format, _tips()}, _what.on_back);
    if (left > 0) _card->set_count(left);
    _card->first_look.connect(this, [this, shown = now_ms()](Event& e) {
        if (any_press(e) && !e.presses("ui_cancel") && _state == card && now_ms() - shown > DEAF_MS) _what.on_press();
    });
}

void Pugilox::count(int left) {
    if (_film) _film->skip();   // the count runs for everybody
    if (!Game->local_vs) _open_match();
    if (_state == none || !_may_fight()) return;
    _left = left;
    if (_card) _card->set_count(left);
    if (left == 2) Audio->announce("ann_round1");
    if (left != 1) return;
    _state = handed_over;
    if (_card) _card->bow_out();
    _main.game_view->fight->call_ready();
    if (!Game->local_vs) _fallback = after_ms(this, HANDOVER_MS, [this] { _back_to_room(); });
}

void Pugilox::_on_started() {
    _lost_room.clear();
    _fallback.stop();
    _after_film = {};
    if (_film) _film->skip();
    if (_card) _card->bow_out();
    _state = none;
}
void Pugilox::close() {
    _fallback.stop();
    _state = none;
    _after_film = {};
    if (_film) _film->remove();
    if (_card) _card->remove();
}
void Pugilox::_give_up() {
    const bool prepared = holding_board();
    close();
    if (!prepared || !Net->is_connected_to_server()) return;
    Audio->play_ambient();
    _main.screens->show_room();
}
void Pugilox::_back_to_room() {
    _fought = true;   // or the same match would open again at once
    _give_up();
}
