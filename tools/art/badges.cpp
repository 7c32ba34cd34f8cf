// Badges: an enamelled block with one sign in metal. Shown 60 to 84 px, so one sign, no words.
#include "signs.h"

namespace {

constexpr int SIZE = 256;

struct Metal {
    uint32_t high, deep;
};
constexpr Metal GOLD{0xffe258, 0xf88a14}, SILVER{0xf4f8ff, 0x5a70b8}, BRONZE{0xf0a070, 0x74301c};

// `sign` is made of metal; `part` is a smaller detail in enamel that stands out from it.
struct Badge {
    const char* name;
    Metal frame;           // bronze for first steps, gold for what few reach
    uint32_t light, dark;  // colours behind the sign
    Metal metal;
    uint32_t gem;
    Flat sign, part = nullptr;
};

float zero(V2 p) { return std::fabs(box(p, {0.135f, 0.29f}, 0.10f)) - 0.065f; }
float gamepad(V2 p) { return join(box(p - V2{0, -0.04f}, {0.56f, 0.27f}, 0.2f), circle({std::fabs(p.x) - 0.42f, p.y - 0.18f}, 0.21f), 0.1f); }
float city(V2 p) {  // two towers and a wall with a gate
    const V2 m{std::fabs(p.x), p.y};
    return std::min({box(m - V2{0.46f, 0.26f}, {0.15f, 0.34f}), box(m - V2{0.35f, -0.12f}, {0.045f, 0.07f}),
                     box(m - V2{0.57f, -0.12f}, {0.045f, 0.07f}),
                     std::max(box(p - V2{0, 0.40f}, {0.34f, 0.20f}), 0.13f - length(V2{p.x, std::min(p.y - 0.44f, 0.f)}))});
}

const Badge BADGES[] = {
    // For online play
    {"first_win", BRONZE, 0xff4a6a, 0x8a0a3a, GOLD, 0xff2a4a, [](V2 p) { return star(p, 0.64f, 5, 0.48f) - 0.02f; },
     [](V2 p) { return star(p, 0.22f, 5, 0.48f); }},
    {"champion", GOLD, 0x8a1fd0, 0x3a0a8a, GOLD, 0xff2a5a,
     [](V2 p) {
         return std::min(crown(p), box(p - V2{0, 0.33f}, {0.53f, 0.10f}, 0.04f));
     },
     [](V2 p) {
         return std::min(circle(p - V2{0, 0.33f}, 0.075f), circle({std::fabs(p.x) - 0.30f, p.y - 0.33f}, 0.055f));
     }},
    {"centurion", GOLD, 0xd83a2a, 0x6a0a1a, SILVER, 0xffba24, shield,
     [](V2 p) { return std::max(shield(p * 1.35f) / 1.35f, std::min(std::fabs(p.x), std::fabs(p.y + 0.08f)) - 0.07f); }},
    {"veteran", SILVER, 0x2a8a5a, 0x0a3a3a, GOLD, 0xfff0a0,  // stripes for long service
     [](V2 p) {
         float d = 9;
         for (const float y : {0.02f, 0.27f, 0.52f}) d = std::min(d, stroke({std::fabs(p.x), p.y}, {0, y - 0.06f}, {0.50f, y - 0.18f}, 0.15f));
         return d;
     },
     [](V2 p) {
         return star(p - V2{0, -0.38f}, 0.25f, 5, 0.5f);
     }},
    {"tetris_maniac", SILVER, 0x1a3ac8, 0x0a1060, SILVER, 0x2ad0ff,
     [](V2 p) {
         return std::max(box(p, {0.62f, 0.62f}, 0.08f), 0.17f - std::fabs(p.x - 0.14f));
     },
     [](V2 p) {
         return cells(p - V2{0.14f, 0}, {{0, -1.5f}, {0, -0.5f}, {0, 0.5f}, {0, 1.5f}}, 0.30f);
     }},
    {"garbage_lord", SILVER, 0x1a9ac8, 0x0a2a6a, SILVER, 0xffc02a,  // rows with a gap, and who sends them
     [](V2 p) {
         return cells(p - V2{0, 0.34f}, {{-2, -1}, {-1, -1}, {0, -1}, {2, -1}, {-2, 0}, {-1, 0}, {0, 0}, {2, 0}, {-2, 1}, {-1, 1}, {0, 1}, {2, 1}},
                      0.25f);
     },
     [](V2 p) {
         return crown((p - V2{0, -0.36f}) * 1.45f) / 1.45f;
     }},
    {"sharpshooter", SILVER, 0x2a2a4a, 0x0c0c20, SILVER, 0xff2a4a,
     [](V2 p) {
         return std::min({std::fabs(circle(p, 0.50f)) - 0.075f, std::fabs(circle(p, 0.27f)) - 0.05f,
                          std::max(std::min(std::fabs(p.x), std::fabs(p.y)) - 0.045f, std::fabs(length(p) - 0.56f) - 0.10f)});
     },
     [](V2 p) { return circle(p, 0.12f); }},
    {"speedster", SILVER, 0x2a6aff, 0x1a1a9a, GOLD, 0xffffff, bolt},
    {"dig_master", SILVER, 0x9a5a2a, 0x3a1a10, SILVER, 0xffba24,
     [](V2 p) {
         const V2 q = turn(p - V2{0.05f, 0}, -0.75f);
         return std::max(std::fabs(length(q - V2{0, 0.42f}) - 0.86f) - 0.085f - 0.05f * cosine(q.x * 2), q.y + 0.12f);
     },
     [](V2 p) {
         return stroke(p, {-0.46f, 0.50f}, {0.30f, -0.32f}, 0.15f);
     }},
    {"untouchable", SILVER, 0x2ac8e8, 0x0a4a9a, SILVER, 0xffffff,  // a shield around one whole block
     [](V2 p) { return std::fabs(shield(p) + 0.05f) - 0.065f; },
     [](V2 p) {
         return box(p - V2{0, -0.03f}, {0.20f, 0.20f}, 0.03f);
     }},
    {"comeback_king", SILVER, 0x6a1a3a, 0x24081c, GOLD, 0xff4a1e, flame,
     [](V2 p) {
         return join(circle(p - V2{0.02f, 0.34f}, 0.17f), polygon(p, {{0.04f, -0.10f}, {0.18f, 0.30f}, {-0.14f, 0.30f}}), 0.08f);
     }},
    {"raid_slayer", GOLD, 0x5a2a8a, 0x14062a, SILVER, 0xff2a2a,  // a sword through the Overseer's lens
     [](V2 p) {
         const V2 q = turn(p, -PI / 4);
         return std::min({polygon(q, {{-0.09f, -0.45f}, {0.09f, -0.45f}, {0.09f, 0.62f}, {0, 0.80f}, {-0.09f, 0.62f}}),
                          box(q - V2{0, -0.48f}, {0.24f, 0.06f}, 0.04f), box(q - V2{0, -0.64f}, {0.055f, 0.13f}), circle(q - V2{0, -0.79f}, 0.09f)});
     },
     [](V2 p) {
         return cells(p, {{-1, -2}, {0, -2}, {1, -2}, {-2, -1}, {2, -1}, {-2, 0}, {0, 0}, {2, 0}, {-2, 1}, {2, 1}, {-1, 2}, {0, 2}, {1, 2}}, 0.17f);
     }},
    {"daily_streak3", BRONZE, 0xff8a2a, 0xa82a2a, SILVER, 0xff3a3a,
     [](V2 p) {
         return std::min(
             {std::max(box(p - V2{0, 0.06f}, {0.54f, 0.50f}, 0.08f), std::fabs(p.y + 0.22f) > 0.035f ? -9.f : 0.035f - std::fabs(p.y + 0.22f)),
              stroke({std::fabs(p.x), p.y}, {0.28f, -0.62f}, {0.28f, -0.40f}, 0.13f)});
     },
     [](V2 p) {
         return cells(p - V2{0, 0.17f}, {{-1, 0}, {0, 0}, {1, 0}}, 0.28f);
     }},
    {"ascendant", GOLD, 0x6a2ae0, 0x1c0a6a, SILVER, 0x5ae8ff, [](V2 p) { return std::fabs(gem(p)) - 0.045f; },
     [](V2 p) {
         return std::max(gem(p) + 0.09f, 0.022f - std::min(std::fabs(p.y + 0.12f), std::fabs(std::fabs(p.x) - 0.24f + (p.y + 0.12f) * 0.36f)));
     }},
    {"tempest", SILVER, 0x3a5a8a, 0x101a3a, SILVER, 0xffd83a, cloud_shape,
     [](V2 p) {
         return bolt((p - V2{0.02f, 0.30f}) * 1.6f) / 1.6f;
     }},
    {"old_guard", GOLD, 0x3a6a5a, 0x0c2a2a, GOLD, 0xfff0c0,
     [](V2 p) {
         return std::min({polygon(p, {{0, -0.62f}, {0.62f, -0.26f}, {-0.62f, -0.26f}}), box(p - V2{0, 0.48f}, {0.60f, 0.09f}, 0.02f),
                          box({std::fabs(p.x) - 0.44f, p.y - 0.08f}, {0.085f, 0.28f}, 0.02f),
                          box({std::fabs(p.x) - 0.15f, p.y - 0.08f}, {0.085f, 0.28f}, 0.02f)});
     }},
    // For playing alone
    {"solo_first", BRONZE, 0x2ab8ff, 0x1a3ac8, SILVER, 0xff3a6a, gamepad,
     [](V2 p) {
         const V2 q = p - V2{-0.30f, -0.05f};
         return std::min({std::max(box(q, {0.155f, 0.155f}), std::min(std::fabs(q.x), std::fabs(q.y)) - 0.055f), circle(p - V2{0.22f, 0.02f}, 0.07f),
                          circle(p - V2{0.38f, -0.12f}, 0.07f)});
     }},
    {"solo_bot_slayer", BRONZE, 0xff4a8a, 0x6a0a5a, SILVER, 0x4af0ff,
     [](V2 p) {
         return std::min({std::max(box(p - V2{0, 0.08f}, {0.50f, 0.42f}, 0.1f), -box(p - V2{0, 0.04f}, {0.38f, 0.22f}, 0.06f)),
                          stroke(p, {0, -0.34f}, {0, -0.52f}, 0.07f), circle(p - V2{0, -0.56f}, 0.09f),
                          box({std::fabs(p.x) - 0.57f, p.y - 0.08f}, {0.06f, 0.14f}, 0.03f)});
     },
     [](V2 p) {
         const V2 q{std::fabs(p.x) - 0.18f, p.y - 0.04f};
         return std::min(std::fabs(q.x - q.y), std::fabs(q.x + q.y)) * 0.707f - 0.035f + std::max(0.f, length(q) - 0.12f) * 2;
     }},
    {"solo_cpu_overlord", GOLD, 0x1aa87a, 0x0a3a4a, GOLD, 0x3affb0,
     [](V2 p) {
         return std::min(crown((p - V2{0, -0.24f}) * 1.35f) / 1.35f, std::fabs(box(p - V2{0, 0.34f}, {0.30f, 0.20f}, 0.04f)) - 0.05f);
     },
     [](V2 p) {
         return std::min(box(p - V2{0, 0.34f}, {0.17f, 0.09f}, 0.02f),
                         box({std::fabs(p.x) - 0.46f, std::fabs(p.y - 0.34f) - 0.10f}, {0.07f, 0.035f}));
     }},
    {"solo_tetris_master", SILVER, 0x2a8ae8, 0x0a1a7a, SILVER, 0x8af4ff,
     [](V2 p) {
         return std::fabs(polygon(p, {{0, -0.62f}, {0.54f, -0.31f}, {0.54f, 0.31f}, {0, 0.62f}, {-0.54f, 0.31f}, {-0.54f, -0.31f}})) - 0.045f;
     },
     [](V2 p) {
         const float top = polygon(p, {{0, -0.50f}, {0.42f, -0.27f}, {0, -0.04f}, {-0.42f, -0.27f}}),
                     side = polygon({std::fabs(p.x), p.y}, {{0.05f, 0.04f}, {0.45f, -0.18f}, {0.45f, 0.24f}, {0.05f, 0.48f}});
         return std::min(top, side);
     }},
    {"solo_high_climber", BRONZE, 0xff9a3a, 0xb83a3a, SILVER, 0xff2a4a,
     [](V2 p) {
         return std::min({box(p - V2{-0.42f, 0.44f}, {0.15f, 0.12f}, 0.02f), box(p - V2{-0.08f, 0.32f}, {0.15f, 0.24f}, 0.02f),
                          box(p - V2{0.26f, 0.20f}, {0.15f, 0.36f}, 0.02f), stroke(p, {0.26f, -0.1f}, {0.26f, -0.60f}, 0.07f)});
     },
     [](V2 p) {
         return polygon(p, {{0.26f, -0.62f}, {0.26f, -0.30f}, {-0.16f, -0.46f}});
     }},
    {"solo_survivor", BRONZE, 0x8a6a3a, 0x2a1a20, GOLD, 0xffe8a0,
     [](V2 p) {
         const V2 m{std::fabs(p.x), std::fabs(p.y)};
         return std::min(
             box(m - V2{0, 0.56f}, {0.42f, 0.07f}, 0.03f),
             std::fabs(polygon(m, {{-0.1f, -0.1f}, {0.045f, -0.1f}, {0.045f, 0.04f}, {0.33f, 0.36f}, {0.33f, 0.6f}, {-0.1f, 0.6f}})) - 0.035f);
     },
     [](V2 p) {
         return std::min(polygon(p, {{-0.22f, 0.46f}, {0.22f, 0.46f}, {0, 0.22f}}), polygon(p, {{-0.20f, -0.26f}, {0.20f, -0.26f}, {0, -0.04f}}));
     }},
    {"solo_speed_demon", SILVER, 0x3ad0c0, 0x0a4a7a, SILVER, 0xffffff,
     [](V2 p) {
         return std::min({stroke(p, {-0.60f, -0.16f}, {0.24f, -0.16f}, 0.13f),
                          std::max(std::fabs(circle(p - V2{0.24f, -0.34f}, 0.18f)) - 0.065f, -0.02f - (p.x - 0.24f) - 0.3f * (p.y + 0.34f)),
                          stroke(p, {-0.42f, 0.10f}, {0.36f, 0.10f}, 0.13f),
                          std::max(std::fabs(circle(p - V2{0.36f, 0.28f}, 0.18f)) - 0.065f, -0.02f - (p.x - 0.36f) + 0.3f * (p.y - 0.28f)),
                          stroke(p, {-0.60f, 0.34f}, {0.0f, 0.34f}, 0.13f)});
     }},
    // A hundred games; the button that opens all badges shows this one, too.
    {"solo_centurion", GOLD, 0xe02a5a, 0x5a0a4a, GOLD, 0xffffff,
     [](V2 p) {
         const V2 m{std::fabs(p.x), p.y};
         float d = std::min(std::max(std::fabs(length(p) - 0.57f) - 0.025f, -0.2f - p.y), star(p - V2{0, -0.50f}, 0.20f, 5, 0.5f));
         for (int i = 0; i < 6; ++i) {
             const float a = 1.32f - 0.36f * float(i);
             const V2 q = turn(m - V2{cosine(a), sine(a)} * 0.62f, 0.55f - a);
             d = std::min(d, std::max(length(q - V2{0.125f, 0}), length(q + V2{0.125f, 0})) - 0.20f);
         }
         return d;
     },
     [](V2 p) {
         const V2 q = p * 1.45f;
         return std::min({stroke(q, {-0.46f, -0.28f}, {-0.46f, 0.28f}, 0.15f), zero(q - V2{-0.12f, 0}), zero(q - V2{0.36f, 0})}) / 1.45f;
     }},
    {"solo_marathon_master", SILVER, 0x4a8ae8, 0x1a2a7a, SILVER, 0xffffff, mountain,
     [](V2 p) { return std::max(mountain(p) + 0.02f, p.y - 0.02f + 0.22f * std::fabs(fract(p.x * 3.4f) - 0.5f)); }},
    {"solo_gauntlet", GOLD, 0x2a2a8a, 0x0c0a3a, SILVER, 0xff4a8a,  // three robots at once
     [](V2 p) {
         const V2 m{std::fabs(p.x), p.y};
         return std::min({box(p - V2{0, -0.28f}, {0.27f, 0.22f}, 0.06f), box(m - V2{0.33f, 0.34f}, {0.27f, 0.22f}, 0.06f),
                          stroke(p, {0, -0.5f}, {0, -0.62f}, 0.07f)});
     },
     [](V2 p) {
         const V2 q = p.y < 0.03f ? p - V2{0, -0.28f} : V2{std::fabs(p.x) - 0.33f, p.y - 0.34f};
         return box({std::fabs(q.x) - 0.11f, q.y}, {0.055f, 0.075f}, 0.01f);
     }},
    {"solo_daily7", SILVER, 0xff6a5a, 0x6a1a6a, GOLD, 0xff3a3a,
     [](V2 p) {
         return std::min(std::max(sun_rays(p, {0, 0.14f}), p.y - 0.10f),
                         std::min(box(p - V2{0, 0.22f}, {0.60f, 0.045f}, 0.02f),
                                  std::min(box(p - V2{0, 0.37f}, {0.44f, 0.045f}, 0.02f), box(p - V2{0, 0.52f}, {0.26f, 0.045f}, 0.02f))));
     }},
    {"cipher_decrypt", SILVER, 0x0a8a5a, 0x04281c, SILVER, 0x5affa0,
     [](V2 p) {
         return std::min(
             box(p - V2{0, 0.24f}, {0.42f, 0.33f}, 0.07f),
             std::min(std::max(std::fabs(circle(p - V2{0.24f, -0.28f}, 0.24f)) - 0.06f, p.y + 0.28f), stroke(p, {0, -0.28f}, {0, -0.06f}, 0.12f)));
     },
     [](V2 p) {
         return std::min(circle(p - V2{0, 0.17f}, 0.095f), polygon(p, {{-0.045f, 0.2f}, {0.045f, 0.2f}, {0.08f, 0.42f}, {-0.08f, 0.42f}}));
     }},
    {"daily_first", BRONZE, 0x9a9a7a, 0x3a3a30, GOLD, 0xffffff,
     [](V2 p) {
         const V2 q = p - V2{-0.05f, 0.05f};
         return std::max(std::min({box(q, {0.40f, 0.40f}, 0.04f), circle(q - V2{0, -0.46f}, 0.14f), circle(q - V2{0.46f, 0}, 0.14f)}),
                         std::max(-circle(q - V2{-0.34f, 0}, 0.14f), -circle(q - V2{0, 0.34f}, 0.14f)));
     }},
    {"solo_wayfarer", BRONZE, 0x2a7a9a, 0x0a2a4a, GOLD, 0xff3a3a,
     [](V2 p) {
         return std::min(std::fabs(circle(p, 0.56f)) - 0.06f, polygon(p, {{0.10f, 0.10f}, {-0.34f, 0.34f}, {-0.10f, -0.10f}}));
     },
     [](V2 p) {
         return polygon(p, {{0.10f, 0.10f}, {0.34f, -0.34f}, {-0.10f, -0.10f}});
     }},
    {"solo_grandmaster", GOLD, 0x3a1a6a, 0x10062a, GOLD, 0xff2a5a,  // level 50
     [](V2 p) {
         const V2 q = p - V2{-0.25f, 0.24f};
         return std::min({stroke(q, {0.15f, -0.29f}, {-0.14f, -0.29f}, 0.13f), stroke(q, {-0.14f, -0.29f}, {-0.14f, -0.04f}, 0.13f),
                          stroke(q, {-0.14f, -0.04f}, {0.08f, -0.04f}, 0.13f), stroke(q, {0.08f, -0.04f}, {0.15f, 0.06f}, 0.13f),
                          stroke(q, {0.15f, 0.06f}, {0.15f, 0.20f}, 0.13f), stroke(q, {0.15f, 0.20f}, {0.06f, 0.29f}, 0.13f),
                          stroke(q, {0.06f, 0.29f}, {-0.15f, 0.29f}, 0.13f), zero(p - V2{0.27f, 0.24f})});
     },
     [](V2 p) {
         return crown((p - V2{0, -0.42f}) * 1.9f) / 1.9f;
     }},
    {"zodiac_ascended", GOLD, 0x2a3ac8, 0x0a0a3a, GOLD, 0xffffff, [](V2 p) { return star(p, 0.68f, 4, 0.36f) - 0.01f; },
     [](V2 p) {
         return std::min({star(p, 0.26f, 4, 0.36f), star(p - V2{0.44f, -0.42f}, 0.16f, 4, 0.36f), star(p - V2{-0.44f, 0.42f}, 0.13f, 4, 0.36f)});
     }},
    {"palisar_expert", GOLD, 0x4a7ae0, 0xc84a3a, SILVER, 0xffc82a, city,  // the sun comes up behind the walled city
     [](V2 p) {
         return std::max({sun_rays(p * 0.85f, {0, -0.06f}), 0.05f - city(p), p.y - 0.18f});
     }},
    {"net_overclock", BRONZE, 0x6a3a9a, 0x1a0a3a, SILVER, 0xffe04a,
     [](V2 p) {
         const float step = PI / 4, a = whole(angle(p) / step + 0.5f) * step;
         return std::max(std::min(circle(p, 0.48f), box(turn(p, -a) - V2{0.50f, 0}, {0.11f, 0.10f}, 0.02f)), 0.33f - length(p));
     },
     [](V2 p) { return bolt(p * 1.9f) / 1.9f; }},
    {"net_orbit", BRONZE, 0x1a1a5a, 0x06061c, GOLD, 0xff4a3a,
     [](V2 p) {
         const V2 q = turn(p, 0.45f);
         const float ring = std::fabs(length(V2{q.x, q.y * 3}) - 0.60f) * 0.55f - 0.042f;
         return std::max(ring, q.y < 0 ? 0.36f - length(p) : -9.f);
     },
     [](V2 p) {
         const V2 q = turn(p, 0.45f);
         return std::max(circle(p, 0.33f), q.y > 0 ? 0.06f - std::fabs(length(V2{q.x, q.y * 3}) - 0.60f) * 0.55f : -9.f);
     }},
    {"net_pugilox3", BRONZE, 0xffb02a, 0xb84a1a, SILVER, 0xf02a3a,
     [](V2 p) {
         return box(p - V2{0.06f, 0.50f}, {0.30f, 0.12f}, 0.03f);
     },
     [](V2 p) {
         return std::min(std::max(std::min(box(p - V2{0.08f, -0.16f}, {0.44f, 0.40f}, 0.26f), box(p - V2{0.08f, 0.16f}, {0.30f, 0.18f}, 0.05f)),
                                  0.035f - std::max(box(p - V2{-0.30f, 0.02f}, {0.28f, 0.15f}, 0.14f), -9.f)),
                         box(p - V2{-0.30f, 0.02f}, {0.26f, 0.13f}, 0.12f));
     }},
};

Surface shine(const Metal& metal, V3 p) {  // light above, deep below, and a sheen across
    const float sheen =
        cover(std::fabs(p.x * 0.8f + p.y * 0.5f + 0.22f) - 0.07f, 0.03f) + cover(std::fabs(p.x * 0.8f + p.y * 0.5f + 0.06f) - 0.02f, 0.03f);
    return {mix(mix(hex(metal.high), hex(metal.deep), smooth(-0.75f, 0.8f, p.y)), hex(0xffffff), 0.30f * sheen), 0.7f, 0.94f, 0.40f + 0.15f * sheen};
}

Image draw(const Badge& b) {
    const auto plate = [](V3 p) {
        const float out = box(V2{p.x, p.y}, {0.90f, 0.90f}, 0.10f);
        return std::min(slab(std::fabs(out) - 0.085f, p.z, 0.20f, 0.07f), slab(out, p.z + 0.12f, 0.16f, 0.03f));
    };
    // The sign is bent, so that its metal mirrors more than one colour.
    const auto bent = [](V3 p) { return p.z + 0.26f * p.x * p.x; };
    const auto sign = [&](V3 p) { return p.z > 0.5f ? p.z - 0.3f : slab(b.sign({p.x, p.y}), bent(p) - 0.12f, 0.16f, 0.07f) * 0.85f; };
    const auto part = [&](V3 p) {
        return !b.part ? 9.f : p.z > 0.6f ? p.z - 0.4f : slab(b.part({p.x, p.y}), bent(p) - 0.18f, 0.17f, 0.045f) * 0.85f;
    };
    const auto look = [&](V3 p) -> Surface {
        const float s = sign(p), g = part(p), ground = plate(p);
        if (g < std::min(s, ground)) return {hex(b.gem), 0.7f, 0, 0.35f};
        if (s < ground) return shine(b.metal, p);
        if (p.z > 0.06f) return shine(b.frame, p);
        const float ray = smooth(0.2f, 0.8f, std::fabs(fract(angle({p.x, p.y - 0.1f}) * 8 / PI) * 2 - 1));
        return {mix(hex(b.light), hex(b.dark), clamp01(length(V2{p.x, p.y}))) * (1 + 0.35f * ray), 0.6f, 0, 0.25f};
    };
    Studio studio;
    studio.key = hex(0xfff0da) * 1.6f;
    Image badge(SIZE, SIZE);
    shoot(
        badge, {.eye = {0.4f, -0.35f, 7}, .target = {0.01f, 0, 0}, .zoom = 7, .reach = 1.5f}, studio,
        [&](V3 p) {
            return std::min({plate(p), sign(p), part(p)});
        },
        look, 3);
    Image picture(SIZE, SIZE, hex(0x0d0820));
    picture.put(badge, {0, 0});
    picture.bloom(0.25f, 16, 0.7f);
    return picture;
}

}  // namespace

int main(int, char** argv) {
    for (const Badge& b : BADGES)
        if (stem(argv[1]) == b.name) save(draw(b), argv[2]);
}
