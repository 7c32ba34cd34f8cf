// Draws the lobby with people in it: lobby_sheet FOLDER [--theme=NAME] [--size=1280x860] [--phone] [--style=0 to 4] [--log]
#include "app/services.h"
#include "core/palette.h"
#include "core/settings.h"
#include "net/net.h"
#include "support/game_server.h"
#include "support/scratch_folder.h"
#include "support/settled.h"
#include "support/sheet.h"
#include "ui/connect/connection.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/popups.h"
#include "ui/lobby/composer.h"
#include "ui/lobby/friends.h"
#include "ui/lobby/lobby.h"
#include "ui/lobby/pm_convos.h"
#include "ui/lobby/search_bar.h"

int main(int count, char** words) {
    std::string folder = ".", theme = "Synthwave";
    Vec2 size{1280, 860};
    bool phone = false, log = false;
    int style = 1;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        if (word.starts_with("--theme=")) theme = word.substr(8);
        else if (word.starts_with("--size=")) size = {std::stof(word.substr(7)), std::stof(word.substr(word.find('x') + 1))};
        else if (word.starts_with("--style=")) style = std::stoi(word.substr(8));
        else if (word == "--phone") phone = true;
        else if (word == "--log") log = true;
        else folder = word;
    }
    Headless program(size);
    program.set_phone(phone);
    const ScratchFolder own;
    auto services = std::make_unique<Services>();
    Settings->theme = theme;
    Palette->apply_theme(theme);
    Settings->nick = "Nova";
    Settings->shell_ui = false;                   // the classic menus
    Settings->nick_chosen = true;
    Settings->partyline_style = style;
    Settings->modern_chat = !log;
    Settings->motd_mode = "card";
    Settings->friend_nicks = {"Kelda", "Bram"};

    GameServer server;
    server.motd = {"Welcome to the Storm Cup server!", "New here? Type /help, or join #duel for a quick match."};
    server.rooms["lobby"].topic = "Storm Cup tonight, 21:00 - best of five - sign up with /storm";
    server.rooms["SRS_Cookies"] = {.desc = "SRS rotation, no specials"};
    server.rooms["Raid"] = {.desc = "A raid against the big one"};
    server.join("Kristallw\xe4" "chter", "lobby", "Night_Shift");
    server.join("Milena_85");
    server.join("Bram", "lobby", "Night_Shift");
    server.join("ferrovipathe");
    server.join("Kelda", "duel");

    auto& main = scene.root().add<MainScreen>();
    settle_in();
    main.start();
    const auto wait = [&program](int frames) { for (int i = 0; i < frames; ++i) program.frame(); };
    wait(3);
    main.connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
    for (int i = 0; i < 2000 && !main.lobby->showing(); ++i) wait(1);
    wait(60);
    while (main.popups->back()) wait(20);
    const auto shoot = [&](const std::string& name) {
        program.advance_ms(400);
        save(program.picture(), folder + "/lobby_" + name + ".png");
    };
    server.say("Milena_85", "who threw that Block Quake in the last second? :cry:");
    server.say("Kristallw\xe4" "chter", "Das war ich. Entschuldigung, Revanche?");
    server.say("ferrovipathe", "@Nova that **double bomb** into left gravity was filthy");
    server.say("ferrovipathe", "who's in for #SRS_Cookies after this one? https://example.org/storm.");
    server.say("Bram", "/away tea");
    server.send("Nova", "winlist tNight_Shift;1240 pMilena_85;980 pNova;410 pferrovipathe;75");
    server.act("ferrovipathe", "typing");
    wait(90);
    main.chat_composer->submit("gg! one more, then sleep. Promise.");
    server.act("ferrovipathe", "typing");
    wait(30);
    shoot("room");
    server.say("Kelda", "/msg Nova are you coming to the duel room?");
    server.say("Kelda", "/msg Nova I'll wait there");
    wait(60);
    main.chat_composer->field()->type("/po");
    wait(10);
    shoot("typing");
    main.chat_composer->field()->set_text("");
    main.pm_convos->open("Kelda");
    wait(30);
    main.chat_composer->submit("In five minutes!");
    wait(30);
    shoot("private");
    main.pm_convos->show({});
    main.lobby->search->open();
    wait(10);
    static_cast<TextField*>(scene.focus())->type("who");
    wait(30);
    shoot("search");
    main.lobby->search->close();
    main.friends->open();
    wait(60);
    shoot("friends");
    scene.root().clear();
    program.frame();
    services.reset();
}
