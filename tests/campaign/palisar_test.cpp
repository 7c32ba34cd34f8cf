// The campaign as players go through it: by keys, pad and pointer, and out of it at any moment.
#include "core/audio.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "game/episode.h"
#include "game/game.h"
#include "game/runner.h"
#include "platform/system/files.h"
#include "support/main_screen_fixture.h"
#include "ui/campaign/bumper.h"
#include "ui/campaign/palisar.h"
#include "ui/campaign/scene_view.h"
#include "ui/campaign/speech.h"
#include "ui/campaign/wipe.h"
#include "ui/frame/screens.h"
#include "ui/kit/film.h"
#include "ui/kit/popups.h"
#include "ui/play/game_over.h"
#include "ui/play/game_view.h"
#include "ui/play/round_flow.h"
#include "ui/solo/solo_start.h"

namespace {

struct PalisarTest : MainScreenTest {
    Palisar* campaign = nullptr;

    PalisarTest() {
        resize({800, 600});   // drawing is slow without a graphics card
        set_frame_ms(50);
        ::setenv("HOME", folder.path.c_str(), 1);   // the log lies there
    }
    void enter(int missions_won = 1, bool seen = true) {
        if (!main) open();
        Settings->palisar_intro_seen = true;
        for (int ep = 0; ep < Episode::count(); ++ep) {
            if (seen) Settings->episode_seen.set(Episode::episode(ep)["id"].text(), true);
            for (const Value& mission : Episode::episode(ep)["missions"].list())
                if (missions_won-- > 0) Settings->episode_stars.set(mission["id"].text(), 1);
        }
        campaign = main->palisar.get();
        campaign->start();
        frame();
        frame();
    }
    template <class F> bool until(F done, int most_ms = 30'000) {
        for (int ms = 0; ms < most_ms && !done(); ms += 50) advance_ms(50);
        return done();
    }
    void launch(int mission = 0) {   // to the first opening line
        campaign->briefing(mission);
        campaign->start_mission();
        ASSERT_TRUE(until([] { return !part<Wipe>() && Runner::running(); }));
    }
    void play() {   // past GO
        ASSERT_TRUE(until([] { return Game->in_game && !Game->mission.held(); }));
    }
    void win() {
        const auto rules = Runner::running();
        for (int i = 0; i < 300 && !rules->done; ++i) rules->on_clear(*Game, 4, {19, 20, 21, 22});
        ASSERT_TRUE(rules->won);
    }
    void expect_gone() {   // nothing of the campaign is left, and the player's own theme is back
        advance_ms(3000);
        EXPECT_EQ(Palette->current_theme, "Synthwave");
        EXPECT_FALSE(Game->in_game);
        EXPECT_FALSE(main->round->lead());
        EXPECT_FALSE(part<SceneView>() || part<Wipe>() || part<GoCount>() || part<Bumper>() || part<Film>());
        EXPECT_EQ(main->popups->top(), nullptr);
        EXPECT_NE(main->screens->current(), campaign);
        EXPECT_FALSE(main->game_view->showing());
    }
};

}

TEST_F(PalisarTest, KeysLeadFromTheSeasonToAResultAndOut) {
    enter();
    EXPECT_EQ(Palette->current_theme, "Palisar");
    ASSERT_TRUE(says("WALK SOFTLY"));
    press("ui_accept");   // the next mission has the focus
    frame();
    ASSERT_TRUE(says("BRIEFING"));
    press("ui_accept");   // from the briefing's first page to the squad
    frame();
    ASSERT_TRUE(says("START MISSION"));
    steer_to_text("BACK", "ui_left");
    steer_to_text("START MISSION", "ui_right");
    press("ui_accept");
    ASSERT_TRUE(until([] { return Runner::running() != nullptr; }));
    play();
    win();
    ASSERT_TRUE(until([] { return says("MISSION COMPLETE"); }));
    EXPECT_EQ(Settings->episode_stars["e1m2"].integer(), 3);
    advance_ms(1600);
    press("ui_accept");
    frame();
    EXPECT_TRUE(says("LIGHTS OFF"));
    press("ui_cancel");
    frame();
    EXPECT_TRUE(says("EPISODE 1"));
    press("ui_cancel");
    frame();
    expect_gone();
    const std::string log = read_file("palisar-log.csv").value_or("");
    ASSERT_EQ(split(log, '\n').size(), 3u) << log;
    for (const std::string& line : {split(log, '\n')[0], split(log, '\n')[1]})
        EXPECT_EQ(split(line, ',').size(), 43u) << line;
}

