// Episode 2, Keep Warm: three pieces are back, and the cook never knew what he had on his stove.
#include "cast.h"
#include "film.h"

Image sub_flow(bool hurt);   // Kessel's submarine, from the cast

namespace {

// Holds his breath
const Gesture STILL = [](Pose& p) { p.hips = {0, 0}, p.curl = -4, p.nod = 0, p.stretch = 1, p.extra[0] = 0; };
const Recipe KETTLE{
    "kettle", 2, -27, [](Effect& e) { e.note(BREATH, 0, 0.5, 93, 0.5f, 81), e.note(BREATH, 0.5, 1.3, 93, 0.6f); }};
const Mood SINGING{0.16, -27, {{CHOIR, "e4:4 b4:8 a4:4 g4:6 f#4:2 e4:8 e4:4 c5:8 b4:4 a4:12 -:4", 0.5f}}};

void bread(Sketch& s, const Place& at, float left) {   // left: how much of it is left
    const float end = -16 + 34 * left;
    for (const auto& [top, low, colour] :
        {std::tuple{-13.f, -6.f, 0xe0a050u}, {-7.f, -3.f, 0x5ad84au}, {-4.f, 2.f, 0xe0a050u}}) {
        s.part();
        s.fill(at({{-16, top}, {end, top}, {end - 4, (top + low) / 2}, {end, low}, {-16, low}}), colour);
    }
}
const Prop BREAD = [](Sketch& s, const Place& at) { bread(s, at, 1); };
const Prop HALF_A_BREAD = [](Sketch& s, const Place& at) { bread(s, at, 0.5f); };

void hole_in_ice(Sketch& s, const Place& at) {
    const auto steps = [&](V2 middle, float wide, float high) {   // round, but in steps, like blocks
        Path out;
        constexpr V2 corner[]{{1, 0.4f}, {0.84f, 0.4f}, {0.84f, 0.74f}, {0.56f, 0.74f}, {0.56f, 1}};
        for (const V2 side : {V2{1, 1}, V2{-1, 1}, V2{-1, -1}, V2{1, -1}})
            for (int i = 0; i < 5; ++i) {
                const V2 c = corner[side.x * side.y > 0 ? i : 4 - i];
                out.push_back(at(middle + V2{side.x * c.x * wide, side.y * c.y * high}));
            }
        return out;
    };
    s.cast = 0, s.shade = 0, s.rim = 0x3a78d0;
    s.part();
    s.fill(steps({0, 0}, 90, 27), 0x9ad0ff, 0);   // the edge, as thick as the ice
    s.patch(steps({0, 8}, 90, 27), 0x3a78d0);
    s.patch(steps({0, 12}, 90, 27), 0x0a1848);
    for (const V2 c : {V2{-56, 10}, V2{26, 19}, V2{44, 3}})
        s.mark(at({c, c + V2{24, 0}, c + V2{20, 2}, c + V2{-4, 2}}), 0x3a70c8);
    // Blocks sawn out of the ice
    for (const V2 c : {V2{84, -26}, V2{108, -24}, V2{97, -47}})
        s.part(), draw_block(s, at.moved(c), 12, steel(0x9ad0ff));
}

Image sea(float deep) {
    Image out(1280, 720);
    out.paint(out.all(), [=](V2 p) {
        return solid(
            ramp({{0, hex(0x5ad0e8)}, {1, hex(0x1c68b0)}, {2, hex(0x123a80)}}, deep + whole(p.y / 24) * 24 / 720));
    });
    return out;
}
void chain(Sketch& s, const Place& at) {
    for (float y = 10; y < 720; y += 30) s.part(), s.fill(at(tube({{{400, y}, 7}, {{400, y + 22}, 7}})), 0x8a97c0);
}
void bell(Sketch& s, const Place& at) {   // a diving bell
    s.part();
    for (const float x : {-128.f, 128.f}) s.fill(at(tube({{{x, -182}, 7}, {{x, 0}, 7}}, false)), 0xd88a1c);
    s.part(), s.shade = 6;
    box(s, at, {-50, -228}, {50, -205}, GOLD.face);
    box(s, at, {-98, -214}, {98, -190}, GOLD.face);
    box(s, at, {-134, -200}, {134, -180}, GOLD.face);
    s.part();
    box(s, at, {-140, -4}, {140, 18}, GOLD.face);
    row(s, at, {-120, 7}, {40, 0}, 7, 5, GOLD);
}
void bubble(Sketch& s, const Place& at) {
    s.cast = 0, s.part(), s.line = 1;
    s.fill(at(square(7)), 0x8ae0ff);
    s.patch(at({{-7, -7}, {7, -7}, {7, -4}, {-7, -4}}), 0xffffff);
}

struct Gap {   // missing blocks, counted from the wall's corner
    int left = 9, top = 9, right = 0, bottom = 0;
};
void wall(Sketch& s, V2 corner, int wide, int high, float half, Gap gap = {}) {
    constexpr Steel dim{0x4a4c9c, 0x6668b4, 0x5a5caa, 0x3e408a, 0x34367a};
    for (int y = 0; y < high; ++y)
        for (int x = 0; x < wide; ++x) {
            if (x >= gap.left && x <= gap.right && y >= gap.top && y <= gap.bottom) continue;
            s.part(), s.cast = 0, s.line = 0, s.rim_width = 0;
            draw_block(s, Place{corner + V2{float(2 * x + 1), float(2 * y + 1)} * half}, half, dim);
        }
}
void station(Sketch& s, const Place& at) {   // the station from afar, with the hole in the ice above it
    wall(s, {760, 300}, 7, 6, 40, {0, 0, 2, 0});
    for (int i = 0; i < 6; ++i) {
        const Place window = at.moved({820 + 160 * float(i % 3), i < 3 ? 460.f : 620.f});
        s.part(), s.line = 2;
        s.fill(window(square(32)), 0x9a5aff);
        s.mark(window(square(23)), i == 3 ? 0xffffd0 : 0xffa850);
    }
    for (int i = 0; i < 16; ++i) {
        if (i == 4 || i == 5) continue;
        s.part(), box(s, at, {80 * float(i) - 1, -20}, {80 * float(i) + 81, 30 + 60 * chance(i, 2)}, 0xa8e4ff);
    }
}
void kitchen(Sketch& s, const Place& at) {
    s.part();
    box(s, at, {820, 160}, {1300, 600}, 0xff9048);
    for (const float x : {920.f, 970.f, 1020.f, 1070.f}) {
        s.part();
        s.fill(at(tube({{{x, 200}, 6}, {{x, 250}, 6}})), 0xffd070);
        s.fill(at(disc({x, 262}, 15)), 0xffd070);
    }
}
void kitchen_window(Sketch& s, const Place& at) {
    wall(s, {770, -60}, 4, 7, 65, {1, 2, 3, 4});
    s.part(), s.line = 2;
    for (const float y : {200.f, 580.f}) box(s, at, {868, y - 13}, {1300, y + 13}, 0x9a5aff);
    box(s, at, {868, 190}, {894, 590}, 0x9a5aff);
}
void plain_wall(Sketch& s, const Place&) { wall(s, {770, -120}, 4, 7, 65); }
void ladle(Sketch& s, const Place& at) { s.part(), s.fill(at(tube({{{-4, -18}, 5}, {{10, 46}, 5}})), 0xd8e4ff); }
void sunny_pot(Sketch& s, const Place& at) {
    piece(2, 11)(s, at.moved({14, -52}).turned(0.25f));
    s.part();
    s.fill(at({{-44, -42}, {44, -42}, {38, 0}, {-38, 0}}), 0x2a4ab0);
    s.patch(at({{-44, -42}, {44, -42}, {43, -35}, {-43, -35}}), 0x6a90f0);
}

constexpr uint32_t TEA = 0xd8782a, LIGHT_TEA = 0xffc060;
Prop tea(float wave) {   // tea that flows out of a hole in an arc
    return [=](Sketch& s, const Place& at) {
        const auto stream = [](float t) { return V2{-62 * t, 92 * t * t - 14 * t}; };
        std::vector<Rib> ribs;
        for (int i = 0; i <= 8; ++i) {
            const float t = float(i) / 8;
            ribs.push_back({at(stream(t)), 9 + 5 * t + 3 * sine(wave + 9 * t)});
        }
        s.cast = 0, s.part(), s.line = 1.4f;
        s.fill(tube(ribs), TEA);
        for (int i = 0; i < 3; ++i) s.mark(at(disc(stream(fract(0.3f * float(i) + wave / 6.3f)), 2.5f)), LIGHT_TEA);
        for (int i = 0; i < 3; ++i) {
            s.part();
            s.fill(at(disc({14 * float(i) - 76, 84 - 6 * std::fabs(sine(wave + 2 * float(i)))}, 4)), TEA);
        }
    };
}
void puddle(Sketch& s, const Place& at) {
    s.cast = 0, s.part(), s.line = 1.4f, s.shade = 0;
    s.fill(
        at(curve({{-160, 6}, {-120, -10}, {-40, -6}, {20, -14}, {110, -10}, {160, 4}, {120, 18}, {30, 14}, {-60, 22}})),
        TEA);
    for (const V2 c : {V2{-110, 2}, V2{10, -3}, V2{80, 6}})
        s.mark(at({c, c + V2{30, 0}, c + V2{24, 3}, c + V2{-6, 3}}), LIGHT_TEA);
}

void flag(Sketch& s, const Place& at) {   // Marshal's flag, with new stitches
    s.part();
    s.fill(at({{-20, -8}, {22, -10}, {26, 24}, {6, 20}, {-6, 28}, {-22, 22}}), 0x6bd95a);
    for (const float x : {-12.f, -4.f, 4.f, 12.f}) box(s, at, {x, -4}, {x + 4, -1}, INK);
}
void needle(Sketch& s, const Place& at) {
    s.part(), s.line = 1.2f, s.shade = 0, s.rim_width = 0.6f;
    s.fill(at(tube({{{-4, 6}, 3.5f}, {{12, -24}, 3}, {{20, -40}, 0.8f}})), 0xe4eeff);
}

}   // namespace

