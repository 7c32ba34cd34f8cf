#include "ui/connect/full_game.h"
#include "core/palette.h"
#include "platform/system/system.h"
#include "ui/kit/popups.h"

bool only_in_full_game(Popups& popups, const std::string& feature) {
    if (feature.empty()) return false;
    auto& dialog = popups.make_dialog("IN THE FULL GAME", Palette->NEON_YELLOW);
    dialog.set_width(360);
    add_wrapped(dialog.content(),
        tr("%s is in the full Zelvarin download. It is free on Windows, Linux and Android, and your nick and rating come with you.",
            tr(feature)),
        {.size = phone_or(17, 15), .color = Palette->TEXT_BRIGHT});
    if (const std::string page = WebLite::full_game_url(); !page.empty())
        dialog.button("Get the full game", Palette->NEON_YELLOW).pressed.connect(&dialog, [&dialog, page] {
            open_url(page);
            dialog.remove();
        });
    dialog.button("Not now", Palette->NEON_CYAN).pressed.connect(&dialog, [&dialog] { dialog.remove(); });
    return true;
}
