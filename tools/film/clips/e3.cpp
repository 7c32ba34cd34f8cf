// Episode 3, Nine Hundred Verses: a king sings in a storm, and nobody has heard the end of it.
#include "film.h"

#include "tracks/players.h"

Image throne_seated(bool hurt);   // Ossian on his throne, from the cast

namespace {

constexpr uint32_t STORMY = 0xb8b8f0, DUSK = 0xd0d0f8;

const Recipe DOWNPOUR{"downpour", 11, -36, [](Effect& e) { e.note(RAIN, 0, 11, 0, 1); }};

void umbrella(Sketch& s, const Place& at) {   // an umbrella for two
    s.part();
    s.fill(at(tube({{{0, 6}, 4}, {{12, -104}, 4}}, false)), 0x8a97c0);
    s.part();
    const Place top = at.moved({20, -78});
    s.fill(top(curve({{-62, 0, 0}, {-56, -26}, {0, -50}, {56, -26}, {62, 0, 0}, {42, -8}, {21, 0, 0}, {0, -8},
               {-21, 0, 0}, {-42, -8}})),
        0x6bd95a);
    for (const float x : {-21.f, 42.f}) s.patch(top({{x - 21, 8}, {x, 8}, {6, -52}, {-4, -52}}), 0xf4f7ff);
}

void bolt(Sketch& s, const Place& at) {   // lightning that ends at the origin
    s.part(), s.line = 3, s.shade = 0, s.rim_width = 0;
    s.fill(at({{0, 0}, {-22, -62}, {-2, -56}, {-34, -128}, {-10, -122}, {-36, -230}, {2, -230}, {14, -136}, {-6, -140},
               {22, -70}, {2, -74}}),
        0xfff8c0);
}

void boots(Sketch& s, const Place& at) {   // empty boots: their owner left in a hurry
    for (const float x : {-16.f, 18.f}) {
        const Place boot = at.moved({x, 0});
        s.part();
        s.fill(boot(curve(
                   {{-10, -24, 0.2f}, {6, -24, 0.2f}, {8, -10}, {18, -7}, {20, -2, 0.5f}, {19, 0, 0}, {-10, 0, 0}})),
            0x5a68c0);
        s.patch(boot({{-12, -26}, {24, -26}, {24, -17}, {-12, -17}}), 0xff73bf);
        s.patch(boot({{10, -14}, {24, -14}, {24, 2}, {10, 2}}), 0xff73bf);
    }
}

void puff(Sketch& s, const Place& at) {
    s.part();
    for (const V2 c : {V2{-8, 2}, V2{7, 4}, V2{0, -7}}) s.fill(at(disc(c, 10)), 0xa8a2cc);
}

const auto sky = [] { return palisar_sky(0x1a2260, 0x5a3a80, 0xe07a80, 0); };

// A bank of clouds that begins at `end` and goes on to one side
Prop clouds(int seed, V2 end, float side, float size, uint32_t colour) {
    return [=](Sketch& s, const Place& at) {
        const auto puffs = [&](V2 off, float smaller, auto draw) {
            for (int i = 0; i < 9; ++i) {
                const float half = size * (0.8f + 0.5f * chance(i, seed));
                draw(at(
                    disc(end + V2{side * (0.7f * size + 92 * float(i)), 0.6f * size * chance(i, seed, 1) + half} + off,
                        half * smaller)));
            }
        };
        s.part(), s.line = 4, s.shade = 0, s.cast = 0, s.rim = 0xfff0e0, s.rim_width = 4;
        puffs({}, 1, [&](const Path& puff) { s.fill(puff, colour); });
        puffs({-8, 0.45f * size}, 0.9f, [&](const Path& puff) { s.patch(puff, blend(colour, 0x4a2a8c, 0.25f)); });
    };
}

constexpr uint32_t WALL = 0x8a68d8, CELLAR = 0x54409c, WINDOW = 0xffd060;

void harp(Sketch& s, const Place& at) {
    s.part();
    for (int i = 0; i < 5; ++i) {
        const float y = -24 + 11 * float(i);
        s.mark(
            at(tube({{{-16 + 0.16f * (y + 30), y}, 1.8f}, {{20 - 0.35f * std::fabs(y), y}, 1.8f}})), 0x7af0ff, false);
    }
    s.fill(at(tube({{{-18, -36}, 7}, {{-6, 30}, 7}}, false)), GOLD.face);
    s.fill(at(tube({{{-20, -34}, 7}, {{8, -36}, 7}, {{24, -14}, 7}, {{24, 8}, 7}, {{-6, 30}, 8}}, false)), GOLD.face);
}

void palace(Sketch& s, const Place& at) {   // the palace, which flies toward the viewer
    for (const float x : {-38.f, 38.f}) {
        s.part();
        box(s, at, {x - 14, -112}, {x + 14, -30}, WALL);
        for (float k = -14; k < 14; k += 10) box(s, at, {x + k, -120}, {x + k + 6, -110}, WALL);
        for (float y = -100; y < -50; y += 20)
            s.mark(at({{x - 3, y}, {x + 3, y}, {x + 3, y + 9}, {x - 3, y + 9}}), WINDOW);
    }
    s.part();
    box(s, at, {-28, -140}, {28, -30}, WALL);
    harp(s, at.moved({-2, -88}));
    s.part();   // a crown like the king's
    box(s, at, {-32, -154}, {32, -138}, GOLD.face);
    for (const V2 c : {V2{-26, -166}, V2{0, -180}, V2{26, -166}}) box(s, at, c - V2{6, 0}, {c.x + 6, -153}, GOLD.face);
    for (const V2 c : {V2{-26, -160}, V2{0, -174}, V2{26, -160}}) draw_cell(s, at.moved(c), 5, GOLD);
    s.part();
    s.fill(at({{-66, -44}, {66, -44}, {66, -24}, {46, -24}, {46, -4}, {23, -4}, {23, 14}, {-23, 14}, {-23, -4},
               {-46, -4}, {-46, -24}, {-66, -24}}),
        CELLAR);
    s.patch(at({{-68, -46}, {68, -46}, {68, -39}, {-68, -39}}), GOLD.face);
    row(s, at, {-48, -31}, {16, 0}, 7, 4.5f, steel(WINDOW));
}

void wing(Sketch& s, const Place& at) {   // a right wing, drawn from its shoulder, with steps at the feathers' ends
    for (int i = 6; i >= 0; --i) {
        const float x = 17 * float(i), y = -1.2f * float(i * i), low = y + 74 - 6 * float(i);
        s.part();
        s.fill(at({{x, y}, {x + 18, y}, {x + 18, low - 9}, {x + 9, low - 9}, {x + 9, low}, {x, low}}),
            i % 2 ? 0xbf8cff : 0xe8d0ff);
        s.part(), draw_block(s, at.moved({x + 9, y}), 8.5f, GOLD);
    }
}

void note(Sketch& s, const Place& at) {
    s.part();
    s.fill(at({{-3, 4}, {-3, -19}, {1, -19}, {11, -14}, {11, -7}, {1, -12}, {1, 4}}), 0x7af0ff);
    s.part(), draw_block(s, at.moved({-4, 3.5f}), 5.5f, AMMO);
}

const Mood SONG{0.125, -26,
    {// the builders' old tune, but slower
        {HARP, "e4:6 b4:10 a4:4 g4:4 f#4:4 g4:4 e4:6 c5:10 b4:4 a4:4 f#4:8", 0.8f},
        {HARP,
            "e3:2 b3:2 e4:2 g4:2 b3:2 g4:2 e4:2 b3:2 e3:2 b3:2 e4:2 g4:2 b3:2 g4:2 e4:2 b3:2 "
            "c3:2 g3:2 c4:2 e4:2 g3:2 e4:2 c4:2 g3:2 d3:2 a3:2 d4:2 f#4:2 a3:2 f#4:2 d4:2 a3:2",
            0.5f, 0.3f},
        {STRINGS, "e3+b3:32 c3+g3:16 d3+a3:16", 0.12f}}};
const Recipe YAWN{"yawn", 1.1, -27, [](Effect& e) {
                      e.note(FLUGELHORN, 0, 0.25, 62, 0.5f, 55), e.note(FLUGELHORN, 0.25, 0.6, 48, 0.5f, 62);
                      sing(e.tape);
                  }};
constexpr double BEAT = 0.5;   // four sixteenths of the song
const Gesture SINGING = [](Pose& p) {
    p.mouth = 1.2f, p.nod = -14, p.lids = 1, p.brow = -0.5f, p.hand[1] = {-20, 0.9f}, p.elbow[1] = 1;
};

}   // namespace

