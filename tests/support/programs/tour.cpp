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
#include "support/game_server.h"
#include "support/scratch_folder.h"
#include "support/settled.h"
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
        const std::string shown = tr(words);       // in the tour's language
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
    void press_at(Vec2 place, int held_ms = 50) {  // by mouse or finger
        const int finger = is_phone() ? 1 : Event::MOUSE;
        if (!is_phone()) send({.kind = Event::move, .at = place});
        send({.kind = Event::press, .finger = finger, .at = place, .button = 1});
        advance_ms(held_ms);
        send({.kind = Event::release, .finger = finger, .at = place, .button = 1});
        wait(300);
    }
    bool tap(std::string_view words, int held_ms = 50) {
        Control* const at = find(words);
        if (!at) {
            std::cout << "not found: " << words << "\n";
            return false;
        }
        if (const auto* area = at->above<ScrollArea>())          // it may have to be scrolled there
            for (int i = 0; i < 40 && !Rect({}, area->size()).has(at->rect_in(*area).center()); ++i) {
                send({.kind = Event::wheel, .at = area->rect_in(scene.root()).center(), .moved = {0, at->rect_in(*area).y < 0 ? 1.f : -1.f}});
                frame();
            }
        press_at(at->rect_in(scene.root()).center(), held_ms);
        return true;
    }
    void fill(std::string_view field, const std::string& text) {   // the one below that caption
        Control* const caption = find(field);
        if (!caption) return;
        press_at(caption->rect_in(scene.root()).at() + Vec2{20, 60});
        send({.kind = Event::key_down, .key = Key('a'), .ctrl = true});
        frame();
        type(text);
        frame();
    }
    template <class F> bool wait_until(F done) {   // servers answer in real time
        for (int i = 0; i < 200 && !done(); ++i) wait(20);
        return done();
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
    Settings->shell_ui = false;                   // the classic menus
    Settings->theme = option(count, words, "--theme=", "Synthwave");
    {
        const Services services;
        I18n->set_language(option(count, words, "--language=", "en"));
        settle_in();
        scene.root().add<MainScreen>().start();
        tour.shoot("front_menu");
        tour.stop("connect", {"CONNECT"});
        tour.stop("host", {"CONNECT", "HOST A GAME"});
        const char* const solo = is_phone() ? "PLAY OFFLINE" : "PLAY SOLO";
        tour.stop("solo", {solo});
        tour.stop("records_solo", {solo, "SELECT"});   // the achievements come first
        if (tour.tap(solo) && tour.tap("view")) tour.shoot("solo_grid");
        tour.back();                               // it opens as a grid from now on
        tour.stop("solo_daily", {solo, "DAILY PUZZLE"});
        tour.stop("solo_map", {solo, "MAP"});
        tour.stop("solo_opponents", {solo, "PURE"});
        for (const char* step : {solo, "MARATHON", "START"}) tour.tap(step);
        tour.wait(6000);
        tour.shoot("solo_round");
        tour.back();
        tour.tap("BACK TO MENU");
        if (tour.tap("SETTINGS"))
            for (const char* tab : {"Display", "Effects", "Audio", "Gameplay", "Controls", "Chat", "Online", "Looks", "About"})
                if (tour.tap(tab)) tour.shoot(std::string("settings_") + tab);
        tour.tap("Looks");
        if (tour.tap("ⓘ")) tour.shoot("info");
        tour.tap("Got it");
        tour.tap("Display");
        if (tour.tap("theme")) tour.shoot("themes_grid");
        if (tour.tap("view")) tour.shoot("themes");
        tour.back();
        tour.back();

        for (const char* step : {"CONNECT", "HOST A GAME", "START HOSTING"}) tour.tap(step);
        tour.wait_until([] { return Net->our_slot > 0; });
        tour.shoot("lobby");
        tour.tap("START GAME");
        tour.wait_until([] { return Game->playing; });
        tour.wait(4000);
        tour.shoot("round");
        tour.back();
        tour.shoot("pause");
        tour.tap("BACK TO THE ROOM");
        tour.tap("DISCONNECT");
        tour.stop("records_replays", {"REPLAYS"});

        GameServer server;                         // with rooms, and others in them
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
        scene.root().clear();
        tour.frame();
    }
}
