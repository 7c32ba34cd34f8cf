#include "ui/field/garbage_tiles.h"
#include "ui/field/garbage_brand.h"
#include <algorithm>

int64_t garbage_hash(int64_t a, int64_t b, int64_t c) {
    uint64_t h = uint64_t(a) * 73856093u ^ uint64_t(b) * 19349663u ^ uint64_t(c) * 83492791u;
    h = (h ^ uint64_t(int64_t(h) >> 13)) * 1274126177u;
    h ^= uint64_t(int64_t(h) >> 16);
    return int64_t((h >> 63 ? 0 - h : h) & uint64_t(INT64_MAX));
}

namespace {
constexpr Color COPPER{0.7216f, 0.451f, 0.2275f};

struct Tile {
    const int px, v;   // the tile's side and variant
    std::vector<Color> pixels;

    Tile(int px, int variant) : px(px), v(variant), pixels(size_t(px) * size_t(px), CLEAR) {}
    Color& at(int x, int y) { return pixels[size_t(y) * size_t(px) + size_t(x)]; }
    bool on_rim(int x, int y) const { return x == 0 || y == 0 || x == px - 1 || y == px - 1; }
    float to_edge(int x, int y) const { return float(std::min({x, y, px - 1 - x, px - 1 - y})); }
    float from_middle(int x, int y) const {   // 1 in the middle of a side
        const float half = float(px) / 2;
        return std::hypot(float(x) - half, float(y) - half) / half;
    }
    float part(int pixel) const { return float(pixel) / float(px); }
    int hash(int a, int b, int below) const { return int(garbage_hash(v, a, b) % below); }

    // Noise from 0 to 1. Its grain is 1 to 3 pixels wide, its seed differs from variant to variant.
    float noise(int x, int y, int seed, int grain = 1) const {
        return float(garbage_hash(x / grain, y / grain, seed + v) % 1000) / 1000;
    }

