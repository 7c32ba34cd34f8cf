#include "base/log.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "game/solo_modes.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "support/shell_fixture.h"
#include "ui/lobby/slash_commands.h"
#include "ui/records/solo_badges.h"
#include "ui/shell/option_rows.h"
#include "ui/shell/pages.h"
#include <filesystem>
#include <regex>
#include <set>

// What a translation has to keep: places to fill in, line breaks, tags and the blanks at the beginning.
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

// ---- What the sources say

struct Literal {
    // before: the code in front of the literal, without blanks. text: adjacent literals are joined
    std::string before, text;
};
static std::vector<Literal> literals_of(std::string_view code) {
    std::vector<Literal> all;
    std::string before;
    char last = ' ';
    bool joins = false;   // nothing but blanks and comments since the last literal
    const auto skip = [&code](std::string_view end) { code.remove_prefix(std::min(code.find(end), code.size())); };
    const auto take = [&code] {
        const char c = code[0];
        code.remove_prefix(1);
        return c;
    };
    while (!code.empty()) {
        if (code.starts_with("//")) skip("\n");
        else if (code.starts_with("R\"(")) skip(")\"");
        const char c = take();
        const bool separates_digits = c == '\'' && std::isdigit(static_cast<unsigned char>(last));
        last = c;
        if (std::isspace(static_cast<unsigned char>(c))) continue;
        if ((c != '"' && c != '\'') || separates_digits) {
            before += c;
            joins = false;
            continue;
        }
        std::string text;
        while (!code.empty() && code[0] != c) {
            const char letter = take();
            if (letter != '\\' || code.empty()) text += letter;
            else if (const char escaped = take(); escaped == 'n') text += '\n';
            else text += escaped;
        }
        if (!code.empty()) take();
        if (c == '"' && joins) all.back().text += text;
        else if (c == '"') all.push_back({before, text});
        joins = c == '"';
        before.clear();
    }
    return all;
}

// Each text that code asks for by tr() or rich(), and the tables whose texts are looked up later.
TEST(Translations, HaveEachTextOfTheSources) {
    namespace fs = std::filesystem;
    fs::path folder = fs::path(program_path()).parent_path();
    while (!fs::exists(folder / "src/core/i18n.h") && folder.has_relative_path()) folder = folder.parent_path();
    if (!folder.has_relative_path()) GTEST_SKIP() << "built elsewhere: no sources here";
    static const std::set<std::string> tables{"achievements.cpp", "guide_texts.h", "lesson_texts.h", "option_lists.cpp",
        "option_rows.cpp", "option_table.cpp", "pages.cpp", "settings_pages.cpp", "settings_parts.cpp",
        "slash_commands.h", "solo_games.cpp", "solo_modes.cpp", "special_texts.h", "star_gods.h"};
    // Not translated: what squad and villains say, and what only developers see
    static const std::regex english(R"(/ui/campaign/|/mission_texts\.cpp|/dev_modes\.cpp)"), asks(R"(\b(tr|rich)\($)"),
        no_words(R"(%[+0-9.]*[sdf]|\[[^\]]*\]|#\w+)"), words("[A-Za-z]{2}"), title("^[^A-Za-z]*[A-Z]");
    static const std::set<std::string> names{"Palisar", "Daybreak", "OpenGL ES 3.0", "OpenGL 3.3"};
    const Translations german = read_translations("de");
    int asked = 0;
    for (const fs::directory_entry& file : fs::recursive_directory_iterator(folder / "src")) {
        const std::string path = file.path().string(), kind = file.path().extension().string();
        if ((kind != ".h" && kind != ".cpp") || std::regex_search(path, english)) continue;
        const bool is_table = tables.contains(file.path().filename().string());
        for (const auto& [before, text] : literals_of(read_file(path).value_or(""))) {
            const std::string bare = std::regex_replace(text, no_words, ""),
                              tail(before.substr(before.size() - std::min<size_t>(before.size(), 6)));
            if (!std::regex_search(bare, words) || names.contains(text)) continue;
            if (!std::regex_search(tail, asks) && !(is_table && std::regex_search(bare, title))) continue;
            ++asked;
            EXPECT_TRUE(german.contains(text)) << file.path().filename().string() << ": no language has: " << text;
        }
    }
    EXPECT_GT(asked, 1500);
    // Parts of a sentence, which the search above takes for names
    for (const SoloMode& mode : SOLO_MODES)
        EXPECT_TRUE(mode.claim.empty() || german.contains(mode.claim)) << "no language has: " << mode.claim;
    for (const SlashCommand& command : SLASH_CMDS)
        EXPECT_TRUE(command.command == "/shrug " || german.contains(command.help))
            << "no language has: " << command.help;
}

// ---- What the running game asks for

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
        close();   // closing asks for texts, too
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
    // Not translated: names, and what is said to players of all countries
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
    open_solo_achievements(*main->popups);
    main->screens->rebuild();   // builds the chat of rounds, too
    frame();
}
