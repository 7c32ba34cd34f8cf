// Plays a training fight without a display and saves pictures of it, 14 a second:
// fight_shots FOLDER [--size=1280x860] [--phone] [--theme=NAME] [--language=de] [--from=SECOND] [--seconds=2]
//     [--me=jolt] [--cpu=anvil] [--arena=ring] [--level=3] [--does=fight|stack|dummy] [--endless] [--seed=7]
//     [--stage] [--wait=hit|kd|sup|end] [--measure] [--health=100] [--super=mirror] [--full]
// A CPU player steers our well. stage: only what lies between the wells. wait: begins with the first such event after
// `from`. measure: prints how long frames take. health: what both fighters begin with. super: lies on both wells as the
// pictures begin. full: our super meter is full then, too.
#include "net/net.h"
#include "support/shots.h"
#include "ui/fight/training.h"
#include "ui/fight/versus_hud.h"
#include "ui/play/game_view.h"
#include <iostream>

static void measure(Shots& shots, Control& fight, const std::vector<double>& since_the_card) {
    std::vector<double> longest = since_the_card;
    std::sort(longest.rbegin(), longest.rend());
    longest.resize(std::min<size_t>(longest.size(), 12));
    for (const double ms : longest)
        std::cout << fmt("%.1f ms in frame %d, ", ms,
            int(std::find(since_the_card.begin(), since_the_card.end(), ms) - since_the_card.begin()));
    std::cout << "of " << since_the_card.size() << "\n";
    for (const bool shown : {true, false}) {
        fight.set_visible(shown);
        std::vector<double> times;
        double calls = 0;
        for (int i = 0; i < 300; ++i) {
            times.push_back(shots.timed_frame());
            calls += double(draw_calls.last()) / 300;
        }
        std::sort(times.begin(), times.end());
        std::cout << (shown ? "with" : "without") << " the fight: " << times[150] << " ms in the middle, " << times[297]
                  << " at 99 %, " << calls << " draw calls\n";
    }
}

int main(int count, char** words) {
    Shots shots(count, words);
    const CommandLine& options = shots.options;
    Settings->pugilox_intro_seen = true;
    auto& main = shots.open();
    Game->round_seed = uint64_t(options.number("seed", 7));
    struct Ear : Owner {
    } ear;
    std::string last;
    Net->vs_event.connect(&ear, [&last](const std::string& kind) { last = kind == "chip" ? "hit" : kind; });
    Game->game_ended.connect(&ear, [&last] { last = "end"; });
    const double level = options.number("level", 3);
    main.training->start(FightTraining::choices(
        {{"bot_mode", options.text("does", "fight")}, {"endless", options.has("endless")}, {"level", level},
            {"speed", level}, {"cpu_fighter", options.text("cpu", "anvil")}, {"arena", options.text("arena", "ring")}},
        options.text("me", "jolt")));
    const int health = int(options.number("health", 100));
    Game->game_started.connect(&ear, [health] {
        Game->autopilot.take_over();
        for (auto& [seat, left] : Net->vs_hp) left = health;
    });

    shots.set_painting(options.has("measure"));
    std::vector<double> times;   // from the card on
    const std::string wait = options.text("wait");
    for (int i = 0; i < int(60 * options.number("from", 0)); ++i) times.push_back(shots.timed_frame());
    last.clear();
    for (int i = 0; i < 60 * 240 && !wait.empty() && last != wait; ++i) times.push_back(shots.timed_frame());
    if (options.has("measure")) measure(shots, *main.game_view->fight, times);
    for (const int seat : {1, 2})
        if (options.has("super")) Net->vs_fx.emit(options.text("super"), seat, 8000);
    if (options.has("full")) Game->tricks.meter_changed.emit(Game->tricks.meter = 1);
    for (int i = 0; i < int(14 * options.number("seconds", 2)); ++i) {
        Pixels picture = shots.picture();
        if (options.has("stage")) {
            const Rect at = main.game_view->fight->rect_in(scene.root());
            const float k = scene.density();
            picture = picture.part(int(at.x * k), int(at.y * k), int(at.w * k), int(at.h * k));
        }
        save(picture, fmt("%s/fight_%03d.png", shots.folder, i));
        shots.advance_ms(72);
    }
}