CLIP(e3_open_1) {   // Everybody looks for shelter, except one.
    cut("storm", STORMY);
    camera({640, 400}, 1.1f);
    rain(0.4f), music(STORM), sound(DOWNPOUR);
    Actor& updraft = enter("updraft", 390, 380, 680).act(LOOK_UP);
    Actor& marshal = enter("marshal", 1480, 400, 680).hold(umbrella).turn();
    Actor& blastcap = enter("blastcap", 1350, 370, 700).turn();
    const Gesture under = [](Pose& p) { p.hand[1] = {10, 0.5f}, p.elbow[1] = 1; };
    const Gesture duck = [](Pose& p) { p.lean = 10, p.nod = 14, p.brow = -1, p.smile = -0.6f, p.gaze = {0.2f, -0.9f}; };
    marshal.act(under).walk(990, 1.4), blastcap.act(duck).walk(860, 1.4);
    wait(0.4);
    light(DAY), sound(BOOM, -6), wait(0.17), light(STORMY), wait(0.8);
    updraft.act(CHEER).hop(30, 0.5), wait(0.3);
    updraft.say("Perfect weather!");
    updraft.act(HAPPY), blastcap.act(SHRUG), wait(0.3);
    blastcap.say("Perfect for what?");
    blastcap.act(STAND), music(SILENCE);
    updraft.act(POINT_UP), wait(1);

    const V2 cap{408, 262};
    Thing& strike = put(bolt, cap, 210).layer(2);
    burst("flash", cap, 360), light(DAY), sound(BOOM);
    marshal.act(both(STARTLED, under)), blastcap.act(STARTLED);
    const Gesture charged = [](Pose& p) {
        HANDS_UP(p), p.extra[2] = 1, p.lids = -0.4f, p.smile = 1, p.mouth = 0.8f, p.brow = -1;
    };
    updraft.act(charged, 0);
    wait(0.3), strike.show(0), light(STORMY), wait(0.6);
    updraft.say("UP!");
    updraft.act(both(charged, [](Pose& p) { p.hips.y = 18, p.hand[0].angle = 120, p.hand[1].angle = 60; })), wait(0.35);
    updraft.act(charged, 0.1).move({390, -300}, 0.4, Ease::slow), sound(WHOOSH);
    put(boots, {390, 680}, 380).shine(0xa05020, 130);
    for (const float x : {345.f, 430.f}) put(puff, {x, 600}, 330).grow(0.3f).grow(1, 2).move({x, 450}, 2).show(0, 2);
    wait(0.2);
    marshal.act(both(LOOK_UP, under)), blastcap.act(LOOK_UP), wait(0.7);
    marshal.act(both(LOOK_DOWN, under)), blastcap.act(LOOK_DOWN), camera({640, 480}, 1.45f), wait(1.1);
}

