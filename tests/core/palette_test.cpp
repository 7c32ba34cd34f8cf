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
        for (int seat = 2; seat <= 6; ++seat)      // fault: in eleven themes two players had one colour
            for (int other = 1; other < seat; ++other) {
                const Color a = Palette->player_accent(seat), b = Palette->player_accent(other);
                EXPECT_GT(std::hypot(a.r - b.r, a.g - b.g, a.b - b.b), 0.23f) << seat << " and " << other;
            }
        const Color panel = t.panel.alpha(1);
        EXPECT_GE(contrast(t.text, panel), 7);
        EXPECT_GE(contrast(quiet_color(), panel), 4.5);
        EXPECT_GE(contrast(pill_ink(t.cyan), panel), 4.5);
        if (t.chrome == "winxp") continue;         // the one light theme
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
    EXPECT_EQ(picked().size(), 19u);
    Settings->solo_achv = {"daily_first"};
    const auto names = picked();
    EXPECT_EQ(names.size(), 20u);
    EXPECT_TRUE(names.contains("Stone"));
    EXPECT_FALSE(names.contains("Palisar"));
    EXPECT_EQ(Palette->theme_names().size(), 27u);

    pretended.browser = true;
    EXPECT_EQ(picked(), (std::set<std::string>{"Synthwave", "Emerald", "Crimson"}));
    EXPECT_EQ(Palette->theme_names().size(), 3u);
    Palette->apply_theme("Palisar");
    EXPECT_EQ(Palette->current_theme, "Synthwave");
}

TEST_F(PaletteTest, SwitchingTellsAndFallsBack) {
    int told = 0;
    Palette->theme_changed.connect(&*Palette, [&] { ++told; });
    Palette->apply_theme("Stone");                 // locked, but a mode may apply it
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
