// The pages that lead to other players: rooms, people and servers, whatever servers and the public feed tell.
#include "base/clock.h"
#include "core/maker.h"
#include "support/shell_fixture.h"
#include "support/web_server.h"
#include "ui/connect/channel_list.h"
#include "ui/lobby/friends.h"
#include "ui/lobby/motd.h"
#include "ui/people/people.h"
#include "ui/people/quick_play.h"
#include "ui/play/game_over.h"

struct RoomsPageTest : ShellTest {
    void go(const std::string& page) {
        main->shell->go(page);
        frame();
        frame();
    }
    void press_button(const std::string& name) {
        auto* const button = dynamic_cast<Button*>(named(name));
        ASSERT_TRUE(button) << name;
        click(*button);
        frame();
        frame();
    }
    int rows() const {   // how many rooms are listed, with a way in
        int count = 0;
        scene.root().walk(
            [&count](Control& c) { return count += c.visible() && c.name.starts_with("join "), c.visible(); });
        return count;
    }
    std::vector<Presence::Player>& people() { return main->friends->presence.servers.at(0).players; }
};

TEST_F(RoomsPageTest, ARoomIsFoundByItsNameAndJoinedWithKeysAlone) {
    log_in();
    go("rooms");
    named("search")->take_focus();
    type("snip");
    frame();
    EXPECT_EQ(rows(), 1) << "a search unfolds the empty rooms";
    for (int steps = 0; focused() != "join Sniper" && steps < 6; ++steps)
        press(steps % 2 ? "ui_right" : "ui_down"), frame();
    ASSERT_EQ(focused(), "join Sniper");
    press("ui_accept");
    EXPECT_TRUE(wait_until([this] { return Net->current_channel == "Sniper" && main->shell->shows("lobby"); }));
}

