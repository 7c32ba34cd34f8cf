// Skins for blocks: each has a grey layer, which the game multiplies with the block's colour, and a white one with the
// highlights. Also the capsules of the ball mode, and a petal.
#include "painter.h"

namespace {

constexpr int SIZE = 192, BIG = SIZE * 2;

struct Layers {
    Col body, shine;  // the game multiplies `body` with the block's colour and lays `shine` over it
};
Col grey(float v, float a = 1) { return Col{v, v, v, 1} * a; }

// The cut edges around a block's face. `in`: 0 to 1 across the edge; `lit`: how much that side faces the lamp.
struct Edge {
    float in, lit;
};
Edge edge(V2 q, float wide) {
    const float in = 0.97f - std::max(std::fabs(q.x), std::fabs(q.y)), side = smooth(-0.02f, 0.02f, std::fabs(q.x) - std::fabs(q.y));
    return {in / wide, mix(q.y < 0 ? 1.f : 0.12f, q.x < 0 ? 0.75f : 0.25f, side)};
}
float block(V2 q) { return box(q, {0.97f, 0.97f}, 0.14f); }

Layers chrome(V2 q) {  // a rounded bar of metal: sky above, a dark horizon, ground below
    const float in = -block(q), t = clamp01(in / 0.34f), up = std::sqrt(1 - (1 - t) * (1 - t));
    const bool side = std::fabs(q.x) > std::fabs(q.y);
    const V3 n = unit({side ? std::copysign(1 - up, q.x) : 0, side ? 0 : std::copysign(1 - up, q.y), 0.25f + up});
    const float look = n.y * 0.75f + 0.26f * q.y + 0.04f * sine(q.x * 2.2f + 1);
    const Col metal = ramp({{-0.7f, grey(0.95f)},
                            {-0.10f, grey(0.62f)},
                            {0.015f, grey(0.95f)},
                            {0.03f, grey(0.10f)},
                            {0.12f, grey(0.34f)},
                            {0.45f, grey(0.85f)},
                            {0.8f, grey(0.3f)}},
                           look);
    const float streak =
        smooth(0.05f, 0, std::fabs(q.x + q.y * 0.8f + 0.62f) - 0.10f) + 0.6f * smooth(0.03f, 0, std::fabs(q.x + q.y * 0.8f + 0.34f) - 0.03f);
    const float top = smooth(0.035f, 0, std::fabs(in - 0.10f)) * smooth(0, -0.6f, q.x + q.y);
    return {metal, grey(1, std::min(0.42f * streak * smooth(0.12f, 0.2f, in) + 0.75f * top, 1.f))};
}

// A gem cut in steps: flat facets on four sides, narrow ones at the corners. The back shows through the flat top.
Layers crystal(V2 q) {
    const V2 m{std::fabs(q.x), std::fabs(q.y)};
    const float corner = (m.x + m.y) * 0.60f, side = std::max(m.x, m.y), r = std::max(side, corner), table = 0.47f, step = 0.74f, px = 0.012f;
    const V2 out = corner > side ? V2{std::copysign(0.707f, q.x), std::copysign(0.707f, q.y)}
                   : m.x > m.y   ? V2{std::copysign(1.f, q.x), 0}
                                 : V2{0, std::copysign(1.f, q.y)};
    const float lit = 0.5f + 0.5f * dot(out, V2{-0.5f, -0.85f});
    const float facet = mix(0.24f, 0.98f, lit) * (r > step ? 0.82f : 1.f) + (r > step ? 0.12f * (1 - lit) : 0.f);
    const bool cross = std::fabs(m.x - m.y) < 0.10f, star = m.x + m.y < 0.30f;
    const float seen = 0.50f + (cross ? 0.16f : 0.f) + (star ? 0.26f : 0.f) + (q.x + q.y < 0 ? 0.18f : 0.f);
    const float v = mix(seen, facet, smooth(table - px, table + px, r));
    const float lines = halo(std::fabs(r - table), 0.012f) + 0.5f * halo(std::fabs(r - step), 0.010f) +
                        0.5f * halo(std::fabs(corner - side), 0.010f) * (r > table ? 1.f : 0.f);
    const V2 g = q - V2{-0.40f, -0.42f};
    const float glint = fall(std::fabs(g.x) * 26 + std::fabs(g.y) * 3.6f) + fall(std::fabs(g.y) * 26 + std::fabs(g.x) * 3.6f);
    return {grey(v), grey(1, clamp01(0.5f * lines * (0.3f + 0.7f * lit) + 0.9f * glint))};
}

Layers ice(V2 q) {  // clear inside, frosted at the rim, cracks that catch the light
    const float in = -block(q), frost = smooth(0.30f, 0.0f, in + 0.10f * cloud(q * 4, 4, 5));
    const Cell crack = cell(q * 1.25f + V2{0.15f * noise(q * 3, 7), 0.15f * noise(q * 3, 8)}, 23);
    const float depth = 0.46f + 0.22f * cloud(q * 1.3f, 4, 3) - 0.16f * (q.x + q.y) + 0.16f * float(crack.id & 255) / 255;
    const Edge e = edge(q, 0.14f);
    const float v = mix(depth, mix(0.35f, 1.0f, e.lit), e.in < 1 ? 0.75f : 0.45f * frost);
    const float line = halo(crack.edge, 0.018f) * smooth(0.05f, 0.2f, in);
    const V2 b = q - V2{0.28f, 0.30f};
    float bubbles = 0;
    for (int i = 0; i < 7; ++i) {
        const V2 at{chance(i, 1, 4) * 0.9f - 0.4f, chance(i, 2, 4) * 0.9f - 0.4f};
        const float r = 0.03f + 0.05f * chance(i, 3, 4);
        bubbles += 0.5f * smooth(0.018f, 0, std::fabs(length(b - at) - r)) * (b.x + b.y < at.x + at.y ? 1.f : 0.3f);
    }
    const float shine = smooth(0.03f, 0, box(turn(q - V2{-0.42f, -0.42f}, -0.6f), {0.26f, 0.06f}, 0.06f));
    return {grey(v), grey(1, clamp01(0.42f * line + 0.62f * smooth(0.26f, 0.06f, in + 0.05f * cloud(q * 4, 4, 5)) * (0.55f + 0.45f * e.lit) +
                                     0.25f * bubbles + 0.6f * shine))};
}

Layers magma(V2 q) {  // plates of dark crust; the block's colour glows between them, and is white where it is hottest
    const Edge e = edge(q, 0.13f);  // a rim of warm stone keeps the block square when it is small
    const Cell plate = cell(q * 0.95f + V2{0.35f, 0.1f}, 12);
    const float in = -block(q), crack = plate.edge - 0.09f, stone = 0.10f + 0.05f * cloud(q * 4, 4, 9) + 0.06f * chance(int(plate.id % 97), 3);
    const float melt = smooth(0.05f, -0.03f, crack), rim = e.in < 1 ? mix(0.30f, 0.78f, e.lit) : 0;
    return {grey(std::max(rim, mix(stone + 0.30f * halo(crack, 0.10f), 1, melt))),
            Col{1, 0.88f, 0.6f, 1} * (0.55f * smooth(0, -0.08f, crack) * smooth(0.10f, 0.2f, in))};
}

Image skin(Layers (*material)(V2), bool shine) {
    Image out(BIG, BIG);
    out.paint(out.all(), [&](V2 p) {
        const V2 q = (p - V2{BIG / 2, BIG / 2}) * (2.f / BIG);
        const Layers l = material(q);
        return (shine ? l.shine : solid(l.body)) * cover(block(q) * BIG / 2);
    });
    return out.scaled(SIZE, SIZE);
}

// Signs of the capsules, unit as for the special blocks.
float capsule_sign(const std::string& name, V2 p) {
    const auto line = [&](V2 a, V2 b, float w) { return stroke(p, a, b, w); };
    if (name == "laser")
        return std::min({line({-0.8f, 0.82f}, {0.8f, 0.82f}, 0.36f), line({0, 0.7f}, {0, -0.2f}, 0.34f),  // a beam from the paddle, and where it hits
                         stroke({std::fabs(p.x), p.y}, {0.34f, -0.42f}, {0.62f, -0.82f}, 0.24f), line({0, -0.62f}, {0, -0.98f}, 0.24f),
                         stroke({std::fabs(p.x), p.y}, {0.5f, -0.05f}, {0.88f, -0.18f}, 0.24f)});
    if (name == "break") {  // a block in two halves
        const float crack = std::fabs(p.x + (p.y < -0.25f ? 0.35f + p.y : p.y < 0.25f ? -(p.y - 0.15f) * 0.9f : p.y - 0.45f) * 0.8f);
        return std::max(box(p, {0.85f, 0.85f}, 0.14f), 0.13f - crack);
    }
    if (name == "multi")
        return std::min({circle(p - V2{0, -0.48f}, 0.40f), circle(p - V2{-0.52f, 0.42f}, 0.40f), circle(p - V2{0.52f, 0.42f}, 0.40f)});
    if (name == "slow") return std::min({std::fabs(circle(p, 0.78f)) - 0.14f, line({0, 0}, {0, -0.45f}, 0.25f), line({0, 0}, {0.32f, 0.18f}, 0.25f)});
    if (name == "ammo") {
        const auto shell = [&](float x) {
            return std::min(box(p - V2{x, 0.25f}, {0.22f, 0.62f}, 0.06f),
                            std::max(circle({(p.x - x) * 1.9f, p.y + 0.38f}, 0.44f) * 0.6f, p.y + 0.3f));
        };
        return std::min({shell(-0.62f), shell(0), shell(0.62f)});
    }
    if (name == "life") {
        const V2 m{std::fabs(p.x), p.y};
        return join(circle(m - V2{0.40f, -0.28f}, 0.46f), polygon(p, {{-0.80f, -0.05f}, {0.80f, -0.05f}, {0, 0.88f}}), 0.08f);
    }
    float d = 1;  // rubber: a spring
    for (int i = 0; i < 4; ++i) {
        const float y = 0.78f - 0.42f * float(i);
        d = std::min({d, line({-0.55f, y}, {0.55f, y - 0.14f}, 0.22f), i < 3 ? line({0.55f, y - 0.14f}, {-0.55f, y - 0.42f}, 0.13f) : 1.f});
    }
    return d;
}

Image capsule(const std::string& name) {  // tinted by the game: light grey, its sign dark
    const int w = 216, h = 144;
    Image out(w * 2, h * 2);
    const Studio studio = even_light(hex(0xffffff) * 1.9f, hex(0xffffff) * 0.45f, hex(0xffffff) * 0.25f);
    const auto pill = [](V2 q) { return box(q, {1.46f, 0.96f}, 0.94f); };
    const auto height = [&](V2 q) {
        const float t = 1 - clamp01(-pill(q) / 0.75f), band = std::fabs(q.x) - 0.86f;
        return 0.62f * std::sqrt(1 - t * t) - 0.05f * smooth(-0.03f, 0.03f, band) + 0.03f * halo(std::fabs(band), 0.04f);
    };
    out.paint(out.all(), [&](V2 p) {
        const V2 q = (p - V2{float(w), float(h)}) * (1 / float(h));
        const float d = pill(q), sign = capsule_sign(name, q * (1 / 0.60f)) * 0.60f;
        const V3 n = relief(height, q, 0.01f);
        const bool cap = std::fabs(q.x) > 0.86f;
        Col c = studio.lit(n, {0, 0, 1}, {hex(cap ? 0x9a9a9a : 0xf4f4f4), 0.8f, 0, 0.18f}, 1, 1);
        c = mix(c, hex(0x1c1c1c), cover(sign * float(h), 2)) +
            light(hex(0xffffff), 0.5f * halo(std::fabs(sign - 0.035f), 0.015f) * (q.x + q.y > 0 ? 1.f : 0.f));
        c = mix(c, hex(0x000000), 0.55f * smooth(-0.07f, -0.02f, d));
        return solid({clamp01(c.r), clamp01(c.g), clamp01(c.b), 1}) * cover(d * float(h));
    });
    return out.scaled(w, h);
}

Image petal() {  // a cherry's petal with a notch at its end and veins, tinted by the game
    const int size = 64;
    Image out(size * 4, size * 4);
    out.paint(out.all(), [&](V2 p) {
        const V2 q = turn((p - V2{size * 2, size * 2}) * (1.f / (size * 2)), 0.5f);
        const float half = 0.52f * std::sqrt(std::max(0.f, 1 - (q.y + 0.12f) * (q.y + 0.12f) / 0.62f)) * mix(1.1f, 0.55f, smooth(-0.6f, 0.8f, q.y));
        const float d = std::max(std::fabs(q.x) - half, 0.13f - std::fabs(q.x) * 1.1f - (q.y + 0.86f));
        const float vein = halo(std::fabs(fract(q.x / (0.30f + 0.25f * (0.8f - q.y)) * 2.5f + 0.5f) - 0.5f), 0.06f);
        const float v = mix(1.0f, 0.72f, smooth(-0.5f, 0.9f, q.y)) - 0.10f * vein - 0.16f * smooth(0.1f, 0.5f, q.x);
        return solid(grey(v)) * (0.95f * cover(d * size * 2, 3));
    });
    return out.scaled(size, size);
}

}  // namespace

int main(int, char** argv) {
    const std::string name = stem(argv[1]);
    const struct {
        const char* name;
        Layers (*material)(V2);
    } materials[] = {{"chrome", chrome}, {"crystal", crystal}, {"ice", ice}, {"magma", magma}};
    for (const auto& m : materials)
        if (name.starts_with(m.name)) save(skin(m.material, name.ends_with("_spec")), argv[2]);
    if (name.starts_with("cap_")) save(capsule(name.substr(4)), argv[2]);
    if (name == "petal") save(petal(), argv[2]);
}
