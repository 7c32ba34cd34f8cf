#include "base/log.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "support/shell_fixture.h"
#include "ui/shell/option_rows.h"
#include "ui/shell/pages.h"
#include <regex>
#include <set>

// What callers fill in or cut off by position, or what a rich text reads.
static std::string fixed_parts(std::string_view text) {
    static const std::regex part(R"(%[+0-9.]*[sdf]|%%|\n|\[/?[a-z][^\]]*\])");
    std::string parts(text.substr(0, text.find_first_not_of(' '))), words(text);
    for (std::sregex_iterator found(words.begin(), words.end(), part), end; found != end; ++found)
        parts += found->str() + ";";
    return parts + std::string(text.size() - text.find_last_not_of(' ') - 1, ' ');
}

TEST(Translations, KeepWhatCodeReliesOn) {
    const Translations german = read_translations("de");
    EXPECT_GT(german.size(), 2000u);
    for (const auto& language : LanguageStore::LANGS) {
        if (language.code == "en") continue;
        const Translations all = read_translations(language.code);
        for (const auto& [english, text] : german)
            EXPECT_TRUE(all.contains(english)) << language.name << " lacks: " << english;
        for (const auto& [english, text] : all) {
            EXPECT_TRUE(german.contains(english)) << "only " << language.name << " has: " << english;
            EXPECT_EQ(fixed_parts(text), fixed_parts(english)) << english << "\n" << text;
        }
    }
    EXPECT_EQ(log_warnings(), 0);
}

struct LanguageTest : ShellTest {
    LanguageTest() {
        for (const auto& [english, text] : translated) known.insert(english);
        for (const std::string& name : Palette->theme_names()) known.insert(*names.insert(name).first);
        for (const auto& language : LanguageStore::LANGS) known.insert(language.name);
        look_up = [this](std::string_view english) {
            static const std::regex words("[A-Za-z]{2}"), no_words(R"(%[+0-9.]*[sdf]|\[[^\]]*\]|[#/][A-Za-z]+|\dpx)");
            if (std::regex_search(std::regex_replace(std::string(english), no_words, ""), words)
                && !known.contains(english))
                missing.emplace(english);
            return I18n->translate(english);
        };
    }
    ~LanguageTest() override {
        close();   // it asks for texts, too
        for (const std::string& text : missing) ADD_FAILURE() << "no table has: " << text;
    }
    void visit_pages() {
        for (const PageKind& page : page_kinds())
            // The rules of a room stay English
            if (page.key != "help") main->shell->go(std::string(page.key)), frame(), frame();
        for (const OptionGroup& group : option_groups())
            main->shell->go("settings/" + std::string(group.key)), frame(), frame();
    }
    const Translations translated = read_translations("de");
    std::set<std::string, std::less<>> names, missing;
    // Names; what is said to players of all countries
    std::set<std::string_view> known{"Orbit", "Palisar", "Pugilox", "GG", "GLHF", "WP", "BRB", "Hi", "Thanks", "Nice",
        "Oops", "Close!", "Rematch?", "Lag!", "Wow"};
};

TEST_F(LanguageTest, ShellAsksForNothingUnknown) {
    I18n->set_language("de");
    visit_pages();
    log_in();
    enter("Pure");
    visit_pages();
}
TEST_F(LanguageTest, ClassicMenusAskForNothingUnknown) {
    I18n->set_language("ru");
    Settings->shell_ui = false;
    main->screens->show_front();
    frame();
    main->screens->show_settings();
    frame();
}
