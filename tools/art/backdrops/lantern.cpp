// Lantern: square paper lights drift down a river and rise into the night, joined in fours like pieces.
#include "nature.h"

namespace {

constexpr float SHORE = 500;

// A paper lantern seen from a little above: two lit sides with dark edges, and the light inside, visible over the rim.
// `corner`: where the front edge stands between both sides, -1 to 1.
void lantern(Image& picture, V2 at, float side, float heat, float corner) {
    const float half = side / 2, reach = side * 2 + 6;
    picture.paint(around(at, reach), [&](V2 p) {
        const V2 q = turn((p - at) * (1 / half), 0.14f * corner);
        const float to_end = std::min(std::fabs(q.x - corner) / (q.x < corner ? 1 + corner : 1 - corner), 1.f);
        const float to_back = std::min(std::fabs(q.x + corner) / (q.x < -corner ? 1 - corner : 1 + corner), 1.f);
        const float rim = -0.66f - 0.2f * to_end, foot = 0.98f - 0.18f * to_end, back = -1.04f + 0.18f * to_back;
        const float d = std::max({std::fabs(q.x) - 0.94f, q.y - foot, back - q.y}) * half;
        Col glow =
            light(hex(0xff7a24), heat * (halo(d, side * 0.22f) * 0.16f + halo(d, side * 0.7f) * 0.05f) * smooth(reach, reach * 0.4f, length(p - at)));
        if (d > 1) return glow;
        const float flame = length(V2{q.x * 0.8f, q.y - 0.42f}), inside = cover((q.y - rim) * half);
        const Col paper =
            ramp({{0, hex(0xffd07a) * 1.25f}, {0.5f, hex(0xff9a38) * 0.8f}, {1.25f, hex(0xc2401a) * 0.42f}}, flame) * (q.x < corner ? 1.f : 0.66f);
        const float lath = std::min({std::fabs(q.x - corner) + inside, 0.94f - std::fabs(q.x), std::fabs(q.y - rim), foot - q.y, q.y - back}) * half;
        const Col hollow = mix(hex(0xd86a28) * 0.5f, hex(0xffd890) * 1.2f, smooth(back, rim, q.y));
        const float fold = 1 + 0.16f * noise({q.x * 7, q.y * 1.3f + side}, 33);
        const Col body =
            mix(paper * fold, hollow, inside) * mix(1, mix(0.22f, 1, smooth(side * 0.012f, side * 0.03f + 0.8f, lath)), clamp01(side / 12 - 0.4f));
        return mix(glow, solid(body * heat), cover(d));
    });
}

}  // namespace

