// Play by keys: what a press, a held key and a key that was down too early do.
#include "base/clock.h"
#include "field/well_fixture.h"

namespace {
constexpr int BAR = 6, BLOCK = 7;   // pieces

struct PlayTest : WellTest {
    PlayTest() {
        start_game();
        Game->lesson.no_gravity = true;
    }
    Key key(const char* action) const { return Key(bindings.at(action).front().code); }
};
}

// Fault: auto-shift was counted from the frame that noticed it, so slow machines steered slower.
TEST_F(PlayTest, SameStepsAtEveryFrameRate) {
    for (const int frame_ms : {16, 50}) {
        screen.set_frame_ms(frame_ms);
        put(BLOCK, 10);
        const int from = Game->active.col;
        const int64_t start = now_ms();
        screen.hold(key("move_left"));
        screen.frame();
        EXPECT_EQ(Game->active.col, from - 1) << "the press itself";
        while (now_ms() - start < 350 + frame_ms) screen.frame();   // 1 step, 4 more from 250 ms on, one each 30 ms
        EXPECT_EQ(Game->active.col, from - 5) << frame_ms << " ms a frame";
        screen.release(key("move_left"));
        screen.frame();
    }
}

// Fault: a held direction had to be pressed again for every piece.
TEST_F(PlayTest, HeldDirectionMovesTheNextPieceAtOnce) {
    for (const int frame_ms : {16, 50}) {
        screen.set_frame_ms(frame_ms);
        put(BLOCK, 2);
        screen.hold(key("move_left"));
        frames(3);
        Game->hard_drop();
        while (!Game->active.type) screen.frame();
        const int spawned = Game->active.col;
        screen.frame();
        EXPECT_LE(Game->active.col, std::min(spawned, 4)) << frame_ms << " ms a frame";
        screen.release(key("move_left"));
        screen.frame();
    }
}

TEST_F(PlayTest, NewerDirectionHasTheSay) {
    put(BLOCK, 5);
    screen.hold(key("move_left"));
    frames(2);
    screen.hold(key("move_right"));
    frames(2);
    EXPECT_EQ(Game->active.col, 5);
    screen.release(key("move_right"));   // the older key goes on: a step, and the full delay
    frames(6);
    EXPECT_EQ(Game->active.col, 4);
}

// Fault: the key that had started the round buried the player: it went on dropping piece after piece.
TEST_F(WellTest, DropKeyOfTheStartDoesNothing) {
    const Key drop = Key(bindings.at("hard_drop").front().code);
    screen.hold(drop);
    frames(3);
    start_game();
    frames(60);
    EXPECT_EQ(Game->field, Field());
    screen.release(drop);
    screen.frame();
    screen.press(drop);
    frames(2);
    EXPECT_NE(Game->field, Field());
}

// Fault: where the drop key also starts the round, its press took the first piece; so did a tap within a long frame on a
// button, which waits until the key is up.
TEST_F(WellTest, PressThatStartsTheRoundIsNoPlay) {
    const Key drop = Key(bindings.at("hard_drop").front().code);
    bool taps = false;
    scene.root().fallback.connect(well, [&taps](Event& e) {
        if ((taps ? e.releases("hard_drop") : e.presses("hard_drop")) && !Game->playing) Game->start_local_game();
    });
    for (const bool tap : {false, true}) {
        taps = tap;
        tap ? screen.press(drop) : screen.hold(drop);
        frames(60);
        EXPECT_TRUE(Game->playing);
        EXPECT_EQ(Game->field, Field()) << (tap ? "tapped" : "held");
        screen.release(drop);
        screen.frame();
        Game->abort_game();
    }
}

// Fault: who steered while the drop key was still down got a second step when it came up.
TEST_F(PlayTest, StepBesideAHeldDropIsOne) {
    screen.hold(key("hard_drop"));
    screen.frame();
    while (!Game->active.type) screen.frame();
    const int spawned = Game->active.col;
    screen.hold(key("move_left"));
    frames(2);
    screen.release(key("hard_drop"));
    frames(4);
    EXPECT_EQ(Game->active.col, spawned - 1);
}

// Fault: in a long frame the second of two quick taps was lost.
TEST_F(PlayTest, QuickTapsCountInLongFrames) {
    screen.set_frame_ms(60);
    put(BLOCK, 10);
    for (int tap = 0; tap < 3; ++tap) {   // up and down again between two frames
        if (tap) screen.release(key("move_left"));
        screen.hold(key("move_left"));
        screen.frame();
    }
    EXPECT_EQ(Game->active.col, 7);
    screen.release(key("move_left"));
    screen.frame();
    screen.hold(key("hard_drop"));
    screen.frame();
    while (!Game->active.type) screen.frame();
    screen.release(key("hard_drop"));
    screen.hold(key("hard_drop"));
    screen.frame();
    EXPECT_EQ(std::count_if(Game->field.begin(), Game->field.end(), [](int value) { return value > 0; }), 8);
}

TEST_F(PlayTest, ExchangeIsNoStep) {
    Game->hold();
    frames(2);
    put(BLOCK, 6, 5);
    Game->can_hold = true;
    screen.hold(key("move_left"));
    frames(2);
    screen.press(key("hold_piece"));
    frames(3);
    EXPECT_EQ(Game->active.col, 5);
}

