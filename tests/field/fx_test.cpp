#include "platform/controls/controls.h"
#include "platform/system/headless.h"
#include "support/services.h"
#include "ui/field/attack_fx.h"
#include "ui/field/garbage_brand.h"
#include "ui/field/garbage_tiles.h"
#include "ui/field/ko_finisher.h"
#include "ui/field/special_icons.h"
#include "ui/field/special_tex.h"
#include "ui/field/well_backdrop.h"
#include "ui/field/win_confetti.h"
#include <gtest/gtest.h>
#include <set>

namespace {
constexpr std::string_view GARBAGE[] = {
    "hazard", "obsidian", "plating", "glitch", "frost", "barnacle", "conductor", "rust", "eclipse"};
using Bytes = std::vector<uint8_t>;

struct FxTest : testing::Test {
    Headless screen;
    GameServices services;

    FxTest() { KoFinisher::reset(); }
    ~FxTest() override {
        scene.root().clear();
        screen.frame();
    }
    static Pixels drawn(Vec2 size, const std::function<void(Canvas&)>& draw) {
        Target target(1);
        target.paint(size, draw);
        return target.pixels();
    }
    static int covered(const Pixels& pixels) {   // pixels with anything on them
        int count = 0;
        for (size_t i = 3; i < pixels.rgba.size(); i += 4) count += pixels.rgba[i] != 0;
        return count;
    }
};

// ---- Garbage ----

TEST(GarbageTiles, HashWrapsAround) {   // all players' tiles follow from this hash
    EXPECT_EQ(garbage_hash(1, 2, 3), 187523995459707032);
    EXPECT_EQ(garbage_hash(3, 1, 91), 8683199577967598047);
}
TEST(GarbageTiles, EveryStyleAndVariantDiffers) {
    std::set<Bytes> tiles;
    for (const auto style : GARBAGE)
        for (int variant = 0; variant < GarbageBrand::VARIANTS; ++variant)
            EXPECT_TRUE(tiles.insert(paint_garbage_tile(style, 24, variant).rgba).second)
                << style << ", variant " << variant;
}
TEST(GarbageTiles, VeinsLieOnTheCracks) {
    for (const int px : {13, 24, 48})
        for (int variant = 0; variant < GarbageBrand::VARIANTS; ++variant) {
            const Pixels stone = paint_garbage_tile("obsidian", px, variant), veins = paint_obsidian_veins(px, variant);
            for (int i = 0; i < px * px; ++i) {
                const Color c = stone.at(i % px, i / px);   // the stone is violet, its cracks are red
                ASSERT_EQ(veins.at(i % px, i / px).a > 0, c.r > c.b)
                    << px << " pixels, variant " << variant << ", at " << i % px << ", " << i / px;
            }
        }
}
TEST_F(FxTest, GarbageTilesAreSharedAndLimited) {
    EXPECT_EQ(GarbageBrand::tile("rust", 24, 1), GarbageBrand::tile("rust", 24, -1));
    EXPECT_EQ(GarbageBrand::tile("rust", 24, 1), GarbageBrand::tile("rust", 24, 5));
    const int before = GarbageBrand::cached_tiles();
    EXPECT_FALSE(GarbageBrand::tile("", 24));
    EXPECT_FALSE(GarbageBrand::tile("none", 24));
    EXPECT_EQ(GarbageBrand::cached_tiles(), before);
    for (int px = 6; px < 40; ++px)   // the window is being resized
        for (const auto style : GARBAGE)
            for (int seed = 0; seed < 4; ++seed) GarbageBrand::tile(style, px, seed);
    EXPECT_EQ(GarbageBrand::cached_tiles(), GarbageBrand::MOST_TILES);
}
TEST_F(FxTest, OnlyLivelyGarbageMoves) {
    auto moment = [](std::string_view style, double seconds) {
        return drawn({240, 24}, [&](Canvas& c) {
            for (int i = 0; i < 10; ++i) GarbageBrand::overlay(c, {float(i) * 24, 0, 24, 24}, style, seconds, i);
        });
    };
    for (const auto style : GARBAGE) {
        const bool moves = moment(style, 100).rgba != moment(style, 100.7).rgba;
        EXPECT_EQ(moves, GarbageBrand::animated(style)) << style;
    }
    EXPECT_EQ(moment("glitch", 100.01).rgba, moment("glitch", 100.1).rgba);   // nine steps a second
}
TEST_F(FxTest, GlintStaysOnItsCell) {   // beside the cell may be a gap, or the end of the well
    for (int i = 0; i < 60; ++i) {
        const Pixels all =
            drawn({90, 30}, [&](Canvas& c) { GarbageBrand::overlay(c, {30, 0, 30, 30}, "frost", 100 + i / 25.0); });
        EXPECT_EQ(covered(all.part(0, 0, 27, 30)) + covered(all.part(63, 0, 27, 30)), 0) << i;
    }
}

// ---- Knock-outs ----

struct CreditTest : FxTest {
    CreditTest() {
        Net->our_slot = 1;
        Net->players = {{1, {"Ann", ""}}, {2, {"Bob", " Red"}}, {3, {"Cid", "Blue"}}, {4, {"Dee", "red "}}};
        for (int seat = 2; seat <= 4; ++seat) Net->flair[seat].finisher = seat - 1;
    }
    static std::string styles(int from_seat = 1) {
        std::string all;
        for (int seat = from_seat; seat <= 4; ++seat) all += KoFinisher::resolve(seat).style + ",";
        return all;
    }
};
TEST_F(CreditTest, AttacksOnAllSpareTheTeam) {
    KoFinisher::note(0, 2);
    EXPECT_EQ(styles(), "shatter,,shatter,,");
    KoFinisher::reset();
    Net->players[2].team = "";   // without a team, everybody else is hit
    KoFinisher::note(0, 2);
    EXPECT_EQ(styles(), "shatter,,shatter,shatter,");
    KoFinisher::reset();
    Net->team = "RED";   // as the server knows us
    Net->players[2].team = "Red";
    KoFinisher::note(0, 2);
    EXPECT_EQ(styles(), ",,shatter,,");
}
TEST_F(CreditTest, TheLastAttackerWithinTwelveSecondsGetsIt) {
    KoFinisher::note(1, 3);
    KoFinisher::note(1, 2);
    KoFinisher::note(1, 1);   // one's own fault takes nobody's credit
    KoFinisher::note(1, 0);
    KoFinisher::note(3, 2);
    screen.advance_ms(KoFinisher::WINDOW_MS);
    EXPECT_EQ(KoFinisher::resolve(1).by, 2);
    KoFinisher::note(1, 4);
    EXPECT_EQ(KoFinisher::resolve(1).by, 2) << "everybody who asks about one death hears the same";
    screen.advance_ms(1);
    EXPECT_FALSE(KoFinisher::resolve(3)) << "too late";
    KoFinisher::reset();
    EXPECT_FALSE(KoFinisher::resolve(1));
}
TEST_F(CreditTest, NoFinisherNoCredit) {
    Net->flair[2].finisher = 0;
    Net->flair[3].finisher = 99;   // a newer game's
    Net->flair.erase(4);
    for (int from = 2; from <= 4; ++from) {
        KoFinisher::note(1, from);
        EXPECT_FALSE(KoFinisher::resolve(1));
        KoFinisher::reset();
    }
    Settings->cos_finisher = "confetti";
    EXPECT_EQ(KoFinisher::style_of(1), "confetti");
    Net->is_spectating = true;   // then the seat is somebody else's
    EXPECT_EQ(KoFinisher::style_of(1), "none");
}

struct FinisherTest : FxTest {
    Field field{};
    FinisherTest() {
        for (size_t i = 100; i < field.size(); ++i) field[i] = uint8_t(i % 6);
    }
    static Pixels moment(std::string_view style, float seconds, std::span<const uint8_t> field, const char* name = "") {
        auto state = KoFinisher::make(style, field, name, {1, 0, 0.5f});
        KoFinisher::step(state, seconds);
        return drawn({120, 220}, [&](Canvas& c) { KoFinisher::draw(c, state, {}, 10); });
    }
};
TEST_F(FinisherTest, EachLooksDifferent) {
    std::vector<std::pair<std::string_view, Pixels>> seen;
    for (const auto& [id, name] : CosmeticStore::FINISHERS) {   // "none" too: the cover and the tag alone
        const Pixels now = moment(id, 0.6f, field);
        for (const auto& [other, pixels] : seen) {
            int differ = 0;
            for (size_t i = 0; i < now.rgba.size(); i += 4)
                differ += std::abs(now.rgba[i] - pixels.rgba[i]) + std::abs(now.rgba[i + 1] - pixels.rgba[i + 1]) > 60;
            EXPECT_GT(differ, 120 * 220 / 20) << id << " and " << other;
        }
        seen.emplace_back(id, now);
    }
}
TEST_F(FinisherTest, LastsAsLongAsItSays) {
    auto state = KoFinisher::make("pixel", field, "Ann", {});
    EXPECT_TRUE(KoFinisher::step(state, 1.79f));
    EXPECT_FALSE(KoFinisher::step(state, 0.011f));
    KoFinisher::State none;
    EXPECT_FALSE(KoFinisher::step(none, 0.1f));
    EXPECT_EQ(covered(drawn({120, 220}, [&](Canvas& c) { KoFinisher::draw(c, none, {}, 10); })), 0);
    EXPECT_EQ(covered(drawn({120, 220}, [&](Canvas& c) { KoFinisher::draw(c, state, {}, 0); })), 0);
}
TEST_F(FinisherTest, TagNamesTheWinner) {
    EXPECT_EQ(moment("none", 0.2f, field, "Ann").rgba, moment("none", 0.2f, field).rgba) << "it comes later";
    EXPECT_NE(moment("none", 0.6f, field, "Ann").rgba, moment("none", 0.6f, field).rgba);
}
TEST_F(FinisherTest, EmptyFieldsHaveTheirShow) {
    const Bytes cut(60, 1);   // fewer cells than a field has
    for (const Bytes& cells : {Bytes(), cut})
        EXPECT_NE(moment("shatter", 0.2f, cells).rgba, moment("none", 0.2f, cells).rgba);
}

// ---- Overlays of the game panel ----

TEST_F(FxTest, ArcsFlyAndEnd) {
    auto& fx = scene.root().add<AttackFx>();
    screen.frame();
    fx.launch({100, 500}, {900, 500}, {1, 0, 0});
    screen.advance_ms(500);
    fx.launch({100, 500}, {900, 500}, {1, 0, 0}, "squares", 9);
    screen.advance_ms(400);
    EXPECT_EQ(fx.running(), 1);
    screen.advance_ms(500);
    EXPECT_EQ(fx.running(), 0);
    screen.frame();
    EXPECT_EQ(draw_callbacks.last(), 0) << "nothing flies, nothing is drawn";
}
TEST_F(FxTest, ArcStylesDiffer) {
    std::set<Bytes> seen;
    for (const auto& [id, name] : CosmeticStore::ARCS)
        for (const int count : {0, 4}) {
            if (count && id != "squares") continue;
            auto& fx = scene.root().add<AttackFx>();
            screen.frame();
            fx.launch({100, 500}, {900, 500}, {1, 0, 0}, id, count);
            screen.advance_ms(400);
            EXPECT_TRUE(seen.insert(screen.picture().rgba).second) << id;
            fx.remove();
        }
}
TEST_F(FxTest, ConfettiCleansUp) {
    auto& panel = scene.root().add<Control>();
    panel.add<WinConfetti>();
    screen.advance_ms(300);
    EXPECT_EQ(panel.child_count(), 1);
    screen.advance_ms(1700);
    EXPECT_EQ(panel.child_count(), 0);
}

// ---- Backdrops ----

TEST_F(FxTest, BackdropsByName) {
    const std::pair<int, std::string_view> places[] = {{-1, "none"}, {0, "none"}, {2, "synthwave"}, {5, "none"}};
    for (const auto& [index, name] : places) EXPECT_EQ(WellBackdrop::style_of(index), name);
    EXPECT_TRUE(WellBackdrop::known("matrix"));
    for (const char* name : {"", "none", "Matrix"}) EXPECT_FALSE(WellBackdrop::known(name));
    std::set<Bytes> seen;
    for (const auto& [id, name] : CosmeticStore::WELL_STYLES) {
        auto moment = [id = id](float width) {
            return drawn({120, 220}, [&](Canvas& c) { WellBackdrop::draw(c, {0, 0, width, 220}, id, 100.3, 10); });
        };
        EXPECT_TRUE(seen.insert(moment(120).rgba).second) << id;
        EXPECT_EQ(covered(moment(3.9f)), 0);
    }
}

// ---- Signs ----

TEST_F(FxTest, EverySpecialHasItsSign) {
    std::set<Bytes> tiles, signs;
    for (int code = 6; code <= 28; ++code) {
        const Pixels tile = drawn({20, 20}, [&](Canvas& c) { SpecialTex::draw(c, {0, 0, 20, 20}, code); });
        if (code > 21) EXPECT_EQ(covered(tile), 0) << "capsules lie in no field";
        else EXPECT_TRUE(tiles.insert(tile.rgba).second) << code;
        signs.insert(drawn({40, 40}, [&](Canvas& c) { SpecialIcons::draw_icon(c, {0, 0, 40, 40}, code, {}); }).rgba);
    }
    EXPECT_EQ(signs.size(), 22u) << "only the last two share theirs";
    EXPECT_STREQ(SpecialIcons::short_name(8), "Nuke");
    EXPECT_STREQ(SpecialIcons::short_name(28), "Rubber");
    for (const int code : {5, 29, 40}) EXPECT_STREQ(SpecialIcons::short_name(code), "");
}
TEST_F(FxTest, TilesFollowTheTheme) {
    auto tile = [] { return drawn({20, 20}, [](Canvas& c) { SpecialTex::draw(c, {0, 0, 20, 20}, 6); }).rgba; };
    const Bytes before = tile();
    const Picture old = SpecialTex::tile(6, 20);
    Palette->apply_theme("Classic");
    tile();
    EXPECT_FALSE(SpecialTex::tile(6, 20) == old);
    Palette->apply_theme("Synthwave");
    EXPECT_EQ(tile(), before);
}
}   // namespace
