// Stickers: vinyl toys with a white edge, readable at 60 px on any chat. Pieces with faces, words and a heart made of
// blocks.
#include "painter.h"

namespace {

constexpr int W = 640, H = 480;  // drawn double
const Surface DARK{hex(0x24062a), 0.9f}, MOUTH{hex(0x3a0620), 0.3f}, TONGUE{hex(0xff5a6e), 0.3f}, WHITE{hex(0xffffff), 0.3f, 0, 0.5f};

// ---- Pieces: boxes, melted together a little ----

struct Piece {
    std::vector<std::pair<V2, V2>> boxes;  // middle and half size of each box
    Col top, foot;
    V2 face;  // where its face is
    float face_size;
};
float solid_of(const Piece& piece, V3 p) {
    float d = 9;
    for (const auto& [at, half] : piece.boxes) d = join(d, brick(p - V3{at.x, at.y, 0}, {half.x, half.y, 0.40f}, 0.17f), 0.10f);
    return d;
}

enum class Mood { laughing, cool, sad, winking, proud, sunny };

float star(V2 p, float r, int points = 5, float deep = 0.45f) {
    std::vector<V2> corners;
    for (int i = 0; i < points * 2; ++i) corners.push_back(turn({0, -(i % 2 ? r * deep : r)}, PI * float(i) / float(points)));
    return polygon(p, corners);
}

const Surface* drawn(Mood mood, V2 q) {  // the surface of the face at q; the eyes are half a unit apart
    const V2 eye{std::fabs(q.x) - 0.24f, q.y + 0.03f};
    const auto glint = [&] { return circle(eye - V2{q.x < 0 ? 0.03f : -0.03f, -0.035f}, 0.030f) < 0; };
    static Surface blush{hex(0xff8aa8), 0.5f, 0, 0.1f}, shades{hex(0x14101e), 0.95f}, lens, tear{hex(0x7ae8ff), 0.8f, 0, 0.4f},
        gold{hex(0xffffff), 0.6f, 0, 0.6f};
    switch (mood) {
        case Mood::laughing:
        case Mood::sunny:
            if (std::max(std::fabs(length(eye) - 0.085f) - 0.033f, eye.y) < 0) return &DARK;  // closed with laughter
            if (std::max(circle(q - V2{0, 0.035f}, 0.15f), 0.035f - q.y) < 0) return circle(q - V2{0, 0.19f}, 0.085f) < 0 ? &TONGUE : &MOUTH;
            break;
        case Mood::cool: {
            const V2 glass{std::fabs(q.x) - 0.215f, q.y + 0.05f};
            const float frame = std::min(box({glass.x, glass.y + 0.08f * glass.x}, {0.19f, 0.125f}, 0.05f), box(q + V2{0, 0.12f}, {0.5f, 0.028f}));
            if (frame < 0) {
                if (box({glass.x, glass.y + 0.08f * glass.x}, {0.155f, 0.09f}, 0.035f) > 0) return &shades;
                lens = {ramp({{0, hex(0x5a2ae0)}, {0.5f, hex(0xff2a8a)}, {1, hex(0xffc04a)}}, (glass.y + 0.09f) / 0.18f), 0.3f, 0, 0.9f};
                if (std::fabs(glass.x + glass.y * 0.6f + 0.05f) < 0.022f) return &WHITE;
                return &lens;
            }
            if (stroke(q, {-0.03f, 0.17f}, {0.16f, 0.12f}, 0.045f) < 0 || stroke(q, {-0.08f, 0.165f}, {-0.03f, 0.17f}, 0.045f) < 0) return &DARK;
            return nullptr;
        }
        case Mood::sad:
            if (circle({eye.x, eye.y}, 0.085f) < 0) return glint() ? &WHITE : &DARK;
            if (stroke({std::fabs(q.x), q.y}, {0.15f, -0.20f}, {0.33f, -0.14f}, 0.04f) < 0) return &DARK;
            if (std::max(std::fabs(length(q - V2{0, 0.24f}) - 0.09f) - 0.025f, q.y - 0.22f) < 0) return &DARK;
            if (join(circle(q - V2{0.29f, 0.17f}, 0.055f), stroke(q, {0.29f, 0.09f}, {0.29f, 0.15f}, 0.03f), 0.05f) < 0) return &tear;
            return nullptr;
        case Mood::winking:
            if (q.x < 0 && circle(eye, 0.09f) < 0) return glint() ? &WHITE : &DARK;
            if (q.x > 0 && std::min(stroke(q, {0.14f, -0.10f}, {0.31f, -0.03f}, 0.05f), stroke(q, {0.14f, 0.04f}, {0.31f, -0.03f}, 0.05f)) < 0)
                return &DARK;
            if (std::max(circle(q - V2{0, 0.07f}, 0.13f), 0.08f - q.y) < 0) return circle(q - V2{0.03f, 0.21f}, 0.07f) < 0 ? &TONGUE : &MOUTH;
            break;
        case Mood::proud:
            if (star(eye, 0.135f) < 0) return &gold;
            if (std::max(circle(q - V2{0, 0.08f}, 0.17f), 0.08f - q.y) < 0) return q.y < 0.125f ? &WHITE : &MOUTH;
            break;
    }
    return length(V2{std::fabs(q.x) - 0.40f, q.y - 0.07f}) < 0.066f ? &blush : nullptr;
}

Image shot(const Camera& camera, auto world, auto look) {
    Studio studio;
    studio.key = hex(0xfff4e6) * 1.7f;
    Image toy(W, H);
    shoot(toy, camera, studio, world, look, 3);
    return toy;
}

Image piece_with_face(const Piece& piece, Mood mood, float zoom = 5.9f) {
    return shot(
        {.eye = {1.5f, -1.3f, 7}, .target = {0, -0.03f, 0}, .zoom = zoom, .reach = 1.8f}, [&](V3 p) { return solid_of(piece, p); },
        [&](V3 p) -> Surface {
            if (p.z > 0.2f)
                if (const Surface* s = drawn(mood, (V2{p.x, p.y} - piece.face) * (1 / piece.face_size))) return *s;
            return {mix(piece.top, piece.foot, smooth(-0.75f, 0.95f, p.y)), 0.75f};
        });
}

// ---- Blocks placed by a plan, in which # is a block ----

Image plan(const std::vector<std::string>& rows, const std::vector<std::pair<uint32_t, uint32_t>>& inks, int letter) {
    const V2 half{float(rows[0].size()) / 2, float(rows.size()) / 2};
    const auto filled = [&](int x, int y) {
        return y >= 0 && y < int(rows.size()) && x >= 0 && x < int(rows[0].size()) && rows[size_t(y)][size_t(x)] != ' ';
    };
    const float size = std::max(half.x / 1.16f, half.y / 0.84f);  // cells to a unit
    const auto world = [&](V3 p) {                                // looks at the cells near p only
        p = p * size;
        const V2 q{p.x + half.x, p.y + half.y};
        const int x = int(whole(q.x)), y = int(whole(q.y));
        float d = 0.9f;
        for (int j = y - 1; j <= y + 1; ++j)
            for (int i = x - 1; i <= x + 1; ++i)
                if (filled(i, j)) d = std::min(d, brick({q.x - float(i) - 0.5f, q.y - float(j) - 0.5f, p.z}, {0.495f, 0.495f, 0.62f}, 0.13f));
        const float outside =
            length(V3{std::max(std::fabs(p.x) - half.x, 0.f), std::max(std::fabs(p.y) - half.y, 0.f), std::max(std::fabs(p.z) - 0.62f, 0.f)});
        return (outside > 1 ? outside : d) / size;
    };
    const auto look = [&](V3 p) -> Surface {
        const auto& ink = inks[size_t(std::clamp(int((p.x * size + half.x) / float(letter)), 0, int(inks.size()) - 1))];
        return {mix(hex(ink.first), hex(ink.second), smooth(-half.y, half.y, p.y * size)), 0.7f, 0, 0.06f};
    };
    return shot({.eye = {1.4f, -1.2f, 7}, .target = {0, 0, 0}, .zoom = 7.2f, .reach = 1.6f}, world, look);
}

Image sun() {  // a face in a ring of blocks
    const auto rays = [](V3 p) {
        const float step = PI / 5, turn_of = whole(angle({p.x, p.y}) / step + 0.5f) * step;
        const V2 q = turn({p.x, p.y}, -turn_of);
        return brick({q.x - 1.06f, q.y, p.z + 0.05f}, {0.17f, 0.17f, 0.17f}, 0.05f);
    };
    const auto disc = [](V3 p) { return length(V3{p.x, p.y, p.z * 1.5f}) * 0.8f - 0.82f * 0.8f; };
    return shot(
        {.eye = {0.9f, -0.8f, 7}, .target = {0, 0, 0}, .zoom = 5.4f, .reach = 1.4f}, [&](V3 p) { return std::min(rays(p), disc(p)); },
        [&](V3 p) -> Surface {
            if (rays(p) < disc(p)) return {hex(0xff9a1e), 0.6f, 0, 0.25f};
            if (p.z > 0)
                if (const Surface* s = drawn(Mood::sunny, V2{p.x, p.y + 0.05f} * (1 / 1.45f))) return *s;
            return {mix(hex(0xffe84a), hex(0xffa82a), smooth(-0.8f, 0.9f, p.y)), 0.6f, 0, 0.2f};
        });
}

Image sticker(const Image& toy) {  // gives the toy a white edge and a shadow
    Image sticker(W, H);
    const Outline edge(toy);
    sticker.paint(sticker.all(), [&](V2 p) { return solid(hex(0xffffff)) * cover(edge(p) - 15); });
    Image under = shadow(sticker, 6, {0, 0, 0, 0.55f});
    under.put(sticker, {0, -4});
    under.put(toy, {0, -4});
    return under.scaled(W / 2, H / 2);
}

Image draw(const std::string& name) {
    if (name == "happy_t")
        return piece_with_face({{{{0, -0.42f}, {1.26f, 0.42f}}, {{0, 0.40f}, {0.42f, 0.46f}}}, hex(0xff2f8e), hex(0x7a2fff), {0, -0.40f}, 1 / 0.62f},
                               Mood::laughing);
    if (name == "cool_i") return piece_with_face({{{{0, 0}, {1.52f, 0.46f}}}, hex(0x3ae8ff), hex(0x2a5aff), {0, 0}, 2.2f}, Mood::cool, 5.3f);
    if (name == "sad_z")
        return piece_with_face(
            {{{{-0.42f, -0.42f}, {0.84f, 0.42f}}, {{0.42f, 0.42f}, {0.84f, 0.42f}}}, hex(0x6a8aff), hex(0x5a2ad8), {-0.44f, -0.47f}, 1.35f},
            Mood::sad);
    if (name == "wink_l")
        return piece_with_face(
            {{{{0, 0.40f}, {1.26f, 0.42f}}, {{0.84f, -0.42f}, {0.42f, 0.46f}}}, hex(0xffb82a), hex(0xff5a2a), {-0.05f, 0.38f}, 1.55f}, Mood::winking);
    if (name == "gj_o") return piece_with_face({{{{0, 0}, {0.92f, 0.92f}}}, hex(0xffe03a), hex(0xff9a1e), {0, -0.02f}, 2.0f}, Mood::proud, 5.6f);
    if (name == "sun") return sun();
    if (name == "heart") return plan({" ## ## ", "#######", "#######", " ##### ", "  ###  ", "   #   "}, {{0xff5a8a, 0xff1a4a}}, 99);
    if (name == "gg") return plan({"#### ####", "#    #   ", "# ## # ##", "#  # #  #", "#### ####"}, {{0x4af0ff, 0x2a6aff}, {0xff6ab8, 0xe0208a}}, 5);
    if (name == "glhf")
        return plan({"### #   # # ###", "#   #   # # #  ", "# # #   ### ## ", "# # #   # # #  ", "### ### # # #  "},
                    {{0x4af0ff, 0x2a8aff}, {0xffe04a, 0xff9a2a}, {0xff6ab8, 0xe0208a}, {0x8aff6a, 0x1ac86a}}, 4);
    return plan({"##  # # ###", "# # # # #  ", "##   #  ## ", "# #  #  #  ", "##   #  ###"},
                {{0xffc84a, 0xff6a2a}, {0xff6ab8, 0xc02ad8}, {0x4af0ff, 0x2a6aff}}, 4);  // bye
}

}  // namespace

int main(int, char** argv) { save(sticker(draw(stem(argv[1]))), argv[2]); }
