// Episode 4, Special Delivery: six pieces make a sun that lies down again, and the seventh leaves by sea.
#include "cast.h"
#include "film.h"

namespace {

constexpr float HORIZON = 430;
const Recipe SIGH{"sigh", 1.4, -23, [](Effect& e) {   // a whole town sighs
                      for (const float pitch : {52.f, 57.f, 64.f}) e.note(CHOIR, 0, 0.9, pitch - 5, 0.4f, pitch + 2);
                  }};

const Recipe YAWN{
    "yawn", 1.2, -20, [](Effect& e) { e.note(CELLO, 0, 0.45, 57, 0.5f, 50), e.note(CELLO, 0.45, 0.5, 43, 0.5f, 57); }};

const auto night_sky = [] { return palisar_sky(0x0a1030, 0x1c2c66, 0x3a4a90, 1); };
const auto morning_sky = [] { return palisar_sky(0x4a7ad8, 0xff9a80, 0xffec9a, 0); };
const Gesture seasick = [](Pose& p) { p.extra[2] = 1.5f, p.brow = -1, p.lids = -0.1f, p.smile = -0.7f; };

Image sea() {   // a sea whose blocks grow toward the viewer
    Image out(1280, 720 - int(HORIZON));
    out.paint(out.all(), [](V2 p) {
        const float near = std::sqrt(p.y / float(720 - HORIZON)), row = whole(near * 16);
        const int block = int(whole((p.x - 640) / (14 + 9 * row) + chance(int(row), 4)));
        const float glint = chance(block, int(row), 7);
        return solid(mix(hex(0x4a78c0), hex(0x1a3478), near) * (glint > 0.93f ? 1.7f : 0.9f + 0.2f * glint));
    });
    return out;
}

}   // namespace

