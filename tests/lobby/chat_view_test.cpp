// The room's chat in the whole game, on a scripted server.
#include "support/online_fixture.h"
#include "ui/lobby/chat_pickers.h"
#include "ui/lobby/chat_rows.h"
#include "ui/lobby/chat_tools.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/composer.h"
#include "ui/lobby/line_intake.h"
#include "ui/lobby/pm_convos.h"

namespace {
struct ChatViewTest : OnlineTest {
    ChatViewTest() {
        resize({1280, 860});
        server.join("Bob");   // in seat 1, so we have the second
    }
    void come_in() {   // logs in and waits for the chat's history
        bool told = false;
        Net->hist_end.connect_once(&ear, [&told] { told = true; });
        log_in();
        ASSERT_TRUE(wait_until([&told] { return told; }));
        frame();
    }
    std::vector<ChatBlock*> blocks() { return main->chat->blocks(); }
    ChatScroll& scroll() { return part<ChatRows>()->scroll; }
    void hear(const std::string& text, const std::string& from = "Bob") {   // until it is on the screen
        server.say(from, text);
        ASSERT_TRUE(wait_until([&] { return !blocks().empty() && blocks().back()->raw == text; })) << text;
    }
    void fill() {
        for (int i = 0; i < 60; ++i) main->chat->post(1, fmt("line %d", i), false);
        advance_ms(500);
        ASSERT_GT(scroll().area().furthest().y, 200);
    }
    int dividers() {
        int count = 0;
        for (Control* row : scroll().rows().children())
            if (auto* words = dynamic_cast<RichText*>(row)) count += lower(words->text()) == "— new messages —";
        return count;
    }
    std::string chips(ChatBlock& block) {
        std::string all;
        for (Control* chip : block.bar->children()) all += dynamic_cast<Button*>(chip)->text() + " ";
        return all;
    }
};
}

TEST_F(ChatViewTest, FollowsAtTheEndAndStaysWhereThePlayerReads) {
    come_in();
    fill();
    const auto from_end = [this] { return scroll().area().furthest().y - scroll().area().offset().y; };
    EXPECT_LT(from_end(), 1);
    scroll().area().scroll({0, -5});
    main->chat->post(1, "still followed", false);
    frame();
    EXPECT_LT(from_end(), 1);
    EXPECT_EQ(main->chat->unread(), 0);

    scroll().area().scroll({0, -7});
    const float at = scroll().area().offset().y;
    for (const char* text : {"one", "two", "three"}) hear(text);
    EXPECT_EQ(scroll().area().offset().y, at);
    EXPECT_EQ(main->chat->unread(), 3);
    EXPECT_EQ(dividers(), 1);
    EXPECT_EQ(blocks()[blocks().size() - 3]->parent()->parent()->index(), scroll().rows().child_count() - 1)
        << "it parts the speaker's lines";

    click_text("new message");
    advance_ms(100);
    EXPECT_LT(from_end(), 1);
    EXPECT_EQ(main->chat->unread(), 0);
    EXPECT_EQ(dividers(), 1);
    advance_ms(5000);
    EXPECT_EQ(dividers(), 0);
}

TEST_F(ChatViewTest, WhatCameMeanwhileIsMarkedOnReturn) {
    come_in();
    EXPECT_EQ(dividers() + main->chat->unread(), 0) << "nothing is new to who has just arrived";
    fill();
    main->screens->show_game();
    frame();
    hear("where are you?");
    EXPECT_EQ(main->chat->unread(), 1);
    main->screens->show_lobby();
    advance_ms(100);
    EXPECT_EQ(dividers(), 1);
    main->screens->show_game();
    main->chat->replay();
    advance_ms(100);
    EXPECT_EQ(main->chat->unread(), 0) << "drawn anew off the screen";
}

