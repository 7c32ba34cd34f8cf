#include "base/clock.h"
#include "base/log.h"
#include "core/themes.h"
#include "platform/controls/controls.h"
#include "platform/system/headless.h"
#include "support/services.h"
#include "ui/kit/scenes/audio_viz.h"
#include "ui/kit/scenes/backdrop.h"
#include "ui/kit/scenes/banner_art.h"
#include "ui/kit/scenes/card_shimmer.h"
#include "ui/kit/scenes/crest_evolve.h"
#include "ui/kit/scenes/floating_pieces.h"
#include "ui/kit/scenes/synth_background.h"
#include <gtest/gtest.h>
#include <numbers>

namespace {
struct ScenesTest : testing::Test {
    GameServices services;
    Headless game;
    Control& screen = scene.root().add();
    ~ScenesTest() override {
        screen.remove();
        game.frame();
    }

    template <class T> T* find() {
        T* found = nullptr;
        screen.walk([&](Control& c) {
            if (auto* control = dynamic_cast<T*>(&c)) found = control;
            return true;
        });
        return found;
    }
    bool is_blank() {   // the same colour everywhere
        const Pixels shot = game.picture();
        const Color first = shot.at(0, 0);
        for (int y = 0; y < shot.height; y += 3)
            for (int x = 0; x < shot.width; x += 3)
                if (!(shot.at(x, y) == first)) return false;
        return true;
    }
};
}

// ---- The animated background ----

TEST_F(ScenesTest, EveryThemeMovesInFewDrawCalls) {
    game.set_painting(true);
    game.resize({640, 430});   // quicker to paint
    game.set_frame_ms(200);
    for (const Theme& theme : THEMES) {
        Palette->apply_theme(theme.name);
        if (Palette->current_theme != theme.name) continue;
        for (const Ground ground : {Ground::own, Ground::picture}) {
            auto& background = screen.add<SynthBackground>(ground);
            game.advance_ms(1200);
            const std::string what = std::string(theme.name) + (ground == Ground::own ? "" : " over a picture");
            EXPECT_LE(draw_calls.last(), 8) << what;
            EXPECT_EQ(is_blank(), theme.name == "Classic") << what;
            background.remove();
            game.frame();
        }
    }
    EXPECT_EQ(log_warnings(), 0);
}

TEST_F(ScenesTest, EnergyFollowsTheLevelAndRestsWhileHidden) {
    auto& background = screen.add<SynthBackground>();
    Game->in_game = true;
    Game->level = 5;
    game.advance_ms(600);
    EXPECT_NEAR(background.energy(), 0.3f, 0.02f) << "half a level range a second";
    game.advance_ms(1000);
    EXPECT_NEAR(background.energy(), 4 / 9.f, 0.001f);

    Game->in_game = false;
    background.set_visible(false);
    game.frame();
    const float hidden = background.energy();
    game.advance_ms(1000);
    EXPECT_EQ(draw_callbacks.last(), 0);
    EXPECT_EQ(background.energy(), hidden);
    background.set_visible(true);
    game.advance_ms(1000);
    EXPECT_EQ(background.energy(), 0);
}

TEST_F(ScenesTest, ClearedRowsLightTheBackdrop) {
    game.resize({320, 215});
    const Backdrop backdrop(screen);
    game.frame();
    const auto* background = find<SynthBackground>();
    const auto flare = [&](int rows) {   // just after a clear
        Game->lines_event.emit(rows, {});
        game.frame();
        return background->flare + 1.1f / 60;
    };
    EXPECT_NEAR(flare(1), 0.59f, 0.002f);
    game.advance_ms(1600);
    EXPECT_EQ(background->flare, 0);
    EXPECT_NEAR(flare(4), 0.35f + 0.72f + 0.12f, 0.002f) << "the second in a row";
    for (int i = 0; i < 8; ++i) flare(4);
    EXPECT_NEAR(flare(4), 1.6f, 0.002f) << "never more";
    game.advance_ms(4100);
    EXPECT_NEAR(flare(1), 0.59f, 0.002f) << "the row of clears has ended";
    Settings->ambience = 0;
    EXPECT_NEAR(flare(4), 1.1f / 60, 0.002f);
}

