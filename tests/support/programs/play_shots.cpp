// Plays a round alone without a display and saves pictures to look at:
// play_shots FOLDER [SECONDS…] [--theme=NAME] [--size=1920x1080] [--cpu=5] [--still] [--watch] [--keys] [--wheel]
// still: nobody plays; else a CPU player steers our well. watch: only the others; keys: the card of a pause; wheel: quick messages
#include "app/services.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"
#include "support/sheet.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/whats_new.h"
#include "ui/play/game_over.h"
#include "ui/play/game_view.h"
#include "ui/play/ingame_chat.h"

int main(int count, char** words) {
    std::string folder = "/tmp", theme = "Synthwave";
    Vec2 size{1280, 860};
    std::vector<int> seconds;
    bool still = false, watch = false, keys = false, wheel = false;
    int cpu = 5;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        if (word.starts_with("--theme=")) theme = word.substr(8);
        else if (word.starts_with("--size=")) size = {std::stof(word.substr(7)), std::stof(word.substr(word.find('x') + 1))};
        else if (word.starts_with("--cpu=")) cpu = std::stoi(word.substr(6));
        else if (word == "--still") still = true;
        else if (word == "--watch") watch = true;
        else if (word == "--keys") keys = true;
        else if (word == "--wheel") wheel = true;
        else if (const auto number = whole_number(word)) seconds.push_back(int(*number));
        else folder = word;
    }
    if (seconds.empty()) seconds = {3, 20};

    Headless display(size);
    auto services = std::make_unique<Services>();
    Settings->theme = theme;
    Settings->nick = "NOVA";
    Settings->nick_chosen = true;
    Settings->whatsnew_seen = WHATS_NEW_ID;
    auto& main = scene.root().add<MainScreen>();
    main.start();
    display.frame();
    Game->round_seed = 7;
    Game->start_local_game(cpu, true);
    main.screens->show_game();
    Game->game_ended.connect(&main, [&main](bool we_won) {
        if (!main.game_over->showing()) main.game_over->show_overlay(we_won);
    });
    if (!still) Game->enable_netbot();
    int passed = 0;
    for (const int second : seconds) {
        for (; passed < second * 60; ++passed) {
            if (!still && passed % 120 == 119) display.press("special_fire");
            display.frame();
        }
        if (watch) main.game_view->show_only_others(true);
        if (keys) main.game_view->open_key_card();
        if (wheel) main.ingame_chat->open_wheel();
        for (int i = 0; i < 20; ++i) display.frame();
        save(display.picture(), fmt("%s/play_%03d.png", folder, second));
    }
    scene.root().clear();
    display.frame();
    services.reset();
}
