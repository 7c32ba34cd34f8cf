// Join links, notifications, the browser's switches and the monthly log.
#include "base/clock.h"
#include "base/encoding.h"
#include "base/frame_internal.h"
#include "base/frame_loop.h"
#include "base/text.h"
#include "core/month_log.h"
#include "core/os_notify.h"
#include "core/settings.h"
#include "core/url_scheme.h"
#include "core/web_lite.h"
#include "core/windows_text.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "support/scratch_folder.h"
#include <fstream>
#include <gtest/gtest.h>
#include <thread>

// Programs of the desktop are replaced by scripts that write down how they were called.
class DesktopTest : public testing::Test, public FakeTime {
protected:
    DesktopTest() {
        Settings.start();
        for (const char* program : {"notify-send", "xdg-mime", "update-desktop-database"}) {
            const std::string file = folder.path + "/" + program;
            std::ofstream(file) << "#!/bin/sh\n(printf '%s' \"${0##*/}\"; printf '|%s' \"$@\"; echo) >> " << folder.path
                                << "/calls\n";
            std::filesystem::permissions(file, std::filesystem::perms::owner_all);
        }
        ::setenv("PATH", (folder.path + ":" + path).c_str(), 1);
        ::setenv("HOME", folder.path.c_str(), 1);
        ::unsetenv("XDG_DATA_HOME");   // the player's own; links are registered there
    }
    ~DesktopTest() override {
        Settings.stop();
        ::setenv("PATH", path.c_str(), 1);
        ::setenv("HOME", home.c_str(), 1);
        if (!data.empty()) ::setenv("XDG_DATA_HOME", data.c_str(), 1);
        pretended = {};
    }
    std::string calls(size_t lines) {   // waits for that many, at most 5 s
        std::string text;
        for (int tries = 0; tries < 500; ++tries) {
            text = read_file("calls").value_or("");
            if (size_t(std::count(text.begin(), text.end(), '\n')) >= lines) break;
            advance_ms(20);
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        remove_file("calls");
        return text;
    }
    ScratchFolder folder;
    std::string path = ::getenv("PATH"), home = ::getenv("HOME"),
                data = ::getenv("XDG_DATA_HOME") ? ::getenv("XDG_DATA_HOME") : "";
};

TEST(UrlSchemeTest, Links) {
    const struct {
        const char* link;
        std::optional<JoinLink> expected;
    } cases[] = {
        {" TNET://box ", JoinLink{"box", 31457, "TetriNET", "", false}},
        {"zelvx://box:99/%23my%20room!?a=2&w=1", JoinLink{"box", 99, "Zelvarin", "myroom", true}},
        {"zelvx://box/#duel?w=2", JoinLink{"box", 30777, "Zelvarin", "duel", false}},
        {"tfast://box?w=1", JoinLink{"box", 31457, "TetriFast", "", false}},
        {"zelvx://box:0", JoinLink{"box", 30777, "Zelvarin", "", false}},
        {"zelvx://box:65536/a", JoinLink{"box", 30777, "Zelvarin", "a", false}},
        {"zelvx://box:x", JoinLink{"box", 30777, "Zelvarin", "", false}},
        {"zelvx://::1/a", JoinLink{"::1", 30777, "Zelvarin", "a", false}},
        {"zelvx:////", {}},
        {"zelvx://:5/a", {}},
        {"https://box/a", {}},
        {"box", {}},
    };
    for (const auto& [link, expected] : cases) EXPECT_EQ(UrlScheme::parse(link), expected) << link;
    EXPECT_EQ(UrlScheme::parse("tnet://a/" + std::string(40, 'x'))->room.size(), 32u);
    EXPECT_EQ(UrlScheme::find_in_args({"--perf", "http://a", "tnet://a", "tnet://b"}), "tnet://a");
}

TEST(UrlSchemeTest, ProgramPathsAreEscaped) {
    const std::string entry = UrlScheme::desktop_entry("/a \"$b`/c\\d/100%/zelvarin");
    EXPECT_NE(entry.find(R"(Exec="/a \\"\\$b\\`/c\\\\d/100%%/zelvarin" %u)"), entry.npos) << entry;
    const std::string registry = UrlScheme::registry_file("C:/Games/zelvarin.exe");
    EXPECT_NE(
        registry.find(
            "[HKEY_CURRENT_USER\\Software\\Classes\\tnet\\shell\\open\\command]\r\n@=\"\\\"C:\\\\Games\\\\zelvarin.exe\\\" \\\"%1\\\"\"\r\n\r\n"),
        registry.npos)
        << registry;
}

TEST_F(DesktopTest, RegistersLinks) {
    UrlScheme::register_desktop("/opt/zelvarin");
    const std::string apps = folder.path + "/.local/share/applications";
    EXPECT_EQ(calls(4), "update-desktop-database|" + apps
                            + "\n"
                              "xdg-mime|default|zelvarin-url.desktop|x-scheme-handler/zelvx\n"
                              "xdg-mime|default|zelvarin-url.desktop|x-scheme-handler/tnet\n"
                              "xdg-mime|default|zelvarin-url.desktop|x-scheme-handler/tfast\n");
    EXPECT_EQ(read_file(apps + "/zelvarin-url.desktop"), UrlScheme::desktop_entry("/opt/zelvarin"));
    UrlScheme::register_desktop("/opt/zelvarin");   // takes no links back that the player has given to another program
    advance_ms(200);
    EXPECT_EQ(calls(0), "");
}

TEST_F(DesktopTest, NotifiesSeldom) {
    EXPECT_FALSE(OsNotify::send("off"));
    Settings->os_notify = true;
    EXPECT_FALSE(OsNotify::send(" \x03"));
    EXPECT_TRUE(OsNotify::send("\x05<b>Vex</b> & [x] \\n", "--help\\"));
    std::string call = calls(1);
    EXPECT_TRUE(call.starts_with("notify-send|-a|Zelvarin|")) << call;
    EXPECT_TRUE(call.ends_with(R"(|--|--help\|&lt;b&gt;Vex&lt;/b&gt; &amp; [x] \\n)"
                               "\n"))
        << call;
    int shown = 1;
    set_frame_ms(1000);
    for (int seconds = 0; seconds < 3590; seconds += 10) {
        advance_ms(10'000);
        const bool sent = OsNotify::send("again");
        EXPECT_FALSE(sent && seconds < 80) << seconds;
        shown += sent;
    }
    EXPECT_EQ(shown, 6);
    advance_ms(20'000);   // the first one is an hour old
    EXPECT_TRUE(OsNotify::send("again"));
}

TEST(OsNotifyTest, TextsNeverBecomeScript) {
    const std::string evil = "'; Remove-Item \"x\" & <b>";
    EXPECT_EQ(OsNotify::mac_command("a\\", "\"b")[2], R"(display notification "\"b" with title "a\\")");
    const auto command = OsNotify::windows_command(evil, evil, "C:/a'b.png", true);
    std::string script;
    for (const char c : from_base64(command.back()))
        if (c) script += c;   // all of it is ASCII
    EXPECT_EQ(script.find("Remove-Item"), script.npos);
    EXPECT_EQ(script.find("a'b"), script.npos);
    EXPECT_NE(script.find(to_base64("C:\\a'b.png")), script.npos);
    EXPECT_EQ(to_utf16("aü😀"), std::string("a\0\xfc\0\x3d\xd8\x00\xde", 8));
}

TEST_F(DesktopTest, BrowserLeavesThingsOut) {
    EXPECT_TRUE(WebLite::has("raid"));
    EXPECT_EQ(WebLite::room_out("#overdrive"), "");
    pretended.browser = true;
    EXPECT_FALSE(WebLite::has("raid"));
    EXPECT_TRUE(WebLite::has("chat"));
    for (const char* raid : {" #Overdrive ", "#Zarerivor", "overclock"})
        EXPECT_EQ(WebLite::room_out(raid), "The raid") << raid;
    EXPECT_EQ(WebLite::room_out("#lobby"), "");
    EXPECT_EQ(WebLite::solo_out("versus"), "Two players on one device");
}

class MonthLogTest : public DesktopTest {};   // it is 15 January 2027

TEST_F(MonthLogTest, Months) {
    EXPECT_EQ(MonthLog::prev_key("2026-01"), "2025-12");
    EXPECT_EQ(MonthLog::prev_key(), "2026-12");
    EXPECT_EQ(MonthLog::month_name("2026-10"), "October");
    EXPECT_EQ(MonthLog::month_name("nonsense"), "January");
    Settings->month_stats = {{"2026-12", Map()}, {"2026-09", Map()}, {"2026-10", Map()}, {"2026-11", Map()}};
    MonthLog::play_secs(5);
    EXPECT_EQ(Settings->month_stats.size(), 4u);
    EXPECT_FALSE(Settings->month_stats.has("2026-09"));
}

TEST_F(MonthLogTest, SummaryOfWhatWasPlayed) {
    EXPECT_EQ(MonthLog::summary("2027-01").size(), 0u);
    for (const bool won : {true, true, false, true}) MonthLog::online_game(won ? " #duel" : "arena", won);
    MonthLog::solo_game("", 12);
    MonthLog::solo_game("Sprint", -3);
    MonthLog::achievement("★", "First");
    MonthLog::achievement("☆", "First");
    std::vector<std::string> nicks{"Vex", ""};
    for (int i = 0; i < 299; ++i) nicks.push_back("n" + std::to_string(i));
    MonthLog::opponents(nicks);
    EXPECT_EQ(MonthLog::get_month("2027-01")["opp"].map().size(), 300u);
    MonthLog::opponents({"Vex", "one more"});
    EXPECT_EQ(MonthLog::get_month("2027-01")["opp"].map().size(), 200u);
    EXPECT_EQ(to_json(MonthLog::summary("2027-01")),
        R"({"key":"2027-01","month":"January","year":"2027","games":6,"online":4,"wins":3,"streak":2,"solo":2,"secs":0,"lines":12,"fights":0,"fwins":0,)"
        R"("room":["duel",3],"rival":["Vex",2],"mode":["Solo",1],"fighter":[],"achv":[["★","First"]]})");
}

TEST_F(MonthLogTest, RecapIsOfferedOnceEarlyInTheMonth) {
    const auto pass_days = [](int64_t days) { held_time.us += days * 86'400'000'000; };
    Settings->month_stats = {{"2027-01", Map{{"solo", 3}}}};
    pass_days(26);
    EXPECT_EQ(MonthLog::recap_due(), "2027-01");   // on the 10th
    Settings->recap_offered = "2027-01";
    EXPECT_EQ(MonthLog::recap_due(), "");
    Settings->recap_offered.clear();
    pass_days(1);
    EXPECT_EQ(MonthLog::recap_due(), "");
}
