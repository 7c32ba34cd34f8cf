#include "ui/play/round_flow.h"
#include "base/clock.h"
#include "core/audio.h"
#include "core/palette.h"
#include "core/this_player.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/connect/host_game.h"
#include "ui/fight/pugilox.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/toasts.h"
#include "ui/kit/flourishes.h"
#include "ui/kit/popups.h"
#include "ui/lobby/chat_view.h"
#include "ui/play/countdown.h"
#include "ui/play/game_over.h"
#include "ui/play/game_view.h"
#include "ui/play/ingame_chat.h"
#include "ui/play/raid_hud.h"
#include "ui/play/round_lead.h"
#include "ui/records/last_round.h"
#include "ui/records/records.h"
#include "ui/solo/daily.h"

RoundFlow::RoundFlow(MainScreen& main) : _main(main), _countdown(std::make_unique<Countdown>(main)) {
    Net->newgame.connect(this, &RoundFlow::_on_newgame);
    Net->ingame.connect(this, &RoundFlow::_on_ingame);
    Net->endgame.connect(this, &RoundFlow::_on_endgame);
    Net->player_left.connect(this, &RoundFlow::_end_abandoned_round);
    Net->player_joined.connect(this, &RoundFlow::_chime);
    Net->spectate_state.connect(this, &RoundFlow::_on_spectate_state);
    Net->spectators_changed.connect(this, &RoundFlow::_on_spectators);
    Net->logged_in.connect(this, &RoundFlow::_on_seat);
    Net->state_changed.connect(this, [this](ConnState state) {
        if (state != ConnState::DISCONNECTED) return;
        watch_mode = false;
        _begun = {};
        _leave_room();
    });
    Net->channel_changed.connect(this, &RoundFlow::_on_room_changed);

    _main.screens->switched.connect(this, [this] {
        if (_main.game_view->showing()) return;
        if (_lead && _main.screens->current() != _lead->screen()) set_lead(nullptr);
        // Leaving a finished solo round clears it, so that the room's seats show again
        if (Game->local_game && (!Game->in_game || Game->dead)) Game->abort_game();
    });

    Game->game_started.connect(this, &RoundFlow::_on_started);
    Game->player_died.connect(this, &RoundFlow::_on_died);
    Game->game_ended.connect(this, &RoundFlow::_on_ended);
    Game->pause_changed.connect(this, [this](bool paused) {   // alone, the player has paused the round himself
        if (!Game->local_game)
            _main.ingame_chat->game_chat(
                rich("[color=#ffd945]%s[/color]", paused ? tr("The game is paused.") : tr("The game resumes.")));
    });
}
RoundFlow::~RoundFlow() = default;

// ---- The room's rounds. `Game` has heard of each event already.

void RoundFlow::_note_begin() { _begun = {_begun[1], _begun[2], now_ms()}; }
bool RoundFlow::without_pause() const {
    return !Game->local_game && _begun[0] && now_ms() - *_begun[0] < THREE_ROUNDS_MS;
}
void RoundFlow::_on_newgame() {
    _round = {};
    spectating = Net->is_spectating;
    in_progress = true;
    changed.emit();
    if (without_pause()) return;
    if (!Net->versus_mode) _main.popups->close_all();   // dialogs would take the round's keys
    _main.screens->show_game();
    if (!_main.pugilox->holding_board()) start_transition(_main);
}
void RoundFlow::_on_ingame() {   // we came too late for this one
    _round = {};
    spectating = in_progress = true;
    _note_begin();
    _watch_boards();
    changed.emit();
    if (!without_pause()) _main.screens->show_game();
    _main.game_view->show_only_others(true);   // there is nothing of our own to see
    _round.seated = after_ms(this, SEATED_MS, [this] {
        if (watch_mode || !in_progress) return;
        const std::string next = tr("A round is running. You play in the next one.");
        // A toast would cover the health of both fighters
        if (Net->versus_mode) _main.ingame_chat->game_chat(rich("[color=#8fd0ff]⏳ %s[/color]", next));
        else _main.toasts->notice("⏳", next, Palette->NEON_CYAN);
    });
}
void RoundFlow::_on_endgame() {
    const bool came_late = spectating && !watch_mode;
    in_progress = false;
    if (came_late) spectating = false;
    _round.watch_others.stop();
    Audio->stop_music();
    _main.ingame_chat->close_type_bar();
    const auto leave = [this, came_late] {
        _main.game_view->show_only_others(false);
        if (came_late && _main.game_view->showing()) _main.screens->show_room();
    };
    // The fighters take their bows first
    if (came_late && Net->versus_mode) _round.bows = after_ms(this, BOWS_MS, leave);
    else leave();
    changed.emit();
}

