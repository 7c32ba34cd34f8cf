#include "props.h"

#include "pieces.h"
#include "sun.h"

namespace {

const auto steel_grey = steel(0x8a97c0);

void bar(Sketch& s, const Place& at, V2 from, V2 to, float width, uint32_t colour) {
    s.fill(at(tube({{from, width}, {to, width}})), colour);
}

void barrow(Sketch& s, const Place& hand, bool full) {
    const Place at{{hand.o.x, 0}};   // its wheel stands on the ground
    const float grip = hand.o.y;
    s.part();
    if (full) {
        for (const V2 c : {V2{26, -54}, V2{44, -54}, V2{44, -72}, V2{62, -54}}) draw_block(s, at.moved(c), 9, SUNNY);
        s.part();
    }
    s.fill(at({{10, -48}, {80, -48}, {68, -22}, {24, -22}}), 0x4a86e0);
    s.patch(at({{10, -48}, {80, -48}, {78, -43}, {12, -43}}), 0xa8d0ff);
    s.part();
    bar(s, at, {-2, grip}, {30, -24}, 4.5f, 0xd89a58);
    bar(s, at, {30, -24}, {72, -11}, 4.5f, 0xd89a58);
    bar(s, at, {28, -24}, {24, -4}, 4, 0xd89a58);
    s.part();
    s.fill(at(disc({72, -11}, 11)), 0x3a3060);
    draw_block(s, at.moved({72, -11}), 4.5f, steel_grey);
}

}   // namespace

void LANTERN(Sketch& s, const Place& at) {
    s.part();
    bar(s, at, {0, 0}, {0, 12}, 2.5f, 0x8a97c0);
    s.part();
    box(s, at, {-9, 12}, {9, 17}, 0x4a5880);
    box(s, at, {-9, 37}, {9, 41}, 0x4a5880);
    s.part();
    draw_block(s, at.moved({0, 27}), 10, {0xfff6c8, 0xffffff, 0xffe890, 0xffc840, 0xffa828});
}

void WATCH(Sketch& s, const Place& at) {
    s.part();
    s.fill(at(square(10)), GOLD.face);
    s.patch(at(square(7)), 0xfffaf0);
    s.mark(at(tube({{{0, 0}, 1.8f}, {{0, -5}, 1.8f}})), INK);
    s.mark(at(tube({{{0, 0}, 1.8f}, {{3.5f, 2}, 1.8f}})), INK);
}

void BARROW(Sketch& s, const Place& at) { barrow(s, at, false); }
void FULL_BARROW(Sketch& s, const Place& at) { barrow(s, at, true); }

void DUSTER(Sketch& s, const Place& at) {
    s.part();
    bar(s, at, {-4, 6}, {16, -24}, 3.5f, 0xd89a58);
    s.part();
    for (const V2 c : {V2{18, -30}, V2{26, -40}, V2{14, -42}, V2{24, -52}}) s.fill(at(disc(c, 10)), 0xff8ac0);
}

void TABLE(Sketch& s, const Place& at) {
    s.part();
    for (const float x : {-92.f, 92.f}) box(s, at, {x - 5, -56}, {x + 5, 0}, 0x9a6238);
    s.part();
    box(s, at, {-112, -66}, {112, -54}, 0xd89a58);
    for (const float x : {-70.f, 62.f}) {   // an egg
        s.part();
        s.fill(at(disc({x, -80}, 7, 1.3f)), 0xfff4e0);
        s.part();
        s.fill(at({{x - 8, -78}, {x + 8, -78}, {x + 5, -66}, {x - 5, -66}}), 0x4a86e0);
    }
    s.part();
    box(s, at, {-34, -84}, {-14, -66}, 0xff5a64);   // a cup
    s.part();
    for (const float x : {26.f, 38.f}) draw_block(s, at.moved({x, -72}), 6, steel(0xe8b060));
}

void TRACKS(Sketch& s, const Place& at) {
    s.line = 0, s.shade = 0, s.rim_width = 0;
    for (int i = 0; i < 8; ++i)
        for (const float y : {0.f, 13.f}) {
            const float x = 21 * float(i) - 84;
            s.part();
            s.fill(at(Path{{x, y}, {x + 14, y}, {x + 10, y + 5}, {x - 4, y + 5}}), 0x3a4a90);
        }
}

void TRAY(Sketch& s, const Place& at) {
    s.part();
    box(s, at, {-22, -6}, {30, -2}, 0xd8e4ff);
    s.part();
    box(s, at, {-12, -22}, {4, -6}, 0xfffaf0);
    s.part();
    draw_block(s, at.moved({18, -12}), 6, steel(0xe8b060));
}

