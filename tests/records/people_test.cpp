#include "core/maker.h"
#include "records_fixture.h"
#include "ui/connect/connection.h"
#include "ui/fight/pugilox.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/friends.h"
#include "ui/people/challenges.h"
#include "ui/people/friend_rows.h"
#include "ui/people/people.h"
#include "ui/people/quick_play.h"
#include "ui/records/career.h"
#include "ui/shell/pages/person.h"

struct PeopleTest : RecordsTest {
    PeopleTest() { set_frame_ms(100); }   // long waits with few pictures
};

TEST(QuickPlayRoom, FullestWithAFreeSeat) {
    const std::vector<Channel> rooms = {{.name = "Big Lobby", .cur = 5, .max = 6}, {.name = "full", .cur = 6, .max = 6},
        {.name = "hall", .cur = 12, .max = 20}, {.name = "two", .cur = 2, .max = 6},
        {.name = "three", .cur = 3, .max = 6}, {.name = "also three", .cur = 3, .max = 6},
        {.name = "empty", .cur = 0, .max = 6}};
    EXPECT_EQ(QuickPlay::best_room(rooms), "three");
    EXPECT_EQ(QuickPlay::best_room({rooms[0], rooms[1], rooms[6]}), "");
}

TEST_F(PeopleTest, QueueForCompany) {
    QuickPlay& play = *main->people->quick_play;
    connect();
    say({"playerleave 2", "playerleave 3"});
    play.start_queue("arcade", "bots");
    advance_ms(3500);
    EXPECT_EQ(play.queue()->waited, 3);
    say({"user 2 Bob"});
    advance_ms(1000);
    EXPECT_FALSE(play.queue());
    EXPECT_EQ(take_told(), Lines{}) << "company: no room with a CPU player";

    say({"playerleave 2"});
    sent();
    play.start_queue("arcade", "bots");
    advance_ms(26000);
    EXPECT_EQ(take_told(), Lines{"🤖 No one around — matching you with a CPU."});
    EXPECT_EQ(sent("pline"), Lines{"pline 1 /join #bots"});
    play.start_queue("arcade", "#Arcade");
    advance_ms(26000);
    EXPECT_EQ(take_told(), Lines{});
    EXPECT_TRUE(says("Still waiting — nobody has joined yet."));

    play.start_queue("arcade", "bots");
    Game->start_local_game({.bots = 1});
    EXPECT_FALSE(play.queue()) << "it ended with the wish to play alone";

    play.start_queue("arcade", "bots");
    say({"srvcaps builtin"});   // hosts send this after the login
    advance_ms(1000);
    EXPECT_FALSE(play.queue()) << "a player's own server has one room";
}

// Faults: a double click ended the search for good, and CANCEL left the player on the way into the room.
TEST_F(PeopleTest, ASearchSurvivesASecondPressAndEndsWhenCancelled) {
    QuickPlay& play = *main->people->quick_play;
    set_maker_values({{"home_server", "127.0.0.1"}});
    Settings->nick_prompted_join = true;
    Net->dialer = [port = server.port()](const std::string& address, int) { return connect_tcp(address, port); };
    for (int i = 0; i < 2; ++i) play.quick_match("arcade", "bots");
    ASSERT_TRUE(wait_until([] { return Net->our_slot > 0; }));
    EXPECT_TRUE(play.queue());
    main->connection->leave();
    frame();

    play.quick_match("arcade", "bots");
    ASSERT_TRUE(play.queue());
    play.stop_looking();
    EXPECT_EQ(Net->get_state(), ConnState::DISCONNECTED);
    EXPECT_FALSE(play.queue());
    set_maker_values({});
}

TEST_F(PeopleTest, QuickPlayGoesToTheFirstServerOfTheFeed) {
    QuickPlay& play = *main->people->quick_play;
    play.quick_play();
    EXPECT_TRUE(Game->playing && Game->local_game) << "a newcomer without a server still gets a game";
    Game->abort_game();
    Settings->recent_servers = {"two.example:31457"};
    play.quick_play();
    EXPECT_TRUE(main->popups->back()) << "a known one may be meant";
    frame();

    main->friends->presence.servers = {
        {.host = "odd.example", .kind = "quake", .port = 1}, {.host = "127.0.0.1",
                                                                 .kind = "tetrinet",
                                                                 .port = server.tetrinet_port(),
                                                                 .rooms = {{.name = "fun", .cur = 2, .max = 6}}}};
    play.quick_play();
    EXPECT_TRUE(says("Quick Play — connecting to 127.0.0.1…"));
    ASSERT_TRUE(wait_until([] { return Net->our_slot == 1; }));
    EXPECT_EQ(Settings->mode, Protocol::MODE_TETRINET);
    EXPECT_EQ(sent("pline 1 /join"), Lines{"pline 1 /join #fun"});
}

