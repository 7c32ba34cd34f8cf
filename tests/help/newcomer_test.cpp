// From the very first start to the first match, and out of that way at any moment.
#include "core/audio.h"
#include "game/game.h"
#include "game/lesson.h"
#include "platform/system/window.h"
#include "support/main_screen_fixture.h"
#include "ui/frame/boot.h"
#include "ui/help/lesson_panel.h"
#include "ui/help/tutorial.h"
#include "ui/help/tutorial_practice.h"
#include "ui/kit/popups.h"
#include "ui/settings/options.h"
#include "ui/shell/shell.h"
#include "ui/solo/solo_start.h"

namespace {

struct NewcomerTest : MainScreenTest {
    void first_start() {
        close();
        services = std::make_unique<Services>();
        Settings->tutorial_seen = Settings->nick_chosen = Settings->nick_prompted_join = false;
        Settings->nick = "Player";
        Settings->solo_games = 0;
        Settings->playtime.set("online", 0);
        greeted = shell = true;
        open();
        set_frame_ms(100);
        advance_ms(1000);   // until then, menus ignore presses that may be meant for a game
    }
    Boot& show_logo() {   // the game loads behind it
        scene.root().clear();
        return scene.root().add<Boot>(Action<>(&ear, [this] {
            main = &scene.root().add<MainScreen>();
            main->start();
        }));
    }
    void turn_page(Pad::Button button, Key key, bool pad) {
        if (!pad) return press(key);
        send({.kind = Event::pad_down, .button = button});
        send({.kind = Event::pad_up, .button = button});
    }
};

}

TEST_F(NewcomerTest, TheGuideLeadsThroughLessonsToAMatch) {
    for (const bool pad : {false, true}) {
        first_start();
        set_pad(pad);
        ASSERT_TRUE(part<Tutorial>());
        steer_to_text("NEXT ▶");   // the lessons are offered first
        const int pages = int(std::size(GUIDE_PAGES));
        for (int page = 0; page < pages; ++page) {
            EXPECT_TRUE(says(GUIDE_PAGES[page].heading)) << page;
            turn_page(Pad::a, Key::enter, pad);
            advance_ms(300);
        }
        EXPECT_TRUE(Settings->tutorial_seen);
        ASSERT_TRUE(part<LessonPanel>());
        for (int i = 0; i < Lesson::LESSONS; ++i) main->lessons->skip();
        advance_ms(1600);
        turn_page(Pad::a, Key::enter, pad);
        advance_ms(8000);                               // the card with both fighters, and the count
        EXPECT_TRUE(Game->playing && Game->local_vs);   // PLAY leads straight into a fight, without the film
        EXPECT_FALSE(Settings->pugilox_intro_seen);
    }
}

// Faults: whoever pressed a key while the game loaded never saw the guide, or the news. Others were in a game before they
// had seen the menus.
TEST_F(NewcomerTest, NoPressReachesWhatTheLogoHides) {
    for (const bool newcomer : {true, false}) {
        first_start();
        if (!newcomer) settle_in();
        const Weak<Boot> logo = show_logo();
        const Key key = newcomer ? Key::escape : Key::enter;
        const auto at_start = [&] {
            return newcomer ? bool(part<Tutorial>()) : main->shell->shows("home") && !main->popups->any_open();
        };
        set_frame_ms(3000);   // the first pictures take their time
        while (logo) press(key), frame();
        set_frame_ms(100);
        press(key);
        advance_ms(100);
        EXPECT_TRUE(at_start()) << newcomer;
        advance_ms(1300);
        press(key);
        advance_ms(100);
        EXPECT_FALSE(at_start()) << newcomer;
    }
}

// Fault: the guide covered the address that a friend waits for, and --join led to the classic menu.
TEST_F(NewcomerTest, WhoComesForOthersIsNotKeptByTheGuide) {
    for (const char* leads : {"--host", "--join=127.0.0.1:1", "zelvx://127.0.0.1:1/room"}) {
        arguments = {leads};
        first_start();
        EXPECT_FALSE(part<Tutorial>()) << leads;
        EXPECT_TRUE(main->shell->showing()) << leads;
        EXPECT_EQ(says("You are about to join"), *leads != '-' || leads[2] == 'j') << leads;
    }
    arguments.clear();
}

