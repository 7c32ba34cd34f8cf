#include "base/log.h"
#include "base/random.h"
#include "platform/controls/controls.h"
#include "platform/drawing/shaders.h"
#include "platform/drawing/texture.h"
#include "platform/system/files.h"
#include "platform/system/headless.h"
#include "platform/system/window.h"
#include "support/scratch_folder.h"
#include <gtest/gtest.h>

namespace {
constexpr Color RED{1, 0, 0}, GREEN{0, 1, 0}, BLUE{0, 0, 1}, WHITE{}, BLACK{0, 0, 0};

bool near(Color a, Color b, float by = 0.02f) {
    return std::fabs(a.r - b.r) <= by && std::fabs(a.g - b.g) <= by && std::fabs(a.b - b.b) <= by
        && std::fabs(a.a - b.a) <= by;
}

struct CanvasTest : testing::Test, Headless {
    int warnings = log_warnings();
    CanvasTest() {
        set_painting(true);
        atlas.clear();   // other tests may have filled most of it
    }
    void TearDown() override { EXPECT_EQ(log_warnings(), warnings); }

    Control& drawing(Rect r, std::function<void(Canvas&)> draw) {
        auto& added = scene.root().add<Drawing>(std::move(draw));
        added.set_rect(r);
        return added;
    }
    Pixels drawn(std::function<void(Canvas&)> draw) {
        drawing({{}, scene.size()}, std::move(draw));
        frame();
        return picture();
    }
};
struct Spot {
    int x, y;
    Color color;
};
void expect_colors(const Pixels& p, const std::vector<Spot>& spots) {
    for (auto [x, y, color] : spots)
        EXPECT_TRUE(near(p.at(x, y), color)) << x << ", " << y << " is " << p.at(x, y).hex();
}
Picture plain_picture(int w, int h, Color left, Color right) {
    Pixels pixels(w, h);
    for (int y = 0; y < h; ++y)
        for (int x = 0; x < w; ++x) pixels.set(x, y, x < w / 2 ? left : right);
    return Picture(pixels);
}
}

TEST_F(CanvasTest, ShapesCoverTheirPixels) {
    const Pixels p = drawn([](Canvas& c) {
        c.fill({10, 10, 20, 10}, RED);
        c.outline({50, 10, 20, 10}, GREEN, 2);
        c.box({100, 10, 40, 20}, {.fill = RED, .edge = BLUE, .radius = 6, .border = 2});
        c.disc({170, 20}, 10, WHITE);
        c.line({200, 10}, {220, 10}, RED, 2);
    });
    expect_colors(p, {
                         {10, 10, RED},
                         {29, 19, RED},
                         {9, 10, BLACK},
                         {30, 19, BLACK},
                         {10, 20, BLACK},
                         // Centred on the edges
                         {49, 9, GREEN},
                         {50, 10, GREEN},
                         {51, 11, BLACK},
                         {70, 20, GREEN},
                         {71, 21, BLACK},
                         // Within
                         {100, 10, BLACK},
                         {120, 10, BLUE},
                         {120, 11, BLUE},
                         {120, 12, RED},
                         {139, 20, BLUE},
                         {140, 20, BLACK},
                         {170, 20, WHITE},
                         {161, 20, WHITE},
                         {162, 12, BLACK},
                         {200, 9, RED},
                         {219, 10, RED},
                         {220, 10, BLACK},
                         {210, 11, BLACK},
                     });
}

// Fault: no page of the shared texture had room for high pictures, and the search for one never ended.
TEST_F(CanvasTest, HighPicturesAndLargeCornersFindRoom) {
    resize({2200, 2200});
    scene.set_content_scale(1280.f / 2200);   // a unit is a pixel
    frame();
    const Pixels p = drawn([high = plain_picture(100, 1500, RED, GREEN)](Canvas& c) {
        c.box({{}, c.size()}, {.fill = BLUE, .radius = 1100});
        c.picture(high, {1000, 300, 100, 1500});
    });
    expect_colors(p, {{1010, 310, RED}, {1090, 1790, GREEN}, {1010, 1810, BLUE}, {300, 300, BLACK}, {340, 340, BLUE}});
}

