#include "core/settings.h"
#include "game/replay.h"
#include "base/clock.h"
#include "base/jobs.h"
#include "game_fixture.h"
#include "platform/system/files.h"
#include "platform/system/window.h"
#include "recorded_rounds.h"

namespace {

using Boards = std::map<int, Field>;

class ReplayTest : public GameTest {
protected:
    ReplayTest() { Replay.start(); }
    ~ReplayTest() override { Replay.stop(); }

    // Starts a round as a server would announce it.
    void begin(const Map& config = {}, int seats = 6, bool watching = false) {
        Net->mode = Protocol::MODE_TETRINET;
        Net->is_spectating = watching;
        Net->our_slot = watching ? 0 : 1;
        Net->players.clear();
        for (int seat = 1; seat <= seats; ++seat) Net->players[seat] = {.nick = "P" + std::to_string(seat)};
        Net->round_runs = true;
        Net->newgame.emit(config);
    }
    static Field some_board(int number) {
        Field board{};
        for (size_t i = 150; i < board.size(); ++i) board[i] = uint8_t((size_t(number) * 7 + i * i) % 6);
        return board;
    }
    void hear_board(int seat, const Field& board) {
        Net->field_update.emit(seat, Protocol::encode_field_full_tnet(board));
    }
    std::string finish() {
        Net->endgame.emit();
        frame(), frame();   // the job that saves it
        return Replay->last_saved_path;
    }
    std::string play_short(int64_t at_least_events = 6) {
        begin();
        for (int i = 0; i < at_least_events; ++i) advance_ms(100), hear_board(2, some_board(i));
        return finish();
    }
    static Boards live_boards() {
        Boards boards = Game->opp_fields;
        boards[Net->our_slot] = Game->field;
        return boards;
    }
    static int count(const Map& document, std::string_view kind, int seat = 0) {
        int found = 0;
        for (const Value& event : document["events"].list())
            found += event["k"].text() == kind && (!seat || event["s"].integer() == seat);
        return found;
    }
};

TEST_F(ReplayTest, SixSeatsLookTheSameAtTenMoments) {
    Game->round_seed = 7;
    begin({{"stack_height", 3}});
    const int64_t start = now_ms();
    std::vector<std::pair<double, Boards>> moments;
    uint32_t chance = 5;
    for (int i = 0; i < 10; ++i) {
        for (int piece = 0; piece < 8; ++piece) {
            play_piece(*this, chance);
            for (int seat = 2; seat <= 6; ++seat)
                if ((seat != 4 || i < 2) && (i + piece) % seat != 1) hear_board(seat, some_board(i * 8 + piece + seat));
        }
        if (i == 1) Net->player_lost.emit(4);
        steps(7);   // what came quickly one after the other shows a moment later
        moments.push_back({double(now_ms() - start), live_boards()});
        steps(3);
    }
    ASSERT_FALSE(moments.back().second.contains(4)) << "the board of who lost goes after a while";
    const std::string path = finish();
    ASSERT_TRUE(file_exists(path));

    ASSERT_TRUE(Replay->play(path));
    for (auto& [ms, boards] : moments) {
        while (Replay->current_ms() < ms) frame();
        EXPECT_EQ(Game->opp_fields, boards) << "after playing " << ms << " ms";
    }
    for (size_t i : {8, 2, 5, 0, 9, 1, 7, 3, 6, 4}) {
        Replay->seek(moments[i].first);
        EXPECT_EQ(Game->opp_fields, moments[i].second) << "after a jump to " << moments[i].first << " ms";
    }
}

TEST_F(ReplayTest, SamplesAreRareButMissNothing) {
    begin();
    advance_ms(200);
    hear_board(2, some_board(1));
    advance_ms(10);
    Game->our_field_changed.emit();
    advance_ms(10);
    Game->field = some_board(9);
    Game->lines_event.emit(1, {22});
    hear_board(2, some_board(2));
    hear_board(2, some_board(3));
    advance_ms(200);
    const Map document = Replay->read_full(finish());
    EXPECT_EQ(count(document, "f", 1), 3) << "a change, the clear right after it, the end";
    EXPECT_EQ(count(document, "f", 2), 3) << "the first, the last of the three, the end";
    const auto& events = document["events"].list();
    const auto clear = std::find_if(events.rbegin() + 1, events.rend(),
        [](const Value& event) { return event["s"].integer() == 1 && event["t"].integer() < 300; });
    EXPECT_EQ(ReplayFiles::board_of((*clear)["b"]), some_board(9));
    EXPECT_LT((*clear)["t"].integer(), 250);
}

// Fault: replays kept the player's team as typed, "The Reds", and that of his mates as servers write it, "The_Reds": he
// stood alone.
TEST_F(ReplayTest, TeamsStayTogether) {
    begin();
    Settings->team = "The Reds";
    Net->team = Net->players[2].team = "The_Reds";   // as servers know it
    Net->newgame.emit({});
    for (int i = 0; i < 6; ++i) advance_ms(100), hear_board(2, some_board(i));
    ASSERT_TRUE(Replay->play(finish()));
    EXPECT_EQ(Net->side_of(1), Net->side_of(2));
    EXPECT_NE(Net->side_of(1), Net->side_of(3));
}

// Fault: recorded by a clock in the past, a round looked older than all others and was deleted at once.
TEST_F(ReplayTest, TheNewestRecordingIsNeverPruned) {
    const int64_t future = int64_t(unix_time()) + 1'000'000;
    for (int i = 0; i < ReplayFiles::KEPT; ++i)
        ReplayFiles::write(ReplayFiles::path_of(future + i), Map{{"date", future + i}, {"events", List{}}});
    EXPECT_TRUE(file_exists(play_short()));
    EXPECT_EQ(ReplayFiles::records().size(), size_t(ReplayFiles::KEPT));
}

// Fault: a server that started and ended a hundred rounds in ten seconds took all of the player's replays.
TEST_F(ReplayTest, ShortRoundsTakeNoOthersPlace) {
    const auto store = [](int64_t date, int ms) {
        ReplayFiles::write(ReplayFiles::path_of(date), Map{{"date", date}, {"duration_ms", ms}, {"events", List{}}});
    };
    store(1, 60'000);
    for (int i = 2; i <= ReplayFiles::KEPT; ++i) store(i, 500);
    EXPECT_TRUE(file_exists(play_short()));
    EXPECT_TRUE(file_exists(ReplayFiles::path_of(1)));
    EXPECT_FALSE(file_exists(ReplayFiles::path_of(2)));
}

// Fault: the replay of an hour with the ball was saved with more values than are ever read. So it was never listed, nor
// deleted.
TEST_F(ReplayTest, WhatIsSavedCanBeRead) {
    begin();
    for (int seat = 1; seat <= 6; ++seat) Net->vs_hp[seat] = Net->vs_wins[seat] = 1;
    for (int i = 0; i < 150'000; ++i) Net->vs_state.emit(1);
    finish();
    ASSERT_EQ(Replay->list().size(), 1u);
    EXPECT_GT(Replay->read_full(Replay->last_saved_path)["events"].list().size(), 100'000u);
}

TEST_F(ReplayTest, WhatOpensAndClosesARecording) {
    Settings->record_replays = false;
    begin();
    EXPECT_FALSE(Replay->recording);
    Settings->record_replays = true;
    begin({}, 1);
    EXPECT_EQ(finish(), "") << "next to nothing happened";

    const std::function<void()> ends[] = {
        [] { Net->state_changed.emit(ConnState::DISCONNECTED); }, [] { window.closing.emit(); }};
    for (const auto& end : ends) {   // the connection drops, or the player closes the program
        begin();
        for (int i = 0; i < 6; ++i) advance_ms(100), hear_board(2, some_board(i));
        const std::string before = Replay->last_saved_path;
        end();
        EXPECT_FALSE(Replay->recording);
        finish_jobs();
        EXPECT_NE(Replay->last_saved_path, before);
        EXPECT_TRUE(file_exists(Replay->last_saved_path));
    }

    begin({}, 3, true);   // a solo run while watching
    for (int i = 0; i < 6; ++i) advance_ms(100), hear_board(2, some_board(i));
    Game->start_local_game({.bots = 2});
    Game->hard_drop();
    advance_ms(500);
    Game->abort_game();
    const Map document = Replay->read_full(finish());
    EXPECT_EQ(document["seat"].integer(), 0);
    EXPECT_FALSE(document.has("won"));
    EXPECT_EQ(count(document, "f", 1), 0);
}

// Fault: who had fallen in one recorded round did not fall in the next recording.
TEST_F(ReplayTest, AttacksAndResults) {
    Replay->finisher_of = [](int seat) {
        return seat == 2 ? ReplayDeck::Finisher{"laser", 1} : ReplayDeck::Finisher();
    };
    Settings->nick = "Ann";
    std::string last;
    for (const char* const round : {"first", "second"}) {
        SCOPED_TRACE(round);
        begin({}, 2);
        Game->attack_made.emit(2, 9);
        Net->special_received.emit(0, -4, 2);
        Net->special_received.emit(2, 9, 1);   // our own, told again by the server
        Net->player_lost.emit(2);
        Net->player_lost.emit(2);
        advance_ms(100);
        const std::string path = finish();
        EXPECT_NE(path, std::exchange(last, path)) << "it was too short to be kept";
        const Map document = Replay->read_full(path);
        EXPECT_EQ(count(document, "sp"), 2);
        ASSERT_EQ(count(document, "d"), 1);
        EXPECT_TRUE(document["won"].flag());
        EXPECT_EQ(document["winner"].integer(), 1);
        for (const Value& event : document["events"].list())
            if (event["k"].text() == "d") {
                EXPECT_EQ(event["ko"].text() + event["byn"].text(), "laserP1");
            }
    }
}

TEST_F(ReplayTest, TheLiveConnectionKeepsItsSeats) {
    const std::string path = play_short();
    Net->players = {{1, {"Ann"}}, {3, {"Bob"}}};
    Net->our_slot = 3;
    ASSERT_TRUE(Replay->play(path));
    EXPECT_EQ(Net->players.size(), 6u);
    EXPECT_TRUE(Net->is_spectating);
    EXPECT_EQ(Net->server_table().our_slot, 3);
    Replay->stop();
    EXPECT_EQ(Net->players[3].nick, "Bob");
    EXPECT_EQ(Net->our_slot, 3);
    EXPECT_TRUE(Game->opp_fields.empty());

    Replay->play(path);
    int gave_way = 0;
    Replay->gave_way.connect(this, [&] { ++gave_way; });
    const auto ask = Net->give_way;   // a copy, as the call sets Net->give_way back
    ask();                            // the room's next round
    EXPECT_EQ(gave_way, 1);
    EXPECT_EQ(Net->our_slot, 3);
}

TEST_F(ReplayTest, ClockAndEnd) {
    const std::string path = play_short(10);   // one second
    int finished = 0;
    Replay->replay_finished.connect(this, [&] { ++finished; });
    ASSERT_TRUE(Replay->play(path));
    EXPECT_EQ(Replay->duration_ms(), 1000);
    Replay->set_speed(2);
    advance_ms(650);
    EXPECT_EQ(finished, 0) << "400 ms after the end, at double speed";
    advance_ms(100);
    EXPECT_EQ(finished, 1);
    EXPECT_FALSE(Replay->playing);
    Replay->set_paused(true);
    Replay->seek(-50);
    advance_ms(500);
    EXPECT_EQ(Replay->current_ms(), 0) << "a jump while paused stays paused";
    EXPECT_TRUE(Replay->playing);
    Replay->restart();
    advance_ms(300);
    EXPECT_NEAR(Replay->current_ms(), 600, 20) << "the speed stays";
    Replay->seek(1e9);
    EXPECT_EQ(Replay->progress(), 1);
    Replay->stop();
    Replay->restart();
    EXPECT_FALSE(Replay->playing);
    EXPECT_FALSE(Replay->play("replays/none.json"));
}

TEST_F(ReplayTest, FightsStartFromTheirOpening) {
    Net->versus_mode = true;
    Net->vs_seats = {1, 3};   // of the match before
    Net->vs_hp = {{1, 100}, {2, 100}};
    Net->vs_chars = {{1, "volt"}, {2, "ember"}};
    Net->vs_round = 1;
    begin({}, 2);
    advance_ms(1000);
    Net->vs_hp = {{1, 100}, {2, 40}};
    Net->vs_state.emit(1);
    Net->vs_meter_state.emit(2, 0.5f);
    Net->vs_char_changed.emit(2, "volt");
    advance_ms(1000);
    Net->vs_winner = 1;
    Net->vs_match_over.emit(1);
    advance_ms(1000);
    const std::string path = finish();
    ASSERT_TRUE(Replay->play(path));
    Replay->seek(2500);
    EXPECT_EQ(Net->vs_hp[2], 40);
    EXPECT_EQ(Net->vs_seats, (std::vector{1, 2}));
    EXPECT_EQ(Net->vs_meters[2], 0.5f);
    EXPECT_EQ(Net->vs_winner, 1);
    EXPECT_EQ(Net->vs_chars[2], "volt");
    Replay->seek(500);
    EXPECT_EQ(Net->vs_hp[2], 100);
    EXPECT_TRUE(Net->vs_meters.empty());
    EXPECT_EQ(Net->vs_winner, 0);
    EXPECT_EQ(Net->vs_chars[2], "ember");
}

}   // namespace
