// What the lobby makes of words: completion, search, standings, passwords.
#include "core/palette.h"
#include "support/services.h"
#include "ui/lobby/client_commands.h"
#include "ui/lobby/motd_view.h"
#include "ui/lobby/search_bar.h"
#include "ui/lobby/suggestions.h"
#include "ui/lobby/winlist.h"
#include <gtest/gtest.h>

struct LobbyWordsTest : testing::Test {
    GameServices services;
    static std::string offered(const std::string& text, int caret = -1) {
        std::string all;
        for (const auto& item : suggestions_for(word_at_caret(text, caret < 0 ? int(utf8_length(text)) : caret)))
            all += item.insert + "|";
        return all;
    }
};

TEST_F(LobbyWordsTest, CompletesTheWordBeforeTheCaret) {
    Settings->nick = "Nova";
    Net->players = {{1, {.nick = "Nova"}}, {2, {.nick = "bob"}},
        {3, {.nick = "\x05"
                     "Боб"}}};
    Net->channels = {{.name = "Pure"}, {.name = "lobby"}, {.name = "lobster"}};
    const struct {
        const char *text, *offered;
    } cases[] = {{"/", "/me |/who|/back|/flip|/help|/key |/list|/motd|"}, {"/po", "/poll |/pollend|/pollresults|"},
        {"/join", "/join |"}, {"/join #lo", "#lobby |#lobster |"}, {"hi @", "@bob |@Боб |@Nova |"}, {"@б", "@Боб |"},
        {"@NÖ", "@Nova |"}, {"12:30", ""}, {"a@b", ""}, {"@bob:", ""}, {"", ""}, {"so :f", ":fire: |"},
        {"see #p", "#Pure |"}, {":", ":+1: |:joy: |:cry: |:wow: |:tada: |:wave: |:fire: |:heart: |"}};
    for (const auto& c : cases) EXPECT_EQ(offered(c.text), c.offered) << c.text;
    EXPECT_EQ(offered("ждём @b сейчас", 7), "@bob |") << "places count characters";
    EXPECT_EQ(word_at_caret("ждём @b сейчас", 7).start, 5);
}

// Fault: the commands were explained in English, in all languages.
TEST_F(LobbyWordsTest, ExplainsCommandsInThePlayersLanguage) {
    I18n->set_language("de");
    EXPECT_EQ(suggestions_for(word_at_caret("/quit", 5)).at(0).label, "/quit — den Server verlassen");
}

TEST_F(LobbyWordsTest, SearchesByWordsAndAuthor) {
    const auto query = SearchBar::parse("  Double   bomb FROM:x from:Fer ");
    EXPECT_EQ(query.text, "double bomb");
    EXPECT_EQ(query.author, "fer");
    const std::string log = "<Ferro> that double bomb\n<Bram> double bomb?\n*** Ferro left\n<ferro> no";
    const auto find = [&log](const char* typed) { return SearchBar::find_in_log(log, SearchBar::parse(typed)); };
    EXPECT_EQ(find("double bomb"), (std::vector{0, 1}));
    EXPECT_EQ(find("from:fer"), (std::vector{0, 3})) << "lines of the program have no author";
    EXPECT_EQ(find("ferro"), (std::vector{2})) << "names are no words";
    EXPECT_TRUE(SearchBar::parse("  ").empty());
}

TEST_F(LobbyWordsTest, StandingsShowTenAndThePlacesAroundUs) {
    std::vector<std::string> entries{"", "x", "tThe [b]Reds[/b];900"};
    for (int i = 2; i <= 12; ++i) entries.push_back(fmt("pP%d;%d", i, 900 - i));
    const WinRank own{.rank = 25, .total = 40, .first = 9, .entries = {"pNine;9", "pTen;8", "pEleven;7", "bad"}};
    const std::string all = winlist_markup(entries, own).code;
    EXPECT_NE(all.find("&lt;T"), 0u);
    EXPECT_NE(all.find("[lb]b]Reds"), all.npos) << "names bring no markup";
    EXPECT_NE(all.find("P10"), all.npos);
    EXPECT_EQ(all.find("P11"), all.npos);
    EXPECT_EQ(all.find("Ten"), all.npos) << "no place twice";
    EXPECT_NE(all.find("Eleven"), all.npos);
    EXPECT_NE(winlist_markup({}, own).code.find("No standings yet"), std::string::npos);
    Net->is_builtin_server = true;
    EXPECT_NE(winlist_markup({}, {}).code.find("keep no winlist"), std::string::npos) << "not even later";
}

TEST_F(LobbyWordsTest, ReadsTheMessageOfTheDay) {
    const auto read = [](const std::vector<std::string>& raw) {
        std::string all;
        for (const MotdBlock& block : read_motd(raw)) {
            all += "TSPJC."[block.kind] + block.room;
            for (const std::string& words : block.words) all += "<" + words + ">";
        }
        return all;
    };
    const struct {
        std::vector<std::string> raw;
        const char* read;
    } cases[] = {{{"", "=====", "\x0c  Welcome ", "-----", "", "", "Hi.", ""}, "T<Welcome>.P<Hi.>"},
        {{"-- Rules --", "== Cup =="}, "S<Rules>T<Cup>"},
        {{"/join #pure: classic rules", "/join #duel - one on one", "/join #duel"},
            "J#pure<classic rules>J#duel<one on one>P</join #duel>"},
        {{"/help  /rules   /who", "/help or /who"}, "C</help></rules></who>P</help or /who>"},
        {{"Sign up", "today.", "Or not", "\x05 at all", "-- x"}, "P<Sign up><today.>P<Or not>P<\x05 at all>P<-- x>"},
        {{"=====", "-- -", "", "--"}, "P<-- ->.P<-->"}, {{}, ""}};
    for (const auto& c : cases) EXPECT_EQ(read(c.raw), c.read);
    std::string many;
    for (int i = 0; i < 100; ++i) many += "/a  ";
    EXPECT_EQ(read({many})[0], 'P') << "so many signs would slow the game down";
}
