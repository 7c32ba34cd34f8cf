// Nothing that was saved is lost: not to another game that runs at the same time, to a full disk or to a sudden end.
#include "base/format.h"
#include "base/frame_loop.h"
#include "base/jobs.h"
#include "core/merge.h"
#include "core/settings.h"
#include "platform/system/files.h"
#include "platform/system/window.h"
#include "support/scratch_folder.h"
#include <csignal>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

static Value json(std::string text) {   // with ' for "
    std::replace(text.begin(), text.end(), '\'', '"');
    return parse_json(text).value_or(Value());
}

TEST(MergeTest, ChangesOfBothGames) {
    const struct {
        Merge how;
        const char *before, *mine, *theirs, *expected;
    } cases[] = {
        {Merge::newest, "1", "1", "2", "2"},
        {Merge::newest, "1", "3", "2", "3"},
        {Merge::newest, "1", "1", "null", "1"},
        {Merge::newest, "{'a': 1, 'b': 1, 'c': 1}", "{'a': 2, 'b': 1}", "{'a': 1, 'b': 3, 'c': 1, 'd': 4}",
            "{'a': 2, 'b': 3, 'd': 4}"},
        {Merge::best, "{'x': 1}", "{'x': 3}", "{'x': 2, 'y': 3}", "{'x': 3, 'y': 3}"},
        {Merge::best, "1", "2", "3", "3"},
        {Merge::count, "100", "103", "102", "105"},
        {Merge::count, "5000", "60", "5000", "60"},   // a new week
        {Merge::count, "5000", "60", "90", "90"},
        {Merge::count, "{'vex': [3, 1]}", "{'vex': [4, 1], 'nova': [0, 1]}", "{'vex': [3, 3], 'nova': [1, 0]}",
            "{'vex': [4, 3], 'nova': [1, 1]}"},
        {Merge::count, "{'achv': []}", "{'achv': [['*', 'a']]}", "{'achv': [['*', 'b']]}",
            "{'achv': [['*', 'a'], ['*', 'b']]}"},
        {Merge::all, "['a', 'b']", "['c', 'a']", "['a', 'b', 'd']", "['c', 'a', 'd']"},
        {Merge::all, "['a', 'b']", "['a', 'b', 'c']", "['b']", "['b', 'c']"},
    };
    for (const auto& [how, before, mine, theirs, expected] : cases)
        EXPECT_EQ(to_json(merged(how, json(before), json(mine), json(theirs))), to_json(json(expected)))
            << before << ' ' << mine << ' ' << theirs;
}

class SavingTest : public testing::Test, public FakeTime {
protected:
    ScratchFolder folder;
};

// Fault: the last of two windows to save erased what the other had saved.
TEST_F(SavingTest, TwoGamesAtOnce) {
    SettingsStore one, other;
    const auto save = [this](SettingsStore& settings) {
        settings.save_settings();
        advance_ms(50);
    };
    one.nick = "Vex";
    save(one);
    other.theme = "Retro";
    other.friend_nicks = {"nova"};
    other.set_nick_cred("box", "nova", "secret");
    save(other);
    one.friend_nicks = {"lyra"};
    one.set_nick_cred("box", "vex", "hidden");
    save(one);
    other.theme = "Glam";
    save(other);

    SettingsStore next;
    EXPECT_EQ(next.nick, "Vex");
    EXPECT_EQ(next.theme, "Glam");
    EXPECT_EQ(next.friend_nicks, (std::vector<std::string>{"lyra", "nova"}));
    EXPECT_EQ(next.get_nick_cred("box", "nova"), "secret");
    EXPECT_EQ(next.get_nick_cred("box", "vex"), "hidden");
}

TEST_F(SavingTest, GamesUnderAnOldNameAreCountedOnce) {
    write_file(SettingsStore::PATH, R"({"chat": {"h2h": {"jörg": [2, 1]}}})");
    SettingsStore one, other;
    one.h2h_add("Jorg", true);
    one.save_settings();
    advance_ms(50);
    ASSERT_EQ(load_json(SettingsStore::PATH)["chat"]["h2h"], (Value(Map{{"jorg", List{3, 1}}})));
    // An older version of the game has saved meanwhile
    write_file(SettingsStore::PATH, R"({"chat": {"h2h": {"jorg": [3, 1], "jörg": [0, 1]}}})");
    other.h2h_add("Jörg", false);
    other.save_settings();
    advance_ms(50);
    EXPECT_EQ(SettingsStore().h2h_record("Jorg"), (std::vector{3, 3}));
}

