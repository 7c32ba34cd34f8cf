// Records what a player hears, at the volumes of a new player:
// listen SCENE FILE.wav [SECONDS] [--theme=NAME] [--silent]
// Scenes: menu: moving about the front screen. solo: a quick round with four rows at once. specials: against CPU
// players. ends: rounds of our own host, from the count-down to a victory and a defeat. lobby: chat with pings. music:
// a track alone, in danger, crossfaded, and where it begins again.
// silent: with both volumes at 0.
#include "app/services.h"
#include "core/audio.h"
#include "core/palette.h"
#include "core/settings.h"
#include "core/themes.h"
#include "game/game.h"
#include "net/net.h"
#include "net/net_server.h"
#include "support/game_server.h"
#include "support/scratch_folder.h"
#include "support/settled.h"
#include "support/sheet.h"
#include "ui/connect/connection.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/popups.h"
#include "ui/lobby/lobby.h"
#include <cstring>
#include <thread>

namespace {

struct Hearing : Headless {
    Hearing() : Headless({640, 430}) {}   // what is heard counts, not the picture

    void pass(double seconds) {   // servers and decoders take real time
        for (int frames = int(seconds * 60); frames > 0; --frames) {
            frame();
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        keep();
    }
    template <class F> void wait_until(F done) {
        for (int frames = 0; !done() && frames < 3000; ++frames) pass(1 / 60.);
    }
    void keep() {
        const auto heard = take_sound();
        tape.insert(tape.end(), heard.begin(), heard.end());
    }
    double at() const { return double(tape.size()) / 88200; }

    std::vector<float> tape;
};

void save_wav(const std::vector<float>& samples, const std::string& path) {
    const auto size = uint32_t(samples.size() * 4);
    // RIFF, 32-bit floats
    const uint32_t head[] = {0x46464952, size + 36, 0x45564157, 0x20746d66, 16, 3 | 2 << 16, 44100, 44100 * 8,
        8 | 32 << 16, 0x61746164, size};
    std::string file(sizeof head + size, 0);
    std::memcpy(file.data(), head, sizeof head);
    std::memcpy(file.data() + sizeof head, samples.data(), size);
    write_file(std::filesystem::absolute(path).string(), file);
}

void menu(Hearing& player, MainScreen&, double seconds) {
    for (int step = 0; player.at() < seconds; ++step) {
        player.press(step % 7 < 4 ? "ui_down" : "ui_right");
        player.pass(1.5);
        if (step % 20 == 19) Palette->apply_theme(step % 40 == 19 ? "Aurelin" : "Synthwave");
    }
}

void solo(Hearing& player, MainScreen& main, double seconds) {   // 2.5 pieces a second, each removed at once
    Game->start_local_game({.specials = false});
    main.screens->show_game();
    for (int pieces = 1; player.at() < seconds; ++pieces) {
        player.press("rotate_cw");
        player.pass(0.2);
        player.press("hard_drop");
        player.pass(0.2);
        if (pieces % 20 == 0) Game->lines_event.emit(4, {18, 19, 20, 21});
        else if (pieces % 4 == 0) Game->lines_event.emit(1, {21});
        if (pieces % 2 == 0) Game->field = {};
    }
}

void specials(Hearing& player, MainScreen& main, double seconds) {
    constexpr int OTHERS = 5;
    Game->start_local_game({.bots = OTHERS});
    main.screens->show_game();
    Game->autopilot.take_over();
    for (int step = 0; player.at() < seconds; ++step) {
        if (Game->dead || !Game->playing) {
            player.pass(5);
            Game->start_local_game({.bots = OTHERS});
            main.screens->show_game();
            Game->autopilot.take_over();
        }
        if (step % 2) player.press("special_fire");
        if (step % 20 == 19)
            for (int from = 0; from < OTHERS; ++from) Game->garbage_added.emit(2);   // from all at once
        player.pass(1);
    }
}

void ends(Hearing& player, MainScreen& main, double seconds) {
    NetServer server;
    if (!server.start(0, "127.0.0.1")) return;
    Net->connect_to_server("127.0.0.1", server.port(), "NOVA", "", Protocol::MODE_ZELVARIN);
    player.wait_until([&] { return main.lobby->showing(); });
    for (bool wins = true; player.at() < seconds; wins = !wins) {
        player.pass(3);
        for (const char* line : {"Game starting in 3", "Game starting in 2", "Game starting in 1", "Go!"}) {
            Net->pline.emit(0, line);
            player.pass(1);
        }
        Net->send_startgame(true);
        player.wait_until([] { return Game->playing; });
        Game->autopilot.take_over();
        player.pass(12);
        if (wins) Game->end_game(true);
        else
            for (int drops = 0; !Game->dead && drops < 80; ++drops) {
                player.press("hard_drop");
                player.pass(0.1);
            }
        player.pass(7);
        Net->send_startgame(false);
        player.pass(1);
        main.screens->show_room();
    }
}

void music(Hearing& player, MainScreen&, double seconds) {
    Audio->play_music();
    player.pass(10);
    Audio->set_music_danger(true);
    player.pass(10);
    Audio->set_music_danger(false);
    player.pass(10);
    Audio->crossfade_track(std::string(find_theme("Aurelin")->music));
    player.pass(10);
    Audio->crossfade_track();
    while (player.at() < seconds) player.pass(1);
}

void lobby(Hearing& player, MainScreen& main, double seconds) {
    GameServer server;
    server.join("Bram");
    server.join("Kelda", "duel");
    main.connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
    player.wait_until([&] { return main.lobby->showing(); });
    player.pass(4);
    for (int step = 0; player.at() < seconds; ++step) {
        if (step % 3 == 0) server.say("Bram", "@Nova are you there?");
        else if (step % 3 == 1) server.say("Kelda", "/msg Nova come over");
        else server.say("Bram", "nice round");
        player.pass(4);
    }
}

}

int main(int count, char** words) {
    const std::string scene_name = count > 1 ? words[1] : "menu", file = count > 2 ? words[2] : "heard.wav";
    std::string theme = "Synthwave";
    double seconds = 120;
    bool silent = false;
    for (int i = 3; i < count; ++i) {
        const std::string word = words[i];
        if (word.starts_with("--theme=")) theme = word.substr(8);
        else if (word == "--silent") silent = true;
        else seconds = std::stod(word);
    }
    Hearing player;
    const ScratchFolder own;
    auto services = std::make_unique<Services>();
    Settings->nick = "Nova";
    Settings->shell_ui = false;   // the classic menus
    Settings->nick_chosen = true;
    if (silent) Settings->sfx_volume = Settings->music_volume = 0;
    take_sound();
    auto& main = scene.root().add<MainScreen>();
    settle_in();
    main.start();
    Palette->apply_theme(theme);
    player.pass(1);
    while (main.popups->back()) player.pass(0.5);
    if (scene_name == "menu") menu(player, main, seconds);
    else if (scene_name == "solo") solo(player, main, seconds);
    else if (scene_name == "specials") specials(player, main, seconds);
    else if (scene_name == "ends") ends(player, main, seconds);
    else if (scene_name == "lobby") lobby(player, main, seconds);
    else if (scene_name == "music") music(player, main, seconds);
    player.keep();
    save_wav(player.tape, file);
    scene.root().clear();
    player.frame();
    services.reset();
}
