// Pictures of the raid: the Overseer on its tower behind the boss's field, once watching, once broken, once victorious;
// and the raid's two results in letters of blocks.
#include "columns.h"

#include <cstring>

namespace {

enum class State { watching, broken, triumphant };
State state;
constexpr float LENS_CELL = 0.29f;  // side of a block in the lens, as a share of the lens' size

float top(int x, int z) {  // rings of blocks that grow toward the middle, a town at the foot
    const float out = std::fabs(float(x) + 0.5f), deep = std::fabs(float(z) - 18.5f), r = std::max(out, deep);
    const float broken = state == State::broken ? 1 : 0;
    if (r < 4) {
        const float high = r < 2 ? 10.5f : r < 3 ? 9.0f + 0.5f * float((x + z) & 1) : 7.0f;
        return broken > 0 ? high * (0.42f + 0.34f * chance(x, z, 9)) : high;
    }
    if (r < 6) return 4.2f - 0.5f * chance(x, z, 4) - broken * 2 * chance(x, z, 5);
    if (r < 8) return 1.7f + 0.6f * chance(x >> 1, z >> 1, 6);
    if (out < 2 && z < 12) return 0;
    return 0.25f + smooth(7, 26, r) * 2.6f * chance(x >> 1, z >> 1, 7) * chance(x, z, 8) * 1.6f;
}

struct Mood {
    Col high, low, eye, stone;
};

Image tower(int w, int h) {
    const Mood mood = state == State::broken       ? Mood{hex(0x14204a) * 0.6f, hex(0x5ad8c8) * 0.36f, hex(0x3a4a6a), hex(0x4a5a7a)}
                      : state == State::triumphant ? Mood{hex(0x1c0410) * 0.6f, hex(0xe0281c) * 0.42f, hex(0xff3a1a), hex(0x5a2a34)}
                                                   : Mood{hex(0x0c0614) * 0.7f, hex(0x8a1a4a) * 0.30f, hex(0xff2a4a), hex(0x4a2a44)};
    const float focus = h > w ? 1090 : 0.98f * float(h), horizon = h > w ? 0.87f * float(h) : 0.90f * float(h), middle = float(w) / 2;
    const Columns stones(top, 0.49f);
    const V3 eye{0, -1.8f, 0.2f};
    const V2 watcher{middle, horizon - focus * 10.1f / 18.3f * (state == State::broken ? 0.62f : 1)};
    const float size = focus * 0.118f;
    Image picture(w, h);
    const auto sky = [&](V2 p) {
        const float up = clamp01((horizon - p.y) / horizon), near = length((p - watcher) * (1 / size));
        const V2 q = (p - watcher) * (1 / (size * 3));
        const float whirl = cloud(turn(q, 1.6f * fall(length(q) * 0.8f)) * 1.1f, 5, 3);  // clouds turn around the eye
        const Col c = mix(mood.low, mood.high, smooth(0, 0.95f, up));
        return c * (0.75f + 0.75f * whirl) + mood.eye * ((state == State::broken ? 0.02f : 0.16f) * fall(near / 2.6f) * (1 + 1.5f * whirl));
    };
    paint_sharp(picture, [&](V2 p, uint32_t& id) {
        const Met met = stones.cast(eye, unit({(p.x - middle) / focus, (p.y - horizon) / focus, 1}));
        const V3 n = met.normal;
        id = met.side();
        const Col behind = sky(p);
        if (met.nothing()) return solid(behind);
        const V2 face = met.face();
        const float lamp = met.lamp(0.5f, 0.32f, 0.10f, 0.20f), high = -met.at.y;
        const float seam = grid_line(face), rough = cloud(face * 2, 3, 8);
        Col c = mood.stone * (lamp * (0.7f + met.tone(0.4f) + 0.4f * rough)) * mix(0.4f, 1, smooth(0, 0.05f, seam));
        c = c + mix(mood.eye, hex(0xffffff), 0.3f) * (0.42f * lamp * cover(met.rim - 0.014f, 0.03f));
        if (n.y == 0 && met.id && state != State::broken) {  // slits that glow, and veins that run up to the eye
            const float slit = std::max(std::fabs(fract(face.x) - 0.5f) - 0.06f, std::fabs(fract(face.y) - 0.5f) - 0.3f);
            if (chance(int(whole(face.x)), int(whole(face.y)), met.id) > 0.72f)
                c = c + mood.eye * (0.95f * cover(slit, 0.03f) + 0.12f * halo(slit, 0.12f));
            c = c + mood.eye * (0.09f * smooth(4, 11, high));
        }
        return solid(mix(c, behind, met.haze(52, 1.7f)));
    });
    picture.paint(around(watcher, size * 5), [&](V2 p) {  // the Overseer's lens: a disc of blocks, the inner ones glowing
        const V2 g = (p - watcher) * (1 / (size * LENS_CELL)), cell{whole(g.x + 0.5f), whole(g.y + 0.5f)}, in = g - cell;
        const float r = length(cell), px = size * LENS_CELL;
        const bool dead = state == State::broken, rim = r > 3.3f;
        const float glow = dead ? 0 : 0.34f * halo(length(g) - 4.4f, 0.9f) + 0.10f * halo(length(g) - 4.4f, 4);
        if (r > 4.3f || (dead && cell.x - cell.y + 2 * chance(int(cell.x), int(cell.y), 12) > 2)) return light(mood.eye, glow);
        const float lit = mix(flank(in, 1.35f, 1.1f, 0.6f, 0.45f), 0.9f, cover(box(in, {0.34f, 0.34f}) * px, 1.5f)), heat = smooth(3.4f, 0, r);
        const Col stone = mood.stone * (rim ? 0.85f : 0.35f), fire = mix(mood.eye * 0.55f, hex(0xffe0a0) * 1.5f, heat * heat);
        const Col body = (rim || dead ? stone : fire * (0.8f + 0.35f * chance(int(cell.x), int(cell.y), 14))) * lit;
        return solid(mix(hex(0x05020a), body, cover(box(in, {0.47f, 0.47f}, 0.06f) * px, 1.5f)));
    });
    if (state == State::broken) {  // the broken lens: its blocks fall, and the day returns
        for (int i = 0; i < 46; ++i) {
            const float a = 2 * PI * chance(i, 1, 20), r = size * (1.2f + 3.6f * chance(i, 2, 20)), side = size * (0.08f + 0.17f * chance(i, 3, 20)),
                        lean = 3 * chance(i, 4, 20);
            const V2 at = watcher + V2{cosine(a) * r * 1.2f, sine(a) * r * 0.8f};
            picture.paint(around(at, side * 1.5f), [&](V2 p) {
                const V2 q = turn(p - at, lean);
                return solid(mood.stone * (q.y < -std::fabs(q.x)                    ? 1.1f
                                           : q.x < -std::fabs(q.y)                  ? 0.75f
                                           : box(q, {side * 0.3f, side * 0.3f}) < 0 ? 0.5f
                                                                                    : 0.2f)) *
                       cover(box(q, {side / 2, side / 2}, 2));
            });
        }
        picture.paint(picture.all(), [&](V2 p) {
            const V2 q = p - V2{middle, horizon};
            const float ray = smooth(0, 0.7f, noise({angle(q) * 7, 2}, 6)) * fall(length(q) / (0.7f * float(h))) * smooth(40, 330, length(q));
            return light(hex(0x8affd8), 0.22f * ray);
        });
    }
    if (state == State::triumphant)
        picture.paint(picture.all(), [&](V2 p) {  // the victorious Overseer's beams sweep over the town
            Col c{0, 0, 0, 0};
            for (const float lean : {0.62f, -0.55f, 0.12f}) {
                const V2 q = turn(p - watcher, lean);
                if (q.y > 0) c = c + light(mood.eye, 0.34f * smooth(1, 0.3f, std::fabs(q.x) / (8 + 0.16f * q.y)) * fall(q.y / (0.55f * float(h))));
            }
            return c;
        });
    picture.bloom(0.5f, 70, 0.5f);
    develop(picture, {.exposure = 1.1f, .vignette = 0.5f});
    return picture;
}

Image verdict(bool won) {  // the words RAID CLEARED or RAID FAILED in blocks of light
    static const std::array<const char*, 5> R{"##.", "#.#", "##.", "#.#", "#.#"}, A{"###", "#.#", "###", "#.#", "#.#"}, I{"#", "#", "#", "#", "#"},
        D{"##.", "#.#", "#.#", "#.#", "##."}, C{"###", "#..", "#..", "#..", "###"}, L{"#..", "#..", "#..", "#..", "###"},
        E{"###", "#..", "##.", "#..", "###"}, F{"###", "#..", "##.", "#..", "#.."};
    using Word = std::vector<const std::array<const char*, 5>*>;
    const Word words[] = {{&R, &A, &I, &D}, won ? Word{&C, &L, &E, &A, &R, &E, &D} : Word{&F, &A, &I, &L, &E, &D}};
    const int w = 1080, h = 520;
    Image picture(w, h), depth(w, h);
    const Col top = won ? hex(0xe0fff0) : hex(0xffe0b0), foot = won ? hex(0x10d890) : hex(0xff2440);
    for (int line = 0; line < 2; ++line) {
        const float side = line ? 35.f : 29.f;
        float wide = -1;
        for (const auto* letter : words[line]) wide += float(std::strlen((*letter)[0])) + 1;
        float x = (float(w) - wide * side) / 2;
        const float y = line ? 268.f : 58.f;
        for (const auto* letter : words[line]) {
            const int columns = int(std::strlen((*letter)[0]));
            for (int j = 0; j < 5; ++j)
                for (int i = 0; i < columns; ++i) {
                    if ((*letter)[size_t(j)][i] != '#') continue;
                    // The lowest row of FAILED crumbles.
                    const float slip = !won && j == 4 ? chance(int(x) + i, line, 3) : 0;
                    const V2 at{x + (float(i) + 0.5f) * side, y + (float(j) + 0.5f + 0.9f * slip) * side};
                    const float lean = slip * (i % 2 ? 0.8f : -0.8f);
                    const Col ink = mix(top, foot, float(j) / 4);
                    for (float deep = 2; deep <= 12; deep += 2)
                        depth.paint(around(at, side + 16), [&](V2 p) {
                            return solid(foot * 0.22f) * cover(box(turn(p - at - V2{0.5f, 1} * deep, lean), {side / 2 + 3, side / 2 + 3}, 6));
                        });
                    picture.paint(around(at, side * 1.6f), [&](V2 p) {
                        const V2 q = turn(p - at, lean);
                        const float d = box(q, {side / 2 - 1, side / 2 - 1}, 4);
                        return light(ink, 0.10f * halo(d, 7) * (1 - cover(d))) +
                               solid(ink * mix(flank(q, 1.5f, 1.2f, 0.5f, 0.38f), 0.85f, smooth(side * 0.15f, side * 0.19f, -d))) * cover(d);
                    });
                }
            x += float(columns + 1) * side;
        }
    }
    depth.put(picture, {0, 0});
    picture = std::move(depth);
    Image out = shadow(picture, 7, {0, 0, 0.004f, 1});
    out.paint(out.all(), [&](V2 p) {
        const Col c = out.at(int(p.x), int(p.y));
        return Col{0, 0, 0.002f, 1} * clamp01(c.a * 1.4f);
    });
    out.put(picture, {0, 0});
    return out;
}

}  // namespace

int main(int, char** argv) {
    const std::string name = stem(argv[1]);
    if (name.starts_with("raid_")) {
        save(verdict(name == "raid_won"), argv[2]);
        return 0;
    }
    state = name == "overseer_won" ? State::broken : name == "overseer_failed" ? State::triumphant : State::watching;
    save(state == State::watching ? tower(720, 1320) : tower(1280, 860), argv[2]);
}
