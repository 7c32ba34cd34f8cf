#include "ui/play/game_over.h"
#include "core/cosmetics.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/fighters.h"
#include "game/game.h"
#include "platform/controls/unseen.h"
#include "platform/system/system.h"
#include "ui/field/board_view.h"
#include "ui/field/win_confetti.h"
#include "ui/fight/fighter_view.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/toasts.h"
#include "ui/kit/kit.h"
#include "ui/play/attack_log.h"
#include "ui/play/cell_title.h"
#include "ui/play/game_view.h"
#include "ui/play/ingame_chat.h"
#include "ui/play/raid_hud.h"
#include "ui/play/room_controls.h"
#include "ui/play/round_flow.h"
#include "ui/play/round_lead.h"
#include "ui/records/last_round.h"
#include "ui/records/records.h"
#include "ui/solo/solo_start.h"

GameOver::GameOver(MainScreen& main) : _main(main) {
    Game->game_started.connect(this, [this] {
        _round = {};
        hide_overlay();
    });
    hear_who_is_out(this, [this](int slot) { _on_out(slot); });
    Net->player_lost.connect(this, [this](int slot) {   // our own host knows who fell first when two do at once
        if (slot != Net->our_slot) return;
        std::erase_if(_round.fallen, [slot](const auto& fallen) { return fallen.slot == slot; });
        _on_out(slot);
    });
    const auto leaves = [this](int slot, const std::string& nick) {   // who leaves a running round is out, too
        if (!_main.round->in_progress || _fell(slot) || Game->late_seats.contains(slot)) return;
        _round.fallen.push_back({slot, trim(plain_text(nick)), Net->side_of(slot), false});
    };
    Net->player_left.connect(this, leaves);
    Net->player_moved.connect(this, leaves);
    Game->player_died.connect(this, &GameOver::_offer_next_round);
    main.screens->rebuilt.connect(this, [this] {   // in a new theme
        if (_up) show_overlay(_round.won);
    });
}

// ---- Who came where ----

bool GameOver::_fell(int slot) const {
    const auto& all = _round.fallen;
    return std::any_of(all.begin(), all.end(), [slot](const Seat& seat) { return seat.slot == slot; });
}
void GameOver::_on_out(int slot) {
    if (slot <= 0 || _fell(slot)) return;
    _round.fallen.push_back(_seat(slot, false));
    if (!_notes || !_round.ended || _main.raid_hud->last_result != 0) return;
    _notes->clear();   // places still change while others play on
    _add_standing(*_notes, _round.won);
}

std::vector<GameOver::Rank> GameOver::standing(bool we_won, bool undecided) const {
    std::vector<Seat> seats;   // the last one standing first
    const int own = Net->our_slot;
    if (we_won && !_fell(own)) seats.push_back(_seat(own, true));
    for (const auto& [slot, player] : Net->players)
        if (slot != own && !_fell(slot) && !Game->late_seats.contains(slot)) seats.push_back(_seat(slot, true));
    // Neither won nor fallen: still playing if the round is undecided, else given up
    if (!we_won && own > 0 && !_fell(own)) seats.push_back(_seat(own, undecided));
    seats.insert(seats.end(), _round.fallen.rbegin(), _round.fallen.rend());

    std::vector<std::string> sides;   // the best first
    if (we_won) sides.push_back(Net->side_of(own));
    std::set<std::string> left;   // sides that may still win
    for (const Seat& seat : seats) {
        if (std::find(sides.begin(), sides.end(), seat.side) == sides.end()) sides.push_back(seat.side);
        if (seat.stands) left.insert(seat.side);
    }
    const bool decided = we_won || left.size() <= 1;
    std::vector<Rank> ranks;
    for (const std::string& side : sides) {
        const int place = decided || !left.contains(side) ? int(ranks.size()) + 1 : 0;
        for (const Seat& seat : seats)
            if (seat.side == side) ranks.push_back({place, seat.slot, seat.name});
    }
    return ranks;
}

// ---- The card ----

static bool offline() { return !Net->is_connected_to_server() || Game->local_game; }