CLIP(e3_open_2) {   // A palace with wings, and a king who will not stop.
    cut(sky(), DUSK);
    camera({640, 360}, 1.03f);
    music(SONG), sound(DOWNPOUR);
    Thing& right_wing = put(wing, {}, 390);
    Thing& left_wing = put([](Sketch& s, const Place& at) { wing(s, at.scaled(-1, 1)); }, {}, 390);
    Thing& home = put(palace, {640, 1000}, 390);
    right_wing.ride(home, {150, -130}), left_wing.ride(home, {-150, -130});
    Thing& left = scenery(clouds(1, {660, 260}, -1, 100, 0xe0a4b4));
    Thing& right = scenery(clouds(2, {560, 230}, 1, 100, 0xecb0b8));
    Thing& low_left = scenery(clouds(5, {700, 480}, -1, 150, 0xb87ca8));
    Thing& low_right = scenery(clouds(7, {600, 490}, 1, 150, 0xc488ac));
    std::vector<Thing*> notes;
    const auto height = [](int i, int beat) { return 200 * chance(i, 2) - 160 * float(i % 3) + 130 * float(beat); };
    for (int i = 0; i < 14; ++i) notes.push_back(&put(note, {90 + 84 * float(i), height(i, -1)}, 300).layer(1));
    home.move({640, 560}, 2.6);
    left.move({-480, 40}, 3), right.move({500, 40}, 3), low_left.move({-190, 80}, 3), low_right.move({190, 80}, 3);
    for (int beat = 0; beat < 7; ++beat) {
        if (beat == 1) light(DAY), sound(BOOM, -8);
        for (int i = 0; i < 14; ++i) notes[size_t(i)]->move({90 + 84 * float(i), height(i, beat)}, 0.17, Ease::fast);
        right_wing.spin(14, BEAT / 2), left_wing.spin(-14, BEAT / 2), wait(BEAT / 2);
        light(DUSK);
        right_wing.spin(-12, BEAT / 2), left_wing.spin(12, BEAT / 2), wait(BEAT / 2);
    }

    const Prop balcony = [](Sketch& s, const Place& at) {
        box(s, at, {-20, -20}, {70, 420}, WALL);
        s.part(), s.line = 4, s.shade = 12;
        s.fill(at({{-20, 400}, {420, 400}, {420, 452}, {330, 452}, {330, 506}, {220, 506}, {220, 560}, {-20, 560}}),
            CELLAR);
        s.patch(at({{-20, 400}, {430, 400}, {430, 418}, {-20, 418}}), GOLD.face);
        row(s, at, {40, 436}, {56, 0}, 7, 11, steel(WINDOW));
    };
    cut(sky(), DUSK);
    camera({640, 360}, 1.03f);
    scenery(clouds(3, {420, 330}, 1, 130, 0xf0b8bc));
    scenery(clouds(5, {900, 520}, -1, 150, 0xd898b0)), scenery(clouds(6, {800, 540}, 1, 150, 0xd898b0));
    scenery(balcony);
    Actor& king = enter("ossian", 200, 320, 402);
    std::vector<Actor*> staff;
    for (int i = 0; i < 3; ++i)
        staff.push_back(&enter("skytrooper", 570 + 250 * float(i), 290, 660 + 36 * float(i % 2)).turn().armed(false));
    const Gesture notes_fall = [](Pose& p) { SINGING(p), p.extra[2] = 2; };
    const Gesture yawn = [](Pose& p) {
        p.hand[0] = {215, 1}, p.hand[1] = {-34, 0.4f}, p.elbow[1] = 1, p.nod = -26, p.lean = -12, p.lids = 1,
        p.stretch = 1.15f;
    };
    const Gesture hope = [](Pose& p) {
        p.hand[0] = {50, 0.5f}, p.hand[1] = {20, 0.5f}, p.elbow[0] = p.elbow[1] = 1, p.nod = -14, p.lids = -0.4f,
        p.gaze = {0.8f, -0.7f};
    };
    king.act(SINGING), wait(0.3);
    king.act(notes_fall, 2.4), wait(0.2);
    for (int i = 0; i < 3; ++i) {
        staff[size_t(i)]->act(yawn, 0.4), sound(YAWN, -2.f * float(i)), wait(0.6);
        if (i > 0) staff[size_t(i - 1)]->act(TIRED, 0.4);
    }
    wait(0.3), music(SILENCE);
    king.act(STAND, 0.1), wait(0.2);
    for (Actor* one : staff) one->act(hope);
    wait(1.1);
    king.act(both(PROUD, POINT_UP)), wait(0.3);
    king.say("Verse eight hundred and ninety-eight!", V2{580, 110});
    music(SONG), king.act(SINGING);
    const Gesture leak = [](Pose& p) { TIRED(p), p.extra[2] = 0.5f; };
    for (int i = 0; i < 3; ++i) staff[size_t(i)]->act(leak).move({570 + 250 * float(i), 720}, 1);
    wait(1);
}