TEST_F(PeopleTest, ChallengesOut) {
    Challenges& challenges = *main->people->challenges;
    connect();
    EXPECT_FALSE(challenges.can_challenge("Bob")) << "the server has not offered it";
    Net->vs_challenges_ok = true;
    EXPECT_TRUE(challenges.can_challenge("Bob"));
    EXPECT_FALSE(challenges.can_challenge("ann"));
    Net->vs_challenge_reply.emit("Bob", "sent");
    advance_ms(20000);
    Net->vs_challenge_reply.emit("Bob", "sent");
    advance_ms(20000);
    EXPECT_EQ(take_told().size(), 2u);
    advance_ms(14000);
    EXPECT_EQ(take_told(), Lines{"⚔ No answer from Bob"});
    Net->vs_challenge_reply.emit("Bob", "sent");
    server.refusal = "full";   // so that the connection stays lost
    drop();
    advance_ms(40000);
    EXPECT_EQ(take_told().size(), 1u) << "the wait ended with the connection";
}

TEST_F(PeopleTest, ChallengesIn) {
    Challenges& challenges = *main->people->challenges;
    connect();
    main->pugilox->there = false;
    Net->vs_challenge.emit("Bob");
    EXPECT_EQ(challenges.from(), "") << "there is no Pugilox here";
    EXPECT_EQ(sent("vschal").size(), 1u);
    main->pugilox->there = true;
    main->chat->set_muted("Dan", true);
    Net->vs_challenge.emit("Dan");
    EXPECT_EQ(challenges.from(), "");
    Net->vs_challenge.emit("Bob");
    Net->vs_challenge.emit("Cid");
    Net->vs_challenge.emit("Bob");
    EXPECT_EQ(challenges.from(), "Bob");
    EXPECT_EQ(challenges.seconds_left(), 30);
    EXPECT_EQ(sent("vschal").size(), 1u) << "Cid hears that we are busy";
    advance_ms(31000);
    EXPECT_EQ(challenges.from(), "");
    EXPECT_EQ(sent("vschal").size(), 1u);

    advance_ms(Challenges::REST_MS);
    Net->vs_challenge.emit("Bob");
    advance_ms(20000);
    challenges.answer(false);
    // Fault: a server that challenged again after each answer kept the player from everything else, leaving it too
    Net->vs_challenge.emit("Cid");
    EXPECT_EQ(challenges.from(), "");
    EXPECT_EQ(sent("vschal").size(), 2u) << "both were refused";
    advance_ms(Challenges::REST_MS);
    Net->vs_challenge.emit("Cid");
    advance_ms(15000);
    EXPECT_EQ(challenges.from(), "Cid") << "each has its own 30 seconds";
    challenges.answer(false);
    EXPECT_EQ(sent("vschal").size(), 1u);

    advance_ms(Challenges::REST_MS);
    Net->vs_challenge.emit("Bob");   // its window would take the keys of a round
    Game->game_started.emit();
    EXPECT_EQ(challenges.from(), "");
    Game->in_game = true;
    Net->vs_challenge.emit("Cid");
    EXPECT_EQ(challenges.from(), "");
    EXPECT_EQ(sent("vschalno").size(), 2u);
}

