// Episode 5, Front Row: a king sings his last verse, and this time nobody goes home.
#include "cast.h"
#include "film.h"
#include "people.h"
#include "tracks/players.h"

namespace {

const auto night_sky = [] { return palisar_sky(0x070c2a, 0x142a60, 0x2a4a90, 1); };
const auto evening_sky = [] { return palisar_sky(0x4a3a9c, 0xe0587c, 0xffa860, 0); };
constexpr uint32_t STONE = 0x8a80c8;
const char* const SQUAD[]{"marshal", "stitch", "blastcap", "longsight", "anchor", "updraft", "wavelength"};

const Recipe WHISTLE{"whistle", 1.2, -27, [](Effect& e) {   // a kettle's whistle
                         e.note(OCARINA, 0, 0.8, 91, 0.6f, 76), e.note(OCARINA, 0.02, 0.78, 95.3f, 0.3f, 80);
                     }};
const Recipe COUNT{"count", 2, -24,
    [](Effect& e) { e.line(MARIMBA, 0, 0.17, "d4:1 e4:1 f#4:1 g4:1 a4:1 b4:1 d5:2", 0.7f), e.room(0.15f, {}); }};

// The last verse, as it is written and sung.
constexpr double SIXTEENTH = 0.125;
constexpr struct {
    const char *written, *sung;
    int length;
    float pitch, mouth;
} LAST_VERSE[]{{"Thank ", "thank", 4, 50, 0.9f}, {"you ", "you", 8, 57, 0.6f}, {"for ", "for", 2, 55, 0.8f},
    {"the ", "the", 2, 57, 0.6f}, {"morn", "morn", 6, 59, 1.2f}, {"ing.", "ing", 9, 57, 0.6f}};

const Recipe VERSE{"verse", 4.6, -17, [](Effect& e) {   // he holds every word as long as its note
                       const auto begin_and_end = [](const Tape& t) {
                           const auto heard = [](float v) { return std::fabs(v) > 0.02f; };
                           return std::pair{std::ranges::find_if(t.left, heard) - t.left.begin(),
                               t.left.rend() - std::find_if(t.left.rbegin(), t.left.rend(), heard)};
                       };
                       double at = 0.1;
                       for (const auto& note : LAST_VERSE) {
                           Speaker king = speaker_of("ossian");
                           king.pitch = note.pitch, king.melody = 0.05f, king.tremble = 0.3f, king.tempo = 1;
                           const auto sung = [&] {
                               Tape word = speak(note.sung, king);
                               to_loudness(word, note.length < 4 ? -22 : -18);
                               return word;
                           };
                           const auto [begin, end] = begin_and_end(sung());
                           king.tempo = float(double(end - begin) / RATE / (note.length * SIXTEENTH));
                           const Tape word = sung();
                           e.tape.add(word, at - double(begin_and_end(word).first) / RATE);
                           at += note.length * SIXTEENTH;
                       }
                       e.room(0.2f, {.seconds = 2});
                   }};
const Mood FROM_HEADPHONES{SIXTEENTH, -29, {{MUSIC_BOX, "d5:4 a5:8 g5:2 a5:2 b5:6 a5:10", 0.6f}}};
const Mood LAST_TUNE{SIXTEENTH, -27,
    {{HARP, "d3:2 a3:2 d4:2 f#4:2 a4:2 f#4:2 d4:2 a3:2 g2:2 d3:2 b3:2 d3:2 a3:2 d4:2 f#4:2 a4:2", 0.6f, 0.3f},
        {STRINGS, "d3+a3+f#4:16 g3+b3+d4:6 d3+a3+f#4:10", 0.2f}}};

const Recipe APPLAUSE{"applause", 2.2, -30, [](Effect& e) {
                          for (int i = 0; i < 90; ++i)
                              e.hit(CLAP, 0.95 + 0.95 * double(e.dice()), 0.5f + 0.3f * e.dice(), e.dice());
                      }};
const Mood HOME{0.13, -23,
    {{FLUGELHORN, "a4:2 b4:2 a4:2 d5:20", 0.5f}, {BRASS, "-:6 d4+f#4+a4:20", 0.2f},
        {HARP, "-:6 d3:1 a3:1 d4:1 f#4:1 a4:1 d5:1 f#5:14", 0.6f, 0.3f}, {STRINGS, "g3+b3+d4:6 d3+a3+f#4:20", 0.2f}}};

}   // namespace

