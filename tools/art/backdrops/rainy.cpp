// Rainy Day: a street at night through a wet window. The street is out of focus, and its lights blur into squares.
// Every drop shows the street upside down.
#include "pieces.h"

namespace {

constexpr float HORIZON = 560;

Image street() {  // the street in focus, as the drops show it
    Image picture(1920, 1080);
    const auto house = [](V2 p, float side, int row) {                           // rows of houses along the street
        const float out = (p.x - 960) * side, depth = 330 / std::max(out, 8.f);  // distance along the row of houses
        const float high = (HORIZON - p.y) / std::max(out, 8.f);                 // height in storeys
        const int block = int(depth * 2.2f + float(row) * 3);
        const float roof = 0.85f + 0.75f * chance(block, side > 0, 4);
        if (high > roof || out < 40) return Col{0, 0, 0, 0};
        Col c = mix(hex(0x0c1a28), hex(0x1a3246), chance(block, 2, 5)) * 0.55f;
        const V2 w{depth * 13, high * 9};
        if (high > 0.12f && chance(int(w.x), int(w.y), side > 0 ? 6 : 16) > 0.74f && std::fabs(fract(w.x) - 0.5f) < 0.3f &&
            std::fabs(fract(w.y) - 0.5f) < 0.33f)
            c = c + (chance(int(w.x), int(w.y), 7) > 0.75f ? hex(0x8ad0ff) : hex(0xffb060)) * 0.75f;
        if (high < 0.12f && high > 0.02f)
            c = c + ramp({{0, hex(0xffa050)}, {0.5f, hex(0xff5a7a)}, {1, hex(0x4ac8e8)}}, chance(block, 9, 8)) *
                        (0.42f * smooth(0.01f, 0.05f, std::min(high - 0.02f, 0.12f - high)));  // shops
        return solid(mix(c, hex(0x2a4a60) * 0.4f, smooth(300, 60, out)));
    };
    picture.paint(picture.all(), [&](V2 p) {
        Col c = mix(hex(0x4a6a80) * 0.30f, hex(0x0a141e) * 0.8f, smooth(0, 520, HORIZON - p.y)) +
                hex(0xffb070) * (0.20f * fall(length(V2{(p.x - 960) / 160, (p.y - HORIZON) / 90})));
        for (const float side : {-1.f, 1.f})
            if (const Col h = house(p, side, 0); h.a > 0) c = h;
        if (p.y > HORIZON) {  // wet asphalt mirrors the street
            const float down = p.y - HORIZON, ripple = noise({p.x / 22, down / 5}, 9) * (2 + down / 30);
            const V2 q{p.x + ripple, HORIZON - down * 0.62f};
            Col seen = mix(hex(0x4a6a80) * 0.30f, hex(0x0a141e), smooth(0, 520, down));
            for (const float side : {-1.f, 1.f})
                if (const Col h = house(q, side, 0); h.a > 0) seen = h;
            c = seen * (0.42f * fall(down / 420)) + hex(0x0a1a28) * 0.15f;
        }
        return solid(c);
    });
    const auto lamp = [&](V2 at, float size, Col ink) {
        picture.paint(around(at, size * 9), [&](V2 p) {
            return light(ink, 2.2f * cover(box(p - at, {size, size}, size * 0.3f)) + 0.16f * halo(length(p - at), size * 2.5f));
        });
        const V2 down{at.x, 2 * HORIZON - at.y};
        picture.paint({at.x - size * 4, down.y - size * 2, at.x + size * 4, down.y + size * 26}, [&](V2 p) {
            return light(
                ink, 0.7f * fall(std::fabs(p.x - at.x + 3 * noise({1, p.y / 9}, 3)) / size) * fall(std::fabs(p.y - down.y - size * 5) / (size * 8)));
        });
    };
    for (int i = 0; i < 9; ++i) {  // street lamps on both sides, then cars that come and go
        const float near = 1 / (1 + float(8 - i) * 0.75f);
        for (const float side : {-1.f, 1.f}) lamp({960 + side * 640 * near, HORIZON - 400 * near}, 2 + 9 * near, hex(0xffc080));
    }
    for (int i = 0; i < 6; ++i) {
        const float near = 0.10f + 0.09f * float(i) * float(i) / 3.2f, x = 960 + (i % 2 ? 170 : -190) * near * 2;
        for (const float off : {-46.f, 46.f}) lamp({x + off * near * 1.6f, HORIZON + 62 * near}, 2 + 8 * near, i % 2 ? hex(0xff3a3a) : hex(0xe8f4ff));
    }
    const struct {
        int piece;
        V2 at;
        float side;
        Col ink;
    } signs[] = {{2, {1395, 330}, 34, hex(0xff4a8a)}, {4, {470, 300}, 29, hex(0x4ae0ff)}, {3, {1160, 430}, 15, hex(0xffd04a)}};
    for (const auto& s : signs) {  // neon signs in the shape of pieces
        const V2 at = s.at;
        const float side = s.side;
        const Col ink = s.ink;
        for (const V2 c : PIECES[s.piece])
            picture.paint(around(at + c * side, side * 3), [&](V2 p) {
                const float d = box(p - at - c * side, {side / 2 - 2, side / 2 - 2}, 3);
                return light(ink, 1.5f * cover(d) + 0.12f * halo(d, side * 0.6f));
            });
    }
    return picture;
}

Image through_squares(const Image& sharp, float half) {  // puts a picture out of focus: each light spreads over a square
    Image small = sharp.scaled(sharp.w / 2, sharp.h / 2), turned(small.h, small.w);
    const int r = int(half / 2);
    for (const bool upright : {false, true}) {
        const Image& in = upright ? turned : small;
        Image out(in.h, in.w);
        for (int y = 0; y < in.h; ++y) {
            Col sum{0, 0, 0, 0};
            const auto px = [&](int x) { return in.at(std::clamp(x, 0, in.w - 1), y); };
            for (int x = -r; x <= r; ++x) sum = sum + px(x);
            for (int x = 0; x < in.w; ++x) {
                out.at(y, x) = sum * (1 / float(2 * r + 1));
                sum = sum + px(x + r + 1) + px(x - r) * -1;
            }
        }
        (upright ? small : turned) = out;
    }
    return small;
}

}  // namespace

