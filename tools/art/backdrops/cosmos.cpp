// Cosmos: a planet of cells with a ring of blocks, low at the right, before a nebula.
#include "pieces.h"

namespace {

const V2 PLANET{1390, 800};
constexpr float RADIUS = 350, TILT = -0.32f;

Col space(V2 p) {
    const V2 q{p.x / 620, p.y / 620};
    const V2 drift{cloud(q + V2{3, 1}, 4, 11), cloud(q + V2{7, 5}, 4, 12)};
    const float mass = cloud(q * 1.3f + drift * 1.5f, 6, 13), dust = cloud(q * 2.1f + drift * 2.2f + V2{9, 2}, 6, 15);
    const float band = fall(power(std::fabs((p.y - 400) * 0.9f + (p.x - 760) * 0.50f) / 330, 2));  // runs from the lower left to the upper right
    const float gas = smooth(-0.25f, 0.65f, mass) * (0.25f + band);
    Col c = hex(0x05060f) + hex(0x1a1450) * (0.22f + 0.25f * band) + hex(0x5a4ae0) * (0.42f * gas) +
            hex(0xe83a8a) * (0.22f * gas * smooth(0.0f, 0.6f, mass)) +
            hex(0xff9a6a) * (1.1f * band * power(clamp01(0.42f + dust), 2.5f) * smooth(-0.15f, 0.45f, mass));
    c = c * (1 - 0.60f * band * smooth(0.15f, 0.55f, dust - 0.4f * mass));  // dark lanes
    return c;
}

void stars(Image& picture) {
    Random random{21};
    for (int i = 0; i < 2600; ++i) {
        const V2 at{random(0, 1920), random(0, 1080)};
        const float size = power(random(), 14), warm = random();
        const Col ink = warm < 0.2f ? hex(0xffc8a0) : warm < 0.5f ? hex(0xa8c0ff) : hex(0xffffff);
        picture.paint(around(at, 5 + 60 * size), [&](V2 p) {
            const V2 q = p - at;
            const float rays = size > 0.45f ? twinkle(q, 1.6f, 7 * size) : 0;
            return light(ink, (0.16f + 1.2f * size) * halo(length(q), 0.7f + size) + 0.8f * size * rays);
        });
    }
}

Col ground(float longitude, float latitude) {  // seas, land and ice in square fields, smaller ones within larger
    float height = 0;
    uint32_t id = 0;
    for (int level = 0; level < 3; ++level) {
        const float n = 7 * float(1 << level);
        const int a = int(whole(longitude * n)), b = int(whole(latitude * n));
        height += chance(a, b, 3 + uint32_t(level)) / float(1 << level);
        id = hash(a, b, 9);
    }
    height = height / 1.75f + 0.25f * noise({longitude * 3, latitude * 3}, 6);
    const Col land = height > 0.62f ? mix(hex(0xffb07a), hex(0xff7a5a), float(id & 255) / 255) : height > 0.45f ? hex(0xa84a9a) : hex(0x3a3ab8);
    return mix(land, hex(0x6a5ab0), 0.42f) * (0.58f + 0.30f * float(id >> 8 & 255) / 255);
}

// Blocks that circle the planet; seen from a little above, so the ring is a flat ellipse.
Col ring(V2 p, bool front) {
    const V2 q = turn(p - PLANET, -TILT);
    if ((q.y > 0) != front) return {0, 0, 0, 0};
    const V2 flat{q.x, q.y * 4.6f};
    const float r = length(flat) / RADIUS, lane = (r - 1.34f) / 0.052f;
    if (lane < 0 || lane > 15) return {0, 0, 0, 0};
    const int number = int(lane);
    if (number == 6 || number == 12 || chance(number, 5, 4) < 0.12f) return {0, 0, 0, 0};
    const float blocks = 150 + 12 * float(number), a = (angle(flat) / (2 * PI) + 0.5f) * blocks;
    const float strength = (0.35f + 0.65f * chance(int(a), number, 8)) * (0.4f + 0.6f * chance(number, 2, 9));
    const float gap = grid_line({a, lane});
    const V2 toward{-0.78f, -0.62f};
    const V2 off = p - PLANET;  // the planet's shadow lies on the far side from the lamp
    const float across = std::fabs(off.x * toward.y - off.y * toward.x), behind = -(off.x * toward.x + off.y * toward.y);
    const float shade = behind > 0 ? smooth(RADIUS * 0.92f, RADIUS * 1.02f, across) : 1;
    const Col ink = mix(hex(0xffc8a0), hex(0x9a8aff), smooth(1.3f, 2.0f, r));
    return solid(ink * (0.75f * strength * mix(0.06f, 1, shade))) * (smooth(0.02f, 0.16f, gap) * mix(0.9f, 0.55f, smooth(0, 15, lane)));
}

}  // namespace

