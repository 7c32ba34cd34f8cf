// The room as the arcade shell shows it: its chat, what players can do there, and what a lost connection leaves.
#include "net/net_server.h"
#include "platform/drawing/clipping.h"
#include "support/shell_fixture.h"
#include "ui/connect/reconnect.h"
#include "ui/frame/toasts.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/composer.h"
#include "ui/lobby/pm_convos.h"
#include "ui/people/auto_ready.h"
#include "ui/people/people.h"

struct LobbyPageTest : ShellTest {
    std::string block() const {   // what the page's main button says
        const auto* const button = dynamic_cast<Button*>(named("ready"));
        return button && button->visible() ? button->text() : "";
    }
    void press_button(const std::string& name) {
        auto* const button = dynamic_cast<Button*>(named(name));
        ASSERT_TRUE(button) << name;
        click(*button);
        frame();
        frame();
    }
    TextField& field() const { return *main->chat_composer->field(); }
    LobbyPageTest() { server.join("Zed"); }   // Zed is in the room to which a login leads
};

TEST_F(LobbyPageTest, TheMainButtonSaysWhatComesNext) {
    log_in();
    Net->join_channel("Sniper");   // nobody is there
    ASSERT_TRUE(wait_until([] { return Net->current_channel == "Sniper"; }));
    ASSERT_TRUE(wait_until([this] { return block() == "READY"; })) << block();
    server.join("Eve", "Sniper");
    ASSERT_TRUE(wait_until([] { return Net->players.size() == 2; }));
    press_button("ready");
    ASSERT_TRUE(wait_until([this] { return block() == "WAITING FOR PLAYERS…"; })) << block();
    EXPECT_TRUE(says("START NOW")) << "the host needn't wait";
    server.act("Eve", "ready 1");
    ASSERT_TRUE(wait_until([this] { return block() == "START MATCH" || main->round->in_progress; })) << block();
    if (!main->round->in_progress) press_button("ready");
    EXPECT_TRUE(wait_until([] { return Game->playing; }));
}

TEST_F(LobbyPageTest, ASearchForAnOpponentIsHiddenUntilTheNextOne) {
    log_in();
    main->screens->show_room();
    const auto shows = [this](bool on, int seconds) {
        Net->match_waiting.emit(on, seconds, "Sniper");
        frame();
        frame();
        return says("Waiting for opponent…");
    };
    EXPECT_TRUE(shows(true, 75));
    click_text("HIDE");
    EXPECT_FALSE(shows(true, 74)) << "the same search";
    shows(false, -1);
    EXPECT_TRUE(shows(true, 75));
    sent();
    click_text("CANCEL");
    EXPECT_TRUE(sends("ready 0"));
    EXPECT_FALSE(says("Waiting for opponent…"));
}

// Fault: one press ended the round of everybody.
TEST_F(LobbyPageTest, ARoundThatOthersPlayIsStoppedByTheSecondPress) {
    log_in();
    enter("Sniper");
    for (const char* nick : {"Eve", "Fay"}) server.join(nick, "Sniper");
    ASSERT_TRUE(wait_until([] { return Net->players.size() == 3; }));
    start_round();
    main->screens->show_room();
    main->screens->show_room();
    ASSERT_TRUE(wait_until([this] { return main->shell->shows("lobby"); }));
    sent();
    dynamic_cast<Button&>(*main->shell->panel()->find("start")).press();
    frame();
    EXPECT_TRUE(says("2 other players are still playing."));
    EXPECT_FALSE(sends("endgame"));
    click_text("STOP GAME");
    EXPECT_TRUE(sends("endgame"));
}

// Fault: the letters were lost, and the Enter behind them started the game.
// Fault: during a round the switch changed, but looked as before.
TEST_F(LobbyPageTest, PagesHearOfAutoReadyDuringARound) {
    log_in();
    start_round();
    main->screens->show_room();
    advance_ms(1500);
    int told = 0;
    main->shell->changed.connect(&ear, [&told] { ++told; });
    main->people->auto_ready->set_auto_ready(true);
    frame();
    EXPECT_GT(told, 0);
}

