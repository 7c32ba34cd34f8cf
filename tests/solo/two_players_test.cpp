// Two players on one device: both hands on it at once, by finger, keys and pads, and nothing left behind.
#include "core/palette.h"
#include "platform/system/display.h"
#include "support/online_fixture.h"
#include "ui/frame/server_links.h"
#include "ui/solo/solo_start.h"
#include "ui/solo/two_players.h"

namespace {

using Match = LocalVersus;

struct TwoPlayersTest : OnlineTest {
    Match& match() const { return *main->two_players->match(); }
    const Piece& piece(int player) const { return match().players[player].piece; }
    void start(bool across, Match::Rules rules = {.srs = true}) {
        main->two_players->start(rules, across);
        frame();
        advance_ms(3100);
        ASSERT_EQ(match().state, Match::play);
    }
    void touch(Event::Kind kind, int finger, Vec2 at) {
        send({.kind = kind, .finger = finger, .at = at, .button = 1});
        frame();
    }
    void lose(int player) {   // drops pieces until that player has lost
        for (int drops = 0; match().state == Match::play && drops < 60; ++drops) {
            press(player == 0 ? Key::space : Key('q'));
            frame();
        }
        ASSERT_EQ(match().winner, 1 - player);
    }
};

}

TEST_F(TwoPlayersTest, FingersInBothHalvesAtOnce) {
    set_phone(true);
    resize({390, 844});
    start(true);
    const Vec2 room = scene.size(), middle = room * 0.5f;
    const float cell = 19;
    const int below = piece(0).row, above = piece(1).row;
    touch(Event::press, 0, {middle.x, room.y - 300});
    touch(Event::press, 1, {middle.x, 300});
    for (int i = 1; i <= 8; ++i) {   // each finger toward its player's own edge
        touch(Event::move, 0, {middle.x, room.y - 300 + float(i) * cell / 2});
        touch(Event::move, 1, {middle.x, 300 - float(i) * cell / 2});
    }
    EXPECT_GE(piece(0).row, below + 3);
    EXPECT_GE(piece(1).row, above + 3);
    const int column = piece(1).col;
    for (int i = 1; i <= 6; ++i) touch(Event::move, 1, {middle.x - float(i) * 12, 300 - 4 * cell});
    EXPECT_GT(piece(1).col, column) << "his right is the screen's left";
    touch(Event::release, 0, {middle.x, room.y - 300 + 4 * cell});
    touch(Event::release, 1, {middle.x - 72, 300 - 4 * cell});

    struct {
        float from_middle;
        int player;
    } taps[] = {{25, -1}, {-25, -1}, {27, 0}, {-27, 1}};
    for (const auto& [from_middle, player] : taps) {
        const Vec2 at = middle + Vec2{120, from_middle};
        const int before[] = {piece(0).rot, piece(1).rot};
        touch(Event::press, 0, at);
        touch(Event::release, 0, at);
        for (const int each : {0, 1}) {
            const bool square = piece(each).type == 7;
            EXPECT_EQ(piece(each).rot != before[each], player == each) << from_middle << (square ? " (a square)" : "");
        }
    }
}

TEST_F(TwoPlayersTest, BothOnOneKeyboardWithHeldKeys) {
    start(false, {.specials = false, .srs = true});
    const Control* const focus = scene.focus();
    hold(Key::left);
    hold(Key('d'));
    advance_ms(1500);
    const int left = piece(0).col, right = piece(1).col;
    EXPECT_LT(left, 3);
    EXPECT_GT(right, 7);
    release(Key('d'));
    frame();
    hold(Key('a'));
    advance_ms(1500);
    EXPECT_LE(piece(0).col, 3) << "goes on as before";
    EXPECT_LT(piece(1).col, 3);
    press(Key::tab);
    frame();
    EXPECT_NE(match().players[1].held, 0);
    press(Key::enter);
    frame();
    EXPECT_NE(match().players[0].held, 0) << "without specials their key holds, too";
    EXPECT_EQ(scene.focus(), focus);
}