namespace {

void cells(Sketch& s, const Place& at, const std::vector<V2>& middles, float half, const Steel& colour) {
    s.part();
    for (const V2 c : middles) s.fill(at.moved(c)(square(half)), colour.face);
    for (const V2 c : middles) draw_cell(s, at.moved(c), half, colour);
}
V2 middle_of(const std::vector<V2>& points) {
    V2 sum;
    for (const V2 p : points) sum = sum + p;
    return sum * (1 / float(points.size()));
}
std::vector<V2> sun_cells(char name, float cell) {
    std::vector<V2> out;
    for (int y = 0; y < 6; ++y)
        for (int x = 0; x < 7; ++x)
            if (SUN_ROWS[y][x] == name) out.push_back(V2{float(x) - 3, float(y) - 2.5f} * cell);
    return out;
}
Steel tone(char name) { return steel(blend(0xff8a2a, 0xffd23a, chance(name, 3))); }

}   // namespace

Prop piece(int kind, float half, Steel colour) {
    std::vector<V2> middles;
    for (const V2 c : PIECES[kind]) middles.push_back(c * (2 * half));
    for (const V2 middle = middle_of(middles); V2& c : middles) c = c - middle;
    return [=](Sketch& s, const Place& at) { cells(s, at, middles, half, colour); };
}
Prop block(uint32_t colour, float half) {
    return [=](Sketch& s, const Place& at) { s.part(), draw_block(s, at.moved({0, -half}), half, steel(colour)); };
}

V2 sun_place(char name, float cell) { return middle_of(sun_cells(name, cell)); }
Prop sun_piece(char name, float cell) {
    return [=](Sketch& s, const Place& at) {
        cells(s, at.moved(sun_place(name, cell) * -1), sun_cells(name, cell), cell / 2, tone(name));
    };
}
Prop whole_sun(bool all_seven, float cell) {
    return [=](Sketch& s, const Place& at) {
        for (const char name : std::string_view(SUN))
            if (all_seven || name != 'I') cells(s, at, sun_cells(name, cell), cell / 2, tone(name));
    };
}
Prop eyes(V2 look, float open) {
    return [=](Sketch& s, const Place& at) {
        for (const float x : {-14.f, 14.f}) {
            s.part();
            s.fill(at(disc({x, 0}, 10, std::max(1.3f * open, 0.12f))), 0xfffdf6);
            if (open > 0.3f) s.mark(at(disc(V2{x, 0} + look * 5, 4.5f, 1.2f * open)), INK);
        }
    };
}

Image palisar_sky(uint32_t high, uint32_t middle, uint32_t low, float stars) {
    Image out(1280, 720);
    out.paint(out.all(), [=](V2 p) {
        const float step = whole(p.y / 36) * 36 / 720;   // the sky is built of rows, too
        Col c = ramp({{0, hex(high)}, {0.45f, hex(middle)}, {0.8f, hex(low)}}, step);
        const int x = int(p.x / 40), y = int(p.y / 40);
        if (stars > 0 && chance(x, y) > 0.86f) {
            const V2 at{
                (float(x) + 0.2f + 0.6f * chance(x, y, 1)) * 40, (float(y) + 0.2f + 0.6f * chance(x, y, 2)) * 40};
            c = c + hex(0xffffff) * (stars * cover(box(p - at, {1.5f, 1.5f})));
        }
        return solid(c);
    });
    return out;
}

void PALISAR(Sketch& s, const Place& at) {
    // Thinner lines than those of people, so that the town stays in the background
    s.rim = 0x8ab0ff, s.rim_width = 1, s.line = 1.2f, s.shade = 2;
    for (int i = 0; i < 25; ++i) {
        const float x = 52 * float(i), top = 470 - 110 * chance(i, 5);
        s.part();
        box(s, at, {x, top}, {x + 47, 600}, i % 2 ? 0x3a4a90 : 0x46589e);
        for (int k = 0; k < 6; ++k)
            if (chance(i, k, 3) > 0.45f)
                s.mark(at.moved({x + 14 + 19 * float(k % 2), top + 20 + 26 * float(k / 2)})(square(5)), 0xffd070);
    }
    for (int i = 6; i >= 0; --i)   // steps, whose blocks catch the last light
        for (int k = 0; k < 2 * (11 + i) - 1; ++k) {
            const float x = 640 + 26 * (float(k) - float(2 * (11 + i) - 2) / 2), y = 469 + 22 * float(i);
            s.part(), s.cast = 0;
            draw_block(s, at.moved({x, y}).scaled(13, 11), 1, steel(blend(0x4a78b8, 0x78a8e0, chance(i, k))));
        }
    s.part();
    box(s, at, {-20, 612}, {1300, 760}, 0x6a9ad8);
    s.patch(at({{-20, 612}, {1300, 612}, {1300, 622}, {-20, 622}}), 0xb0d8ff);
    for (int i = 0; i < 40; ++i) {   // snow that was walked on
        const V2 p{1280 * chance(i, 1), 632 + 88 * chance(i, 2)};
        s.patch(at({p, p + V2{50, 0}, p + V2{44, 5}, p + V2{-6, 5}}), i % 2 ? 0x86b2ec : 0x5a8acc);
    }
}
