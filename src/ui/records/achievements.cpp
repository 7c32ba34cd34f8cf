#include "ui/records/achievements.h"
#include "base/clock.h"
#include "core/audio.h"
#include "core/maker.h"
#include "core/month_log.h"
#include "core/settings.h"
#include "core/themes.h"
#include "game/achievements.h"
#include "game/game.h"
#include "net/net.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/toasts.h"
#include "ui/help/nudges.h"
#include "ui/kit/popups.h"
#include "ui/play/round_flow.h"
#include "ui/records/days.h"
#include "ui/records/playtime.h"
#include <algorithm>

namespace {

constexpr int CONTENDER_FIGHTS = 3;

void count_day(int ago) {
    // A last day that lies in the future: tomorrow, if the player has flown west; later, if the clock was wrong
    if (Settings->solo_play_day >= local_day(ago) && Settings->solo_play_day <= local_day(-1)) return;
    Settings->solo_play_streak = Settings->solo_play_day == local_day(ago + 1) ? Settings->solo_play_streak + 1 : 1;
    Settings->solo_play_day = local_day(ago);
}
// A round that ends after midnight was played on both days.
int bump_streak(const std::string& began_on) {
    if (began_on == local_day(1)) count_day(1);
    count_day(0);
    return Settings->solo_play_streak;
}
bool reached(std::string_view id) {   // for achievements that count something
    const AchievementProgress now = achievement_progress(id);
    return now.done >= now.goal;
}
void count_game(int lines) {
    ++Settings->solo_games;
    Settings->solo_lines_total += std::max(0, lines);
    MonthLog::solo_game(Playtime::mode_label(), lines);
}

// What the game that has just ended earns, in the order of the toasts.
std::vector<std::string> earned(bool we_won, int streak) {
    const std::string& mode = Game->solo_mode;
    // Some puzzles and maps begin high, or take large steps
    const int climbed = 1 + (Game->level - Game->start_level) / std::max(1, Game->level_inc);
    // A fight's training has a level of its own, not the saved one
    const bool beat_bots = we_won && mode.empty() && Game->solo_bots > 0 && !Game->local_vs;
    struct {
        const char* id;
        bool now;
    } rules[] = {
        {"solo_first", true},
        {"solo_centurion", reached("solo_centurion")},
        {"solo_tetris_master", Game->g_tetris >= 4},
        {"solo_high_climber", climbed >= 15},
        {"solo_bot_slayer", beat_bots},
        {"solo_cpu_overlord", beat_bots && Settings->bot_difficulty >= 5},
        {"solo_survivor", mode == "puresurvival" && Game->score >= 120},
        {"solo_speed_demon", mode == "sprint" && we_won && Game->score > 0 && Game->score <= 90000},
        {"solo_marathon_master", climbed >= 20},
        {"solo_gauntlet",
            beat_bots && Game->solo_bots >= 3 && Settings->bot_difficulty >= 4 && Settings->bot_speed >= 4},
        {"solo_daily7", streak >= Achievements::RITUAL_DAYS},
        {"cipher_decrypt", reached("cipher_decrypt")},
        {"solo_wayfarer", mode == "journey" && Game->score >= 120},
        {"solo_grandmaster", climbed >= 50},
    };
    std::vector<std::string> ids;
    for (auto& rule : rules)
        if (rule.now && !Achievements::has(rule.id)) ids.push_back(rule.id);
    return ids;
}

}   // namespace

Achievements::Achievements(MainScreen& main) : _main(main) {
    Game->game_ended.connect(this, &Achievements::_solo_over);
    Game->game_started.connect(this, [this] {
        _counted = false;
        if (Game->local_game) _net_play = none, _began_on = local_day();
    });
    Net->newgame.connect(this, &Achievements::_round_began);
    Net->endgame.connect(this, [this] {
        if (_take(orbit)) grant("net_orbit");
    });
    Net->raid_over.connect(this, [this] {
        if (_take(plain)) grant("net_overclock");
    });
    Net->vs_match_over.connect(this, &Achievements::_fight_over);
    Net->disconnected.connect(this, [this] { _net_play = none; });
    Net->achievement_earned.connect(this, &Achievements::_server_grants);
}

bool Achievements::has(std::string_view id) {
    const auto& ids = Settings->solo_achv;
    return std::find(ids.begin(), ids.end(), id) != ids.end();
}

// ---- solo games

void Achievements::_solo_over(bool we_won) {
    const bool counts =
        !Game->autopilot.demo && Game->local_game && Game->solo_mode != "zodiac" && Game->solo_mode != "episode";
    // `game_ended` comes a second time when the CPU players that played on have finished
    if (!counts || std::exchange(_counted, true)) return;
    count_game(Game->total_lines);
    const auto ids = earned(we_won, bump_streak(std::exchange(_began_on, {})));
    _earn(ids);
}