TEST_F(LobbyPageTest, WhatIsTypedGoesToTheChat) {
    log_in();
    ASSERT_EQ(focused(), "ready");
    press(Key('h'));
    type("ello");
    press(Key::enter);
    frame();
    EXPECT_TRUE(wait_for("hello"));
    EXPECT_FALSE(Net->ready_map[Net->our_slot] || Game->in_game);
    EXPECT_TRUE(scene.typing());

    press(Key::escape);
    frame();
    for (const char letter : {'h', 'e', 'y'}) press(Key(letter));   // in one frame, before the system sends any text
    frame();
    EXPECT_EQ(field().text(), "hey");
}

TEST_F(LobbyPageTest, ScoresTakeThePlaceOfTheChatAndGiveItBack) {
    log_in();
    server.send("Ann", "winlist pBob;90 tReds;70 pAnn;5");
    ASSERT_TRUE(wait_until([] { return Net->winlist_rows.size() == 3; }));
    field().take_focus();
    type("half a li");
    press_button("winlist");
    EXPECT_TRUE(says("Reds  (team)") && says("90"));
    EXPECT_FALSE(field().shown());
    server.say("Zed", "anybody?");
    EXPECT_TRUE(wait_for("CHAT (1)"));
    press_button("winlist");
    EXPECT_TRUE(field().shown());
    EXPECT_EQ(field().text(), "half a li");

    press_button("winlist");
    server.rooms["Talk"].flags = "idle";
    for (const char* room : {"Talk", "Pure"}) {
        enter(room);
        EXPECT_TRUE(wait_until([this] { return field().shown(); })) << room;
    }
}

// Fault: where all lines fit, the button to the newest one stayed for ever.
TEST_F(LobbyPageTest, WhatWasSaidDuringARoundIsReadWhenOneIsBack) {
    log_in();
    main->screens->show_game();
    frame();
    server.say("Zed", "said meanwhile");
    ASSERT_TRUE(wait_until([this] { return main->chat->unread() == 1; }));
    main->screens->show_room();
    for (int i = 0; i < 3; ++i) frame();
    EXPECT_TRUE(says("said meanwhile"));
    EXPECT_EQ(main->chat->unread(), 0);
}

TEST_F(LobbyPageTest, OtherPagesTellWhatIsSaidInTheRoom) {
    log_in();
    server.say("Zed", "seen already");
    ASSERT_TRUE(wait_for("seen already"));
    main->shell->go("solo");
    frame();
    EXPECT_FALSE(says("seen already"));
    server.say("Zed", "anybody?");
    ASSERT_TRUE(wait_for("anybody?"));
    advance_ms(1000);
    click_text("anybody?");
    frame();
    EXPECT_TRUE(field().shown()) << "a press leads there";
}

TEST_F(LobbyPageTest, RulesUnfoldAndStayUnfolded) {
    log_in();
    EXPECT_TRUE(says("RULES IN PLAY"));
    EXPECT_FALSE(says("Counts toward rating"));
    press_button("rules");
    EXPECT_TRUE(says("Counts toward rating"));
    main->shell->go("rooms");
    frame();
    main->shell->go("lobby");
    frame();
    EXPECT_TRUE(says("Counts toward rating"));
}

// Fault: with one column, private talk opened behind the room's.
TEST_F(LobbyPageTest, PrivateTalkComesIntoSightOnAPhone) {
    close();
    set_phone(true);
    resize({206, 447});
    open_shell();
    log_in();
    ASSERT_FALSE(field().shown());
    ASSERT_TRUE(wait_until([this] { return named("write 1"); }));
    tap(*named("write 1"));
    frame();
    EXPECT_FALSE(main->pm_convos->shown().empty());
    EXPECT_TRUE(field().shown());
}

// Faults: with one column a press on the notice showed the seats, and with private talk on the page it did nothing.
TEST_F(LobbyPageTest, TheNoticeOfALineLeadsToItOnAPhone) {
    close();
    set_phone(true);
    resize({206, 447});
    open_shell();
    log_in();
    const auto leads_there = [this](const std::string& line) {
        server.say("Zed", line);
        ASSERT_TRUE(wait_for(line));
        advance_ms(1000);
        tap(*find_text(line));
        frame();
        EXPECT_TRUE(field().shown() && main->pm_convos->shown().empty()) << line;
    };
    leads_there("from the seats");
    tap(*named("tab room"));
    main->shell->go("solo");
    frame();
    leads_there("from another page");
    main->pm_convos->open("Bob");
    frame();
    leads_there("from private talk");
}

