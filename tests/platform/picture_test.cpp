#include "platform/drawing/picture.h"
#include "platform/system/files.h"
#include "support/scratch_folder.h"
#include <filesystem>
#include <gtest/gtest.h>

TEST(Pixels, PngKeepsEveryPixel) {
    Pixels pixels(5, 3);
    for (int i = 0; i < 15; ++i) pixels.set(i % 5, i / 5, {float(i) / 15, 0.5f, 1, float(i) / 14});
    const Pixels read = decode_pixels(encode_png(pixels));
    EXPECT_EQ(read.width, 5);
    EXPECT_EQ(read.rgba, pixels.rgba);
}

TEST(Pixels, ShrinkingKeepsColours) {
    Pixels pixels(96, 96);   // white on clear black: edges must not turn grey
    for (int y = 0; y < 96; ++y)
        for (int x = 24; x < 72; ++x) pixels.set(x, y, {1, 1, 1});
    const Pixels small = pixels.scaled(11, 11);
    ASSERT_EQ(small.width, 11);
    for (int x = 0; x < 11; ++x) EXPECT_TRUE(small.at(x, 5).a < 0.05f || small.at(x, 5).r > 0.97f) << x;
    EXPECT_GT(small.at(5, 5).a, 0.97f);
    EXPECT_EQ(pixels.part(90, 90, 20, 20).width, 6);   // what lies outside is left out
}

// News pictures and files chosen by players can say anything.
TEST(Pixels, HostileFilesTakeNoMemory) {
    std::string png = encode_png(Pixels(2, 2));
    std::string huge = png;
    huge[16] = huge[20] = 0x7f;   // two billion pixels a side
    EXPECT_FALSE(decode_pixels(huge));
    EXPECT_FALSE(decode_pixels(png.substr(0, 40)));
    std::string endless = png;
    endless.insert(33, "\x7f\xff\xff\xfftEXt and no more of it");
    EXPECT_FALSE(decode_pixels(endless));   // fault: it was read for ever
    EXPECT_FALSE(decode_pixels("\xff\xd8\xff\xc0 and then nothing that a picture would have"));
    EXPECT_FALSE(decode_pixels(""));
    EXPECT_FALSE(load_pixels("assets/images/no such picture.png"));
    const ScratchFolder folder;
    write_file("film.png", png);
    EXPECT_TRUE(load_pixels("film.png"));
    std::filesystem::resize_file(folder.path + "/film.png", int64_t(1) << 33);   // takes no room on the disk either
    EXPECT_FALSE(load_pixels("film.png"));
    EXPECT_FALSE(load_picture("assets/images/no such picture.png"));
}

TEST(Pixels, LargePicturesAreReduced) {
    const Pixels read = decode_pixels(encode_png(Pixels(5000, 10)));
    EXPECT_EQ(read.width, 4096);
    EXPECT_EQ(read.height, 8);
}
