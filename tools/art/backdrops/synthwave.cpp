// Synthwave: a city stacked of blocks before a low sun, mirrored in a wet street.
#include "nature.h"
#include "pieces.h"
#include "poster.h"

namespace {

// The same place for wide and for tall windows.
float WIDE = 1920, HIGH = 1080, HORIZON, MIDDLE;  // the horizon lies where the game's moving floor grid has it
V2 SUN;

// A row of towers in whole cells, like a settled stack. They rise toward both sides and leave the middle free.
struct Skyline {
    float cell, panes;  // side of a block, windows across it
    Col body, haze;     // haze: colour that the air before the towers adds
    float fog;
    uint32_t seed;
    std::vector<int> floors;

    Skyline(float cell_px, float panes_across, float low, float high, Col b, Col h, float f, uint32_t s)
        : cell(cell_px), panes(panes_across), body(b), haze(h), fog(f), seed(s) {
        for (int x = 0, width = 0; x < int(WIDE / cell) + 3; x += width) {  // towers two to five cells wide, tops stepped
            width = 2 + int(chance(x, 0, seed) * 4);
            const float out = std::fabs((float(x) + float(width) / 2) * cell - MIDDLE) / MIDDLE;
            const int height = int(low + (high - low) * out * out * (0.3f + 0.7f * chance(x, 1, seed)) + 3 * chance(x, 2, seed));
            for (int i = 0; i < width; ++i) floors.push_back(height - (i == 0 || i == width - 1 ? int(chance(x + i, 3, seed) * 3) : 0));
        }
    }
    int top(int column) const { return floors[size_t(std::clamp(column, 0, int(floors.size()) - 1))]; }

