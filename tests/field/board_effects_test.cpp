// What events of a round start in the own well, and that every style that players can choose looks like itself.
#include "field/well_fixture.h"
#include "ui/field/cosmetic_preview.h"

namespace {
class EffectsTest : public WellTest {
protected:
    EffectsTest() {
        Settings->screen_shake = false;
        frames(2);
    }
    int running(const char* what) {   // after a frame: particles, clearfx, settle, drop, grav
        frames(1);
        return well->prof()[what].integer();
    }
    void clear_rows(std::vector<int> rows) { Game->lines_event.emit(int(rows.size()), rows); }
};
}   // namespace

TEST_F(EffectsTest, RowsCascadeOrShowTheChosenStyle) {
    struct {
        const char* name;
        bool effects, cascade;
        const char* style;
        std::vector<int> rows;
        bool cascades;
        int styles, sparks, ripples;
    } cases[] = {
        {"two rows cascade", true, true, "shatter", {21, 22}, true, 0, 0, 0},
        {"a single one shows the style", true, true, "shatter", {22}, false, 1, 0, 1},
        {"so do all without cascades", true, false, "ash", {19, 20, 21, 22}, false, 1, 0, 1},
        {"plain flash with a spark a cell", true, false, "default", {19, 20, 21, 22}, false, 0, 48, 1},
        {"no effects", false, true, "shatter", {19, 20, 21, 22}, false, 0, 0, 0},
    };
    for (const auto& c : cases) {
        Settings->effects_enabled = c.effects;
        Settings->fx_cascade = c.cascade;
        Settings->cos_clear_fx = c.style;
        clear_rows(c.rows);
        EXPECT_EQ(running("particles"), c.sparks) << c.name;
        EXPECT_EQ(way() == "cascade", c.cascades) << c.name;
        EXPECT_EQ(well->prof()["clearfx"].integer(), c.styles) << c.name;
        EXPECT_EQ(well->prof()["grav"].integer(), c.ripples) << c.name;
        screen.advance_ms(1500);
        EXPECT_EQ(running("particles") + running("clearfx"), 0) << c.name;
    }
}

// Fault: the view that had slowed time down was gone before it could set it right, and the game stayed slow.
TEST_F(EffectsTest, SlowMotionEndsWithoutTheView) {
    struct Watch : Owner {
        ~Watch() { end_life(); }
        float seconds = 0;
    } watch;
    each_frame(&watch, [&](float seconds) { watch.seconds = seconds; });
    clear_rows({19, 20, 21, 22});
    well->remove();
    frames(2);
    EXPECT_NEAR(watch.seconds, 0.4f / 60, 0.001f);
    screen.advance_ms(150);
    frames(1);
    EXPECT_NEAR(watch.seconds, 1 / 60.f, 0.001f);
    add_well();
}

TEST_F(EffectsTest, SpecialsHitOnlyTheirTarget) {
    Game->special_event.emit(8, false);
    EXPECT_EQ(running("particles"), 0) << "we used it ourselves";
    Game->special_event.emit(8, true);
    EXPECT_EQ(running("particles"), 96) << "110, but for the limit of a frame";
    Game->special_event.emit(12, true);
    EXPECT_EQ(running("particles"), 136) << "the next frame has a limit of its own";
}

TEST_F(EffectsTest, AmbienceScalesWhatIsOnlyForTheLookOfIt) {
    for (const auto& [ambience, dust] : std::map<int, int>{{0, 0}, {1, 27}, {2, 49}}) {
        Settings->ambience = ambience;
        Game->garbage_added.emit(10);
        EXPECT_EQ(running("particles"), dust);
        screen.advance_ms(800);
    }
}

TEST_F(EffectsTest, HardDropsShakeAndBurn) {
    const FieldCells piece{{5, 20, 1}, {6, 20, 1}, {7, 20, 1}, {6, 19, 1}};
    Settings->cos_block = "vector";
    Game->hard_dropped.emit(piece, 3);
    EXPECT_EQ(running("particles"), 9);
    screen.advance_ms(800);
    EXPECT_EQ(running("drop"), 1) << "the vector skin burns longer than a streak";
    screen.advance_ms(200);
    EXPECT_EQ(running("drop"), 0);

    const Vec2 still = well->grid.origin;
    Settings->screen_shake = true;
    Game->hard_dropped.emit(piece, 22);
    float most = 0;
    for (int i = 0; i < 20; ++i) {
        frames(1);
        most = std::max(most, std::abs(well->grid.origin.x - still.x));
    }
    EXPECT_GT(most, 0.5f);
    EXPECT_LE(most, 14 * 0.32f);
    EXPECT_EQ(well->grid.origin, still) << "at rest again";
}