// Every field has a grid of 36: at any size of the window its lines are there, and look the same.
TEST_F(CanvasTest, ThinLinesAreOnePixelWide) {
    for (const Vec2 size : {Vec2{1280, 860}, {1000, 672}, {641, 431}}) {
        resize(size);
        scene.root().clear();
        const Pixels p = drawn([](Canvas& c) {
            for (int i = 1; i <= 18; ++i)
                c.line({float(i) * 20.3f, 0}, {float(i) * 20.3f, 300}, WHITE),
                    c.fill({500 + float(i) * 20.3f, 0, 0.4f, 300}, WHITE);
        });
        int lit = 0;
        for (int x = 0; x < p.width; ++x) lit += near(p.at(x, 20), WHITE) ? 1 : near(p.at(x, 20), BLACK) ? 0 : 1000;
        EXPECT_EQ(lit, 36) << size.x;
    }
}

// Fault: Mesa's painter took the place in the texture for the colour, from a program's second use on.
TEST_F(CanvasTest, ColoursStayInLaterFrames) {
    auto& control = drawing({0, 0, 100, 100}, [](Canvas& c) { c.fill({{}, c.size()}, {0.2f, 0.4f, 0.6f}); });
    for (int i = 0; i < 4; ++i) {
        control.redraw();
        frame();
        EXPECT_TRUE(near(picture().at(50, 50), {0.2f, 0.4f, 0.6f})) << "frame " << i;
    }
}

TEST_F(CanvasTest, PolygonsOfAnyForm) {
    const Pixels p = drawn([](Canvas& c) {
        std::vector<Vec2> star;
        for (int i = 0; i < 26; ++i)
            star.push_back(
                Vec2{50, 50}
                + Vec2{std::cos(float(i) * TAU / 26), std::sin(float(i) * TAU / 26)} * (i % 2 ? 20.f : 45.f));
        c.polygon(star, RED, Edge::smooth);
        auto ring = arc({150, 50}, 40, 0, TAU);   // out, over a seam, and back: the single item of a wheel
        const auto hole = arc({150, 50}, 20, TAU, 0);
        ring.insert(ring.end(), hole.begin(), hole.end());
        c.polygon(ring, GREEN);
        c.polygon(std::vector<Vec2>{{200, 10}, {250, 10}, {220, 10}}, WHITE);   // no area
        c.polygon(std::vector<Vec2>{{200, 10}}, WHITE);
        c.line(std::vector<Vec2>{{300, 10}, {300, 10}}, WHITE, 3);   // no length
    });
    expect_colors(p, {{50, 50, RED}, {90, 50, RED}, {50 + 37, 50 + 9, BLACK}, {150, 50, BLACK}, {150, 20, GREEN},
                         {120, 50, GREEN}, {180, 51, GREEN}, {150, 80, GREEN}, {225, 10, BLACK}});
}

TEST_F(CanvasTest, BlendingAndBrightColours) {
    drawing({0, 0, 20, 20}, [](Canvas& c) { c.fill({{}, c.size()}, {0.4f, 0.2f, 0}); }).set_tint({2.1f, 2.1f, 2.1f});
    const Pixels p = drawn([](Canvas& c) {
        c.fill({20, 0, 80, 20}, {0.2f, 0.2f, 0.2f});
        c.fill({20, 0, 20, 20}, {1, 0, 0, 0.5f});
        c.fill({60, 0, 20, 20}, {3, 3, 3, 0.5f});   // clamped on output only: no brighter than white at this alpha
        c.set_blend(Blend::add);
        c.fill({40, 0, 20, 20}, {1, 0, 0, 0.5f});
    });
    const struct {
        int x;
        Color color;
    } cases[] = {{10, {0.84f, 0.42f, 0}}, {30, {0.6f, 0.1f, 0.1f}}, {50, {0.7f, 0.2f, 0.2f}}, {70, {0.6f, 0.6f, 0.6f}}};
    for (auto [x, color] : cases) EXPECT_TRUE(near(p.at(x, 10), color)) << x << " is " << p.at(x, 10).hex();
}

