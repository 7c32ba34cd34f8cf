// Stone: the court of a temple in fog. Carved blocks, a stair to a gate, and one shaft of light.
#include "columns.h"
#include "pieces.h"

namespace {

constexpr float HORIZON = 500;

float top(int x, int z) {
    const float out = std::fabs(float(x) + 0.5f);
    const int gx = x >> 1, gz = z >> 1;
    if (z > 30 && out < 13) {  // the stair, and the gate above it
        const float step = 0.42f * float(std::min(z - 30, 12));
        if (z < 43) return out < 6 ? step : step + 1.2f;
        if (z < 47) return out < 2 ? step : out < 9 ? step + 7.5f - 0.8f * whole(out / 3) : step + 2;
        return out < 2 ? step : 13;
    }
    if (out < 4.5f) return 0.07f * chance(gx, gz, 4);
    if ((int(out) == 6 || int(out) == 7) && z % 9 > 5 && z < 30) return 2.6f + (chance(x > 0, z / 9, 3) > 0.5f ? 1.7f : 0);  // posts, some broken
    if (out > 12) return 5.5f + 2.2f * chance(gx, gz, 6) + 0.6f * chance(x, z, 7);
    return 0.5f * whole(1.7f * chance(gx, gz, 5)) + 0.08f * chance(x, z, 8);
}

// Carvings of squares, one of four patterns for each cell.
float carving(V2 f, uint32_t id) {  // distance to the nearest groove
    const V2 q{f.x - 0.5f, f.y - 0.5f}, m{std::fabs(q.x), std::fabs(q.y)};
    switch (id % 5) {
        case 0:
            return std::min(std::fabs(box(q, {0.30f, 0.30f})) - 0.030f, box(q, {0.12f, 0.12f}));
        case 1:
            return std::min(std::fabs(box(q, {0.32f, 0.20f})) - 0.028f, m.x < 0.2f ? std::fabs(q.y) - 0.028f : 1.f);
        case 2:
            return std::min({std::fabs(box(q, {0.32f, 0.32f})) - 0.026f, box({m.x - 0.13f, m.y - 0.13f}, {0.075f, 0.075f})});
        default:
            return 1;
    }
}

}  // namespace

int main(int, char** argv) {
    Image picture(1920, 1080);
    const Columns court(top, 0.5f);
    const V3 eye{0.1f, -2.4f, 0.2f};
    const auto air_at = [](V2 p) {
        return mix(hex(0x3a8aa0) * 0.16f, hex(0xffc070) * 0.52f, fall(length(V2{(p.x - 1000) / 430, (p.y - 300) / 300}) * 1.3f));
    };
    const auto sun = [](V3 p) {  // how much sun reaches a point through the only opening, high on the left
        const V3 ray = unit({0.66f, 0.74f, 0.12f});
        const V3 from = p - ray * ((p.y + 16) / ray.y);
        return smooth(1.1f, -1.3f, box({from.x + 13.2f, from.z - 21}, {1.7f, 4.2f}, 0.6f));
    };
    paint_sharp(picture, [&](V2 p, uint32_t& id) {
        const Met met = court.cast(eye, ray(p, HORIZON));
        const V3 n = met.normal;
        id = met.side();
        const Col air = air_at(p);
        if (met.nothing()) return solid(air);
        const V2 face = met.face();
        const uint32_t stone = hash(int(whole(face.x)), int(whole(face.y)), met.id ? 5 : 6);
        const V2 f{fract(face.x), fract(face.y)};
        const float rough = cloud(face * 2.2f, 4, 8), e = 0.035f;
        // How far the rough surface leans toward the lamp.
        const float slope = cloud((face - V2{e, e}) * 2.2f, 4, 8) - rough;
        const float seam = std::min({f.x, 1 - f.x, f.y, 1 - f.y}), groove = carving(f, stone), lit_groove = carving(f + V2{0.028f, 0.028f}, stone);
        float lamp = met.lamp(0.42f, 0.28f, 0.09f, 0.20f);
        lamp *= 1 + 2.5f * slope;
        Col c = mix(hex(0x444c50), hex(0xb0a890), 0.45f + 0.6f * rough) * hex(0xc0ecff) *
                (lamp * (0.75f + 0.4f * float(stone & 255) / 255));  // cool light from the sky
        const float px = 0.010f + 0.0014f * met.far, fine = smooth(40, 18, met.far);
        c = c * mix(1, 0.35f, fine * cover(groove, px)) + hex(0xe0d8b0) * (0.25f * lamp * fine * cover(lit_groove, px) * (1 - cover(groove, px)));
        c = c * mix(0.3f, 1, smooth(0, 0.035f + 0.0015f * met.far, seam));
        c = mix(c, hex(0x3a7a3a) * (lamp * 1.1f),
                0.6f * smooth(0.02f, 0.5f, cloud(face * 0.8f, 4, 21)) * (n.y < 0 ? 1.f : smooth(1.6f, 0, -met.at.y)));  // moss
        if (n.y <= 0 && n.x <= 0) c = c + (c * hex(0xffd490) * 6 + hex(0xe8a040) * 0.12f) * sun(met.at);
        return solid(mix(c, air, met.haze(33)));
    });
    const Image shaft = beams(
        eye, HORIZON, [&](V3 d) { return court.cast(eye, d).far; }, sun, 48);
    picture.paint(picture.all(), [&](V2 p) {
        return light(hex(0xffc870), 0.013f * shaft.sample(p * 0.25f).r * (0.8f + 0.4f * cloud({p.x / 130 + p.y / 200, p.y / 90}, 4, 9)));
    });
    constexpr struct {
        int piece;
        V2 at;
        float side;
    } SINKING[]{{2, {715, 205}, 29}, {6, {1190, 190}, 16}};
    for (const auto& s : SINKING) {  // carved pieces that sink through the light
        const V2 at = s.at;
        const float side = s.side;
        for (const V2 c : PIECES[s.piece])
            picture.paint(around(at + c * side, side + 30), [&](V2 p) {
                const V2 q = p - at - c * side;
                const float d = box(q, {side / 2 - 0.5f, side / 2 - 0.5f}, 1.5f), in = -d, flank = q.x + q.y < 0 ? 1.25f : 0.35f,
                            rough = cloud(p * 0.12f, 3, 5);
                Col body =
                    mix(hex(0x8a8468), hex(0xe8d8a8), 0.5f + 0.5f * rough) * (0.72f * mix(flank, 0.75f, smooth(side * 0.10f, side * 0.15f, in)));
                body = body * mix(1, 0.4f, cover((std::fabs(box(q, {side * 0.22f, side * 0.22f})) - side * 0.035f), 1.2f));
                return solid(body) * cover(d);
            });
    }
    picture.bloom(0.4f, 80, 0.5f);
    develop(picture, {.exposure = 0.95f, .vignette = 0.5f});
    save(picture, argv[2]);
}
