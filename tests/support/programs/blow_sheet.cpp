// Draws how fighters strike, a film strip for each: blow_sheet FOLDER [FIGHTER...] [--hits=chip|kd|sup|none] [--on=vex] [--size=440x600] [--step=60]
// The stage alone, without a round; none: they wait; step: milliseconds from picture to picture.
#include "game/fighters.h"
#include "platform/controls/controls.h"
#include "support/services.h"
#include "support/sheet.h"
#include "ui/fight/versus_hud.h"
#include <thread>

int main(int count, char** words) {
    std::map<std::string, std::string> options;
    std::vector<std::string> names;
    for (const std::string word : std::span(words + 1, size_t(count - 1))) {
        const size_t at = word.find('=');
        if (word.starts_with("--") && at != word.npos) options[word.substr(2, at - 2)] = word.substr(at + 1);
        else names.push_back(word);
    }
    const auto option = [&options](const std::string& name, const std::string& otherwise) { return options.contains(name) ? options[name] : otherwise; };
    const std::string size = option("size", "440x600"), hits = option("hits", "chip"), on = option("on", "vex"), folder = names.empty() ? "/tmp" : names[0];
    const GameServices services;
    names = names.size() > 1 ? std::vector(names.begin() + 1, names.end()) : Fighters::roster();

    for (const std::string& name : names) {
        PlainScreen display({std::stof(size), std::stof(size.substr(size.find('x') + 1))});
        display.set_frame_ms(20);
        Table table;
        table.our_slot = 1;
        table.players = {{1, {.nick = name}}, {2, {.nick = on}}};
        table.versus_mode = true;
        table.vs_seats = {1, 2};
        table.vs_round = 1;
        table.vs_hp = {{1, 100}, {2, 100}};
        const FighterSkin* const known = Fighters::skin(name);
        table.vs_chars = {{1, known ? known->fighter : name}, {2, on}};
        table.vs_costumes = {{1, name}};
        table.vs_arena = Fighters::arenas().at(size_t(std::find(names.begin(), names.end(), name) - names.begin()) % Fighters::arenas().size());
        Net->show_table(table);
        auto& stage = scene.root().add<VersusHud>();
        stage.anchor({0, 0, 1, 1});
        for (int i = 0; i < 50; ++i) {             // pictures come from jobs
            display.frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        if (hits == "sup") Net->vs_fx.emit(std::string(Fighters::super_of(known->fighter).kind), Fighters::super_of(known->fighter).on_self ? 1 : 2, 8000);
        if (hits != "none") Net->vs_event.emit(hits, 2, hits == "chip" ? 4 : 20);
        const int step = std::stoi(option("step", "60")) / 20;
        for (int i = 0; i < 24 * step; ++i) {
            display.frame();
            if (i % step == 0) save(display.picture(), fmt("%s/%s_%s_%02d.png", folder, name, hits, i / step));
        }
        stage.remove();
        display.frame();
    }
}
