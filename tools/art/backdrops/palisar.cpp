// Palisar: a walled city of blue steel with a golden beacon over its gate. Daybreak: the same view when the sun comes up.
#include "columns.h"
#include "nature.h"
#include "pieces.h"

namespace {

constexpr float HORIZON = 590;

float top(int x, int z) {
    const float out = std::fabs(float(x) + 0.5f);
    const int gx = x >> 1, gz = z >> 1;
    if (z >= 24 && z < 27) {  // the wall with its battlements, towers and gate
        if (out < 2) return 0;
        if (out < 4) return 7.2f;
        const int tower = int(out) % 12;
        if (out > 9 && (tower == 10 || tower == 11 || tower == 0)) return 6.2f + (x % 2 ? 0.45f : 0);
        return 3.9f + ((x + 100) % 2 ? 0.5f : 0);
    }
    if (z == 23 && out > 5 && int(out) % 4 == 1) return 4.6f;  // buttresses
    if (z < 24)
        return out < 3   ? 0
               : out < 4 ? (z % 5 == 3 ? 1.25f : 0.3f)
                         : 0.2f + 0.35f * chance(gx, gz, 4) * smooth(3, 12, out);  // the road to the gate, with its lamps
    if (z > 58) {                                                                  // the keep, built in steps
        if (out < 2) return 23.5f;
        if (out < 4) return 19.5f + float(x % 2);
        if (out < 7) return 14 + 2 * chance(gx, 1, 3);
    }
    if (out < 2) return 0;
    const float hill = 0.20f * float(z - 26) * smooth(44, 6, out);
    return 1.5f + hill + 7.5f * chance(gx, gz, 6) * chance(gx, gz, 7) * smooth(40, 6, out) + 0.7f * chance(x, z, 8);
}

struct Hour {
    Col high, low, glow;  // the sky from top to horizon, and the glow at its foot
    Col steel, edge, window;
    float key, lamps;  // strength of the sun or moon, and of the windows
    V2 light_at;
};

}  // namespace

