// Fingers in place of keys: gestures on the wells, the bar below them, and the dialog that fits both to a player.
#include "core/settings.h"
#include "game/game.h"
#include "support/game_server.h"
#include "support/main_screen_fixture.h"
#include "ui/connect/channel_browser.h"
#include "ui/connect/connection.h"
#include "ui/field/board_view.h"
#include "ui/field/opponents.h"
#include "ui/frame/screens.h"
#include "ui/frame/whats_new.h"
#include "ui/help/tutorial_practice.h"
#include "ui/kit/layers.h"
#include "ui/kit/popups.h"
#include "ui/lobby/lobby.h"
#include "ui/play/game_view.h"
#include "ui/play/ingame_chat.h"
#include "ui/play/touch_bar.h"
#include "ui/play/touch_calibration.h"
#include "ui/play/touch_input.h"
#include "ui/settings/settings_pages.h"
#include "ui/solo/solo_start.h"

namespace {

constexpr float CELL = 30;

struct GestureTest : testing::Test, Headless {
    std::unique_ptr<Services> services = std::make_unique<Services>();
    int opened = 0, closed = 0, hidden = 0;
    TouchInput touch{{.cell = [] { return CELL; },
        .well = [] { return Rect(0, 0, 12 * CELL, 22 * CELL); },
        .seat_at = [](Vec2 at) { return at.x > 500 ? 3 : 0; },
        .suggestion_at = [](Vec2 at) { return at.x < 12 * CELL ? 0 : -1; },
        .open_wheel = [this] { ++opened; },
        .close_wheel = [this] { ++closed; },
        .hide_wheel = [this] { ++hidden; }}};
    Vec2 finger;
    int64_t ms = 1000;

    GestureTest() {
        set_phone(true);
        Settings->touch_creep_guard = false;
        begin();
    }
    void begin() {
        Game->round_seed = 7;
        Game->start_local_game({.bots = 3});
        ASSERT_TRUE(Game->active.type);
        _column = Game->active.col;
    }
    void tell(Event::Kind kind, Vec2 at, int after_ms, int number = 0) {
        ms += after_ms;
        Event e{.kind = kind, .finger = number, .at = at, .ms = ms};
        if (number == 0) finger = at;
        touch.handle(e);
    }
    void down(Vec2 at = {200, 300}) { tell(Event::press, at, 500); }
    void slide(Vec2 by, int in_ms = 16) { tell(Event::move, finger + by, in_ms); }
    void stroke(Vec2 by, int in_ms) {   // as devices report it
        const int steps = std::max(1, in_ms / 8);
        for (int i = 0; i < steps; ++i) slide(by * (1 / float(steps)), in_ms / steps);
    }
    void up() { tell(Event::release, finger, 0); }
    int moved() const { return Game->active.col - _column; }

private:
    int _column = 0;
};

}

TEST_F(GestureTest, ColumnsFollowTheFingerLate) {
    down();
    const float start = finger.x;
    const struct {
        float way;
        int columns;
    } steps[] = {{18, 0}, {19, 1}, {48, 1}, {49, 2}, {12, 1}, {11, 0}, {-18, 0}, {-19, -1}};
    for (auto [way, columns] : steps) {
        slide({start + way - finger.x, 0});
        EXPECT_EQ(moved(), columns) << way;
    }
}

TEST_F(GestureTest, ASettlingFingerNeedsMoreWay) {
    Settings->touch_creep_guard = true;
    down();
    for (int way = 5; way <= 30; way += 5) slide({5, 0});
    EXPECT_EQ(moved(), 0);
    slide({5, 0});
    EXPECT_EQ(moved(), 1);
}

TEST_F(GestureTest, PushingAgainstTheWallStoresNoWay) {
    down();
    for (int i = 0; i < 20; ++i) slide({-CELL, 0});
    const int wall = moved();
    slide({20, 0});
    EXPECT_EQ(moved(), wall + 1);
}