Control& GameOver::_make_root() {
    if (_root) {   // the same control, so that presses aren't ignored for another second
        _root->clear();
        return *_root;
    }
    Control& root = _main.game_view->panel()->add();
    if (!_main.round->without_pause()) scene.came_by_itself(root);
    root.set_pointer(Pointer::ignore);
    root.first_look.connect(&root, [this](Event& e) { _on_key(e); });
    root.set_level(1);
    each_frame(&root, [this](float) { _place(); });
    _root = root;
    return root;
}

// We are out, while others still play: PLAY AGAIN comes at once, the card once our field has sunk.
void GameOver::_offer_next_round() {
    const bool known =
        Game->solo_mode.empty() ? Game->solo_bots > 0 : !Game->daily.on() && !Game->trial.god && !Game->mission.runner;
    if (!known || !Game->local_game || Game->sitting_out || Game->autopilot.demo || !_main.game_view->showing()) return;
    Control& root = _make_root();
    auto& button = block_button(root, "PLAY AGAIN", Palette->NEON_YELLOW);
    button.pressed.connect(this, &GameOver::play_again);
    _card = button;
    _again = button;
    _place();
}

// A solo run's result: "Sprint  1:23.4" or, without the goal reached, how far it went: "Sprint  27/40".
static std::string solo_result(bool we_won) {
    const SoloMode* const mode = find_solo_mode(Game->solo_mode);
    if (!mode || !Game->local_game) return {};
    const SoloGoal goal = mode->goal(*Game);
    const std::string score = !mode->lower ? trim(fmt("%d %s", Game->score, tr(mode->unit)))
                            : we_won       ? SoloChallenge::clock(Game->score)
                            : goal.of > 1  ? fmt("%d/%d", goal.done, goal.of)
                                           : "";
    return score.empty() ? score : tr(mode->label) + "  " + score;
}

void GameOver::show_overlay(bool we_won) {
    _main.ingame_chat->force_hide_wheel();
    const bool first = !std::exchange(_round.ended, true);
    _round.won = we_won;
    _round.undecided = !Game->local_game && _main.records->last_round->was_undecided();
    const bool moves = _root && !_main.round->without_pause();   // PLAY AGAIN moves from the well to the card
    Control& root = _make_root();
    const bool raid = _main.raid_hud->last_result != 0;
    auto& scrim = root.add<Panel>(Box{.fill = {0, 0, 0, raid ? 0.42f : 0.6f}});
    scrim.set_pointer(Pointer::ignore);
    _scrim = scrim;
    const std::vector<Rank> ranks = standing(we_won, _round.undecided);
    const int first_place = ranks.size() > 1 && ranks[0].place == 1 ? ranks[0].slot : we_won ? Net->our_slot : 0;
    // The winner's colour
    const Color accent = first_place > 0 ? Palette->player_accent(first_place) : Palette->NEON_MAGENTA;
    auto& card = root.add<Panel>(dialog_box(accent));
    card.set_pointer(Pointer::stop);
    _card = card;
    const std::string who = Settings->preferred_fighter.empty() ? "jolt" : Settings->preferred_fighter,
                      costume = Settings->costume_for(who);
    if (Fighters::skin(who) && !raid && !Net->versus_mode) {   // the player's fighter is glad or sad with him
        auto& fighter = root.add<FighterView>();
        fighter.set_skin(costume.empty() ? who : costume, false);
        fighter.play(we_won ? FighterView::win : FighterView::lose);
        _fighter = fighter;
    }
    auto& lines = card.add<Column>(12);
    if (classic_chrome()) lines.set_margin(14);
    // Raids and fights show the result in their own way
    if (!raid && !Net->versus_mode) lines.add<CellTitle>(we_won ? Text("YOU WIN!") : Text("GAME OVER"), accent, first);
    auto& notes = lines.add<Column>(6);
    _notes = notes;
    if (!raid) _add_standing(notes, we_won);
    if (const std::string score = solo_result(we_won); !score.empty())
        add_wrapped(notes, score, strong_ink(18)).set_align(Align::center);
    _add_buttons(lines);
    if (moves) {   // so that a click meant for PLAY AGAIN hits no other button
        auto& cover = card.add();
        cover.set_pointer(Pointer::stop);
        after_ms(&cover, UNSEEN_MS, [&cover] { cover.remove(); });
    }
    if (we_won && first && Cosmetics->win_flourish()) root.add<WinConfetti>();
    if (first && offline() && !raid) _compare();
    _place();
    _up = true;
}
void GameOver::hide_overlay() {
    _up = false;
    if (_root) _root->remove();
}

