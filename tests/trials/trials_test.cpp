// The trials as players go through them, and that nothing of them stays behind.
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"
#include "game/zodiac.h"
#include "platform/system/files.h"
#include "support/main_screen_fixture.h"
#include "ui/field/opponents_god.h"
#include "ui/frame/screens.h"
#include "ui/frame/server_links.h"
#include "ui/play/game_over.h"
#include "ui/play/game_view.h"
#include "ui/play/round_flow.h"
#include "ui/solo/solo_start.h"
#include "ui/trials/star_dust.h"
#include "ui/trials/zodiac_trials.h"

namespace {

struct TrialsTest : MainScreenTest {
    void open_trials(int cleared, bool seen = true) {
        if (!main) {
            services = std::make_unique<Services>();
            Settings->nick_chosen = true;
            open();
            resize({640, 430});
            set_frame_ms(100);
        }
        Settings->zodiac_cleared = cleared;
        Settings->zodiac_intro_seen = seen;
        main->trials->start();
        advance_ms(500);
    }
    static bool on_map() { return says("gods ascended"); }
    void press_on(const char* action, const std::function<bool()>& until) {
        for (int presses = 0; presses < 20 && !until(); ++presses) {
            advance_ms(1100);
            if (!until()) press(action);
            frame();
        }
        EXPECT_TRUE(until());
    }
    void fight() {
        press("ui_accept");
        press_on("ui_accept", [] { return Game->in_game; });
    }
    void lose() {
        Game->field.fill(GameRules::CONCRETE);
        Game->active = {};
        for (int i = 0; i < 100 && Game->in_game; ++i) frame();
        frame();
    }
};

}

TEST_F(TrialsTest, PadOrKeysAloneLeadThroughThem) {
    for (const bool pad : {true, false}) {
        open_trials(0, false);
        set_pad(pad);
        const auto act = [&](Pad::Button button, Key key) {
            if (!pad) return press(key);
            send({.kind = Event::pad_down, .button = button});
            send({.kind = Event::pad_up, .button = button});
        };
        const auto go_on = [&](const std::function<bool()>& until) {
            for (int presses = 0; presses < 20 && !until(); ++presses) {
                advance_ms(1100);
                if (!until()) act(Pad::a, Key::space);
                frame();
            }
            ASSERT_TRUE(until());
        };
        EXPECT_TRUE(says("SKIP"));
        go_on(on_map);
        EXPECT_TRUE(Settings->zodiac_intro_seen);
        act(Pad::a, Key::enter);
        frame();
        EXPECT_FALSE(on_map());
        go_on([] { return Game->in_game; });
        EXPECT_EQ(Game->trial.god->current_god_idx(), 0);
        EXPECT_TRUE(part<GodBox>());
        lose();
        EXPECT_FALSE(main->game_view->showing());
        for (int i = 0; i < 4; ++i) {
            act(Pad::a, Key::space);
            frame();
        }
        EXPECT_FALSE(on_map()) << "the last presses of a fight lead nowhere";
        go_on(on_map);
        EXPECT_EQ(Settings->zodiac_cleared, 0);
        act(Pad::b, Key::escape);
        frame();
        EXPECT_FALSE(main->trials->showing());
        EXPECT_EQ(Palette->current_theme, Settings->theme);
    }
}

// Fault: a press that was meant for the god's last words began the next fight.
TEST_F(TrialsTest, TheMapIsSeenBeforeItHearsPresses) {
    open_trials(0);
    fight();
    lose();
    for (int i = 0; i < 600 && !on_map(); ++i) frame();
    for (int i = 0; i < 3; ++i) press("ui_accept"), advance_ms(200);
    EXPECT_TRUE(on_map());
    advance_ms(500);
    press("ui_accept");
    frame();
    EXPECT_FALSE(on_map());
}

TEST_F(TrialsTest, TheLastVictoryOpensThePantheon) {
    open_trials(11);
    fight();
    Game->end_game(true);
    frame();
    EXPECT_EQ(Settings->zodiac_cleared, Zodiac::GODS);
    EXPECT_FALSE(Palette->theme_locked("Zodiac"));
    press_on("ui_accept", on_map);
    EXPECT_TRUE(says("REPLAY ENDING"));

    press("ui_up");
    fight();
    EXPECT_EQ(Game->trial.stage(), Zodiac::PANTHEON);
    advance_ms(3000);
    lose();
    EXPECT_TRUE(says("NEW BEST!"));
    EXPECT_GE(Settings->pantheon_best, 3);

    press_on("ui_accept", on_map);
    for (int i = 0; i < 3; ++i) press("ui_down");   // to a god who is defeated already
    fight();
    EXPECT_LT(Game->trial.stage(), Zodiac::GODS - 1);
    Game->end_game(true);
    frame();
    EXPECT_EQ(Settings->zodiac_cleared, Zodiac::GODS);
}

