// The roads from a cold start, by keys, pad, mouse and fingers alone.
#include "support/shell_fixture.h"
#include "ui/lobby/lobby.h"
#include "ui/play/game_view.h"
#include "ui/shell/rail.h"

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

TEST_P(RoadTest, RoomByName) {
    log_in();
    ASSERT_TRUE(wait_until([this] { return playing_in(*main, "#Cookies") > 0; }));
    const bool steers = GetParam() == By::keys || GetParam() == By::pad;
    const auto step = [this](std::string_view action, int button) { GetParam() == By::keys ? press(action), frame() : press_pad(button); };
    if (GetParam() == By::touch) main->shell->rail()->set_open(true), frame();   // as a swipe does
    if (!steers) choose("rail rooms");
    for (int pages = 0; steers && main->shell->at() != "rooms" && pages < 9; ++pages) GetParam() == By::keys ? press(Key::page_up), frame() : press_pad(Pad::left_shoulder);   // the lobby lies behind them
    ASSERT_EQ(main->shell->at(), "rooms");
    if (!steers) {
        choose("search");
        type("snip");
        advance_ms(100);
        EXPECT_FALSE(named("join Cookies"));
    }
    server.join("Eve", "Sniper");
    Net->request_channels();
    ASSERT_TRUE(wait_until([this] { return named("join Sniper"); }));
    for (int steps = 0; steers && focused() != "join Sniper" && steps < 9; ++steps) step("ui_down", Pad::down);
    choose("join Sniper");
    EXPECT_TRUE(wait_until([this] { return Net->current_channel == "Sniper" && main->shell->shows("lobby"); }));
}
