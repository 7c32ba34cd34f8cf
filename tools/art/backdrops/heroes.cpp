// Heroes: a skyline as comics print it, with dots and heavy ink. A search light shows a piece on the clouds, and a hero
// has seen it.
#include "pieces.h"

namespace {

const Col INK = hex(0x04060f), NIGHT = hex(0x0a1030), BLUE = hex(0x1c3a9a), RED = hex(0xe83030), YELLOW = hex(0xffd030), PAPER = hex(0xf0e4c8);
const V2 SIGNAL{1230, 262}, LAMP_AT{515, 742};
constexpr float SIDE = 58;  // side of a cell in the search light's picture

float printed(V2 p, float side, float amount, float lean) {  // printed dots that grow with `amount`; 1 within a dot
    const V2 q = turn(p, lean) * (1 / side);
    const float r = std::sqrt(clamp01(amount)) * 0.72f;
    return cover((length(V2{fract(q.x) - 0.5f, fract(q.y) - 0.5f}) - r) * side, 1.3f);
}

struct Tower {
    float left, right, top;
    uint32_t id;
};

void hero(Image& picture, V2 foot, float size) {  // a hero built of blocks, with a cape in the wind
    const auto cape = [&](V2 q) {
        const float wave = 0.10f * sine(q.x * 5 + 1) + 0.05f * sine(q.x * 11);
        return polygon({q.x, q.y + wave * smooth(0, 1.5f, -q.x)},
                       {{0.22f, -1.46f}, {-0.2f, -1.42f}, {-1.9f, -1.15f}, {-1.7f, -0.35f}, {-0.1f, -0.45f}});
    };
    const auto body = [&](V2 q) {
        return std::min({box(q - V2{0.02f, -1.72f}, {0.26f, 0.25f}, 0.06f), box(q - V2{0, -1.05f}, {0.34f, 0.42f}, 0.06f),
                         box(q - V2{-0.17f, -0.32f}, {0.13f, 0.34f}, 0.03f), box(q - V2{0.19f, -0.32f}, {0.13f, 0.34f}, 0.03f),
                         stroke(q, {0.34f, -1.30f}, {0.56f, -0.96f}, 0.19f), stroke(q, {0.56f, -0.96f}, {0.30f, -0.74f}, 0.17f)});
    };
    picture.paint(around(foot - V2{0, size}, size * 2.4f), [&](V2 p) {
        const V2 q{(p.x - foot.x) / size, (p.y - foot.y) / size};
        const float c = cape(q) * size, b = body(q) * size;
        Col out = solid(mix(INK, mix(RED * 0.62f, RED * 0.25f, printed(p, 8, 0.3f + 0.4f * (q.y + 1.4f), 0.4f)), cover(c + 4))) * cover(c);
        Col suit = q.y < -1.48f                                     ? (std::fabs(q.y + 1.74f) < 0.07f && q.x > 0 ? PAPER * 0.8f : BLUE * 0.55f)
                   : std::fabs(q.y + 0.68f) < 0.055f                ? YELLOW * 0.7f
                   : box(q - V2{0.04f, -1.15f}, {0.13f, 0.13f}) < 0 ? YELLOW * 0.7f
                                                                    : BLUE * 0.55f;
        if (q.x < -0.08f) suit = suit * 0.35f;
        out = mix(out, solid(mix(INK, suit, cover(b + 3.5f))), cover(b));
        return out;
    });
}

void search_light(Image& picture) {  // the search light and the picture that it throws on the clouds
    const V2 way = SIGNAL - LAMP_AT;
    picture.paint(picture.all(), [&](V2 p) {
        const float t = dot(p - LAMP_AT, way) / dot(way, way);
        const V2 q = turn(p - SIGNAL, 0.06f);
        const float square = box(q, {SIDE * 2.5f, SIDE * 2.5f});
        Col c{0, 0, 0, 0};
        if (t > 0 && square > 0) {
            const V2 corner = turn({SIDE * 2.5f, SIDE * 2.5f}, -0.06f), lens{11, 17};
            const float beam = polygon(p, {LAMP_AT - lens, SIGNAL - corner, SIGNAL + corner, LAMP_AT + lens});
            c = solid(YELLOW * 0.46f) * (0.62f * cover(beam, 2) * mix(0.9f, 0.45f, t)) +
                solid(PAPER) * (0.10f * printed(p, 11, 0.30f * (1 - t), 0.4f) * cover(beam));
        }
        if (square < 9) {  // five cells by five, four of them a piece
            const V2 g = q * (1 / SIDE) + V2{2.5f, 2.5f}, in{fract(g.x) - 0.5f, fract(g.y) - 0.5f};
            bool piece = false;
            for (const V2 k : PIECES[2]) piece |= whole(g.x) == k.x + 1 && whole(g.y) == k.y + 1;
            const Col glow = mix(YELLOW * 0.66f, PAPER * 0.72f, printed(p, 10, smooth(0, -150, square), 0.3f) * 0.6f);
            const Col face = piece ? RED * (in.x + in.y < 0 ? 0.95f : 0.55f) : glow;
            const float seam = box(in, {0.5f, 0.5f}) * SIDE + (piece ? 4.f : 1.2f);
            c = solid(mix(INK, mix(piece ? INK : glow * 0.55f, face, cover(seam, 1.5f)), cover(square + 1, 2))) * cover(square - 6, 2);
        }
        return c;
    });
}

void towers(Image& picture) {  // towers with sides lit by the red glow, black shadows and windows
    for (int row = 0; row < 3; ++row) {
        const float near = float(row) / 2;
        std::vector<Tower> towers;
        for (float x = -40; x < 1960;) {
            const float wide = mix(62, 190, near) * (0.7f + 0.6f * chance(int(x), row, 3)), out = std::fabs(x + wide / 2 - 960) / 960;
            const float top = mix(700, 960, near) - mix(230, 640, near) * power(out, mix(1, 2.2f, near)) * (0.55f + 0.6f * chance(int(x), row, 4)) -
                              60 * chance(int(x), row, 5);
            towers.push_back({x, x + wide, top, hash(int(x), row, 6)});
            x += wide * (row == 2 ? 1.02f : 0.94f);
        }
        for (const Tower& t : towers)
            picture.paint({t.left - 6, t.top - 90, t.right + 6, 1080}, [&](V2 p) {
                const V2 middle{(t.left + t.right) / 2, (t.top + 1200) / 2};
                const float wide = t.right - t.left;
                float d = box(p - middle, {wide / 2, (1200 - t.top) / 2}, 1);
                if (t.id % 3 == 0) d = std::min(d, box(p - V2{middle.x, t.top - 14}, {wide * 0.28f, 16}, 1));
                if (t.id % 3 == 1) d = std::min(d, stroke(p, {middle.x, t.top}, {middle.x, t.top - 70}, 5));
                if (t.id % 5 == 2 && row > 0)
                    d = std::min({d, box(p - V2{middle.x + wide * 0.2f, t.top - 34}, {wide * 0.13f, 18}, 4),
                                  stroke(p, {middle.x + wide * 0.12f, t.top}, {middle.x + wide * 0.12f, t.top - 18}, 4),
                                  stroke(p, {middle.x + wide * 0.28f, t.top}, {middle.x + wide * 0.28f, t.top - 18}, 4)});  // a tank
                if (d > 4) return Col{0, 0, 0, 0};
                const float across = (p.x - t.left) / wide, down = (p.y - t.top) / mix(260, 520, near);
                const bool lit_left = middle.x > 960;
                const float side = lit_left ? across : 1 - across;
                Col c = mix(mix(BLUE * 0.34f, NIGHT * 0.75f, near), INK, side > 0.34f ? 0.72f : 0.f);
                if (side < 0.34f) c = mix(c, RED * mix(0.34f, 0.16f, near), printed(p, mix(8, 13, near), 0.35f + 0.5f * down, 0.5f));
                const float step = mix(15, 34, near);
                const V2 w{(p.x - t.left) / step, (p.y - t.top - 12) / (step * 1.25f)};
                if (p.y > t.top + 12 && p.x < t.right - 6 && p.x > t.left + 6 && chance(int(w.x), int(w.y), t.id) > 0.72f &&
                    std::fabs(fract(w.x) - 0.5f) < 0.27f && std::fabs(fract(w.y) - 0.5f) < 0.30f)
                    c = (chance(int(w.x), int(w.y), t.id + 1) > 0.85f ? PAPER : YELLOW) * mix(0.50f, 0.62f, near);
                return solid(mix(INK, c, cover(d + 2.5f))) * cover(d - 1);
            });
    }
}

void house(Image& picture) {  // the house with the hero on its roof
    picture.paint({1470, 528, 1920, 1080}, [](V2 p) {
        const float d = std::min(box(p - V2{1760, 560}, {230, 22}, 2), box(p - V2{1780, 850}, {205, 280}, 2));
        if (p.y < 582) return solid(mix(INK, p.y < 548 ? BLUE * 0.45f : NIGHT * 0.8f, cover(d + 4))) * cover(d);
        const V2 brick_at{p.x / 44 + (int(p.y / 20) % 2 ? 0.5f : 0.f), p.y / 20};
        const float joint = std::min(fract(brick_at.x) * 44, fract(brick_at.y) * 20);
        Col c = mix(BLUE * 0.24f, RED * 0.20f, printed(p, 12, smooth(1760, 1575, p.x) * 0.9f, 0.5f));
        if (chance(int(brick_at.x), int(brick_at.y), 8) > 0.35f) c = mix(c, INK, 0.7f * cover(joint - 2.5f));
        const V2 w{(p.x - 1606) / 112, (p.y - 626) / 150}, in{(fract(w.x) - 0.36f) * 112, (fract(w.y) - 0.36f) * 150};  // tall windows
        const float pane = box(in, {30, 46}), bars = std::min(std::fabs(in.x), std::fabs(in.y + 8)) - 2.5f;
        if (w.x > 0 && w.y > 0 && pane < 9) {
            const bool awake = hash(int(w.x), int(w.y), 12) % 3 == 0;
            const Col room = awake ? mix(YELLOW * 0.58f, PAPER * 0.5f, printed(p, 9, 0.5f - in.y / 100, 0.4f))
                                   : mix(NIGHT, BLUE * 0.5f, cover(in.x - in.y * 0.5f + 6));
            c = mix(INK, pane < 0 ? room : BLUE * 0.5f, pane < 0 ? cover(-bars) : cover(std::fabs(pane - 5) - 2.5f));
        }
        return solid(mix(INK, c, cover(d + 4))) * cover(d);
    });
}

}  // namespace