CLIP(e5_open_1) {   // The squad's own gate, a key that does not fit, and a concert that does not end.
    const Prop key = [](Sketch& s, const Place& at) {
        s.part();
        s.fill(at(tube({{{0, 0}, 5}, {{34, 0}, 5}}, false)), GOLD.face);
        s.fill(at({{22, 0}, {27, 0}, {27, 10}, {22, 10}}), GOLD.face),
            s.fill(at({{30, 0}, {35, 0}, {35, 13}, {30, 13}}), GOLD.face);
        s.part();
        draw_block(s, at.moved({-4, 0}), 8, GOLD);
    };
    const Prop lock = [](Sketch& s, const Place& at) {
        s.part(), s.fill(at(tube({{{-7, -8}, 4}, {{-7, -18}, 4}, {{7, -18}, 4}, {{7, -8}, 4}}, false)), 0x8a97c0);
        s.part(), draw_block(s, at.moved({0, 0}), 11, GOLD);
        s.mark(at(disc({0, -1}, 3.4f)), INK), s.mark(at({{-1.6f, 0}, {1.6f, 0}, {2.6f, 7}, {-2.6f, 7}}), INK);
    };
    const Prop tickets = [](Sketch& s, const Place& at) {
        for (int i = 0; i < 7; ++i) {
            const Place t = at.turned(float(i - 3) * 0.24f - 0.2f);
            s.part(), s.cast = 1;
            box(s, t, {-6, -40}, {7, -8}, i % 2 ? 0xffe45c : 0xfff2b0);
            s.patch(t({{-3, -34}, {4, -34}, {4, -27}, {-3, -27}}), 0xd84a70);
        }
    };
    const auto row = [&](float from, float step, float tall, float feet) {
        std::vector<Actor*> all;
        for (const char* name : SQUAD) all.push_back(&enter(name, from + step * float(all.size()), tall, feet).turn());
        return all;
    };
    cut("gate");
    camera({720, 450}, 1.22f);
    music(MARCH);
    put(lock, {446, 446}, 230);
    const Gesture unlock = [](Pose& p) { p.hand[1] = {2, 1}, p.elbow[1] = 0, p.lean = 10, p.brow = 0.6f; };
    const Gesture push = [](Pose& p) {
        p.hand[1] = {4, 0.8f}, p.elbow[1] = 0, p.lean = 16, p.hips.x = 6, p.brow = 1, p.lids = 0.4f;
    };
    auto crew = row(600, 102, 235, 610);
    crew[0]->act(unlock).hold(key, 1);
    wait(0.5);
    for (int i = 0; i < 3; ++i) sound(CLANK, -4), crew[0]->act(i % 2 ? unlock : push, 0.1), wait(0.3);
    music(SILENCE);
    crew[0]->act([](Pose& p) { p.hand[1] = {-34, 0.6f}, p.elbow[1] = 1, PUZZLED(p), p.gaze = {0.8f, 0}; }), wait(0.8);

    cut(Image(1280, 720));
    const Prop gate = [](Sketch& s, const Place& at) {
        box(s, at, {-20, -20}, {1300, 740}, 0x1a1440);
        for (int i = 0; i < 8; ++i)
            s.part(), box(s, at, {40 + 170 * float(i), -20}, {92 + 170 * float(i), 740}, 0x8a5a48);
        for (int i = 0; i < 4; ++i) {
            s.part(), box(s, at, {-20, 60 + 190 * float(i)}, {1300, 108 + 190 * float(i)}, 0xa06c50);
            for (int k = 0; k < 8; ++k)
                draw_cell(s, at.moved({66 + 170 * float(k), 84 + 190 * float(i)}), 12, steel(0xb0a8d8));
        }
        s.part();
        s.fill(at({{610, 70}, {1060, 56}, {1072, 610}, {602, 622}}), 0xffeebc);
        s.patch(at({{610, 70}, {1060, 56}, {1060, 80}, {610, 94}}), 0xd84a70);
        s.patch(at({{602, 590}, {1072, 580}, {1072, 610}, {602, 622}}), 0xd84a70);
    };
    const auto stroke = [](int i) {
        return [=](Sketch& s, const Place& at) {
            const float x = -120 + 60 * float(i), y = i % 2 ? 18 : -18;
            s.part(), s.line = 0, s.shade = 0, s.rim_width = 0;
            s.fill(at(tube({{{x, -y}, 22}, {{x + 60, y}, 22}})), 0xc01a48);
        };
    };
    const Prop brush = [](Sketch& s, const Place& at) {
        s.part(), s.fill(at(tube({{{6, -24}, 4}, {{50, -232}, 4}})), 0xd89a58);
        s.part(), s.fill(at({{-7, -16}, {12, -12}, {14, -32}, {-1, -36}}), 0x9aa0d0);
        s.part(), s.fill(at({{-8, 0}, {6, 4}, {11, -13}, {-6, -17}}), 0xc01a48);
    };
    scenery(gate);
    write("ONE", {836, 190}, 130, INK), write("NIGHT", {836, 340}, 130, INK), write("ONLY", {836, 490}, 130, INK);
    Actor& marshal = enter("marshal", 300, 640, 850);
    wait(1);
    Thing& arm = put(brush, {700, -40}, 320).layer(1).move({700, 200}, 0.25);
    marshal.act([](Pose& p) { p.gaze = {0.8f, -0.5f}, p.brow = -0.4f; }), wait(0.3);
    for (int i = 0; i < 4; ++i) {
        arm.move({776 + 60 * float(i), i % 2 ? 218.f : 182.f}, 0.12), sound(WHOOSH, -8);
        wait(0.08), put(stroke(i), {836, 196}, 150), wait(0.08);
    }
    arm.move({1100, -100}, 0.3);
    wait(0.5);
    marshal.act(both(LOOK_AT_US, PUZZLED)), wait(0.8);

    cut("gate");
    camera({640, 420}, 1.05f);
    crew = row(250, 128, 270, 660);
    crew[0]->turn().act(POINT);
    crew[0]->say("Count off.");
    crew[0]->act(STAND);
    sound(COUNT);
    std::vector<Thing*> numbers;
    for (size_t i = 0; i < crew.size(); ++i) {
        crew[i]->hop(22, 0.25);
        numbers.push_back(
            &write(std::to_string(i + 1), {250 + 128 * float(i), 330}, 74, 0xffe45c).layer(2).hop(24, 0.25));
        wait(0.17);
    }
    wait(0.5);
    for (Thing* number : numbers) number->show(0, 0.3);
    for (size_t i = 1; i + 1 < crew.size(); ++i) crew[i]->turn();
    camera({930, 420}, 1.45f);
    crew.back()->act([](Pose& p) { p.hand[1] = {-48, 0.85f}, p.elbow[1] = 1, p.smile = 1; }).hold(tickets);
    sound(SNAP), wait(0.4);
    crew.back()->say("Seven of us, and seven tickets.", V2{1050, 110});
    wait(0.9);
}

