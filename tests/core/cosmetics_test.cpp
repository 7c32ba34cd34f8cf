#include "base/frame_loop.h"
#include "core/cosmetics.h"
#include "base/clock.h"
#include "base/encoding.h"
#include "core/palette.h"
#include "core/settings.h"
#include "platform/system/system.h"
#include "support/scratch_folder.h"
#include <gtest/gtest.h>

class CosmeticsTest : public testing::Test, public FakeTime {
protected:
    CosmeticsTest() {
        Settings.start();
        Palette.start();
        Cosmetics.start();
    }
    ~CosmeticsTest() override {
        Cosmetics.stop();
        Palette.stop();
        Settings.stop();
        pretended = {};
    }
    ScratchFolder folder;
};

TEST_F(CosmeticsTest, SavedPicksThatNobodyKnows) {
    Settings->cos_avatar = Settings->cos_banner = Settings->cos_garbage = Settings->cos_sting = Settings->cos_frame =
        "cosmic";
    Settings->cos_name_style = "flip";
    Settings->cos_emblem = Settings->cos_arc = "unknown";
    EXPECT_EQ(Cosmetics->avatar(), "none");
    EXPECT_EQ(Cosmetics->garbage_style_idx(), 0);
    EXPECT_EQ(Cosmetics->field_frame(), "none");   // only a theme brings that frame
    EXPECT_EQ(Cosmetics->name_style_idx(), 5);
    EXPECT_EQ(Cosmetics->emblem(), "unknown");
    EXPECT_EQ(Cosmetics->arc_style(), "unknown");
}

TEST_F(CosmeticsTest, ThemesForceTheirBlocksAndFrame) {
    Settings->cos_block = "glass";
    Settings->cos_frame = "stone";
    struct {
        const char *theme, *skin, *frame;
        bool covers_all;
    } cases[] = {{"Zodiac", "default", "cosmic", false}, {"Palisar", "default", "palisar", true},
        {"Daybreak", "default", "palisar", true}, {"Frost", "glass", "stone", true}};
    for (const auto& [theme, skin, frame, covers_all] : cases) {
        Palette->apply_theme(theme);
        EXPECT_EQ(Cosmetics->block_skin(), skin) << theme;
        EXPECT_EQ(Cosmetics->field_frame(), frame) << theme;
        EXPECT_EQ(Cosmetics->frame_covers_all(), covers_all) << theme;
        EXPECT_EQ(Cosmetics->picked_block_skin(), "glass");
    }
}

TEST_F(CosmeticsTest, EarnedSkins) {
    Cosmetics->finale_mission_id = [] { return "m5"; };
    for (const auto& [skin, hint] : CosmeticStore::EARNED_HINTS) {
        Settings->cos_block = skin;
        EXPECT_EQ(Cosmetics->block_skin(), "default") << skin;
    }
    Settings->solo_achv = {"zodiac_ascended"};
    EXPECT_EQ(Cosmetics->block_skin(), "cosmic");
    Settings->episode_stars = {{"m1", 2}};
    EXPECT_TRUE(Cosmetics->skin_earned("palisar"));
    EXPECT_FALSE(Cosmetics->skin_earned("daybreak"));
    Settings->episode_stars.set("m5", 1);
    EXPECT_TRUE(Cosmetics->skin_earned("daybreak"));
}

TEST_F(CosmeticsTest, TheBrowserHasDefaultsOnly) {
    Settings->cos_block = "glass";
    Settings->cos_emblem = Settings->cos_frame = "gold";
    Settings->cos_eq_style = "bars";
    Settings->cos_sting = "coins";
    Settings->cos_death_field = "preset:heart";
    Settings->cos_win_flourish = true;
    pretended.browser = true;
    EXPECT_EQ(Cosmetics->block_skin() + Cosmetics->eq_style(), "defaultdefault");
    EXPECT_EQ(Cosmetics->emblem() + Cosmetics->field_frame() + Cosmetics->sting(), "nonenonenone");
    EXPECT_EQ(Cosmetics->death_field_cells(), "");
    EXPECT_FALSE(Cosmetics->win_flourish());
}

