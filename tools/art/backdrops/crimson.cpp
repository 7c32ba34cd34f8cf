// Crimson: a gorge of basalt blocks with fire between them.
#include "columns.h"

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
        const Met met = rock.cast({0.3f, -3.1f, 0.2f}, unit({(p.x - 960) / 1000, (p.y - 470) / 1000, 1}));
        id = met.id + (met.normal.x != 0) + 2 * (met.normal.z != 0);
        const float up = clamp01((470 - p.y) / 470);
        const Col glow = ramp({{0, hex(0xff5a2a) * 0.85f}, {0.16f, hex(0xc8242a) * 0.5f}, {0.5f, hex(0x4a0c20) * 0.5f}, {1, hex(0x12040f)}}, up);
        if (met.far > 1e8f) return solid(glow * (1 + 0.6f * cloud({p.x / 400, p.y / 90}, 4, 2)));
        const float air = 1 - fall(power(met.far / 34, 1.7f));  // the near blocks stand clear of the smoke
        if (met.id == 0) return solid(mix(fire * (1.5f + noise({met.at.x * 3, met.at.z * 3}, 4)), glow, air));
        const V3 n = met.normal;
        const float low = -met.at.y,
                    lamp = n.y < 0 ? 0.55f : n.x < 0 ? 0.30f : n.x > 0 ? 0.14f : 0.08f;  // from the upper left, as on every block
        const float rough = cloud(n.y < 0 ? V2{met.at.x * 4, met.at.z * 4} : V2{(met.at.x + met.at.z) * 4, met.at.y * 2.5f}, 3, 8);
        Col c = hex(0x5a3a48) * (lamp * (0.6f + 0.45f * float(met.id & 255) / 255 + 0.5f * rough));
        c = c + hex(0xff8a5a) * (0.30f * lamp * cover(met.rim - 0.012f - 0.0009f * met.far, 0.02f + 0.002f * met.far));
        if (n.y == 0) c = c + fire * ((0.75f + 0.3f * rough) * fall(low * 3.4f) + 0.035f * fall(low * 0.5f));
        return solid(mix(c, glow, air));
    });
    picture.bloom(0.5f, 70, 0.5f);
    develop(picture, {.exposure = 1, .vignette = 0.5f});
    save(picture, argv[2]);
}
