// Paper: hills cut from sheets and set one behind the other, a paper moon, and pieces that hang on threads.
#include "pieces.h"

namespace {

const V2 MOON{1300, 300};

float fibre(V2 p, uint32_t seed) { return 0.5f * noise(p * 0.5f, seed) + 0.5f * noise({p.x / 3, p.y / 16}, seed + 1) * noise(p * 0.14f, seed + 2); }

Image sheet(auto distance) {
    Image mask(1920, 1080);
    mask.paint(mask.all(), [&](V2 p) { return Col{0, 0, 0, 1} * cover(distance(p)); });
    return mask;
}
void lay(Image& picture, const Image& mask, Col ink, float lift, uint32_t seed) {  // shadow, sheet, cut edge
    const Image under = shadow(mask, lift * 0.9f, {0.002f, 0.002f, 0.006f, 0.72f});
    picture.paint(picture.all(), [&](V2 p) { return under.sample(p - V2{lift * 0.7f, lift * 1.1f}); });
    picture.paint(picture.all(), [&](V2 p) {
        const float a = mask.at(int(p.x), int(p.y)).a;
        if (a <= 0) return Col{0, 0, 0, 0};
        // Cut edges toward the lamp show the white inside of the paper.
        const float edge = mask.sample(p - V2{1.2f, 1.6f}).a;
        return solid(ink * (1 + 0.09f * fibre(p, seed)) + hex(0xfff4e0) * (0.16f * clamp01(a - edge) * (0.3f + bright(ink) * 2))) * a;
    });
}

void land(Image& picture) {  // one sheet a hill
    const Col hills[] = {hex(0x6a4a7a) * 0.56f, hex(0xa8566a) * 0.50f, hex(0xd87a48) * 0.50f,
                         hex(0x9a4440) * 0.46f, hex(0x4a2a44) * 0.50f, hex(0x201a30) * 0.60f};
    const auto ground = [](int i, float x) {  // the upper edge of a hill
        const float near = float(i) / 5, out = (x - 960) / 960;
        return mix(560, 985, near) + noise({x / mix(260, 420, near) + 7.3f * float(i), 1}, 40) * mix(70, 55, near) +
               9 * noise({x / 70 + 3 * float(i), 2}, 41) - mix(40, 210, near) * out * out * (i % 2 ? 1 + 0.35f * out : 1 - 0.35f * out);
    };
    for (int i = 0; i < 6; ++i) {
        const float near = float(i) / 5, step = mix(84, 190, near);
        struct House {
            V2 foot;
            float side;
        };
        std::vector<House> houses;
        if (i == 1 || i == 2 || i == 3)
            for (int k = 0; k < 9; ++k)
                if (const float x = 110 + 212 * float(k) + 90 * chance(k, i, 61); std::fabs(x - 960) > 250 && chance(k, i, 62) > 0.45f)
                    houses.push_back({{x, ground(i, x) + 5}, mix(24, 58, near) * (0.85f + 0.35f * chance(k, i, 63))});
        lay(picture, sheet([&](V2 p) {
                float d = ground(i, p.x) - p.y;
                if (i == 1 || i == 3 || i == 4) {  // trees are cut from the same sheet, and so are houses
                    const float x = whole(p.x / step), at = (x + 0.25f + 0.5f * chance(int(x), i, 5)) * step,
                                tall = mix(44, 130, near) * (0.7f + 0.5f * chance(int(x), i, 6));
                    const V2 q{p.x - at, p.y - ground(i, at)};
                    if (std::fabs(at - 960) > 288 && chance(int(x), i, 7) > 0.35f) {
                        float tree = 9e3f;
                        for (int k = 0; k < 3; ++k) {
                            const float y = -tall * (0.18f + 0.27f * float(k)), w = tall * (0.36f - 0.08f * float(k));
                            tree = std::min(tree, polygon(q, {{0, y - tall * 0.40f}, {w, y}, {-w, y}}));
                        }
                        d = std::min(d, std::min(tree, box(q + V2{0, tall * 0.1f}, {tall * 0.04f, tall * 0.16f})));
                    }
                }
                for (const House& h : houses) {
                    const V2 q = (p - h.foot) * (1 / h.side);
                    if (std::fabs(q.x) > 1 || q.y < -2) continue;
                    const float walls = box(q - V2{0, -0.4f}, {0.5f, 0.5f}), roof = polygon(q, {{-0.66f, -0.82f}, {0.66f, -0.82f}, {0, -1.42f}});
                    d = std::min(d, std::min(walls, roof) * h.side);
                }
                return d;
            }),
            hills[i], mix(9, 26, near), 20 + uint32_t(i));
        for (const House& h : houses)
            picture.paint(around(h.foot, h.side * 2.4f), [&](V2 p) {  // a lamp behind the cut windows
                const V2 q = (p - h.foot) * (1 / h.side), w{std::fabs(q.x) - 0.21f, q.y + 0.46f};
                const float d = box(w, {0.12f, 0.15f}) * h.side;
                return solid(hex(0xffc868) * 0.82f) * cover(d) + light(hex(0xffa040), 0.16f * halo(d, h.side * 0.28f) * (1 - cover(d)));
            });
    }
}

void hang_pieces(Image& picture) {
    const struct {
        int piece;
        V2 at;
        float side, lean;
        Col ink;
    } mobiles[] = {{2, {690, 250}, 44, 0.10f, hex(0xd88a5a) * 0.72f},
                   {4, {1010, 130}, 32, -0.12f, hex(0x6a9a9a) * 0.60f},
                   {3, {1590, 330}, 36, 0.14f, hex(0xe0c890) * 0.66f},
                   {0, {290, 150}, 34, -0.08f, hex(0xb85a5a) * 0.62f}};
    for (const auto& m : mobiles) {
        const V2 hang = m.at + turn(V2{m.side * (m.piece == 2 ? 1.5f : 1.f), 0}, m.lean);
        picture.paint({hang.x - 4, 0, hang.x + 4, hang.y + 4},
                      [&](V2 p) { return solid(hex(0xe0d0b0) * 0.35f) * cover(std::fabs(p.x - hang.x) - 0.7f); });
        lay(picture, sheet([&](V2 p) {
                float d = 1e4f;
                for (const V2 c : PIECES[m.piece])
                    d = std::min(d, box(turn(p - m.at, -m.lean) - (c + V2{0.5f, 0.5f}) * m.side, {m.side / 2 + 0.3f, m.side / 2 + 0.3f}));
                return d;
            }),
            m.ink, 11, 50);
        picture.paint(around(m.at, m.side * 5), [&](V2 p) {  // folds between the cells
            const V2 q = turn(p - m.at, -m.lean) * (1 / m.side);
            float inside = 9;
            for (const V2 c : PIECES[m.piece]) inside = std::min(inside, box(q - c - V2{0.5f, 0.5f}, {0.5f, 0.5f}));
            const float fold = std::min(std::fabs(fract(q.x + 0.5f) - 0.5f), std::fabs(fract(q.y + 0.5f) - 0.5f)) * m.side;
            return solid({0, 0, 0, 1}) * (0.30f * cover(fold - 0.5f) * cover(inside * m.side + 3));
        });
    }
}

}  // namespace

