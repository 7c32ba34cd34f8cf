// The arcade shell on a scripted server: by keys, pad or fingers alone, and what stays while the game goes on.
#include "game/replay.h"
#include "support/shell_fixture.h"
#include "ui/kit/osk.h"
#include "ui/kit/popups.h"
#include "ui/lobby/composer.h"
#include "ui/lobby/friends.h"
#include "ui/shell/pages.h"
#include "ui/shell/rail.h"

TEST_F(ShellTest, KeysLeadIntoARoom) {
    log_in();
    ASSERT_TRUE(wait_until([this] { return playing_in(*main, "#Cookies") > 0; }));
    // Back from the lobby
    for (int pages = 0; main->shell->at() != "rooms" && pages < 3; ++pages) press(Key::page_up), frame();
    ASSERT_EQ(main->shell->at(), "rooms");
    for (int steps = 0; focused() != "join Cookies" && steps < 5; ++steps) press("ui_down"), frame();
    ASSERT_EQ(focused(), "join Cookies");
    press("ui_accept");
    EXPECT_TRUE(wait_until([this] { return Net->current_channel == "Cookies" && main->shell->shows("lobby"); }));
}

TEST_F(ShellTest, PadGoesThroughAllPagesAndBack) {
    set_pad(true);
    press_pad(Pad::down);
    for (const PageKind& page : page_kinds()) {
        if (page.key == "home" || !(page.tab || page.rail.sign) || (page.rail.there && !page.rail.there())) continue;
        press_pad(Pad::right_shoulder);
        EXPECT_EQ(main->shell->at(), page.key);
        EXPECT_TRUE(scene.focus()) << page.key;
    }
    press_pad(Pad::right_shoulder);
    EXPECT_EQ(main->shell->at(), "home");
    press_pad(Pad::y);   // into the rail, down to the rooms, and in
    EXPECT_EQ(focused(), "rail home");
    press_pad(Pad::down);
    press_pad(Pad::down);
    press_pad(Pad::a);
    EXPECT_EQ(main->shell->at(), "rooms");
    press_pad(Pad::b);
    EXPECT_EQ(focused(), "rail rooms");
    advance_ms(100);   // a press that comes sooner counts as an echo of the first
    press_pad(Pad::b);
    EXPECT_EQ(main->shell->at(), "home");
}

// Fault: a phone's Back counted as a key to steer by. It marked the rail, and only the next one led home.
TEST_F(ShellTest, APhonesBackLeadsHomeAtOnce) {
    set_phone(true);
    main->shell->go("settings");
    frame();
    press(Key::back);
    frame();
    EXPECT_EQ(main->shell->at(), "home");
}

// Fault: a page that was still looking for its old place crashed when a round and another theme came.
TEST_F(ShellTest, ARoundEndsTheWayBackToAPagesOldPlace) {
    set_phone(true);
    resize({844, 390});
    main->shell->go("solo");
    advance_ms(600);
    main->shell->panel()->walk([](Control& control) {
        if (auto* const area = dynamic_cast<ScrollArea*>(&control)) area->set_offset({0, 300});
        return true;
    });
    main->shell->go("who/Kelda");
    frame();
    main->shell->go_up();
    EXPECT_EQ(main->shell->at(), "solo");
    main->screens->show_game();
    main->screens->rebuild();
    for (int i = 0; i < 3; ++i) frame();
    EXPECT_TRUE(main->game_view->showing());
}

// Fault: after a game HOME heard no key for almost a second.
TEST_F(ShellTest, WhoComesHomeBeginsTheNextGameAtOnce) {
    main->screens->show_game();
    frame();
    main->screens->show_front();
    frame();
    EXPECT_EQ(focused(), "quick");
    press("ui_accept");
    advance_ms(400);
    EXPECT_FALSE(main->shell->showing()) << "Enter alone begins a match";
}

TEST_F(ShellTest, AnyKeyClosesTheListOfKeysAndDoesNothingElse) {
    press(Key::f1);
    frame();
    ASSERT_TRUE(says("KEYBOARD SHORTCUTS"));
    press(Key::page_down);
    frame();
    EXPECT_FALSE(says("KEYBOARD SHORTCUTS"));
    EXPECT_EQ(main->shell->at(), "home");
}

TEST_F(ShellTest, PadsAreAskedForTextOnlyAfterAPress) {
    set_pad(true);
    Settings->osk_mode = 1;
    press_pad(Pad::down);
    main->shell->go("rooms");
    frame();
    named("search")->steer_to();
    frame();
    EXPECT_FALSE(part<Osk>());
    press_pad(Pad::a);
    EXPECT_TRUE(part<Osk>());
    press_pad(Pad::b);
    EXPECT_FALSE(part<Osk>());
    main->popups->make_dialog("CHANGE TEAM", {}).content().add<TextField>();
    frame();
    frame();
    EXPECT_TRUE(part<Osk>()) << "a dialog that begins with a field is there to write";
}

