#include "support/services.h"
#include "ui/frame/popups.h"
#include <gtest/gtest.h>

struct KitTest : testing::Test {
    GameServices services;
    Headless game;
    Control& main = scene.root().add();
    Popups popups{main};
    ~KitTest() override { main.remove(); }
};

TEST_F(KitTest, DialogOpens) {
    Dialog& dialog = popups.make_dialog("TITLE", Palette->NEON_CYAN);
    game.frame();
    EXPECT_EQ(dialog.card().size().x, 560);
}
