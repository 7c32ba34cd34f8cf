// A fight on the screen of a round: where it takes place, how it begins, and that nothing of it stays behind.
#include "core/settings.h"
#include "game/game.h"
#include "support/main_screen_fixture.h"
#include "ui/fight/training.h"
#include "ui/fight/versus_hud.h"
#include "ui/fight/versus_intro.h"
#include "ui/field/board_view.h"
#include "ui/field/opponents.h"
#include "ui/frame/screens.h"
#include "ui/kit/film.h"
#include "ui/play/game_over.h"
#include "ui/play/game_view.h"
#include "ui/shell/shell.h"

namespace {

struct FightTest : MainScreenTest {
    void start() {
        services = std::make_unique<Services>();
        Settings->nick_chosen = Settings->pugilox_intro_seen = true;
        open();
        set_frame_ms(50);
        main->training->start();
        frame();
    }
};

}

TEST_F(FightTest, TheStageLiesBetweenTheWells) {
    start();
    main->screens->rebuild();   // as a new theme does
    frame();
    const GameView& view = *main->game_view;
    for (const Vec2 size : {Vec2{1280, 860}, Vec2{1920, 1080}, Vec2{1024, 600}}) {
        resize(size);
        frame();
        const Rect stage = view.fight->rect_in(scene.root()), own = view.board_view->board_rect_global();
        EXPECT_GE(stage.w, 400) << size.x;
        EXPECT_GE(stage.h, 250) << size.x;
        EXPECT_GE(stage.x, own.right()) << size.x;
        EXPECT_LE(stage.right(), view.opponents->rect_in(scene.root()).x
                                     + view.opponents->slot_rect_local(Game->opp_fields.begin()->first).x)
            << size.x;
    }
}

TEST_F(FightTest, TheFirstPieceComesAfterTheCount) {
    start();
    advance_ms(2800);
    EXPECT_FALSE(Game->playing);
    EXPECT_TRUE(Net->versus_mode);
    advance_ms(400);
    EXPECT_TRUE(Game->playing);
    EXPECT_TRUE(Game->versus_active());
}

// Fault: on a phone that was turned, both fighters stood on each other.
TEST_F(FightTest, TheCardFollowsATurnedPhone) {
    start();
    const auto apart = [] {   // the middles of both fighters, in parts of the screen
        std::vector<Vec2> at;
        part<VersusIntro>()->walk([&at](Control& control) {
            if (dynamic_cast<FighterView*>(&control)) at.push_back(control.rect_in(scene.root()).center());
            return true;
        });
        return at.size() == 2 ? Vec2{(at[1].x - at[0].x) / scene.size().x, (at[0].y - at[1].y) / scene.size().y}
                              : Vec2();
    };
    resize({390, 844});
    advance_ms(100);
    EXPECT_GT(apart().y, 0.3f);
    resize({844, 390});
    advance_ms(100);
    EXPECT_GT(apart().x, 0.3f);
}

TEST_F(FightTest, APressShortensTheCount) {
    start();
    press("hard_drop");
    frame();
    EXPECT_FALSE(says("READY?")) << "meant for something else";
    advance_ms(600);
    press("hard_drop");
    advance_ms(400);
    EXPECT_TRUE(says("READY?"));
    EXPECT_FALSE(Game->playing);
    advance_ms(700);
    EXPECT_TRUE(Game->playing);
}

TEST_F(FightTest, AFilmComesBeforeTheFirstOne) {
    start();
    main->game_over->leave();
    Settings->pugilox_intro_seen = false;
    main->training->start();
    advance_ms(5000);
    EXPECT_TRUE(part<Film>());
    EXPECT_FALSE(part<VersusIntro>()) << "the count waits for it";
    press("ui_accept");
    advance_ms(500);
    EXPECT_FALSE(part<Film>());
    EXPECT_TRUE(part<VersusIntro>());
    main->screens->rebuild();   // as a new theme does
    advance_ms(500);
    EXPECT_TRUE(part<VersusIntro>());
    advance_ms(3000);
    EXPECT_TRUE(Game->playing);
    main->game_over->leave();
    main->training->start();
    advance_ms(500);
    EXPECT_FALSE(part<Film>()) << "once";
}

TEST_F(FightTest, APauseSurvivesANewTheme) {
    start();
    advance_ms(4000);
    press("ui_cancel");
    advance_ms(200);
    ASSERT_TRUE(Game->paused);
    main->screens->rebuild();
    advance_ms(200);
    EXPECT_TRUE(says("BACK TO MENU"));
    press("ui_cancel");
    advance_ms(200);
    EXPECT_FALSE(Game->paused);
    EXPECT_TRUE(Game->playing);
}

// Fault: between two rounds, Escape ended the match.
TEST_F(FightTest, APauseBetweenRoundsHoldsTheNextOne) {
    start();
    main->training->start_match();
    advance_ms(5000);
    Net->vs_hp[Net->our_slot] = 1;
    for (int drops = 0; Game->playing && drops < 80; ++drops) press("hard_drop"), advance_ms(100);
    ASSERT_TRUE(Game->in_game && !Game->playing);
    advance_ms(1000);
    press("ui_cancel");
    advance_ms(20000);
    EXPECT_TRUE(Game->paused);
    EXPECT_EQ(Net->vs_round, 1);
    press("ui_cancel");
    advance_ms(10000);
    EXPECT_EQ(Net->vs_round, 2);
}

TEST_F(FightTest, WhoLeavesItLeavesNothingBehind) {
    start();
    for (const int ms : {1000, 5000}) {   // in the count, and in the round
        main->training->start();
        advance_ms(ms);
        if (Game->in_game) main->game_over->leave();
        else press("ui_cancel");
        advance_ms(5000);
        EXPECT_FALSE(main->game_view->showing()) << ms;
        EXPECT_FALSE(Game->in_game) << ms;
        EXPECT_FALSE(Game->local_vs) << ms;
        EXPECT_FALSE(Net->versus_mode) << ms;
    }
}

TEST_F(FightTest, PugiloxNeedsNoServer) {   // a card that leads nowhere looks broken
    start();
    main->game_over->leave();
    main->shell->play("#Pugilox");
    advance_ms(3200);
    EXPECT_TRUE(main->game_view->showing());
    EXPECT_TRUE(Game->playing && Game->versus_active());
}