CLIP(e2_open_1) {   // Anchor looks at the water, and the water looks back.
    cut("lake");
    music(SEA);
    put(hole_in_ice, {1010, 610}, 240);
    Actor& wavelength = enter("wavelength", 250, 330, 640).hold(BREAD).act(STILL);
    Actor& anchor = enter("anchor", 730, 360, 650).hold(BREAD);
    Actor& stitch = enter("stitch", 440, 290, 660).turn().act(REACH);
    wait(0.875);
    stitch.turn().act(POINT_UP);
    anchor.act(LOOK_BACK);
    stitch.say("Did you all eat something?", V2{485, 205});
    wavelength.act(CHEER), anchor.act(both(LOOK_BACK, both(CHEER, PROUD)));
    wait(0.8);

    cut("lake");
    camera({640, 430}, 1.05f);
    put(hole_in_ice, {880, 610}, 430);
    const auto chew = [](float open) {
        return [=](Pose& p) {
            p.hand[1] = {-14, 0.52f}, p.elbow[1] = 1, p.gaze = {0.2f, 0.3f}, p.smile = 0.6f, p.mouth = open;
        };
    };
    Actor& hero = enter("anchor", 330, 600, 790).hold(HALF_A_BREAD);
    for (int i = 0; i < 5; ++i) hero.act(chew(i % 2 ? 0.6f : 0), 0.1), wait(0.17);
    Thing& look = put(eyes({-0.8f, -0.4f}), {880, 622}, 360);
    sound(POP), wait(0.3);
    hero.act(LOOK_DOWN), wait(0.7);
    for (int i = 0; i < 4; ++i) {
        const float side = i % 2 ? 1 : -1, ill = 0.4f * float(i);
        look.move({880 + 90 * side, 622}, 0.5);
        hero.act(
            [=](Pose& p) {
                LOOK_DOWN(p), p.lean = 9 * side, p.nod = 18 + 6 * side, p.extra[2] = ill, p.lids = 0.1f * float(i);
            },
            0.5);
        wait(0.5);
    }
    music(SILENCE);
    look.move({880, 622}, 0.4);
    hero.act([](Pose& p) { STILL(p), LOOK_AT_US(p), p.extra[2] = 1.5f, p.lids = 0.4f, p.brow = -1, p.smile = -0.8f; }),
        wait(0.8);
    hero.say("That was a mistake.");
    wait(0.3);
    look.show(0, 0.1), sound(POP);   // the eyes in the water get out of his way
    wait(0.9);
}

