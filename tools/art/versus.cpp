// The letters V and S between two fighters, each in the colour of its side. The game adds this picture to the screen,
// so black is invisible.
#include "painter.h"

namespace {

// Corners in cells: five rows, a seam between each two.
const std::vector<V2> V{{0, 0}, {1.3f, 0}, {2.0f, 3.0f}, {2.7f, 0}, {4, 0}, {2.7f, 5}, {1.3f, 5}};
const std::vector<V2> S{{0.6f, 0}, {3.6f, 0}, {3.6f, 1.25f}, {1.3f, 1.25f}, {1.3f, 1.9f}, {3.0f, 1.9f}, {3.6f, 2.5f}, {3.6f, 4.4f},
                        {3.0f, 5}, {0, 5},    {0, 3.75f},    {2.3f, 3.75f}, {2.3f, 3.1f}, {0.6f, 3.1f}, {0, 2.5f},    {0, 0.6f}};

struct Letter {
    const std::vector<V2>& shape;
    V2 at;
    Col top, low;
};

}  // namespace

int main(int, char** argv) {
    constexpr int w = 640, h = 520;
    constexpr float CELL = 66;
    const Letter letters[]{{V, {52, 62}, hex(0xff7ac8), hex(0xff1a78)}, {S, {342, 128}, hex(0x8af4ff), hex(0x1a7aff)}};
    Image picture(w, h, {0, 0, 0, 1});
    for (const Letter& l : letters)
        picture.paint(picture.all(), [&](V2 p) {
            V2 q = (p - l.at) * (1 / CELL);
            q.x += 0.16f * (q.y - 2.5f);  // both letters lean to the right
            const float d = polygon(q, l.shape) * CELL, row = fract(q.y), seam = std::min(row, 1 - row) * CELL;
            const Col ink = mix(l.top, l.low, smooth(0, 5, q.y));
            const float body = cover(d) * (0.50f + 0.25f * smooth(0.5f, 0, row)) * mix(1, 0.35f, cover(seam - 1.6f, 2));
            return light(ink, body + 0.9f * cover(std::fabs(d + 4) - 2.5f, 2) + 0.30f * halo(d, 9) * (1 - cover(d))) +
                   light({1, 1, 1, 1}, 0.55f * cover(std::fabs(d + 4) - 1, 2));
        });
    picture.bloom(0.5f, 40, 0.5f);
    develop(picture, {.exposure = 1, .vignette = 0, .grain = 0});
    // The picture's border must be invisible.
    picture.paint(picture.all(), [&](V2 p) { return Col{0, 0, 0, smooth(36, 2, std::min({p.x, p.y, w - p.x, h - p.y}))}; });
    save(picture, argv[2]);
}
