// Saves pictures of the classic settings, the front menu and the designer of death fields:
// settings_shots FOLDER [--theme=NAME] [--size=1280x860] [--phone] [--language=de] [--ui=140]
#include "app/services.h"
#include "core/cosmetics.h"
#include "core/i18n.h"
#include "core/settings.h"
#include "support/scratch_folder.h"
#include "support/settled.h"
#include "support/sheet.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/popups.h"
#include "ui/settings/death_fields.h"
#include "ui/settings/settings_pages.h"
#include <thread>

int main(int count, char** words) {
    const auto option = [&](std::string_view name, std::string otherwise) {
        for (int i = 2; i < count; ++i)
            if (std::string_view(words[i]).starts_with(name)) return std::string(words[i] + name.size());
        return otherwise;
    };
    const std::string folder = count > 1 ? words[1] : "/tmp", size = option("--size=", "1280x860");
    const ScratchFolder player;
    Headless display({float(atoi(size.c_str())), float(atoi(size.c_str() + size.find('x') + 1))});
    display.set_phone(option("--phone", "no").empty());
    display.set_frame_ms(50);
    const Services services;
    Settings->nick = "Nova";
    Settings->nick_chosen = true;
    Settings->shell_ui = false;
    Settings->theme = option("--theme=", "Synthwave");
    Settings->ui_size = atoi(option("--ui=", "0").c_str());
    I18n->set_language(option("--language=", "en"));
    auto& main = scene.root().add<MainScreen>();
    settle_in();
    main.start();
    int number = 0;
    const auto shoot = [&](const std::string& name) {
        for (int i = 0; i < 12; ++i) {             // pictures come from jobs, which take real time
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            display.frame();
        }
        save(display.picture(), fmt("%s/%02d_%s.png", folder, ++number, name));
    };
    display.frame();
    while (main.popups->back()) display.frame();
    shoot("front");
    for (const SettingsPage& page : SETTINGS_PAGES) {
        main.screens->show_settings(std::string(page.title));
        shoot(lower(page.title));
    }
    DeathFields::keep("Mine", CosmeticStore::preset_cells("heart"));
    Settings->cos_death_field = "user:Mine";
    DeathFields::show_designer(main);
    shoot("designer");
    DeathFields::show_editor(main, "Mine", {});
    shoot("editor");
    scene.root().clear();
    display.frame();
}
