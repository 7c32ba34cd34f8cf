// Ukiyo-e: a woodcut of a night at sea. Flat inks, one brushed gradient, drawn lines, and paper that shows through.
#include "painter.h"

namespace {

const Col INK = hex(0x0a1122), DEEP = hex(0x14284a), BLUE = hex(0x2b5075), PALE = hex(0x6e97a3), CREAM = hex(0xcfc3a2), RED = hex(0xa8321f);

V2 along(std::span<const V2> path, float t) {  // a smooth line through all points, t from 0 to 1
    const float at = clamp01(t) * float(path.size() - 1) * 0.9999f;
    const int i = int(at), last = int(path.size()) - 1;
    const V2 a = path[size_t(std::max(i - 1, 0))], b = path[size_t(i)], c = path[size_t(i + 1)], d = path[size_t(std::min(i + 2, last))];
    const float f = at - float(i);
    return (b * 2 + (c - a) * f + (a * 2 - b * 5 + c * 4 - d) * (f * f) + (b * 3 - a - c * 3 + d) * (f * f * f)) * 0.5f;
}

struct Disc {
    V2 at;
    float r;
};

// A finger of foam: a hook that grows thinner and bends, with smaller ones on its back.
void finger(std::vector<Disc>& foam, V2 at, float angle, float size, float bend, int smaller) {
    const int steps = 9;
    for (int i = 0; i < steps; ++i) {
        const float rest = 1 - float(i) / steps;
        foam.push_back({at, size * 0.30f * (0.25f + 0.75f * rest)});
        at = at + V2{cosine(angle), sine(angle)} * (size * 0.2f);
        angle += bend * (1.4f - rest);
        if (smaller > 0 && (i == 2 || i == 5)) finger(foam, at, angle - 1.1f * std::copysign(1.f, bend), size * 0.5f, bend * 1.15f, smaller - 1);
    }
}

// Paints all drops of foam three times, as ink, shadow and light, so that they join into one shape with one outline.
void settle(Image& picture, std::vector<Disc>& foam, float line) {
    for (const Disc& f : foam)
        picture.paint(around(f.at, f.r + line + 1), [&](V2 p) { return solid(INK) * cover(circle(p - f.at, f.r + std::min(line, f.r * 0.6f))); });
    for (const Disc& f : foam)
        picture.paint(around(f.at, f.r + 1), [&](V2 p) { return solid(mix(PALE, CREAM, 0.25f)) * cover(circle(p - f.at, f.r)); });
    for (const Disc& f : foam) {
        const V2 lit = f.at - V2{0.16f, 0.24f} * f.r;
        picture.paint(around(lit, f.r + 1), [&](V2 p) { return solid(CREAM) * cover(circle(p - lit, f.r * 0.82f)); });
    }
    foam.clear();
}

// A breaking wave, `size` high, its foot at `foot`; side -1 breaks to the left.
void breaker(Image& picture, V2 foot, float size, float side, uint32_t seed) {
    static const V2 back[] = {{-1.5f, 1.02f}, {-0.95f, 0.80f}, {-0.55f, 0.47f}, {-0.25f, 0.18f},
                              {0.06f, 0.02f}, {0.34f, 0.03f},  {0.56f, 0.17f},  {0.64f, 0.36f}};
    static const V2 front[] = {{1.7f, 1.02f},  {1.0f, 0.96f},  {0.50f, 0.86f}, {0.20f, 0.68f},
                               {0.10f, 0.48f}, {0.20f, 0.32f}, {0.40f, 0.27f}, {0.57f, 0.36f}};
    const auto at = [&](float across, float t) {
        const V2 p = along(back, t) * (1 - across) + along(front, t) * across;
        return foot + V2{p.x * side, p.y - 1} * size;
    };
    std::vector<V2> rim;
    for (int i = 0; i <= 40; ++i) rim.push_back(at(0, float(i) / 40));
    for (int i = 40; i >= 0; --i) rim.push_back(at(1, float(i) / 40));
    const float line = 1 + size / 260;
    picture.paint({foot.x - 1.8f * size, foot.y - size - 5, foot.x + 1.8f * size, foot.y + 0.04f * size}, [&](V2 p) {
        const float d = polygon(p, rim);
        return mix(solid(INK), solid(mix(BLUE, DEEP, smooth(0, size, foot.y - p.y))), cover(d + line)) *
               (cover(d) * smooth(0, 0.07f * size, foot.y - p.y));  // the foot melts into the sea
    });
    for (int k = 1; k < 15; ++k) {  // stripes run from the foot into the lip
        const float across = float(k) / 15 + 0.012f * (chance(k, 1, seed) - 0.5f);
        const Col colour = k % 3 == 0 ? PALE : k % 3 == 1 ? INK : mix(BLUE, PALE, 0.45f);
        for (int i = 0; i < 44; ++i) {
            const float t = float(i) / 44;
            const V2 a = at(across, t), b = at(across, t + 1.f / 44);
            const float width = size * (k % 3 == 0 ? 0.020f : 0.008f) * (0.35f + smooth(1, 0.2f, t)) * smooth(0, 0.12f, t);
            picture.paint({std::min(a.x, b.x) - 9, std::min(a.y, b.y) - 9, std::max(a.x, b.x) + 9, std::max(a.y, b.y) + 9},
                          [&](V2 p) { return solid(colour) * cover(stroke(p, a, b, width)); });
        }
    }
    std::vector<Disc> foam;
    for (int i = 0; i < 46; ++i) {  // spray
        const V2 out{0.35f + 0.75f * chance(i, 6, seed), 0.0f + 0.55f * chance(i, 7, seed)};
        foam.push_back({foot + V2{out.x * side, out.y - 1.04f} * size, size * 0.008f * (0.4f + chance(i, 8, seed))});
    }
    settle(picture, foam, line);
    for (int i = 0; i < 60; ++i) {  // the white back of the crest
        const float k = float(i) / 60, t = 0.5f + 0.5f * k;
        foam.push_back(
            {at(0.02f + 0.16f * k * chance(i, 2, seed), t), size * (0.006f + 0.034f * k * smooth(1.1f, 0.8f, k) * (0.5f + chance(i, 3, seed)))});
    }
    settle(picture, foam, line);
    for (int i = 0; i < 15; ++i) {  // fingers hang from the lip, the longest at its end
        const float k = float(i) / 14, t = mix(0.70f, 1.f, k);
        const V2 from = i % 3 == 2 ? at(0.3f, mix(0.84f, 1.f, k)) : at(0.92f, t);
        const float angle = mix(1.9f, 0.9f, k) + 0.5f * (chance(i, 4, seed) - 0.5f);
        finger(foam, from, side > 0 ? angle : PI - angle, size * mix(0.07f, 0.17f, k) * (0.75f + 0.5f * chance(i, 5, seed)), side * 0.22f, 2);
        settle(picture, foam, line * 0.8f);
    }
}

// Pieces hang in the wind as kites.
void kite(Image& picture, V2 at, float side, float lean, std::initializer_list<V2> cells, Col colour) {
    for (int i = 0; i < 60; ++i) {  // the tail
        const auto swing = [&](int k) {
            return at +
                   turn(V2{side * (1 + 0.5f * sine(float(k) * 0.33f) * float(k) / 60), side * (2.2f + float(k) * 0.11f)}, lean * (1 + float(k) / 40));
        };
        const V2 a = swing(i), b = swing(i + 1);
        picture.paint(around(a, 6), [&](V2 p) { return solid(CREAM) * (0.8f * cover(stroke(p, a, b, i % 12 > 8 ? 4.f : 1.3f))); });
    }
    for (const bool ink : {true, false})
        for (const V2 c : cells)
            picture.paint(around(at, side * 5), [&](V2 p) {
                const float d = box(turn(p - at, -lean) - c * side, {side / 2, side / 2}, 1);
                return ink ? solid(INK) * cover(d - 2) : mix(solid(INK), solid(colour), cover(d + 1)) * cover(d);
            });
}

}  // namespace