CLIP(e4_open_1) {   // The sun has six pieces. It gets up, looks around and lies down again.
    const auto face = [](V2 look, float open, float mouth = 0) {
        return [=](Sketch& s, const Place& at) {
            whole_sun(false, 32)(s, at.moved({0, -50}));
            s.line = 1.8f;
            eyes(look, open)(s, at.moved({-6, -24}).scaled(1.7f));
            if (mouth > 0) s.part(), s.fill(at(disc({-6, 18}, 15, mouth)), 0x5a1430);
        };
    };
    const auto house = [](int i) {   // a house's upper left corner: eight houses stand on each side of the bay
        const float far = float(i % 8);
        return V2{i < 8 ? 44 * far - 10 : 1246 - 44 * far, 330 + 22 * far - 90 * chance(i, 2)};
    };
    const auto town = [=](Sketch& s, const Place& at) {
        for (int i = 0; i < 16; ++i)
            s.part(), box(s, at, house(i), {house(i).x + 42, 560}, i % 2 ? 0x56649c : 0x6474b0);
        s.part();
        for (const float x : {-20.f, 880.f}) {
            box(s, at, {x, 530}, {x + 420, 740}, 0x7a8cc8);
            for (int i = 0; i < 7; ++i) box(s, at, {x + 62 * float(i), 508}, {x + 62 * float(i) + 34, 534}, 0x7a8cc8);
        }
    };
    const auto windows = [=](int which) {
        return [=](Sketch& s, const Place& at) {
            s.line = 0, s.rim_width = 0, s.shade = 0;
            for (int i = 0; i < 16; ++i)
                for (int k = 0; k < 3; ++k) {
                    const V2 middle = house(i) + V2{21, 24 + 34 * float(k)};
                    if (int(chance(i, k, 5) * 2) == which && middle.y < 495)
                        s.part(), s.fill(at.moved(middle)(square(7)), 0xffd870);
                }
        };
    };
    cut(night_sky(), NIGHT);
    Thing& dawn = put(morning_sky(), {640, 360}, 1280).show(0);
    const V2 under{640, HORIZON + 260}, up{640, HORIZON - 78};
    std::vector<Thing*> suns;
    for (const auto& f :
        {face({0, 0.5f}, 0.6f), face({-1, 0}, 1), face({1, 0}, 1), face({0, 0}, 0.1f, 1.2f), face({0, 0.8f}, 0.1f)})
        suns.push_back(&put(f, under, 260));
    const auto look = [&](size_t which) {
        for (size_t i = 0; i < suns.size(); ++i) suns[i]->show(i == which);
    };
    look(0);
    Thing& shine = lamp({640, HORIZON}, 0xc07830, 10);
    put(sea(), {640, (720 + HORIZON) / 2}, 1280);
    scenery(town);
    std::vector<Thing*> lit;
    for (const int i : {0, 1}) lit.push_back(&scenery(windows(i)).show(0));

    music(MORNING);
    wait(0.1);
    for (Thing* sun : suns) sun->move(up, 2, Ease::soft);
    dawn.show(1, 1.8), light(DAY, 1.8), shine.move(up, 2).shine(0, 500, 1.8);
    for (Thing* window : lit) wait(0.9), window->show(1), sound(POP);   // everybody gets up
    wait(0.5);
    music(SILENCE), look(1), sound(SQUEAK), wait(0.7);
    look(2), sound(SQUEAK), wait(0.7);
    look(3), sound(YAWN), wait(0.9);
    look(4), wait(0.2);
    sound(WHOOSH);
    suns[4]->spin(-70, 0.9).move(under, 1.1, Ease::slow);
    dawn.show(0, 1.1), light(NIGHT, 1.1), shine.move({640, HORIZON}, 1.1).shine(0, 0, 1.1), wait(1.1);
    for (Thing* window : lit) window->show(0), sound(CLICK), wait(0.15);

    cut(night_sky(), EVENING);   // he does the same as the sun before
    put(sea(), {640, (720 + HORIZON) / 2}, 1280);
    Actor& longsight = enter("longsight", 140, 500, 850);
    Actor& updraft = enter("updraft", 410, 510, 860);
    Actor& anchor = enter("anchor", 1130, 500, 850).turn();
    Actor& blastcap = enter("blastcap", 750, 560, 850);
    scenery([](Sketch& s, const Place& at) {
        s.part();
        box(s, at, {-20, 620}, {1300, 760}, 0x7a8cc8);
        s.patch(at({{-20, 620}, {1300, 620}, {1300, 634}, {-20, 634}}), 0xb0c0f0);
        for (int i = 0; i < 9; ++i)
            s.patch(at({{150 * float(i), 634}, {150 * float(i) + 5, 634}, {150 * float(i) + 5, 740},
                        {150 * float(i), 740}}),
                0x5a68a8);
    });
    lamp({640, 560}, 0x8c5a30, 620);
    for (Actor* one : {&longsight, &updraft, &anchor, &blastcap}) one->act(CHEER);
    wait(0.6);
    sound(SIGH, -2), light(0xb4bcf4, 0.8);
    for (Actor* one : {&longsight, &updraft, &anchor, &blastcap})
        one->act(both(SAD, [](Pose& p) { p.hips.y = 8, p.curl = 6, p.stretch = 0.94f; }), 0.7);
    wait(1);
    blastcap.act(both(SAD, LOOK_AT_US)), wait(0.3);
    blastcap.say("I know that feeling.", V2{600, 130});
    blastcap.act([](Pose& p) { p.lids = 1, p.smile = 0.4f; }), wait(0.4);
    blastcap.spin(-36, 0.9), wait(0.25);
    sound(WHOOSH), blastcap.move({960, 1350}, 0.8, Ease::slow), wait(0.7);
    sound(THUD), shake(5, 0.3);
    for (Actor* one : {&longsight, &updraft, &anchor}) one->act(LOOK_DOWN);
    for (const float x : {800.f, 850.f}) {
        write("Z", {x, 600}, 60, 0xe8ecff).layer(2).grow(0.2f).grow(1, 0.7).move({x + 20, 1180 - x}, 1.4, Ease::fast);
        sound(SIGH, -9), wait(0.4);
    }
    wait(0.6);
}

