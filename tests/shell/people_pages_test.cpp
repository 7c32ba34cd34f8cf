// The shell's pages about people.
#include "support/shell_fixture.h"
#include "ui/frame/toasts.h"
#include "ui/lobby/friends.h"
#include "ui/people/people.h"
#include "ui/records/last_round.h"
#include "ui/shell/pages/who_record.h"

struct PeoplePages : ShellTest {
    void feed(std::vector<Presence::Player> players, std::vector<Channel> rooms = {}) {
        main->friends->presence.servers = {{.host = "one.example",
            .name = "One",
            .port = 1,
            .rooms = std::move(rooms),
            .players = std::move(players)}};
        main->people->changed.emit();
        frame();
        frame();
    }
};

TEST_F(PeoplePages, APlayersPageTellsWhatServersKnow) {
    server.add_profile("Bob", 1710);
    log_in();
    main->shell->go("who/Bob");
    EXPECT_TRUE(says("Looking them up…"));
    ASSERT_TRUE(wait_for("#Pure"));
    EXPECT_TRUE(wait_for("RANKED LADDERS"));
    EXPECT_TRUE(says("1710") && says("PLATINUM") && says("REGISTERED") && says("62.5"));
    click(*named("friend"));
    frame();
    EXPECT_TRUE(main->friends->has("Bob") && says("REMOVE FRIEND") && says("★ FRIEND"));
    EXPECT_TRUE(main->shell->back());
    EXPECT_EQ(main->shell->at(), "lobby");
}

// Fault: a player whose name the server writes in another way could mute and befriend himself, and saw no rank on his
// page.
TEST_F(PeoplePages, OnesOwnPageIsKnownByBothNames) {
    server.add_profile("Jorg", 1710);
    Settings->nick = "Jörg";
    log_in();
    main->shell->go("career");
    frame();
    static_cast<Button*>(find_text("VIEW AS OTHERS SEE YOU"))->press();
    EXPECT_TRUE(wait_for("1710"));
    const auto is_own = [this](const std::string& nick) {
        main->shell->go("who/" + nick);
        frame();
        return says(nick) && !says("ADD FRIEND");
    };
    EXPECT_TRUE(is_own("Jorg") && is_own("Jörg"));
    Net->nick = "Jorg2";   // the server's name for him when another Jorg is there
    EXPECT_TRUE(is_own("Jorg2"));
    EXPECT_FALSE(is_own("Jorg"));
}

TEST_F(PeoplePages, WithoutAServerAPlayersPageSaysSo) {
    main->shell->go("who/Somebody");
    frame();
    EXPECT_TRUE(says("Where they are isn't known from here") && says("Unrated") && says("ADD FRIEND"));
    EXPECT_FALSE(says("MESSAGE"));
    feed({{"somebody", "Duel"}}, {{.name = "Duel", .cur = 1, .max = 6}});
    EXPECT_TRUE(says("#Duel") && says("JOIN"));
}

// Fault: without the maker's site nobody was listed, not even the people in one's own room.
TEST_F(PeoplePages, OnlineNowKnowsOurOwnServer) {
    log_in();
    main->shell->go("online");
    ASSERT_TRUE(wait_for("Dee"));
    EXPECT_TRUE(says("Bob") && named("join Dee"));
    auto& search = static_cast<TextField&>(*named("search"));
    search.take_focus();
    type("cookies");
    frame();
    frame();
    EXPECT_TRUE(says("Dee"));
    EXPECT_FALSE(says("Bob"));
}

TEST_F(PeoplePages, FriendsAreAddedByNameAndRemovedByTwoPresses) {
    main->shell->go("friends");
    frame();
    EXPECT_TRUE(says("No friends yet."));
    click(*named("add"));
    frame();
    frame();
    ASSERT_EQ(focused(), "new friend");
    type(" Marlow ");
    feed({{"Marlow", "Duel"}, {"Pike", ""}});   // the field stays while lists change
    EXPECT_EQ(focused(), "new friend");
    press(Key::enter);
    frame();
    ASSERT_EQ(Settings->friend_nicks, std::vector<std::string>{"Marlow"});
    EXPECT_TRUE(says("1 online") && says("JOIN"));
    named("new friend")->take_focus();
    type("marlow");
    press(Key::enter);
    frame();
    EXPECT_TRUE(says("marlow is already on your friends list."));
    named("new friend")->take_focus();
    static_cast<TextField&>(*named("new friend")).select_all();
    type("ann");
    press(Key::enter);
    frame();
    EXPECT_TRUE(says("That is your own name."));
    EXPECT_EQ(Settings->friend_nicks.size(), 1u);

    click(*named("remove Marlow"));
    advance_ms(3100);
    click(*named("remove Marlow"));   // too late: the button asks again
    EXPECT_TRUE(main->friends->has("Marlow"));
    click(*named("remove Marlow"));
    frame();
    EXPECT_FALSE(main->friends->has("Marlow"));
}