// Our own host doesn't end a round by itself when everybody else has left it.
void RoundFlow::_end_abandoned_round() {
    if (_main.host_game->running() && in_progress && Game->round_decided()) Net->send_startgame(false);
}

// We have a new seat after a login or in another room. The room's round and its name follow, in any order.
void RoundFlow::_on_seat() {
    _seat = {.entered_ms = now_ms(), .room_unnamed = true};
    _leave_room();
    if (!Game->local_game && !Game->replay_out) Game->clear_board_for_match();   // a solo run may have left its board
}
void RoundFlow::_on_room_changed() {
    const std::string before = std::exchange(_room, Net->current_channel);
    const bool left_already = std::exchange(_seat.room_unnamed, false);
    // `before` is empty for a connection's first room, `_room` at its end
    if (left_already || before.empty() || _room.empty()) return;
    const bool on_game_screen = _main.game_view->showing() && (in_progress || spectating || Game->playing);
    _leave_room();
    if (on_game_screen) _main.screens->show_room();
}
void RoundFlow::_leave_room() {
    if (!in_progress && !spectating && !Game->in_game) return;
    _round.watch_others.stop();
    in_progress = false;
    spectating = watch_mode;
    // A replay goes on without a room, a game alone without a server
    if (!Game->replay_out && (!Game->local_game || Net->is_connected_to_server())) {
        Game->abort_game();
        Audio->stop_music();
        _main.game_view->show_only_others(false);
        _main.game_view->clear_logs();
    }
    changed.emit();
}

// ---- Any round, alone or with others

void RoundFlow::set_lead(RoundLead* lead) {
    if (lead != _lead) Game->end_lost_game();   // first, so that the last lead can still record the result
    if (RoundLead* const last = std::exchange(_lead, lead); last && last != lead) last->close();
}

void RoundFlow::_on_started() {
    if (!Game->local_game) {
        set_lead(nullptr);
        if (!Game->replay_out) _note_begin();   // before the game screen hears of the start
    }
    _round = {};
    if (Game->solo_mode != "journey") Audio->play_music();   // a journey's stages choose their own music
}

void RoundFlow::_on_died() {
    if (Game->local_game || Game->autopilot.demo || spectating || !Net->is_connected_to_server()
        || !_main.game_view->showing())
        return;
    if (Net->raid_active) return _main.raid_hud->go_down();
    _round.watch_others = after_ms(this, WATCH_OTHERS_MS, [this] {
        if (Game->dead && in_progress && !spectating && _main.game_view->showing())
            _main.game_view->show_only_others(true);
    });
}

void RoundFlow::_on_ended(bool we_won) {   // twice when others play on after our end
    const ActsByItself end;                // the press that dropped the last piece didn't ask for the result
    last_won = we_won = _main.records->last_round->won(we_won);
    Audio->stop_music();
    if (Game->autopilot.demo) return;
    _round.music = after_ms(this, STING_MS, [this] {
        if (_main.game_view->showing() && !Game->in_game && !in_progress) Audio->play_ambient();
    });
    if (!std::exchange(_round.counted, true)) _count(we_won);
    if (_lead && _lead->round_over(we_won)) return;
    if (!_main.game_view->showing()) return _keep_result();
    if (Net->versus_mode) {   // the fighters take their bows first
        _round.bows = after_ms(this, BOWS_MS, [this, we_won] {
            if (_main.game_view->showing() && !Game->in_game) _main.game_over->show_overlay(we_won);
        });
        return;
    }
    if (Net->raid_active && _main.raid_hud->last_result == 0) return _main.raid_hud->go_down();
    if (_main.raid_hud->last_result != 0) return _main.raid_hud->show_outcome();
    _main.game_over->show_overlay(we_won);
    if (Game->daily.on()) _main.daily->show_result();
    else if (Game->scores.qualifies()) _ask_for_name();
}
void RoundFlow::_count(bool we_won) {
    ++session.games;
    session.wins += we_won;
    session.quad_games += Game->g_tetris > 0;
    session.lines += Game->total_lines;
    session.ppm_sum += Game->ppm();
}

