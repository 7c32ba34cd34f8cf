#include "platform/system/headless.h"
#include "support/services.h"
#include "ui/field/opponents.h"
#include <gtest/gtest.h>

namespace {

// ---- Places ----

FieldsLayout layout(FieldsLayout::Kind kind, int count, Vec2 room, float most_cell) {
    FieldsLayout out{.kind = kind, .room = room, .most_cell = most_cell};
    for (int slot = 2; slot < 2 + count; ++slot) out.seats.push_back(slot);
    return out;
}
void expect_near(Rect a, Rect b) {
    EXPECT_TRUE(std::abs(a.x - b.x) + std::abs(a.y - b.y) + std::abs(a.w - b.w) + std::abs(a.h - b.h) < 0.3f)
        << a.x << ", " << a.y << ", " << a.w << " x " << a.h << " in place of " << b.x << ", " << b.y << ", " << b.w
        << " x " << b.h;
}

TEST(FieldsLayout, EachKind) {
    const std::map<int, Rect> grid = layout(FieldsLayout::grid, 4, {600, 500}, 30).areas();
    expect_near(grid.at(2), {173.8f, 4, 122.2f, 242});
    expect_near(grid.at(5), {304, 254, 122.2f, 242});
    expect_near(layout(FieldsLayout::duel, 1, {400, 700}, 24).areas().at(2), {106, 70, 294, 560});

    const std::map<int, Rect> band = layout(FieldsLayout::spectator_band, 2, {1000, 600}, 0).areas();
    expect_near(band.at(2), {8, 78.6f, 231.7f, 442.8f});
    expect_near(band.at(3), {760.3f, 78.6f, 231.7f, 442.8f});

    FieldsLayout raid = layout(FieldsLayout::raid, 3, {1000, 600}, 25);
    raid.seats.push_back(RAID_BOSS);
    const std::map<int, Rect> fight = raid.areas();
    expect_near(fight.at(7), {4, 0, 309.8f, 600});
    expect_near(fight.at(2), {327.8f, 10, 220.1f, 435.4f});
    raid.seats = {RAID_BOSS};
    EXPECT_FLOAT_EQ(raid.areas().at(7).center().x, 500);
}

// Fault: a frame that goes round the field ran out of the view at the bottom.
TEST(FieldsLayout, FieldsAndFramesStayInTheirRoom) {
    for (const Vec2 room : {Vec2{400, 700}, Vec2{900, 500}, Vec2{640, 640}})
        for (const float k : {0.f, 0.08f, 0.135f})
            for (int count = 1; count <= 6; ++count)
                for (const auto kind : {FieldsLayout::grid, FieldsLayout::duel, FieldsLayout::raid}) {
                    FieldsLayout all = layout(kind, kind == FieldsLayout::duel ? 1 : count, room, 22);
                    all.frame_k = k;
                    if (kind == FieldsLayout::raid) all.seats.back() = RAID_BOSS;
                    for (auto& [slot, area] : all.areas()) {
                        const FieldPlace place(area, k);
                        EXPECT_GE(place.field.x - place.band.x, -0.01f);
                        EXPECT_LE(place.field.right() + place.band.x, room.x + 0.01f);
                        EXPECT_LE(place.field.bottom() + place.band.y, room.y + 0.01f)
                            << count << " fields, kind " << kind << ", frame " << k;
                    }
                }
}

// ---- The view ----

struct OpponentsTest : testing::Test {
    Headless screen;
    GameServices services;
    Opponents* view = nullptr;

