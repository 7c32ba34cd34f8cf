// Emerald: a ruin of mossy blocks in the jungle. Green light falls through the leaves into a clearing.
#include "columns.h"
#include "pieces.h"

namespace {

constexpr float HORIZON = 520;

float top(int x, int z) {  // steps and broken walls around a path; old trees behind them
    const float out = std::fabs(float(x) + 0.5f - 1.6f * noise({float(z) * 0.07f, 1}, 3));
    if (out < 3.2f) return z > 50 ? 0.25f * float(std::min(z - 50, 8)) : 0.12f * chance(x, z, 4);
    const int gx = x >> 1, gz = z >> 1;
    const float broken = noise({float(gx) * 0.35f, float(gz) * 0.3f}, 12);
    if (out > 7 && chance(gx, gz, 9) > 0.86f) return 14 + 5 * chance(gx, gz, 10);  // towers of old stone
    return std::max(0.f, 0.5f * whole((out - 3) * 0.42f + 2.2f * broken + chance(gx, gz, 6) * 2)) + 0.12f * chance(x, z, 4);
}

float gap(V3 p) {  // holes in the leaves, along the light
    const V3 sun = unit({0.42f, 0.90f, -0.10f});
    const V3 up = p - sun * ((p.y + 15) / sun.y);
    return smooth(0.18f, 0.55f,
                  noise({up.x * 0.30f, up.z * 0.22f}, 71) + 0.35f * noise({up.x * 0.9f, up.z * 0.7f}, 72) - 0.12f * std::fabs(up.x + 6) / 8);
}

// A branch full of leaves before the light; `size` of a leaf, more than one layer makes a thicket.
float leaves(V2 p, float size, uint32_t seed) {
    float d = 1e9f;
    for (int layer = 0; layer < 2; ++layer) {
        const V2 q = turn(p, 0.5f + float(layer)) * (1 / size);
        const int bx = int(whole(q.x)), by = int(whole(q.y));
        for (int j = -1; j <= 1; ++j)
            for (int i = -1; i <= 1; ++i) {
                const uint32_t h = hash(bx + i, by + j, seed + uint32_t(layer));
                const V2 at{float(bx + i) + float(h & 255) / 255, float(by + j) + float(h >> 8 & 255) / 255};
                const V2 leaf = turn(q - at, float(h >> 16 & 255) / 255 * 6.28f);
                d = std::min(d, std::max(circle(leaf - V2{0, 0.62f}, 0.95f), circle(leaf + V2{0, 0.62f}, 0.95f)) * size);
            }
    }
    return d;
}

}  // namespace

int main(int, char** argv) {
    Image picture(1920, 1080);
    const Columns ruin(top, 0.5f);
    const V3 eye{0.2f, -2.5f, 0.2f};
    const auto depth = [](V2 p) {  // the light of the clearing
        return mix(hex(0x0a3c4a) * 0.40f, hex(0xa4ee84) * 0.46f, fall(length(V2{(p.x - 940) / 430, (p.y - 400) / 300}) * 1.25f));
    };
    paint_sharp(picture, [&](V2 p, uint32_t& id) {
        const Met met = ruin.cast(eye, unit({(p.x - 960) / 1000, (p.y - HORIZON) / 1000, 1}));
        id = met.id + (met.normal.x != 0) + 2 * (met.normal.z != 0);
        const Col air = depth(p);
        if (met.far > 1e8f) return solid(air * (0.85f + 0.5f * cloud({p.x / 130, p.y / 110}, 4, 2)));
        const V3 n = met.normal;
        const float lamp = n.y < 0 ? 0.62f : n.x < 0 ? 0.30f : n.x > 0 ? 0.12f : 0.14f;
        const V2 face = n.y < 0 ? V2{met.at.x, met.at.z} : V2{met.at.x + met.at.z, met.at.y};
        const float rough = cloud(face * 2.5f, 4, 8), from_top = met.height + met.at.y;
        const float moss = n.y < 0 ? 0.85f * smooth(0.0f, 0.45f, cloud(face * 0.7f, 4, 16) + 0.25f * rough + 0.12f)
                                   : smooth(0.34f + 0.5f * noise({face.x * 1.6f, 2}, 14), 0.0f, from_top - 0.25f * rough);
        const Col stone = mix(hex(0x1c3a46), hex(0x5a8286), 0.5f + 0.5f * rough),
                  green = mix(hex(0x083a24), hex(0x3a9a3a), 0.45f + 0.7f * cloud(face * 5, 3, 15));
        Col c = mix(stone, green, moss) * (lamp * (0.8f + 0.4f * float(met.id >> 8 & 255) / 255));
        c = c * mix(0.4f, 1, smooth(0, 0.05f + 0.001f * met.far, met.rim + (met.id ? 0.f : 1.f)));
        if (n.y <= 0 && n.x <= 0) c = c + (c + hex(0x3a8a2a) * 0.08f) * (2.6f * gap(met.at));
        return solid(mix(c, air, 1 - fall(power(met.far / 26, 1.5f))));
    });
    const Image shafts = beams(
        1920, 1080, eye, 960, HORIZON, [&](V3 d) { return ruin.cast(eye, d).far; }, [](V3 p) { return p.z > 5 ? gap(p) * smooth(0, -3, p.y) : 0; },
        42);
    picture.paint(picture.all(), [&](V2 p) { return light(hex(0xd0f88a), 0.023f * shafts.sample(p * 0.25f).r); });

    for (const Falling& f : {Falling{4, {640, 190}, 23, hex(0x2ae88a), 0.2f, 0}, Falling{5, {1230, 250}, 15, hex(0x2ae88a), -0.3f, 0}})
        drop_piece(picture, f);
    for (int layer = 0; layer < 3; ++layer) {  // the forest's edge, nearer and darker
        const float near = float(layer) / 2, size = mix(17, 62, near);
        Image edge(1920, 1080);
        edge.paint(edge.all(), [&](V2 p) {
            const float out = std::fabs(p.x - 960) / 960,
                        ragged = 90 * noise({p.x / 170, p.y / 170}, 60 + uint32_t(layer)) + 30 * noise({p.x / 50, p.y / 50}, 64);
            const float roof = mix(60, 40, near) + mix(150, 360, near) * power(out, mix(2.0f, 3.5f, near)) + ragged - p.y;
            const float sides = (out - mix(0.84f, 0.93f, near)) * 960 + ragged * 0.8f - mix(30, 0, near) + 0.10f * std::fabs(p.y - 500) * near;
            const float thick = layer == 0 ? roof : std::max(roof, sides);
            if (thick < -size) return Col{0, 0, 0, 0};
            const float d = leaves(p, size, 80 + uint32_t(layer)) + size * smooth(size, -size, thick) * 0.9f;
            const Col ink = mix(hex(0x0e4a30) * 0.45f, hex(0x020a08), near) + hex(0x6ad04a) * (0.07f * (1 - near) * halo(std::fabs(d + 2), 2));
            return solid(ink) * cover(d, 1.5f + 5 * near);
        });
        if (layer == 2) edge.blur(3);
        picture.put(edge, {0, 0});
    }
    picture.bloom(0.5f, 80, 0.5f);
    develop(picture, {.exposure = 0.72f, .vignette = 0.5f});
    save(picture, argv[2]);
}