CLIP(e2_open_2) {   // They sink past a kitchen where something glows like noon, and nobody looks.
    cut(sea(0));
    music(SEA);
    scenery(station);
    const auto sink = [](Thing& thing, V2 from) { thing.move(from).move(from + V2{0, 288}, 3, Ease::even); };
    sink(scenery(chain), {0, -634});
    sink(enter("anchor", 0, 118).turn().act([](Pose& p) { p.extra[2] = 1; }), {330, 294});
    sink(enter("stitch", 0, 112).turn(), {400, 296});
    sink(enter("wavelength", 0, 114).turn(), {468, 294});
    sink(put(bell, {}, 134), {400, 294});
    for (int i = 0; i < 9; ++i) {
        const float x = 260 + 280 * chance(i, 4);
        put(bubble, {x, 400 + 500 * chance(i, 1)}, 90 + 90 * chance(i, 2)).move({x, -60}, 4, Ease::even);
    }
    wait(2.25);

    cut(sea(1), 0xe4e6ff);   // now the camera sinks with them
    const auto pass = [](Thing& thing, V2 to) { thing.move(to + V2{0, 312}).move(to, 2, Ease::even); };
    pass(scenery(kitchen), {});
    Actor& kessel = enter("kessel", 0, 290).armed(false).hold(ladle);
    pass(kessel, {1000, 650});
    for (int i = 0; i < 14; ++i) {   // Kessel stirs all the time
        const auto stir = [&](Reach hand, float lean) {
            kessel.act(
                [=](Pose& p) { p.hand[1] = hand, p.elbow[1] = 1, p.lean = lean, p.smile = 1, p.gaze = {0.6f, 0.6f}; },
                0.33),
                wait(0.33);
        };
        stir({-38, 0.8f}, 0), stir({-24, 1.15f}, 4);
    }
    wait(-28 * 0.33);
    Thing& pot = put(sunny_pot, {}, 270);
    pass(pot, {1145, 570});
    Thing& noon = lamp({}, 0xb06820, 0).ride(pot, {0, -90});
    pass(scenery(kitchen_window), {}), pass(scenery(plain_wall), {0, -720});

    scenery(chain).move({0, -590});
    enter("anchor", 225, 330, 650).turn().act([](Pose& p) { STILL(p), SAD(p), p.extra[2] = 1; });
    Actor& stitch = enter("stitch", 400, 320, 656).turn().act(STILL);
    Actor& wavelength = enter("wavelength", 570, 320, 650).turn();
    put(bell, {400, 650}, 360);
    lamp({400, 470}, 0x70503c, 360);
    wait(2);
    sound(CLANK), shake(6, 0.3), noon.shine(0xb06820, 460, 0.5), wait(0.7);
    wavelength.act([](Pose& p) {   // hands on his headphones
        STILL(p), p.hand[0] = {-112, 0.75f}, p.hand[1] = {-64, 0.8f}, p.elbow[0] = -1, p.elbow[1] = 1, p.lids = 1,
                  p.nod = 10;
    });
    music(SINGING), wait(1);
    wavelength.say("Does nobody else hear singing?", V2{470, 84});
    stitch.act([](Pose& p) { STILL(p), LOOK_BACK(p), p.smile = 1, p.lids = 0.8f; }), wait(0.7);
    stitch.say("No, dear.", V2{400, 290});
    wait(1);
}

