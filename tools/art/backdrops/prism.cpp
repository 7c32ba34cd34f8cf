// Prism: a white beam meets a block of glass and leaves it as all colours, from the upper left to the lower right.
#include "pieces.h"

namespace {

constexpr float SIDE = 150;
const V2 BLOCK{800, 470};

Col spectrum(float t) {  // 0 red to 1 violet
    return ramp({{0.02f, {1.0f, 0.02f, 0.03f}},
                 {0.17f, {1.0f, 0.22f, 0.01f}},
                 {0.32f, {0.95f, 0.66f, 0.02f}},
                 {0.48f, {0.08f, 0.72f, 0.07f}},
                 {0.64f, {0.01f, 0.55f, 0.75f}},
                 {0.80f, {0.06f, 0.14f, 1.15f}},
                 {0.97f, {0.50f, 0.04f, 1.0f}}},
                t);
}

// Corners of the block as seen from above at an angle; faces: top, left, right.
const V2 TOP = BLOCK - V2{0, SIDE}, MID = BLOCK, LOW = BLOCK + V2{0, SIDE}, UL = BLOCK + V2{-SIDE * 0.866f, -SIDE / 2},
         UR = BLOCK + V2{SIDE * 0.866f, -SIDE / 2}, LL = BLOCK + V2{-SIDE * 0.866f, SIDE / 2}, LR = BLOCK + V2{SIDE * 0.866f, SIDE / 2};
const V2 IN = BLOCK + V2{-SIDE * 0.52f, -SIDE * 0.16f}, OUT = BLOCK + V2{SIDE * 0.56f, SIDE * 0.10f};

Col rays(V2 p) {
    Col c{0, 0, 0, 0};
    const V2 from{-60, 132}, way = (IN - from) * (1 / length(IN - from)), q = p - from;
    const float along = dot(q, way), across = std::fabs(q.x * way.y - q.y * way.x);
    if (along < length(IN - from)) c = c + hex(0xf4f4ff) * (1.25f * cover(across - 6, 3) + 0.28f * halo(across - 6, 13) + 0.06f * halo(across, 90));
    const V2 inside = OUT - IN;  // the beam widens already inside the glass
    const float t = dot(p - IN, inside) / dot(inside, inside);
    if (t > 0 && t < 1) {
        const float off = ((p.x - IN.x) * inside.y - (p.y - IN.y) * inside.x) / length(inside), wide = mix(6, 3.5f, t);
        c = c + mix(hex(0xf4f4ff), spectrum(clamp01(0.5f - off / wide / 2)), t) * (0.9f * cover(std::fabs(off) - wide, 4));
    }
    const V2 o = p - OUT;  // the fan of colours behind the block
    const float r = length(o), a = angle(o), first = 0.12f, last = 0.60f, hue = (a - first) / (last - first);
    if (o.x > 0 && hue > -0.25f && hue < 1.25f) {
        const float edge = smooth(-0.06f, 0.05f, hue) * smooth(1.06f, 0.95f, hue), fade = fall(r / 950);
        const float dust = 0.8f + 0.35f * cloud({a * 26, r / 260}, 4, 5);
        c = c + spectrum(clamp01(hue)) * (0.68f * edge * fade * dust);
    }
    return c;
}

Col glass(V2 p) {  // the block's faces and edges, and the bent view of what lies behind it
    const float top = polygon(p, {TOP, UR, MID, UL}), left = polygon(p, {UL, MID, LOW, LL}), all = polygon(p, {TOP, UR, LR, LOW, LL, UL});
    if (all > 3) return {0, 0, 0, 0};
    const float down = (p.y - BLOCK.y) / SIDE;
    Col c = top < 0    ? hex(0xdfe4ff) * (0.17f + 0.10f * (p.x < BLOCK.x ? 1.f : 0.f) * smooth(-1, 0, down))
            : left < 0 ? hex(0xa8b0ff) * (0.10f + 0.06f * smooth(1, -0.4f, down))
                       : hex(0xff9ae0) * (0.07f + 0.09f * smooth(-0.4f, 1, down));
    const auto edge = [&](V2 a, V2 b, float strength) {
        const float d = stroke(p, a, b, 2.4f);
        c = c + light(hex(0xffffff), strength * (0.9f * cover(d, 1.5f) + 0.16f * halo(d, 7)));
    };
    for (const auto& [a, b] : {std::pair{TOP, UR}, {UR, LR}, {LR, LOW}, {LOW, LL}, {LL, UL}, {UL, TOP}}) edge(a, b, 0.75f);
    for (const V2 b : {UL, UR, LOW}) edge(MID, b, 0.9f);
    for (const V2 b : {TOP, LL, LR}) edge(MID + V2{0, 3}, b, 0.10f);  // the hidden edges at the back
    const float streak = std::fabs((p.x - UL.x) * 0.6f + (p.y - UL.y) - 62);
    if (left < -6) c = c + light(hex(0xffffff), 0.20f * cover(streak - 9, 3) + 0.10f * cover(std::fabs(streak - 22) - 3, 3));
    return solid(c) * cover(all, 2) * 0.55f + light(c, 0.6f * cover(all, 2));
}

}  // namespace

