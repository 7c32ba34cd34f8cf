// Hints by context, and what the game offers at a start.
#include "core/maker.h"
#include "support/main_screen_fixture.h"
#include "ui/help/nudges.h"
#include "ui/help/tips.h"
#include "ui/kit/popups.h"

TEST(Tips, FitTheDeviceAndTheMenus) {
    const struct {
        bool touch, pad, shell;
        size_t count;
    } cases[] = {{false, false, true, 38}, {false, false, false, 31}, {false, true, true, 40}, {false, true, false, 33},
        {true, false, true, 35}, {true, false, false, 29}, {true, true, true, 37}, {true, true, false, 31}};
    for (const auto& [touch, pad, shell, count] : cases)
        EXPECT_EQ(Tips::build({.touch = touch, .pad = pad, .shell = shell}).size(), count) << touch << pad << shell;
    const std::string first = Tips::build({}).front().code;
    EXPECT_LT(first.find("attack_1"), first.find("attack_6"));
    for (const Markup& hint : Tips::build({})) EXPECT_EQ(hint.code.find("%s"), hint.code.npos) << hint.code;
}

struct NudgesTest : MainScreenTest {
    void start_again() {
        close();
        services = std::make_unique<Services>();
        greeted = true;
        open();
        advance_ms(1700);   // until the offer has been read
    }
};

TEST_F(NudgesTest, HintsAndSharingTakeTurnsAtTheStart) {
    set_maker_values({{"site", "https://example.org"}});
    services = std::make_unique<Services>();
    settle_in();
    Settings->share_prompt_dismissed = false;
    Settings->tips_startup = true;
    Settings->tip_next = 40;
    Settings->save_settings();
    for (const bool shares : {true, false, true, false}) {
        start_again();
        EXPECT_EQ(says("ENJOYING ZELVARIN?"), shares);
        EXPECT_EQ(says("DID YOU KNOW?"), !shares);
    }
    EXPECT_TRUE(says("of 31"));
    click_text("Show a hint when Zelvarin starts");
    EXPECT_FALSE(Settings->tips_startup);
    click_text("Got it");
    EXPECT_FALSE(main->popups->any_open());
    set_maker_values({});
    start_again();
    EXPECT_FALSE(main->popups->any_open()) << "there is nothing to point others to";
}

TEST_F(NudgesTest, ThemesAreRecalledEveryThirdDayInTurn) {
    open();
    Settings->theme_nudge_day = Settings->theme_nudge_next = 0;
    Settings->episode_stars = {};
    EXPECT_EQ(Nudges::theme_reminder_due(100), "") << "the first start only starts the clock";
    EXPECT_EQ(Nudges::theme_reminder_due(102), "");
    const std::vector<std::string> pool = Nudges::theme_reminder_pool();
    ASSERT_GT(pool.size(), 2u);
    EXPECT_EQ(std::count(pool.begin(), pool.end(), "Daybreak"), 0) << "nobody wins a finale unseen";
    EXPECT_EQ(Nudges::theme_reminder_due(103), pool[0]);
    EXPECT_EQ(Nudges::theme_reminder_due(104), "");
    EXPECT_EQ(Nudges::theme_reminder_due(106), pool[1]);
    Settings->theme_nudge_next = int(pool.size());
    EXPECT_EQ(Nudges::theme_reminder_due(109), pool[0]);
    EXPECT_EQ(Settings->theme_nudge_next, 1);
}