// Fault: each lost connection left another "New messages" line in the chat, with nothing between them.
TEST_F(ChatViewTest, ALineMarksTheFirstWordsAfterALostConnection) {
    const auto come = [this] {
        main->connection->connect("127.0.0.1", server.tetrinet_port(), Protocol::MODE_TETRINET);   // keeps no history
        ASSERT_TRUE(wait_until([this] { return Net->our_slot > 0 && in_room(); }));
    };
    come();
    main->chat->post(1, "before", false);
    for (int i = 0; i < 3; ++i) {
        server.drop("Ann");
        ASSERT_TRUE(wait_until([] { return !Net->is_connected_to_server(); }));
        come();
        frame();
    }
    EXPECT_EQ(dividers(), 0);
    for (const char* text : {"one", "two"}) main->chat->post(1, text, false);
    EXPECT_EQ(dividers(), 1);
}

TEST_F(ChatViewTest, RowsAreBounded) {
    come_in();
    for (int i = 0; i < 320; ++i) main->chat->post(1 + i % 2 * 2, "x", false);
    EXPECT_EQ(scroll().rows().child_count(), 300);
    for (int i = 0; i < 320; ++i) main->chat->post(1, "x", false);
    EXPECT_EQ(blocks().size(), 300u) << "fault: all lines of one speaker are one row";

    const auto controls = [this] {
        int count = 0;
        scroll().rows().walk([&count](Control&) { return ++count > 0; });
        return count;
    };
    const int before = controls();
    for (int i = 0; i < 50; ++i) main->chat->post(1, "\x02", false);
    EXPECT_EQ(controls(), before) << "fault: gaps that lines without words leave never went";
    const auto seat_of = [this](int i) { return main->chat->lines->seat_of_watcher(fmt("Watcher%d", i)); };
    int lowest = 0;
    for (int i = 0; i < 3000; ++i) lowest = std::min(lowest, seat_of(i));
    EXPECT_GT(lowest, -1200) << "fault: all watchers who ever spoke were remembered";
    EXPECT_EQ(seat_of(2999), lowest) << "fault: when the list was full, who spoke again got another number";
}

TEST_F(ChatViewTest, ALongChatDrawnAnewKeepsItsOrderAndItsEnd) {
    come_in();
    for (int i = 0; i < 100; ++i) main->chat->post(i % 3 ? 1 : 3, fmt("line %d", i), false);
    frame();
    main->chat->replay();
    frame();
    const int at_first = scroll().rows().child_count();
    const auto from_end = [this] { return scroll().area().furthest().y - scroll().area().offset().y; };
    EXPECT_LT(from_end(), 1);
    advance_ms(300);
    EXPECT_GT(scroll().rows().child_count(), at_first) << "the older rows come in the next frames";
    EXPECT_LT(from_end(), 1);
    std::vector<std::string> lines, expected;
    for (const ChatBlock* block : blocks()) lines.push_back(block->raw);
    for (int i = 0; i < 100; ++i) expected.push_back(fmt("line %d", i));
    EXPECT_EQ(lines, expected);
    main->chat->post(3, "line 100", false);   // 99 was his, too
    EXPECT_EQ(blocks()[100]->parent(), blocks()[99]->parent()) << "the newest group is still open";
}

// Two players say the same: a reaction still finds the right line on every screen.
TEST_F(ChatViewTest, ReactionsFindTheirLine) {
    come_in();
    hear("[x] hi");
    server.say("Bob", "[x] hi");
    ASSERT_TRUE(wait_until([this] { return blocks().size() == 2; }));
    const int hash = Protocol::msg_hash("[x] hi");
    server.say("Bob", Protocol::react_tag({1, hash, 1, 3, true}));
    ASSERT_TRUE(wait_until([this] { return !chips(*blocks()[1]).empty(); }));
    EXPECT_EQ(chips(*blocks()[0]), "");
    EXPECT_EQ(chips(*blocks()[1]), "😂\uFE0F 1 ");

    main->chat->reactions.toggle(blocks()[1]->key, 3);
    EXPECT_EQ(chips(*blocks()[1]), "😂\uFE0F 2 ");
    EXPECT_TRUE(sends(Protocol::react_tag({1, hash, 1, 3, true})));
    main->chat->replay();
    frame();
    EXPECT_EQ(chips(*blocks()[1]), "😂\uFE0F 2 ") << "a new style costs nobody his reactions";
    main->chat->reactions.toggle(blocks()[1]->key, 3);
    EXPECT_EQ(chips(*blocks()[1]), "😂\uFE0F 1 ");
}