// Fault: words that other screens use, too, were translated, while the rest stayed English.
TEST_F(PalisarTest, ItsWordsAreEnglishInEveryLanguage) {
    open();
    I18n->set_language("de");
    enter(12);
    EXPECT_TRUE(says("BACK") && says("LOCKED"));
    campaign->briefing(0);
    frame();
    EXPECT_TRUE(says("HOW TO PLAY") && says("BACK"));
}

// Fault: the big button led from the first page to the squad, and nobody learned what a Quad is.
TEST_F(PalisarTest, ANewcomerIsLedThroughAllPages) {
    enter(0);
    campaign->briefing(0);
    frame();
    for (const char* const page : {"TOPS OUT", "VEIL THREAT ASSESSMENT", "WHO STARTS ON POINT?"}) {
        press("ui_accept");
        frame();
        EXPECT_TRUE(says(page));
    }
    EXPECT_TRUE(says("START MISSION"));
}

// Faults: the mission's clock ran while the player was away, and a count-down went on over the season.
TEST_F(PalisarTest, APauseInTheCountKeepsTheMissionStill) {
    enter();
    launch();
    ASSERT_TRUE(until([] { return part<GoCount>(); }));
    press(Key::escape);
    frame();
    ASSERT_TRUE(says("MISSION OBJECTIVES"));
    advance_ms(5000);
    EXPECT_FALSE(part<GoCount>());
    const Piece before = Game->active;
    EXPECT_EQ(Runner::running()->clock, 0);
    press(Key('p'));
    advance_ms(200);
    EXPECT_EQ(Game->active.col, before.col);
    EXPECT_FALSE(Game->paused);
    EXPECT_GT(Runner::running()->clock, 0);
    press(Key::escape);
    frame();
    click_text("QUIT MISSION");
    EXPECT_TRUE(says("EPISODE 1"));
    EXPECT_FALSE(Game->in_game);
    EXPECT_NE(read_file("palisar-log.csv").value_or("").find(",quit,"), std::string::npos);
    advance_ms(3000);
    EXPECT_TRUE(says("EPISODE 1"));
}

// What a mission leaves behind would show in the next one.
TEST_F(PalisarTest, ASecondMissionShowsWhatAFreshProgramShows) {
    const auto shown = [] {
        std::string all;
        scene.root().walk([&all](Control& control) {
            if (!control.visible()) return false;
            if (auto* label = dynamic_cast<Label*>(&control)) all += label->text() + "\n";
            else if (auto* button = dynamic_cast<Button*>(&control)) all += button->text() + "\n";
            else if (auto* rich = dynamic_cast<RichText*>(&control)) all += rich->text() + "\n";
            return true;
        });
        return all;
    };
    const auto go = [&] {   // all that is written on the way, and the picture's state
        std::string all;
        campaign->briefing(0);
        frame();
        all += shown();
        launch();
        EXPECT_FALSE(part<GoCount>());
        play();
        advance_ms(1000);
        press(Key::escape);
        frame();
        all += shown();
        press(Key::escape);
        frame();
        return all;
    };
    enter();
    const std::string fresh = go();
    EXPECT_NE(fresh.find("All standing"), std::string::npos);
    const auto rules = Runner::running();
    rules->on_clear(*Game, 4, {19, 20, 21, 22});
    for (int i = 0; i < 3; ++i) rules->on_topout(*Game);
    ASSERT_TRUE(until([] { return says("MISSION FAILED"); }));
    campaign->briefing(1);
    frame();
    press("ui_accept");   // to the squad
    frame();
    EXPECT_EQ(go(), fresh);
    campaign->exit();
    frame();
    campaign->start();
    frame();
    EXPECT_EQ(go(), fresh);
}

