// Before the first fight: everybody wants the golden piece. A bar is 20 frames, a beat is 5.
#include "announcer.h"
#include "cries.h"
#include "film.h"
#include "pugilox_music.h"

namespace {

const Prop BALL = [](Sketch& s, const Place& at) {
    s.part();
    for (const V2 c : {V2{-9, -9}, V2{9, -9}, V2{-9, 9}, V2{9, 9}}) s.fill(at.moved(c)(square(9)), GOLD.face);
    for (const V2 c : {V2{-9, -9}, V2{9, -9}, V2{-9, 9}, V2{9, 9}}) draw_cell(s, at.moved(c), 9, GOLD);
    s.mark(at(square(4.5f)), INK);
};
constexpr float BALL_TALL = 430;

const Prop STREAK = [](Sketch& s, const Place& at) {   // the ball with a streak behind it, when it flies to the right
    s.line = s.shade = s.cast = s.rim_width = 0;
    s.part(), s.fill(at({{-115, -3}, {0, -18}, {16, -10}, {16, 10}, {0, 18}, {-95, 6}}), 0xfff2b8);
    BALL(s, at);
};

Prop rays(V2 from, uint32_t colour) {   // lines that point at the blow
    return [=](Sketch& s, const Place&) {
        s.line = s.shade = s.cast = s.rim_width = 0;
        for (int i = 0; i < 26; ++i) {
            const float at = (float(i) + 0.7f * chance(i, 1)) * 2 * PI / 26, wide = 0.03f + 0.07f * chance(i, 2),
                        near = 150 + 160 * chance(i, 3);
            s.part(), s.fill({from + turn({near, 0}, at), from + turn({1500, 0}, at - wide),
                                 from + turn({1500, 0}, at + wide)},
                          colour);
        }
    };
}

struct Fighter {
    const char *key, *place, *name, *spoken;
    uint32_t colour;
    V2 hit;   // where the blow lands, in units from the feet
    struct {
        const char* state;
        int frame;
    } idea;             // the pose that is shown first
    V2 face{0, -100};   // where the camera looks after that
};
constexpr float TALL = 560, ZOOM = TALL / 150;
constexpr Fighter FIGHTERS[]{{"anvil", "foundry", "ANVIL", "/ae1/ae1/n/v/v/ah/l!", 0xffc233, {90, -50}, {"win", 4}},
    {"bulwark", "fortress", "BULWARK", "Bulwark!", 0x8ac8ff, {90, -80}, {"taunt", 2}},
    {"kite", "rooftop", "KITE", "Kite!", 0xff6a8a, {90, -90}, {"win", 4}},
    {"lynx", "temple", "LYNX", "/l/l/ih1/ng/k/s!", 0xffa04a, {60, -50}, {"taunt", 3}},
    {"jolt", "power_station", "JOLT", "/jh/jh/ow1/l/t/t!", 0xffe83a, {100, -90}, {"win", 4}, {0, -115}},
    {"vex", "mirror_hall", "VEX", "Vex!", 0xff5ab8, {90, -90}, {"win", 4}, {10, -120}},
    {"havoc", "ring", "HAVOC", "/hh/ae1/v/v/ah/k/k!", 0xb0f03a, {90, -60}, {"win", 4}, {0, -108}},
    {"dread", "brimstone", "DREAD", "Dread!", 0xff6a3a, {80, -90}, {"taunt", 4}, {0, -115}}};

constexpr std::string_view TITLE[]{"###### ##..## ###### ## ##...         ##..##",   //
    "##..## ##..## ##.... ## ##...         ##..##",                                  //
    "##..## ##..## ##.... ## ##...         .####.",                                  //
    "###### ##..## ##.### ## ##...         ..##..",                                  //
    "##.... ##..## ##..## ## ##...         .####.",                                  //
    "##.... ###### ##..## ## #####         ##..##",                                  //
    // The gap is for the golden piece
    "##.... ###### ###### ## #####         ##..##"};
constexpr float CELL = 27;
constexpr V2 TITLE_AT{640 - 22 * CELL, 72};

Prop letter(int from, int to) {
    return [=](Sketch& s, const Place& at) {
        s.part(), s.line = 3;
        for (const bool fine : {false, true})
            for (int y = 0; y < 7; ++y)
                for (int x = from; x < to; ++x) {
                    if (TITLE[size_t(y)][size_t(x)] != '#') continue;
                    const Place cell =
                        at.moved({(float(x) + 0.5f - float(from + to) / 2) * CELL, (float(y) - 6.5f) * CELL});
                    const Steel pink = steel(0xff4aa8);
                    fine ? draw_cell(s, cell, CELL / 2, pink) : s.fill(cell(square(CELL / 2)), pink.face);
                }
    };
}

}   // namespace