TEST_F(CanvasTest, PicturesTurnMirrorAndKeepTheirNeighboursOut) {
    const Picture small = plain_picture(40, 20, RED, GREEN), large = plain_picture(600, 300, RED, GREEN);
    const Pixels p = drawn([&](Canvas& c) {
        c.picture(small, {0, 0, 40, 20});
        c.set_transform({.scale = {-1, 1}, .pivot = {70, 0}});
        c.picture(small, {50, 0, 40, 20});
        c.set_transform({.turn = TAU / 4, .pivot = {120, 20}});
        c.picture(small, {100, 10, 40, 20});
        c.set_transform({});
        c.picture(small.part({0, 0, 20, 20}), {200, 0, 100, 100});   // far larger and smaller than they are
        c.picture(large.part({300, 0, 300, 300}), {300, 0, 100, 100});
        c.picture(large.part({0, 0, 300, 300}), {400, 0, 400, 400});
        c.picture(small.part({20, 0, 20, 20}), {800, 0, 3, 3});
    });
    expect_colors(p, {{5, 10, RED}, {35, 10, GREEN}, {55, 10, GREEN}, {85, 10, RED}, {120, 5, RED}, {120, 35, GREEN},
                         {105, 20, BLACK}, {299, 50, RED}, {300, 50, GREEN}, {399, 50, GREEN}, {799, 50, RED},
                         {800, 1, GREEN}, {802, 1, GREEN}});
}

TEST_F(CanvasTest, ClipsAlsoRoundAndTurned) {
    struct Clip {
        Rect rect;
        float turn;
    };
    for (const auto& [rect, turn] : {Clip{{0, 0, 100, 100}, 0}, Clip{{200, 0, 100, 100}, TAU / 8}}) {
        auto& clip = scene.root().add<Panel>(Box{});
        clip.set_rect(rect);
        clip.set_clip(true);
        clip.set_turn(turn);
        clip.add<Drawing>([](Canvas& c) { c.fill(Rect({}, c.size()).grown(100), RED); });
    }
    auto& round = scene.root().add<Panel>(Box{.radius = 40});
    round.set_rect({400, 0, 100, 100});
    round.set_clip(true);
    round.add<Drawing>([](Canvas& c) { c.fill(Rect({}, c.size()).grown(100), RED); });
    frame();
    const Pixels p = picture();
    expect_colors(p, {{0, 0, RED}, {99, 99, RED}, {100, 50, BLACK}, {50, 100, BLACK}, {250, 50, RED}, {250, 110, RED},
                         {205, 5, BLACK}, {322, 50, BLACK}, {404, 4, BLACK}, {495, 95, BLACK}, {450, 0, RED},
                         {400, 50, RED}, {499, 50, RED}, {415, 15, RED}, {500, 50, BLACK}});
}

// Else a spotlight in a fight would flicker, as copies of still drawings are made without their clips.
TEST_F(CanvasTest, ClippingKeepsColorsInTheirPlaces) {
    const auto blend = [](Canvas& c) {   // reaches out at the top
        c.polygon(
            std::array{Vec2{0, -40}, Vec2{100, -40}, Vec2{100, 100}, Vec2{0, 100}}, std::array{RED, BLACK, RED, BLACK});
    };
    drawing({0, 40, 100, 100}, blend);
    for (const float radius : {0.f, 20.f}) {
        auto& clip = scene.root().add<Panel>(Box{.radius = radius});
        clip.set_rect({radius > 0 ? 400.f : 200.f, 40, 100, 100});
        clip.set_clip(true);
        clip.add<Drawing>(blend);
    }
    frame();
    const Pixels p = picture();
    for (const int x : {30, 50, 80})
        for (const int y : {50, 90, 130})
            for (const int clipped : {200, 400})
                EXPECT_TRUE(near(p.at(x, y), p.at(clipped + x, y))) << clipped + x << ", " << y;
}

