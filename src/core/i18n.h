// The player's language and the fonts that go with it.
// tr() and literals in controls are looked up here by their English wording; what has no translation stays English.
// After set_language() the caller rebuilds its screens.
#pragma once
#include "base/format.h"
#include "base/owner.h"
#include "base/service.h"
#include "base/text_map.h"
#include "platform/drawing/canvas.h"
#include <map>

class Button;
class Control;
class Label;

// Translations by English wording. assets/languages has a file a language; its first lines say how it is written.
using Translations = TextMap<std::string>;
Translations read_translations(std::string_view language);

class LanguageStore : public Owner {
public:
    struct Language {
        std::string_view code, name;
    };
    static constexpr Language LANGS[] = {
        {"en", "English"},
        {"fr", "Français"},
        {"de", "Deutsch"},
        {"es", "Español"},
        {"pt", "Português"},
        {"it", "Italiano"},
        {"ru", "Русский"},
        {"zh", "中文"},
    };

    LanguageStore();
    ~LanguageStore() override;
    void set_language(std::string_view code, bool save = true);   // an unknown code is English
    std::string translate(std::string_view english) const;        // what tr() asks

    // fonts.cpp. Chinese, Japanese and Korean get the system's fonts, everything else the game's own faces
    Font ui_font(std::string_view language = {});            // body texts; the default of all controls
    Font mono_font(bool bold = false);                       // numbers, tables, standings
    Font display_font(std::string_view language = {});       // titles
    Font shell_font(std::string_view language = {});         // the arcade shell: stronger
    Font shell_font_crisp(std::string_view language = {});   // the same for whole-number scales
    Font emoji_font();
    Font title_font(int weight);    // 600 or 700 of the body face, for buttons and headings
    void refresh_fallback_font();   // gives every text without a font that of the language

    // fonts.cpp: a leading emoji in its own size beside the text. Symbols such as "★" stay in the text
    static std::pair<std::string, std::string> split_lead_emoji(std::string_view text);
    // Draws the emoji that a button's text begins with in colour. To be called after every new text
    void emoji_button(Button&, float font_size = 0);
    // Adds a label, with the emoji before it
    Label& emoji_row(Control& parent, const std::string& text, Ink = {}, float font_size = 0);
    static Markup wrap_emoji(const Markup&);   // runs of emoji in the colour font, whatever the font around them

private:
    static bool _is_cjk(std::string_view language);
    Font _font(
        std::string_view name, std::string_view language, const std::vector<std::string>& faces, float bolder = 0);

    std::string _current = "en";
    Translations _texts;   // none in English
    std::map<std::string, Font, std::less<>> _fonts;
    std::map<std::pair<std::string, float>, Target> _emoji;   // as pictures, by size
};
inline Service<LanguageStore> I18n;