TEST_F(PalisarTest, AnEasierWinTakesNoMedalAway) {
    enter();
    const std::string id = Episode::mission(0, 0)["id"].text();
    Settings->episode_medals.set(id, 3);
    launch();
    play();
    win();
    frame();
    EXPECT_EQ(Settings->episode_medals[id].integer(), 3);
}

TEST_F(PalisarTest, LeftAtAnyMomentNothingStays) {
    const std::pair<const char*, std::function<void()>> MOMENTS[] = {
        {"season", [] {}},
        {"briefing", [this] { campaign->briefing(0); }},
        {"film", [this] { campaign->play_ending(); }},
        {"wipe",
            [this] {
                campaign->start_mission();
                advance_ms(150);
            }},
        {"covered",
            [this] {
                campaign->start_mission();
                advance_ms(600);
            }},
        {"intro", [this] { launch(); }},
        {"count",
            [this] {
                launch();
                until([] { return part<GoCount>(); });
            }},
        {"pause",
            [this] {
                launch();
                main->game_view->open_key_card();
                frame();
            }},
        {"end",
            [this] {
                launch();
                play();
                win();
            }},
    };
    const Fn WAYS[] = {[this] { main->screens->show_front(); }, [this] { main->solo->start("marathon"); },
        [this] { main->screens->show_connect(); }};
    int way = 0;
    for (const auto& [name, come] : MOMENTS) {
        SCOPED_TRACE(name);
        enter();
        come();
        WAYS[way]();
        if (way == 1) {   // a game of another kind
            frame();
            EXPECT_EQ(Game->solo_mode, "marathon");
            EXPECT_TRUE(Game->can_act());
            main->game_over->leave();
        }
        way = (way + 1) % 3;
        expect_gone();
    }
    for (const auto& [name, come] : MOMENTS) {   // the window closes
        enter();
        come();
        close();
    }
}