// Fault: while the others played, the press on a friend's MESSAGE did nothing.
TEST_F(LobbyPageTest, PrivateTalkOpensFromAnyPageDuringARound) {
    log_in();
    start_round();
    main->screens->show_room();
    main->shell->go("friends");
    frame();
    main->pm_convos->open("Zed");
    frame();
    EXPECT_TRUE(field().shown());
}

// Fault: a line's notice came over a button just as the player tapped it, and the tap led him to the chat.
TEST_F(LobbyPageTest, ATapReachesWhatANoticeHasJustCovered) {
    close();
    set_phone(true);
    resize({206, 447});
    open_shell();
    log_in();
    main->shell->go("settings");
    advance_ms(100);
    server.say("Zed", "from the room");
    ASSERT_TRUE(wait_for("from the room"));
    const Rect notice = find_text("from the room")->rect_in(scene.root());
    Vec2 place;
    bool pressed = false;
    main->walk([&](Control& c) {   // the last button under the notice; which one it is depends on the font
        auto* const button = dynamic_cast<Button*>(&c);
        const Rect both = button && button->shown() ? common(notice, c.rect_in(scene.root())) : Rect();
        if (both.w > 0 && both.h > 0) {
            place = both.center();
            button->pressed.connect(button, [&pressed] { pressed = true; });
        }
        return c.visible();
    });
    const auto touch = [&] {
        for (const Event::Kind kind : {Event::press, Event::release})
            send({.kind = kind, .finger = 1, .at = place}), frame();
        frame();
    };
    touch();
    EXPECT_TRUE(pressed || main->shell->at().starts_with("settings/")) << main->shell->at();

    // Fault: a tap on a notice that went at that moment opened what lay beneath.
    main->shell->go("settings");
    server.say("Zed", "anybody?");
    ASSERT_TRUE(wait_for("anybody?"));
    place = find_text("anybody?")->rect_in(scene.root()).center();
    advance_ms(4600);
    touch();
    EXPECT_EQ(main->shell->at(), "lobby");
}

TEST_F(LobbyPageTest, ATurnedPhoneKeepsWhatIsWrittenWithItsCaret) {
    close();
    set_phone(true);
    resize({206, 447});
    open_shell();
    log_in();
    tap(*named("tab chat"));
    field().take_focus();
    type("half a line");
    frame();
    field().set_caret(4);
    resize({447, 206});
    for (int i = 0; i < 4; ++i) frame();
    EXPECT_EQ(field().text(), "half a line");
    EXPECT_EQ(scene.focus(), &field());
    EXPECT_EQ(field().caret(), 4);
    for (const bool upright : {true, false}) {
        resize(upright ? Vec2{206, 447} : Vec2{447, 206});
        for (int i = 0; i < 4; ++i) frame();
        EXPECT_EQ(find_text("😊")->rect_in(field()).y > 10, upright)
            << "only then its tools have a line for themselves";
    }
}

// Fault: the rows of a phone's menu opened their lists at a button that had gone with the page.
TEST_F(LobbyPageTest, APhonesMenuOutlivesItsPage) {
    close();
    set_phone(true);
    resize({206, 447});
    open_shell();
    server.rooms["cpu"] = {.versus = true, .lines = {"vslobby 2"}};
    log_in();
    Net->join_channel("cpu");
    ASSERT_TRUE(wait_until([] { return Net->current_channel == "cpu" && Net->vs_lobby_kind == 2; }));
    frame();
    while (main->popups->back()) frame();   // closes what greets a new fighter
    dynamic_cast<Button&>(*named("ready")->parent()->find("more")).press();
    ASSERT_TRUE(wait_for("CPU: "));
    Control* const level = find_text("CPU: ");
    main->shell->go("home");
    frame();
    tap(*level);
    EXPECT_FALSE(main->popups->any_open());
    EXPECT_TRUE(main->shell->shows("home"));
}

