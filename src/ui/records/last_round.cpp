#include "ui/records/last_round.h"
#include "base/clock.h"
#include "core/audio.h"
#include "core/cosmetics.h"
#include "game/achievements.h"
#include "game/game.h"
#include "net/net.h"
#include "ui/fight/pugilox.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/people/auto_ready.h"
#include "ui/play/game_over.h"
#include "ui/play/game_view.h"
#include "ui/play/raid_hud.h"
#include "ui/play/round_flow.h"
#include "ui/records/records.h"
#include "ui/shell/shell.h"
#include <cmath>

LastRound::LastRound(MainScreen& main) : _main(main) {
    Game->game_ended.connect(this, &LastRound::_over);
    Game->game_started.connect(this, [this] { _coming = {}; });
    Net->newgame.connect(this, [this] {
        _round = {};
        _coming = {};
    });
    Net->player_won.connect(this, [this](int seat) { _round.winner = seat; });
    Net->game_stats.connect(this, &LastRound::_summary);
    Net->achievement_earned.connect(this, &LastRound::_earned);
    Net->rating_update.connect(this, &LastRound::_fill_in);
    Net->ladders_changed.connect(this, &LastRound::_fill_in);
    main.screens->switched.connect(this, [this] {
        if (!_main.game_view->showing()) _coming.page.stop(), _coming.room.stop();
    });
}

// ---- What happened

std::string RoundReport::outcome() const { return won ? tr("VICTORY") : undecided ? tr("GAME OVER") : tr("DEFEAT"); }
bool LastRound::won(bool last_standing) const {
    const int own = Net->our_slot;
    const bool named = _round.winner > 0 && own > 0 && Net->side_of(_round.winner) == Net->side_of(own);
    return _main.raid_hud->won(last_standing || (!Game->local_game && named));
}
static bool team_plays_on() {   // after our fall
    const int own = Net->our_slot;
    return Game->had_opponents && std::any_of(Net->players.begin(), Net->players.end(), [own](const auto& player) {
        const int slot = player.first;
        return slot != own && Net->side_of(slot) == Net->side_of(own) && !Game->is_slot_dead(slot)
            && !Game->late_seats.contains(slot);
    });
}
bool LastRound::was_undecided() const {
    const bool lost = Game->dead && (Net->raid_active || !(Game->began_alone || team_plays_on()));
    return !lost && !_round.winner && !(Net->versus_mode ? Net->vs_winner : Game->round_decided());
}

static std::optional<RoundReport::Fight> fight_of(int own) {
    const auto& all = Net->vs_stats;
    if (!Net->versus_mode || !all.contains(own)) return {};
    const auto with_wins = [](int slot, VsStats stats) {
        const auto wins = Net->vs_wins.find(slot);
        if (!stats.wins) stats.wins = wins == Net->vs_wins.end() ? 0 : wins->second;
        return stats;
    };
    RoundReport::Fight fight{.own = with_wins(own, all.at(own))};
    for (const auto& [slot, stats] : all) {
        if (slot == own) continue;
        const auto player = Net->players.find(slot);
        fight.theirs = with_wins(slot, stats);
        fight.nick = player == Net->players.end() ? "" : trim(plain_text(player->second.nick));
    }
    return fight;
}

static std::vector<RoundReport::Place> places_of(const std::vector<GameOver::Rank>& ranks) {
    std::vector<RoundReport::Place> places;
    for (const GameOver::Rank& rank : ranks) places.push_back({rank.place, rank.name, rank.slot == Net->our_slot});
    return places;
}

void LastRound::_over(bool we_won) {
    if (Game->local_game || Game->autopilot.demo || Game->replay_out || Net->is_spectating || !Game->start_time_ms)
        return;
    const int64_t start = Game->start_time_ms, now = Game->clock_ms(),
                  end = Game->end_time_ms ? Game->end_time_ms : now;
    _round.ladder = Net->chan_ladder;
    const bool undecided = was_undecided();
    _report = RoundReport{.id = start,
        .won = won(we_won),
        .ranked = !_round.ladder.id.empty(),
        .undecided = undecided,
        .server = {Net->last_host, Net->last_port},
        .room = Net->current_channel,
        .next_room = AutoReady::rematch_room(Net->current_channel),
        .own_s = int(std::max<int64_t>(0, end - start) / 1000),
        .match_s = int(std::max<int64_t>(0, now - start) / 1000),
        .lines = Game->total_lines,
        .quads = Game->g_tetris,
        .pieces = Game->pieces_dropped,
        .ppm = int(std::lround(Game->ppm())),
        .combo = Game->best_combo,
        .b2b = Game->best_b2b,
        .places = places_of(_main.game_over->standing(we_won, undecided)),
        .timeline = Game->timeline,
        .hits = Game->timeline_hits,
        .quads_at = Game->timeline_tetrises};
    _round.over = true;
    _fill_in();
    if (!_page_fits()) return;
    // The player has asked for the room already
    if (_coming.room.running()) return void(_coming.page = later(this, [this] { _open(); }));
    _coming.page = after_ms(this, PAGE_MS, [this] { _wait_for_voice(now_ms() + VOICE_MS); });
}

