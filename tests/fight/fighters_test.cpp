// What the fighters' data say, and what a player has earned with them.
#include "core/settings.h"
#include "game/fighters.h"
#include "platform/system/files.h"
#include "support/scratch_folder.h"
#include "ui/fight/manners.h"
#include <gtest/gtest.h>

namespace {

struct FightersTest : testing::Test {
    ScratchFolder folder;
    FightersTest() { Settings.start(); }
    ~FightersTest() override { Settings.stop(); }
};

}

TEST_F(FightersTest, EverybodyIsThere) {
    EXPECT_EQ(Fighters::roster().size(), 8u);
    size_t costumes = 0;
    for (const std::string& fighter : Fighters::roster()) {
        EXPECT_EQ(Fighters::super_of(fighter).fighter, fighter);
        EXPECT_EQ(manner_of(fighter).fighter, fighter);
        EXPECT_TRUE(file_exists(Fighters::sheet(fighter, "blow"))) << fighter;
        for (const std::string& key : Fighters::costumes(fighter)) {
            ++costumes;
            EXPECT_EQ(Fighters::skin(key)->fighter, fighter) << key;
            EXPECT_FALSE(Fighters::costume_note(key).empty()) << key;
        }
    }
    EXPECT_EQ(costumes, 24u);
    EXPECT_EQ(Fighters::name("havoc_wolfman"), "HAVOC");
    EXPECT_EQ(Fighters::voice("havoc_wolfman"), "havoc");
    EXPECT_EQ(Fighters::name("havoc_leo"), "LEO") << "he is somebody else";
    EXPECT_EQ(Fighters::voice("havoc_leo"), "havoc_leo");
    EXPECT_EQ(Fighters::costume_name("jolt_scientist"), "MAD SCIENTIST");
}

TEST_F(FightersTest, Mastery) {
    const struct {
        int wins, tier;
        const char* title;
    } cases[] = {{9, 0, ""}, {10, 1, "Anvil Apprentice"}, {49, 2, "Anvil Adept"}, {50, 3, "Anvil Main"},
        {1000, 4, "Anvil Legend"}};
    for (const auto& [wins, tier, title] : cases) {
        EXPECT_EQ(Fighters::mastery("anvil", wins).tier, tier) << wins;
        EXPECT_EQ(Fighters::mastery("anvil", wins).title, title) << wins;
    }
    EXPECT_EQ(Fighters::own_best_mastery().title, "");
    Settings->fighter_record = {{"vex", Map{{"games", 30}, {"wins", 12}}}, {"kite", Map{{"wins", 26}}},
        {"jolt", Map{{"wins", 26}}}, {"lynx", "nonsense"}};
    EXPECT_EQ(Fighters::own_best_mastery().title, "Kite Adept") << "the first of equals";
    EXPECT_EQ(Fighters::own_mastery("VEX").tier, 1);
}
