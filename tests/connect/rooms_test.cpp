#include "core/settings.h"
#include "net/net.h"
#include "support/game_server.h"
#include "support/main_screen_fixture.h"
#include "ui/connect/channel_browser.h"
#include "ui/connect/channel_cards.h"
#include "ui/connect/channel_list.h"
#include "ui/connect/connection.h"
#include "ui/frame/screens.h"
#include "ui/frame/toasts.h"
#include "ui/kit/popups.h"

TEST(ChannelCards, NamesKindsAndPictures) {
    const struct {
        const char *name, *description, *shown, *wire, *type, *art;
    } cases[] = {
        {"#Lobby", "", "Lobby", "#Lobby", "Chat lobby", "lobby"},
        {" ##Arena ", "", " ##Arena ", "#Arena", "Arena", "arena"},
        {"#", "", "", "", "Arena", "default"},
        {"fastsniper", "", "Fast sniper", "#fastsniper", "Sniper · specials-only", "sniper"},
        {"srs-pure", "", "SRS pure", "#srs-pure", "Pure stacking", "pure"},
        {"cookies", "Specials-only", "cookies", "#cookies", "Sniper · specials-only", "sniper"},
        {"x", "specials rain", "x", "#x", "Arena", "cookies"},
        {"novasniper", "", "novasniper", "#novasniper", "Rozi · 2.0 specials", "sniper"},
        {"robot", "", "robot", "#robot", "Vs CPU", "bot"},
    };
    for (const auto& [name, description, shown, wire, type, art] : cases) {
        EXPECT_EQ(ChannelCards::display_name(name), shown);
        EXPECT_EQ(ChannelCards::wire_name(name), wire);
        EXPECT_EQ(ChannelCards::type_label(name, description), type) << name;
        EXPECT_EQ(ChannelCards::art_key(name, description), art) << name;
    }
}

TEST(ChannelList, ServersTellTheRoomInWords) {
    const struct {
        const char *line, *room;
    } cases[] = {{"You are now in channel #pure", "pure"}, {"You have joined #PURE-2!", "PURE-2"},
        {"Now talking in: #a_b", "a_b"}, {"Joined existing channel #pure", "pure"},
        {"\2Ann\2 has joined channel #pure", "pure"}, {"*** Ann has joined channel #pure", "pure"},
        {"Joined channel: #pure", "pure"}, {"Joined channel - #pure", "pure"}, {"*** Bob has joined channel #pure", ""},
        {"Try #pure", ""}, {"Have you joined us?", ""}, {"Bob joined channel #pure", ""}};
    for (const auto& [line, room] : cases) EXPECT_EQ(ChannelList::room_in(line, "Ann"), room) << line;
}

TEST(ChannelBrowser, FitsTwoToFourRows) {
    for (const auto& [room, rows] : {std::pair(2.6f, 2), {2.7f, 3}, {9.f, 4}, {1.2f, 2}})
        EXPECT_EQ(ChannelBrowser::rows_that_fit(room * 200, 190), rows) << room;
}

struct RoomsTest : MainScreenTest {
    GameServer server;
    RoomsTest() {
        server.rooms["pure"] = {.desc = "No specials", .pri = 3};
        open();
        while (main->popups->back()) frame();
        Settings->nick = "Ann";
        main->connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
    }
};

TEST_F(RoomsTest, ARoomIsPickedInTheBrowser) {
    ASSERT_TRUE(wait_for("#pure"));
    server.join("Bob", "pure");
    click_text("Browse channels");
    ASSERT_TRUE(wait_for("In room: Bob"));
    click_text("List");
    click_text("No specials");
    ASSERT_TRUE(wait_until([] { return Net->current_channel == "pure"; }));
    EXPECT_FALSE(main->popups->any_open());
}

// Fault: on upright phones, seats and status lay beyond the list's edge.
TEST_F(RoomsTest, TheListFitsUprightPhones) {
    ASSERT_TRUE(wait_for("#pure"));
    set_phone(true);
    resize({390, 844});
    Settings->channel_browser_view = "list";
    main->channel_browser->open();
    frame();
    ASSERT_TRUE(says("OPEN"));
    EXPECT_LT(find_text("OPEN")->rect_in(scene.root()).right(), scene.size().x);
}

// Fault: a list of rooms that came late opened the browser over whatever the player had gone to.
TEST_F(RoomsTest, TheBrowserStaysAwayFromOtherScreens) {
    ASSERT_TRUE(wait_for("#pure"));
    for (const bool goes : {false, true}) {
        Net->channels.clear();
        main->channel_browser->open();
        if (goes) main->screens->show_settings();
        ASSERT_TRUE(wait_until([] { return !Net->channels.empty(); }));
        frame();
        EXPECT_EQ(main->popups->any_open(), !goes);
        main->channel_browser->close();
    }
}

TEST_F(RoomsTest, StarredRoomsTellWhenSomebodyWaits) {
    Settings->starred_rooms = {"pure"};
    ASSERT_TRUE(wait_for("#pure"));
    Channel pure{.name = "pure", .max = 6};
    const auto list_with = [&](int players) {
        pure.cur = players;
        Net->channels = {pure};
        Net->channel_list.emit(Net->channels);
        return main->toasts->inbox.empty() ? "" : main->toasts->inbox.front().text;
    };
    main->toasts->clear_inbox();
    EXPECT_EQ(list_with(0), "");
    EXPECT_EQ(list_with(1), "Someone is waiting in pure");
    main->toasts->clear_inbox();
    EXPECT_EQ(list_with(2), "");   // these rooms were announced a moment ago
}
