#include "records_fixture.h"
#include "base/clock.h"
#include "platform/system/files.h"
#include "ui/records/replay_bar.h"
#include "ui/records/replays.h"

struct ReplaysTest : RecordsTest {
    ReplaysTest() {
        List events;
        for (int i = 0; i < 600; ++i)
            events.push_back(Map{{"k", "sp"}, {"t", i * 100}, {"to", 1}, {"c", -1}, {"fr", 2}});
        events.push_back(Map{{"k", "d"}, {"t", 60000}, {"s", 1}});
        ReplayFiles::write(
            path, {{"date", 9}, {"duration_ms", 60000},
                      {"players", Map{{"1", Map{{"nick", "Ann"}}}, {"2", Map{{"nick", "Bob"}}}}}, {"events", events}});
    }
    ReplayBar* bar() const {   // also while it hides
        ReplayBar* found = nullptr;
        main->walk([&](Control& c) {
            if (auto* one = dynamic_cast<ReplayBar*>(&c)) found = one;
            return !found;
        });
        return found;
    }

    const std::string path = ReplayFiles::path_of(9);
};

TEST_F(ReplaysTest, WatchedByKeysAndLeft) {
    Screen* const before = main->screens->current();
    main->records->replays->play("replays/none.json");
    EXPECT_EQ(main->screens->current(), before);
    main->records->replays->play(path);
    frame();
    ASSERT_TRUE(bar());
    EXPECT_EQ(main->screens->current(), main->game_view.get());

    press(Key::right);
    press(Key::right);
    frame();
    EXPECT_NEAR(Replay->current_ms(), 20000, 100);
    press(Key::left);
    press(Key::space);
    frame();
    const double at = Replay->current_ms();
    advance_ms(500);
    EXPECT_EQ(Replay->current_ms(), at);
    press(Key::space);
    advance_ms(4000);
    EXPECT_FALSE(bar()->visible()) << "it fades after three seconds";
    press(Key::right);
    advance_ms(200);
    EXPECT_TRUE(bar()->visible());
    advance_ms(4000);
    ASSERT_FALSE(bar()->visible());
    const double before_tap = Replay->current_ms();
    for (const Event::Kind kind : {Event::press, Event::release})
        send({.kind = kind, .finger = 0, .at = {1000, 55}, .button = 1});
    frame();
    EXPECT_TRUE(bar()->visible());
    EXPECT_NEAR(Replay->current_ms(), before_tap, 500) << "a finger that brings it back doesn't jump";

    press(Key::escape);
    frame();
    EXPECT_FALSE(bar());
    EXPECT_EQ(main->screens->current(), before);
    EXPECT_FALSE(Net->is_spectating);
}

// Fault: without a file dialog of the system, a copy that was just saved could not be opened.
TEST_F(ReplaysTest, ACopyIsFoundWhereItWasSaved) {
    const std::string copy = Replay->export_replay(path, {ReplayDeck::copy_folders().back()});
    main->records->replays->sharing.choose_here.emit();
    frame();
    EXPECT_TRUE(find_text(copy.substr(copy.rfind('/') + 1)));
}

TEST_F(ReplaysTest, ItsEndSaysWhoWon) {
    main->records->replays->play(path);
    Replay->seek_to(1);
    advance_ms(1000);
    EXPECT_FALSE(Replay->playing);
    EXPECT_TRUE(says("BOB WINS"));
    resize({390, 844});   // the phone is turned
    advance_ms(100);
    EXPECT_TRUE(says("BOB WINS") && bar());
    press(Key::space);
    advance_ms(100);
    EXPECT_TRUE(Replay->playing);
    EXPECT_FALSE(says("BOB WINS"));
}

// Fault: the key that lets a replay stand still began it anew, when its end came just then.
TEST_F(ReplaysTest, ItsEndIsSeenBeforeItHearsPresses) {
    main->records->replays->play(path);
    Replay->seek(58000);
    ASSERT_TRUE(wait_for("BOB WINS"));
    for (const bool seen : {false, true}) {
        press(Key::space);
        frame();
        EXPECT_EQ(Replay->playing, seen);
        advance_ms(1000);
    }
}

// A whole round against five players of a server, watched again in the same room.
TEST_F(RecordsTest, RoundOnAServerLooksTheSame) {
    server.on_line = [](auto&, auto&) { return false; };
    const Lines others = {"Bob", "Cid", "Dan", "Eve", "Fay"};
    for (const std::string& nick : others) server.join(nick);
    Net->connect_to_server("127.0.0.1", server.port(), "Ann", "", Protocol::MODE_ZELVARIN);
    ASSERT_TRUE(wait_until([] { return Net->our_slot > 0 && Net->players.size() == 6; }));
    const int own = Net->our_slot;
    int64_t start = 0;
    Net->newgame.connect(&ear, [&] { start = now_ms(); });
    server.act("Bob", "startgame 1 $");
    ASSERT_TRUE(wait_until([] { return Game->in_game; }));

    struct Moment {
        double ms;
        std::map<int, Field> boards;
    };
    std::vector<Moment> moments;
    Random random(3);
    for (int i = 0; i < 10; ++i) {
        for (const std::string& nick : others) {
            Field board{};
            for (size_t cell = 264 - size_t(random.range(12, 150)); cell < board.size(); ++cell)
                board[cell] = uint8_t(random.range(0, 5));
            const auto seat = std::find_if(Net->players.begin(), Net->players.end(),
                [&](const auto& player) { return player.second.nick == nick; });
            server.act(nick, Protocol::encode_field_full_zelvarin(seat->first, board));
        }
        Game->slam(i % 2 ? 1 : -1);
        Game->hard_drop();
        settle();
        Moment now{double(now_ms() - start), Game->opp_fields};
        now.boards[own] = Game->field;
        for (const auto& [seat, board] : now.boards) ASSERT_NE(board, Field{}) << seat;
        moments.push_back(now);
        frame(), frame();
    }
    for (const std::string& nick : others) server.act(nick, "playerlost $");
    ASSERT_TRUE(wait_until([] { return !Game->in_game; }));
    ASSERT_TRUE(wait_until([] { return file_size(Replay->last_saved_path) > 0; }));

    ASSERT_TRUE(Replay->play(Replay->last_saved_path));
    for (const Moment& moment : moments) {
        while (Replay->current_ms() < moment.ms) frame();
        EXPECT_EQ(Game->opp_fields, moment.boards) << "after playing " << moment.ms << " ms";
    }
    for (const size_t i : {8, 2, 5, 0, 9, 1, 7, 3, 6, 4}) {
        Replay->seek(moments[i].ms);
        EXPECT_EQ(Game->opp_fields, moments[i].boards) << "after a jump to " << moments[i].ms << " ms";
    }
    Replay->stop();
    EXPECT_EQ(Net->our_slot, own);
    EXPECT_EQ(Net->players.size(), 6u);
    EXPECT_TRUE(Replay->list()[0].won.value_or(false));
}
