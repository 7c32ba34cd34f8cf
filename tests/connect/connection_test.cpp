#include "ui/connect/connection.h"
#include "connect/other_player.h"
#include "core/maker.h"
#include "net/protocol_line.h"
#include "platform/system/window.h"
#include "support/memory_stream.h"
#include "support/online_fixture.h"
#include "support/web_server.h"
#include "ui/connect/host_game.h"
#include "ui/connect/identify.h"
#include "ui/connect/lan_browser.h"
#include "ui/lobby/line_intake.h"
#include "ui/connect/reconnect.h"
#include "ui/frame/server_links.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/composer.h"
#include "ui/people/people.h"
#include "ui/people/quick_play.h"
#include "ui/play/game_over.h"
#include "ui/solo/solo_start.h"

namespace {
struct ConnectionTest : OnlineTest {};
}

TEST_F(ConnectionTest, ALoginLeadsIntoTheRoomAndLeavingToTheFront) {
    log_in();
    ASSERT_EQ(Settings->recent_servers.size(), 1u);
    EXPECT_EQ(main->connection->status, "");
    sent();
    advance_ms(1100);
    EXPECT_TRUE(sends(Protocol::rating_id_tag(Settings->get_install_id()) + "\npline 1 " + Connection::build_tag()));
    main->connection->leave();
    EXPECT_TRUE(at_front());
    EXPECT_EQ(main->connection->status, "");
    EXPECT_FALSE(main->reconnect->active());

    log_in();
    server.send("Ann", "srvcaps builtin");
    ASSERT_TRUE(wait_until([] { return Net->is_builtin_server; }));
    sent();
    advance_ms(1100);
    EXPECT_FALSE(sends(Protocol::tag(Protocol::BUILD_PREFIX))) << "a player's host would hand it on";
}

TEST_F(ConnectionTest, AReplayOutlivesItsServer) {
    log_in();
    main->screens->show_game();
    Game->replay_out = [](int) { return false; };
    server.kick("Ann", "Go away");
    EXPECT_TRUE(wait_for("Go away"));
    EXPECT_TRUE(on_game_screen());
    Game->replay_out = {};
}

TEST_F(ConnectionTest, TellsWhyThereIsNoConnection) {
    log_in();
    server.kick("Ann", "Go away");
    EXPECT_TRUE(wait_until([this] { return at_front(); }));
    EXPECT_EQ(main->connection->status, "Disconnected: Go away");

    server.refusal = "Banned";
    main->connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
    EXPECT_TRUE(wait_until([this] { return main->connection->status == "Disconnected: Banned"; }))
        << main->connection->status;

    main->connection->connect("127.0.0.1", 1, Protocol::MODE_ZELVARIN);
    EXPECT_TRUE(wait_until([this] { return main->connection->status.starts_with("Failed: "); }))
        << main->connection->status;
    EXPECT_TRUE(at_front());
}

// Fault: each link to a server that was down left one more dialog, and they lay over the room in the end.
TEST_F(ConnectionTest, ANewAttemptTakesTheWordOfTheLastOneAway) {
    Settings->shell_ui = true;
    main->screens->show_front();
    for (int tries = 0; tries < 2; ++tries) {
        main->links->open("zelvx://127.0.0.1:1");
        ASSERT_TRUE(wait_for("doesn't answer"));
    }
    main->links->open(fmt("zelvx://127.0.0.1:%d", server.port()));
    ASSERT_TRUE(wait_until([] { return !Net->current_channel.empty(); }));
    EXPECT_FALSE(main->popups->any_open());
}

TEST_F(ConnectionTest, ALinkMayLeadToAWatchersSeat) {
    for (const char* nick : {"Bob", "Cy"}) server.join(nick, "duel");
    server.act("Bob", "startgame");
    // A link that fails. Fault: the next login led to the link's room
    main->connection->connect("127.0.0.1", 1, Protocol::MODE_ZELVARIN, {"pure", true});
    ASSERT_TRUE(wait_until([this] { return main->connection->status.starts_with("Failed: "); }));
    log_in();
    advance_ms(500);
    EXPECT_EQ(Net->current_channel, "lobby");
    main->connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN, {"duel", true});
    EXPECT_TRUE(wait_until([this] { return main->round->watch_mode; }));
    EXPECT_EQ(Net->current_channel, "duel");
    advance_ms(1000);
    EXPECT_FALSE(says("You play in the next one")) << "who came to watch was told so";
    main->connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN, {"duel"});
    EXPECT_TRUE(wait_for("You play in the next one"));
}

