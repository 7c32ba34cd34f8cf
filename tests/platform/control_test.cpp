#include "platform/controls.h"
#include "platform/headless.h"
#include <gtest/gtest.h>

struct ControlTest : testing::Test, Headless {
    Control& root = scene.root();
};

// Fault: a row freed at once, while its own handler still ran.
TEST_F(ControlTest, RemovesItselfInItsOwnHandler) {
    auto& list = root.add<Column>();
    std::string text = "row";
    auto& row = list.add<Button>(text);
    const Weak<Button> weak = row;
    int pressed = 0, later_calls = 0;
    after_ms(&row, 100, [&] { ++later_calls; });
    row.pressed.connect(&row, [&list, &pressed, text] {
        list.clear();
        pressed += int(text.size());               // what the handler holds is still there
    });
    frame();
    click(row);
    frame();
    EXPECT_EQ(pressed, 3);
    EXPECT_FALSE(weak);
    EXPECT_EQ(scene.pressed(), nullptr);
    EXPECT_EQ(list.child_count(), 0);
    advance_ms(200);
    EXPECT_EQ(later_calls, 0);
}
