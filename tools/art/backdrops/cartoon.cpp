// Cartoon: bouncing hills under a burst of light, thick outlines, and blocks that live in them.
#include "pieces.h"

namespace {

const Col INK = hex(0x0c0620);
const V2 SUN{960, 430};

void shape(Image& picture, Area area, auto distance, auto colour, float line = 7) {
    picture.paint(area, [&](V2 p) {
        const float d = distance(p);
        return mix(solid(INK), solid(colour(p, d)), cover(d + line, 1.5f)) * cover(d, 1.5f);
    });
}

float bounce(float x, int i) {  // a row of domes
    const float wide = 250 + 90 * float(i), at = x / wide + 0.37f * float(i * 3), n = whole(at), f = (fract(at) - 0.5f) * 2;
    const float tall = 70 + 60 * chance(int(n), i, 5), out = std::fabs(x - 960) / 960;
    return 560 + 118 * float(i) - tall * std::sqrt(std::max(1 - f * f * 0.92f, 0.f)) - 70 * out * out;
}

// A house is a block with a face: windows for eyes, a door for a mouth.
void house(Image& picture, V2 foot, float side, int storeys, Col wall, uint32_t seed) {
    const float line = side * 0.065f + 2, tall = side * float(storeys);
    const V2 middle = foot - V2{0, tall / 2};
    shape(
        picture, {foot.x - side, foot.y - tall - side, foot.x + side, foot.y + side * 0.2f},
        [&](V2 p) {
            return box(p - middle, {side / 2, tall / 2}, side * 0.12f);
        },
        [&](V2 p, float d) {
            const V2 q{(p.x - middle.x) / side, (p.y - foot.y) / side + 1};  // 0 to 1 in the lowest storey
            Col c = wall * (p.x > middle.x + side * 0.2f ? 0.72f : 1.f);
            if (q.x < -0.30f && d < -line * 1.6f) c = mix(c, hex(0xffffff), 0.25f);
            const float row = fract(q.y), storey = whole(q.y);
            const V2 eye{std::fabs(q.x) - 0.20f, row - 0.40f};
            {
                const float d_eye = circle({eye.x, eye.y * 0.8f}, 0.115f) * side;
                const V2 pupil = eye - V2{(q.x < 0 ? 1.f : -1.f) * 0.03f, 0.02f};
                if (d_eye < 0) c = d_eye > -line * 0.7f ? INK : circle(pupil, 0.045f) < 0 ? INK : hex(0xffe9a0) * 0.95f;
            }
            if (storey > -0.5f) {
                const float mouth = std::max(circle({q.x, q.y - 0.62f}, 0.17f), 0.62f - q.y) * side;
                if (mouth < 0) c = mouth > -line * 0.7f ? INK : hex(0xd83a5a) * 0.8f;
            }
            return c;
        },
        line);
    if (chance(1, 1, seed) > 0.45f)  // a chimney, and a ring of smoke
        shape(
            picture, around(foot - V2{side * 0.2f, tall + side * 0.16f}, side),
            [&](V2 p) {
                return box(p - foot + V2{side * 0.22f, tall + side * 0.12f}, {side * 0.11f, side * 0.17f}, 2);
            },
            [&](V2, float) { return wall * 0.6f; }, line * 0.8f);
}

}  // namespace

