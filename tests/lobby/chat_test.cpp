// What the chat is made of, without a window.
#include "core/ago.h"
#include "base/clock.h"
#include "base/frame_loop.h"
#include "core/cosmetics.h"
#include "core/settings.h"
#include "net/net.h"
#include "support/services.h"
#include "ui/lobby/chat_markup.h"
#include "ui/lobby/chat_record.h"
#include "ui/lobby/chat_rows.h"
#include "ui/lobby/round_stats.h"
#include <gtest/gtest.h>
#include <ctime>

struct ChatPeople : testing::Test, FakeTime {
    GameServices services;
};

static const ChatContext ROOM{.own_nick = "Ann",
    .nicks = {"Bob", "Bob-2", "Ann",
        "\x0c"
        "[x]"},
    .rooms = {"PURE", "Lobby"},
    .current_room = "lobby"};

// The markup without the tags of the usual colour, which each piece of text has.
static std::string formatted(std::string_view raw, bool mentions = true) {
    std::string code = md_fmt(raw, ROOM, "#dcdcec", mentions).code;
    for (size_t at; (at = code.find("[color=#dcdcec]")) != code.npos;) {
        const size_t end = code.find("[/color]", at);
        code.erase(end, 8).erase(at, 15);
    }
    return code;
}

TEST_F(ChatPeople, MarkupPipeline) {
    const std::string room = fmt("[link=chan:PURE][color=#%s][u]#PURE[/u][/color][/link]", Palette->NEON_CYAN.hex());
    const std::string url = "[link=https://h/x][color=#7cc7ff][u]https://h/x[/u][/color][/link]",
                      code = "[color=#e6d38a][bgcolor=#24283b] %s [/bgcolor][/color]";
    const struct {
        std::string raw, markup;
    } cases[] = {
        {"**bold** and *slanted* ~~gone~~", "[b]bold[/b] and [i]slanted[/i] [s]gone[/s]"},
        {"** no** 2*3*4 * x *", "** no** 2[i]3[/i]4 * x *"},
        {"`a*b*c` *d*", fmt(code, "a*b*c") + " [i]d[/i]"},
        {"(https://h/x).", "(" + url + ")."},
        {"https://h/x, **https://h/x**",
            url + ", [link=https://h/x][color=#7cc7ff][b][u]https://h/x[/u][/b][/color][/link]"},
        {"http:// https://", "http:// https://"},
        {"#pure #lobby #nowhere a#pure", room + " #lobby #nowhere a#pure"},
        {"#\x05PURE", room},
        {"[b]x[/b] [link=cmd:/quit]y", "[lb]b]x[lb]/b] [lb]link=cmd:/quit]y"},
        {"try /DIFFICULTY Hard", "try [link=cmd:/difficulty hard][u]/DIFFICULTY Hard[/u][/link]"},
        {"@bob-2 @BOB @Bobby", fmt("[color=%s][b]@Bob-2[/b][/color] [color=%s][b]@Bob[/b][/color] @Bobby",
                                   nick_color("Bob-2"), nick_color("Bob"))},
        {"@ann https://h/@ann",
            "[color=#ffd166][bgcolor=#5a2a12][b]@Ann[/b][/bgcolor][/color] [link=https://h/@ann][color=#7cc7ff][u]https://h/@ann[/u][/color][/link]"},
    };
    for (const auto& [raw, markup] : cases) EXPECT_EQ(formatted(raw), markup) << raw;
    EXPECT_EQ(formatted("@Bob", false), "@Bob");
}

// Fault: styles that crossed left tags open, and the next name in the line was coloured by them.
TEST_F(ChatPeople, CrossedStylesAllEnd) {
    const std::string code = md_fmt("\x02"
                                    "a\x16"
                                    "b **c\x02"
                                    " d** \x1f"
                                    "e",
        ROOM)
                                 .code;
    for (const char* tag : {"b", "i", "u", "color"}) {
        int open = 0;
        for (size_t at = 0; (at = code.find(fmt("[%s", tag), at)) != code.npos; ++at) ++open;
        for (size_t at = 0; (at = code.find(fmt("[/%s]", tag), at)) != code.npos; ++at) --open;
        EXPECT_EQ(open, 0) << tag << " in " << code;
    }
}

// Fault: a long line of marks from a stranger held the game up for seconds.
TEST_F(ChatPeople, LongLinesAreReadQuickly) {
    for (const char* piece : {"@bob ", "**", "*a", "#pure ", "http://", "`", "~~x", "\x02["}) {
        std::string line;
        while (line.size() < 60000) line += piece;
        const std::clock_t start = std::clock();   // of this program, however busy the machine is
        md_fmt(line, ROOM, CHAT_COLOR, true);
        EXPECT_LT(std::clock() - start, CLOCKS_PER_SEC / 2) << piece;
    }
}