    template <class F> void each(F paint) {   // paint(x, y) gives the new colour
        for (int y = 0; y < px; ++y)
            for (int x = 0; x < px; ++x) at(x, y) = paint(x, y);
    }
    // Calls paint(x, y, part of the way) from a point up to the tile's edge
    template <class F> void ray(Vec2 from, float angle, F paint) {
        const Vec2 step{std::cos(angle), std::sin(angle)};
        for (int k = 0; k < px; ++k) {
            const Vec2 p = from + step * float(k);
            const int x = int(p.x), y = int(p.y);
            if (x < 1 || y < 1 || x > px - 2 || y > px - 2) return;
            paint(x, y, part(k));
        }
    }
    void bevel(float light, float dark) {
        const int width = std::max(1, px / 12);
        each([&](int x, int y) {
            const Color c = at(x, y);
            if (on_rim(x, y)) return c.darker(0.6f);
            if (x <= width || y <= width) return c.lighter(light);
            return x >= px - 1 - width || y >= px - 1 - width ? c.darker(dark) : c;
        });
    }
    Pixels finished() const {
        Pixels out(px, px);
        for (int y = 0; y < px; ++y)
            for (int x = 0; x < px; ++x) out.set(x, y, pixels[size_t(y) * size_t(px) + size_t(x)]);
        return out;
    }
};

void paint_hazard(Tile& t) {
    const float stripe = std::max(2.f, float(t.px) / 3.2f), shift = 0.5f * float(t.v) * stripe;
    t.each([&](int x, int y) {
        const bool yellow = int((float(x + y) + shift) / stripe) % 2 == 0;
        return (yellow ? GarbageBrand::HAZARD_YELLOW : Color{0.0863f, 0.0745f, 0.0471f})
            .darker(0.12f * t.noise(x, y, 11));
    });
    t.bevel(0.25f, 0.35f);
}

// Follows two cracks, one from the tile's top and one from its bottom. The stone and the glowing veins over it are both
// painted along them.
template <class F> void walk_cracks(const Tile& t, F paint) {   // calls paint(x, y, whether this is the crack's middle)
    const int reach = std::max(1, t.px / 16) - 1;
    for (const bool up : {false, true}) {
        int x = t.hash(up, 3, t.px), y = up ? t.px - 1 : 0;
        for (int step = 0; step < t.px; ++step) {
            for (int dy = -reach; dy <= reach; ++dy)
                for (int dx = -reach; dx <= reach; ++dx)
                    if (x + dx >= 0 && y + dy >= 0 && x + dx < t.px && y + dy < t.px)
                        paint(x + dx, y + dy, dx == 0 && dy == 0);
            x = std::clamp(x + int(garbage_hash(x, y, t.v) % 3) - 1, 1, t.px - 2);
            y += up ? -1 : 1;
            if (up ? float(y) < 0.38f * float(t.px) : float(y) > 0.62f * float(t.px)) break;
        }
    }
}
void paint_obsidian(Tile& t) {
    t.each([&](int x, int y) {
        return Color{0.1059f, 0.0784f, 0.1255f}.lighter(
            0.22f * (0.6f * t.noise(x, y, 31, 2) + 0.4f * t.noise(x, y, 37)));
    });
    walk_cracks(t, [&](int x, int y, bool) { t.at(x, y) = {0.2902f, 0.0863f, 0.0235f}; });
    t.bevel(0.18f, 0.45f);
}

void paint_plating(Tile& t) {
    t.each([&](int x, int y) {
        const float g = 0.36f - 0.12f * t.part(y) + 0.1f * t.noise(0, y, 51) + 0.04f * t.noise(x, y, 53);
        return Color{0.92f * g, 0.98f * g, 1.08f * g};
    });
    t.bevel(0.3f, 0.45f);
    const float radius = std::max(1.2f, 0.09f * float(t.px)), inset = 0.2f * float(t.px), far = float(t.px) - 1 - inset;
    for (const Vec2 rivet : {Vec2{inset, inset}, {far, inset}, {inset, far}, {far, far}})
        t.each([&](int x, int y) {
            const Vec2 d = Vec2{float(x), float(y)} - rivet;
            if (d.length() <= radius) {
                const float light = 1 - (d + Vec2{0.4f * radius, 0.4f * radius}).length() / (1.6f * radius);
                return Color{0.55f, 0.58f, 0.63f}.lighter(0.5f * std::clamp(light, 0.f, 1.f));
            }
            return d.length() <= radius + 1 ? Color{0.08f, 0.09f, 0.11f} : t.at(x, y);
        });
}

void paint_glitch(Tile& t) {
    const int px = t.px;
    t.each([&](int x, int y) {
        return Color{0.1647f, 0.0588f, 0.2902f}.mix({0.2902f, 0.102f, 0.4784f}, 0.3f * t.part(x + y));
    });
    for (int block = 0; block < 5 + t.v % 3; ++block) {
        const int64_t h = garbage_hash(t.v, block, 91);
        const int left = int(h % px), top = int(h / 7 % px);
        const int width = std::max(2, px / 5 + int(h / 13 % std::max(2, px / 2))),
                  height = std::max(2, px / 8 + int(h / 17 % std::max(2, px / 5)));
        const Color color = block == 0 ? Color{0.7804f, 0.4902f, 1}
                          : block % 2  ? GarbageBrand::NEON_CYAN
                                       : GarbageBrand::NEON_PINK;
        for (int y = top; y < std::min(px, top + height); ++y)
            for (int x = left; x < std::min(px, left + width); ++x) t.at(x, y) = color;
    }
    for (int bar = 0; bar < 2; ++bar)
        for (int x = 0, y = t.hash(bar, 5, px); x < px; ++x)
            t.at(x, y) = (bar ? GarbageBrand::NEON_PINK : GarbageBrand::NEON_CYAN).lighter(0.2f);
    t.each([&](int x, int y) {   // lines as on an old screen, and coloured fringes at the left and right edge
        const Color c = y % 2 ? t.at(x, y).darker(0.28f) : t.at(x, y);
        return x < 2 ? c.mix(GarbageBrand::NEON_CYAN, 0.45f) : x >= px - 2 ? c.mix(GarbageBrand::NEON_PINK, 0.45f) : c;
    });
    t.bevel(0.15f, 0.4f);
}

void paint_frost(Tile& t) {
    const int px = t.px;
    t.each([&](int x, int y) {
        const float pale = 0.35f + 0.55f * t.from_middle(x, y) + 0.14f * t.noise(x, y, 61, 2);
        return Color{0.3647f, 0.6118f, 0.8f}.mix(GarbageBrand::FROST, std::clamp(pale, 0.f, 1.f));
    });
    const int spread = std::max(1, px / 3);
    const Vec2 origin{0.3f * float(px) + float(t.hash(1, 9, spread)), 0.3f * float(px) + float(t.hash(2, 9, spread))};
    for (int ray = 0; ray < 4; ++ray)
        t.ray(origin, float(t.hash(ray, 17, 628)) / 100,
            [&](int x, int y, float) { t.at(x, y) = t.at(x, y).lighter(0.45f); });
    const float rim = float(std::max(1, px / 7));
    t.each([&](int x, int y) {
        return t.to_edge(x, y) < rim && t.noise(x, y, 71) > 0.35f ? t.at(x, y).lighter(0.65f) : t.at(x, y);
    });
    t.bevel(0.25f, 0.3f);
}

void paint_barnacle(Tile& t) {
    t.each([&](int x, int y) {
        const float g = 0.24f + 0.05f * t.noise(x, y, 81) - 0.06f * t.part(y);
        const float algae = 0.6f * t.noise(x, y, 83, 3) + 0.4f * t.noise(x, y, 87, 2);
        return Color{0.85f * g, 0.95f * g, 1.05f * g}.mix(
            {0.3098f, 0.4784f, 0.2902f}, std::clamp(3 * (algae - 0.55f), 0.f, 0.85f));
    });
    t.bevel(0.2f, 0.45f);
    const float radius = std::max(1.5f, 0.13f * float(t.px));
    const int span = std::max(1, int(float(t.px) - 2 * radius - 2));
    for (int shell = 0; shell < 2 + t.v % 2; ++shell) {
        const int64_t h = garbage_hash(t.v, shell, 89);
        const Vec2 middle{radius + 1 + float(h % span), radius + 1 + float(h / 7 % span)};
        t.each([&](int x, int y) {
            const float d = (Vec2{float(x), float(y)} - middle).length();
            if (t.on_rim(x, y) || d > radius + 0.8f) return t.at(x, y);
            if (d <= 0.38f * radius) return Color{0.1059f, 0.1333f, 0.1333f};
            return d <= radius ? Color{0.8118f, 0.7843f, 0.6902f}.darker(0.15f + 0.35f * d / radius)
                               : Color{0.1725f, 0.2f, 0.1882f};
        });
    }
}

void paint_conductor(Tile& t) {
    const int px = t.px, bands = 2 + t.v % 2;
    t.each([&](int x, int y) {
        const float near = std::clamp(1 - t.from_middle(x, y), 0.f, 1.f);
        return Color{0.0784f, 0.0392f, 0.1333f}
            .mix({0.3529f, 0.1647f, 0.6039f}, 0.8f * near)
            .lighter(0.05f * t.noise(x, y, 91));
    });
    for (int band = 0; band < bands; ++band) {
        const int row = int(float(px) * (0.25f + 0.5f * float(band) / float(bands - 1)));
        for (int x = 1; x <= px - 2; ++x) {
            if (row - 1 >= 1 && row - 1 <= px - 2) t.at(x, row - 1) = COPPER.lighter(0.25f);
            if (row >= 1 && row <= px - 2) t.at(x, row) = COPPER;
        }
    }
    const float core = std::max(1.f, 0.12f * float(px));
    t.each([&](int x, int y) {
        return t.from_middle(x, y) * float(px) / 2 <= core ? GarbageBrand::VIOLET.lighter(0.45f) : t.at(x, y);
    });
    t.bevel(0.15f, 0.45f);
}

void paint_rust(Tile& t) {
    const int px = t.px;
    t.each([&](int x, int y) {
        const float g = 0.27f + 0.05f * t.noise(x, y, 101) - 0.05f * t.part(y);
        const float rot = 0.6f * t.noise(x, y, 103, 3) + 0.4f * t.noise(x, y, 107, 2);
        const Color rust = GarbageBrand::RUST.darker(0.25f * t.noise(x, y, 109));
        return Color{0.95f * g, 0.98f * g, 1.04f * g}.mix(rust, std::clamp(2.6f * (rot - 0.5f), 0.f, 0.9f));
    });
    const int streak = int(float(px) * (0.3f + 0.4f * float(t.hash(3, 111, 100)) / 100));
    for (int y = px / 4; y <= px - 2; ++y)
        for (int x = std::max(1, streak - 1); x <= std::min(px - 2, streak); ++x)
            t.at(x, y) = t.at(x, y).mix(GarbageBrand::RUST, 0.55f * (1 - t.part(y)));
    t.bevel(0.18f, 0.45f);
    const float radius = std::max(1.f, 0.08f * float(px));
    for (const float across : {0.22f, 0.78f})
        t.each([&](int x, int y) {
            const float d = (Vec2{float(x), float(y)} - Vec2{across, 0.2f} * float(px)).length();
            if (t.on_rim(x, y) || d > radius + 0.8f) return t.at(x, y);
            return d <= radius ? Color{0.5f, 0.48f, 0.46f}.lighter(0.3f * (1 - d / radius)) : Color{0.1f, 0.09f, 0.08f};
        });
}

void paint_eclipse(Tile& t) {
    const int px = t.px;
    t.each([&](int x, int y) {
        const float g = 0.1f + 0.05f * t.noise(x, y, 121, 2), shine = 1 - t.part(x + y);
        return Color{0.9f * g, 0.7f * g, 1.35f * g}.mix({0.55f, 0.45f, 0.8f}, 0.45f * std::max(0.f, shine - 0.35f));
    });
    const int spread = std::max(1, px / 2);
    const Vec2 origin{
        0.25f * float(px) + float(t.hash(5, 131, spread)), 0.25f * float(px) + float(t.hash(6, 131, spread))};
    for (int ray = 0; ray < 3; ++ray)
        t.ray(origin, float(t.hash(ray, 137, 628)) / 100, [&](int x, int y, float part) {
            const float a = 1 - part;
            t.at(x, y) = t.at(x, y).mix({0.9f, 0.75f, 1}, 0.5f + 0.4f * a);
            if (y < px - 1 && x + 1 < px - 1) t.at(x + 1, y) = t.at(x + 1, y).mix(GarbageBrand::VIOLET, 0.45f * a);
            if (x < px - 1 && y + 1 < px - 1) t.at(x, y + 1) = t.at(x, y + 1).mix(GarbageBrand::VIOLET, 0.45f * a);
        });
    t.bevel(0.22f, 0.5f);
}

constexpr struct {
    std::string_view style;
    void (*paint)(Tile&);
} PAINTERS[] = {
    {"hazard", paint_hazard},
    {"obsidian", paint_obsidian},
    {"plating", paint_plating},
    {"glitch", paint_glitch},
    {"frost", paint_frost},
    {"barnacle", paint_barnacle},
    {"conductor", paint_conductor},
    {"rust", paint_rust},
    {"eclipse", paint_eclipse},
};
}   // namespace

Pixels paint_garbage_tile(std::string_view style, int px, int variant) {
    for (const auto& painter : PAINTERS)
        if (painter.style == style) {
            Tile tile(px, variant);
            painter.paint(tile);
            return tile.finished();
        }
    return {};
}
Pixels paint_obsidian_veins(int px, int variant) {
    Tile tile(px, variant);
    const Color core = GarbageBrand::MAGMA.lighter(0.35f).alpha(0.95f);
    walk_cracks(tile, [&](int x, int y, bool middle) {
        Color& c = tile.at(x, y);
        // The steps of a crack overlap, and the bright core must not be painted over
        if (!(c == core)) c = middle ? core : GarbageBrand::MAGMA.alpha(0.6f);
    });
    return tile.finished();
}