TEST_F(PeopleTest, WhereFriendsAre) {
    FriendRows& friends = *main->people->friend_rows;
    Settings->friend_nicks = {"Bob", "Eve", "Fay"};
    const auto row = [&](const std::string& nick) {
        FriendRows::Row found;
        int count = 0;
        for (const auto& one : friends.rows())
            if (one.nick == nick) found = one, ++count;
        EXPECT_EQ(count, 1) << nick;
        return found;
    };
    connect();
    main->friends->presence.servers = {
        {.host = "127.0.0.1", .name = "Here", .port = server.port(), .players = {{"Bob", "arcade"}}},
        {.host = "far.example", .name = "Far", .port = 30777, .players = {{"Eve", "x"}}}};
    EXPECT_EQ(row("Bob").where, "#arcade · with you");
    EXPECT_FALSE(row("Bob").joinable);
    EXPECT_TRUE(row("Eve").joinable);
    EXPECT_EQ(row("Fay").where, "Offline");

    say({"playerleave 2"});   // to another room; the feed still says ours
    Net->channel_users = {{"duel", {"Bob"}}};
    Net->channel_users_at = 1;
    EXPECT_EQ(row("Bob").where, "#duel");

    Net->channel_users.clear();
    main->friends->presence = {};
    say({"user 2 Bob"});
    row("Bob");
    Net->players.erase(2);
    Net->current_channel = "other";   // we left him there
    EXPECT_EQ(row("Bob").where, "#arcade");
    advance_ms(61000);
    EXPECT_EQ(row("Bob").where, "Offline");
}

TEST_F(PeopleTest, FeedNotices) {
    std::vector<Presence::Player> online{{"Bob"}};
    int players = 2;
    Settings->friend_nicks = {"Bob", "Eve"};
    Settings->starred_rooms = {"fastduel"};
    const auto poll = [&] {
        main->friends->presence.servers = {{.rooms = {{.name = "#FastDuel", .cur = players}}, .players = online}};
        main->people->friend_rows->feed_came();
        return take_told();
    };
    EXPECT_EQ(poll(), Lines{}) << "the first look only learns";
    online.push_back({"Eve"});
    players = 4;
    EXPECT_EQ(poll(), (Lines{"🟢 Eve is online", "★ Fast Duel has 4 players - enough for a game"}));
    EXPECT_EQ(poll(), Lines{});
    online = {};
    players = 2;
    poll();
    online = {{"Bob"}, {"Eve"}};
    players = 3;
    EXPECT_EQ(poll(), Lines{"🟢 2 friends are online"}) << "the room was told of a moment ago";
}

// Fault: on classic servers, which take all letters, nobody knew the friend whom others call Jorg. He came online
// anew with each change of server, and had two records.
TEST_F(PeopleTest, AFriendIsTheSameOnEveryServer) {
    Settings->friend_nicks = {"Jörg"};
    main->friends->presence.servers = {{.players = {{"Jorg"}}}};
    Net->connect_to_server("127.0.0.1", server.tetrinet_port(), "Ann", "", Protocol::MODE_TETRINET);
    ASSERT_NE(Net->get_state(), ConnState::DISCONNECTED);
    main->people->friend_rows->feed_came();
    EXPECT_TRUE(main->people->friend_rows->rows()[0].online);
    Net->disconnect_from_server();
    main->people->friend_rows->feed_came();
    EXPECT_EQ(take_told(), Lines{});
    EXPECT_EQ(Settings->friend_seen.size(), 1u);

    connect();
    say({"user 2 J\xf6rg"});
    begin_round();
    say({"playerlost 2", "playerlost 3", "endgame"});
    for (const char* name : {"Jörg", "Jorg"}) EXPECT_EQ(record_against(name), "You 1–0") << name;
}

TEST_F(PeopleTest, OwnCareer) {
    Career& career = *main->records->career;
    Net->my_profile_missing.emit("Ann", false);
    EXPECT_EQ(career.missing(), "unregistered");
    List points;
    for (int i = 0; i < 40; ++i) points.push_back(List{i, 1000 + i});
    const Map profile{{"nick", "Ann"}, {"games", 5}, {"wins", 2}, {"rating", Map{{"rating", 1500}}},
        {"history", Map{{"pure", points}}}};
    Net->my_rating = Rating{.rating = 1600};
    Net->my_profile.emit({{"nick", "Bob"}, {"games", 9}});
    EXPECT_EQ(career.now().online.size(), 0u);
    Net->my_profile.emit(profile);
    EXPECT_EQ(career.missing(), "");
    EXPECT_EQ(Net->my_rating->rating, 1600) << "the server we play on knows better";
    EXPECT_EQ(Net->rating_history["pure"].size(), 30u);
    EXPECT_EQ(Net->rating_history["pure"].back(), 1039);
    Settings->nick = "Ann B";   // servers know her as "Ann_B"
    Net->my_profile_missing.emit("Ann_B", false);
    EXPECT_EQ(career.missing(), "unregistered");
}