// Fault: a press in the frame in which the next piece appeared took that piece and the one after it.
TEST_F(PlayTest, DropPressedBetweenPiecesTakesOne) {
    Game->active = {};
    screen.hold(key("hard_drop"));
    screen.frame();
    screen.release(key("hard_drop"));
    frames(3);
    put(BAR, 5);
    frames(5);
    const auto blocks = std::count_if(Game->field.begin(), Game->field.end(), [](int value) { return value > 0; });
    EXPECT_EQ(blocks, 4);
}

// Fault: a drop pressed between two pieces waited through a break, too, and dropped the first piece after it.
TEST_F(PlayTest, DropPressedInABreakIsForgotten) {
    Game->active = {};
    Game->set_paused(true);
    screen.frame();
    screen.press(key("hard_drop"));
    frames(3);
    Game->set_paused(false);
    put(BAR, 5);
    frames(5);
    EXPECT_EQ(Game->field, Field());
}

TEST_F(PlayTest, StepPressedBetweenPiecesWaitsForTheNext) {
    Game->hard_drop();
    ASSERT_EQ(Game->active.type, 0);
    screen.press(key("move_left"));
    frames(30);
    EXPECT_EQ(Game->active.col, Piece().col - 1);   // one step, though the key is long up
}

TEST_F(PlayTest, HeldDropWaitsBeforeItRepeats) {
    screen.hold(key("hard_drop"));
    screen.frame();
    const int first = Game->pieces_dropped;
    screen.advance_ms(280);
    EXPECT_LE(Game->pieces_dropped, first + 1);   // the next one has appeared, no more
    screen.advance_ms(200);
    EXPECT_GT(Game->pieces_dropped, first + 2);
}

TEST_F(PlayTest, KeysBelongToWhoTypes) {
    put(BLOCK, 5);
    auto& chat = scene.root().add<TextField>();
    chat.take_focus();
    screen.frame();
    screen.press(key("move_left"));
    screen.press(key("rotate_cw"));
    screen.frame();
    EXPECT_EQ(Game->active.col, 5);
    chat.drop_focus();
    screen.press(key("move_left"));
    screen.frame();
    EXPECT_EQ(Game->active.col, 4);
}

TEST_F(PlayTest, PressShowsInTheNextPicture) {
    put(BLOCK, 5, 5);
    frames(2);
    const Pixels before = screen.picture();
    const float from = well->active_piece_rect_local().x;
    screen.press(key("move_left"));
    screen.frame();
    EXPECT_LT(well->active_piece_rect_local().x, from);
    EXPECT_NE(before.rgba, screen.picture().rgba);
}

// Fault: the drop that ended the game, and with it the view, went on steering in freed memory.
TEST_F(PlayTest, ViewMayEndWithinItsOwnDrop) {
    Game->piece_locked.connect(&scene.root(), [this] {
        if (well) std::exchange(well, nullptr)->remove();
    });
    screen.press(key("hard_drop"));
    frames(3);
    EXPECT_EQ(well, nullptr);
    Game->our_field_changed.emit();
    screen.frame();
}

// Fault: after a change of theme, which builds all views anew, held keys had to be pressed again.
TEST_F(PlayTest, NewViewTakesOverHeldKeys) {
    put(BLOCK, 10);
    screen.hold(key("move_left"));
    frames(2);
    well->remove();
    add_well();
    frames(2);
    EXPECT_EQ(Game->active.col, 9);   // no press, no step
    screen.advance_ms(400);
    EXPECT_LT(Game->active.col, 8);
}

// Fault: a dialog had to raise a flag, or its keys also played.
TEST_F(PlayTest, KeysBelongToTheDialogOverTheWell) {
    put(BLOCK, 5);
    auto& dialog = scene.root().add<Panel>(Box());
    dialog.set_modal(true);
    dialog.input.connect(well, [&dialog](Event& e) {
        if (e.presses("hard_drop")) dialog.set_visible(false);
    });
    dialog.set_focus_mode(Focus::all);
    dialog.take_focus();
    screen.frame();
    screen.press(key("move_left"));
    frames(2);
    EXPECT_EQ(Game->active.col, 5);
    screen.hold(key("hard_drop"));   // closes the dialog, and drops no piece
    frames(10);
    EXPECT_FALSE(dialog.visible());
    EXPECT_EQ(Game->field, Field());
    screen.release(key("hard_drop"));
    screen.press(key("move_left"));
    screen.frame();
    EXPECT_EQ(Game->active.col, 4);
}

// Fault: each row began its interval anew, so 60 frames a second made 20 rows of 25.
TEST_F(PlayTest, SoftDropKeepsItsPace) {
    Settings->soft_drop_ms = 40;
    put(BLOCK, 5, 1);
    screen.hold(key("soft_drop"));
    screen.frame();
    const int from = Game->active.row;
    screen.advance_ms(610);
    EXPECT_EQ(Game->active.row - from, 15);
    screen.release(key("soft_drop"));
}
