#include "base/frame_loop.h"
#include "core/audio.h"
#include "core/cosmetics.h"
#include "core/palette.h"
#include "core/settings.h"
#include "core/themes.h"
#include "platform/system/files.h"
#include "support/scratch_folder.h"
#include "support/tone.h"
#include <gtest/gtest.h>

// Every file is one steady tone, so the spectrum tells which of them plays.
class SoundTest : public testing::Test, public FakeTime {
protected:
    SoundTest() {
        ::setenv("ZELVARIN_ASSETS", (folder.path + "/game").c_str(), 1);
        add("music/a.wav", 500);
        add("music/b.wav", 2000);
        add("sfx/drop.wav", 1000, 0.03f);
        add("sfx/win.wav", 1500);
        add("sfx/sets/set2/win.wav", 4000);
        add("sfx/ann_go.wav", 3000, 2);
        find_assets();
        Settings.start();
        Palette.start();
        Cosmetics.start();
        Audio.start();
        Palette->music = "assets/audio/music/a.wav";
        Palette->ambient = "assets/audio/music/b.wav";
        advance_ms(300);   // what an earlier test left has faded
    }
    ~SoundTest() override {
        Audio.stop();
        Cosmetics.stop();
        Palette.stop();
        Settings.stop();
        ::unsetenv("ZELVARIN_ASSETS");
        find_assets();
    }
    void add(const std::string& name, float hz, float seconds = 1) {
        write_file(folder.path + "/game/assets/audio/" + name, tone(hz, seconds));
    }
    static bool hears(const Bus& bus, float hz) { return bus.peak(hz - 50, hz + 50).length() > 0.002f; }
    ScratchFolder folder;
};

TEST_F(SoundTest, MusicGoesOnUntilTheTrackChanges) {
    Audio->play_music();
    advance_ms(200);
    EXPECT_TRUE(hears(Audio->music, 500));
    Audio->crossfade_track("assets/audio/music/missing.ogg");
    Audio->crossfade_track("assets/audio/music/b.wav", 0.4f);
    advance_ms(200);
    EXPECT_TRUE(hears(Audio->music, 500));
    EXPECT_TRUE(hears(Audio->music, 2000));
    advance_ms(400);
    EXPECT_FALSE(hears(Audio->music, 500));
    EXPECT_TRUE(hears(Audio->music, 2000));
    Audio->solo_mode = [] { return "journey"; };
    Palette->theme_changed.emit();
    advance_ms(200);
    EXPECT_TRUE(hears(Audio->music, 2000));
    Audio->stop_music();
    advance_ms(300);
    EXPECT_FALSE(hears(Audio->music, 2000));
}

// Fault: music called back in the middle of a crossfade stayed as quiet as it was just then.
TEST_F(SoundTest, InterruptedCrossfadeEndsAtFullVolume) {
    Audio->play_music();
    advance_ms(300);
    const float full = Audio->music_band(450, 550);
    Audio->play_ambient();
    Audio->crossfade_track({}, 2);
    advance_ms(100);
    Audio->play_music();
    advance_ms(300);
    EXPECT_NEAR(Audio->music_band(450, 550), full, 0.01);
}

TEST_F(SoundTest, ChosenMusicTheme) {
    const struct {
        const char* theme;
        const char* mode;
        bool own;
    } cases[] = {{"", "", true}, {"Aurelin", "", false}, {"Aurelin", "zodiac", true}, {"Nonsense", "", true},
        {"Zodiac", "", true}, {"Palisar", "", true}};
    for (const char* theme : {"Aurelin", "Zodiac", "Palisar"})
        write_file(folder.path + "/game/" + std::string(find_theme(theme)->music), "track");
    find_assets();
    Palette->music = "own";
    for (auto [theme, mode, own] : cases) {
        Settings->music_theme = theme;
        Audio->solo_mode = [mode = std::string(mode)] { return mode; };
        EXPECT_EQ(Audio->track_for("game"), own ? "own" : find_theme(theme)->music) << theme;
    }
}

TEST_F(SoundTest, EffectsOfTheTheme) {
    Audio->play_sfx("win");
    advance_ms(100);
    EXPECT_FALSE(hears(Audio->effects, 4000));
    Palette->apply_theme("Crimson");
    Audio->play_sfx("win");
    advance_ms(100);
    EXPECT_TRUE(hears(Audio->effects, 4000));
}

