#include "ui/lobby/chat_pickers.h"
#include "core/cosmetics.h"
#include "core/looks.h"
#include "core/palette.h"
#include "net/net.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "ui/connect/connection.h"
#include "ui/connect/identify.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/popups.h"
#include "ui/lobby/reactions.h"

static Box picker_box(Color edge, Sides inner) {
    return {.fill = classic_chrome() ? Palette->BG_PANEL.alpha(1) : Color{0.1f, 0.08f, 0.16f, 0.98f},
        .edge = edge,
        .radius = classic_chrome() ? 3.f : 10.f,
        .border = 1,
        .inner = inner};
}
static Button& add_choice(PickerPopup& popup, Control& grid, Vec2 side, int index, const Action<int>& chosen) {
    auto& button = grid.add<Button>();
    Look look = flat_look(Palette->TEXT_BRIGHT, phone_or(34, 20));
    look.hover.box = look.pressed.box = Box{.fill = Palette->NEON_CYAN.alpha(0.18f), .radius = 6};
    button.set_look(look);
    button.set_min_size(side);
    button.pressed.connect(&popup, [&popup, index, chosen] {
        popup.remove();
        chosen(index);
    });
    return button;
}
void open_emoji_picker(MainScreen& main, Control& anchor, Action<int> chosen) {
    auto& popup = main.popups->open<PickerPopup>(0, anchor, picker_box(Palette->NEON_CYAN, {8, 6, 8, 6}));
    auto& grid = popup.card.add<Grid>(is_phone() ? 4 : int(Protocol::REACTIONS.size()), Vec2{2, 2});
    for (const int emoji : Protocol::reaction_display_order())
        add_choice(popup, grid, is_phone() ? Vec2{66, 66} : Vec2{34, 34}, emoji, chosen)
            .set_text(reaction_emoji(emoji));
    if (scene.steering()) focus_first(grid);
}
void open_sticker_picker(MainScreen& main, Control& anchor, Action<int> chosen) {
    auto& popup = main.popups->open<PickerPopup>(0, anchor, picker_box(Palette->NEON_PINK, 8));
    auto& grid = popup.card.add<Grid>(phone_is_upright() ? 4 : 5, Vec2{4, 4});
    const float side = phone_or(84, 62);
    for (int i = 0; i < int(std::size(CosmeticStore::STICKERS)); ++i) {
        const std::string file = CosmeticStore::sticker_file(i);
        if (!file_exists(file)) continue;
        auto& button = add_choice(popup, grid, {side, side}, i, chosen);
        button.set_icon(load_soon(file), side - 12);
        button.set_tooltip(tr(CosmeticStore::STICKERS[i].name));
    }
    if (scene.steering()) focus_first(grid);
}

// ---- Quick commands ----

void show_partyline_menu(MainScreen& main, Vec2 at) {
    static constexpr std::pair<const char*, const char*> COMMANDS[] = {{"List channels", "/list"},
        {"Who's online", "/who"}, {"Message of the day", "/motd"}, {"Server info", "/version"}, {"Uptime", "/uptime"},
        {"Help", "/help"}};
    if (!Net->is_connected_to_server()) return;
    const bool classic = classic_chrome();
    Box box = classic
                ? panel_box()
                : Box{.fill = {0.07f, 0.04f, 0.14f, 0.98f}, .edge = Palette->NEON_CYAN, .radius = 12, .border = 2};
    box.inner = 8;
    auto& popup = main.popups->open<PickerPopup>(0, at, box);
    auto& column = popup.card.add<Column>(4);
    column.add<Label>("QUICK COMMANDS", Ink{.size = phone_or(22, 13), .color = Palette->NEON_MAGENTA});
    std::vector<Grid*> grids;
    const auto add = [&, ground = box.fill](const std::string& text, const Fn& run, Color color = {0.9f, 0.92f, 1}) {
        auto& button = grids.back()->add<Button>(text);
        Look look = flat_look(legible(color, ground), phone_or(25, 14));
        look.hover.box = look.pressed.box =
            Box{.fill = Palette->NEON_CYAN.alpha(0.18f), .radius = 6, .inner = {6, 3, 6, 3}};
        look.hover.text = look.pressed.text = legible({1, 1, 1}, ground);
        button.set_look(look);
        button.set_align(Align::start);
        button.set_min_size({phone_or(250, 190), phone_or(42, 0)});
        button.pressed.connect(&popup, [&popup, run] {
            popup.remove();
            run();
        });
    };
    const auto new_grid = [&] { grids.push_back(&column.add<Grid>(1, Vec2{6, 4})); };
    new_grid();
    for (const auto& [label, command] : COMMANDS) add(label, [command = command] { Net->send_pline(command); });
    column.add<Panel>(Box{.fill = Palette->NEON_CYAN.alpha(0.35f)}).set_min_size({0, 1});
    new_grid();
    if (Net->is_native()) add("🔑  " + tr("Identify…"), [&main] { main.identify->open_dialog(); });
    add("⚙  " + tr("Settings"), [&main] { main.screens->show_settings(); });
    add("⏻  " + tr("Disconnect"), [&main] { main.connection->ask_to_leave(); }, {0.95f, 0.5f, 0.55f});
    for (int columns = 2; columns <= 3 && popup.card.min_height(popup.card.min_width()) > scene.size().y - 16;
        ++columns)
        for (Grid* grid : grids) grid->set_columns(columns);
    focus_first(popup.card);
}