TEST_F(TwoPlayersTest, APadForEach) {
    const auto from = [this](int pad, Event event) {
        event.pad = pad;
        send(event);
        frame();
    };
    pretended_devices.pads = 2;
    start(false);
    const int first = piece(0).col, second = piece(1).col;
    from(0, {.kind = Event::pad_down, .button = Pad::left});
    from(1, {.kind = Event::pad_axis, .axis = Pad::left_x, .value = 1});
    // A small move of one player's stick doesn't let go of the other's
    from(0, {.kind = Event::pad_axis, .axis = Pad::left_x, .value = 0.02f});
    EXPECT_EQ(piece(0).col, first - 1);
    EXPECT_EQ(piece(1).col, second + 1);
    advance_ms(1000);
    EXPECT_GT(piece(1).col, 7);
    set_pad(true);   // a pad is gone: its battery is empty
    frame();
    EXPECT_TRUE(says("PAUSED"));
    const Field before = match().players[0].board.field;
    advance_ms(5000);
    EXPECT_EQ(match().players[0].board.field, before);
    press("ui_accept");
    frame();
    frame();
    EXPECT_FALSE(says("PAUSED"));
    for (const bool paused : {true, false}) {   // fault: the button that began a break did not end it
        from(0, {.kind = Event::pad_down, .button = Pad::start});
        from(0, {.kind = Event::pad_up, .button = Pad::start});
        frame();
        EXPECT_EQ(says("PAUSED"), paused);
    }
}

TEST_F(TwoPlayersTest, ResultAndRematchByKeys) {
    start(false);
    const int games = Settings->solo_games;
    lose(0);
    advance_ms(2000);
    EXPECT_FALSE(says("REMATCH"));
    advance_ms(2000);
    ASSERT_TRUE(says("PLAYER 2 WINS"));
    EXPECT_EQ(Settings->solo_games, games + 1);
    press("ui_accept");
    frame();
    frame();
    EXPECT_EQ(match().state, Match::count);
    EXPECT_FALSE(says("REMATCH"));
}

// Fault: a key held at the start of a break went on by itself, as the pause's panel heard its release.
TEST_F(TwoPlayersTest, AHeldKeyEndsWithABreak) {
    start(false);
    hold(Key::left);
    frame();
    press(Key::escape);
    frame();
    release(Key::left);
    press("ui_accept");
    frame();
    ASSERT_FALSE(match().paused());
    const int column = piece(0).col;
    ASSERT_GT(column, 2);
    advance_ms(600);
    EXPECT_EQ(piece(0).col, column);
}

TEST_F(TwoPlayersTest, ASecondMatchIsAFreshOne) {
    const auto shown = [this] {   // all that a player may notice
        const Match::Player &one = match().players[0], &two = match().players[1];
        return fmt("%d %d %d %d %d %d %d", int(match().state), one.level, one.lines, one.combo, one.held,
            int(one.board.inventory.size()), two.board.height());
    };
    start(false);
    const std::string fresh = shown();
    press(Key::shift);
    hold(Key::left);
    lose(0);
    EXPECT_NE(shown(), fresh);
    advance_ms(4000);
    release(Key::left);
    press("ui_accept");   // REMATCH
    frame();
    advance_ms(3100);
    EXPECT_EQ(shown(), fresh);
    const int column = piece(0).col;
    advance_ms(600);
    EXPECT_EQ(piece(0).col, column);
}

TEST_F(TwoPlayersTest, ABreakHoldsForFingersAndOutlivesATheme) {
    start(true);
    const Vec2 room = scene.size(), at{room.x * 0.2f, room.y * 0.5f};   // the first player's half lies on the left
    touch(Event::press, 0, at);
    press(Key::escape);
    frame();
    ASSERT_TRUE(says("PAUSED"));
    const Piece before = piece(0);
    touch(Event::move, 0, at + Vec2{-90, 60});
    touch(Event::release, 0, at + Vec2{-90, 60});
    EXPECT_EQ(piece(0), before);
    Palette->apply_theme("Aurora");
    frame();
    frame();
    EXPECT_TRUE(says("PAUSED"));
    press("ui_cancel");
    frame();
    frame();
    EXPECT_FALSE(says("PAUSED"));
    EXPECT_EQ(piece(0).type, before.type);
    press("ui_cancel");
    frame();
    frame();
    click_text("EXIT");
    EXPECT_FALSE(main->two_players->match());
}

TEST_F(TwoPlayersTest, NothingIsLeftBehindWhereverItEnds) {
    const std::string link = fmt("zelvx://127.0.0.1:%d", server.port());
    for (const char* state : {"count", "play", "paused", "over", "result"}) {
        main->two_players->start({.srs = true}, true);
        frame();
        if (state != std::string("count")) advance_ms(3100);
        if (state == std::string("paused")) press(Key::escape);
        if (state == std::string("over") || state == std::string("result")) lose(1);
        if (state == std::string("result")) advance_ms(3000);
        frame();
        main->links->open(link);
        frame();
        EXPECT_FALSE(main->two_players->match()) << state;
        ASSERT_TRUE(wait_until([this] { return in_room(); })) << state;
        main->solo->start("marathon");
        frame();
        EXPECT_TRUE(on_game_screen()) << state;
        EXPECT_FALSE(Game->srs) << "turns as the player has set it: " << state;
        advance_ms(5000);
        EXPECT_TRUE(on_game_screen() && Game->playing) << state;
    }
}
