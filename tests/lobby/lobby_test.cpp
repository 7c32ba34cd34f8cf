// The room around its chat, in the whole game on a scripted server: players, standings, private conversations,
// commands.
#include "base/clock.h"
#include "core/i18n.h"
#include "core/maker.h"
#include "net/net_server.h"
#include "support/online_fixture.h"
#include "support/web_server.h"
#include "ui/lobby/chat_avatar.h"
#include "ui/lobby/chat_rows.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/composer.h"
#include "ui/lobby/friends.h"
#include "ui/lobby/pm_convos.h"
#include "ui/lobby/reactions.h"

namespace {
struct LobbyTest : OnlineTest {
    LobbyTest() {
        resize({1280, 860});
        server.join("Bob", "lobby", "Reds");
    }
    TextField& field() { return *main->chat_composer->field(); }
    void write(const std::string& text) {   // as a player does
        field().take_focus();
        frame();
        type(text);
        frame();
        press(Key::enter);
        frame();
    }
    std::vector<ChatBlock*> private_lines() {
        for (ChatRows* rows : pages())
            if (rows->shown()) return rows->blocks();
        return {};
    }
    std::vector<ChatRows*> pages() {
        std::vector<ChatRows*> all;
        scene.root().walk([&all](Control& c) {
            if (auto* rows = dynamic_cast<ChatRows*>(&c)) all.push_back(rows);
            return true;
        });
        return all;
    }
    static int count(std::string_view words) {   // how often the words stand on the screen
        int found = 0;
        scene.root().walk([&](Control& c) {
            const auto* rich = dynamic_cast<RichText*>(&c);
            found += c.visible() && rich && rich->text().find(words) != std::string::npos;
            return c.visible();
        });
        return found;
    }
    Button* seat(int number) { return dynamic_cast<Button*>(scene.root().find(fmt("seat %d", number))); }
};
}

TEST_F(LobbyTest, ShowsWhoIsThereAndWhatTheyDo) {
    log_in();
    ASSERT_TRUE(wait_for("Reds"));
    ASSERT_TRUE(seat(1) && seat(2));
    EXPECT_TRUE(says("Ann (you)"));
    EXPECT_FALSE(says("Bob has joined")) << "he was there before";
    advance_ms(500);
    server.join("[b]Kim");
    ASSERT_TRUE(wait_for("[b]Kim has joined the game")) << "names bring no markup";
    ASSERT_TRUE(seat(3));
    server.say("Bob", "/away tea");
    EXPECT_TRUE(wait_for("💤"));
    main->friends->set("Bob", true);
    EXPECT_TRUE(wait_for("★"));
    server.act("Bob", "typing");
    ASSERT_TRUE(wait_for("Bob is typing"));
    advance_ms(4600);
    EXPECT_FALSE(says("is typing"));
    server.say("Bob", "/topic cup tonight");
    EXPECT_TRUE(wait_for("#lobby  cup tonight"));
    server.drop("Bob");
    ASSERT_TRUE(wait_for("Bob has left the game"));
    frame();
    EXPECT_FALSE(seat(1)) << "the row goes with him";
    server.join("Eve");
    ASSERT_TRUE(wait_until([this] { return seat(1); }));
    EXPECT_FALSE(says("💤")) << "Bob was away, not who takes his seat";
}

TEST_F(LobbyTest, PrivateTalkReachesOnlyItsPartner) {
    log_in();
    server.say("Bob", "/msg Ann psst");
    ASSERT_TRUE(wait_until([this] { return main->pm_convos->unread("bob") == 1; }));
    EXPECT_EQ(count("psst"), 1) << "as a notice; the room doesn't show it";
    main->pm_convos->open("Bob");
    frame();
    EXPECT_EQ(main->pm_convos->unread(), 0);
    ASSERT_EQ(private_lines().size(), 1u);

    write("/me nods");
    EXPECT_TRUE(sends("privact Bob Ann nods"));
    write("the password");
    EXPECT_TRUE(sends("privmsg Bob Ann the password"));
    write("/identify secret");   // Fault: the password went to the player whose conversation was open
    EXPECT_TRUE(sends("pline 2 /identify secret"));
    EXPECT_FALSE(says("secret"));

    server.say("Bob", "in the room");
    frame();
    ASSERT_TRUE(wait_until([this] { return main->chat->unread() > 0; }));
    EXPECT_EQ(private_lines().size(), 2u) << "an action is no such line, and the room's lines stay there";
    press(Key::escape);   // out of the field, then back to the room
    frame();
    press(Key::escape);
    frame();
    EXPECT_TRUE(main->pm_convos->shown().empty());
}