TEST_F(ShellTest, FingersOpenTheRailFromTheEdge) {
    close();
    set_phone(true);
    resize({206, 447});
    open_shell();
    tap(*named("rail play"));
    EXPECT_EQ(main->shell->at(), "play");
    EXPECT_FALSE(main->shell->rail()->open());
    const Vec2 s = scene.size();
    drag({s.x / 2, s.y - 6}, {s.x / 2, s.y - 60});
    EXPECT_TRUE(main->shell->rail()->open());
}

// Fault: the ways to SOLO and SETTINGS lay past the edge of upright phones.
TEST_F(ShellTest, UprightPhonesShowTheWholeRail) {
    close();
    set_phone(true);
    resize({412, 915});
    open_shell();
    EXPECT_LE(named("rail settings")->rect_in(scene.root()).right(), scene.size().x);
}

// Fault: where the shell's lower edge would be, the hidden rail took drags away from the game.
TEST_F(ShellTest, GameKeepsItsDrags) {
    close();
    set_phone(true);
    resize({206, 447});
    open_shell();
    main->shell->go("play");   // closes the rail
    const Vec2 edge = main->shell->panel()->size();
    main->screens->show_game();
    frame();
    drag({edge.x / 2, edge.y - 6}, {edge.x / 2, edge.y - 66});
    EXPECT_FALSE(main->shell->rail()->open());
}

// Faults: long words in another language, and five marks beside a room's name, pushed buttons over the edge of phones.
TEST_F(ShellTest, PhonesShowEveryButtonWhole) {
    Settings->language = "de";
    server.rooms["SRS-Cookies"] = {.desc = "Specials raining",
        .pri = 1,
        .rules = "specials srs ranked fast cpu clean",
        .ladder = "srscookies|SRS Cookies"};
    main->friends->presence.servers = {
        {.name = "A server with a rather long name", .players = {{"Somebody_with_a_long_name", "FastCookies"}}}};
    ReplayFiles::write(ReplayFiles::path_of(9),
        {{"date", 9}, {"players", Map{{"1", Map{{"nick", "Somebody_with_a_long_name"}}}}}, {"won", true}});
    set_phone(true);
    for (const Vec2 pixels : {Vec2{195, 422}, Vec2{422, 195}}) {
        close();
        resize(pixels);
        open_shell();
        log_in();
        Net->join_channel("SRS-Cookies");
        ASSERT_TRUE(wait_until([] { return Net->current_channel == "SRS-Cookies"; }));
        for (const PageKind& kind : page_kinds()) {
            main->shell->go(std::string(kind.key));
            for (int frames = 0; frames < 15; ++frames) frame();
            scene.root().walk([&kind](Control& control) {
                const auto* const area = dynamic_cast<ScrollArea*>(&control);
                if (!control.visible() || (area && area->furthest().x > 0)) return false;
                const Rect at = control.rect_in(scene.root());
                EXPECT_TRUE(!dynamic_cast<Button*>(&control) || (at.x > -1 && at.right() < scene.size().x + 1))
                    << kind.key << ": " << control.name;
                return true;
            });
        }
    }
}

// Fault: a card for which no room fits went on to describe the first one.
TEST_F(ShellTest, CardsTellWhichRoomIsMissing) {
    main->friends->presence.servers = {{.host = "one.example"}};
    main->shell->go("play");
    main->shell->wishes.fast = true;
    main->shell->refresh();
    frame();
    EXPECT_TRUE(says("no FAST room"));
    main->shell->wishes.srs = true;
    main->shell->refresh();
    frame();
    EXPECT_TRUE(says("no FAST / SRS room"));
    EXPECT_FALSE(says("no FAST room"));
}

// Fault: Back from a page about somebody led to that page without anybody, and skipped the page before.
TEST_F(ShellTest, BackGoesTheWayOneCame) {
    Shell& way = *main->shell;
    for (const char* page : {"settings/audio", "online", "replays", "online"}) way.go(page);
    const std::vector<std::string> back{"replays", "career", "home"};
    for (const std::string& page : back) {
        EXPECT_TRUE(way.back());
        EXPECT_EQ(way.at(), page);
    }
    EXPECT_FALSE(way.back());
    way.go("settings/audio");
    way.go("online");
    way.back();
    EXPECT_EQ(way.at(), "settings/audio");
}

// The player's menu leads far away. A button for the way back stays in sight until the player goes elsewhere.
TEST_F(ShellTest, TheWayBackFromAJumpGoesWithIt) {
    Shell& way = *main->shell;
    for (const char* from : {"rooms", "play"}) {
        way.go(from);
        way.jump("career");
        EXPECT_EQ(way.jumped_from(), from);
        EXPECT_EQ(way.up(), from);
        way.go("ranked");
        EXPECT_EQ(way.jumped_from(), from) << "still beside the page that it led to";
        way.go("home");
        way.go("career");
        EXPECT_EQ(way.jumped_from(), "");
        EXPECT_EQ(way.up(), "home");
    }
}

