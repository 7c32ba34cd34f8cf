// Aurelin: a golden hall. Light falls from high windows between two rows of pillars; the floor mirrors the door at its end.
#include "hall.h"
#include "pieces.h"

namespace {

constexpr float CEILING = 11, HORIZON = 560;
constexpr int BAY = 8;  // from pillar to pillar

bool pillar(int x, int z) { return (x == -6 || x == -5 || x == 4 || x == 5) && (z % BAY == 5 || z % BAY == 6); }
float ground(int x, int z) {
    if (x < -12 || x > 11) return 20;
    if (z > 74) return x < -2 || x > 1 ? 20.f : 0.f;        // the door
    if (z > 66) return 0.28f * float(std::min(z - 66, 4));  // the steps before the door
    if (pillar(x, z)) return 20;
    for (int i = -1; i <= 1; ++i)
        for (int j = -1; j <= 1; ++j)
            if (pillar(x + i, z + j)) return 0.45f;  // the feet of the pillars
    return 0;
}
float coffers(int x, int z) {  // the ceiling's beams: how far they hang down
    if (pillar(x, z)) return 0;
    for (int i = -1; i <= 1; ++i)
        for (int j = -1; j <= 1; ++j)
            if (pillar(x + i, z + j)) return 0.9f;  // the pillars' capitals
    return z % BAY == 5 || z % BAY == 6 ? 0.7f : (x % 3 == 0 || z % BAY == 1) ? 0.35f : 0.f;
}

float window(V3 p) {  // how much sun reaches a point through the windows in the left wall
    const V3 sun = unit({0.78f, 0.60f, -0.18f});
    const V3 from = p - sun * ((p.x + 12) / sun.x);
    const float z = fract((from.z - 1.5f) / BAY) * BAY, high = from.y + 8.2f;
    return smooth(0.25f, -0.25f, box({z - 4, high}, {1.15f, 1.7f}, 0.3f));
}

}  // namespace

int main(int, char** argv) {
    Image picture(1920, 1080);
    const Hall hall(ground, coffers, CEILING);
    const V3 eye{0, -2.1f, 0.2f};
    const Col air = hex(0xd0602c) * 0.20f;
    const auto seen = [&](V3 from, V3 d, uint32_t& id) {
        const Met met = hall.cast(from, d);
        const V3 n = met.normal;
        id = met.side();
        if (met.nothing() || met.at.z > 75.5f) return hex(0xffe0a0) * 1.7f;  // daylight behind the door
        const float lamp = n.y < 0 ? 0.50f : n.y > 0 ? 0.16f : n.x < 0 ? 0.42f : n.x > 0 ? 0.10f : 0.17f;
        const V2 face = n.y != 0 ? V2{met.at.x, met.at.z} : V2{met.at.x + met.at.z, met.at.y};
        const float rough = cloud(face * 1.6f, 3, 8), panel = grid_line(face);
        const Col shade = hex(0x6a2a8a) * (0.085f * smooth(0.40f, 0.10f, lamp));  // places without sun are plum-coloured
        Col c = shade + mix(hex(0x8a3410), hex(0xffb824), 0.45f + 0.5f * rough) * (0.62f * lamp * (0.75f + met.tone(0.35f)));
        c = c * mix(0.45f, 1, smooth(0.012f, 0.03f + 0.0012f * met.far, panel)) +
            hex(0xfff0b0) * (0.22f * lamp * smooth(0.10f, 0.05f, panel) * smooth(0.02f, 0.05f, panel));
        if (n.y <= 0 && n.x <= 0) c = c + hex(0xffb84a) * (0.80f * window(met.at) * (n.y < 0 ? 1.f : 0.8f));
        const V3 mirror = d - n * (2 * dot(d, n));  // the golden floor mirrors the light at the end of the hall
        c = c + hex(0xffc04a) * (0.30f * power(clamp01(mirror.z), 6) * (n.y == 0 ? 1 : 0.3f));
        return mix(c, air, met.haze(62, 1.6f));
    };
    const Image mirror = floor_mirror(hall, eye, HORIZON, 0.9f, seen);
    paint_sharp(picture, [&](V2 p, uint32_t& id) {
        const V3 d = ray(p, HORIZON);
        const Col c = seen(eye, d, id);
        if (const Met met = hall.floor.cast(eye, d); d.y <= 0 || met.id != 0 || met.far > 75) return solid(c);
        return solid(c * 0.62f + mirror.sample(p * 0.25f) * mix(0.22f, 0.75f, power(1 - d.y, 3)));
    });
    const Image light_air = beams(
        eye, HORIZON, [&](V3 d) { return hall.cast(eye, d).far; }, [](V3 p) { return p.x > -12 ? window(p) : 0; }, 70);
    picture.paint(picture.all(), [&](V2 p) { return light(hex(0xffb04a), 0.017f * light_air.sample(p * 0.25f).r); });

    const Col gold = hex(0xffc23a);
    for (const Falling& f : {Falling{2, {560, 215}, 25, gold}, Falling{4, {1310, 300}, 17, gold}, Falling{3, {1090, 170}, 11, gold}})
        drop_piece(picture, f);
    picture.bloom(0.5f, 80, 0.7f);
    develop(picture, {.exposure = 0.82f, .vignette = 0.6f});
    save(picture, argv[2]);
}