TEST_F(GestureTest, FlicksDropOrFire) {
    const struct {
        const char* name;
        Vec2 cells;
        int ms, drops, rows, fired;
    } cases[] = {{"down, fast", {0, 3}, 100, 1, 0, 0}, {"down, slow", {0, 3.05f}, 200, 0, 3, 0},
        {"down, short", {0, 2.2f}, 60, 0, 2, 0}, {"up, fast", {0, -2}, 50, 0, 0, 1},
        {"up, slow", {0, -2}, 120, 0, 0, 0}};
    for (const auto& flick : cases) {
        begin();
        Game->inventory = {7, 8};
        const int pieces = Game->pieces_dropped, row = Game->active.row;
        down();
        stroke(flick.cells * CELL, flick.ms);
        up();
        EXPECT_EQ(flick.drops ? 0 : Game->active.row - row, flick.rows) << flick.name;
        EXPECT_EQ(Game->inventory.size(), size_t(2 - flick.fired)) << flick.name;
        advance_ms(300);
        EXPECT_EQ(Game->pieces_dropped > pieces, flick.drops > 0) << flick.name;
    }
}

TEST_F(GestureTest, FastDownwardsIsNeverSideways) {
    const struct {
        Vec2 by;
        float seconds;
        bool trips;
    } cases[] = {{{0, 10}, 0.01f, true}, {{0, 8}, 0.01f, false}, {{11, 10}, 0.01f, false}, {{0, 8.9f}, 0.001f, false},
        {{0, 10}, 0.02f, false}};
    for (const auto& [by, seconds, trips] : cases)
        EXPECT_EQ(TouchInput::vlock_trips({by, seconds}, CELL), trips) << by.x << " " << by.y << " " << seconds;
    down();
    slide({0, 30}, 16);
    slide({60, 0}, 16);
    EXPECT_EQ(moved(), 0);
}

// Fault: a finger that stayed down steered the next piece, too.
TEST_F(GestureTest, AFingerHasOnePiece) {
    down();
    slide({60, 0});
    Game->hard_drop();
    advance_ms(500);
    ASSERT_TRUE(Game->active.type);
    const Piece next = Game->active;
    slide({-60, 0});
    slide({0, 90});
    stroke({0, 90}, 60);
    up();
    EXPECT_EQ(Game->active, next);
    down();
    slide({-60, 0});
    EXPECT_EQ(Game->active.col, next.col - 2);
}

TEST_F(GestureTest, TapsTurnOrFire) {
    const auto tap = [this](Vec2 at) { down(at), slide({4, 3}), up(); };
    const int rot = Game->active.rot, pieces = Game->pieces_dropped;
    tap({200, 300});
    EXPECT_NE(Game->active.rot, rot);
    Game->inventory = {7, 8};
    const Piece before = Game->active;
    tap({600, 100});
    EXPECT_EQ(Game->inventory.size(), 1) << "at the field of seat 3";
    EXPECT_EQ(Game->active, before);

    Settings->touch_scheme = 2;
    tap({200, 300});
    EXPECT_EQ(Game->active, before) << "only buttons play";

    Settings->touch_scheme = 3;
    Game->assist.find_slots();
    ASSERT_FALSE(Game->assist.slots.empty());
    tap({200, 300});
    advance_ms(300);
    EXPECT_GT(Game->pieces_dropped, pieces) << "the suggested place is taken";
    down();
    slide({25, 0});
    EXPECT_TRUE(Game->assist.slots.empty()) << "the player takes over";
}

TEST_F(GestureTest, HeldUpItOpensTheWheel) {
    const auto hold = [this](int frames) {
        for (int i = 0; i < frames; ++i) touch.step(1 / 60.f);
    };
    const Piece before = Game->active;
    down();
    slide({0, -2 * CELL});
    hold(11);
    EXPECT_EQ(opened, 0);
    slide({0, 0.9f * CELL}, 99);   // once the wheel counts as wanted, the finger may sink a little
    hold(2);
    EXPECT_EQ(opened, 1);
    tell(Event::press, {100, 100}, 10, 1);   // fault: a second finger left the wheel open for good
    tell(Event::release, {100, 100}, 10, 1);
    up();
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(Game->active, before);

    down();
    slide({0, -2 * CELL});
    hold(20);
    tell(Event::cancel, finger, 0);
    EXPECT_EQ(hidden, 1) << "nothing is sent";
}

