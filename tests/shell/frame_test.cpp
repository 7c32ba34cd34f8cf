// HOME, PLAY and the frame around all pages: fingers, ways back, what turns by itself, what fits.
#include "support/shell_fixture.h"
#include "ui/connect/channel_browser.h"
#include "ui/connect/connect_screen.h"
#include "ui/connect/host_game.h"
#include "ui/connect/identify.h"
#include "ui/fight/fighter_picker.h"
#include "ui/fight/training.h"
#include "ui/help/nudges.h"
#include "ui/help/tips.h"
#include "ui/kit/popups.h"
#include "ui/kit/scenes/floating_pieces.h"
#include "ui/lobby/friends.h"
#include "ui/people/people.h"
#include "ui/play/touch_calibration.h"
#include "ui/records/replays.h"
#include "ui/records/solo_badges.h"
#include "ui/settings/death_fields.h"
#include "ui/shell/key_sheet.h"
#include "ui/shell/pages.h"
#include "ui/shell/rail.h"
#include "ui/solo/solo_start.h"
#include "ui/solo/two_players.h"

struct FrameTest : ShellTest {
    void on_phone(Vec2 pixels) {
        close();
        set_phone(true);
        resize(pixels);
        open_shell();
    }
    std::string title(std::string_view card) const {
        std::string text;
        named(card)->walk([&text](Control& control) {
            if (auto* label = dynamic_cast<Label*>(&control); label && text.empty()) text = label->text();
            return text.empty();
        });
        return text;
    }
    int changes(std::string_view card, int seconds) {
        int count = 0;
        std::string last = title(card);
        for (int i = 0; i < 2 * seconds; ++i) {
            advance_ms(500);
            const std::string now = title(card);
            count += std::exchange(last, now) != now;
        }
        return count;
    }
};

// Faults: a turned phone closed what was open, with all that had been typed, or left it wider than the screen, so that
// its buttons were out of reach.
TEST_F(FrameTest, ATurnedPhoneKeepsWhatIsOpen) {
    constexpr Vec2 UPRIGHT{390, 844}, FLAT{844, 390};
    on_phone(UPRIGHT);
    log_in();
    const std::pair<const char*, Fn> all[] = {
        {"a password", [this] { main->identify->open_dialog(); }},
        {"a host's game", [this] { main->host_game->open_dialog(); }},
        {"a server", [this] { main->connect_screen->open_connect_dialog(); }},
        {"all rooms", [this] { main->channel_browser->open(); }},
        {"game types", [this] { main->solo->open(); }},
        {"rules", [this] { main->solo->show_solo_rules("marathon"); }},
        {"CPU players", [this] { main->solo->show_bot_settings(true); }},
        {"a training", [this] { main->training->open(); }},
        {"two players", [this] { main->two_players->open(); }},
        {"fighters", [this] { open_fighter_picker(*main); }},
        {"hints", [this] { main->tips->show(); }},
        {"controls", [this] { main->calibration->open(); }},
        {"achievements", [this] { open_solo_achievements(*main->popups); }},
        {"replays", [this] { main->records->replays->show_list(); }},
        {"death fields", [this] { DeathFields::show_designer(*main); }},
        {"keys", [this] { open_key_sheet(*main, true); }},
    };
    for (const auto& [what, open] : all)
        for (const Vec2 turned : {FLAT, UPRIGHT}) {
            resize({turned.y, turned.x});
            frame();
            open();
            advance_ms(300);
            Popup* const opened = main->popups->top();
            resize(turned);
            advance_ms(300);
            ASSERT_TRUE(opened && main->popups->top() == opened) << what << (turned == FLAT ? ", flat" : ", upright");
            opened->walk([&](Control& part) {
                if (dynamic_cast<Button*>(&part) && part.visible()) {
                    const Rect at = part.rect_in(scene.root());
                    EXPECT_TRUE(at.x >= 0 && at.right() <= scene.size().x) << what << ": " << at.x << ", " << at.w;
                }
                return part.visible();
            });
            main->popups->close_all();
        }
    main->nudges->show_share_prompt();
    resize(FLAT);
    advance_ms(300);
    EXPECT_EQ(dynamic_cast<Dialog&>(*main->popups->top()).scroll().furthest().y, 0) << "all of it fits both ways";
}

