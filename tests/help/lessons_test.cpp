// The lessons as players go through them: in from anywhere, out at any moment, and nothing of them stays.
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"
#include "game/lesson.h"
#include "support/main_screen_fixture.h"
#include "ui/frame/screens.h"
#include "ui/frame/whats_new.h"
#include "ui/help/lesson_panel.h"
#include "ui/help/tutorial_practice.h"
#include "ui/play/game_view.h"
#include "ui/play/round_flow.h"
#include "ui/shell/shell.h"
#include "ui/solo/solo_start.h"

namespace {

struct LessonsTest : MainScreenTest {
    int played = 0;   // how often PLAY led on to what follows the lessons

    void learn(int ms = 100) {
        if (!main) {
            services = std::make_unique<Services>();
            Settings->whatsnew_seen = WHATS_NEW_ID;
            Settings->tutorial_seen = Settings->nick_chosen = shell = true;
            open();
            set_frame_ms(50);
            main->shell->go("settings/about");
        }
        main->lessons->start({&ear, [this] { ++played; }});
        advance_ms(ms);
    }
    void skip_all() {
        for (int i = 0; i < Lesson::LESSONS; ++i) main->lessons->skip();
        advance_ms(1000);
    }
    void expect_back(const char* how) {
        SCOPED_TRACE(how);
        frame();
        frame();
        EXPECT_TRUE(main->shell->shows("settings"));
        EXPECT_FALSE(Game->in_game);
        EXPECT_FALSE(part<LessonPanel>());
        EXPECT_FALSE(main->round->lead());
    }
};

}

TEST_F(LessonsTest, ExitAndPlayLeadBackByEveryDevice) {
    learn();
    click_text("EXIT");
    expect_back("EXIT");
    EXPECT_EQ(played, 0);

    learn();
    skip_all();
    advance_ms(600);
    click_text("▶  PLAY");
    expect_back("PLAY");
    EXPECT_EQ(played, 1);

    for (const bool pad : {true, false}) {   // keys and pad need no pointer
        set_pad(pad);
        const auto press_it = [&](Pad::Button button, Key key) {
            if (!pad) return press(key);
            send({.kind = Event::pad_down, .button = button});
            send({.kind = Event::pad_up, .button = button});
        };
        learn();
        for (int i = 0; i < Lesson::LESSONS; ++i) {
            press_it(Pad::start, Key::escape);
            frame();
            EXPECT_TRUE(Game->paused);
            steer_to_text("SKIP THIS LESSON");
            press_it(Pad::a, Key::enter);
            advance_ms(300);
            EXPECT_FALSE(Game->paused);
        }
        advance_ms(1600);
        press_it(Pad::a, Key::enter);
        expect_back(pad ? "pad" : "keys");
    }
    EXPECT_EQ(played, 3);
}

// Fault: in its first picture the panel was small, and over the well.
TEST_F(LessonsTest, ThePanelAppearsInItsPlace) {
    learn(0);
    std::vector<Rect> places;
    for (int frames = 0; frames < 4; ++frames) {
        frame();
        if (const auto* const panel = part<LessonPanel>()) places.push_back(panel->rect());
    }
    ASSERT_FALSE(places.empty());
    EXPECT_EQ(places.front(), places.back());
}

// Fault: on the smallest phones held upright, goals and PLAY stood below the panel's edge.
TEST_F(LessonsTest, ThePanelHasRoomForAllOfEachLesson) {
    set_phone(true);
    resize({360, 640});
    learn(500);
    for (int i = 0; i <= Lesson::LESSONS; ++i) {
        if (i > 0) main->lessons->skip();
        advance_ms(500);
        auto* const panel = part<LessonPanel>();
        ASSERT_TRUE(panel);
        EXPECT_LE(panel->min_height(panel->size().x), panel->size().y) << "lesson " << i + 1;
    }
}

TEST_F(LessonsTest, TextsNameWhatIsBoundOnTheDeviceInHand) {
    learn();
    EXPECT_TRUE(says("←"));
    set_pad(true);
    send({.kind = Event::pad_down, .button = Pad::a});
    send({.kind = Event::pad_up, .button = Pad::a});
    frame();
    EXPECT_TRUE(says("D-Pad ←"));
    press(Key::left);
    Settings->rebind("rotate_cw", int(Key('k')));
    main->lessons->skip();
    frame();
    EXPECT_TRUE(says("K"));
    EXPECT_FALSE(says("D-Pad"));
}

TEST_F(LessonsTest, ANewThemeKeepsTheLessonAndOtherGamesEndIt) {
    learn();
    main->lessons->skip();
    Palette->apply_theme("Ocean");
    advance_ms(500);
    EXPECT_TRUE(says("LESSON 2 / 7"));
    EXPECT_TRUE(Game->lesson.no_gravity);
    main->solo->start("sprint");
    advance_ms(300);
    EXPECT_FALSE(part<LessonPanel>());
    EXPECT_FALSE(Game->lesson.no_gravity);
    EXPECT_TRUE(Game->in_game);
    EXPECT_EQ(played, 0);
}
