#include "core/icons.h"
#include <gtest/gtest.h>

TEST(Icons, BrightnessBecomesOpacity) {
    Pixels grey(3, 1);
    for (const auto& [x, part] : {std::pair{0, 0.12f}, {1, 0.22f}, {2, 0.32f}}) grey.set(x, 0, {part, part / 2, 0});
    const Pixels icon = IconStore::without_ground(grey, 0.12f, 0.2f);
    EXPECT_NEAR(icon.at(0, 0).a, 0, 0.02);
    EXPECT_NEAR(icon.at(1, 0).a, 0.5, 0.02);
    EXPECT_NEAR(icon.at(2, 0).a, 1, 0.02);
    EXPECT_NEAR(icon.at(2, 0).r, 0.32, 0.01);   // colours stay
}