int main(int, char** argv) {
    Image picture(1920, 1080);
    std::array<std::array<float, 1920>, 4> ridges;  // hills: the far ones stand in the middle, the near ones at the sides
    for (int i = 0; i < 4; ++i)
        for (int x = 0; x < 1920; ++x) {
            const float near = float(i) / 3, out = std::fabs(float(x) - 960) / 960, at = float(x) / (230 - 40 * near) + 9 * float(i);
            ridges[size_t(i)][size_t(x)] = SHORE - mix(105, 14, near) - mix(30, 330, near) * out * out -
                                           mix(46, 60, near) * cloud({at, 1}, 4, 30 + uint32_t(i)) - near * 5 * noise({float(x) / 7, 2}, 50);
        }
    picture.paint({0, 0, 1920, SHORE}, [&](V2 p) {
        const float up = (SHORE - p.y) / SHORE, out = std::fabs(p.x - 960) / 960;
        Col c = ramp({{0, hex(0xc87a5a) * 0.55f}, {0.16f, hex(0x7a5a7a) * 0.5f}, {0.42f, hex(0x2c4a7a) * 0.5f}, {1, hex(0x0c1a3c) * 0.8f}},
                     up + 0.08f * out);
        c = c + hex(0x8a7a9a) * (0.16f * smooth(0.0f, 0.6f, cloud({p.x / 420, p.y / 60}, 4, 3)) * smooth(0.95f, 0.3f, up));
        if (const Star star = star_near(p, 24); star.size > 0.8f)
            c = c + hex(0xd8e0ff) * (smooth(0.35f, 0.9f, up) * (star.size - 0.8f) * 3 * star.shine);
        for (int i = 0; i < 4; ++i) {
            const float near = float(i) / 3, ridge = ridges[size_t(i)][size_t(p.x)];
            const Col mist = mix(hex(0x8a6a72) * 0.5f, hex(0x33405f) * 0.5f, near);
            c = mix(c, mix(mix(hex(0x3c466e) * 0.5f, hex(0x070d1a), near), mist, mix(0.75f, 0.5f, near) * smooth(ridge - 10, SHORE + 10, p.y)),
                    cover(ridge - p.y));
        }
        return solid(c);
    });

    Random random{4};
    static const V2 PIECES[][4] = {{{0, 0}, {1, 0}, {0, 1}, {1, 1}},
                                   {{0, 0}, {1, 0}, {2, 0}, {3, 0}},
                                   {{1, 0}, {0, 1}, {1, 1}, {2, 1}},
                                   {{0, 0}, {1, 0}, {1, 1}, {2, 1}},
                                   {{0, 0}, {0, 1}, {1, 1}, {2, 1}}};
    for (int i = 0; i < 54; ++i) {  // rising lanterns: many small ones far away, a few larger ones toward the sides
        const float near = power(float(i) / 54, 5), side = mix(3.2f, 22, near), out = random(-1, 1);
        const V2 at{960 + (out + std::copysign(0.35f * near, out)) * 880, mix(mix(SHORE - 50, 60, std::sqrt(random())), random(70, 330), near)};
        const float turned = random(-0.4f, 0.4f), heat = mix(0.5f, 0.95f, near) * random(0.75f, 1);
        for (const V2 c : PIECES[int(random(0, 4.99f))]) lantern(picture, at + c * (side * 1.04f), side, heat, turned);
    }
    for (int i = 0; i < 110; ++i) {  // villages along the shore
        const float village = 960 + (i % 5 < 3 ? -1.f : 1.f) * (300 + 110 * float(i % 5));
        const V2 at{village + 60 * (random() + random() + random() - 1.5f), SHORE - 2 - 22 * random() * random()};
        picture.paint(around(at, 12), [&](V2 p) {
            return light(hex(0xffa850), 0.6f * cover(box(p - at, {1.1f, 1.4f})) + 0.08f * halo(length(p - at), 3));
        });
    }
    Image far = picture.scaled(960, 540);
    far.blur(1.2f);
    // The river mirrors the sky, broken by ripples that grow toward the front.
    picture.paint({0, SHORE, 1920, 1080}, [&](V2 p) {
        const float down = p.y - SHORE, near = down / (1080 - SHORE);
        const float wave =
            noise({p.x / (24 + 190 * near), down / (1.5f + 15 * near)}, 8) + 0.5f * noise({p.x / (9 + 70 * near), down / (1 + 6 * near)}, 18);
        const Col seen = far.sample(V2{p.x + wave * (2 + 9 * near), std::max(SHORE - down * 0.86f - 2 + wave * (3 + 30 * near), 2.f)} * 0.5f);
        return solid(seen * mix(0.8f, 0.4f, near) + hex(0x10243c) * (0.3f + 0.16f * wave));
    });
    for (int i = 0; i < 44; ++i) {  // drifting lanterns: they come from the far bend, and leave the middle free
        const float near = power((float(i) + 0.5f) / 44, 3.4f), y = SHORE + 10 + 560 * near, side = 4 + 170 * near;
        const float out = i % 2 ? random(0.1f, 1) : -random(0.1f, 1);
        const V2 at{960 + out * mix(460, 420, near) + std::copysign(560 * std::sqrt(near), out) + 90 * random(-1, 1) * std::sqrt(near),
                    y + random(-14, 14) * std::sqrt(near)};
        const float heat = random(0.7f, 1);
        picture.paint({at.x - side * 1.5f, at.y, at.x + side * 1.5f, at.y + side * 5}, [&](V2 p) {  // its light on the water
            const float down = (p.y - at.y) / side, wave = noise({p.x / side * 0.8f, p.y / (1.5f + side * 0.09f)}, 60);
            const float across = std::fabs(p.x - at.x + wave * side * (0.1f + 0.12f * down)) / side;
            return light(hex(0xff8a30), heat * 0.62f * smooth(0.62f, 0.2f, across) * fall(down * 0.8f) * smooth(5, 3, down) *
                                            smooth(0.3f, 0.6f, down) * (0.6f + 0.6f * wave));
        });
        const float corner = random(-0.5f, 0.5f), blur = 9 * smooth(0.3f, 1, near);
        if (blur < 0.5f) {
            lantern(picture, at, side, heat, corner);
        } else {  // lanterns very close to the eye are out of focus
            const int half = int(side * 2.2f);
            Image card(2 * half, 2 * half);
            lantern(card, {float(half), float(half)}, side, heat, corner);
            card.blur(blur);
            picture.put(card, at - V2{float(half), float(half)});
        }
    }
    picture.bloom(0.5f, 70, 0.5f);
    develop(picture, {.exposure = 1, .vignette = 0.45f});
    save(picture, argv[2]);
}
