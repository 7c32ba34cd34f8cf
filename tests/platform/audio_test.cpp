#include "base/frame_loop.h"
#include "platform/sound/audio.h"
#include "base/frame.h"
#include "platform/system/files.h"
#include "support/scratch_folder.h"
#include <algorithm>
#include <filesystem>
#include <gtest/gtest.h>

namespace {

constexpr int RATE = 44100;

std::vector<int16_t> sine(float hz, float seconds, float level = 1) {
    std::vector<int16_t> samples(size_t(seconds * RATE));
    for (size_t i = 0; i < samples.size(); ++i)
        samples[i] = int16_t(std::sin(TAU * hz * float(i) / RATE) * 32767 * level);
    return samples;
}

std::string wav(const std::vector<int16_t>& samples) {
    const auto number = [](uint32_t value, size_t length) {
        return std::string(reinterpret_cast<const char*>(&value), length);
    };
    const uint32_t size = uint32_t(samples.size() * 2);
    const std::string format =
        number(1, 2) + number(1, 2) + number(RATE, 4) + number(RATE * 2, 4) + number(2, 2) + number(16, 2);
    return "RIFF" + number(size + 36, 4) + "WAVEfmt " + number(16, 4) + format + "data" + number(size, 4)
         + std::string(reinterpret_cast<const char*>(samples.data()), size);
}

struct AudioTest : testing::Test, FakeTime {
    Bus master;
    Player player;

