#include "core/palette.h"
#include "core/settings.h"
#include "game/achievements.h"
#include "ui/settings/shell_options.h"

static std::string how_to_unlock(std::string_view theme) {
    for (const AchievementTheme& earned : ACHV_THEMES)
        if (earned.theme == theme)
            if (const Achievement* achievement = find_achievement(earned.achievement)) return achievement->description();
    return {};
}
std::vector<Option> ShellOptions::themes() {
    std::vector<Option> all;
    for (const std::string& name : Palette->theme_names()) {
        const bool locked = Palette->theme_locked(name);
        all.push_back({name, name, locked ? how_to_unlock(name) : "", locked});
    }
    all.push_back({"Random", "Random", "A different theme every time Zelvarin starts"});
    return all;
}
std::vector<Option> ShellOptions::music_themes() {
    std::vector<Option> all{{"", "Follow the theme", "The soundtrack of whatever theme is on."}};
    std::vector<std::string> names = Palette->theme_names();
    if (Cosmetics->skin_earned("palisar")) names.push_back("Palisar");
    for (const std::string& name : names)
        if (!Palette->theme_locked(name) && !Palette->theme_track(name, "music").empty()) all.push_back({name, name});
    return all;
}
std::vector<Option> ShellOptions::avatars() {
    std::vector<Option> all = options_of(CosmeticStore::AVATARS);
    for (size_t i = 0; i < all.size(); ++i) all[i].picture = CosmeticStore::avatar_file(int(i));
    return all;
}
std::vector<Option> ShellOptions::death_fields() {
    std::vector<Option> all{{"random", "Random", "A different field each time"}};
    for (const Cosmetic& preset : CosmeticStore::DEATH_PRESETS) all.push_back({"preset:" + std::string(preset.id), std::string(preset.name)});
    for (const Value& own : Settings->death_fields)
        if (own.is_map()) all.push_back({"user:" + own["name"].text(), own["name"].text("?"), "Yours"});
    return all;
}
std::vector<std::string> ShellOptions::qc_slots() {
    std::vector<std::string> slots = Settings->qc_slots;
    slots.resize(8);
    return slots;
}
