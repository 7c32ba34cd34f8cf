// The campaign's name, whose missing letter I is the last piece of the sun, and the numbers that count down to a
// mission.
#include "bursts.h"

namespace {

const Path P{{0, 0}, {1.75f, 0}, {2.2f, 0.45f}, {2.2f, 1.5f}, {1.75f, 1.95f}, {0.85f, 1.95f}, {0.85f, 3}, {0, 3}};
const Path A{{0.75f, 0}, {1.75f, 0}, {2.5f, 3}, {1.62f, 3}, {1.5f, 2.45f}, {1, 2.45f}, {0.88f, 3}, {0, 3}};
const Path L{{0, 0}, {0.85f, 0}, {0.85f, 2.2f}, {1.9f, 2.2f}, {1.9f, 3}, {0, 3}};
const Path S{{0.4f, 0},  {2, 0},     {2, 0.75f},     {0.85f, 0.75f}, {0.85f, 1.13f}, {1.65f, 1.13f}, {2.05f, 1.5f}, {2.05f, 2.6f},
             {1.65f, 3}, {0.05f, 3}, {0.05f, 2.25f}, {1.2f, 2.25f},  {1.2f, 1.88f},  {0.4f, 1.88f},  {0, 1.5f},     {0, 0.4f}};
const Path R{{0, 0},     {1.75f, 0},     {2.2f, 0.45f},  {2.2f, 1.4f}, {1.85f, 1.82f}, {2.35f, 3},
             {1.42f, 3}, {1.03f, 1.95f}, {0.85f, 1.95f}, {0.85f, 3},   {0, 3}};
const Path BOWL{{0.85f, 0.72f}, {1.38f, 0.72f}, {1.38f, 1.24f}, {0.85f, 1.24f}}, GAP{{1.25f, 0.8f}, {1.42f, 1.75f}, {1.08f, 1.75f}};
struct Letter {
    const Path &shape, *hole;
    float x;  // distance from the middle of the I
};
const Letter WORD[]{{P, &BOWL, -8.0f}, {A, &GAP, -5.62f}, {L, nullptr, -2.87f}, {S, nullptr, 0.9f}, {A, &GAP, 3.12f}, {R, &BOWL, 5.85f}};

// Six pieces of the sun; the letter I fills the gap.
constexpr const char* SUN[]{".TTTSS.", "OOTSSZJ", "OOL.ZZJ", "LLL.ZJJ"};
constexpr struct {
    char piece;
    uint32_t colour;
} TONES[]{{'T', 0xffc02e}, {'S', 0xff8a2a}, {'O', 0xf8702e}, {'L', 0xffa62c}, {'Z', 0xffb42e}, {'J', 0xff7c2c}};

constexpr Steel LAST{0xfffbd8, 0xffffff, 0xffffff, 0xffe47a, 0xffc83a};

void piece(Sketch& s, const Place& at, const std::vector<V2>& cells, const Steel& c, float line = 0.09f) {
    flat(s, line), s.rim = c.face;
    for (const V2 p : cells) s.fill(at.moved(p)(square(0.5f)), c.face);
    for (const V2 p : cells) draw_cell(s, at.moved(p), 0.5f, c);
}

Path raised(Path path, float x) {  // letters grow toward the ends of the word, which leaves room for the sun in the middle
    for (V2& p : path) {
        const float out = std::max(std::fabs(p.x + x) - 2.6f, 0.f);
        p = {p.x + x, 3 - (3 - p.y) * (1 + 0.065f * out)};
    }
    return path;
}

Path rays(int tips, float reach, float waist, float arc = 2 * PI) {  // a sun's rays; half an arc makes a half-risen sun
    Path out;
    for (int i = 0; i <= 2 * tips; ++i) out.push_back(turn({i % 2 ? reach : waist, 0}, PI + arc * float(i) / float(2 * tips)));
    if (arc < 4) out.insert(out.end(), {{waist, 1}, {-waist, 1}});
    return out;
}

Image logo() {
    constexpr float CELL = 80;
    Sketch s(1400, 704, Place{{686, 422}}.scaled(CELL), 3);
    s.lamp = {0, 0};
    const Place sun{{0, -2.5f}};  // middle of the sun's first row
    flat(s, 0.09f);
    glow(s, rays(7, 5.1f, 4.1f, PI), 0xe0284a, true), glow(s, rays(7, 4.55f, 3.9f, PI), 0xffd84a, false);
    for (const auto& [name, colour] : TONES) {
        std::vector<V2> cells;
        for (int y = 0; y < 4; ++y)
            for (int x = 0; x < 7; ++x)
                if (SUN[y][x] == name) cells.push_back({float(x - 3), float(y)});
        piece(s, sun, cells, steel(colour));
    }
    constexpr uint32_t DEEP = 0x2a3aa8;
    flat(s, 0.1f);
    glow(s, {{-2.6f, 1.1f}, {2.6f, 1.1f}, {2.6f, 3.33f}, {-2.6f, 3.33f}}, DEEP, true);
    for (const Letter& l : WORD)  // the letters' depth
        for (int i = 0; i <= 24; ++i) glow(s, Place{V2{0.014f, 0.014f} * float(i)}(raised(l.shape, l.x)), DEEP, true);
    for (const Letter& l : WORD) {
        flat(s, 0.07f);
        glow(s, raised(l.shape, l.x), 0xf6faff, true);
        glow(s, {{-9, 1.75f}, {9, 1.25f}, {9, 4}, {-9, 4}}, 0x8ac8ff, false);
        if (l.hole) s.mark(raised(*l.hole, l.x), INK);
    }
    piece(s, sun, {{0, 2}, {0, 3}, {0, 4}, {0, 5}}, LAST, 0.15f);
    return s.finish();
}

struct Count {
    const char* name;
    std::array<const char*, 5> rows;
    std::array<uint32_t, 3> burst;  // from night to morning
};
constexpr Count COUNTS[]{{"count_3", {"###", "..#", ".##", "..#", "###"}, {0x1c2a8a, 0x2f56e8, 0x4a8aff}},
                         {"count_2", {"###", "..#", "###", "#..", "###"}, {0x43167c, 0x7a34d8, 0xa868ff}},
                         {"count_1", {"##.", ".#.", ".#.", ".#.", "###"}, {0x8a1438, 0xe0284a, 0xff6a4a}},
                         {"count_go", {"####.####", "#....#..#", "#.##.#..#", "#..#.#..#", "####.####"}, {0xe0284a, 0xff8a2a, 0xffc83a}}};

Image count(const Count& c) {
    const int columns = int(std::string(c.rows[0]).size());
    const bool go = columns > 3;
    const float cell = go ? 62 : 74;
    const int w = go ? 860 : 560, h = go ? 460 : 560;
    Sketch s(w, h, Place{{float(w) / 2, float(h) / 2}}.scaled(cell), 3);
    s.lamp = {0, 0};
    flat(s, 0.1f);
    for (int i = 0; i < 3; ++i)
        glow(s, Place{}.scaled(go ? 1.85f : 1, 1).turned(PI / 2)(rays(go ? 20 : 14, 3.6f - 0.55f * float(i), 2.95f - 0.5f * float(i))),
             c.burst[size_t(i)], i == 0);
    std::vector<V2> cells;
    for (int y = 0; y < 5; ++y)
        for (int x = 0; x < columns; ++x)
            if (c.rows[size_t(y)][x] == '#') cells.push_back({float(x) - float(columns - 1) / 2, float(y - 2)});
    flat(s, 0.12f);
    for (const V2 p : cells)
        for (int i = 0; i <= 12; ++i) glow(s, Place{p + V2{0.025f, 0.025f} * float(i)}(square(0.5f)), 0x2a1a5c, true);
    piece(s, Place{}, cells, LAST, 0.12f);
    return s.finish();
}

}  // namespace

int main(int, char** argv) {
    const std::string name = stem(argv[1]);
    for (const Count& c : COUNTS)
        if (name == c.name) return save(count(c), argv[2], Colours::flat), 0;
    save(logo(), argv[2], Colours::flat);
}