TEST_F(EffectsTest, BumpsOnlyAtWallsAndFloor) {
    start_game();
    Settings->smooth_fall = false;
    Game->lesson.no_gravity = true;
    screen.advance_ms(500);
    struct {
        const char* name;
        int col, row, dx, dy;
        bool bumps;
    } cases[] = {{"left wall", 0, 9, -1, 0, true}, {"blocks in the middle", 5, 9, -1, 0, false},
        {"right wall", 9, 9, 1, 0, true}, {"floor", 5, 21, 0, 1, true}, {"stack above the floor", 5, 15, 0, 1, false},
        {"no direction", 0, 21, 0, 0, false}};
    for (const auto& c : cases) {
        put(1, c.col, c.row);
        redraw(2);
        screen.advance_ms(300);
        const Pixels before = screen.picture();
        Game->move_blocked.emit(c.dx, c.dy);
        redraw();
        EXPECT_EQ(different(before, screen.picture()) > 50, c.bumps) << c.name;
    }
}

// Fault: a laser that shone when a ball game ended went on shining, even in the next round.
TEST_F(EffectsTest, LaserGoesOutAfterTheLastBall) {
    Game->orbit.on = true;
    redraw();
    const Pixels dark = screen.picture();
    Game->laser_fired.emit(4);
    frames(2);
    EXPECT_GT(different(dark, screen.picture()), 1000);
    screen.advance_ms(600);
    EXPECT_EQ(different(dark, screen.picture()), 0);
}

TEST_F(EffectsTest, TouchAssistTakesTheNearestPlace) {
    start_game();
    Settings->touch_scheme = 3;
    put(7, 5);   // a square
    Game->assist.slots = {{0, 1, 20}, {0, 5, 20}};
    redraw();
    const auto at = [&](float col, float row) {
        return well->assist_at_global(
            well->rect_in(scene.root()).at() + well->grid.origin + Vec2{col, row} * well->grid.cell);
    };
    EXPECT_EQ(at(0.5f, 21), 0);
    EXPECT_EQ(at(11, 2), 1);
    EXPECT_EQ(at(-0.5f, 21), -1) << "on the frame";
    Game->assist.slots.clear();
    EXPECT_EQ(at(1, 21), -1);
}

TEST(Styles, PerimeterRunsClockwise) {
    const Rect r{10, 20, 300, 100};
    EXPECT_EQ(perimeter_point(r, 0), r.at());
    EXPECT_EQ(perimeter_point(r, 0.5f), (Vec2{r.right(), r.bottom()}));
    EXPECT_EQ(perimeter_point(r, 0.4375f), (Vec2{r.right(), r.y + 50}));
    EXPECT_EQ(perimeter_point(r, -0.0625f), (Vec2{r.x, r.y + 50}));
}

// Fault: a style without a drawer looked like the default one, and nobody noticed.
TEST_F(EffectsTest, EveryOptionLooksDifferent) {
    const std::pair<const char*, CosmeticList> categories[] = {{"block_skin", CosmeticStore::BLOCK_SKINS},
        {"field_frame", CosmeticStore::FRAMES}, {"clear_fx", CosmeticStore::CLEAR_FX},
        {"drop_style", CosmeticStore::DROP_STYLES}, {"lock_style", CosmeticStore::LOCK_STYLES},
        {"ghost_style", CosmeticStore::GHOST_STYLES}, {"spawn_style", CosmeticStore::SPAWN_STYLES}};
    scene.root().clear();
    auto& preview = scene.root().add<CosmeticPreview>();
    preview.set_rect({0, 0, 268, 184});
    for (const auto& [category, options] : categories) {
        std::map<std::string_view, Pixels> seen;
        for (const Cosmetic& option : options) {
            preview.configure(category, std::string(option.id));
            screen.advance_ms(100);
            const Pixels now = screen.picture().part(0, 0, 268, 184);
            for (const auto& [id, picture] : seen)
                EXPECT_GT(different(now, picture), 40) << category << ": " << option.id << " and " << id;
            seen.emplace(option.id, now);
        }
    }
}