// Fault: after a turn the small windows stood apart from the buttons that had opened them, and a pad had lost its place.
TEST_F(FrameTest, ATurnedPhoneClosesTheWindowOfAButton) {
    constexpr Vec2 UPRIGHT{390, 844}, FLAT{844, 390};
    on_phone(UPRIGHT);
    set_pad(true);
    main->shell->go("play");
    advance_ms(900);
    for (const Vec2 turned : {FLAT, UPRIGHT})
        for (const char* opener : {"player", "options"}) {
            resize({turned.y, turned.x});
            advance_ms(100);
            named(opener)->steer_to();
            press_pad(Pad::a);
            Popup* const opened = main->popups->top();
            ASSERT_TRUE(opened && opened->contains(scene.focus())) << opener;
            const Vec2 finger = scene.focus()->rect_in(scene.root()).center();
            send({.kind = Event::press, .finger = 1, .at = finger});
            resize(turned);
            advance_ms(100);
            send({.kind = Event::release, .finger = 1, .at = finger});
            frame();
            EXPECT_FALSE(main->popups->any_open()) << opener;
            EXPECT_EQ(main->shell->at(), "play") << "the finger was on what has gone";
            EXPECT_TRUE(scene.focus() && main->shell->panel()->contains(scene.focus())) << opener;
        }
    EXPECT_EQ(focused(), "options");
    press_pad(Pad::a);
    EXPECT_TRUE(main->popups->any_open());
}

// Fault: a page that was open when a pad was plugged in went on naming keys.
TEST_F(FrameTest, HowItIsPlayedFollowsThePad) {
    main->shell->go("help/Pure");
    for (const bool pad : {false, true, false}) {
        set_pad(pad);
        advance_ms(100);
        EXPECT_EQ(says("D-Pad ←"), pad);
    }
}

// Fault: the page lies over the pieces that float behind it, and took each press meant for them.
TEST_F(FrameTest, APressOnTheBareGroundPopsAPiece) {
    main->shell->go("servers");
    const auto* const floating = part<FloatingPieces>();
    ASSERT_TRUE(floating);
    const auto pops = [floating] {
        const auto& pieces = floating->pieces();
        return std::any_of(pieces.begin(), pieces.end(), [](const auto& piece) { return piece.burst > 0; });
    };
    for (int i = 0; i < 300 && !pops(); ++i) {   // pieces come where chance puts them
        advance_ms(1000);
        for (const auto& piece : std::vector(floating->pieces()))
            if (Rect(400, 500, 700, 300).has(piece.pos) && !pops()) click(piece.pos), frame();
    }
    EXPECT_TRUE(pops());
}

TEST_F(FrameTest, SwipesTurnPages) {
    on_phone({206, 447});
    const Vec2 middle = scene.size() * 0.5f;
    const auto swipe = [&](Vec2 way) { drag(middle, middle + way), frame(); };
    main->shell->rail()->set_open(false);
    struct {
        Vec2 way;
        const char* page;
    } ways[] = {{{90, 0}, "home"}, {{-90, 0}, "play"}, {{-60, -50}, "play"}, {{-90, 10}, "rooms"}, {{90, 0}, "play"}};
    for (const auto& [way, page] : ways) {
        swipe(way);
        EXPECT_EQ(main->shell->at(), page) << way.x << ", " << way.y;
    }
    main->shell->go("settings/audio");
    frame();
    swipe({-90, 0});
    EXPECT_EQ(main->shell->at(), "settings/audio") << "a page that lies beside no other";
}
TEST_F(FrameTest, PullingDownAsksForRooms) {
    on_phone({206, 447});
    log_in();
    main->shell->go("rooms");
    frame();
    const Vec2 top = scene.size() * 0.5f;
    send({.kind = Event::press, .finger = 1, .at = top});
    for (const float way : {40.f, 100.f, 50.f}) {
        send({.kind = Event::move, .finger = 1, .at = top + Vec2{0, way}});
        frame();
        EXPECT_TRUE(says(way < 80 ? "Pull to refresh" : "Release to refresh"));
    }
    send({.kind = Event::release, .finger = 1, .at = top + Vec2{0, 50}});
    frame();
    EXPECT_FALSE(says("Pull to refresh"));
    drag(top, top + Vec2{0, 100});
    EXPECT_TRUE(says("Refreshing rooms…"));
    EXPECT_EQ(main->shell->at(), "rooms") << "what lay under the finger is not pressed";
}

// Fault: each change of the window's shape added listeners, and one press went two pages on.
TEST_F(FrameTest, OnePressIsOnePageAfterTheWindowTurned) {
    for (const Vec2 pixels : {Vec2{430, 640}, Vec2{640, 430}}) resize(pixels), frame();
    press(Key::page_down);
    frame();
    EXPECT_EQ(main->shell->at(), "play");
}

TEST_F(FrameTest, MenuOfThePlayerShowsTheWayBack) {
    main->shell->go("rooms");
    frame();
    click(*named("player"));
    frame();
    click_text("Profile");
    frame();
    EXPECT_EQ(main->shell->at(), "career");
    EXPECT_TRUE(says("‹ ROOMS"));
    main->shell->go("replays");
    frame();
    EXPECT_TRUE(says("‹ ROOMS")) << "beside that page";
    click_text("‹ ROOMS");
    EXPECT_EQ(main->shell->at(), "rooms");
    frame();
    EXPECT_FALSE(says("‹ ROOMS"));
}