// Fault: a list that changed while one searched took the words or the caret away.
TEST_F(PeoplePages, FriendsAreFoundWhileTheListChanges) {
    for (const char* nick : {"Marlow", "Marten", "Pike", "Sorrel", "Tarn", "Ibis", "Rook", "Finch", "Moth"})
        Settings->friend_nicks.push_back(nick);
    main->shell->go("friends");
    frame();
    auto& search = static_cast<TextField&>(*named("search"));
    search.take_focus();
    for (const char letter : {'a', 'r', 'm'}) {
        search.set_caret(0);
        type(std::string(1, letter));
        feed({{letter == 'r' ? "Marten" : "Marlow", "Duel"}});
        EXPECT_EQ(search.caret(), 1);
    }
    EXPECT_EQ(focused(), "search");
    EXPECT_EQ(search.text(), "mra");
    search.select_all();
    type("mar");
    frame();
    frame();
    EXPECT_TRUE(named("who Marlow") && named("who Marten"));
    EXPECT_FALSE(named("who Pike"));
}

TEST_F(PeoplePages, OpponentsAndMutedPlayers) {
    main->shell->go("recent");
    frame();
    EXPECT_TRUE(says("Nobody yet."));
    Settings->add_recent_opponents({"Kelda"}, "Duel");
    for (const bool won : {true, true, true, false, false}) Settings->h2h_add("Kelda", won);
    feed({{"kelda", "Cup"}}, {{.name = "Cup", .cur = 6, .max = 6}});
    EXPECT_TRUE(says("Online · Cup  ·  You 3–2 · RIVAL  ·  Duel  ·  just now") && says("WATCH"));
    click(*named("who Kelda"));
    frame();
    EXPECT_EQ(main->shell->at(), "who/Kelda");
    click(*named("mute"));
    frame();
    EXPECT_TRUE(says("UNMUTE") && says("MUTED"));
    main->shell->go("mutes");
    frame();
    click(*named("unmute Kelda"));
    frame();
    EXPECT_TRUE(Settings->muted_nicks.empty() && says("Nobody is muted."));
}

TEST_F(PeoplePages, TheLastMatchLeadsToItsResult) {
    log_in();
    enter("Pure");
    start_round();
    server.act("Bob", "playerlost $");
    server.act("Cid", "playerlost $");
    ASSERT_TRUE(wait_until([this] { return main->records->last_round->report() && !main->round->in_progress; }));
    main->screens->show_front();
    main->shell->go("recent");
    advance_ms(1000);
    EXPECT_TRUE(says("VICTORY  ·  Pure"));
    click(*named("last match"));
    frame();
    EXPECT_EQ(main->shell->at(), "result");
}

TEST_F(PeoplePages, NoticesLeadToWhatTheyAreAbout) {
    main->toasts->notice("🟢", "Kelda is online", {}, "friend", {{"nick", "Kelda"}});
    main->toasts->achievement("★", "First Steps", "achv", {{"where", "solo"}});
    main->toasts->notice("🎨", "Free theme waiting", {}, "theme_hint", {{"theme", "Daybreak"}});
    main->shell->go("inbox");
    frame();
    EXPECT_EQ(main->toasts->inbox_unread, 0);
    EXPECT_TRUE(says("ALL  3") && says("RAIDS  0"));
    click_text("HOW TO UNLOCK");
    frame();
    EXPECT_EQ(focused(), "pick Daybreak");
    main->shell->go_up();
    frame();
    click(*named("filter raids"));
    frame();
    EXPECT_TRUE(says("Nothing of this kind this session."));
    click(*named("filter friends"));
    frame();
    EXPECT_FALSE(says("VIEW"));
    click_text("PROFILE");
    EXPECT_EQ(main->shell->at(), "who/Kelda");
    main->shell->go_up();
    frame();
    click(*named("clear"));
    frame();
    EXPECT_TRUE(says("Nothing here yet."));
}

// Fault: whatever an answer held became part of the page, so a server could say that somebody is a friend.
TEST(WhoRecord, TakesOnlyWhatItKnows) {
    const Map whois{{"nick", "Bob"}, {"is_friend", "1"}, {"chan", "?"}, {"purl", "file:///etc/passwd"},
        {"rating", "x|Gold"}, {"games", "12"}, {"sess", "1"}};
    const Map profile{{"found", true}, {"games", 99}, {"wins", 7.0}, {"rating", Map{{"rating", 1500}, {"games", 8}}},
        {"achv", List{"first_win", List{1}}},
        {"ladders", List{Map{{"ladder", "pure"}, {"rating", 1700}, {"games", 4}}, 3}}, {"veteran", "no list"}};
    const WhoRecord who = WhoRecord::of(whois, profile);
    EXPECT_TRUE(who.online && who.room.empty() && who.page.empty() && who.registered);
    EXPECT_EQ(who.rating, 1500);
    EXPECT_EQ(who.tier, "Gold");
    EXPECT_EQ(who.figures, (Map{{"games", "12"}})) << "figures of this visit don't mix with those of all time";
    EXPECT_EQ(who.achievements, std::vector<std::string>{"first_win"});
    EXPECT_EQ(who.ladders.size(), 1u);
    EXPECT_TRUE(who.finishes.empty());
    EXPECT_EQ(WhoRecord::of({}, {}), WhoRecord());
}
