// Retro: hills and blocks in the four greens of a pocket screen, whose dots still show.
#include "dots.h"

int main(int, char** argv) {
    const Col greens[] = {hex(0x0f2010), hex(0x24401c), hex(0x4a7a30), hex(0x94b850)};
    constexpr int W = 240, H = 135, SIDE = 8;
    Image scene(W, H);
    const auto tone = [&](int i) { return solid(greens[i]); };
    const auto hill = [](float x, int i) {
        return 76 + 9 * float(i) - (10 + 4 * float(i % 2)) * noise({x / (34 + 8 * float(i)) + 5 * float(i), 1}, 7) - 9 * std::fabs(x - 120) / 120;
    };
    scene.paint(scene.all(), [&](V2 p) {
        const int x = int(p.x), y = int(p.y);
        const float up = p.y / 90;
        int c = up * 1.1f + order(x, y) * 0.42f > 0.72f ? 1 : 0;  // the sky, mixed in bands
        const float moon = length(p - V2{168, 34});
        if (moon < 17)
            c = std::min({length(p - V2{163, 29}) - 4, length(p - V2{174, 38}) - 3, length(p - V2{165, 42}) - 2}) < 0 ? 2 : 3;
        else if (moon < 21 && (x + y) % 2)
            c = 1;
        const V2 cloud_at[] = {{52, 30}, {196, 52}, {108, 18}, {14, 50}};
        for (const V2& k : cloud_at) {
            const V2 q = p - k;
            const float d = std::max(std::min({length(q - V2{-9, 1}) - 6, length(q) - 8, length(q - V2{9, 2}) - 5}), q.y - 4);
            if (d < 0) c = q.y > 1 ? 1 : 2;
        }
        if (c == 0 && chance(x, y, 5) > 0.994f && y < 60) c = 2;
        for (int i = 0; i < 3; ++i) {
            const float top = hill(p.x, i);
            if (p.y < top) continue;
            const int body[] = {1, 0, 1};
            c = p.y < top + 2 ? 2 : body[i];
            if (i == 0 && (x / 2 + y) % 4 == 0) c = 0;
            if (i == 1 && (x + y * 3) % 9 == 0) c = 1;
            if (i == 2 && (x * 2 + y) % 7 == 0) c = 2;
        }
        return tone(c);
    });
    const auto block = [&](int x, int y, int side, int face) {  // a block, light at its upper left edges, dark at the others
        scene.paint({float(x), float(y), float(x + side), float(y + side)}, [&](V2 p) {
            const int i = int(p.x) - x, j = int(p.y) - y;
            if (i == side - 1 || j == side - 1) return tone(0);
            if (i == 0 || j == 0) return tone(std::min(face + 1, 3));
            if (side > 6 && i > 1 && j > 1 && i < side - 3 && j < side - 3 && (i == 2 || j == 2)) return tone(std::max(face - 1, 0));
            return tone(face);
        });
    };
    for (int x = 0; x < 30; ++x) {  // a settled stack in front, high at the sides
        const float out = std::fabs(float(x) - 14.5f) / 15;
        const int rows = 1 + int(5.2f * out * out * out + 1.9f * chance(x, 1, 3) * out);
        for (int y = 0; y < rows; ++y) block(x * 8, 127 - y * 8, 8, 1 + int(hash(x, y, 4) % 5 == 0));
    }
    for (int k = 0; k < 2; ++k) {  // towers on the hills
        const int at = k ? 196 : 26;
        for (int x = 0; x < 4; ++x)
            for (int y = 0; y < 5 + (x == 1 || x == 2 ? 3 : 0); ++y) block(at + x * 5, 84 - y * 5, 5, 1);
        for (int x = 1; x < 3; ++x) scene.paint({float(at + x * 5 + 1), 58, float(at + x * 5 + 3), 61}, [&](V2) { return tone(3); });
    }
    const struct { int piece, x, y, side; } falling[] = {{2, 84, 34, 8}, {4, 132, 60, 6}, {3, 30, 12, 5}};
    for (const auto& f : falling)
        for (const V2 c : PIECES[f.piece]) {
            const int x = f.x + int(c.x) * f.side, y = f.y + int(c.y) * f.side;
            block(x, y, f.side, 2);
            if (c.y == 0 || (f.piece == 2 && c.x != 1))
                for (int k = 2; k < 9; k += 2)
                    scene.paint({float(x + k % 4 + 1), float(y - k - 1), float(x + k % 4 + 2), float(y - k)}, [&](V2) { return tone(1); });
        }
    Image picture = in_dots(scene, greens, SIDE, 0);
    picture.paint(picture.all(), [](V2 p) {  // the gaps between the dots, and the sheen of the pane
        const bool gap = int(p.x) % SIDE == SIDE - 1 || int(p.y) % SIDE == SIDE - 1;
        return light(hex(0x94b850), (gap ? 0.018f : 0) + 0.02f * smooth(300, 0, std::fabs(p.x * 0.7f + p.y - 500)));
    });
    for (int y = 0; y < picture.h; ++y)
        for (int x = 0; x < picture.w; ++x)
            if (x % SIDE == SIDE - 1 || y % SIDE == SIDE - 1) picture.at(x, y) = solid(picture.at(x, y) * 0.74f);
    develop(picture, {.exposure = 0.9f, .vignette = 0.45f, .grain = 0, .ink = true});
    save(picture, argv[2]);
}
