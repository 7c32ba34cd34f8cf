#include "base/encoding.h"
#include "base/format.h"
#include "base/geometry.h"
#include <gtest/gtest.h>

TEST(Text, Formats) {
    EXPECT_EQ(fmt("%s: %d of %02d, %+d, %.1f %%", "Ana", 2.5, 7, 3, 0.25), "Ana: 3 of 07, +3, 0.3 %");
    EXPECT_EQ(fmt("%d %d", -2.5, 12345678901234), "-3 12345678901234");
    EXPECT_EQ(fmt("%5s|%03d", "é", -7), "    é|-07");
    EXPECT_EQ(fmt("%s", "%d %n"), "%d %n");         // what was filled in is not read again
    EXPECT_EQ(fmt("%n %d %", "word"), "%n %d %");   // what does not fit stands as it is
    EXPECT_EQ(fmt("%s and %s", 1), "1 and %s");
}

TEST(Text, MarkupComesOnlyFromMarkup) {
    EXPECT_EQ(rich("[b]%s[/b] joined", "[i]Eve").code, "[b][lb]i]Eve[/b] joined");
    EXPECT_EQ(rich("%s!", Markup{"[i]Eve[/i]"}).code, "[i]Eve[/i]!");
}

TEST(Text, CountsAndChangesCharacters) {
    EXPECT_EQ(utf8_length("aé漢😀"), 4u);
    EXPECT_EQ(utf8_first("aé漢😀", 3), "aé漢");
    EXPECT_EQ(upper("straße éя"), "STRAßE ÉЯ");
    EXPECT_EQ(lower("ÉЯ"), "éя");
    EXPECT_EQ(title_case("grand MASTER"), "Grand Master");
    EXPECT_EQ(to_utf8("caf\xe9"), "café");
    EXPECT_EQ(to_utf8("Щербак\xd0 12 Ann"), "Щербак 12 Ann") << "cut within a letter";
    // Fault: beside a name in UTF-8, "Jörg" in Latin-1 became "Jrg"
    EXPECT_EQ(to_utf8("pJ\xf6rg;3 pЯна;2 pRen\xe9;1"), "pJörg;3 pЯна;2 pRené;1");
    EXPECT_EQ(plain_text("\x02"
                         "bold\x14 red\t"),
        "bold red");
}

TEST(Text, SortsAsPeopleDo) {
    const char* sorted[] = {"Émile", "frank", "Room 9", "room 10", "room 010b", "room 10c", "Яна"};
    for (size_t i = 0; i + 1 < std::size(sorted); ++i) {
        EXPECT_TRUE(natural_less(sorted[i], sorted[i + 1])) << sorted[i];
        EXPECT_FALSE(natural_less(sorted[i + 1], sorted[i])) << sorted[i];
    }
    EXPECT_FALSE(natural_less("Room 9", "room 9"));
}

TEST(Text, WholeNumbersOnly) {
    EXPECT_EQ(whole_number("-12"), -12);
    EXPECT_EQ(whole_number("+5"), 5);
    for (const char* text : {"", "-", "1.0", "12a", " 1", "99999999999999999999", "+-1"})
        EXPECT_FALSE(whole_number(text)) << text;
}

TEST(Encoding, ThereAndBack) {
    std::string bytes;
    for (int i = 0; i < 256; ++i) bytes += char(i);
    for (size_t length : {0, 1, 2, 3, 256}) {
        const std::string part = bytes.substr(0, length);
        EXPECT_EQ(from_base64(to_base64(part)), part);
        EXPECT_EQ(from_url(to_url(part)), part);
    }
    EXPECT_EQ(to_base64("Man!"), "TWFuIQ==");
    EXPECT_EQ(to_url("a b/é"), "a%20b%2F%C3%A9");
    EXPECT_EQ(from_url("100%, %4"), "100%, %4");
    EXPECT_EQ(from_base64("a*b="), "");
}

TEST(Color, HexAndHsv) {
    EXPECT_EQ(from_hex("#ff6ec7", {}).hex(), "ff6ec7");
    EXPECT_EQ(from_hex("ff6ec780", {}).a, 128 / 255.f);
    EXPECT_EQ(from_hex("#ff6e", {0, 0, 0}), (Color{0, 0, 0}));
    for (const char* hex : {"ff6ec7", "123456", "00ff80", "7f7f7f"})
        EXPECT_EQ(from_hsv(from_hex(hex, {}).hsv()).hex(), hex);
}
