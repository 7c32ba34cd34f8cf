// A mission as it is seen: with the whole game around it, in a window without display.
#include "game/episode.h"
#include "game/game.h"
#include "platform/system/files.h"
#include "support/main_screen_fixture.h"
#include "ui/campaign/scene_view.h"
#include "ui/frame/screens.h"
#include "ui/play/game_view.h"

namespace {

struct SceneTest : MainScreenTest {
    std::unique_ptr<EpisodeScene> story;

    SceneTest() {
        resize({800, 600});   // drawing is slow without a graphics card
        set_frame_ms(50);
    }
    ~SceneTest() override { story.reset(); }
    void start(std::string_view id) {
        if (!main) open();
        Game->round_seed = 3;
        const auto squad = Episode::squad_of(id[1] - '1', id[3] - '1');
        Game->mission.start(Episode::finished(Episode::find_mission(id), 1), squad);
        main->screens->show_game();
        story = std::make_unique<EpisodeScene>(Game->mission.record(), squad);
        add_view();
    }
    void add_view() { main->game_view->play_area->add<SceneView>(*story, *main->game_view); }
    const SceneActor& enemy(int slot) { return *story->actor(EpisodeScene::ENEMY + slot); }
};

}

TEST_F(SceneTest, EveryMissionHasItsPictures) {
    open();
    for (int episode = 0; episode < Episode::count(); ++episode)
        for (const Value& mission : Episode::episode(episode)["missions"].list()) {
            const std::string id = mission["id"].text();
            EXPECT_TRUE(file_exists("assets/images/episode/stage_" + mission["stage"].text() + ".jpg")) << id;
            start(id);
            advance_ms(200);
            set_painting(true);
            frame();
            set_painting(false);
            for (const auto& [key, who] : story->actors) EXPECT_TRUE(story->cast(who.id)) << id << ": " << who.id;
            EXPECT_GT(main->game_view->stage().h, 100) << id;
            EXPECT_GT(draw_calls.last(), 0) << id;
            EXPECT_LT(draw_calls.last(), 60) << id;
            part<SceneView>()->remove();
        }
}

// Fault: the last enemy of a wave vanished in the frame in which he was hit, and nobody saw what a row had done.
TEST_F(SceneTest, ShotsLandBeforeAnybodyFalls) {
    start("e1m1");
    advance_ms(200);
    const auto rules = Runner::running();
    for (int i = 0; i < 2; ++i) rules->on_clear(*Game, 3, {20, 21, 22});
    frame();
    EXPECT_EQ(rules->wave, 2);
    EXPECT_EQ(enemy(0).hp, 3) << "the shots are on their way";
    EXPECT_EQ(story->lights.size(), 2u);
    advance_ms(400);
    EXPECT_EQ(enemy(0).pose, Pose::lose);
    advance_ms(900);
    EXPECT_EQ(enemy(2).pose, Pose::idle) << "the next wave";
    EXPECT_EQ(story->leaving.size(), 2u) << "those of the last one are still seen";
}

TEST_F(SceneTest, TheStoryOutlivesARebuild) {
    start("e1m1");
    advance_ms(300);
    Runner::running()->on_clear(*Game, 1, {22});
    advance_ms(1000);
    main->screens->rebuild();
    frame();
    EXPECT_FALSE(part<SceneView>());
    add_view();
    frame();
    EXPECT_TRUE(part<SceneView>());
    EXPECT_EQ(enemy(0).hp, 2);
}

TEST_F(SceneTest, OneLineAtATimeAndBeatsFirst) {
    start("e1m3");   // has two opening lines
    Game->mission.hold(-1, "launch");
    advance_ms(3000);
    EXPECT_FALSE(story->line) << "not before the curtain is open";
    int over = 0;
    story->begin_intro([&over] { ++over; });
    advance_ms(100);
    ASSERT_TRUE(story->line);
    EXPECT_EQ(story->line->who, "vanta");
    story->hurry();
    advance_ms(100);
    ASSERT_TRUE(story->line);
    EXPECT_EQ(story->line->who, "marshal");
    EXPECT_EQ(over, 0);
    story->hurry();
    advance_ms(100);
    EXPECT_EQ(over, 1);

    Game->mission.release("launch");
    for (const auto& [who, beat] : {std::pair{"marshal", false}, {"blastcap", false}, {"vanta", true}})
        story->take({.kind = MissionEvent::radio, .who = who, .text = "Something.", .beat = beat});
    advance_ms(50);
    EXPECT_EQ(story->line->who, "vanta") << "the game waits for it";
    EXPECT_TRUE(Game->mission.held());
    advance_ms(2500);
    EXPECT_FALSE(Game->mission.held());
}

// Faults: after a break in a villain's speech no key did anything for as long as the speech had left, and mines and
// tricks had run out while they still threatened.
TEST_F(SceneTest, ABreakLeavesNothingOutOfTime) {
    start("e4m1");
    story->begin_intro({});
    while (story->line || Runner::running()->clock < 1) story->hurry(), advance_ms(50);
    story->take({.kind = MissionEvent::mine, .id = 99, .seconds = 4});
    story->take({.kind = MissionEvent::radio, .who = "vanta", .text = "A line that takes a while.", .beat = true});
    advance_ms(100);
    ASSERT_TRUE(Game->mission.held());
    const float flown = story->mines.back().passed;
    Game->set_paused(true);
    advance_ms(5000);
    Game->set_paused(false);
    EXPECT_FALSE(Game->mission.held());
    EXPECT_NEAR(story->mines.back().passed, flown, 0.1f);
    advance_ms(1000);
    EXPECT_NEAR(story->mines.back().passed, flown + 1, 0.15f);
}
