// The whole game without a display, played by commands from standard input, one a line; `shot` saves what the player sees:
// by_hand FOLDER [--size=1280x860] [--phone] [--pad] [--new] [--lang=de] [--classic] [--maker=KEY=VALUE] [--data=FOLDER] [--frame=33]
//   click WORDS   key NAME   act ACTION   at X Y   drag X Y X Y   wait MS   play S [PIECE_MS]   shot NAME   say   size 844x390   type WORDS
// new: somebody who starts it for the first time. data: a player's folder, to go on another time. frame: its milliseconds. play: drops pieces for S seconds as a CPU player finds them. say: all that is written
#include "app/services.h"
#include "base/clock.h"
#include "core/i18n.h"
#include "core/maker.h"
#include "core/settings.h"
#include "game/block_bot.h"
#include "game/game.h"
#include "net/net.h"
#include "support/settled.h"
#include "support/scratch_folder.h"
#include "support/sheet.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/kit.h"
#include <iostream>
#include <thread>

static std::string words_of(Control& control) {
    if (auto* label = dynamic_cast<Label*>(&control)) return label->text();
    if (auto* button = dynamic_cast<Button*>(&control)) return button->text();
    if (auto* rich = dynamic_cast<RichText*>(&control)) return rich->text();
    return {};
}

int main(int count, char** words) {
    Vec2 size{1280, 860};
    std::string folder = "/tmp", language = "en", data;
    int frame_ms = 33;
    bool phone = false, pad = false, fresh = false, classic = false;
    Map maker;
    const auto size_of = [](const std::string& text) { return Vec2{std::stof(text), std::stof(text.substr(text.find('x') + 1))}; };
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i], value = word.substr(std::min(word.size(), word.find('=') + 1));
        if (word.starts_with("--size=")) size = size_of(value);
        else if (word.starts_with("--lang=")) language = value;
        else if (word.starts_with("--maker=")) maker.set(value.substr(0, value.find('=')), value.substr(value.find('=') + 1));
        else if (word.starts_with("--data=")) data = value;
        else if (word.starts_with("--frame=")) frame_ms = std::stoi(value);
        else if (word == "--phone") phone = true;
        else if (word == "--pad") pad = true;
        else if (word == "--new") fresh = true;
        else if (word == "--classic") classic = true;
        else folder = word;
    }
    std::optional<ScratchFolder> player;
    if (data.empty()) player.emplace();
    else setenv("ZELVARIN_DATA", data.c_str(), 1);
    Headless display(size);
    display.set_phone(phone);
    display.set_pad(pad);
    auto services = std::make_unique<Services>();
    if (!fresh) {
        settle_in();
        Settings->nick = "NOVA";
        Settings->nick_chosen = true;
    }
    if (maker.size()) set_maker_values(maker);
    Settings->shell_ui = !classic;
    I18n->set_language(language);
    auto& main = scene.root().add<MainScreen>();
    main.start();
    display.set_frame_ms(frame_ms);

    const auto wait = [&display](int ms) {
        for (const int64_t until = now_ms() + ms; now_ms() < until;) {
            display.frame();
            if (Net->is_connected_to_server()) std::this_thread::sleep_for(std::chrono::milliseconds(33));
        }
    };
    wait(1500);
    for (std::string line; std::getline(std::cin, line) && main.alive();) {
        const std::string what = line.substr(0, line.find(' ')), rest = line.size() > what.size() ? line.substr(what.size() + 1) : "";
        const std::vector<std::string> parts = split(rest, ' ');
        if (what == "click") {
            Control* found = nullptr;              // a button before what only says the same
            scene.root().walk([&](Control& control) {
                if (control.visible() && words_of(control).find(rest) != std::string::npos && (dynamic_cast<Button*>(&control) || !dynamic_cast<Button*>(found))) found = &control;
                return control.visible();
            });
            if (found) display.click(*found);
            else std::cout << "nothing says: " << rest << '\n';
        } else if (what == "key") {
            for (const std::string& name : parts) display.press(name.size() == 1 ? Key(name[0]) : name == "enter" ? Key::enter : name == "escape" ? Key::escape : name == "left" ? Key::left
                : name == "right" ? Key::right : name == "up" ? Key::up : name == "down" ? Key::down : name == "space" ? Key::space : Key::tab), display.frame();
        } else if (what == "act") {
            for (const std::string& name : parts) display.press(name), display.frame();
        } else if (what == "at") display.click({std::stof(parts[0]), std::stof(parts[1])});
        else if (what == "drag") display.drag({std::stof(parts[0]), std::stof(parts[1])}, {std::stof(parts[2]), std::stof(parts[3])});
        else if (what == "type") display.type(rest);
        else if (what == "size") display.resize(size_of(rest));
        else if (what == "wait") wait(std::stoi(rest));
        else if (what == "shot") save(display.picture(), fmt("%s/%s.png", folder, rest));
        else if (what == "say") scene.root().walk([](Control& control) {
            if (const std::string text = words_of(control); control.visible() && !text.empty()) std::cout << "  | " << text << '\n';
            return control.visible();
        });
        else if (what == "play") {
            BlockBot search{1, 5, 3, Random(5)};
            const int pace = parts.size() > 1 ? std::stoi(parts[1]) : 900;
            for (const int64_t until = now_ms() + 1000 * std::stoi(parts[0]); now_ms() < until && Game->in_game;) {
                wait(pace);
                if (!Game->can_act()) continue;
                search.field = Game->field;
                const auto to = search.choose_placement(Game->active.type).value_or(BlockBot::Placement{Game->active.rot, Game->active.col});
                for (int turns = 0; turns < 4 && Game->active.rot != to.rot; ++turns) display.press("rotate_cw"), display.frame();
                for (int steps = 0; steps < 12 && Game->active.col != to.col; ++steps) display.press(Game->active.col < to.col ? "move_right" : "move_left"), display.frame();
                display.press("hard_drop");
                display.frame();
            }
        }
        display.frame();
        display.frame();
        std::cout << "--" << std::endl;           // done, for a program that steers
    }
    scene.root().clear();
    display.frame();
    services.reset();
}