int main(int, char** argv) {
    Image picture(1920, 1080);
    picture.paint(picture.all(), [](V2 p) { return solid(space(p)); });
    stars(picture);
    picture.paint(picture.all(), [](V2 p) { return ring(p, false); });
    picture.paint(around(PLANET, RADIUS * 1.6f), [](V2 p) {
        const V2 q = (p - PLANET) * (1 / RADIUS);
        const float r = length(q), d = (r - 1) * RADIUS;
        const V3 n = unit({q.x, q.y, std::sqrt(std::max(1 - r * r, 0.f))});
        const float lamp = dot(n, unit({-0.62f, -0.5f, 0.42f}));
        const Col air = light(hex(0x8a7aff), 0.55f * halo(d, 16) * smooth(-0.5f, 0.7f, -q.x - q.y) * (1 - cover(d)));
        if (d > 1) return air;
        const V2 t = turn({n.x, n.y}, -TILT);
        const float latitude = t.y, longitude = angle({n.z, t.x}) / PI * 1.6f + 0.4f;
        const float step = 28, seam = grid_line(V2{longitude, latitude} * step);
        Col c = ground(longitude, latitude) * (1.05f * smooth(-0.12f, 0.9f, lamp)) * mix(0.62f, 1, smooth(0.02f, 0.12f, seam));
        const float city = chance(int(whole(longitude * step * 2)), int(whole(latitude * step * 2)), 44);  // lights on the night side
        if (city > 0.93f) c = c + hex(0xffc070) * (0.5f * smooth(0.05f, -0.2f, lamp) * smooth(-1.0f, -0.3f, lamp));
        c = c + hex(0xa89aff) * (0.75f * power(r, 9) * smooth(-0.2f, 0.8f, lamp));
        return mix(air, solid(c), cover(d));
    });
    picture.paint(picture.all(), [](V2 p) { return ring(p, true); });
    const V2 moon{585, 250};
    picture.paint(around(moon, 60), [&](V2 p) {
        const V2 q = (p - moon) * (1 / 30.f);
        const float r = length(q);
        const V3 n = unit({q.x, q.y, std::sqrt(std::max(1 - r * r, 0.f))});
        return solid(hex(0xd8c8ff) * (0.62f * smooth(-0.1f, 1, dot(n, unit({-0.62f, -0.5f, 0.42f}))) *
                                      (0.8f + 0.3f * chance(int(q.x * 4 + 9), int(q.y * 4 + 9), 3)))) *
               cover((r - 1) * 30);
    });
    for (const Falling& f : {Falling{2, {850, 190}, 21, hex(0xff9a6a), 0.5f, 3.4f}, Falling{4, {330, 470}, 15, hex(0x7a6aff), 0.5f, 3.4f},
                             Falling{3, {1180, 110}, 11, hex(0xff5aa8), 0.5f, 3.4f}, Falling{0, {640, 690}, 10, hex(0x8ac0ff), 0.5f, 3.4f}})
        drop_piece(picture, f);
    picture.bloom(0.5f, 70, 0.6f);
    develop(picture, {.exposure = 1, .vignette = 0.4f});
    save(picture, argv[2]);
}
