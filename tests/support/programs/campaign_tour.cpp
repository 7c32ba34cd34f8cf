// Goes through the campaign's screens without a display and saves pictures to look at:
// campaign_tour FOLDER [season|briefing|basics|intel|squad|bumper|card|wipe|intro|count|pause|result|lost …]
//     [--size=1280x860] [--phone] [--theme=NAME] [--language=de] [--ep=5] [--won=4]
// Without names: all but `lost`. won: how many missions the player has won.
#include "game/episode.h"
#include "game/game.h"
#include "game/runner.h"
#include "support/shots.h"
#include "ui/campaign/palisar.h"
#include "ui/campaign/wipe.h"
#include "ui/frame/screens.h"

namespace {

struct Tour : Shots {
    using Shots::Shots;
    const std::vector<std::string> pages =
        words("season briefing basics intel squad bumper card wipe intro count pause result");
    bool goes_to(std::string_view page) const { return std::find(pages.begin(), pages.end(), page) != pages.end(); }
};

void win_missions(int count) {
    for (int e = 0; e < Episode::count(); ++e) {
        Settings->episode_seen.set(Episode::episode(e)["id"].text(), true);
        for (const Value& mission : Episode::episode(e)["missions"].list())
            if (count-- > 0) {
                Settings->episode_stars.set(mission["id"].text(), 1 + count % 3);
                Settings->episode_medals.set(mission["id"].text(), count % 4);
            }
    }
}

void prepare(Tour& tour, MainScreen& main, int mission, bool newcomer) {
    int page = 0;
    for (const char* name : {"briefing", "basics", "intel", "squad"}) {
        if (name == std::string("basics") && !newcomer) continue;
        if (tour.goes_to(name)) {
            main.palisar->briefing(mission);
            main.palisar->brief.page = page;
            main.screens->rebuild();
            tour.shoot(name, 5000);   // its text has been written
        }
        ++page;
    }
}

void watch(Tour& tour, Palisar& campaign) {
    if (tour.goes_to("bumper")) {
        Settings->episode_seen = {};
        campaign.switch_episode(0);
        tour.advance_ms(600);
        tour.press(Key::enter);
        tour.shoot("bumper", 1600);
        Settings->episode_seen.set("e1", true);
        tour.press(Key::enter);
        tour.advance_ms(400);
    }
    if (tour.goes_to("card")) {
        campaign.play_ending();
        tour.advance_ms(600);
        tour.press(Key::enter);   // past the films
        tour.shoot("card", 2600);
    }
}

bool counts_down() {
    const auto all = scene.root().child(0).children();
    return std::any_of(all.begin(), all.end(), [](Control* one) { return dynamic_cast<GoCount*>(one); });
}

void play(Tour& tour, Palisar& campaign, int mission) {
    campaign.briefing(mission);
    campaign.start_mission();
    if (tour.goes_to("wipe")) tour.shoot("wipe", 200);
    bool counted = false;
    tour.advance_ms(1500);
    for (int i = 0; i < 400 && !(Game->in_game && !Game->mission.held()); ++i) {
        tour.advance_ms(50);
        if (i == 20 && tour.goes_to("intro")) tour.shoot("intro", 50);
        if (i == 60 || i == 110) tour.press(Key::enter);
        if (tour.goes_to("count") && !counted && counts_down()) counted = true, tour.shoot("count", 500);
    }
    tour.advance_ms(1500);
    if (tour.goes_to("pause")) {
        tour.press(Key::escape);
        tour.shoot("pause", 400);
        tour.press(Key::escape);
        tour.advance_ms(200);
    }
    const bool lost = tour.goes_to("lost");
    if (!lost && !tour.goes_to("result")) return;
    const auto rules = Runner::running();
    for (int i = 0; i < 200 && !rules->done; ++i) {
        if (lost) rules->on_topout(*Game);
        else rules->on_clear(*Game, 4, {19, 20, 21, 22});
    }
    tour.shoot(lost ? "lost" : "result", 4200);
}

}

int main(int count, char** words) {
    Tour tour(count, words);
    const int won = int(tour.options.number("won", 4));
    Settings->palisar_intro_seen = true;
    win_missions(won);
    auto& main = tour.open();
    Palisar& campaign = *main.palisar;
    campaign.start();
    if (tour.options.has("ep")) campaign.switch_episode(int(tour.options.number("ep", 1)) - 1 - campaign.ep);
    const int mission = std::clamp(won - 3 * campaign.ep, 0, 2);
    if (tour.goes_to("season")) tour.shoot("season");
    prepare(tour, main, mission, won == 0);
    watch(tour, campaign);
    for (const char* page : {"wipe", "intro", "count", "pause", "result", "lost"})
        if (tour.goes_to(page)) {
            play(tour, campaign, mission);
            break;
        }
}
