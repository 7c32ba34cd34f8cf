#include "records_fixture.h"
#include "platform/system/files.h"
#include "platform/system/headless.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/play/game_view.h"
#include "ui/records/records.h"
#include "ui/records/replay_bar.h"
#include "ui/records/replays.h"

class ReplaysTest : public RecordsTest {
protected:
    ReplaysTest() {
        List events;
        for (int i = 0; i < 600; ++i) events.push_back(Map{{"k", "sp"}, {"t", i * 100}, {"to", 1}, {"c", -1}, {"fr", 2}});
        ReplayFiles::write(path, {{"date", 9}, {"duration_ms", 60000}, {"players", Map{{"1", Map{{"nick", "Ann"}}}, {"2", Map{{"nick", "Bob"}}}}}, {"events", events}});
        main = &scene.root().add<MainScreen>();
        main->start();
        screen.frame();
    }
    ~ReplaysTest() override {
        scene.root().clear();
        screen.frame();
    }
    ReplayBar* bar() const {
        ReplayBar* found = nullptr;
        main->walk([&](Control& c) {
            if (auto* one = dynamic_cast<ReplayBar*>(&c)) found = one;
            return !found;
        });
        return found;
    }

    const std::string path = ReplayFiles::path_of(9);
    Headless screen;
    MainScreen* main;
};

TEST_F(ReplaysTest, WatchedByKeysAndLeft) {
    Screen* const before = main->screens->current();
    main->records->replays->play("replays/none.json");
    EXPECT_EQ(main->screens->current(), before);
    main->records->replays->play(path);
    screen.frame();
    ASSERT_TRUE(bar());
    EXPECT_EQ(main->screens->current(), main->game_view.get());

    screen.press(Key::right);
    screen.press(Key::right);
    screen.frame();
    EXPECT_NEAR(Replay->current_ms(), 20000, 100);
    screen.press(Key::left);
    screen.press(Key::space);
    screen.frame();
    const double at = Replay->current_ms();
    screen.advance_ms(500);
    EXPECT_EQ(Replay->current_ms(), at);
    screen.press(Key::space);
    screen.advance_ms(4000);
    EXPECT_FALSE(bar()->visible()) << "it fades after three seconds";
    screen.press(Key::right);
    screen.advance_ms(200);
    EXPECT_TRUE(bar()->visible());

    screen.press(Key::escape);
    screen.frame();
    EXPECT_FALSE(bar());
    EXPECT_EQ(main->screens->current(), before);
    EXPECT_FALSE(Net->is_spectating);
}