void Achievements::credit_day() {
    if (Game->autopilot.demo) return;
    const int days = bump_streak(std::exchange(_began_on, {}));
    Settings->save_settings();
    if (days >= RITUAL_DAYS) grant("solo_daily7");
}
void Achievements::credit_solo(int lines) {
    if (Game->autopilot.demo) return;
    count_game(lines);
    Settings->save_settings();
    grant("solo_first");
    if (reached("solo_centurion")) grant("solo_centurion");
    if (reached("cipher_decrypt")) grant("cipher_decrypt");
}

void Achievements::grant(const std::string& id) {
    if (!has(id)) _earn({id});
}
void Achievements::_earn(const std::vector<std::string>& ids) {
    for (const std::string& id : ids) {
        const Achievement* known = find_achievement(id);
        const std::string glyph(known ? known->glyph : "🏅"), name(known ? known->name : id);
        Settings->solo_achv.push_back(id);
        MonthLog::achievement(glyph, name);
        _toast(glyph, tr(name), "achv", {{"where", "solo"}, {"id", id}});
    }
    Settings->save_settings();
    for (auto& theme : ACHV_THEMES)
        if (std::find(ids.begin(), ids.end(), theme.achievement) != ids.end())
            _toast("🎨", tr("%s theme unlocked!", theme.theme), "theme", {{"theme", theme.theme}});
}
void Achievements::_toast(
    const std::string& glyph, const std::string& title, const std::string& kind, const Map& data) {
    if (Net->versus_mode && Net->vs_winner > 0) _free_at_ms = std::max(_free_at_ms, now_ms() + BOWS_MS);
    const int64_t wait = std::max<int64_t>(0, _free_at_ms - now_ms());
    _free_at_ms = now_ms() + wait + TOAST_MS;
    const auto show = [this, glyph, title, kind, data] {
        _main.toasts->achievement(glyph, title, kind, data);
        if (kind == "achv") Audio->play_sfx("win");
    };
    if (wait) after_ms(this, int(wait), show);
    else show();
}

Achievements::Streak Achievements::streak() {
    const std::string& last = Settings->solo_play_day;
    const bool played_today = last >= local_day(), alive = last >= local_day(1);
    return {alive ? Settings->solo_play_streak : 0, played_today, alive};
}
void Achievements::remind() {
    const auto tell = [this] {
        if (_main.round->in_progress || Game->playing || Nudges::remind_of_theme(_main)) return;
        if (!Settings->solo_play_day.empty() && !has("solo_daily7") && !streak().played_today)
            _main.toasts->ritual_nudge(streak().days);
    };
    // The hint of the day is shown first
    after_ms(this, 1800, [this, tell] { _main.popups->after_dialogs(this, tell); });
}

// ---- play on servers

bool Achievements::on_official_server() {
    const std::string host = lower(trim(Net->last_host));
    return !host.empty() && Net->is_connected_to_server() && Net->is_native()
        && (host == lower(maker_value("home_server")) || host == maker_value("home_address"));
}
void Achievements::_round_began() {
    _net_play = none;
    if (Game->autopilot.demo || Game->replay_out || Net->is_spectating || Net->our_slot <= 0 || !on_official_server())
        return;
    _net_play = Net->versus_mode ? versus : Net->ball_mode == "orbit" ? orbit : plain;
}
bool Achievements::_take(Play kind) {
    if (_net_play != kind) return false;
    _net_play = none;
    return true;
}
void Achievements::_fight_over() {
    const auto& seats = Net->vs_seats;
    if (std::find(seats.begin(), seats.end(), Net->our_slot) == seats.end() || !_take(versus)) return;
    ++Settings->pugilox_played;
    Settings->save_settings();
    if (Settings->pugilox_played >= CONTENDER_FIGHTS) grant("net_pugilox3");
}

void Achievements::_server_grants(const std::string& id) {
    const Achievement* known = find_achievement(id);
    const std::string glyph = known ? std::string(known->glyph) : "🏆", name = known ? std::string(known->name) : id;
    const auto share = Net->achv_pct.find(id);
    const std::string more =
        share != Net->achv_pct.end() && share->second > 0 ? " · " + tr("%d%% of players have it", share->second) : "";
    _toast(glyph, tr(name) + more, "achv", {{"where", "online"}, {"id", id}});
    MonthLog::achievement(glyph, name);
    Settings->save_settings();
}