int main(int, char** argv) {
    Image picture(1920, 1080);
    picture.paint(picture.all(), [](V2 p) {
        const float near = length((p - MOON) * (1 / 900.f));
        return solid(mix(hex(0x3a3c5a) * 0.62f, hex(0x1c2030) * 0.8f, smooth(0, 1.1f, near)) * (1 + 0.08f * fibre(p, 3)));
    });
    lay(picture, sheet([](V2 p) { return circle(p - MOON, 196) + 1.5f * noise(p * 0.05f, 2); }), hex(0x5a5060) * 0.55f, 6,
        11);  // rings of paper around the moon
    lay(picture, sheet([](V2 p) { return circle(p - MOON, 152) + 1.5f * noise(p * 0.05f, 3); }), hex(0xa87a60) * 0.50f, 8, 12);
    lay(picture, sheet([](V2 p) {
            const float craters = std::min({circle(p - MOON - V2{-34, -28}, 22), circle(p - MOON - V2{30, 20}, 31),
                                            circle(p - MOON - V2{-22, 46}, 13), circle(p - MOON - V2{44, -44}, 11)});
            return std::max(circle(p - MOON, 112), -craters) + 1.2f * noise(p * 0.05f, 4);
        }),
        hex(0xf0e0c0) * 0.78f, 9, 13);
    const struct {
        V2 at;
        float size;
    } clouds[] = {{{430, 300}, 1.1f}, {{1640, 190}, 0.8f}, {{860, 190}, 0.6f}};
    for (const auto& c : clouds)
        lay(picture, sheet([&](V2 p) {
                const V2 q = (p - c.at) * (1 / c.size);
                return std::max(std::min({circle(q - V2{-80, 0}, 46), circle(q - V2{-14, -30}, 62), circle(q - V2{62, -8}, 50),
                                          box(q - V2{-8, 24}, {140, 24}, 24)}),
                                q.y - 46) *
                       c.size;
            }),
            hex(0x8a7a8a) * 0.40f, 10, 14);

    land(picture);
    hang_pieces(picture);
    develop(picture, {.exposure = 0.95f, .vignette = 0.45f, .grain = 0.02f, .ink = true});
    save(picture, argv[2]);
}
