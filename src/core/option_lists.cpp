#include "core/option_lists.h"
#include "core/i18n.h"
#include "core/maker.h"
#include "core/palette.h"
#include "core/settings.h"
#include "core/themes.h"

using C = CosmeticStore;

// ---- Looks

std::vector<Option> options_of(CosmeticList list, std::initializer_list<std::string_view> first) {
    std::vector<Option> options;
    const auto leads = [&](const Cosmetic& c) { return std::find(first.begin(), first.end(), c.id) != first.end(); };
    for (const bool leading : {true, false})
        for (const Cosmetic& cosmetic : list)
            if (leads(cosmetic) == leading) options.push_back({std::string(cosmetic.id), std::string(cosmetic.name)});
    for (const Cosmetic& earned : C::EARNED_HINTS)
        for (Option& option : options)
            if (list.data() == C::BLOCK_SKINS && option.id == earned.id && !Cosmetics->skin_earned(option.id)) {
                option.hint = earned.name;
                option.locked = true;
            }
    return options;
}
std::vector<Option> clear_effects() { return options_of(C::CLEAR_FX, {"default", "ash", "cryo"}); }
std::vector<Option> avatars() {
    std::vector<Option> all = options_of(C::AVATARS);
    for (size_t i = 0; i < all.size(); ++i) all[i].picture = C::avatar_file(int(i));
    return all;
}
std::vector<Option> death_fields() {
    std::vector<Option> all{{"random", "Random", "A different field each time"}};
    for (const Cosmetic& preset : C::DEATH_PRESETS)
        all.push_back({"preset:" + std::string(preset.id), std::string(preset.name)});
    for (const Value& own : Settings->death_fields)
        if (own.is_map()) all.push_back({"user:" + own["name"].text(), own["name"].text("?"), "Yours"});
    return all;
}

// ---- Themes and languages

std::vector<Option> themes() {
    std::vector<Option> all;
    for (const std::string& name : Palette->theme_names()) {
        const bool locked = Palette->theme_locked(name);
        all.push_back({name, name, locked ? theme_unlock_hint(name) : "", locked});
    }
    all.push_back({"Random", "Random", "A different theme every time Zelvarin starts"});
    return all;
}
std::vector<Option> music_themes() {
    std::vector<Option> all{{"", "Follow the theme", "The soundtrack of whatever theme is on."}};
    std::vector<std::string> names = Palette->theme_names();
    if (Cosmetics->skin_earned("palisar")) names.push_back("Palisar");
    for (const std::string& name : names)
        if (!Palette->theme_locked(name) && !Palette->theme_track(name, "music").empty()) all.push_back({name, name});
    return all;
}
std::vector<Option> languages() {
    std::vector<Option> all;
    for (const auto& [code, name] : LanguageStore::LANGS) all.push_back({std::string(code), std::string(name)});
    return all;
}
std::vector<Option> text_sizes() {
    std::vector<Option> all;
    for (const int size : {12, 14, 16, 18, 20, 24, 28, 32}) all.push_back({std::to_string(size), fmt("%dpx", size)});
    return all;
}

// ---- Colours

static std::vector<Option> tints(Option usual, const std::string& now) {
    std::vector<Option> all{std::move(usual)};
    const auto add = [&all](std::string hex, std::string name) {
        all.push_back({hex, std::move(name), "#" + upper(hex)});
    };
    for (const auto& [hex, name] : {std::pair("2ef2ff", "Cyan"), {"ff219e", "Magenta"}, {"ffd945", "Gold"},
             {"5cff9e", "Green"}, {"9c45ff", "Purple"}, {"ff8a3d", "Orange"}, {"ffffff", "White"}})
        add(hex, name);
    if (std::none_of(all.begin(), all.end(), [&now](const Option& tint) { return tint.id == now; })) add(now, "Custom");
    all.push_back({CUSTOM_COLOR, "Custom colour…", "Any colour, with a live preview"});
    return all;
}
std::vector<Option> ghost_colors() {
    return tints({"", "Piece colour", "The falling piece's own colour"}, Settings->cos_ghost_color);
}
std::vector<Option> garbage_colors() { return tints({"", "Slate", "The default"}, Settings->mono_garbage_color); }

// ---- How a theme is earned

std::string theme_unlock_hint(std::string_view theme) {
    std::string id;
    for (const AchievementTheme& known : ACHV_THEMES)
        if (known.theme == theme) id = known.achievement;
    if (id.empty()) return tr("This theme is locked.");
    if (id == "solo_daily7") return tr("Earn the Ritual achievement — play a solo game 7 days in a row.");
    if (id == "cipher_decrypt")
        return tr("Earn the Decrypted achievement — clear 2,000 lines in solo play.") + "\n"
             + tr("Progress: %d / 2,000 lines.", Settings->solo_lines_total);
    if (id == "daily_first")
        return tr(
            "Submit your first Daily Puzzle score to unlock Stone — free! Play the Daily Puzzle, then tap Submit on the result card.");
    if (id == "zodiac_ascended")
        return tr("Defeat all twelve Star Gods in the Zodiac Trials — unlocks the Zodiac theme.");
    if (id == "palisar_expert")
        return tr(
            "Win Palisar's season finale, Showdown: The Council, on EXPERT to unlock Daybreak — free! Set EXPERT on the Palisar season screen.");

    const std::string home = maker_value("home_server"), server = home.empty() ? tr("the official server") : home;
    if (id == "net_overclock")
        return tr(
            "Play a game of Zarerivor on %s to unlock Cracktro — free! Join the Zarerivor raid from Play.", server);
    if (id == "net_orbit")
        return tr("Play a game of Orbit on %s to unlock Amigo — free! Join Orbit from Play.", server);
    if (id == "net_pugilox3")
        return tr("Fight 3 Pugilox matches on %s to unlock Warez — free!", server) + "\n"
             + tr("Progress: %d / 3 matches.", std::min(Settings->pugilox_played, 3));
    return tr("Earn the matching solo achievement to unlock this theme.");
}
