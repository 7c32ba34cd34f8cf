// Glam: the stage, seen from the hall. Beams fall from above, and a mirror ball of squares throws its lights on every
// wall.
#include "pieces.h"

namespace {

const V2 BALL{960, 205};
constexpr float RADIUS = 96, FLOOR = 760, BACK = 600;

const Col PINK = hex(0xff3aa0), GOLD = hex(0xffd890), VIOLET = hex(0x7a3aff);

// Squares of light from the ball; they turn and stretch with the wall they meet.
float spots(V2 p, float step, uint32_t seed) {
    const V2 q = (p - BALL) * (1 / step);
    const float r = length(q), ring = whole(std::sqrt(r) * 2.1f), count = std::max(6.f, whole(ring * 5.5f));
    const float a = (angle(q) / (2 * PI) + 0.5f + 0.13f * ring) * count;
    const float inner = power(ring / 2.1f, 2), outer = power((ring + 1) / 2.1f, 2), middle = (inner + outer) / 2;
    if (chance(int(ring), int(a), seed) < 0.86f) return 0;
    const V2 off{(r - middle) * step, (fract(a) - 0.5f) * 2 * PI * middle / count * step};
    const float side = 7 + 0.010f * r * step;
    return cover(box(turn(off, 0.35f), {side * 1.3f, side}, side * 0.25f), side * 0.7f) * (0.45f + 0.55f * chance(int(ring), int(a), seed + 1));
}

void spotlights(Image& picture) {
    const struct {
        float x, lean, wide;
        Col ink;
    } beams[] = {{330, 0.42f, 0.075f, PINK},  {560, 0.20f, 0.06f, GOLD},    {760, -0.30f, 0.05f, VIOLET}, {1160, 0.30f, 0.05f, VIOLET},
                 {1360, -0.20f, 0.06f, GOLD}, {1590, -0.42f, 0.075f, PINK}, {120, 0.62f, 0.05f, VIOLET},  {1800, -0.62f, 0.05f, VIOLET}};
    for (const auto& b : beams) {
        const V2 from{b.x, 14};
        picture.paint({0, 0, 1920, FLOOR + 60}, [&](V2 p) {
            const V2 q = turn(p - from, b.lean);  // coordinates along the beam
            if (q.y < 0) return Col{0, 0, 0, 0};
            const float wide = 5 + q.y * b.wide, across = std::fabs(q.x) / wide, smoke = 0.75f + 0.45f * cloud({p.x / 170, p.y / 110}, 4, 6);
            return light(b.ink, 0.34f * smooth(1.25f, 0.5f, across) * fall(q.y / 620) * smoke * smooth(FLOOR + 60, FLOOR - 30, p.y));
        });
        picture.paint(around(from, 60), [&](V2 p) {
            return light(mix(b.ink, hex(0xffffff), 0.5f), 1.6f * cover(box(turn(p - from, b.lean), {11, 8}, 3)) + 0.3f * halo(length(p - from), 14));
        });
        const V2 foot{from.x - (FLOOR - 14) * b.lean * 1.05f, FLOOR - 40};
        picture.paint({foot.x - 170, foot.y - 60, foot.x + 170, foot.y + 60}, [&](V2 p) {
            return light(b.ink, 0.30f * smooth(1, 0.6f, length(V2{(p.x - foot.x) / 120, (p.y - foot.y) / 25})));
        });
    }
}

void crowd(Image& picture) {  // dark people before the stage, whose light gives them a thin bright edge
    for (int row = 0; row < 4; ++row) {
        const float near = float(row) / 3, side = mix(34, 118, near), step = side * 1.12f;
        for (int i = -2; i < int(1920 / step) + 2; ++i) {
            const float jump = chance(i, row, 41), x = (float(i) + 0.5f * float(row % 2) + 0.3f * chance(i, row, 42)) * step,
                        out = std::fabs(x - 960) / 960, raise = chance(i, row, 43), lean = 0.35f * (chance(i, row, 44) - 0.5f);
            const V2 head{x, mix(846, 1080, near) - side * 0.35f * jump - 50 * out * out};
            const Col shine = mix(mix(PINK, VIOLET, chance(i, row, 45)), GOLD, 0.35f);
            const V2 hand{side * (0.55f + lean), -side * 1.2f}, lamp = hand - V2{0, side * 0.16f};
            const bool one = raise > 0.68f, both = !one && raise > 0.48f;
            const auto person = [&](V2 q) {
                const V2 m{std::fabs(q.x), q.y};
                const float face = box(q, {side * 0.23f, side * 0.29f}, side * 0.13f), neck = box(q - V2{0, side * 0.4f}, {side * 0.10f, side * 0.2f});
                const float d = join(join(face, neck, side * 0.1f), box(q - V2{0, side * 1.6f}, {side * 0.56f, side * 1.02f}, side * 0.32f), side * 0.16f);
                if (one)
                    return std::min({d, stroke(q, {side * 0.44f, side * 0.85f}, {side * 0.66f, -side * 0.15f}, side * 0.20f),
                                     stroke(q, {side * 0.66f, -side * 0.15f}, hand, side * 0.16f),
                                     box(q - hand, {side * 0.12f, side * 0.13f}, side * 0.05f)});
                if (both)
                    return std::min({d, stroke(m, {side * 0.44f, side * 0.85f}, {side * 0.62f, side * 0.05f}, side * 0.20f),
                                     stroke(m, {side * 0.62f, side * 0.05f}, {side * 0.46f, -side * 0.85f}, side * 0.16f),
                                     box(m - V2{side * 0.45f, -side * 0.95f}, {side * 0.11f, side * 0.13f}, side * 0.05f)});
                return d;
            };
            picture.paint({x - side * 1.3f, head.y - side * 2.1f, x + side * 1.3f, 1080}, [&](V2 p) {
                const V2 q = p - head;
                const float d = person(q), screen = one ? box(q - lamp, {side * 0.07f, side * 0.11f}, 2) : 99;
                const Col glow = light(GOLD, 0.10f * halo(screen, side * 0.2f)) + solid(mix(GOLD, hex(0xffffff), 0.5f) * 1.1f) * cover(screen);
                if (d > 1) return glow;
                // 1 where the body faces the lamps above.
                const float up = side * 0.06f, high = d > -side * 0.2f ? clamp01((person(q - V2{0, up}) - d) / up) : 0;
                const float rim = high * (smooth(-2 - 3 * near, 0, d) + 0.22f * halo(-d, side * 0.09f)) * smooth(side * 1.3f, 0, q.y);
                return glow + solid(hex(0x2a0c2e) * mix(1, 0.3f, near) + shine * (mix(0.75f, 0.5f, near) * rim)) * (cover(d) * (1 - cover(screen)));
            });
        }
    }
}

}  // namespace

