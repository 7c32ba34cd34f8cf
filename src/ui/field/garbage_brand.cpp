#include "ui/field/garbage_brand.h"
#include "ui/field/garbage_tiles.h"
#include <algorithm>
#include <list>
#include <map>
#include <tuple>

namespace {
// Tiles that were painted already. Each new size of the window adds some, so the tiles longest out of use are dropped.
class TileCache {
public:
    struct Key {
        std::string_view style;   // one of the literals below, never a caller's text
        int px, variant;
        bool operator<(const Key& o) const { return std::tie(style, px, variant) < std::tie(o.style, o.px, o.variant); }
    };
    template <class F> Picture get(const Key& key, F paint) {
        if (const auto found = _by_key.find(key); found != _by_key.end()) {
            _tiles.splice(_tiles.begin(), _tiles, found->second);
            return found->second->second;
        }
        _tiles.emplace_front(key, Picture(paint()));
        _by_key[key] = _tiles.begin();
        if (_tiles.size() > size_t(GarbageBrand::MOST_TILES)) {
            _by_key.erase(_tiles.back().first);
            _tiles.pop_back();
        }
        return _tiles.front().second;
    }
    int size() const { return int(_tiles.size()); }

private:
    std::list<std::pair<Key, Picture>> _tiles;   // the most recently used tile first
    std::map<Key, std::list<std::pair<Key, Picture>>::iterator> _by_key;
};
TileCache& tiles() {
    static TileCache all;
    return all;
}

std::string_view known_style(std::string_view style) {   // the same text as a literal; empty: an unknown style
    for (const auto& styles : {std::span<const std::string_view>(GARBAGE_STYLE_IDS).subspan(1),
             std::span<const std::string_view>(EPISODE_STYLES)})
        for (const std::string_view known : styles)
            if (known == style) return known;
    return {};
}
int variant_of(int seed) { return int(std::abs(int64_t(seed)) % GarbageBrand::VARIANTS); }
int tile_side(const Canvas& c, Rect r) { return std::max(6, int(std::lround(r.w * c.density()))); }

// ---- Moving overlays on top of the tiles ----

struct Overlay {
    Canvas& canvas;
    Rect r;
    double seconds;
    int seed;
    float alpha;

    // 0 to 1
    float wave(double speed, float shift) const {
        return 0.5f + 0.5f * float(std::sin(speed * seconds + double(shift)));
    }
    int64_t hash_of_step(int steps_a_second, int salt) const {
        return garbage_hash(seed, int64_t(std::floor(seconds * steps_a_second)), salt);
    }

    void obsidian() const {   // the magma pulses, each cell in its own time
        const int px = tile_side(canvas, r), variant = variant_of(seed);
        const Picture veins = tiles().get({"veins", px, variant}, [&] { return paint_obsidian_veins(px, variant); });
        canvas.picture(veins, r, Color().alpha((0.35f + 0.65f * wave(2.3, 0.37f * float(seed % 17))) * alpha));
    }
    void glitch() const {   // horizontal bands slip aside, or the whole cell flickers
        const int64_t h = hash_of_step(9, 7);
        if (h % 7 == 0) {
            const float aside = 0.06f * r.w * float(h % 5 - 2), top = r.y + 0.22f * r.h * float(h % 4);
            canvas.fill({r.x + aside, top, r.w, 0.18f * r.h}, GarbageBrand::NEON_CYAN.alpha(0.55f * alpha));
            canvas.fill(
                {r.x - aside, top + 0.18f * r.h, r.w, 0.09f * r.h}, GarbageBrand::NEON_PINK.alpha(0.45f * alpha));
        } else if (h % 5 == 0) canvas.fill(r, Color().alpha(0.1f * alpha));
    }
    void frost() const {   // now and then light glints across the ice
        const double phase = 0.45 * seconds + 0.137 * (seed % 23), part = phase - std::floor(phase);
        if (part >= 0.18) return;
        // Where the light begins at the cell's bottom, in widths of the cell
        const float k = float(part / 0.18), x = 1.6f * k - 0.3f;
        // The part of the light that lies on the cell
        const float low = std::clamp(-2 * x, 0.f, 1.f), high = std::clamp(2 - 2 * x, 0.f, 1.f);
        auto at = [&](float up) { return Vec2{r.x + r.w * (x + 0.5f * up), r.bottom() - r.h * up}; };
        const Color shine = Color().alpha(0.55f * std::sin(k * TAU / 2) * alpha);
        if (high > low) canvas.line(at(low), at(high), shine, std::max(1.f, 0.12f * r.w), Edge::smooth);
    }
    void conductor() const {   // a violet pulse, and sparks that leap across
        const float pulse = wave(5, 0.41f * float(seed % 13));
        canvas.fill(r, GarbageBrand::VIOLET.alpha((0.1f + 0.14f * pulse) * alpha));
        const int64_t h = hash_of_step(6, 13);
        if (h % 4) return;
        const float middle = r.y + r.h * (0.2f + 0.6f * float(h % 7) / 6);
        Vec2 spark[5];
        for (int i = 0; i < 5; ++i) {
            const float jump = 0.5f * r.h * (float(garbage_hash(h, i, 3) % 100) / 100 - 0.5f);
            spark[i] = {
                r.x + r.w * float(i) / 4, std::clamp(middle + jump, r.y + 1, std::max(r.y + 1, r.bottom() - 1))};
        }
        canvas.line(
            spark, GarbageBrand::VIOLET.lighter(0.5f).alpha(0.9f * alpha), std::max(1.f, 0.07f * r.w), Edge::smooth);
    }
};
constexpr struct {
    std::string_view style;
    void (Overlay::*draw)() const;
} OVERLAYS[] = {{"obsidian", &Overlay::obsidian}, {"glitch", &Overlay::glitch}, {"frost", &Overlay::frost},
    {"conductor", &Overlay::conductor}};
}   // namespace

bool GarbageBrand::animated(std::string_view style) {
    return std::any_of(
        std::begin(OVERLAYS), std::end(OVERLAYS), [&](const auto& overlay) { return overlay.style == style; });
}
Picture GarbageBrand::tile(std::string_view style, int px, int seed) {
    const std::string_view known = known_style(style);
    if (known.empty() || px < 1) return {};
    return tiles().get({known, px, variant_of(seed)}, [&] { return paint_garbage_tile(known, px, variant_of(seed)); });
}
int GarbageBrand::cached_tiles() { return tiles().size(); }

void GarbageBrand::draw_cell(Canvas& canvas, Rect r, std::string_view style, float alpha, int seed) {
    canvas.picture(tile(style, tile_side(canvas, r), seed), r, Color().alpha(alpha));
}
void GarbageBrand::overlay(Canvas& canvas, Rect r, std::string_view style, double seconds, int seed, float alpha) {
    const Overlay overlay{canvas, r, seconds, seed, alpha};
    for (const auto& [name, draw] : OVERLAYS)
        if (name == style) return (overlay.*draw)();
}
