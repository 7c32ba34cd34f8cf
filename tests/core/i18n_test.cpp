#include "base/frame_loop.h"
#include "base/log.h"
#include "core/i18n.h"
#include "core/settings.h"
#include "platform/system/files.h"
#include "support/scratch_folder.h"
#include <gtest/gtest.h>

class I18nTest : public testing::Test, public FakeTime {
protected:
    void start(const char* language) {
        Settings.start();
        Settings->language = language;
        I18n.start();
    }
    ~I18nTest() override {
        I18n.stop();
        Settings.stop();
    }
    ScratchFolder folder;
};

TEST_F(I18nTest, LooksUpWholeTexts) {
    start("de");
    EXPECT_EQ(tr("FULL"), "VOLL");
    EXPECT_EQ(tr("FULL ") + tr("full"), "FULL full");
    EXPECT_EQ(tr("%s in %s", "%d", 3), "%d in 3");
    EXPECT_EQ(Text("HOME").shown, "START");
    EXPECT_EQ(Text(std::string("HOME")).shown, "HOME");   // a player's name
    I18n->set_language("es");
    EXPECT_EQ(tr("HOME"), "INICIO");
    EXPECT_EQ(tr("not translated"), "not translated");
    I18n->set_language("en");
    EXPECT_EQ(tr("HOME"), "HOME");
}

// A file with the commonest slips of its writers.
TEST_F(I18nTest, ReadsAFileOfTranslations) {
    write_file("xx.pack", make_pack({{"assets/languages/xx.txt",
                              "# A comment\n\nOne\\ntwo\r\nUn\\ndeux\r\n\n\nAlone\n\n#%d\nn° %d\n\n#%d\nx\n"}}));
    ASSERT_TRUE(mount_pack("xx.pack"));
    const int warnings = log_warnings();
    const Translations all = read_translations("xx");
    EXPECT_EQ(log_warnings(), warnings + 2);
    EXPECT_EQ(all, (Translations{{"One\ntwo", "Un\ndeux"}, {"#%d", "n° %d"}}));
    find_assets();
}

TEST_F(I18nTest, KeepsTheChoice) {
    start("zh");
    frame();
    EXPECT_EQ(tr("HOME"), "主页");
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
