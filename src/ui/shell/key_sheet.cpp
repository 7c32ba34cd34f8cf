#include "ui/shell/key_sheet.h"
#include "core/palette.h"
#include "core/steering.h"
#include "platform/system/window.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/popups.h"

static void add_keys(Control& to, Text heading, const std::vector<std::pair<std::string, std::string>>& keys) {
    auto& column = to.add<Column>(6);
    Ink ink = strong_ink(13);
    ink.color = legible(Palette->NEON_YELLOW, Palette->BG_PANEL);
    column.add<Label>(std::move(heading), ink);
    auto& grid = column.add<Grid>(2, Vec2{14, 3});
    for (const auto& [key, meaning] : keys) {
        grid.add<Label>(key, strong_ink(13));
        grid.add<Label>(meaning, quiet_ink(13));
    }
}

void open_key_sheet(MainScreen& main, bool in_lobby) {
    std::vector<std::pair<std::string, std::string>> menus{{tr("Arrow keys"), tr("Move around the page")},
        {tr("Enter / Space"), tr("Select")}, {tr("Esc"), tr("Back")},
        {tr("Page Up / Page Down"), tr("Previous / next tab")}, {tr("Tab"), tr("Side menu / page")},
        {"Alt+Enter", tr("Full screen")}, {tr("? or F1"), tr("This sheet")}};
    if (argument("--perf")) menus.insert(menus.end() - 1, {"F3", tr("Performance overlay")});
    if (in_lobby) menus.insert(menus.begin() + 3, {"Ctrl+F", tr("Search the chat")});
    std::vector<std::pair<std::string, std::string>> game;
    for (const auto& [action, label] : SteeringValues::ACTIONS)
        if (const int code = steering().keycode_for(action)) game.push_back({key_name(code), tr(label)});
    game.push_back({"T", tr("Chat, in a game")});

    Dialog& sheet = main.popups->make_dialog("KEYBOARD SHORTCUTS", Palette->NEON_CYAN);
    auto& columns = sheet.content().add<Strip>(Strip::across, 34);
    fit_to_window(columns, [&columns] { columns.set_way(phone_is_upright() ? Strip::down : Strip::across); });
    add_keys(columns, "MENUS", menus);
    add_keys(columns, "IN A GAME", game);
    add_wrapped(sheet.content(), "Change the game's keys in Settings > Controls. Any key closes this.", small_ink());
    sheet.first_look.connect(&sheet, [&sheet](Event& e) {
        if ((e.kind != Event::key_down || e.repeat) && e.kind != Event::press) return;
        e.used = true;
        sheet.dismiss();
    });
}
