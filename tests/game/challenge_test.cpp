// Challenge codes and links, as strangers may write them.
#include "core/maker.h"
#include "game/solo_challenge.h"
#include <gtest/gtest.h>

TEST(SoloChallenges, CodesThatAreNone) {
    for (const char* code : {"", ".", "...", "abc", "sp.abc.100", "xx.abc.100.0", "SP.abc.100.0", "sp.abc.100.2",
             "sp.abc.100.0.0", "sp..100.0", "sp.0.100.0", "sp.-1.100.0", "sp.zik0zk.100.0",
             "sp.zzzzzzzzzzzzzzzzzzzzzzzzz.100.0", "sp.a!c.100.0", "sp.abc.0.0", "sp.abc.-5.0", "sp.abc.1e3.0",
             "sp.abc.3600001.0", "ma.abc.1000000000.0", "ma.abc.99999999999999999999.0", "mp.abc.12.1"})
        EXPECT_FALSE(SoloChallenge::parse(code)) << code;
    EXPECT_FALSE(SoloChallenge::parse("mp.abc.12.1", "Ann", "  "));
}

TEST(SoloChallenges, CodesThatAreGood) {
    for (const char* code : {"abc.100.0", "ABC.100.0", " sp.abc.100.0 "}) {
        const auto challenge = SoloChallenge::parse(code, "  Ann ", "ignored");
        ASSERT_TRUE(challenge) << code;
        EXPECT_EQ(challenge->mode + challenge->by + challenge->map, "sprintAnn");
        EXPECT_EQ(challenge->seed, 13368);
        EXPECT_EQ(challenge->score, 100);
        EXPECT_FALSE(challenge->srs);
    }
    EXPECT_EQ(SoloChallenge::parse("ma.zik0zj.3600001.1")->seed, 2147483647);
    const auto map = SoloChallenge::parse("mp.abc.12.1", std::string(90, 'x'), std::string(90, 'y'));
    ASSERT_TRUE(map);
    EXPECT_EQ(map->by.size(), 30u);
    EXPECT_EQ(map->map.size(), 40u);
}

TEST(SoloChallenges, Links) {
    set_maker_values({});
    EXPECT_EQ(SoloChallenge::link("map", 13368, 12, true, "Ann", "Cave"), "");
    set_maker_values({{"site", "https://game.example"}});
    EXPECT_EQ(SoloChallenge::link("map", 13368, 12, true, " Ann & Bo ", "Cave In"),
        "https://game.example/c/?m=mp&s=abc&t=12&r=1&n=Ann%20%26%20Bo&map=Cave%20In");
    EXPECT_EQ(SoloChallenge::link("sprint", 2147483647, 83456, false, " ", "Cave In"),
        "https://game.example/c/?m=sp&s=zik0zj&t=83456&r=0");
    set_maker_values({});
}

TEST(SoloChallenges, Texts) {
    struct {
        const char* mode;
        int64_t score;
        const char *text, *claim;
    } cases[] = {
        {"sprint", 83'456, "1:23.4", "cleared 40 lines in 1:23.4"},
        {"puresurvival", 125, "2:05", "survived 2:05 in Pure Survival"},
        {"quick", 1, "1 line", "sent 1 line in 3 minutes"},
        {"map", 1234, "1,234 lines", "cleared 1,234 lines on a map"},
        {"marathon", 1'234'567, "1,234,567 points", "scored 1,234,567 points in Marathon"},
        {"ultra", 999, "999 points", "scored 999 points in 2 minutes"},
    };
    for (auto [mode, score, text, claim] : cases) {
        EXPECT_EQ(SoloChallenge::score_text(mode, score), text);
        EXPECT_EQ(SoloChallenge::claim(mode, score), claim);
    }
    EXPECT_EQ(SoloChallenge::claim("map", 12, "Cave In"), "cleared 12 lines on the map Cave In");
    EXPECT_EQ(SoloChallenge::gap_text("sprint", 83'456, 80'000), "3.5 s");
    EXPECT_EQ(SoloChallenge::gap_text("puresurvival", 100, 125), "25 s");
    EXPECT_EQ(SoloChallenge::gap_text("ultra", 1100, 100), "1,000 points");
    EXPECT_TRUE(SoloChallenge::beats("sprint", 80, 81) && !SoloChallenge::beats("sprint", 81, 81)
                && SoloChallenge::beats("quick", 5, 4));
}
