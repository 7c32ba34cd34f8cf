#include "ui/fight/fighter_picker.h"
#include "core/palette.h"
#include "game/fighters.h"
#include "net/net.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "ui/fight/fighter_view.h"
#include "ui/fight/pugilox.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/toasts.h"
#include "ui/kit/popups.h"

static constexpr float FACE = 120;

static Button& add_fighter(Control& to, const std::string& key) {
    const FighterSuper& super = Fighters::super_of(key);
    auto& column = to.add<Column>(2);
    auto& stage = column.add();
    stage.set_min_size({FACE, FACE});
    stage.place(Align::center, Align::start);
    if (file_exists(Fighters::face(key))) stage.add<PictureBox>(load_soon(Fighters::face(key))).set_radius(8);
    else stage.add<FighterView>().set_skin(key, false);
    auto& button = neon_button(column, upper(key), Palette->NEON_CYAN);
    button.set_tooltip(fmt("%s — %s", tr(std::string(super.name)), tr(std::string(super.to_caster))));
    const auto add = [&column](std::string_view text, const Ink& ink) {
        auto& label = add_wrapped(column, tr(std::string(text)), ink);
        label.set_align(Align::center, Align::start);
        label.set_min_size({FACE, 0});
        label.set_max_width(FACE + 20);
    };
    add(super.name, {.size = 12, .color = legible(Palette->NEON_MAGENTA, Palette->BG_PANEL)});
    add(super.to_caster, small_ink(12));
    return button;
}

void open_fighter_picker(MainScreen& main) {
    const std::vector<std::string>& roster = Fighters::roster();
    if (roster.empty()) return main.toasts->status(tr("Fighter art is missing from this build."));
    // Short on phones, where the title would reach the ✕
    Dialog& dialog =
        main.popups->make_dialog(is_phone() ? Text("CHOOSE FIGHTER") : Text("CHOOSE YOUR FIGHTER"), Palette->NEON_CYAN);
    auto& grid = dialog.content().add<Grid>(1, Vec2{10, 14});
    fit_to_window(grid, [&grid, faces = int(roster.size())] {
        const int room = int((scene.size().x - 90) / (FACE + 24));
        grid.set_columns(std::clamp((faces + 1) / 2, 1, std::max(1, room)));
    });
    grid.place(Align::center, Align::start);
    for (const std::string& key : roster)
        add_fighter(grid, key).pressed.connect(&dialog, [&main, &dialog, key] {
            main.pugilox->pick(key);
            dialog.remove();
        });
}
