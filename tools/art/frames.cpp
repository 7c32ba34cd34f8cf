// Frames around the field. The game cuts a texture into nine parts and stretches the sides to many times their length.
// So frames are designed at the size that they have around a field of 12 by 22 cells, and each pixel of the texture
// shows the point where it will appear.
#include "painter.h"

namespace {

struct Texture {
    int w, h;
    float left, top, wide, high;  // the opening for the field, in shares of the texture's size, as the game has it
    float band;                   // width of the frame's band, in widths of the field
};
const Texture CHUNKY{640, 1188, 0.1981f, 0.1067f, 0.6148f, 0.7753f, 0.08f}, PIXEL{640, 1204, 0.1654f, 0.0879f, 0.668f, 0.8198f, 0.135f},
    STONE{640, 1026, 0.2982f, 0.186f, 0.4036f, 0.6083f, 0.08f};

// A point on the frame's band. All lengths are in widths of the band.
struct Spot {
    V2 at;         // position from the middle of the field
    V2 half;       // half of the field's size
    float out;     // distance from the frame's outer edge
    float along;   // distance from the nearer corner of the field; negative in the frame's corner
    bool upright;  // on the left or right side
};

template <class F>
Image frame(const Texture& t, F colour) {
    const float field_w = 1 / t.band, field_h = field_w * 22 / 12;
    const auto stretch = [](float x, float a, float b, float length) {  // one axis of the nine parts
        return x < a ? x / a - 1 : x < b ? (x - a) / (b - a) * length : length + (x - b) / (1 - b);
    };
    Image out(t.w, t.h);
    const int grid = 4;
    out.paint(out.all(), [&](V2 p) {
        if (p.x > t.left * float(t.w) + 1 && p.x < (t.left + t.wide) * float(t.w) - 1 && p.y > t.top * float(t.h) + 1 &&
            p.y < (t.top + t.high) * float(t.h) - 1)
            return Col{0, 0, 0, 0};
        Col sum{0, 0, 0, 0};
        for (int k = 0; k < grid * grid; ++k) {
            const V2 part = p + V2{(float(k % grid) + 0.5f) / grid - 0.5f, (float(k / grid) + 0.5f) / grid - 0.5f};
            Spot s;
            s.half = {field_w / 2, field_h / 2};
            s.at = V2{stretch(part.x / float(t.w), t.left, t.left + t.wide, field_w), stretch(part.y / float(t.h), t.top, t.top + t.high, field_h)} -
                   s.half;
            const float dx = std::fabs(s.at.x) - s.half.x, dy = std::fabs(s.at.y) - s.half.y;
            if (std::max(dx, dy) < 0) continue;
            s.out = 1 - std::max(dx, dy), s.upright = dx > dy, s.along = -std::min(dx, dy);
            sum = sum + colour(s);
        }
        return sum * (1.f / (grid * grid));
    });
    return out;
}

Studio neutral(float key) { return even_light(hex(0xffffff) * key, hex(0xffffff) * 0.5f, hex(0xffffff) * 0.2f); }

// Thick drawn plastic with clamps at the corners, in light grey: the game gives it the player's colour.
Image chunky() {
    const Studio studio = neutral(1.5f);
    return frame(CHUNKY, [&](const Spot& s) {
        // `m`: distance from the outer corner.
        const V2 outer = s.half + V2{1, 1}, m{outer.x - std::fabs(s.at.x), outer.y - std::fabs(s.at.y)};
        const auto body = [&](V2 p) { return std::max(box(p, outer, 0.55f), -box(p, s.half, 0.02f)); };
        const auto clamp = [&](V2 p) {  // two thick bars that meet in the corner
            const V2 c{outer.x - std::fabs(p.x), outer.y - std::fabs(p.y)};
            return std::max(body(p) + 0.02f, std::min(box(c - V2{1.1f, 0.5f}, {1.25f, 0.62f}, 0.1f), box(c - V2{0.5f, 1.1f}, {0.62f, 1.25f}, 0.1f)));
        };
        const auto round = [](float d, float width) {
            const float t = 1 - clamp01(-d / width);
            return width * std::sqrt(1 - t * t);
        };
        const auto height = [&](V2 p) { return round(body(p) + 0.08f, 0.30f) + 0.6f * round(clamp(p) + 0.05f, 0.12f); };
        const float d = body(s.at), c = clamp(s.at);
        if (d > 0) return Col{0, 0, 0, 0};
        const V3 n = relief(height, s.at, 0.02f);
        const bool corner = c < 0;
        float groove = corner ? 1 : smooth(0.03f, 0.07f, std::fabs(s.out - 0.5f));
        const float bolt = length(m - V2{0.52f, 0.52f}) - 0.17f;
        Col ink = studio.lit(n, {0, 0, 1}, {hex(corner ? 0xffffff : 0xc4c4c4), 0.5f, 0, 0.12f}, 1, 1) * mix(0.25f, 1, groove);
        if (corner) ink = mix(ink, hex(0x2a2a2a), smooth(0.02f, -0.02f, std::fabs(bolt) - 0.04f));
        const float line = std::min({-d, std::fabs(c) + (corner ? 0.f : 0.02f), 1.f});
        return solid(mix(hex(0x141414), ink, smooth(0.075f, 0.095f, line)));
    });
}

// Carved blocks of stone, a sign of squares on every other one.
Image stone() {
    const Studio studio = neutral(1.7f);
    return frame(STONE, [&](const Spot& s) {
        const V2 outer = s.half + V2{1, 1};
        const float length_of = s.upright ? 2 * s.half.y : 2 * s.half.x, at = (s.upright ? s.at.y : s.at.x) + length_of / 2;
        const int blocks = int(std::lround(length_of / 2.1f)), number = s.along < 0 ? -1 : int(at / length_of * float(blocks));
        const float gap = length_of / float(blocks);
        const auto seam = [&](V2 p) {  // distance to the nearest edge of the block around p
            const V2 m{outer.x - std::fabs(p.x), outer.y - std::fabs(p.y)};
            if (number < 0) return std::min({m.x, m.y, 1.16f - m.x, 1.16f - m.y});
            const float a = ((s.upright ? p.y : p.x) + length_of / 2) / gap - float(number), across = s.upright ? m.x : m.y;
            return std::min({across, 1 - across, a * gap, (1 - a) * gap});
        };
        const auto carving = [&](V2 p) {  // distance to the groove
            const V2 m{outer.x - std::fabs(p.x), outer.y - std::fabs(p.y)};
            if (number < 0) {  // a spiral of squares
                const V2 q = m - V2{0.55f, 0.55f};
                return std::min(std::fabs(box(q, {0.30f, 0.30f})) - 0.045f, box(q, {0.11f, 0.11f}));
            }
            const float a = ((s.upright ? p.y : p.x) + length_of / 2) / gap - float(number) - 0.5f, across = (s.upright ? m.x : m.y) - 0.5f;
            if (number % 2) return std::fabs(across) < 0.3f && std::fabs(a * gap) < 0.75f ? std::fabs(std::fabs(across) - 0.22f) - 0.035f : 1.f;
            const float step = whole(a * gap / 0.34f + 0.5f), off = a * gap - step * 0.34f;  // a row of small squares
            return std::fabs(step) > 2 ? 1.f : box({off, across - (int(step) % 2 ? 0.12f : -0.12f)}, {0.115f, 0.115f});
        };
        const auto height = [&](V2 p) {
            const float edge = seam(p), rough = cloud(p * 2.6f, 4, 3);
            return 0.16f * std::sqrt(clamp01(edge / 0.16f)) + 0.05f * rough - 0.07f * smooth(0.03f, -0.03f, carving(p));
        };
        const float edge = seam(s.at), chip = 0.035f + 0.03f * noise(s.at * 3, 8);
        if (s.out < 0.02f) return Col{0, 0, 0, 0};
        const V3 n = relief(height, s.at, 0.03f);
        Col c = studio.lit(n, {0, 0, 1},
                           {hex(0xd0ccc0) * (0.75f + 0.35f * chance(number, s.upright, 5) + 0.25f * cloud(s.at * 1.2f, 4, 6)), 0.1f, 0, 0.06f}, 1, 1);
        c = c * mix(0.35f, 1, smooth(-0.04f, 0.03f, carving(s.at)));
        return solid(c * smooth(0, chip, edge) + hex(0x0c0b0a) * 0.5f);
    });
}

// Vines in large dots, with a few flowers. They are light grey, and the game tints them with the player's green.
Image vines() {
    constexpr int N = 13;                                                         // dots across the band
    // A leaf that grows to the upper left: h light, # medium, o outline.
    static const char* LEAF[] = {".oooo...", "ohhhho..", "ohhh##o.", "oh##hh#o",
                                 ".o###hho", "..oooo#h"};
    static const char* FLOWER[] = {"..oo.", ".owwo", "owywo", ".owwo", "..oo."};
    const auto tone = [](char c) {
        return c == 'h'   ? solid(hex(0xffffff))
               : c == '#' ? solid(hex(0xb8b8b8))
               : c == 'o' ? solid(hex(0x3c3c3c))
               : c == 'w' ? solid(hex(0xffffff))
               : c == 'y' ? solid(hex(0x8a8a8a))
                          : Col{0, 0, 0, 0};
    };
    return frame(PIXEL, [&](const Spot& s) {
        const V2 outer = s.half + V2{1, 1};
        // Position in dots from the outer corner.
        const int x = int((outer.x - std::fabs(s.at.x)) * N), y = int((outer.y - std::fabs(s.at.y)) * N);
        const bool upright = x < y;
        const int along = std::max(x, y), across = std::min(x, y), seed = upright ? 2 : 0;
        const auto stem_at = [&](int a) { return int(7.5f + 2.4f * sine(float(a) * 0.34f + 1.6f)); };
        const int middle = stem_at(along);
        // A leaf grows on the side of the stem that has more room.
        const int every = 9, knot = (along + 4) / every, k_at = knot * every, grow = stem_at(k_at) < 7 ? 1 : -1;
        const int dx = along - k_at + 3, dy = grow > 0 ? across - stem_at(k_at) - 1 : stem_at(k_at) - 1 - across;
        Col c{0, 0, 0, 0};
        if (along > 8 && dx >= 0 && dx < 8 && dy >= 0 && dy < 6) {
            const bool flower = hash(knot, seed, 7) % 3 == 0;
            if (!flower || (dx < 5 && dy < 5)) c = tone(flower ? FLOWER[dy][dx] : LEAF[5 - dy][dx]);
        }
        const int off = across - middle;
        if (c.a == 0 && std::abs(off) <= 1) c = off == 0 ? solid(hex(0x9a9a9a)) : off < 0 ? solid(hex(0xe0e0e0)) : solid(hex(0x404040));
        if (along <= 10) {  // a knot of leaves in the corner
            const V2 q{float(x) - 6, float(y) - 6};
            const float r = length(q), petals = 3.6f + 1.9f * std::fabs(cosine(angle(q) * 2));
            if (r < petals + 0.9f)
                c = r > petals ? solid(hex(0x303030))
                    : r < 1.5f ? solid(hex(0xffffff))
                    : r < 2.4f ? solid(hex(0x505050))
                               : solid(q.x + q.y < 0 ? hex(0xf0f0f0) : hex(0x9a9a9a));
        }
        return c;
    });
}

// Steel with a gold edge and a thread of light.
Image palisar() {
    const int w = 640, h = 1120;
    const float band = 72;
    const V2 middle{float(w) / 2, float(h) / 2}, outer{middle.x - 1, middle.y - 1}, hole{middle.x - band, 0.8714f * float(h) / 2};
    const Studio studio = even_light(hex(0xfff2dc) * 1.7f, hex(0xa8c0f0) * 0.8f, hex(0x2a3050) * 0.5f);

    const auto corner = [&](V2 p) {  // distance to the plate that holds a corner
        const V2 q{middle.x - std::fabs(p.x - middle.x), middle.y - std::fabs(p.y - middle.y)};
        return std::max(box(q - V2{35, 35}, {33, 33}, 9), (q.x + q.y - 118) * 0.707f);
    };
    const auto gem = [&](V2 p) {
        const V2 q{middle.x - std::fabs(p.x - middle.x), middle.y - std::fabs(p.y - middle.y)};
        return (std::fabs(q.x - 34) + std::fabs(q.y - 34) - 17) * 0.707f;
    };
    const auto height = [&](V2 p) {
        const float out = -box(p - middle, outer, 12), in = box(p - middle, hole, 0);
        const auto round = [](float d, float width) {
            const float t = 1 - clamp01(d / width);
            return width * std::sqrt(1 - t * t);
        };
        float z = 0.9f * round(std::min(out, in), 9);                                            // gold beads along both edges
        z += -8 * smooth(13, 16, std::min(out, in)) + 0.7f * round(std::min(out, in) - 17, 17);  // a round steel bar between them
        if (const float c = -corner(p); c > 0) z = std::max(z, 6.f) + 0.9f * round(c, 9) - 5 * smooth(15, 18, c);
        if (const float g = -gem(p); g > 0) z += 1.1f * std::min(g, 9.f);
        return z;
    };
    Image frame(w, h);
    frame.paint(frame.all(), [&](V2 p) {
        const float out = -box(p - middle, outer, 12), in = box(p - middle, hole, 0);
        if (in < -1 || out < -1) return Col{0, 0, 0, 0};
        const float c = -corner(p), g = -gem(p), across = std::min(out, in);
        const Surface gold{hex(0xffb824), 0.8f, 0.8f, 0.08f}, steel{hex(0x2c4c94), 0.8f, 0.4f}, dark{hex(0x0a1024), 0.3f, 0},
            blue{hex(0x2ab8ff), 0.9f, 0, 0.8f};
        const Surface& s = g > 0 ? blue : c > 0 ? (c < 14 ? gold : dark) : across < 12 ? gold : across < 16 ? dark : steel;
        Col ink = studio.lit(relief(height, p, 1), {0, 0, 1}, s, 1, c < 0 && c > -6 ? 0.5f : 1);
        if (c < 0) ink = ink + hex(0x39c8ff) * (0.9f * cover(std::fabs(out - in) / 2 - 1.6f, 1.5f) + 0.25f * halo(std::fabs(out - in) / 2, 5));
        return solid(ink) * (cover(-out) * cover(-in));
    });
    return frame;
}

}  // namespace

int main(int, char** argv) {
    const std::string name = stem(argv[1]);
    save(name == "chunky_frame" ? chunky() : name == "pixel_frame" ? vines() : name == "stone_frame" ? stone() : palisar(), argv[2]);
}