CLIP(e2_escape) {                                  // Kessel gives himself up, and tea.
    const auto leak = [&](V2 hole, float size) {   // leaks that last as long as the first shot
        Thing* streams[]{&put(tea(0), hole, size), &put(tea(2), hole, size), &put(tea(4), hole, size)};
        for (int i = 0; i < 11; ++i) {
            for (int k = 0; k < 3; ++k) streams[k]->show(i % 3 == k ? 1 : 0);
            wait(0.17);
        }
        wait(-11 * 0.17);
    };
    cut("sublab");
    music(SNEAKING);
    put(puddle, {820, 655}, 330);
    put(sub_flow(true), {880, 440}, 620);
    leak({950, 600}, 230), leak({690, 540}, 260);
    const auto found = [&](Actor& who, int kind, float far) {   // somebody has found a piece of the sun
        who.hold(piece(kind, 7)).act([=](Pose& p) { STILL(p), p.smile = 1, p.hand[1] = {-62, far}, p.elbow[1] = 1; });
        lamp({}, 0x603810, 200).ride(who, {80, -330});
    };
    found(enter("wavelength", 120, 360, 670), 5, 1.2f);
    found(enter("anchor", 290, 380, 690), 3, 1.3f);
    found(enter("stitch", 490, 310, 700), 2, 1.2f);
    wait(1.8);

    const Gesture surrender = [](Pose& p) { HANDS_UP(p), p.hand[0] = {-110, 1.25f}, p.hand[1] = {-70, 1.25f}; };
    cut("sublab");
    Actor& kessel = enter("kessel", 860, 480, 1050).turn().armed(false).hold(TRAY).act(surrender);
    put(sub_flow(true), {910, 580}, 1000);
    Actor& stitch =
        enter("stitch", 220, 470, 790).hold(piece(2, 8)).act([](Pose& p) { STILL(p), p.hand[1] = {76, 0.9f}; });
    Thing& glow = lamp({}, 0x603810, 330).ride(stitch, {150, -180});
    wait(0.3);
    kessel.move({860, 890}, 0.4, Ease::over), sound(POP), wait(1);
    kessel.move({860, 745}, 0.4, Ease::over), sound(POP), wait(0.6);
    stitch.act([](Pose& p) { STILL(p), p.hand[1] = {0, 0.9f}, p.elbow[1] = 1, p.lean = 4, p.brow = 0.5f; });
    glow.ride(stitch, {190, -260}), sound(SPARKLE), wait(0.9);
    kessel.act(both(surrender, [](Pose& p) { p.lids = -0.4f, p.brow = -1, p.gaze = {0.7f, 0.5f}; }), 0.1), wait(0.4);
    kessel.say("That was the SUN?", V2{700, 90});
    kessel.act(both(surrender, [](Pose& p) { p.extra[2] = 1.2f, p.brow = 1; })), sound(KETTLE);
    kessel.say("Nobody tells the cook anything!", V2{820, 84});
    music(SILENCE), wait(0.4);
    kessel.act([](Pose& p) { p.hand[1] = {-44, 0.9f}, p.smile = 1, p.brow = -0.6f; }), wait(0.7);
    kessel.say("Tea?");
    wait(0.9);
}