void LastRound::_summary(int winner, const std::vector<GameStats>& rows) {
    _round.summary = {.awards = mvp_winners(rows)};
    for (const GameStats& row : rows) {
        const auto player = Net->players.find(row.slot);
        const auto flair = Net->flair.find(row.slot);
        const Flair chosen = flair == Net->flair.end() ? Flair() : flair->second;
        const bool own = row.slot == Net->our_slot;
        const std::string nick = player == Net->players.end() ? "" : trim(plain_text(player->second.nick));
        _round.summary.seats.push_back({.nick = nick.empty() ? fmt("P%d", row.slot) : nick,
            .style = own ? Cosmetics->name_style() : std::string(id_at(CosmeticStore::NAME_STYLES, chosen.style)),
            .emblem = chosen.emblem,
            .own = own,
            .won = winner > 0 && row.slot == winner,
            .stats = row});
    }
    _fill_in();
}
void LastRound::_earned(const std::string& id) {
    const Achievement* const known = find_achievement(id);
    _round.achievements.push_back(known ? std::string(known->name) : id);
    _fill_in();
}

void LastRound::_fill_in() {
    if (!_round.over) return;   // servers tell some of it before the end
    _report->summary = _round.summary;
    _report->achievements = _round.achievements;
    if (auto fight = fight_of(Net->our_slot)) _report->fight = std::move(fight);
    _rate();
    _main.records->changed.emit();
}
void LastRound::_rate() {
    int most_points = -1;
    for (const auto& [id, ladder] : Net->ladders) most_points = std::max(most_points, ladder.mp);
    const bool verified = Net->my_rating && Net->my_rating->verified;
    if (Net->my_rating && Net->my_rating->rating > 0) {
        const Rating& now = *Net->my_rating;
        const std::string tier = now.tier.empty() || now.tier == "Placement" ? rating_tier(now.rating) : now.tier;
        _report->overall = {.rating = now.rating,
            .delta = now.delta,
            .tier = tier,
            .span = rank_span(tier, now.rating, most_points, verified)};
    }
    if (const auto found = Net->ladders.find(_round.ladder.id);
        found != Net->ladders.end() && found->second.rating > 0) {
        const Standing& now = found->second;
        const auto before = Net->ladders_before.find(_round.ladder.id);
        const std::string tier = now.rank >= -1                       ? rank_idx_name(now.rank)
                               : now.games <= 0 || now.rd > UNSURE_RD ? "Placement"
                                                                      : rating_tier(now.rating);
        _report->on_ladder = {.ladder = _round.ladder.name.empty() ? _round.ladder.id : _round.ladder.name,
            .rating = now.rating,
            .delta = now.has_delta                       ? now.delta
                   : before == Net->ladders_before.end() ? 0
                                                         : now.rating - before->second.rating,
            .tier = tier,
            .span = rank_span(tier, now.rating, now.mp, verified, now.mp_games)};
    }
}

// ---- When the page comes

bool LastRound::_page_fits() const {
    return shell_is_front() && _main.game_view->showing() && Net->is_connected_to_server() && !Net->raid_active
        && _main.raid_hud->last_result == 0 && !_main.round->spectating && !Game->replay_out;
}
void LastRound::_wait_for_voice(int64_t until) {
    const int busy = Audio->voice_busy_ms();
    const auto again = [this, until] { _wait_for_voice(until); };
    if (now_ms() >= until) _open();
    else if (busy > 0) _coming.page = after_ms(this, std::min(busy + 50, VOICE_MS), again);
    else _coming.page = after_ms(this, SILENCE_MS, [this, again] { Audio->voice_busy_ms() > 0 ? again() : _open(); });
}
void LastRound::_open() {
    if (!_page_fits() || _main.round->in_progress) return;
    if (_main.pugilox->holding_board() || scene.typing())
        return void(_coming.page = after_ms(this, SILENCE_MS, [this] { _open(); }));
    _coming.page.stop();
    _fill_in();                   // the figures of a fight may have come since, and no signal tells
    const ActsByItself unasked;   // also if the player wants to leave: he didn't ask for the result
    _main.shell->go("result");
    _main.screens->show(*_main.shell);
}

bool LastRound::_is_coming() const {
    return _page_fits() && _main.round->in_progress && Game->dead && !Net->versus_mode && Game->round_decided();
}
bool LastRound::takes_room() {
    if (_coming.page.running() && _page_fits()) return _open(), true;
    if (!_is_coming() || std::exchange(_coming.held_once, true)) return _coming.room.running();
    // The round's end did not come after all
    _coming.room = after_ms(this, END_MS, [this] { _main.screens->show_room(); });
    return true;
}
