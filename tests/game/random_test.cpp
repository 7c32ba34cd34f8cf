#include "game/delphi_random.h"
#include <gtest/gtest.h>

TEST(DelphiRandom, ASeedGivesTheNumbersThatAllPlayersDraw) {
    DelphiRandom steps(1);
    for (const uint32_t expected : {134775814u, 3698175007u, 870078620u}) EXPECT_EQ(steps.randi(), expected);
    DelphiRandom sevens(1);
    for (const int expected : {0, 6, 1, 1, 4}) EXPECT_EQ(sevens.random(7), expected);
}

TEST(DelphiRandom, HowManyStepsADrawTakes) {
    DelphiRandom rng(1);
    EXPECT_EQ(rng.randi_range(5, 3), 5);
    EXPECT_EQ(rng.seed(), 1u);   // no number was drawn
    EXPECT_EQ(rng.random(0), 0);
    EXPECT_EQ(rng.seed(), 134775814u);   // one number was drawn
    EXPECT_EQ(rng.randi_range(4, 4), 4);
    EXPECT_EQ(rng.seed(), 3698175007u);
    rng.set_seed((uint64_t(7) << 32) | 1);
    EXPECT_EQ(rng.seed(), 1u);
}

TEST(DelphiRandom, ADelegatingOneRepeatsToo) {
    DelphiRandom a = DelphiRandom::delegating(1234), b = DelphiRandom::delegating(99);
    b.set_seed(1234);
    for (int i = 0; i < 100; ++i) {
        const int n = a.randi_range(1, 7);
        EXPECT_EQ(n, b.randi_range(1, 7));
        EXPECT_TRUE(n >= 1 && n <= 7);
        const double real = a.randf();
        EXPECT_EQ(real, b.randf());
        EXPECT_TRUE(real >= 0 && real < 1);
    }
}
