// Draws how fighters strike, on the stage alone, without a round. Each fighter gets a film strip:
// blow_sheet FOLDER [FIGHTER…] [--hits=chip|kd|sup|none] [--on=vex] [--size=475x520] [--step=60]
// hits: the kind of blow; none: both wait. step: milliseconds from picture to picture.
#include "game/fighters.h"
#include "platform/controls/controls.h"
#include "support/command_line.h"
#include "support/services.h"
#include "support/settled.h"
#include "support/sheet.h"
#include "ui/fight/versus_hud.h"

int main(int count, char** words) {
    const CommandLine options(count, words);
    const std::string hits = options.text("hits", "chip"), on = options.text("on", "vex"),
                      folder = options.words.empty() ? "/tmp" : options.words[0];
    const int step = int(options.number("step", 60));
    const GameServices services;
    for (const std::string& skin :
        options.words.size() > 1 ? std::vector(options.words.begin() + 1, options.words.end()) : Fighters::roster()) {
        const FighterSkin* const known = Fighters::skin(skin);
        if (!known) continue;
        PlainScreen display(options.size({475, 520}));
        display.set_frame_ms(20);
        Table table;
        table.our_slot = 1;
        table.players = {{1, {.nick = upper(skin)}}, {2, {.nick = upper(on)}}};
        table.versus_mode = true;
        table.vs_seats = {1, 2};
        table.vs_round = 1;
        table.vs_chars = {{1, known->fighter}, {2, on}};
        table.vs_costumes = {{1, skin}};
        table.vs_arena = "temple";
        Net->show_table(table);
        auto& stage = scene.root().add<VersusHud>();
        stage.anchor({0, 0, 1, 1});
        settle_in();
        display.advance_ms(500);   // pictures come from jobs
        const FighterSuper& super = Fighters::super_of(known->fighter);
        if (hits == "sup") Net->vs_fx.emit(std::string(super.kind), super.on_self ? 1 : 2, 8000);
        if (hits != "none") Net->vs_event.emit(hits, 2, hits == "chip" ? 4 : 20);
        for (int i = 0; i < 24; ++i) {
            display.advance_ms(step);
            save(display.picture(), fmt("%s/%s_%s_%02d.png", folder, skin, hits, i));
        }
        stage.remove();
        display.frame();
    }
}