// Fault: on phones that lie flat, notices lay on READY, and on CANCEL while one waits for an opponent.
TEST_F(LobbyPageTest, NoNoticeCoversWhatAPhonesPlayerMayPressNext) {
    set_phone(true);
    Settings->ui_size_touch = 140;
    resize({844, 390});
    log_in();
    main->toasts->achievement("★", "First win");
    const auto keeps_clear_of = [this](const Control* button) {
        advance_ms(400);
        const Control* const toast = find_text("First win");
        return button && toast && !toast->parent()->rect_in(scene.root()).meets(button->rect_in(scene.root()));
    };
    EXPECT_TRUE(keeps_clear_of(named("ready")));
    server.send("Ann", "vswait 1");
    ASSERT_TRUE(wait_for("Waiting for opponent"));
    EXPECT_TRUE(keeps_clear_of(find_text("HIDE")->parent())) << "the row with CANCEL";
}

TEST_F(LobbyPageTest, ALostLineComesBackToTheSamePage) {
    log_in();
    Net->join_channel("Cookies");
    ASSERT_TRUE(wait_until([] { return Net->current_channel == "Cookies"; }));
    for (const char* page : {"settings/audio", "lobby"}) {
        main->shell->go(page);
        frame();
        server.drop("Ann");
        ASSERT_TRUE(wait_until([this] { return main->reconnect->active(); }));
        advance_ms(1100);
        ASSERT_TRUE(wait_until([this] { return !main->reconnect->active() && Net->current_channel == "Cookies"; }));
        frame();
        EXPECT_EQ(main->shell->at(), page);
        EXPECT_TRUE(main->shell->panel()->find("ready") == scene.focus() || page != std::string("lobby"))
            << "Enter does what the page is for";
    }
    server.join("Eve", "Cookies");   // with one player alone the round would end
    server.act("Dee", "startgame 1");
    ASSERT_TRUE(wait_until([] { return Game->playing; }));
    server.drop("Ann");   // in the middle of the round
    ASSERT_TRUE(wait_until([this] { return main->reconnect->active(); }));
    advance_ms(1100);
    EXPECT_TRUE(wait_until([this] { return on_game_screen() && Net->current_channel == "Cookies"; }))
        << "the others still play";
    server.act("Dee", "playerlost $");
    EXPECT_TRUE(wait_until([this] { return main->shell->shows("lobby"); }));
}

// Fault: the focus was on the menu's button, and Enter folded the menu.
TEST_F(LobbyPageTest, AfterARoundThatALostLineEndedEnterStartsTheNext) {
    NetServer host;
    ASSERT_TRUE(host.start(0, "127.0.0.1"));
    main->connection->connect("127.0.0.1", host.port(), Protocol::MODE_ZELVARIN);
    ASSERT_TRUE(wait_until([] { return Net->our_slot > 0; }));
    start_round();
    Net->disconnect_from_server("Socket error");
    advance_ms(1100);
    ASSERT_TRUE(wait_until([this] { return !main->reconnect->active() && main->shell->shows("lobby"); }));
    advance_ms(300);
    EXPECT_EQ(focused(), "ready");
}

TEST_F(LobbyPageTest, AServerWithoutRoomsHasOneAllTheSame) {
    server.join("Zoe", "");
    main->connection->connect("127.0.0.1", server.tetrinet_port(), Protocol::MODE_TETRINET);
    ASSERT_TRUE(wait_until([] { return Net->our_slot > 0 && !Net->players.empty(); }));
    frame();
    frame();
    EXPECT_TRUE(main->shell->shows("lobby") && field().shown());
    EXPECT_FALSE(says("You are not in a room"));
    EXPECT_FALSE(block().empty());
    for (const auto& [seat, player] : Net->players)
        if (player.nick == "Zoe") dynamic_cast<Button&>(*main->shell->panel()->find(fmt("seat %d", seat))).press();
    EXPECT_EQ(main->shell->at(), "who/Zoe") << "a page for everybody, though there are no private messages";
}

TEST_F(LobbyPageTest, SeatsShowTheTitlesThatTheirPlayersHaveEarned) {
    log_in();
    for (const char* line : {"vsmode 1", "vschar 1 jolt"}) server.send("Ann", line);
    EXPECT_TRUE(wait_for("JOLT"));
    server.send("Ann", "vstitle 1 3");
    EXPECT_TRUE(wait_for("JOLT MAIN"));
}
