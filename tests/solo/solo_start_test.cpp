// From the front menu into a game alone, and back.
#include "core/settings.h"
#include "game/game.h"
#include "support/online_fixture.h"
#include "ui/connect/carousel.h"
#include "ui/frame/whats_new.h"
#include "ui/play/game_over.h"
#include "ui/solo/map_summary.h"
#include "ui/solo/solo_start.h"

namespace {

struct SoloStartTest : MainScreenTest {
    void begin() {
        services = std::make_unique<Services>();
        Settings->whatsnew_seen = WHATS_NEW_ID;
        Settings->nick_chosen = true;
        open();
    }
    void push(Pad::Button button) {
        send({.kind = Event::pad_down, .button = button});
        send({.kind = Event::pad_up, .button = button});
        advance_ms(100);   // nobody presses faster
    }
    void steer_by_pad(std::string_view words, Pad::Button way) {
        for (int steps = 0; steps < 60; ++steps) {
            Control* const at = find_text(words);
            if (at && scene.focus() && (at == scene.focus() || scene.focus()->contains(at))) return;
            push(way);
        }
        FAIL() << "no way leads to: " << words;
    }
    void tap(std::string_view words) {   // with a finger
        Control* const at = find_text(words);
        ASSERT_TRUE(at) << "nothing on the screen says: " << words;
        const Vec2 place = at->rect_in(scene.root()).center();
        send({.kind = Event::press, .finger = 0, .at = place, .button = 1});
        send({.kind = Event::release, .finger = 0, .at = place, .button = 1});
        frame();
        advance_ms(300);
    }
    void choose(int steps) {   // in the choice of game types, by keys
        for (int i = 0; i < steps; ++i) {
            press("ui_right");
            frame();
        }
        press("ui_accept");
        frame();
        frame();
    }
    void open_by_keys(int steps) {
        steer_to_text("PLAY SOLO");
        press("ui_accept");
        frame();
        frame();
        ASSERT_TRUE(says("CHOOSE GAME TYPE"));
        choose(steps);
    }
    static constexpr int SPECIALS = 1, MAP = 3, MARATHON = 7;   // steps from the first game
};

}

TEST_F(SoloStartTest, MarathonToTheHighScoreByKeys) {
    begin();
    open_by_keys(MARATHON);
    ASSERT_TRUE(says("rack up the highest score"));
    press("ui_accept");
    frame();
    ASSERT_TRUE(Game->playing && Game->marathon);
    Game->score = 4200;
    for (int drops = 0; Game->in_game && drops < 80; ++drops) {
        press("hard_drop");
        advance_ms(100);
    }
    ASSERT_TRUE(wait_for("MARATHON — NEW BEST!"));
    advance_ms(1000);   // sooner, presses may be meant for the run
    press(Key::enter);
    frame();
    EXPECT_FALSE(main->popups->any_open());
    EXPECT_EQ(Game->scores.all().size(), 1u);
    advance_ms(2000);
    press(Key::enter);
    frame();
    EXPECT_TRUE(Game->playing && Game->marathon) << "PLAY AGAIN";
}

TEST_F(SoloStartTest, MarathonToTheHighScoreByPad) {
    set_pad(true);
    begin();
    frame();
    steer_by_pad("PLAY SOLO", Pad::down);
    push(Pad::a);
    frame();
    for (int i = 0; i < MARATHON; ++i) push(Pad::right);
    push(Pad::a);
    frame();
    ASSERT_TRUE(says("rack up the highest score"));
    steer_by_pad("START", Pad::down);
    push(Pad::a);
    ASSERT_TRUE(Game->playing && Game->marathon);
    Game->score = 4200;
    for (int drops = 0; Game->in_game && drops < 80; ++drops) {
        push(Pad::y);
        advance_ms(100);
    }
    ASSERT_TRUE(wait_for("MARATHON — NEW BEST!"));
    advance_ms(1000);   // sooner, presses may be meant for the round
    push(Pad::a);
    EXPECT_EQ(Game->scores.all().size(), 1u);
    set_pad(false);
}

TEST_F(SoloStartTest, FiveCpuPlayersByPointer) {
    begin();
    click_text("PLAY SOLO");
    frame();
    for (int i = 0; i < SPECIALS; ++i) {
        click_text("›");
        advance_ms(300);
    }
    click_text("SELECT");
    frame();
    ASSERT_TRUE(says("fire them at opponents"));
    click_text("›");
    advance_ms(300);
    click_text("3 bots");
    advance_ms(300);
    click_text("5 bots");
    advance_ms(300);
    click_text("START");
    frame();
    EXPECT_TRUE(Game->playing);
    EXPECT_EQ(Game->bots.size(), 5u);
    EXPECT_EQ(Settings->solo_bots, 5);
}

