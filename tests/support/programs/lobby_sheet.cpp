// Draws the lobby with people in it: lobby_sheet FOLDER [--size=1280x860] [--phone] [--theme=NAME] [--language=de]
// [--only=WORD] [--style=0 to 4] [--log]
#include "net/net.h"
#include "support/game_server.h"
#include "support/shots.h"
#include "ui/connect/connection.h"
#include "ui/lobby/composer.h"
#include "ui/lobby/friends.h"
#include "ui/lobby/lobby.h"
#include "ui/lobby/pm_convos.h"
#include "ui/lobby/search_bar.h"

int main(int count, char** words) {
    Shots shots(count, words);
    Settings->shell_ui = false;
    Settings->partyline_style = int(shots.options.number("style", 1));
    Settings->modern_chat = !shots.options.has("log");
    Settings->motd_mode = "card";
    Settings->friend_nicks = {"Kelda", "Bram"};
    auto& main = shots.open();

    GameServer server;
    server.motd = {"Welcome to the Storm Cup server!", "New here? Type /help, or join #duel for a quick match."};
    server.rooms["lobby"].topic = "Storm Cup tonight, 21:00 - best of five - sign up with /storm";
    server.rooms["SRS_Cookies"] = {.desc = "SRS rotation, no specials"};
    server.rooms["Raid"] = {.desc = "A raid against the big one"};
    server.join("Kristallw\xe4"
                "chter",
        "lobby", "Night_Shift");
    server.join("Milena_85");
    server.join("Bram", "lobby", "Night_Shift");
    server.join("ferrovipathe");
    server.join("Kelda", "duel");

    main.connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
    shots.wait_until([&main] { return main.lobby->showing(); });
    shots.advance_ms(1000);
    while (main.popups->back()) shots.frame();
    server.say("Milena_85", "who threw that Block Quake in the last second? :cry:");
    server.say("Kristallw\xe4"
               "chter",
        "Das war ich. Entschuldigung, Revanche?");
    server.say("ferrovipathe", "@Nova that **double bomb** into left gravity was filthy");
    server.say("ferrovipathe", "who's in for #SRS_Cookies after this one? https://example.org/storm.");
    server.say("Bram", "/away tea");
    server.send("Nova", "winlist tNight_Shift;1240 pMilena_85;980 pNova;410 pferrovipathe;75");
    server.act("ferrovipathe", "typing");
    shots.advance_ms(1500);
    main.chat_composer->submit("gg! one more, then sleep. Promise.");
    server.act("ferrovipathe", "typing");
    shots.advance_ms(500);
    shots.shoot("room");
    server.say("Kelda", "/msg Nova are you coming to the duel room?");
    server.say("Kelda", "/msg Nova I'll wait there");
    shots.advance_ms(1000);
    main.chat_composer->field()->type("/po");
    shots.advance_ms(160);
    shots.shoot("typing");
    main.chat_composer->field()->set_text("");
    main.pm_convos->open("Kelda");
    shots.advance_ms(500);
    main.chat_composer->submit("In five minutes!");
    shots.advance_ms(500);
    shots.shoot("private");
    main.pm_convos->show({});
    main.lobby->search->open();
    shots.advance_ms(160);
    static_cast<TextField*>(scene.focus())->type("who");
    shots.advance_ms(500);
    shots.shoot("search");
    main.lobby->search->close();
    main.friends->open();
    shots.advance_ms(1000);
    shots.shoot("friends");
}
