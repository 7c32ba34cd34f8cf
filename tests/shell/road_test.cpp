// The roads from a cold start, by keys, pad, mouse and fingers alone.
#include "support/shell_fixture.h"
#include "ui/lobby/lobby.h"
#include "ui/play/game_view.h"

enum class By { keys, pad, mouse, touch };
struct RoadTest : ShellTest, testing::WithParamInterface<By> {
    RoadTest() {
        close();
        if (GetParam() == By::pad) set_pad(true);
        if (GetParam() == By::touch) set_phone(true), resize({206, 447});
        open_shell();
    }
    void choose(const std::string& name) {         // keys and pads are on it already: it is what the page is for
        ASSERT_TRUE(wait_until([&] { return named(name) && named(name)->shown(); })) << name;
        advance_ms(900);
        if (GetParam() == By::mouse) click(*named(name));
        else if (GetParam() == By::touch) tap(*named(name));
        else {
            ASSERT_EQ(focused(), name);
            GetParam() == By::keys ? press(Key::enter) : press_pad(Pad::a);
        }
        frame();
    }
    void play_a_round() {
        for (const char* nick : {"Bob", "Cid"}) server.act(nick, "ready 1");
        ASSERT_TRUE(wait_until([this] { return main->round->in_progress && main->game_view->showing(); }));
        play_to_the_top();
        server.act("Bob", "playerlost $");
        ASSERT_TRUE(wait_until([this] { return !main->round->in_progress; }));
    }
};
INSTANTIATE_TEST_SUITE_P(, RoadTest, testing::Values(By::keys, By::pad, By::mouse, By::touch));

TEST_P(RoadTest, QuickMatchAndRematch) {
    log_in();
    main->shell->go("home");
    frame();
    choose("quick");
    ASSERT_TRUE(wait_until([this] { return Net->current_channel == "Pure" && main->shell->shows("lobby"); }));
    choose("ready");
    play_a_round();
    ASSERT_TRUE(wait_until([this] { return main->shell->shows("result"); }));
    choose("again");
    play_a_round();
}