int main(int, char** argv) {
    Image picture(1920, 1080);
    picture.paint(picture.all(), [&](V2 p) {
        const float out = std::fabs(p.x - 960);
        Col c;
        if (p.y < FLOOR && out > 560 - 0.10f * (p.y - 400)) {  // curtains, gathered toward the sides
            const float edge = out - 560 + 0.10f * (p.y - 400) + 18 * sine(p.y / 150),
                        fold = sine(edge / 21 + 1.3f * sine(edge / 77) + 0.4f * sine(p.y / 190));
            c = mix(hex(0x4a0828), hex(0xd81a6a), 0.5f + 0.5f * fold) * (0.14f + 0.30f * fall(edge / 190) + 0.12f * smooth(0.4f, 1, fold));
            c = c * mix(1, 0.45f, smooth(300, 0, p.y)) + GOLD * (0.25f * cover(std::fabs(edge - 7) - 4, 2));
        } else if (p.y < BACK) {  // the back wall: panels of lamps
            const V2 g{p.x / 40, p.y / 40};
            const float lit = chance(int(g.x), int(g.y), 5), in = std::max(std::fabs(fract(g.x) - 0.5f), std::fabs(fract(g.y) - 0.5f));
            const float glow = 0.5f + 0.5f * sine(length(V2{p.x - 960, p.y - 640}) / 74);
            c = mix(hex(0x14040f) * 1.2f, mix(VIOLET, PINK, clamp01(p.y / BACK)) * (0.10f + 0.24f * glow * lit), smooth(0.46f, 0.40f, in)) +
                hex(0x2a0820) * 0.3f;
        } else {  // the stage, polished
            c = hex(0x2a0820) * 0.35f;
        }
        const float side = smooth(180, 620, out);  // fewer lights in the middle, where the player's field is
        c = c + PINK * (mix(0.10f, 0.50f, side) * spots(p, 9, 31)) + GOLD * (mix(0.04f, 0.22f, side) * spots(p + V2{140, -60}, 12, 35));
        return solid(c);
    });
    picture.paint(around(BALL, 700), [](V2 p) { return light(hex(0xff8ac8), 0.10f * halo(length(p - BALL) - RADIUS, 110)); });
    picture.paint({BALL.x - 2, 0, BALL.x + 2, BALL.y}, [](V2) { return solid(hex(0x5a4050) * 0.5f); });
    picture.paint(around(BALL, RADIUS + 3), [](V2 p) {  // mirrors, each with its own piece of the hall
        const V2 q = (p - BALL) * (1 / RADIUS);
        const float r = length(q), z = std::sqrt(std::max(1 - r * r, 0.f)), latitude = whole(q.y * 9.5f),
                    wide = std::sqrt(std::max(1 - (latitude + 0.5f) * (latitude + 0.5f) / 90.25f, 0.02f));
        const float longitude = angle({z, q.x}) / PI * 30 * wide;
        const float seam = grid_line({longitude, q.y * 9.5f});
        const float look = chance(int(whole(longitude)), int(latitude), 3), lamp = clamp01(dot(unit({q.x, q.y, z}), LAMP));
        Col c = mix(mix(hex(0x2a0a2a), PINK, look), mix(GOLD, hex(0xffffff), look), power(lamp, 2)) * (0.12f + 0.9f * look * look * (0.35f + lamp));
        if (look > 0.92f) c = hex(0xffffff) * 2.2f;
        return solid(c * smooth(0, 0.16f, seam)) * cover((r - 1) * RADIUS);
    });
    spotlights(picture);
    for (const Falling& f :
         {Falling{2, {690, 300}, 23, GOLD, 0.2f}, Falling{5, {1215, 240}, 18, PINK, -0.2f}, Falling{0, {1090, 400}, 12, GOLD, 0.3f}})
        drop_piece(picture, f);

    Image mirror = picture.scaled(480, 270);
    mirror.blur(1.6f);
    picture.paint({0, BACK, 1920, FLOOR}, [&](V2 p) {
        const float down = p.y - BACK;
        return light(mirror.sample(V2{p.x, std::max(BACK - down * 1.6f, 4.f)} * 0.25f), 0.55f * fall(down / 160));
    });
    picture.paint({0, FLOOR - 6, 1920, 1080}, [&](V2 p) {  // the edge of the stage with its lamps, dark below
        const float lamp = std::fabs(fract(p.x / 60) - 0.5f) * 60;
        const Col wall = hex(0x1c0616) * (0.5f * fall((p.y - FLOOR) / 60)) +
                         GOLD * (1.4f * cover(length(V2{lamp, p.y - FLOOR - 8}) - 4.5f) + 0.20f * halo(length(V2{lamp, p.y - FLOOR - 8}), 9));
        return solid(wall + GOLD * (0.5f * cover(std::fabs(p.y - FLOOR + 3) - 1.6f)));
    });
    crowd(picture);
    picture.bloom(0.55f, 80, 0.55f);
    develop(picture, {.exposure = 0.95f, .vignette = 0.45f});
    save(picture, argv[2]);
}
