// Goes by input alone through every screen and dialog, and saves a picture of each:
// tour FOLDER [--theme=NAME] [--size=1280x860] [--touch] [--language=de] [--only=WORD]
#include "app/services.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/controls/controls.h"
#include "platform/system/files.h"
#include "platform/system/headless.h"
#include "support/scratch_folder.h"
#include "ui/frame/main_screen.h"
#include <iostream>
#include <thread>

namespace {

class Tour : public Headless {
public:
    Tour(Vec2 size, std::string folder, std::string only) : Headless(size), _folder(std::move(folder)), _only(std::move(only)) {}

    void wait(int ms) {                            // pictures come from jobs, which take real time
        advance_ms(ms);
        std::this_thread::sleep_for(std::chrono::milliseconds(60));
        frame();
    }
    void shoot(const std::string& name) {
        wait(600);
        if (!_only.empty() && name.find(_only) == std::string::npos) return;
        write_file(_folder + "/" + fmt("%02d_", ++_count) + name + ".png", encode_png(picture()));
    }
    // The topmost button, label or text with these words, or with that name; an empty answer ends the way of this stop.
    static Control* find(std::string_view words) {
        Control* found = nullptr;
        scene.root().walk([&](Control& control) {
            if (!control.visible()) return false;
            std::string text;
            if (auto* label = dynamic_cast<Label*>(&control)) text = label->text();
            else if (auto* button = dynamic_cast<Button*>(&control)) text = button->text();
            if (text == words || control.name == words) found = &control;
            return true;
        });
        return found;
    }
    bool tap(std::string_view words) {
        Control* const at = find(words);
        if (!at) {
            std::cout << "not found: " << words << "\n";
            return false;
        }
        click(*at);
        wait(300);
        return true;
    }
    void back() {
        if (scene.typing()) {                      // the first one only leaves the field
            press("ui_cancel");
            frame();
        }
        press("ui_cancel");
        wait(300);
    }
    // A way from the front menu, and back to it.
    void stop(const std::string& name, std::initializer_list<std::string_view> way) {
        int steps = 0;
        for (std::string_view words : way) {
            if (!tap(words)) break;
            ++steps;
        }
        if (steps == int(way.size())) shoot(name);
        while (steps-- > 0) back();
    }

private:
    std::string _folder, _only;
    int _count = 0;
};

std::string option(int count, char** words, std::string_view name, std::string otherwise = {}) {
    for (int i = 2; i < count; ++i)
        if (std::string_view(words[i]).starts_with(name)) return words[i] + name.size();
    return otherwise;
}

}

int main(int count, char** words) {
    if (count < 2) {
        std::cerr << "tour FOLDER [--theme=NAME] [--size=1280x860] [--touch] [--language=de] [--only=WORD]\n";
        return 2;
    }
    const ScratchFolder player;
    const std::string size = option(count, words, "--size=", "1280x860");
    const size_t cross = size.find('x');
    Tour tour({float(atoi(size.c_str())), float(atoi(size.c_str() + cross + 1))}, full_path(words[1]), option(count, words, "--only="));
    for (int i = 2; i < count; ++i)
        if (std::string_view(words[i]) == "--touch") tour.set_phone(true);
    Settings.start();
    Settings->nick = "Nova";
    Settings->theme = option(count, words, "--theme=", "Synthwave");
    {
        const Services services;
        I18n->set_language(option(count, words, "--language=", "en"));
        scene.root().add<MainScreen>().start();
        tour.shoot("front_menu");
        tour.stop("connect", {"CONNECT"});
        tour.stop("host", {"CONNECT", "HOST A GAME"});
        tour.stop("solo", {"PLAY SOLO"});
        tour.stop("replays", {"REPLAYS"});
        if (tour.tap("SETTINGS"))
            for (const char* tab : {"Display", "Effects", "Audio", "Gameplay", "Controls", "Chat", "Online", "Looks", "About"})
                if (tour.tap(tab)) tour.shoot(std::string("settings_") + tab);
        tour.back();
        for (const char* step : {"CONNECT", "HOST A GAME", "START HOSTING"}) tour.tap(step);
        for (int i = 0; i < 200 && Net->our_slot == 0; ++i) tour.wait(20);   // the host answers in real time
        tour.shoot("lobby");
        tour.tap("START GAME");
        for (int i = 0; i < 200 && !Game->playing; ++i) tour.wait(20);
        tour.wait(4000);
        tour.shoot("round");
        tour.back();
        tour.shoot("pause");
        scene.root().clear();
        tour.frame();
    }
}