// A player's host has one room: whoever leaves it gets no message any more.
TEST_F(LobbyTest, AMessageToNobodyIsNotLostInSilence) {
    NetServer host;
    ASSERT_TRUE(host.start(0));
    main->connection->connect("127.0.0.1", host.port(), Protocol::MODE_ZELVARIN);
    ASSERT_TRUE(wait_until([this] { return in_room() && Net->our_slot > 0; }));
    NetClient eve;
    eve.connect_to_server("127.0.0.1", host.port(), "Eve", "", Protocol::MODE_ZELVARIN);
    ASSERT_TRUE(wait_until([] { return slot_of_nick("Eve") > 0; }));
    main->pm_convos->open("Eve");
    eve.disconnect_from_server();
    ASSERT_TRUE(wait_until([] { return slot_of_nick("Eve") < 0; }));
    write("still there?");
    EXPECT_TRUE(says("Eve has left — they won't receive this."));
}

TEST_F(LobbyTest, APartnerWhoHasWrittenIsNoLongerTyping) {
    log_in();
    main->pm_convos->open("Bob");
    frame();
    for (const char* text : {"one", "two"}) {
        server.act("Bob", "privmsg Ann Bob " + Protocol::tag(Protocol::TYPING_PREFIX));
        ASSERT_TRUE(wait_for("Bob is typing"));
        server.say("Bob", fmt("/msg Ann %s", text));
        ASSERT_TRUE(wait_for(text));
        frame();
        EXPECT_FALSE(says("is typing")) << text;
    }
}

// Fault: the press led to the result of the last round, and the message counted as read.
TEST_F(LobbyTest, AMessageStaysUnreadUntilItIsSeen) {
    log_in();
    start_round();
    server.say("Bob", "/msg Ann psst");
    ASSERT_TRUE(wait_until([this] { return main->pm_convos->unread("bob") == 1; }));
    advance_ms(1000);
    click_text("psst");
    EXPECT_TRUE(says("Opens when you're back in the room."));
    EXPECT_EQ(main->pm_convos->unread("bob"), 1) << "the round goes on, and nothing covers it";
    main->screens->show_lobby();
    frame();
    EXPECT_EQ(main->pm_convos->unread("bob"), 0);
}

// Fault: what was meant for the server or for somebody else went to the partner on the screen, word for word.
TEST_F(LobbyTest, CommandsNeverReachThePartner) {
    server.join("Kim");
    log_in();
    main->pm_convos->open("Bob");
    frame();
    write("/away lunch");
    write("/msg Kim Bob must not know");
    ASSERT_TRUE(wait_until([this] { return main->pm_convos->shown() == "kim"; }))
        << "the server tells that it went out";
    frame();
    EXPECT_EQ(count("Bob must not know"), 1) << "the room doesn't show it";
    const std::string all = sent();
    EXPECT_NE(all.find("pline 3 /away lunch"), all.npos) << all;
    EXPECT_EQ(all.find("privmsg"), all.npos) << all;
}

// Faults: what came while another page was open counted nowhere, and closing a conversation left a page without a way
// back.
TEST_F(LobbyTest, PagesCountWhatTheyHide) {
    Settings->partyline_style = Lobby::tabs_below;
    main->screens->rebuild();
    frame();
    log_in();
    frame();
    main->lobby->show(Lobby::players);
    frame();
    server.say("Bob", "anybody?");
    EXPECT_TRUE(wait_for("Chat (1)"));
    main->pm_convos->open("Bob");
    frame();
    frame();
    main->lobby->show(Lobby::players);
    frame();
    server.say("Bob", "/msg Ann psst");
    EXPECT_TRUE(wait_for("PMs (1)"));
    main->lobby->show(Lobby::private_chats);
    frame();
    frame();
    EXPECT_EQ(main->pm_convos->unread(), 0);
    Settings->partyline_style = Lobby::grouped;   // as on a turned phone
    main->screens->rebuild();
    frame();
    frame();
    main->pm_convos->close("bob");
    frame();
    EXPECT_TRUE(says("anybody?"));
}

