// How it all works: the sun falls, and somebody has to build the morning.
#include "film.h"

namespace {

constexpr uint32_t MOONLIT = 0xb4b8ec;
constexpr V2 SKY{640, 190}, HILL{640, 362};   // where the sun stands, and where it is built
constexpr float CELL = 32;

const auto night_sky = [] { return palisar_sky(0x070c2a, 0x142a60, 0x2a4a90, 1); };
const auto evening_sky = [] { return palisar_sky(0x4a3a9c, 0xe0587c, 0xffa860, 0); };
const auto morning_sky = [] { return palisar_sky(0x4a9ae8, 0x8ad0ff, 0xffe0a8, 0); };

void TOWN(Sketch& s, const Place& at) {   // the town with pale paving in front, so that people in blue stand out
    PALISAR(s, at);
    s.part();
    box(s, at, {-20, 614}, {1300, 760}, 0xd8c4b4);
    s.patch(at({{-20, 614}, {1300, 614}, {1300, 623}, {-20, 623}}), 0xfff0d8);
    for (int i = 0; i < 40; ++i) {
        const V2 p{1280 * chance(i, 1), 634 + 22 * whole(4 * chance(i, 2))};
        s.patch(at({p, p + V2{46, 0}, p + V2{46, 5}, p + V2{0, 5}}), i % 2 ? 0xeadac8 : 0xbca69c);
    }
}

}   // namespace

CLIP(palisar_opening) {
    struct Piece {
        Thing& thing;
        V2 home, ground;
    };
    std::vector<Piece> sun;
    const auto build = [&](V2 middle) {
        sun.clear();
        for (const char name : std::string_view(SUN)) {
            const V2 home = middle + sun_place(name, CELL);
            sun.push_back({put(sun_piece(name, CELL), home, 150), home, {170 + 157 * float(sun.size()), 650}});
        }
    };
    const auto evening = [&](double pause, const auto& before) {
        cut(night_sky());
        Thing& dusk = put(evening_sky(), {640, 360}, 1280);
        scenery(TOWN);
        Thing& shine = lamp(SKY, 0xa06030, 420);
        build(SKY);
        Thing& tired = put(eyes({0.2f, 0.7f}, 0.55f), SKY, 330).layer(1);   // tired eyes for the sun
        before();
        tired.show(0);
        sound(CRACK), shake(5, 0.4);
        for (const Piece& p : sun) p.thing.move(p.home + (p.home - SKY) * 0.3f, 0.3, Ease::fast);
        wait(0.5);
        const double night = 7 * pause + 0.7;
        dusk.show(0, night), light(MOONLIT, night), shine.shine(0, 0, night);
        for (const Piece& p : sun) {
            p.thing.move(p.ground, 1.1, Ease::slow).spin(p.ground.x < 640 ? -90 : 90, 1.1).shine(0xa06030, 90, 1.1);
            sound(WHOOSH, -8), wait(pause);
        }
        wait(0.6);
    };
    const auto warm = [&](Actor& actor) -> Thing& { return lamp({}, 0x8c5224, 170).ride(actor, {0, -90}); };
    const char* crew[]{"blastcap", "stitch", "updraft", "anchor"};
    std::vector<Actor*> people;
    const auto run_out = [&] {   // everybody has a barrow
        people.clear();
        for (int i = 0; i < 4; ++i) {
            const float to = 640 + 157 * (float(i) - 1.5f), side = i < 2 ? -1 : 1;
            Actor& actor = enter(crew[i], to + side * 500, 170, 668).act(PUSH).hold(BARROW);
            actor.walk(to + side * 75, 1.4 + 0.1 * i);
            warm(actor);
            people.push_back(&actor);
        }
    };

    music(LULLABY);
    evening(0.18, [&] {   // first close to the sun, then back to show where it falls
        camera({640, 205}, 2.2f), wait(0.3), tell("Every evening the sun falls down.");
        camera({640, 360}, 1, 0.5), wait(0.3);
    });

    cut(night_sky(), MOONLIT);
    camera({640, 500}, 1.5f);
    scenery(TOWN);
    build(SKY);
    for (size_t i = 0; i < sun.size(); ++i)
        sun[i].thing.move({640 + 157 * (float(i) - 1.5f), 660}).shine(0xa06030, 110);
    run_out();
    music(MARCH);
    tell("Every night, Palisar picks it up.", V2{640, 70});
    for (size_t i = 0; i < 4; ++i) sun[i].thing.grow(0.6f, 0.3).hop(70, 0.35), sound(POP);
    wait(0.35);
    for (size_t i = 0; i < 4; ++i)
        sun[i].thing.ride(*people[i], {54, -66}), people[i]->walk(1400 + 100 * float(i), 1.5);
    wait(0.9);

    cut(night_sky(), MOONLIT);
    camera({640, 330}, 1.7f);
    Thing& morning = put(morning_sky(), {640, 360}, 1280).show(0);
    scenery(TOWN);
    Actor& marshal = enter("marshal", 440, 140, 460).act(POINT);
    build(HILL);
    for (const Piece& p : sun) p.thing.move({340, 620});
    Actor& stitch = enter("stitch", 838, 130, 460).turn().hold(DUSTER);
    Thing &left = warm(marshal), &right = warm(stitch);
    for (const Piece& p : sun) {
        p.thing.move(p.home, 0.3).hop(120, 0.3).shine(0xa06030, 60);
        stitch.act([](Pose& p) { p.hand[1] = {-20, 1}, p.elbow[1] = 0; }, 0.1);
        wait(0.16), stitch.act([](Pose& p) { p.hand[1] = {-60, 0.9f}, p.elbow[1] = 0; }, 0.1), wait(0.1);
        sound(THUD, -5);
    }
    wait(0.5);
    music(MORNING), sound(SPARKLE);
    camera({640, 360}, 1, 1.2), morning.show(1, 1), light(DAY, 1), left.show(0, 1), right.show(0, 1);
    for (const Piece& p : sun) p.thing.move(p.home + SKY - HILL, 1.2);
    put(eyes({0, 0.3f}), HILL, 330).layer(1).move(SKY, 1.2);
    marshal.act(CHEER), stitch.act(CHEER), wait(1.6);

    music(LULLABY);
    evening(0.07, [&] { wait(0.3); });

    cut(night_sky(), MOONLIT);
    camera({640, 500}, 1.5f);
    scenery(TOWN);
    for (const float x : {330.f, 520.f, 710.f, 900.f}) put(TRACKS, {x, 684}, 150);
    run_out();
    music(MARCH), wait(1.4);
    music(SILENCE), sound(SQUEAK);
    for (Actor* actor : people) actor->act(both(PUSH, both(LOOK_DOWN, PUZZLED)));
    wait(0.5);
    people[1]->hold(DUSTER);   // she dusts the empty place all the same
    for (int i = 0; i < 4; ++i) people[1]->act(i % 2 ? STOOP : REACH, 0.15), wait(0.17);
    for (Actor* actor : people) actor->act(both(actor == people[1] ? STAND : PUSH, both(LOOK_AT_US, PUZZLED)));
    sound(CRICKET), wait(0.9);
    people[0]->hold({}).act(SHRUG);
    tell("Almost every night.", V2{640, 70});
    wait(1.5);
}
