#include "base/frame_loop.h"
#include "platform/system/files.h"
#include "platform/drawing/video_decoder.h"
#include "support/scratch_folder.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace {

// A second of 50 x 38 pixels, 10 pictures, with a tone of 500 Hz. Its top quarter is black. Below, the left half is
// red; the right half is blue for half a second, then green.
const std::string CLIP = std::filesystem::absolute("tests/platform/data/clip.ogv").string();

std::string color(const Pixels& picture, int x, int y) {
    const uint8_t* at = &picture.rgba[size_t(y * picture.width + x) * 4];
    std::string name;
    for (int part = 0; part < 3; ++part) name += at[part] > 200 ? '1' : at[part] < 60 ? '0' : '?';
    return name;
}

TEST(VideoDecoder, PicturesAreCutAndColoured) {
    VideoDecoder decoder(*read_file(CLIP));
    for (int round = 0; round < 2; ++round) {
        for (int i = 0; i < 10; ++i) {
            const auto frame = decoder.next();
            ASSERT_TRUE(frame);
            EXPECT_EQ(frame->pixels.width, 50);
            EXPECT_EQ(frame->pixels.height, 38);
            EXPECT_NEAR(frame->from, i * 0.1, 1e-9);
            EXPECT_EQ(color(frame->pixels, 10, 4), "000");
            EXPECT_EQ(color(frame->pixels, 10, 30), "100");
            EXPECT_EQ(color(frame->pixels, 40, 30), i < 5 ? "001" : "010");
        }
        EXPECT_FALSE(decoder.next());
        decoder.rewind();
    }
}

TEST(VideoDecoder, DamagedFilesEnd) {
    const std::string good = *read_file(CLIP);
    for (size_t place = 0; place < good.size(); place += 61) {
        std::string bad = good;
        bad[place] = char(bad[place] ^ 0x5a);
        for (const std::string& file : {bad, good.substr(0, place)}) {
            VideoDecoder decoder(file);
            int frames = 0;
            while (decoder.next()) ++frames;
            EXPECT_LE(frames, 10);
        }
    }
}

struct VideoFeedTest : testing::Test, FakeTime, Owner {
    VideoFeed feed;
    int pictures = 0, ends = 0;

    VideoFeedTest() {
        feed.changed.connect(this, [this] { ++pictures; });
        feed.finished.connect(this, [this] { ++ends; });
    }
};

TEST_F(VideoFeedTest, PlaysInTimeWithSound) {
    take_sound();
    feed.play(CLIP);
    advance_ms(450);
    EXPECT_EQ(color(feed.picture(), 40, 30), "001");
    feed.set_paused(true);
    advance_ms(2000);
    EXPECT_EQ(ends, 0);
    feed.set_paused(false);
    advance_ms(250);
    EXPECT_EQ(color(feed.picture(), 40, 30), "010");
    advance_ms(500);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(pictures, 10);
    float loudest = 0;
    for (const float sample : take_sound()) loudest = std::max(loudest, sample);
    EXPECT_NEAR(loudest, 0.5, 0.1);
}

TEST_F(VideoFeedTest, LoopsUntilStopped) {
    feed.set_loop(true);
    feed.play(CLIP);
    advance_ms(3300);
    EXPECT_EQ(color(feed.picture(), 40, 30), "001");
    advance_ms(500);
    EXPECT_EQ(color(feed.picture(), 40, 30), "010");
    feed.stop();
    advance_ms(2000);
    EXPECT_EQ(ends, 0);
}

TEST_F(VideoFeedTest, MissingFilmsEndInALaterFrame) {
    feed.finished.connect(this, [this] {
        if (ends < 3) feed.play("assets/no such film.ogv");   // the next one, from within
    });
    feed.play("assets/no such film.ogv");
    EXPECT_EQ(ends, 0);
    for (int i = 0; i < 20; ++i) frame();
    EXPECT_EQ(ends, 3);
    EXPECT_FALSE(feed.playing());
    EXPECT_FALSE(feed.picture());
}

}
