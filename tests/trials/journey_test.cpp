// What a journey shows between its stages, and when each part of it ends.
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"
#include "support/main_screen_fixture.h"
#include "ui/frame/screens.h"
#include "ui/play/game_over.h"
#include "ui/play/game_view.h"
#include "ui/solo/journey_curtain.h"
#include "ui/solo/solo_start.h"

namespace {

struct JourneyTest : MainScreenTest {
    std::vector<std::string> themes;   // each stage's theme
    void start() {
        services = std::make_unique<Services>();
        Settings->nick_chosen = true;
        open();
        resize({640, 430});
        set_frame_ms(50);
        Game->journey.advanced.connect(
            &ear, [this](int, const std::string&, const std::string& theme) { themes.push_back(theme); });
        main->solo->start("journey");
        frame();
    }
    void survive_stage() {
        while (themes.size() < 2) {
            Game->field = {};
            Game->active = {};
            frame();
        }
    }
};

}

TEST_F(JourneyTest, ThemeAndFieldChangeBehindTheCurtain) {
    start();
    EXPECT_EQ(Palette->current_theme, themes[0]);
    survive_stage();
    Game->field.back() = 5;
    const Field before = Game->field;
    advance_ms(850);
    EXPECT_EQ(Palette->current_theme, themes[0]);
    EXPECT_EQ(Game->field, before);
    main->game_view->open_key_card();   // a break, half-way
    advance_ms(5000);
    EXPECT_EQ(Palette->current_theme, themes[0]);
    press("ui_cancel");
    frame();
    advance_ms(200);
    EXPECT_EQ(Palette->current_theme, themes[1]);
    EXPECT_NE(Game->field, before);
    EXPECT_TRUE(part<JourneyCurtain>());
    advance_ms(3000);
    EXPECT_FALSE(part<JourneyCurtain>());

    main->game_over->leave();
    frame();
    EXPECT_EQ(Palette->current_theme, "Synthwave");
}

// Fault: the player's theme came back with the end of the run; its rebuild closed the prompt, and the score was lost.
TEST_F(JourneyTest, ALongRunKeepsItsName) {
    start();
    survive_stage();
    advance_ms(2000);
    main->screens->rebuild();   // the phone is turned while the curtain is closed
    advance_ms(3000);
    Game->end_game(false);
    advance_ms(1000);
    EXPECT_TRUE(says("SAVE SCORE"));
    EXPECT_EQ(Palette->current_theme, themes[1]);
    press(Key::enter);
    frame();
    EXPECT_EQ(Game->scores.all().size(), 1u);
    main->solo->start("marathon");
    frame();
    EXPECT_EQ(Palette->current_theme, "Synthwave");
}
