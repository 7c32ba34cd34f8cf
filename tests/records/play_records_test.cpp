#include "base/clock.h"
#include "base/number_text.h"
#include "core/maker.h"
#include "platform/system/files.h"
#include "platform/system/window.h"
#include "records_fixture.h"
#include "ui/people/auto_ready.h"
#include "ui/people/people.h"
#include "ui/play/game_over.h"
#include "ui/records/achievements.h"
#include "ui/records/days.h"
#include "ui/records/last_round.h"
#include "ui/records/playtime.h"
#include "ui/records/ranks.h"
#include "ui/records/rivals.h"
#include "ui/records/room_records.h"

using PlayRecords = RecordsTest;

TEST(Ranks, TiersAndTheWayUp) {
    struct {
        int rating;
        const char* tier;
    } tiers[] = {
        {2400, "Master"}, {1900, "Master"}, {1899, "Diamond"}, {1300, "Silver"}, {1299, "Bronze"}, {-5, "Bronze"}};
    for (const auto& [rating, tier] : tiers) EXPECT_EQ(rating_tier(rating), tier) << rating;
    EXPECT_EQ(rank_idx_name(12) + rank_idx_name(-1) + rank_idx_name(-2), "LegendPlacement");

    struct {
        const char* tier;
        int rating, points;
        bool verified;
        int games;
        RankSpan span;
    } spans[] = {
        {"Master", 1950, 250, true, 39, {0, 0, "", 250, "pts", "1 more games this season for Grand Master"}},
        {"Master", 1950, 250, true, 40, {0, 200, "Grand Master", 250, "pts"}},
        {"Master", 1950, 250, true, -1, {0, 200, "Grand Master", 250, "pts"}},
        {"Master", 1950, -1, true, -1, {0, 0, "", 1950}},
        {"Grand Master", 1950, 320, true, 150, {200, 500, "Ultimate Master", 320, "pts"}},
        {"Legend", 1950, 1500, true, 300, {1000, 0, "", 1500, "pts"}},
        {"Diamond", 1800, -1, true, -1, {1750, 1900, "Master", 1800}},
        {"Diamond", 1950, -1, true, -1, {1900, 0, "", 1950, "", "Win a game here at 1900+ to earn Master"}},
        {"Diamond", 1950, -1, false, -1, {1900, 0, "", 1950, "", "Register your name to earn Master"}},
        {"", 1200, -1, false, -1, {0, 1300, "Silver", 1200}},
    };
    for (const auto& c : spans) {
        const RankSpan span = rank_span(c.tier, c.rating, c.points, c.verified, c.games);
        EXPECT_EQ(span.note, c.span.note);
        EXPECT_EQ(span, c.span) << c.tier << " " << c.rating << " " << c.points << ": " << span.tier_at << " to "
                                << span.next_at << " " << span.next_tier;
    }
}

