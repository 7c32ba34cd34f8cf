// A round on its screen, from the first piece to the next round.
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"
#include "platform/system/files.h"
#include "support/main_screen_fixture.h"
#include "ui/field/board_view.h"
#include "ui/field/opponents.h"
#include "ui/frame/perf_spikes.h"
#include "ui/frame/screens.h"
#include "ui/frame/whats_new.h"
#include "ui/play/game_over.h"
#include "ui/play/game_view.h"
#include "ui/play/ingame_chat.h"
#include "ui/play/round_layout.h"
#include "ui/solo/solo_start.h"

namespace {

struct PlayTest : MainScreenTest {
    void start_round(int cpu_players, bool specials = true, uint32_t seed = 11) {
        if (!services) services = std::make_unique<Services>();
        Settings->whatsnew_seen = WHATS_NEW_ID;
        Settings->nick_chosen = true;
        open();
        Game->round_seed = seed;
        Game->start_local_game({.bots = cpu_players, .specials = specials});
        main->screens->show_game();
        frame();
        frame();
    }
    Rect own_well() { return main->game_view->board_view->board_rect_global(); }
};

int filled(const Field& field) {
    return int(std::count_if(field.begin(), field.end(), [](int value) { return value != 0; }));
}
int block_pixels(const Pixels& picture, Rect part) {   // bright and saturated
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
    start_round(0, false);
    ASSERT_TRUE(Game->playing);
    for (int piece = 0; piece < 6; ++piece) {
        for (int step = 0; step < 5; ++step) press(piece % 2 ? "move_left" : "move_right");
        press("hard_drop");
        advance_ms(1200);
    }
    EXPECT_EQ(filled(Game->field), 24);
    EXPECT_GT(block_pixels(picture(), own_well()), 24 * 300);
}

TEST_F(PlayTest, PausesStopTheRoundAndTheirKeyIsNoPlay) {
    start_round(3);
    const auto time_stands = [this] {
        const int row = Game->active.row, pieces = Game->pieces_dropped;
        advance_ms(3000);
        return Game->active.row == row && Game->pieces_dropped == pieces;
    };
    EXPECT_FALSE(time_stands());
    press(Key::escape);
    EXPECT_TRUE(time_stands());
    EXPECT_TRUE(says("Discard special")) << "the keys are shown";
    const int pieces = Game->pieces_dropped;
    press(Key::space);   // ends the break; the same key drops pieces, but not this time
    advance_ms(200);
    EXPECT_EQ(Game->pieces_dropped, pieces);
    EXPECT_FALSE(time_stands());

    // Fault: closed and opened within a frame, the card lay over a running round.
    press(Key::escape);
    frame();
    press(Key::escape);
    press(Key::escape);
    EXPECT_TRUE(time_stands());
    click_text("BACK TO MENU");
    EXPECT_FALSE(Game->in_game);
    EXPECT_FALSE(main->game_view->showing());
}

// Fault: Alt+Enter changed the window and fired a special, too.
TEST_F(PlayTest, FullScreenIsNoPlay) {
    start_round(2);
    Game->inventory = {6, 7};
    const auto enter = [this](bool alt) {
        send({.kind = Event::key_down, .key = Key::enter, .character = Key::enter, .alt = alt});
        frame();
        frame();
        send({.kind = Event::key_up, .key = Key::enter, .character = Key::enter, .alt = alt});
        advance_ms(100);
    };
    enter(true);
    EXPECT_EQ(Game->inventory.size(), 2);
    enter(true);
    enter(false);
    EXPECT_EQ(Game->inventory.size(), 1);
}

// Fault: no button of a pad fired the blaster, and nothing on the screen named its key.
TEST_F(PlayTest, APadFiresTheBlaster) {
    set_pad(true);
    services = std::make_unique<Services>();
    Game->solo_orbit = true;
    start_round(2);
    const auto push = [this](Pad::Button button) {
        send({.kind = Event::pad_down, .button = button});
        advance_ms(100);
        send({.kind = Event::pad_up, .button = button});
        advance_ms(100);
    };
    const int shots = Game->orbit.shots, pieces = Game->pieces_dropped;
    push(Pad::up);
    EXPECT_EQ(Game->orbit.shots, shots - 1);
    EXPECT_EQ(Game->pieces_dropped, pieces) << "up drops elsewhere";
    push(Pad::y);
    EXPECT_EQ(Game->pieces_dropped, pieces + 1);
    push(Pad::start);
    EXPECT_TRUE(says("Fire the blaster") && says("D-Pad ↑"));
    push(Pad::start);
    Settings->pad_rebind("fire_shot", "btn:16");   // a paddle
    push(Pad::up);
    EXPECT_EQ(Game->orbit.shots, shots - 1);
    EXPECT_EQ(Game->pieces_dropped, pieces + 2);
    set_pad(false);
}

// Faults: it took four seconds until the next round could begin; and who hadn't noticed the end began it by going on to
// drop.
TEST_F(PlayTest, WhoIsOutBeginsAnewAtOnce) {
    resize({320, 215});
    start_round(5);
    for (int drops = 0; !Game->dead && drops < 60; ++drops) {
        press("hard_drop");
        advance_ms(100);
    }
    ASSERT_TRUE(Game->dead);
    EXPECT_TRUE(says("PLAY AGAIN"));
    for (int i = 0; i < 3; ++i) {   // some drops too many, and shots
        press(Key::space);
        press(Key::enter);
        advance_ms(250);
    }
    EXPECT_TRUE(Game->dead);
    advance_ms(300);
    press(Key::enter);
    frame();
    EXPECT_TRUE(Game->playing);
    EXPECT_FALSE(says("PLAY AGAIN"));
    EXPECT_EQ(Game->solo_bots, 5);
}

// Fault: Enter began the next round, whichever button had the focus.
TEST_F(PlayTest, EnterLeadsBackFromTheResult) {
    start_round(1);
    Game->end_game(false);
    advance_ms(1500);
    steer_to_text("BACK TO MENU");
    press(Key::enter);
    frame();
    EXPECT_FALSE(Game->playing || main->game_view->showing());
}

TEST_F(PlayTest, ARunAloneBeginsAnewAtOnceToo) {
    open();
    for (const int score : {0, 100}) {
        Game->start_local_game({.mode = "marathon"});
        main->screens->show_game();
        frame();
        Game->score = score;
        advance_ms(1500);
        while (!Game->dead) {
            press("hard_drop");
            advance_ms(100);
        }
        for (int presses = 0; presses < 8 && !Game->playing && !says("SAVE SCORE"); ++presses) {
            press(Key::enter);
            advance_ms(300);
        }
        EXPECT_EQ(Game->playing, score == 0);
        EXPECT_EQ(says("SAVE SCORE"), score > 0) << "a best score gets its name first";
    }
    const auto name = [] { return dynamic_cast<TextField*>(scene.focus())->text(); };
    const std::string own = name();
    type("z");
    frame();
    EXPECT_EQ(name(), own) << "the last turn of the run";
    advance_ms(1000);
    type("z");
    frame();
    EXPECT_EQ(name(), "z") << "it replaces the name that stood there";
}

// Fault: after the machine had slept, the piece had fallen and locked.
TEST_F(PlayTest, ASleepIsABreak) {
    start_round(0);
    advance_ms(1500);
    const Piece before = Game->active;
    ASSERT_TRUE(before.type);
    set_frame_ms(8000);
    frame();
    set_frame_ms(16);
    EXPECT_EQ(Game->active, before);
    EXPECT_TRUE(Game->paused && says("Discard special"));
    advance_ms(1000);   // nobody sees the card sooner
    press(Key::escape);
    advance_ms(1500);
    EXPECT_FALSE(Game->paused);
    EXPECT_NE(Game->active, before);
}

// Fault: after a game on a map another map came, unseen and unannounced.
TEST_F(PlayTest, PlayAgainKeepsTheMap) {
    start_round(0);
    Game->map.choose({{"name", "Mine"}, {"field", List{"111"}}});
    main->solo->start_cpu_game({.bots = 2, .on_map = true});
    for (int round = 0; round < 3; ++round) {
        EXPECT_EQ(Game->map.name, "Mine") << round;
        Game->end_game(false);
        main->game_over->play_again();
    }
}

TEST_F(PlayTest, TheEndTellsPlaceAndStanding) {
    start_round(2);
    main->game_over->show_overlay(true);
    frame();
    EXPECT_TRUE(says("YOU WIN!"));
    main->game_over->hide_overlay();
    Game->end_game(false);
    main->game_over->show_overlay(false);
    frame();
    EXPECT_TRUE(says("GAME OVER"));
    EXPECT_TRUE(says("CPU 2"));
    EXPECT_FALSE(says("2nd"));
    Net->player_lost.emit(3);
    frame();
    EXPECT_TRUE(says("2nd")) << "the others have played on";
    Palette->apply_theme("Crimson");
    frame();
    frame();
    EXPECT_TRUE(says("GAME OVER")) << "in a new theme, too";
    press(Key::enter);
    frame();
    EXPECT_FALSE(Game->playing) << "the last presses of a round are no choice";
    advance_ms(1000);
    press(Key::enter);
    frame();
    EXPECT_TRUE(Game->playing);
}

// Fault: the places differed from player to player, and whoever had won by a team mate came last.
TEST_F(PlayTest, ATeamSharesItsPlace) {
    start_round(3);
    Net->team = Net->players[2].team = "Reds";
    Net->players[5].nick = "Eve";   // who came into the running round has no place in it
    Game->late_seats.insert(5);
    Game->player_died.emit();
    for (const int seat : {4, 3}) Net->player_lost.emit(seat);
    for (const bool won : {true, false}) {   // as we see it, and as an opponent would
        std::string places;
        for (const GameOver::Rank& rank : main->game_over->standing(won, false))
            places += fmt("%d:%d ", rank.place, rank.slot);
        EXPECT_EQ(places, "1:2 1:1 3:3 4:4 ");
    }
}

TEST_F(PlayTest, TheFiguresOfDevelopersAreLoggedOnceASecond) {
    start_round(1);
    main->spikes->toggle_overlay();
    advance_ms(2500);
    for (const char* line :
        {"FPS 6", "frame: proc ", "draws ", "backdrop ", "board ", "vfx: part ", "nodes: hud_eq ", "phys: gs "})
        EXPECT_TRUE(says(line)) << line;
    main->spikes->toggle_overlay();
    advance_ms(2000);
    EXPECT_FALSE(says("phys: gs "));
    const std::string log = read_file(PerfOverlay::LOG).value_or("");
    EXPECT_EQ(std::count(log.begin(), log.end(), '\n'), 3) << log;
}

TEST_F(PlayTest, ARunAloneEndsWithItsResult) {
    start_round(0);
    Game->start_local_game({.mode = "sprint"});
    Game->score = 83'400;
    main->game_over->show_overlay(true);
    frame();
    EXPECT_TRUE(says("1:23.4"));
    main->game_over->show_overlay(false);
    frame();
    EXPECT_FALSE(says("1:23.4")) << "the goal was not reached";
    main->game_over->play_again();
    EXPECT_EQ(Game->solo_mode, "sprint");
}

// Fault: in its first picture the result's card lay at the upper edge.
TEST_F(PlayTest, TheCardStandsStill) {
    start_round(1);
    main->game_over->show_overlay(true);
    frame();
    const Rect first = main->game_over->notes()->rect_in(scene.root());
    frame();
    EXPECT_EQ(main->game_over->notes()->rect_in(scene.root()), first);
}

// Fault: the own well changed its size and place whenever an opponent fell.
TEST_F(PlayTest, TheOwnWellStaysWhereItIs) {
    for (const Vec2 size : {Vec2{1280, 860}, Vec2{400, 800}}) {
        resize(size);
        start_round(5);
        const Rect before = own_well(), others = main->game_view->opponents->rect();
        EXPECT_GT(before.w, 0.4f * scene.size().y * 12 / 22) << "it is large";
        while (Game->opp_fields.size() > 1) Net->player_left.emit(Game->opp_fields.rbegin()->first, "");
        frame();
        EXPECT_EQ(own_well(), before);
        EXPECT_EQ(main->game_view->opponents->rect(), others);
        advance_ms(1500);
        const float part = size.x > size.y ? 0.9f : 0.15f;   // on a phone the others stand in a row above
        EXPECT_GT(main->game_view->opponents->slot_rect_local(2).h, part * own_well().h)
            << "the last one has all the room";
        close();
    }
}

TEST_F(PlayTest, AttacksAreNumberedAndTellWhoIsOut) {
    start_round(3);
    const auto log = [this] {
        std::string text;
        main->game_view->play_area->walk([&text](Control& control) {
            if (auto* rich = dynamic_cast<RichText*>(&control)) text = rich->text();
            return true;
        });
        for (size_t at; (at = text.find("\u00a0")) != text.npos;) text.replace(at, 2, " ");   // names stay on one line
        return text;
    };
    Game->attack_made.emit(0, -1);
    Game->attack_event.emit(3, 1, 6);
    Game->attack_event.emit(3, 2, -4);
    Net->players[2].nick = "[b]A rather long name";
    Game->attack_event.emit(2, 0, 7);
    const std::shared_ptr<BlockBot> bot = Game->bot_for_slot(4);
    bot->alive = false;
    Game->bot_died(*bot);
    EXPECT_NE(log().find("1. 1 Line added to all from you"), std::string::npos) << log();
    EXPECT_NE(log().find("2. Add Line on you from CPU 3"), std::string::npos) << log();
    EXPECT_NE(log().find("3. 4 Lines added to all from CPU 3"), std::string::npos) << log();
    EXPECT_NE(log().find("on All from [b]A rath"), std::string::npos) << "names are no markup, and give way: " << log();
    EXPECT_NE(log().find("5. CPU 4 is out"), std::string::npos) << log();
    Palette->apply_theme("Crimson");
    frame();
    frame();
    EXPECT_NE(log().find("5. CPU 4 is out"), std::string::npos) << "a new theme keeps them";
    EXPECT_TRUE(Game->playing);
    Game->start_local_game({.bots = 1});
    frame();
    EXPECT_EQ(log(), "");
}

// Fault: the key that sends a line also fired a special.
TEST_F(PlayTest, SendingALineFiresNoSpecial) {
    start_round(1);
    Game->inventory = {7, 8};
    main->ingame_chat->start_typing();
    advance_ms(100);
    type("hi");
    frame();
    for (const size_t left : {2u, 1u}) {   // the first press sends the line, the second one fires
        hold(Key::enter);
        advance_ms(50);
        release(Key::enter);
        advance_ms(50);
        EXPECT_EQ(Game->inventory.size(), left);
    }
}

TEST_F(PlayTest, LinesOfTheGameChat) {
    start_round(1);
    EXPECT_NE(
        IngameChat::gmsg_markup(2, "", "hi").code.find(Palette->player_accent(2).hex() + "]P2["), std::string::npos);
    EXPECT_NE(IngameChat::gmsg_markup(0, "", "hi").code.find(Palette->NEON_CYAN.hex() + "]?["), std::string::npos);
    EXPECT_NE(IngameChat::gmsg_markup(3, "[b]X", "hi").code.find("[lb]b]X"), std::string::npos);
    EXPECT_EQ(IngameChat::biggify_emoji({"a🔥🔥b[b]x[/b]"}, 28).code, "a[font_size=28]🔥🔥[/font_size]b[b]x[/b]");
    EXPECT_EQ(IngameChat::biggify_emoji({"❤[b"}, 28).code, "[font_size=28]❤[/font_size][b");

    Settings->qc_slots = {"", "lag", "nothing", "lag"};
    EXPECT_EQ(IngameChat::qc_items().size(), 2);
    Settings->qc_slots = {"", ""};
    EXPECT_EQ(IngameChat::qc_items().size(), 8);
}

TEST_F(PlayTest, TheWheelSendsWhatItPointsAt) {
    const struct {
        float degrees;
        int wedge;
    } cases[] = {{0, 0}, {22.4f, 0}, {22.6f, 1}, {90, 2}, {180, 4}, {-22.6f, 7}};   // from straight up, clockwise
    for (auto [degrees, wedge] : cases)
        EXPECT_EQ(QuickChat::wedge_at({std::sin(degrees / 360 * TAU), -std::cos(degrees / 360 * TAU)}, 8), wedge)
            << degrees;

    start_round(1);
    hold(Key('e'));
    frame();
    auto* const wheel = part<QuickChat>();
    ASSERT_TRUE(wheel);
    std::vector<std::string> sent;
    wheel->picked.connect(&ear, [&sent](int, const QuickItem& item) { sent.push_back(item.msg); });
    const int column = Game->active.col;
    press(Key::left);
    EXPECT_EQ(Game->active.col, column) << "keys choose, they don't play";
    press(Key::right);
    press(Key::right);
    release(Key('e'));
    frame();
    EXPECT_EQ(sent, std::vector<std::string>{"Nice!"});
    press(Key::left);
    EXPECT_NE(Game->active.col, column);
}

TEST(RoundLayout, PanelsTakeWhatTheWellsLeave) {
    const struct {
        float spare, extra;
    } cases[] = {{-50, 0}, {55.9f, 0}, {56, 24}, {100.7f, 68}, {232, 200}, {900, 200}};
    for (auto [spare, extra] : cases) EXPECT_EQ(RoundLayout::extra_width(spare), extra) << spare;
}

TEST(RoundLayout, EverythingFitsAndNothingOverlaps) {
    for (const Vec2 pixels : {Vec2{1280, 860}, Vec2{1920, 1080}, Vec2{1024, 700}, Vec2{900, 1000}, Vec2{2560, 1080},
             Vec2{1000, 1000}, Vec2{400, 800}, Vec2{640, 430}})
        for (int count = 0; count <= 5; ++count) {
            const float unit = std::min(pixels.x / 1280, pixels.y / 860) * RoundLayout::scale_for(pixels);
            const Vec2 size = pixels * (1 / unit) - Vec2{32, 28};
            const RoundLayout layout(
                {.size = size, .opponents = count, .frame_k = count % 2 ? 0.06f : 0, .corner = 40});
            const Rect parts[] = {
                layout.well, layout.numbers, layout.attacks, layout.opponents, {size.x - 40, 0, 40, 40}};
            for (const Rect& part : parts) {
                const auto where =
                    fmt("%d x %d, %d opponents, part %d", int(pixels.x), int(pixels.y), count, int(&part - parts));
                EXPECT_TRUE(
                    part.x >= -10 && part.y >= -10 && part.right() <= size.x + 10 && part.bottom() <= size.y + 10)
                    << where;
                EXPECT_GT(std::min(part.w, part.h), count == 0 && &part == &parts[3] ? -1 : 39) << where;
                for (const Rect& other : parts) {
                    const bool apart = part.right() <= other.x || other.right() <= part.x || part.bottom() <= other.y
                                    || other.bottom() <= part.y;
                    EXPECT_TRUE(&other == &part || apart) << where;
                }
            }
        }
}
TEST(RoundLayout, APhoneHeldUprightIsUsedWhole) {
    for (const Vec2 size : {Vec2{460, 960}, Vec2{460, 832}, Vec2{486, 820}, Vec2{655, 820}, Vec2{460, 1040}})
        for (const float frame_k : {0.f, 0.06f})
            for (int count = 0; count <= 5; ++count) {
                const RoundLayout layout({.size = size,
                    .opponents = count,
                    .frame_k = frame_k,
                    .low_height = 150,
                    .corner = 60,
                    .phone = RoundLayout::Round::upright});
                const auto where = fmt("%d x %d, %d opponents", int(size.x), int(size.y), count);
                const Rect parts[] = {
                    layout.well, layout.numbers, layout.attacks, layout.opponents, {size.x - 60, 0, 60, 60}};
                EXPECT_GT(layout.well.w * layout.well.h, (count == 0 ? 0.4f : 0.35f) * size.x * size.y) << where;
                EXPECT_GT(std::min(layout.numbers.w, layout.numbers.h), 80) << where;
                EXPECT_GT(std::min(layout.opponents.w, layout.opponents.h), count > 0 ? 75 : -1) << where;
                for (const Rect& part : parts)
                    for (const Rect& other : parts) {
                        const bool apart = part.w * part.h * other.w * other.h == 0 || part.right() <= other.x
                                        || other.right() <= part.x || part.bottom() <= other.y
                                        || other.bottom() <= part.y;
                        EXPECT_TRUE(&other == &part || apart)
                            << where << ", parts " << &part - parts << " and " << &other - parts;
                        EXPECT_TRUE(
                            part.x >= 0 && part.y >= 0 && part.right() <= size.x + 1 && part.bottom() <= size.y + 1)
                            << where << ", part " << &part - parts;
                    }
            }
}
TEST(RoundLayout, APhoneOnItsSideGivesTheOwnWellAllItsHeight) {
    for (const Vec2 size : {Vec2{1260, 523}, Vec2{1030, 523}, Vec2{1140, 790}})
        for (int count = 0; count <= 5; ++count) {
            const RoundLayout layout({.size = size,
                .opponents = count,
                .numbers_height = 470,
                .corner = 60,
                .phone = RoundLayout::Round::on_its_side});
            const auto where = fmt("%d x %d, %d opponents", int(size.x), int(size.y), count);
            EXPECT_NEAR(layout.well.h, size.y, 12) << where;
            EXPECT_GT(layout.opponents.w, 150) << where;
            EXPECT_LE(std::max(layout.opponents.right(), layout.attacks.right()), size.x - 60) << where;
            EXPECT_TRUE(layout.attacks.w == 0 || layout.attacks.x >= layout.opponents.right()
                        || layout.attacks.y >= layout.numbers.bottom())
                << where;
            EXPECT_GE(layout.opponents.x, layout.numbers.right()) << where;
        }
}

// Fault: the scores of solo modes were as narrow as one opponent's field, and their words were cut.
TEST(RoundLayout, ScoresHaveRoomOnPhones) {
    using Round = RoundLayout::Round;
    for (const auto& [size, phone] : {std::pair(Vec2{460, 960}, Round::upright), {Vec2{1260, 523}, Round::on_its_side},
             {Vec2{1030, 523}, Round::on_its_side}}) {
        const RoundLayout layout({.size = size, .corner = 60, .phone = phone, .scores = true});
        EXPECT_GT(layout.opponents.w, 380) << size.x;
        EXPECT_GT(layout.opponents.h, 180) << size.x;
    }
}
