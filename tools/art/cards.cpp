// Pictures of modes and rooms: toys made of blocks before a glowing ground.
//   cards/NAME.jpg and .png: the ground and the toys as two layers, in pure red, green and blue. The interface
//     replaces these by three colours of the theme, so one pair serves every theme. Titles stand on the left half,
//     so nothing happens there.
//   mode_NAME.jpg: both layers in one picture, in the first theme's colours.
#include "glyphs.h"
#include "pieces.h"
#include "signs.h"

#include <cstring>
#include <stdexcept>
#include <string_view>

namespace {

const Col RED{1, 0.02f, 0.02f}, GREEN{0.02f, 1, 0.02f}, BLUE{0.02f, 0.02f, 1}, WHITE{0.9f, 0.9f, 0.9f}, INKS[] = {RED, GREEN, BLUE};

enum Kind { PIECE, BLOCK = 7, BALL, CROWN, RING, ROBOT, SIGN };  // 0 to 6 are the pieces

struct Toy {
    int kind;
    V3 at;
    float turn, tilt;  // turned about the axis of depth; tilted about the upright axis
    Col ink;
    float size;
    Flat sign = nullptr, detail = nullptr;  // for SIGN. The detail is white, on blocks too
    float thick = 0.16f;
    Col deep = {};  // colour toward the ground
};

struct Axes {  // a toy's axes, worked out once
    V3 right, down, ahead;
    float reach;  // radius of a ball around the toy
};
Axes axes(const Toy& toy) {
    const float ct = cosine(toy.turn), st = sine(toy.turn), ci = cosine(toy.tilt), si = sine(toy.tilt), k = 1 / toy.size;
    return {V3{ct * ci, st, ct * si} * k, V3{-st * ci, ct, -st * si} * k, V3{-si, 0, ci} * k,
            toy.kind < BLOCK    ? 2.15f
            : toy.kind == BLOCK ? 0.87f
            : toy.kind == ROBOT ? 1.5f
                                : 1.05f};
}
V2 middle_of(int piece) {
    V2 sum;
    for (const V2 c : PIECES[piece]) sum = sum + c * 0.25f;
    return sum;
}
float distance(const Toy& toy, const Axes& own, V3 p) {
    p = p - toy.at;
    if (const float far = length(p) / toy.size - own.reach; far > 0.25f) return far * toy.size;
    const V3 q{dot(p, own.right), dot(p, own.down), dot(p, own.ahead)};  // position on the toy; one unit is a cell
    float d = 9;
    if (toy.kind < BLOCK) {
        const V2 middle = middle_of(toy.kind);
        for (const V2 c : PIECES[toy.kind]) d = std::min(d, brick(q - V3{c.x - middle.x, c.y - middle.y, 0}, {0.485f, 0.485f, 0.485f}, 0.1f));
    }
    if (toy.kind == BLOCK) d = brick(q, {0.485f, 0.485f, 0.485f}, 0.1f);
    if (toy.kind == BALL) d = ball(q, 0.5f);
    if (toy.kind == CROWN) d = slab(crown({q.x, q.y}), q.z + 0.3f * q.x * q.x, 0.16f, 0.1f);
    if (toy.kind == RING) d = length(V2{std::max(std::fabs(length(V2{q.x, q.z}) - 1.0f) - 0.16f, 0.f), q.y}) - 0.045f;
    if (toy.kind == ROBOT)
        d = std::min({brick(q, {0.95f, 0.75f, 0.7f}, 0.24f), rod(q, {0, -0.7f, 0}, {0, -1.0f, 0}, 0.06f, 0.06f), ball(q - V3{0, -1.08f, 0}, 0.15f),
                      rod({std::fabs(q.x), q.y, q.z}, {0.9f, 0, 0}, {1.08f, 0, 0}, 0.24f, 0.19f)});
    if (toy.kind == SIGN) d = slab(toy.sign({q.x, q.y}), q.z, toy.thick, 0.07f) * 0.85f;
    return d * toy.size;
}
Surface look(const Toy& toy, const Axes& own, V3 p) {
    p = p - toy.at;
    const V3 q{dot(p, own.right), dot(p, own.down), dot(p, own.ahead)};
    const Surface lit{hex(0xffffff), 0.3f, 0, 1.3f};
    if (toy.kind == BALL) return {WHITE, 0.4f, 0, 0.25f};
    if (toy.kind == ROBOT && q.z > 0.6f) {
        if (box({std::fabs(q.x) - 0.34f, q.y + 0.10f}, {0.16f, 0.16f}, 0.04f) < 0 || box({q.x, q.y - 0.30f}, {0.34f, 0.05f}) < 0) return lit;
        if (box({q.x, q.y}, {0.74f, 0.48f}, 0.1f) < 0) return {toy.ink * 0.04f, 0.8f};
    }
    if (toy.detail && q.z > (toy.kind == SIGN ? toy.thick * 0.6f : 0.4f) && toy.detail({q.x, q.y}) < 0) return lit;
    return {mix(toy.ink, toy.deep, 0.75f * smooth(-1.0f, 1.7f, p.y + toy.at.y)), 0.5f, toy.kind == CROWN ? 0.6f : 0,
            toy.kind == CROWN ? 0.2f : 0.04f};
}

// ---- Signs on the toys ----

template <int CODE>
float special(V2 p) {
    return glyph(CODE, p * (1 / 0.30f)) * 0.30f;
}
float hands(V2 p) {
    return std::min({std::fabs(circle(p - V2{0, 0.10f}, 0.37f)) - 0.028f, stroke(p, {0, 0.10f}, {0, -0.16f}, 0.08f),
                     stroke(p, {0, 0.10f}, {0.17f, 0.18f}, 0.08f)});
}
float shine(V2 p) { return box(p, {0.36f, 0.36f}, 0.05f); }
template <Flat FLAT>
float mirrored_sign(V2 p) {
    return FLAT({-p.x, p.y});
}
float shoe(V2 p) {  // a shoe that points to the right
    const float upper = polygon(p, {{-0.60f, -0.40f},
                                    {-0.46f, -0.34f},
                                    {-0.28f, -0.34f},
                                    {-0.12f, -0.46f},
                                    {0.14f, -0.12f},
                                    {0.56f, 0.04f},
                                    {0.66f, 0.20f},
                                    {0.62f, 0.30f},
                                    {-0.60f, 0.30f}});
    return std::min(upper - 0.03f, box(p - V2{0.02f, 0.33f}, {0.68f, 0.09f}, 0.06f));
}
float laces(V2 p) {
    return std::min({box(p - V2{0.02f, 0.33f}, {0.66f, 0.035f}), stroke(p, {-0.10f, -0.16f}, {0.06f, -0.30f}, 0.06f),
                     stroke(p, {0.04f, -0.05f}, {0.18f, -0.18f}, 0.06f),
                     polygon(p, {{-0.48f, 0.14f}, {-0.20f, -0.10f}, {-0.08f, -0.02f}, {-0.30f, 0.20f}})});
}
float cylinder(V2 p) {  // a revolver's cylinder with six chambers
    float d = circle(p, 0.62f);
    for (int i = 0; i < 6; ++i) d = std::max(d, 0.145f - length(turn(p, PI / 3 * float(i)) - V2{0, -0.38f}));
    return std::max(d, 0.08f - length(p));
}
float cookie(V2 p) { return std::max(circle(p, 0.60f) + 0.03f * noise(p * 5, 3), 0.22f - length(p - V2{0.52f, -0.42f})); }
float chips(V2 p) { return cells(turn(p, 0.3f), {{-1.2f, -0.7f}, {0.4f, -1.2f}, {0.2f, 0.4f}, {-1.1f, 1.2f}, {1.4f, 0.9f}}, 0.20f); }
float flag(V2 p) { return std::min(box(p - V2{-0.40f, 0}, {0.04f, 0.64f}), box(p - V2{0.06f, -0.34f + 0.05f * sine(p.x * 6)}, {0.44f, 0.28f})); }
float squares(V2 p) {
    const V2 q{(p.x + 0.38f) / 0.176f, (p.y + 0.62f - 0.05f * sine(p.x * 6)) / 0.187f};
    return q.x > 0 && q.x < 5 && q.y > 0 && q.y < 3 && (int(q.x) + int(q.y)) % 2 == 0 ? -1.f : 1.f;
}
float dots3(V2 p) { return cells(p - V2{0, -0.10f}, {{-1, 0}, {0, 0}, {1, 0}}, 0.26f); }
float hub(V2 p) { return circle(p, 0.22f); }
float target(V2 p) { return circle(p, 0.62f); }
float rings(V2 p) { return std::min(std::fabs(circle(p, 0.44f)) - 0.07f, circle(p, 0.15f)); }
float star4(V2 p) { return star(p, 0.66f, 4, 0.36f); }
float spark(V2 p) { return star(p, 0.27f, 4, 0.36f); }
float star8(V2 p) { return star(p, 0.66f, 8, 0.50f); }
float sand(V2 p) {
    return std::min(polygon(p, {{-0.22f, 0.46f}, {0.22f, 0.46f}, {0, 0.20f}}), polygon(p, {{-0.20f, -0.26f}, {0.20f, -0.26f}, {0, -0.04f}}));
}
float calendar(V2 p) {
    return std::min(box(p - V2{0, 0.06f}, {0.56f, 0.54f}, 0.1f), box({std::fabs(p.x) - 0.28f, p.y + 0.54f}, {0.06f, 0.12f}, 0.05f));
}
float days(V2 p) {  // a calendar page of blocks, four of which make a piece
    return std::min(box(p - V2{0, -0.33f}, {0.44f, 0.035f}),
                    cells(p - V2{0, 0.14f}, {{-1, -1}, {0, -1}, {1, -1}, {-1, 0}, {0, 0}, {1, 0}, {-1, 1}, {0, 1}}, 0.26f));
}
float compass(V2 p) { return circle(p, 0.60f); }
float needle(V2 p) {
    return std::min(std::fabs(circle(p, 0.48f)) - 0.03f, polygon(p, {{0.10f, 0.10f}, {0.32f, -0.32f}, {-0.10f, -0.10f}, {-0.32f, 0.32f}}));
}

enum class Ground { wall, track, rays, map, night };  // for stacking, races against time, duels, journeys, flying things

class Stage {  // toys stand at x 1 to 5, y -1.5 to 1.6
public:
    std::vector<Toy> toys;