CLIP(e3_escape) {   // The king flies away on his throne, and the squad has the lamp.
    cut(sky(), DUSK);
    camera({640, 360}, 1.03f);
    music(SONG);
    scenery(clouds(3, {-200, 330}, 1, 130, 0xf0b8bc)), scenery(clouds(4, {760, 380}, 1, 130, 0xecb0b8));
    Thing& throne = put(throne_seated(true), {1230, 330}, 500);
    throne.move({330, 290}, 2.5, Ease::even).grow(0.8f, 2.5, Ease::even);
    scenery(clouds(8, {-100, 560}, 1, 150, 0xd898b0)), scenery(clouds(9, {800, 540}, 1, 150, 0xd898b0));
    for (int i = 0; i < 5; ++i) {   // the throne limps in time with the song
        throne.hop(40, BEAT).spin(i % 2 ? 8 : -6, BEAT);
        put(note, {1390 - 180 * float(i), 330 - 60 * float(i % 2)}, 420)
            .layer(-1)
            .move({1420 - 180 * float(i), 620}, 1.6, Ease::slow);
        wait(BEAT);
    }

    cut("bridge", DUSK);
    Thing& bulb = put(sun_piece('S', 15), {640, 150}, 300).shine(0xa06030, 500);
    Actor& marshal = enter("marshal", 550, 330, 520);
    Actor& blastcap = enter("blastcap", 560, 300, 700).act(LOOK_UP);
    marshal.act([](Pose& p) { p.hand[1] = {-64, 1.1f}, p.elbow[1] = 0, p.nod = -14, p.gaze = {0.6f, -0.8f}; });
    for (int i = 0; i < 3; ++i) bulb.spin(i % 2 ? -12 : 16, 0.25), sound(SQUEAK), wait(0.4);
    sound(POP), bulb.hop(30, 0.3), light(NIGHT), blastcap.act(both(LOOK_UP, HAPPY)), wait(0.6);

    cut("bridge", 0xa0a0d8);
    put(throne_seated(true), {640, 245}, 95).move({610, 215}, 7, Ease::even).grow(0.4f, 7, Ease::even);
    Actor& chief = enter("marshal", 330, 470, 720).hold(sun_piece('S', 18));
    const Gesture carry = [](Pose& p) { p.hand[1] = {40, 0.7f}, p.elbow[1] = 1; };
    Actor& digger = enter("blastcap", 930, 440, 720).turn();
    lamp({}, 0xb07838, 760).ride(chief, {130, -240});
    chief.act(both(carry, [](Pose& p) { p.gaze = {0.9f, -0.5f}, p.nod = -6; })), wait(0.7);
    chief.say("Has anybody ever heard the end of it?");
    chief.act(carry), wait(0.3);
    digger.say("No.");
    digger.act(SAD), wait(0.5);
    digger.say("We always had to work in the morning.");
    chief.act(both(SAD, carry)), wait(1.1);
}

