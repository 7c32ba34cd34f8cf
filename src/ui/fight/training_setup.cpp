// The choices before a training: who fights whom, what the CPU fighter does, how long it lasts, and where.
#include "core/palette.h"
#include "core/settings.h"
#include "game/fighters.h"
#include "platform/system/files.h"
#include "ui/connect/full_game.h"
#include "ui/fight/training.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/pager.h"
#include "ui/kit/popups.h"
#include "ui/solo/game_setup.h"

namespace {

constexpr const char* WHAT_IT_DOES[] = {"dummy", "stack", "fight"};

int place_of(const std::string& key, const std::vector<std::string>& in) {   // 0: not there
    return int(std::find(in.begin(), in.end(), key) - in.begin()) % int(std::max<size_t>(1, in.size()));
}

Choice& add_stages(
    Column& page, const std::vector<std::string>& arenas, const std::vector<std::string>& names, int picked) {
    Choice& stage = add_option(add_options(page), "Stage", names, picked);
    auto& picture = page.add<PictureBox>(Picture(), Fit::cover);
    picture.set_radius(8);
    picture.expand();
    const auto show = [&picture, &stage, arenas] {
        const std::string file = Fighters::arena(arenas[size_t(std::max(0, stage.picked()))]);
        picture.set_picture(file_exists(file) ? load_soon(file) : Picture());
    };
    show();
    stage.chosen.connect(&picture, show);
    return stage;
}

}

void Training::open() {
    if (only_in_full_game(*_main.popups, WebLite::solo_out("pugilox"))) return;
    const Map& saved = Settings->fight_train;
    const FightTraining::Choices last = FightTraining::choices(saved, Settings->preferred_fighter);
    std::vector<std::string> fighters{"random"}, arenas{"training", "random"}, fighter_names{"Random"},
        arena_names{"Training Room", "Random"};
    for (const std::string& key : Fighters::roster()) {
        fighters.push_back(key);
        fighter_names.push_back(upper(key));
    }
    for (const std::string& key : Fighters::arenas()) {
        arenas.push_back(key);
        arena_names.push_back(Fighters::arena_name(key));
    }

    Dialog& dialog = _main.popups->make_dialog("PUGILOX TRAINING", Palette->NEON_MAGENTA);
    auto& pager = dialog.content().add<Pager>();
    fit_to_window(pager, [&pager] {
        const float height = phone_or(320, 300);
        pager.set_page_size(
            {phone_or(540, 520), phone_lies_flat() ? std::clamp(scene.size().y - 210, 170.f, height) : height});
    });
    const auto head = [](Column& page, Text text) {
        add_wrapped(page, std::move(text), dialog_ink(Palette->NEON_CYAN)).set_align(Align::center);
    };

    auto& who = pager.add_page();
    add_wrapped(who, "Practice Supers, taunts and combos offline, against a CPU you set up. Nothing here is rated.",
        quiet_ink(phone_or(16, 14)));
    Strip& pair = add_options(who);
    const int own = Settings->fighter_random
                      ? 0
                      : std::max(int(fighters.size() > 1), place_of(Settings->preferred_fighter, fighters));
    const Choice& fighter = add_option(pair, "Your fighter", fighter_names, own);
    const Choice& cpu_fighter = add_option(pair, "CPU fighter", fighter_names, place_of(last.cpu_fighter, fighters));

    auto& cpu = pager.add_page();
    head(cpu, "THE CPU");
    Strip& skill = add_options(cpu);
    const Choice& does =
        add_option(skill, "What it does", {"Stands still", "Stacks, never attacks", "Fights back"}, int(last.cpu));
    const Choice& level =
        add_option(skill, "CPU level", {"Beginner", "Easy", "Normal", "Hard", "Insane"}, last.skill.level - 1);

    auto& match = pager.add_page();
    head(match, "THE MATCH");
    Strip& rules = add_options(match);
    const Choice& speed =
        add_option(rules, "CPU speed", {"Very slow", "Slow", "Normal", "Fast", "Very fast"}, last.skill.speed - 1);
    const Choice& health =
        add_option(rules, "Health", {"Refills, no knockouts", "Best of 3 rounds"}, last.endless ? 0 : 1);

    auto& place = pager.add_page();
    head(place, "THE ARENA");
    const Choice& stage = add_stages(place, arenas, arena_names, place_of(last.arena, arenas));

    Button& go = dialog.button("START", Palette->NEON_CYAN);
    go.pressed.connect(this, [&, this, fighters, arenas] {
        const std::string mine = fighters[size_t(fighter.picked())], cpu_key = fighters[size_t(cpu_fighter.picked())];
        Settings->fight_train = {{"bot_mode", WHAT_IT_DOES[does.picked()]}, {"level", level.picked() + 1},
            {"speed", speed.picked() + 1}, {"cpu_fighter", cpu_key == "random" ? "" : cpu_key},
            {"endless", health.picked() == 0}, {"arena", arenas[size_t(stage.picked())]}};
        Settings->fighter_random = mine == "random";
        if (!Settings->fighter_random) Settings->preferred_fighter = mine;
        Settings->save_settings();
        dialog.remove();
        start();
    });
    dialog.button("BACK", Palette->TEXT_DIM).pressed.connect(&dialog, &Popup::dismiss);
    later(&go, [&go] { go.take_focus(); });
}