void GameOver::_add_standing(Control& to, bool we_won) {
    if (const std::vector<Rank> all = standing(we_won, _round.undecided); all.size() > 1) add_ranks(to, all);
}
void GameOver::add_ranks(Control& to, const std::vector<Rank>& all) {
    auto& table = to.add<Column>(2);
    for (const Rank& rank : all) {
        const bool own = rank.slot == Net->our_slot;
        auto& row = table.add<Panel>(*row_look(own).normal.box);
        auto& cells = row.add<Row>(10);
        const Ink ink{
            .size = 15, .color = own ? Palette->TEXT_BRIGHT : quiet_color(), .font = I18n->title_font(own ? 700 : 600)};
        cells.add<Label>(rank.place > 0 ? BoardView::ordinal(rank.place) : std::string("–"), ink).set_min_size({34, 0});
        auto& name = cells.add<Label>(rank.name, ink);
        name.set_overflow(Overflow::cut);
        name.expand();
        auto& mark = cells.add<Panel>(Box{.fill = Palette->player_accent(rank.slot), .radius = 2});
        mark.set_min_size({10, 10});
        mark.place(Align::center, Align::center);
    }
}

void GameOver::_add_buttons(Control& to) {
    const bool raid = _main.raid_hud->last_result != 0;
    Button* again = nullptr;
    if (offline()) {
        again = &block_button(to, "PLAY AGAIN", Palette->NEON_YELLOW);
        again->pressed.connect(this, &GameOver::play_again);
        _again = *again;
        if (!raid) _add_challenge(to);
    } else if (!raid) _add_next_round(to);
    auto& back = neon_button(to, "BACK TO MENU", Palette->NEON_CYAN);
    back.pressed.connect(this, &GameOver::leave);
    Button* const first = again ? again : &back;
    later(first, [first] {   // not while the player is typing
        if (scene.modal() || !scene.typing()) first->take_focus();
    });
}

// The button for a room's next round, which begins when the host or enough players want it.
void GameOver::_add_next_round(Control& to) {
    auto& button = block_button(to, std::string(), Palette->NEON_CYAN);
    button.set_focus_mode(Focus::none);   // Enter must press the way back: nobody gets ready by accident
    RoomControls& room = *_main.room_controls;
    const auto starts = [&room] {   // false: the player can only say that he is ready
        const RoomControls::Face start = room.start();
        return start.shown && (start.enabled || !room.ready().shown);
    };
    const auto show = [this, &button, &room, starts] {
        const RoomControls::Face face = starts() ? room.start() : room.ready();
        button.set_visible(face.shown && !_main.round->in_progress);
        button.set_text(face.text);
        button.set_disabled(!face.enabled);
        button.set_tooltip(face.tooltip);
    };
    show();
    room.changed.connect(&button, show);
    _main.round->changed.connect(&button, show);
    button.pressed.connect(this, [&room, starts] { starts() ? room.toggle_start() : room.toggle_ready(); });
}

// The challenge that this solo run has answered; empty without one.
static Challenge answered() {
    const Challenge& challenge = Game->challenge.answered();
    return challenge.mode == Game->solo_mode ? challenge : Challenge();
}
void GameOver::_compare() {
    const std::string mode = Game->solo_mode;
    const Challenge challenge = answered();
    if (!challenge) return;
    const std::string who = challenge.by.empty() ? tr("the challenge") : challenge.by;
    const int own = Game->score, theirs = challenge.score;
    const auto tell = [this](const char* glyph, const std::string& text, Color color) {
        _main.toasts->notice(glyph, text, color);
    };
    if (!Game->challenge.ready())
        tell("🏁",
            tr("%s's %s still stands. PLAY AGAIN for the same pieces.", who, SoloChallenge::score_text(mode, theirs)),
            Palette->NEON_MAGENTA);
    else if (SoloChallenge::beats(mode, own, theirs))
        tell("🏆", tr("You beat %s by %s!", who, SoloChallenge::gap_text(mode, own, theirs)), Palette->NEON_CYAN);
    else if (own == theirs) tell("🏁", tr("A dead heat with %s. Same pieces again?", who), Palette->NEON_YELLOW);
    else
        tell("🏁", tr("%s wins by %s. Same pieces again?", who, SoloChallenge::gap_text(mode, own, theirs)),
            Palette->NEON_MAGENTA);
}

