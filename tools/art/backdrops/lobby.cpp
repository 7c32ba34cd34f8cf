// The lobby: a hall of game machines at night. Their screens light the aisle, and the setting sun fills the window at
// its end.
#include "hall.h"
#include "pieces.h"

namespace {

constexpr float HORIZON = 500, CEILING = 5.2f;
constexpr int END = 38;

bool machine(int x, int z) { return (x == -5 || x == 4 || x == -9 || x == 8) && z % 3 != 0 && z > 3 && z < END - 4; }
float floor_of(int x, int z) {
    if (x < -13 || x > 12 || (z >= END && (x < -6 || x > 5))) return 9;
    if (z >= END) return 0.9f;  // the sill of the window
    return machine(x, z) ? 2.05f : 0;
}
float roof(int x, int z) { return x == -3 || x == 2 ? 0.22f : z % 6 == 2 ? 0.4f : 0.f; }

Col game(V2 q, uint32_t id) {  // a machine's screen, 0 to 1 in both directions: a small well with a stack
    const int x = int(q.x * 10), y = int(q.y * 12);
    const V2 in{fract(q.x * 10), fract(q.y * 12)};
    const float flank = in.y < 0.16f ? 1.4f : in.x > 0.84f || in.y > 0.84f ? 0.45f : 0.9f;
    const Col inks[] = {hex(0xff2a80), hex(0x2ae0ff), hex(0xb05aff), hex(0xffc24a), hex(0x5aff9a)};
    const int stack = 3 + int(hash(x >> 1, 1, id) % 4);
    if (y > 11 - stack && hash(x, y, id) % 9) return inks[hash(x >> 1, y >> 1, id + 1) % 5] * (0.75f * flank);
    const int fx = 3 + int(id % 4), fy = 1 + int(id >> 4) % 3;
    for (const V2 c : PIECES[id % 7])
        if (x == fx + int(c.x) && y == fy + int(c.y)) return inks[id % 5] * (1.3f * flank);
    return mix(hex(0x1a1a5a), hex(0x4a1a7a), q.y) * 0.5f;
}

Col front(V2 q, Col trim, uint32_t who) {  // a machine's front, one unit wide: sign, screen, levers, coin slot
    const float x = q.x - 0.5f, low = q.y;
    if (low > 1.74f) {  // a lit sign with a piece on it
        const V2 cell{(x + 0.17f) / 0.085f, (1.935f - low) / 0.085f};
        for (const V2 c : PIECES[2 + who % 5])
            if (const V2 in = cell - V2{c.y, c.x}; in.x > 0.06f && in.x < 0.94f && in.y > 0.06f && in.y < 0.94f) return hex(0xffffff) * 1.5f;
        return trim * (0.45f + 0.55f * fall(std::fabs(x) * 3.5f));
    }
    if (low > 0.98f) {
        const V2 on{(x + 0.38f) / 0.76f, (1.64f - low) / 0.60f};
        if (on.x > 0 && on.x < 1 && on.y > 0 && on.y < 1) return game(on, who) * (1.1f + 0.25f * on.y);
        return trim * (0.05f + 0.16f * halo(box({x, low - 1.34f}, {0.38f, 0.30f}), 0.04f));  // its frame catches the light
    }
    if (low > 0.80f) {
        const float stick = std::min(stroke({x, low}, {-0.22f, 0.83f}, {-0.20f, 0.90f}, 0.02f), circle(V2{x, low} - V2{-0.20f, 0.92f}, 0.035f)),
                    button = length(V2{fract((x - 0.02f) / 0.11f) - 0.5f, (low - 0.87f) / 0.11f}) - 0.30f;
        if (stick < 0) return hex(0xff4a5a) * 0.9f;
        return x > 0.02f && x < 0.35f && button < 0 ? mix(trim, hex(0xffffff), 0.4f) * 0.9f : hex(0x2a2050) * 0.55f;
    }
    const float door = box({x, low - 0.40f}, {0.19f, 0.17f}, 0.02f), slot = box({std::fabs(x) - 0.08f, low - 0.47f}, {0.022f, 0.032f});
    if (slot < 0) return hex(0xff5a2a) * 1.2f;
    return hex(0x1a1030) * 0.30f + trim * (0.05f * low + 0.16f * cover(std::fabs(door) - 0.008f, 0.02f));
}

}  // namespace