int main(int, char** argv) {
    Image picture(1920, 1080);
    const V2 moon{1430, 290};
    picture.paint(picture.all(), [&](V2 p) {
        const float wobble = 2.5f * noise(p * (1 / 60.f), 1);  // edges waver a little, as if cut by hand
        const V2 q = p + V2{wobble, -wobble};
        Col c = ramp({{0, INK}, {0.22f, DEEP}, {0.50f, BLUE * 0.9f}, {0.70f, mix(PALE, CREAM, 0.35f) * 0.62f}},
                     p.y / 1080 + 0.02f * noise({p.x / 300, p.y / 24}, 3));
        c = mix(c, RED, cover(circle(q - moon, 126)));
        const float x = std::fabs(q.x - 1010), d = 372 + 400 * (1 - fall(x / 360)) + 5 * noise({q.x / 24, 1}, 7) - q.y;  // the mountain
        if (d < 2) {
            const float snow = 470 + 60 * std::fabs(noise({q.x / 24, 0.5f}, 12)) + 80 * noise({q.x / 55, 3}, 13) - 0.3f * x;
            const Col rock = mix(DEEP, mix(BLUE, PALE, 0.3f), smooth(420, 800, q.y));
            const Col m = mix(mix(rock, CREAM, cover(q.y - snow)), INK, 0.8f * cover(std::fabs(q.y - snow) - 1));
            c = mix(mix(c, INK, cover(d - 2)), m, cover(d + 1));
        }
        return solid(c);
    });
    const Area mist[] = {{-60, 610, 620, 0},   {180, 640, 900, 0},  {1120, 600, 1700, 0}, {1290, 630, 2000, 0}, {1240, 360, 1640, 0},
                         {1380, 388, 1990, 0}, {640, 690, 1500, 0}, {-60, 300, 420, 0},   {60, 328, 640, 0}};
    for (const Area& m : mist) {  // bands of mist with round ends, as in old prints
        const V2 mid{(m.left + m.right) / 2, m.top}, half{(m.right - m.left) / 2, 14};
        picture.paint({m.left - 4, m.top - 20, m.right + 4, m.top + 20}, [&](V2 p) {
            const float d = box(p - mid, half, 14) + 0.8f * noise(p * (1 / 30.f), 14);
            return mix(solid(mix(PALE, CREAM, 0.45f) * 0.62f), solid(INK), 0.6f * cover(std::fabs(d + 1) - 0.8f)) * cover(d);
        });
    }
    picture.paint({0, 780, 1920, 1080}, [&](V2 p) {  // the open sea
        const float top = 800 + 7 * noise({p.x / 60, 2}, 41), near = (p.y - 780) / 300,
                    swell = (p.y - top + 14 * noise({p.x / 130, p.y / 60}, 42)) / (9 + 16 * near);
        const float line = std::fabs(fract(swell) - 0.5f) * (9 + 16 * near);
        return solid(mix(mix(BLUE, DEEP, near), mix(PALE, BLUE, near), 0.7f * cover(line - 1.2f - near))) * cover(top - p.y);
    });
    kite(picture, {1180, 150}, 22, 0.35f, {{-1, 0}, {0, 0}, {1, 0}, {0, 1}}, RED);
    kite(picture, {905, 205}, 15, 0.3f, {{0, -1}, {0, 0}, {1, 0}, {1, 1}}, mix(PALE, CREAM, 0.5f));
    kite(picture, {1730, 120}, 19, 0.4f, {{0, -1}, {0, 0}, {0, 1}, {1, 1}}, hex(0xb98a35));
    breaker(picture, {1560, 960}, 210, -1, 3);
    breaker(picture, {640, 1000}, 200, 1, 4);
    breaker(picture, {1790, 1110}, 430, -1, 5);
    breaker(picture, {130, 1100}, 800, 1, 6);
    picture.paint(
        picture.all(),
        [&](V2 p) {  // grain of the block and fibres of the paper
            const float wood = noise({p.x / 260, p.y / 3.2f + 6 * noise(p * (1 / 300.f), 20)}, 21),
                        fibre = noise({p.x / 3, p.y / 14}, 22) * noise(p * (1 / 5.f), 23);
            const float k = 0.96f + 0.09f * wood + 0.14f * fibre;
            return Col{k, k, k, 1};
        },
        Blend::multiply);
    develop(picture, {.exposure = 0.82f, .vignette = 0.45f, .grain = 0.02f, .ink = true});
    save(picture, argv[2]);
}
