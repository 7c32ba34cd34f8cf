#include "ui/connect/reconnect.h"
#include "core/settings.h"
#include "game/game.h"
#include "support/game_server.h"
#include "support/main_screen_fixture.h"
#include "support/memory_stream.h"
#include "ui/connect/connection.h"
#include "ui/connect/host_game.h"
#include "ui/frame/screens.h"
#include "ui/help/tutorial_practice.h"
#include "ui/kit/popups.h"
#include "ui/lobby/lobby.h"
#include "ui/play/game_view.h"

struct ReconnectTest : MainScreenTest {
    ReconnectTest() {
        set_frame_ms(100);   // long waits with few pictures
        open();
        main->popups->back();   // closes what opens at a first start
        const auto dial = Net->dialer;
        Net->dialer = [this, dial](const std::string& address, int port) {
            ++dialled;
            return dial(reachable ? address : "nowhere", port);
        };
    }
    ~ReconnectTest() override { close(); }   // else the game would try to reconnect while the test ends
    void log_in() {
        Net->connect_to_server("127.0.0.1", server.port(), "Ann", "Red", Protocol::MODE_ZELVARIN);
        ASSERT_TRUE(wait_until([] { return Net->our_slot > 0; }));
    }
    void drop() {   // the line breaks, and nobody answers any more
        reachable = false;
        server.drop("Ann");
        ASSERT_TRUE(wait_until([] { return !Net->is_connected_to_server(); }));
        dialled = 0;
    }

    GameServer server;
    Reconnect& reconnect() { return *main->reconnect; }
    bool reachable = true;
    int dialled = 0;
};

TEST_F(ReconnectTest, ComesBack) {
    log_in();
    drop();
    EXPECT_TRUE(reconnect().active());
    EXPECT_TRUE(main->popups->any_open());
    advance_ms(1100);
    EXPECT_EQ(dialled, 1);
    reachable = true;
    Settings->last_host = "elsewhere";
    advance_ms(2000);
    ASSERT_TRUE(wait_until([] { return Net->our_slot > 0; }));
    EXPECT_EQ(dialled, 2);
    EXPECT_EQ(Net->nick + Net->team, "AnnRed");
    EXPECT_EQ(Settings->last_host, "127.0.0.1");
    EXPECT_FALSE(reconnect().active());
    EXPECT_FALSE(main->popups->any_open());
    advance_ms(Reconnect::LASTS_MS);
    drop();
    EXPECT_TRUE(reconnect().active()) << "and again";
    advance_ms(1100);
    EXPECT_EQ(dialled, 1) << "its first pause is the short one";
}

// Fault: each login counted as the end of the trouble, so the tries never ended.
TEST_F(ReconnectTest, EndsWhereAServerTakesLoginsAndCloses) {
    log_in();
    dialled = 0;
    Net->logged_in.connect(&ear, [this] { server.drop("Ann"); });
    server.drop("Ann");
    EXPECT_TRUE(wait_until([this] { return main->connection->status == "Couldn't reconnect."; }));
    EXPECT_EQ(dialled, Reconnect::MAX_TRIES);
}

// Fault: the card was wider than the phone.
TEST_F(ReconnectTest, ItsCardFitsAPhone) {
    close();
    set_phone(true);
    shell = true;   // the shell's scale leaves less room
    resize({206, 447});
    open();
    log_in();
    drop();
    frame();
    ASSERT_TRUE(says("CANCEL"));
    const Rect button = find_text("CANCEL")->rect_in(scene.root());
    EXPECT_GT(button.x, 10);
    EXPECT_LT(button.right(), scene.size().x - 10);
}

TEST_F(ReconnectTest, WhoWatchedWatchesAgain) {
    log_in();
    Net->send_pline("/watch duel");
    ASSERT_TRUE(wait_until([] { return Net->is_spectating && Net->current_channel == "duel"; }));
    drop();
    EXPECT_FALSE(Net->is_spectating);
    reachable = true;
    advance_ms(1100);
    EXPECT_TRUE(wait_until([] { return Net->is_spectating && Net->current_channel == "duel"; }));
}

