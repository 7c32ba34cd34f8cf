#include "base/frame_loop.h"
#include "platform/system/system.h"
#include "base/frame.h"
#include "platform/system/files.h"
#include "platform/system/second_start.h"
#include "platform/system/window.h"
#include "support/scratch_folder.h"
#include <algorithm>
#include <chrono>
#include <filesystem>
#include <future>
#include <gtest/gtest.h>
#include <thread>

namespace {

struct SystemTest : testing::Test, Owner {
    ScratchFolder folder;
    std::string path = std::getenv("PATH") ? std::getenv("PATH") : "";
    ~SystemTest() override { ::setenv("PATH", path.c_str(), 1); }

    void stand_in(const std::string& name, const std::string& script) {   // takes the place of a program
        write_file("bin/" + name, "#!/bin/sh\n" + script + "\n");
        std::filesystem::permissions(folder.path + "/bin/" + name, std::filesystem::perms::owner_all);
        ::setenv("PATH", (folder.path + "/bin:" + path).c_str(), 1);
    }
    static bool comes(const std::function<bool()>& true_soon) {
        for (int tries = 0; tries < 5000; ++tries) {
            run_frame();
            if (true_soon()) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    }
};

TEST_F(SystemTest, ProcessesGetWordsAndInputUnchanged) {
    stand_in("zelvarin-helper",
        "printf '%s|' \"$@\" > '" + folder.path + "/words'; cat > '" + folder.path + "/input'; exit 3");
    const std::string input(200'000, 'i');   // more than a pipe holds
    Process process;
    ASSERT_TRUE(process.start({"zelvarin-helper", "$(id) `id`", "a b", ""}, input));
    EXPECT_TRUE(comes([&] { return !process.running(); }));
    EXPECT_EQ(process.exit_code(), 3);
    EXPECT_EQ(read_file("words"), "$(id) `id`|a b||");
    EXPECT_TRUE(read_file("input") == input);
}

TEST_F(SystemTest, ProcessesEndWhenToldAndOnlyThen) {
    EXPECT_FALSE(Process().start({"zelvarin-no-such-program"}));
    EXPECT_FALSE(Process().start({}));
    Process process;
    ASSERT_TRUE(process.start({"sleep", "60"}));
    EXPECT_TRUE(process.running());
    process.stop();
    EXPECT_TRUE(comes([&] { return !process.running(); }));
    EXPECT_EQ(process.exit_code(), 128 + 15);

    stand_in("zelvarin-helper", "sleep 0.05; touch '" + folder.path + "/done'");
    Process().start({"zelvarin-helper"});   // dropped at once
    EXPECT_TRUE(comes([&] { return file_exists("done"); }));
}

TEST_F(SystemTest, ChosenFile) {
    ::setenv("XDG_CURRENT_DESKTOP", "GNOME", 1);
    std::string chosen = "none";
    const auto choose = [&] {
        chosen = "none";
        choose_file("Open a replay", "png,jpg", {this, [&](const std::string& file) { chosen = file; }});
        EXPECT_EQ(chosen, "none");
        EXPECT_TRUE(comes([&] { return chosen != "none"; }));
    };
    stand_in("zenity", "echo \"/home/vex/my $2 $3\"");
    EXPECT_TRUE(can_choose_file());
    choose();
    EXPECT_EQ(chosen, "/home/vex/my --title=Open a replay --file-filter=*.png *.jpg");
    stand_in("zenity", "echo /home/vex/x.png; exit 1");   // the player pressed "Cancel"
    choose();
    EXPECT_EQ(chosen, "");
}

TEST_F(SystemTest, Language) {
    for (const char* name : {"LANGUAGE", "LC_ALL", "LC_MESSAGES"}) ::unsetenv(name);
    const std::pair<const char*, const char*> cases[] = {
        {"de_AT.UTF-8", "de"}, {"pt_BR", "pt"}, {"zh_CN.UTF-8", "zh"}, {"C", "en"}, {"C.UTF-8", "en"}, {"POSIX", "en"}};
    for (const auto& [lang, expected] : cases) {
        ::setenv("LANG", lang, 1);
        EXPECT_EQ(locale(), expected) << lang;
    }
    ::unsetenv("LANG");
}

TEST_F(SystemTest, OnlyWebPagesAreOpened) {
    int told = 0;
    url_not_opened.connect(this, [&told] { ++told; });
    EXPECT_TRUE(open_url("https://example.org/"));
    EXPECT_FALSE(open_url("file:///etc/passwd"));
    EXPECT_FALSE(open_url("--help"));
    EXPECT_EQ(told, 2) << "who pressed the link";
    EXPECT_EQ(last_opened, "https://example.org/");
    set_clipboard("copied");
    std::string pasted;
    read_clipboard({this, [&pasted](const std::string& text) { pasted = text; }});
    EXPECT_EQ(pasted, "copied");
    EXPECT_GT(memory_used(), 1 << 20);
    EXPECT_GT(system_facts()["memory"].integer64(), memory_used());
    EXPECT_FALSE(is_installed());
}

}

// Fault: a link opened a second game with the same data, and the one that ran heard nothing of it.
TEST_F(SystemTest, SecondStartHandsItsLinkOver) {
    ASSERT_FALSE(hand_over_start("")) << "the first one plays";
    std::vector<std::string> links;
    hear_later_starts(this, [&links](const std::string& link) { links.push_back(link); });
    const std::string link = "zelvx://127.0.0.1/duel";
    const auto start = [](const std::string& with) { return std::async(std::launch::async, hand_over_start, with); };
    auto second = start(link), third = start("");
    EXPECT_TRUE(comes([&links] { return links.size() == 2; }));
    EXPECT_TRUE(second.get() && third.get());
    EXPECT_EQ(std::count(links.begin(), links.end(), link), 1);
    window.closing.emit();
    EXPECT_FALSE(hand_over_start(link)) << "the first one ends, and takes no more";
    window.closing.emit();
}