// Faults: after a phone was turned, its tabs kept the size of their words, and the chat showed in place of the open page.
TEST_F(LobbyTest, ATurnedPhoneKeepsTheOpenPage) {
    set_phone(true);
    resize({390, 844});
    Settings->partyline_style = Lobby::tabs_below;
    main->screens->rebuild();
    frame();
    log_in();
    frame();
    const auto turn = [this] {
        bool rebuilt = false;
        main->screens->rebuilt.connect(&ear, [&rebuilt] { rebuilt = true; });
        resize({scene.size().y, scene.size().x});
        advance_ms(100);
        main->screens->rebuilt.disconnect(&ear);
        return rebuilt;
    };
    main->lobby->show(Lobby::players);
    EXPECT_TRUE(turn());
    EXPECT_EQ(main->lobby->page(), Lobby::players);
    main->pm_convos->open("Bob");
    frame();
    for (const int style : {Lobby::grouped, Lobby::tabs_below}) {   // the first has tabs on upright phones alone
        Settings->partyline_style = style;
        EXPECT_TRUE(turn());
        EXPECT_EQ(main->pm_convos->shown(), "bob");
        EXPECT_EQ(main->lobby->page(), Lobby::private_chats);
    }
}

TEST_F(LobbyTest, NoticesLeaveWithWhatTheyTellOf) {
    log_in();
    start_round();
    server.act("Bob", "gmsg $ look out");
    ASSERT_TRUE(wait_for("look out"));
    main->screens->show_room();
    frame();
    EXPECT_FALSE(says("look out"));
    server.say("Bob", "/msg Ann psst");
    ASSERT_TRUE(wait_for("psst"));
    main->connection->leave();
    ASSERT_TRUE(wait_until([this] { return at_front(); }));
    EXPECT_FALSE(says("psst"));
}

TEST_F(LobbyTest, PrivateReactionsFindTheirLine) {
    server.join("a:b");   // Fault: the key was split at the colons of the nick
    log_in();
    for (int i = 0; i < 2; ++i) server.say("a:b", "/msg Ann same");
    ASSERT_TRUE(wait_until([this] { return main->pm_convos->unread() == 2; }));
    main->pm_convos->open("a:b");
    frame();
    const auto lines = private_lines();
    ASSERT_EQ(lines.size(), 2u);
    lines[1]->bar->chosen.emit(1);
    const std::string marker = Protocol::tag(Protocol::PRIVATE_REACT_PREFIX) + fmt("1101%sa:b", [] {
        const int hash = Protocol::msg_hash("same");
        std::string hex;
        for (int shift = 12; shift >= 0; shift -= 4) hex += "0123456789abcdef"[hash >> shift & 15];
        return hex;
    }());
    EXPECT_TRUE(sends("privmsg a:b Ann " + marker));
    EXPECT_TRUE(lines[1]->bar->visible());
    EXPECT_FALSE(lines[0]->bar->visible());
    server.act("a:b", "privmsg Ann a:b " + marker);   // he reacts to the same line in the same way
    ASSERT_TRUE(wait_for(reaction_emoji(1) + " 2"));
    EXPECT_FALSE(lines[0]->bar->visible());
}

// Fault: a conversation opened at its oldest line, and lines that had come meanwhile counted as new.
TEST_F(LobbyTest, AConversationOpensAtItsEnd) {
    log_in();
    for (int i = 0; i < 60; ++i) server.say("Bob", fmt("/msg Ann line %d", i));
    ASSERT_TRUE(wait_until([this] { return main->pm_convos->unread() == 60; }));
    main->pm_convos->open("Bob");
    advance_ms(500);
    const ScrollArea& area = *private_lines().back()->above<ScrollArea>();
    ASSERT_GT(area.furthest().y, 200);
    EXPECT_LT(area.furthest().y - area.offset().y, 1);
}

