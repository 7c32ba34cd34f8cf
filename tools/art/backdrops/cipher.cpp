// Cipher: a canyon of machines. Signs run down their faces and on along the ground.
#include "columns.h"
#include "pieces.h"

namespace {

constexpr float HORIZON = 500;

float top(int x, int z) {  // racks in rows of two by three, a street between them
    const float out = std::fabs(float(x) + 0.5f);
    if (out < 3) return 0;
    const int gx = x >> 1, gz = int(whole(float(z) / 3));
    if (out < 4) return 0.35f;
    return std::min((out - 3) * 1.5f, 7.f) * (0.5f + 0.9f * chance(gx, gz, 6)) + 2.2f * float(chance(gx, gz, 7) > 0.7f) +
           0.18f * float(chance(x, z, 8) > 0.5f) + (out > 11 ? 7.f : 0.f);
}

// A sign of 3 by 5 dots, mirrored as old scripts are; 1 where it is lit.
float sign(V2 p, uint32_t id) {
    const int x = int(p.x * 4), y = int(p.y * 6);
    if (x > 2 || y > 4) return 0;
    const uint32_t dots = hash(int(id), 3, 12);
    return dots >> (x + y * 3) & 1 ? cover(std::max(std::fabs(fract(p.x * 4) - 0.5f), std::fabs(fract(p.y * 6) - 0.5f)) - 0.42f, 0.12f) : 0;
}

// Columns of signs: each has a bright head and fades upward.
Col code(V2 p, uint32_t seed, float far) {
    const float wide = 0.25f, high = 0.34f;
    const int column = int(whole(p.x / wide)), row = int(whole(p.y / high));
    const uint32_t h = hash(column, 1, seed);
    const float length_of = 9 + float(h & 15), head = float(h >> 8 & 31), behind = fract((head - float(row)) / (length_of + 8)) * (length_of + 8);
    if ((h >> 16 & 3) == 0 || behind > length_of) return {0, 0, 0, 0};
    const float strength = (1 - behind / length_of) * (behind < 1 ? 2.2f : 0.85f);
    const float lit = far > 26 ? 0.28f : mix(sign({fract(p.x / wide), fract(p.y / high)}, hash(column, row, seed)), 0.28f, smooth(12, 26, far));
    return mix(hex(0x00d070), hex(0xd0ffe8), behind < 1 ? 0.8f : 0.f) * (lit * strength);
}

}  // namespace

int main(int, char** argv) {
    Image picture(1920, 1080);
    const Columns racks(top, 0.48f);
    const V3 eye{0, -2.3f, 0.2f};
    const auto air_at = [](V2 p) {
        return hex(0x021a12) * 0.35f + hex(0x0a9a60) * (0.32f * fall(length(V2{(p.x - 960) / 330, (p.y - HORIZON + 40) / 260}) * 1.3f));
    };
    const auto seen = [&](V3 from, V3 d, V2 p, uint32_t& id) {
        const Met met = racks.cast(from, d);
        const V3 n = met.normal;
        id = met.side();
        const Col air = air_at(p);
        if (met.nothing()) return air;
        const V2 face = met.face();
        const float lamp = met.lamp(0.30f, 0.16f, 0.07f, 0.08f);
        Col c = hex(0x1a4a3c) * (lamp * (0.7f + met.tone(0.5f)));
        const float vent = fract(face.y * 9),
                    grille = std::fabs(fract(face.x) - 0.5f) < 0.36f && hash(int(whole(face.x)), int(whole(face.y)), met.id) % 4 == 0
                                 ? smooth(0.35f, 0.5f, std::fabs(vent - 0.5f) + 0.1f)
                                 : 0;
        c = c * (1 - 0.55f * grille);
        if (met.id) c = c + hex(0x3affa0) * (0.35f * lamp * met.edge(0.010f));
        if (n.y == 0 && met.id) {
            c = c + code(face, met.id, met.far) * 0.85f;
            const V2 lamp_at{fract(face.x * 2) - 0.5f, fract(face.y * 1.5f) - 0.5f};  // small lamps
            const float on = chance(int(whole(face.x * 2)), int(whole(face.y * 1.5f)), met.id);
            if (on > 0.93f) c = c + (on > 0.985f ? hex(0xffd080) : hex(0x5affc0)) * (1.2f * smooth(0.05f, 0.03f, length(lamp_at)));
        }
        if (met.id == 0) {  // conductors in the ground
            const V2 q{met.at.x * 1.5f, met.at.z * 0.75f};
            const int lane = int(whole(q.x)), part = int(whole(q.y));
            const bool bend = chance(lane, part, 31) > 0.72f;
            const V2 f{fract(q.x) - 0.5f, fract(q.y) - 0.5f};
            const float wire = std::min(std::fabs(f.x) / 1.5f, bend ? std::fabs(f.y) / 0.75f : 9.f), width = 0.014f + 0.0009f * met.far;
            const float pulse = 0.25f + 1.6f * power(fract(q.y * 0.11f + chance(lane, 1, 32)), 9);
            c = c + hex(0x00e080) * (pulse * cover(wire - width, width) * 0.6f);
        }
        return mix(c, air, met.haze(34));
    };
    paint_sharp(picture, [&](V2 p, uint32_t& id) {
        const V3 d = ray(p, HORIZON);
        Col c = seen(eye, d, p, id);
        if (const Met met = racks.cast(eye, d); met.id == 0 && met.far < 1e8f) {  // the ground is glass
            uint32_t other = 0;
            const V3 at = eye + d * met.far;
            const float wave = 0.004f * noise({at.x * 4, at.z * 4}, 5);
            c = c + seen(at + V3{0, -0.01f, 0}, {d.x + wave, -d.y, d.z}, p, other) * (0.25f + 0.35f * power(1 - clamp01(d.y), 4));
        }
        return solid(c);
    });
    constexpr struct {
        int piece;
        V2 at;
        float side;
    } FALLING[]{{2, {1120, 300}, 26}, {5, {770, 210}, 19}, {4, {1010, 130}, 11}, {0, {880, 360}, 11}};
    for (int i = 0; i < 4; ++i) {  // pieces that fall like the code, each with a trail of signs
        const V2 at = FALLING[i].at;
        const float side = FALLING[i].side;
        for (const V2 c : PIECES[FALLING[i].piece])
            picture.paint({at.x + c.x * side - 85, at.y + c.y * side - side * 5 - 85, at.x + c.x * side + 85, at.y + c.y * side + 85}, [&](V2 p) {
                const V2 q = p - at - c * side;
                const float d = box(q, {side / 2 - 1, side / 2 - 1}, 1);
                const float up = -q.y / side;
                const float tail = up > 0.5f && std::fabs(q.x) < side * 0.4f
                                       ? sign({fract(q.x / side + 0.5f), fract(-up)}, hash(int(up + 9), int(c.x), uint32_t(i))) * smooth(7, 0.5f, up)
                                       : 0;
                return light(hex(0x2aff9a),
                             0.40f * tail + 0.12f * halo(d, 10) + 0.75f * cover(std::fabs(d + side * 0.08f) - side * 0.06f) + 0.28f * cover(d));
            });
    }
    picture.bloom(0.55f, 70, 0.45f);
    develop(picture, {.exposure = 1.5f, .vignette = 0.5f});
    save(picture, argv[2]);
}