// Adds the button that challenges others to beat this run.
void GameOver::_add_challenge(Control& to) {
    if (!Game->challenge.ready()) return;
    const std::string nick = Settings->nick_chosen ? Settings->nick : "", map = Game->challenge.map();
    const std::string link =
        SoloChallenge::link(Game->solo_mode, Game->challenge.seed, Game->score, Game->srs, nick, map);
    if (link.empty()) return;   // without a site, nobody could open the link
    auto& share =
        neon_button(to, answered() ? Text("CHALLENGE BACK") : Text("CHALLENGE A FRIEND"), Palette->NEON_MAGENTA);
    share.pressed.connect(&share, [&share, message = tr("I %s on Zelvarin. Same pieces, can you beat it? %s",
                                               SoloChallenge::claim(Game->solo_mode, Game->score, map), link)] {
        const bool shared = ::share(message);
        if (!shared) set_clipboard(message);
        share.set_text(shared ? Text("SHARED") : Text("LINK COPIED"));
    });
}

// ---- Places ----

// The card lies over the own well, or in the middle while that well is hidden. Fields that still play are not dimmed,
// nor are fighters who take their bows.
void GameOver::_place() {
    if (!_root || !_card) return;
    const GameView& view = *_main.game_view;
    const Control& panel = *view.panel();   // not _root, which fills the panel but has no size before the next layout
    const Rect all{{}, panel.size()};
    const bool own = view.board_view && view.board_view->shown();
    const Rect well = own ? view.board_view->board_rect_global().moved(Vec2() - panel.rect_in(scene.root()).at()) : all;
    if (_scrim) _scrim->set_rect((Game->in_game || Net->versus_mode) && own ? well : all);
    const float width = std::clamp(_card->min_width(), std::min(380.f, well.w - 16), std::max(well.w - 16, 260.f)),
                height = _card->min_height(width);
    const float top = _scrim ? well.center().y - height / 2 : well.bottom() - height - 16;
    _card->set_rect(
        {well.center().x - width / 2, std::clamp(top, 8.f, std::max(8.f, all.h - height - 8)), width, height});
    if (!_fighter) return;
    const Rect card = _card->rect();   // the fighter stands on the card if there is room
    const float tall = std::min(240.f, card.y - 8);
    _fighter->set_visible(tall > 110);
    _fighter->set_rect({card.center().x - tall / 2, card.y + 3 - FighterView::FEET * tall, tall, tall});
}

// ---- The way on ----

// Enter plays again even if no control has the focus, as after a dialog that lay over the card.
void GameOver::_on_key(Event& e) {
    if (!_again || scene.focus() || scene.modal() || e.alt || !e.presses("ui_accept")) return;
    e.used = true;
    _again->press();
}

void GameOver::play_again() {
    Game->end_lost_game();
    if (scene.modal()) return;   // the dialog with a best score, or the day's result, comes first
    hide_overlay();
    if (_main.round->lead() && _main.round->lead()->again()) return;
    const Map& map = _main.solo->last_map;
    if (Game->map.on && map.size() && map["name"].text("Map") == Game->map.name) Game->map.choose(map);
    // true: an answered challenge is played again, with the same pieces
    if (const std::string mode = Game->solo_mode; !mode.empty()) return _main.solo->start(mode, true);
    _main.solo->start_cpu_game({.bots = Game->solo_bots,
        .specials = Game->solo_specials,
        .on_map = Game->map.on,
        .rules = Game->map.on ? RoomRules() : RoomRules(*Game)});
}
void GameOver::leave() {
    if (_main.round->lead() && _main.round->lead()->leave()) return;
    if (_main.round->in_progress && !Game->local_game) return _main.screens->show_room();   // the room's round goes on
    const bool ended = !Game->in_game;
    Game->end_lost_game();
    if (!ended && scene.modal()) return;   // the dialog that asks for a best score's name comes first
    Game->abort_game();
    hide_overlay();
    if (Net->is_connected_to_server()) _main.screens->show_room();
    else _main.screens->show_front();
}
