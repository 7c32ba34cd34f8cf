#include "ui/fight/training.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/fighters.h"
#include "ui/connect/carousel.h"
#include "ui/fight/pugilox.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/toasts.h"
#include "ui/play/game_over.h"
#include "ui/play/raid_hud.h"
#include "ui/play/round_flow.h"
#include "ui/solo/solo_start.h"

Training::Training(MainScreen& main) : _main(main) {}
Training::~Training() = default;

void Training::start() {
    start(FightTraining::choices(
        Settings->fight_train, Settings->fighter_random ? "random" : Settings->preferred_fighter));
}
void Training::start_match(int level) {
    const std::vector<std::string>& roster = Fighters::roster();
    const bool chosen = Settings->fighter_random || !Settings->preferred_fighter.empty() || roster.empty();
    const std::string fighter = !chosen                  ? roster[size_t(Random().range(0, int(roster.size()) - 1))]
                              : Settings->fighter_random ? "random"
                                                         : Settings->preferred_fighter;
    // All levels play at one pace, so that each is a little harder than the one before
    start({.cpu = FightTraining::fights, .endless = false, .fighter = fighter, .arena = "random", .skill = {level, 3}});
}
void Training::start(const FightTraining::Choices& choices) {
    _choices = choices;
    _main.solo->leave_server();
    _main.round->set_lead(nullptr);
    _main.carousel->close();
    _main.raid_hud->clear_outcome();
    Game->clear_board_for_match();
    _match = std::make_unique<FightTraining>(choices);
    _match->refilled.connect(
        this, [this] { _main.toasts->notice("♥", tr("Health refilled - keep going."), Palette->NEON_CYAN); });
    Game->ensure_opp(FightTraining::CPU);   // both wells are there from the start
    _main.round->set_lead(this);
    _main.screens->show_game();
    _main.pugilox->after_film({this, [this] {
                                   _main.pugilox->open_card(
                                       {.format = _choices.endless ? tr("TRAINING") : tr("BEST OF 3"),
                                           .on_back = {this, [this] { _main.game_over->leave(); }},
                                           .on_press = {this, [this] { _count(1); }}});
                                   _count(3);
                               }});
}
bool Training::again() {
    start(_choices);
    return true;
}

void Training::_count(int left) {
    _main.pugilox->count(left);
    if (left == 0) return _match->begin();
    _next = after_ms(this, 1000, [this, left] { _count(left - 1); });
}

void Training::close() {
    _next.stop();
    if (!_match) return;
    _main.pugilox->close();
    if (Game->local_vs == _match.get() && Game->in_game) Game->abort_game();
    _match.reset();
}
