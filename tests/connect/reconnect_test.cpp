#include "ui/connect/reconnect.h"
#include "platform/system/headless.h"
#include "support/game_server.h"
#include "support/net_fixture.h"
#include "support/services.h"
#include "ui/connect/connection.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/popups.h"

class ReconnectTest : public testing::Test, public Owner {
protected:
    ReconnectTest() {
        const auto dial = Net->dialer;
        Net->dialer = [this, dial](const std::string& address, int port) {
            ++dialled;
            return dial(reachable ? address : "nowhere", port);
        };
    }
    ~ReconnectTest() override { main.remove(); }

    template <class F> bool frames_until(F happened) { return ::frames_until(game, happened); }
    void log_in() {
        Net->connect_to_server("127.0.0.1", server.port(), "Ann", "Red", Protocol::MODE_ZELVARIN);
        ASSERT_TRUE(frames_until([] { return Net->our_slot > 0; }));
    }
    void drop() {                                  // the line breaks, and nobody answers any more
        reachable = false;
        server.drop("Ann");
        ASSERT_TRUE(frames_until([] { return !Net->is_connected_to_server(); }));
        dialled = 0;
    }

    GameServices services;
    Headless game;
    MainScreen& main = scene.root().add<MainScreen>();
    Reconnect reconnect{main};
    GameServer server;
    bool reachable = true;
    int dialled = 0;
};

TEST_F(ReconnectTest, ComesBack) {
    log_in();
    drop();
    EXPECT_TRUE(reconnect.active());
    EXPECT_TRUE(main.popups->any_open());
    game.advance_ms(1100);
    EXPECT_EQ(dialled, 1);
    reachable = true;
    Settings->last_host = "elsewhere";
    game.advance_ms(2000);
    ASSERT_TRUE(frames_until([] { return Net->our_slot > 0; }));
    EXPECT_EQ(dialled, 2);
    EXPECT_EQ(Net->nick + Net->team, "AnnRed");
    EXPECT_EQ(Settings->last_host, "127.0.0.1");
    EXPECT_FALSE(reconnect.active());
    EXPECT_FALSE(main.popups->any_open());
    drop();
    EXPECT_TRUE(reconnect.active()) << "and again";
}

TEST_F(ReconnectTest, GivesUpAfterSixTries) {
    log_in();
    drop();
    int tries = 0;
    for (const int pause : {1000, 2000, 3000, 4000, 6000, 8000}) {
        game.advance_ms(pause - 100);
        EXPECT_EQ(dialled, tries++);
        for (int frames = 0; frames < 10 && dialled < tries; ++frames) game.frame();
        EXPECT_EQ(dialled, tries);
    }
    EXPECT_FALSE(reconnect.active());
    EXPECT_EQ(main.connection->status, "Couldn't reconnect.");
    game.advance_ms(20'000);
    EXPECT_EQ(dialled, 6);
}

TEST_F(ReconnectTest, ARefusalEndsIt) {
    log_in();
    drop();
    reachable = true;
    server.refusal = "Banned";
    game.advance_ms(1100);
    ASSERT_TRUE(frames_until([&] { return !reconnect.active(); }));
    EXPECT_EQ(main.connection->status, "Banned");
    game.advance_ms(10'000);
    EXPECT_EQ(dialled, 1);
}

// Fault: a cancelled run's timer woke in the next run, and two tries ran at once.
TEST_F(ReconnectTest, ThePlayerGivesUp) {
    log_in();
    drop();
    game.advance_ms(500);
    EXPECT_TRUE(main.popups->back());
    game.frame();
    EXPECT_FALSE(reconnect.active());
    reachable = true;
    log_in();
    drop();
    game.advance_ms(700);
    EXPECT_EQ(dialled, 0);
    game.advance_ms(400);
    EXPECT_EQ(dialled, 1);
}

TEST_F(ReconnectTest, ThePlayerGoesElsewhere) {
    log_in();
    drop();
    reachable = true;
    GameServer other;
    Net->connect_to_server("127.0.0.1", other.port(), "Ann", "", Protocol::MODE_ZELVARIN);
    EXPECT_FALSE(reconnect.active());
    ASSERT_TRUE(frames_until([] { return Net->our_slot > 0; }));
    game.advance_ms(3000);
    EXPECT_EQ(Net->last_port, other.port());
}

TEST_F(ReconnectTest, OnlyWhenNobodyAskedForIt) {
    const struct { const char* what; std::function<void()> before, after; } cases[] = {
        {"switched off", [] { Settings->auto_reconnect = false; }, [] { Settings->auto_reconnect = true; }},
        {"asked for", [&] { main.connection->user_disconnect = true; }, [&] { main.connection->user_disconnect = false; }},
        {"a replay plays", [] { Game->replay_out = [](int) { return false; }; }, [] { Game->replay_out = {}; }},
        {"kicked", [&] { server.kick("Ann", "Go away"); }, [] {}},
    };
    for (auto& c : cases) {
        reachable = true;
        log_in();
        c.before();
        drop();
        EXPECT_FALSE(reconnect.active()) << c.what;
        c.after();
    }
    Net->connect_to_server("127.0.0.1", 1, "Ann", "", Protocol::MODE_ZELVARIN);
    game.advance_ms(2000);
    EXPECT_FALSE(reconnect.active()) << "never reached a seat";
}