    Col over(Col behind, V2 p) const {
        const int column = int(p.x / cell), toward = p.x < MIDDLE ? 1 : -1;
        const float up = (HORIZON - p.y) / cell, over_top = up - float(top(column));
        const float mist = fog + (1 - fog) * 0.75f * fall((HORIZON - p.y) / 70);
        if (over_top > 0) {
            const bool mast = chance(column, 9, seed) > 0.86f && over_top < 2.6f;
            return mast && std::fabs(fract(p.x / cell) - 0.5f) * cell < 0.8f ? mix(behind, solid(body), 1 - mist) : behind;
        }
        const int row = int(up);
        const float in_x = fract(p.x / cell), in_y = 1 - fract(up), from_sun = toward > 0 ? 1 - in_x : in_x;
        const float seam = std::min({in_x, 1 - in_x, in_y, 1 - in_y}) * cell;
        Col c = body * (0.75f + 0.5f * chance(column, row, seed)) * mix(0.6f, 1, smooth(0, 1.6f, seam));
        const Col rim = mix(hex(0xff4f8a), hex(0xffa05a), smooth(700, 0, std::fabs(p.x - MIDDLE)));
        if (top(column + toward) <= row) c = c + rim * (0.8f * halo(from_sun * cell, 1.3f) + 0.10f * halo(from_sun * cell, cell));
        if (row + 1 == top(column)) c = c + rim * (0.45f * halo(in_y * cell, 1.1f));
        const int px = int(in_x * panes), py = int(in_y * panes * 0.75f);
        const int wx = column * int(panes) + px, wy = row * int(panes) + py;
        const float lamp = chance(wx / 3, wy, seed + 5) * 0.6f + chance(wx, wy, seed + 6) * 0.4f;  // rooms are lit in short runs
        if (lamp > 0.66f) {
            const V2 pane{(fract(in_x * panes) - 0.5f) * cell / panes, (fract(in_y * panes * 0.75f) - 0.5f) * cell / panes / 0.75f};
            const float kind = chance(column / 2, row / 3, seed + 7);
            const Col glow = kind > 0.86f ? hex(0x2fd8ff) : kind > 0.74f ? hex(0xff3fa4) : hex(0xffa860);
            c = c + glow * (cover(box(pane, {cell / panes * 0.28f, cell / panes * 0.4f})) * (lamp - 0.6f) * 3.2f);
        }
        return mix(solid(c), solid(haze), mist);
    }
};

Col sky(V2 p) {
    const float up = (HORIZON - p.y) / HORIZON;
    Col c = ramp({{0, hex(0xff7a4a) * 0.55f},
                  {0.12f, hex(0xe8327c) * 0.42f},
                  {0.34f, hex(0x7a1f98) * 0.30f},
                  {0.65f, hex(0x2a1470) * 0.26f},
                  {1, hex(0x0c0830) * 0.5f}},
                 up);
    const float streak = cloud({p.x / 520, p.y / 40}, 4, 3), under = cloud({p.x / 520, (p.y + 7) / 40}, 2, 3);
    const float mass = smooth(0.02f, 0.55f, streak) * smooth(1, 0.45f, up);
    c = c * (1 - 0.45f * mass) + mix(hex(0xff5a6a), hex(0x7a3ac0), smooth(0.05f, 0.6f, up)) * (0.5f * mass * smooth(0.35f, -0.25f, under));
    if (const Star star = star_near(p, 20); star.size > 0.84f)
        c = c + hex(0xcfd8ff) * (smooth(0.3f, 0.8f, up) * (star.size - 0.84f) * 7 * star.shine * (1 - mass));
    const float radius = 212, d = circle(p - SUN, radius), down = (p.y - SUN.y) / radius;  // -1 top, 1 bottom
    const float bands = 6.5f, slit = 0.035f + smooth(-0.3f, 1, down) * 0.37f;
    const float open = down < -0.28f ? 1 : cover((slit - std::fabs(fract(down * bands) - 0.5f)) * radius / bands);
    const Col disc =
        ramp({{-1, hex(0xffb248) * 0.95f}, {-0.25f, hex(0xff6a34) * 0.75f}, {0.45f, hex(0xff2a62) * 0.62f}, {1, hex(0xd0188a) * 0.5f}}, down);
    // Less glow over the sun itself, so that its dark stripes stay visible.
    const float shine = cover(-d, 2) * 0.75f + 0.25f;
    return solid(mix(c, disc, cover(d) * open) + (hex(0xff4a5a) * (0.30f * halo(d, 50)) + hex(0xb02a9a) * (0.20f * halo(d, 230))) * shine);
}

// Pieces fall over the city like meteors, far away and in their own light.
void meteor(Image& picture, int i) {
    static const Col INKS[] = {hex(0xff3a8a), hex(0x39e0ff), hex(0xffc24a), hex(0xa05aff)};
    const float side = 5 + 6 * chance(i, 3, 70), x = ((i % 2 ? 1230.f : 70.f) + 150 * float(i / 2) + 90 * chance(i, 1, 70)) * WIDE / 1920,
                y = mix(90, 230, chance(i, 2, 70)) * HIGH / 1080;
    const Col ink = INKS[i % 4];
    for (const V2 c : PIECES[hash(i, 4, 70) % 5]) {
        const V2 at = V2{x, y} + c * side;
        picture.paint({at.x - 30, at.y - 170, at.x + 30, at.y + 30}, [&](V2 p) {
            const V2 q = p - at;
            const float d = box(q, {side / 2 - 0.6f, side / 2 - 0.6f}, 1),
                        tail = q.y < 0 ? cover(std::fabs(q.x) - side / 2 + 0.8f) * fall(-q.y / 42) : 0;
            return light(ink, 0.9f * cover(d) + 0.22f * tail + 0.12f * halo(d, 7));
        });
    }
}

// All fighters, as they wait for the player: before the sun, on the wet grid.
void line_up(Image& picture) {
    static constexpr struct {
        const char *who, *state;
        float x, tall, frame;
    } FIGHTERS[]{{"bulwark", "idle", 400, 350, 2}, {"anvil", "idle", 632, 365, 2}, {"havoc", "idle", 1362, 360, 2}, {"vex", "idle", 1590, 350, 2},
                 {"kite", "win", 180, 400, 6},     {"dread", "idle", 1775, 390, 2}, {"lynx", "idle", 1172, 400, 2},  {"jolt", "win", 890, 480, 6}};
    for (const auto& f : FIGHTERS)
        stand(picture, {.who = f.who,
                        .feet = {f.x, HORIZON + 1.06f * f.tall},
                        .tall = f.tall,
                        .turned = f.x > MIDDLE,
                        .state = f.state,
                        .frame = f.frame,
                        .light = hex(0xffe8f4),
                        .rim = hex(0xff6a9a) * 0.9f});
}

}  // namespace