TEST_F(NewcomerTest, EveryWayOutIsTheLastWordOrComesBack) {
    first_start();
    click_text("SKIP ALL");
    EXPECT_FALSE(part<Tutorial>());
    EXPECT_TRUE(Settings->tutorial_seen);
    EXPECT_TRUE(says("Settings any time"));
    EXPECT_FALSE(Game->in_game);

    first_start();
    press(Key::escape);   // closes the guide for now
    advance_ms(100);
    EXPECT_FALSE(part<Tutorial>());
    EXPECT_FALSE(Settings->tutorial_seen);
    for (const bool online : {true, false}) {   // a player who has been in a game by now needs no guide
        close();
        services = std::make_unique<Services>();
        Settings->tutorial_seen = false;
        Settings->solo_games = !online;
        Settings->playtime.set("online", 60 * online);
        open();
        advance_ms(1000);
        EXPECT_FALSE(part<Tutorial>());
    }

    first_start();
    click(*part<Tutorial>()->find("practice"));
    advance_ms(200);
    click_text("EXIT");
    advance_ms(500);
    EXPECT_FALSE(Game->in_game);
    EXPECT_FALSE(main->popups->any_open());
    EXPECT_GT(Audio->music_band(20, 20000), 0);   // the menus' music is back
}

TEST_F(NewcomerTest, TheGuideTurnsByFingerAndKeepsItsPageInAnotherWindow) {
    first_start();
    const auto on = [](int page) { return says(GUIDE_PAGES[page - 1].heading); };
    const Vec2 middle = scene.size() * 0.5f;
    drag(middle, middle - Vec2{0.1f * middle.x, 0});
    advance_ms(300);
    EXPECT_TRUE(on(1));
    drag(middle, middle - Vec2{0.6f * middle.x, 0});
    advance_ms(300);
    EXPECT_TRUE(on(2));
    resize({1024, 600});
    advance_ms(300);
    EXPECT_TRUE(on(2));
    press(Key::left);   // to BACK
    press(Key::enter);
    advance_ms(300);
    EXPECT_TRUE(on(1));
}

// Each text has to be whole: a page that is too full would be cut.
TEST_F(NewcomerTest, EveryPageFits) {
    const struct {
        Vec2 window;
        bool phone;
        int text_size = 100;
    } windows[] = {{{1280, 860}, false}, {{1024, 600}, false}, {{844, 390}, true}, {{640, 360}, true},
        {{390, 844}, true}, {{360, 640}, true}, {{844, 390}, true, 150}, {{390, 844}, true, 150}};
    for (const auto& [window, phone, text_size] : windows) {
        SCOPED_TRACE(fmt("%d x %d, %d%%", window.x, window.y, text_size));
        set_phone(phone);
        resize(window);
        first_start();
        if (phone) main->options->set("ui_size_touch", text_size);
        frame();
        Tutorial* const guide = part<Tutorial>();
        ASSERT_TRUE(guide);
        for (const std::string& full : guide->too_full()) ADD_FAILURE() << full;
        const Rect lessons = guide->find("practice")->rect_in(scene.root());
        EXPECT_TRUE(lessons.x > 0 && lessons.right() < scene.size().x);
    }
}

// Fault: a key that was tapped from one round's end to the next one's beginning turned no piece there.
TEST_F(NewcomerTest, ARoundHearsTheKeysThatWereInUseBeforeIt) {
    first_start();
    settle_in();
    for (const Weak<Boot> logo = show_logo(); logo;) frame();
    const auto tap = [this] { press("rotate_cw"), advance_ms(250); };
    main->solo->start_cpu_game({});
    advance_ms(1000);
    tap();
    Game->end_game(false);
    for (int i = 0; i < 4; ++i) tap();
    main->solo->start_cpu_game({});
    advance_ms(250);
    Game->active = {1, 0, 4, 5, {}};   // not the square, which looks the same however it is turned
    tap();
    EXPECT_NE(Game->active.rot, 0);
}
