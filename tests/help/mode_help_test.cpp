// What is told of a room, by its name and description.
#include "ui/help/mode_help.h"
#include <gtest/gtest.h>

static std::string headings(const ModeHelp& help) {
    std::string all;
    for (const HelpSection& section : help.sections) all += (all.empty() ? "" : ", ") + section.heading;
    return all;
}

TEST(ModeHelp, EachRoomHasItsRules) {
    const struct {
        const char *room, *description, *headings, *last_key;
    } cases[] = {
        {"#Lobby", "specials", "", "hold_piece"},
        {"", "", "The game, Tips", "hold_piece"},
        {"#Pure", "specials", "The game, Tips", "hold_piece"},
        {"Sniper", "", "The game, Specials, The specials, Tips", "revenge"},
        {"#Chamber", "", "The game, One in the Chamber, Specials, The specials, Tips", "revenge"},
        {"SRS-FastPure", "", "The game, This room, Tips", "hold_piece"},
        {"BOT", "vs the bot", "The game, Practice, Tips", "hold_piece"},
        {"Sprint", "", "The race, Tips", "hold_piece"},
        {"Orbit", "", "The ball, The well wraps, Your blaster, Capsules, The catch, Tips", "fire_shot"},
        {"#Overdrive", "",
            "The raid, Hurting the boss, Helping yourself, It fights back, Scoring, Overdrive, This room, Specials, The specials, Tips",
            "revenge"},
    };
    for (const auto& one : cases) {
        const ModeHelp help = ModeHelp::of(one.room, one.description, {});
        EXPECT_EQ(headings(help), one.headings) << one.room;
        EXPECT_EQ(help.keys.back(), one.last_key) << one.room;
    }
    const auto specials = [](const char* room, const char* description) {
        for (const HelpSection& section : ModeHelp::of(room, description, {}).sections)
            if (section.style == HelpSection::specials) return section.rows.size();
        return size_t(0);
    };
    EXPECT_EQ(specials("Cookies", ""), 12u);
    EXPECT_EQ(specials("Cookies", "2.0 specials"), 16u);
    const ModeHelp both = ModeHelp::of("srs-fast", "full speed, piece delay", {});
    EXPECT_EQ(both.sections[1].rows.size(), 2u) << "it can't be fast and relaxed";
    EXPECT_EQ(headings(ModeHelp::of("Somewhere", "", {.versus = true})).substr(0, 9), "The match");
}