TEST_F(PlayRecords, RoomsAndTheRunOfWins) {
    struct {
        const char *room, *key;
    } keys[] = {{" #Pugilox-3", "pugilox"}, {"pugilox", "pugilox"}, {"#Fast-Pure", "fast-pure"}, {"-12", "-12"},
        {"#Cookies-2 ", "cookies"}};
    for (const auto& [room, key] : keys) EXPECT_EQ(RoomRecords::history_key(room), key);

    Settings->channel_history = {{"cookies-2", Map{{"games", 2}, {"wins", 1}, {"last", "2026-02-01"}, {"cap", 5}}},
        {"cookies", Map{{"games", 1}, {"last", "2026-01-01"}, {"cap", 9}}}, {"odd", 3}};
    const RoomRecords& records = *main->records->rooms;
    EXPECT_EQ(records.merged(), (Map{{"cookies", Map{{"games", 3}, {"wins", 1}, {"last", "2026-02-01"}, {"cap", 9}}}}));

    connect("Cookies-2");
    Settings->win_streak = Settings->best_win_streak = 2;
    begin_round();
    say({"playerlost 2", "playerlost 3", "endgame"});
    const Map now = Settings->channel_history["cookies"].map();
    EXPECT_EQ(now["name"].text(), "Cookies");
    EXPECT_EQ(now["games"].integer() * 10 + now["wins"].integer(), 21);
    EXPECT_EQ(Settings->best_win_streak, 3);

    for (size_t i = 0; i < RoomRecords::MOST_ROOMS; ++i)
        Settings->channel_history.set(fmt("room%d", i),
            Map{{"games", i == 8 ? 40 : 1}, {"last", i == 7 || i == 8 ? "2025-01-01" : "2026-01-01"}});
    begin_round();
    say({"playerlost 2", "playerlost 3", "endgame"});
    EXPECT_EQ(Settings->channel_history.size(), RoomRecords::MOST_ROOMS);
    EXPECT_FALSE(Settings->channel_history.has("room7"));
    EXPECT_TRUE(Settings->channel_history.has("room8"))
        << "rooms of a server's making take no place of the player's own";
    EXPECT_TRUE(Settings->channel_history.has("cookies"));

    // Fault: raids were lost unless just one player stood at the end.
    for (const Lines& end : {Lines{"raid over 1", "endgame"}, {"endgame", "raid over 1"}}) {
        begin_round();
        say({"raid 500 1000 3 0 0 50 2"});
        say(end);
    }
    EXPECT_EQ(std::exchange(Settings->win_streak, 3), 6);

    // Faults: a round or a fight that its host stopped, with everybody alive, ended the run of wins, and its players
    // read that they had come last.
    for (const char* kind : {"vsmode 1", "vsmode 0"}) {
        say({kind});
        begin_round();
        say({"endgame"});
        EXPECT_EQ(main->records->last_round->report()->outcome(), "GAME OVER") << kind;
        for (const auto& who : main->records->last_round->report()->places) EXPECT_EQ(who.place, 0) << who.nick;
        EXPECT_EQ(Settings->win_streak, 3) << kind;
    }

    // Fault: a player who had fallen before the host stopped the round read DEFEAT, though his team had not lost.
    Net->team = "red";
    say({"team 2 red"});
    begin_round();
    Game->dead = true;
    say({"playerlost 1", "endgame"});
    EXPECT_EQ(main->records->last_round->report()->outcome(), "GAME OVER");
    EXPECT_EQ(Settings->win_streak, 3);

    // Fault: a player who tried out a room alone read DEFEAT, and his run of wins was over.
    say({"leave 2", "leave 3"});
    begin_round();
    Game->dead = true;
    say({"playerlost 1", "endgame"});
    EXPECT_EQ(main->records->last_round->report()->outcome(), "GAME OVER");
    EXPECT_EQ(Settings->win_streak, 3);
    say({"user 2 Bob", "user 3 Cid"});

    begin_round();
    say({"playerwon 1", "endgame"});   // the server has its own rule
    EXPECT_TRUE(main->records->last_round->report()->won);
    EXPECT_EQ(std::exchange(Settings->win_streak, 3), 4);

    begin_round();
    Game->dead = true;
    say({"playerlost 2", "endgame"});
    EXPECT_EQ(std::exchange(Settings->win_streak, 3), 0) << "Cid has won";

    const int games = Settings->channel_history["cookies"]["games"].integer();
    Net->is_spectating = true;
    begin_round();
    EXPECT_EQ(Settings->channel_history["cookies"]["games"].integer(), games) << "only watched";
    Net->is_spectating = false;

    // Fault: a solo game that followed a dropped round counted as lost there.
    begin_round();
    drop();
    Game->start_local_game({.bots = 1});
    Game->end_game(false);
    EXPECT_EQ(Settings->win_streak, 3);
}