CLIP(e3_psa) {   // Updraft hangs upside down in the picture, and does not see who waits below.
    const Prop chair = [](Sketch& s, const Place& at) {
        s.part();
        for (const float x : {-20.f, 18.f}) box(s, at, {x, -34}, {x + 5, 0}, GOLD.right);
        s.part();
        box(s, at, {-24, -96}, {-14, -30}, GOLD.face);
        box(s, at, {-24, -42}, {26, -32}, 0xd84a70);
    };
    const Gesture talk = [frame = 0](Pose& p) mutable { p.mouth = ++frame % 4 < 2 ? 0.75f : 0.2f, p.smile = 0.8f; };
    cut("flightdeck", 0xe0e0ff);
    camera({430, 250}, 2);
    music(MORNING);
    put(chair, {400, 690}, 330);
    Actor& king = enter("ossian", 900, 400).turn();
    Actor& updraft = enter("updraft", 400, 330, -330).turn().act(HAPPY);
    updraft.spin(180).move({400, 40}, 0.7, Ease::over), sound(WHOOSH), wait(1);
    Actor& voice = enter("updraft", 400, 330, 600);   // invisible, but upright: balloons need a head above the feet
    voice.show(0);
    updraft.act(talk), voice.say("Always look before you land.", V2{960, 190});
    updraft.act(HAPPY), wait(0.5);

    camera({640, 360}, 1, 0.7), wait(0.9);
    king.act([](Pose& p) { p.hand[1] = {36, 0.95f}, p.lean = 8, p.smile = 1, p.brow = -0.3f; }), wait(0.6);
    music(SILENCE), updraft.act(LOOK_UP), wait(0.8);   // for her, that is down
    king.act(SINGING), music(SONG), wait(0.3);
    updraft.act(talk), voice.say("Or do not land.", V2{720, 170});
    updraft.act(HAPPY), wait(0.2);
    updraft.move({400, -450}, 0.4, Ease::slow), sound(WHOOSH), wait(0.4);
    Thing& guest = put(note, {760, 360}, 420).move({405, 330}, 0.5);
    wait(0.5), guest.move({405, 572}, 0.3, Ease::slow), wait(0.3);
    sound(CLANK),
        king.act([](Pose& p) { p.hand[1] = {70, 0.6f}, p.smile = 1, p.brow = -0.5f, p.lids = 1, p.nod = 12; }), wait(1);
}