TEST_F(SoloStartTest, FiveCpuPlayersByKeys) {
    begin();
    open_by_keys(SPECIALS);
    const auto push = [this](std::string_view action) {
        press(action);
        advance_ms(250);
    };
    push("ui_right");   // to the second page
    ASSERT_TRUE(says("CPU OPPONENTS"));
    push("ui_accept");   // opens the list at "3 bots"
    push("ui_down");
    push("ui_down");
    push("ui_accept");
    steer_to_text("START");
    push("ui_up");
    EXPECT_TRUE(scene.focus() == find_text("Normal")) << "the speed lies above";
    push("ui_down");
    push("ui_accept");
    EXPECT_TRUE(Game->playing);
    EXPECT_EQ(Game->bots.size(), 5u);
}

TEST_F(SoloStartTest, CpuPlayersOnAPhone) {
    resize({1600, 720});
    set_phone(true);
    begin();
    frame();
    tap("PLAY OFFLINE");
    for (int i = 0; i < SPECIALS + 2; ++i) tap("›");   // on phones the game for two players comes first, too
    tap("SELECT");
    ASSERT_TRUE(says("NO special blocks"));
    tap("START");
    EXPECT_TRUE(Game->playing);
    EXPECT_EQ(Game->bots.size(), 3u);
    EXPECT_FALSE(Game->solo_specials);
}

TEST_F(SoloStartTest, BackLeadsToWhereThePlayerCameFrom) {
    begin();
    open_by_keys(MAP);
    ASSERT_TRUE(says("designed by"));
    const std::string map = Game->map.chosen()["name"].text();
    press("ui_accept");   // CONTINUE
    frame();
    frame();
    ASSERT_TRUE(says("same designed field"));
    press("ui_cancel");
    frame();
    frame();
    EXPECT_TRUE(says("designed by") && says(map)) << "the same map";
    press("ui_cancel");
    frame();
    frame();
    EXPECT_TRUE(main->carousel->is_open());
    press("ui_cancel");
    frame();
    frame();
    EXPECT_FALSE(main->popups->any_open());
}

TEST_F(SoloStartTest, AMapForAll) {
    begin();
    open_by_keys(MAP);
    const Map map = Game->map.chosen();
    press("ui_accept");
    frame();
    frame();
    click_text("START");
    frame();
    EXPECT_TRUE(Game->map.on && Game->solo_specials);
    EXPECT_EQ(Game->map.name, map["name"].text());
    EXPECT_EQ(Game->bots.size(), 3u);
}

// Fault: nobody could play for the best scores that each map has.
TEST_F(SoloStartTest, AMapAloneHasScores) {
    begin();
    Settings->solo_bots = 0;
    open_by_keys(MAP);
    const std::string map = Game->map.chosen()["name"].text();
    press("ui_accept");
    frame();
    frame();
    click_text("START");
    frame();
    EXPECT_EQ(Game->solo_mode, "map");
    EXPECT_EQ(Game->map.name, map);
    EXPECT_TRUE(Game->bots.empty());
}

TEST_F(OnlineTest, AGameAloneLeavesTheServer) {
    log_in();
    main->solo->start("marathon");
    frame();
    EXPECT_FALSE(Net->is_connected_to_server());
    EXPECT_TRUE(Game->playing && on_game_screen());
    EXPECT_TRUE(says("Left the server for solo play."));
    advance_ms(5000);
    EXPECT_FALSE(Net->is_connected_to_server()) << "no reconnection";
    EXPECT_TRUE(Game->playing && on_game_screen());
}

TEST(MapSummary, TellsWhatTheMapHas) {
    const auto summary = [](const Map& map) { return map_summary(map).code; };
    EXPECT_EQ(
        summary({{"sd", List{120}}}), "[b]Sudden death[/b]\nGarbage starts after 120 s,\nthen +1 line every 30 s.");
    EXPECT_NE(summary({{"sd", List{180, 2, 20}}}).find("then +2 lines every 20 s."), std::string::npos);
    const std::string mixed = summary({{"rules", List{1, 1, 10, 2, 0, 18, 1}}, {"block", List{0, 0, 0, 0, 0, 1, 1}},
        {"special", List{0, 0, 0, 0, 0, 0, 0, 0, 0}}});
    EXPECT_NE(
        mixed.find(
            "Speed: +10 levels every 1 line  [color=#ff9c1e]⚡ ramps up fast[/color]\nSpecial every 2 lines\nInventory size: 18\n\n[b]Piece mix[/b]\nT 50%, I 50%"),
        std::string::npos)
        << mixed;
    EXPECT_EQ(mixed.find("Special mix"), std::string::npos);
}
