// The tables of achievements, and how far the player has come.
#include "core/settings.h"
#include "game/achievements.h"
#include "core/maker.h"
#include "core/themes.h"
#include "game_fixture.h"

TEST(Achievements, EveryIdIsKnownOnceAndUnlocksItsTheme) {
    std::set<std::string_view> ids;
    const auto check = [&ids](const Achievement& one) {
        EXPECT_TRUE(ids.insert(one.id).second) << one.id;
        EXPECT_EQ(find_achievement(one.id), &one);
    };
    std::for_each(ACHV.begin(), ACHV.end(), check);
    std::for_each(SOLO_ACHV.begin(), SOLO_ACHV.end(), check);
    EXPECT_EQ(ids.size(), 36u);
    EXPECT_EQ(find_achievement("of_a_newer_server"), nullptr);
    for (const auto& [theme, id] : ACHV_THEMES) {
        ASSERT_TRUE(find_achievement(id)) << id;
        EXPECT_NE(find_achievement(id)->how.find(fmt("unlocks the %s theme", theme)), std::string::npos) << id;
    }
}

class AchievementsTest : public GameTest {};

TEST_F(AchievementsTest, ProgressStopsAtTheGoal) {
    Settings->solo_lines_total = 1234;
    EXPECT_EQ(achievement_progress("cipher_decrypt").done, 1234);
    Settings->solo_lines_total = 12'345;
    EXPECT_EQ(achievement_progress("cipher_decrypt").done, 2000);
    EXPECT_EQ(achievement_progress("solo_first").goal, 0);
}

TEST_F(AchievementsTest, OnlineOnesNameTheOfficialServer) {
    const Achievement& orbit = *find_achievement("net_orbit");
    set_maker_values({{"home_server", "play.example.org"}});
    EXPECT_EQ(orbit.description(), "Play a game of Orbit on play.example.org — unlocks the Amigo theme.");
    set_maker_values({});
    EXPECT_EQ(orbit.description(), "Play a game of Orbit on the official server — unlocks the Amigo theme.");
}