// Fault: a server could open conversations with thousands of made-up players, and their tabs let the game crawl.
TEST_F(LobbyTest, TheNewestConversationsStay) {
    log_in();
    server.say("Bob", "/msg Ann keep this");
    ASSERT_TRUE(wait_until([this] { return main->pm_convos->unread() == 1; }));
    main->pm_convos->open("Bob");
    for (int i = 0; i < 60; ++i) server.send("Ann", fmt("privmsg Ann n%d hi", i));
    ASSERT_TRUE(wait_until([this] { return main->pm_convos->unread("n59") == 1; }));
    EXPECT_EQ(main->pm_convos->unread(), 49);
    EXPECT_EQ(private_lines().size(), 1u) << "the one on the screen is never closed";
}

TEST_F(LobbyTest, ConversationsOutliveANewTheme) {
    log_in();
    server.say("Bob", "/msg Ann keep this");
    ASSERT_TRUE(wait_until([this] { return main->pm_convos->unread() == 1; }));
    main->pm_convos->open("Bob");
    main->screens->rebuild();
    frame();
    frame();
    EXPECT_EQ(private_lines().size(), 1u);
    EXPECT_EQ(main->pm_convos->shown(), "bob");
}

// Fault: after a lost connection the room's chat showed, and the next Enter sent everybody what was meant for Bob.
TEST_F(LobbyTest, AHalfWrittenLineStaysWithItsReader) {
    server.rooms["tea"] = {};
    log_in();
    enter("tea");
    main->pm_convos->open("Bob");
    frame();
    frame();
    type("between us");
    server.drop("Ann");
    ASSERT_TRUE(wait_until([] { return !Net->is_connected_to_server(); }));
    advance_ms(1100);
    ASSERT_TRUE(wait_until([] { return Net->current_channel == "tea"; }));
    advance_ms(100);
    EXPECT_EQ(main->pm_convos->shown() + ": " + field().text(), "bob: between us");
    main->lobby->show_room_chat();
    EXPECT_EQ(field().text(), "");
    write("hello all");
    main->pm_convos->open("Bob");
    EXPECT_EQ(field().text(), "between us");
}

// Fault: half a line for one Eve stood in the field for the Eve of another server, and an answer in the room lost its
// quote as soon as a private line was sent.
TEST_F(LobbyTest, AHalfWrittenLineGoesWithItsConversation) {
    server.join("Eve");
    log_in();
    server.say("Bob", "who's in?");
    ASSERT_TRUE(wait_for("who's in?"));
    main->chat->reply_to("Bob", "who's in?");
    type("me");
    frame();
    main->pm_convos->open("Eve");
    frame();
    write("busy");
    type("between us");
    frame();
    main->pm_convos->open("Bob");
    EXPECT_EQ(field().text(), "");
    main->pm_convos->close("eve");
    main->pm_convos->open("Eve");
    EXPECT_EQ(field().text(), "");
    type("for Eve alone");
    frame();
    main->lobby->show_room_chat();
    EXPECT_EQ(field().text(), "@Bob me");
    sent();
    write("");
    EXPECT_TRUE(sends(Protocol::quote_tag("Bob", "who's in?") + "\npline 3 @Bob me\n"));

    main->connection->leave();
    log_in();
    main->pm_convos->open("Eve");
    EXPECT_EQ(field().text(), "");
}

TEST_F(LobbyTest, AnswersItsOwnCommands) {
    log_in();
    const struct {
        const char *typed, *answer;
    } cases[] = {{"/muted", "You haven't muted anyone."}, {"/MUTE", "Usage: /mute <nick>"},
        {"/unmute ann", "You can't mute yourself."}, {"/unmute Bob", "Bob isn't muted."},
        {"/mute Bob and more", "Muted Bob"}, {"/mute bob", "bob is already muted."}, {"/muted", "Muted: Bob"},
        {"/friends", "No friends yet."}, {"/friend Kim", "Added Kim to friends"}, {"/friend", "Usage: /friend"},
        {"/friends", "Friends: 0 online of 1"}, {"/session", "No games finished this session yet."},
        {"/rooms", "you are here"}, {"/lobby", "already in the main lobby"}};
    for (const auto& c : cases) {
        write(c.typed);
        EXPECT_TRUE(wait_until([&] { return says(c.answer); }, 200)) << c.typed;
    }
    EXPECT_EQ(sent().find("/mute"), std::string::npos) << "the server hears nothing of it";
    write("/clear");
    EXPECT_FALSE(says("Usage: /friend"));
    write("/help");
    EXPECT_TRUE(sends("pline 2 /help"));
}

