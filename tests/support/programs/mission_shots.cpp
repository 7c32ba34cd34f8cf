// Plays a mission of the campaign without a display and saves pictures to look at:
// mission_shots FOLDER [SECONDS…] [--mission=e1m1] [--size=1280x860] [--phone] [--theme=Palisar] [--language=de]
//     [--pace=900] [--strip=8,120] [--level=1] [--squad=marshal,anchor,stitch] [--still] [--intro] [--clears=4,2]
//     [--measure] [--bare]
// A CPU player steers: a piece every `pace` ms. Seconds count from GO. strip: how many pictures are taken from the next
// shot after each moment on, and how many ms apart. clears: at each moment the mission takes these clears, as if the
// player had just made them. intro: one more picture while the first line is said. measure: prints how long frames
// take. bare: without the scene, to see what it costs.
#include "base/clock.h"
#include "game/episode.h"
#include "game/game.h"
#include "support/shots.h"
#include "ui/campaign/scene_view.h"
#include "ui/frame/screens.h"
#include "ui/play/game_view.h"
#include "ui/play/round_flow.h"
#include "ui/play/round_lead.h"
#include <iostream>

struct Lead : RoundLead {   // the scene shows the end
    bool round_over(bool) override { return true; }
    void close() override {}
};

struct Steers : Owner {   // as a player would: a turn or a step at a time, then down
    explicit Steers(int ms) : pace(ms) {
        waits = every_ms(this, 60, [this] { act(); });
    }
    void act() {
        if (!Game->can_act()) return;
        if (Game->pieces_dropped != piece) {
            piece = Game->pieces_dropped;
            since = now_ms();
            search.field = Game->field;
            to = search.choose_placement(Game->active.type)
                     .value_or(BlockBot::Placement{Game->active.rot, Game->active.col});
        }
        if (now_ms() - since < pace / 3) return;
        if (Game->active.rot != to.rot && turns++ < 4) return Game->rotate(1);
        const int way = to.col - Game->active.col;
        if (way && moves++ < 12) return void(Game->move(way > 0 ? 1 : -1));
        if (now_ms() - since < pace) return;
        turns = moves = 0;
        Game->hard_drop();
    }
    BlockBot search{1, 5, 3, Random(5), *Game};
    BlockBot::Placement to;
    int64_t since = 0;
    int pace, piece = -1, turns = 0, moves = 0;
    Wait waits;
};

int main(int count, char** words) {
    Shots shots(count, words);
    const CommandLine& options = shots.options;
    auto& main = shots.open();
    Palette->apply_theme(options.text("theme", "Palisar"));
    shots.frame();

    const std::string id = options.text("mission", "e1m1");
    const int episode = std::clamp(id.size() > 1 ? id[1] - '1' : 0, 0, 4),
              number = std::clamp(id.size() > 3 ? id[3] - '1' : 0, 0, 2);
    const std::vector<std::string> squad =
        options.has("squad") ? options.list("squad") : Episode::squad_of(episode, number);
    Game->round_seed = 7;
    Game->mission.start(Episode::finished(Episode::find_mission(id), int(options.number("level", 1))), squad);
    Game->mission.hold(-1, "launch");
    Lead lead;
    main.round->set_lead(&lead);
    main.screens->show_game();
    EpisodeScene story(Game->mission.record(), squad);
    if (!options.has("bare")) main.game_view->play_area->add<SceneView>(story, *main.game_view);
    bool go = false;
    story.begin_intro([&go] {
        Game->mission.release("launch");
        go = true;
    });
    std::unique_ptr<Steers> player;
    if (!options.has("still")) player = std::make_unique<Steers>(int(options.number("pace", 900)));

    shots.set_painting(options.has("measure"));
    double worked = 0;
    int frames = 0;
    const auto pass = [&](int ms) {
        for (const int64_t until = now_ms() + ms; now_ms() < until; ++frames) worked += shots.timed_frame();
    };
    if (options.has("intro")) pass(1600), shots.shoot(id + "_intro", 0);
    while (!go) pass(1);
    const int64_t began = now_ms();
    const std::vector<std::string> strip = options.list("strip", "1,0");
    for (const std::string& moment : shots.words("3 20")) {
        pass(int(began + std::stoi(moment) * 1000 - now_ms()));
        const auto rules = Runner::running();
        for (const std::string& rows : options.list("clears"))
            if (rules) rules->on_clear(*Game, std::stoi(rows), {19, 20, 21, 22});
        for (int i = 0; options.has("strip") && i < 900 && story.lights.empty(); ++i) pass(1);
        for (int i = 0; i < std::stoi(strip.front()); ++i)
            shots.shoot(fmt("%s_%s", id, moment), i ? std::stoi(strip.back()) : 0);
        std::cout << moment << " s  ";
        if (options.has("measure"))
            std::cout << fmt("%.1f ms a frame, %d draw calls  ", worked / frames, draw_calls.last());
        if (rules)
            std::cout << fmt("clears %d/%d/%d/%d  fell %d  rows in %d  %s\n", rules->clears[0], rules->clears[1],
                rules->clears[2], rules->clears[3], rules->fell, rules->rows_in, rules->done ? rules->why : "runs");
    }
    main.round->set_lead(nullptr);
    scene.root().clear();   // before the story that the screens show
}