    ~OpponentsTest() override {
        scene.root().clear();
        screen.frame();
    }
    void build() {
        view = &scene.root().add<Opponents>();
        frames(3);
    }
    void frames(int count) {
        for (int i = 0; i < count; ++i) screen.frame();
    }
    void seat(int slot, const std::string& nick = "Ann") {
        Net->players[slot] = {.nick = nick};
        Game->opp_fields[slot] = {};
        Game->opp_added.emit(slot);
    }
    void leave(int slot) {
        Game->opp_fields.erase(slot);
        Game->opp_removed.emit(slot);
    }
    void change(int slot) {
        ++Game->opp_fields[slot][200];
        Game->opp_field_changed.emit(slot);
    }
    int repainted(int count) {   // fields, within so many frames
        int64_t sum = 0;
        for (int i = 0; i < count; ++i) {
            screen.frame();
            sum += opp_repainted.last();
        }
        return int(sum);
    }
    std::vector<std::string> titles() const {
        std::vector<std::string> out;
        view->walk([&](Control& c) {
            if (const auto* title = dynamic_cast<Button*>(&c); title && title->shown()) out.push_back(title->text());
            return true;
        });
        return out;
    }
    void double_click(Vec2 at) {
        screen.send({.kind = Event::press, .at = at, .button = 1, .double_click = true});
        screen.send({.kind = Event::release, .at = at, .button = 1});
        screen.frame();
    }
};

// Faults: seats that were taken before the view was made didn't show; brackets of a name were read as markup.
TEST_F(OpponentsTest, SeatsOfARunningRoundShowWithPlainNames) {
    seat(2, "[ABC]");
    seat(4, std::string("\x02"
                        "Bold")
                + "\x02");
    Net->players[4].team = "[b]Red";
    build();
    EXPECT_EQ(titles(), (std::vector<std::string>{"2. [ABC]", "4. Bold [[b]Red]"}));
    EXPECT_EQ(view->slot_at_global(view->slot_center_global(4)), 4);
    EXPECT_GT(view->slot_rect_local(2).w, 100);
    EXPECT_EQ(view->slot_rect_local(3), Rect());
    Net->player_won.emit(2);
    frames(1);
    EXPECT_EQ(titles()[0], "2. [ABC]  - WINNER");
}

TEST_F(OpponentsTest, SoloModesShowScoresAndTheirClock) {
    build();
    Game->start_local_game({.mode = "ultra"});   // against a clock that shows seconds
    frames(5);
    int drawn = 0;
    for (int i = 0; i < 120; ++i) {
        screen.frame();
        drawn += int(draw_callbacks.last());
    }
    EXPECT_GE(drawn, 2);
    Game->solo_mode = "zodiac";   // the god is alone there
    view->set_story_god(Picture(Pixels(40, 60)), {}, {});
    frames(2);
    EXPECT_GT(draw_callbacks.last(), 0);   // he breathes
    view->clear_story_god();
    frames(3);
    EXPECT_EQ(draw_callbacks.last(), 0);
}

TEST_F(OpponentsTest, OnlyWhatChangedIsDrawnAgain) {
    for (int slot = 2; slot <= 6; ++slot) seat(slot);
    build();
    frames(3);
    EXPECT_EQ(draw_callbacks.last(), 0);

    change(3);
    change(3);   // together with the first
    EXPECT_EQ(repainted(4), 1);
    EXPECT_EQ(draw_callbacks.last(), 0);

    view->redraw();
    EXPECT_EQ(repainted(2), 0);
    const Pixels before = screen.picture();
    Settings->multimesh_field = true;   // draws plain blocks, which this theme has anyway
    Settings->multimesh_keep_skins = false;
    view->redraw();
    EXPECT_EQ(repainted(2), 5);
    EXPECT_EQ(screen.picture().rgba, before.rgba);
    Settings->mono_garbage = true;   // the settings ask for a redraw
    view->redraw();
    EXPECT_EQ(repainted(2), 5);
    Palette->apply_theme("Emerald");
    EXPECT_EQ(repainted(2), 5);
    Game->opp_garbage[2].fill(1);   // arrives after its field
    Net->garbage_mask.emit(2, Game->opp_garbage[2]);
    EXPECT_EQ(repainted(4), 1);
}

TEST_F(OpponentsTest, SeatsGlideToTheirPlacesAndComeToRest) {
    seat(2);
    build();
    const Rect alone = view->slot_rect_local(2);
    seat(3);
    frames(1);
    EXPECT_NE(view->slot_rect_local(2), alone);
    EXPECT_GT(view->slot_rect_local(2).w, view->slot_rect_local(3).w);   // the new field still has to grow
    frames(90);
    EXPECT_FLOAT_EQ(view->slot_rect_local(2).w, view->slot_rect_local(3).w);
    EXPECT_EQ(draw_callbacks.last(), 0);
    leave(2);
    frames(90);
    EXPECT_EQ(view->slot_rect_local(3), alone);
    leave(3);
    frames(90);   // what is left of it bursts
    EXPECT_TRUE(titles().empty());
    EXPECT_EQ(draw_callbacks.last(), 0);
}

TEST_F(OpponentsTest, ADoubleClickShowsOneFieldAlone) {
    for (int slot = 2; slot <= 4; ++slot) seat(slot);
    build();
    const Rect in_grid = view->slot_rect_local(3);
    const Vec2 at = view->slot_center_global(3);
    double_click(at);
    screen.send({.kind = Event::pad_down, .button = Pad::a});   // the clicks came from the pad, and don't count
    frames(12);
    EXPECT_EQ(titles().size(), 3u);

    frames(15);
    double_click(at);
    frames(12);
    EXPECT_EQ(titles(), std::vector<std::string>{"3. Ann"});
    EXPECT_GT(view->slot_rect_local(3).w, in_grid.w);
    leave(3);   // the others come back, and move
    frames(90);
    EXPECT_EQ(titles().size(), 2u);
    seat(3);
    frames(2);
    EXPECT_EQ(titles().size(), 1u);   // the choice holds for the next round, too
    double_click({5, 5});
    frames(60);
    EXPECT_EQ(view->slot_rect_local(3), in_grid);
}

TEST_F(OpponentsTest, TitlesAttackAndShowCards) {
    Settings->bot_difficulty = 0;
    build();
    Game->start_local_game({.bots = 3});
    Game->inventory = {6, 6};
    frames(2);
    std::vector<int> asked, attacked;
    view->profile_requested.connect(view, [&](int slot, Rect bar) {
        asked.push_back(slot);
        EXPECT_TRUE(
            bar.has(view->slot_center_global(slot) - Vec2{0, view->slot_center_global(slot).y - bar.center().y}));
    });
    Game->attack_made.connect(view, [&](int slot) { attacked.push_back(slot); });
    const Rect field = view->slot_rect_local(3);
    screen.click({field.center().x, field.y - 12});
    frames(2);
    EXPECT_EQ(attacked, std::vector<int>{3});
    EXPECT_EQ(asked, std::vector<int>{3});
    EXPECT_EQ(Game->inventory.size(), 1u);
    Game->abort_game();
    frames(2);
    EXPECT_TRUE(titles().empty());
}

TEST_F(OpponentsTest, MarksEndByThemselves) {
    for (int slot = 2; slot <= 6; ++slot) seat(slot);
    build();
    const auto rest = [&] {
        frames(150);
        return draw_callbacks.last() == 0;
    };
    Game->attack_event.emit(3, 0, -2);   // rows for everybody shake nobody
    frames(1);
    EXPECT_EQ(draw_callbacks.last(), 0);
    Game->attack_event.emit(3, 4, 6);
    frames(1);
    EXPECT_GT(draw_callbacks.last(), 0);
    view->play_ko(2, KoFinisher::make("shatter", Game->opp_fields[2], "Ann", {}));
    EXPECT_TRUE(rest());

    Game->in_game = true;   // a stack of 16 rows glows as long as it is so high
    Game->opp_fields[5][size_t(Protocol::idx(4, 7))] = 1;
    frames(30);
    const Pixels glowing = screen.picture();
    Game->opp_fields[5] = {};
    frames(30);
    EXPECT_NE(screen.picture().rgba, glowing.rgba);
    EXPECT_TRUE(rest());

    Game->targets.changed.emit(3);
    Game->targets.revenge_changed.emit(4);
    frames(30);
    Game->targets.changed.emit(0);
    Game->targets.revenge_changed.emit(0);
    EXPECT_TRUE(rest());
}

// Faults: a field that shook when the next round came stayed askew; the sight stayed where its target had been.
TEST_F(OpponentsTest, MarksLeaveNothingBehind) {
    for (int slot = 2; slot <= 4; ++slot) seat(slot);
    build();
    const Pixels calm = screen.picture();
    Game->attack_event.emit(2, 3, 6);
    frames(3);
    Net->ingame.emit();
    frames(3);
    EXPECT_EQ(screen.picture().rgba, calm.rgba);

    Game->targets.changed.emit(3);
    frames(30);
    double_click(view->slot_center_global(4));
    frames(30);
    EXPECT_EQ(titles().size(), 1u);
    const Pixels alone = screen.picture();
    Game->targets.changed.emit(0);
    frames(3);
    EXPECT_EQ(screen.picture().rgba, alone.rgba);
}

TEST_F(OpponentsTest, AWatchedMatchLeavesRoomForTheFighters) {
    Net->versus_mode = Net->is_spectating = true;
    Net->vs_seats = {5, 2};
    seat(2);
    seat(5);
    build();
    const Rect stage = view->watched_stage();
    EXPECT_LT(view->slot_rect_local(5).right(), stage.x + 1);   // the first fighter stands on the left
    EXPECT_GT(view->slot_rect_local(2).x, stage.right() - 1);
    EXPECT_GT(stage.w, 250);
    Net->is_spectating = false;
    leave(5);
    frames(60);
    EXPECT_EQ(view->watched_stage().w, 0);
    EXPECT_NEAR(view->slot_rect_local(2).right() + FieldPlace::LINE_GAP, view->size().x, 1);
}

}   // namespace