// Fault: each player counts equal lines from his own arrival, and reactions came under an older one.
TEST_F(ChatViewTest, ReactionsOfNewcomersFindTheirLine) {
    come_in();
    const auto say_gg = [this](size_t lines) {
        server.say("Bob", "gg");
        ASSERT_TRUE(wait_until([&] { return blocks().size() == lines; }));
    };
    say_gg(1);
    server.join("Kim");   // in seat 3
    ASSERT_TRUE(wait_until([] { return Net->players.contains(3); }));
    say_gg(2);
    const int hash = Protocol::msg_hash("gg");
    server.say("Kim", Protocol::react_tag({1, hash, 0, 3, true}));   // his first "gg" that she has heard
    ASSERT_TRUE(wait_until([this] { return !chips(*blocks()[1]).empty(); }));
    server.say("Bob", Protocol::react_tag({1, hash, 7, 3, true}));   // he has been there for longer than we
    ASSERT_TRUE(wait_until([this] { return chips(*blocks()[1]) == "😂\uFE0F 2 "; }));
    EXPECT_EQ(chips(*blocks()[0]), "");
}

// Fault: times were compared by the minute of the day, so midnight joined lines with hours between them.
TEST_F(ChatViewTest, LinesOfOneSpeakerStandTogetherWhileHeGoesOn) {
    come_in();
    const double start = 1'700'000'040;   // a full minute
    const struct {
        int slot;
        double after;
        bool joins;
    } cases[] = {{2, 0, false}, {2, 60, true}, {2, 120, true}, {2, 240, false}, {2, 240 + 86400, false},
        {3, 240 + 86400, false}};
    for (const auto& [slot, after, joins] : cases) {
        main->chat->add({.slot = slot, .nick = slot == 2 ? "Bob" : "Cy", .text = "x", .time = start + after});
        const auto all = blocks();
        EXPECT_EQ(all.size() > 1 && all.back()->parent() == all[all.size() - 2]->parent(), joins) << after;
    }
}

TEST_F(ChatViewTest, MutedPlayersAreNeitherShownNorKept) {
    come_in();
    main->chat->set_muted("\x0c"
                          "BOB",
        true);
    main->chat->set_muted("Server", true);
    server.say("Bob", "hidden");
    server.say("Bob", "/msg Ann whispered");
    main->chat->post(0, "from the server", false);
    server.join("Cy");
    hear("seen", "Cy");
    main->chat->set_muted("Bob", false);
    main->chat->replay();
    frame();
    EXPECT_FALSE(says("hidden"));
    EXPECT_TRUE(says("from the server"));
    EXPECT_EQ(main->pm_convos->unread(), 0);
}

TEST_F(ChatViewTest, WhatProgramsTellTheirServerIsNoLine) {
    come_in();
    server.send("Ann", "pline 1 " + Connection::build_tag());
    hear("hello");
    EXPECT_EQ(blocks().size(), 1u);
}

