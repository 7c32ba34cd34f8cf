#include "ui/fight/training.h"
#include "core/audio.h"
#include "core/palette.h"
#include "core/settings.h"
#include "ui/connect/carousel.h"
#include "ui/fight/versus_intro.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/toasts.h"
#include "ui/kit/layers.h"
#include "ui/kit/popups.h"
#include "ui/play/game_over.h"
#include "ui/play/raid_hud.h"
#include "ui/play/round_flow.h"
#include "ui/solo/solo_start.h"

Training::Training(MainScreen& main) : _main(main) {}
Training::~Training() = default;

void Training::start() { start(FightTraining::choices(Settings->fight_train, Settings->fighter_random ? "random" : Settings->preferred_fighter)); }
void Training::start_match(int level) { start({.cpu = FightTraining::fights, .endless = false, .fighter = "random", .arena = "random", .skill = {level, level}}); }
void Training::start(const FightTraining::Choices& choices) {
    _choices = choices;
    _main.solo->leave_server();
    _main.round->set_lead(nullptr);
    _main.carousel->close();
    _main.raid_hud->clear_outcome();
    Game->clear_board_for_match();
    _match = std::make_unique<FightTraining>(choices);
    _match->refilled.connect(this, [this] { _main.toasts->notice("♥", tr("Health refilled - keep going."), Palette->NEON_CYAN); });
    Game->ensure_opp(FightTraining::CPU);          // both wells are there from the start
    _main.round->set_lead(this);
    _main.screens->show_game();
    _card = _main.popups->open<VersusIntro>(Layer::VS_CARD, Action<>(this, [this] { _main.game_over->leave(); }));
    _count(3);
}
bool Training::again() {
    start(_choices);
    return true;
}

void Training::_count(int left) {
    if (_card) _card->set_count(left);
    if (left == 0) {
        if (_card) _card->bow_out();
        return _match->begin();
    }
    Audio->announce(fmt("ann_%d", left));
    _next = after_ms(this, 1000, [this, left] { _count(left - 1); });
}

void Training::close() {
    _next.stop();
    if (_card) _card->remove();
    if (!_match) return;
    if (Game->local_vs == _match.get() && Game->in_game) Game->abort_game();
    _match.reset();
}
