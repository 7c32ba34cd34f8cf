#include "game/achievements.h"
#include "core/i18n.h"
#include "core/maker.h"
#include "core/this_player.h"
#include <algorithm>

const std::array<Achievement, 16> ACHV{{
    {"first_win", "First Blood", "★"},
    {"champion", "Champion", "♛"},
    {"centurion", "Centurion", "🛡"},
    {"veteran", "Veteran", "🎖"},
    {"tetris_maniac", "4Tris Maniac", "🟦"},
    {"garbage_lord", "Garbage Lord", "🌊"},
    {"sharpshooter", "Sharpshooter", "🎯"},
    {"speedster", "Speedster", "⚡"},
    {"dig_master", "Dig Master", "⛏"},
    {"untouchable", "Untouchable", "💠"},
    {"comeback_king", "Comeback King", "🔥"},
    {"raid_slayer", "Overseer's Bane", "◎"},
    {"daily_streak3", "On a Roll", "📅"},
    {"ascendant", "Ascendant", "💎"},
    {"tempest", "Tempest", "🌩"},
    {"old_guard", "Old Guard", "🏛"},
}};
const std::array<Achievement, 20> SOLO_ACHV{{
    {"solo_first", "First Steps", "🎮", "Play your first solo game."},
    {"solo_bot_slayer", "Bot Slayer", "🤖", "Beat a CPU opponent."},
    {"solo_cpu_overlord", "CPU Overlord", "👑", "Beat a max-difficulty CPU."},
    {"solo_tetris_master", "4Tris Master", "🧊", "Land four 4-line clears in one game."},
    {"solo_high_climber", "High Climber", "🧗", "Reach level 15 in a solo game."},
    {"solo_survivor", "Survivor", "⏳", "Last 2 minutes in Pure Survival."},
    {"solo_speed_demon", "Speed Demon", "💨", "Finish Sprint 40L in under 90s."},
    {"solo_centurion", "Dedicated", "💯", "Play 100 solo games."},
    {"solo_marathon_master", "Marathon Master", "🏔", "Reach level 20 in a solo game."},
    {"solo_gauntlet", "Gauntlet", "🏅", "Beat 3+ Hard, fast CPUs at once."},
    {"solo_daily7", "Ritual", "🌅", "Play a solo game 7 days in a row — unlocks the Ukiyo-e theme."},
    {"cipher_decrypt", "Decrypted", "🔓", "Clear 2,000 lines in solo play — unlocks the Cipher theme."},
    {"daily_first", "Puzzle Debut", "🧩", "Submit your first Daily Puzzle score — unlocks the Stone theme."},
    {"solo_wayfarer", "Wayfarer", "🧭", "Survive 2 minutes in a single Journey run."},
    {"solo_grandmaster", "Grandmaster", "♚", "Reach level 50 in a solo game."},
    {"zodiac_ascended", "Star Ascendant", "✦",
        "Defeat all twelve Star Gods in the Zodiac Trials — unlocks the Zodiac theme."},
    {"palisar_expert", "Daybreak", "🌄", "Win Palisar's season finale on EXPERT — unlocks the Daybreak theme."},
    {"net_overclock", "Raid Crew", "⚡", "Play a game of Zarerivor on %s — unlocks the Cracktro theme."},
    {"net_orbit", "Boing!", "🪐", "Play a game of Orbit on %s — unlocks the Amigo theme."},
    {"net_pugilox3", "Contender", "🥊", "Fight 3 Pugilox matches on %s — unlocks the Warez theme."},
}};

std::string Achievement::description() const {
    const std::string server = maker_value("home_server");
    return how.find("%s") == how.npos ? tr(how) : tr(how, server.empty() ? tr("the official server") : server);
}
std::string Achievement::badge() const {
    return fmt(solo() ? "assets/badges/solo/%s.jpg" : "assets/images/badges/%s.jpg", id);
}

const Achievement* find_achievement(std::string_view id) {
    const auto has_id = [id](const Achievement& one) { return one.id == id; };
    if (const auto found = std::find_if(ACHV.begin(), ACHV.end(), has_id); found != ACHV.end()) return &*found;
    const auto found = std::find_if(SOLO_ACHV.begin(), SOLO_ACHV.end(), has_id);
    return found != SOLO_ACHV.end() ? &*found : nullptr;
}

AchievementProgress achievement_progress(std::string_view id) {
    const auto toward = [](int goal, int done, std::string_view unit) {
        return AchievementProgress{std::clamp(done, 0, goal), goal, unit};
    };
    if (id == "solo_centurion") return toward(100, this_player().solo_games, "games");
    if (id == "cipher_decrypt") return toward(2000, this_player().solo_lines_total, "lines");
    return {};
}