CLIP(e2_psa) {   // Stitch looks straight at the player.
    const Gesture me = [](Pose& p) {
        p.hand[1] = {78, 0.42f}, p.elbow[1] = 1, p.brow = -0.8f, p.nod = -4, p.stretch = 1.05f, p.lids = -0.2f;
    };
    const Gesture sew = [](Pose& p) { LOOK_DOWN(p), p.hand[0] = {60, 0.7f}, p.hand[1] = {50, 0.8f}; };
    const Gesture pull = both(sew, [](Pose& p) { p.hand[1] = {-30, 0.9f}; });
    const Gesture us = both(both(STILL, sew), [](Pose& p) { LOOK_AT_US(p), p.nod = 4, p.brow = 0.15f; });

    cut("moonpool");
    music(TENDER);
    Actor& wavelength = enter("wavelength", 880, 360, 640).turn().act(both(STILL, TIRED));
    Actor& anchor = enter("anchor", 1105, 390, 650).turn().act(both(STILL, TIRED));
    Actor& stitch = enter("stitch", 400, 560, 780).hold(flag, 0).hold(needle).act(sew);
    for (int i = 0; i < 2; ++i) stitch.act(pull), wait(0.35), stitch.act(sew), wait(0.3);
    stitch.act(us), wait(0.5);
    stitch.say("Sit up straight.");
    sound(BOING);
    wavelength.act(both(STILL, PROUD), 0.1).hop(20, 0.3), anchor.act(both(STILL, PROUD), 0.1).hop(14, 0.3);
    wait(1);
    stitch.say("Yes, you.");
    wavelength.act(both(STILL, me)), anchor.act(both(STILL, me));
    music(SILENCE), wait(0.7);
    camera({400, 330}, 1.7f, 0.4), wait(0.6);
    stitch.act(both(us, [](Pose& p) { p.hand[1] = {-20, 0.7f}; })), wait(0.2);
    stitch.say("With the blocks.");
    wait(0.9);
}