int main(int, char** argv) {
    if (stem(argv[1]) == "backdrop_portrait") WIDE = 1080, HIGH = 1920;
    HORIZON = 0.46f * HIGH, MIDDLE = WIDE / 2, SUN = {MIDDLE, HORIZON - 185};
    Image picture{int(WIDE), int(HIGH)};
    const Skyline rows[] = {{8, 3, 2, 21, hex(0x3a1458), hex(0xc2386e) * 0.55f, 0.60f, 11},
                            {15, 4, 2, 20, hex(0x1a0a36), hex(0x9a2a7a) * 0.45f, 0.30f, 24},
                            {29, 5, -2, 18, hex(0x0a0620), hex(0x5a1a7a) * 0.4f, 0.06f, 38}};
    picture.paint({0, 0, WIDE, HORIZON}, [&](V2 p) {
        Col c = sky(p);
        for (const Skyline& row : rows) c = row.over(c, p);
        return c;
    });

    for (int i = 0; i < 7; ++i) meteor(picture, i);

    Image soft = picture.scaled(picture.w / 4, picture.h / 4);  // a wet street shows the city smeared downward
    soft.blur(3);
    picture.paint({0, HORIZON, WIDE, HIGH}, [&](V2 p) {
        const float down = p.y - HORIZON, near = down / (HIGH - HORIZON);
        // Position on the ground, in squares of the grid.
        const V2 ground{(p.x - MIDDLE) * 3.2f / (down + 1), 1100 * 3.2f / (down + 1)};
        const float far_off = smooth(0.25f, 0.02f, near), pool = mix(smooth(-0.2f, 0.3f, cloud(ground * 0.45f, 3, 17)), 0.6f, far_off);
        const float wave = noise({p.x / 70, p.y / 5}, 8) * (2 + 10 * near);
        const V2 at{p.x + wave, std::max(HORIZON - down * 0.84f - 2, 3.f)};
        const Col seen = mix(soft.sample(at * 0.25f), picture.sample(at), 0.5f * pool * smooth(0.45f, 0, near));
        Col c = seen * (mix(0.5f, 0.15f, near) * mix(0.4f, 1, pool)) + hex(0x0a0620) * 0.6f;
        // The grid: 18 squares across, 16 deep, as the game draws them, so that its moving lines run along these.
        const float spread = WIDE * mix(0.18f, 1, near), across = 18 * (p.x - MIDDLE) / spread, slant = across * 0.82f * WIDE / 18 / (HIGH - HORIZON);
        const float deep = 16 * power(near, 1 / 2.2f), gap_x = spread / 18 / std::sqrt(1 + slant * slant),
                    gap_y = (HIGH - HORIZON) * 2.2f * near / std::max(deep, 0.1f);
        const auto line = [&](float at_line, float gap) {
            const float width = 0.5f + 0.9f * near, off = std::fabs(fract(at_line + 0.5f) - 0.5f) * gap;
            return cover((off - width) / 1.2f) + 0.25f * halo(off, 6 * near + 1);
        };
        c = c + mix(hex(0xff3a8a), hex(0x4a3aff), smooth(0, 0.9f, near)) *
                    (0.42f * (line(across, gap_x) + line(deep, gap_y)) * smooth(0, 0.04f, near) * mix(1, 0.5f, near));
        return solid(c + hex(0xff5a6a) * (0.25f * halo(down, 9)));
    });
    picture.bloom(0.55f, 80, 0.5f);
    develop(picture, {.exposure = 1.0f, .vignette = 0.45f});
    if (stem(argv[1]) == "cover") line_up(picture);
    save(picture, argv[2]);
}