int main(int, char** argv) {
    const bool morning = stem(argv[1]) == "backdrop_daybreak";
    const Hour hour =
        morning
            ? Hour{hex(0x3a3a9c) * 0.60f, hex(0xff9050) * 0.62f, hex(0xffd080), hex(0x7078c8), hex(0xffc090), hex(0xffd080), 1.0f, 0.5f, {1330, 470}}
            : Hour{hex(0x070c1f) * 0.9f, hex(0x2a5aa8) * 0.34f, hex(0xffb014), hex(0x3a66b0), hex(0x8ac8ff), hex(0xffb84a), 0.55f, 1.1f, {960, 250}};
    Image picture(1920, 1080);
    const Columns city(top, 0.5f);
    const V3 eye{0, -2.6f, 0.2f};
    const V2 beacon{960, 236};
    const auto sky = [&](V2 p, bool disc) {
        const float up = clamp01((HORIZON - p.y) / HORIZON);
        Col c =
            morning ? ramp({{0, hour.low}, {0.34f, hex(0xf0527c) * 0.44f}, {0.85f, hour.high}}, up) : mix(hour.low, hour.high, smooth(0, 0.85f, up));
        const float streak = cloud({p.x / 480, p.y / 46}, 4, 3), under = cloud({p.x / 480, (p.y + 8) / 46}, 2, 3),
                    mass = smooth(0.0f, 0.5f, streak) * smooth(1, 0.5f, up);
        c = c * (1 - 0.35f * mass) + hour.edge * ((morning ? 0.30f : 0.07f) * mass * smooth(0.35f, -0.2f, under));
        if (!morning) {
            if (const Star star = star_near(p, 22); star.size > 0.82f)
                c = c + hex(0xcfe0ff) * (smooth(0.25f, 0.7f, up) * (star.size - 0.82f) * 7 * (1 - mass) * star.shine);
        } else {
            const float d = circle(p - hour.light_at, 74);
            c = c + hour.glow * ((disc ? 1.1f * cover(d, 2) : 0.f) + 0.50f * halo(d, 50) + 0.20f * halo(d, 260));
        }
        return c;
    };
    paint_sharp(picture, [&](V2 p, uint32_t& id) {
        const Met met = city.cast(eye, ray(p, HORIZON));
        const V3 n = met.normal;
        id = met.side();
        const Col behind = sky(p, met.nothing());
        if (met.nothing()) return solid(behind);
        const V2 face = met.face();
        const V2 f{fract(face.x * 1.0f), fract(face.y * 1.0f)};
        const float seam = std::min({f.x, 1 - f.x, f.y, 1 - f.y}), rough = cloud(face * 1.8f, 3, 8);
        const float lamp = morning ? met.lamp(0.34f, 0.10f, 0.42f, 0.16f) : met.lamp(0.42f, 0.30f, 0.10f, 0.19f);
        const bool sunny = morning && n.x > 0;
        Col c = (sunny ? hex(0xffa878) : hour.steel) * (hour.key * lamp * (0.75f + met.tone(0.4f) + 0.25f * rough));
        c = c * mix(0.45f, 1, smooth(0, 0.03f + 0.0014f * met.far, seam)) + hour.edge * ((met.id ? 0.34f : 0.f) * lamp * met.edge());
        if (n.y == 0 && met.id && met.at.z > 27.5f && -met.at.y > 0.6f) {  // lit windows of the houses behind the wall
            const V2 w{face.x * 3, face.y * 2.4f};
            const float on = 0.5f * chance(int(whole(w.x / 3)), int(whole(w.y)), met.id) + 0.5f * chance(int(whole(w.x)), int(whole(w.y)), met.id);
            if (on > 0.60f)
                c = c + hour.window * (hour.lamps * (on - 0.45f) * 2.4f *
                                       cover((box({fract(w.x) - 0.5f, fract(w.y) - 0.5f}, {0.2f, 0.3f}) - 0.02f), 0.1f + 0.006f * met.far));
        }
        if (met.at.z > 23.5f && met.at.z < 27 && n.z != 0) {  // banners and lamps on the wall
            const float out = std::fabs(met.at.x), gold = std::max(std::fabs(std::fabs(-met.at.y - 3.55f)) - 0.05f, -9.f);
            c = c + hex(0xffb014) * (0.55f * cover(gold, 0.04f) * (out > 2 ? 1.f : 0.f));
            if (std::fabs(out - 3) < 0.42f && -met.at.y > 2.2f && -met.at.y < 5.6f - 0.4f * std::fabs(fract(met.at.x) - 0.5f))
                c = mix(c, (morning ? hex(0xd84a3a) : hex(0x2a6ae8)) * (0.42f + 0.12f * sine(met.at.x * 16)), 0.85f);
            c = c + hex(0xffc04a) * (0.9f * fall(length(V2{out - 2.0f, met.at.y + 2.2f}) * 1.5f));
        }
        if (met.at.z < 22.5f && met.height > 1.2f && met.height < 1.3f)
            c = c + hex(0xffb840) * ((morning ? 0.35f : 0.62f) *
                                     (n.y < 0 ? 0.45f : smooth(0.32f, 0.26f, met.height + met.at.y) * smooth(0.04f, 0.10f, met.height + met.at.y)));
        if (n.y < 0 && met.height < 1) {  // light from the gate and the lamps lies on the road
            const float road = smooth(3.4f, 0.5f, std::fabs(met.at.x)) * smooth(-4, 24, met.at.z);
            c = c + hex(0xffb040) * (0.34f * road * road * (morning ? 0.5f : 1.f));
            c = c +
                hex(0xffa030) * ((morning ? 0.10f : 0.26f) *
                                 fall(1.3f * length(V2{std::fabs(met.at.x) - 3.5f, (std::fabs(fract((met.at.z - 3.5f) / 5 + 0.5f) - 0.5f)) * 5})) *
                                 (met.at.z < 23 ? 1.f : 0.f));
        }
        const float air = met.haze(morning ? 58.f : 60.f);
        return solid(mix(c, behind * (morning ? 0.8f : 1.f) + (morning ? hex(0xff7a8a) * 0.05f : hex(0x3a7ad8) * 0.03f), air));
    });
    if (!morning)  // the gate is lit from within
        picture.paint({700, 380, 1220, 700}, [&](V2 p) {
            return light(hex(0xffa82a), 0.22f * fall(length(V2{(p.x - 960) / 70, (p.y - 600) / 60})));
        });
    const float burn = morning ? 0.45f : 1.f;  // the beacon: a block of light on the keep, and its ray
    picture.paint(picture.all(), [&](V2 p) {
        const V2 q = p - beacon;
        const float d = box(turn(q, PI / 4), {13, 13}, 2),
                    ray = fall(std::fabs(q.x) / (3 + 0.03f * std::fabs(q.y))) * (q.y < 0 ? fall(-q.y / 170) : 0);
        const V2 a = turn(q, 0.10f);
        const float sweep = fall(std::fabs(a.y) / (2 + 0.035f * std::fabs(a.x))) * fall(std::fabs(a.x) / 520);
        return light(hex(0xffc040), burn * (1.8f * cover(d) + 0.5f * halo(d, 16) + 0.12f * halo(d, 90) + 0.45f * ray + 0.30f * sweep));
    });
    const Col guard = morning ? hex(0xff6a5a) : hex(0x4596f0);
    for (const Falling& f : {Falling{2, {1270, 170}, 22, guard}, Falling{0, {600, 140}, 16, hex(0xffb014)}, Falling{4, {1500, 290}, 11, guard}})
        drop_piece(picture, f);
    picture.bloom(0.5f, 80, 0.55f);
    develop(picture, {.exposure = morning ? 0.66f : 1.05f, .vignette = 0.5f});
    save(picture, argv[2]);
}
