#include "app/play_screen.h"
#include "app/round_layout.h"
#include "app/services.h"
#include "base/log.h"
#include "core/settings.h"
#include "game/game.h"
#include "platform/system/headless.h"
#include "platform/system/system.h"
#include <gtest/gtest.h>
#include <thread>

namespace {

struct PlayTest : testing::Test, Headless {
    struct Ear : Owner {} ear;
    Services services;
    int warnings = log_warnings();

    ~PlayTest() override {
        scene.root().clear();
        frame();
        EXPECT_EQ(log_warnings(), warnings);
    }
    PlayScreen& open(PlayOptions options) { return scene.root().add<PlayScreen>(std::move(options)); }
    template <class T> static T& part() {          // the first control of that kind
        T* found = nullptr;
        scene.root().walk([&found](Control& control) {
            if (!found) found = dynamic_cast<T*>(&control);
            return !found;
        });
        return *found;
    }
    static bool says(std::string_view words) {     // somewhere on the screen
        bool found = false;
        scene.root().walk([&](Control& control) {
            if (const auto* label = dynamic_cast<Label*>(&control)) found |= label->shown() && label->text().find(words) != std::string::npos;
            return true;
        });
        return found;
    }
    bool wait_for(std::string_view words) {        // other programs and sockets take real time
        for (int frames = 0; !says(words) && frames < 3000; ++frames) {
            frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return says(words);
    }
};

int filled(const Field& field) {
    return int(std::count_if(field.begin(), field.end(), [](int value) { return value != 0; }));
}

// Colours of the picture that are bright and saturated: blocks.
int block_pixels(const Pixels& picture, Rect part) {
    int count = 0;
    for (int y = int(part.y); y < int(part.bottom()); ++y)
        for (int x = int(part.x); x < int(part.right()); ++x) {
            const Hsv color = picture.at(x, y).hsv();
            count += color.saturation > 0.5f && color.value > 0.7f;
        }
    return count;
}

}

TEST_F(PlayTest, ARoundByKeysShowsLockedPieces) {
    Game->round_seed = 11;
    open({.cpu_players = 0, .specials = false});
    frame();
    ASSERT_TRUE(Game->playing);
    for (int piece = 0; piece < 6; ++piece) {
        for (int step = 0; step < 5; ++step) press(piece % 2 ? "move_left" : "move_right");
        press("hard_drop");
        advance_ms(1200);
    }
    EXPECT_EQ(filled(Game->field), 24);
    EXPECT_GT(block_pixels(picture(), part<BoardView>().board_rect_global()), 24 * 300);

    for (int drops = 0; Game->in_game && drops < 40; ++drops) {   // up to the top
        press("hard_drop");
        advance_ms(1200);
    }
    EXPECT_FALSE(Game->in_game);
    advance_ms(7000);
    EXPECT_TRUE(Game->playing) << "the next round begins by itself";
}

TEST_F(PlayTest, SpecialBlocksAgainstFiveCpuPlayers) {
    resize({320, 215});                            // the rules count here, not the picture
    Game->round_seed = 3;
    open({});
    int rounds = 0;
    Game->game_ended.connect(&ear, [&rounds] { ++rounds; });
    for (int second = 0; rounds < 2 && second < 1200; ++second) {
        if (Game->playing) press(second % 2 ? "hard_drop" : "special_fire");
        advance_ms(1000);
    }
    EXPECT_EQ(rounds, 2);
}

TEST_F(PlayTest, TheFirstRoundWaitsForThePlayerAndPausesStopIt) {
    open({.greeting = true});
    const auto time_stands = [this] {
        const int row = Game->active.row;
        advance_ms(3000);
        return Game->active.row == row;
    };
    EXPECT_TRUE(time_stands());
    press(Key::enter);
    frame();
    EXPECT_FALSE(time_stands());
    press(Key::escape);
    EXPECT_TRUE(time_stands());
    hold(Key::space);                              // goes on; it also drops pieces, but not until it is pressed anew
    advance_ms(600);
    EXPECT_EQ(Game->pieces_dropped, 1);
    EXPECT_FALSE(time_stands());
    release(Key::space);

    Game->end_game(false);
    press(Key::escape);
    advance_ms(7000);
    EXPECT_TRUE(Game->in_game) << "the next round has come";
    EXPECT_TRUE(time_stands()) << "and waits as well";

    // Fault: closed and opened within a frame, the card lay over a running round.
    press(Key::escape);
    press(Key::escape);
    EXPECT_TRUE(time_stands());
}

TEST_F(PlayTest, WhoIsOutBeginsAnewAtOnce) {
    resize({320, 215});
    open({});
    for (int drops = 0; !Game->dead && drops < 60; ++drops) {
        press("hard_drop");
        advance_ms(100);
    }
    ASSERT_TRUE(Game->dead);
    for (int ms = 0; !says("Next round") && ms < 5000; ms += 100) advance_ms(100);
    press(Key::enter);
    frame();
    EXPECT_FALSE(Game->dead);
    EXPECT_FALSE(says("Next round"));
}

// Fault: of an IPv6 address only the part before its first colon was dialled.
TEST(Room, AddressesAreRead) {
    const struct { const char *text, *host; int port; } cases[] = {{"pc", "pc", 9}, {"pc:80", "pc", 80}, {"pc:x", "pc", 9}, {"fd00::5", "fd00::5", 9}, {"::1", "::1", 9},
        {"[::1]:30999", "::1", 30999}, {"[fd00::5]", "fd00::5", 9}, {"10.0.0.1:99999", "10.0.0.1", 65535}, {"", "", 9}};
    for (auto [text, host, port] : cases) {
        const RoomAddress address(text, 9);
        EXPECT_EQ(address.host, host) << text;
        EXPECT_EQ(address.port, port) << text;
    }
}

// Fault: the own well changed its size and place whenever an opponent fell.
TEST_F(PlayTest, TheOwnWellStaysWhereItIs) {
    for (const Vec2 size : {Vec2{1280, 860}, Vec2{400, 800}}) {
        resize(size);
        scene.root().clear();
        open({});
        frame();
        const Rect before = part<BoardView>().board_rect_global(), others = part<Opponents>().rect();
        EXPECT_GT(before.w, 0.4f * scene.size().y * 12 / 22) << "it is large";
        while (Game->opp_fields.size() > 1) Net->player_left.emit(Game->opp_fields.rbegin()->first, "");
        frame();
        EXPECT_EQ(part<BoardView>().board_rect_global(), before);
        EXPECT_EQ(part<Opponents>().rect(), others);
    }
}

TEST(RoundLayout, EverythingFitsAndNothingOverlaps) {
    for (const Vec2 pixels : {Vec2{1280, 860}, Vec2{1920, 1080}, Vec2{1024, 700}, Vec2{900, 1000}, Vec2{2560, 1080}, Vec2{1000, 1000}, Vec2{400, 800}, Vec2{640, 430}})
        for (int count = 0; count <= 5; ++count) {
            const float unit = std::min(pixels.x / 1280, pixels.y / 860) * RoundLayout::scale_for(pixels);
            const Vec2 size = pixels * (1 / unit);
            const RoundLayout layout(size, count, count % 2 ? 0.06f : 0);
            const Rect parts[] = {layout.well, layout.numbers, layout.attacks, layout.opponents};
            for (const Rect& part : parts) {
                const auto where = fmt("%d x %d, %d opponents, part %d", int(pixels.x), int(pixels.y), count, int(&part - parts));
                EXPECT_TRUE(part.x >= 0 && part.y >= 0 && part.right() <= size.x && part.bottom() <= size.y) << where;
                EXPECT_GT(std::min(part.w, part.h), 60) << where;
                for (const Rect& other : parts) {
                    const bool apart = part.right() <= other.x || other.right() <= part.x || part.bottom() <= other.y || other.bottom() <= part.y;
                    EXPECT_TRUE(&other == &part || apart) << where;
                }
            }
        }
}

// The other game is a program of its own, since a program has one game.
TEST_F(PlayTest, TwoGamesPlayOverTheBuiltInHost) {
    resize({320, 215});
    auto& screen = open({.host = true, .port = 0});
    Process other;
    const std::string folder = program_path().substr(0, program_path().rfind('/'));
    ASSERT_TRUE(other.start({folder + "/headless_player", fmt("--join=127.0.0.1:%d", screen.port())}));

    int won = 0, seen = 0;
    Game->game_ended.connect(&ear, [&won](bool we_won) { won += we_won; });
    for (int frames = 0; won == 0 && frames < 30'000; ++frames) {
        frame();
        for (const auto& [seat, field] : Game->opp_fields) seen = std::max(seen, filled(field));
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    EXPECT_EQ(won, 1) << "the other player drops every piece in the middle";
    EXPECT_GT(seen, 20) << "and we watch it";

    for (int frames = 0; !Game->playing && frames < 1000; ++frames) frame();
    frame();
    other.stop();                                  // in the middle of the next round
    EXPECT_TRUE(wait_for("You win"));
    EXPECT_TRUE(wait_for("Waiting for players"));
}

TEST_F(PlayTest, WhoJoinsLearnsWhatIsWrong) {
    resize({640, 430});
    NetServer server;
    ASSERT_TRUE(server.start(0, "127.0.0.1"));
    const int port = server.port();
    auto& screen = open({.join = fmt("127.0.0.1:%d", port)});
    EXPECT_TRUE(wait_for("Waiting for players"));
    server.stop();
    EXPECT_TRUE(wait_for("The connection ended"));
    press(Key::enter);
    EXPECT_TRUE(wait_for("Nobody answers"));
    ASSERT_TRUE(server.start(port, "127.0.0.1"));
    press(Key::enter);
    EXPECT_TRUE(wait_for("Waiting for players"));
    screen.remove();
    frame();
    open({.host = true, .port = port});
    EXPECT_TRUE(wait_for("is taken"));
}
