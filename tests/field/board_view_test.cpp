// How the own well looks: where things lie, and that kept pictures show what direct painting shows.
#include "base/frame_loop.h"
#include "field/well_fixture.h"
#include "game/special_codes.h"
#include "ui/field/opponents.h"

namespace {
const std::vector<std::string_view> STACK = {"3....1......", "33.a.11..o..", "3224551122.s", "112245.42233"};

void expect_near(Rect shown, Rect wanted) {
    EXPECT_NEAR(shown.x, wanted.x, 0.5f) << "whole pixels only";
    EXPECT_NEAR(shown.y, wanted.y, 0.5f);
    EXPECT_NEAR(shown.w, wanted.w, 0.5f);
    EXPECT_NEAR(shown.h, wanted.h, 0.5f);
}
}

TEST_F(WellTest, FitsIntoItsColumn) {
    const float cell = 560 / 22.f, width = 12 * cell;
    expect_near(well->field_rect_local(), {(400 - width) / 2, 40, width, 560});
    EXPECT_NEAR(BoardView::cell_in(well->size()), cell, 0.001f);

    Settings->cos_frame = "stone";   // goes round the field: a band of 0.96 cells on all sides
    redraw();
    const Rect field = well->field_rect_local();
    EXPECT_NEAR(field.center().x, 200, 0.02f);
    EXPECT_NEAR(field.h, 560 / (1 + 0.16f * 12 / 22), 0.02f);
}

// A still field is kept as a picture from the second drawing on, and nobody can see the difference.
TEST_F(WellTest, KeptFieldLooksLikePaintedOne) {
    Settings->special_glow = false;   // else specials pulse
    for (const char* theme : {"Synthwave", "Classic", "Retro"})
        for (const char* skin : {"default", "glass", "ice"})
            for (const int garbage : {0, 1, 2}) {
                Palette->apply_theme(theme);
                Settings->cos_block = skin;
                Settings->mono_garbage = garbage == 1;
                fill({"1..........."});
                screen.frame();
                fill(STACK, garbage);
                screen.frame();
                ASSERT_EQ(way(), "repaint");
                const Pixels painted = screen.picture();
                for (const char* next : {"build", "blit"}) {
                    redraw();
                    ASSERT_EQ(way(), next);
                    EXPECT_EQ(different(painted, screen.picture()), 0)
                        << theme << ", " << skin << ", " << garbage << ", " << next;
                }
            }
}

// Fault: the kept picture went on showing the old theme, garbage colour or garbage marks.
TEST_F(WellTest, KeptFieldFollowsThemeAndGarbage) {
    Settings->special_glow = false;
    Settings->mono_garbage = true;
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"theme", [] { Palette->apply_theme("Crimson"); }},
        {"colour of plain garbage", [] { Settings->mono_garbage_color = "ff8800"; }},
        {"marks", [] { Game->garbage[263] = 2; }},
        {"plain garbage", [] { Settings->mono_garbage = false; }},
        {"light field", [] { Settings->field_lite = true; }},
        {"skin", [] { Settings->cos_block = "paper"; }},
    };
    fill(STACK, 1);
    for (const auto& [name, change] : changes) {
        redraw(3);
        ASSERT_EQ(way(), "blit");
        const Pixels before = screen.picture();
        change();
        redraw();
        EXPECT_GT(different(before, screen.picture()), 100) << name;
    }
}

TEST_F(WellTest, WaysOfPainting) {
    struct {
        const char *theme, *skin;
        bool batched, keep_skins;
        const char* way;
    } cases[] = {
        {"Synthwave", "default", false, true, "blit"},
        {"Synthwave", "default", true, true, "mmesh"},
        {"Synthwave", "glass", true, true, "blit"},
        {"Synthwave", "glass", true, false, "mmesh"},
        {"Synthwave", "holofoil", true, false, "live"},
        {"Classic", "default", true, true, "blit"},
    };
    fill(STACK);
    for (const auto& c : cases) {
        Palette->apply_theme(c.theme);
        Settings->cos_block = c.skin;
        Settings->multimesh_field = c.batched;
        Settings->multimesh_keep_skins = c.keep_skins;
        redraw(3);
        EXPECT_EQ(way(), c.way) << c.theme << ", " << c.skin;
    }
}

TEST_F(WellTest, StillWellDrawsNothing) {
    fill(STACK);
    frames(3);
    EXPECT_EQ(draw_callbacks.last(), 0);
}

