// Draws the game's pictures without graphics hardware: flat shapes with smooth edges, soft light,
// and small solid objects in a studio.
//
// Light is linear and may exceed 1 until `develop` turns it into a picture, as film does.
// Pixels are premultiplied: a colour with alpha 0 is pure light, it adds and covers nothing.
// Lengths are pixels, y grows downward, and the one lamp stands at the upper left (LAMP).
// Every machine must draw the same pixels, so nothing here uses the library's sines and powers; build with -O2
// -ffp-contract=off.
// Programs in this folder take a picture's path, such as images/logo.png, and the name of the file to write.
#pragma once
#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <vector>

// ---- Numbers ----

constexpr float PI = 3.14159265f;

inline float clamp01(float x) { return x < 0 ? 0 : x > 1 ? 1 : x; }
inline float mix(float a, float b, float t) { return a + (b - a) * t; }
inline float whole(float x) {  // floor, without the call that older processors need for it
    const float cut = float(int(x));
    return cut - float(cut > x);
}
inline float fract(float x) { return x - whole(x); }
inline float smooth(float from, float to, float x) {  // 0 before `from`, 1 past `to`; from may be the larger
    const float t = clamp01((x - from) / (to - from));
    return t * t * (3 - 2 * t);
}
inline float sine(float x) {
    x *= 1 / (2 * PI);
    x -= whole(x + 0.5f);
    if (std::fabs(x) > 0.25f) x = std::copysign(0.5f, x) - x;
    x *= 2 * PI;
    const float s = x * x;
    return x * (1 - s * (1 / 6.f - s * (1 / 120.f - s * (1 / 5040.f))));
}
inline float cosine(float x) { return sine(x + PI / 2); }
inline float pow2(float x) {
    x = std::clamp(x, -126.f, 126.f);
    const float steps = whole(x), f = x - steps;
    const float part = 1 + f * (0.693147f + f * (0.240227f + f * (0.0554966f + f * (0.0096838f + f * 0.0012447f))));
    return part * std::bit_cast<float>(uint32_t(int(steps) + 127) << 23);
}
inline float log_2(float x) {
    const uint32_t bits = std::bit_cast<uint32_t>(std::max(x, 1e-30f));
    const float m = std::bit_cast<float>((bits & 0x7fffff) | 0x3f800000), t = (m - 1.41421356f) / (m + 1.41421356f), s = t * t;
    return float(int(bits >> 23) - 127) + 0.5f + 2.88539008f * t * (1 + s * (1 / 3.f + s * (0.2f + s / 7)));
}
inline float power(float x, float e) { return x <= 0 ? 0 : pow2(e * log_2(x)); }
inline float fall(float x) { return pow2(-1.442695f * x); }  // e^-x: fog, glow, anything that fades

struct V2 {
    float x = 0, y = 0;
};
inline V2 operator+(V2 a, V2 b) { return {a.x + b.x, a.y + b.y}; }
inline V2 operator-(V2 a, V2 b) { return {a.x - b.x, a.y - b.y}; }
inline V2 operator*(V2 a, float k) { return {a.x * k, a.y * k}; }
inline float dot(V2 a, V2 b) { return a.x * b.x + a.y * b.y; }
inline float length(V2 a) { return std::sqrt(dot(a, a)); }
inline float angle(V2 p) {  // -PI to PI, 0 to the right, growing clockwise on the screen
    const float x = std::fabs(p.x), y = std::fabs(p.y), a = std::min(x, y) / std::max({x, y, 1e-9f}), s = a * a;
    float r = a + a * s * (-0.3276228f + s * (0.1593142f - s * 0.0464965f));
    if (y > x) r = PI / 2 - r;
    if (p.x < 0) r = PI - r;
    return std::copysign(r, p.y);
}
inline V2 turn(V2 p, float angle) {  // clockwise on the screen
    const float s = sine(angle), c = cosine(angle);
    return {c * p.x - s * p.y, s * p.x + c * p.y};
}