// "Player" was the name before the player had chosen one.
static std::string name_for_scores() {
    const std::string& last = this_player().last_winlist_name;
    return last.empty() || last == "Player" ? this_player().nick : last;
}
// Saves the score of a solo run whose player is on another screen by now, without asking for a name.
void RoundFlow::_keep_result() {
    if (Game->daily.on()) _main.daily->record();
    else if (Game->scores.qualifies()) Game->scores.record(name_for_scores());
}
void RoundFlow::_ask_for_name() {
    const SoloMode* const mode = find_solo_mode(Game->solo_mode);
    const List known = Game->scores.all();   // the best one first
    const int best = known.empty() ? 0 : known[0]["score"].integer();
    const bool leads = known.empty() || (Game->solo().lower ? Game->score < best : Game->score > best);
    auto& dialog = _main.popups->make_dialog(
        !mode ? Text("NEW HIGH SCORE") : Text(leads ? tr("%s — NEW BEST!", tr(mode->label)) : tr(mode->label)),
        Palette->NEON_YELLOW);
    dialog.dismissable = false;   // the player has to give a best score its name
    const std::string score =
        Game->solo().lower ? fmt("%.2fs", Game->score / 1000.0) : fmt("%d %s", Game->score, mode ? tr(mode->unit) : "");
    add_wrapped(dialog.content(), tr("Score: ") + trim(score), {.size = phone_or(22, 18)}).set_align(Align::center);
    auto& name = dialog.content().add<TextField>(name_for_scores());
    name.set_max_length(14);
    name.set_hint("Enter your name");
    Game->scores.record(name.text());   // at once: whoever closes the program now doesn't lose the score
    const auto save = [&dialog, &name, before = this_player().last_winlist_name] {
        const std::string typed = trim(name.text());
        Game->scores.record(typed.empty() ? this_player().nick : typed, before);
        dialog.remove();
    };
    name.submitted.connect(&dialog, save);
    Game->game_started.connect(&dialog, [&dialog] { dialog.remove(); });   // the next round needs the keys
    Button& done = dialog.button("SAVE SCORE", Palette->NEON_MAGENTA);
    done.pressed.connect(&dialog, save);
    dialog.first_look.connect(&dialog, [](Event& e) {   // Back must not take the focus from the field
        if (e.presses("ui_cancel") && scene.typing()) e.used = true;
    });
    // With a pad, one button saves the name as it stands
    if (pads.count() > 0) later(&done, [&done] { done.take_focus(); });
    else if (!is_phone())
        later(&name, [&name] {
            name.take_focus();
            name.select_all();   // typing replaces the whole name
        });
}

// ---- Watching

void RoundFlow::_watch_boards() {
    Game->reset_watch_board();   // removes the others' fields, too
    for (const auto& [seat, player] : std::map(Net->players)) Game->ensure_opp(seat);
    _main.game_view->clear_logs();
}
void RoundFlow::_on_spectate_state(bool watching) {
    watch_mode = spectating = watching;
    _seat.room_unnamed = false;
    if (watching) {
        _watch_boards();
        _main.chat->say(
            rich("[color=#8fd0ff]👁 %s[/color]", tr("You're watching this channel — take a seat when one's free.")));
    } else _main.chat->say(rich("[color=#7dffa8]✔ %s[/color]", tr("You took a seat.")));
    changed.emit();
}
void RoundFlow::_on_spectators(const std::vector<std::string>& names) {
    std::set<std::string> now;
    for (const std::string& name : names) now.insert(person_key(name));
    const std::string own = person_key(Net->nick);
    const bool fresh =
        std::any_of(now.begin(), now.end(), [&](auto& key) { return key != own && !_seat.watchers.contains(key); });
    _seat.watchers = std::move(now);
    if (std::exchange(_seat.watchers_known, true) && fresh) _chime();
}
void RoundFlow::_chime() const {
    if (in_progress && now_ms() - _seat.entered_ms >= CHIME_FROM_MS) Audio->play_chat_ping("join");
}