// Fault: "/mute Jörg" muted nobody, a friend added so was never online, and "/msg" and "@Jörg" went to "Joerg".
TEST_F(LobbyTest, FindsAPlayerWhomTheServerWritesOtherwise) {
    server.join("Jorg");
    log_in();
    write("Grüße, @Jörg, grüß dich!");
    EXPECT_TRUE(sends("Gruesse, @Jorg, gruess dich!"));
    write("/friend Jörg");
    write("/friends");
    EXPECT_TRUE(main->friends->has("Jorg") && says("Friends: 1 online of 1"));
    write("/mute Jörg");
    server.act("Jorg", "pline $ psst");
    server.act("Bob", "pline $ hello all");
    EXPECT_TRUE(wait_until([this] { return says("hello all"); }));
    EXPECT_FALSE(says("psst"));
    for (const char* verb : {"/msg", "/w"}) {
        write(fmt("%s Jörg well met", verb));
        EXPECT_TRUE(sends(fmt("%s Jorg well met", verb)));
    }
    EXPECT_FALSE(says("/w")) << "what is for one stands in no room's chat";
}

TEST_F(LobbyTest, SentLinesComeBackButNoPasswords) {
    log_in();
    for (const char* line : {"one", "two", "two", "/register secret"}) write(line);
    field().take_focus();
    frame();
    type("draft");
    frame();
    const auto recall = [this](Key key) {
        press(key);
        frame();
        return field().text();
    };
    EXPECT_EQ(recall(Key::up), "two");
    EXPECT_EQ(recall(Key::up), "one");
    EXPECT_EQ(recall(Key::up), "one");
    recall(Key::down);
    EXPECT_EQ(recall(Key::down), "draft");
    recall(Key::up);
    type("!");
    frame();
    EXPECT_EQ(recall(Key::up), "two") << "what is typed now is a new draft";
    EXPECT_EQ(recall(Key::down), "two!");
}

TEST_F(LobbyTest, CompletionKeysWorkInTheField) {
    log_in();
    field().take_focus();
    frame();
    type("hi @b");
    frame();
    ASSERT_TRUE(says("@Bob"));
    press(Key::enter);
    frame();
    EXPECT_EQ(field().text(), "hi @Bob ");
    EXPECT_EQ(sent().find(" hi"), std::string::npos) << "only the name was taken";
    press(Key::enter);
    EXPECT_TRUE(sends("pline 2 hi @Bob"));
}

// The window opens once for each text; asked for, the message shows in any mode.
TEST_F(LobbyTest, MessageOfTheDayShowsOnce) {
    server.motd = {"\x05Welcome", "", ""};
    log_in();
    ASSERT_TRUE(wait_until([this] { return main->popups->any_open(); }));
    EXPECT_TRUE(says("Welcome"));
    main->popups->back();
    frame();
    server.motd = {"\x08Welcome"};   // other colours are no news
    server.say("Ann", "/motd");
    advance_ms(700);
    EXPECT_FALSE(main->popups->any_open());
    Settings->motd_mode = "off";
    write("/motd");
    EXPECT_TRUE(wait_until([this] { return main->popups->any_open(); }, 500));
}

// Fault: the lobby was built anew as it showed on a phone that had been turned, and took the message away unread.
TEST_F(LobbyTest, MessageOfTheDayStaysOnATurnedPhone) {
    set_phone(true);
    resize({390, 844});
    frame();
    main->screens->rebuild();
    frame();
    resize({844, 390});
    server.motd = {"Welcome"};
    log_in();
    advance_ms(500);
    EXPECT_TRUE(says("Welcome"));
    main->popups->back();
    advance_ms(500);
    EXPECT_TRUE(main->lobby->fits_window());
}

// Fault: each message that had waited for a dialog opened a window of its own, after the last one was closed.
TEST_F(LobbyTest, OfMessagesOfTheDayThatWaitTheLastOneShows) {
    log_in();
    while (main->popups->back()) frame();
    main->popups->make_dialog("Busy", Color());
    for (const char* text : {"one", "two", "three"}) Net->motd_block.emit({text});
    main->popups->back();
    advance_ms(700);
    EXPECT_TRUE(says("three"));
    main->popups->back();
    advance_ms(700);
    EXPECT_FALSE(main->popups->any_open());
}