int main(int, char** argv) {
    Image picture(1920, 1080);
    const float floor = 800;
    picture.paint(picture.all(), [&](V2 p) {
        const float facet = cell({p.x / 520 + p.y / 900, p.y / 520}, 5).middle;  // large planes of dark glass behind
        const Cell plane = cell({p.x / 520 + p.y / 900, p.y / 520}, 5);
        Col c = hex(0x08080f) + mix(hex(0x2a2a4a), hex(0x4a2a5a), float(plane.id & 255) / 255) * (0.16f + 0.20f * (1 - facet)) +
                hex(0x9a9ae0) * (0.05f * halo(plane.edge, 0.006f));
        c = c * mix(1, 0.6f, smooth(300, 900, p.y)) + hex(0x8a8aff) * (0.06f * fall(length(p - BLOCK) / 330));
        return solid(c + rays(p));
    });
    for (int i = 0; i < 7; ++i) {  // pieces in the colours of the fan, each within its own band
        const float hue = (float(i) + 0.5f) / 7, a = mix(0.12f, 0.60f, hue), r = 560 + 90 * float(i * 5 % 7) * 0.9f;
        drop_piece(picture,
                   {i, OUT + V2{cosine(a), sine(a)} * r, 17 + 3 * float(i % 3), mix(spectrum(hue), hex(0xffffff), 0.16f) * 0.85f, a, 0, 1.3f});
    }
    picture.paint(around(BLOCK, SIDE + 10), glass);
    Image mirror = picture.scaled(480, 270);
    mirror.blur(2.2f);
    picture.paint({0, floor, 1920, 1080}, [&](V2 p) {  // a polished table
        const float down = p.y - floor;
        return solid(mirror.sample(V2{p.x + 6 * noise({p.x / 40, down / 6}, 3), std::max(floor - down * 1.15f, 4.f)} * 0.25f) *
                         (0.42f * fall(down / 420)) +
                     hex(0x0a0a14) + picture.at(int(p.x), int(p.y)) * 0.55f + hex(0x9a9aff) * (0.10f * fall(down / 2.5f)));
    });
    Random random{6};
    for (int i = 0; i < 420; ++i) {  // dust that shines in the beam
        const V2 at{random(0, 1920), random(0, floor)};
        const Col seen = rays(at);
        const float size = random(0.6f, 1.6f);
        if (bright(seen) > 0.03f)
            picture.paint(around(at, 6), [&](V2 p) { return light(mix(seen, hex(0xffffff), 0.3f), 0.8f * halo(length(p - at), size)); });
    }
    picture.bloom(0.55f, 80, 0.55f);
    develop(picture, {.exposure = 0.9f, .vignette = 0.45f});
    save(picture, argv[2]);
}