int main(int, char** argv) {
    Image picture(1920, 1080);
    picture.paint(picture.all(), [](V2 p) {  // the burst of light in the sky
        const V2 q = p - SUN;
        const float a = angle(q) / PI * 11 + 0.25f * sine(length(q) / 190), r = length(q);
        const bool ray = (int(whole(a)) & 1) != 0;
        Col c = ray ? mix(hex(0x5a2a9a), hex(0x2a1868), smooth(100, 1000, r)) : mix(hex(0x44207e), hex(0x1c1440), smooth(100, 1000, r));
        const V2 dot = turn(p, 0.5f) * (1 / 15.f);
        const float size = 0.46f * smooth(900, 200, r);
        if (length(V2{fract(dot.x) - 0.5f, fract(dot.y) - 0.5f}) < size) c = c * 1.28f;
        return solid(c * 0.62f);
    });
    shape(
        picture, around(SUN, 190), [](V2 p) { return circle(p - SUN, 150); },
        [](V2 p, float d) {
            const V2 q = (p - SUN) * (1 / 150.f), eye{std::fabs(q.x) - 0.32f, q.y + 0.22f};
            if (std::max(std::fabs(length(eye) - 0.13f) - 0.04f, eye.y) < 0) return INK;
            if (std::max(std::fabs(length(q - V2{0, -0.02f}) - 0.30f) - 0.04f, 0.10f - q.y) < 0) return INK;
            if (length(V2{std::fabs(q.x) - 0.56f, q.y - 0.05f}) < 0.10f) return hex(0xe8604a) * 0.62f;
            return (length(q - V2{0.12f, 0.12f}) > 0.95f ? hex(0xffe08a) : d > -20 ? hex(0xf0a02a) : hex(0xffc83a)) * 0.60f;
        },
        8);
    const auto clouds = [&](V2 at, float size, Col ink) {
        shape(
            picture, around(at, size * 3),
            [&](V2 p) {
                const V2 q = (p - at) * (1 / size);
                return std::max(std::min({circle(q - V2{-0.95f, 0.1f}, 0.55f), circle(q - V2{-0.1f, -0.25f}, 0.78f),
                                          circle(q - V2{0.85f, 0.05f}, 0.62f), box(q - V2{0, 0.35f}, {1.5f, 0.3f}, 0.3f)}),
                                q.y - 0.62f) *
                       size;
            },
            [&](V2 p, float) { return p.y > at.y + size * 0.22f ? ink * 0.72f : ink; }, 6);
    };
    clouds({330, 210}, 82, hex(0xa88ad8) * 0.45f), clouds({1600, 160}, 96, hex(0xa88ad8) * 0.45f), clouds({1290, 330}, 48, hex(0x8a6ac8) * 0.42f),
        clouds({590, 400}, 42, hex(0x8a6ac8) * 0.42f);
    const Col grass[] = {hex(0x2a8a9a) * 0.42f, hex(0x2a9a7a) * 0.40f, hex(0x3a7a4a) * 0.40f, hex(0x2a5a4a) * 0.34f};
    const Col walls[] = {hex(0xff5a8a) * 0.52f, hex(0x3ac8e8) * 0.50f, hex(0xffb03a) * 0.52f, hex(0x9a5aff) * 0.50f};
    for (int i = 0; i < 4; ++i) {
        for (int k = 0; k < 11; ++k) {  // houses stand behind the crest of each hill
            const float x = 90 + 175 * float(k) + 70 * chance(k, i, 21), out = std::fabs(x - 960) / 960, side = 42 + 22 * float(i);
            if (i < 3 && out > 0.34f && chance(k, i, 22) > 0.40f)
                house(picture, {x, bounce(x, i) + side * 0.22f}, side * (0.9f + 0.3f * chance(k, i, 23)), 1 + int(chance(k, i, 24) * 2.3f),
                      walls[hash(k, i, 25) % 4], hash(k, i, 26));
        }
        shape(
            picture, {0, 380, 1920, 1080}, [&](V2 p) { return (bounce(p.x, i) - p.y) * 0.75f; },
            [&](V2 p, float d) {
                const V2 tuft{fract(p.x / 64 + 0.5f * float(int(p.y / 46) % 2)) - 0.5f, fract(p.y / 46) - 0.5f};
                const bool blade =
                    std::fabs(tuft.x) < 0.10f && std::fabs(tuft.y + std::fabs(tuft.x) * 3) < 0.06f && chance(int(p.x / 64), int(p.y / 46), 31) > 0.5f;
                if (i > 1) {  // flowers of four cells, larger toward the eye
                    const float step = i == 2 ? 120.f : 170.f, cell_of = i == 2 ? 8.f : 12.f;
                    const int gx = int(p.x / step), gy = int(p.y / step);
                    const V2 at{(float(gx) + 0.25f + 0.5f * chance(gx, gy, 51)) * step, (float(gy) + 0.25f + 0.5f * chance(gx, gy, 52)) * step},
                        q = p - at;
                    const float petals = std::min(box(q, {cell_of * 1.5f, cell_of / 2}), box(q, {cell_of / 2, cell_of * 1.5f}));
                    if (petals < 4 && chance(gx, gy, 53 + uint32_t(i)) > 0.25f && std::fabs(at.x - 960) > 340 && at.y > bounce(at.x, i) + 50)
                        return petals > 0 ? INK : box(q, {cell_of / 2, cell_of / 2}) < 0 ? hex(0xffe9a0) * 0.8f : walls[hash(gx, gy, 54) % 4] * 1.1f;
                }
                return d > -22 ? grass[i] * 1.7f : blade ? grass[i] * 0.55f : grass[i];
            },
            7);
    }
    const struct {
        int piece;
        V2 at;
        float side, lean;
        Col ink;
    } falling[] = {{2, {640, 150}, 44, 0.25f, hex(0xff5a8a)}, {4, {1235, 120}, 36, -0.3f, hex(0x3ac8e8)}, {0, {1480, 330}, 28, 0.2f, hex(0xffd23a)}};
    for (const auto& f : falling) {
        for (int k = -1; k < 2; ++k) {  // lines that show the piece falling
            const V2 a = f.at + turn(V2{f.side * (1.3f + 0.9f * float(k)), -f.side * (0.9f + 0.4f * float(k == 0))}, f.lean * 0.5f),
                     b = a - V2{0, f.side * (1.6f - 0.5f * std::fabs(float(k)))};
            picture.paint({a.x - 8, b.y - 8, a.x + 8, a.y + 8}, [&](V2 p) { return solid(hex(0xe8d8ff) * 0.40f) * cover(stroke(p, a, b, 5)); });
        }
        for (const bool ink : {true, false})
            for (const V2 c : PIECES[f.piece])
                picture.paint(around(f.at + turn(c, f.lean) * f.side, f.side + 12), [&](V2 p) {
                    const V2 q = turn(p - f.at, -f.lean) - c * f.side;
                    const float d = box(q, {f.side / 2, f.side / 2}, f.side * 0.1f);
                    if (ink) return solid(INK) * cover(d - 5);
                    const Col face = f.ink * (q.x + q.y > f.side * 0.25f ? 0.50f : 0.72f);
                    return mix(solid(INK),
                               solid(stroke(q, {-f.side * 0.24f, -f.side * 0.24f}, {f.side * 0.04f, -f.side * 0.24f}, f.side * 0.11f) < 0
                                         ? hex(0xffffff) * 0.8f
                                         : face),
                               cover(d + 2.5f)) *
                           cover(d);
                });
    }
    develop(picture, {.exposure = 1, .vignette = 0.35f, .grain = 0.008f, .ink = true});
    save(picture, argv[2]);
}