// Fault: where lines came one by one, as in the browser, a player's host was asked for a room, though it has none.
TEST_F(ConnectionTest, ARoomIsAskedForWhereThereAreRooms) {
    const struct {
        const char* what;
        std::string line;
        bool asks;
    } cases[] = {{"a player's host", "srvcaps builtin", false}, {"a server with rooms", "mychan lobby", true},
        {"one that says nothing of it", "winlist", true}};
    for (const auto& [what, line, asks] : cases) {
        const auto pipe = std::make_shared<Pipe>();
        Net->dialer = [pipe](auto&, int) { return std::make_unique<MemoryStream>(pipe); };
        main->connection->connect("127.0.0.1", 1, Protocol::MODE_ZELVARIN, {"duel"});
        for (const std::string& next : {std::string("playernum 1"), std::string("user 1 Ann"), line}) {
            pipe->to_us += Protocol::frame(next, 0);
            frame();
        }
        advance_ms(1100);
        EXPECT_EQ(pipe->from_us.find("/join #duel") != std::string::npos, asks) << what;
    }
}

// Fault: the pause's card lay over the room.
TEST_F(ConnectionTest, ALinkLeadsOutOfAPausedRound) {
    main->solo->start("sprint");
    advance_ms(500);
    press(Key::escape);
    frame();
    ASSERT_TRUE(Game->paused);
    main->links->open(fmt("zelvx://127.0.0.1:%d", server.port()));
    ASSERT_TRUE(wait_until([this] { return in_room(); }));
    EXPECT_FALSE(main->popups->any_open());
}

TEST_F(ConnectionTest, ABugReportSaysWhatProgramThisIs) {
    EXPECT_EQ(Connection::bug_report_url(), "") << "no site, no page";
    set_maker_values({{"site", "https://example.org"}});
    const std::string url = Connection::bug_report_url();
    EXPECT_TRUE(url.starts_with("https://example.org/bugs/?app_version=v2.13.0%20Beta")) << url;
    EXPECT_TRUE(url.ends_with("#report") && url.find("&platform=linux&os_version=") != url.npos) << url;
    EXPECT_EQ(url.find(' '), url.npos);
    set_maker_values({});
}

TEST_F(ConnectionTest, WatchersWhoSpeakKeepTheirNumber) {
    LineIntake& lines = *main->chat->lines;
    EXPECT_EQ(lines.seat_of_watcher("Bob"), -100);
    EXPECT_EQ(lines.seat_of_watcher("Cy"), -101);
    EXPECT_EQ(lines.seat_of_watcher("\x0c"
                                    "BOB"),
        -100);
    EXPECT_EQ(lines.nick_of(-101), "Cy");
    EXPECT_EQ(lines.nick_of(-150), "spectator");
    EXPECT_EQ(lines.nick_of(3), "P3");
}

TEST_F(ConnectionTest, ClassicServersPlayRoundsToo) {
    server.join("Bob", "");
    main->connection->connect("127.0.0.1", server.tetrinet_port(), Protocol::MODE_TETRINET);
    ASSERT_TRUE(wait_until([this] { return in_room() && !Net->players.empty(); }));
    advance_ms(1100);
    main->chat->reply_to("Bob", "hello");
    main->chat->submit("hello yourself");
    std::string told;
    ASSERT_TRUE(wait_until([&] { return (told += sent()).find("hello yourself") != told.npos; }));
    EXPECT_EQ(told.find(Protocol::ESCAPE), told.npos) << "their players would read the tags";
    server.act("Bob", "startgame 1 $");
    ASSERT_TRUE(wait_until([this] { return on_game_screen() && Game->playing; }));
    server.act("Bob", "playerlost $");
    ASSERT_TRUE(wait_until([this] { return !main->round->in_progress; }));
    EXPECT_TRUE(main->round->last_won && main->game_over->showing());
}

