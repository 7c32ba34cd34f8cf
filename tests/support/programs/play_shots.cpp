// Plays the game without a display and saves pictures to look at: play_shots FOLDER [SECONDS…] [--theme=NAME] [--size=1920x1080] [--greeting] [--still]
// greeting: before the first round; still: nobody plays; else a CPU player steers our well
#include "app/play_screen.h"
#include "app/services.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"
#include "support/sheet.h"

int main(int count, char** words) {
    std::string folder = "/tmp", theme = "Synthwave";
    Vec2 size{1280, 860};
    std::vector<int> seconds;
    bool greeting = false, still = false;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        if (word.starts_with("--theme=")) theme = word.substr(8);
        else if (word.starts_with("--size=")) size = {std::stof(word.substr(7)), std::stof(word.substr(word.find('x') + 1))};
        else if (word == "--greeting") greeting = true;
        else if (word == "--still") still = true;
        else if (const auto number = whole_number(word)) seconds.push_back(int(*number));
        else folder = word;
    }
    if (seconds.empty()) seconds = {3, 20};

    Headless display(size);
    const Services services;
    Palette->apply_theme(theme);
    Game->round_seed = 7;
    auto& screen = scene.root().add<PlayScreen>(PlayOptions{.greeting = greeting});
    if (!still) Game->enable_netbot();
    int passed = 0;
    for (const int second : seconds) {
        for (; passed < second * 60; ++passed) {
            if (!greeting && !still && passed % 120 == 119) display.press("special_fire");
            display.frame();
        }
        save(display.picture(), fmt("%s/play_%03d.png", folder, second));
    }
    screen.remove();
    display.frame();
}
