// Everything around a fight, on a scripted server: saves a picture of the fighters' page, the dialogs, the card and the count.
// fight_tour FOLDER [--size=1280x860] [--phone] [--theme=NAME] [--language=de] [--only=WORD] [--me=jolt]
#include "app/services.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/controls/controls.h"
#include "support/game_server.h"
#include "support/scratch_folder.h"
#include "support/settled.h"
#include "support/sheet.h"
#include "ui/connect/connection.h"
#include "ui/fight/fighter_picker.h"
#include "ui/fight/pugilox.h"
#include "ui/fight/training.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/pager.h"
#include "ui/kit/popups.h"
#include "ui/play/game_over.h"
#include "ui/shell/shell.h"
#include <thread>

int main(int count, char** words) {
    std::map<std::string, std::string> options;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        const size_t at = word.find('=');
        if (!word.starts_with("--")) options["folder"] = word;
        else options[word.substr(2, at == word.npos ? at : at - 2)] = at == word.npos ? "1" : word.substr(at + 1);
    }
    const auto option = [&options](const std::string& name, const std::string& otherwise) { return options.contains(name) ? options[name] : otherwise; };
    const std::string size = option("size", "1280x860"), me = option("me", "jolt");

    const ScratchFolder player;
    Headless display({std::stof(size), std::stof(size.substr(size.find('x') + 1))});
    if (options.contains("phone")) display.set_phone(true);
    Settings.start();
    Settings->nick = "NOVA";
    Settings->nick_chosen = Settings->pugilox_intro_seen = true;
    Settings->preferred_fighter = me;
    Settings->fighter_record = {{me, Map{{"games", 41}, {"wins", 27}}}};
    auto services = std::make_unique<Services>();
    I18n->set_language(option("language", "en"));
    Palette->apply_theme(option("theme", "Synthwave"));
    auto& main = scene.root().add<MainScreen>();
    settle_in();
    main.start();
    int shots = 0;
    const auto wait = [&display](int ms) {
        for (int i = 0; i < ms; i += 50) {         // pictures come from jobs
            display.advance_ms(50);
            std::this_thread::sleep_for(std::chrono::milliseconds(4));
        }
    };
    const auto shoot = [&](const std::string& name, int ms = 600) {
        wait(ms);
        if (name.find(option("only", "")) != std::string::npos) save(display.picture(), fmt("%s/%02d_%s.png", option("folder", "/tmp"), ++shots, name));
    };
    const auto close = [&main] { while (main.popups->back()) {} };

    close();
    main.shell->go("fighter");
    shoot("page");
    main.shell->rebuild_page();
    if (auto* looks = dynamic_cast<Button*>(main.find("looks"))) looks->press();
    main.pugilox->pick("random");
    main.shell->refresh();
    shoot("page_random");
    main.pugilox->pick(me);
    main.training->open();
    Pager* pager = nullptr;
    main.walk([&pager](Control& control) { return pager = pager ? pager : dynamic_cast<Pager*>(&control), true; });
    for (int page = 0; page < 4 && pager; ++page) {
        pager->go(page);
        shoot(fmt("training_%d", page + 1));
    }
    close();
    open_fighter_picker(main);
    shoot("picker");
    close();

    main.training->start_match();
    shoot("card", 1200);
    shoot("card_2", 700);
    shoot("ready", 300);
    shoot("fight", 800);
    main.game_over->leave();

    GameServer server;
    server.join("Bea", "ring");
    server.rooms["ring"] = {.desc = "Fights", .versus = true};
    Settings->h2h_add("Bea", true);
    Settings->h2h_add("Bea", true);
    Settings->h2h_add("Bea", false);
    server.add_profile("Bea", 1640);
    server.act("Bea", "vschar lynx");
    main.connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
    wait(1000);
    Net->match_waiting.emit(true, 75, "Pugilox");
    shoot("waiting");
    Net->match_waiting.emit(false, -1, "Pugilox");
    Net->join_channel("ring");
    shoot("room", 1000);
    main.screens->show_lobby();
    shoot("classic_room");
    server.send_all("pline 0 Game starting in 3");
    shoot("server_card", 900);
    server.act("Bea", "startgame");
    shoot("server_fight", 1500);
    for (int i = 0; i < 2; ++i) server.act("Bea", "vskd");
    wait(1500);
    Palette->apply_theme("Emerald");
    shoot("server_fight_in_green", 100);
    server.send_all("vsround 1 -1 30000");
    shoot("server_fight_paused", 800);
    server.act("Bea", "endgame");
    wait(300);
    server.rooms["show"] = {.desc = "Others fight", .versus = true};
    for (const char* nick : {"Cid", "Dan"}) server.join(nick, "show");
    server.act("Cid", "vschar vex");
    server.act("Dan", "vschar bulwark");
    server.act("Cid", "startgame");
    server.act("Cid", "vsmeter 70");
    Net->join_channel("show");
    wait(1500);
    server.act("Dan", "vskd");
    shoot("watching", 450);
    shoot("watching_on", 700);
    scene.root().clear();
    display.frame();
    services.reset();
}
