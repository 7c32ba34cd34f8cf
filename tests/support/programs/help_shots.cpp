// Shows lessons, guide, hints and what a first start offers, without a display, and saves pictures to look at:
// help_shots FOLDER [lessons|guide|tips|share|match …] [--size=1280x860] [--phone] [--pad] [--lang=de] [--theme=NAME] [--only=3,5]
// Without names: all of them. only: these lessons or pages, from 1
#include "app/services.h"
#include "base/clock.h"
#include "core/i18n.h"
#include "core/maker.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/lesson.h"
#include "support/settled.h"
#include "support/sheet.h"
#include "ui/frame/first_run.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/help/nudges.h"
#include "ui/help/tips.h"
#include "ui/help/tutorial.h"
#include "ui/help/tutorial_practice.h"
#include "ui/kit/layers.h"
#include "ui/kit/popups.h"

int main(int count, char** words) {
    std::string folder = "/tmp", theme = "Synthwave", language = "en";
    Vec2 size{1280, 860};
    std::vector<std::string> scenes, only;
    bool phone = false, pad = false;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i], value = word.substr(std::min(word.size(), word.find('=') + 1));
        if (word.starts_with("--theme=")) theme = value;
        else if (word.starts_with("--size=")) size = {std::stof(value), std::stof(value.substr(value.find('x') + 1))};
        else if (word.starts_with("--lang=")) language = value;
        else if (word.starts_with("--only=")) only = split(value, ',');
        else if (word == "--phone") phone = true;
        else if (word == "--pad") pad = true;
        else if (i == 1) folder = word;
        else scenes.push_back(word);
    }
    if (scenes.empty()) scenes = {"lessons", "guide", "tips", "share", "match"};

    Headless display(size);
    display.set_phone(phone);
    display.set_pad(pad);
    auto services = std::make_unique<Services>();
    Settings->nick = "NOVA";
    Settings->nick_chosen = true;
    I18n->set_language(language);
    Palette->apply_theme(theme);
    set_maker_values({{"site", "https://example.org"}, {"trailer", "https://example.org/trailer"}});
    auto& main = scene.root().add<MainScreen>();
    settle_in();
    main.start();
    display.set_frame_ms(50);                      // drawing is slow without a graphics card
    display.frame();

    const auto wait = [&](float seconds) {
        for (const int64_t until = now_ms() + int64_t(1000 * seconds); now_ms() < until;) display.frame();
    };
    const auto shoot = [&](const std::string& name, int number) {
        if (!only.empty() && std::find(only.begin(), only.end(), std::to_string(number)) == only.end()) return;
        wait(0.6f);
        save(display.picture(), fmt("%s/%s_%02d.png", folder, name, number));
    };
    for (const std::string& name : scenes) {
        if (name == "lessons") {
            main.lessons->start();
            for (int i = 1; i <= Lesson::LESSONS + 1; ++i) {
                shoot(name, i);
                main.lessons->skip();
            }
            main.screens->show_front();
        }
        if (name == "guide") {
            auto& guide = main.popups->open<Tutorial>(Layer::PREVIEW, true);
            for (int i = 1; i <= int(std::size(GUIDE_PAGES)); ++i) {
                guide.go(i - 1);
                shoot(name, i);
            }
        }
        if (name == "tips") main.tips->show();
        if (name == "share") main.nudges->show_share_prompt();
        if (name == "match") {                     // as a newcomer comes there
            Settings->tutorial_seen = false;
            main.first_run->show_tutorial(true);
            static_cast<Tutorial*>(main.popups->top())->practice_requested.emit();
            main.popups->close_all();
            wait(0.2f);
            for (int i = 0; i < Lesson::LESSONS; ++i) main.lessons->skip();
            wait(1);
            display.press(Key::enter);
        }
        if (name != "lessons" && name != "guide") shoot(name, 1);
        main.popups->close_all();
        wait(0.2f);
    }
    scene.root().clear();
    display.frame();
    services.reset();
}
