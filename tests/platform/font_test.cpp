#include "base/text.h"
#include "platform/text/font.h"
#include "platform/text/glyphs.h"
#include <gtest/gtest.h>

namespace {
const Font font = load_font({"DejaVu Sans"});

std::string joined(const std::vector<std::string>& lines) {
    std::string out;
    for (const std::string& line : lines) out += (out.empty() ? "" : "|") + line;
    return out;
}
}

TEST(Font, WidthGrowsEvenlyAndAddsUp) {
    const std::string text = "Level 9: Grüße";
    EXPECT_NEAR(font.width(text, 32), 4 * font.width(text, 8), 0.01f);
    const auto letters = font.letters(text, 20);
    ASSERT_EQ(letters.size(), 14u);
    EXPECT_NEAR(letters.back().x + letters.back().width, font.width(text, 20), 0.01f);
    EXPECT_GT(font.bolder(0.9f).width(text, 20), font.width(text, 20));
    EXPECT_EQ(load_font({"DejaVu Sans"}), font);   // a handle: setters with an equal value do nothing
}

TEST(Font, LinesBreakWhereTheyCan) {
    const float blank = font.width(" ", 10), word = font.width("word", 10);
    const struct {
        const char* text;
        float width;
        const char* lines;
    } cases[] = {
        {"word word word", 2 * word + blank, "word word|word"},
        {"word word word", 2 * word + blank - 0.1f, "word|word|word"},
        {"word   word", word, "word|word"},
        {"one\ntwo\n", 500, "one|two|"},
        {"wordwordword", 2 * word, "wordword|word"},   // inside a word only when it alone is too long
        {"a wordwordword", 2 * word, "a|wordword|word"},
        {"word-wordword", 2 * word, "word-|wordword"},   // then rather behind a hyphen
        {"", 100, ""},
        {"word", 0, "w|o|r|d"},
        {"你好，世界。", font.width("你好", 10), "你|好，|世|界。"},   // never before closing punctuation
    };
    for (auto [text, width, lines] : cases)
        EXPECT_EQ(joined(font.wrap(text, 10, width)), lines) << text << " in " << width;
}

TEST(Font, ShortensWithDots) {
    EXPECT_EQ(font.shorten("Zelvarin", 10, 500), "Zelvarin");
    EXPECT_EQ(font.shorten("Zel varin", 10, font.width("Zel …", 10)), "Zel…");
    EXPECT_EQ(font.shorten("Zelvarin", 10, 1), "…");
}

TEST(Font, EmojiOfSeveralSignsAreOneLetter) {
    const struct {
        const char* text;
        size_t letters;
    } cases[] = {{"👍🏽", 1}, {"❤️", 1}, {"1️⃣2", 2}, {"👨‍👩‍👧x", 2}, {"🇩🇪🇫🇷", 2}, {"é", 1}, {"abc", 3},
        {"", 0}, {"\xff\xfe", 2}};
    for (auto [text, letters] : cases) EXPECT_EQ(letters_in(text), letters) << text;
}

// What screens and players write shows in any font, whatever the first face lacks.
TEST(Font, EverySignShows) {
    const std::string signs =
        "° ¯ · ¿ × ± − ≈ – — … • « » ‹ › “ ” ← ↑ → ↓ ↕ ↗ ↩ ↱ ↳ ↻ ⇄ ⇢ ⇧ ⇪ ⟲ ⟳ ⤓ ⬆ ⬇ ⊞ ⋮ ⋯ ⌨ ⌫ ⏩ ⏪ ⏱ ⏳ ⏸ ⏻ ⓘ ■ □ ▦ ▲ ▶ ▸ ► ▼ ▾ ◀ ◂ ◄ ◆ ◇ ◈ ○ ◎ ● ★ ☆ ☠ ☰ ☺ ♈ ♉ ♊ ♋ ♌ ♍ ♎ ♏ "
        "♐ ♑ ♒ ♓ ♚ ♛ ♥ ♪ ⚔ ⚙ ⚠ ⚡ ⚫ ⛏ ⛨ ✅ ✉ ✓ ✔ ✕ ✖ ✦ ✨ ✳ ✷ ❌ ❖ ❤ ➕ ➤ ß é ñ ç ж Я 简 体 、 。 ！ ， ： ？ 「 」 👍 🌊 🎯";
    for (const Font& any : {load_font({}), load_font({"assets/fonts/SpaceMono-Regular", "No such family"})})
        for (const std::string& sign : split(signs, ' ')) {
            const auto line = shape(any, sign);
            ASSERT_EQ(line->glyphs.size(), 1u) << sign;
            EXPECT_NE(line->glyphs.front().id, 0u) << sign;
        }
}
