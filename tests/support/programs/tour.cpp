// Goes by input alone through every screen and dialog of the classic menus, and saves a picture of each:
// tour FOLDER [--size=1280x860] [--phone] [--theme=NAME] [--language=de] [--only=WORD]
#include "game/game.h"
#include "net/net.h"
#include "support/game_server.h"
#include "support/shots.h"
#include <iostream>

namespace {

class Tour : public Shots {
public:
    using Shots::Shots;

    // The topmost button, label or text with these words, or with that name; an empty answer ends the way of this stop.
    static Control* find(std::string_view words) {
        const std::string shown = tr(words);   // in the tour's language
        Control* found = nullptr;
        scene.root().walk([&](Control& control) {
            if (!control.visible()) return false;
            std::string text;
            if (auto* label = dynamic_cast<Label*>(&control)) text = label->text();
            else if (auto* button = dynamic_cast<Button*>(&control)) text = button->text();
            if (text == words || text == shown || control.name == words) found = &control;
            return true;
        });
        return found;
    }
    void press_at(Vec2 place, int held_ms = 50) {   // by mouse or finger
        const int finger = is_phone() ? 1 : Event::MOUSE;
        if (!is_phone()) send({.kind = Event::move, .at = place});
        send({.kind = Event::press, .finger = finger, .at = place, .button = 1});
        advance_ms(held_ms);
        send({.kind = Event::release, .finger = finger, .at = place, .button = 1});
        advance_ms(300);
    }
    bool tap(std::string_view words, int held_ms = 50) {
        Control* const at = find(words);
        if (!at) {
            std::cout << "not found: " << words << "\n";
            return false;
        }
        if (const auto* area = at->above<ScrollArea>())   // scrolls until the control can be seen
            for (int i = 0; i < 40 && !Rect({}, area->size()).has(at->rect_in(*area).center()); ++i) {
                send({.kind = Event::wheel,
                    .at = area->rect_in(scene.root()).center(),
                    .moved = {0, at->rect_in(*area).y < 0 ? 1.f : -1.f}});
                frame();
            }
        press_at(at->rect_in(scene.root()).center(), held_ms);
        return true;
    }
    void fill(std::string_view field, const std::string& text) {   // the field below that caption
        Control* const caption = find(field);
        if (!caption) return;
        press_at(caption->rect_in(scene.root()).at() + Vec2{20, 60});
        send({.kind = Event::key_down, .key = Key('a'), .ctrl = true});
        frame();
        type(text);
        frame();
    }
    void back() {
        if (scene.typing()) {   // the first press only leaves the field
            press("ui_cancel");
            frame();
        }
        press("ui_cancel");
        advance_ms(300);
    }
    // Goes from the front menu along the words of `way`, takes a picture, and goes back.
    void stop(const std::string& name, std::initializer_list<std::string_view> way) {
        if (!wants(name)) return;
        int steps = 0;
        for (std::string_view words : way) {
            if (!tap(words)) break;
            ++steps;
        }
        if (steps == int(way.size())) shoot(name);
        while (steps-- > 0) back();
    }
    // Lets a long part of the tour be left out when --only names none of its pictures.
    bool wants_any(std::initializer_list<const char*> names) const {
        return std::any_of(names.begin(), names.end(), [this](const char* name) { return wants(name); });
    }
};

void play_alone(Tour& tour) {
    const char* const solo = is_phone() ? "PLAY OFFLINE" : "PLAY SOLO";
    tour.stop("solo", {solo});
    tour.stop("records_solo", {solo, "‹", "SELECT"});   // the achievements lie before the games
    if (!tour.wants_any({"solo_grid", "solo_daily", "solo_map", "solo_opponents", "solo_round"})) return;
    if (tour.tap(solo) && tour.tap("view")) tour.shoot("solo_grid");
    tour.back();   // the choice opens as a grid from now on
    tour.stop("solo_daily", {solo, "DAILY PUZZLE"});
    tour.stop("solo_map", {solo, "MAP"});
    tour.stop("solo_opponents", {solo, "PURE"});
    if (!tour.wants("solo_round")) return;
    for (const char* step : {solo, "MARATHON", "START"}) tour.tap(step);
    tour.advance_ms(6000);
    tour.shoot("solo_round");
    tour.back();
    tour.tap("BACK TO MENU");
}

void settings(Tour& tour) {
    for (const char* tab : {"Display", "Effects", "Audio", "Gameplay", "Controls", "Chat", "Online", "Looks", "About"})
        tour.stop(std::string("settings_") + tab, {"SETTINGS", tab});
    tour.stop("info", {"SETTINGS", "Looks", "ⓘ"});
    tour.stop("themes_grid", {"SETTINGS", "Display", "theme"});
    tour.stop("themes", {"SETTINGS", "Display", "theme", "view"});
}

void host(Tour& tour) {
    if (!tour.wants_any({"lobby", "round", "pause"})) return;
    for (const char* step : {"CONNECT", "HOST A GAME", "START HOSTING"}) tour.tap(step);
    tour.wait_until([] { return Net->our_slot > 0; });
    tour.shoot("lobby");
    tour.tap("START GAME");
    tour.wait_until([] { return Game->playing; });
    tour.advance_ms(4000);
    tour.shoot("round");
    tour.back();
    tour.shoot("pause");
    tour.tap("BACK TO THE ROOM");
    tour.tap("DISCONNECT");
}

void join(Tour& tour) {   // a server with rooms, and others in them
    if (!tour.wants_any({"lobby_rooms", "lobby_channels", "rooms", "lobby_players", "records_player"})) return;
    GameServer server;
    server.rooms["pure"] = {.desc = "No specials, just stacking", .pri = 3};
    server.rooms["sniper"] = {.desc = "Specials-only", .pri = 2};
    server.add_profile("Kite", 1510);
    for (const char* nick : {"Kite", "Bram"}) server.join(nick);
    server.join("Wanderer", "pure");
    tour.tap("CONNECT");
    tour.fill("Server", fmt("127.0.0.1:%d", server.port()));
    tour.tap("CONNECT");
    tour.wait_until([] { return !Net->channels.empty(); });
    server.say("Kite", "hi :wave: who plays a round?");
    server.say("Bram", "me, in a minute");
    tour.shoot("lobby_rooms");
    if (Tour::find("# Channels")) tour.tap("# Channels"), tour.shoot("lobby_channels");
    if (tour.tap("⊞  Browse channels")) tour.shoot("rooms");
    tour.back();
    if (Tour::find("👥 Players")) tour.tap("👥 Players"), tour.shoot("lobby_players");
    if (tour.tap("seat 1", 700)) tour.shoot("records_player");
    tour.back();
}

}

int main(int count, char** words) {
    Tour tour(count, words);
    Settings->shell_ui = false;
    tour.open();
    tour.shoot("front_menu");
    tour.stop("connect", {"CONNECT"});
    tour.stop("host", {"CONNECT", "HOST A GAME"});
    play_alone(tour);
    settings(tour);
    host(tour);
    tour.stop("records_replays", {"REPLAYS"});
    join(tour);
}
