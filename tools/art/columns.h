// A landscape of square columns: gorges, cities, ice, machines. One ray for each pixel finds what is visible. x points
// right, y down, z ahead. The ground is at y = 0, so a column's top is at minus its height.
#pragma once
#include "painter.h"

// Where a ray meets the landscape.
struct Met {
    float far = 1e9f;  // distance; 1e9: the ray meets nothing
    V3 at, normal;
    float height = 0;  // height of the column; 0 with id 0: the ground
    uint32_t id = 0;
    float rim = 0;  // distance to the nearest edge of the face that was met

    bool nothing() const { return far > 1e8f; }
    // A number for the side that was met. It changes wherever an edge is visible.
    uint32_t side() const { return id + (normal.x != 0) + 2 * (normal.z != 0); }
    // From 0 to `most`, another value for each column.
    float tone(float most) const { return most * float(id >> 8 & 255) / 255; }
    // The light on the side that was met, given for each direction that a side can face.
    float lamp(float top, float left, float right, float front) const {
        return normal.y < 0 ? top : normal.x < 0 ? left : normal.x > 0 ? right : front;
    }
    // Position on the side that was met.
    V2 face() const { return normal.y < 0 ? V2{at.x, at.z} : V2{normal.x != 0 ? at.z : at.x, at.y}; }
    // The same, but the pattern continues around the column's corners.
    V2 wrapped() const { return normal.y < 0 ? V2{at.x, at.z} : V2{at.x + at.z, at.y}; }
    float edge(float width = 0.012f) const { return cover(rim - width - 0.0009f * far, 0.02f + 0.002f * far); }
    // Share of a colour that haze hides. `clear`: how far one can see.
    float haze(float clear, float steep = 1.5f) const { return 1 - fall(power(far / clear, steep)); }
};

// The direction in which a backdrop shows the point p.
inline V3 ray(V2 p, float horizon) { return unit({(p.x - 960) / 1000, (p.y - horizon) / 1000, 1}); }

class Columns {
public:
    Columns(float (*height)(int x, int z), float half_width) : _half(half_width) {
        for (int z = 0; z < DEEP; ++z)
            for (int x = -WIDE; x < WIDE; ++x) _heights.push_back(height(x, z));
        _tallest = *std::max_element(_heights.begin(), _heights.end());
    }

    Met cast(V3 eye, V3 d) const {  // goes along the ray from square to square
        const auto over = [](float v) { return 1 / (std::fabs(v) < 1e-6f ? 1e-6f : v); };
        const V3 inv{over(d.x), over(d.y), over(d.z)};
        const int step_x = d.x > 0 ? 1 : -1, step_z = d.z > 0 ? 1 : -1;
        int x = int(whole(eye.x)), z = int(whole(eye.z));
        float next_x = (float(x + (step_x > 0)) - eye.x) * inv.x, next_z = (float(z + (step_z > 0)) - eye.z) * inv.z;
        const float ground = d.y > 0 ? -eye.y * inv.y : 1e9f;
        while (z >= 0 && z < DEEP && x >= -WIDE && x < WIDE) {
            const float h = _heights[size_t(z * 2 * WIDE + x + WIDE)];
            const float ax = (float(x) + 0.5f - _half - eye.x) * inv.x, bx = (float(x) + 0.5f + _half - eye.x) * inv.x;
            const float az = (float(z) + 0.5f - _half - eye.z) * inv.z, bz = (float(z) + 0.5f + _half - eye.z) * inv.z;
            const float ay = (-h - eye.y) * inv.y, by = -eye.y * inv.y;
            const float tx = std::min(ax, bx), ty = std::min(ay, by), tz = std::min(az, bz), in = std::max({tx, ty, tz});
            if (h > 0 && in > 1e-4f && in < std::min({std::max(ax, bx), std::max(ay, by), std::max(az, bz)})) {
                const V3 n = in == ty ? V3{0, -1, 0} : in == tx ? V3{float(-step_x), 0, 0} : V3{0, 0, float(-step_z)}, p = eye + d * in;
                const float to_x = _half - std::fabs(p.x - float(x) - 0.5f), to_z = _half - std::fabs(p.z - float(z) - 0.5f);
                return {in, p, n, h, hash(x, z, 9) | 1, n.y != 0 ? std::min(to_x, to_z) : std::min(h + p.y, n.x != 0 ? to_z : to_x)};
            }
            const float leave = std::min(next_x, next_z);
            if (ground < leave) break;
            if (d.y < 0 && eye.y + d.y * leave < -_tallest) return {};
            if (next_x < next_z)
                x += step_x, next_x += std::fabs(inv.x);
            else
                z += step_z, next_z += std::fabs(inv.z);
        }
        if (ground > 200) return {};
        return {ground, eye + d * ground, {0, -1, 0}, 0, 0, 0};
    }

private:
    static constexpr int DEEP = 96, WIDE = 64;
    float _half, _tallest;
    std::vector<float> _heights;
};

// Paints colour(point, id). Only where the id changes, it takes four samples for each pixel.
template <class F>
void paint_sharp(Image& picture, F colour) {
    std::vector<uint32_t> ids(picture.px.size());
    picture.paint(picture.all(), [&](V2 p) { return colour(p, ids[size_t(p.y) * size_t(picture.w) + size_t(p.x)]); });
    picture.paint({1, 1, float(picture.w) - 1, float(picture.h) - 1}, [&](V2 p) {
        const size_t i = size_t(p.y) * size_t(picture.w) + size_t(p.x), w = size_t(picture.w);
        if (ids[i] == ids[i - 1] && ids[i] == ids[i + 1] && ids[i] == ids[i - w] && ids[i] == ids[i + w]) return Col{0, 0, 0, 0};
        uint32_t ignored = 0;
        Col sum{0, 0, 0, 0};
        for (const V2 off : {V2{-0.375f, -0.125f}, V2{0.125f, -0.375f}, V2{0.375f, 0.125f}, V2{-0.125f, 0.375f}})
            sum = sum + colour(p + off, ignored) * 0.25f;
        return sum;
    });
}

// Shafts of light in the air. far(d): distance to what stands in the direction d; lit(point): how much light the air
// gets there. Light in the air has no edges, so a quarter of a backdrop's size is enough.
template <class Far, class Lit>
Image beams(V3 eye, float horizon, Far far, Lit lit, float reach) {
    Image air(480, 270);
    air.paint(air.all(), [&](V2 p) {
        const V3 d = ray(p * 4, horizon);
        const float end = std::min(far(d), reach);
        const int steps = 40;
        float sum = 0;
        for (int i = 0; i < steps; ++i) sum += lit(eye + d * (end * (float(i) + chance(int(p.x), int(p.y), 3)) / steps));
        return Col{1, 1, 1, 1} * (sum * end / steps);
    });
    air.blur(1.6f);
    return air;
}
