#include "ui/lobby/chat_markup.h"
#include <gtest/gtest.h>

TEST(ChatMarkup, CodesBecomeColoursAndStyles) {
    const struct {
        std::string raw, markup;
    } cases[] = {
        {"a\x02"
         "b\x02"
         "c",
            "[color=#dcdcec]a[/color][color=#dcdcec][b]b[/b][/color][color=#dcdcec]c[/color]"},
        {"\x02\x03", ""},
        {"\x03\x14red\x04x", "[color=#ff5566]red[/color][color=#dcdcec]x[/color]"},
        {"[b]", "[color=#dcdcec][lb]b][/color]"},
        {"a\tb\x07", "[color=#dcdcec]a\tb[/color]"},
        {":fire::fire: x", "[color=#dcdcec][font=emoji]🔥🔥[/font] x[/color]"},
    };
    for (auto& c : cases) EXPECT_EQ(tnet_markup(c.raw).code, c.markup) << c.raw;
}