TEST_F(ChatViewTest, RepliesQuoteWhatTheyAnswer) {
    come_in();
    hear("who's in?");
    main->chat->reply_to(blocks().back()->nick, blocks().back()->raw);
    frame();
    ASSERT_TRUE(main->chat_composer->field());
    EXPECT_EQ(main->chat_composer->field()->text(), "@Bob ");
    sent();
    main->chat->submit("@Bob me :+1:");
    frame();
    EXPECT_TRUE(says("↱ Bob  who's in?"));
    EXPECT_TRUE(sends("pline 2 " + Protocol::quote_tag("Bob", "who's in?") + "\npline 2 @Bob me :+1:\n"));
    main->chat->submit("off we go");
    std::string all;
    ASSERT_TRUE(wait_until([&] { return (all += sent()).find("off we go") != all.npos; }));
    EXPECT_EQ(Protocol::find_quote_tag(all), "") << "the next line answers nobody";
    main->chat->reply_to("Bob", "who's in?");
    main->chat_composer->field()->select_all();
    main->chat_composer->field()->type("");
    main->chat->submit("something else");
    ASSERT_TRUE(wait_until([&] { return (all += sent()).find("something else") != all.npos; }));
    EXPECT_EQ(Protocol::find_quote_tag(all), "") << "nor does one after a deleted answer";

    server.say("Bob", Protocol::quote_tag("Ann", "@Bob me"));
    hear("fine");
    EXPECT_TRUE(says("↱ Ann  @Bob me"));
    hear("and now");
    EXPECT_EQ(blocks().back()->child_count(), 2) << "one line alone has the quote";
}

TEST_F(ChatViewTest, ToolsActOnTheNewestLine) {
    come_in();
    for (const char* text : {"one", "[2]", "three"}) hear(text);
    const Vec2 first = blocks()[0]->rect_in(scene.root()).center();
    send({.kind = Event::move, .at = first});
    frame();
    frame();
    const auto tools = part<ChatTools>();
    ASSERT_TRUE(tools && tools->at());
    EXPECT_EQ(tools->at(), blocks()[2]);
    const Control& row = tools->child(0);
    std::string copied;
    click(row.child(2));
    frame();
    read_clipboard({&ear, [&copied](const std::string& text) { copied = text; }});
    frame();
    EXPECT_EQ(copied, "one\n[2]\nthree");
    click(row.child(0));
    frame();
    ASSERT_TRUE(part<PickerPopup>());
    click(part<PickerPopup>()->card.child(0).child(1));
    frame();
    EXPECT_EQ(chips(*blocks()[2]), "👋\uFE0F 1 ");
    send({.kind = Event::move, .at = {2, 2}});
    frame();
    frame();
    EXPECT_FALSE(part<ChatTools>());
}

TEST_F(ChatViewTest, KeysReachTheLastLineThroughTheMenu) {
    come_in();
    hear("who's in?");
    press(Key::tab);   // from now on the player steers by keys
    frame();
    main->chat->open_composer_more(*main->chat_composer->field());
    frame();
    click_text("React to Bob");
    frame();
    ASSERT_TRUE(part<PickerPopup>());
    main->popups->back();
    press(Key::tab);
    frame();
    main->chat->open_composer_more(*main->chat_composer->field());
    frame();
    click_text("Answer Bob");
    frame();
    EXPECT_EQ(main->chat_composer->field()->text(), "@Bob ");
}

TEST_F(ChatViewTest, ARightClickOffersCommands) {
    come_in();
    const Vec2 middle = scroll().rect_in(scene.root()).center();
    send({.kind = Event::press, .at = middle, .button = 2});
    send({.kind = Event::release, .at = middle, .button = 2});
    frame();
    click_text("Who's online");
    EXPECT_TRUE(sends("pline 2 /who\n"));
    EXPECT_FALSE(says("QUICK COMMANDS"));
}

TEST_F(ChatViewTest, PollsStayInTheirPlaceAndTakeVotes) {
    come_in();
    server.say("Bob", "/poll Tea? | yes | no");
    ASSERT_TRUE(wait_for("Tea?"));
    hear("vote!");
    click_text("2. no");
    ASSERT_TRUE(wait_for("✓ 2. no"));
    EXPECT_TRUE(says("1 · 100%"));
    EXPECT_EQ(scene.focus(), main->chat_composer->field()) << "and writes on";
    EXPECT_LT(find_text("Tea?")->rect_in(scene.root()).y, blocks().back()->rect_in(scene.root()).y);
}