TEST_F(CosmeticsTest, PositionsFromOthersStayInTheLists) {
    for (const int none : {-1, 0, 9, 255}) EXPECT_EQ(CosmeticStore::entrance_of(none), "none") << none;
    EXPECT_EQ(CosmeticStore::entrance_of(8), "dj");
    EXPECT_EQ(CosmeticStore::avatar_file(0) + CosmeticStore::avatar_file(17) + CosmeticStore::sticker_file(10)
                  + CosmeticStore::sticker_file(-1),
        "");
    EXPECT_EQ(CosmeticStore::avatar_file(16), "assets/images/avatars/raccoon.png");
    EXPECT_EQ(CosmeticStore::sticker_file(0), "assets/images/stickers/gg.png");
    EXPECT_EQ(CosmeticStore::banner_file(1), CosmeticStore::banner_file("storm"));
    EXPECT_EQ(CosmeticStore::banner_file(9) + CosmeticStore::banner_file(0) + CosmeticStore::banner_file("../x"), "");
    struct {
        int index, value;
        const char* style;
    } garbage[] = {{-3, 1, ""}, {0, 1, ""}, {1, 2, "hazard"}, {4, 5, "glitch"}, {99, 5, "glitch"}};
    for (const auto& [index, value, style] : garbage) {
        EXPECT_EQ(garbage_value_for(index), value);
        EXPECT_EQ(garbage_style_of(value), style);
    }
    EXPECT_EQ(garbage_style_of(16), "");
    EXPECT_EQ(garbage_style_of(105), "eclipse");
}

TEST_F(CosmeticsTest, EntranceLine) {
    EXPECT_EQ(CosmeticStore::entrance_markup("none", {"Ann"}, "ff0000", 18).code, "");
    EXPECT_EQ(CosmeticStore::entrance_markup("crash", {"100%s"}, "ff0000", 18).code,
        "[font_size=18][b][shake rate=18.0 level=6 connected=1][color=#ffe45c][font=emoji]⚡[/font] [color=#ff0000]100%s[/color] crashes in"
        "[/color][/shake][/b][/font_size]");
    EXPECT_TRUE(
        CosmeticStore::entrance_markup("dj", {"Ann"}, "ff0000", -1).code.starts_with("[font_size=\u2063ENTSZ\u2063]"));
}

TEST_F(CosmeticsTest, DeathFields) {
    for (const auto& [id, name] : CosmeticStore::DEATH_PRESETS)
        EXPECT_TRUE(CosmeticStore::valid_cells(CosmeticStore::preset_cells(id))) << id;
    EXPECT_EQ(CosmeticStore::preset_cells("rainbow").substr(12, 12), "123451234512");
    const std::string frame = CosmeticStore::preset_cells("frame"), heart = CosmeticStore::preset_cells("heart");
    EXPECT_EQ(std::count(frame.begin(), frame.end(), '3'), 64);
    EXPECT_EQ(CosmeticStore::preset_cells("nothing"), "");

    Settings->death_fields = {"no map", Map{{"name", "A"}, {"cells", "12"}}, Map{{"name", "A"}, {"cells", heart}},
        Map{{"name", "B"}, {"cells", heart}}};
    struct {
        const char* choice;
        std::string cells;
    } cases[] = {{"random", ""}, {"", ""}, {"preset:heart", heart}, {"preset:x", ""}, {"user:A", ""}, {"user:B", heart},
        {"user:b", ""}, {"heart", ""}};
    for (const auto& [choice, cells] : cases) {
        Settings->cos_death_field = choice;
        EXPECT_EQ(Cosmetics->death_field_cells(), cells) << choice;
    }
}

TEST_F(CosmeticsTest, ShareCodes) {
    const std::string cells = CosmeticStore::preset_cells("smiley"),
                      code = CosmeticStore::export_code(" Très - joli ", cells);
    EXPECT_EQ(split(code, '-')[1].size(), 352u);
    const Map back = CosmeticStore::import_code("\n " + code + " \r\n");
    EXPECT_EQ(back["name"], "Très - joli");
    EXPECT_EQ(back["cells"], cells);

    EXPECT_EQ(CosmeticStore::export_code("A", cells.substr(1)), "");
    const std::string good = to_base64(cells), name = to_base64("A");
    for (const std::string& bad :
        {"zvdf1-" + good + "-" + name, "ZVDF1-" + good, code + "-", "ZVDF1-" + to_base64(cells.substr(1)) + "-" + name,
            "ZVDF1-" + to_base64("6" + cells.substr(1)) + "-" + name, "ZVDF1-" + good + "-" + to_base64("  "),
            "ZVDF1-" + good + "-", std::string()})
        EXPECT_EQ(CosmeticStore::import_code(bad).size(), 0u) << bad;
}
