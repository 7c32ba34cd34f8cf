// Plays a training fight without a display and saves pictures of it, 14 a second:
// fight_shots FOLDER [--from=SECOND] [--seconds=2] [--size=1280x860] [--phone] [--theme=NAME] [--me=jolt] [--cpu=anvil] [--arena=ring]
//     [--level=3] [--does=fight|stack|dummy] [--endless] [--seed=7] [--stage] [--wait=hit|kd|sup|end] [--measure] [--health=100] [--super=mirror] [--lang=de]
// A CPU player steers our well. stage: only what lies between the wells; wait: begins with the first such event after `from`;
// measure: how long frames take; health: what both begin with; super: lies on both wells as the pictures begin.
#include "app/services.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "support/scratch_folder.h"
#include "support/settled.h"
#include "support/sheet.h"
#include "ui/fight/training.h"
#include "ui/fight/versus_hud.h"
#include "ui/frame/main_screen.h"
#include "ui/play/game_view.h"
#include <chrono>
#include <ctime>
#include <iostream>
#include <thread>

static double own_ms() {                           // of the main thread, however busy the machine is
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return 1000.0 * double(time.tv_sec) + double(time.tv_nsec) / 1e6;
}

int main(int count, char** words) {
    std::map<std::string, std::string> options;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        const size_t at = word.find('=');
        if (!word.starts_with("--")) options["folder"] = word;
        else options[word.substr(2, at == word.npos ? at : at - 2)] = at == word.npos ? "1" : word.substr(at + 1);
    }
    const auto option = [&options](const std::string& name, const std::string& otherwise) { return options.contains(name) ? options[name] : otherwise; };
    const std::string size = option("size", "1280x860"), wait = option("wait", ""), folder = option("folder", "/tmp");

    const ScratchFolder player;
    Headless display({std::stof(size), std::stof(size.substr(size.find('x') + 1))});
    if (options.contains("phone")) display.set_phone(true);
    Settings.start();
    Settings->nick = "NOVA";
    Settings->nick_chosen = Settings->pugilox_intro_seen = true;
    auto services = std::make_unique<Services>();
    I18n->set_language(option("lang", "en"));
    auto& main = scene.root().add<MainScreen>();
    settle_in();
    main.start();
    Palette->apply_theme(option("theme", "Synthwave"));
    display.frame();
    Game->round_seed = std::stoi(option("seed", "7"));
    struct Ear : Owner {} ear;
    std::string last;
    Net->vs_event.connect(&ear, [&last](const std::string& kind) { last = kind == "chip" ? "hit" : kind; });
    Game->game_ended.connect(&ear, [&last] { last = "end"; });
    const int level = std::stoi(option("level", "3"));
    main.training->start(FightTraining::choices({{"bot_mode", option("does", "fight")}, {"endless", options.contains("endless")}, {"level", level}, {"speed", level},
        {"cpu_fighter", option("cpu", "anvil")}, {"arena", option("arena", "ring")}}, option("me", "jolt")));
    Game->game_started.connect(&ear, [&] {
        Game->enable_netbot();
        for (auto& [seat, health] : Net->vs_hp) health = std::stoi(option("health", "100"));
    });

    std::vector<double> first;                     // from the card on
    const auto pass = [&display, &first] {
        const double begun = own_ms();
        display.frame();
        first.push_back(own_ms() - begun);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));   // pictures come from jobs
    };
    for (int i = 0; i < 30; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    const double from = std::stod(option("from", "0"));
    display.set_frame_ms(50);                      // drawing is slow without a graphics card
    for (int i = 0; i < int(20 * from); ++i) pass();
    last.clear();
    for (int i = 0; i < 20 * 240 && !wait.empty() && last != wait; ++i) pass();
    if (options.contains("measure")) {
        std::vector<double> longest = first;
        std::sort(longest.rbegin(), longest.rend());
        longest.resize(std::min<size_t>(longest.size(), 12));
        for (const double ms : longest) std::cout << fmt("%.1f ms in frame %d, ", ms, int(std::find(first.begin(), first.end(), ms) - first.begin()));
        std::cout << "of " << first.size() << "\n";
    }
    if (options.contains("measure"))
        for (const bool shown : {true, false}) {
            main.game_view->fight->set_visible(shown);
            std::vector<double> times;
            double calls = 0;
            for (int i = 0; i < 300; ++i) {
                const double begun = own_ms();
                display.frame();
                times.push_back(own_ms() - begun);
                calls += double(draw_calls.last()) / 300;
            }
            std::sort(times.begin(), times.end());
            std::cout << (shown ? "with" : "without") << " the fight: " << times[150] << " ms in the middle, " << times[297] << " at 99 %, " << calls << " draw calls\n";
        }
    for (const int seat : {1, 2})
        if (options.contains("super")) Net->vs_fx.emit(options["super"], seat, 8000);
    if (options.contains("full")) Game->vs_meter_changed.emit(Game->vs_meter = 1);
    const double seconds = std::stod(option("seconds", "2"));
    display.set_frame_ms(24);
    for (int i = 0; i < int(1000 * seconds / 24); ++i) {
        if (i % 3 == 0) {
            Pixels picture = display.picture();
            if (options.contains("stage")) {
                const Rect at = main.game_view->fight->rect_in(scene.root());
                const float k = scene.density();
                picture = picture.part(int(at.x * k), int(at.y * k), int(at.w * k), int(at.h * k));
            }
            save(picture, fmt("%s/fight_%03d.png", folder, i / 3));
        }
        pass();
    }
    scene.root().clear();
    display.frame();
    services.reset();
}
