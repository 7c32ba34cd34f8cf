// Episode 3, Nine Hundred Verses: a king sings in a storm, and nobody has heard the end of it.
#include "film.h"

#include "tracks/players.h"

namespace {

constexpr uint32_t STORMY = 0x7078b8;

const Recipe DOWNPOUR{"downpour", 11, -36, [](Effect& e) { e.note(RAIN, 0, 11, 0, 1); }};

void umbrella(Sketch& s, const Place& at) {  // wide enough for who stands behind
    s.part();
    s.fill(at(tube({{{0, 6}, 4}, {{0, -98}, 4}}, false)), 0x8a97c0);
    s.part();
    s.fill(at(curve({{-76, -78, 0}, {-70, -104}, {-14, -128}, {42, -104}, {48, -78, 0}, {28, -86}, {7, -78, 0}, {-14, -86}, {-35, -78, 0}, {-56, -86}})),
           0x6bd95a);
    for (const float x : {-56.f, 7.f}) s.patch(at({{x - 1, -70}, {x + 20, -70}, {-8, -130}, {-18, -130}}), 0xf4f7ff);
}

void bolt(Sketch& s, const Place& at) {  // ends at the origin
    s.part(), s.line = 3, s.shade = 0, s.rim_width = 0;
    s.fill(at({{0, 0}, {-22, -62}, {-2, -56}, {-34, -128}, {-10, -122}, {-36, -230}, {2, -230}, {14, -136}, {-6, -140}, {22, -70}, {2, -74}}), 0xfff8c0);
}

void boots(Sketch& s, const Place& at) {  // she left in a hurry
    for (const float x : {-10.f, 12.f}) {
        s.part();
        s.fill(at.moved({x, 0})(curve({{-9, -16, 0.2f}, {6, -16, 0.2f}, {9, -9}, {18, -7}, {20, -2, 0.5f}, {19, 0, 0}, {-9, 0, 0}})), 0x3c4688);
        s.patch(at.moved({x, 0})({{9, -12}, {24, -12}, {24, 2}, {9, 2}}), 0xff73bf);
    }
}

void puff(Sketch& s, const Place& at) {
    s.part();
    for (const V2 c : {V2{-8, 2}, V2{7, 4}, V2{0, -7}}) s.fill(at(disc(c, 10)), 0xa8a2cc);
}

}  // namespace

CLIP(e3_open_1) {  // Everybody looks for shelter, except one.
    cut("storm", STORMY);
    camera({640, 400}, 1.1f);
    rain(), music(STORM), sound(DOWNPOUR);
    const auto lightning = [&] { light(DAY), sound(BOOM, -6), light(DAY, 0.1), wait(0.1), light(STORMY, 0.5); };
    Actor& updraft = enter("updraft", 420, 380, 680).act(LOOK_UP);
    Actor& marshal = enter("marshal", 1330, 390).hold(umbrella).turn();
    Actor& blastcap = enter("blastcap", 1440, 370, 700).turn();
    const Gesture under = [](Pose& p) { p.hand[1] = {20, 0.5f}, p.elbow[1] = 1; };
    marshal.act(under).walk(850, 1.5), blastcap.act(TIRED).walk(965, 1.5);
    wait(0.4), lightning(), wait(1);
    updraft.act(CHEER).hop(30, 0.5), wait(0.3);
    updraft.say("Perfect weather!");
    updraft.act(HAPPY), wait(0.2);
    blastcap.act(SHRUG), wait(0.2);
    blastcap.say("Perfect for what?");
    blastcap.act(STAND), music(SILENCE);
    updraft.act(POINT_UP), wait(1);

    const V2 hand{500, 270};
    Thing& strike = put(bolt, hand, 210).layer(2);
    burst("flash", hand, 300), light(DAY), shake(12, 0.5), sound(BOOM);
    marshal.act(both(under, STARTLED)), blastcap.act(STARTLED);
    updraft.act([](Pose& p) { HANDS_UP(p), p.extra[2] = 1, p.lids = -0.4f, p.smile = 1, p.mouth = 0.8f, p.brow = -1; }, 0);
    wait(0.25), strike.show(0), light(STORMY, 0.5), wait(0.7);
    updraft.say("UP!");
    put(boots, {420, 680}, 380);
    updraft.move({420, -300}, 0.5, Ease::slow), sound(WHOOSH);
    for (const float x : {400.f, 432.f}) put(puff, {x, 640}, 200).grow(0.4f).grow(1.2f, 1.2).move({x, 480}, 1.4).show(0, 1.4);
    wait(0.3);
    marshal.act(both(under, LOOK_UP)), blastcap.act(LOOK_UP), wait(0.6);
    blastcap.act(LOOK_DOWN), wait(1);
}