CLIP(e5_open_2) {   // No morning, no breakfast. A cook changes sides.
    const Prop kitchen = [](Sketch& s, const Place& at) {
        s.part(), box(s, at, {-20, 610}, {1300, 740}, 0x2a3a78);
        s.part(), box(s, at, {-20, 596}, {1300, 616}, 0x4a5aa0);
        const auto frame = [&](V2 from, V2 to) { s.part(), box(s, at, from, to, 0xd89a58); };
        for (const float x : {550.f, 778.f, 1006.f}) frame({x, 70}, {x + 24, 360});
        for (const float y : {66.f, 206.f}) frame({550, y}, {1030, y + 22});
        frame({526, 356}, {1054, 384});
        frame({1096, 190}, {1270, 208});   // a shelf
        const uint32_t pots[]{0xffc233, 0x45e6c7};
        for (int i = 0; i < 2; ++i) {
            const Place pot = at.moved({1140 + 90 * float(i), 190});
            s.part(), box(s, pot, {-32, -54}, {32, 0}, pots[i]);
            s.part(), box(s, pot, {-38, -62}, {38, -50}, pots[i]), s.part(),
                draw_block(s, pot.moved({0, -70}), 8, GOLD);
        }
    };
    const auto rooster = [](bool awake) {
        return [=](Sketch& s, const Place& at) {
            s.part();
            s.fill(at(curve({{-26, -34}, {-44, -64, 0}, {-20, -50}, {0, -34}, {8, -70}, {26, -72}, {30, -40}, {22, -10},
                       {-6, 0}, {-24, -14}})),
                0xfffaf0);
            s.part(),
                s.fill(at(tube({{{12, -72}, 9}, {{17, -84}, 10}, {{20, -74}, 9}, {{27, -82}, 9}, {{26, -70}, 8}})),
                    0xe8404a);
            s.part(), s.fill(at({{29, -62}, {44, -55}, {29, -50}}), 0xffc233);
            s.part(), s.fill(at(disc({28, -44}, 5, 1.5f)), 0xe8404a);
            s.mark(at(awake ? disc({20, -60}, 6.5f) : tube({{{14, -60}, 2.5f}, {{25, -59}, 2.5f}})), INK, false);
            if (awake)
                s.mark(at(disc({20, -60}, 4.8f)), 0xfffaf0, false), s.mark(at(disc({22, -62}, 2.6f)), INK, false);
        };
    };
    const Prop telephone = [](Sketch& s, const Place& at) {
        s.part(), s.fill(at({{-16, -18}, {16, -18}, {24, 0}, {-24, 0}}), 0xff5a64);
        s.part(), s.fill(at(disc({0, -11}, 6)), 0xfffaf0);
    };
    const auto receiver = [](float turned) {
        return [=](Sketch& s, const Place& place) {
            const Place at = place.turned(turned);
            s.part(), s.fill(at(tube({{{-16, 2}, 7}, {{0, -4}, 7}, {{16, 2}, 7}})), 0xff5a64);
            for (const float x : {-16.f, 16.f}) s.part(), s.fill(at(disc({x, 5}, 7)), 0xff5a64);
        };
    };
    Image wall(1280, 720);
    wall.paint(wall.all(), [](V2 p) {
        const float x = fract(p.x / 64), y = fract(p.y / 64);
        return solid(hex(x < 0.05f || y < 0.05f                   ? 0x1c5c70
                         : int(p.x / 64) % 2 == int(p.y / 64) % 2 ? 0x2a8088
                                                                  : 0x328c90));
    });
    const Prop egg = [](Sketch& s, const Place& at) {
        s.part(), s.fill(at(disc({0, -15}, 7, 1.3f)), 0xfff4e0);
        s.part(), s.fill(at({{-8, -12}, {8, -12}, {5, 0}, {-5, 0}}), 0x4a86e0);
    };
    cut(wall, 0xf0e0e8);
    music(TENDER);
    put(night_sky(), {790, 216}, 480);
    scenery(kitchen);
    Thing& asleep = put(rooster(false), {930, 358}, 250);
    Thing& awake = put(rooster(true), {930, 358}, 250).show(0);
    Actor& kessel = enter("kessel", 290, 540, 720).armed(false).act(both(REACH, HAPPY)).hold(egg);
    put(TABLE, {840, 730}, 400);
    put(telephone, {590, 554}, 360);
    Thing& on_hook = put(receiver(0), {590, 500}, 360);
    wait(0.5);
    kessel.hold({}).act(HAPPY), put(egg, {500, 520}, 400).move({705, 554}, 0.35, Ease::even).hop(110, 0.35), wait(0.35);
    sound(POP), wait(0.5);
    kessel.act(LOOK_UP), wait(0.6);
    camera({940, 250}, 2), wait(0.4);
    asleep.show(0), awake.show(1).hop(12, 0.3), sound(SQUEAK), wait(0.9);   // the rooster wakes: is it morning?
    awake.show(0), asleep.show(1), music(SILENCE), wait(0.6);
    camera({640, 360}, 1), kessel.act(both(LOOK_DOWN, SAD)), wait(0.6);
    kessel.act([](Pose& p) { p.extra[2] = 1.1f, p.brow = 1, p.mouth = 0.8f, p.lids = 0.6f, p.stretch = 1.05f; }, 0.4),
        sound(WHISTLE), wait(1);
    kessel.act(PUZZLED), wait(0.4);
    kessel.act([](Pose& p) { p.hand[0] = {20, 1.2f}, p.elbow[0] = 0, p.lean = 12, p.gaze = {0.8f, 0.6f}; }, 0.2),
        wait(0.3);
    kessel.hold(receiver(-1.8f), 0), on_hook.show(0), sound(CLANK, -6);
    kessel.act([](Pose& p) { p.hand[0] = {-86, 0.85f}, p.elbow[0] = -1, p.smile = 1, p.brow = -0.7f; }), wait(0.6);
    kessel.say("Hello? Is that the enemy?");
    wait(0.9);
}