TEST_F(GestureTest, TapZonesRepeat) {
    Settings->touch_scheme = 1;
    Settings->das_ms = 250;
    Settings->arr_ms = 30;
    const struct {
        float x;
        int ms, columns;
    } cases[] = {{300, 50, 1}, {60, 50, -1}, {300, 130, 1}, {300, 360, 1}, {300, 380, 2}, {300, 410, 3}, {400, 300, 0}};
    for (const auto& [x, held_ms, columns] : cases) {
        begin();
        down({x, 300});
        for (int i = 0; i < held_ms; ++i) touch.step(0.001f);
        ms += held_ms;
        up();
        EXPECT_EQ(moved(), columns) << "at " << x << " for " << held_ms << " ms";
    }
    begin();
    const int rot = Game->active.rot;
    down();
    slide({0, -25});
    up();
    EXPECT_NE(Game->active.rot, rot);
    EXPECT_EQ(moved(), 0);
}

TEST(SwipeMeasure, StillFingersGetASmallDeadZone) {
    struct Drag {
        float drift, wobble;
    };
    const struct {
        std::vector<Drag> drags;
        double zone;
    } cases[] = {{{{0, 0}, {0, 0}, {0, 0}, {0, 0}, {0, 0}}, 0.6},
        {{{0.1f, 0}, {0.2f, 0.1f}, {0.3f, 0}, {0.2f, 0}, {0.2f, 0}}, 0.8},
        {{{1, 0}, {1, 0}, {1, 0}, {1, 0}, {1, 0}}, 1.3}};
    for (const auto& [drags, zone] : cases) {
        SwipeMeasure measure;
        for (const auto& [drift, wobble] : drags) {   // the finger comes from afar, wobbles, and lifts
            measure.press({0, 0});
            measure.move({700, 500 - 100 * drift});
            measure.move({890, 500 - 100 * wobble});
            measure.release({900, 500}, 100);
        }
        EXPECT_EQ(measure.dead_zone(), zone);
    }
    SwipeMeasure quick;
    quick.press({0, 0});
    quick.release({80, 200}, 100);
    EXPECT_EQ(quick.dead_zone(), 0.6) << "too short to tell";
}

// ---- On the screen ----

namespace {

struct TouchScreenTest : MainScreenTest {
    void start(Vec2 pixels) {
        set_phone(true);
        resize(pixels);
        services = std::make_unique<Services>();
        Settings->whatsnew_seen = WHATS_NEW_ID;
        Settings->nick_chosen = true;
        open();
    }
    void play(int cpu_players) {
        Game->round_seed = 11;
        Game->start_local_game({.bots = cpu_players});
        main->screens->show_game();
        advance_ms(100);
    }
    void touch(Event::Kind kind, Vec2 at, Vec2 moved = {}) {
        send({.kind = kind, .finger = 1, .at = at, .moved = moved, .button = 1});
        frame();
    }
    void swipe(Vec2 from, Vec2 by, int frames) {
        touch(Event::press, from);
        for (int i = 1; i <= frames; ++i)
            touch(Event::move, from + by * (float(i) / float(frames)), by * (1 / float(frames)));
        touch(Event::release, from + by);
    }
    void tap(Vec2 at) { swipe(at, {}, 1); }
    void tap_text(std::string_view words) {
        Control* const at = find_text(words);
        ASSERT_TRUE(at) << words;
        tap(at->rect_in(scene.root()).center());
    }
    Vec2 well() { return main->game_view->board_view->board_rect_global().center(); }
};

}

TEST_F(TouchScreenTest, ARoundByTouchAlone) {
    for (const Vec2 pixels : {Vec2{400, 860}, Vec2{860, 400}}) {
        start(pixels);
        play(1);
        const int column = Game->active.col;
        const float cell = main->game_view->board_view->grid.cell;
        swipe(well(), {-2.2f * cell, 0}, 4);
        EXPECT_EQ(Game->active.col, column - 2);
        for (int drops = 0; !Game->dead && Game->playing && drops < 60; ++drops) {
            swipe(well(), {0, 6 * cell}, 4);
            advance_ms(200);
        }
        EXPECT_TRUE(Game->dead || !Game->playing);
        advance_ms(1000);
        tap_text("PLAY AGAIN");
        advance_ms(100);
        EXPECT_TRUE(Game->playing && !Game->dead);
        close();
    }
}

