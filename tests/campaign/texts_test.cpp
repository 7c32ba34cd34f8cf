// The campaign's texts, and the pictures and voices that go with them.
#include "game/episode.h"
#include "game/mission_texts.h"
#include "platform/system/files.h"
#include "support/main_screen_fixture.h"
#include "ui/campaign/wipe.h"

namespace {
struct CampaignTextsTest : MainScreenTest {
    CampaignTextsTest() { services = std::make_unique<Services>(); }
    static std::string plain(const MissionTexts::Lines& lines) {
        std::string out;
        for (const Markup& line : lines) out += RichText(line).text() + "\n";
        return out;
    }
};
}

TEST_F(CampaignTextsTest, BriefingsStateWhatIsPlayed) {
    const char* const TIMES[] = {"4:24", "2:45", "1:52", "1:26"};
    for (Settings->episode_difficulty = 0; Settings->episode_difficulty < 4; ++Settings->episode_difficulty) {
        const Map walk = Episode::mission(0, 1);
        EXPECT_NE(plain(MissionTexts::mission_lines(walk)).find(TIMES[Settings->episode_difficulty]), std::string::npos)
            << plain(MissionTexts::mission_lines(walk));
        EXPECT_NE(RichText(MissionTexts::mission_speech(walk))
                      .text()
                      .find("arrive with " + walk["bonus"].list()[1].text() + " seconds left"),
            std::string::npos);
    }
    Settings->episode_difficulty = 1;
    for (int ep = 0; ep < Episode::count(); ++ep)
        for (int mi = 0; mi < 3; ++mi) {
            const Map mission = Episode::mission(ep, mi);
            std::string all = plain(MissionTexts::mission_lines(mission))
                            + plain(MissionTexts::squad_lines(mission, Episode::squad_of(ep, mi)));
            for (const std::string& who : Episode::everybody())
                all += plain(MissionTexts::member_card(who, mission["type"].text()));
            for (const std::string& line : MissionTexts::intel_of(mission).stats) all += line + "\n";
            EXPECT_GT(MissionTexts::intel_of(mission).stats.size(), 1u);
            EXPECT_FALSE(MissionTexts::intel_of(mission).tip.empty());
            EXPECT_EQ(all.find('%'), std::string::npos) << all;
            EXPECT_EQ(all.find(" 0 s"), std::string::npos) << "a key that its kind doesn't have: " << all;
        }
}

TEST_F(CampaignTextsTest, LabelsAndNumbersHaveColours) {
    EXPECT_EQ(MissionTexts::colorize("AIM: 0.9 s of red sight; a shot every 5.0-7.5 s").code,
        "[color=#ffb014]AIM:[/color] [color=#7fe3ff]0.9 s[/color] of red sight; a shot every [color=#7fe3ff]5.0-7.5 s[/color]");
    EXPECT_EQ(MissionTexts::colorize("Keep 2 [rows]").code, "Keep [color=#7fe3ff]2[/color] [lb]rows]");
}

TEST_F(CampaignTextsTest, EveryVoiceHasItsFile) {
    const Map lines = load_json("assets/data/campaign.json")["VOICE"].map();
    EXPECT_EQ(lines.size(), 63u);
    for (const auto& [line, key] : lines) EXPECT_FALSE(Episode::voice_of(line).empty()) << key.text();
}

TEST_F(CampaignTextsTest, ClosedWipesHideEverything) {
    std::set<std::vector<uint8_t>> half;
    for (int style = 0; style <= Wipe::shutters; ++style) {
        const auto painted = [style](float shut) {
            Target target(1);
            target.paint({160, 90}, [&](Canvas& c) {
                c.fill({{}, c.size()}, {1, 0, 0});
                Wipe::draw_style(c, Wipe::Style(style), shut, 1);
            });
            return target.pixels();
        };
        half.insert(painted(0.5f).rgba);
        const Pixels closed = painted(1);
        int old = 0;
        for (int y = 0; y < 90; ++y)
            for (int x = 0; x < 160; ++x) old += closed.at(x, y).r > 0.95f && closed.at(x, y).g < 0.05f;
        EXPECT_EQ(old, 0) << style;
    }
    EXPECT_EQ(half.size(), 6u);
}