TEST_F(ReconnectTest, GivesUpAfterSixTries) {
    log_in();
    drop();
    int tries = 0;
    for (const int pause : {1000, 2000, 3000, 4000, 6000, 8000}) {
        advance_ms(pause - 200);
        EXPECT_EQ(dialled, tries++);
        for (int frames = 0; frames < 4 && dialled < tries; ++frames) frame();
        EXPECT_EQ(dialled, tries);
    }
    EXPECT_FALSE(reconnect().active());
    EXPECT_EQ(main->connection->status, "Couldn't reconnect.");
    advance_ms(10'000);
    EXPECT_EQ(dialled, 6);
}

TEST_F(ReconnectTest, ARefusalEndsIt) {
    log_in();
    drop();
    reachable = true;
    server.refusal = "Banned";
    advance_ms(1100);
    ASSERT_TRUE(wait_until([&] { return !reconnect().active(); }));
    EXPECT_EQ(main->connection->status, "Banned");
    advance_ms(10'000);
    EXPECT_EQ(dialled, 1);
}

// Fault: a cancelled run's timer woke in the next run, and two tries ran at once.
TEST_F(ReconnectTest, ThePlayerGivesUp) {
    log_in();
    drop();
    advance_ms(500);
    EXPECT_TRUE(main->popups->back());
    frame();
    EXPECT_FALSE(reconnect().active());
    reachable = true;
    log_in();
    drop();
    advance_ms(700);
    EXPECT_EQ(dialled, 0);
    advance_ms(400);
    EXPECT_EQ(dialled, 1);
}

// Faults: whoever went on moving and dropping pieces gave up, and so did a finger at a phone's edge, which is a Back.
TEST_F(ReconnectTest, OnlyWhoMeansItGivesUp) {
    log_in();
    drop();
    for (int i = 0; i < 20; ++i) press(i % 2 ? Key::space : Key::left), frame();
    press(Key::back);
    frame();
    EXPECT_TRUE(reconnect().active());
    press(Key::back);
    frame();
    EXPECT_FALSE(reconnect().active());
}

TEST_F(ReconnectTest, NobodyComesBackToHisOwnHost) {
    ASSERT_EQ(main->host_game->start(0), "");
    ASSERT_TRUE(wait_until([] { return Net->our_slot > 0; }));
    Net->disconnect_from_server("Socket error");
    EXPECT_FALSE(reconnect().active());
    EXPECT_FALSE(main->host_game->running());
}

TEST_F(ReconnectTest, ThePlayerGoesElsewhere) {
    log_in();
    drop();
    reachable = true;
    GameServer other;
    Net->connect_to_server("127.0.0.1", other.port(), "Ann", "", Protocol::MODE_ZELVARIN);
    EXPECT_FALSE(reconnect().active());
    ASSERT_TRUE(wait_until([] { return Net->our_slot > 0; }));
    advance_ms(3000);
    EXPECT_EQ(Net->last_port, other.port());

    // Fault: when the server threw the player out during a try, he read "Couldn't reconnect: You left".
    other.drop("Ann");
    ASSERT_TRUE(wait_until([&] { return reconnect().active(); }));
    Net->dialer = [](auto&, int) { return std::make_unique<MemoryStream>(std::make_shared<Pipe>()); };   // silent
    ASSERT_TRUE(wait_until([] { return Net->get_state() != ConnState::DISCONNECTED; }));
    Settings->nick = "Ann";
    Settings->shell_ui = true;
    main->connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
    frame();
    EXPECT_FALSE(reconnect().active());
    EXPECT_FALSE(main->popups->any_open());
}

// Fault: a lost connection took the replay on the screen away, and neither came back.
TEST_F(ReconnectTest, AReplayPlaysOnFirst) {
    log_in();
    main->screens->show_game();
    Game->replay_out = [](int) { return false; };
    drop();
    advance_ms(1500);
    EXPECT_TRUE(main->game_view->showing());
    EXPECT_EQ(dialled, 0);
    Game->replay_out = {};
    main->screens->show_front();
    frame();
    EXPECT_TRUE(reconnect().active());
}

// Fault: a lost connection ended the lessons, and they began again with the first one.
TEST_F(ReconnectTest, LessonsGoOnFirst) {
    log_in();
    main->lessons->start();
    main->lessons->skip();
    drop();
    advance_ms(1500);
    EXPECT_TRUE(says("LESSON 2 / 7"));
    EXPECT_TRUE(Game->in_game);
    EXPECT_EQ(dialled, 0);
    reachable = true;
    click_text("EXIT");
    advance_ms(1200);
    EXPECT_TRUE(wait_until([] { return Net->our_slot > 0 && Net->is_connected_to_server(); }));
    EXPECT_EQ(dialled, 1);
    EXPECT_TRUE(main->lobby->showing());

    main->lessons->start({main, [] { Game->start_local_game({.bots = 1}); }});
    drop();
    for (int i = 0; i < 20 && !says("▶  PLAY"); ++i) main->lessons->skip(), frame();
    click_text("▶  PLAY");
    advance_ms(1500);
    EXPECT_TRUE(Game->in_game);
    EXPECT_EQ(dialled, 0) << "the game that follows them needs no connection either";
    reachable = true;
    Game->abort_game();
    main->screens->show_front();
    ASSERT_TRUE(wait_until([] { return Net->our_slot > 0 && Net->is_connected_to_server(); }));

    main->lessons->start();
    server.kick("Ann", "Go away");
    ASSERT_TRUE(wait_for("Go away"));
    click_text("EXIT");
    frame();
    EXPECT_FALSE(main->lobby->showing()) << "without a connection, nothing leads out of it";
}

TEST_F(ReconnectTest, OnlyWhenNobodyAskedForIt) {
    const struct {
        const char* what;
        std::function<void()> before, after;
    } cases[] = {
        {"switched off", [] { Settings->auto_reconnect = false; }, [] { Settings->auto_reconnect = true; }},
        {"asked for", [&] { main->connection->user_disconnect = true; },
            [&] { main->connection->user_disconnect = false; }},
        {"a replay plays", [] { Game->replay_out = [](int) { return false; }; }, [] { Game->replay_out = {}; }},
        {"kicked", [&] { server.kick("Ann", "Go away"); }, [] {}},
    };
    for (auto& c : cases) {
        reachable = true;
        log_in();
        c.before();
        drop();
        EXPECT_FALSE(reconnect().active()) << c.what;
        c.after();
    }
    Net->connect_to_server("127.0.0.1", 1, "Ann", "", Protocol::MODE_ZELVARIN);
    advance_ms(2000);
    EXPECT_FALSE(reconnect().active()) << "never reached a seat";
}