CLIP(e4_open_2) {   // A violet boat slips out of the harbor with a parcel that glows.
    const auto foam = [](Sketch& s, const Place& at) {
        s.line = 0, s.rim_width = 0;
        for (int i = 0; i < 16; ++i) {
            const float x = 290 * chance(i, 1) - 130, y = 12 * chance(i, 2), half = 8 + 14 * chance(i, 3);
            s.part(), s.cast = 0, box(s, at, {x - half, y}, {x + half, y + 5}, i % 2 ? 0xb8c8ff : 0x6a7ad8);
        }
    };
    const auto stamp = [](Sketch& s, const Place& at) {
        const Place p = at.turned(0.15f);
        s.part(), s.line = 0.8f, s.cast = 1, s.shade = 0;
        for (int i = -2; i <= 2; ++i)
            for (const float side : {-1.f, 1.f})
                s.fill(p(disc({4.4f * float(i), 10 * side}, 2.2f)), 0xfffaf0),
                    s.fill(p(disc({9 * side, 4.8f * float(i)}, 2.2f)), 0xfffaf0);
        box(s, p, {-9, -10}, {9, 10}, 0xfffaf0);
        draw_cell(s, p, 6, steel(0xff5a64));
    };
    const auto boat = [&](V2 at, float wide) -> Thing& {
        Thing& hull = put(draw_craft("boat_courier"), at, 1.7f * wide).grow(1 / 1.7f);
        lamp({}, 0xc87c30, 0.8f * wide).ride(hull, {0.27f * wide, -0.1f * wide});
        put(foam, {}, 0.45f * wide).ride(hull, {0, 0.2f * wide});
        put(stamp, {}, 0.54f * wide).ride(hull, {0.235f * wide, -0.125f * wide});
        return hull;
    };
    constexpr uint32_t DUSK = 0xc0b8f4;
    cut("harbor", DUSK);
    camera({700, 380}, 1.7f);
    music(SNEAKING);
    boat({1240, 400}, 420).move({560, 400}, 3.2, Ease::fast);
    wait(3.3);

    cut("harbor", DUSK);
    boat({360, 400}, 210).move({140, 400}, 7, Ease::even);
    scenery([](Sketch& s, const Place& at) {
        s.part();
        box(s, at, {420, 650}, {1300, 740}, 0x8a6a78);
        for (float x = 420; x < 1280; x += 70) s.patch(at({{x, 650}, {x + 4, 650}, {x + 4, 740}, {x, 740}}), 0x4a3a5a);
    });
    Actor& updraft = enter("updraft", 660, 440, 690).turn().act(PEER);
    Actor& anchor = enter("anchor", 1010, 460, 690).turn();
    wait(0.8);
    updraft.act(both(POINT, HAPPY)).hop(30, 0.4);
    updraft.say("Is that a stamp?");
    anchor.act(PEER), wait(0.9);
    music(SILENCE), anchor.act(SAD), wait(0.5);
    anchor.say("Is that a boat?");
    anchor.act(both(seasick, LOOK_AT_US));
    sound(SQUEAK), camera({900, 330}, 1.5f, 0.7), wait(1.5);
}

CLIP(e4_escape) {   // The Riptide runs out on a beach, as waves do. Nobody looks at the hill far behind.
    const auto beam = [](uint32_t colour, float far) {   // a beam that fades toward the sky
        return [=](Sketch& s, const Place& at) {
            s.line = 0, s.rim_width = 0, s.shade = 0, s.cast = 0;
            for (float y = 0; y < 410; y += 36) {
                const float low = far * (160 - 0.25f * (y + 36)), high = far * (160 - 0.25f * y);
                s.part();
                s.fill(at({{680 - low, y + 36}, {680 + low, y + 36}, {680 + high, y}, {680 - high, y}}),
                    blend(0x142048, colour, 0.1f + y / 450));
            }
        };
    };
    const auto beach = [](Sketch& s, const Place& at) {
        s.part();
        s.fill(at(curve({{-20, 590, 0}, {500, 600}, {900, 640}, {1300, 690, 0}, {1300, 760, 0}, {-20, 760, 0}})),
            0xd8b888);
    };
    Thing *gold, *violet, *warm, *cold;
    const auto scene = [&](float far) {
        cut(night_sky(), 0xb4bcf4);
        gold = &scenery(beam(0xffd860, far)), violet = &scenery(beam(0xc070ff, far)).show(0);
        scenery([=](Sketch& s, const Place& at) {
            PALISAR(s, at.moved({680 - 640 * far, HORIZON + 4 - 612 * far}).scaled(far));
        });
        put(sea(), {640, (720 + HORIZON) / 2}, 1280);
        scenery(beach);
        const V2 top{680, HORIZON - 150 * far};
        warm = &lamp(top, 0xa07030, 600 * far), cold = &lamp(top, 0x7038d0, 2000 * far).show(0);
    };
    const Gesture offer = [](Pose& p) {
        p.hand[1] = {-8, 1.05f}, p.elbow[1] = 0, p.lids = 1, p.look.x = -0.1f, p.lean = -10, p.nod = -6, p.brow = -0.5f,
        p.smile = -0.2f, p.extra[3] = 0.2f;
    };
    const Prop last = sun_piece('I', 15);

    scene(0.3f);
    enter("updraft", 130, 250, 680), enter("anchor", 270, 260, 690).act(seasick), enter("blastcap", 410, 260, 700);
    Actor& sailor = enter("vanta", 1520, 300, 630).turn().act(offer).hold(last);
    lamp({}, 0xc08030, 230).ride(sailor, {110, -190});
    Thing& riptide = put(draw_craft("riptide_flow"), {1480, 570}, 440);
    music(SEA), sound(SPLASH);
    riptide.move({960, 570}, 1, Ease::fast), sailor.move({1000, 630}, 1, Ease::fast), wait(1);
    riptide.move({1000, 576}, 0.9), sailor.move({1040, 636}, 0.9), wait(0.7);
    sailor.move({700, 700}, 0.6).hop(80, 0.6), wait(0.6), sound(THUD, -6), wait(0.2);

    scene(0.42f);
    Actor& anchor = enter("anchor", 210, 420, 730).act(seasick);
    Actor& blastcap = enter("blastcap", 470, 440, 740);
    Actor& vanta = enter("vanta", 1060, 440, 740).turn().act(offer).hold(last);
    Thing& glow = lamp({}, 0xc08030, 330).ride(vanta, {150, -290});
    vanta.walk(850, 0.7), wait(0.7);
    blastcap.act(both(REACH, [](Pose& p) { p.hand[1] = {-16, 1}; })), wait(0.4);
    vanta.hold({}).act(STAND), blastcap.hold(last).act(both(POINT_UP, HAPPY));
    glow.ride(blastcap, {110, -330}), sound(SPARKLE);
    wait(0.6);
    vanta.say("You should have stayed at home tonight.", V2{1060, 130});
    music(SILENCE), sound(BOOM, -6);
    gold->show(0, 0.8), violet->show(1, 0.8), warm->show(0, 0.8), cold->show(1, 0.8), wait(1.2);
    vanta.say("The King kept seats for you.", V2{1060, 130});
    blastcap.act(both(STARTLED, LOOK_UP)), anchor.act(both(seasick, LOOK_UP));
    wait(1.2);
}

