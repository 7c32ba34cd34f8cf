#include "core/i18n.h"
#include "core/settings.h"
#include <algorithm>

static std::string_view Translation::* column_of(std::string_view code) {
    static constexpr std::pair<std::string_view, std::string_view Translation::*> columns[] = {{"fr", &Translation::fr},
        {"de", &Translation::de}, {"es", &Translation::es}, {"pt", &Translation::pt}, {"it", &Translation::it},
        {"ru", &Translation::ru}, {"zh", &Translation::zh}};
    const auto* found = std::find_if(std::begin(columns), std::end(columns), [&](auto& c) { return c.first == code; });
    return found == std::end(columns) ? nullptr : found->second;
}

LanguageStore::LanguageStore(std::initializer_list<std::span<const Translation>> tables) {
    for (const auto table : tables)
        for (const Translation& text : table) _texts.emplace(text.english, &text);
    look_up = [this](std::string_view english) { return translate(english); };
    set_language(Settings->language, false);
}
LanguageStore::~LanguageStore() {
    look_up = [](std::string_view english) { return std::string(english); };
}

void LanguageStore::set_language(std::string_view code, bool save) {
    _column = column_of(code);
    _current = _column ? code : std::string_view("en");
    Settings->language = _current;
    refresh_fallback_font();
    if (save) Settings->save_settings();
}

std::string LanguageStore::translate(std::string_view english) const {
    if (_column)
        if (const auto found = _texts.find(english); found != _texts.end())
            if (const std::string_view text = found->second->*_column; !text.empty()) return std::string(text);
    return std::string(english);
}