CLIP(e5_escape) {   // The last verse, which nobody ever heard.
    const Prop seats = [](Sketch& s, const Place& at) {
        for (int i = 0; i < 7; ++i) s.part(), draw_block(s, at.moved({150 + 108 * float(i), 612}), 29, steel(STONE));
        for (int i = 0; i < 2; ++i) s.part(), draw_block(s, at.moved({1040 + 70 * float(i), 605}), 35, steel(STONE));
    };
    const Prop headphones = [](Sketch& s, const Place& at) {
        s.part(), s.fill(at(tube({{{-16, 4}, 5}, {{-14, -14}, 5}, {{0, -22}, 5}, {{14, -14}, 5}, {{16, 4}, 5}}, false)),
                      0xffd63d);
        for (const float x : {-16.f, 16.f}) s.part(), draw_block(s, at.moved({x, 6}), 7.5f, steel(0xffd63d));
    };
    const Prop note = [](Sketch& s, const Place& at) {
        s.part(), s.fill(at({{-3, 4}, {-3, -19}, {1, -19}, {11, -14}, {11, -7}, {1, -12}, {1, 4}}), AMMO.face);
        s.part(), draw_block(s, at.moved({-4, 3}), 5, AMMO);
    };
    const Gesture king_sits = [](Pose& p) { SIT(p), p.extra[3] = 1; };
    const char* row[]{"wavelength", "marshal", "blastcap", "stitch", "updraft", "anchor", "longsight"};
    std::vector<Actor*> all;
    const auto hall = [&] {
        cut("summit");
        camera({640, 450}, 1.16f);
        scenery(seats);
        all.clear();
        for (int i = 0; i < 7; ++i) all.push_back(&enter(row[i], 814 - 108 * float(i), 240, 640));
        return &enter("ossian", 1030, 300, 640).turn().armed(false);
    };
    music(SILENCE);
    Actor* king = hall();
    king->act(both(king_sits, SAD)), wait(0.8);
    king->act(both(STAND, SAD)), wait(0.4);
    king->walk(1085, 0.6), wait(0.5);
    for (const int i : {5, 6, 3, 1, 4, 2, 0}) {
        all[size_t(i)]->act(SIT, 0.17), sound(i == 5 ? THUD : STEP);
        if (i == 5) shake(5, 0.2), wait(0.3);
        wait(0.08);
    }
    king->turn().act(STARTLED), wait(0.6);

    cut("summit");
    camera({380, 420}, 1.7f);
    Actor& wavelength = enter("wavelength", 430, 330, 720).act(SIT);
    enter("marshal", 265, 330, 720).act(SIT);
    enter("blastcap", 100, 330, 720).act(SIT);
    wait(0.3);
    wavelength.act(both(SIT, [](Pose& p) { p.hand[0] = {-118, 0.62f}, p.hand[1] = {-62, 0.62f}, p.smile = 0.6f; })),
        wait(0.5);
    const Gesture off = [](Pose& p) { SIT(p), p.extra[2] = 1, p.hand[1] = {-8, 0.95f}, p.elbow[1] = 0, p.smile = 1; };
    wavelength.hold(headphones).act(off, 0.2), sound(CLICK), wait(0.3);
    music(FROM_HEADPHONES);
    for (const V2 to : {V2{530, 310}, V2{566, 280}, V2{602, 310}})
        put(note, {560, 500}, 330).move(to, 1.4, Ease::fast).show(0, 1.6), wait(0.4);

    cut("summit", 0x9088c0);
    Actor& singer = enter("ossian", 980, 590, 850).turn().armed(false);
    lamp({950, 430}, 0xc09050, 560);
    singer.act([](Pose& p) { p.lids = 1, p.nod = -8, p.stretch = 1.05f, p.hand[1] = {20, 0.7f}; }), wait(0.3);
    sound(VERSE), wait(0.1), music(LAST_TUNE);
    V2 pen{90, 130};
    std::vector<Thing*> words;
    for (const auto& n : LAST_VERSE) {
        const float wide = float(letters(n.written, 72, 0).w);
        words.push_back(&write(n.written, pen + V2{wide / 2, 0}, 72, 0xffe9b0).layer(2).show(0).show(1, 0.2));
        pen = n.length == 8 ? V2{90, 220} : pen + V2{wide, 0};
        const auto sings = [n](Pose& p) {
            p.lids = 1, p.nod = -14, p.stretch = 1.06f, p.hand[1] = {40 - n.pitch, 0.9f}, p.mouth = n.mouth,
            p.brow = -0.6f;
        };
        singer.act(sings, 0.15);
        wait(n.length * SIXTEENTH);
    }
    singer.act([](Pose& p) { p.lids = 1, p.smile = 0; });
    for (Thing* word : words) word->show(0, 0.5);
    music(SILENCE), wait(0.7);
    singer.act(both(SAD, [](Pose& p) { p.lids = 0; }));
    singer.say("That was all. Too short?");

    king = hall();
    camera({880, 450}, 1.6f);
    king->act(SAD);
    for (Actor* actor : all) actor->act(SIT);
    all[0]->act(off).hold(headphones);
    wait(0.4);
    all[0]->say("I listened every night, sir.", V2{350, 130});
    music(LAST_TUNE);
    king->act(both(HAPPY, [](Pose& p) { p.hand[1] = {60, 0.4f}, p.elbow[1] = 1, p.brow = -0.8f; }));
    wait(1.2);
}