// Fault: back from a player's page, a long list began at its top again.
TEST_F(ShellTest, AListStandsWhereThePlayerLeftIt) {
    for (int i = 0; i < 90; ++i) {
        server.rooms[fmt("Room%02d", i)] = {.desc = "Pure", .pri = 5};
        server.join(fmt("Guest%02d", i), fmt("Room%02d", i));
    }
    log_in();
    main->shell->go("rooms");
    ASSERT_TRUE(wait_until([this] { return named("join Room89"); }));
    for (int visit = 0; visit < 2; ++visit) {
        named("join Room85")->steer_to();
        advance_ms(100);
        const float y = named("join Room85")->rect_in(scene.root()).y;
        main->shell->go("who/Guest85");
        advance_ms(300);
        main->shell->back();
        advance_ms(500);
        EXPECT_NEAR(named("join Room85")->rect_in(scene.root()).y, y, 1);
        main->shell->go("home");
        main->shell->go("rooms");
        advance_ms(500);
        EXPECT_GT(named("join Room85")->rect_in(scene.root()).y, 900) << "a new visit begins at the top";
    }
}

TEST_F(ShellTest, PeopleAreFoundWhileTheListChanges) {
    const auto told = [this](std::vector<Presence::Player> players) {
        main->friends->presence.servers = {{.host = "one.example", .name = "One", .players = std::move(players)}};
        main->records->changed.emit();
    };
    main->shell->go("online");
    told({{"Marlow", "Duel"}, {"Pike", ""}});
    frame();
    named("search")->take_focus();
    type("mar");
    told({{"Marlow", "Duel"}, {"Marten", "Duel"}, {"Pike", ""}});
    frame();
    frame();
    EXPECT_EQ(focused(), "search");
    EXPECT_TRUE(named("join Marlow") && named("join Marten"));
    EXPECT_FALSE(named("join Pike"));
}

TEST_F(ShellTest, ReplaysAreDeletedByTheSecondPress) {
    ReplayFiles::write(ReplayFiles::path_of(9), {{"date", 9}, {"players", Map{{"1", Map{{"nick", "Bob"}}}}}});
    main->shell->go("replays");
    frame();
    click(*named("more replays/9.json"));
    frame();
    click_text("Delete");
    advance_ms(3100);
    click_text("Delete");   // too late: the button asks again
    EXPECT_EQ(Replay->list().size(), 1u);
    click_text("Sure?");
    EXPECT_TRUE(Replay->list().empty());
    EXPECT_TRUE(says("No replays yet"));
}

// Fault: each message of the server took the chat out of the page and put it back, and with it the focus while one
// typed.
TEST_F(ShellTest, ChatKeepsWhatIsTyped) {
    log_in();
    main->chat_composer->field()->take_focus();
    type("half a wo");
    for (int i = 0; i < 5; ++i) {
        server.join(fmt("Guest%d", i), "Pure");
        Net->request_channels();
        for (int frames = 0; frames < 10; ++frames) frame();
        ASSERT_EQ(scene.focus(), main->chat_composer->field());
    }
    main->shell->go("rooms");
    frame();
    main->shell->go("lobby");
    frame();
    EXPECT_EQ(main->chat_composer->field()->text(), "half a wo");
}

// Fault: the key that drops pieces closed the reason unread, and pressed again it began another game.
TEST_F(ShellTest, LastDropsHideNoReasonForTheEnd) {
    log_in();
    start_round();
    press(Key::space);
    server.kick("Ann", "Enough");
    ASSERT_TRUE(wait_for("Enough"));
    for (const bool told : {true, false}) {
        advance_ms(told ? 700 : 400);
        press(Key::space);
        frame();
        frame();
        EXPECT_EQ(says("Enough"), told);
    }
}

TEST_F(ShellTest, OnlyChangedRoomsAreBuiltAnew) {
    log_in();
    main->shell->go("rooms");
    frame();
    const Weak<Control> pure(named("join Pure")), cookies(named("join Cookies"));
    cookies->take_focus();
    server.join("Eve", "Pure");
    Net->request_channels();
    ASSERT_TRUE(wait_until([&pure] { return !pure; }));
    EXPECT_TRUE(cookies);
    EXPECT_EQ(focused(), "join Cookies");
}

// Fault: B did nothing on a text field, and after Escape the next arrow led back into it.
TEST_F(ShellTest, EscapeAndBackLeaveATextField) {
    log_in();
    for (const bool pad : {false, true}) {
        const auto leave = [&] { pad ? press_pad(Pad::b) : void((press(Key::escape), frame())); };
        main->shell->go("lobby");
        frame();
        main->chat_composer->field()->take_focus();
        leave();
        EXPECT_FALSE(scene.typing());
        EXPECT_EQ(focused(), "ready");
        main->shell->go("rooms");
        frame();
        named("search")->take_focus();
        leave();
        EXPECT_TRUE(focused().starts_with("join ")) << focused();
        EXPECT_TRUE(main->shell->shows("rooms"));
        named("search")->take_focus();
    }
    press_pad(Pad::right_shoulder);
    EXPECT_FALSE(main->shell->shows("rooms")) << "the other buttons work there, too";
}
