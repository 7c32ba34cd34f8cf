#include "base/text.h"
#include "base/value.h"
#include <gtest/gtest.h>

TEST(Value, SavesTheSameBytesTwice) {
    const std::string text = R"({"z":1,"a":[0.1,-2.5e-8,9007199254740993,true,null,"\"é\n"],"m":{"x":{}}})";
    const auto value = parse_json(text);
    ASSERT_TRUE(value);
    const std::string saved = to_json(*value);
    EXPECT_EQ(saved, R"({"z":1,"a":[0.1,-2.5e-08,9007199254740993,true,null,"\"é\n"],"m":{"x":{}}})");
    EXPECT_EQ(to_json(*parse_json(saved)), saved);
    EXPECT_TRUE(to_json(*value, Order::by_key).starts_with(R"({"a":[)"));
}

TEST(Value, ReadingNeverFails) {
    struct {
        Value value;
        int integer;
        double real;
        bool flag;
        std::string text;
    } cases[] = {
        {12, 12, 12, true, "12"},
        {"12", 12, 12, true, "12"},
        {" 2.5 ", 2, 2.5, true, " 2.5 "},
        {1e300, INT32_MAX, 1e300, true, "1e+300"},
        {true, 1, 1, true, "true"},
        {"false", 7, 7, false, "false"},
        {"word", 7, 7, true, "word"},
        {List{}, 7, 7, true, "-"},
        {Value(), 7, 7, true, "-"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(c.value.integer(7), c.integer) << to_json(c.value);
        EXPECT_EQ(c.value.real(7), c.real) << to_json(c.value);
        EXPECT_EQ(c.value.flag(true), c.flag) << to_json(c.value);
        EXPECT_EQ(c.value.text("-"), c.text) << to_json(c.value);
    }
    EXPECT_TRUE(Value(3)["key"]["deeper"].is_null());
}

// Fault: a file from a stranger nested a million lists, and reading it overran the stack.
TEST(Value, RefusesWhatIsNoJsonOrTooDeep) {
    for (const std::string& text :
        {std::string(1'000'000, '['), std::string("{\"a\":}"), std::string(), std::string("[1,2]x")})
        EXPECT_FALSE(parse_json(text));
}

TEST(Value, LargeMapsKeepTheirOrder) {
    Map map;
    for (int i = 0; i < 1000; ++i) map.set(std::to_string(i * 7919 % 1000), i);
    EXPECT_TRUE(map.erase("0"));
    EXPECT_FALSE(map.has("0"));
    EXPECT_EQ(map["7"].integer(), 753);
    map.set("7", "seven");
    EXPECT_EQ(map.size(), 999u);
    EXPECT_EQ(map.begin()->first, "919");
    EXPECT_EQ(map["7"].text(), "seven");
}