// Whatever the game and the settings ask for: every button is large enough for a finger, and none lies on another.
TEST_F(TouchScreenTest, SmallPhonesHaveRoomForEveryButton) {
    for (const Vec2 pixels : {Vec2{360, 640}, Vec2{400, 860}, Vec2{640, 360}, Vec2{860, 400}, Vec2{1024, 768}})
        for (const int scheme : {0, 2})
            for (const bool split : {false, true}) {
                start(pixels);
                Settings->touch_scheme = scheme;
                Settings->touch_split = split;
                play(5);
                Game->orbit.on = true;
                advance_ms(50);
                std::vector<Rect> places;
                scene.root().walk([&places](Control& control) {
                    if (!control.visible()) return false;
                    if (dynamic_cast<Button*>(&control) || dynamic_cast<NextSpecialChip*>(&control))
                        places.push_back(control.rect_in(scene.root()));
                    return true;
                });
                EXPECT_GE(places.size(), scheme == 2 ? 12 : 7);
                const float foot = part<TouchBar>()->rect_in(scene.root()).y;
                EXPECT_LE(main->game_view->board_view->board_rect_global().bottom(), foot);
                for (const Rect& place : places) {
                    const auto where = fmt("%d x %d, scheme %d, split %d: %d, %d", int(pixels.x), int(pixels.y), scheme,
                        split, int(place.x), int(place.y));
                    // Titles of fields are low
                    EXPECT_GE(std::min(place.w, place.h), place.y >= foot ? 40 : 16) << where;
                    EXPECT_TRUE(place.x >= 0 && place.right() <= scene.size().x && place.bottom() <= scene.size().y)
                        << where;
                    for (const Rect& other : places) {
                        const bool apart = place.right() <= other.x || other.right() <= place.x
                                        || place.bottom() <= other.y || other.bottom() <= place.y;
                        EXPECT_TRUE(apart || &other == &place) << where << " and " << other.x << ", " << other.y;
                    }
                }
                close();
            }
}

TEST_F(TouchScreenTest, HeldButtonsRepeat) {
    start({860, 400});
    Settings->touch_scheme = 2;
    main->screens->show_game();
    advance_ms(100);
    EXPECT_TRUE(dynamic_cast<Button*>(find_text("◀"))->disabled()) << "no round runs";
    play(0);
    Settings->das_ms = 100;
    Settings->arr_ms = 50;
    const int column = Game->active.col;
    const Vec2 left = find_text("◀")->rect_in(scene.root()).center();
    touch(Event::press, left);
    EXPECT_EQ(Game->active.col, column - 1);
    advance_ms(170);   // at 100 and 150
    EXPECT_EQ(Game->active.col, column - 3);
    touch(Event::release, left);
    advance_ms(300);
    EXPECT_EQ(Game->active.col, column - 3);
    EXPECT_TRUE(dynamic_cast<Button*>(find_text("SELF"))->disabled()) << "there is nothing to fire";
    Settings->touch_scheme = 0;
    frame();
    frame();
    EXPECT_FALSE(says("◀"));
}

TEST_F(TouchScreenTest, CalibrationWritesWhatWasCalibrated) {
    start({400, 860});
    const auto open_it = [this] { main->calibration->open(), frame(), frame(); };
    const double dead_zone = Settings->touch_move_deadzone;
    open_it();
    tap_text("Buttons / D-pad");
    tap_text("Snappy");
    EXPECT_NE(Settings->das_ms, 120);
    tap_text("Apply");
    EXPECT_EQ(Settings->das_ms, 120);
    EXPECT_EQ(Settings->arr_ms, 16);
    EXPECT_EQ(Settings->soft_drop_ms, 30);
    EXPECT_EQ(Settings->touch_move_deadzone, dead_zone);

    for (const char* last : {"Cancel", "Apply"}) {
        Settings->touch_move_deadzone = 1.1;
        Settings->das_ms = 111;
        open_it();
        tap_text("Touch swipe");
        for (int drag = 0; drag < SwipeMeasure::DRAGS; ++drag) {
            EXPECT_TRUE(says(fmt("%d / 5 drags", drag)));
            const Vec2 from = scene.size() * 0.5f;
            touch(Event::press, from);
            touch(Event::move, from + Vec2{100, 0}, {100, 0});
            advance_ms(300);
            touch(Event::release, from + Vec2{100, 0});
            frame();
        }
        tap_text("No");
        tap_text(last);
        EXPECT_FALSE(says("CONTROLS CALIBRATION"));
        EXPECT_EQ(Settings->touch_move_deadzone, std::string_view(last) == "Apply" ? 0.6 : 1.1);
        EXPECT_EQ(Settings->das_ms, 111);
    }
    EXPECT_FALSE(Settings->touch_creep_guard);
}

