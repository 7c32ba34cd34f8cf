#include "platform/system/headless.h"
#include "support/services.h"
#include "ui/settings/gfx_quality.h"
#include "ui/settings/settings_widgets.h"
#include <gtest/gtest.h>

namespace {
struct SettingsWidgetsTest : testing::Test {
    GameServices services;
    Headless game;
    Control& main = scene.root().add();
    Popups popups{main};
    ~SettingsWidgetsTest() override { main.remove(); }

    template <class T> T* find(std::string_view text) {
        T* found = nullptr;
        main.walk([&](Control& c) {
            if (auto* control = dynamic_cast<T*>(&c); control && control->visible() && control->text() == text)
                found = control;
            return c.visible();
        });
        return found;
    }
};
}

TEST_F(SettingsWidgetsTest, PresetsFollowWhatThePlayerChanges) {
    gfx_preset_upgrade();
    EXPECT_EQ(Settings->graphics_quality, "high");
    EXPECT_EQ(Settings->graphics_preset_keys.size(), 19u);
    Settings->screen_shake = false;
    gfx_refresh_quality();
    EXPECT_EQ(Settings->graphics_quality, "custom");
    for (bool* effect : {&Settings->fx_spawn, &Settings->fx_grid_glow, &Settings->fx_jelly, &Settings->fx_hold_idle})
        *effect = false;
    Settings->ambience = 1;
    EXPECT_EQ(detect_gfx_quality(), "medium");
    apply_gfx_preset("high");
    EXPECT_TRUE(Settings->screen_shake);
    EXPECT_EQ(Settings->ambience, 2);
    apply_gfx_preset("custom");   // changes nothing
    EXPECT_EQ(Settings->graphics_quality, "high");
}

TEST_F(SettingsWidgetsTest, SettingsThatCameLaterGetTheirTiersValue) {
    apply_gfx_preset("medium");
    Settings->screen_shake = true;   // changed by the player
    Settings->field_lite = true;
    std::erase(Settings->graphics_preset_keys, "field_lite");
    gfx_preset_upgrade();
    EXPECT_FALSE(Settings->field_lite);
    EXPECT_TRUE(Settings->screen_shake);
    EXPECT_EQ(Settings->graphics_preset_keys.size(), 19u);
}

TEST_F(SettingsWidgetsTest, PickerStepsThroughItsOptions) {
    std::string chosen;
    auto& list = cos_picker(main, popups,
        {.label = "Ghost",
            .options = options_of(CosmeticStore::GHOST_STYLES, {"solid"}),
            .current = "gone",
            .set = [&](const std::string& id) { chosen = id; },
            .preview = "cos_ghost_style"});
    EXPECT_EQ(list.text(), "Solid");
    EXPECT_EQ(chosen, "");
    find<Button>("ⓘ")->press();
    game.frame();
    find<Button>("◄")->press();   // from the first to the last
    EXPECT_EQ(chosen, "raycast");
    EXPECT_EQ(list.picked(), 4);
    find<Button>("►")->press();
    EXPECT_EQ(chosen, "solid");

    list.parent()->remove();   // the page behind is built anew
    game.frame();
    find<Button>("◄")->press();
    EXPECT_EQ(chosen, "raycast");
}
