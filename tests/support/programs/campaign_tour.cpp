// Goes through the campaign's screens without a display and saves pictures to look at:
// campaign_tour FOLDER [PAGE…] [--size=1280x860] [--phone] [--lang=de] [--ep=5] [--won=4]
// Pages: season briefing basics intel squad wipe intro bumper count pause result lost card film. won: how many missions the player has won
#include "app/services.h"
#include "core/i18n.h"
#include "core/settings.h"
#include "game/episode.h"
#include "game/game.h"
#include "game/runner.h"
#include "support/scratch_folder.h"
#include "support/settled.h"
#include "support/sheet.h"
#include "ui/frame/screens.h"
#include "ui/campaign/palisar.h"
#include "ui/campaign/wipe.h"
#include "ui/frame/main_screen.h"
#include <cstdio>
#include <set>

int main(int count, char** words) {
    std::string folder = "/tmp", language = "en";
    Vec2 size{1280, 860};
    bool phone = false;
    int episode = -1, won = 4;
    std::set<std::string> pages;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i], value = word.substr(std::min(word.size(), word.find('=') + 1));
        if (word.starts_with("--size=")) size = {std::stof(value), std::stof(value.substr(value.find('x') + 1))};
        else if (word.starts_with("--lang=")) language = value;
        else if (word.starts_with("--ep=")) episode = std::stoi(value) - 1;
        else if (word.starts_with("--won=")) won = std::stoi(value);
        else if (word == "--phone") phone = true;
        else if (i == 1) folder = word;
        else pages.insert(word);
    }
    const ScratchFolder player;
    Headless display(size);
    display.set_phone(phone);
    auto services = std::make_unique<Services>();
    Settings->nick = "NOVA";
    Settings->nick_chosen = Settings->palisar_intro_seen = true;

    I18n->set_language(language);
    int left = won;
    for (int e = 0; e < Episode::count(); ++e) {
        Settings->episode_seen.set(Episode::episode(e)["id"].text(), true);
        for (const Value& mission : Episode::episode(e)["missions"].list())
            if (left-- > 0) {
                Settings->episode_stars.set(mission["id"].text(), 1 + left % 3);
                Settings->episode_medals.set(mission["id"].text(), left % 4);
            }
    }
    auto& main = scene.root().add<MainScreen>();
    settle_in();
    main.start();
    display.set_frame_ms(50);
    display.frame();
    Palisar& campaign = *main.palisar;
    campaign.start();
    if (episode >= 0) campaign.switch_episode(episode - campaign.ep);
    const auto shot = [&](const std::string& name, int ms) {
        display.advance_ms(ms);
        save(display.picture(), fmt("%s/%s.png", folder, name));
    };
    const auto wants = [&](const char* page) { return pages.empty() || pages.contains(page); };
    if (wants("season")) shot("season", 300);
    const int number = std::clamp(won - 3 * campaign.ep, 0, 2);
    int page = 0;
    for (const char* name : {"briefing", "basics", "intel", "squad"}) {
        if (name == std::string("basics") && won > 0) continue;
        if (wants(name)) {
            campaign.briefing(number);
            campaign.brief.page = page;
            main.screens->rebuild();
            shot(name, 200);
            display.advance_ms(5000);
            shot(name, 50);
        }
        ++page;
    }
    if (wants("bumper")) {
        Settings->episode_seen = {};
        campaign.switch_episode(0);
        display.advance_ms(600);
        display.press(Key::enter);
        shot("bumper", 1600);
        Settings->episode_seen.set("e1", true);
        display.press(Key::enter);
        display.advance_ms(400);
    }
    if (wants("card")) {
        campaign.play_ending();
        display.advance_ms(600);
        display.press(Key::enter);                 // past the films
        shot("card", 2600);
    }
    if (wants("wipe") || wants("intro") || wants("count") || wants("pause") || wants("result") || wants("lost")) {
        campaign.briefing(number);
        campaign.start_mission();
        if (wants("wipe")) shot("wipe", 200);
        bool counted = false;
        const auto says_go = [] {
            for (Control* const one : scene.root().child(0).children())
                if (dynamic_cast<GoCount*>(one)) return true;
            return false;
        };
        const auto says = [&] { return Game->in_game && !Game->episode_held(); };
        for (int i = 0; i < 30; ++i) display.advance_ms(50);
        for (int i = 0; i < 400 && !says(); ++i) {
            display.advance_ms(50);
            if (i == 60) display.press(Key::enter);
            if (i == 110) display.press(Key::enter);
            if (i == 20 && wants("intro")) shot("intro", 50);
            if (const bool counts = says_go(); counts && wants("count") && !std::exchange(counted, true)) shot("count", 500);
        }
        display.advance_ms(1500);
        if (wants("pause")) {
            display.press(Key::escape);
            shot("pause", 400);
            display.press(Key::escape);
            display.advance_ms(200);
        }
        if (wants("result") || wants("lost")) {
            const auto rules = Runner::running();
            for (int i = 0; i < 200 && !rules->done; ++i) {
                if (wants("lost")) rules->on_topout(*Game.operator->());
                else rules->on_clear(*Game.operator->(), 4, {19, 20, 21, 22});
            }
            shot(wants("lost") ? "lost" : "result", 4200);
        }
    }
    scene.root().clear();
    display.frame();
    services.reset();
}
