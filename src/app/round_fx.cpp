#include "app/round_fx.h"
#include "app/attacks.h"
#include "core/cosmetics.h"
#include "core/palette.h"
#include "ui/field/win_confetti.h"

RoundFx::RoundFx(Control& panel, BoardView& well, Opponents& opponents) : _panel(panel), _well(well), _opponents(opponents), _arcs(panel.add<AttackFx>()) {
    hear_attacks(this, [this](int from, int to, int code) { _on_attack(from, to, code); });
    Net->player_lost.connect(this, &RoundFx::_on_lost);
    Game->game_started.connect(this, [] { KoFinisher::reset(); });
    Game->game_ended.connect(this, [this](bool we_won) {
        if (we_won && Cosmetics->win_flourish()) _panel.add<WinConfetti>();
    });
    KoFinisher::play_hook = {this, &RoundFx::_play_ko};
}

RoundFx::~RoundFx() { KoFinisher::play_hook = {}; }

void RoundFx::_on_attack(int from, int to, int code) {
    KoFinisher::note(to, from);
    if (to > 0) {
        if (to != from) _arc(from, to, code);
        return;
    }
    for (const auto& [slot, player] : Net->players)
        if (slot != from && !Game->is_slot_dead(slot)) _arc(from, slot, code);
}

void RoundFx::_arc(int from, int to, int code) {
    _arcs.launch(_center(from), _center(to), Palette->player_accent(from), Cosmetics->arc_style(), std::max(0, -code), true);
}

Vec2 RoundFx::_center(int slot) const { return slot == Net->our_slot ? _well.board_rect_global().center() : _opponents.slot_center_global(slot); }

void RoundFx::_on_lost(int slot) {
    if (!Net->is_connected_to_server() || Net->versus_mode || Net->raid_active || Game->ball_active()) return;   // these have endings of their own
    if (const KoFinisher::Credit credit = KoFinisher::resolve(slot)) _play_ko(slot, credit.style, credit.by, {});
}

void RoundFx::_play_ko(int victim, const std::string& style, int by, std::string by_name) {
    if (style.empty() || style == "none") return;
    if (by_name.empty() && Net->players.contains(by)) by_name = plain_text(Net->players[by].nick);
    const Color accent = by > 0 ? Palette->player_accent(by) : Palette->NEON_MAGENTA;
    if (victim == Net->our_slot) _well.play_ko(KoFinisher::make(style, Game->field, by_name, accent));
    else if (const auto field = Game->opp_fields.find(victim); field != Game->opp_fields.end())
        _opponents.play_ko(victim, KoFinisher::make(style, field->second, by_name, accent));
}
