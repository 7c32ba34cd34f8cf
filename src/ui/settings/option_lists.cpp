#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "ui/connect/carousel.h"
#include "ui/play/ingame_chat.h"
#include "ui/settings/options.h"

std::vector<Option> Options::themes() {
    std::vector<Option> all;
    for (const std::string& name : Palette->theme_names()) {
        const bool locked = Palette->theme_locked(name);
        all.push_back({name, name, locked ? Carousel::unlock_hint(name) : "", locked});
    }
    all.push_back({"Random", "Random", "A different theme every time Zelvarin starts"});
    return all;
}
std::vector<Option> Options::music_themes() {
    std::vector<Option> all{{"", "Follow the theme", "The soundtrack of whatever theme is on."}};
    std::vector<std::string> names = Palette->theme_names();
    if (Cosmetics->skin_earned("palisar")) names.push_back("Palisar");
    for (const std::string& name : names)
        if (!Palette->theme_locked(name) && !Palette->theme_track(name, "music").empty()) all.push_back({name, name});
    return all;
}
std::vector<Option> Options::avatars() {
    std::vector<Option> all = options_of(CosmeticStore::AVATARS);
    for (size_t i = 0; i < all.size(); ++i) all[i].picture = CosmeticStore::avatar_file(int(i));
    return all;
}
std::vector<Option> Options::death_fields() {
    std::vector<Option> all{{"random", "Random", "A different field each time"}};
    for (const Cosmetic& preset : CosmeticStore::DEATH_PRESETS) all.push_back({"preset:" + std::string(preset.id), std::string(preset.name)});
    for (const Value& own : Settings->death_fields)
        if (own.is_map()) all.push_back({"user:" + own["name"].text(), own["name"].text("?"), "Yours"});
    return all;
}

// ---- The emote wheel ----

std::vector<std::string> Options::qc_slots() {
    const auto usual = IngameChat::default_slots();
    std::vector<std::string> slots = Settings->qc_slots.empty() ? std::vector<std::string>(usual.begin(), usual.end()) : Settings->qc_slots;
    slots.resize(QC_SLOTS);
    return slots;
}
std::vector<Option> Options::emotes() {
    std::vector<Option> all{{"", "— None —"}};
    for (const auto& emote : IngameChat::catalog()) {
        const auto [emoji, words] = LanguageStore::split_lead_emoji(emote.name.empty() ? emote.label : emote.name);
        all.push_back({std::string(emote.id), emoji.empty() ? words : words + "  " + emoji});
    }
    return all;
}
