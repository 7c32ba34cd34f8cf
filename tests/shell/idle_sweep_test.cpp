// The light that crosses HOME when nobody does anything.
#include "support/shell_fixture.h"
#include "ui/kit/scenes/card_shimmer.h"

static int64_t last_sweep() {   // when the light began to cross; -1: none does
    const auto* const light = static_cast<CardShimmer*>(scene.root().find("light"));
    return light ? light->sweep().start_ms : -1;
}

TEST_F(ShellTest, LightCrossesHomeOnlyInQuiet) {
    press(Key::up);
    advance_ms(5000);
    EXPECT_EQ(last_sweep(), -1);
    advance_ms(2100);
    const int64_t first = last_sweep();
    EXPECT_GT(first, 0);
    advance_ms(9000);
    EXPECT_EQ(last_sweep(), -1);
    advance_ms(3000);
    EXPECT_GE(last_sweep(), first + 11000);
    main->shell->go("play");
    advance_ms(15000);
    EXPECT_EQ(last_sweep(), -1);
}
