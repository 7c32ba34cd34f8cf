// What opens without the player's doing, and the presses that were still meant for what stood there before.
#include "core/palette.h"
#include "support/by_input.h"
#include "support/online_fixture.h"
#include "ui/connect/reconnect.h"
#include "ui/frame/first_run.h"
#include "ui/help/tips.h"
#include "ui/play/game_over.h"
#include "ui/shell/shell.h"
#include "ui/solo/two_players.h"

namespace {

struct ByItself : OnlineTest, testing::WithParamInterface<By> {
    ByItself() {
        close();
        shell = true;
        set_phone(GetParam() == By::touch);
        set_pad(GetParam() == By::pad);
        begin();
    }
    ~ByItself() override {
        set_phone(false);
        set_pad(false);
    }
    void begin() {
        open();
        while (main->popups->back()) frame();
        Settings->nick = "Ann";
    }

    void log_in() {
        main->connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
        ASSERT_TRUE(wait_until([this] { return main->shell->shows("lobby"); }));
    }
    void answer(const std::string& button) {
        const Control* const at = find_text(button);
        const Vec2 place = at ? at->rect_in(scene.root()).center() : scene.size() * 0.5f;
        switch (GetParam()) {
            case By::keys: press(Key::space); return press(Key::enter);
            case By::pad:
                send({.kind = Event::pad_down, .button = Pad::a});
                return send({.kind = Event::pad_up, .button = Pad::a});
            case By::mouse: return click(place);
            case By::touch:
                for (const Event::Kind kind : {Event::press, Event::release})
                    send({.kind = kind, .finger = 0, .at = place, .button = 1});
        }
    }
    void play_alone(const std::string& mode, int score = 0) {
        Game->start_local_game({.mode = mode});
        main->screens->show_game();
        advance_ms(300);
        Game->score = score;
    }
    void play_in_a_room() {
        if (server.nicks().empty()) server.join("Bob");
        log_in();
        start_round();
    }
};

}

TEST_P(ByItself, HearsNoPressThatWasMeantForSomethingElse) {
    struct {
        const char *what, *button;
        std::function<void()> before, comes;
    } const cases[] = {
        {"the end of a round alone", "PLAY AGAIN", [this] { play_alone(""); }, [] { Game->end_game(false); }},
        {"the end of a room's round", "BACK TO MENU", [this] { play_in_a_room(); },
            [this] {
                server.act("Bob", "playerlost $");
                wait_until([] { return !Game->in_game; });
            }},
        {"a best score", "SAVE SCORE", [this] { play_alone("marathon", 500); }, [] { Game->end_game(false); }},
        {"the daily result", "SHARE RESULT", [this] { play_alone("daily", 500); }, [] { Game->end_game(false); }},
        {"a lost line", "CANCEL", [this] { play_in_a_room(); },
            [this] {
                Net->dialer = [dial = Net->dialer](const std::string&, int port) { return dial("nowhere", port); };
                server.drop("Ann");
                wait_until([this] { return main->reconnect->active(); });
            }},
        {"the end of a connection", "Got it", [this] { play_in_a_room(); },
            [this] {
                server.kick("Ann", "Go away");
                wait_for("Go away");
            }},
        {"a challenge", "Decline", [this] { log_in(); },
            [this] {
                server.send("Ann", "vschal Bob");
                wait_for("Decline");
            }},
        {"a challenge over an open dialog", "Decline",
            [this] {
                log_in();
                main->popups->make_dialog("A DIALOG", Palette->NEON_CYAN);
            },
            [this] {
                server.send("Ann", "vschal Bob");
                wait_for("Decline");
            }},
        {"the news", "Got it", [] {},
            [this] {
                Settings->whatsnew_seen = "";
                const ActsByItself start;
                main->first_run->offer();
            }},
        {"the end of a match of two", "REMATCH",
            [this] {
                main->two_players->start({}, false);
                advance_ms(3100);
            },
            [this] {
                for (int i = 0; !says("REMATCH") && i < 200; ++i) press(Key::space), answer("REMATCH"), advance_ms(200);
            }},
        {"the pause as a pad goes", "BACK TO MENU",
            [this] {
                set_pad(true);
                play_alone("");
            },
            [this] { set_pad(false); }},
    };
    for (const auto& [what, button, before, comes] : cases) {
        SCOPED_TRACE(what);
        before();
        for (int i = 0; i < 3; ++i) answer(button), advance_ms(300);
        comes();
        advance_ms(100);
        for (int i = 0; i < 3; ++i) {
            ASSERT_TRUE(says(button)) << "after " << i << " presses";
            answer(button);
            advance_ms(200);
        }
        ASSERT_TRUE(says(button));
        advance_ms(450);
        answer(button);
        advance_ms(100);
        const bool only_pointed =
            std::string_view(button) == "CANCEL" && GetParam() != By::mouse && GetParam() != By::touch;
        EXPECT_EQ(says(button), only_pointed) << "now it is seen, and the same key counts";
        close();
        server.act("Bob", "endgame");
        begin();
    }
}