CLIP(pugilox_intro, "video") {
    const auto frames = [&](int count) { wait(double(count) / FPS); };
    const auto seconds = [](int count) { return double(count) / FPS; };
    const auto call = [&](const char* words) {
        Tape voice = announce(words);
        level(voice, 5);
        sound(std::move(voice), 12);
    };

    // The golden ball falls, and one fighter after the other sees it
    cut("arena_ring", 0x2a2050), music(QUARREL);
    Thing& golden = put(BALL, {640, -80}, BALL_TALL).shine(0xffc060, 420);
    golden.move({640, 560}, seconds(5), Ease::slow).spin(180, seconds(5), Ease::even);
    const auto wake = [&](V2 at, float tall) { put(eyes(way(V2{640, 560} - at)), at, tall).layer(2), sound(POP, 4); };
    frames(5);
    golden.hop(150, seconds(5)).spin(360, seconds(5), Ease::even), shake(8, 0.2), sound(CLANK);
    frames(2), wake({330, 330}, 260);
    frames(3), golden.hop(50, seconds(4)), wake({930, 300}, 240);
    frames(2), wake({180, 470}, 220), wake({1100, 430}, 260);
    frames(2), wake({480, 240}, 190), wake({790, 210}, 200);
    frames(2), wake({90, 250}, 170), wake({1190, 230}, 180);
    frames(4);

    bool left = true;
    for (const Fighter& f : FIGHTERS) {
        const auto side = [&](float x) { return left ? x : FILM_W - x; };
        const auto at = [&](V2 p) { return V2{side(370 + p.x * ZOOM), 700 + p.y * ZOOM}; };
        const auto come = [&]() -> Actor& {
            Actor& fighter = enter(f.key, side(370), TALL, 700);
            return left ? fighter : fighter.turn();
        };
        cut("arena_" + std::string(f.place));
        camera(at(f.face), 1.8f);
        come().play(f.idea.state, f.idea.frame);
        frames(3), sound(cry(f.key, "attack")), frames(2);

        cut("arena_" + std::string(f.place));
        Actor& fighter = come();
        const V2 hit = at(f.hit);
        Thing& ball = put(BALL, {side(1250), 150}, BALL_TALL).layer(1);
        ball.move(hit, seconds(5), Ease::even).spin(-270, seconds(5), Ease::even);
        fighter.play("attack", 1);
        frames(4), call(f.spoken), frames(1);
        ball.show(0), sound(THUD, -12);
        scenery(rays(hit, f.colour)).layer(-1), burst("flash", hit, 460);
        const float half = float(letters(f.name, 170, 0).w) / 2;
        write(f.name, {side(1200 - half), 610}, 170, 0xfffaf0, 12).layer(2).grow(1.2f).grow(1, seconds(2)).spin(-4);
        frames(1);
        Thing& gone = put(STREAK, hit + V2{left ? 330.f : -330.f, -30}, BALL_TALL).layer(1).spin(left ? 0 : 180);
        gone.move({side(1900), hit.y - 120}, seconds(4), Ease::even);
        frames(9);
        left = !left;
    }

    // Two at a time
    constexpr struct {
        int left, right;
    } DUELS[]{{0, 1}, {2, 3}, {5, 4}, {6, 7}};
    for (const auto& [one, other] : DUELS) {
        cut("arena_" + std::string(FIGHTERS[one].place));
        enter(FIGHTERS[one].key, 330, 520, 700).play("attack", 5);
        enter(FIGHTERS[other].key, 950, 520, 700).turn().play("attack", 5);
        put(BALL, {640, 420}, BALL_TALL)
            .layer(1)
            .move({640, 90}, seconds(5), Ease::even)
            .spin(90, seconds(5), Ease::even);
        frames(1), burst("flash", {640, 400}, 520), sound(THUD, -2);
        frames(4);
    }

    // All fighters in one heap
    cut("arena_ring");
    struct Block {
        Thing& thing;
        V2 at;
        uint32_t colour;
    };
    std::vector<Block> heap;
    for (int row = 0; row < 8; ++row)
        for (int i = 0; i < 9 - row; ++i) {
            const V2 at{640 + 46 * (float(i) - float(8 - row) / 2), 640 - 46 * float(row)};
            const uint32_t colour = FIGHTERS[size_t(chance(row, i) * 7.99f)].colour;
            heap.push_back({put(block(colour), at + V2{0, 23}, 345), at, colour});
        }
    Thing& top = put(BALL, {640, 640 - 46 * 8 - 14}, 300);
    std::vector<Actor*> all;
    for (int i = 0; i < 8; ++i) {
        const float x = 60 + 108 * float(i / 2);
        all.push_back(&enter(FIGHTERS[i].key, i % 2 ? FILM_W - x : x, 250, i % 4 < 2 ? 650 : 700));
        if (i % 2) all.back()->turn();
    }
    frames(4);
    for (Actor* fighter : all) fighter->play("attack");
    frames(6);
    sound(BOOM, 3), burst("explode", {640, 440}, 1000);
    top.move({640, -300}, seconds(2), Ease::even);
    const auto fly = [&](Thing& block, V2 at, int count) {   // away from the middle; count: for how many frames
        const float luck = chance(int(at.x), int(at.y));
        block.layer(2).move(
            at + way(at - V2{640, 720}) * (float(count) * (110 + 60 * luck)), seconds(count), Ease::even);
        block.spin(float(count) * 90 * (luck - 0.5f), seconds(count), Ease::even);
    };
    for (const Block& b : heap) fly(b.thing, b.at, 3);
    frames(3);

    // The blocks of the heap become the title, with a gap for the golden piece
    cut("arena_ring", 0x9088c0);
    const auto shadow = [](Sketch& s, const Place& at) {
        s.line = s.shade = s.rim_width = 0, s.part(), box(s, at, {-9, 40}, {1289, 290}, INK);
    };
    scenery(shadow).show(0.6f);
    all.clear();
    for (const int i : {1, 2, 5, 6, 0, 3, 4, 7}) {
        all.push_back(&enter(FIGHTERS[i].key, 116 + 150 * float(i), 300, i % 4 % 3 ? 640 : 705));
        if (i > 3) all.back()->turn();
        all.back()->act(LOOK_UP);
    }
    std::vector<Thing*> letters;
    for (size_t x = 0, from = 0; x <= TITLE[0].size(); ++x) {
        if (x < TITLE[0].size() && TITLE[0][x] != ' ') continue;
        if (x > from) {
            letters.push_back(
                &put(letter(int(from), int(x)), TITLE_AT + V2{float(from + x) / 2, 7} * CELL, 150).layer(2));
            letters.back()->grow(1.25f).grow(1, seconds(2));
        }
        from = x + 1;
    }
    for (const Block& b : heap) {
        const V2 at = b.at + way(b.at - V2{640, 720}) * 330;
        fly(put(block(b.colour), at, 600), at, 7);
    }
    frames(3);
    const V2 gap = TITLE_AT + V2{33.5f, 3.5f} * CELL;
    put(BALL, gap - V2{0, 330}, 150 * 7 * CELL / 36).layer(2).move(gap, seconds(4), Ease::slow);
    frames(4);
    light(DAY), sound(CLANK, 2);
    for (Thing* letter : letters) letter->hop(16, seconds(4));
    for (Actor* fighter : all) fighter->play("win");
    frames(2), call("/p/y/uw1/jh/ih/l/aa2/k/s!"), frames(18);
}