// Faults: a timer of the result fired after the player had left the trials; the last fight's tint stayed on his own
// theme.
TEST_F(TrialsTest, NothingStaysOfThemWhereverOneLeaves) {
    const std::pair<const char*, Fn> places[] = {{"map", [] {}},
        {"speech", [this] { press("ui_accept"), advance_ms(2000); }}, {"fight", [this] { fight(); }},
        {"loss", [this] { fight(), lose(); }}, {"victory", [this] { fight(), Game->end_game(true), frame(); }},
        {"slides", [this] { press("ui_up"), press("ui_accept"), frame(); }}};
    const std::pair<const char*, Fn> ways[] = {{"the front", [this] { main->screens->show_front(); }},
        {"a room", [this] { main->screens->show_lobby(); }},
        {"another game", [this] { main->solo->start("marathon"); }}};
    open_trials(3);
    main->screens->show_front();
    std::string own = "Retro";
    for (auto& [place, go] : places)
        for (auto& [way, leave] : ways) {
            own = own == "Retro" ? "Zodiac" : "Retro";
            Palette->apply_theme(own);
            open_trials(3);
            go();
            if (own == "Retro") main->screens->rebuild();   // as for a new language or a turned phone
            frame();
            Screen* const there = main->screens->current();
            EXPECT_TRUE(there == main->trials.get() || Game->in_game) << place;
            leave();
            frame();
            const Screen* const screen = main->screens->current();
            const std::string theme = Palette->current_theme;
            const Color tint = Palette->backdrop_tint;
            const bool plays = Game->in_game;
            set_frame_ms(900);
            advance_ms(9000);
            set_frame_ms(100);
            EXPECT_EQ(main->screens->current(), screen) << place << " to " << way;
            EXPECT_EQ(Game->in_game, plays) << place << " to " << way;
            EXPECT_EQ(Game->solo_mode == "zodiac" && Game->in_game, false) << place << " to " << way;
            EXPECT_FALSE(part<GodBox>()) << place << " to " << way;
            EXPECT_FALSE(main->round->lead()) << place << " to " << way;
            EXPECT_EQ(theme, own) << place << " to " << way;
            EXPECT_EQ(tint, Color()) << place << " to " << way;
            if (Game->in_game) main->game_over->leave();
            frame();
        }
}

TEST_F(TrialsTest, AThemeChosenMeanwhileStays) {
    open_trials(3);
    Palette->apply_theme("Crimson");
    main->screens->show_front();
    frame();
    EXPECT_EQ(Palette->current_theme, "Crimson");
}

// A god who has just won needs no introduction: any press leads to the fight. Later he introduces himself again.
TEST_F(TrialsTest, ASecondTrialBeginsAsTheFirst) {
    const auto presses = [this] {   // from the map to the fight
        press("ui_accept");
        int count = 0;
        for (; count < 20 && !Game->in_game; ++count) {
            advance_ms(1100);
            if (!Game->in_game) press("ui_accept");
            frame();
        }
        return count;
    };
    open_trials(3);
    const int fresh = presses();
    lose();
    press_on("ui_accept", on_map);
    EXPECT_LT(presses(), fresh);
    main->screens->show_front();
    frame();
    for (const bool leaves : {false, true}) {
        open_trials(3);
        EXPECT_EQ(presses(), fresh) << leaves;
        lose();
        press_on("ui_accept", on_map);
        if (leaves) main->screens->show_front(), frame(), open_trials(3);
        else press("ui_accept"), frame(), press("ui_cancel"), frame();   // sees the introduction, and leaves again
        EXPECT_EQ(presses(), fresh) << leaves;
        main->screens->show_front();
        frame();
    }
}

TEST_F(TrialsTest, DustLiesWhereAPictureIsBright) {
    Pixels half(320, 180);
    for (int y = 0; y < half.height; ++y)
        for (int x = 0; x < half.width; ++x) half.set(x, y, x < 160 ? Color() : Color{0, 0, 0});
    const std::string path = folder.path + "/god.png";
    write_file(path, encode_png(half));
    StarDust dust;
    dust.load(&ear, path, 900, {});
    frame();
    EXPECT_EQ(dust.grains.size(), 900u);
    for (const auto& grain : dust.grains) EXPECT_LT(grain.to.x, 0.5f);
}

// Fault: the end of the trials' theme closed the question for the player's name, and the link led nowhere.
TEST_F(TrialsTest, AFriendsLinkLeadsOutOfThem) {
    open_trials(3);
    Settings->nick = "Player";
    main->links->open("zelvx://127.0.0.1:9/duel");
    advance_ms(300);
    EXPECT_TRUE(says("YOUR NAME") && !on_map());
}