struct V3 {
    float x = 0, y = 0, z = 0;
};
inline V3 operator+(V3 a, V3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
inline V3 operator-(V3 a, V3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
inline V3 operator*(V3 a, float k) { return {a.x * k, a.y * k, a.z * k}; }
inline float dot(V3 a, V3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
inline float length(V3 a) { return std::sqrt(dot(a, a)); }
inline V3 cross(V3 a, V3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
inline V3 unit(V3 a) { return a * (1 / std::max(length(a), 1e-9f)); }

// ---- Chance: the same seed gives the same picture ----

inline uint32_t hash(int x, int y = 0, uint32_t seed = 0) {
    uint32_t h = uint32_t(x) * 0x9e3779b1u + uint32_t(y) * 0x85ebca77u + seed * 0xc2b2ae3du;
    h = (h ^ (h >> 15)) * 0x2c1b3c6du;
    h = (h ^ (h >> 12)) * 0x297a2d39u;
    return h ^ (h >> 15);
}
inline float chance(int x, int y = 0, uint32_t seed = 0) { return float(hash(x, y, seed) >> 8) / 16777216.f; }

struct Random {
    uint32_t seed;
    int drawn = 0;
    float operator()(float from = 0, float to = 1) { return mix(from, to, chance(drawn++, 77, seed)); }
};

inline float noise(V2 p, uint32_t seed = 0) {  // smooth, about -1 to 1, one bump a unit
    const float fx = whole(p.x), fy = whole(p.y), x = p.x - fx, y = p.y - fy;
    const auto corner = [&](int i, int j) {
        const uint32_t h = hash(int(fx) + i, int(fy) + j, seed);
        return (float(h & 0xffff) / 32768 - 1) * (x - float(i)) + (float(h >> 16) / 32768 - 1) * (y - float(j));
    };
    const float u = x * x * x * (x * (x * 6 - 15) + 10), v = y * y * y * (y * (y * 6 - 15) + 10);
    return 1.6f * mix(mix(corner(0, 0), corner(1, 0), u), mix(corner(0, 1), corner(1, 1), u), v);
}
inline float cloud(V2 p, int octaves, uint32_t seed = 0) {  // noise on noise, about -1 to 1
    float sum = 0, weight = 0.5f;
    for (int i = 0; i < octaves; ++i, weight *= 0.5f) {
        sum += weight * noise(p, seed + uint32_t(i));
        p = V2{1.6f * p.x + 1.2f * p.y + 3.1f, 1.6f * p.y - 1.2f * p.x + 7.7f};
    }
    return sum;
}
struct Cell {
    float edge, middle;
    uint32_t id;
};                                           // distances to the cell's border and to its middle, in cells
inline Cell cell(V2 p, uint32_t seed = 0) {  // cracks, scales, crystals, pebbles
    const int bx = int(whole(p.x)), by = int(whole(p.y));
    float near = 9, next = 9;
    uint32_t id = 0;
    for (int j = -1; j <= 1; ++j)
        for (int i = -1; i <= 1; ++i) {
            const uint32_t h = hash(bx + i, by + j, seed);
            const float d = length(V2{float(bx + i) + float(h & 0xffff) / 65536, float(by + j) + float(h >> 16) / 65536} - p);
            if (d < near)
                next = near, near = d, id = h;
            else if (d < next)
                next = d;
        }
    return {next - near, near, id};
}

// ---- Colour ----

struct Col {
    float r = 0, g = 0, b = 0, a = 1;
};
inline Col operator+(Col x, Col y) { return {x.r + y.r, x.g + y.g, x.b + y.b, x.a + y.a}; }
inline Col operator*(Col x, Col y) { return {x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a}; }
inline Col operator*(Col x, float k) { return {x.r * k, x.g * k, x.b * k, x.a * k}; }
inline Col mix(Col x, Col y, float t) { return x * (1 - t) + y * t; }
inline Col light(Col x, float k = 1) { return {x.r * k, x.g * k, x.b * k, 0}; }  // adds, covers nothing
inline Col solid(Col x) { return {x.r, x.g, x.b, 1}; }
inline float bright(Col x) { return 0.2126f * x.r + 0.7152f * x.g + 0.0722f * x.b; }

inline float from_screen(float v) { return v <= 0.04045f ? v / 12.92f : power((v + 0.055f) / 1.055f, 2.4f); }
inline float to_screen(float v) { return v <= 0.0031308f ? v * 12.92f : 1.055f * power(v, 1 / 2.4f) - 0.055f; }
inline Col tint(float r, float g, float b) { return {from_screen(r), from_screen(g), from_screen(b), 1}; }  // a theme's colour
inline const std::array<float, 256> LEVELS = [] {
    std::array<float, 256> table{};
    for (size_t i = 0; i < 256; ++i) table[i] = from_screen(float(i) / 255);
    return table;
}();
inline Col hex(uint32_t c) { return {LEVELS[c >> 16 & 255], LEVELS[c >> 8 & 255], LEVELS[c & 255], 1}; }

struct Stop {
    float at;
    Col colour;
};
inline Col ramp(std::initializer_list<Stop> stops, float t) {  // eased between stops, so none shows as a line
    const Stop* a = stops.begin();
    if (t <= a->at) return a->colour;
    for (const Stop* b = a + 1; b != stops.end(); a = b++)
        if (t < b->at) return mix(a->colour, b->colour, smooth(a->at, b->at, t));
    return a->colour;
}

// ---- Shapes: distance to the edge, negative inside. Move a shape by moving the point. ----

inline float circle(V2 p, float radius) { return length(p) - radius; }
inline float box(V2 p, V2 half, float round = 0) {
    const V2 q{std::fabs(p.x) - half.x + round, std::fabs(p.y) - half.y + round};
    return length(V2{std::max(q.x, 0.f), std::max(q.y, 0.f)}) + std::min(std::max(q.x, q.y), 0.f) - round;
}
inline float stroke(V2 p, V2 a, V2 b, float width) {  // round ends
    const V2 along = b - a;
    return length(p - a - along * clamp01(dot(p - a, along) / std::max(dot(along, along), 1e-9f))) - width / 2;
}
inline float polygon(V2 p, std::span<const V2> corners) {
    float nearest = 1e18f;
    bool inside = false;
    for (size_t i = 0, j = corners.size() - 1; i < corners.size(); j = i++) {
        const V2 a = corners[j], b = corners[i], e = b - a, w = p - a;
        const V2 off = w - e * clamp01(dot(w, e) / std::max(dot(e, e), 1e-9f));
        nearest = std::min(nearest, dot(off, off));
        if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + e.x * (p.y - a.y) / e.y) inside = !inside;
    }
    return std::sqrt(nearest) * (inside ? -1 : 1);
}
inline float polygon(V2 p, std::initializer_list<V2> corners) { return polygon(p, std::span(corners.begin(), corners.size())); }
inline float join(float a, float b, float soft) {  // two shapes as one, melted together over `soft`
    const float h = std::max(soft - std::fabs(a - b), 0.f) / std::max(soft, 1e-6f);
    return std::min(a, b) - h * h * soft / 4;
}
inline float carve(float a, float b, float soft) { return -join(-a, b, soft); }  // a without b
inline float cover(float distance, float soft = 1) { return clamp01(0.5f - distance / soft); }
inline float halo(float distance, float reach) { return fall(std::max(distance, 0.f) / reach); }
inline float twinkle(V2 p, float thin, float reach) {  // the four rays of a bright star
    const V2 q{std::fabs(p.x), std::fabs(p.y)};
    return fall(q.x * thin + q.y / reach) + fall(q.y * thin + q.x / reach);
}
// Distance to the nearest line of a grid with one line for each unit.
inline float grid_line(V2 p) { return std::min({fract(p.x), 1 - fract(p.x), fract(p.y), 1 - fract(p.y)}); }
template <class T>
// For a point p, seen from a block's middle: the value of the cut edge that p lies on.
T flank(V2 p, T top, T left, T right, T foot) {
    return p.y < -std::fabs(p.x) ? top : p.x < -std::fabs(p.y) ? left : p.x > std::fabs(p.y) ? right : foot;
}

// ---- Pictures ----

enum class Blend { over, multiply, screen };

struct Area {
    float left, top, right, bottom;
};
inline Area around(V2 c, float reach) { return {c.x - reach, c.y - reach, c.x + reach, c.y + reach}; }

class Image {
public:
    int w, h;
    std::vector<Col> px;

    explicit Image(int width = 0, int height = 0, Col fill = {0, 0, 0, 0}) : w(width), h(height), px(size_t(width) * size_t(height), fill) {}
    Col& at(int x, int y) { return px[size_t(y) * size_t(w) + size_t(x)]; }
    const Col& at(int x, int y) const { return px[size_t(y) * size_t(w) + size_t(x)]; }
    Col sample(V2 p) const;  // blends the nearest pixels; beyond the border, the border's colour continues
    Area all() const { return {0, 0, float(w), float(h)}; }

    // Lays f(point) over every pixel of the area. f gives a premultiplied colour: `ink * cover(distance)`.
    template <class F>
    void paint(Area area, F f, Blend blend = Blend::over) {
        const int x0 = std::max(0, int(area.left)), x1 = std::min(w, int(std::ceil(area.right)));
        const int y0 = std::max(0, int(area.top)), y1 = std::min(h, int(std::ceil(area.bottom)));
        for (int y = y0; y < y1; ++y)
            for (int x = x0; x < x1; ++x) lay(at(x, y), f(V2{float(x) + 0.5f, float(y) + 0.5f}), blend);
    }
    void put(const Image& top, V2 corner, float strength = 1, Blend blend = Blend::over);  // whole pixels

    Image scaled(int width, int height) const;  // averages when smaller, interpolates when larger
    Image cut(int x, int y, int width, int height) const;
    void blur(float radius);
    void bloom(float strength, float reach, float from = 0.8f);  // what is brighter than `from` shines into its surroundings

    static void lay(Col& under, Col top, Blend blend) {
        if (blend == Blend::over)
            under = top + under * (1 - top.a);
        else if (blend == Blend::multiply)
            under = under * (top + Col{1, 1, 1, 1} * (1 - top.a));
        else
            under = under + top * (Col{1, 1, 1, 1} + under * -1);
    }
};

Image shadow(const Image& of, float radius, Col ink);  // the shape of a layer, blurred, in one colour

struct Film {
    float exposure = 1, vignette = 0.25f, grain = 0.012f;
    bool ink = false;  // flat colours stay as chosen
    uint32_t seed = 1;
};
void develop(Image& picture, Film film = {});  // light to picture: soft highlights, dark corners, grain

enum class Colours { soft, flat };  // flat: a drawing in ink, whose .png is smaller without filters
void save(const Image& picture, const std::string& path, Colours colours = Colours::soft);  // .png keeps alpha, .jpg has quality 85
std::string stem(const std::string& path);                                                  // images/logo.png: logo

// The distance from any point to the edge of a drawn shape. It gives letters and icons their depth.
class Outline {
public:
    explicit Outline(const Image& mask);  // inside where alpha exceeds a half
    float operator()(V2 p) const;         // in pixels of the mask
private:
    int _w, _h;
    std::vector<float> _distance;
};

// ---- Studio: small solid objects, all under the same lamps ----

inline float ball(V3 p, float radius) { return length(p) - radius; }
inline float brick(V3 p, V3 half, float round) {
    const V3 q{std::fabs(p.x) - half.x + round, std::fabs(p.y) - half.y + round, std::fabs(p.z) - half.z + round};
    const float out = length(V3{std::max(q.x, 0.f), std::max(q.y, 0.f), std::max(q.z, 0.f)});
    return out + std::min(std::max({q.x, q.y, q.z}), 0.f) - round;
}
inline float rod(V3 p, V3 a, V3 b, float from, float to) {  // a rod with round ends, each with its own radius
    const V3 along = b - a;
    const float t = clamp01(dot(p - a, along) / std::max(dot(along, along), 1e-9f));
    return length(p - a - along * t) - mix(from, to, t);
}
inline float slab(float flat, float z, float half, float round) {  // a flat shape cut from a plate
    const V2 q{flat + round, std::fabs(z) - half + round};
    return length(V2{std::max(q.x, 0.f), std::max(q.y, 0.f)}) + std::min(std::max(q.x, q.y), 0.f) - round;
}

template <class F>
V3 relief(F height, V2 p, float e) {  // the normal of a surface with this height, measured at a distance of e to each side
    return unit({height(p - V2{e, 0}) - height(p + V2{e, 0}), height(p - V2{0, e}) - height(p + V2{0, e}), 2 * e});
}

struct Surface {
    Col colour;
    float gloss = 0.6f;  // 0 chalk, 1 mirror
    float metal = 0;     // 1: reflections take the colour
    float glow = 0;      // gives light of its own
};

inline const V3 LAMP = unit({-0.5f, -0.75f, 0.8f});  // toward the light; z points at the viewer

struct Studio {
    Col key = hex(0xfff4e6) * 2.6f, above = hex(0x8fa8ff) * 0.55f, below = hex(0x5a2a6a) * 0.4f;
    // The two accent colours of a theme, as light on the edges.
    Col left = hex(0xff2a9d) * 1.4f, right = hex(0x2ee6ff) * 1.6f;
    // The room that a mirror shows: a square lamp, two strips of light, sky and floor.
    Col around(V3 d) const;
    Col lit(V3 normal, V3 to_eye, const Surface& s, float shade, float open) const;  // shade and open: 0 dark, 1 free
};

struct Camera {
    V3 eye{0, 0, 6}, target{};
    float zoom = 2;     // at this distance, one unit fills half of the picture's height
    V3 middle{};        // middle and radius of a ball around all objects:
    float reach = 100;  // rays that miss the ball cost no time

    struct Axes {
        V3 side, down, ahead;  // the axes of the camera's picture
    };
    Axes axes() const {
        const V3 ahead = unit(target - eye), side = unit({-ahead.z, 0, ahead.x});
        return {side, cross(side, ahead), ahead};
    }
};

inline Studio even_light(Col key, Col above, Col below) { return {key, above, below, {}, {}}; }  // without coloured rims

// Takes a picture of solid objects. world(p): distance to the nearest one; look(p): its surface. Pixels without an
// object stay transparent.
template <class World, class Look>
void shoot(Image& out, const Camera& cam, const Studio& studio, World world, Look look, int grid = 2, float far = 12) {
    const Camera::Axes axes = cam.axes();
    const auto march = [&](V3 from, V3 dir, float t, int steps) {  // distance to the first hit, or past `far`
        for (int i = 0; i < steps && t < far; ++i) {
            const float d = world(from + dir * t);
            if (std::fabs(d) < 0.0008f * t) return t;
            t += 0.93f * d;  // bent and squeezed shapes tell distances a little too long
        }
        return t < far ? t : far + 1;
    };
    const auto slope = [&](V3 p) {
        const float e = 0.002f;
        const V3 a{1, -1, -1}, b{-1, -1, 1}, c{-1, 1, -1}, d{1, 1, 1};
        return unit(a * world(p + a * e) + b * world(p + b * e) + c * world(p + c * e) + d * world(p + d * e));
    };
    const auto shade = [&](V3 p) {  // soft shadow of the lamp
        float open = 1;
        for (float t = 0.03f; t < 3 && open > 0.02f;) {
            const float d = world(p + LAMP * t);
            open = std::min(open, 0.5f + 5 * d / t);
            t += std::clamp(d, 0.03f, 0.25f);
        }
        return smooth(0, 1, open);
    };
    const auto trace = [&](V3 from, V3 dir, bool mirror, auto&& self) -> Col {
        const float t = march(from, dir, mirror ? 0.02f : 0.f, mirror ? 32 : 110);
        if (t > far) return mirror ? solid(studio.around(dir)) : Col{0, 0, 0, 0};
        const V3 p = from + dir * t, n = slope(p);
        const Surface s = look(p);
        float open = 1;
        for (float step = 0.06f; step < 0.25f; step += 0.06f) open -= std::max(step - world(p + n * step), 0.f) * 0.114f / step;
        Col c = studio.lit(n, dir * -1, s, shade(p + n * 0.01f), clamp01(open));
        if (!mirror && s.gloss > 0.75f) {  // only shiny things need to see their neighbours
            const V3 away = dir - n * (2 * dot(dir, n));
            const float t2 = march(p + n * 0.01f, away, 0.02f, 32);
            if (t2 < far) {
                const Col seen = self(p + n * 0.01f, away, true, self);
                const Col was = studio.around(away);
                const float k = mix(0.06f, 1, power(1 - clamp01(dot(n, dir * -1)), 4)) * s.gloss;
                c = c + light((seen + was * -1) * mix(Col{1, 1, 1, 1}, s.colour, s.metal), mix(k, 0.9f, s.metal));
            }
        }
        return solid(c);
    };
    const auto seen = [&](V2 p) {
        const V2 s = (p - V2{float(out.w) / 2, float(out.h) / 2}) * (2 / float(out.h) / cam.zoom);
        const V3 dir = unit(axes.ahead + axes.side * s.x + axes.down * s.y), off = cam.eye - cam.middle;
        const float closest = -dot(off, dir), inside = cam.reach * cam.reach - dot(off, off) + closest * closest;
        if (inside < 0) return Col{0, 0, 0, 0};
        const Col c = trace(cam.eye + dir * std::max(closest - std::sqrt(inside), 0.f), dir, false, trace);
        return c * (1 / (1 + 0.3f * bright(c)));  // very bright spots would make rough edges
    };
    Image once(out.w, out.h);
    once.paint(once.all(), seen);
    out.paint(out.all(), [&](V2 p) {  // looks closer where something changes
        const int x = int(p.x), y = int(p.y);
        const Col c = once.at(x, y);
        float change = 0;
        for (int j = std::max(y - 1, 0); j <= std::min(y + 1, out.h - 1); ++j)
            for (int i = std::max(x - 1, 0); i <= std::min(x + 1, out.w - 1); ++i) {
                const Col o = once.at(i, j);
                change = std::max({change, std::fabs(o.r - c.r), std::fabs(o.g - c.g), std::fabs(o.b - c.b), std::fabs(o.a - c.a)});
            }
        if (change < 0.03f) return c;
        Col sum{0, 0, 0, 0};
        for (int k = 0; k < grid * grid; ++k)
            sum = sum + seen(p + V2{(float(k % grid) + 0.5f) / float(grid) - 0.5f, (float(k / grid) + 0.5f) / float(grid) - 0.5f});
        return sum * (1 / float(grid * grid));
    });
}