// Fault: the card before a fight closed by itself, and a key that the player went on tapping was dead for the whole round.
TEST_P(ByItself, ARoundHearsTheKeysThatWereInUseBeforeIt) {
    play_alone("");
    Popup* card = nullptr;
    {
        const ActsByItself server;
        card = &main->popups->make_dialog("A FIGHT", Palette->NEON_CYAN);
    }
    const auto tap = [this] { press("rotate_cw"), advance_ms(250); };
    for (int i = 0; i < 2; ++i) tap();
    card->remove();
    frame();
    Game->active = {1, 0, 4, 5, {}};   // not the square, which looks the same however it is turned
    tap();
    EXPECT_NE(Game->active.rot, 0);
}

// Fault: the hint that opens a moment after the start was gone unread when the player was on the way through the menus.
TEST_P(ByItself, AHintIsReadBeforeTheNextOne) {
    Settings->tips_startup = true;
    {
        const ActsByItself start;
        main->tips->show_at_start();
    }
    ASSERT_TRUE(wait_for("DID YOU KNOW?"));
    const int next = Settings->tip_next;
    for (int i = 0; i < 3; ++i) answer("Next hint"), advance_ms(150);
    EXPECT_EQ(Settings->tip_next, next);
    advance_ms(1300);
    answer("Next hint");
    frame();
    EXPECT_NE(Settings->tip_next, next);
}

// Fault: when the program had stood still for a moment, the next tap for the well pressed BACK TO MENU.
TEST_P(ByItself, APauseAfterAStandstillIsSeenFirst) {
    play_alone("");
    set_frame_ms(1500);
    frame();
    set_frame_ms(16);
    advance_ms(100);
    answer("BACK TO MENU");
    advance_ms(100);
    EXPECT_TRUE(says("BACK TO MENU") && Game->paused);
    advance_ms(900);
    answer("BACK TO MENU");
    advance_ms(100);
    EXPECT_FALSE(says("BACK TO MENU"));
}

// Fault: PLAY AGAIN stood there since the fall, but was deaf again for a moment as the card came.
TEST_P(ByItself, PlayAgainHearsAKeyWhileTheCardComes) {
    play_alone("sprint");
    for (int i = 0; !says("PLAY AGAIN") && i < 40; ++i) answer("PLAY AGAIN"), Game->hard_drop(), advance_ms(100);
    ASSERT_TRUE(says("PLAY AGAIN"));
    for (int i = 0; i < 3; ++i) answer("PLAY AGAIN"), advance_ms(100);
    ASSERT_TRUE(wait_until([this] { return main->game_over->notes(); }));
    advance_ms(100);
    answer("PLAY AGAIN");
    advance_ms(100);
    const bool points = GetParam() == By::mouse || GetParam() == By::touch;
    EXPECT_EQ(Game->playing, !points) << "another button may have come under the pointer";
    advance_ms(900);
    if (points) answer("PLAY AGAIN"), advance_ms(100);
    EXPECT_TRUE(Game->playing);
}

// Fault: whoever pressed PLAY AGAIN again and again, by the key or finger that had just played, waited without end.
TEST_P(ByItself, PlayAgainSoonHearsWhoGoesOnPressing) {
    const auto push = [this] {
        GetParam() == By::keys ? press(Key::space) : answer("PLAY AGAIN");
        frame();
    };
    for (const int pace : {300, 700, 1000}) {
        play_alone("sprint");
        for (int i = 0; !says("PLAY AGAIN") && i < 40; ++i) push(), Game->hard_drop(), advance_ms(100);
        ASSERT_TRUE(says("PLAY AGAIN"));
        int ms = 0;
        for (; !Game->playing && ms < 8000; ms += pace) advance_ms(pace), push();
        EXPECT_LT(ms, 900 + pace) << "a press every " << pace << " ms";
    }
}

