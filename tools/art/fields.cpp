// Pictures behind the player's own field in some themes, 12 by 22 cells. They are dark and quiet, so that cells and
// ghost pieces stay visible. Also a sheet of the special blocks' signs on black.
#include "glyphs.h"

namespace {

constexpr int W = 720, H = 1320, CELL = 60;

// Light from above that fades downward, as in all of these pictures.
float glow(V2 p) { return 0.75f + 0.6f * fall(length(V2{(p.x - W / 2) / 420, (p.y - 200) / 620})); }

Col marble(V2 p) {  // dark slabs of two by two cells, with veins
    const V2 slab{whole(p.x / (2 * CELL)), whole(p.y / (2 * CELL))}, in{fract(p.x / (2 * CELL)) * 2 * CELL, fract(p.y / (2 * CELL)) * 2 * CELL};
    const V2 q = turn(p * (1 / 210.f), 1.3f * chance(int(slab.x), int(slab.y), 4)) + slab * 3.7f;
    const V2 bent = q + V2{cloud(q * 1.3f, 5, 5), cloud(q * 1.3f, 5, 6)} * 0.8f;
    const float vein = halo(std::fabs(noise(bent * 1.6f, 7)), 0.030f), fine = halo(std::fabs(noise(bent * 4.2f, 8)), 0.035f),
                mass = cloud(bent * 1.1f, 5, 9);
    const float seam = std::min({in.x, 2 * CELL - in.x, in.y, 2 * CELL - in.y});
    Col c = mix(hex(0x1a2030), hex(0x3a4458), 0.45f + 0.6f * mass) + hex(0xa8b4c8) * (0.13f * vein * (0.4f + mass) + 0.05f * fine);
    c = c * mix(0.55f, 1, smooth(0.5f, 2, seam)) + hex(0x8a94a8) * (0.05f * smooth(3, 1.5f, seam) * (in.x < in.y ? 1.f : 0.4f));
    return c * 0.75f;
}

Col gold(V2 p) {  // coffers of dark gold
    const auto height = [](V2 q) {
        const V2 in{fract(q.x / (2 * CELL)) * 2 * CELL - CELL, fract(q.y / (2 * CELL)) * 2 * CELL - CELL};
        const float d = box(in, {CELL - 3, CELL - 3}, 4), inner = box(in, {CELL - 19, CELL - 19}, 3), core = box(turn(in, PI / 4), {15, 15}, 2);
        return 3.2f * smooth(2, -3, d) - 4.5f * smooth(2, -5, inner) + 3.0f * smooth(2, -4, core);
    };
    const V3 n = relief(height, p, 1);
    const float lit = clamp01(dot(n, LAMP)), rough = cloud(p * (1 / 50.f), 4, 3);
    return mix(hex(0x3a1c06), hex(0xa86a14), 0.35f + 0.4f * rough) * (0.26f * lit * lit + 0.02f) +
           hex(0xffc860) * (0.10f * power(clamp01(dot(n, unit({-0.45f, -0.6f, 0.7f}))), 14) * (1 - n.z) * 3);
}

Col screen(V2 p) {  // a pocket screen's dots, with a skyline of blocks at the bottom
    const int side = 10, x = int(p.x) / side, y = int(p.y) / side;
    const float out = std::fabs(float(x) - 35.5f) / 36;
    const int top = 118 - int(22 * out * out * (0.5f + chance(x / 6, 1, 3))) - int(6 * chance(x / 6, 2, 3));
    const int tone = y > top ? (y == top + 1 || x % 6 == 0 ? 2 : 1) : (x + y) % 2 == 0 && y > 70 + int(20 * chance(x, y, 6)) ? 1 : 0;
    const Col greens[] = {hex(0x0c1a0c), hex(0x13250f), hex(0x1c3414)};
    return greens[tone] * (int(p.x) % side == 0 || int(p.y) % side == 0 ? 0.72f : 1.f);
}

Col paper(V2 p) {  // a dark sheet, folded into cells and laid flat again
    const float fold_x = std::fabs(fract(p.x / (3 * CELL) + 0.5f) - 0.5f) * 3 * CELL,
                fold_y = std::fabs(fract(p.y / (3 * CELL) + 0.5f) - 0.5f) * 3 * CELL;
    const int a = int(p.x / (3 * CELL)), b = int(p.y / (3 * CELL));
    const float bend = 0.08f * ((a + b) % 2 ? 1.f : -1.f) * (fract(p.x / (3 * CELL)) + fract(p.y / (3 * CELL)) - 1);
    const float fibre = 0.05f * noise(p * 0.45f, 4) + 0.06f * noise({p.x / 3, p.y / 17}, 5) * noise(p * 0.12f, 6);
    return hex(0x2c3048) * ((0.62f + bend + fibre) * 0.62f) + hex(0xd8c8a8) * (0.020f * halo(std::min(fold_x, fold_y) - 0.5f, 1.3f));
}

Col stone(V2 p) {  // a wall of old blocks, here and there a carved square
    const int row = int(p.y / CELL);
    const float shift = row % 2 ? CELL : 0.f;
    const V2 in{fract((p.x + shift) / (2 * CELL)) * 2 * CELL, fract(p.y / CELL) * CELL};
    const int number = int((p.x + shift) / (2 * CELL));
    const auto height = [&](V2 q) {
        const V2 at = in + (q - p);
        const float edge = std::min({at.x, 2 * CELL - at.x, at.y, CELL - at.y});
        const float sign = hash(number, row, 3) % 7 == 0
                               ? std::min(std::fabs(box(at - V2{CELL, CELL / 2}, {19, 19})) - 2.5f, box(at - V2{CELL, CELL / 2}, {8, 8}))
                               : 9;
        return 5 * smooth(0, 6, edge + 1.5f * noise(q * 0.08f, 5)) + 2.4f * cloud(q * 0.045f, 5, 7) - 2.6f * smooth(1.5f, -1.5f, sign);
    };
    const V3 n = relief(height, p, 1);
    const float lit = clamp01(dot(n, LAMP));
    return mix(hex(0x2a2a24), hex(0x6a6858), 0.35f + 0.35f * chance(number, row, 4) + 0.3f * cloud(p * 0.01f, 4, 9)) * (0.24f * lit * lit + 0.015f);
}

Col steel(V2 p) {  // plates with rivets, and the beacon's light running in the joints
    const V2 in{fract(p.x / (3 * CELL)) * 3 * CELL - 1.5f * CELL, fract(p.y / (2 * CELL)) * 2 * CELL - CELL};
    const auto height = [&](V2 q) {
        const V2 at = in + (q - p), m{1.5f * CELL - 13 - std::fabs(at.x), CELL - 13 - std::fabs(at.y)};
        return 3 * smooth(1, -3, box(at, {1.5f * CELL - 2.5f, CELL - 2.5f}, 7)) + 2.5f * std::sqrt(clamp01(1 - dot(m, m) / 14));
    };
    const V3 n = relief(height, p, 1);
    const float lit = clamp01(dot(n, LAMP)), brushed = noise({p.x / 90, p.y / 1.3f}, 4) + 0.5f * noise({p.x / 40, p.y / 0.8f}, 5);
    const float joint = -box(in, {1.5f * CELL, CELL}, 0);
    return mix(hex(0x0e1a3a), hex(0x2a4a8a), 0.4f + 0.10f * brushed + 0.25f * cloud(p * 0.004f, 3, 8)) * (0.30f * lit * lit + 0.02f) +
           hex(0x39a8ff) * (0.030f * halo(joint, 1.5f) * smooth(0.1f, 0.6f, noise(p * (1 / 160.f), 12)));
}

Image icons() {  // four by three glowing blocks, each with its sign; the game shows black as transparent
    static const int CODES[] = {6, 7, 8, 9, 10, 12, 13, 11, 15, 14, 16, 17};
    const int side = 256;
    Image sheet(side * 4, side * 3, {0, 0, 0, 1});
    for (int i = 0; i < 12; ++i) {
        const V2 middle{(float(i % 4) + 0.5f) * float(side), (float(i / 4) + 0.5f) * float(side)};
        const Col ink = special_ink(CODES[i]);
        sheet.paint(around(middle, side / 2), [&](V2 p) {
            const V2 q = p - middle;
            const float d = box(q, {96, 96}, 22), in = -d, sign = glyph(CODES[i], q * (1 / 54.f)) * 54;
            const float lamp = clamp01(0.62f - (q.x * 0.5f + q.y) / 260);
            Col c = ink * (0.16f + 0.20f * lamp) + ink * (0.9f * mix(q.x + q.y < 0 ? 1.25f : 0.5f, 0, smooth(11, 14, in)));
            c = mix(c, mix(ink, hex(0xffffff), 0.75f), cover(sign, 1.5f)) + ink * (0.25f * halo(sign, 9));
            return solid(c * cover(d, 1.5f));
        });
    }
    return sheet;
}

}  // namespace

int main(int, char** argv) {
    const std::string name = stem(argv[1]);
    if (name == "specials_sheet") {
        save(icons(), argv[2]);
        return 0;
    }
    Col (*material)(V2) = name == "field_aurelin"   ? gold
                          : name == "field_retro"   ? screen
                          : name == "field_paper"   ? paper
                          : name == "field_stone"   ? stone
                          : name == "field_palisar" ? steel
                                                    : marble;
    Image picture(W, H);
    picture.paint(picture.all(), [&](V2 p) { return solid(material(p) * glow(p)); });
    develop(picture, {.exposure = 1, .vignette = 0.5f, .grain = 0.01f, .ink = true});
    save(picture, argv[2]);
}