TEST_F(ScenesTest, BackdropFollowsThemeAndSettings) {
    Backdrop backdrop(screen);
    struct {
        const char* theme;
        bool effects, moves;
    } cases[] = {
        {"Emerald", true, true}, {"Emerald", false, false}, {"Cracktro", false, true}, {"Classic", true, false}};
    for (const auto& [theme, effects, moves] : cases) {
        Palette->apply_theme(theme);
        Settings->bg_effects = effects;
        game.frame();
        backdrop.apply_bg_effects();
        game.frame();
        const auto* background = find<SynthBackground>();
        EXPECT_EQ(background && background->shown(), moves) << theme << (effects ? "" : ", effects off");
    }
}

TEST_F(ScenesTest, HueAndOldScreenChangeThePictureAndGiveItBack) {
    Backdrop backdrop(screen);
    Settings->bg_effects = false;   // nothing moves
    const auto shot = [&] {
        backdrop.apply_bg_effects();
        backdrop.apply_hue();
        backdrop.apply_crt();
        game.frame();
        return game.picture().rgba;
    };
    const auto plain = shot();
    Settings->backdrop_hue = 30;
    EXPECT_NE(shot(), plain);
    Settings->backdrop_hue = 0;
    EXPECT_EQ(shot(), plain);
    Settings->crt_effect = true;
    EXPECT_NE(shot(), plain);
    Settings->effects_enabled = false;
    EXPECT_EQ(shot(), plain);
}

// ---- Spectra ----

// Fault: random bars danced to nothing.
TEST_F(ScenesTest, SpectrumShowsWhatIsPlayed) {
    auto& music = screen.add<AudioViz>();
    auto& effects = screen.add<AudioViz>(SpectrumLevels::sfx);
    std::vector<int16_t> tone(44100);
    for (size_t i = 0; i < tone.size(); ++i)
        tone[i] = int16_t(20000 * std::sin(2 * std::numbers::pi * 1000 * double(i) / 44100));
    Player player;
    player.set_bus(Audio->music);
    player.loop(Sound(tone));
    game.advance_ms(1500);

    const auto& levels = music.levels().levels;
    const int band = int(
        32 * std::log(1000 / SpectrumLevels::FREQ_LO) / std::log(SpectrumLevels::FREQ_HI / SpectrumLevels::FREQ_LO));
    for (int i = 0; i < 32; ++i) {
        if (i == band) {
            EXPECT_GT(levels[size_t(i)], 0.3f);
        } else if (std::abs(i - band) > 1) {
            EXPECT_LT(levels[size_t(i)], 0.1f * levels[size_t(band)]) << "band " << i;
        }
    }
    for (const float level : effects.levels().levels) EXPECT_EQ(level, 0);

    EXPECT_FALSE(is_blank());
    Settings->ambience = 0;
    game.frame();
    EXPECT_TRUE(is_blank());
    game.advance_ms(100);
    EXPECT_EQ(draw_callbacks.last(), 0);
}

// ---- Decorations ----