// Fault: what others sent within a second after a typed command counted as its answer, and the next press answered it.
TEST_P(ByItself, ACommandAsksForNoQuestionsOfOthers) {
    server.join("Bob");
    const std::pair<const char*, Fn> cases[] = {{"Decline", [this] { server.send("Ann", "vschal Bob"); }},
        {"CANCEL", [this] { server.drop("Ann"); }}, {"Got it", [this] { server.kick("Ann", "Go away"); }}};
    for (const auto& [button, comes] : cases) {
        SCOPED_TRACE(button);
        if (!Net->is_connected_to_server()) log_in();
        Net->send_pline("/msg Bob hello");
        comes();
        ASSERT_TRUE(wait_until([button = button] { return says(button); }, 50));
        answer(button);
        advance_ms(100);
        EXPECT_TRUE(says(button));
        advance_ms(1300);
        answer(button);
        advance_ms(100);
        EXPECT_FALSE(says(button));
    }
}

// Fault: whoever pressed REMATCH again and again, by the key that had just played, was never heard.
TEST_P(ByItself, AResultSoonHearsWhoGoesOnPressing) {
    for (const int pace : {300, 900}) {
        play_in_a_room();
        server.act("Bob", "playerlost $");
        for (int i = 0; !main->shell->shows("result") && i < 40; ++i) answer("REMATCH"), advance_ms(pace);
        ASSERT_TRUE(says("REMATCH"));
        sent();
        int ms = 0;
        for (std::string all; all.find("ready") == all.npos && ms < 8000; ms += pace)
            answer("REMATCH"), advance_ms(pace), all += sent();
        EXPECT_LT(ms, 900 + 2 * pace) << "a press every " << pace << " ms";
        close();
        server.act("Bob", "endgame");
        begin();
    }
}

// Fault: a question closed by itself as the player wanted to answer it, and the press reached what lay beneath.
TEST_P(ByItself, NothingElseHearsTheAnswerToWhatHasJustClosed) {
    log_in();
    server.join("Bob");
    const std::pair<const char*, Fn> cases[] = {
        {"Decline", [this] { server.send("Ann", "vschal Bob"); }}, {"CANCEL", [this] { server.drop("Ann"); }}};
    for (const auto& [button, comes] : cases) {
        SCOPED_TRACE(button);
        comes();
        ASSERT_TRUE(wait_for(button));
        ASSERT_TRUE(wait_until([this, button = button] {   // the question closes by itself
            advance_ms(100);
            return !says(button);
        }));
        auto& beneath = main->add<Button>("beneath");
        int pressed = 0;
        beneath.pressed.connect(&beneath, [&pressed] { ++pressed; });
        for (const bool seen : {false, true}) {
            frame();
            beneath.take_focus();
            answer("beneath");
            frame();
            EXPECT_EQ(pressed > 0, seen);
            advance_ms(1000);
        }
        beneath.remove();
    }
}

// Fault: after such a question, a round that began within the next second didn't hear its first presses.
TEST_P(ByItself, ARoundIsPlayedAtOnceWhateverHasJustClosed) {
    server.join("Bob");
    const std::pair<const char*, Fn> cases[] = {{"Decline", [this] { server.send("Ann", "vschal Bob"); }},
        {"CANCEL", [this] {
             server.drop("Ann");
             wait_for("CANCEL");
             wait_until([] { return Net->in_room() && !says("CANCEL"); });
         }}};
    for (const auto& [question, comes] : cases) {
        SCOPED_TRACE(question);
        log_in();
        comes();
        advance_ms(100);
        server.act("Bob", "startgame 1");   // closes a challenge
        ASSERT_TRUE(wait_until([] { return Game->playing; }));
        Game->active = {1, 0, 4, 5, {}};   // not the square, which looks the same however it is turned
        press("rotate_cw");
        frame();
        EXPECT_NE(Game->active.rot, 0);
        close();
        server.act("Bob", "endgame");
        begin();
    }
}

INSTANTIATE_TEST_SUITE_P(Play, ByItself, EVERY_WAY, name_of);
