// Countdown: numerals of bright blocks at the moment when they have dropped into place. The game adds these pictures to
// the screen, so black is invisible.
#include "painter.h"

int main(int, char** argv) {
    const std::string name = stem(argv[1]);
    const std::array<const char*, 5> rows = name == "cd3"   ? std::array{"###", "..#", "###", "..#", "###"}
                                            : name == "cd2" ? std::array{"###", "..#", "###", "#..", "###"}
                                            : name == "cd1" ? std::array{".#.", "##.", ".#.", ".#.", "###"}
                                                            : std::array{"###.###", "#...#.#", "#.#.#.#", "#.#.#.#", "###.###"};
    const bool go = name == "cdgo";
    const int size = 640, columns = go ? 7 : 3;
    const float side = go ? 58 : 80;
    const V2 middle{320, 338};
    const Col top = go ? hex(0xffe04a) : hex(0x2ee6ff), low = go ? hex(0xff3a6a) : hex(0x4a6aff), accent = go ? hex(0x2ee6ff) : hex(0xff2a9d);
    Image picture(size, size, {0, 0, 0, 1});

    picture.paint(picture.all(), [&](V2 p) {  // a wave that runs outward from the impact
        const V2 q = p - middle + V2{0, 12};
        const float d = std::fabs(box(q, {262, 262}, 70)), again = std::fabs(box(q, {288, 288}, 84));
        return light(accent, 0.5f * halo(d, 3) + 0.12f * halo(d, 20) + 0.10f * halo(again, 2));
    });
    for (int y = 0; y < 5; ++y)
        for (int x = 0; x < columns; ++x) {
            if (rows[size_t(y)][x] != '#') continue;
            const V2 at = middle + V2{float(x) - float(columns - 1) / 2, float(y - 2)} * (side + 6);
            const Col ink = mix(top, low, float(y) / 4);
            const bool open = y == 0 || (name == "cd1" && y == 1 && x == 0);
            picture.paint({at.x - side, 0, at.x + side, at.y + side}, [&](V2 p) {
                const V2 q = p - at;
                const float d = box(q, {side / 2, side / 2}, 9), in = -d, cut = side / 6;
                const float across = smooth(-1, 1, std::fabs(q.x) - std::fabs(q.y));
                const float flank = mix(q.y < 0 ? 1.5f : 0.25f, q.x < 0 ? 1.1f : 0.35f, across);
                const float body = mix(flank, 0.5f - 0.35f * (q.x + q.y) / side, smooth(cut - 1, cut + 1, in)) * 0.75f;
                const float trail = open && q.y < 0 ? smooth(side / 2 + 1, side / 2 - 8, std::fabs(q.x)) * fall(-(q.y + side / 2) / 70) *
                                                          (0.6f + 0.4f * noise({p.x / 5, 1}, 9)) * smooth(0, 60, p.y) * cover(-d)
                                                    : 0;
                return light(ink, body * cover(d) + 0.45f * trail + 0.10f * halo(d, 14)) + light({1, 1, 1, 1}, 0.35f * halo(std::fabs(in - 2), 1.2f));
            });
        }
    picture.bloom(0.45f, 50, 0.5f);
    develop(picture, {.exposure = 1, .vignette = 0, .grain = 0});
    picture.paint(picture.all(), [&](V2 p) {
        return solid({0, 0, 0, 1}) * smooth(24, 0, std::min({p.x, p.y, size - p.x, size - p.y}));
    });  // the picture's border must be invisible
    save(picture, argv[2]);
}
