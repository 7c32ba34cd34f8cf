// Saves pictures of the classic settings, the front menu and the designer of death fields:
// settings_shots FOLDER [--size=1280x860] [--phone] [--theme=NAME] [--language=de] [--ui=140] [--only=WORD]
#include "core/cosmetics.h"
#include "support/shots.h"
#include "ui/frame/screens.h"
#include "ui/settings/death_fields.h"
#include "ui/settings/settings_pages.h"

int main(int count, char** words) {
    Shots shots(count, words);
    Settings->shell_ui = false;
    auto& main = shots.open();
    shots.shoot("front");
    for (const SettingsPage& page : SETTINGS_PAGES) {
        main.screens->show_settings(std::string(page.title));
        shots.shoot(lower(page.title));
    }
    DeathFields::keep("Mine", CosmeticStore::preset_cells("heart"));
    Settings->cos_death_field = "user:Mine";
    DeathFields::show_designer(main);
    shots.shoot("designer");
    DeathFields::show_editor(main, "Mine", {});
    shots.shoot("editor");
}