int main(int, char** argv) {
    Image picture(1920, 1080);
    picture.paint(picture.all(), [](V2 p) {  // the sky: blue, red dots rising from the streets
        const float up = 1 - p.y / 1080, cloud_at = cloud({p.x / 330, p.y / 120}, 4, 4);
        Col c = mix(BLUE * 0.42f, NIGHT * 0.9f, smooth(0.35f, 0.95f, up));
        c = mix(c, RED * 0.42f, printed(p, 15, smooth(0.72f, 0.22f, up + 0.10f * cloud_at), 0.26f));
        const float ridge = cloud_at - 0.16f;
        if (ridge > 0 && up > 0.42f) c = mix(mix(c, NIGHT * 1.2f, 0.8f), BLUE * 0.62f, printed(p, 9, 0.5f - 1.6f * ridge, 0.8f));
        return solid(mix(c, INK, 0.85f * cover(std::fabs(ridge) * 170 - 2.2f) * smooth(0.42f, 0.47f, up)));
    });
    search_light(picture);
    towers(picture);
    hero(picture, {1655, 538}, 108);
    house(picture);
    for (const Falling& f : {Falling{4, {800, 130}, 22, RED * 0.8f, 0.5f, 2.4f, 0.7f}, Falling{3, {300, 260}, 17, YELLOW * 0.8f, 0.5f, 2.4f, 0.7f}}) {
        for (const V2 c : PIECES[f.piece])
            picture.paint(around(f.at + turn(c, f.lean) * f.side, f.side), [&](V2 p) {
                return solid(INK) * cover(box(turn(p - f.at, -f.lean) - c * f.side, {f.side / 2, f.side / 2}) - 4);
            });
        drop_piece(picture, f);
    }
    develop(picture, {.exposure = 0.95f, .vignette = 0.35f, .grain = 0.015f, .ink = true});
    save(picture, argv[2]);
}
