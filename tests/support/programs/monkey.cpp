// Presses, clicks, types, turns and resizes at random, to find what falls over: monkey SEED [STEPS] [--server|--fights]
// fights: one after the other, in training and on a server that tells all sorts of things about them.
// Most telling in a build with SANITIZE=ON. The same seed does the same as long as the screens do.
#include "app/services.h"
#include "base/random.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/themes.h"
#include "support/game_server.h"
#include "support/scratch_folder.h"
#include "net/net.h"
#include "platform/controls/controls.h"
#include "platform/system/headless.h"
#include "support/settled.h"
#include "ui/connect/connection.h"
#include "ui/fight/training.h"
#include "ui/frame/main_screen.h"
#include <iostream>

int main(int count, char** words) {
    const int seed = count > 1 ? std::atoi(words[1]) : 1, steps = count > 2 ? std::atoi(words[2]) : 2000;
    Random dice{uint64_t(seed)};
    const auto any = [&dice](int below) { return dice.range(0, below - 1); };

    Headless player({1280, 860});
    const ScratchFolder own;
    auto services = std::make_unique<Services>();
    GameServer server;
    server.join("Kelda"), server.join("Bram");
    auto& main = scene.root().add<MainScreen>();
    settle_in();
    main.start();
    const bool fights = count > 3 && std::string_view(words[3]) == "--fights";
    server.rooms["ring"] = {.versus = true, .count = 3};
    server.join("Rex", "ring");
    const auto fight = [&] {
        if (any(2)) return main.training->start_match(1 + any(5));
        if (!Net->is_connected_to_server()) main.connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
        for (int i = 0; i < 60; ++i) player.frame();
        Net->join_channel("ring");
        for (int i = 0; i < 20; ++i) player.frame();
        server.act("Rex", "startgame");
    };
    const auto tell = [&] {                        // in any order
        const std::string lines[] = {"vs 2 1 60 1 2 0 0", "vsround 1 1 4000", "vsround 1 -1 9000", "vsround 1 -2 3000", "vsmatch 2", "vsfx mirror 1 8000", "vsfx brimstone 2 8000", "vsev kd 1 200",
            "vsev sup 7 20", "vscombo 2 5 4", "vstaunt 1 1800", "vschar 1 vex", "vschar 2 nobody", "vscostume 1 vex_vampire", "vsarena nowhere", "pline 0 Game starting in 3", "pline 0 Game starting in 1", "vsmode 0",
            "vsmode 1", "vslobby 0", "mwait 1 5 ring", "mwait 0", "vsmeter 2 100", "endgame"};
        server.send_all(lines[any(int(std::size(lines)))]);
    };
    if (count > 3 && !fights) main.connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);

    constexpr Key KEYS[]{Key::enter, Key::escape, Key::space, Key::tab, Key::left, Key::right, Key::up, Key::down, Key::backspace, Key::f1, Key('z'),
        Key('c'), Key('1'), Key('2'), Key('d'), Key('t')};
    for (int step = 0; step < steps && main.alive(); ++step) {
        if (fights && step % 120 == 0) fight();
        if (fights && any(3) == 0) tell();
        const int what = any(100);
        if (what < 50) {
            const Key key = KEYS[any(int(std::size(KEYS)))];
            player.hold(key);
            for (int i = any(4); i > 0; --i) player.frame();
            player.release(key);
        } else if (what < 85) {
            std::vector<Control*> buttons;
            scene.root().walk([&buttons](Control& control) {
                if (control.visible() && (dynamic_cast<Button*>(&control) || dynamic_cast<TextField*>(&control))) buttons.push_back(&control);
                return control.visible();
            });
            player.click(buttons.empty() || !any(5) ? Vec2(float(any(1280)), float(any(860)))
                                                    : buttons[size_t(any(int(buttons.size())))]->rect_in(scene.root()).center());
        } else if (what < 90) {
            const int button = any(15);
            player.send({.kind = Event::pad_down, .button = button});
            player.frame();
            player.send({.kind = Event::pad_up, .button = button});
        }
        else if (what < 92) player.resize({float(400 + any(900)), float(300 + any(700))});
        else if (what < 94) player.type("hello [b]");
        else if (what < 95) Palette->apply_theme(THEMES[size_t(any(int(THEMES.size())))].name);
        else if (what < 96) I18n->set_language(any(2) ? "de" : "en");
        else player.send({.kind = Event::wheel, .at = {float(any(1280)), float(any(860))}, .moved = {0, any(2) ? 1.f : -1.f}});
        for (int i = 1 + (any(8) ? 0 : any(20)); i > 0; --i) player.frame();
    }
    scene.root().clear();
    player.frame();
    services.reset();
    std::cout << "seed " << seed << " done\n";
}
