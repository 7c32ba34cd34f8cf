#include "core/palette.h"
#include "game/fight_training.h"
#include "platform/system/system.h"
#include "support/main_screen_fixture.h"
#include "ui/fight/training.h"
#include "ui/fight/versus_hud.h"
#include "ui/frame/toasts.h"
#include "ui/play/game_view.h"
#include "ui/solo/solo_start.h"

struct ToastsTest : MainScreenTest {
    ToastsTest() { open(); }
    Toasts& toasts() { return *main->toasts; }
};

TEST_F(ToastsTest, TheInboxKeepsTheLastTwentyAndEachOnce) {
    for (int i = 0; i < 21; ++i) toasts().notice("★", fmt("number %d", i), Palette->NEON_CYAN, "room");
    ASSERT_EQ(toasts().inbox.size(), 20u);
    EXPECT_EQ(toasts().inbox_unread, 20);
    EXPECT_EQ(toasts().inbox[0].text, "number 20");
    toasts().inbox_read();
    toasts().notice("★", "number 7", Palette->NEON_PINK, "other");
    EXPECT_EQ(toasts().inbox.size(), 20u);
    EXPECT_EQ(toasts().inbox[0].text, "number 7");
    EXPECT_EQ(toasts().inbox[0].kind, "room") << "it stays what it was first";
    EXPECT_EQ(toasts().inbox_unread, 0);
    toasts().notice("★", " \x02 ", Palette->NEON_CYAN);
    EXPECT_EQ(toasts().inbox[0].text, "number 7") << "nothing to read is no record";
}

// Fault: "Download" did nothing where the site named an address that is no web page.
TEST_F(ToastsTest, ALinkThatLeadsNowhereSaysSo) {
    open_url("ftp://example.org/");
    frame();
    EXPECT_TRUE(says("can't be opened"));
}

TEST_F(ToastsTest, WhatComesNextHasItsFullTimeAndNamesAreNoTags) {
    toasts().notice("★", "first", Palette->NEON_CYAN);
    advance_ms(4000);
    toasts().notice("★", "[b]second[/b]", Palette->NEON_CYAN);
    frame();
    EXPECT_FALSE(says("first"));
    advance_ms(4400);
    EXPECT_TRUE(says("[b]second[/b]")) << "a name is shown as it is";
    advance_ms(700);
    EXPECT_FALSE(says("second"));
}

TEST_F(ToastsTest, TheyStandBelowEachOtherAndCloseTheGap) {
    toasts().gmsg(rich("a game message"));
    advance_ms(100);
    toasts().notice("★", "a notice", Palette->NEON_CYAN);
    advance_ms(300);
    Control &message = *find_text("a game message"), &notice = *find_text("a notice");
    EXPECT_GT(notice.rect_in(scene.root()).y, message.rect_in(scene.root()).bottom());
    EXPECT_GT(notice.size().x, 2 * notice.size().y) << "fault: short ones stood on end, a letter a line";
    const float first = message.rect_in(scene.root()).y;
    toasts().hide_gmsg();
    advance_ms(300);
    EXPECT_NEAR(notice.rect_in(scene.root()).y, first, 2);
}

// Fault: on phones, the note of a challenge lay over the button that stops its round
TEST_F(MainScreenTest, AToastInARoundLeavesTheWayOutFree) {
    set_phone(true);
    resize({412, 915});
    open();
    main->solo->start_cpu_game({.bots = 1, .specials = false});
    main->toasts->notice("★", "Beat Kelda: 1:23.45", Palette->NEON_YELLOW);
    advance_ms(400);
    const Control &note = *find_text("Beat Kelda"), &out = *main->game_view->way_out();
    ASSERT_TRUE(out.shown());
    EXPECT_FALSE(note.rect_in(scene.root()).meets(out.rect_in(scene.root())));
}

// Fault: the note of a first win lay over the fighters and over the button that leaves the game
TEST_F(MainScreenTest, AToastAfterAFightCoversNoButton) {
    set_phone(true);
    resize({390, 844});
    open();
    Settings->pugilox_intro_seen = true;
    main->training->start_match();
    for (int i = 0; i < 100 && !says("Achievement unlocked"); ++i) {
        if (Game->in_game) Net->local_vs->on_knockdown(FightTraining::CPU);
        advance_ms(200);
    }
    ASSERT_TRUE(says("Achievement unlocked"));
    ASSERT_TRUE(says("PLAY AGAIN"));
    advance_ms(500);
    const Rect toast = find_text("Achievement unlocked")->parent()->rect_in(scene.root());
    scene.root().walk([&toast](Control& control) {
        if (!control.visible()) return false;
        if (dynamic_cast<Button*>(&control) || dynamic_cast<VersusHud*>(&control)) {
            const Rect one = control.rect_in(scene.root());
            EXPECT_TRUE(
                one.bottom() <= toast.y || one.y >= toast.bottom() || one.right() <= toast.x || one.x >= toast.right())
                << control.name << " at " << one.x << ", " << one.y;
        }
        return true;
    });
}
