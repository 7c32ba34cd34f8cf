#include "ui/frame/theme_guest.h"
#include "core/palette.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/scenes/backdrop.h"

ThemeGuest::~ThemeGuest() {
    if (_main.alive()) give_back();
}

void ThemeGuest::wear(std::string_view theme, Color tint) {
    if (Palette->current_theme != _worn) {   // may be a theme that the player has chosen since the last call
        _before = Palette->current_theme;
        _tint_before = Palette->backdrop_tint;
    }
    _apply(std::string(theme), tint);
    _worn = Palette->current_theme;   // may be another theme, if the browser's game lacks the wanted one
}
void ThemeGuest::give_back() {
    const std::string worn = std::exchange(_worn, {});
    if (!worn.empty() && Palette->current_theme == worn) _apply(_before, _tint_before);
}

void ThemeGuest::_apply(const std::string& theme, Color tint) {
    if (Palette->current_theme != theme) Palette->apply_theme(theme);
    else if (Palette->backdrop_tint == tint) return;
    Palette->backdrop_tint = tint;
    _main.backdrop->apply_theme();
}