TEST_F(ScenesTest, PressPopsTheNearestPiece) {
    int reached = 0;
    screen.input.connect(&screen, [&](Event& event) { reached += event.kind == Event::press; });
    auto& pieces = screen.add<FloatingPieces>();
    game.advance_ms(100);
    const auto popped = [&] {
        return std::count_if(pieces.pieces().begin(), pieces.pieces().end(), [](auto& p) { return p.burst > 0; });
    };

    // Pieces float anywhere: take one that no other piece covers
    const auto room = [&](const FloatingPieces::Piece& piece) {
        float least = 1e9f;
        for (const auto& other : pieces.pieces())
            if (&other != &piece) least = std::min(least, (other.pos - piece.pos).length());
        return least;
    };
    const auto& list = pieces.pieces();
    const size_t alone = size_t(
        std::max_element(list.begin(), list.end(), [&](auto& a, auto& b) { return room(a) < room(b); }) - list.begin());
    const FloatingPieces::Piece nearest = list[alone];
    bool hit = false;   // the middle of a piece may be a hole
    for (float x = -2; x <= 2 && !hit; x += 0.5f)
        for (float y = -2; y <= 2 && !hit; y += 0.5f) hit = pieces.try_pop(nearest.pos + Vec2{x, y} * nearest.cell);
    EXPECT_TRUE(hit);
    EXPECT_EQ(popped(), 1);
    EXPECT_GT(pieces.pieces()[alone].burst, 0);

    game.advance_ms(900);
    EXPECT_EQ(popped(), 0);
    EXPECT_FALSE(pieces.try_pop({-500, -500}));
    game.click({1, 1});
    game.frame();
    EXPECT_EQ(reached, popped() ? 0 : 1) << "a press beside the pieces goes on to what lies behind";
}

TEST_F(ScenesTest, CardsShimmerAndRest) {
    auto& card = screen.add<Panel>(Box{.fill = {0, 0, 0.2f}});
    card.set_rect({100, 100, 300, 200});
    auto& light = card.add<CardShimmer>();
    game.advance_ms(300);
    EXPECT_EQ(draw_callbacks.last(), 0);
    const auto lit = [&] {
        const Pixels shot = game.picture();
        for (int x = 100; x < 400; x += 4)
            if (shot.at(x, 200).r > 0.02f) return true;
        return false;
    };
    light.set_active(true);
    game.advance_ms(330);
    EXPECT_TRUE(lit());
    light.set_active(false);   // its first pass goes on to the end
    game.advance_ms(30);
    EXPECT_TRUE(lit());
    game.advance_ms(500);
    EXPECT_FALSE(lit());
    EXPECT_EQ(draw_callbacks.last(), 0);

    light.sweep_global({now_ms(), 0, 900, 1, 160, 0.9f, Color().alpha(0.5f)});
    game.advance_ms(480);
    EXPECT_TRUE(lit()) << "shared by all cards, active or not";
    Settings->ambience = 0;
    game.frame();
    EXPECT_FALSE(lit());
    game.advance_ms(100);
    EXPECT_EQ(draw_callbacks.last(), 0);
}

TEST_F(ScenesTest, CeremonyEndsOnceAndNotBeforeTheOldCrestHasBurst) {
    int ended = 0;
    const Weak<CrestEvolve> ceremony = screen.add<CrestEvolve>(-1, 12, 0);
    ceremony->finished.connect(&screen, [&] { ++ended; });
    game.advance_ms(500);
    game.click({600, 400});
    game.press(Key::space);
    game.advance_ms(500);
    EXPECT_EQ(ended, 0) << "too early to be cut short";
    game.click({600, 400});
    game.advance_ms(200);
    game.click({600, 400});
    game.advance_ms(200);
    EXPECT_EQ(ended, 0) << "it fades first";
    game.advance_ms(100);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(ceremony);
}

TEST_F(ScenesTest, BannersCoverTheirCard) {
    for (const char* id : {"none", "", "no such banner"}) EXPECT_EQ(BannerArt::add_to(screen, id), nullptr);
    Pixels sides(100, 50);   // red, green in the middle half, red
    for (int y = 0; y < 50; ++y)
        for (int x = 0; x < 100; ++x) sides.set(x, y, x >= 25 && x < 75 ? Color{0, 1, 0} : Color{1, 0, 0});
    const Picture picture(sides);
    screen.add<Drawing>([&](Canvas& canvas) { BannerArt::draw_cover(canvas, picture, {100, 100, 300, 300}); });
    game.frame();
    const Pixels shot = game.picture();
    for (const int x : {104, 250, 395}) EXPECT_LT(shot.at(x, 250).r, 0.1f) << x;
    EXPECT_GT(shot.at(250, 102).g, 0.9f);
}
