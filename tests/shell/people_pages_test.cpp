// The shell's pages about people.
#include "support/shell_fixture.h"
#include "ui/lobby/friends.h"
#include "ui/shell/pages/who_record.h"

struct PeoplePages : ShellTest {
    void feed(std::vector<Presence::Player> players, std::vector<Channel> rooms = {}) {
        main->friends->presence.servers = {{.host = "one.example", .name = "One", .port = 1, .rooms = std::move(rooms), .players = std::move(players)}};
        main->records->changed.emit();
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

TEST_F(PeoplePages, WithoutAServerAPlayersPageSaysSo) {
    main->shell->go("who/Somebody");
    frame();
    EXPECT_TRUE(says("Where they are isn't known from here") && says("Unrated") && says("ADD FRIEND"));
    EXPECT_FALSE(says("MESSAGE"));
    feed({{"somebody", "Duel"}}, {{.name = "Duel", .cur = 1, .max = 6}});
    EXPECT_TRUE(says("#Duel") && says("JOIN"));
}

// Fault: whatever an answer held became part of the page, so a server could say that somebody is a friend.
TEST(WhoRecord, TakesOnlyWhatItKnows) {
    const Map whois{{"nick", "Bob"}, {"is_friend", "1"}, {"chan", "?"}, {"purl", "file:///etc/passwd"}, {"rating", "x|Gold"}, {"games", "12"}, {"sess", "1"}};
    const Map profile{{"found", true}, {"games", 99}, {"wins", 7.0}, {"rating", Map{{"rating", 1500}, {"games", 8}}}, {"achv", List{"first_win", List{1}}},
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
