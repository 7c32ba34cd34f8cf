// The whole game without a display, played by commands from standard input, one a line:
//   click WORDS   key NAME   act ACTION   at X Y   drag X Y X Y   type WORDS   wait MS   size 844x390
//   play S [PIECE_MS]: a CPU player steers for so many seconds   say: all that is written   shot NAME: a picture
//   go PAGE: of the arcade shell, as "settings/audio"   toast WORDS: the note of an achievement
//   keyboard PIXELS: the height of a phone's keyboard, 0 to close it
// X and Y are places in the picture. With --phone, `click`, `at` and `drag` are fingers; with --pad, `act` and `play`
// press the pad's buttons.
// by_hand FOLDER [--size=1280x860] [--phone] [--pad] [--language=de] [--classic] [--new] [--data=FOLDER]
//     [--server=HOST] [--frame=33] [--host] [--join=ADDRESS]
// new: a player who starts the game for the first time. data: the player's folder, to go on another time. server: the
// maker's own server. host, join: as the game's own switches.
#include "app/services.h"
#include "base/clock.h"
#include "core/i18n.h"
#include "core/maker.h"
#include "core/settings.h"
#include "game/block_bot.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/system/window.h"
#include "support/command_line.h"
#include "support/scratch_folder.h"
#include "support/settled.h"
#include "support/sheet.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/toasts.h"
#include "ui/kit/kit.h"
#include "ui/shell/shell.h"
#include <iostream>
#include <thread>

static std::string words_of(Control& control) {
    if (auto* label = dynamic_cast<Label*>(&control)) return label->text();
    if (auto* button = dynamic_cast<Button*>(&control)) return button->text();
    if (auto* rich = dynamic_cast<RichText*>(&control)) return rich->text();
    return {};
}