    void piece(int kind, V3 at, float turned, float tilt, Col ink, float side) { toys.push_back({kind, at, turned, tilt, ink, side}); }
    void block(V3 at, float turned, float tilt, Col ink, float side, Flat detail = nullptr) {
        toys.push_back({BLOCK, at, turned, tilt, ink, side, nullptr, detail});
    }
    void ball(V3 at, float size) { toys.push_back({BALL, at, 0, 0, Col{1, 1, 1, 1}, size}); }
    void sign(V3 at, float size, Flat flat, Flat detail, Col ink, float turned = 0, float tilt = 0.3f, float thick = 0.16f) {
        toys.push_back({SIGN, at, turned, tilt, ink, size, flat, detail, thick});
    }
    // Letters r, g, b: coloured blocks; anything else: a gap.
    void stack(V3 corner, float side, std::initializer_list<const char*> rows, float tilt = 0) {
        float y = 0;
        for (const char* row : rows) {
            for (int x = 0; row[x]; ++x)
                if (const char* ink = std::strchr("rgb", row[x]))
                    block(corner + V3{side * float(x), side * y, -0.2f * tilt * float(x)}, 0, tilt, INKS[ink - "rgb"], side * 1.01f);
            ++y;
        }
    }
};

struct Card {
    std::string_view names[2];  // the mode, and a room where it is played
    Ground ground;
    Col glow;
    float shine;
    void (*arrange)(Stage& s);
};
const Card CARDS[] = {
    {{"quick"}, Ground::track, RED, 1.6f,  // the first card glows most
     [](Stage& s) {
         s.piece(2, {2.9f, -0.05f, 0.2f}, PI + 0.42f, 0.5f, RED, 0.7f), s.piece(4, {4.5f, 0.75f, -0.9f}, -0.5f, -0.5f, GREEN, 0.58f);
         s.piece(3, {4.55f, -0.95f, -1.2f}, 0.9f, 0.3f, BLUE, 0.48f), s.piece(0, {2.0f, 1.0f, -1.6f}, 0.3f, 0.6f, GREEN, 0.5f);
     }},
    {{"play"}, Ground::wall, GREEN, 0.6f,
     [](Stage& s) {
         for (int x = 0; x < 8; ++x)
             for (int y = 0; y < 1 + int(hash(x, 3, 8) % 4); ++y)
                 s.block({0.95f + 0.52f * float(x), 1.5f - 0.52f * float(y), 0}, 0, 0, INKS[hash(x, y, 4) % 3], 0.52f);
         s.piece(4, {2.83f, -1.0f, 0}, PI / 2, 0, RED, 0.52f);
     }},
    {{"orbit"}, Ground::night, RED, 0.35f,
     [](Stage& s) {
         for (int i = 0; i < 16; ++i) s.block({0.85f + 0.56f * float(i % 8), 1.65f - 0.56f * float(i / 8), -0.2f}, 0, 0, INKS[hash(i, 1) % 2], 0.55f);
         s.ball({2.1f, -0.25f, 0.3f}, 0.62f), s.piece(1, {3.4f, -1.2f, -0.4f}, PI / 2 - 0.25f, 0.4f, BLUE, 0.46f);
     }},
    {{"daily"}, Ground::night, BLUE, 0.6f,
     [](Stage& s) {
         s.sign({2.75f, 0.12f, -0.1f}, 1.95f, calendar, days, GREEN, -0.06f), s.piece(2, {3.95f, -0.55f, 0.8f}, PI + 0.3f, 0.35f, RED, 0.42f);
     }},
    {{"ranked"}, Ground::rays, RED, 0.6f,
     [](Stage& s) {
         s.toys.push_back({CROWN, {2.75f, -0.72f, 0.1f}, 0, 0, BLUE, 0.9f});
         for (int x = 0; x < 3; ++x)
             for (int y = 0; y < (x == 0 ? 2 : x == 1 ? 3 : 1); ++y)
                 s.block({2.0f + 0.75f * float(x), 1.45f - 0.75f * float(y), 0}, 0, 0.1f, INKS[(x + 1) % 2], 0.74f);
     }},
    {{"marathon"}, Ground::track, BLUE, 0.6f,  // a shoe on a road of blocks that goes on
     [](Stage& s) {
         for (int i = 0; i < 9; ++i) s.block({1.7f + 0.5f * float(i), 1.12f, -0.1f}, 0, 0.2f, INKS[i % 3 == 1 ? 1 : 2], 0.5f);
         s.sign({3.25f, -0.08f, 0.3f}, 1.8f, shoe, laces, RED, -0.12f, 0.25f, 0.24f);
     }},
    {{"sprint"}, Ground::track, RED, 0.9f,
     [](Stage& s) {
         s.sign({2.7f, 0.05f, 0}, 1.75f, stopwatch, hands, GREEN, -0.16f, 0.35f, 0.2f), s.piece(4, {4.35f, -0.7f, 0.3f}, 0.7f, 0.5f, RED, 0.45f);
         s.piece(0, {4.2f, 0.95f, -0.5f}, 0.5f, 0.5f, BLUE, 0.45f), s.sign({1.75f, -1.1f, 0}, 0.6f, bolt, nullptr, BLUE, 0.2f);
     }},
    {{"ultra"}, Ground::track, GREEN, 0.6f,
     [](Stage& s) {
         s.sign({2.9f, 0, 0}, 1.9f, hourglass, sand, RED, 0.18f, 0.35f, 0.2f), s.piece(2, {4.4f, -0.6f, -0.3f}, 0.5f, 0.4f, GREEN, 0.45f);
         s.piece(3, {1.6f, 0.8f, -0.5f}, -0.4f, 0.6f, BLUE, 0.42f);
     }},
    {{"puresurvival", "survival"}, Ground::wall, RED, 0.6f,  // rows rise, one heart above them
     [](Stage& s) {
         s.stack({1.6f, 0.35f, 0}, 0.5f, {"b bbbbb", "bbbb bb", "bb bbbb"});
         for (Toy& block : s.toys) block.ink = block.ink * 0.45f + GREEN * 0.08f;
         s.sign({3.1f, -0.72f, 0.1f}, 1.25f, heart, nullptr, RED, -0.1f, 0.3f, 0.26f);
     }},
    {{"tetris"}, Ground::wall, GREEN, 0.6f,  // the long piece falls into its gap
     [](Stage& s) {
         s.stack({1.6f, -0.05f, 0}, 0.47f, {"rrgg rgg", "rrgg rgg", "ggrr rrg", "ggrr ggg"}), s.piece(1, {3.48f, -0.65f, 0}, 0, 0, BLUE, 0.47f);
     }},
    {{"7tetris"}, Ground::track, BLUE, 0.6f,  // the number seven, and the long pieces that the mode asks for
     [](Stage& s) {
         s.stack({1.45f, -0.98f, 0.2f}, 0.5f, {"rrr", "  r", " rr", " r ", " r "}, 0.1f);
         for (int i = 0; i < 4; ++i)
             s.piece(1, {3.95f + 0.12f * sine(float(i) * 2), 1.02f - 0.47f * float(i), 0}, PI / 2, 0.15f, INKS[2 - i % 2], 0.45f);
     }},
    {{"snsracer"}, Ground::track, RED, 0.6f,  // a stick and a square on wheels
     [](Stage& s) {
         s.piece(1, {2.75f, 0.55f, 0}, PI / 2, 0.15f, GREEN, 0.66f), s.piece(0, {2.5f, -0.42f, 0}, 0, 0.15f, BLUE, 0.5f);
         for (const float x : {1.85f, 3.65f}) s.sign({x, 1.02f, 0.45f}, 0.66f, target, hub, RED, 0, 0.15f, 0.2f);
         s.sign({4.35f, -0.35f, 0}, 1.1f, flag, squares, RED, 0.06f);
     }},
    {{"sns"}, Ground::track, RED, 0.6f,  // sticks and squares
     [](Stage& s) {
         s.piece(1, {1.95f, 0.15f, 0}, 0.5f, 0.4f, GREEN, 0.62f), s.piece(0, {3.15f, 0.55f, 0.3f}, 0.15f, 0.5f, RED, 0.68f);
         s.piece(1, {4.3f, -0.2f, -0.5f}, -0.35f, 0.4f, BLUE, 0.52f), s.piece(0, {3.0f, -0.95f, -0.6f}, 0.5f, 0.5f, GREEN, 0.46f);
     }},
    {{"specials"}, Ground::night, BLUE, 0.6f,
     [](Stage& s) {
         const auto block = [&](V3 at, Flat detail, Col ink) { s.block(at, 0.12f * sine(at.x * 5), 0.25f, ink, 1.02f, detail); };
         block({2.1f, 0.6f, 0.2f}, special<14>, RED), block({3.3f, 0.75f, 0}, special<10>, BLUE), block({4.4f, 0.55f, -0.3f}, special<8>, GREEN);
         block({2.65f, -0.62f, 0}, special<20>, GREEN), block({3.85f, -0.70f, -0.1f}, special<6>, RED);
     }},
    {{"pure"}, Ground::wall, GREEN, 0.6f,
     [](Stage& s) { s.stack({1.35f, 0.0f, 0}, 0.56f, {"  rr  b", " rrg bb", "ggggbbr"}), s.piece(2, {3.1f, -0.95f, 0}, 0, 0.2f, RED, 0.54f); }},
    {{"map", "maps"}, Ground::map, GREEN, 0.6f,  // an island on a board
     [](Stage& s) {
         const Col heights[]{BLUE * 0.6f, GREEN, RED};
         for (int i = 0; i < 25; ++i) {
             const int x = i % 5 - 2, z = 2 - i / 5;
             const float r = length(V2{float(x), float(z)}) + 0.6f * chance(x, z, 5);
             const int up = r < 1.2f ? 2 : r < 2.2f ? 1 : 0;
             for (int k = std::max(up - 1, 0); k <= up; ++k)
                 s.block({3.2f + 0.55f * float(x) + 0.22f * float(-z), 0.95f - 0.50f * float(k) - 0.22f * float(z), -0.50f * float(z)}, 0, 0.4f,
                         heights[up], 0.52f);
         }
         s.sign({3.15f, -0.82f, 0}, 0.85f, flag, nullptr, RED, 0, 0.2f);
     }},
    // card_people.cpp puts people on this card and the next one.
    {{"pugilox", "arena"}, Ground::rays, RED, 0.9f, [](Stage&) {}},
    {{"palisar"}, Ground::map, GREEN, 0.6f, [](Stage&) {}},
    {{"versus"}, Ground::rays, BLUE, 0.6f,
     [](Stage& s) {
         s.piece(2, {1.85f, 0.25f, 0}, PI / 2 - 0.1f, 0.3f, RED, 0.66f), s.piece(2, {4.25f, 0.25f, 0}, -PI / 2 + 0.1f, -0.1f, GREEN, 0.66f);
         s.sign({3.05f, 0, 0.2f}, 1.6f, bolt, nullptr, BLUE, 0.1f, 0.3f, 0.22f);
     }},
    {{"journey"}, Ground::map, GREEN, 0.6f,  // a road of steps, and a signpost
     [](Stage& s) {
         for (int i = 0; i < 13; ++i) {
             const float way = float(i);
             const V3 at{1.1f + 0.36f * way, 1.45f - 0.10f * way - 0.012f * float(i * i), -0.9f + 0.8f * sine(way * 0.55f)};
             s.block(at, 0, 0.3f, INKS[i % 3], 0.46f);
         }
         s.sign({2.55f, -0.45f, 0.2f}, 1.45f, compass, needle, RED, 0.1f, 0.35f, 0.14f);
     }},
    {{"zodiac"}, Ground::night, BLUE, 0.6f,
     [](Stage& s) {
         s.sign({3.0f, 0, 0}, 1.9f, star4, spark, BLUE, 0.1f, 0.3f, 0.2f);
         for (int i = 0; i < 12; ++i) {
             const float a = PI / 6 * float(i) + 0.2f;
             s.block({3.05f + 1.45f * cosine(a), 0.0f + 1.15f * sine(a), 0.5f * sine(a)}, a, 0.3f, INKS[i % 2], 0.27f);
         }
     }},
    {{"lobby"}, Ground::wall, GREEN, 0.6f,
     [](Stage& s) {
         s.sign({2.45f, -0.25f, 0.2f}, 1.75f, speech, dots3, GREEN, -0.08f, 0.3f, 0.18f);
         s.sign({4.1f, 0.65f, -0.3f}, 1.15f, mirrored_sign<speech>, nullptr, RED, 0.1f, 0.2f, 0.18f);
     }},
    {{"sniper"}, Ground::rays, RED, 0.6f,
     [](Stage& s) {
         s.sign({3.0f, 0, -0.2f}, 2.1f, target, rings, RED, 0, 0.35f, 0.10f), s.piece(4, {3.15f, -0.05f, 0.75f}, 0.3f, 0.4f, GREEN, 0.42f);
     }},
    {{"chamber"}, Ground::rays, BLUE, 0.6f,
     [](Stage& s) {
         s.sign({3.0f, 0, 0}, 2.2f, cylinder, nullptr, BLUE, 0.2f, 0.4f, 0.22f), s.block({3.12f, -0.80f, 0.35f}, 0.2f, 0.4f, RED, 0.42f);
     }},
    {{"clean"}, Ground::wall, BLUE, 0.6f,  // one straight column is open
     [](Stage& s) { s.stack({1.3f, -0.35f, 0}, 0.5f, {"bbbb bbb", "gggg ggg", "bbbb bbb", "gggg ggg", "bbbb bbb"}); }},
    {{"cookies"}, Ground::night, RED, 0.6f,
     [](Stage& s) {
         s.sign({2.6f, 0.1f, 0.2f}, 1.85f, cookie, chips, RED, 0.2f, 0.35f, 0.16f), s.block({4.3f, -0.6f, 0}, 0.3f, 0.4f, GREEN, 0.75f, special<17>);
         s.block({4.2f, 0.7f, -0.3f}, -0.2f, 0.4f, BLUE, 0.7f, special<9>);
     }},
    {{"bot"}, Ground::rays, GREEN, 0.6f, [](Stage& s) { s.toys.push_back({ROBOT, {2.95f, 0.25f, 0}, -0.08f, 0.35f, GREEN, 1.05f}); }},
    {{"raid"}, Ground::rays, RED, 1.0f,  // the Overseer's lens on its tower
     [](Stage& s) {
         s.stack({2.0f, 0.85f, -0.4f}, 0.5f, {" bbb ", "bbbbb"});
         for (int i = 0; i < 49; ++i) {
             const int x = i % 7 - 3, y = i / 7 - 3, out = x * x + y * y;
             if (out < 13)
                 s.block({3.0f + 0.36f * float(x), -0.35f + 0.36f * float(y), 0.2f}, 0, 0.1f, out > 5 ? BLUE : RED, 0.365f,
                         out < 3 ? shine : nullptr);
         }
     }},
    {{"allaround"}, Ground::night, GREEN, 0.6f,  // one toy of each kind
     [](Stage& s) {
         for (int i = 0; i < 7; ++i) {
             const float a = 2 * PI / 7 * float(i);
             s.piece(i, {3.0f + 1.45f * cosine(a), 0.05f + 1.08f * sine(a), 0.3f * sine(a)}, a, 0.3f, INKS[i % 3], 0.31f);
         }
         s.ball({3.0f, 0.05f, 0}, 0.55f);
     }},
    {{"nova"}, Ground::night, RED, 1.2f,
     [](Stage& s) {
         s.sign({3.0f, 0, 0}, 1.8f, star8, nullptr, RED, 0.1f, 0.3f, 0.2f);
         for (int i = 0; i < 9; ++i) {
             const float a = 2.39996f * float(i), r = 1.25f + 0.09f * float(i);
             s.block({3.0f + r * cosine(a), r * 0.72f * sine(a), 0.5f * cosine(a * 2)}, a, 0.6f, INKS[1 + i % 2], 0.22f + 0.02f * float(i));
         }
     }},
    {{"default"}, Ground::wall, BLUE, 0.6f,
     [](Stage& s) {
         s.piece(0, {2.4f, 0.65f, 0}, 0, 0.35f, GREEN, 0.8f), s.piece(2, {3.9f, 0.65f, -0.2f}, PI, 0.3f, RED, 0.62f);
         s.piece(4, {2.9f, -0.75f, 0}, 0.35f, 0.4f, BLUE, 0.55f);
     }},
};

struct Scene {
    std::vector<Toy> toys;
    Ground ground;
    float shine;
    Col glow, deep;  // deep: the colour toward the lower right
};
Scene scene(const std::string& name) {
    for (const Card& card : CARDS) {
        if (std::find(std::begin(card.names), std::end(card.names), name) == std::end(card.names)) continue;
        Stage stage;
        card.arrange(stage);
        for (Toy& toy : stage.toys) toy.deep = solid(toy.ink * 0.25f + Col{toy.ink.b, 0, toy.ink.r + toy.ink.g} * 0.18f);
        return {std::move(stage.toys), card.ground, card.shine, card.glow, card.glow.b > 0.5f ? RED : BLUE};
    }
    throw std::runtime_error("no card is called " + name);
}

// ---- Pictures ----

struct Format {
    int w, h;
    Camera camera;
    V2 glow;  // middle of the glow, 0 to 1 across the picture
};
const Format WIDE{780, 364, {{0.2f, -0.9f, 7.2f}, {1.1f, 0, 0}, 3.9f, {3, 0, 0}, 3}, {0.74f, 0.5f}},
    MODE{780, 364, {{2.1f, -0.9f, 7.4f}, {3.02f, 0.02f, 0}, 3.55f, {3, 0, 0}, 3}, {0.5f, 0.5f}};  // menus cut a square from its middle

V2 seen(const Format& f, V3 p) {  // where the camera sees a point
    const Camera::Axes axes = f.camera.axes();
    const V3 ray = p - f.camera.eye;
    const float near = f.camera.zoom * float(f.h) / 2 / dot(ray, axes.ahead);
    return {float(f.w) / 2 + dot(ray, axes.side) * near, float(f.h) / 2 + dot(ray, axes.down) * near};
}

float wall(V2 p) {  // the light on a wall whose blocks stick out by chance; one unit is a cell
    const int x = int(whole(p.x)), y = int(whole(p.y));
    const auto out = [](int i, int j) { return chance(i, j, 23); };
    const V2 in{p.x - float(x), p.y - float(y)};
    const float own = out(x, y), left = out(x - 1, y) - own, above = out(x, y - 1) - own;
    const float edge = std::min({in.x, in.y, 1 - in.x, 1 - in.y});
    float shine = 0.55f + 0.55f * own;
    if (edge < 0.075f) shine *= edge == in.y ? 1.9f : edge == in.x ? 1.45f : edge == 1 - in.x ? 0.6f : 0.4f;
    const float shade = std::max(smooth(0.02f, -0.08f, in.x - 0.5f * left), smooth(0.02f, -0.08f, in.y - 0.5f * above));
    return shine * (1 - 0.6f * shade) * smooth(0.01f, 0.03f, edge);
}

float track(V2 p) {  // lanes that run away to a far point, with blocks as their marks
    const V2 q = p + V2{0, 5.1f};
    const float way = 9 / std::max(q.y, 0.4f), lane = q.x * way * 0.30f, along = way * 2.6f;
    const float edge = std::fabs(fract(lane) - 0.5f), mark = edge > 0.44f && fract(along) < 0.55f ? 1.f : 0.f;
    const int number = int(whole(lane)), step = int(whole(along));
    return (0.45f + 0.30f * float(number & 1) + 0.15f * chance(number, step, 5) + 0.9f * mark) * smooth(0.3f, 2.5f, q.y) + 0.25f;
}
float rays(V2 p) {  // beams from the middle, in steps of squares
    const int x = int(whole(p.x * 3)), y = int(whole(p.y * 3));
    const float beam = fract(angle({float(x) + 0.5f, float(y) + 0.5f}) / (2 * PI) * 14 + 14.2f), seam = std::min(fract(p.x * 3), fract(p.y * 3));
    return (beam < 0.5f ? 1.25f : 0.42f) * (0.85f + 0.3f * chance(x, y, 9)) * (seam < 0.08f ? 0.72f : 1);
}
float map_lines(V2 p) {  // contour lines of a land under the grid of its map
    const float high = 3.6f * cloud(p * 0.19f, 2, 12) + 4, line = std::min(fract(high * 2), 1 - fract(high * 2));
    const float grid = grid_line(p);
    return 0.30f + 0.08f * whole(high * 2) + 0.75f * smooth(0.10f, 0.03f, line) + (grid < 0.02f ? 0.25f : 0);
}
float night(V2 p) {  // small squares far off, like stars
    float sum = 0.42f + 0.5f * clamp01(0.5f + cloud(p * 0.35f, 4, 6));
    for (int layer = 0; layer < 2; ++layer) {
        const V2 q = turn(p, 0.4f) * (layer ? 3.4f : 1.5f);
        const int x = int(whole(q.x)), y = int(whole(q.y));
        const float side = 0.05f + 0.13f * chance(x, y, 31), room = 0.5f - side;
        const V2 at{fract(q.x) - 0.5f - room * (2 * chance(x, y, 32) - 1), fract(q.y) - 0.5f - room * (2 * chance(x, y, 33) - 1)};
        if (chance(x, y, 34) > 0.45f && std::max(std::fabs(at.x), std::fabs(at.y)) < side) sum += 0.7f + 1.1f * chance(x, y, 35);
    }
    return sum;
}

Image ground(const Scene& s, const Format& f) {
    const auto relief_of = s.ground == Ground::track   ? track
                           : s.ground == Ground::rays  ? rays
                           : s.ground == Ground::map   ? map_lines
                           : s.ground == Ground::night ? night
                                                       : wall;
    Image picture(f.w, f.h);
    const float size = float(f.h) / 420;
    const V2 middle{f.glow.x * float(f.w), f.glow.y * float(f.h)};
    picture.paint(picture.all(), [&](V2 p) {
        const V2 at{p.x / float(f.w) - f.glow.x, p.y / float(f.h) - f.glow.y};
        const float far = length(V2{at.x * float(f.w) / 900 / size, at.y * 0.5f});
        float back = 0;
        for (int i = 0; i < 4; ++i) back += 0.25f * relief_of((p - middle + V2{0.5f * float(i % 2), 0.5f * float(i / 2)}) * (1 / size / 58));
        const float low = smooth(-0.2f, 0.9f, at.y + 0.5f * at.x);
        return solid(mix(s.glow, s.deep, low) * (0.02f + s.shine * halo(far, 0.25f)) * (0.25f + back));
    });
    for (const Toy& toy : s.toys)  // falling pieces leave a trail of light
        if (toy.kind < BLOCK)
            picture.paint(picture.all(), [&](V2 p) {
                const V2 at = seen(f, toy.at), q{p.x - at.x, at.y - p.y};
                const float ray = smooth(-10, 60, q.y / size) * fall(std::max(q.y / size, 0.f) / 120) *
                                  smooth(toy.size * 130, toy.size * 40, std::fabs(q.x / size));
                return light(toy.ink, 0.35f * ray * (0.6f + 0.4f * chance(int(q.x / size / 7 + 99), 5)));
            });
    develop(picture, {.exposure = 1.3f, .vignette = 0.3f});
    return picture;
}

Image toys(const Scene& s, const Format& f, const Studio& studio) {
    Image picture(f.w, f.h);
    std::vector<Axes> own;
    for (const Toy& toy : s.toys) own.push_back(axes(toy));
    const auto nearest = [&](V3 p) {
        Nearest found(0, 9);
        for (size_t i = 0; i < own.size(); ++i) found = found.or_part(int(i), distance(s.toys[i], own[i], p));
        return found;
    };
    shoot(
        picture, f.camera, studio, [&](V3 p) { return nearest(p).distance; },
        [&](V3 p) {
            const size_t i = size_t(nearest(p).part);
            return look(s.toys[i], own[i], p);
        },
        2, 12);
    develop(picture, {.exposure = 1.05f, .vignette = 0, .grain = 0});
    return picture;
}
Image with_shadow(const Image& front) {  // adds the shadow that the toys throw on the ground close behind them
    Image picture(front.w, front.h);
    const Image under = shadow(front, 13, {0.002f, 0, 0.006f, 0.8f});
    picture.paint(picture.all(), [&](V2 p) { return under.sample(p - V2{6, 19}); });
    picture.put(front, {0, 0});
    return picture;
}

Studio plain_light() {  // for the layers that the interface colours
    Studio studio;
    studio.key = hex(0xffffff) * 2.1f, studio.above = hex(0xffffff) * 0.22f, studio.below = hex(0xffffff) * 0.1f;
    studio.left = RED * 1.4f, studio.right = GREEN * 1.4f;
    return studio;
}

Image whole_picture(Scene s, const Format& f) {  // in the first theme's colours
    const Col to[] = {hex(0xff2a80), hex(0x2ad0f0), hex(0x9a4aff)};
    const auto dyed = [&](Col c) { return c.r > 0.8f && c.g > 0.8f ? c : solid(to[0] * c.r + to[1] * c.g + to[2] * c.b); };
    for (Toy& toy : s.toys) toy.ink = dyed(toy.ink), toy.deep = dyed(toy.deep);
    s.glow = dyed(s.glow) * 0.26f, s.deep = dyed(s.deep) * 0.26f;
    Studio studio;
    studio.key = hex(0xfff0e0) * 2.2f, studio.above = hex(0x8fa8ff) * 0.35f;
    Image picture = ground(s, f);
    picture.put(with_shadow(toys(s, f, studio)), {0, 0});
    return picture;
}

}  // namespace

int main(int, char** argv) {
    const std::string path = argv[1];
    std::string name = stem(path);
    if (name.starts_with("mode_")) name = name.substr(5);
    const Scene s = scene(name);
    if (path.find("/cards/") != std::string::npos) {
        save(path.ends_with(".png") ? with_shadow(toys(s, WIDE, plain_light())) : ground(s, WIDE), argv[2]);
        return 0;
    }
    save(whole_picture(s, MODE), argv[2]);
}
