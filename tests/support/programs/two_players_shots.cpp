// Plays a match of two on one device without a display and saves pictures to look at:
// two_players_shots FOLDER [setup|count|play|clear|blackout|end|result|paused …] [--across] [--size=1280x860] [--phone] [--lang=de] [--theme=NAME] [--frame=ID] [--clear=STYLE] [--pad] [--at=0.1,0.2]
// Without names: all of them. at: seconds after which each is taken, counted from where it begins
#include "app/services.h"
#include "base/clock.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "support/sheet.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/whats_new.h"
#include "ui/kit/popups.h"
#include "ui/solo/two_players.h"
#include <cstdio>

namespace {

void fill(LocalVersus::Player& p, int top, int hole) {
    for (int row = top; row <= 22; ++row)
        for (int col = 1; col <= 12; ++col) p.board.field[size_t(Protocol::idx(col, row))] = uint8_t(col == hole + row % 3 ? 0 : (col + 2 * row) % 5 + 1);
}
void set_up(LocalVersus& match, const std::string& name) {
    auto& [one, two] = match.players;
    fill(one, 15, 4);
    fill(two, 10, 6);
    one.board.field[size_t(Protocol::idx(2, 18))] = 14;
    two.board.field[size_t(Protocol::idx(9, 16))] = 9;
    one.held = 6;
    if (match.rules.specials) one.board.inventory = {8, 14, 10, 18, 6}, two.board.inventory = {12};
    one.level = 3;
    if (name == "blackout") {
        two.fog = 8;
        one.board.shield = true;
        one.board.shield_t = 12;
    }
    if (name == "clear")
        for (LocalVersus::Player* p : {&one, &two})
            for (int row = p == &one ? 19 : 20; row <= 22; row += p == &one ? 1 : 3)
                for (int col = 1; col <= 12; ++col) p->board.field[size_t(Protocol::idx(col, row))] = uint8_t(col % 5 + 1);
    if (name == "end" || name == "result") fill(two, 1, 6);
}

}

int main(int count, char** words) {
    std::string folder = "/tmp", theme = "Synthwave", language = "en", frame = "none", clear = "default";
    Vec2 size{1280, 860};
    std::vector<std::string> scenes;
    std::vector<float> moments;
    bool phone = false, across = false, pad = false;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i], value = word.substr(std::min(word.size(), word.find('=') + 1));
        if (word.starts_with("--theme=")) theme = value;
        else if (word.starts_with("--size=")) size = {std::stof(value), std::stof(value.substr(value.find('x') + 1))};
        else if (word.starts_with("--lang=")) language = value;
        else if (word.starts_with("--frame=")) frame = value;
        else if (word.starts_with("--clear=")) clear = value;
        else if (word.starts_with("--at=")) for (const std::string& second : split(value, ',')) moments.push_back(std::stof(second));
        else if (word == "--phone") phone = true;
        else if (word == "--across") across = true;
        else if (word == "--pad") pad = true;
        else if (i == 1) folder = word;
        else scenes.push_back(word);
    }
    if (scenes.empty()) scenes = {"setup", "count", "play", "clear", "blackout", "end", "result", "paused"};
    if (moments.empty()) moments = {0.3f};

    Headless display(size);
    display.set_phone(phone);
    display.set_pad(pad);
    auto services = std::make_unique<Services>();
    Settings->nick_chosen = true;
    Settings->tutorial_seen = true;
    Settings->tips_startup = false;
    Settings->whatsnew_seen = WHATS_NEW_ID;
    Settings->cos_frame = frame;
    Settings->cos_clear_fx = clear;
    Settings->fx_cascade = clear == "default";
    I18n->set_language(language);
    Palette->apply_theme(theme);
    auto& main = scene.root().add<MainScreen>();
    main.start();
    display.frame();
    const auto wait = [&](float seconds) {
        for (const int64_t until = now_ms() + int64_t(1000 * seconds); now_ms() < until;) display.frame();
    };
    for (const std::string& name : scenes) {
        if (name == "setup") {
            if (across) display.send({.kind = Event::press, .finger = 0, .at = {1, 1}}), display.send({.kind = Event::release, .finger = 0, .at = {1, 1}}), display.frame();
            main.two_players->open();
        } else {
            main.two_players->start({}, across);
            display.frame();
            display.set_frame_ms(100);
            if (name != "count") wait(3.1f);
            display.set_frame_ms(16);
            LocalVersus& match = *main.two_players->match();
            if (name != "count") set_up(match, name);
            if (name == "paused") display.press(Key::escape);
            if (name == "clear" || name == "end" || name == "result") match.hard_drop(0), match.hard_drop(1);
            if (name == "result") wait(3);
        }
        float passed = 0;
        for (const float moment : moments) {
            wait(moment - passed);
            passed = moment;
            save(display.picture(), fmt("%s/%s_%02d.png", folder, name, int(std::round(100 * moment))));
            std::printf("%-8s %5.2f s  draw calls %d\n", name.c_str(), moment, int(draw_calls.last()));
        }
        main.popups->close_all();
        main.screens->show_front();
        wait(0.1f);
    }
    scene.root().clear();
    display.frame();
    services.reset();
}