TEST_F(ChatViewTest, PasswordsAreNotShown) {
    come_in();
    // Fault: "Gr" became the password, as blanks came for the other letters
    main->chat->submit("/register Grüße99");
    EXPECT_TRUE(says("Only the letters A to Z"));
    EXPECT_FALSE(sends("/register"));
    for (const char* line : {"/identify secret", "/register secret", "/ident secret", "/KEY secret",
             "\u00a0/identify secret", "\u200b/identify secret"})   // as pasted texts begin
        main->chat->submit(line);
    frame();
    EXPECT_FALSE(says("secret"));
    EXPECT_TRUE(main->chat->record.entries.empty()
                || main->chat->record.entries.back().text.find("secret") == std::string::npos);
    EXPECT_TRUE(sends("/KEY secret"));
}

TEST_F(ChatViewTest, WhatWasSaidBeforeComesOnce) {
    server.say("Bob", "early");
    server.say("Bob", "early bird");
    come_in();
    ASSERT_EQ(blocks().size(), 2u);
    EXPECT_TRUE(says("— earlier messages —"));
    EXPECT_EQ(blocks()[0]->parent(), blocks()[1]->parent());
    hear("late");

    const std::string key = blocks()[0]->key;
    main->chat->reactions.toggle(key, 0);
    ASSERT_TRUE(sends("histreact"));
    Net->request_history();   // the server sends it all again
    frame();
    ASSERT_TRUE(wait_until([this] { return !blocks().empty() && chips(*blocks()[0]) == "👍\uFE0F 1 "; }));
    main->chat->replay();
    frame();
    std::string all;
    for (const ChatBlock* block : blocks()) all += block->raw + "|";
    EXPECT_EQ(all, "early|early bird|late|");

    server.send("Ann", "histdel " + key.substr(2));
    ASSERT_TRUE(wait_until([this] { return blocks().size() == 2; }));
    EXPECT_EQ(blocks()[0]->raw, "early bird");
}

TEST_F(ChatViewTest, AnotherRoomHasItsOwnChat) {
    come_in();
    hear("in the lobby");
    server.join("Cy", "duel");
    server.say("Cy", "in the duel");
    enter("duel");
    ASSERT_TRUE(wait_for("in the duel"));
    EXPECT_FALSE(says("in the lobby"));
    advance_ms(1000);
    enter("lobby");
    ASSERT_TRUE(wait_for("in the lobby"));
    EXPECT_FALSE(says("in the duel"));
}

TEST_F(ChatViewTest, TheClassicLogTellsTheSame) {
    come_in();
    hear("[img=x]hi");
    main->chat->say(rich("Chat %s", "cleared"), Tone::info);
    Settings->modern_chat = false;
    main->chat->replay();
    frame();
    ASSERT_TRUE(main->chat->log());
    const std::string log = main->chat->log()->text();
    EXPECT_NE(log.find("<Bob> [img=x]hi"), log.npos) << log;
    EXPECT_NE(log.find("Chat cleared"), log.npos) << log;
    for (int i = 0; i < 420; ++i) main->chat->post(1, "x", false);
    EXPECT_EQ(main->chat->log()->paragraphs(), 400);
}

TEST_F(ChatViewTest, RoomsBecomeLinksWhenTheirListComes) {
    const auto words = [this] { return dynamic_cast<RichText&>(blocks().at(0)->child(0)).text(); };
    main->chat->add({.slot = 2, .nick = "Bob", .text = "see you in #Pure"});
    EXPECT_EQ(words(), "see you in #Pure");
    Net->channels = {{.name = "PURE"}};
    Net->channel_list.emit(Net->channels);
    frame();
    EXPECT_EQ(words(), "see you in #PURE");
}