    AudioTest() {
        player.set_bus(master);
        advance_ms(3000);   // an earlier test's sounds have faded, and the limiter has let go
        take_sound();
    }
    std::vector<float> hear(int ms) {   // left and right
        advance_ms(ms);
        return take_sound();
    }
    static float loudest(const std::vector<float>& samples, size_t side) {
        float peak = 0;
        for (size_t i = side; i < samples.size(); i += 2) peak = std::max(peak, std::abs(samples[i]));
        return peak;
    }
    static float largest_step(const std::vector<float>& samples) {
        float step = 0;
        for (size_t i = 2; i < samples.size(); ++i) step = std::max(step, std::abs(samples[i] - samples[i - 2]));
        return step;
    }
};

TEST_F(AudioTest, PlaysOnceByTheClock) {
    const Sound sound(sine(441, 0.1f, 0.5f));
    EXPECT_FLOAT_EQ(sound.seconds(), 0.1f);
    player.play(sound);
    EXPECT_TRUE(player.playing());
    EXPECT_EQ(player.remaining_ms(), 100);
    const auto first = hear(50);
    EXPECT_TRUE(player.playing());
    EXPECT_NEAR(player.remaining_ms(), 50, 3);
    EXPECT_NEAR(loudest(first, 0), 0.5, 0.01);
    EXPECT_NEAR(loudest(first, 1), 0.5, 0.01);
    hear(70);
    EXPECT_FALSE(player.playing());
    EXPECT_EQ(loudest(hear(50), 0), 0);
    player.set_pitch(0.5f);
    player.play(sound);
    EXPECT_EQ(player.remaining_ms(), 200);
    hear(150);
    EXPECT_TRUE(player.playing());
    hear(70);
    EXPECT_FALSE(player.playing());
    player.play({});
    EXPECT_FALSE(player.playing());
}

TEST_F(AudioTest, LoopsWithoutAGap) {
    player.loop(Sound(sine(440, 0.1f, 0.5f)));   // whole waves: the seam is smooth
    const auto heard = hear(1000);
    EXPECT_LT(largest_step(heard), 0.5f * TAU * 440 / RATE * 1.05f);
    EXPECT_TRUE(player.playing());
}

TEST_F(AudioTest, ChangesNeverClick) {
    player.loop(Sound(sine(200, 0.1f, 0.5f)));
    std::vector<float> heard = hear(100);
    const auto change = [&](auto fn) {
        fn();
        const auto more = hear(50);
        heard.insert(heard.end(), more.begin(), more.end());
    };
    change([&] { master.set_db(-80); });
    EXPECT_EQ(loudest(hear(30), 0), 0);
    change([&] { master.set_db(0); });
    change([&] { player.set_db(-20); });
    EXPECT_NEAR(loudest(hear(30), 0), 0.05, 0.005);
    change([&] { player.set_db(0); });
    change([&] { master.set_low_pass(900); });
    change([&] { master.set_low_pass(0); });
    change([&] { master.set_pan(-0.85f); });
    change([&] { player.set_paused(true); });
    change([&] { player.set_paused(false); });
    change([&] { player.stop(); });
    EXPECT_LT(largest_step(heard), 0.05f);   // a full change takes 5 ms
    EXPECT_EQ(loudest(hear(30), 0), 0);
}

TEST_F(AudioTest, BusesPanFilterAndLimit) {
    Bus left(&master);
    left.set_pan(-0.85f);
    player.set_bus(left);
    hear(20);
    player.loop(Sound(sine(1000, 0.1f, 0.5f)));
    auto heard = hear(100);
    EXPECT_GT(loudest(heard, 0), 10 * loudest(heard, 1));
    // As loud as in the middle
    EXPECT_NEAR(std::hypot(loudest(heard, 0), loudest(heard, 1)), std::hypot(0.5f, 0.5f), 0.01);
    left.set_pan(0);
    left.set_low_pass(100);
    hear(200);
    EXPECT_LT(loudest(hear(50), 0), 0.01);   // 12 dB an octave

    std::vector<Player> many(13);
    for (Player& one : many) one.loop(Sound(sine(300, 0.1f)));
    heard = hear(200);
    EXPECT_LE(loudest(heard, 0), 1);
    EXPECT_GT(loudest(heard, 0), 0.9);
}

TEST_F(AudioTest, SpectrumTellsLevelOfABand) {
    player.set_db(-6.0206f);   // before the spectrum
    master.set_db(-20);        // after it
    player.loop(Sound(sine(1000, 0.1f)));
    hear(200);
    EXPECT_NEAR(master.peak(900, 1100).x, 0.5, 0.08);
    EXPECT_NEAR(master.peak(900, 1100).y, 0.5, 0.08);
    EXPECT_LT(master.peak(2000, 20000).x, 0.01);
    EXPECT_LT(master.peak(20, 500).x, 0.01);
    player.stop();
    hear(200);
    EXPECT_LT(master.peak(0, 20000).x, 0.001);
}

TEST_F(AudioTest, EndedBusesAndPlayersLeaveNothing) {
    auto bus = std::make_unique<Bus>(&master);
    player.set_bus(*bus);
    player.play(Sound(sine(500, 1)));
    hear(50);
    bus = nullptr;   // what plays there goes on
    EXPECT_GT(loudest(hear(50), 0), 0.9);
    { Player other(std::move(player)); }
    hear(20);
    EXPECT_EQ(loudest(hear(50), 0), 0);
}

struct SoundFilesTest : AudioTest {
    ScratchFolder folder;
};

TEST_F(SoundFilesTest, DamagedFilesAreSilent) {
    EXPECT_FALSE(load_sound("missing.wav"));
    const std::string good = wav(sine(1000, 0.01f));
    write_file("good.wav", good);
    EXPECT_FLOAT_EQ(load_sound("good.wav").seconds(), 0.01f);
    for (size_t length = 0; length < 44; ++length) {
        write_file("cut.wav", good.substr(0, length));
        EXPECT_FALSE(load_sound("cut.wav")) << "length: " << length;
    }
    for (const std::string start : {"OggS", "\xff\xfb\x90", "ID3", "RIFF"}) {
        write_file("bad", start + std::string(5000, '\x55'));
        EXPECT_FALSE(load_sound("bad")) << start;
    }
}

const std::string DATA = std::filesystem::absolute("tests/platform/data").string();

TEST_F(AudioTest, LongFilesAreStreamedAndLoopWithoutAGap) {
    const Sound sound = load_sound(DATA + "/long.ogg");   // 500 Hz, whole waves
    EXPECT_FLOAT_EQ(sound.seconds(), 13);
    player.loop(sound);
    hear(12900);
    EXPECT_NEAR(player.remaining_ms(), 100, 5);
    const auto seam = hear(200);
    EXPECT_NEAR(loudest(seam, 0), 0.5, 0.05);
    EXPECT_LT(largest_step(seam), 0.5f * TAU * 500 / RATE * 2);
    for (auto part = seam.begin(); part + 200 < seam.end(); part += 200)
        EXPECT_GT(loudest({part, part + 200}, 0), 0.4) << "at " << part - seam.begin();
    EXPECT_NEAR(player.remaining_ms(), 12900, 5);
    player.play(sound);
    hear(13100);
    EXPECT_FALSE(player.playing());
}

// Fault: encoders put silence before and behind the sound, so each key press was answered late.
TEST_F(AudioTest, Mp3StartsAtOnce) {
    EXPECT_FLOAT_EQ(load_sound(DATA + "/tagged.mp3").seconds(), 0.2f);
    for (const char* name : {"/tagged.mp3", "/plain.mp3"}) {   // with and without the encoder's note
        const Sound sound = load_sound(DATA + name);
        ASSERT_TRUE(sound) << name;
        take_sound();
        player.play(sound);
        const auto heard = hear(100);
        size_t start = 0;
        while (start < heard.size() && std::abs(heard[start]) < 0.1f) ++start;
        EXPECT_LT(start / 2, size_t(RATE) * 6 / 1000) << name;
        player.stop();
        hear(100);
    }
}

}