CLIP(e5_daybreak) {   // The last piece falls into its gap, as it should.
    constexpr V2 SKY{640, 190}, HILL{640, 362};
    constexpr float CELL = 32;
    const Image blue = palisar_sky(0x4a9ae8, 0x8ad0ff, 0xffe0a8, 0);
    cut(night_sky(), 0xb4b8ec);
    camera({640, 330}, 1.7f);
    Thing& dawn = put(palisar_sky(0x6a4ab0, 0xff8a90, 0xffd080, 0), {640, 360}, 1280).show(0);
    Thing& morning = put(blue, {640, 360}, 1280).show(0);
    scenery(PALISAR);
    Thing& sun = lamp(HILL, 0xa06030, 150);
    for (const char name : std::string_view("OJLTZS"))
        put(sun_piece(name, CELL), HILL, 150).ride(sun, sun_place(name, CELL));
    const V2 gap = HILL + sun_place('I', CELL);
    Thing& last = put(sun_piece('I', CELL), {842, 312}, 150).spin(90).shine(0xa06030, 90);
    Actor& marshal = enter("marshal", 842, 130, 460).turn().act(HANDS_UP);
    std::vector<Actor*> crew{&marshal, &enter("stitch", 392, 125, 460), &enter("wavelength", 452, 130, 460),
        &enter("updraft", 905, 130, 460).turn()};
    wait(0.5);
    last.move({gap.x, 150}, 0.4, Ease::fast), sound(WHOOSH), wait(0.4);
    last.spin(0, 0.12), sound(POP), wait(0.25);
    last.move(gap, 0.3, Ease::slow), wait(0.3);
    last.ride(sun, sun_place('I', CELL));
    sound(THUD), shake(4, 0.3), marshal.act(STAND), wait(0.6);

    Thing* eye = nullptr;
    const auto look = [&](V2 way, float open = 1) {
        if (eye) eye->show(0);
        eye = &put(eyes(way, open), SKY, 330).layer(1).ride(sun, {});
    };
    look({}, 0.1f), wait(0.2), look({0, 0.3f}, 0.5f), sound(CLICK), wait(0.4);
    music(MORNING), look({0, -0.3f});
    camera({640, 360}, 1, 1.2), light(DAY, 1.2), sun.move(SKY, 1.2).shine(0xa06030, 420, 1.2), dawn.show(1, 0.9);
    wait(1.3);
    look({-1, 0}), wait(0.5), look({1, 0}), wait(0.5);
    look({0, 0.8f}, 0.6f), sun.move(SKY + V2{0, 50}, 0.4), music(SILENCE), sound(GASP), wait(0.8);
    look({0, 0.5f}), sun.move(SKY, 0.4, Ease::over), morning.show(1, 0.5), music(MORNING), sound(SPARKLE);
    for (Actor* actor : crew) actor->act(CHEER).hop(20, 0.4);
    wait(1);

    // Vanta's first shadow. It is as polite as she is.
    const auto shadow = [](float bow) {
        return [=](Sketch& s, const Place& at) {
            const auto fall = [&](Path path) {   // from an upright shape to its shadow on the ground
                for (V2& p : path) {
                    if (p.y > 64) p = V2{0, 64} + turn(p - V2{0, 64}, -bow);
                    p = {p.x + 0.5f * p.y, 0.38f * p.y};
                }
                s.fill(at(path), 0x1a2a6a);
            };
            s.part(), s.line = 0, s.shade = 0, s.rim_width = 0, s.cast = 0;
            fall({{-26, 0}, {-9, 64}, {-19, 92}, {-6, 100}, {6, 100}, {19, 92}, {9, 64}, {26, 0}});
            fall(disc({0, 114}, 15)), fall(disc({0, 128}, 42, 0.2f)),
                fall({{-17, 128}, {-16, 148}, {16, 148}, {17, 128}});
            fall({{-14, 84}, {-78, 90}, {-76, 118}, {-60, 138}, {-40, 140}});   // the fan
        };
    };
    cut(blue);
    camera({900, 540}, 2);
    scenery(PALISAR);
    std::vector<Thing*> dark;
    for (const float bow : {0.f, 0.4f, 0.8f, 1.1f}) dark.push_back(&put(shadow(bow), {860, 632}, 180).show(0));
    Actor& vanta = enter("vanta", 860, 180, 634);
    dark[0]->show(0.75f);
    wait(0.4);
    vanta.act(both(STARTLED, LOOK_DOWN)), sound(SQUEAK), wait(0.7);
    vanta.act(BOW), wait(0.6);
    for (size_t i = 1; i < dark.size(); ++i) dark[i - 1]->show(0), dark[i]->show(0.75f), wait(1. / FPS);
    wait(0.6);

    const auto breakfast = [&](V2 at, V2 way) {   // the sun, which looks down on breakfast
        cut(blue);
        put(whole_sun(), at, 150), put(eyes(way), at, 210);
        lamp(at, 0x705828, 240);
        scenery(PALISAR);
    };
    breakfast({860, 356}, {-0.8f, 0.6f});
    camera({640, 495}, 1.7f);
    enter("ossian", 800, 330, 740).turn().armed(false).act(ASLEEP);
    Actor& longsight = enter("longsight", 530, 330, 740).hold(WATCH);
    const Gesture reads = [](Pose& p) { p.hand[1] = {-24, 0.6f}, p.elbow[1] = 1, p.brow = -0.5f; };
    longsight.act(both(reads, HAPPY));
    wait(0.3);
    longsight.say("I can read my watch!");
    // He listens, but the watch doesn't tick
    longsight.act([](Pose& p) { p.hand[1] = {-72, 0.62f}, p.elbow[1] = 1, p.lean = 6, p.nod = 12, p.lids = 0.6f; });
    music(SILENCE), wait(0.9);
    longsight.act(both(reads, both(LOOK_AT_US, PUZZLED))), wait(0.2);
    longsight.say("It has stopped.");
    wait(0.3);

    breakfast({930, 356}, {-0.5f, 0.8f});
    camera({640, 495}, 1.6f);
    music(HOME), sound(APPLAUSE);
    const char* guests[]{"marshal", "blastcap", "longsight", "anchor", "stitch", "updraft", "wavelength"};
    for (int i = 6; i >= 0; --i) enter(guests[i], 412 + 63 * float(i), 148, 630).act(i ? HAPPY : CHEER).hop(12, 0.4);
    enter("vanta", 975, 160, 640).turn();
    enter("ossian", 880, 165, 640).turn().armed(false).act(ASLEEP);
    put(TABLE, {575, 680}, 160), put(TABLE, {811, 680}, 160);
    enter("kessel", 230, 170, 690).armed(false).hold(TRAY).act(HAPPY).walk(330, 0.9);
    wait(2.4);
}

