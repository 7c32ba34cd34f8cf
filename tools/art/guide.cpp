// Pictures for the guide, drawn without words, and a letter for each service where players can share the game.
#include "glyphs.h"
#include "pieces.h"
#include "stars.h"

#include <cstring>

namespace {

const Col CYAN = hex(0x2ee6ff), MAGENTA = hex(0xff2a8d), GOLD = hex(0xffb23a), GREEN = hex(0x4ae08a), VIOLET = hex(0x9a5aff), PALE = hex(0xb8b0e0);

// ---- The guide: the screen as shapes ----

struct Board {
    Image picture{1200, 480};

    Board() {
        picture.paint(picture.all(), [](V2 p) {
            return solid(mix(hex(0x2a1458), hex(0x0b0618), smooth(0, 1, length(V2{(p.x - 600) / 760, (p.y - 240) / 340}))));
        });
    }
    void panel(V2 corner, V2 size, Col edge) {
        picture.paint({corner.x - 40, corner.y - 40, corner.x + size.x + 40, corner.y + size.y + 40}, [&](V2 p) {
            const float d = box(p - corner - size * 0.5f, size * 0.5f, 5);
            const Col body = mix(hex(0x07040f), edge, cover(std::fabs(d + 1.5f) - 1.5f));
            return light(edge, 0.28f * halo(d, 8) * (1 - cover(d))) + solid(body) * cover(d);
        });
    }
    void block(V2 corner, float side, Col ink, int sign = 0) {
        picture.paint({corner.x, corner.y, corner.x + side, corner.y + side}, [&](V2 p) {
            const V2 q = p - corner - V2{side / 2, side / 2};
            const float d = box(q, {side / 2 - 0.5f, side / 2 - 0.5f}, side * 0.1f), flank = q.x + q.y < 0 ? 1.4f : 0.4f;
            const Col body = ink * mix(flank, 0.8f, smooth(side * 0.11f, side * 0.16f, -d));
            return solid(sign ? mix(body, hex(0xffffff), cover(glyph(sign, q * (3.4f / side)) * side / 3.4f)) : body) * cover(d);
        });
    }
    void piece(int kind, V2 middle, float side, Col ink) {
        V2 low{9, 9}, high;
        for (const V2 c : PIECES[kind])
            low = {std::min(low.x, c.x), std::min(low.y, c.y)}, high = {std::max(high.x, c.x + 1), std::max(high.y, c.y + 1)};
        for (const V2 c : PIECES[kind]) block(middle + (c - (low + high) * 0.5f) * side, side, ink);
    }
    // `foot`: the lower left corner; each letter is a block in one colour.
    void stack(V2 foot, float side, std::initializer_list<const char*> rows) {
        float y = foot.y - side * float(rows.size());
        for (const char* row : rows) {
            for (int x = 0; row[x]; ++x)
                if (const char* ink = std::strchr("cmgov", row[x])) {
                    const Col inks[] = {CYAN, MAGENTA, GREEN, GOLD, VIOLET};
                    block({foot.x + side * float(x), y}, side, inks[ink - "cmgov"] * 0.8f);
                }
            y += side;
        }
    }
    void line(V2 from, float wide, Col ink, float thick = 7) {  // a line that stands for words
        picture.paint(picture.all(), [&](V2 p) { return solid(ink) * cover(stroke(p, from, from + V2{wide, 0}, thick)); });
    }
    void point(V2 from, V2 to, Col ink) {
        const float unit = 30;
        picture.paint(picture.all(), [&](V2 p) {
            const float d = arrow(p * (1 / unit), from * (1 / unit), to * (1 / unit), 0.32f) * unit;
            return light(ink, 0.25f * halo(d, 8) * (1 - cover(d))) + solid(ink) * cover(d);
        });
    }
};

void own_screen(Board& b) {  // the field, the column beside it, the others
    b.panel({196, 16}, {248, 448}, CYAN);
    b.stack({200, 460}, 20, {"     v      ", "g   vvv   oo", "gg mmcc  ooo", "cgmmmcc gggo", "ccvvoo mmggc", "cvvoo mmmcc ", "ggoo cccc vv"});
    b.piece(2, {310, 90}, 20, MAGENTA);
    b.panel({464, 16}, {172, 96}, MAGENTA), b.piece(4, {550, 64}, 22, GOLD);
    b.panel({464, 124}, {172, 96}, GOLD), b.piece(1, {550, 172}, 20, CYAN);
    b.panel({464, 232}, {172, 46}, GREEN);
    for (int i = 0; i < 5; ++i) b.block({472 + 32 * float(i), 241}, 28, (i % 2 ? VIOLET : MAGENTA) * 0.7f, std::array{6, 14, 10, 20, 8}[size_t(i)]);
    b.panel({464, 290}, {172, 80}, PALE);
    for (int i = 0; i < 3; ++i)
        b.line({482, 310 + 20 * float(i)}, 58, PALE * 0.45f), b.line({584 + 8 * float(i), 310 + 20 * float(i)}, 34 - 8 * float(i), PALE);
    b.panel({464, 382}, {172, 82}, VIOLET);
    for (int i = 0; i < 3; ++i)
        b.line({482, 403 + 20 * float(i)}, 40, i % 2 ? GREEN : CYAN), b.line({542, 403 + 20 * float(i)}, 76 - 18 * float(i % 2), PALE * 0.45f);
    const Col edges[] = {MAGENTA, GREEN, GOLD, VIOLET, CYAN, PALE};
    for (int i = 0; i < 5; ++i) {
        const V2 at{664 + 118 * float(i % 3), 16 + 232 * float(i / 3)};
        b.panel(at, {104, 216}, edges[i]);
        if (i % 2)
            b.stack(at + V2{4, 212}, 8, {"   m        ", "  mmm  gg  c", "oo vvvv gg c", "oovv mmm ccc", "ggg ccc oooo"});
        else
            b.stack(at + V2{4, 212}, 8,
                    {"v          g", "vv   cc   gg", "vmm  cc oogg", "mmgggg  oo v", "ccc mmmm vvv", "oo ggggg ccc", "mmmvv cccc o"});
        b.piece(i % 5 + 1, at + V2{52, 50}, 8, edges[(i + 2) % 6]);
    }
}

void hold_and_next(Board& b) {  // the long piece waits until its gap is there
    b.panel({440, 16}, {320, 448}, CYAN);
    b.stack({444, 460}, 26, {"cc  mm   gg ", "ccmmmmvvvgg ", "ggoocccvmmm ", "gvvoommggcc ", "vvccoommgcc "});
    b.piece(3, {600, 100}, 26, GREEN);
    for (int i = 0; i < 4; ++i)
        b.picture.paint(b.picture.all(), [&](V2 p) {
            const float d = std::fabs(box(p - V2{444 + 26 * 11.5f, 460 - 26 * (float(i) + 0.5f)}, {11, 11}, 2)) - 1;
            return solid(GOLD) * (0.9f * cover(d)) + light(GOLD, 0.2f * halo(d, 5));
        });
    b.panel({190, 60}, {150, 170}, GOLD), b.piece(1, {265, 145}, 32, GOLD);
    b.point({362, 125}, {420, 125}, GOLD), b.point({420, 165}, {362, 165}, GREEN);
    b.panel({860, 60}, {150, 330}, MAGENTA);
    b.piece(2, {935, 115}, 30, MAGENTA), b.piece(0, {935, 215}, 24, VIOLET), b.piece(5, {935, 315}, 24, CYAN);
    b.point({840, 115}, {782, 115}, MAGENTA);
}

void connecting(Board& b) {  // a server from the list, the people there, the game
    b.panel({60, 50}, {400, 380}, CYAN);
    for (int i = 0; i < 6; ++i) {
        const float y = 88 + 61 * float(i);
        if (i == 1) b.panel({74, y - 25}, {372, 50}, MAGENTA);
        b.line({100, y}, 1, i == 4 ? GOLD : GREEN, 15), b.line({130, y}, 90 + 60 * chance(i, 2, 7), i == 1 ? hex(0xffffff) : PALE * 0.6f, 9);
        for (int k = 0; k < 6; ++k) b.block({312 + 20 * float(k), y - 8}, 16, k < int(1 + 6 * chance(i, 3, 9)) ? CYAN * 0.8f : hex(0x2a2050));
    }
    b.point({484, 150}, {546, 150}, MAGENTA);
    b.panel({570, 90}, {270, 300}, GREEN);
    const Col people[] = {MAGENTA, CYAN, GOLD, GREEN, CYAN};
    for (int i = 0; i < 5; ++i) {
        const float y = 122 + 58 * float(i);
        b.block({590, y - 14}, 30, people[i] * 0.85f), b.line({640, y - 6}, 60, people[i]),
            b.line({640, y + 9}, 90 + 70 * chance(i, 5, 3), PALE * 0.5f);
    }
    b.point({862, 240}, {924, 240}, GREEN);
    b.panel({948, 66}, {188, 346}, GOLD);
    b.stack({952, 408}, 15, {"     v      ", "g   vvv   oo", "gg mmcc  ooo", "cgmmmcc gggo", "ccvvoo mmggc", "cvvoo mmmcc "});
    b.piece(4, {1042, 130}, 15, CYAN);
}

// ---- Services ----

float letter(char which, V2 p) {
    const float w = 0.14f;
    if (which == 'f')
        return std::min({pen(p, {{-0.08f, 0.8f}, {-0.08f, -0.4f}}), arc(p, {0.26f, -0.4f}, 0.34f, -PI, -PI / 2 + 0.2f),
                         pen(p, {{-0.42f, -0.1f}, {0.32f, -0.1f}})}) -
               w;
    if (which == 'x') return std::min(pen(p, {{-0.58f, -0.7f}, {0.58f, 0.7f}}), pen(p, {{0.58f, -0.7f}, {-0.58f, 0.7f}})) - w;
    if (which == 'r') return std::min(pen(p, {{-0.3f, -0.55f}, {-0.3f, 0.7f}}), arc(p, {0.17f, -0.08f}, 0.47f, -PI, -0.9f)) - w;
    return std::min(pen(p, {{0.05f, -0.7f}, {-0.5f, -0.7f}, {-0.5f, 0.7f}, {0.05f, 0.7f}}), arc(p, {0.0f, 0}, 0.7f, -PI / 2, PI / 2)) - w;
}

Image sign(char which) {  // in white, coloured by the interface
    const int size = 128;
    Image out(size, size);
    out.paint(out.all(), [&](V2 p) { return solid(hex(0xffffff)) * cover(letter(which, (p - V2{size / 2, size / 2}) * (2.f / size)) * size / 2); });
    return out;
}

}  // namespace

int main(int, char** argv) {
    const std::string name = stem(argv[1]);
    if (!name.starts_with("tut_")) {
        save(sign(name[0]), argv[2]);
        return 0;
    }
    Board board;
    (name == "tut_screen" ? own_screen : name == "tut_holdnext" ? hold_and_next : connecting)(board);
    develop(board.picture, {.vignette = 0.1f, .ink = true});
    save(board.picture, argv[2]);
}
