// Goes through the zodiac trials, or a journey, without a display and saves pictures to look at:
// trial_shots FOLDER [intro|map|god|fight|won|lost|ending|pantheon|journey …] [--stage=3] [--cleared=5] [--theme=NAME] [--size=1280x860] [--phone] [--lang=de] [--pad] [--at=3,8]
// Without names: all of them. at: seconds after which each is taken, counted from where it begins
#include "app/services.h"
#include "base/clock.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"
#include "game/zodiac.h"
#include "support/settled.h"
#include "support/sheet.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/solo/solo_start.h"
#include "ui/trials/zodiac_trials.h"
#include <cstdio>

int main(int count, char** words) {
    std::string folder = "/tmp", theme = "Synthwave", language = "en";
    Vec2 size{1280, 860};
    std::vector<std::string> scenes;
    std::vector<float> moments;
    int stage = -1, cleared = 5;
    bool phone = false, pad = false;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i], value = word.substr(std::min(word.size(), word.find('=') + 1));
        if (word.starts_with("--stage=")) stage = std::stoi(value);
        else if (word.starts_with("--cleared=")) cleared = std::stoi(value);
        else if (word.starts_with("--theme=")) theme = value;
        else if (word.starts_with("--size=")) size = {std::stof(value), std::stof(value.substr(value.find('x') + 1))};
        else if (word.starts_with("--lang=")) language = value;
        else if (word.starts_with("--at=")) for (const std::string& second : split(value, ',')) moments.push_back(std::stof(second));
        else if (word == "--phone") phone = true;
        else if (word == "--pad") pad = true;
        else if (i == 1) folder = word;
        else scenes.push_back(word);
    }
    if (scenes.empty()) scenes = {"intro", "map", "god", "fight", "won", "lost", "ending", "pantheon", "journey"};

    Headless display(size);
    display.set_phone(phone);
    auto services = std::make_unique<Services>();
    Settings->nick = "NOVA";
    Settings->nick_chosen = true;
    Settings->pantheon_best = 95;
    I18n->set_language(language);
    Palette->apply_theme(theme);
    auto& main = scene.root().add<MainScreen>();
    settle_in();
    main.start();
    display.set_frame_ms(50);                      // drawing is slow without a graphics card
    display.frame();

    const auto wait = [&](float seconds) {
        for (const int64_t until = now_ms() + int64_t(1000 * seconds); now_ms() < until;) display.frame();
    };
    const auto press_until_fight = [&] {
        for (int presses = 0; presses < 20 && !Game->in_game; ++presses) {
            wait(0.5f);
            display.press(Key::space);
        }
    };
    for (const std::string& name : scenes) {
        const bool all = name == "ending" || name == "pantheon";
        Settings->zodiac_cleared = all ? Zodiac::GODS : cleared;
        Settings->zodiac_intro_seen = name != "intro";
        Game->round_seed = 7;
        if (name == "journey") main.solo->start("journey");
        else main.trials->start();
        wait(0.5f);
        if (pad) display.press("ui_down");
        if (pad && name == "map") display.press("ui_up");
        if (name == "god" || name == "fight" || name == "won" || name == "lost" || name == "pantheon") {
            const int at_first = std::min(Settings->zodiac_cleared, Zodiac::GODS - 1);
            for (int target = name == "pantheon" ? Zodiac::PANTHEON : stage < 0 ? at_first : stage, at = at_first; at != target; at += at < target ? 1 : -1)
                display.press(at < target ? "ui_up" : "ui_down");
            display.press("ui_accept");
            display.frame();
        }
        if (name == "ending") {
            for (int i = 0; i < 2; ++i) display.press("ui_up");
            display.press("ui_accept");
        }
        if (name == "fight" || name == "won" || name == "lost" || name == "pantheon") press_until_fight();
        if (name == "fight" || name == "pantheon") {
            Game->enable_netbot();
            wait(name == "fight" ? 0 : 10);
        }
        if (name == "won" || name == "lost" || name == "pantheon") Game->end_game(name == "won");
        float passed = 0;
        for (const float moment : moments.empty() ? std::vector<float>{3} : moments) {
            wait(moment - passed);
            passed = moment;
            save(display.picture(), fmt("%s/%s_%02d.png", folder, name, int(10 * moment)));
            std::printf("%-8s %5.1f s  draw calls %d\n", name.c_str(), moment, int(draw_calls.last()));
        }
        main.screens->show_front();
        Game->netbot = false;
        wait(0.2f);
    }
    scene.root().clear();
    display.frame();
    services.reset();
}