// Faults: a lost round was drawn on and on, as was a paused one; without a smooth fall nobody read that it was paused.
TEST_F(WellTest, PausedAndLostRoundsStandStill) {
    start_game();
    fill(STACK);
    for (const bool smooth : {true, false}) {
        Settings->smooth_fall = smooth;
        put(2, 5, 5);
        screen.advance_ms(100);
        const Pixels playing = screen.picture();
        Game->set_paused(true);
        frames(60);
        EXPECT_GT(different(playing, screen.picture()), 10'000) << "it says so";
        EXPECT_EQ(draw_callbacks.last(), 0) << smooth;
        Game->set_paused(false);
        frames(2);
    }
    while (Game->playing) {
        Game->hard_drop();
        screen.frame();
    }
    screen.advance_ms(4500);
    frames(2);
    EXPECT_EQ(draw_callbacks.last(), 0);
}

// Fault: a round began with what the last one had left: the column that an arrow was to strike, a hint, a finisher.
TEST_F(WellTest, ASecondRoundLooksLikeTheFirst) {
    Settings->fx_spawn = Settings->smooth_fall = false;
    start_game();
    fill(STACK);
    Game->trial.column_marked.emit(4, 60'000);
    Game->lesson.hint.emit(true, 8, 4);
    Game->special_event.emit(Special::NUKE, true);
    Game->garbage_added.emit(6);
    Game->special_lost.emit(9);
    Game->laser_fired.emit(2);
    Game->lines_event.emit(2, {21, 22});
    Game->clear_notice.emit("4× COMBO", "combo", 4);
    Game->piece_settled.emit({{3, 20, 1}, {4, 20, 1}});
    well->play_ko(KoFinisher::make("blackhole", Game->field, "Bob", {1, 0, 0}));
    frames(2);
    start_game();
    frames(1);
    const Pixels second = screen.picture();
    well->remove();
    add_well();
    frames(1);
    EXPECT_EQ(different(second, screen.picture()), 0);
}

// Fault: the mark of a column went on through a break, and was gone before the arrow struck.
TEST_F(WellTest, AnArrowsMarkWaitsThroughABreak) {
    Settings->fx_spawn = Settings->smooth_fall = false;
    start_game();
    Game->lesson.no_gravity = true;
    Game->trial.column_marked.emit(4, 750);
    Game->set_paused(true);
    screen.advance_ms(2000);
    Game->set_paused(false);
    frames(1);
    const Pixels marked = screen.picture();
    screen.advance_ms(1000);
    EXPECT_GT(different(marked, screen.picture()), 1000);
}

// Fault: control codes and brackets of names were read as markup: "[ABC]" lost its brackets, or showed "[lb]".
TEST_F(WellTest, NamesArePlainText) {
    Settings->nick = "[ABC]";
    Net->team = "";
    redraw();
    const Pixels own = screen.picture();
    Net->team = " \x02\x02 ";   // nothing but codes
    redraw();
    EXPECT_EQ(different(own, screen.picture()), 0);
    Settings->nick = "ABC";
    redraw();
    EXPECT_NE(different(own, screen.picture()), 0);
}

// Within any event of a round, whoever hears it may end the views, as a change of theme or the end of a game does.
TEST_F(WellTest, ViewsMayGoInAnyEvent) {
    struct Watch : Owner {
        ~Watch() { end_life(); }
    } watch;
    Opponents* others = &scene.root().add<Opponents>();
    int events = 0;
    const auto replace = [&] {
        if (++events % 5) return;
        well->remove();
        others->remove();
        add_well();
        others = &scene.root().add<Opponents>();
    };
    const auto watch_all = [&](auto&... signals) { (signals.connect(&watch, replace), ...); };
    watch_all(Game->active_changed, Game->piece_spawned, Game->piece_locked, Game->piece_settled, Game->hard_dropped,
        Game->piece_kicked, Game->move_blocked, Game->lines_event, Game->garbage_added, Game->special_event,
        Game->attack_event, Game->targets.changed, Game->opp_added, Game->opp_removed, Game->opp_field_changed,
        Game->hold_used, Game->game_started, Game->game_ended, Game->player_died);

    Settings->bot_difficulty = 5;
    Game->round_seed = 3;
    Random random(5);
    for (int i = 0; i < 3000; ++i) {
        if (!Game->in_game || i % 1000 == 999) Game->start_local_game({.bots = 5});
        const std::string_view action = PlayKeys::ACTIONS[random.range(0, int(std::size(PlayKeys::ACTIONS)) - 1)];
        const Input& input = bindings.find(action)->second.front();
        if (input.is_key()) i % 3 ? screen.press(Key(input.code)) : screen.hold(Key(input.code));
        if (i % 50 == 0) Game->inventory.assign(4, random.range(6, 21));
        if (i % 10 == 0) screen.frame();
        else screen.FakeTime::frame();   // without drawing
        if (input.is_key()) screen.release(Key(input.code));
    }
    EXPECT_GT(events, 1000);
}

TEST_F(WellTest, TitleBarOpensTheCardOnce) {
    std::vector<int> slots;
    Rect bar;
    well->profile_requested.connect(well, [&](int slot, Rect at) { slots.push_back(slot), bar = at; });
    const auto move = [&](Vec2 at) {
        screen.send({.kind = Event::move, .at = at});
        frames(3);
    };
    move({200, 20});
    EXPECT_EQ(slots, std::vector{1});   // nobody has a seat yet
    expect_near(bar, {(400 - 12 * 560 / 22.f) / 2 - 6, 6, 12 * 560 / 22.f + 12, 24});
    move({200, 300});
    Net->our_slot = 3;
    move({210, 20});
    EXPECT_EQ(slots, (std::vector{1, 3}));
}

TEST(BoardView, Ordinals) {
    for (const auto& [n, text] : std::map<int, const char*>{
             {1, "1st"}, {2, "2nd"}, {3, "3rd"}, {4, "4th"}, {11, "11th"}, {13, "13th"}, {21, "21st"}, {112, "112th"}})
        EXPECT_EQ(BoardView::ordinal(n), text);
}
