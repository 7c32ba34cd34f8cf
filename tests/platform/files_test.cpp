#include "platform/system/files.h"
#include "support/scratch_folder.h"
#include <chrono>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/stat.h>

namespace {

struct FilesTest : testing::Test {
    ScratchFolder folder;
    ~FilesTest() override {
        ::unsetenv("ZELVARIN_ASSETS");
        find_assets();
    }
};

TEST_F(FilesTest, WrittenFilesAreWholePrivateAndAlone) {
    EXPECT_TRUE(write_file("replays/one.json", "first"));
    EXPECT_TRUE(write_file("replays/one.json", std::string("a\0b", 3)));
    EXPECT_EQ(read_file("replays/one.json"), std::string("a\0b", 3));
    EXPECT_EQ(list_files("replays"), std::vector<std::string>{"one.json"});   // nothing is left beside it
    std::filesystem::create_directory(folder.path + "/replays/taken");
    EXPECT_FALSE(write_file("replays/taken", "no file can have this name"));
    EXPECT_EQ(list_files("replays"), std::vector<std::string>{"one.json"}) << "nothing of it stays, either";
    struct stat about;
    ASSERT_EQ(::stat(full_path("replays/one.json").c_str(), &about), 0);
    EXPECT_EQ(about.st_mode & 0777, 0600u);
    EXPECT_TRUE(append_file("replays/one.json", "c"));
    EXPECT_EQ(file_size("replays/one.json"), 4);
    EXPECT_TRUE(rename_file("replays/one.json", "other/two.json"));
    EXPECT_FALSE(file_exists("replays/one.json"));
    EXPECT_TRUE(remove_file("other/two.json"));
    EXPECT_FALSE(read_file("other/two.json"));
    EXPECT_EQ(file_error(), ENOENT);
}

// Fault: ZELVARIN_DATA=/dev/null, set by root, took that device from everybody else.
TEST_F(FilesTest, OnlyFoldersThatItMakesBecomePrivate) {
    const auto mode = [](const std::string& path) {
        struct stat about{};
        return ::stat(path.c_str(), &about) == 0 ? about.st_mode & 0777 : 0;
    };
    ::chmod(folder.path.c_str(), 0755);
    ASSERT_TRUE(write_file("replays/one.json", "{}"));
    EXPECT_EQ(mode(folder.path), 0755u);

    const std::string made = folder.path + "/made";
    ::setenv("ZELVARIN_DATA", made.c_str(), 1);
    ASSERT_TRUE(write_file("replays/one.json", "{}"));
    EXPECT_EQ(mode(made), 0700u);
}

TEST_F(FilesTest, UnfinishedFilesOfKilledRunsGo) {
    const std::string old = folder.path + "/settings.json.4711-3.new",
                      fresh = folder.path + "/settings.json.4712-1.new", other = folder.path + "/my-notes.new";
    for (const std::string& name : {old, fresh, other}) ASSERT_TRUE(write_file(name, "half of it"));
    for (const std::string& name : {old, other})
        std::filesystem::last_write_time(name, std::filesystem::file_time_type::clock::now() - std::chrono::hours(1));
    ASSERT_TRUE(write_file("settings.json", "{}"));
    EXPECT_FALSE(file_exists(old));
    EXPECT_TRUE(file_exists(fresh));   // another window of the game may be at it
    EXPECT_TRUE(file_exists(other));
}

TEST_F(FilesTest, AbsurdSizesAreRefused) {
    ASSERT_TRUE(write_file("cache.json", "[1]"));
    std::filesystem::resize_file(folder.path + "/cache.json", uintmax_t(1) << 40);   // takes no room on the disk
    EXPECT_FALSE(read_file("cache.json"));
    EXPECT_EQ(file_error(), EFBIG);
    EXPECT_EQ(read_start("cache.json", 3), "[1]");
    EXPECT_TRUE(load_json("cache.json").is_null());
    EXPECT_TRUE(file_exists("cache.json.unreadable"));
}

TEST_F(FilesTest, RelativePathsStayInside) {
    ASSERT_TRUE(write_file(folder.path + "-outside", "secret"));
    const std::string out = "../" + folder.path.substr(folder.path.rfind('/') + 1) + "-outside";
    EXPECT_FALSE(read_file(out));
    EXPECT_FALSE(write_file(out, "changed"));
    EXPECT_FALSE(write_file("replays/../../x", "changed"));
    EXPECT_FALSE(file_exists("assets/../" + out));
    EXPECT_FALSE(write_file("assets/images/logo.png", "changed"));
    EXPECT_TRUE(remove_file(folder.path + "-outside"));
}

TEST_F(FilesTest, UnreadableJsonIsKeptAside) {
    EXPECT_TRUE(load_json("missing.json").is_null());
    for (const char* bytes : {"{\"a\": ", "broken again"}) {
        write_file("cache.json", bytes);
        EXPECT_TRUE(load_json("cache.json").is_null());
    }
    EXPECT_EQ(read_file("cache.json.unreadable"), "{\"a\": ");
    EXPECT_EQ(read_file("cache.json.unreadable2"), "broken again");
    EXPECT_TRUE(save_json("cache.json", Map{{"b", 1}, {"a", 2}}));
    EXPECT_EQ(read_file("cache.json"), "{\"b\":1,\"a\":2}");
    EXPECT_EQ(load_json("cache.json")["a"].integer(), 2);
}

TEST_F(FilesTest, PacksReplaceGameFiles) {
    write_file("game/images/logo.png", "old");
    write_file("game/images/other.png", "stays");
    ::setenv("ZELVARIN_ASSETS", (folder.path + "/game").c_str(), 1);
    find_assets();
    ASSERT_EQ(read_file("assets/images/logo.png"), "old");

    ASSERT_TRUE(
        write_file("patch.pck", make_pack({{"assets/images/logo.png", "new"}, {"assets/extra/new.json", "[]"}})));
    ASSERT_TRUE(mount_pack("patch.pck"));
    remove_file("patch.pck");   // an update may take its place while the game runs
    EXPECT_EQ(read_file("assets/images/logo.png"), "new");
    EXPECT_EQ(read_file("assets/images/other.png"), "stays");
    EXPECT_EQ(file_size("assets/extra/new.json"), 2);
    EXPECT_EQ(list_files("assets/extra"), std::vector<std::string>{"new.json"});
}

TEST_F(FilesTest, DamagedPacksAreRefused) {
    const std::string pack = make_pack({{"assets/new.txt", "12345"}});
    for (size_t length = 0; length < pack.size(); ++length) {
        write_file("cut.pck", pack.substr(0, length));
        EXPECT_FALSE(mount_pack("cut.pck")) << "length: " << length;
    }
    write_file("long.pck", pack + "x");
    EXPECT_FALSE(mount_pack("long.pck"));
    std::string huge = pack;
    huge[huge.size() - 6] = '\x7f';   // the highest byte of the file's size
    write_file("huge.pck", huge);
    EXPECT_FALSE(mount_pack("huge.pck"));
    write_file("out.pck", make_pack({{"assets/../../.profile", "x"}}));
    EXPECT_FALSE(mount_pack("out.pck"));
    EXPECT_FALSE(mount_pack("missing.pck"));
    EXPECT_FALSE(file_exists("assets/new.txt"));
}

}