CLIP(e5_psa) {   // Behind Marshal the sun goes down, as always: all at once.
    constexpr V2 SUNSET{890, 330};
    constexpr float CELL = 36;
    const Prop wall = [](Sketch& s, const Place& at) {
        s.rim_width = 0;
        for (int row = 0; row < 3; ++row)
            for (int i = 0; i < 17; ++i) {
                if (row == 0 && i % 4 > 1) continue;
                s.part(), s.cast = 0;
                draw_block(s, at.moved({82 * float(i) - 20, 530 + 82 * float(row)}), 41,
                    steel(blend(STONE, 0x6a78b8, chance(i, row))));
            }
    };
    cut(night_sky());
    Thing& evening = put(evening_sky(), {640, 360}, 1280);
    Thing& shine = lamp(SUNSET, 0xa06030, 420);
    std::vector<Thing*> sun;
    for (const char name : std::string_view(SUN))
        sun.push_back(&put(sun_piece(name, CELL), SUNSET + sun_place(name, CELL), 150));
    Thing& tired = put(eyes({-0.2f, 0.6f}, 0.6f), SUNSET, 370);
    Thing& shut = put(eyes({}, 0.1f), SUNSET, 370).show(0);
    scenery(wall);
    Actor& marshal = enter("marshal", 400, 540, 790).hold(LANTERN);
    music(LULLABY);
    wait(0.6);
    marshal.act(LOOK_AT_US), wait(0.2);
    marshal.say("It may be late where you are. Go to sleep.", V2{640, 110});
    tired.show(0), shut.show(1), wait(0.7);
    shut.show(0), sound(CRACK, -4);
    light(0x9098d0, 0.9), evening.show(0, 0.9), shine.shine(0, 0, 0.9);
    for (size_t i = 0; i < sun.size(); ++i) {
        const float side = float(i) - 3;
        sun[i]->move(SUNSET + V2{50 * side, 520}, 0.7, Ease::slow).spin(25 * side, 0.7), wait(0.08);
    }
    wait(0.3), sound(THUD), wait(0.15), sound(THUD, -3);
    marshal.act(LOOK_BACK), wait(0.6);
    marshal.act(both(LOOK_AT_US, [](Pose& p) { p.hand[1] = {-30, 0.85f}, p.elbow[1] = 1, p.smile = 0.8f; }));
    lamp({590, 420}, 0xffc878, 10).shine(0xc09050, 480, 0.4), wait(0.4);
    marshal.say("We have the night shift.");
    wait(0.9);
}