// Fault: a server's long names swelled settings and replays until they could not be saved any more.
TEST_F(PlayRecords, AServersLongNamesAreCut) {
    connect();
    const std::string name(3900, 'x');
    say({"pline 0 You joined #" + name});
    begin_round();
    for (int i = 0; i < 10; ++i) say({fmt("vsfx %s 1 10", name), fmt("vschar 1 %s", name)});
    say({"vsmatch 1", "achv " + name, "playerlost 2", "playerlost 3", "endgame"});
    EXPECT_LT(to_json(Settings->channel_history).size() + to_json(Settings->month_stats).size(), 2000u);
    EXPECT_EQ(Settings->fighter_record.size(), 0u) << "nobody of that name fights";
    ASSERT_TRUE(wait_until([] { return !Replay->list().empty(); }));
    EXPECT_LT(file_size(Replay->last_saved_path), 20'000);
}

// Fault: notices of a server's endless achievements went on for hours, also after the player had left.
TEST_F(PlayRecords, NoticesOfManyAchievementsEnd) {
    connect();
    for (int i = 0; i < 100; ++i) server.send("Ann", fmt("achv a%d", i));
    settle();
    drop();
    set_frame_ms(100);
    advance_ms(60'000);
    EXPECT_GT(take_told().size(), 10u);
    advance_ms(60'000);
    EXPECT_EQ(take_told(), Lines());
}

TEST_F(PlayRecords, ASecondRoundIsToldLikeAFirst) {
    connect();
    const LastRound& last = *main->records->last_round;
    const auto places = [&last] {
        std::string all;
        for (const auto& place : last.report()->places) all += place.nick + " ";
        return all;
    };
    begin_round();
    say({"playerlost 2", "achv first_win", "playerlost 3", "gstats 1 0 1:40:12:1:3:4:50:400:120:60:30", "endgame"});
    EXPECT_EQ(places(), "Ann Cid Bob ");
    EXPECT_EQ(last.report()->achievements.size() + last.report()->summary.seats.size(), 2u);

    begin_round();
    say({"playerlost 3", "playerlost 2", "endgame"});
    EXPECT_EQ(places(), "Ann Bob Cid ");
    EXPECT_TRUE(last.report()->achievements.empty());
    EXPECT_EQ(last.report()->summary, RoundReport::Summary());
}

// Fault: a fight's figures that came after its end never showed.
TEST_F(PlayRecords, AFightsFiguresMayComeLate) {
    connect();
    say({"vsmode 1", "vs 1 1 100 0 2 100 0"});
    begin_round();
    say({"vsmatch 1", "endgame", "vsstat 1:240:2:5:2 2:130:1:3:0", "gstats 1 0 1:40:12:1:3:4:50:400:120:60:30"});
    const auto& fight = main->records->last_round->report()->fight;
    ASSERT_TRUE(fight);
    EXPECT_EQ(fight->nick, "Bob");
    EXPECT_EQ(fight->own.wins, 2);
}

TEST_F(PlayRecords, FightsCountForTheirFighter) {
    connect();
    say({"vsmode 1", "vschar 1 jolt", "vsmatch 1"});
    const Map once{{"games", 1}, {"wins", 1}};
    EXPECT_EQ(Settings->fighter_record["jolt"].map(), once);
    Game->replay_out = [](int) { return false; };
    Net->vs_match_over.emit(1);
    EXPECT_EQ(Settings->fighter_record["jolt"].map(), once) << "not when they are watched again";
    Game->replay_out = {};
}

TEST_F(PlayRecords, HeadToHead) {
    struct {
        const char* nick;
        bool cpu;
    } names[] = {{"RoboBot", true}, {"Mr-bot", true}, {"Bot7", true}, {"bot", true}, {"Robot", false}, {"Abbot", false},
        {"Ann", false}};
    for (const auto& [nick, cpu] : names) EXPECT_EQ(Rivals::cpu_by_name(nick), cpu) << nick;

    connect();
    say({"user 4 RoboBot"});
    begin_round();
    ASSERT_EQ(Rivals::recent().size(), 2u);
    Game->dead = true;
    say({"playerlost 3", "playerlost 4", "endgame"});
    EXPECT_EQ(Settings->h2h_record("Bob"), (std::vector{0, 1})) << "a loss counts against the winner";
    EXPECT_EQ(Settings->h2h_record("Cid"), (std::vector<int>{}));

    begin_round();
    Game->dead = true;
    say({"playerlost 2", "playerlost 4", "endgame"});
    EXPECT_EQ(Settings->h2h_record("Bob"), (std::vector{0, 1})) << "nothing of the round before counts again";
    EXPECT_EQ(Settings->h2h_record("Cid"), (std::vector{0, 1}));

    begin_round();
    drop();
    Game->start_local_game({.bots = 1});
    Game->end_game(true);
    EXPECT_EQ(Settings->h2h_record("Cid"), (std::vector{0, 1})) << "won at home, not against them";
}

// Fault: puzzles and maps that begin on a high level, or take large steps, gave away what is earned by climbing.
TEST_F(PlayRecords, OnlyLevelsClimbedCount) {
    const auto end_at = [](int start, int step, int level) {
        Game->start_local_game({.mode = "marathon"});
        Game->start_level = start;
        Game->level_inc = step;
        Game->level = level;
        Game->end_game(false);
        return Achievements::has("solo_high_climber");
    };
    EXPECT_FALSE(end_at(40, 1, 41));
    EXPECT_FALSE(end_at(1, 25, 51));
    EXPECT_TRUE(end_at(1, 1, 15));
}

// Fault: who lost to CPU players and began anew, while others played on, had not played at all.
TEST_F(PlayRecords, AGameCountsAtTheOwnEnd) {
    Game->start_local_game({.bots = 3});
    Game->game_ended.emit(false);   // two CPU players still play
    EXPECT_EQ(Settings->solo_games, 1);
    Game->end_game(false);
    EXPECT_EQ(Settings->solo_games, 1);
}

TEST_F(PlayRecords, Playtime) {
    const Playtime& playtime = *main->records->playtime;
    set_frame_ms(100);
    Game->start_local_game({.mode = "marathon"});
    advance_ms(3500);
    Game->set_paused(true);
    advance_ms(60000);
    Game->set_paused(false);
    advance_ms(2000);
    Game->end_game(false);
    Game->start_local_game({.bots = 1});
    advance_ms(600);
    Game->end_game(false);
    Game->replay_out = [](int) { return false; };
    Game->start_local_game({.bots = 1});   // only watched
    advance_ms(5000);
    Game->end_game(false);
    Game->replay_out = {};
    const auto summary = playtime.summary();
    EXPECT_EQ(summary.solo, 5);
    EXPECT_EQ(summary.week, 5);
    EXPECT_EQ(summary.top_mode, "Marathon");

    // Fault: a game that ran as the player closed the program did not count.
    Game->start_local_game({.bots = 1});
    advance_ms(4500);
    window.closing.emit();
    EXPECT_EQ(playtime.summary().solo, 9);

    // A phone may end a program in the background. So time is saved when the window loses the focus, and isn't counted
    // twice
    advance_ms(2000);
    window.focus_changed.emit();   // a test's window never has the focus
    EXPECT_EQ(playtime.summary().solo, 11);
    advance_ms(2000);

    // Fault: a game that the player had left was timed on.
    main->screens->show_game();
    main->game_over->leave();
    advance_ms(30'000);
    window.closing.emit();
    EXPECT_EQ(playtime.summary().solo, 13);

    connect();
    begin_round();
    set_frame_ms(2 * 3600 * 1000);
    for (int i = 0; i < 2; ++i) {
        frame();
        window.focus_changed.emit();
    }
    EXPECT_EQ(playtime.summary().online, 3 * 3600) << "left running, not played";
}

TEST_F(PlayRecords, AutoReady) {
    AutoReady& ready = *main->people->auto_ready;
    connect();
    say({"rdy 2 3 1:0,2:0"});
    ready.set_auto_ready(true);
    EXPECT_EQ(sent("r").size(), 1u);
    say({"endgame", "rdy 2 3 1:0,2:0"});
    advance_ms(2000);
    EXPECT_EQ(sent("r").size(), 0u) << "4 s after the round";
    advance_ms(3000);
    EXPECT_GE(sent("r").size(), 1u);
    Net->current_channel = "elsewhere";
    advance_ms(1100);
    Net->current_channel = "arcade";
    EXPECT_FALSE(ready.on()) << "it ended with the room";
    ready.set_auto_ready(true);
    Game->start_local_game();
    EXPECT_FALSE(ready.on()) << "the player plays alone";
    Game->abort_game();

    ready.rematch("duel");
    drop();
    connect();
    say({"rdy 2 3 1:0,2:0"});
    Net->my_channel.emit("duel");
    advance_ms(1000);
    EXPECT_EQ(sent("ready"), Lines{}) << "a rematch asked for before the line broke";

    Net->versus_mode = true;
    EXPECT_EQ(AutoReady::rematch_room("Duel-12"), "Duel");
    EXPECT_EQ(AutoReady::rematch_room("-12"), "-12");
    Net->vs_lobby_kind = 2;
    EXPECT_EQ(AutoReady::rematch_room("Duel-12"), "Duel-12") << "a lobby itself";
    Net->vs_lobby_kind = 0;
    Net->versus_mode = false;
    EXPECT_EQ(AutoReady::rematch_room("Duel-12"), "Duel-12");
}

TEST_F(PlayRecords, SoloAchievements) {
    Achievements& achievements = *main->records->achievements;
    set_frame_ms(100);
    Settings->bot_difficulty = 5;
    Game->start_local_game({.bots = 1});
    Game->end_game(true);
    advance_ms(6000);
    EXPECT_EQ(take_told(), (Lines{"🎮 Achievement unlocked: First Steps", "🤖 Achievement unlocked: Bot Slayer",
                               "👑 Achievement unlocked: CPU Overlord"}));
    EXPECT_EQ(Settings->solo_games, 1);
    EXPECT_EQ(Achievements::streak().days, 1);

    Settings->solo_play_day = "2020-01-01";
    Settings->solo_play_streak = 6;
    EXPECT_FALSE(Achievements::streak().alive);
    achievements.credit_day();
    EXPECT_EQ(Settings->solo_play_streak, 1);
    EXPECT_EQ(
        with_commas(1234567) + with_commas(-1000) + with_commas(999) + with_commas(-100), "1,234,567-1,000999-100");

    achievements.grant("zodiac_ascended");
    achievements.grant("zodiac_ascended");
    advance_ms(4000);
    EXPECT_EQ(take_told(), (Lines{"✦ Achievement unlocked: Star Ascendant", "🎨 Zodiac theme unlocked!"}));
}

// Fault: whoever played past midnight lost his streak.
TEST_F(PlayRecords, ARoundPastMidnightCountsForBothDays) {
    constexpr int DAY_MS = 24 * 3600 * 1000;
    Settings->solo_play_day = local_day(1);
    Settings->solo_play_streak = 40;
    Game->start_local_game({.bots = 1});
    set_frame_ms(DAY_MS);
    advance_ms(DAY_MS);
    Game->end_game(false);
    EXPECT_EQ(Settings->solo_play_streak, 42);
}

TEST_F(PlayRecords, AchievementsOfTheOfficialServer) {
    connect();
    Net->ball_mode = "orbit";
    begin_round();
    say({"endgame"});
    EXPECT_FALSE(Achievements::has("net_orbit")) << "any server";
    set_maker_values({{"home_server", "127.0.0.1"}});
    begin_round();
    say({"endgame"});
    EXPECT_TRUE(Achievements::has("net_orbit"));
    set_maker_values({});
}