TEST_F(LobbyTest, EveryLayoutHasItAll) {
    log_in();
    for (int layout = 0; layout <= 4; ++layout) {
        Settings->partyline_style = layout;
        main->screens->rebuild();
        frame();
        frame();
        EXPECT_TRUE(says("DISCONNECT") && main->chat_composer->field()->shown()) << layout;
        if (layout >= 2) {
            main->lobby->show(Lobby::players);
            frame();
            EXPECT_FALSE(main->chat_composer->field()->shown()) << layout;
            main->lobby->show(Lobby::private_chats);
            frame();
            EXPECT_TRUE(says("No private messages yet.")) << layout;
            main->lobby->show(Lobby::room_chat);
        }
        EXPECT_TRUE(seat(1)) << layout;
    }
}

TEST_F(LobbyTest, ButtonsOfANarrowPanelBreakNoWord) {
    log_in();
    for (const auto& [language, leave] :
        {std::pair{"en", "DISCONNECT"}, {"fr", "DÉCONNEXION"}, {"ru", "ОТКЛЮЧИТЬСЯ"}}) {
        I18n->set_language(language);
        main->screens->show_lobby(true);   // without a list of rooms its people get the least width
        main->screens->rebuild();
        frame();
        frame();
        const Control* const button = find_text(leave);
        ASSERT_TRUE(button) << leave;
        EXPECT_LT(button->size().y, 36) << leave << " takes two lines";
    }
}

// Fault: with a rank and a message of the day, the chat was wider than its place, and the button that sends lay outside.
TEST_F(LobbyTest, TheChatFitsBesideARailOfTabsOnUprightPhones) {
    set_phone(true);
    resize({390, 844});
    Settings->partyline_style = Lobby::icon_tabs;
    Settings->friend_nicks = {"Bob"};
    main->screens->rebuild();
    frame();
    server.motd = {"Hello"};
    server.add_profile("Ann", 1684);
    log_in();
    ASSERT_TRUE(wait_for("MOTD"));
    main->popups->close_all();
    advance_ms(500);
    EXPECT_LT(field().parent()->rect_in(scene.root()).right(), scene.size().x);
}

// Ann at the screen, Eve at the other end of the line; on a native server, then on the game's own host.
TEST_F(LobbyTest, TwoClientsHearEverythingOnce) {
    NetServer host;
    ASSERT_TRUE(host.start(0));
    for (const int port : {server.port(), host.port()}) {
        SCOPED_TRACE(port == host.port() ? "own host" : "native server");
        std::vector<std::string> heard;
        NetClient eve;
        eve.pline.connect(&ear, [&](int seat, const std::string& text) {
            if (seat > 0 && text[0] != Protocol::ESCAPE) heard.push_back(text);
        });
        eve.plineact.connect(&ear, [&](int, const std::string& text) { heard.push_back("* " + text); });
        eve.privmsg.connect(&ear, [&](const std::string& nick, const std::string& text) {
            if (text[0] != Protocol::ESCAPE) heard.push_back(nick + ": " + text);
        });
        main->connection->connect("127.0.0.1", port, Protocol::MODE_ZELVARIN);
        ASSERT_TRUE(wait_until([this] { return in_room() && Net->server_table().our_slot > 0; }));
        advance_ms(500);
        eve.connect_to_server("127.0.0.1", port, "Eve", "", Protocol::MODE_ZELVARIN);
        ASSERT_TRUE(wait_for("Eve has joined"));
        // What was said there before stays on the screen
        const std::string ours = fmt("[x] by %d", port), theirs = fmt("for all by %d", port);
        for (const std::string& line : {ours, std::string("/me waves"), std::string("same"), std::string("same")})
            write(line);
        main->pm_convos->open("Eve");
        frame();
        write("just you");
        ASSERT_TRUE(wait_until([&] { return heard.size() >= 5; }, 500));
        eve.send_privmsg("Ann", "just me");
        eve.send_pline(theirs);
        ASSERT_TRUE(wait_for("just me"));
        EXPECT_EQ(private_lines().size(), 2u);
        main->pm_convos->show({});
        ASSERT_TRUE(wait_for(theirs));
        advance_ms(1000);   // for whatever comes late
        EXPECT_EQ(count(theirs), 1);
        EXPECT_EQ(count(ours), 1);
        EXPECT_EQ(heard, (std::vector<std::string>{ours, "* waves", "same", "same", "Ann: just you"}));
        main->connection->leave();
        ASSERT_TRUE(wait_until([this] { return at_front(); }));
    }
}

