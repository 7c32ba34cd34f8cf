// A missing file never fails a round: it just isn't seen or heard. So this test looks up all files that the game asks
// for.
#include "app/services.h"
#include "core/audio.h"
#include "core/cosmetics.h"
#include "core/palette.h"
#include "core/settings.h"
#include "core/themes.h"
#include "game/game.h"
#include "platform/system/files.h"
#include "platform/system/headless.h"
#include "support/settled.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/field_frame.h"
#include <gtest/gtest.h>

namespace {

// A set of sounds holds only its own files; the others are the common ones.
constexpr std::string_view SOUND_SETS = "assets/audio/sfx/sets/";

struct AssetsTest : testing::Test, Headless {
    Services services;

    AssetsTest() : Headless({320, 215}) {}
    ~AssetsTest() override {
        scene.root().clear();
        frame();
        std::string missing;
        for (const std::string& path : missing_assets())
            if (!path.starts_with(SOUND_SETS)) missing += path + "\n";
        EXPECT_EQ(missing, "");
    }
};

}

TEST_F(AssetsTest, EveryThemeIsWhole) {
    for (const Theme& theme : THEMES) {
        for (const std::string_view path : {theme.backdrop, theme.preview, theme.logo, theme.field_bg,
                 theme.block_sheet, theme.sblock_sheet, theme.music, theme.ambient})
            if (!path.empty()) read_file(path);
        Palette->apply_theme(theme.name);
        for (const std::string& path :
            {Palette->backdrop, Palette->logo, Palette->music, Palette->ambient, Palette->field_bg})
            if (!path.empty()) read_file(path);
    }
}

TEST_F(AssetsTest, EveryCosmeticHasItsPicture) {
    for (int i = 0; i < int(std::size(CosmeticStore::STICKERS)); ++i) read_file(CosmeticStore::sticker_file(i));
    for (int i = 1; i < int(std::size(CosmeticStore::AVATARS)); ++i) read_file(CosmeticStore::avatar_file(i));
    for (int i = 1; i < int(std::size(CosmeticStore::BANNERS)); ++i) read_file(CosmeticStore::banner_file(i));
    for (const Cosmetic& sting : CosmeticStore::STINGS)
        if (sting.id != "none") Audio->play_sfx(fmt("sting_%s", sting.id));
    for (const Cosmetic& frame : CosmeticStore::FRAMES) FieldFrame::texture(frame.id);
}

// Half of the paths are put together while a round runs.
TEST_F(AssetsTest, ARoundFindsAllThatItAsksFor) {
    Settings->effects_enabled = true;
    Game->round_seed = 9;
    auto& main = scene.root().add<MainScreen>();
    settle_in();
    main.start();
    Game->start_local_game({.bots = 5});
    main.screens->show_game();
    for (const Cosmetic& skin : CosmeticStore::BLOCK_SKINS) {
        Settings->cos_block = skin.id;
        for (int code = 6; code <= 28; ++code) Audio->play_special_sfx(code);
        for (int i = 0; i < 8; ++i) {
            press(i % 3 ? "move_left" : "hard_drop");
            press("special_fire");
            advance_ms(700);
        }
    }
}