CLIP(e4_psa) {   // Anchor stands on a pier. It does not move, but he does not trust it.
    cut("harbor", 0xd8d0ff);
    const auto pier = [](Sketch& s, const Place& at) {
        for (const float x : {230.f, 560.f, 900.f}) s.part(), box(s, at, {x, 650}, {x + 54, 760}, 0x7a5468);
        s.part();
        s.fill(at({{220, 600}, {1020, 600}, {1070, 640}, {1070, 668}, {170, 668}, {170, 640}}), 0xc8947c);
        s.patch(at({{170, 640}, {1070, 640}, {1070, 668}, {170, 668}}), 0x8a5c60);
        for (int i = 1; i < 12; ++i) {
            const float top = 220 + 66.7f * float(i), low = 170 + 75 * float(i);
            s.patch(at({{top, 600}, {top + 3, 600}, {low + 4, 640}, {low + 4, 668}, {low, 668}, {low, 640}}), 0x5a3a50);
        }
    };
    const auto rope = [](Sketch& s, const Place& at) {   // a rope, to be safe
        s.part();
        s.fill(at(tube({{{612, 478}, 9}, {{520, 560}, 9}, {{430, 585}, 9}, {{350, 582}, 9}})), 0xf0d8a0);
        s.part();
        box(s, at, {318, 560}, {352, 622}, 0x4a5880), box(s, at, {306, 548}, {364, 568}, 0x4a5880);
        s.part();
        box(s, at, {314, 576}, {356, 594}, 0xf0d8a0);
    };
    const auto toy = [](Sketch& s, const Place& at) {   // folded of paper
        s.part(), s.fill(at({{0, -34}, {18, -8}, {-18, -8}}), 0xffffff);
        s.part(), s.fill(at({{-34, -14}, {34, -14}, {20, 6}, {-20, 6}}), 0xfffaf0);
    };
    const auto stomp = [&](Actor& who) {
        who.act([](Pose& p) { LOOK_DOWN(p), p.foot[1] = {20, -18}; }, 0.2), wait(0.35);
        who.act(LOOK_DOWN, 0.1), wait(0.1), sound(THUD, -3), wait(0.4);
    };
    music(SEA);
    Thing& boat = put(toy, {1400, 580}, 300);
    scenery(pier);
    Actor& anchor = enter("anchor", 640, 430, 628);
    scenery(rope);
    wait(0.5);
    stomp(anchor), stomp(anchor);
    anchor.act(both(LOOK_AT_US, SHRUG)), wait(0.4);
    anchor.act(LOOK_AT_US);
    anchor.say("Before a boat trip, eat nothing.", V2{270, 150});
    boat.move({-60, 580}, 5, Ease::even);
    wait(1.2);
    anchor.act(both(LOOK_DOWN, seasick)), music(SILENCE), wait(1.4);
    anchor.act(both(LOOK_AT_US, seasick));
    anchor.say("After it, also nothing.", V2{270, 150});
    wait(1);
}
