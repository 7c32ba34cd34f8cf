// Plays a round alone without a display and saves pictures to look at:
// play_shots FOLDER [SECONDS…] [--theme=NAME] [--size=1920x1080] [--cpu=5] [--still] [--watch] [--keys] [--wheel] [--over=won|lost] [--online] [--drop]
//     [--phone] [--solo=marathon] [--raid] [--frame=stone] [--specials=18] [--lang=de]
// still: nobody plays; else a CPU player steers our well. watch: only the others; keys: the card of a pause; wheel: quick messages;
// over: the end of the round; online: in a room of our own host, with chat; drop: every piece falls where it is, until we are out;
// raid: seat 7 is its boss; specials: so many are held
#include "app/services.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net_server.h"
#include "support/settled.h"
#include "support/sheet.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/play/game_view.h"
#include "ui/play/ingame_chat.h"
#include <thread>

int main(int count, char** words) {
    std::string folder = "/tmp", theme = "Synthwave", over, solo, frame = "none", language = "en";
    Vec2 size{1280, 860};
    std::vector<int> seconds;
    bool still = false, watch = false, keys = false, wheel = false, online = false, drop = false;
    bool phone = false, raid = false;
    int cpu = 5, specials = 0;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        if (word.starts_with("--theme=")) theme = word.substr(8);
        else if (word.starts_with("--size=")) size = {std::stof(word.substr(7)), std::stof(word.substr(word.find('x') + 1))};
        else if (word.starts_with("--cpu=")) cpu = std::stoi(word.substr(6));
        else if (word.starts_with("--over=")) over = word.substr(7);
        else if (word.starts_with("--solo=")) solo = word.substr(7);
        else if (word.starts_with("--frame=")) frame = word.substr(8);
        else if (word.starts_with("--lang=")) language = word.substr(7);
        else if (word.starts_with("--specials=")) specials = std::stoi(word.substr(11));
        else if (word == "--phone") phone = true;
        else if (word == "--raid") raid = true;
        else if (word == "--online") online = true;
        else if (word == "--drop") still = drop = true;
        else if (word == "--still") still = true;
        else if (word == "--watch") watch = true;
        else if (word == "--keys") keys = true;
        else if (word == "--wheel") wheel = true;
        else if (const auto number = whole_number(word)) seconds.push_back(int(*number));
        else folder = word;
    }
    if (seconds.empty()) seconds = {3, 20};

    Headless display(size);
    display.set_phone(phone);
    auto services = std::make_unique<Services>();
    Settings->nick = "NOVA";
    Settings->nick_chosen = true;
    Settings->cos_frame = frame;
    I18n->set_language(language);
    auto& main = scene.root().add<MainScreen>();
    settle_in();
    main.start();
    Palette->apply_theme(theme);                   // locked ones too
    display.frame();
    Game->round_seed = 7;
    NetServer server;
    if (online && server.start(0, "127.0.0.1")) {
        Net->connect_to_server("127.0.0.1", server.port(), "NOVA", "", Protocol::MODE_ZELVARIN);
        for (int i = 0; i < 3000 && !Game->playing; ++i) {
            if (i % 100 == 99) Net->send_startgame(true);
            display.frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        main.ingame_chat->game_chat(IngameChat::gmsg_bb(2, "KITE", "good luck everybody :fire:"));
        main.ingame_chat->set_open(true);
    } else Game->start_local_game(cpu, solo.empty(), solo);
    if (raid) {
        Net->raid_active = true;
        Net->raid_hull = 700, Net->raid_hull_max = 1000;
        Net->players[RAID_BOSS].nick = "OVERSEER";
        Game->ensure_opp(RAID_BOSS);
        Net->raid_state.emit(700, 1000, 1, 0, 0, 0, 0);
    }
    for (int i = 0; i < specials; ++i) Game->inventory.push_back(Protocol::FIRST_SPECIAL + i % 16);
    main.screens->show_game();
    display.set_frame_ms(50);                      // drawing is slow without a graphics card
    if (!still) Game->enable_netbot();
    int passed = 0;
    for (const int second : seconds) {
        for (; passed < second * 20; ++passed) {
            if (drop) Game->hard_drop();
            if (!still && passed % 40 == 39) display.press("special_fire");
            display.frame();
        }
        if (watch) main.game_view->show_only_others(true);
        if (keys) main.game_view->open_key_card();
        if (!over.empty()) Game->end_game(over == "won");
        if (wheel) main.ingame_chat->open_wheel();
        for (int i = 0; i < 20; ++i) display.frame();
        save(display.picture(), fmt("%s/play_%03d.png", folder, second));
    }
    scene.root().clear();
    display.frame();
    services.reset();
}