// Fault: a search for a game took its player out of the room that he had gone to since, and out of a replay.
TEST_F(RoomsPageTest, ASearchEndsWhereThePlayerGoes) {
    for (const char* room : {"Empty", "Tea", "BOT"}) server.rooms[room] = {};
    log_in();
    const auto is_in = [this](const char* room) {
        return wait_until([room] { return Net->current_channel == room; }, 50);
    };
    main->people->quick_play->quick_match("Empty", "BOT");
    ASSERT_TRUE(is_in("Empty"));
    main->channel_list->join("Tea");
    ASSERT_TRUE(is_in("Tea"));
    advance_ms(30'000);
    EXPECT_FALSE(is_in("BOT"));

    main->people->quick_play->quick_match("Empty", "BOT");
    ASSERT_TRUE(is_in("Empty"));
    main->screens->show_game();
    Game->replay_out = [](int) { return false; };
    advance_ms(30'000);
    EXPECT_TRUE(on_game_screen());
    Game->replay_out = {};
    advance_ms(1100);
    EXPECT_TRUE(is_in("BOT"));
}

TEST_F(RoomsPageTest, StarsAreKeptAndFilter) {
    log_in();
    go("rooms");
    press_button("star Cookies");
    EXPECT_EQ(Settings->starred_rooms, std::vector<std::string>{"cookies"});
    press_button("filter starred");
    EXPECT_EQ(rows(), 1);
    press_button("star Cookies");
    EXPECT_TRUE(Settings->starred_rooms.empty());
    EXPECT_TRUE(says("No starred rooms yet."));
}

// Fault: servers of the older protocols open any room, so a fight ended in an empty channel of that name.
TEST_F(RoomsPageTest, ModesThatAServerLacksAreDimAndOpenNoRoom) {
    main->connection->connect("127.0.0.1", server.tetrinet_port(), Protocol::MODE_TETRINET);
    ASSERT_TRUE(wait_until([this] { return Net->in_room() && main->shell->showing(); }));
    go("play");
    EXPECT_TRUE(says("not on this server"));
    EXPECT_LT(named("versus")->tint().a, 1);
    EXPECT_EQ(named("classic")->tint().a, 1);
    const std::string room = Net->current_channel;
    main->shell->play("#Pugilox");
    advance_ms(500);
    EXPECT_EQ(Net->current_channel, room);
    EXPECT_EQ(quick_match_rooms({}).cpu_room, "");
}

// Fault: without a server, SNIPER and CHAMBER were played like SPECIALS, and SRS turned pieces the classic way.
TEST_F(RoomsPageTest, ModesKeepTheirRulesWithoutAServer) {
    struct {
        const char* room;
        bool sends_rows;
        int inventory_cap;
        bool srs;
    } modes[] = {{"#Cookies", true, 18, false}, {"#Sniper", false, 18, false}, {"#Chamber", true, 1, false},
        {"#SRS-Pure", true, 18, true}};
    for (const auto& mode : modes)
        for (const bool again : {false, true}) {
            if (again) main->game_over->play_again();
            else main->shell->play(mode.room);
            frame();
            EXPECT_TRUE(Game->playing);
            EXPECT_EQ(Game->classic, mode.sends_rows) << mode.room << again;
            EXPECT_EQ(Game->inventory_cap, mode.inventory_cap) << mode.room << again;
            EXPECT_EQ(Game->srs, mode.srs) << mode.room << again;
        }
}

// Fault: without a server, modes were dim for "no FAST room" and started all the same, "Clean" changed nothing, and
// SPRINT promised runs that nobody counts.
TEST_F(RoomsPageTest, WithoutAServerOnlyTheRotationCanBeChosen) {
    main->shell->wishes = {.fast = true, .clean = true};
    Settings->solo_rotation = "srs";
    go("play");
    EXPECT_EQ(named("versus")->tint().a, 1);
    EXPECT_TRUE(says("SRS"));
    EXPECT_FALSE(says("FAST"));
    EXPECT_FALSE(says("Three runs a day"));
    press_button("options");
    EXPECT_FALSE(named("Speed 1"));
    // Fault: the page had a choice of its own, and a player who had chosen SRS in the settings could not take it back
    press_button("Rotation 0");
    EXPECT_TRUE(says("Classic rotation"));
    main->popups->close_all();
    frame();
    press_button("specials");
    EXPECT_TRUE(Game->playing && !Game->srs);
}

// Fault: without a server, the cards of modes that the browser lacks were darkened twice, and nobody could read them.
TEST_F(RoomsPageTest, ModesThatTheBrowserLacksStayLegible) {
    go("play");
    ASSERT_LT(named("orbit")->tint().a, 1);
    pretended.browser = true;
    go("home");
    go("play");
    EXPECT_EQ(named("orbit")->tint().a, 1);
}

TEST_F(RoomsPageTest, SeatsUnfoldWhoIsThereAndStayUnfolded) {
    log_in();
    go("rooms");
    ASSERT_TRUE(wait_for("Bob, Cid"));
    press_button("seats Pure");
    EXPECT_TRUE(says("WAITING FOR PLAYERS") && says("Cid"));
    server.join("Eve", "Pure");
    Net->request_channels();
    Net->request_channel_users();
    EXPECT_TRUE(wait_for("Eve"));
    EXPECT_TRUE(says("WAITING FOR PLAYERS"));
    press_button("seats Pure");
    EXPECT_FALSE(says("WAITING FOR PLAYERS"));
}

// Fault: the rows changed places under the mouse, and a click entered another room.
TEST_F(RoomsPageTest, RowsStayWhileThePlayerAimsAtThem) {
    log_in();
    go("rooms");
    ASSERT_TRUE(wait_for("Bob, Cid"));
    const auto place = [this] { return named("join Cookies")->rect_in(scene.root()); };
    advance_ms(3000);
    const Rect before = place();
    send({.kind = Event::move, .at = before.center()});
    for (const char* nick : {"Eve", "Fay"}) server.join(nick, "Cookies");
    server.join("Gus", "Sniper");
    {
        const ActsByItself unasked;
        Net->request_channels();
        Net->request_channel_users();
    }
    ASSERT_TRUE(wait_for("Dee, Eve, Fay")) << "what a row says may change";
    EXPECT_EQ(place(), before);
    EXPECT_FALSE(says("Gus"));
    advance_ms(3000);
    EXPECT_NE(place(), before);
    EXPECT_TRUE(says("Gus"));
}

TEST_F(RoomsPageTest, WhateverAServerListsIsBounded) {
    log_in();
    go("rooms");
    std::string huge;
    for (int i = 0; i < 3000; ++i) huge += fmt("\"#room%d\" \"[b]x\" %d 6 10 0\n", i, i % 7);
    for (const std::string& answer : {std::string(), std::string("\"\" \"\" 1\n\"#a\" \"b\" x y z\n\"#\" \"\" 1 2 3 0"),
             std::string("\"#twice\" \"\" 1 6 1 0\n\"#twice\" \"\" 2 6 1 0\n\"#minus\" \"\" -7 -99999999999 1 0"),
             huge}) {
        server.answers["listchan"] = answer;
        Net->request_channels();
        for (int i = 0; i < 60; ++i) frame();
        main->shell->refresh();
        frame();
        EXPECT_LE(rows(), 501) << answer.substr(0, 60);
    }
}

// Fault: with somebody listed twice, the list grew with each change.
TEST_F(RoomsPageTest, WhateverTheFeedTellsShowsOnce) {
    go("online");
    main->friends->presence = Presence::read(Map{{"ok", true}, {"updated", "soon"},
        {"servers", List{3, "x",
                        Map{{"host", "one.example"}, {"port", 1e12}, {"name", "[b]One"},
                            {"roster", List{7, Map{{"n", "[AB]c"}, {"c", "#Duel"}}, Map{{"n", "[AB]c"}, {"c", "#Duel"}},
                                           Map{{"n", "\x05"}}, Map{{"n", List{}}}}},
                            {"channels", "none"}}}}});
    for (int i = 0; i < 3; ++i) {
        main->people->changed.emit();
        frame();
        frame();
    }
    EXPECT_EQ(rows(), 1);
    EXPECT_TRUE(says("[AB]c")) << "as it came, not as markup";
}

// Fault: a room named within a sentence was joined, and the message stayed over it.
TEST_F(RoomsPageTest, TheMessageOfTheDayLeadsToItsRooms) {
    resize({1280, 860});
    server.motd = {"#Pure plays all night.", "/join #Cookies - with specials", "/help  /rules"};
    log_in();
    const auto is_in = [this](const char* room) {
        return wait_until([room] { return Net->current_channel == room; }) && main->shell->shows("lobby")
            && !main->popups->any_open();
    };
    ASSERT_TRUE(wait_for("plays all night"));
    for (const char* room : {"Pure", "Cookies"}) {
        go("settings");
        main->motd->read();
        advance_ms(300);
        send({.kind = Event::move, .at = find_text("/rules")->rect_in(scene.root()).center()});
        advance_ms(800);
        EXPECT_TRUE(says("Type it in the chat"));
        const Control* const named = find_text(fmt("#%s", room));
        ASSERT_TRUE(named) << room;
        click(named->rect_in(scene.root()).at() + Vec2{10, 10});   // its name comes first
        frame();
        EXPECT_TRUE(is_in(room)) << room;
    }
}

TEST_F(RoomsPageTest, ServersComeFromTheSiteAndFromTheAddressBox) {
    WebServer site;
    site.answer("/servers/api.php",
        {.body =
                R"({"servers": [{"host": "one.example", "port": 30777, "kind": "zelvarin", "players": 3, "latency": 41}, {"host": "one.example", "port": 30777, "kind": "zelvarin"}, 7]})"});
    set_maker_values({{"site", site.url("")}});
    go("servers");
    EXPECT_TRUE(wait_for("one.example"));
    int listed = 0;
    scene.root().walk([&listed](Control& c) { return listed += c.name.starts_with("connect one.example"), true; });
    EXPECT_EQ(listed, 1);
    press_button("direct");
    click_text("CONNECT TO AN ADDRESS");
    press_button("connect");
    EXPECT_TRUE(says("Type a server address first."));
    EXPECT_EQ(focused(), "address");
    type("localhost:99999");
    press_button("connect");
    EXPECT_EQ(Net->get_state(), ConnState::DISCONNECTED) << "no such port";
    auto& address = dynamic_cast<TextField&>(*named("address"));
    address.set_text("");
    address.type(fmt("127.0.0.1:%d", server.port()));
    dynamic_cast<Choice&>(*named("mode")).choose(3);
    press_button("connect");
    EXPECT_TRUE(wait_until([this] { return main->shell->shows("lobby") && Net->our_slot > 0; }));
    const std::string other = fmt("127.0.0.1:%d", server.port() + 1);   // a second server on the same machine
    Settings->recent_servers.push_back(other + "|" + Protocol::MODE_ZELVARIN);
    go("servers");
    EXPECT_TRUE(says("CONNECTED") && named("connect " + other + " " + Protocol::MODE_ZELVARIN));
    set_maker_values({});
}