// Fault: the search ended after five seconds, and nobody was told that somebody had come.
TEST_F(ConnectionTest, ASearchGoesOnWhereNoRoomIsNamed) {
    server.answers["query"] = "players:\n";
    main->connection->connect("127.0.0.1", server.tetrinet_port(), Protocol::MODE_TETRINET);
    ASSERT_TRUE(wait_until([this] { return in_room(); }));
    QuickPlay& search = *main->people->quick_play;
    search.quick_match("pure", "");
    advance_ms(7000);
    EXPECT_TRUE(search.queue());
    server.join("Bob", "pure");
    EXPECT_TRUE(wait_until([&search] { return !search.queue(); }, 100));
}

// Fault: "Connecting to…" stood over the room for some seconds.
TEST_F(ConnectionTest, WhoHasArrivedConnectsNoMore) {
    main->people->quick_play->join_friend("127.0.0.1", server.port(), "zelvarin", "duel");
    EXPECT_TRUE(says("Connecting to"));
    ASSERT_TRUE(wait_until([this] { return in_room(); }));
    frame();
    EXPECT_FALSE(says("Connecting to"));
}

// ---- Registered names

// Fault: a password was not found where the server writes the name in another way than the player.
TEST_F(ConnectionTest, ASavedPasswordIsSentByItself) {
    for (const auto& [typed, known] : {std::pair("Ann", "ann"), {"Jörg", "jorg"}, {"山田", "player"}}) {
        server.passwords[known] = "secret";
        Settings->nick = typed;
        Settings->set_nick_cred("127.0.0.1", typed, "secret");
        log_in();
        EXPECT_TRUE(wait_until([] { return Net->nick_identified; })) << typed;
        EXPECT_FALSE(main->popups->any_open()) << typed;
        main->connection->leave();
        frame();
    }
}
TEST_F(ConnectionTest, ARegisteredNameIsAskedForItsPasswordOnce) {
    server.passwords["ann"] = "secret";
    log_in();
    ASSERT_TRUE(wait_for("is a registered nick"));
    advance_ms(700);
    type("wrong");
    press(Key::enter);
    frame();
    ASSERT_TRUE(wait_for("is a registered nick")) << "it asks again";
    advance_ms(1300);
    EXPECT_EQ(Settings->get_nick_cred("127.0.0.1", "Ann"), "")
        << "fault: a wrong one was saved, and went out at each login";
    Settings->nick = "Typed meanwhile";   // fault: the password went to the name in the dialog
    type("secret");
    press(Key::enter);
    EXPECT_TRUE(wait_until([] { return Net->nick_identified; }));
    EXPECT_FALSE(main->popups->any_open());
    EXPECT_EQ(Settings->get_nick_cred("127.0.0.1", "Ann"), "secret");
    Net->needs_identify.emit(true);
    frame();
    EXPECT_FALSE(main->popups->any_open());
}
// Fault: the dialog opened over a round, the card at its end and a half-written line. It took the keys that were meant
// for those, and one of them closed the dialog for good.
TEST_F(ConnectionTest, TheQuestionForAPasswordWaitsUntilItIsRead) {
    server.join("Bob");
    log_in();
    Net->send_startgame(true);
    ASSERT_TRUE(wait_until([] { return Game->playing; }));
    Net->nick_registered = true;
    for (int i = 0; i < 2; ++i) Net->needs_identify.emit(true);   // fault: a server's second word ended the wait
    advance_ms(1500);
    EXPECT_FALSE(main->popups->any_open());
    server.act("Bob", "playerlost $");
    ASSERT_TRUE(wait_until([] { return !Game->in_game; }));
    advance_ms(1500);
    EXPECT_TRUE(main->game_over->showing() && !main->popups->any_open());
    main->screens->show_room();
    main->chat_composer->field()->take_focus();
    type("well played");
    advance_ms(1500);
    EXPECT_FALSE(main->popups->any_open());
    press(Key::enter);
    const auto asks = [this] {
        advance_ms(1500);
        return says("is a registered nick");
    };
    EXPECT_TRUE(asks());
    main->popups->close_all();   // as a round does
    advance_ms(1000);
    ASSERT_TRUE(says("is a registered nick"));
    main->popups->close_all();
    ASSERT_TRUE(wait_for("is a registered nick"));
    for (const bool read : {false, true}) {
        press(Key::escape);
        EXPECT_EQ(asks(), !read) << "nobody reads so fast";
    }
}

