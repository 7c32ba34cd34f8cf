#include "base/frame_loop.h"
#include "core/i18n.h"
#include "core/settings.h"
#include "platform/system/files.h"
#include "support/scratch_folder.h"
#include <gtest/gtest.h>

static constexpr Translation INTERFACE[] = {
    {"FULL", "COMPLET", "VOLL", "LLENO", "CHEIO", "PIENO", "ПОЛНО", "已满"},
    {"%s won %d games", "%s a gagné %d parties", "%s hat %d Spiele gewonnen", "", "", "", "", ""},
};
static constexpr Translation SHELL[] = {
    {"FULL", "x", "x", "x", "x", "x", "x", "x"},
    {"Home", "Accueil", "Startseite", "Inicio", "Início", "Home", "Главная", "主页"},
};

class I18nTest : public testing::Test, public FakeTime {
protected:
    void start(const char* language) {
        Settings.start();
        Settings->language = language;
        I18n.start(std::initializer_list<std::span<const Translation>>{INTERFACE, SHELL});
    }
    ~I18nTest() override {
        I18n.stop();
        Settings.stop();
    }
    ScratchFolder folder;
};

TEST_F(I18nTest, LooksUpWholeTexts) {
    start("de");
    EXPECT_EQ(tr("FULL"), "VOLL");   // the first table counts
    EXPECT_EQ(tr("Home"), "Startseite");
    EXPECT_EQ(tr("Home ") + tr("home"), "Home home");
    EXPECT_EQ(tr("%s won %d games", "%d", 3), "%d hat 3 Spiele gewonnen");
    EXPECT_EQ(Text("Home").shown, "Startseite");
    EXPECT_EQ(Text(std::string("Home")).shown, "Home");   // a player's name
    I18n->set_language("es");
    EXPECT_EQ(tr("%s won %d games", "Ann", 3), "Ann won 3 games");   // not translated yet
    I18n->set_language("en");
    EXPECT_EQ(tr("Home"), "Home");
}

TEST_F(I18nTest, KeepsTheChoice) {
    start("zh");
    frame();
    EXPECT_EQ(tr("Home"), "主页");
    EXPECT_FALSE(file_exists(SettingsStore::PATH));   // starting writes nothing
    I18n->set_language("ja");
    frame();
    frame();
    EXPECT_EQ(Settings->language, "en");
    EXPECT_TRUE(file_exists(SettingsStore::PATH));
}

TEST_F(I18nTest, LeadingEmoji) {
    struct {
        const char *text, *lead, *rest;
    } cases[] = {{"🎵  Music ", "🎵", "Music "}, {"★ Best", "", "★ Best"}, {"", "", ""}, {"🎵", "🎵", ""},
        {"🕹️ Play", "🕹️", "Play"}, {"Play 🎵", "", "Play 🎵"}};
    for (const auto& [text, lead, rest] : cases)
        EXPECT_EQ(LanguageStore::split_lead_emoji(text), std::pair(std::string(lead), std::string(rest)));
    EXPECT_EQ(LanguageStore::wrap_emoji({"a🎵🕹️ b⚡"}).code, "a[font=emoji]🎵🕹️[/font] b[font=emoji]⚡[/font]");
}

TEST_F(I18nTest, FontsFollowTheLanguage) {
    start("en");
    EXPECT_EQ(I18n->ui_font(), I18n->ui_font());   // made once
    EXPECT_NE(I18n->mono_font(true), I18n->mono_font(false));
    EXPECT_NE(I18n->display_font(), I18n->ui_font());
    for (const Font& font : {I18n->display_font("zh"), I18n->shell_font("ja"), I18n->shell_font_crisp("ko-KR")})
        EXPECT_EQ(font, I18n->ui_font("zh"));
    const Font english = I18n->mono_font();
    I18n->set_language("zh");
    EXPECT_EQ(I18n->mono_font(), english);
    EXPECT_EQ(default_font, I18n->ui_font("zh"));
}