TEST_F(FrameTest, CardsTurnInTurnAndNotUnderThePointer) {
    set_frame_ms(250);
    EXPECT_EQ(changes("solo", 42), 3);
    Control& arena = *named("arena");
    send({.kind = Event::move, .at = arena.rect_in(scene.root()).center()});
    frame();
    EXPECT_EQ(changes("arena", 21), 0);
    EXPECT_EQ(changes("solo", 21), 3) << "it has the other's turns, too";
}

// Fault: a tap that came just as a card turned opened a game that nobody had read of yet.
TEST_F(FrameTest, ATapOnACardThatJustTurnedMeansTheOneBefore) {
    ASSERT_EQ(title("solo"), "DAILY PUZZLE");
    ASSERT_TRUE(wait_until([this] { return title("solo") == "ZODIAC TRIALS"; }));
    tap(*named("solo"));
    EXPECT_TRUE(says("One puzzle a day"));
}

// Fault: cards were cut by the lower edge, or stayed away when there was room again.
TEST_F(FrameTest, UprightPhonesShowWholeCards) {
    on_phone({200, 460});
    main->shell->rail()->set_open(false);
    frame();
    const auto shown = [this] {
        return int(named("play")->visible()) + int(named("arena")->visible()) + int(named("solo")->visible());
    };
    const int before = shown();
    main->shell->rail()->set_open(true);
    frame();
    EXPECT_LT(shown(), before);
    EXPECT_TRUE(named("play")->visible());
    for (const char* card : {"quick", "play"})
        EXPECT_LE(named(card)->rect_in(scene.root()).bottom(), scene.size().y - main->shell->rail()->size().y + 1)
            << card;
    main->shell->rail()->set_open(false);
    frame();
    EXPECT_EQ(shown(), before);
}

TEST_F(FrameTest, QuickMatchNamesWhoWaits) {
    main->friends->presence.servers = {{.host = "one.example"}};
    main->friends->presence.waiting = {{"Ann", "sniper"}, {"Bob", "pure"}};
    main->people->changed.emit();
    frame();
    EXPECT_TRUE(says("Bob is waiting for a match in #pure"));
}

TEST_F(FrameTest, ServersFeatureTheirOwnCards) {
    main->friends->presence.servers = {{.host = "one.example"}};
    main->shell->go("play");
    frame();
    EXPECT_TRUE(says("MORE MODES"));
    EXPECT_FALSE(named("maps"));
    click(*named("more"));
    frame();
    EXPECT_TRUE(named("maps"));
    Net->featured = {{.card = "cookies", .name = "Cookies", .title = "Storm"},
        {.card = "clean", .name = "CleanGarbage"}, {.card = "../x", .name = "Odd", .flags = {"fast"}}, {.name = " #"}};
    main->shell->wishes.fast = true;
    main->shell->refresh();
    frame();
    EXPECT_TRUE(says("STORM"));
    EXPECT_TRUE(says("ODD"));
    EXPECT_FALSE(named("classic"));
    EXPECT_TRUE(named("sprint"));
    main->shell->wishes.srs = main->shell->wishes.clean = true;
    main->shell->refresh();
    frame();
    EXPECT_TRUE(says("FAST · SRS · CLEAN"));
}

// Fault: a list stood somewhere else after the phone was turned.
TEST_F(FrameTest, ATurnedPhoneKeepsThePlaceInAList) {
    constexpr Vec2 UPRIGHT{390, 844}, FLAT{844, 390};
    for (int i = 0; i < 60; ++i) server.rooms[fmt("Room%02d", i)] = {.desc = "Pure stacking", .pri = 5};
    for (int i = 0; i < 60; ++i) server.join(fmt("Guest%02d", i), fmt("Room%02d", i));
    on_phone(UPRIGHT);
    log_in();
    main->shell->go("rooms");
    advance_ms(500);
    const auto seen = [this] {
        std::string names;
        const Rect all = named("join Room30")->above<ScrollArea>()->rect_in(scene.root());
        main->shell->panel()->walk([&](Control& part) {
            if (part.name.starts_with("join ") && all.has(part.rect_in(scene.root()).center()))
                names += part.name + ",";
            return part.visible();
        });
        return names;
    };
    for (const char* room : {"join Room30", "join Room50"}) {
        Control* const row = named(room);
        ASSERT_TRUE(row) << room;
        row->above<ScrollArea>()->reveal(*row);
        advance_ms(100);
        const std::string first = seen().substr(0, seen().find(',') + 1);
        for (const Vec2 turned : {FLAT, UPRIGHT}) {
            resize(turned);
            advance_ms(600);
            EXPECT_TRUE(seen().starts_with(first)) << seen();
        }
    }
}
