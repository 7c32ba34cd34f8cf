#include "core/maker.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"
#include "support/main_screen_fixture.h"
#include "support/web_server.h"
#include "ui/connect/carousel.h"
#include "ui/frame/screens.h"
#include "ui/frame/version_check.h"
#include "ui/kit/popups.h"
#include "ui/solo/solo_start.h"
#include "ui/solo/two_players.h"

struct MenuTest : MainScreenTest {
    ~MenuTest() override { set_maker_values({}); }
};

TEST_F(MenuTest, OffersANewVersionOnce) {
    WebServer site;
    site.answer("/version.json", {.body = R"({"version": "99.1.0", "url": "https://example.org/get"})"});
    set_maker_values({{"site", site.url("")}});
    open();
    ASSERT_TRUE(wait_for("Zelvarin 99.1.0 is out."));
    EXPECT_FALSE(says("Update available")) << "the banner tells it";
    main->carousel->open_themes();   // a change of theme builds everything anew
    Palette->apply_theme("Emerald");
    frame();
    frame();
    EXPECT_TRUE(says("Zelvarin 99.1.0 is out."));
    advance_ms(600);
    click_text("Later");
    EXPECT_FALSE(says("Zelvarin 99.1.0 is out."));
    EXPECT_EQ(Settings->dismissed_update_ver, "99.1.0");
}

// Faults: the offer opened over the end of a round and over a match of two, and the next key began the update.
TEST_F(MenuTest, AnUpdateIsOfferedInTheMenusOnly) {
    open();
    main->solo->start_cpu_game({.bots = 1, .specials = false});
    WebServer site;
    site.answer("/version.json", {.body = R"({"version": "99.1.0", "url": "https://example.org/get"})"});
    set_maker_values({{"site", site.url("")}});
    main->version_check->check();
    ASSERT_TRUE(wait_until([this] { return !main->version_check->updater.remote_version.empty(); }));
    Game->end_game(false);
    advance_ms(3000);
    EXPECT_FALSE(says("Zelvarin 99.1.0 is out."));
    main->two_players->start({}, false);
    advance_ms(3000);
    EXPECT_FALSE(says("Zelvarin 99.1.0 is out."));
    main->screens->show_front();
    advance_ms(3000);
    EXPECT_TRUE(says("Zelvarin 99.1.0 is out."));
}

// Fault: back from the settings, Enter began a download.
TEST_F(MenuTest, KeysBeginAtQuickPlayBelowTheOfferOfAnUpdate) {
    WebServer site;
    site.answer("/version.json", {.body = R"({"version": "99.1.0", "url": "https://example.org/get"})"});
    set_maker_values({{"site", site.url("")}});
    open();
    ASSERT_TRUE(wait_for("Zelvarin 99.1.0 is out."));
    main->popups->close_all();
    main->screens->show_settings();
    frame();
    main->screens->leave_settings();
    frame();
    const auto* const focus = dynamic_cast<Button*>(scene.focus());
    ASSERT_TRUE(focus);
    EXPECT_TRUE(focus->text().starts_with("QUICK PLAY")) << focus->text();
}

TEST_F(MenuTest, AThemeIsPickedFromTheStrip) {
    open();
    main->carousel->open_themes();
    frame();
    frame();
    EXPECT_EQ(Settings->theme, "Synthwave");
    press("ui_right");   // a locked one: its hint opens above
    frame();
    press("ui_accept");
    frame();
    EXPECT_TRUE(says("Cracktro — Locked"));
    press("ui_cancel");
    frame();
    EXPECT_TRUE(main->carousel->is_open());
    const auto names = Palette->theme_names();
    const auto emerald = std::find(names.begin(), names.end(), "Emerald") - names.begin();
    for (int now = 1; now < emerald; ++now) press("ui_right");
    press("ui_accept");
    frame();
    frame();
    EXPECT_FALSE(main->carousel->is_open());
    EXPECT_EQ(Settings->theme, "Emerald");
    EXPECT_EQ(Palette->current_theme, "Emerald");
}

// Fault: a click into the field left "Player" standing beside what one typed.
TEST_F(MenuTest, ANameTakesThePlaceOfPlayer) {
    open();
    click_text("CONNECT");
    TextField* name = nullptr;
    scene.root().walk([&name](Control& control) {
        if (auto* field = dynamic_cast<TextField*>(&control); field && field->text() == "Player") name = field;
        return control.visible();
    });
    ASSERT_TRUE(name);
    click(*name);
    frame();
    type("Ann");
    frame();
    EXPECT_EQ(name->text(), "Ann");
}
