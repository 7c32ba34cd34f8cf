#include "ui/play/round_fx.h"
#include "core/audio.h"
#include "core/cosmetics.h"
#include "core/palette.h"
#include "ui/play/attack_log.h"

RoundFx::RoundFx(BoardView& well, Opponents& opponents) : _well(well), _opponents(opponents) {
    hear_attacks(this, [this](int from, int to, int code) { _on_attack(from, to, code); });
    hear_who_is_out(this, [this](int slot) { _on_lost(slot); });
    Net->raid_hit.connect(this, &RoundFx::_on_raid_hit);
    Game->game_started.connect(this, [] { KoFinisher::reset(); });
    Replay->finisher_shown.connect(this, &RoundFx::_play_ko);
}

Vec2 RoundFx::_field_center(int slot) const {
    return slot == Net->our_slot && _well.shown() ? _well.board_rect_global().center()
                                                  : _opponents.slot_center_global(slot);
}

// ---- Attacks ----

void RoundFx::_on_attack(int from, int to, int code) {
    KoFinisher::note(to, from);
    const std::vector<int> hit = code < 0 ? _hit_by_rows(from) : to != from ? std::vector{to} : std::vector<int>();
    for (const int seat : hit) _arc(from, seat, code);
    if (from == Net->our_slot && !hit.empty()) _play_arc_sound(Cosmetics->arc_style());
}

// Rows go to everybody who still plays; in a raid the players and the boss face each other.
std::vector<int> RoundFx::_hit_by_rows(int from) {
    const bool raid = Net->raid_active || Replay->playing_raid;
    if (raid && from != RAID_BOSS) return {RAID_BOSS};
    std::vector<int> hit;
    const int me = Net->is_spectating ? 0 : Net->our_slot;
    const bool out = Game->is_slot_dead(me) || (me == Net->our_slot && Game->dead);
    if (me > 0 && me != from && !out) hit.push_back(me);
    for (const auto& [slot, field] : Game->opp_fields)
        if (slot != from && slot != me && (!raid || slot != RAID_BOSS) && !Game->is_slot_dead(slot))
            hit.push_back(slot);
    return hit;
}

void RoundFx::_arc(int from, int to, int code) {
    launch(_field_center(from), _field_center(to), Palette->player_accent(from), Cosmetics->arc_style(),
        std::max(0, -code), true);
}
void RoundFx::_on_raid_hit(int slot) {
    if (Net->raid_active && slot != Net->our_slot) _arc(slot, RAID_BOSS, -1);
}
void RoundFx::_play_arc_sound(std::string_view style) {
    static constexpr std::pair<std::string_view, std::string_view> SOUNDS[] = {{"lightning", "arc_lightning"},
        {"comet", "arc_comet"}, {"ribbon", "arc_ribbon"}, {"hearts", "arc_hearts"}, {"squares", "arc_comet"}};
    for (const auto& [of, sound] : SOUNDS)
        if (of == style) Audio->play_sfx(sound);
}

// ---- Finishers ----

void RoundFx::_on_lost(int slot) {
    // In a replay, the recording tells which finishers play
    if (!Net->is_connected_to_server() || Game->local_game || Game->replay_out) return;
    if (Net->versus_mode || Net->raid_active || Game->orbit.on) return;   // these have endings of their own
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
