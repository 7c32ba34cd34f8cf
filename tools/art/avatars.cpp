// Avatars: toys with a block for a head, each before a tile of its own colour. Players must recognise them at 24 px, so
// each has one mark of its own: glasses, a crown, a fin.
#include "toys.h"

namespace {

constexpr int SIZE = 512;

struct Avatar {
    const char* name;
    uint32_t top, foot;  // colours of the tile behind the head
    Nearest (*shape)(V3 p);
    Surface (*look)(int part, V3 p);
    float size = 1;
};

float ears(V3 p, V3 from, V3 to, float thick, float tip) { return rod(mirrored(p), from, to, thick, tip); }
bool inner_ear(V3 p, V2 a, V2 b, V2 c) { return p.z > 0.06f && polygon({std::fabs(p.x), p.y}, {a, b, c}) < 0; }
float smile(V2 q, float half) { return std::max(std::fabs(length(V2{std::fabs(q.x) - half, q.y}) - half) - 0.022f, -q.y); }  // two arcs under a nose

// Cat "Shades"
float glasses(V3 p) {
    const V2 q{std::fabs(p.x) - 0.43f, p.y + 0.08f};
    const float lens = box(V2{q.x, q.y + 0.10f * q.x}, {0.36f, 0.25f}, 0.12f), bridge = box(V2{p.x, p.y + 0.20f}, {0.2f, 0.05f}, 0.03f);
    return slab(std::min(lens, bridge), p.z - 0.80f - 0.06f * q.x, 0.05f, 0.03f);
}
Nearest cat(V3 p) {
    const V3 m = mirrored(p);
    float d = join(head(p), ears(p, {0.60f, -0.60f, 0}, {0.78f, -1.10f, 0.02f}, 0.33f, 0.09f), 0.10f);
    d = join(d, ball(V3{(m.x - 0.13f) * 0.9f, (p.y - 0.36f) * 1.25f, p.z - 0.70f}, 0.19f), 0.05f);  // muzzle
    return Nearest(0, d).or_part(1, glasses(p)).or_part(2, ball(V3{p.x, (p.y - 0.245f) * 1.5f, p.z - 0.90f}, 0.085f));
}
Surface cat_look(int part, V3 p) {
    if (part == 1) {
        const V2 q{std::fabs(p.x) - 0.43f, p.y + 0.08f};
        if (box(V2{q.x, q.y + 0.10f * q.x}, {0.30f, 0.19f}, 0.08f) > 0 || p.z < 0.80f) return {hex(0x14101e), 0.9f};
        const float down = (q.y + 0.2f) / 0.4f, slit = smooth(0.45f, 0.55f, down) * cover((std::fabs(fract(down * 5.5f) - 0.5f) - 0.16f) * 30);
        return {ramp({{0, hex(0x4a1fd0)}, {0.45f, hex(0xff2a8a)}, {0.9f, hex(0xffc04a)}}, down) * (1 - 0.8f * slit), 0.25f, 0, 0.9f};
    }
    if (part == 2) return {hex(0xff5a8a), 0.9f};
    if (p.y < -0.70f && inner_ear(p, {0.60f, -0.78f}, {0.93f, -0.74f}, {0.79f, -1.06f})) return {hex(0xff8ab0), 0.3f};
    if (p.z > 0.5f && smile({p.x, p.y - 0.40f}, 0.10f) < 0) return {hex(0x5a2a4a), 0.3f};
    const bool stripe = std::fabs(p.x) < 0.30f && std::fabs(fract(p.x * 5 + 0.5f) - 0.5f) < 0.2f && p.y < -0.46f - 0.2f * std::fabs(p.x);
    return {stripe ? hex(0xb0480e) : mix(hex(0xff9a2e), hex(0xffd9a0), smooth(0.0f, 0.5f, p.y)), 0.45f};
}

// Robot "Bolt"
Nearest robot(V3 p) {
    const V3 m = mirrored(p);
    const float skull = std::max(head(p, {0.96f, 0.78f, 0.74f}, 0.22f), -brick(p - V3{0, -0.04f, 0.82f}, {0.78f, 0.46f, 0.16f}, 0.14f));
    return Nearest(0, skull)
        .or_part(1, brick(p - V3{0, -0.04f, 0.66f}, {0.76f, 0.44f, 0.06f}, 0.05f))  // visor
        .or_part(2, rod(p, {0, -0.75f, 0}, {0, -1.05f, 0}, 0.06f, 0.06f))           // antenna
        .or_part(3, ball(p - V3{0, -1.14f, 0}, 0.15f))
        .or_part(4, rod(m, {0.92f, 0, 0}, {1.10f, 0, 0}, 0.24f, 0.20f));
}
Surface robot_look(int part, V3 p) {
    if (part == 1) {
        const V2 eye{std::fabs(p.x) - 0.36f, p.y + 0.10f};
        if (box(eye, {0.15f, 0.17f}, 0.05f) < 0) return {hex(0x5affff), 0.2f, 0, 1.5f};
        if (std::fabs(p.y - 0.22f) < 0.055f && std::fabs(p.x) < 0.34f && std::fabs(fract(p.x * 7) - 0.5f) < 0.36f)
            return {hex(0x5affff), 0.2f, 0, 1.2f};
        return {hex(0x0a1230), 0.9f};
    }
    if (part == 3) return {hex(0xffd83a), 0.6f, 0, 0.9f};
    if (part == 2) return {hex(0x8a94b0), 0.7f, 0.6f};
    if (part == 4) return {hex(0xff7a2e), 0.6f, 0, 0.1f};
    const float bolt = polygon({p.x, p.y}, {{0.07f, -0.78f}, {-0.13f, -0.62f}, {-0.01f, -0.62f}, {-0.07f, -0.50f}, {0.13f, -0.66f}, {0.01f, -0.66f}});
    if (p.z > 0.3f && bolt < 0) return {hex(0xffd83a), 0.5f, 0, 0.6f};
    return {hex(0xe4eaf8), 0.7f, 0.12f};
}

// Fox "Fennec"
float fox_ear(V3 p) {
    return slab(polygon({std::fabs(p.x), p.y}, {{0.20f, -0.52f}, {0.96f, -0.34f}, {0.93f, -1.14f}}) - 0.08f, p.z + 0.02f, 0.17f, 0.14f);
}
Nearest fox(V3 p) {
    float d = join(head(p, {0.94f, 0.70f, 0.70f}), fox_ear(p), 0.10f);
    d = join(d, rod(V3{p.x, p.y - 0.26f, p.z}, {0, 0, 0.5f}, {0, 0.06f, 1.02f}, 0.32f, 0.12f), 0.10f);  // snout
    return Nearest(0, d).or_part(1, ball(V3{p.x, (p.y - 0.26f) * 1.2f, p.z - 1.12f}, 0.12f));
}
Surface fox_look(int part, V3 p) {
    if (part == 1) return {hex(0x1c1018), 0.9f};
    const float x = std::fabs(p.x);
    if (p.y < -0.50f && inner_ear(p, {0.40f, -0.58f}, {0.90f, -0.50f}, {0.90f, -1.06f})) return {hex(0xffc8b0), 0.3f};
    if (p.y < -0.92f) return {hex(0x4a1c24), 0.3f};
    if (p.z > 0.4f) {  // eyes that slant, with a spark
        const V2 eye = turn({x - 0.44f, p.y + 0.10f}, 0.28f);
        if (circle({p.x - 0.44f * (p.x > 0 ? 1.f : -1.f) + 0.05f, p.y + 0.17f}, 0.052f) < 0) return {hex(0xffffff), 0.2f, 0, 0.9f};
        if (circle({eye.x * 0.95f, eye.y * 1.1f}, 0.155f) < 0) return {hex(0x2a1020), 0.9f};
        if (circle({x - 0.40f, p.y + 0.42f}, 0.075f) < 0) return {hex(0xfff2dc), 0.4f};
    }
    const bool cheek = p.y > 0.30f - 0.55f * (x - 0.28f) * smooth(0.2f, 0.5f, x) - 0.1f && p.z > -0.2f;
    return {cheek ? hex(0xfff2dc) : mix(hex(0xff9a2e), hex(0xf06a1e), smooth(-0.8f, 0.6f, p.y)), 0.4f};
}

// Ghost "Boo"
Nearest ghost(V3 p) {
    const float hem = 0.80f + 0.12f * cosine(p.x * 8.4f), top = length(V3{p.x, std::min(p.y + 0.25f, 0.f), p.z * 1.15f}) - 0.88f;
    const float body = std::max(top, p.y - hem) * 0.85f;
    return Nearest(0, join(body, ball(mirrored(p) - V3{0.98f, 0.18f, 0.1f}, 0.16f), 0.2f));  // small hands
}
Surface ghost_look(int, V3 p) {
    const float x = std::fabs(p.x);
    if (p.z > 0.2f) {
        const V2 eye{(x - 0.32f) * 1.25f, p.y + 0.20f};
        if (circle(eye - V2{-0.05f * (p.x > 0 ? 1.f : -1.f), -0.09f}, 0.060f) < 0) return {hex(0xffffff), 0.2f, 0, 0.8f};
        if (circle(eye, 0.20f) < 0) return {hex(0x1c1038), 0.9f};
        if (circle({p.x * 0.85f, p.y - 0.26f}, 0.155f) < 0) return {circle({p.x, p.y - 0.38f}, 0.10f) < 0 ? hex(0xff6a9a) : hex(0x2c1040), 0.3f};
        if (circle({x - 0.62f, (p.y - 0.10f) * 1.5f}, 0.12f) < 0) return {hex(0xffb0d8), 0.3f};
    }
    return {mix(hex(0xffffff), hex(0xb8b0ff), smooth(0.1f, 0.9f, p.y)), 0.5f, 0, 0.12f};
}

// Dragon "Ember"
Nearest dragon(V3 p) {
    const V3 m = mirrored(p);
    float d = head(p, {0.88f, 0.72f, 0.70f}, 0.30f);
    d = join(d, brick(p - V3{0, 0.30f, 0.72f}, {0.60f, 0.30f, 0.34f}, 0.22f), 0.12f);  // muzzle
    d = join(d, ball(m - V3{0.24f, 0.10f, 0.98f}, 0.12f), 0.10f);                      // nostrils
    d = join(d, ball(m - V3{0.42f, -0.34f, 0.62f}, 0.24f), 0.10f);                     // brows
    float horns = std::min(rod(m, {0.50f, -0.60f, -0.05f}, {0.74f, -0.98f, -0.05f}, 0.18f, 0.11f),
                           rod(m, {0.74f, -0.98f, -0.05f}, {0.66f, -1.26f, 0}, 0.11f, 0.03f));
    for (int i = 0; i < 3; ++i)
        horns = std::min(horns, rod(p, {0, -0.68f, 0.42f - 0.36f * float(i)}, {0, -0.96f, 0.36f - 0.36f * float(i)}, 0.11f, 0.02f));
    const float teeth = rod(m, {0.46f, 0.50f, 0.92f}, {0.46f, 0.70f, 0.94f}, 0.07f, 0.015f);
    return Nearest(0, d).or_part(1, horns).or_part(2, teeth).or_part(3, ball(m - V3{0.42f, -0.24f, 0.70f}, 0.195f));
}
Surface dragon_look(int part, V3 p) {
    if (part == 1) return {hex(0xffd890), 0.6f};
    if (part == 2) return {hex(0xffffff), 0.6f};
    const float x = std::fabs(p.x);
    if (part == 3) return {std::fabs(x - 0.42f) < 0.042f ? hex(0x1c0808) : hex(0xffd02a), 0.9f, 0, 0.5f};
    if (p.z > 0.95f && circle({x - 0.24f, (p.y - 0.10f) * 1.1f}, 0.055f) < 0) return {hex(0xffa02a), 0.2f, 0, 1.6f};  // embers inside
    if (p.z > 0.7f && std::fabs(p.y - 0.47f - 0.06f * x) < 0.022f) return {hex(0x4a0810), 0.3f};
    const V2 g{p.x * 6 + (int(whole(p.y * 6)) % 2 ? 0.5f : 0.f), p.y * 6};
    const float scale = length(V2{fract(g.x) - 0.5f, fract(g.y)}) - 0.62f;
    return {mix(hex(0xe8283a), hex(0xff8a3a), smooth(0.0f, 0.7f, p.y)) * (p.z < 0.78f && std::fabs(scale) < 0.07f ? 0.72f : 1.f), 0.55f};
}

// Owl "Professor"
Nearest owl(V3 p) {
    const V3 m = mirrored(p);
    const float d = join(head(p, {0.92f, 0.80f, 0.70f}, 0.40f), rod(m, {0.62f, -0.50f, 0.1f}, {0.92f, -0.86f, 0.1f}, 0.18f, 0.05f), 0.14f);
    const float rims = slab(std::fabs(circle({m.x - 0.40f, p.y + 0.08f}, 0.33f)) - 0.045f, p.z - 0.80f, 0.05f, 0.04f);
    const float cap = std::min(brick(p - V3{0, -0.80f, 0}, {0.56f, 0.16f, 0.52f}, 0.06f),
                               brick(turned_y(p - V3{0, -1.00f, 0}, 0.72f), {0.74f, 0.055f, 0.74f}, 0.03f));
    const float tassel = std::min(rod(p, {0, -1.06f, 0}, {0.70f, -1.02f, 0.35f}, 0.025f, 0.025f),
                                  rod(p, {0.72f, -1.0f, 0.36f}, {0.74f, -0.66f, 0.38f}, 0.035f, 0.07f));
    return Nearest(0, d)
        .or_part(1, rims)
        .or_part(2, rod(p, {0, 0.10f, 0.74f}, {0, 0.32f, 0.88f}, 0.13f, 0.04f))
        .or_part(3, cap)
        .or_part(4, tassel)
        .or_part(5, brick(p - V3{0, -0.14f, 0.84f}, {0.09f, 0.035f, 0.04f}, 0.03f));
}
Surface owl_look(int part, V3 p) {
    if (part == 1 || part == 5) return {hex(0xffc23a), 0.7f, 0.7f, 0.1f};
    if (part == 2) return {hex(0xffa02a), 0.6f};
    if (part == 3) return {hex(0x241a4a), 0.3f};
    if (part == 4) return {hex(0xffc23a), 0.4f, 0, 0.15f};
    const V2 eye{std::fabs(p.x) - 0.40f, p.y + 0.08f};
    if (p.z > 0.3f && length(eye) < 0.34f) {
        if (circle(eye - V2{0.05f * (p.x < 0 ? 1.f : -1.f), -0.08f}, 0.055f) < 0) return {hex(0xffffff), 0.2f, 0, 0.8f};
        return {length(eye) < 0.16f ? hex(0x1c1018) : length(eye) < 0.25f ? hex(0xffb82a) : hex(0xfff0d8), 0.8f};
    }
    const V2 g{p.x * 5 + (int(whole(p.y * 6)) % 2 ? 0.5f : 0.f), p.y * 6};
    const bool feather = p.y > 0.30f && p.z > 0 && length(V2{fract(g.x) - 0.5f, fract(g.y)}) < 0.38f;
    return {feather ? hex(0xe8c090) : mix(hex(0x9a5a2e), hex(0x7a4222), smooth(-0.6f, 0.3f, p.y)), 0.25f};
}

// Alien "Zorp"
Nearest alien(V3 p) {
    const V3 m = mirrored(p);
    const float d = head(V3{p.x * mix(1.0f, 1.22f, smooth(-0.1f, 0.8f, p.y)), p.y, p.z}, {0.96f, 0.80f, 0.72f}, 0.46f) * 0.85f;
    const float stalks = rod(m, {0.36f, -0.70f, 0}, {0.58f, -1.04f, 0.05f}, 0.075f, 0.05f);
    return Nearest(0, join(d, stalks, 0.10f))
        .or_part(1, ball(m - V3{0.60f, -1.12f, 0.05f}, 0.15f))
        .or_part(2, std::min(ball(m - V3{0.50f, -0.02f, 0.52f}, 0.28f), ball(p - V3{0, -0.36f, 0.56f}, 0.28f)));
}
Surface alien_look(int part, V3 p) {
    if (part == 1) return {hex(0xff4ad0), 0.6f, 0, 0.6f};
    if (part == 2) {
        const V2 eye = std::fabs(p.x) > 0.25f ? V2{std::fabs(p.x) - 0.50f, p.y + 0.02f} : V2{p.x, p.y + 0.36f};
        const V2 look = eye - V2{0.03f * (p.x > 0 ? 1.f : -1.f), 0.03f};
        return {length(look) < 0.12f ? hex(0x140a28) : length(look) < 0.17f ? hex(0x8a3aff) : hex(0xffffff), 0.9f, 0, 0.1f};
    }
    if (p.z > 0.3f && std::max(circle({p.x, p.y - 0.34f}, 0.22f), 0.38f - p.y) < 0) return {hex(0x0c3020), 0.3f};
    const float spot =
        std::min({circle({p.x - 0.62f, p.y + 0.48f}, 0.10f), circle({p.x - 0.76f, p.y + 0.26f}, 0.06f), circle({p.x + 0.70f, p.y + 0.42f}, 0.09f)});
    return {spot < 0 ? hex(0x2aa84a) : mix(hex(0x9aff5a), hex(0x2ad07a), smooth(-0.6f, 0.8f, p.y)), 0.6f, 0, 0.06f};
}

// Panda "Streamer"
Nearest panda(V3 p) {
    const V3 m = mirrored(p);
    float d = join(head(p), ball(V3{(m.x - 0.13f) * 0.9f, (p.y - 0.34f) * 1.15f, p.z - 0.68f}, 0.21f), 0.08f);
    const float lugs = ball(V3{m.x - 0.70f, p.y + 0.78f, (p.z + 0.05f) * 1.3f}, 0.28f);
    const float band = slab(std::fabs(box({p.x, p.y + 0.05f}, {1.07f, 0.95f}, 0.5f)) - 0.055f, p.z, 0.13f, 0.05f);
    const float cup = rod(m, {1.02f, 0.02f, 0}, {1.12f, 0.02f, 0}, 0.33f, 0.29f),
                arm = std::min(rod(p, {1.08f, 0.28f, 0.15f}, {0.66f, 0.56f, 0.86f}, 0.045f, 0.045f), ball(p - V3{0.56f, 0.58f, 0.94f}, 0.115f));
    return Nearest(0, d)
        .or_part(1, lugs)
        .or_part(2, std::max(band, p.y - 0.1f))
        .or_part(3, cup)
        .or_part(4, arm)
        .or_part(5, ball(V3{p.x * 0.8f, (p.y - 0.22f) * 1.3f, p.z - 0.90f}, 0.085f));
}
Surface panda_look(int part, V3 p) {
    if (part == 1 || part == 5) return {hex(0x1c1a28), 0.5f};
    if (part == 2) return {hex(0xff2a8a), 0.6f, 0, 0.2f};
    if (part == 3) return {std::fabs(p.x) > 1.30f ? hex(0x5affff) : hex(0xff2a8a), 0.6f, 0, std::fabs(p.x) > 1.30f ? 1.2f : 0.2f};
    if (part == 4) return {hex(0x2a2840), 0.6f};
    const V2 q{std::fabs(p.x) - 0.42f, p.y + 0.08f}, eye{q.x + 0.02f, q.y + 0.02f};
    if (p.z > 0.3f) {
        if (circle(eye - V2{0.03f * (p.x < 0 ? 1.f : -1.f), -0.045f}, 0.035f) < 0) return {hex(0xffffff), 0.2f, 0, 0.9f};
        if (std::fabs(length(eye) - 0.12f) < 0.018f) return {hex(0xffffff), 0.4f};
        if (circle(V2{turn(q, -0.5f).x, turn(q, -0.5f).y * 0.78f}, 0.22f) < 0) return {hex(0x1c1a28), 0.7f};
        if (smile({p.x, p.y - 0.36f}, 0.10f) < 0) return {hex(0x2a2030), 0.3f};
    }
    return {hex(0xfdfaf6), 0.4f};
}

// Skull "King Bones"
Nearest skull(V3 p) {
    const V3 m = mirrored(p);
    float d = head(p - V3{0, -0.12f, 0}, {0.92f, 0.60f, 0.70f}, 0.38f);
    d = join(d, brick(p - V3{0, 0.50f, 0.12f}, {0.56f, 0.30f, 0.50f}, 0.14f), 0.10f);
    const V2 socket{(m.x - 0.40f) * 0.95f, p.y + 0.02f};
    d = carve(d, rod(V3{socket.x, socket.y, p.z}, {0, 0, 0.62f}, {0, 0, 1.2f}, 0.24f, 0.28f), 0.06f);
    d = carve(d, slab(polygon({p.x, p.y}, {{0, 0.12f}, {0.12f, 0.32f}, {-0.12f, 0.32f}}), p.z - 0.8f, 0.2f, 0.02f), 0.03f);
    for (const float x : {0.f, 0.24f}) d = carve(d, brick({m.x - x, p.y - 0.62f, p.z - 0.66f}, {0.022f, 0.20f, 0.10f}, 0.01f), 0.03f);
    return Nearest(0, d).or_part(1, crown_around((p - V3{0, -0.84f, 0}) * (1 / 0.86f)) * 0.86f).or_part(2, ball(m - V3{0.40f, -0.02f, 0.52f}, 0.09f));
}
Surface skull_look(int part, V3 p) {
    if (part == 1) return {mix(hex(0xffe258), hex(0xf88a14), smooth(-1.3f, -0.6f, p.y)), 0.7f, 0.9f, 0.45f};
    if (part == 2) return {hex(0xff3a6a), 0.2f, 0, 2.f};
    return {mix(hex(0xfff4e0), hex(0xd8c0b0), smooth(0.2f, 0.9f, p.y)) *
                (p.z < 0.58f && std::fabs(p.x) < 0.66f && std::fabs(p.y + 0.02f) < 0.3f ? 0.25f : 1.f),
            0.35f};
}

// Shark "Chomp"
Nearest shark(V3 p) {
    const V3 m = mirrored(p);
    float d = head(p, {0.94f, 0.80f, 0.74f}, 0.40f);
    const float mouth = std::max(circle({p.x * 0.80f, p.y - 0.20f}, 0.52f), 0.14f - p.y);
    d = std::max(d, -slab(mouth, p.z - 0.90f, 0.50f, 0.05f));
    d = join(d, slab(polygon({p.z, p.y}, {{0.42f, -0.70f}, {-0.46f, -0.70f}, {-0.40f, -1.26f}}) - 0.02f, p.x, 0.10f, 0.06f),
             0.08f);  // fin
    d = join(d, rod(m, {0.86f, 0.18f, -0.1f}, {1.20f, 0.46f, -0.15f}, 0.18f, 0.05f), 0.10f);
    float teeth = 9;
    for (int i = 0; i < 4; ++i) {
        const float x = 0.08f + 0.155f * float(i), low = 0.20f + std::sqrt(0.52f * 0.52f - 0.64f * x * x);
        teeth = std::min(teeth, rod(m, {x, 0.15f, 0.66f}, {x, 0.31f, 0.66f}, 0.085f, 0.012f));
        if (i < 3) teeth = std::min(teeth, rod(m, {x + 0.06f, low - 0.01f, 0.58f}, {x + 0.06f, low - 0.15f, 0.58f}, 0.075f, 0.012f));
    }
    return Nearest(0, d).or_part(1, teeth);
}
Surface shark_look(int part, V3 p) {
    if (part == 1) return {hex(0xffffff), 0.7f, 0, 0.15f};
    const V2 eye{std::fabs(p.x) - 0.52f, p.y + 0.22f};
    const float inside = std::max(circle({p.x * 0.80f, p.y - 0.20f}, 0.52f), 0.14f - p.y);
    if (p.z < 0.55f && p.z > 0.2f && inside < 0.03f && std::fabs(p.x) < 0.7f)
        return {circle({p.x, p.y - 0.66f}, 0.26f) < 0 ? hex(0xff6a8a) : hex(0x6a1030), 0.3f};
    if (p.z > 0.2f) {
        if (circle(eye - V2{0.03f * (p.x < 0 ? 1.f : -1.f), -0.045f}, 0.035f) < 0) return {hex(0xffffff), 0.2f, 0, 0.9f};
        if (circle(eye, 0.115f) < 0) return {hex(0x0a1020), 0.9f};
        if (stroke({std::fabs(p.x), p.y}, {0.34f, -0.30f}, {0.66f, -0.46f}, 0.055f) < 0) return {hex(0x1c4a78), 0.4f};
    }
    return {mix(hex(0x4a9ad8), hex(0xf0faff), smooth(0.02f, 0.12f, p.y - 0.05f + 0.1f * std::fabs(p.x))), 0.55f};
}

// Bunny "Hoodie"
Nearest bunny(V3 p) {
    const V3 m = mirrored(p);
    const float face = std::max(head(p - V3{0, 0.06f, 0.06f}, {0.78f, 0.66f, 0.72f}, 0.34f), -p.z);
    const float hood = std::max(head(p, {1.02f, 0.86f, 0.70f}, 0.42f), -slab(box({p.x, p.y - 0.08f}, {0.74f, 0.64f}, 0.34f), p.z - 0.9f, 0.6f, 0.1f));
    const float lugs = rod(V3{m.x, p.y, p.z * 1.3f}, {0.34f, -0.78f, 0}, {0.50f, -1.34f, 0.02f}, 0.19f, 0.16f);
    float d = join(face, ball(V3{(m.x - 0.11f) * 0.9f, (p.y - 0.34f) * 1.2f, p.z - 0.72f}, 0.17f), 0.05f);
    const float teeth = brick(V3{m.x - 0.055f, p.y - 0.54f, p.z - 0.80f}, {0.05f, 0.09f, 0.04f}, 0.02f);
    return Nearest(0, d).or_part(1, hood).or_part(2, lugs).or_part(3, teeth).or_part(4,
                                                                                     ball(V3{p.x * 0.9f, (p.y - 0.22f) * 1.4f, p.z - 0.90f}, 0.075f));
}
Surface bunny_look(int part, V3 p) {
    if (part == 1) return {mix(hex(0xffc83a), hex(0xff8a2e), smooth(-0.6f, 0.9f, p.y)), 0.3f};
    if (part == 3) return {hex(0xffffff), 0.6f};
    if (part == 4) return {hex(0xff6a9a), 0.8f};
    if (part == 2) return {p.z > 0.08f && std::fabs(std::fabs(p.x) - 0.40f) < 0.09f ? hex(0xff9ac0) : hex(0xfaf4ff), 0.35f};
    const V2 eye{std::fabs(p.x) - 0.36f, p.y + 0.04f};
    if (circle(eye - V2{0.035f * (p.x < 0 ? 1.f : -1.f), -0.055f}, 0.042f) < 0) return {hex(0xffffff), 0.2f, 0, 0.9f};
    if (circle({eye.x * 1.2f, eye.y}, 0.135f) < 0) return {hex(0x3a1a4a), 0.9f};
    if (smile({p.x, p.y - 0.36f}, 0.09f) < 0) return {hex(0x6a3a5a), 0.3f};
    return {mix(hex(0xfaf4ff), hex(0xffb8d0), smooth(0.12f, 0.06f, length(V2{std::fabs(p.x) - 0.56f, p.y - 0.20f}))), 0.4f};
}

// Octopus "Inky"
Nearest octopus(V3 p) {
    const V3 m = mirrored(p);
    float d = head(p - V3{0, -0.26f, 0}, {0.86f, 0.74f, 0.74f}, 0.56f);
    d = join(d,
             std::min(rod(m, {0.22f, 0.30f, 0.42f}, {0.24f, 0.72f, 0.62f}, 0.22f, 0.17f),
                      rod(m, {0.24f, 0.72f, 0.62f}, {0.46f, 0.88f, 0.72f}, 0.17f, 0.08f)),
             0.12f);
    d = join(
        d,
        std::min(rod(m, {0.62f, 0.24f, 0.1f}, {0.92f, 0.52f, 0.2f}, 0.22f, 0.16f), rod(m, {0.92f, 0.52f, 0.2f}, {1.10f, 0.24f, 0.25f}, 0.16f, 0.07f)),
        0.12f);
    return Nearest(0, d);
}
Surface octopus_look(int, V3 p) {
    const V2 eye{std::fabs(p.x) - 0.36f, p.y + 0.14f};
    if (p.z > 0.3f && p.y < 0.5f) {
        if (circle(eye - V2{0.05f * (p.x < 0 ? 1.f : -1.f), -0.07f}, 0.055f) < 0) return {hex(0xffffff), 0.2f, 0, 0.9f};
        if (circle(eye, 0.13f) < 0) return {hex(0x1c0a38), 0.9f};
        if (circle(eye, 0.22f) < 0) return {hex(0xffffff), 0.6f};
        if (std::max(std::fabs(circle({p.x, p.y - 0.10f}, 0.13f)) - 0.03f, 0.12f - p.y) < 0) return {hex(0x3a0a5a), 0.4f};
    }
    const float spot =
        std::min({circle({p.x + 0.40f, p.y + 0.70f}, 0.11f), circle({p.x + 0.16f, p.y + 0.82f}, 0.06f), circle({p.x - 0.46f, p.y + 0.66f}, 0.08f)});
    return {spot < 0 ? hex(0xffa0ff) : mix(hex(0xc060ff), hex(0x7a2ae0), smooth(-0.8f, 0.6f, p.y)), 0.7f};
}

// Frog "Ninja"
Nearest frog(V3 p) {
    const V3 m = mirrored(p);
    const float d = join(head(p - V3{0, 0.06f, 0}, {1.0f, 0.70f, 0.74f}, 0.40f), ball(m - V3{0.50f, -0.68f, 0.18f}, 0.30f), 0.10f);
    const float band = std::max(head(p - V3{0, 0.06f, 0}, {1.04f, 0.74f, 0.78f}, 0.42f), std::fabs(p.y + 0.16f) - 0.20f);
    const float knot = std::min(rod(p, {1.0f, -0.20f, -0.2f}, {1.22f, -0.46f, -0.2f}, 0.10f, 0.05f),
                                rod(p, {1.0f, -0.16f, -0.2f}, {1.26f, 0.02f, -0.2f}, 0.10f, 0.05f));
    return Nearest(0, d)
        .or_part(1, std::min(band, knot))
        .or_part(2, ball(m - V3{0.50f, -0.70f, 0.32f}, 0.235f))
        .or_part(3, brick(p - V3{0, -0.16f, 0.80f}, {0.26f, 0.14f, 0.05f}, 0.05f));
}
Surface frog_look(int part, V3 p) {
    if (part == 1) return {hex(0x2a2440), 0.3f};
    if (part == 2)
        return {std::fabs(p.y + 0.70f) < 0.05f && std::fabs(std::fabs(p.x) - 0.50f) < 0.15f ? hex(0x141020) : hex(0xffe04a), 0.9f, 0, 0.2f};
    if (part == 3)
        return {box({p.x, p.y + 0.16f}, {0.14f, 0.03f}) < 0 || box({p.x, p.y + 0.16f}, {0.045f, 0.085f}) < 0 ? hex(0x3a3c50) : hex(0xc8d0e8), 0.7f,
                0.4f};
    if (p.z > 0.2f && std::fabs(p.y - 0.34f + 0.20f * p.x * p.x) < 0.028f && std::fabs(p.x) < 0.66f) return {hex(0x0a4a2a), 0.3f};
    return {mix(hex(0x5ae04a), hex(0xe0ffa0), smooth(0.30f, 0.50f, p.y + 0.2f * p.x * p.x)), 0.6f};
}

// Knight "Sir Block"
float visor(V2 p) {  // a T-shaped slit to see and breathe through
    return join(box(p - V2{0, -0.16f}, {0.66f, 0.17f}, 0.07f), box(p - V2{0, 0.22f}, {0.11f, 0.40f}, 0.05f), 0.05f);
}
Nearest knight(V3 p) {
    const V3 m = mirrored(p);
    float helm = head(V3{p.x, p.y, p.z - 0.12f * smooth(0.6f, 0, std::fabs(p.x))}, {0.92f, 0.82f, 0.74f}, 0.34f) * 0.9f;
    helm = std::max(helm, -slab(visor({p.x, p.y}), p.z - 0.9f, 0.45f, 0.02f));
    for (int i = 0; i < 6; ++i)
        helm = std::max(helm, 0.05f - length(V2{m.x - 0.34f - 0.17f * float(i % 3), p.y - 0.28f - 0.19f * float(i / 3)}) - (p.z > 0 ? 0.f : 9.f));
    const float rim = slab(std::fabs(visor({p.x, p.y}) - 0.03f) - 0.045f, p.z - 0.84f + 0.12f * smooth(0.2f, 0.8f, m.x), 0.07f, 0.04f);
    const V2 fan{p.x, p.y + 0.56f};  // a crest of bristles from ear to ear
    const float plume = slab(std::max(circle(fan, 0.76f + 0.014f * cosine(angle(fan) * 54)), p.y + 0.60f), p.z + 0.05f, 0.13f, 0.05f) * 0.8f;
    return Nearest(0, helm).or_part(1, rim).or_part(2, plume).or_part(3, brick(p - V3{0, 0, 0.36f}, {0.74f, 0.66f, 0.1f}, 0.02f));
}
Surface knight_look(int part, V3 p) {
    if (part == 1) return {hex(0xffc23a), 0.7f, 0.7f, 0.12f};
    if (part == 2) return {mix(hex(0xff5a5a), hex(0xd8123a), smooth(0.80f, 0.42f, length(V2{p.x, p.y + 0.56f}))), 0.3f, 0, 0.2f};
    if (part == 3)
        return {box({std::fabs(p.x) - 0.32f, p.y + 0.14f}, {0.13f, 0.09f}, 0.04f) < 0 ? Surface{hex(0x5ae0ff), 0.1f, 0, 2.f}
                                                                                      : Surface{hex(0x080c18), 0.1f}};
    return {hex(0xc8d4ea), 0.7f, 0.35f, 0.05f};
}

// Tiger "Stripes"
Nearest tiger(V3 p) {
    const V3 m = mirrored(p);
    float d = join(head(p), ball(V3{m.x - 0.70f, p.y + 0.74f, (p.z + 0.02f) * 1.4f}, 0.27f), 0.06f);
    d = join(d, ball(V3{(m.x - 0.19f) * 0.9f, (p.y - 0.34f) * 1.15f, p.z - 0.68f}, 0.25f), 0.05f);
    const float teeth = rod(m, {0.17f, 0.50f, 0.86f}, {0.17f, 0.70f, 0.86f}, 0.055f, 0.012f);
    return Nearest(0, d).or_part(1, ball(V3{p.x * 0.75f, (p.y - 0.18f) * 1.3f, p.z - 0.90f}, 0.10f)).or_part(2, teeth);
}
Surface tiger_look(int part, V3 p) {
    if (part == 1) return {hex(0xff6a7a), 0.8f};
    if (part == 2) return {hex(0xffffff), 0.7f};
    const float x = std::fabs(p.x);
    const V2 eye{x - 0.42f, p.y + 0.12f};
    if (p.z > 0.3f) {
        if (circle(eye - V2{0.03f * (p.x < 0 ? 1.f : -1.f), -0.03f}, 0.03f) < 0) return {hex(0xffffff), 0.2f, 0, 0.9f};
        if (std::max(circle(eye, 0.135f), -0.10f - eye.y + 0.35f * (0.1f - eye.x)) < 0)
            return {length(V2{eye.x * 1.6f, eye.y}) < 0.085f ? hex(0x141008) : hex(0xb8ff4a), 0.9f, 0, 0.3f};
        if (stroke({x, p.y}, {0.22f, -0.14f}, {0.62f, -0.34f}, 0.07f) < 0) return {hex(0x241410), 0.3f};
        if (smile({p.x, p.y - 0.42f}, 0.15f) < 0) return {hex(0x4a1a1a), 0.3f};
    }
    if (p.y < -0.64f && p.z > 0.05f && circle({x - 0.70f, p.y + 0.74f}, 0.15f) < 0) return {hex(0xffd0b0), 0.3f};
    const bool brow =
        p.z > -0.2f && std::min({stroke({x, p.y}, {0, -0.74f}, {0, -0.34f}, 0.11f), stroke({x, p.y}, {0.17f, -0.78f}, {0.13f, -0.50f}, 0.09f)}) < 0;
    const float side = std::min({stroke({x, p.y}, {1.1f, -0.22f}, {0.74f, -0.14f}, 0.10f), stroke({x, p.y}, {1.1f, 0.10f}, {0.70f, 0.08f}, 0.10f),
                                 stroke({x, p.y}, {1.1f, 0.42f}, {0.72f, 0.30f}, 0.10f)});
    if (brow || side < 0) return {hex(0x241410), 0.3f};
    const bool pale = circle({(x - 0.19f) * 0.8f, p.y - 0.40f}, 0.28f) < 0 || circle({x - 0.42f, p.y + 0.14f}, 0.20f) < 0;
    return {pale ? hex(0xfff4e0) : hex(0xff8a1e), 0.4f};
}

// Raccoon "Bandit"
Nearest raccoon(V3 p) {
    const V3 m = mirrored(p);
    float d = join(head(p, {1.0f, 0.74f, 0.70f}), ears(p, {0.64f, -0.56f, 0}, {0.80f, -0.94f, 0.02f}, 0.28f, 0.14f), 0.08f);
    d = join(d, rod(V3{p.x, p.y - 0.28f, p.z}, {0, 0, 0.55f}, {0, 0.03f, 0.86f}, 0.28f, 0.16f), 0.08f);
    const float coin = slab(circle({p.x - 0.66f, p.y - 0.56f}, 0.27f), p.z - 0.86f, 0.07f, 0.03f);
    return Nearest(0, d)
        .or_part(1, ball(V3{p.x * 0.85f, (p.y - 0.22f) * 1.2f, p.z - 1.00f}, 0.10f))
        .or_part(2, coin)
        .or_part(3, ball(m - V3{0.40f, -0.03f, 0.62f}, 0.11f));
}
Surface raccoon_look(int part, V3 p) {
    if (part == 1) return {hex(0x14101c), 0.9f};
    if (part == 2) return {std::fabs(box({p.x - 0.66f, p.y - 0.56f}, {0.09f, 0.09f})) < 0.025f ? hex(0xb86a10) : hex(0xffc22a), 0.7f, 0.9f, 0.45f};
    const float x = std::fabs(p.x);
    if (part == 3)
        return {circle({x - 0.40f - 0.03f * (p.x < 0 ? 1.f : -1.f), p.y + 0.07f}, 0.03f) < 0 ? hex(0xffffff) : hex(0x3a1a0a), 0.9f, 0, 0.1f};
    if (p.y < -0.56f && inner_ear(p, {0.56f, -0.62f}, {0.92f, -0.62f}, {0.81f, -0.96f})) return {hex(0x2a2838), 0.3f};
    if (p.z > -0.1f) {
        const V2 mask = turn({x - 0.50f, p.y - 0.02f}, -0.22f);
        if (box(mask, {0.46f, 0.19f}, 0.18f) < 0) return {hex(0x1e1a2a), 0.4f};
        if (box(mask, {0.56f, 0.29f}, 0.26f) < 0 || (x < 0.34f && p.y > 0.20f)) return {hex(0xf4f0f8), 0.4f};
        if (x < 0.09f && p.y < 0.1f) return {hex(0x4a4658), 0.4f};
    }
    return {mix(hex(0x9aa0bc), hex(0x666a8a), smooth(-0.5f, 0.6f, p.y)), 0.4f};
}

const Avatar AVATARS[] = {
    {"cat", 0x24d0e8, 0x3a2ad8, cat, cat_look},
    {"robot", 0xff5aa8, 0x6a1ac8, robot, robot_look, 0.90f},
    {"fox", 0x2ad0b0, 0x0a4a8a, fox, fox_look},
    {"ghost", 0x6a4ae8, 0x1c0a4a, ghost, ghost_look},
    {"dragon", 0x2a4ad8, 0x140a48, dragon, dragon_look},
    {"owl", 0x4ac87a, 0x0a4a5a, owl, owl_look},
    {"alien", 0xa83aff, 0x2a0a6a, alien, alien_look},
    {"panda", 0x3ae0d0, 0x1a5ad0, panda, panda_look, 0.83f},
    {"skull", 0xd82a6a, 0x3a0a4a, skull, skull_look, 0.92f},
    {"shark", 0xffb03a, 0xe83a5a, shark, shark_look},
    {"bunny", 0x5aa8ff, 0x4a2ad0, bunny, bunny_look, 0.90f},
    {"octopus", 0xffc04a, 0xff4a6a, octopus, octopus_look, 0.92f},
    {"frog", 0xff5a4a, 0x8a0a3a, frog, frog_look, 0.94f},
    {"knight", 0x3a8aff, 0x1a1a8a, knight, knight_look, 0.92f},
    {"tiger", 0x2ac8a0, 0x0a3a6a, tiger, tiger_look},
    {"raccoon", 0xff9a3a, 0xc82a4a, raccoon, raccoon_look, 0.96f},
};

Image draw(const Avatar& a) {
    Studio studio;
    studio.key = hex(0xfff4e6) * 1.25f;
    Image toy(SIZE, SIZE);
    shoot(
        toy, {.eye = {0.9f, -0.5f, 7}, .target = {0, -0.16f, 0}, .zoom = 5.6f * a.size, .middle = {0, -0.1f, 0}, .reach = 1.8f}, studio,
        [&](V3 p) { return a.shape(p).distance; }, [&](V3 p) { return a.look(a.shape(p).part, p); }, 2);

    Image avatar(SIZE, SIZE);
    const V2 middle{float(SIZE) / 2, float(SIZE) / 2};
    avatar.paint(avatar.all(), [&](V2 p) {  // the tile: a block seen from the front
        const float d = box(p - middle, {246, 246}, 84), y = p.y / float(SIZE);
        const Col top = hex(a.top), foot = hex(a.foot),
                  face = mix(top, foot, smooth(0.05f, 1, y)) + light(hex(0xffffff), 0.16f * halo(length(p - V2{150, 120}), 120));
        const Col bevel = y < 0.5f ? mix(top, hex(0xffffff), 0.6f) : foot * 0.35f;
        return solid(mix(face, bevel, 0.6f * smooth(-22, -4, d) * smooth(0.1f, 0.5f, std::fabs(y - 0.5f)))) * cover(d);
    });
    const Image fall_of = shadow(toy, 14, {0.02f, 0, 0.08f, 0.5f});
    avatar.paint(avatar.all(), [&](V2 p) { return fall_of.sample(p - V2{12, 20}) * cover(box(p - middle, {246, 246}, 84)); });
    avatar.put(toy, {0, 0});
    return avatar.scaled(SIZE / 2, SIZE / 2);
}

}  // namespace

int main(int, char** argv) {
    for (const Avatar& a : AVATARS)
        if (stem(argv[1]) == a.name) save(draw(a), argv[2]);
}