int main(int, char** argv) {
    const Image sharp = street(), soft = through_squares(sharp, 15);
    Image picture(1920, 1080);
    const auto pane = [&](V2 p) {
        const float mist = 0.5f + 0.5f * cloud({p.x / 300, p.y / 260}, 4, 3);
        return solid(soft.sample(p * 0.5f) * 1.1f + hex(0x2a4a60) * (0.05f + 0.05f * mist));
    };
    picture.paint(picture.all(), pane);
    struct Drop {
        V2 at;
        float r, tall;
    };
    std::vector<Drop> drops;
    Random random{17};
    const auto add = [&](V2 at, float r, float tall) {
        for (const Drop& d : drops)
            if (length(d.at - at) < (d.r + r) * 1.15f) return;
        drops.push_back({at, r, tall});
    };
    for (int i = 0; i < 24; ++i) {  // trails: a heavy drop, with small drops above it
        const float out = random(-1, 1), x = 960 + std::copysign(0.25f + 0.75f * std::fabs(out), out) * 960, y = random(260, 1050),
                    r = random(15, 27);
        add({x, y}, r, 1.35f);
        float wander = x, at = y - r * 2.4f;
        while (at > y - random(160, 620) && at > 0) {
            wander += random(-3, 3);
            add({wander, at}, r * random(0.12f, 0.42f), 1.2f);
            at -= random(7, 30);
        }
    }
    for (int i = 0; i < 2600; ++i) {  // most drops hang at the sides: drops that ran down have wiped the middle
        const float x = random(0, 1920), out = std::fabs(x - 960) / 960, y = random(0, 1080), r = 1.6f + 17 * power(random(), 5);
        if (random() < 0.12f + 1.1f * out * out) add({x, y}, r * mix(0.6f, 1.15f, out), 1 + 0.25f * random());
    }
    for (const Drop& drop : drops)
        picture.paint(around(drop.at, drop.r * 1.7f + 3), [&](V2 p) {
            const V2 q{(p.x - drop.at.x) / drop.r, (p.y - drop.at.y) / (drop.r * drop.tall)};
            const float r = length(V2{q.x * (q.y < 0 && drop.tall > 1.3f ? 1 - 0.35f * q.y : 1), q.y}) +
                            (drop.r > 5 ? 0.10f * noise(p * (1.2f / drop.r), 6) : 0),
                        d = (r - 1) * drop.r;
            if (d > 1.5f) return Col{0, 0, 0, 0};
            const float bend = 1 / std::max(std::sqrt(std::max(1 - r * r * 0.92f, 0.05f)), 0.2f);
            const V2 seen{960 - (q.x * bend) * 620 + (drop.at.x - 960) * 0.3f, HORIZON - 30 - q.y * bend * 330};
            Col c = sharp.sample({std::clamp(seen.x, 4.f, 1915.f), std::clamp(seen.y, 4.f, 1075.f)}) *
                    mix(0.95f, 0.25f, smooth(0.55f, 1.0f, r) * smooth(0.5f, -0.8f, q.y));
            c = c + hex(0xcfe8ff) *
                        (0.75f * smooth(0.30f, 0.12f, length(q - V2{-0.38f, -0.45f})) + 0.22f * smooth(0.6f, 0.95f, r) * smooth(0, 0.9f, q.y));
            return solid(c) * cover(d, 1.4f);
        });
    picture.bloom(0.45f, 60, 0.5f);
    develop(picture, {.exposure = 1.05f, .vignette = 0.45f});
    save(picture, argv[2]);
}