TEST_F(SoundTest, SameEffectTooSoonIsLeftOut) {
    const auto is_new = [&] {   // the file lasts 30 ms
        take_sound();
        Audio->play_sfx("drop");
        advance_ms(10);
        const auto samples = take_sound();
        return std::any_of(samples.begin(), samples.end(), [](float sample) { return std::abs(sample) > 0.1f; });
    };
    EXPECT_TRUE(is_new());
    advance_ms(35);
    EXPECT_FALSE(is_new());   // after 45 ms
    advance_ms(5);
    EXPECT_TRUE(is_new());   // after 60 ms: the refused one does not count
}

// Fault: five players' rows in one frame, or a special used on oneself, sounded like one far too loud.
TEST_F(SoundTest, CopiesAtTheSameMomentSoundOnce) {
    const struct {
        const char* name;
        std::function<void()> play;
    } cases[] = {{"special", [] { Audio->play_special_sfx(8); }}, {"cue", [] { Audio->play_cue("thud", 0.5f); }},
        {"ping", [] { Audio->play_chat_ping("pm"); }}};
    for (const auto& sound : cases) {
        const auto loudest = [&](int times) {
            take_sound();
            while (times-- > 0) sound.play();
            advance_ms(600);
            const auto samples = take_sound();
            return *std::max_element(samples.begin(), samples.end());
        };
        const float once = loudest(1);
        EXPECT_GT(once, 0.05f) << sound.name;
        EXPECT_NEAR(loudest(5), once, 0.01f) << sound.name;
    }
}

// Fault: in quick play every fanfare for four rows broke off after a second, though most players were free.
TEST_F(SoundTest, OnlyTheNinthSoundAtOnceCutsOffTheFirst) {
    add("sfx/four_lines.wav", 2500, 2);
    add("sfx/lock.wav", 700, 2);
    find_assets();
    Audio->play_sfx("tetris");
    for (int i = 0; i < 10; ++i) {
        advance_ms(60);
        Audio->play_sfx("drop");   // 30 ms
    }
    advance_ms(300);
    EXPECT_TRUE(hears(Audio->effects, 2500));
    for (int i = 0; i < 7; ++i) Audio->play_sfx("lock");
    advance_ms(300);
    EXPECT_TRUE(hears(Audio->effects, 2500));
    Audio->play_sfx("lock");
    advance_ms(300);
    EXPECT_FALSE(hears(Audio->effects, 2500));
}

TEST_F(SoundTest, VoicesAndTheirEnd) {
    EXPECT_EQ(Audio->voice_busy_ms(), 0);
    Audio->announce("ann_go");
    EXPECT_GE(Audio->voice_busy_ms(), 1886);
    EXPECT_LE(Audio->voice_busy_ms(), 2128);
    advance_ms(1000);
    Audio->announce("");
    Audio->play_voice("assets/audio/missing.wav");
    EXPECT_GT(Audio->voice_busy_ms(), 0);
    advance_ms(1200);
    EXPECT_EQ(Audio->voice_busy_ms(), 0);
    Settings->announcer = false;
    Audio->announce("ann_go");
    EXPECT_EQ(Audio->voice_busy_ms(), 0);
}

TEST_F(SoundTest, MadeSounds) {
    EXPECT_FLOAT_EQ(make_cue("crash").seconds(), 0.42f);
    for (const char* kind : {"crash", "thud", "whoosh", "chime", "rumble", "sweep", "dark", "stone", "blip", "warp",
             "orbit_shot", "orbit_pickup", "else"}) {
        const auto listen = [&] {
            take_sound();
            Audio->play_cue(kind);
            advance_ms(600);
            return take_sound();
        };
        const auto first = listen();
        const float loudest = *std::max_element(first.begin(), first.end());
        EXPECT_GT(loudest, 0.05f) << kind;
        EXPECT_LT(loudest, 0.8f) << kind;
    }
    Settings->sfx_volume = 0;
    take_sound();
    Audio->play_cue("crash");
    Audio->play_ui("select");
    Audio->play_chat_ping("pm");
    advance_ms(100);
    const auto silence = take_sound();
    EXPECT_TRUE(std::all_of(silence.begin(), silence.end(), [](float sample) { return sample == 0; }));
}
