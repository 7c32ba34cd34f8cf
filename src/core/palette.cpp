#include "core/palette.h"
#include "base/random.h"
#include "core/settings.h"
#include "core/themes.h"
#include "core/web_lite.h"
#include "platform/system/files.h"
#include <algorithm>

static constexpr const char *DEFAULT_THEME = "Synthwave", *DEFAULT_BACKDROP = "assets/images/backdrop.jpg",
                            *DEFAULT_LOGO = "assets/images/logo.png", *MONO_LOGO = "assets/images/logo_mono.png",
                            *DEFAULT_MUSIC = "assets/audio/music/synthwave_theme.ogg",
                            *DEFAULT_AMBIENT = "assets/audio/music/connect_ambient.ogg";

static bool is_mode_theme(std::string_view name) {
    return std::find(MODE_THEMES.begin(), MODE_THEMES.end(), name) != MODE_THEMES.end();
}
static std::string present(std::string_view path, std::string_view otherwise = {}) {
    return std::string(!path.empty() && file_exists(path) ? path : otherwise);
}

PaletteStore::PaletteStore() { apply_theme(DEFAULT_THEME); }
const Theme& live_theme() { return *find_theme(Palette->current_theme); }

void PaletteStore::apply_theme(std::string_view name) {
    if (name == "Random") {
        std::vector<std::string_view> candidates;
        for (const Theme& t : THEMES)
            if (!theme_locked(t.name) && !theme_hidden(t.name) && !is_mode_theme(t.name)) candidates.push_back(t.name);
        name = candidates.empty() ? DEFAULT_THEME : candidates[size_t(Random().range(0, int(candidates.size()) - 1))];
    }
    const Theme* found = theme_hidden(name) ? nullptr : find_theme(name);
    const Theme& theme = found ? *found : *find_theme(DEFAULT_THEME);
    current_theme = theme.name;

    BG_DEEP = theme.bg;
    BG_PANEL = theme.panel;
    GRID_LINE = theme.grid;
    NEON_MAGENTA = theme.magenta;
    NEON_PINK = theme.pink;
    NEON_CYAN = theme.cyan;
    NEON_PURPLE = theme.purple;
    NEON_ORANGE = theme.orange;
    NEON_YELLOW = theme.yellow;
    TEXT_BRIGHT = theme.text;
    TEXT_DIM = theme.dim;
    const auto& b = theme.blocks;
    BLOCK_COLORS = {CLEAR, b[0], b[1], b[2], b[3], b[4]};
    PLAYER_ACCENTS = theme.seats;

    backdrop = present(theme.backdrop);
    backdrop_tint = {};
    if (backdrop.empty() && !theme.procedural) {
        backdrop = DEFAULT_BACKDROP;
        backdrop_tint = theme.tint;
    }
    const Logo own = logo_of(theme);
    logo = own.path;
    logo_tint = own.tint;
    music = present(theme.music, DEFAULT_MUSIC);
    ambient = present(theme.ambient, DEFAULT_AMBIENT);
    block_style = theme.block_style;
    chrome = theme.chrome;
    field_bg = present(theme.field_bg);
    block_sheet = present(theme.block_sheet).empty() ? Picture() : load_picture(theme.block_sheet);
    sblock_sheet = present(theme.sblock_sheet).empty() ? Picture() : load_picture(theme.sblock_sheet);
    theme_changed.emit();
}

std::vector<std::string> PaletteStore::theme_names() const {
    std::vector<std::string> names;
    for (const Theme& t : THEMES)
        if (!theme_hidden(t.name) && !is_mode_theme(t.name)) names.emplace_back(t.name);
    return names;
}

bool PaletteStore::theme_hidden(std::string_view name) const {
    if (std::find(HIDDEN_THEMES.begin(), HIDDEN_THEMES.end(), name) != HIDDEN_THEMES.end()) return true;
    return WebLite::on() && std::find(WEB_THEMES.begin(), WEB_THEMES.end(), name) == WEB_THEMES.end();
}

bool PaletteStore::theme_locked(std::string_view name) const {
    for (const auto& [theme, achievement] : ACHV_THEMES) {
        if (theme != name) continue;
        return !Settings
            || std::find(Settings->solo_achv.begin(), Settings->solo_achv.end(), achievement)
                   == Settings->solo_achv.end();
    }
    return false;
}

std::string PaletteStore::theme_track(std::string_view name, std::string_view kind) const {
    if (name == DEFAULT_THEME) return kind == "music" ? DEFAULT_MUSIC : DEFAULT_AMBIENT;
    const Theme* theme = find_theme(name);
    return theme ? present(kind == "music" ? theme->music : theme->ambient) : std::string();
}

PaletteStore::Logo PaletteStore::logo_of(const Theme& theme) {
    if (const std::string own = present(theme.logo); !own.empty()) return {own, {}};
    return {theme.logo_mono ? present(MONO_LOGO, DEFAULT_LOGO) : DEFAULT_LOGO, theme.logo_tint};
}
