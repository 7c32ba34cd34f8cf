// The star gods: great heads of night stone and gold before their stars. Each has three pictures of one size that lie over each
// other: at rest, breathing in (_b), and roaring (_roar).
#include "stars.h"
#include "toys.h"

namespace {

constexpr int W = 1032, H = 576;
enum Part { BODY, GOLD, SECOND, GLOW, BONE, DARK };
enum class Element { fire, earth, air, water, cosmic };

float rage;  // 0 at rest, 0.35 breathing in, 1 roaring

struct God {
    const char* name;
    int sign;  // in the order of the year; 12: all of them
    Element element;
    Col accent, body, second;
    Nearest (*shape)(V3 p);
    V2 eye{0.40f, -0.06f};             // from the middle; x 0: no eyes are drawn
    float mouth = 0.44f, wide = 0.4f;  // where it opens, and how far; 0: it has none
};

float chain(V3 p, std::initializer_list<V3> joints, float from, float to) {  // a horn or a tail that grows thinner
    float d = 9, at = 0;
    const float n = float(joints.size() - 1);
    for (const V3* b = joints.begin() + 1; b != joints.end(); ++b, ++at)
        d = std::min(d, rod(p, b[-1], *b, mix(from, to, at / n), mix(from, to, (at + 1) / n)));
    return d;
}
float ring(V3 p, float radius, float thick) { return length(V2{length(V2{p.x, p.y}) - radius, p.z}) - thick; }
V3 around(V3 p, int count, float shift = 0) {  // folds the circle about the view's axis onto one of `count` places, at its right
    const float step = 2 * PI / float(count), a = (whole(angle({p.x, p.y}) / step + 0.5f - shift) + shift) * step;
    return turned_z(p, -a);
}
float jaw(V3 p, float y, float wide = 0.40f) {  // what a roaring mouth takes away
    return rage < 0.5f ? 9.f : brick(p - V3{0, y, 0.95f}, {wide, 0.20f, 0.55f}, 0.12f);
}
float fangs(V3 p, float y, float wide = 0.40f) {
    if (rage < 0.5f) return 9;
    const V3 m = mirrored(p);
    return std::min({rod(m, {wide * 0.72f, y - 0.20f, 0.62f}, {wide * 0.70f, y + 0.02f, 0.66f}, 0.075f, 0.012f),
                     rod(m, {wide * 0.25f, y - 0.20f, 0.66f}, {wide * 0.25f, y - 0.08f, 0.68f}, 0.06f, 0.012f),
                     rod(m, {wide * 0.5f, y + 0.21f, 0.62f}, {wide * 0.5f, y + 0.04f, 0.64f}, 0.065f, 0.012f)});
}

Nearest aries(V3 p) {
    const V3 m = mirrored(p);
    float d = join(head(p, {0.68f, 0.84f, 0.70f}, 0.32f), brick(p - V3{0, 0.48f, 0.50f}, {0.46f, 0.40f, 0.40f}, 0.22f), 0.15f);
    d = std::max(d, -jaw(p, 0.58f, 0.30f));
    float wool = 9;
    for (int i = 0; i < 3; ++i) wool = std::min(wool, ball(m - V3{0.26f * float(i), -0.80f + 0.06f * float(i * i), 0.35f}, 0.23f));
    const float horn = chain(m,
                             {{0.50f, -0.62f, 0},
                              {0.85f, -0.92f, -0.1f},
                              {1.25f, -0.72f, -0.1f},
                              {1.40f, -0.28f, 0},
                              {1.20f, 0.14f, 0.12f},
                              {0.88f, 0.16f, 0.22f},
                              {0.80f, -0.12f, 0.3f},
                              {0.98f, -0.26f, 0.34f}},
                             0.30f, 0.07f);
    return Nearest(BODY, d)
        .or_part(SECOND, wool)
        .or_part(GOLD, horn - 0.018f * std::fabs(sine(18 * (p.y + 0.4f * m.x))))
        .or_part(BONE, fangs(p, 0.58f, 0.30f));
}
Nearest taurus(V3 p) {
    const V3 m = mirrored(p);
    float d = join(head(p, {0.92f, 0.72f, 0.70f}, 0.30f), brick(p - V3{0, 0.44f, 0.56f}, {0.62f, 0.34f, 0.42f}, 0.24f), 0.14f);
    d = join(d, rod(m, {0.85f, -0.30f, 0}, {1.26f, -0.20f, 0.05f}, 0.18f, 0.08f), 0.1f);
    d = std::max(d, -jaw(p, 0.60f));
    const float horns = chain(m, {{0.62f, -0.62f, 0}, {1.10f, -0.72f, 0}, {1.42f, -0.98f, 0.08f}, {1.40f, -1.34f, 0.15f}}, 0.24f, 0.03f);
    const float nose = ring(p - V3{0, rage > 0.5f ? 0.46f : 0.66f, 1.02f}, 0.17f, 0.045f),
                brow = brick(p - V3{0, -0.52f, 0.66f}, {0.62f, 0.09f, 0.12f}, 0.05f);
    return Nearest(BODY, d).or_part(GOLD, std::min({horns, nose, brow})).or_part(BONE, fangs(p, 0.60f));
}
Nearest cancer(V3 p) {
    const V3 m = mirrored(p);
    float d = brick(V3{p.x, p.y - 0.26f, p.z}, {1.06f, 0.56f, 0.66f}, 0.46f);
    d = std::max(d, -jaw(p, 0.46f, 0.36f));
    for (int i = 0; i < 3; ++i)
        d = join(d,
                 chain(m, {{0.8f, 0.45f + 0.12f * float(i), -0.1f}, {1.28f, 0.42f + 0.22f * float(i), 0}, {1.42f, 0.72f + 0.2f * float(i), 0.1f}},
                       0.12f, 0.03f),
                 0.05f);
    const V3 c = turned_z(m - V3{1.22f, -0.62f, 0.2f}, -0.35f - 0.25f * rage);
    const float claw = std::max(
        length(V3{c.x * 1.3f, c.y, c.z * 1.5f}) * 0.75f - 0.40f,
        -slab(polygon({c.x, c.y}, std::array<V2, 3>{{{0, 0.05f}, {0.26f + 0.1f * rage, -0.8f}, {-0.22f - 0.1f * rage, -0.8f}}}), c.z, 0.6f, 0.02f));
    const float arm = chain(m, {{0.85f, 0.05f, 0.1f}, {1.28f, 0.0f, 0.2f}, {1.22f, -0.40f, 0.2f}}, 0.17f, 0.13f);
    return Nearest(BODY, join(d, arm, 0.06f))
        .or_part(GOLD, std::min(claw, brick(p - V3{0, -0.20f, 0.40f}, {0.50f, 0.05f, 0.12f}, 0.04f)))
        .or_part(SECOND, rod(m, {0.30f, -0.20f, 0.2f}, {0.40f, -0.64f, 0.3f}, 0.09f, 0.08f))
        .or_part(GLOW, ball(m - V3{0.41f, -0.76f, 0.32f}, 0.17f + 0.03f * rage))
        .or_part(BONE, fangs(p, 0.46f, 0.36f));
}
Nearest gemini(V3 p) {
    const V3 m = turned_y(mirrored(p) - V3{0.66f, 0.10f, 0}, -0.35f);
    float d = head(m, {0.56f, 0.76f, 0.52f}, 0.30f);
    d = std::max(d, rage > 0.5f ? -brick(m - V3{0, 0.44f, 0.6f}, {0.22f, 0.17f, 0.4f}, 0.12f) : -9.f);
    const V2 eye = turn({std::fabs(m.x) - 0.24f, m.y + 0.08f}, 0.22f);
    const float light = slab(box(eye, {0.17f, 0.065f + 0.035f * rage}, 0.04f), m.z - 0.51f, 0.05f, 0.01f),
                socket = slab(box(eye, {0.22f, 0.115f + 0.035f * rage}, 0.07f), m.z - 0.50f, 0.035f, 0.01f);
    const V2 lip{m.x, p.x < 0 ? m.y - 0.26f : 0.62f - m.y};  // one smiles, one does not
    const float mouth = rage > 0.5f ? 9.f : slab(std::max(std::fabs(length(lip) - 0.22f) - 0.026f, 0.10f - lip.y), m.z - 0.50f, 0.04f, 0.01f);
    d = join(d, rod(m, {0, -0.16f, 0.44f}, {0, 0.14f, 0.54f}, 0.05f, 0.09f), 0.08f);
    const float crest =
        std::min(chain(mirrored(p), {{0.16f, -0.55f, 0.2f}, {0.62f, -0.80f, 0.2f}, {1.24f, -0.62f, 0}, {1.42f, -0.98f, 0}}, 0.10f, 0.04f),
                 slab(box(turn({p.x, p.y + 0.92f}, PI / 4), {0.17f, 0.17f}), p.z - 0.2f, 0.12f, 0.03f));
    return Nearest(p.x < 0 ? BODY : SECOND, d).or_part(DARK, std::min(socket, mouth)).or_part(GLOW, light).or_part(GOLD, crest);
}
Nearest leo(V3 p) {
    const V3 m = mirrored(p), a = around(V3{p.x, p.y + 0.02f, p.z}, 16), b = around(V3{p.x, p.y + 0.02f, p.z}, 16, 0.5f);
    float d = join(head(p, {0.72f, 0.70f, 0.70f}, 0.30f), ball(V3{(m.x - 0.18f) * 0.9f, p.y - 0.34f, p.z - 0.64f}, 0.26f), 0.06f);
    d = std::max(join(d, ball(m - V3{0.58f, -0.68f, 0.1f}, 0.22f), 0.06f), -jaw(p, 0.56f, 0.32f));
    const float mane = brick(turned_y(a - V3{1.06f, 0, -0.12f}, 0.2f), {0.30f + 0.08f * rage, 0.155f, 0.20f}, 0.06f),
                under = brick(b - V3{1.26f, 0, -0.34f}, {0.32f + 0.12f * rage, 0.17f, 0.16f}, 0.05f);
    return Nearest(BODY, d)
        .or_part(GOLD, std::min(mane, ball(V3{p.x * 0.8f, (p.y - 0.16f) * 1.3f, p.z - 0.88f}, 0.11f)))
        .or_part(SECOND, under)
        .or_part(BONE, fangs(p, 0.56f, 0.32f));
}
Nearest virgo(V3 p) {
    const V3 m = mirrored(p), l = around(V3{p.x, (p.y + 0.42f) * 1.9f, p.z}, 18);
    float d = std::max(head(V3{p.x * mix(1, 1.14f, smooth(0, 0.8f, p.y)), p.y, p.z}, {0.64f, 0.80f, 0.62f}, 0.46f) * 0.9f, -jaw(p, 0.48f, 0.18f));
    const float hair =
        std::min(std::max(head(p - V3{0, -0.10f, -0.16f}, {0.90f, 0.92f, 0.62f}, 0.50f), p.z - 0.34f),
                 std::min(chain(m, {{0.74f, -0.3f, 0.1f}, {0.86f, 0.3f, 0.15f}, {0.78f, 0.8f, 0.15f}, {0.84f, 1.3f, 0.1f}}, 0.22f, 0.10f),
                          chain(m, {{0.86f, -0.2f, -0.1f}, {1.02f, 0.35f, -0.1f}, {0.98f, 0.8f, -0.1f}, {1.10f, 1.15f, -0.1f}}, 0.20f, 0.06f)));
    const float leaf = length(V3{(l.x - 0.86f) * 0.9f, l.y * 1.4f, (l.z - 0.34f) * 1.3f}) * 0.6f - 0.085f;
    const float star = slab(box(turn({p.x, p.y + 0.62f}, PI / 4), {0.12f, 0.12f}), p.z - 0.62f, 0.07f, 0.02f);
    return Nearest(BODY, d).or_part(SECOND, hair).or_part(GOLD, leaf).or_part(GLOW, star);
}
Nearest libra(V3 p) {
    const V3 m = mirrored(p);
    float d =
        std::max(head(V3{p.x * mix(1, 1.2f, smooth(0, 0.8f, p.y)), p.y - 0.12f, p.z}, {0.60f, 0.74f, 0.58f}, 0.34f) * 0.9f, -jaw(p, 0.56f, 0.20f));
    const float sway = 0.10f * rage * (p.x > 0 ? 1.f : -1.f);
    const float beam =
        std::min(rod(m, {0, -0.98f, 0}, {1.42f, -0.86f + sway, 0}, 0.075f, 0.05f), rod(p, {0, -0.55f, 0.1f}, {0, -1.20f, 0}, 0.12f, 0.07f));
    const V3 pan = m - V3{1.40f, 0.06f + sway, 0};
    const float cords = std::min(rod(m, {1.42f, -0.86f + sway, 0}, {1.70f, 0.02f + sway, 0}, 0.016f, 0.016f),
                                 rod(m, {1.42f, -0.86f + sway, 0}, {1.10f, 0.02f + sway, 0}, 0.016f, 0.016f));
    const float bowl = std::max(std::fabs(length(V3{pan.x, pan.y + 0.08f, pan.z}) - 0.34f) - 0.03f, -pan.y - 0.02f);
    return Nearest(BODY, d)
        .or_part(GOLD, std::min({beam, cords, bowl, std::max(head(p - V3{0, 0.04f, -0.05f}, {0.68f, 0.74f, 0.56f}, 0.34f), p.y + 0.36f)}))
        .or_part(GLOW, brick(turned_y(pan - V3{0, -0.10f, 0}, 0.6f), {0.13f, 0.13f, 0.13f}, 0.03f));
}
Nearest scorpio(V3 p) {
    const V3 m = mirrored(p);
    float d = std::max(head(p - V3{0, 0.36f, 0.1f}, {0.84f, 0.50f, 0.62f}, 0.30f), -jaw(p - V3{0, 0, 0.1f}, 0.60f, 0.32f));
    float tail = 9;
    for (int i = 0; i < 9; ++i) {  // links that rise behind the head and bend over it
        const float t = float(i) / 8, a = mix(0.5f, -2.35f, t), r = mix(0.95f, 0.78f, t);
        tail = std::min(tail, brick(turned_z(p - V3{0.28f + r * cosine(a), -0.42f + r * sine(a), mix(-0.6f, 0.15f, t)}, -a),
                                    {0.20f - 0.05f * t, 0.17f - 0.03f * t, 0.20f - 0.05f * t}, 0.07f));
    }
    const float sting = chain(p, {{-0.30f, -0.98f, 0.2f}, {-0.62f, -0.86f, 0.4f}, {-0.66f, -0.52f - 0.1f * rage, 0.62f}}, 0.17f, 0.02f);
    const V3 c = turned_z(m - V3{1.30f, 0.18f, 0.35f}, -0.2f);
    const float claw =
        std::max(length(V3{c.x * 1.4f, c.y, c.z * 1.5f}) * 0.72f - 0.33f,
                 -slab(polygon({c.x, c.y}, std::array<V2, 3>{{{0.02f, 0.04f}, {0.20f + 0.08f * rage, -0.7f}, {-0.16f - 0.08f * rage, -0.7f}}}), c.z,
                       0.6f, 0.02f));
    return Nearest(BODY, join(d, chain(m, {{0.7f, 0.5f, 0.1f}, {1.16f, 0.72f, 0.2f}, {1.28f, 0.42f, 0.3f}}, 0.15f, 0.12f), 0.06f))
        .or_part(SECOND, std::min(tail, claw))
        .or_part(GLOW, sting)
        .or_part(BONE, fangs(p - V3{0, 0, 0.1f}, 0.60f, 0.32f))
        .or_part(GOLD, brick(p - V3{0, -0.02f, 0.60f}, {0.44f, 0.06f, 0.14f}, 0.04f));
}
Nearest sagittarius(V3 p) {
    const V3 m = mirrored(p);
    const float hood = std::max(join(head(p, {0.90f, 0.86f, 0.70f}, 0.44f), rod(p, {0, -0.6f, 0}, {0, -1.12f, -0.2f}, 0.5f, 0.06f), 0.2f),
                                -slab(box({p.x, p.y - 0.10f}, {0.62f, 0.62f}, 0.34f), p.z - 0.9f, 0.62f, 0.1f));
    const float face = std::max(head(p - V3{0, 0.08f, 0.02f}, {0.70f, 0.66f, 0.58f}, 0.30f), -jaw(p - V3{0, 0, -0.1f}, 0.46f, 0.26f));
    const float limb = chain(m, {{0, -1.02f, -0.5f}, {0.60f, -1.10f, -0.5f}, {1.22f, -0.72f, -0.5f}, {1.58f, -0.05f, -0.5f}, {1.72f, 0.02f, -0.5f}},
                             0.10f, 0.04f),
                cord = rod(m, {0, 0.50f + 0.2f * rage, -0.5f}, {1.64f, 0, -0.5f}, 0.014f, 0.014f);
    const float arrow =
        std::min(rod(p, {0, 0.4f, -0.45f}, {0, -1.32f, -0.45f}, 0.035f, 0.035f),
                 slab(polygon({p.x, p.y}, std::array<V2, 3>{{{0, -1.62f}, {0.15f, -1.28f}, {-0.15f, -1.28f}}}), p.z + 0.45f, 0.06f, 0.02f));
    return Nearest(DARK, face)
        .or_part(BODY, hood)
        .or_part(GOLD, std::min({limb, cord, slab(std::fabs(box({p.x, p.y - 0.10f}, {0.64f, 0.64f}, 0.35f)) - 0.035f, p.z - 0.62f, 0.07f, 0.03f)}))
        .or_part(GLOW, arrow);
}
Nearest capricorn(V3 p) {
    const V3 m = mirrored(p);
    float d = join(head(p - V3{0, -0.05f, 0}, {0.62f, 0.78f, 0.66f}, 0.28f), brick(p - V3{0, 0.48f, 0.48f}, {0.38f, 0.38f, 0.38f}, 0.18f), 0.14f);
    d = std::max(join(d, rod(m, {0.55f, -0.30f, 0}, {1.10f, -0.12f, 0.05f}, 0.16f, 0.05f), 0.08f), -jaw(p, 0.56f, 0.26f));
    const float horn =
        chain(m, {{0.30f, -0.70f, 0.1f}, {0.46f, -1.08f, 0}, {0.78f, -1.32f, -0.2f}, {1.16f, -1.30f, -0.3f}, {1.40f, -1.06f, -0.3f}}, 0.21f, 0.04f) -
        0.022f * std::fabs(sine(20 * (p.y - 0.6f * m.x)));
    const float beard = chain(p, {{0, 0.78f, 0.55f}, {0, 1.10f, 0.55f}, {0.04f, 1.38f, 0.5f}}, 0.20f, 0.02f);
    return Nearest(BODY, d)
        .or_part(GOLD, horn)
        .or_part(SECOND, beard)
        .or_part(BONE, fangs(p, 0.56f, 0.26f))
        .or_part(GLOW, slab(box(turn({p.x, p.y + 0.50f}, PI / 4), {0.10f, 0.10f}), p.z - 0.64f, 0.06f, 0.02f));
}
Nearest aquarius(V3 p) {
    const V3 m = mirrored(p);
    float d =
        std::max(head(V3{p.x * mix(1, 1.16f, smooth(0, 0.8f, p.y)), p.y - 0.08f, p.z}, {0.64f, 0.76f, 0.62f}, 0.38f) * 0.9f, -jaw(p, 0.54f, 0.22f));
    float water = std::max(head(p - V3{0, -0.10f, -0.14f}, {0.84f, 0.84f, 0.62f}, 0.46f), p.z - 0.32f);
    for (int i = 0; i < 3; ++i) {
        const float x = 0.70f + 0.20f * float(i), w = 0.08f * sine(float(i) * 2.1f + 1);
        water = join(water,
                     chain(m,
                           {{x * 0.8f, -0.5f + 0.2f * float(i), -0.1f},
                            {x + 0.08f + w, 0.15f, 0},
                            {x - 0.04f, 0.65f, 0.05f},
                            {x + 0.06f + w, 1.3f - 0.15f * float(i), 0}},
                           0.18f, 0.08f),
                     0.08f);
    }
    const V3 j = turned_z(p - V3{0.0f, -1.10f, -0.05f}, -1.0f);  // the jar that never runs dry
    const float jar = std::max(std::min(length(V3{j.x, j.y * 0.85f, j.z}) - 0.34f, rod(j, {0, -0.3f, 0}, {0, -0.52f, 0}, 0.16f, 0.21f)),
                               -rod(j, {0, -0.4f, 0}, {0, -0.8f, 0}, 0.13f, 0.16f));
    const float stream = chain(p, {{0.42f, -1.40f, 0}, {0.82f, -1.34f, 0}, {1.04f, -0.95f, 0}, {1.02f, -0.4f, 0}}, 0.08f, 0.14f);
    return Nearest(BODY, d).or_part(SECOND, water).or_part(GOLD, jar).or_part(GLOW, stream);
}
Nearest pisces(V3 p) {  // two fishes that circle one star
    const bool upper = p.y + 0.35f * p.x < 0;
    const V3 q = turned_z(upper ? p : V3{-p.x, -p.y, p.z}, 0.18f) - V3{0.05f, -0.60f, 0};
    const float bend = q.y - 0.32f * q.x * q.x * 0.8f;
    float d = length(V3{(q.x + 0.15f) * 0.62f, bend * 1.25f, q.z * 1.1f}) - 0.50f;
    d = std::max(d * 0.8f, rage > 0.5f
                               ? -slab(polygon({q.x, bend}, std::array<V2, 3>{{{-0.55f, 0.06f}, {-1.3f, -0.22f}, {-1.3f, 0.34f}}}), q.z, 0.7f, 0.02f)
                               : -9.f);
    const float tail = slab(polygon({q.x, bend}, std::array<V2, 4>{{{0.48f, 0}, {1.20f, -0.42f}, {1.02f, 0}, {1.20f, 0.42f}}}) - 0.02f, q.z, 0.08f,
                            0.04f),
                fin = slab(polygon({q.x, bend}, std::array<V2, 3>{{{-0.35f, -0.36f}, {0.40f, -0.28f}, {0.30f, -0.74f}}}) - 0.02f, q.z, 0.07f, 0.04f);
    const V3 at{q.x + 0.58f, bend + 0.10f, std::fabs(q.z) - 0.34f};
    const float eye = ball(at, 0.125f + 0.02f * rage), lid = ball(at + V3{0, 0, 0.09f}, 0.175f),
                gill = slab(std::max(std::fabs(length(V2{q.x + 0.72f, bend}) - 0.44f) - 0.022f, -q.x - 0.42f), q.z, 0.60f, 0.02f),
                side = slab(polygon({q.x, bend}, std::array<V2, 3>{{{-0.16f, 0.06f}, {0.30f, 0.34f}, {0.26f, 0.02f}}}) - 0.03f,
                            std::fabs(q.z) - 0.46f, 0.05f, 0.03f);
    return Nearest(upper ? BODY : SECOND, std::max(d, -gill))
        .or_part(GOLD, std::min({tail, fin, side}))
        .or_part(DARK, lid)
        .or_part(GLOW, std::min(eye, slab(box(turn({p.x, p.y}, PI / 4), {0.10f, 0.10f}), p.z - 0.1f, 0.10f, 0.02f)));
}
Nearest pantheon(V3 p) {  // a mask within twelve rays
    const V3 a = around(p, 12), b = around(p, 12, 0.5f);
    float d = std::max(head(V3{p.x * mix(1, 1.2f, smooth(0, 0.8f, p.y)), p.y, p.z}, {0.66f, 0.78f, 0.60f}, 0.36f) * 0.9f, -jaw(p, 0.46f, 0.24f));
    const float rays = rod(a, {0.9f, 0, -0.2f}, {1.42f + 0.1f * rage, 0, -0.2f}, 0.17f, 0.015f), band = ring(p - V3{0, 0, -0.2f}, 0.95f, 0.08f);
    return Nearest(BODY, d)
        .or_part(GOLD, std::min(rays, band))
        .or_part(GLOW, brick(b - V3{1.18f, 0, -0.2f}, {0.07f, 0.07f, 0.07f}, 0.02f))
        .or_part(SECOND, std::max(head(p - V3{0, -0.06f, -0.05f}, {0.74f, 0.80f, 0.58f}, 0.36f), p.y + 0.40f));
}

const Col NIGHT = hex(0x3a3a72);
const God GODS[] = {
    {"aries", 0, Element::fire, tint(1.0f, 0.62f, 0.2f), hex(0x7a2a2a), hex(0xd8a078), aries, {0.34f, -0.18f}, 0.58f, 0.30f},
    {"taurus", 1, Element::earth, tint(0.55f, 0.9f, 0.5f), hex(0x2a5a3a), hex(0x8a6a3a), taurus, {0.46f, -0.14f}, 0.60f, 0.40f},
    {"cancer", 3, Element::water, tint(0.5f, 0.85f, 1.0f), hex(0x2a5aa8), hex(0x6ac0e0), cancer, {0, 0}, 0.46f, 0.36f},
    {"gemini", 2, Element::air, tint(0.7f, 0.6f, 1.0f), hex(0x5a3ab0), hex(0xc8c0f0), gemini, {0, 0}, 0},
    {"leo", 4, Element::fire, tint(1.0f, 0.85f, 0.27f), hex(0xb8641c), hex(0xd8381c), leo, {0.34f, -0.14f}, 0.56f, 0.32f},
    {"virgo", 5, Element::earth, tint(0.6f, 1.0f, 0.7f), hex(0xb8d8c0), hex(0x2a6a4a), virgo, {0.28f, 0.0f}, 0.48f, 0.18f},
    {"libra", 6, Element::air, tint(0.4f, 0.95f, 0.95f), hex(0x2a7a98), hex(0xa8e8f0), libra, {0.26f, 0.06f}, 0.56f, 0.20f},
    {"scorpio", 7, Element::water, tint(0.6f, 0.4f, 1.0f), hex(0x3a2080), hex(0x6a3ac8), scorpio, {0.42f, 0.24f}, 0.60f, 0.32f},
    {"sagittarius", 8, Element::fire, tint(1.0f, 0.55f, 0.35f), hex(0x8a2a3a), hex(0xd8784a), sagittarius, {0.28f, 0.02f}, 0.46f, 0.26f},
    {"capricorn", 9, Element::earth, tint(0.5f, 0.85f, 0.6f), hex(0x3a6a5a), hex(0xd0dcc8), capricorn, {0.34f, -0.16f}, 0.56f, 0.26f},
    {"aquarius", 10, Element::air, tint(0.4f, 0.8f, 1.0f), hex(0x8ac0e8), hex(0x1a6ad0), aquarius, {0.28f, 0.04f}, 0.54f, 0.22f},
    {"pisces", 11, Element::water, tint(0.55f, 0.55f, 1.0f), hex(0x4a5ae0), hex(0x9a6ae8), pisces, {0, 0}, 0},
    {"pantheon", 12, Element::cosmic, tint(1.0f, 0.86f, 0.45f), NIGHT, hex(0x6a5ab0), pantheon, {0.28f, -0.06f}, 0.46f, 0.24f},
};

Surface look(const God& g, V3 p) {
    const int part = g.shape(p).part;
    const float blaze = 0.9f + 1.3f * rage;
    if (part == GOLD) return {mix(hex(0xffe050), hex(0xff9a1e), smooth(-1.2f, 0.9f, p.y)), 0.7f, 0.92f, 0.26f};
    if (part == GLOW) return {g.accent, 0.3f, 0, blaze};
    if (part == BONE) return {hex(0xfff4e0), 0.6f, 0, 0.2f};
    if (part == SECOND) return {g.second, 0.5f, 0.1f, 0.04f};
    if (g.mouth > 0 && jaw(p, g.mouth, g.wide) < 0.015f) return {g.accent * g.accent, 0.2f, 0, 1.0f};
    const V2 eye{std::fabs(p.x) - g.eye.x, p.y - g.eye.y};
    if (g.eye.x > 0 && p.z > 0.2f) {                                             // slits under heavy brows, wider in anger
        const float open = 0.065f + 0.075f * rage, lid = eye.y + 0.42f * eye.x;  // the brow falls toward the nose
        const float d = std::max({std::fabs(eye.x) - 0.19f, -(lid + 0.05f), eye.y - open});
        if (d < 0) return {mix(g.accent, hex(0xffffff), 0.15f), 0.2f, 0, blaze * 1.2f};
        if (d < 0.055f) return {hex(0x06040c), 0.4f};
    }
    if (part == DARK) return {hex(0x0a0612), 0.3f};
    const V2 cells{std::fabs(fract(p.x * 3.2f + 0.5f) - 0.5f), std::fabs(fract(p.y * 3.2f) - 0.5f)};  // built of blocks: seams with light in them
    const float seam = std::min(cells.x, cells.y);
    return {g.body * (0.85f + 0.3f * chance(int(whole(p.x * 3.2f + 0.5f)), int(whole(p.y * 3.2f)), 5)), 0.55f, 0.12f,
            seam < 0.03f ? 0.10f + 0.5f * rage : 0.03f};
}

Image heaven(const God& g) {
    Image sky(W, H);
    const V2 middle{W / 2, 292};
    const float power_of = 0.55f + 0.75f * rage;
    sky.paint(sky.all(), [&](V2 p) {
        const V2 q = (p - middle) * (1 / 300.f);
        const float gas = cloud(q * 1.1f + V2{cloud(q * 1.3f, 4, 5), cloud(q * 1.3f, 4, 6)} * 0.9f + V2{float(g.sign) * 3, 1}, 5, 7), r = length(q);
        Col c = mix(hex(0x141038), hex(0x05050f), smooth(0.2f, 1.7f, r)) * 0.8f +
                g.accent * (0.22f * power_of * clamp01(0.35f + gas) * fall(r * 0.9f)) + hex(0x4a3ad0) * (0.10f * clamp01(gas));
        const float a = angle(q);
        switch (g.element) {
            case Element::fire: {  // tongues that climb at both sides
                const float tongue = noise({p.x / 46, p.y / 90 + 2}, 11) + 0.5f * noise({p.x / 20, p.y / 44}, 12),
                            high = (p.y - 250) / 330 + 0.30f * std::fabs(q.x) - 0.22f;
                c = c + ramp({{0, {0, 0, 0, 1}}, {0.45f, hex(0xd8301a) * 0.30f}, {0.8f, hex(0xff7a2a) * 0.62f}, {1.1f, hex(0xffc04a) * 0.85f}},
                             0.75f * high + 0.55f * tongue + 0.05f) *
                            (0.42f + 0.30f * rage);
                break;
            }
            case Element::earth: {  // mountains, light in their cracks
                const float ridge = 470 - 120 * std::fabs(q.x) * (0.55f + 0.6f * cloud({p.x / 110, 1}, 4, 13)) - p.y;
                if (ridge < 0)
                    c = hex(0x0c1a16) * 0.8f +
                        g.accent * (0.40f * power_of * halo(cell({p.x / 60, p.y / 42}, 14).edge, 0.05f) + 0.25f * fall(-ridge / 3));
                break;
            }
            case Element::air: {                   // winds that run around
                const V2 way = turn(q, 2.2f * r);  // a spiral
                const float wind = noise({way.x / r * 1.6f, way.y / r * 1.6f + r * 5}, 15);
                c = c + mix(g.accent, hex(0xffffff), 0.3f) *
                            (0.42f * power_of * smooth(0.15f, 0.75f, wind) * smooth(0.5f, 1.0f, r) * fall(std::max(r - 1, 0.f)));
                break;
            }
            case Element::water: {  // waves that rise behind the shoulders
                for (int i = 0; i < 3; ++i) {
                    const float top =
                        400 + 50 * float(i) - 90 * std::fabs(q.x) * (1 - 0.2f * float(i)) + 17 * sine(p.x / (38 + 9 * float(i)) + float(i) * 2) - p.y;
                    if (top < 0)
                        c = mix(g.accent, hex(0x0a2a6a), 0.55f + 0.13f * float(i)) * (0.30f * power_of) +
                            hex(0xe0f8ff) * (0.5f * power_of * fall(-top / 2.5f) + 0.06f * smooth(0.2f, 0.7f, noise({p.x / 18, p.y / 6}, 16)));
                }
                break;
            }
            case Element::cosmic:
                c = c + hex(0xffd890) * (0.30f * power_of * smooth(0.2f, 0.8f, noise({a * 9, 2}, 17)) * fall(r * 1.2f));
                break;
        }
        const auto line = [&](float d, float width) { return cover(std::fabs(d) - width, 1.3f) + 0.22f * halo(std::fabs(d) - width, 6); };
        const float px = length(p - middle), tick = std::fabs(fract(a / PI * 36 + 0.5f) - 0.5f) * px * PI / 36;  // the god's ring
        c = c + hex(0xffcf7a) * ((0.42f + 0.3f * rage) *
                                 (line(px - 262, 1.6f) + 0.6f * line(px - 246, 0.7f) + (px > 246 && px < 262 ? 0.5f * cover(tick - 0.7f) : 0)));
        if (rage > 0.5f) c = c + g.accent * (0.38f * smooth(0.1f, 0.8f, noise({a * 8, 1}, 19)) * smooth(0.55f, 0.9f, r) * fall(r * 0.7f));
        return solid(c);
    });
    Random random{uint32_t(40 + g.sign)};
    for (int i = 0; i < 620; ++i) {
        const V2 at{random(0, W), random(0, H)};
        const float size = power(random(), 8);
        sky.paint(::around(at, 4 + 12 * size), [&](V2 p) { return light(hex(0xdfe6ff), (0.12f + 0.8f * size) * halo(length(p - at), 0.6f + size)); });
    }
    for (int side = 0; side < 2; ++side) {  // its stars at the left, its sign at the right; all gods share the last one's
        const V2 at{side ? W - 150.f : 150.f, 170};
        if (g.sign > 11) {
            for (int k = 0; k < 6; ++k) {
                const V2 own{at.x + (k % 2 ? 52.f : -52.f), 92 + 105 * float(k / 2)};
                sky.paint(::around(own, 45), [&](V2 p) {
                    const float d = star_sign(k + side * 6, (p - own) * (1 / 26.f)) * 26;
                    return light(hex(0xffd890), 0.85f * cover(d - 1.5f) + 0.14f * halo(d, 6));
                });
            }
            continue;
        }
        sky.paint(::around(at, 140), [&](V2 p) {
            if (side) {
                const float d = star_sign(g.sign, (p - at) * (1 / 58.f)) * 58;
                return light(mix(hex(0xffd890), g.accent, 0.3f), (0.9f + 0.4f * rage) * cover(d - 3.2f) + 0.20f * halo(d, 11));
            }
            const auto& figure = FIGURES[size_t(g.sign)];
            const V2 f = (p - at) * (1 / 92.f);
            float threads = 9, shine = 0;
            for (size_t i = 1; i < figure.size(); ++i) threads = std::min(threads, stroke(f, figure[i - 1], figure[i], 0));
            for (const V2 s : figure) shine += halo(length(f - s) * 92, 3.2f);
            return light(mix(hex(0xffffff), g.accent, 0.35f), 0.28f * cover(threads * 92 - 0.6f) + 1.4f * shine);
        });
    }
    return sky;
}

}  // namespace