// Fault: at each comma and full stop a speech took its last letters back and typed them again, for ever.
TEST_F(PalisarTest, SpeechesComeToTheirEnd) {
    set_frame_ms(16);
    enter(0);
    campaign->briefing(0);
    frame();
    ASSERT_TRUE(part<Speech>() && part<Speech>()->talking());
    EXPECT_TRUE(until([] { return !part<Speech>()->talking(); }, 15'000));
}

// A new theme, another language and a turned phone build all screens anew.
TEST_F(PalisarTest, ARebuildGoesOnWhereItWas) {
    const auto rebuild = [this] {
        main->screens->rebuild();
        frame();
        frame();
    };
    enter(0);
    campaign->briefing(0);
    campaign->brief.page = 1;
    rebuild();
    EXPECT_TRUE(says("MARSHAL") && says("ON POINT"));
    campaign->start_mission();
    advance_ms(100);
    rebuild();
    ASSERT_TRUE(until([] { return !part<Wipe>() && Runner::running(); })) << "the wipe goes on";
    rebuild();
    EXPECT_TRUE(part<SceneView>());
    play();
    press(Key::escape);
    frame();
    rebuild();
    EXPECT_TRUE(Game->paused);
    ASSERT_TRUE(says("MISSION OBJECTIVES")) << "else the round would stay paused for ever";
    press(Key::escape);
    frame();
    EXPECT_FALSE(Game->paused);
    win();
    advance_ms(100);
    rebuild();
    ASSERT_TRUE(until([] { return says("MISSION COMPLETE"); }));
    rebuild();
    EXPECT_TRUE(says("MISSION COMPLETE"));
}

// Fault: the season kept the places of its parts when a phone was turned, and half of them lay on the key art.
TEST_F(PalisarTest, PagesFollowATurnedPhone) {
    set_phone(true);
    resize({844, 390});
    enter();
    const auto title_from = [] {
        const Control& title = *find_text("THE MORNING IS LATE");
        return title.rect_in(scene.root(), {{}, title.size()}).x / scene.size().x;
    };
    EXPECT_GT(title_from(), 0.3f) << "beside the art";
    resize({390, 844});
    frame();
    frame();
    EXPECT_LT(title_from(), 0.2f) << "below it";
    resize({800, 600});
    set_phone(false);
}

// Fault: without films a second wipe began inside the first.
TEST_F(PalisarTest, TheEndingLeadsToTheNextEpisode) {
    enter(3, false);   // the second episode has just opened
    ASSERT_EQ(campaign->ep, 1);
    ASSERT_TRUE(part<Film>()) << "its opening";
    const auto go_on = [this] {
        advance_ms(400);
        press(Key::space);
        advance_ms(100);
    };
    go_on();
    ASSERT_TRUE(part<Bumper>());
    go_on();
    ASSERT_TRUE(says("BRIEFING"));
    Settings->episode_seen.set("e1", true);
    campaign->switch_episode(-1);
    ASSERT_TRUE(says("WATCH ENDING"));
    campaign->play_ending();
    frame();
    go_on();
    ASSERT_TRUE(until([] { return says("TO BE CONTINUED"); }));
    until([] { return !part<Wipe>(); });
    go_on();
    ASSERT_TRUE(until([] { return part<Film>() && !part<Wipe>(); }));
    go_on();
    ASSERT_TRUE(until([] { return says("NEXT TIME"); }));
    until([] { return !part<Wipe>(); });
    go_on();
    EXPECT_TRUE(says("EPISODE 2"));
}

// Fault: a press that was meant for the opening turned the briefing's first page.
TEST_F(PalisarTest, ABriefingIsSeenBeforeItHearsPresses) {
    enter(0, false);
    advance_ms(400);
    press(Key::space);   // the film; the title ends by itself
    ASSERT_TRUE(until([] { return says("BRIEFING"); }));
    for (int i = 0; i < 3; ++i) press(Key::space), advance_ms(200);
    EXPECT_EQ(campaign->brief.page, 0);
    advance_ms(500);
    press(Key::space);
    frame();
    EXPECT_EQ(campaign->brief.page, 1);
}

TEST_F(PalisarTest, WithoutFilmsTheEndingHasTheSameOrder) {
    const std::string data = full_path("assets/data/campaign.json");
    // Without the files that the build makes
    ::setenv("ZELVARIN_ASSETS", data.substr(0, data.rfind("/data/")).c_str(), 1);
    find_assets();
    enter(3);
    campaign->switch_episode(-1);
    campaign->play_ending();
    ASSERT_TRUE(until([] { return says("TO BE CONTINUED"); }));
    until([] { return !part<Wipe>(); });
    campaign->go_on();
    ASSERT_TRUE(until([] { return says("NEXT TIME"); }));
    until([] { return !part<Wipe>(); });
    campaign->go_on();
    frame();
    EXPECT_TRUE(says("EPISODE 2"));
    close();
    ::unsetenv("ZELVARIN_ASSETS");
    find_assets();
}

TEST_F(PalisarTest, APadTurnsEpisodesAndPages) {
    set_pad(true);
    enter(3);
    const auto shoulder = [this](Pad::Button button) {
        send({.kind = Event::pad_down, .button = button});
        send({.kind = Event::pad_up, .button = button});
        advance_ms(150);
    };
    shoulder(Pad::left_shoulder);
    EXPECT_TRUE(says("EPISODE 1"));
    for (int i = 0; i < 6; ++i) shoulder(Pad::right_shoulder);
    ASSERT_TRUE(says("EPISODE 5"));
    EXPECT_TRUE(says("win COLD FRONT") || says("win Cold Front"));
    ASSERT_TRUE(scene.focus()) << "its missions are locked";
    campaign->switch_episode(-4);
    campaign->briefing(0);
    frame();
    shoulder(Pad::right_shoulder);
    EXPECT_TRUE(says("VEIL THREAT ASSESSMENT"));
    shoulder(Pad::right_shoulder);
    shoulder(Pad::right_shoulder);
    EXPECT_TRUE(says("WHO STARTS ON POINT?"));
}

TEST_F(PalisarTest, ALockedEpisodeTellsNothingYet) {
    enter(3);
    Settings->episode_seen = {};
    campaign->switch_episode(1);
    frame();
    EXPECT_FALSE(part<Film>()) << "its opening would tell how the last one ends";
    int missions = 0;
    for (const Value& mission : Episode::episode(campaign->ep)["missions"].list()) {
        const std::string title = fmt("%d.  %s", ++missions, upper(mission["title"].text()));
        const auto* const play = dynamic_cast<Button*>(find_text(title));
        EXPECT_TRUE(play && play->disabled()) << title;
    }
    EXPECT_GT(missions, 0);
}

// Fault: when the last member who can revive others left the team, a line of text went, the faces moved up, and the
// next click missed.
TEST_F(PalisarTest, FacesStayWhereTheyAreWhileATeamIsPicked) {
    enter(12);
    campaign->briefing(0);
    campaign->brief.page = 2;
    for (const bool phone : {false, true}) {   // the page fits, or it scrolls
        set_phone(phone);
        resize(phone ? Vec2{360, 640} : Vec2{1280, 720});
        main->screens->rebuild();
        frame();
        const auto marshal = [] { return scene.root().find("pick marshal"); };
        marshal()->steer_to();
        frame();
        const float before = marshal()->rect_in(scene.root()).y;
        for (const char* who : {"pick marshal", "pick anchor", "pick longsight", "pick marshal"}) {
            click(*scene.root().find(who));
            advance_ms(100);
            EXPECT_NEAR(marshal()->rect_in(scene.root()).y, before, 1) << who << (phone ? " on a phone" : "");
        }
    }
}
TEST_F(PalisarTest, ATeamOfThreeIsKept) {
    enter(12);
    campaign->briefing(0);
    EXPECT_EQ(campaign->squad, (std::vector<std::string>{"anchor", "marshal", "longsight"}));
    campaign->brief.page = 2;
    main->screens->rebuild();
    frame();
    const auto press_face = [this](const char* name) {
        Control* const face = scene.root().find(name);
        ASSERT_TRUE(face) << name;
        face->take_focus();
        dynamic_cast<Button*>(face)->press();
        frame();
    };
    press_face("pick updraft");
    EXPECT_EQ(campaign->squad.size(), 3u) << "the team is complete";
    press_face("pick anchor");
    EXPECT_TRUE(says("PICK THREE"));
    frame();
    EXPECT_EQ(scene.focus(), scene.root().find("pick anchor")) << "fault: the dark button below took the keys";
    press_face("pick updraft");
    press_face("lead updraft");
    EXPECT_EQ(campaign->squad, (std::vector<std::string>{"updraft", "marshal", "longsight"}));
    campaign->briefing(1);
    campaign->briefing(0);
    EXPECT_EQ(campaign->squad.front(), "updraft");
    Settings->episode_teams.set("e5m1", List{"updraft", "nobody", "marshal"});
    campaign->briefing(0);
    EXPECT_EQ(campaign->squad.front(), "anchor");
}

// Fault: whoever pressed RETRY again and again, by the key that had just played, was never heard.
TEST_F(PalisarTest, AResultSoonHearsWhoGoesOnPressing) {
    enter();
    launch();
    play();
    const auto push = [this] { press(Key::space), advance_ms(300); };
    for (int i = 0; i < 3; ++i) push();
    Game->end_game(false);
    for (int i = 0; !says("MISSION FAILED") && i < 40; ++i) push();
    ASSERT_TRUE(says("MISSION FAILED"));
    int pushes = 0;
    for (; says("MISSION FAILED") && pushes < 20; ++pushes) push();
    EXPECT_LT(pushes, 7);
}