TEST_F(CanvasTest, MuchIsOneDrawingCall) {
    const Picture icon = plain_picture(40, 20, RED, GREEN);
    for (int i = 0; i < 50; ++i)
        drawing({float(i % 10) * 100, float(i / 10) * 100, 90, 90}, [&](Canvas& c) {
            c.box({{}, c.size()}, {.fill = BLUE, .edge = WHITE, .glow = RED, .radius = 8, .border = 1, .glow_size = 4});
            c.text({10, 40}, "Score ⚡", {.size = 14});
            c.picture(icon, {10, 50, 40, 20});
            c.line({10, 80}, {80, 85}, WHITE, 2, Edge::smooth);
        });
    frame();
    EXPECT_EQ(draw_calls.last(), 1);

    // Fields side by side, each with a large picture between shapes: what doesn't overlap is drawn together.
    scene.root().clear();
    std::vector<Picture> stacks;
    for (int i = 0; i < 6; ++i) stacks.push_back(plain_picture(200, 400, RED, GREEN));
    for (int i = 0; i < 6; ++i)
        drawing({float(i) * 210, 0, 200, 400}, [&stacks, i](Canvas& c) {
            c.fill({{}, c.size()}, BLUE);
            c.picture(stacks[size_t(i)], {{}, c.size()});
            c.fill({10, 10, 20, 20}, WHITE);
        });
    frame();
    EXPECT_EQ(draw_calls.last(), 8);
    const Pixels p = picture();
    EXPECT_TRUE(near(p.at(5 * 210 + 15, 15), WHITE) && near(p.at(5 * 210 + 50, 15), RED));
}

TEST_F(CanvasTest, TargetsEqualDirectDrawing) {
    const auto draw = [](Canvas& c) {
        c.disc({30, 30}, 20, {1, 1, 1, 0.5f});
        c.fill({10, 40, 60, 20}, {1, 0.5f, 0, 0.3f});
        c.text({5, 20}, "Text", {.size = 15, .color = GREEN, .outline = 3});
    };
    Target target;
    target.paint({80, 70}, draw);
    const Pixels p = drawn([&](Canvas& c) {
        c.fill({{}, c.size()}, {0.2f, 0.1f, 0.5f});
        c.picture(target.picture(), {{}, target.size()});
        c.set_transform({.shift = {100, 0}});
        c.set_transform({});
    });
    drawing({100, 0, 80, 70}, draw);
    frame();
    const Pixels both = picture();
    for (int y = 0; y < 70; ++y)
        for (int x = 0; x < 80; ++x) ASSERT_TRUE(near(both.at(x, y), both.at(x + 100, y), 0.03f)) << x << ", " << y;
    EXPECT_FALSE(near(both.at(120, 45), p.at(120, 45)));

    target.paint({80, 70}, [](Canvas& c) { c.fill({{}, c.size()}, RED); });   // shown without a draw callback
    frame();
    EXPECT_EQ(draw_callbacks.last(), 0);
    EXPECT_TRUE(near(picture().at(40, 30), RED));
}

// Only what changed is painted anew; the picture must not show it.
TEST_F(CanvasTest, PartsPaintedAnewLeaveNoTraces) {
    Random random(5);
    std::vector<Control*> all;
    std::array<Rect, 12> pieces;
    pieces.fill({20, 60, 20, 30});
    resize({640, 430});
    drawing({0, 0, 1280, 860}, [](Canvas& c) { c.fill({{}, c.size()}, {0.1f, 0.1f, 0.2f}); });
    for (int i = 0; i < 12; ++i) {
        const Color color = from_hsv({float(i) / 12, 0.7f, 0.9f}, 0.7f);
        const Rect& piece = pieces[size_t(i)];
        all.push_back(&drawing({float(i % 4) * 150, float(i / 4) * 150, 170, 170}, [color, i, &piece](Canvas& c) {
            if (i % 2) {   // reaches beyond the control
                c.set_transform({.turn = 0.5f, .pivot = c.size() * 0.5f});
                c.fill({{}, c.size()}, color);
            } else c.box({{}, c.size()}, {.fill = color, .glow = color, .radius = 12, .glow_size = 8});
            for (float x = piece.x; x < piece.right(); x += 10) c.disc({x, piece.y}, 8, WHITE);
            c.text({20, 40}, "Text", {.size = 20});
        }));
    }
    for (int round = 0; round < 40; ++round) {
        const size_t which = size_t(random.range(0, 11));
        Control& c = *all[which];
        switch (random.range(0, 7)) {
            case 0: c.set_shift({random.real(-50, 50), random.real(-50, 50)}); break;
            case 1: c.set_visible(!c.visible()); break;
            case 2: c.set_tint({1, 1, 1, random.real(0, 1)}); break;
            case 3: c.set_turn(random.real(0, 1)); break;
            case 4: c.set_level(random.range(0, 2)); break;
            case 5: c.set_scale({0.5f * float(random.range(1, 3)), 1}); break;
            default: pieces[which] = {random.real(0, 99), random.real(0, 150), random.real(0, 70), 0}; c.redraw();
        }
        advance_ms(100);   // scaled letters are drawn anew once they stand still
        const Pixels parts = picture();
        resize({641, 430});
        frame();
        resize({640, 430});
        frame();
        const Pixels whole = picture();
        const auto same = [](uint8_t a, uint8_t b) { return std::abs(a - b) <= 4; };   // rounded on different ways
        ASSERT_TRUE(std::equal(parts.rgba.begin(), parts.rgba.end(), whole.rgba.begin(), whole.rgba.end(), same))
            << "round " << round;
    }
}