// Fault: a drag pressed the button that it began on.
TEST_F(TouchScreenTest, MenusScrollByFinger) {
    start({860, 400});
    main->screens->show_settings("Controls");
    advance_ms(300);
    ScrollArea* area = nullptr;
    scene.root().walk([&area](Control& control) {
        if (auto* found = dynamic_cast<ScrollArea*>(&control); found && control.visible() && found->furthest().y > 20)
            area = found;
        return control.visible();
    });
    ASSERT_TRUE(area);
    swipe(find_text("Calibrate controls")->rect_in(scene.root()).center(), {0, -90}, 6);
    EXPECT_GT(area->offset().y, 40);
    EXPECT_FALSE(says("CONTROLS CALIBRATION"));
}
TEST_F(TouchScreenTest, ScreensFollowAPhoneThatIsTurned) {
    constexpr Vec2 UPRIGHT{390, 844}, ON_ITS_SIDE{844, 390};
    start(UPRIGHT);
    for (const Vec2 pixels : {ON_ITS_SIDE, UPRIGHT, ON_ITS_SIDE}) {
        const bool upright = pixels == UPRIGHT;
        main->screens->show(*main->lobby);
        resize(pixels);
        advance_ms(100);
        EXPECT_EQ(main->lobby->has_tabs(), upright);
        EXPECT_EQ(scene.size().x < 600, upright) << "as large as it can be read";
        play(2);
        resize({pixels.y, pixels.x});
        advance_ms(100);
        const Rect well = main->game_view->board_view->board_rect_global();
        EXPECT_GT(upright ? well.h / scene.size().y : well.w / scene.size().x, upright ? 0.75f : 0.65f);
        Game->abort_game();
    }
}

// Fault: the last tabs lay beyond the edge of a phone that was turned upright.
TEST_F(TouchScreenTest, SettingsFollowAPhoneThatIsTurned) {
    start({844, 390});
    main->screens->show_settings("Chat");
    frame();
    resize({390, 844});
    advance_ms(100);
    for (const SettingsPage& page : SETTINGS_PAGES) {
        const Control* const tab = scene.root().find(page.title);
        ASSERT_TRUE(tab) << page.title;
        EXPECT_LE(tab->rect_in(scene.root()).right(), scene.size().x) << page.title;
    }
    EXPECT_TRUE(says("CHAT")) << "the open page stays";
}

// Fault: the hidden lobby wanted another layout, and all screens were built anew: open lists closed, and what was being
// typed was gone.
TEST_F(TouchScreenTest, ATurnedPhoneKeepsItsRound) {
    start({390, 844});
    play(1);
    bool rebuilt = false;
    main->screens->rebuilt.connect(&ear, [&rebuilt] { rebuilt = true; });
    resize({844, 390});
    advance_ms(100);
    EXPECT_FALSE(rebuilt);
}

// Fault: a pause that began on a phone lying flat was wider than the upright one, with PLAY beyond its edge.
TEST_F(TouchScreenTest, ATurnedPhoneShowsAllOfItsPause) {
    start({844, 390});
    main->solo->start("sprint");
    advance_ms(6000);
    press(Key::escape);
    advance_ms(100);
    resize({390, 844});
    advance_ms(100);
    const Control* const on = find_text("PLAY");
    ASSERT_TRUE(on && says("Flick down"));
    EXPECT_LE(on->rect_in(scene.root()).right(), scene.size().x);
}

// Faults: on a phone that was turned in a round, the chat lay over the lowest rows, or the well stayed small; in lessons
// of a connected player the chat lay over the well, too.
TEST_F(TouchScreenTest, TheChatCoversNoWell) {
    start({390, 844});
    Settings->nick = "Ann";
    GameServer server;
    server.join("Bob", "duel");
    main->connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
    ASSERT_TRUE(wait_until([] { return !Net->current_channel.empty(); }));
    Net->join_channel("duel");
    ASSERT_TRUE(wait_until([] { return Net->current_channel == "duel"; }));
    Net->send_startgame(true);
    ASSERT_TRUE(wait_until([] { return Game->playing; }));
    const auto foot = [this] {
        advance_ms(100);
        return main->game_view->board_view->board_rect_global().bottom();
    };
    const float upright = foot();
    EXPECT_LT(upright, part<TextField>()->rect_in(scene.root()).y);
    resize({844, 390});
    const float flat = foot();
    EXPECT_GT(flat, part<TouchBar>()->rect_in(scene.root()).y - 20) << "it has the whole height";
    resize({390, 844});
    EXPECT_EQ(foot(), upright);

    resize({844, 390});
    main->lessons->start();
    advance_ms(100);
    EXPECT_FALSE(part<TextField>());
}