// The entrance of a player who comes after us is announced, but not again if he is back within ten minutes.
TEST_F(LobbyTest, ArrivalsAreAnnouncedOnce) {
    const auto show_looks = [this](const char* nick, int seat) {
        Flair flair;
        flair.entrance = 1;
        server.act(nick, fmt("pline %d %s", seat, Protocol::tag("") + Protocol::flair_chain(flair)));
        advance_ms(500);
    };
    log_in();
    show_looks("Bob", 1);
    EXPECT_EQ(count("Bob crashes in"), 0) << "who was there before is no news either";
    advance_ms(2600);
    const auto come = [&] {
        server.join("Kim");
        ASSERT_TRUE(wait_for("Kim has joined"));
        show_looks("Kim", 3);
    };
    come();
    EXPECT_EQ(count("Kim crashes in"), 1);
    server.drop("Kim");
    ASSERT_TRUE(wait_for("Kim has left"));
    come();
    EXPECT_EQ(count("Kim crashes in"), 1);
}

TEST_F(LobbyTest, ATapOnAPhoneWritesAndAHeldFingerShowsTheCard) {
    set_phone(true);
    main->screens->rebuild();
    frame();
    log_in();
    ASSERT_TRUE(wait_for("Reds"));
    click(*seat(1));
    frame();
    frame();
    EXPECT_EQ(main->pm_convos->shown(), "bob");
    EXPECT_FALSE(main->popups->any_open());
    main->pm_convos->show({});
    frame();
    const Vec2 at = seat(1)->rect_in(scene.root()).center();
    send({.kind = Event::press, .at = at, .button = 1});
    advance_ms(500);
    send({.kind = Event::release, .at = at, .button = 1});
    frame();
    frame();
    EXPECT_TRUE(main->popups->any_open());
    EXPECT_TRUE(main->pm_convos->shown().empty());
}

TEST_F(LobbyTest, TheFrontMenuCountsFriendsOfThePublicFeed) {
    WebServer site;
    site.answer("/servers/counts.php", {.body = R"({"ok": true, "servers": [
        {"host": "one.example", "port": 30777, "name": "One", "roster": [{"n": "\u0005Kim", "c": "pure", "w": 0}, {"n": "Zed", "c": ""}]},
        {"host": "two.example", "port": 30777, "roster": [{"n": "kim", "c": "duel", "w": 0}]}]})"});
    set_maker_values({{"site", site.url("")}});
    Settings->friend_nicks = {"Kim", "Lou"};
    for (int i = 0; i < 40 && !says("👥 1"); ++i) {
        advance_ms(5000);
        wait_until([] { return says("👥 1"); }, 20);
    }
    EXPECT_TRUE(says("👥 1")) << "each friend counts once";
    main->friends->open();
    frame();
    frame();
    EXPECT_TRUE(says("Friends — 1 online") && says("#pure") && says("Offline") && says("JOIN"));
    set_maker_values({});
}

TEST_F(LobbyTest, APadReachesConversationsAndTheWritingLine) {
    log_in();
    server.say("Bob", "/msg Ann psst");
    ASSERT_TRUE(wait_until([this] { return main->pm_convos->unread() == 1; }));
    field().drop_focus();
    Control* const tab = scene.root().find("chat with bob");
    ASSERT_TRUE(tab);
    tab->take_focus();
    press("ui_accept");
    frame();
    frame();
    EXPECT_EQ(main->pm_convos->shown(), "bob");
    ASSERT_TRUE(scene.focus());
    EXPECT_EQ(scene.focus()->name, "chat with bob") << "the new tab takes over";
    const auto in_row = [this] { return field().parent()->contains(scene.focus()); };
    for (int steps = 0; steps < 12 && scene.focus() != &field(); ++steps) {
        press(in_row() ? "ui_right" : "ui_down");
        frame();
    }
    EXPECT_EQ(scene.focus(), &field());
}
