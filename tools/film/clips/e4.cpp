// Episode 4, Special Delivery: six pieces make a sun that lies down again, and the seventh leaves by sea.
#include "cast.h"
#include "film.h"

namespace {

constexpr float HORIZON = 430;
const Recipe SIGH{"sigh", 1.4, -23, [](Effect& e) {  // of a whole town
    for (const float pitch : {52.f, 57.f, 64.f}) e.note(CHOIR, 0, 0.9, pitch - 5, 0.4f, pitch + 2);
}};

struct Air {
    uint32_t high, middle, low;
    float stars;
};
constexpr Air NIGHT_AIR{0x0a1030, 0x1c2c66, 0x3a4a90, 1}, DAWN{0x4a7ad8, 0xffa880, 0xffe09a, 0};

Image sky(const Air& air) {  // in rows, as everything here
    Image out(1280, int(HORIZON) + 6);
    out.paint(out.all(), [=](V2 p) {
        Col c = ramp({{0, hex(air.high)}, {0.6f, hex(air.middle)}, {1, hex(air.low)}}, whole(p.y / 27) * 27 / HORIZON);
        const int x = int(p.x / 40), y = int(p.y / 40);
        if (air.stars > 0 && chance(x, y) > 0.88f)
            c = c + hex(0xffffff) * cover(box(p - V2{(float(x) + chance(x, y, 1)) * 40, (float(y) + chance(x, y, 2)) * 40}, {1.5f, 1.5f}));
        return solid(c);
    });
    return out;
}
Image sea() {  // its rows and blocks grow toward us
    Image out(1280, 720 - int(HORIZON));
    out.paint(out.all(), [](V2 p) {
        const float near = std::sqrt(p.y / float(720 - HORIZON)), row = whole(near * 16);
        const int block = int(whole((p.x - 640) / (14 + 9 * row) + chance(int(row), 4)));
        const float glint = chance(block, int(row), 7);
        return solid(mix(hex(0x4a78c0), hex(0x1a3478), near) * (glint > 0.93f ? 1.7f : 0.9f + 0.2f * glint));
    });
    return out;
}

}  // namespace

CLIP(e4_open_1) {  // The sun has six pieces. It gets up, looks around and lies down again.
    const auto face = [](V2 look, float open) {
        return [=](Sketch& s, const Place& at) {
            whole_sun(false, 32)(s, at.moved({0, -50}));
            s.line = 1.8f;
            eyes(look, open)(s, at.moved({0, -4}).scaled(1.7f));
        };
    };
    const auto town = [](Sketch& s, const Place& at) {
        for (int i = 0; i < 16; ++i) {
            const float far = float(i % 8), x = i < 8 ? 44 * far - 10 : 1246 - 44 * far, top = 330 + 22 * far - 90 * chance(i, 2);
            s.part(), box(s, at, {x, top}, {x + 42, 560}, i % 2 ? 0x56649c : 0x6474b0);
        }
        s.part();
        for (const float x : {-20.f, 880.f}) {
            box(s, at, {x, 530}, {x + 420, 740}, 0x7a8cc8);
            for (int i = 0; i < 7; ++i) box(s, at, {x + 62 * float(i), 508}, {x + 62 * float(i) + 34, 534}, 0x7a8cc8);
        }
    };
    const auto windows = [](int which) {
        return [=](Sketch& s, const Place& at) {
            s.line = 0, s.rim_width = 0, s.shade = 0;
            for (int i = 0; i < 16; ++i)
                for (int k = 0; k < 3; ++k) {
                    const float far = float(i % 8), x = i < 8 ? 44 * far - 10 : 1246 - 44 * far, top = 330 + 22 * far - 90 * chance(i, 2);
                    if (int(chance(i, k, 5) * 4) == which) s.part(), s.fill(at.moved({x + 21, top + 24 + 34 * float(k)})(square(7)), 0xffd870);
                }
        };
    };
    cut(sky(NIGHT_AIR), NIGHT);
    Thing& dawn = put(sky(DAWN), {640, HORIZON / 2}, 1280).show(0);
    const V2 under{640, HORIZON + 230}, up{640, HORIZON - 40};
    std::vector<Thing*> suns;
    for (const Prop& f : {face({0, 0.4f}, 0.6f), face({-1, 0}, 1), face({1, 0}, 1), face({0, 0}, 0.8f), face({0, 0.8f}, 0.1f)})
        suns.push_back(&put(f, under, 190).show(0));
    const auto look = [&](size_t which) {
        for (size_t i = 0; i < suns.size(); ++i) suns[i]->show(i == which);
    };
    put(sea(), {640, (720 + HORIZON) / 2}, 1280);
    put(town, {}, 150);
    wait(4);
    look(0);
}