int main(int count, char** words) {
    const CommandLine options(count, words);
    const std::string folder = options.words.empty() ? "/tmp" : options.words[0], data = options.text("data"),
                      home = options.text("server");
    std::optional<ScratchFolder> player;
    if (data.empty()) player.emplace();
    else setenv("ZELVARIN_DATA", data.c_str(), 1);
    for (const char* one : {"host", "join"})
        if (options.has(one)) arguments.push_back(fmt("--%s=%s", one, options.text(one)));
    Vec2 size = options.size({1280, 860});
    Headless display(size);
    display.set_phone(options.has("phone"));
    display.set_pad(options.has("pad"));
    auto services = std::make_unique<Services>();
    if (!options.has("new")) {
        settle_in();
        Settings->nick = "Nova";
        Settings->nick_chosen = true;
    }
    if (!home.empty()) set_maker_values({{"home_server", home}});
    Settings->shell_ui = !options.has("classic");
    I18n->set_language(options.text("language", "en"));
    auto& main = scene.root().add<MainScreen>();
    main.start();
    display.set_frame_ms(int(options.number("frame", 33)));

    const auto wait = [&display](int ms) {
        for (const int64_t until = now_ms() + ms; now_ms() < until;) {
            display.frame();
            if (Net->is_connected_to_server()) std::this_thread::sleep_for(std::chrono::milliseconds(33));
        }
    };
    const auto drag = [&](Vec2 from, Vec2 to) {
        constexpr int STEPS = 8;
        if (!options.has("phone")) return display.drag(from, to);
        display.send({.kind = Event::press, .finger = 0, .at = from, .button = 1});
        display.frame();
        for (int i = 1; i <= STEPS && from != to; ++i) {
            const Vec2 step = (to - from) * (1.f / STEPS);
            display.send({.kind = Event::move, .finger = 0, .at = from + step * float(i), .moved = step, .button = 1});
            display.frame();
        }
        display.send({.kind = Event::release, .finger = 0, .at = to, .button = 1});
    };
    const auto tap = [&](Vec2 at) { options.has("phone") ? drag(at, at) : display.click(at); };
    const auto act = [&](std::string_view action) {
        const auto bound = bindings.find(action);
        if (options.has("pad") && bound != bindings.end())
            for (const Input& input : bound->second) {
                if (input.kind != Input::pad_button) continue;
                display.send({.kind = Event::pad_down, .button = input.code});
                display.send({.kind = Event::pad_up, .button = input.code});
                return display.frame();
            }
        display.press(action);
        display.frame();
    };
    wait(1500);
    for (std::string line; std::getline(std::cin, line) && main.alive();) {
        const std::string what = line.substr(0, line.find(' ')),
                          rest = line.size() > what.size() ? line.substr(what.size() + 1) : "";
        const std::vector<std::string> parts = split(rest, ' ');
        const auto place = [&parts, &size](size_t first) {   // phones enlarge the pictures
            return Vec2{std::stof(parts[first]), std::stof(parts[first + 1])} * (scene.size().x / size.x);
        };
        if (what == "click") {
            Control* found = nullptr;   // a button is preferred to other controls with the same words
            scene.root().walk([&](Control& control) {
                const std::string text = words_of(control);
                if (control.visible()
                    && (text.find(rest) != std::string::npos || text.find(tr(rest)) != std::string::npos)
                    && (dynamic_cast<Button*>(&control) || !dynamic_cast<Button*>(found)))
                    found = &control;
                return control.visible();
            });
            if (found) tap(found->rect_in(scene.root()).center());
            else std::cout << "nothing says: " << rest << '\n';
        } else if (what == "key") {
            for (const std::string& name : parts)
                display.press(name.size() == 1   ? Key(name[0])
                              : name == "enter"  ? Key::enter
                              : name == "escape" ? Key::escape
                              : name == "left"   ? Key::left
                              : name == "right"  ? Key::right
                              : name == "up"     ? Key::up
                              : name == "down"   ? Key::down
                              : name == "space"  ? Key::space
                                                 : Key::tab),
                    display.frame();
        } else if (what == "act") {
            for (const std::string& name : parts) act(name);
        } else if (what == "at") tap(place(0));
        else if (what == "drag") drag(place(0), place(2));
        else if (what == "type") display.type(rest);
        else if (what == "size") display.resize(size = {std::stof(rest), std::stof(rest.substr(rest.find('x') + 1))});
        else if (what == "wait") wait(std::stoi(rest));
        else if (what == "go") main.shell->go(rest);
        else if (what == "shot") save(display.picture(), fmt("%s/%s.png", folder, rest));
        else if (what == "keyboard") display.set_keyboard_height(std::stof(rest));
        else if (what == "toast") main.toasts->achievement("★", rest);
        else if (what == "say")
            scene.root().walk([](Control& control) {
                if (const std::string text = words_of(control); control.visible() && !text.empty())
                    std::cout << "  | " << text << '\n';
                return control.visible();
            });
        else if (what == "play") {
            BlockBot search{1, 5, 3, Random(5), *Game};
            const int pace = parts.size() > 1 ? std::stoi(parts[1]) : 900;
            for (const int64_t until = now_ms() + 1000 * std::stoi(parts[0]); now_ms() < until && Game->in_game;) {
                wait(pace);
                if (!Game->can_act()) continue;
                search.field = Game->field;
                const auto to = search.choose_placement(Game->active.type)
                                    .value_or(BlockBot::Placement{Game->active.rot, Game->active.col});
                for (int turns = 0; turns < 4 && Game->active.rot != to.rot; ++turns) act("rotate_cw");
                for (int steps = 0; steps < 12 && Game->active.col != to.col; ++steps)
                    act(Game->active.col < to.col ? "move_right" : "move_left");
                act("hard_drop");
            }
        }
        display.frame();
        display.frame();
        std::cout << "--" << std::endl;   // tells a program that steers this one: done
    }
    scene.root().clear();
    display.frame();
    services.reset();
}