// Small pictures and letters share one texture. When it is full, all that is shown is drawn anew.
TEST_F(CanvasTest, FullAtlasStartsAnew) {
    std::vector<Picture> pictures;
    for (int i = 0; i < 450; ++i)
        pictures.push_back(plain_picture(150, 150, from_hsv({float(i % 30) / 30, 1, 1}), WHITE));
    int first = 0;
    auto& many = drawing({0, 0, 640, 100}, [&](Canvas& c) {
        for (int i = 0; i < 10; ++i) c.picture(pictures[size_t(first + i)], {float(i) * 60, 0, 60, 60});
    });
    drawing({0, 200, 300, 100}, [](Canvas& c) { c.box({{}, c.size()}, {.fill = RED, .radius = 10}); });
    const auto shows = [&](int i) {
        return near(picture().at(i * 60 + 10, 30), from_hsv({float((first + i) % 30) / 30, 1, 1}));
    };
    for (int round = 0; round < 3; ++round) {
        for (first = 0; first < 440; first += 10) {
            many.redraw();
            frame();
        }
        first -= 10;
        EXPECT_TRUE(shows(0) && shows(9) && near(picture().at(150, 250), RED)) << "round " << round;
        advance_ms(11'000);   // the texture isn't emptied more often than this
        EXPECT_TRUE(shows(0) && shows(9) && near(picture().at(150, 250), RED)) << "round " << round;
    }
    EXPECT_LT(texture_memory.last(), 150'000);
}

// Fault: letters were made for each size that a growing text had, until the texture filled the memory.
TEST_F(CanvasTest, GrowingTextsNeedFewLetters) {
    const std::string text = "K.O. DOUBLE quick fx 0123456789";
    float size = 12;
    const auto draw = [&](Canvas& c) { c.text({10, 120}, text, {.size = size, .outline = size / 10}); };
    auto& growing = drawing({0, 0, 1280, 200}, draw);
    const auto grow = [&](float to, float step) {
        for (; size < to; size += step) growing.redraw(), frame();
    };
    grow(20, 4);
    const int64_t before = texture_memory.last();
    grow(120, 0.3f);
    EXPECT_LE(texture_memory.last(), before + Atlas::WIDTH * Atlas::HEIGHT * 4 / 1024);

    size = 37;   // the last step: now it stays, and is as sharp as any other
    growing.redraw();
    advance_ms(300);
    EXPECT_EQ(draw_callbacks.last(), 0);
    drawing({0, 200, 1280, 200}, draw);
    frame();
    const Pixels p = picture();
    EXPECT_EQ(p.part(0, 0, 1280, 200).rgba, p.part(0, 200, 1280, 200).rgba);
}

// Mesa's painter copies what stands still while something moves behind it.
TEST_F(CanvasTest, StillDrawingsLookTheSameLater) {
    Target target;
    target.paint({50, 50}, [](Canvas& c) { c.fill({{}, c.size()}, GREEN); });
    auto& moving = drawing({0, 0, 300, 300}, [](Canvas& c) { c.fill({{}, c.size()}, {0.1f, 0.2f, 0.5f}); });
    auto& still = drawing({30, 40, 200, 201}, [&target](Canvas& c) {
        c.box({{}, c.size()}, {.fill = {1, 1, 1, 0.3f}, .glow = RED, .radius = 12, .glow_size = 8});
        c.picture(target.picture(), {{}, c.size()}, Color().alpha(0.5f), 20);
        c.disc({60, 60}, 40, RED.alpha(0.5f));
        c.set_blend(Blend::add);
        c.fill({20, 20, 100, 100}, {0.3f, 0.2f, 0.6f, 0.5f});
    });
    const auto later = [&] {
        for (int i = 0; i < 5; ++i) moving.redraw(), frame();
        return picture();
    };
    const auto expect_same = [&](const Pixels& now) {   // as when it is drawn anew
        still.redraw();
        frame();
        const Pixels fresh = picture();
        for (int y = 0; y < 300; ++y)
            for (int x = 0; x < 300; ++x) ASSERT_TRUE(near(now.at(x, y), fresh.at(x, y))) << x << ", " << y;
    };
    expect_same(later());
    later();
    still.set_tint({1, 0.5f, 1, 0.6f});
    expect_same(later());
    later();
    target.paint({50, 50}, [](Canvas& c) { c.fill({{}, c.size()}, BLUE); });
    expect_same(later());
}

// Also those that a few pixels in between would do for
TEST_F(CanvasTest, ShrunkPicturesShowAllOfTheirPixels) {
    const auto stripes = [](Color color) {
        Pixels pixels(600, 400);
        for (int i = 0; i < 600 * 400; ++i) pixels.set(i % 600, i / 600, i % 2 ? color : BLACK);
        return pixels;
    };
    Picture picture(stripes(WHITE));
    drawing({0, 0, 75, 50}, [&picture](Canvas& c) { c.picture(picture, {{}, c.size()}); });
    for (const Color color : {WHITE, RED}) {
        picture.replace(stripes(color));
        frame();
        const Pixels p = this->picture();
        for (int x = 0; x < 75; ++x) EXPECT_TRUE(near(p.at(x, 20), BLACK.mix(color, 0.5f), 0.03f)) << x;
    }
}

TEST_F(CanvasTest, FilmsShowTheirNewPixels) {
    Picture film = plain_picture(40, 20, RED, RED);
    auto& control = drawing({0, 0, 40, 20}, [&](Canvas& c) { c.picture(film, {{}, c.size()}); });
    frame();
    for (const Color color : {GREEN, BLUE, WHITE}) {
        Pixels next(40, 20);
        for (int i = 0; i < 800; ++i) next.set(i % 40, i / 40, color);
        film.replace(next);
        if (color == GREEN) control.redraw();   // from then on by itself
        frame();
        EXPECT_TRUE(near(picture().at(20, 10), color)) << color.hex();
    }
}

TEST_F(CanvasTest, StillScreenIsNotShownAgain) {
    drawing({0, 0, 100, 100}, [](Canvas& c) { c.fill({{}, c.size()}, RED); });
    frame();
    EXPECT_GT(draw_calls.last(), 0);
    frame();
    EXPECT_EQ(draw_calls.last(), 0);
    EXPECT_EQ(draw_callbacks.last(), 0);
}

// Fault: the guide for newcomers stands still and fills the window, but the menu that moved beneath it was painted on.
TEST_F(CanvasTest, NothingIsPaintedBeneathAnOpaqueControl) {
    Control& moving = drawing({0, 0, 100, 100}, [](Canvas& c) { c.fill({{}, c.size()}, RED); });
    Control& over = drawing({{}, scene.size()}, [](Canvas& c) { c.fill({{}, c.size()}, BLUE); });
    over.set_opaque(true);
    frame();
    moving.set_shift({10, 0});
    frame();
    EXPECT_EQ(draw_calls.last(), 0);
    const auto shows = [&] { return frame(), !near(picture().at(50, 50), BLUE); };
    EXPECT_FALSE(shows());
    over.set_tint({1, 1, 1, 0.5f});
    EXPECT_TRUE(shows()) << "it fades";
    over.set_tint({});
    over.set_shift({200, 0});
    EXPECT_TRUE(shows()) << "it doesn't fill the window any more";
}

// Fault: a page with 12 portraits stood still for 170 ms while it opened.
TEST_F(CanvasTest, PicturesComeInTheBackground) {
    const ScratchFolder folder;
    Pixels pixels(300, 200);
    for (int y = 0; y < 200; ++y)
        for (int x = 0; x < 300; ++x) pixels.set(x, y, x < 150 ? RED : GREEN);
    for (const char* name : {"soon.png", "now.png"}) write_file(name, encode_png(pixels));
    write_file("cut.png", encode_png(pixels).substr(0, 100));
    const Picture soon = load_soon("soon.png"), cut = load_soon("cut.png"), now = load_soon("now.png");
    EXPECT_FALSE(soon.ready());
    EXPECT_EQ(soon.size(), (Vec2{300, 200}));   // nothing has to move when it is there
    EXPECT_FALSE(load_soon("missing.png"));
    load_picture("now.png");
    EXPECT_TRUE(now.ready());
    auto& box = scene.root().add<PictureBox>(soon, Fit::cover);
    box.set_rect({0, 0, 100, 200});
    box.keep_in_view({0.9f, 0.5f});
    for (int frames = 0; frames < 200 && !soon.ready(); ++frames) frame();
    frame();
    EXPECT_TRUE(near(picture().at(10, 100), GREEN));
    box.keep_in_view({0, 0.5f});
    frame();
    EXPECT_TRUE(near(picture().at(90, 100), RED));
    EXPECT_FALSE(cut.ready());                 // stays clear
    EXPECT_EQ(log_warnings(), warnings + 1);   // about the cut picture
    warnings = log_warnings();
    forget_pictures();
}

// The browser's game starts with the heads of many pictures.
void finish_pictures();
TEST_F(CanvasTest, PicturesWhoseHeadCameFirstShowLater) {
    const ScratchFolder folder;
    const std::string whole = encode_png(Pixels(30, 20));
    write_file("later.png", whole.substr(0, 32));
    const Picture asked = load_picture("later.png");
    for (int frames = 0; frames < 5; ++frames) frame();
    EXPECT_EQ(asked.size(), (Vec2{30, 20}));
    EXPECT_FALSE(asked.ready());
    write_file("later.png", whole);
    finish_pictures();
    EXPECT_TRUE(asked.ready());
    forget_pictures();
}

TEST_F(CanvasTest, EveryShaderCompilesAhead) {
    warm_shaders();
    EXPECT_GT(cold_shaders(), 0);
    for (int frames = 0; frames < 100 && cold_shaders(); ++frames) frame();
    EXPECT_EQ(cold_shaders(), 0);
}

TEST_F(CanvasTest, EffectsSeeThePictureAndThePlace) {
    // The right frame must not light the left one's edge
    const Picture sheet = plain_picture(200, 100, CLEAR, GREEN);
    auto& figure =
        drawing({0, 0, 100, 100}, [&](Canvas& c) { c.picture(sheet.part({0, 0, 100, 100}), {{}, c.size()}); });
    figure.set_effect({"flash", {0, 1, 1, 0, 0}});
    auto& lit =
        drawing({100, 0, 100, 100}, [&](Canvas& c) { c.picture(sheet.part({100, 0, 100, 100}), {{}, c.size()}); });
    lit.set_effect({"flash", {1, 0, 1, 0, 0}});
    auto& film = drawing({200, 0, 100, 100}, [](Canvas& c) { c.fill({{}, c.size()}, WHITE); });
    film.set_effect({"video_edges"});
    frame();
    const Pixels p = picture();
    EXPECT_TRUE(near(p.at(99, 50), BLACK)) << p.at(99, 50).hex();
    EXPECT_TRUE(near(p.at(150, 50), RED));
    EXPECT_TRUE(near(p.at(250, 90), WHITE) && near(p.at(250, 0), BLACK) && near(p.at(200, 90), BLACK));
    lit.set_effect({"flash", {0, 0, 1, 0, 0}});   // new values need no draw callback
    frame();
    EXPECT_EQ(draw_callbacks.last(), 0);
    EXPECT_TRUE(near(picture().at(150, 50), GREEN));
}
