#include "core/i18n.h"
#include "base/log.h"
#include "core/settings.h"
#include "platform/system/files.h"
#include <algorithm>

static std::string without_escapes(std::string_view line) {
    std::string text;
    for (size_t i = 0; i < line.size(); ++i)
        if (line.substr(i, 2) == "\\n") text += '\n', ++i;
        else if (line[i] != '\r') text += line[i];   // some editors put one at the end
    return text;
}

Translations read_translations(std::string_view language) {
    const std::string path = fmt("assets/languages/%s.txt", language);
    Translations all;
    std::string english;   // the first line of a pair whose second one is still to come
    for (const std::string& line : split(read_file(path).value_or(""), '\n')) {
        if (line.starts_with("# ")) continue;
        const std::string text = without_escapes(line);
        if (text.empty() != english.empty()) {
            if (text.empty()) log_warning("%s has no translation of: %s", path, english);
            english = text;
        } else if (!text.empty() && !all.emplace(std::exchange(english, {}), text).second)
            log_warning("%s has two translations, the second one is: %s", path, text);
    }
    return all;
}

LanguageStore::LanguageStore() {
    look_up = [this](std::string_view english) { return translate(english); };
    set_language(Settings->language, false);
}
LanguageStore::~LanguageStore() {
    look_up = [](std::string_view english) { return std::string(english); };
}

void LanguageStore::set_language(std::string_view code, bool save) {
    const bool known = std::any_of(std::begin(LANGS), std::end(LANGS), [&](auto& one) { return one.code == code; });
    const std::string language(known ? code : "en");
    if (language != _current) _texts = language == "en" ? Translations() : read_translations(language);
    _current = Settings->language = language;
    refresh_fallback_font();
    if (save) Settings->save_settings();
}

std::string LanguageStore::translate(std::string_view english) const {
    const auto found = _texts.find(english);
    return found == _texts.end() ? std::string(english) : found->second;
}
