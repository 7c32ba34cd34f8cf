// How the stage shows the beginning and the end of rounds and matches.
#include "core/audio.h"
#include "core/palette.h"
#include "game/game.h"
#include "game/replay.h"
#include "net/net.h"
#include "ui/fight/versus_arena.h"
#include "ui/fight/versus_hud.h"
#include "ui/play/attack_log.h"

static constexpr int CARD_FADES_MS = 220;

void VersusHud::_stand(FighterView::Pose pose) {
    for (Side& side : _sides) {
        static_cast<Body&>(side) = {};
        side.fighter->set_figure_tint(Color());
        side.fighter->play(pose);
    }
    _tell_twins_apart();
}

void VersusHud::_begin_round(FighterView::Pose pose) {
    _now = {};
    _arena->calm_down();
    _stand(pose);
}
void VersusHud::stage() {
    _read_seats();
    _round = 0;
    _over = _ready = false;
    if (_word) _word->remove();
    _begin_round(FighterView::idle);
}
void VersusHud::call_ready() {
    _ready = true;
    _stand(FighterView::ready);
    Audio->announce("vs_ready");
    after_ms(this, CARD_FADES_MS, [this] { _say(tr("READY?"), Palette->NEON_CYAN, tr("ROUND %d", 1), 480); });
}

void VersusHud::_on_started() {
    if (!Net->versus_mode) return;
    _jumped = Replay->playing && Replay->current_ms() > 0;
    if (_jumped) later(this, [this] { _jumped = false; });
    _read_seats();
    _over = false;
    _round = 1;
    _begin_round(std::exchange(_ready, false) ? FighterView::idle : FighterView::ready);
    if (!_live()) return;
    _say(tr("FIGHT!"), Palette->NEON_YELLOW, {}, 900);
    Audio->announce("vs_fight");
    _arena->cheer(0.7f);
    _camera->set_pivot({0.5f, 0.8f});
    _zoom = 0.08f;
}

void VersusHud::_on_state(int round) {
    const std::vector<int> seats = versus_seats();
    // Other players fight than in the last match
    if (std::any_of(seats.begin(), seats.end(), [this](int seat) { return _side_of(seat) < 0; })) _read_seats();
    const int before = Net->versus_mode ? std::exchange(_round, round) : round;
    if (before == 0 && round == 1 && _live() && Game->playing)
        _watch.report("OPENING during live play: round 1 adopted, no stance");
    if (before != round) _watch.note(fmt("vs_state round %d (seen %d)", round, before));
    // 0: this program came in the middle of a round. On hold: the match waits for a player, and its count goes on
    if (before == round || before == 0 || round <= 1 || Game->vs_on_hold()) return;
    _begin_round(FighterView::ready);
    const bool last = _wins(0) == 1 && _wins(1) == 1;
    if (!_live()) return;
    _say(last ? tr("FINAL ROUND") : tr("ROUND %d", round), Palette->NEON_CYAN, tr("FIGHT!"), 1200);
    if (last || round == 2) Audio->announce(last ? "ann_round_final" : "ann_round2");
    _arena->cheer(0.5f);
}

void VersusHud::_on_round_over(int round, int winner, int ms) {
    _now.break_left = float(std::max(0, ms)) / 1000;
    _now.break_until = winner >= 0 ? "NEXT ROUND" : winner == -2 ? "UNTIL PLAY RESUMES" : "TO RECONNECT";
    if (winner >= 0) {
        _now.outcome = {winner, round, false};
        return;
    }
    const bool back = winner == -2;   // false: the match waits for a player to reconnect
    _say(tr(back ? "RESUMING" : "PAUSED"), Palette->NEON_CYAN,
        tr(back ? "Picking up where it left off." : "Waiting for a player to reconnect."), 2200);
}

void VersusHud::_show_outcome() {
    const Outcome outcome = *_now.outcome;
    _now.outcome.reset();
    const int winner = _side_of(outcome.winner);
    if (winner < 0) return;
    Side& loser = _sides[1 - winner];
    _sides[winner].fighter->play(FighterView::win);
    if (loser.fighter->pose() != FighterView::lose) loser.fighter->play(FighterView::lose);
    loser.fighter->set_figure_tint({0.62f, 0.62f, 0.74f});
    loser.down = true;
    const bool won = !_seated() || winner == 0;
    const Color color = won ? Palette->NEON_YELLOW : Palette->NEON_MAGENTA;
    const std::string name = _name(_sides[winner]), why = loser.gone.empty() ? "" : tr("%s has left", loser.gone);
    if (outcome.match) _say(_seated() ? tr(won ? "YOU WIN" : "YOU LOSE") : tr("%s WINS", name), color, why, 6000);
    else _say(tr("ROUND %d", outcome.round) + " — " + (_seated() ? tr(won ? "WON" : "LOST") : name), color, {}, 1100);
    _arena->cheer(outcome.match ? 1.2f : 0.7f);
    if (outcome.match) _arena->celebrate(_body(winner).x);
    const int speaker = _seated() ? 0 : winner;
    _voice(speaker, speaker == winner ? "win" : "lose", true);
}

// Muffles the music while the player's health is low.
void VersusHud::_hear_danger() const {
    const bool danger = _live() && _seated() && _near_end(0);
    if (danger != Audio->is_music_danger()) Audio->set_music_danger(danger);
}
