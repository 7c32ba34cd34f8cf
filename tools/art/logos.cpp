// The game's name as a logo: one for the game, and one for each theme, in the theme's material. Seven letters stand
// like a settled stack; the I is the long piece that drops into the gap. Also still pictures of themes whose backdrops
// move.
#include "painter.h"

namespace {

// The letters' corners, in widths of a stroke: letters are 5 high, with their tops at 0.
const std::vector<V2> Z{{0, 0}, {3.5f, 0}, {3.5f, 1.45f}, {1.75f, 3.85f}, {3.5f, 3.85f}, {3.5f, 5}, {0, 5}, {0, 3.55f}, {1.75f, 1.15f}, {0, 1.15f}};
const std::vector<V2> E{{0, 0},        {3.2f, 0},     {3.2f, 1.15f}, {1.2f, 1.15f}, {1.2f, 1.97f}, {2.8f, 1.97f},
                        {2.8f, 3.03f}, {1.2f, 3.03f}, {1.2f, 3.85f}, {3.2f, 3.85f}, {3.2f, 5},     {0, 5}};
const std::vector<V2> L{{0, 0}, {1.2f, 0}, {1.2f, 3.85f}, {3.1f, 3.85f}, {3.1f, 5}, {0, 5}};
const std::vector<V2> V{{0, 0}, {1.35f, 0}, {2.05f, 3.0f}, {2.75f, 0}, {4.1f, 0}, {2.75f, 5}, {1.35f, 5}};
const std::vector<V2> A{{1.35f, 0}, {2.75f, 0}, {4.1f, 5}, {2.75f, 5}, {2.05f, 2.0f}, {1.35f, 5}, {0, 5}};
const std::vector<V2> R{{0, 0},    {2.9f, 0},     {3.55f, 0.65f}, {3.55f, 2.45f}, {2.95f, 3.05f}, {3.65f, 5},
                        {2.3f, 5}, {1.7f, 3.25f}, {1.2f, 3.25f},  {1.2f, 5},      {0, 5}};
const std::vector<V2> R_HOLE{{1.2f, 1.1f}, {2.35f, 1.1f}, {2.35f, 2.15f}, {1.2f, 2.15f}};
const std::vector<V2> N{{0, 0}, {1.4f, 0}, {2.4f, 2.5f}, {2.4f, 0}, {3.6f, 0}, {3.6f, 5}, {2.2f, 5}, {1.2f, 2.5f}, {1.2f, 5}, {0, 5}};

struct Letter {
    const std::vector<V2>& corners;
    float x;
};
const Letter WORD[] = {{Z, 0}, {E, 3.9f}, {L, 7.5f}, {V, 10.0f}, {A, 12.95f}, {R, 17.45f}, {N, 23.35f}};
constexpr float BAR = 21.5f, CELL = 1.25f;  // the gap for the I and the side of its four cells
constexpr float WIDTH = 27, BEVEL = 0.14f;
const V2 BAR_TOP{BAR + CELL / 2, -0.4f};  // the piece is still a third of a cell above its place

float letters(V2 p) {
    float d = 1e9f;
    for (const Letter& l : WORD) {
        if (p.x < l.x - 2 || p.x > l.x + 6) continue;
        float own = polygon(p - V2{l.x, 0}, l.corners);
        if (&l.corners == &R) own = std::max(own, -polygon(p - V2{l.x, 0}, R_HOLE));
        d = std::min(d, own);
    }
    return d;
}

enum class Cut {
    bevel,    // cut edges, four rows, light from the falling piece
    metal,    // rounded metal that mirrors a room
    stone,    // rough and chiselled
    magma,    // dark rock, fire in its cracks
    snow,     // ice under snow
    flat,     // one colour a row, drawn outline
    comic,    // the same with dots of print and a hard shadow
    paper,    // cut out and laid down
    tube,     // glass tubes with light in them
    glass,    // clear, with a spectrum at its edges
    checker,  // red and white
    pixel,    // large dots, few colours
    plain,    // grey bevels without light: tinted by the game
};

struct Style {
    const char* name;
    Cut cut;
    std::array<uint32_t, 4> face;   // from the letters' top to their foot
    std::array<uint32_t, 3> piece;  // from the piece's top to its foot
    uint32_t near_glow, far_glow, rim = 0x0b031c;
    float glow = 1;
};
const Style STYLES[] = {
    {"logo", Cut::bevel, {0xc8f8ff, 0x4fe0ff, 0x2a70ff, 0x5a1fd0}, {0xffe04a, 0xff9a2e, 0xff2468}, 0xff2a8d, 0x7a3dff},
    {"logo_amigo", Cut::checker, {0xffffff, 0xf4f0ff, 0xe0d8f4, 0xc0b4e0}, {0xd8b8ff, 0xa070e0, 0x6a3ad0}, 0xd8402f, 0xa070e0, 0x12082c},
    {"logo_aurelin", Cut::metal, {0xffe9a0, 0xffc23a, 0xf09a1c, 0xb8620c}, {0xffffff, 0xfff0b0, 0xffc04a}, 0xffb824, 0xc87a14, 0x1c0e02},
    {"logo_emerald", Cut::bevel, {0xf0ffb0, 0x7af08a, 0x18c878, 0x0a6a5a}, {0xffffc0, 0xd0ff70, 0x7ad020}, 0x9aff4a, 0x18c878, 0x02140c},
    {"logo_retro", Cut::pixel, {0xd8f088, 0xb8d860, 0x7aa840, 0x4a7a30}, {0xe8ffa0, 0xb8d860, 0x7aa840}, 0x4a7a30, 0x2a4a20, 0x0f2010, 0},
    {"logo_crimson", Cut::magma, {0xd8a498, 0xa86a60, 0x743a3a, 0x4a1c24}, {0xfff0a0, 0xffa03a, 0xff4a1e}, 0xff5a1e, 0xc8242a, 0x0c0206},
    {"logo_aurora", Cut::bevel, {0xe0fff0, 0x5affc0, 0x2ac8b0, 0x5a3ae0}, {0xffffff, 0xb0e8ff, 0x7a8aff}, 0x2affa0, 0x7a4aff, 0x040a1c},
    {"logo_classic", Cut::snow, {0xe8f8ff, 0x9ad8f8, 0x4a9ad8, 0x2a5aa8}, {0xffffff, 0xd0f0ff, 0x7ac8f0}, 0x9ae0ff, 0x4a8ac8, 0x081828},
    {"logo_classic_orig", Cut::flat, {0x2a7ad8, 0x2a7ad8, 0x2a7ad8, 0x2a7ad8}, {0xf0605c, 0xf0605c, 0xf0605c}, 0xffffff, 0xffffff, 0x0c1c48, 0},
    {"logo_cosmos", Cut::glass, {0xe8e0ff, 0x9a8aff, 0x5a4ae0, 0x3a1a9a}, {0xffe8c0, 0xff9a6a, 0xe84a8a}, 0xff9a6a, 0x5a4ae0, 0x05060f},
    {"logo_sunny", Cut::bevel, {0xfff8d0, 0xffd870, 0xff9a3a, 0xf04a3a}, {0xe0ffff, 0x6ae0e8, 0x1a9ac8}, 0xffb04a, 0xff6a4a, 0x2a0c14},
    {"logo_rainy", Cut::glass, {0xd8f0f8, 0x8ac0d8, 0x4a90b0, 0x2a5a80}, {0xffe8b8, 0xffb060, 0xd87a30}, 0xffb060, 0x4a90b0, 0x081018},
    {"logo_ukiyoe", Cut::flat, {0xe8dcb8, 0xcfc3a2, 0x8fb0b4, 0x6e97a3}, {0xc8482f, 0xb83a24, 0xa8321f}, 0x6e97a3, 0x2b5075, 0x0a1122, 0},
    {"logo_cartoon", Cut::comic, {0xffe84a, 0xffc83a, 0xff8a4a, 0xff5a8a}, {0x8affff, 0x4ae0ff, 0x3aa0ff}, 0xff5a8a, 0xffd23a, 0x1c1040, 0},
    {"logo_abyss", Cut::bevel, {0xe0fff8, 0x7affe0, 0x0aa8b0, 0x0a4a80}, {0xfff0c0, 0xffc06a, 0xf0785a}, 0x7affe0, 0x0a7a90, 0x020c18},
    {"logo_cipher", Cut::tube, {0xd0ffe8, 0x5affb0, 0x00d880, 0x00a060}, {0xffffff, 0xb0ffd0, 0x5affa0}, 0x00ff90, 0x00a060, 0x010804},
    {"logo_prism", Cut::glass, {0xffffff, 0xf0f0ff, 0xd8d8f0, 0xb8b8e0}, {0xff6ae0, 0xffd04a, 0x4ae0ff}, 0xff4ad0, 0x4ab0ff, 0x08080f},
    {"logo_heroes", Cut::comic, {0xfff04a, 0xffd030, 0xff6a30, 0xe83030}, {0x8ad0ff, 0x3a8aff, 0x2a4ae0}, 0xe83030, 0xffd030, 0x060a20, 0},
    {"logo_glam", Cut::metal, {0xffd8f0, 0xff8ac8, 0xff3aa0, 0xa81a78}, {0xfff8e0, 0xffd890, 0xe8a040}, 0xff3aa0, 0xffd890, 0x1c0414},
    {"logo_pixel", Cut::pixel, {0xfff0b0, 0xffe08a, 0x6ad08a, 0x3a8a5a}, {0xff9a8a, 0xe85a6a, 0xa83a6a}, 0x3a8a5a, 0x1c4a5a, 0x0c1024, 0},
    {"logo_paper", Cut::paper, {0xf0e4c8, 0xf0e0c0, 0xecd8b4, 0xe8d0a8}, {0xe89a6a, 0xd88a5a, 0xc87848}, 0xd88a5a, 0x1c2030, 0x0c0d14, 0},
    {"logo_stone", Cut::stone, {0xd8d4b8, 0xb0ac90, 0x8a8a78, 0x5c5e50}, {0xfff0b8, 0xe0c890, 0xb8923a}, 0xe0c890, 0x8a8a78, 0x040403, 0.2f},
    {"logo_mono", Cut::plain, {0xffffff, 0xf2f2f2, 0xdcdcdc, 0xbcbcbc}, {0xffffff, 0xf4f4f4, 0xd8d8d8}, 0xffffff, 0xb0b0b0, 0x060606, 0.6f},
    {"nfo_zelvarin", Cut::pixel, {0xffffff, 0xd0d0d0, 0xa0a0a0, 0x707070}, {0xffffff, 0xffffff, 0xc0c0c0}, 0xffffff, 0xffffff, 0x181818, 0},
    {"logo_cracktro", Cut::plain, {0xffffff, 0x9ae0e8, 0x66b5bd, 0x784ab8}, {0xf0ffb0, 0xbfce72, 0xd8843d}, 0x8b3f96, 0x4a3a9a, 0x000000, 0.8f},
};

// What a material needs to know about a point of a letter. Lengths are in widths of a stroke.
struct Place {
    V2 p;              // position
    float in;          // distance from the edge
    V2 slope;          // direction away from the letter's middle
    float from_piece;  // distance from the piece
    float toward;      // 1: the edge faces the piece
};

Col even(const Style& s, float t) { return ramp({{0, hex(s.face[0])}, {0.36f, hex(s.face[1])}, {0.7f, hex(s.face[2])}, {1, hex(s.face[3])}}, t); }
Col hot(const Style& s, float t) { return ramp({{0, hex(s.piece[0])}, {0.45f, hex(s.piece[1])}, {1, hex(s.piece[2])}}, t); }

// Distance to the nearest seam between the stack's rows.
float rows(float y) { return std::min(fract(y / CELL), 1 - fract(y / CELL)) * CELL; }

Col bevelled(const Style& s, const Place& at, Col face, float px) {
    const float lit = dot(unit({at.slope.x, at.slope.y, 0.9f}), LAMP);
    const Col flank = lit > 0.62f ? mix(face, hex(0xffffff), smooth(0.62f, 0.95f, lit)) : face * face * mix(0.1f, 1.1f, smooth(0, 0.62f, lit));
    const float shine = s.glow > 0 && s.cut != Cut::plain ? 1 : 0;
    const Col warm = hot(s, at.p.y / 5) * shine;
    return mix(flank + light(warm, 1.1f * at.toward * halo(at.from_piece, 0.6f)), face + light(warm, 0.5f * halo(at.from_piece, 0.28f)),
               smooth(BEVEL - px, BEVEL + px, at.in));
}

V3 pillow(const Place& at, float width) {  // a rounded edge, then flat
    const float t = clamp01(at.in / width), up = t / std::max(std::sqrt(1 - (1 - t) * (1 - t)), 0.05f);
    return unit({at.slope.x * (1 - t), at.slope.y * (1 - t), 0.35f + up});
}

// Smooth, with a dark seam between the rows of the stack and a light line below each seam.
Col in_blocks(const Style& s, const Place& at, Col face, float px) {
    const float row = fract(at.p.y / CELL) * CELL;
    const Col seams = face * (1 - 0.6f * cover((rows(at.p.y) - 0.022f) / px, 2)) + light(hex(0xffffff), 0.2f * halo(std::fabs(row - 0.05f), 0.012f));
    return bevelled(s, at, seams, px);
}

// Polished: the letters mirror a sky, a dark horizon and warm ground.
Col in_metal(const Style& s, const Place& at, Col face) {
    const V2 p = at.p;
    const V3 n = pillow(at, 0.42f);
    const float up =
        n.y * 0.55f + 0.09f * noise({p.x * 0.3f, 1}, 4) * n.z + 0.5f * (p.y / 5 - 0.52f);  // bright above, a dark line, warm below
    const Col mirrored = ramp({{-0.5f, hex(0xffffff) * 1.1f},
                               {-0.16f, face * 1.15f},
                               {0.0f, face * 0.95f},
                               {0.05f, face * face * 0.20f},
                               {0.24f, face * 0.75f},
                               {0.5f, face * 0.35f}},
                              up);
    return mirrored + light(hex(0xffffff), 0.6f * power(clamp01(dot(n, unit({-0.4f, -0.6f, 0.8f}))), 30)) +
           light(hot(s, p.y / 5), 0.7f * at.toward * halo(at.from_piece, 0.5f) * (1 - n.z));
}

// Rough and cracked, with moss at the foot.
Col in_stone(const Place& at, Col face, float px) {
    const V2 p = at.p;
    const float seam = rows(p.y);
    const float rough = cloud(p * 1.7f, 4, 3), e = 0.05f;
    const V3 grain{(cloud((p - V2{e, 0}) * 1.7f, 4, 3) - rough) / e * 0.16f, (cloud((p - V2{0, e}) * 1.7f, 4, 3) - rough) / e * 0.16f, 1};
    const V3 n = unit(pillow(at, 0.22f) + V3{grain.x, grain.y, 0});
    const float crack =
        smooth(0.05f, 0.01f, cell(p * 0.8f + V2{0.2f * rough, 0.2f * rough}, 8).edge) * smooth(0.3f, 0.7f, chance(int(p.x / 3), 2));
    face = face * (0.75f + 0.5f * rough) * mix(0.15f, 1.25f, clamp01(dot(n, LAMP)));
    face = face * (1 - 0.6f * std::max(crack, cover((seam - 0.035f) / px, 3)));
    return mix(face, hex(0x4a5a2a) * 0.7f, 0.6f * smooth(0.1f, 0.5f, cloud(p * 1.1f, 4, 21)) * smooth(2.5f, 5, p.y));  // moss at the foot
}

// Dark rocks, and fire between them that gets hotter toward the foot.
Col in_magma(const Style& s, const Place& at, Col face, float px) {
    const V2 p = at.p;
    const V2 q = p * 0.66f + V2{noise(p * 2, 5), noise(p * 2, 6)} * 0.14f;
    const Cell rock = cell(q, 17);
    const float heat = smooth(0.6f, 5.0f, p.y) + 0.3f * noise(p * 0.4f, 9), open = halo(rock.edge, 0.020f + 0.06f * clamp01(heat));
    const Col stone =
        bevelled(s, at, face * (1.2f + 0.9f * float(rock.id & 255) / 255), px) + hex(0x6a4a54) * (0.15f * smooth(0.02f, 0.0f, at.in));
    return stone + light(ramp({{0, hex(0xc81a10)}, {0.5f, hex(0xff5a1a)}, {1, hex(0xffd060)}}, open), 1.5f * open * clamp01(0.25f + heat));
}

// Ice with snow on top.
Col in_snow(const Style& s, const Place& at, Col face, float px) {
    const V2 p = at.p;
    const Cell ice = cell(p * 0.9f, 5);
    face = face * (0.85f + 0.3f * float(ice.id & 255) / 255) + light(hex(0xffffff), 0.35f * halo(ice.edge, 0.02f));
    const Col body = bevelled(s, at, face, px);
    // Snow lies on the letters' tops.
    const float drift = 0.5f + 0.16f * noise({p.x * 1.3f, 1}, 6) + 0.12f * noise({p.x * 3.7f, 1}, 7);
    const float snow = cover((p.y - drift) / px, 3);
    return mix(body, mix(hex(0xffffff), hex(0xb8dcf4), smooth(drift - 0.25f, drift, p.y)), snow);
}

// One colour for each row of the stack.
Col in_flat(const Style& s, const Place& at, float px) {
    const V2 p = at.p;
    const float row = fract(p.y / CELL) * CELL, seam = rows(p.y);
    const Col flat = hex(s.face[size_t(std::clamp(int(p.y / CELL), 0, 3))]);
    const float grain = s.rim == 0x0a1122 ? 0.09f * noise({p.x * 0.7f, p.y * 9 + noise(p, 3)}, 5) : 0;
    const float gloss = s.rim == 0x0c1c48 ? mix(1.35f, 0.75f, clamp01(row / CELL)) : 1;
    return mix(flat * (1 + grain) * gloss, hex(s.rim), 0.85f * cover((seam - 0.028f) / px, 2)) + light(hex(0xffffff), gloss > 1 ? 0.1f : 0);
}

// Printed dots that grow toward the foot, and a shine.
Col in_comic(const Style& s, const Place& at, Col face, float px) {
    const V2 p = at.p;
    const V2 g = turn(p, 0.6f) * (1 / 0.21f);
    const float size = smooth(1.2f, 5.4f, p.y),
                dots = cover((length(V2{fract(g.x) - 0.5f, fract(g.y) - 0.5f}) - 0.62f * size) * 0.21f / px, 1.5f);
    face = mix(hex(s.face[0]), hex(s.face[3]), dots);
    const float shine = cover((std::fabs(at.in - 0.2f) - 0.045f) / px) * smooth(0.2f, 0.7f, -at.slope.x - at.slope.y);
    return mix(face, hex(0xffffff), 0.9f * shine);
}

// Folded paper with fibres.
Col in_paper(const Place& at, Col face) {
    const V2 p = at.p;
    const float seam = rows(p.y);
    const float fibre = 0.05f * noise(p * 9, 4) + 0.04f * noise({p.x * 3, p.y * 22}, 5);
    const float fold = 1 - 0.10f * halo(seam, 0.03f) + 0.05f * (int(p.y / CELL) % 2 ? 1.f : -1.f);
    return face * ((0.92f + fibre) * fold) + light(hex(0xffffff), 0.18f * smooth(0.05f, 0.01f, at.in) * clamp01(-at.slope.y - at.slope.x));
}

// A neon tube along the edge, and code that glows inside.
Col in_tube(const Style& s, const Place& at, float px) {
    const V2 p = at.p;
    const float tube = std::fabs(at.in - 0.17f);
    const Col ink = even(s, p.y / 5);
    const float code =
        chance(int(p.x / 0.16f), int(p.y / 0.2f), 4) > 0.5f && fract(p.x / 0.16f) < 0.7f && fract(p.y / 0.2f) < 0.75f && at.in > 0.32f ? 1
                                                                                                                                       : 0;
    return hex(0x0a5a3c) * mix(1.3f, 0.7f, p.y / 5) +
           light(ink, 1.1f * cover((tube - 0.05f) / px, 2) + 0.45f * halo(tube, 0.12f) +
                          0.45f * code * chance(int(p.x / 0.16f), int(p.y / 0.2f), 5)) +
           light(hex(0xffffff), 0.8f * cover((tube - 0.02f) / px, 2));
}

// Glass whose edges break the light into colours.
Col in_glass(const Style& s, const Place& at, Col face, float px) {
    const V2 p = at.p;
    const V3 n = pillow(at, 0.34f);
    const float facing = smooth(0.55f, 0.95f, n.z);
    const float turn_of = fract(angle({n.x, n.y}) / (2 * PI) + p.x * 0.03f);
    const auto band = [&](float at_hue) { return clamp01(1.4f - 4.2f * std::fabs(fract(turn_of - at_hue + 0.5f) - 0.5f)); };
    const Col spectrum{0.15f + band(0), 0.15f + band(0.33f), 0.15f + band(0.66f), 1};
    const float deep = 0.5f + 0.5f * noise({p.x * 0.35f + p.y * 0.3f, p.y * 0.15f}, 6);
    Col body = face * mix(0.60f, 1.10f, deep);
    if (s.rim == 0x05060f) {  // this theme's letters show the night sky inside
        body = body * (0.7f + 0.7f * cloud(p * 0.7f, 4, 8));
        const V2 g = p * 4;
        const float star = chance(int(g.x), int(g.y), 31);
        body = body +
               light(hex(0xffffff), (star > 0.8f ? (star - 0.75f) * 6 : 0) * halo(length(V2{fract(g.x) - 0.5f, fract(g.y) - 0.5f}), 0.08f));
    }
    const Col edge = mix(face, spectrum, s.rim == 0x08080f ? 0.9f : 0.25f) * mix(0.45f, 1.3f, clamp01(dot(n, LAMP)));
    return mix(edge, body, facing) + light(hex(0xffffff), 0.9f * power(clamp01(dot(n, unit({-0.45f, -0.65f, 0.75f}))), 24)) +
           light(hex(0xffffff), 0.16f * cover((p.y - 2.2f - 0.25f * sine(p.x * 0.5f)) / px, 3)) +
           light(hot(s, p.y / 5), 0.6f * at.toward * halo(at.from_piece, 0.5f));
}

// Red and plain squares in turn.
Col in_checker(const Style& s, const Place& at, Col face, float px) {
    const V2 p = at.p;
    const bool red = (int(whole(p.x / (CELL / 2))) + int(whole(p.y / (CELL / 2)))) % 2 != 0;
    return bevelled(s, at, red ? mix(hex(0xff5a3a), hex(0xb81a1a), p.y / 5) : face, px);
}

// The inside of the letters at one place, in the logo's material.
Col finish(const Style& s, const Place& at, float px) {
    const Col face = even(s, at.p.y / 5);
    switch (s.cut) {
        case Cut::bevel:
        case Cut::plain: return in_blocks(s, at, face, px);
        case Cut::metal: return in_metal(s, at, face);
        case Cut::stone: return in_stone(at, face, px);
        case Cut::magma: return in_magma(s, at, face, px);
        case Cut::snow: return in_snow(s, at, face, px);
        case Cut::flat: return in_flat(s, at, px);
        case Cut::comic: return in_comic(s, at, face, px);
        case Cut::paper: return in_paper(at, face);
        case Cut::tube: return in_tube(s, at, px);
        case Cut::glass: return in_glass(s, at, face, px);
        case Cut::checker: return in_checker(s, at, face, px);
        case Cut::pixel: break;  // coloured by its dots
    }
    return face;
}

constexpr int w = 3040, h = 800;  // drawn double, then halved
constexpr float U = 104, LEFT = (float(w) - WIDTH * U) / 2, TOP = 204;
V2 place(V2 p) { return (p - V2{LEFT, TOP}) * (1 / U); }
float piece(V2 p) { return box(p - BAR_TOP - V2{0, 2 * CELL}, {CELL / 2, 2 * CELL}, 0.1f); }

Image dots(const Style& s) {  // letters of squares: a square is filled if its middle lies in a letter
    const float side = 16;
    Image logo(w, h);
    const auto filled = [&](V2 p) {  // 0 none, 1 letter, 2 piece
        const V2 m = place({(whole(p.x / side) + 0.5f) * side, (whole(p.y / side) + 0.5f) * side});
        return piece(m) < 0 ? 2 : letters(m) < 0 ? 1 : 0;
    };
    logo.paint(logo.all(), [&](V2 p) {
        const int kind = filled(p);
        const V2 m = place({(whole(p.x / side) + 0.5f) * side, (whole(p.y / side) + 0.5f) * side});
        if (kind == 0) {
            for (int j = -1; j <= 2; ++j)
                for (int i = -1; i <= 1; ++i)
                    if (filled(p + V2{float(i), float(-j)} * side)) return solid(hex(s.rim));
            return Col{0, 0, 0, 0};
        }
        if (kind == 2) {
            const float down = (m.y - BAR_TOP.y) / CELL, in = fract(down);
            const int tone = in < 0.14f ? 0 : in > 0.84f ? 2 : 1;
            return solid(hex(s.piece[size_t(tone)]));
        }
        const bool top = filled(p - V2{0, side}) == 0, left = filled(p - V2{side, 0}) == 0, foot = filled(p + V2{0, side}) == 0;
        // Rows change their colour in a chequered pattern.
        const float t = m.y / 5 * 3 + ((int(p.x / side) + int(p.y / side)) % 2 ? 0.25f : -0.25f);
        const int tone = std::clamp(int(t + 0.5f), 0, 3);
        return solid(hex(s.face[size_t(top || left ? std::max(tone - 1, 0) : foot ? std::min(tone + 1, 3) : tone)]) * (top ? 1.15f : 1));
    });
    return logo;
}

Image draw(const Style& s) {
    const auto frame = [&](V2 p) {  // all light fades out before the picture's edge
        return smooth(0, 130, std::min({p.x, float(w) - p.x, p.y, float(h) - p.y}));
    };
    std::vector<float> far(size_t(w) * size_t(h));  // distance from each pixel to the letters, worked out once
    for (int y = 0; y < h; ++y)
        for (int x = 0; x < w; ++x) far[size_t(y * w + x)] = letters(place({float(x) + 0.5f, float(y) + 0.5f}));
    const auto word = [&](V2 p) { return far[size_t(std::clamp(int(p.y), 0, h - 1) * w + std::clamp(int(p.x), 0, w - 1))]; };
    const bool drawn = s.cut == Cut::flat || s.cut == Cut::comic || s.cut == Cut::paper;
    Image logo(w, h);

    if (s.cut == Cut::paper) {  // paper letters throw a shadow on the ground below them
        logo.paint(logo.all(), [&](V2 at) { return solid(Col{0, 0, 0, 1}) * cover(std::min(word(at), piece(place(at))) * U); });
        logo = shadow(logo, 12, {0.003f, 0.003f, 0.008f, 0.85f});
        Image moved(w, h);
        moved.put(logo, {10, 16});
        logo = moved;
    }
    logo.paint(logo.all(), [&](V2 at) {  // a dark body, so that the word stands out on any backdrop, and the glow around it
        const V2 p = place(at);
        const float closed = polygon(p - V2{WORD[5].x, 0}, R_HOLE);  // the hole of the R gives off no light
        const float depth = s.cut == Cut::comic ? 34.f : 18.f;
        float d = std::min({word(at), word(at - V2{0, depth / 2}), word(at - V2{s.cut == Cut::comic ? depth : 0, depth}), piece(p), closed}) - 0.2f;
        if (s.cut == Cut::comic) d = std::min(d, piece(place(at - V2{depth, depth})) - 0.2f);
        if (s.cut == Cut::paper) d = std::min(word(at), piece(p)) - 0.14f;
        const Col rim = solid(hex(s.rim)) * cover(d * U);
        const Col neon = mix(hex(s.near_glow), hex(s.far_glow), smooth(1.5f, 17, std::fabs(p.x - BAR_TOP.x)));
        return light(neon, s.glow * (0.95f * halo(d, 0.028f) + 0.25f * halo(d, 0.28f) * frame(at)) * (1 - rim.a)) + rim;
    });
    logo.paint(logo.all(), [&](V2 at) {
        const V2 p = place(at);
        const float d = word(at);
        if (d > 0.02f) return Col{0, 0, 0, 0};
        const V2 slope = V2{word(at + V2{1.5f, 0}) - word(at - V2{1.5f, 0}), word(at + V2{0, 1.5f}) - word(at - V2{0, 1.5f})} * (U / 3);
        const Place here{p, -d, slope, std::max(std::fabs(p.x - BAR_TOP.x) - CELL / 2, 0.f), clamp01(slope.x * (p.x < BAR_TOP.x ? 1.f : -1.f))};
        return solid(finish(s, here, 1 / U)) * cover(d * U);
    });
    logo.paint(logo.all(), [&](V2 at) {  // the piece with its trail
        const V2 p = place(at) - BAR_TOP;
        const float across = std::fabs(p.x) / (CELL / 2);
        const float streaks = 0.55f + 0.45f * noise({p.x * 9, 3}, 4),
                    trail = p.y < 0 ? smooth(-1.75f, 0, p.y) * smooth(1.02f, 0.8f, across) * streaks : 0;
        const Col ink = hot(s, p.y / (4 * CELL));
        const Col c = drawn ? Col{0, 0, 0, 0}
                            : light(hot(s, 0.2f), 0.9f * trail * trail) + light(ink, 0.13f * frame(at) * s.glow * halo(piece(p + BAR_TOP), 0.3f));
        if (p.y < 0 || p.y > 4 * CELL) return c;
        const V2 q{p.x, (fract(p.y / CELL) - 0.5f) * CELL};
        const float in = -box(q, {CELL / 2 - 0.03f, CELL / 2 - 0.03f}, 0.1f), cut = 0.17f,
                    side = smooth(-0.01f, 0.01f, std::fabs(q.x) - std::fabs(q.y));
        const float flank = mix(q.y < 0 ? 1.7f : 0.3f, q.x < 0 ? 1.35f : 0.45f, side);
        Col body = ink * mix(flank, 1.f, smooth(cut - 0.01f, cut + 0.01f, in)) + light(hex(0xffffff), 0.22f * smooth(0.35f, -0.5f, q.x + q.y));
        if (drawn) {
            body = hex(s.piece[1]);
            if (s.cut == Cut::comic) body = mix(hex(s.piece[0]), hex(s.piece[2]), cover((q.x * 0.6f + q.y - 0.05f) * U));
            if (s.cut == Cut::paper)
                body =
                    body * (0.95f + 0.08f * noise(p * 9, 4)) + light(hex(0xffffff), 0.15f * smooth(0.05f, 0.01f, in) * (q.x + q.y < 0 ? 1.f : 0.f));
            if (s.rim == 0x0c1c48) body = body * mix(1.4f, 0.75f, clamp01(q.y / CELL + 0.5f));
        }
        return mix(c, solid(body), cover(-in * U));
    });
    return logo;
}

Image logo(const std::string& name) {
    for (const Style& s : STYLES)
        if (name == s.name) return (s.cut == Cut::pixel ? dots(s) : draw(s)).scaled(w / 2, h / 2);
    return Image();
}

// ---- Still pictures of moving themes. The list of themes cuts a square from their middle. ----

constexpr int WIDE = 960, HIGH = 540;

void put_scaled(Image& picture, const Image& what, V2 middle, float width, Col ink) {
    Image small = what.scaled(int(width), int(width * float(what.h) / float(what.w)));
    for (Col& c : small.px) c = {c.r * ink.r, c.g * ink.g, c.b * ink.b, c.a};
    picture.put(small, middle - V2{float(small.w) / 2, float(small.h) / 2});
}

Image intro() {  // raster bars swing through the stars behind the name
    Image picture(WIDE, HIGH, {0, 0, 0, 1});
    for (int i = 0; i < 120; ++i)
        picture.paint(around({chance(i, 1, 4) * WIDE, chance(i, 2, 4) * HIGH}, 1 + chance(i, 3, 4)), [&](V2) {
            return solid(Col{1, 1, 1, 1} * (0.15f + 0.5f * chance(i, 5, 4)));
        });
    const Col bars[] = {tint(0.72f, 0.41f, 0.38f), tint(0.85f, 0.52f, 0.24f), tint(0.749f, 0.808f, 0.447f), tint(0.58f, 0.88f, 0.54f),
                        tint(0.4f, 0.71f, 0.74f),  tint(0.47f, 0.41f, 0.77f), tint(0.545f, 0.247f, 0.588f)};
    for (int i = 0; i < 7; ++i) {
        const float y = 0.46f * HIGH + 0.34f * HIGH * sine(1.1f + float(i) * 2 * PI / 7);
        picture.paint({0, y - 17, WIDE, y + 17}, [&](V2 p) { return solid(bars[i]) * (0.20f + 0.75f * smooth(17, 2, std::fabs(p.y - y))); });
    }
    put_scaled(picture, logo("logo_cracktro"), {WIDE / 2, 150}, 490, {1, 1, 1, 1});
    return picture;
}

Image bouncing() {  // a chequered ball in a room of wire
    Image picture(WIDE, HIGH);
    picture.paint(picture.all(), [](V2 p) { return solid(mix(hex(0x1a1040), hex(0x4a3a8a), 0.5f + 0.5f * sine(p.y / HIGH * 5)) * 0.75f); });
    const float wall = 0.62f * HIGH;
    const Col wire = hex(0xa070e0) * 0.55f;
    const auto line = [&](V2 a, V2 b) {
        picture.paint({std::min(a.x, b.x) - 3, std::min(a.y, b.y) - 3, std::max(a.x, b.x) + 3, std::max(a.y, b.y) + 3},
                      [&](V2 p) { return solid(wire) * cover(stroke(p, a, b, 1.6f)); });
    };
    for (int i = 0; i <= 16; ++i) {
        const float x = WIDE * float(i) / 16;
        line({x, 0}, {x, wall}), line({x, wall}, {WIDE / 2 + (x - WIDE / 2) * 3, HIGH});
    }
    for (int j = 0; j <= 8; ++j) line({0, wall * float(j) / 8}, {WIDE, wall * float(j) / 8});
    for (int j = 1; j <= 6; ++j) line({0, mix(wall, HIGH, float(j * j) / 36)}, {WIDE, mix(wall, HIGH, float(j * j) / 36)});
    const V2 ball{490, 302};
    picture.paint({0, 400, WIDE, HIGH}, [&](V2 p) {
        return Col{0, 0, 0, 1} * (0.45f * cover((length(V2{(p.x - ball.x - 20) / 165, (p.y - 490) / 26}) - 1) * 26, 8));
    });
    picture.paint(around(ball, 160), [&](V2 p) {
        const V2 q = turn((p - ball) * (1 / 155.f), -0.28f);
        const float r = length(q), z = std::sqrt(std::max(1 - r * r, 0.f));
        const float longitude = angle({z, q.x}) / PI * 8 + 0.3f, latitude = angle({std::sqrt(std::max(1 - q.y * q.y, 0.f)), q.y}) / (PI / 2) * 4;
        const bool red = (int(whole(longitude)) + int(whole(latitude))) & 1;
        const V2 s = (p - ball) * (1 / 155.f);
        return solid((red ? hex(0xff2a2a) : hex(0xffffff)) * (0.25f + 0.75f * clamp01(dot(V3{s.x, s.y, z}, unit({-0.5f, -0.6f, 0.7f}))))) *
               cover((r - 1) * 155);
    });
    put_scaled(picture, logo("logo_amigo"), {WIDE / 2, 82}, 470, {1, 1, 1, 1});
    return picture;
}

Image terminal() {  // green lines of a release note roll up the screen
    Image picture(WIDE, HIGH, {0, 0, 0, 1});
    const Col green = hex(0x6aff84) * 0.85f;
    put_scaled(picture, logo("nfo_zelvarin"), {WIDE / 2, 112}, 490, green);
    for (int row = 0; row < 20; ++row)
        for (int column = 0; column < 62; ++column) {  // letters too small to read: dots in cells
            const bool border = row == 0 || row == 19 || row == 6 || row == 13, side = column == 0 || column == 61;
            const uint32_t word = hash(column / 2, row, 5);
            const bool letter = !border && !side && column > 3 && column < 14 + int(hash(row, 3, 6) % 44) && hash(column, row / 1, 7) % 6 != 0;
            const V2 at{WIDE / 2 + (float(column) - 30.5f) * 9, 232 + float(row) * 15};
            picture.paint({at.x - 4, at.y - 6, at.x + 5, at.y + 6}, [&](V2 p) {
                const V2 q{p.x - at.x, p.y - at.y};
                const int x = int(q.x + 4) / 2, y = int(q.y + 6) / 2;
                const bool on = border ? y == 3 : side ? x == 2 : letter && x < 4 && y > 0 && y < 6 && (hash(x + int(word % 97), y, 8) & 1);
                return on ? solid(green * 0.8f) : Col{0, 0, 0, 0};
            });
        }
    for (int y = 0; y < HIGH; ++y)
        for (int x = 0; x < WIDE; ++x) picture.at(x, y) = solid(picture.at(x, y) * (y % 3 ? 1 : 0.55f) + hex(0x0a3a14) * 0.06f);
    picture.bloom(0.35f, 24, 0.3f);
    return picture;
}

}  // namespace

int main(int, char** argv) {
    const std::string name = stem(argv[1]);
    save(name == "preview_cracktro" ? intro() : name == "preview_amigo" ? bouncing() : name == "preview_warez" ? terminal() : logo(name), argv[2]);
}
