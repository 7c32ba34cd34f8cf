#include "base/frame_loop.h"
#include "core/palette.h"
#include "core/cosmetics.h"
#include "core/looks.h"
#include "core/settings.h"
#include "core/themes.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "support/scratch_folder.h"
#include <gtest/gtest.h>
#include <set>

// How far apart two colours are for the eye: with all its cones, without those for red, and without those for green.
static std::array<float, 3> seen(Color color, const float (&eye)[3][3]) {   // OKLab
    const auto light = [](float part) {
        return part <= 0.04045f ? part / 12.92f : std::pow((part + 0.055f) / 1.055f, 2.4f);
    };
    float rgb[3], cones[3];
    for (int i = 0; i < 3; ++i)
        rgb[i] =
            std::clamp(eye[i][0] * light(color.r) + eye[i][1] * light(color.g) + eye[i][2] * light(color.b), 0.f, 1.f);
    static constexpr float CONES[3][3] = {
        {0.4122f, 0.5363f, 0.0514f}, {0.2119f, 0.6807f, 0.1074f}, {0.0883f, 0.2817f, 0.63f}};
    for (int i = 0; i < 3; ++i)
        cones[i] = std::cbrt(CONES[i][0] * rgb[0] + CONES[i][1] * rgb[1] + CONES[i][2] * rgb[2]);
    return {0.2105f * cones[0] + 0.7936f * cones[1] - 0.0041f * cones[2],
        1.978f * cones[0] - 2.4286f * cones[1] + 0.4506f * cones[2],
        0.0259f * cones[0] + 0.7828f * cones[1] - 0.8087f * cones[2]};
}
static float apart(Color a, Color b) {
    static constexpr float EYES[][3][3] = {{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}},
        {{0.1523f, 1.0526f, -0.2049f}, {0.1145f, 0.7863f, 0.0992f}, {-0.0039f, -0.0481f, 1.052f}},
        {{0.3673f, 0.8606f, -0.228f}, {0.2801f, 0.6725f, 0.0474f}, {-0.0118f, 0.0429f, 0.9689f}}};
    float least = 1;
    for (const auto& eye : EYES) {
        const auto one = seen(a, eye), other = seen(b, eye);
        least = std::min(least, std::hypot(one[0] - other[0], one[1] - other[1], one[2] - other[2]));
    }
    return least;
}

class PaletteTest : public testing::Test, public FakeTime {
protected:
    PaletteTest() {
        Settings.start();
        Palette.start();
    }
    ~PaletteTest() override {
        Palette.stop();
        Settings.stop();
        pretended = {};
    }
    ScratchFolder folder;
};

TEST_F(PaletteTest, EveryThemeCanBeReadAndPlayed) {
    for (const Theme& t : THEMES) {
        SCOPED_TRACE(t.name);
        Palette->apply_theme(t.name);
        EXPECT_EQ(Palette->current_theme, t.name);
        for (int seat = 2; seat <= 6; ++seat)   // fault: in 21 themes some players saw two seats in one colour
            for (int other = 1; other < seat; ++other)
                EXPECT_GT(apart(Palette->player_accent(seat), Palette->player_accent(other)), 0.085f)
                    << seat << " and " << other;
        const Color panel = t.panel.alpha(1);
        EXPECT_GE(contrast(t.text, panel), 7);
        EXPECT_GE(contrast(quiet_color(), panel), 4.5);
        EXPECT_GE(contrast(pill_ink(t.cyan), panel), 4.5);
        for (const Color& seat : t.seats) EXPECT_GE(contrast(seat, panel), 2.6) << seat.hex();
        if (t.chrome == "winxp") continue;   // the one light theme
        EXPECT_LE(std::max({t.bg.r, t.bg.g, t.bg.b}), 0.2005f);
        EXPECT_GE(t.panel.a, 0.85f);
        EXPECT_LE(t.panel.a, 0.92f);
        for (const Color& block : t.blocks) EXPECT_GE(contrast(block, t.bg), 2) << block.hex();
    }
}

TEST_F(PaletteTest, RandomChoiceLeavesOutLockedAndModeThemes) {
    auto picked = [] {
        std::set<std::string> names;
        for (int i = 0; i < 600; ++i) {
            Palette->apply_theme("Random");
            names.insert(Palette->current_theme);
        }
        return names;
    };
    const size_t all = THEMES.size() - MODE_THEMES.size(), locked = std::size(ACHV_THEMES);
    EXPECT_EQ(picked().size(), all - locked);
    Settings->solo_achv = {"daily_first"};
    const auto names = picked();
    EXPECT_EQ(names.size(), all - locked + 1);
    EXPECT_TRUE(names.contains("Stone"));
    EXPECT_FALSE(names.contains("Palisar"));
    EXPECT_EQ(Palette->theme_names().size(), all);

    pretended.browser = true;
    EXPECT_EQ(picked(), (std::set<std::string>{"Synthwave", "Emerald", "Crimson"}));
    EXPECT_EQ(Palette->theme_names().size(), WEB_THEMES.size());
    Palette->apply_theme("Palisar");
    EXPECT_EQ(Palette->current_theme, "Synthwave");
}

TEST_F(PaletteTest, SwitchingTellsAndFallsBack) {
    int told = 0;
    Palette->theme_changed.connect(&*Palette, [&] { ++told; });
    Palette->apply_theme("Stone");   // locked, but a mode may apply it
    EXPECT_EQ(Palette->current_theme, "Stone");
    Palette->backdrop_tint = {0.5f, 0, 0};
    Palette->apply_theme("Stone");
    EXPECT_NE(Palette->backdrop_tint, (Color{0.5f, 0, 0}));
    Palette->apply_theme("Nowhere");
    EXPECT_EQ(Palette->current_theme, "Synthwave");
    EXPECT_EQ(told, 3);
    EXPECT_EQ(Palette->player_accent(3), THEMES[0].blocks[3]);
    EXPECT_EQ(Palette->player_accent(6), THEMES[0].orange);
    EXPECT_EQ(Palette->player_accent(7), PaletteStore::arc_player_color(7)) << "the boss of a raid";
    EXPECT_EQ(Palette->player_accent(8), THEMES[0].cyan);
    EXPECT_EQ(Palette->theme_track("Synthwave", "ambient"), "assets/audio/music/connect_ambient.ogg");
    EXPECT_EQ(Palette->theme_track("Emerald", "music"), "");
}

TEST_F(PaletteTest, CellValues) {
    for (const int none : {-1, 0, 29, 40}) EXPECT_EQ(Palette->block_color(none), CLEAR) << none;
    EXPECT_EQ(Palette->block_color(2), THEMES[0].blocks[1]);
    EXPECT_EQ(Palette->block_color(14), (Color{1, 0.45f, 0.1f}));
    EXPECT_EQ(Palette->special_letter(6), 'a');
    EXPECT_EQ(Palette->special_letter(14), 'o');
    EXPECT_EQ(Palette->special_letter(28), 'j');
    EXPECT_EQ(Palette->special_letter(40), 0);
}
