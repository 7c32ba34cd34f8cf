// The shell's page of fighters: who, in which costume, where.
#include "core/settings.h"
#include "support/main_screen_fixture.h"
#include "ui/kit/popups.h"
#include "ui/shell/shell.h"

namespace {

struct FighterPageTest : MainScreenTest {
    FighterPageTest() {
        shell = true;
        services = std::make_unique<Services>();
        Settings->nick_chosen = true;
        Settings->preferred_fighter = "vex";
        open();
        while (main->popups->back()) frame();
        main->shell->go("fighter");
        settle();
    }
    void settle() { advance_ms(300); }
    void press_on(std::string_view name) {
        Control* const at = main->find(name);
        ASSERT_TRUE(at) << name;
        click(*at);
        settle();
    }
    void choose(std::string_view name, int at) {
        auto* const choice = dynamic_cast<Choice*>(main->find(name));
        ASSERT_TRUE(choice) << name;
        choice->choose(at);
        settle();
    }
};

}

TEST_F(FighterPageTest, AFaceIsTheChoice) {
    EXPECT_TRUE(says("PLAY AS VEX") && says("SUPER · MIRROR"));
    press_on("kite");
    EXPECT_EQ(Settings->preferred_fighter, "kite");
    EXPECT_TRUE(says("PLAY AS KITE"));
    press_on("random");
    EXPECT_TRUE(Settings->fighter_random);
    EXPECT_TRUE(says("PLAY AS RANDOM"));
    press_on("lynx");
    EXPECT_FALSE(Settings->fighter_random);
    press_on("go");
    EXPECT_FALSE(main->shell->showing()) << "PLAY AS LYNX plays";
}

TEST_F(FighterPageTest, CostumeAndArena) {
    press_on("looks");
    choose("costume", 1);
    EXPECT_EQ(Settings->costume_for("vex"), "vex_icequeen");
    choose("costume", 0);
    EXPECT_EQ(Settings->costume_for("vex"), "");
    choose("arena", 2);
    EXPECT_EQ(Settings->preferred_arena, "power_station");
    EXPECT_TRUE(main->find("arena")) << "the sheet stays open";
}

TEST_F(FighterPageTest, ByKeysAlone) {
    steer_to_text("CUSTOMIZE LOOK", "ui_right");
    steer_to_text("PLAY AS");
    advance_ms(1500);   // before that, the shell takes a press as meant for a game that has just ended
    press("ui_accept");
    settle();
    EXPECT_FALSE(main->shell->showing()) << "PLAY AS VEX plays";
}