// Fault: one touch threw a whole round away.
TEST_F(TouchScreenTest, TheWayOutOfARoundPausesFirst) {
    start({390, 844});
    play(1);
    tap_text("✕");
    EXPECT_TRUE(Game->playing && Game->paused);
    tap_text("BACK TO MENU");
    EXPECT_FALSE(Game->playing);
}

TEST_F(TouchScreenTest, TheKeyboardHidesNoLineOfARound) {
    start({390, 844});
    play(1);
    main->ingame_chat->start_typing();
    set_keyboard_height(320);
    advance_ms(100);
    ASSERT_TRUE(scene.typing());
    EXPECT_LT(scene.focus()->rect_in(scene.root()).bottom(), scene.size().y - scene.keyboard_height());
}

// A finger needs 40 units. What is smaller counts as that large where nothing else to press lies so near.
TEST_F(TouchScreenTest, FingersMissNothing) {
    const auto missed = [] {
        struct Target {
            const Control* control;
            Rect place;
            std::string words;
        };
        std::vector<Target> all;
        (scene.modal() ? *scene.modal() : scene.root()).walk([&all](Control& c) {
            if (!c.visible() || c.level() == Layer::TOASTS) return false;   // these go by themselves
            const auto* button = dynamic_cast<const Button*>(&c);
            const auto* area = c.above<ScrollArea>();
            if (!button && !dynamic_cast<const TextField*>(&c) && !dynamic_cast<const Slider*>(&c)) return true;
            if (const Rect in = area ? c.rect_in(*area) : Rect();
                area && (in.y < -1 || in.bottom() > area->size().y + 1))
                return true;
            all.push_back({&c, c.rect_in(scene.root()), button && !button->text().empty() ? button->text() : c.name});
            return true;
        });
        std::string found;
        for (const auto& [control, place, words] : all) {
            const Vec2 more{std::max(0.f, 40 - place.w) / 2, std::max(0.f, 40 - place.h) / 2};
            const Rect reach{place.at() - more, place.size() + more * 2};
            for (const Target& other : all) {
                const float x = std::min(reach.right(), other.place.right()) - std::max(reach.x, other.place.x),
                            y = std::min(reach.bottom(), other.place.bottom()) - std::max(reach.y, other.place.y);
                if (control == other.control || control->contains(other.control) || other.control->contains(control)
                    || std::min(x, y) < 1 || more.length() == 0)
                    continue;
                found += fmt("%s (%d x %d) beside %s; ", words, int(place.w), int(place.h), other.words);
                break;
            }
        }
        return found;
    };
    for (const Vec2 pixels : {Vec2{390, 844}, Vec2{844, 390}, Vec2{360, 640}, Vec2{768, 1024}}) {
        start(pixels);
        const auto look = [&](const std::string& where) {
            advance_ms(300);
            EXPECT_EQ(missed(), "") << int(pixels.x) << " x " << int(pixels.y) << ", " << where;
        };
        look("front menu");
        tap_text("CONNECT");
        look("connect");
        tap_text("HOST A GAME");
        look("host");
        main->popups->back();
        main->solo->open();
        look("solo");
        main->popups->back();
        for (const char* tab :
            {"Display", "Effects", "Audio", "Gameplay", "Controls", "Chat", "Online", "Looks", "About"}) {
            main->screens->show_settings(tab);
            look(tab);
        }
        Settings->nick = "Ann";
        GameServer server;
        server.rooms["pure"] = {.desc = "No specials", .pri = 3};
        server.join("Bob");
        main->connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
        ASSERT_TRUE(wait_until([] { return !Net->channels.empty(); }));
        look("lobby");
        main->channel_browser->open();
        look("rooms");
        main->popups->back();
        main->screens->show_game();
        look("round");
        close();
    }
}