TEST_F(ConnectionTest, ANewNameCanBeRegistered) {
    log_in();
    main->identify->open_dialog();
    frame();
    EXPECT_TRUE(says("is not registered here"));
    type("Schlüssel");
    press(Key::enter);
    frame();
    EXPECT_TRUE(says("reach the server unchanged")) << "fault: another password was registered than the player typed";
    for (int i = 0; i < 9; ++i) press(Key::backspace);
    type("two words");
    press(Key::enter);
    frame();
    EXPECT_TRUE(main->popups->any_open());
    press(Key::escape);
    frame();
    EXPECT_FALSE(main->popups->any_open());
    EXPECT_TRUE(server.passwords.empty());
}

// ---- A game of our own. The other one is a program of its own, since a program has one game.

TEST_F(ConnectionTest, TwoGamesPlayOverTheBuiltInHost) {
    ASSERT_EQ(main->host_game->start(0), "");
    ASSERT_TRUE(wait_until([this] { return in_room(); }));
    OtherPlayer other(*this, main->host_game->port());

    start_round();
    EXPECT_TRUE(on_game_screen() && Game->playing);
    advance_ms(500);
    press("hard_drop");
    ASSERT_TRUE(other.wait_until([this] { return !main->round->in_progress; }));
    EXPECT_TRUE(main->round->last_won);
    EXPECT_TRUE(on_game_screen() && main->game_over->showing());

    start_round();
    other.leave();   // in the middle of it
    EXPECT_TRUE(wait_until([this] { return !main->round->in_progress; }));
    EXPECT_TRUE(main->round->last_won);
}

TEST_F(ConnectionTest, TheHostGoesWithItsOwnConnection) {
    HostGame& host = *main->host_game;
    ASSERT_EQ(host.start(0), "");
    ASSERT_TRUE(wait_until([this] { return in_room(); }));
    ASSERT_EQ(host.start(0), "") << "anew";
    ASSERT_TRUE(wait_until([this] { return in_room(); }));
    EXPECT_TRUE(host.running());
    log_in();
    EXPECT_FALSE(host.running());
    EXPECT_NE(host.start(server.port()), "") << "that port is taken";
    EXPECT_TRUE(in_room());
}

// Fault: whoever closed the program left his guests waiting for a lost connection to come back.
TEST_F(ConnectionTest, TheHostGoesWithItsWindow) {
    ASSERT_EQ(main->host_game->start(0), "");
    ASSERT_TRUE(wait_until([this] { return in_room(); }));
    window.closing.emit();
    EXPECT_FALSE(main->host_game->running());
}

TEST_F(ConnectionTest, TheHostsRulesAreKeptAtOnce) {
    main->host_game->open_dialog();
    frame();
    EXPECT_TRUE(says("GAME RULES"));
    for (const auto& [words, picked] : {std::pair{"Zelvarin 2.0 specials", 0}, {"Classic", 1}}) {
        auto* const choice = dynamic_cast<Choice*>(find_text(words));
        ASSERT_TRUE(choice) << words;
        choice->choose(picked);
    }
    EXPECT_EQ(Settings->host_specials, "pure");
    EXPECT_EQ(Settings->host_rotation, "srs");
}

// Fault: whatever the service answered was handed to friends as the address.
TEST_F(ConnectionTest, TheHostTellsItsAddress) {
    WebServer service;
    set_maker_values({{"ip_service", service.url("/ip")}});
    for (const auto& [body, shown] : {std::pair{" 203.0.113.5\n", "Internet:  203.0.113.5 : 30777"},
             {"2001:db8::7", "Internet:  2001:db8::7 : 30777"},
             {"<html>1.2.3.4</html>", "unavailable (no connection?)"}}) {
        service.answer("/ip", {.body = body});
        main->host_game->open_dialog();
        EXPECT_TRUE(wait_for(shown)) << body;
        main->popups->back();
    }
    set_maker_values({});
}

TEST_F(ConnectionTest, GamesOnTheNetworkAreFound) {
    std::optional<ServerAddress> picked;
    LanBrowser::open(*main->popups, {&ear, [&picked](const ServerAddress& address) { picked = address; }});
    frame();
    EXPECT_TRUE(says("Scanning your network"));
    advance_ms(1700);
    EXPECT_TRUE(says("No LAN games found") || says("tap one to use it"));
}