int main(int, char** argv) {
    Image picture(1920, 1080);
    const Hall hall(floor_of, roof, CEILING);
    const V3 eye{0, -1.75f, 0.2f};
    const Col air = hex(0x5a1a7a) * 0.16f;
    const auto window = [](V3 d) {  // the evening outside
        const V2 p{d.x / d.z, d.y / d.z};
        const float up = clamp01(-p.y * 9 + 0.12f), r = length(V2{p.x, p.y + 0.030f}) / 0.052f;
        Col c = ramp({{0, hex(0xff7a4a) * 0.9f}, {0.4f, hex(0xe8327c) * 0.7f}, {1, hex(0x4a1f98) * 0.6f}}, up);
        if (r < 1 && (p.y < -0.030f || std::fabs(fract(p.y * 150) - 0.5f) < 0.32f)) c = mix(hex(0xff4a5a), hex(0xffc04a), clamp01(-p.y * 14)) * 1.5f;
        const float roofs = 0.004f + 0.030f * chance(int(whole(p.x * 110)), 3, 8) * smooth(0.02f, 0.12f, std::fabs(p.x));
        return -p.y < roofs - 0.004f ? hex(0x14062a) : c + hex(0xff5a6a) * (0.35f * halo((r - 1) * 0.05f, 0.02f));
    };
    const auto seen = [&](V3 from, V3 d, uint32_t& id) {
        const Met met = hall.cast(from, d);
        const V3 n = met.normal;
        id = met.side();
        if (met.nothing() || met.at.z > float(END) + 0.5f) return window(d);
        const float out = std::fabs(met.at.x), low = -met.at.y;
        Col c = hex(0x2a1a4a) * (n.y < 0 ? 0.16f : n.y > 0 ? 0.08f : n.x < 0 ? 0.20f : 0.12f);
        if (met.height > 2 && met.height < 2.2f) {  // a machine: marquee, screen, controls, coin slot
            const uint32_t who = hash(int(whole(met.at.x - n.x * 0.1f)), int(whole(met.at.z - n.z * 0.1f)), 5);
            const Col trim = who % 3 == 0 ? hex(0x2ae0ff) : who % 3 == 1 ? hex(0xff2a9d) : hex(0xffb02a);
            const V2 face{n.x != 0 ? fract(met.at.z) : fract(met.at.x), low};
            c = hex(0x1a1030) * 0.35f + trim * (0.05f + 0.7f * cover(met.rim - 0.018f, 0.02f + 0.001f * met.far));
            if (n.x != 0 && (met.at.x > 0) == (n.x < 0) && met.rim > 0.05f)
                c = front(face, trim, who);
            else if (n.x == 0 && met.rim > 0.05f) {  // bands of colour run up its side
                const float band = fract((face.x + low) * 0.9f);
                c = c + mix(trim, hex(0x7a3aff), 0.4f) * (band < 0.16f ? 0.30f : band > 0.24f && band < 0.32f ? 0.16f : 0.02f) * smooth(0, 1.6f, low);
            }
        } else if (n.y > 0) {  // tubes of light run along the ceiling
            const float tube = std::fabs(out - 2.5f) - 0.06f;
            c = c + mix(hex(0xff2a9d), hex(0x2ae0ff), met.at.x > 0 ? 1.f : 0.f) * (2.0f * cover(tube, 0.03f) + 0.35f * halo(tube, 0.35f));
        } else if (n.y < 0) {  // carpet of the old halls: shapes that glow a little, and light from the screens
            const V2 q{met.at.x * 1.4f, met.at.z * 1.4f};
            const uint32_t h = hash(int(whole(q.x)), int(whole(q.y)), 9);
            const V2 f = turn({fract(q.x) - 0.5f, fract(q.y) - 0.5f}, float(h & 7));
            const float shape = h % 3 == 0   ? std::fabs(box(f, {0.2f, 0.2f})) - 0.04f
                                : h % 3 == 1 ? std::fabs(length(f) - 0.2f) - 0.04f
                                             : stroke(f, {-0.25f, 0}, {0.25f, 0}, 0.09f);
            const Col ink = h % 5 < 2 ? hex(0x2ae0ff) : h % 5 < 4 ? hex(0xff2a9d) : hex(0xffc24a);
            c = hex(0x100828) * 0.5f + ink * (0.20f * cover(shape, 0.03f + 0.004f * met.far)) +
                hex(0x8a5aff) * (0.16f * smooth(1.2f, 3.9f, out) * smooth(4.6f, 3.8f, out));
        } else if (out > 12 || met.at.z > END - 1) {  // walls with shelves of light
            const float line = std::min(std::fabs(low - 2.9f), std::fabs(low - 0.4f)) - 0.02f;
            c = c + hex(0x7a3aff) * (0.9f * cover(line, 0.03f) + 0.25f * halo(line, 0.2f));
        }
        return mix(c, air + hex(0xff4a7a) * (0.10f * smooth(14, 36, met.at.z)), met.haze(34, 1.7f));
    };
    const Image mirror = floor_mirror(hall, eye, HORIZON, 2.2f, seen);
    paint_sharp(picture, [&](V2 p, uint32_t& id) {
        const V3 d = ray(p, HORIZON);
        const Col c = seen(eye, d, id);
        const bool ground = d.y > 0 && hall.floor.cast(eye, d).id == 0;
        return solid(ground ? c + mirror.sample(p * 0.25f) * (0.16f + 0.34f * power(1 - clamp01(d.y), 5)) : c);
    });
    picture.bloom(0.6f, 70, 0.5f);
    develop(picture, {.exposure = 1.05f, .vignette = 0.5f});
    save(picture, argv[2]);
}