TEST_F(SavingTest, FourProgramsSaveAtTheSameMoment) {
    constexpr int PROGRAMS = 4, GAMES = 15;
    for (int program = 0; program < PROGRAMS; ++program) {
        if (::fork() != 0) continue;
        for (int game = 0; game < GAMES; ++game) {
            SettingsStore settings;
            ++settings.solo_games;
            settings.solo_achv.push_back(fmt("%d-%d", program, game));
            settings.save_settings();
        }
        ::_exit(0);
    }
    while (::wait(nullptr) > 0) {}
    SettingsStore settings;
    EXPECT_EQ(settings.solo_games, PROGRAMS * GAMES);
    EXPECT_EQ(settings.solo_achv.size(), size_t(PROGRAMS * GAMES));
}

TEST_F(SavingTest, KilledWhileSaving) {
    for (int round = 0; round < 15; ++round) {
        int told[2];
        ASSERT_EQ(::pipe(told), 0);
        const pid_t program = ::fork();
        if (program == 0) {
            while (true) {
                {
                    SettingsStore settings;
                    ++settings.solo_games;
                    settings.save_settings();
                }
                if (::write(told[1], "x", 1) != 1) ::_exit(1);
            }
        }
        ::usleep(useconds_t(3000 + round * 1700));
        ::kill(program, SIGKILL);
        ::waitpid(program, nullptr, 0);
        ::close(told[1]);
        static int saved = 0;   // saves that the programs have reported as done
        char byte;
        while (::read(told[0], &byte, 1) == 1) ++saved;
        ::close(told[0]);
        const SettingsStore settings;
        ASSERT_GE(settings.solo_games, saved);
        ASSERT_LE(settings.solo_games, saved + 1);
        ASSERT_EQ(settings.problem(), "");
        saved = settings.solo_games;
    }
}

// Fault: a failed save counted as done, and what the player had reached was gone.
TEST_F(SavingTest, FullDisk) {
    rlimit usual;
    ::getrlimit(RLIMIT_FSIZE, &usual);
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    const rlimit full{100, usual.rlim_max};
    {
        SettingsStore settings;
        ::setrlimit(RLIMIT_FSIZE, &full);
        settings.nick = "Vex";
        settings.save_settings();
        advance_ms(100);
        EXPECT_NE(settings.problem().find("It keeps trying"), std::string::npos) << settings.problem();
        ::setrlimit(RLIMIT_FSIZE, &usual);
        advance_ms(10'100);
        EXPECT_EQ(settings.problem(), "");
        EXPECT_EQ(SettingsStore().nick, "Vex");

        ::setrlimit(RLIMIT_FSIZE, &full);
        settings.nick = "Nova";
        settings.save_settings();
        advance_ms(100);
        ::setrlimit(RLIMIT_FSIZE, &usual);
    }   // the end comes before the next try
    std::signal(SIGXFSZ, handler);
    EXPECT_EQ(SettingsStore().nick, "Nova");
}

// Fault: the game started with defaults and saved them over the settings that it could not read.
TEST_F(SavingTest, WhatMayNotBeReadStays) {
    const std::string path = folder.path + "/" + SettingsStore::PATH;
    std::filesystem::create_directory(path + ".d");
    std::filesystem::create_directory_symlink(path + ".d", path);
    SettingsStore settings;
    int told = 0;
    settings.problem_changed.connect(&settings, [&] { ++told; });
    EXPECT_NE(settings.problem().find("may not read " + path), std::string::npos) << settings.problem();
    settings.nick = "Vex";
    settings.save_settings();
    advance_ms(100);
    EXPECT_TRUE(std::filesystem::is_symlink(path));

    std::filesystem::remove(path);   // as if its rights were mended: both the old values and the new one count
    write_file(SettingsStore::PATH, R"({"game": {"solo_games": 9000}})");
    advance_ms(10'100);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(settings.problem(), "");
    const SettingsStore next;
    EXPECT_EQ(next.solo_games, 9000);
    EXPECT_EQ(next.nick, "Vex");
}

TEST_F(SavingTest, EndsAndPausesWaitForNothing) {
    SettingsStore settings;
    settings.music_volume = 0.25;
    settings.save_settings_soon();
    window.focus_changed.emit();   // a test's window never has the focus
    finish_jobs();
    EXPECT_EQ(SettingsStore().music_volume, 0.25);
    window.closing.emit();
    settings.music_volume = 0.5;
    settings.save_settings();   // by a listener that hears of the end after the settings
    finish_jobs();
    EXPECT_EQ(SettingsStore().music_volume, 0.5);   // what a new start of the game reads
}
