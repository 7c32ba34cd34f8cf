#include "core/palette.h"
#include "core/settings.h"
#include "support/main_screen_fixture.h"
#include "ui/frame/first_run.h"
#include "ui/frame/screens.h"
#include "ui/frame/version_check.h"
#include "ui/kit/popups.h"

using StartTest = MainScreenTest;

TEST_F(StartTest, ReleaseNotesGreetWhoKnowsAnOlderVersion) {
    greeted = true;
    open();
    EXPECT_TRUE(says("HOW TO PLAY"));
    EXPECT_FALSE(says("WHAT'S NEW")) << "a new player knows no older version";
    const std::string shown = Settings->whatsnew_seen;
    EXPECT_FALSE(shown.empty());
    close();

    services = std::make_unique<Services>();
    Settings->tutorial_seen = true;
    Settings->whatsnew_seen = "2020-01-01-v1.0.0";
    open();
    EXPECT_TRUE(says("WHAT'S NEW"));
    EXPECT_FALSE(says("our web site")) << "there is none";
    EXPECT_EQ(Settings->whatsnew_seen, shown);
}

// Fault: what waited for the dialogs' end was lost with a change of the theme.
TEST_F(StartTest, ThemeChangeRebuildsOnceAndKeepsThePlace) {
    open();
    main->screens->show_settings();
    frame();
    int rebuilt = 0, called = 0;
    main->screens->rebuilt.connect(&ear, [&rebuilt] { ++rebuilt; });
    main->popups->make_dialog("A question", Palette->NEON_CYAN);
    main->popups->after_dialogs(&ear, [&called] { ++called; });
    Palette->apply_theme("Emerald");
    Palette->apply_theme("Crimson");
    frame();
    EXPECT_EQ(rebuilt, 1);
    EXPECT_FALSE(says("A question"));
    advance_ms(400);
    EXPECT_EQ(called, 1);
}

TEST(Versions, NewerMeansTheNumbersOrTheDate) {
    const struct {
        const char* version;
        bool newer;
    } cases[] = {
        {"2.13.0", false}, {"v2.13.1", true}, {"v2.12.9 Beta", false}, {"3.0.0", true}, {"2.14", false}, {"", false}};
    for (auto [version, newer] : cases) EXPECT_EQ(VersionCheck::remote_is_newer(version, ""), newer) << version;
    EXPECT_EQ(VersionCheck::ver_tuple("build 7, v2.13.0.1"), (std::vector<int>{2, 13, 0}));
}
