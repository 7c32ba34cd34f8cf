// Crimson: a gorge of basalt blocks with fire between them.
#include "columns.h"
#include "pieces.h"

namespace {

float top(int x, int z) {  // columns in groups of two by two; a gorge winds through the middle
    const float bend = 2.2f * noise({float(z) * 0.09f, 1}, 3), out = std::fabs(float(x) + 0.5f - bend);
    const int gx = (x + (z / 2 % 2)) >> 1, gz = z >> 1;
    return 0.15f + 0.5f * chance(gx, gz, 5) + power(std::max(out - 2.2f, 0.f), 1.25f) * (0.5f + 0.35f * chance(gx, gz, 6)) + 0.22f * chance(x, z, 7);
}

}  // namespace

int main(int, char** argv) {
    Image picture(1920, 1080);
    const Columns rock(top, 0.475f);
    const Col fire = hex(0xff5a1e);
    paint_sharp(picture, [&](V2 p, uint32_t& id) {
        const Met met = rock.cast({0.3f, -3.1f, 0.2f}, ray(p, 470));
        id = met.side();
        // Distance from the end of the gorge, where the fire is.
        const float out = length(V2{(p.x - 950) / 900, (p.y - 450) / 520});
        const Col glow = ramp({{0, hex(0xff8a3a) * 1.1f}, {0.16f, hex(0xf0442a) * 0.62f}, {0.5f, hex(0x8a1c2c) * 0.30f}, {1, hex(0x2a0a1c) * 0.5f}}, out);
        if (met.nothing()) {  // smoke, lit from below
            const V2 q{p.x / 330, p.y / 150};
            const float smoke = cloud(q, 5, 2), under = smoke - cloud(q + V2{0, 0.16f}, 5, 2);
            return solid(glow * (1.15f + 0.9f * smoke) + fire * (1.1f * std::max(under, 0.f) * fall(out * 2.2f)));
        }
        const float air = met.haze(34, 1.7f);  // the near blocks stand clear of the smoke
        if (met.id == 0) return solid(mix(fire * (1.5f + noise({met.at.x * 3, met.at.z * 3}, 4)), glow, air));
        const V3 n = met.normal;
        const float low = -met.at.y, lamp = met.lamp(0.55f, 0.30f, 0.14f, 0.08f);  // from the upper left, as on every block
        const float rough = cloud(n.y < 0 ? V2{met.at.x * 4, met.at.z * 4} : V2{(met.at.x + met.at.z) * 4, met.at.y * 2.5f}, 3, 8);
        Col c = hex(n.y < 0 ? 0x5c4056 : 0x54343f) * (lamp * (0.6f + 0.45f * float(met.id & 255) / 255 + 0.5f * rough));
        c = c + hex(0xff8a5a) * (0.30f * lamp * met.edge());
        if (n.y == 0) c = c + fire * ((0.75f + 0.3f * rough) * fall(low * 3.4f) + 0.035f * fall(low * 0.5f));
        return solid(mix(c, glow * 0.72f, air));
    });
    for (const Falling& f : {Falling{2, {620, 190}, 21, hex(0xff7a2a), 0.16f, 3}, Falling{4, {1270, 120}, 17, hex(0xff4a2a), 0.16f, 3},
                             Falling{5, {1090, 300}, 10, hex(0xffb04a), 0.16f, 3}})
        drop_piece(picture, f);
    picture.bloom(0.5f, 70, 0.5f);
    develop(picture, {.exposure = 1.2f, .vignette = 0.4f});
    save(picture, argv[2]);
}
