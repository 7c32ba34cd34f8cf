// Zodiac: a great golden wheel with the star signs, half of it below the edge.
#include "pieces.h"
#include "stars.h"

namespace {

const V2 HUB{960, 1190};
constexpr float TURN = 0.13f;

Col wheel(V2 p) {  // the wheel is made of golden light rather than of metal
    const V2 q = p - HUB;
    const float r = length(q);
    if (r < 300 || r > 1010) return {0, 0, 0, 0};
    const float a = angle(turn(q, -TURN)) / (2 * PI) * 12 + 24;  // position around the wheel, in twelfths
    const int number = int(a) % 12;
    const float middle = (whole(a) + 0.5f - 24) / 12 * 2 * PI + TURN;
    const V2 local = turn(q, -middle - PI / 2);  // the sign's own coordinates, upright in the middle of its field
    float glow = 0, plate = 0;
    const auto line = [&](float d, float width, float strength) {
        glow += strength * (cover(std::fabs(d) - width, 1.4f) + 0.20f * halo(std::fabs(d) - width, 7));
    };
    line(r - 985, 3, 0.9f), line(r - 968, 1, 0.5f), line(r - 880, 1.6f, 0.7f), line(r - 690, 2.2f, 0.8f), line(r - 676, 0.8f, 0.4f),
        line(r - 470, 1.4f, 0.5f);
    const float spoke = std::min(fract(a), 1 - fract(a)) * r * 2 * PI / 12;
    if (r > 470 && r < 968) line(spoke, 1.1f, 0.55f);
    const float degrees = a * 30, tick = std::min(fract(degrees), 1 - fract(degrees)) * r * 2 * PI / 360;  // the rim is divided as a clock is
    if (r > 968 && r < 985) line(tick, 0.7f, 0.45f);
    const float cells = a * 8, seam = std::min(fract(cells), 1 - fract(cells)) * r * 2 * PI / 96;  // blocks around the signs
    if (r > 882 && r < 966 && seam > 3 && r > 886 && r < 962) plate = 0.05f + 0.10f * chance(int(cells), 3, 7);
    const float sign = star_sign(number, (local + V2{0, 782}) * (1 / 52.f)) * 52;
    line(sign, 3.4f, 1.1f);
    const auto& figure = FIGURES[size_t(number)];
    const V2 f = (local + V2{0, 575}) * (1 / 74.f);
    float threads = 9;
    for (size_t i = 1; i < figure.size(); ++i) threads = std::min(threads, stroke(f, figure[i - 1], figure[i], 0));
    glow += 0.22f * cover(threads * 74 - 0.5f, 1.3f);
    for (const V2 s : figure) glow += 1.1f * halo(length(f - s) * 74, 2.6f);
    const Col gold = mix(hex(0xffe9a8), hex(0xe0962a), smooth(940, 300, r));
    return light(gold, 0.62f * glow + plate) + Col{0.001f, 0.0015f, 0.006f, 1} * (0.45f * smooth(985, 960, r));
}

}  // namespace

int main(int, char** argv) {
    Image picture(1920, 1080);
    picture.paint(picture.all(), [](V2 p) {
        const float up = 1 - p.y / 1080, way = fall(power(std::fabs(p.y - 190 + (p.x - 960) * 0.16f + 60 * noise({p.x / 260, 1}, 4)) / 150, 2));
        const float dust = cloud({p.x / 210, p.y / 150}, 6, 8);
        Col c = ramp({{0, hex(0x2a3a7a) * 0.30f}, {0.5f, hex(0x10184a) * 0.45f}, {1, hex(0x070a20) * 0.7f}}, up);
        return solid(c + hex(0x8ab0ff) * (0.15f * way * clamp01(0.5f + dust)) + hex(0xc88aff) * (0.07f * way * clamp01(dust)));
    });
    Random random{33};
    for (int i = 0; i < 1900; ++i) {
        const V2 at{random(0, 1920), random(0, 900)};
        const float size = power(random(), 8);
        const Col ink = random() < 0.3f ? hex(0xffe0a0) : hex(0xc8d8ff);
        picture.paint(around(at, 5 + 40 * size), [&](V2 p) {
            const V2 q = p - at;
            const float rays = size > 0.5f ? twinkle(q, 1.5f, 6 * size) : 0;
            return light(ink, (0.10f + size) * halo(length(q), 0.7f + size) + 0.7f * size * rays);
        });
    }
    picture.paint(picture.all(), wheel);
    picture.paint({0, 0, 1920, 1080}, [](V2 p) { return light(hex(0xffb84a), 0.11f * halo(std::fabs(length(p - HUB) - 830), 200)); });
    const Col gold = hex(0xffcf6a);
    for (const Falling& f : {Falling{2, {1240, 130}, 17, gold, 0.25f, 2.6f}, Falling{4, {560, 95}, 13, hex(0x8ab0ff), 0.25f, 2.6f},
                             Falling{3, {1560, 300}, 10, gold, 0.25f, 2.6f}, Falling{0, {330, 330}, 10, gold, 0.25f, 2.6f}})
        drop_piece(picture, f);
    picture.bloom(0.5f, 70, 0.6f);
    develop(picture, {.exposure = 0.95f, .vignette = 0.45f});
    save(picture, argv[2]);
}