TEST_F(ChatPeople, MentionsNeedTwoLetters) {
    const struct {
        const char *nick, *text;
        bool named;
    } cases[] = {{"A", "a", false}, {"Al", "SALT", true},
        {"\x0c"
         "Bob ",
            "hi bob!", true},
        {"Bob", "b\x02ob", true}, {"Bob", "Bo b", false}};
    for (const auto& [nick, text, named] : cases) {
        Settings->nick = nick;
        EXPECT_EQ(mentions_me(text), named) << nick << ": " << text;
    }
}
TEST_F(ChatPeople, NamesInStylesStayNames) {
    EXPECT_EQ(name_markup("a[b", "none", "ff0000").code, "[color=#ff0000]a[lb]b[/color]");
    const std::string two = name_markup("x y", "duochrome", "ff0000").code;
    EXPECT_TRUE(two.starts_with("[color=#ff0000]x[/color] [color=#")) << two;
    EXPECT_TRUE(two.ends_with("]y[/color]")) << two;
}

TEST(Chat, KeysCountRepetitionsInAByte) {
    ChatRecord record;
    const std::string first = record.next_key(3, "gg");
    EXPECT_EQ(first, fmt("3:%d:0", Protocol::msg_hash("gg")));
    EXPECT_EQ(record.next_key(3, "gg"), fmt("3:%d:1", Protocol::msg_hash("gg")));
    EXPECT_EQ(record.next_key(-100, "gg"), fmt("-100:%d:0", Protocol::msg_hash("gg")));
    for (int i = 2; i < 256; ++i) record.next_key(3, "gg");
    EXPECT_EQ(record.next_key(3, "gg"), first);
}
TEST(Chat, RecordIsBoundedAndKeepsPollsInTheirPlace) {
    ChatRecord record;
    record.add({.kind = ChatEntry::poll, .votes = {.id = 7}});
    for (int i = 0; i < 199; ++i) record.add({.slot = 2, .text = i % 2 ? "a" : "b"});
    EXPECT_TRUE(record.update({.id = 7, .total = 5}));
    EXPECT_FALSE(record.update({.id = 8}));
    EXPECT_EQ(record.entries.front().votes.total, 5);
    record.add({.slot = 2, .text = "a"});
    EXPECT_EQ(record.entries.size(), 200u);
    EXPECT_EQ(record.entries.front().kind, ChatEntry::line);

    record.add({.text = "a", .id = 4});
    EXPECT_FALSE(record.remove(5, -1, -1));
    EXPECT_TRUE(record.remove(4, 2, Protocol::msg_hash("a"))) << "there and all repetitions since";
    EXPECT_TRUE(record.snapshot.empty());
    EXPECT_EQ(record.entries.size(), 100u);
}

TEST(Chat, PollCommand) {
    const struct {
        std::string question;
        std::vector<std::string> answers;
        std::string command;
    } cases[] = {{" Tea | coffee? ", {"yes", " ", "no|never"}, "/poll Tea / coffee? | yes | no/never"},
        {"  ", {"a", "b"}, ""}, {"Q", {"a", " "}, ""}};
    for (const auto& [question, answers, command] : cases) EXPECT_EQ(poll_command(question, answers), command);
}
TEST(Chat, PollsOfAnyServer) {
    const Poll poll = Poll::read({{"opts", List{"a", "b", "c"}}, {"counts", List{2, 2}}, {"open", false}});
    EXPECT_EQ(poll.by, "?");
    EXPECT_EQ(poll.total, 4);
    EXPECT_TRUE(poll.won(0) && poll.won(1)) << "a tie has two winners";
    EXPECT_FALSE(poll.won(2));
    EXPECT_EQ(poll.percent(1), 50);
    const Poll none = Poll::read({{"opts", "x"}, {"counts", List{-3, 1e18}}, {"open", false}});
    EXPECT_TRUE(none.options.empty());
}

TEST_F(ChatPeople, RoundStatistics) {
    Net->players = {{1, {"Ann"}}, {2, {"Bob"}}};
    const std::vector<GameStats> rows = {{.slot = 1, .clr = 10, .sent = 8, .ppm = 37.5, .apm = 4.2},
        {.slot = 2, .clr = 12, .tet = 2, .sent = 8, .yield = 50}, {.slot = 5}};
    std::string first;
    for (const StatColumn& column : gstat_cols()) first += gstat_fmt(rows[0], column) + " ";
    EXPECT_EQ(first, "10 0 8 0 0% 38 4.2 0% ");
    const auto awards = mvp_winners(rows);
    ASSERT_EQ(awards.size(), 2u) << "nobody received anything";
    EXPECT_EQ(awards[0].nick + " " + awards[0].detail, "Ann 8 sent") << "a tie goes to the first";
    EXPECT_EQ(awards[1].nick, "Bob");
    EXPECT_TRUE(mvp_winners({rows[0]}).empty());
    EXPECT_EQ(best_values({rows[0]}), std::vector<double>(8));
}

TEST_F(ChatPeople, HowLongAgo) {
    const struct {
        int seconds;
        const char* words;
    } cases[] = {
        {-50, "just now"}, {59, "just now"}, {60, "1m ago"}, {3599, "59m ago"}, {3600, "1h ago"}, {86400, "1d ago"}};
    for (const auto& [seconds, words] : cases) EXPECT_EQ(ago(std::floor(unix_time()) - seconds), words);
}
TEST(Chat, CopiesAreWhatWasTyped) {
    EXPECT_EQ(shown_form("\x02"
                         "[x] :+1:"),
        "[x] 👍");
    EXPECT_EQ(shown_form(Protocol::sticker_tag(2)), "[sticker]");
}