int main(int, char** argv) {
    std::string name = stem(argv[1]);
    rage = name.ends_with("_roar") ? 1 : name.ends_with("_b") ? 0.35f : 0;
    name = name.substr(0, name.find('_'));
    for (const God& g : GODS) {
        if (name != g.name) continue;
        Image picture = heaven(g);
        Studio studio;
        studio.key = hex(0xfff0dc) * 1.35f, studio.above = mix(hex(0x5a6ac8), g.accent, 0.4f) * 0.45f,
        studio.below = g.accent * (0.25f + 0.45f * rage);
        studio.left = g.accent * 1.6f, studio.right = mix(hex(0xffffff), g.accent, 0.6f) * 1.3f;
        Image toy(660, H);
        shoot(
            toy, {.eye = {0, 0.55f, 7.4f}, .target = {0, -0.14f - 0.03f * rage, 0}, .zoom = 4.35f + 0.2f * rage, .reach = 2}, studio,
            [&](V3 p) { return g.shape(p).distance; }, [&](V3 p) { return look(g, p); }, 2);
        const V2 corner{(W - 660) / 2, 0};
        const Image dark = shadow(toy, 16, {0.002f, 0.001f, 0.008f, 0.8f});
        picture.put(dark, corner), picture.put(toy, corner);
        picture.bloom(0.55f, 50, 0.65f);
        develop(picture, {.exposure = 1.05f, .vignette = 0.45f});
        save(picture, argv[2]);
    }
}
