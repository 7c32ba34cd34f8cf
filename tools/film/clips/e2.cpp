// Episode 2, Keep Warm: three pieces are back, and the cook never knew what he had on his stove.
#include "cast.h"
#include "film.h"

namespace {

void bread(Sketch& s, const Place& at, float left) {  // so much of it is left
    const float end = -16 + 34 * left;
    for (const auto& [top, low, colour] : {std::tuple{-13.f, -6.f, 0xe0a050u}, {-7.f, -3.f, 0x5ad84au}, {-4.f, 2.f, 0xe0a050u}}) {
        s.part();
        s.fill(at({{-16, top}, {end, top}, {end - 4, (top + low) / 2}, {end, low}, {-16, low}}), colour);
    }
}
const Prop BREAD = [](Sketch& s, const Place& at) { bread(s, at, 1); };
const Prop HALF_A_BREAD = [](Sketch& s, const Place& at) { bread(s, at, 0.5f); };

void hole_in_ice(Sketch& s, const Place& at) {
    const auto steps = [&](float wide, float high) {  // round, as far as blocks can be
        Path out;
        constexpr V2 corner[]{{1, 0.4f}, {0.8f, 0.4f}, {0.8f, 0.72f}, {0.5f, 0.72f}, {0.5f, 1}};
        for (const V2 side : {V2{1, 1}, V2{-1, 1}, V2{-1, -1}, V2{1, -1}})
            for (int i = 0; i < 5; ++i) {
                const V2 c = corner[side.x * side.y > 0 ? i : 4 - i];
                out.push_back(at({side.x * c.x * wide, side.y * c.y * high}));
            }
        return out;
    };
    s.cast = 0, s.shade = 0;
    s.part();
    s.fill(steps(112, 34), 0xd8f0ff);
    s.part();
    s.fill(steps(100, 27), 0x0a1c50);
    s.patch(at({{-100, -30}, {100, -30}, {100, -17}, {-100, -17}}), 0x3a6ab8);
    for (const V2 c : {V2{-52, 6}, V2{30, 14}, V2{52, -4}}) s.mark(at({c, c + V2{26, 0}, c + V2{22, 2.5f}, c + V2{-4, 2.5f}}), 0x4a8ae0);
}

}  // namespace

CLIP(e2_open_1) {  // Anchor looks at the water, and the water looks back.
    cut("lake");
    camera({650, 440}, 1.15f);
    snow(0.7f), music(SEA);
    put(hole_in_ice, {960, 640}, 300);
    Actor& wavelength = enter("wavelength", 250, 400, 670).hold(BREAD);
    Actor& anchor = enter("anchor", 700, 440, 680).hold(BREAD);
    Actor& stitch = enter("stitch", 480, 350, 690).turn().act(REACH);
    wait(0.9);
    stitch.turn().act(POINT_UP);
    anchor.turn();
    stitch.say("Did you all eat something?");
    wavelength.act(CHEER), anchor.act(both(CHEER, PROUD));
    wait(0.8);

    cut("lake");
    camera({640, 430}, 1.05f), snow(0.5f);
    put(hole_in_ice, {880, 620}, 470);
    Actor& hero = enter("anchor", 330, 600, 790).hold(HALF_A_BREAD).act(LOOK_DOWN);
    wait(0.7);
    Thing& look = put(eyes({-0.8f, -0.4f}), {880, 612}, 330);
    sound(POP), wait(0.8);
    for (int i = 0; i < 4; ++i) {
        const float side = i % 2 ? 1 : -1, ill = 0.4f * float(i);
        look.move({880 + 90 * side, 612}, 0.5);
        hero.act([=](Pose& p) { LOOK_DOWN(p), p.lean = 9 * side, p.nod = 18 + 6 * side, p.extra[2] = ill, p.lids = 0.1f * float(i); }, 0.5);
        wait(0.5);
    }
    music(SILENCE);
    look.move({880, 612}, 0.4);
    hero.act([](Pose& p) { LOOK_AT_US(p), p.extra[2] = 1.5f, p.lids = 0.4f, p.brow = -1, p.smile = -0.8f; }), wait(0.8);
    hero.say("That was a mistake.");
    wait(0.9);
}

CLIP(e2_psa) {  // Stitch looks straight at the player.
    const auto cloth = [](Sketch& s, const Place& at) {
        s.part();
        s.fill(at({{-20, -8}, {22, -10}, {26, 24}, {6, 20}, {-6, 28}, {-22, 22}}), 0x6bd95a);
        for (int i = 0; i < 4; ++i) s.mark(at({{-12 + 8 * float(i), -4}, {-8 + 8 * float(i), -4}, {-8 + 8 * float(i), -1}, {-12 + 8 * float(i), -1}}), INK);
    };
    const auto needle = [](Sketch& s, const Place& at) {
        s.part(), s.line = 1.2f;
        s.fill(at(tube({{{-4, 6}, 3.5f}, {{12, -24}, 3}, {{20, -40}, 0.8f}})), 0xe4eeff);
    };
    cut("moonpool");
    music(TENDER);
    Actor& wavelength = enter("wavelength", 860, 360, 640).turn().act(TIRED);
    Actor& anchor = enter("anchor", 1080, 390, 650).turn().act(TIRED);
    Actor& stitch = enter("stitch", 420, 560, 780).hold(cloth, 0).hold(needle);
    const Gesture sew = [](Pose& p) { LOOK_DOWN(p), p.hand[0] = {60, 0.7f}, p.hand[1] = {50, 0.8f}; };
    const Gesture pull = both(sew, [](Pose& p) { p.hand[1] = {-30, 0.9f}; });
    stitch.act(sew);
    for (int i = 0; i < 2; ++i) stitch.act(pull), wait(0.35), stitch.act(sew), wait(0.3);
    const Gesture us = both(sew, [](Pose& p) { LOOK_AT_US(p), p.nod = 4, p.brow = 0.5f; });
    stitch.act(us), wait(0.5);
    stitch.say("Sit up straight.");
    sound(BOING);
    wavelength.act(PROUD, 0.1).hop(20, 0.3), anchor.act(PROUD, 0.1).hop(14, 0.3);
    wait(1);
    music(SILENCE);
    camera({470, 330}, 1.5f, 0.8), wait(0.9);
    stitch.say("Yes, you.");
    wait(0.4);
    stitch.act(both(us, [](Pose& p) { p.hand[1] = {-20, 0.7f}; }));
    stitch.say("With the blocks.");
    wait(0.9);
}
