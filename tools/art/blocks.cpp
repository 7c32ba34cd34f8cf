// The game's icon, the tile of every plain block, and sheets of blocks for themes that have their own. A sheet is a row
// of 21 tiles: five colours, then the special blocks 6 to 21.
#include "glyphs.h"

namespace {

// The game multiplies this tile with a block's colour, which can only darken it. So its face is nearly white, and only
// the four cut edges show the block's form.
Image block_tile() {
    const int size = 128;
    const float mid = size / 2, cut = 19;
    Image tile(size, size, hex(0x1c1c20));
    tile.paint(tile.all(), [&](V2 p) {
        const V2 q = p - V2{mid, mid};
        const float in = -box(q, {62, 62}, 11);
        const float across = std::fabs(q.x) - std::fabs(q.y), side = smooth(-1.5f, 1.5f, across);  // mitred corners
        const float flank = mix(q.y < 0 ? 1.0f : 0.56f, q.x < 0 ? 0.93f : 0.66f, side);
        const float face = 0.90f - 0.055f * (q.x * 0.6f + q.y) / mid + 0.035f * smooth(2.5f, -2.5f, q.x + q.y * 1.6f + 8);
        const float groove = 0.10f * halo(std::fabs(in - cut - 1.5f), 1.6f);
        float v = mix(flank - 0.05f * in / cut, face - groove, smooth(cut - 1, cut + 1, in));
        v += 0.05f * halo(std::fabs(in - 2), 1.5f) * (q.x + q.y < 0 ? 1.f : 0.4f);  // the worn outermost edge
        return solid(tint(v, v, v)) * cover(-in);
    });
    return tile;
}

struct Sheet {
    std::array<Col, 5> blocks;
    Surface rim, plate;     // the frame of a tile, and the ground under a sign
    float rim_width, sign;  // both measured in half tiles; sign: its radius
    Studio studio;
    float stroke = 0;  // widens the signs of small sheets
};

Image enamel(const Sheet& s, int side) {  // a metal rim, then a pillow of enamel, or a sunken plate with the sign on it
    const int big = side * 3;
    Image sheet(side * 21, side);
    for (int v = 1; v <= 21; ++v) {
        const bool plain = v <= 5;
        const auto rim = [](V2 q) { return box(q, {0.975f, 0.975f}, 0.16f); };
        const auto sign_at = [&](V2 q) { return plain ? 1.f : glyph(v, q * (1 / s.sign)) * s.sign - s.stroke; };
        const auto height = [&](V2 q) {
            const float in = -rim(q), edge = clamp01(in / (s.rim_width * 0.75f)), inner = clamp01((in - s.rim_width - 0.03f) / 0.30f);
            const float frame = 0.12f * std::sqrt(1 - (1 - edge) * (1 - edge)) - 0.10f * smooth(s.rim_width - 0.02f, s.rim_width + 0.04f, in);
            if (plain) return frame + 0.17f * std::sqrt(1 - (1 - inner) * (1 - inner));
            return frame + 0.07f * smooth(0.045f, -0.045f, sign_at(q));
        };
        Image tile(big, big);
        tile.paint(tile.all(), [&](V2 p) {
            const V2 q = (p - V2{float(big) / 2, float(big) / 2}) * (2 / float(big));
            const float in = -rim(q), sign = sign_at(q), inside = s.rim_width + 0.01f;
            const V3 n = relief(height, q, 0.008f);
            const Surface surface = in <= inside ? s.rim : plain ? Surface{s.blocks[size_t(v - 1)], 0.8f, 0, 0.18f} : s.plate;
            Col c = s.studio.lit(n, {0, 0, 1}, surface, 1, in > inside && in < inside + 0.06f ? 0.55f : 1);
            if (!plain) {
                const Col ink = special_ink(v);
                c = mix(c, solid(mix(ink, {1, 1, 1, 1}, 0.18f) * (0.75f + 0.45f * dot(n, LAMP))), cover(sign * float(big) / 2, 2));
                if (in > inside + 0.02f) c = c + light(ink, 0.16f * halo(sign, 0.14f));
            }
            return solid(c) * cover(-in * float(big) / 2);
        });
        sheet.put(tile.scaled(side, side), {float((v - 1) * side), 0});
    }
    return sheet;
}

// Grey bevels as on old desktops: two even strips of light, two of shadow, flat faces, dark signs stamped in stone.
Image bevels(int side) {
    const Col blocks[] = {tint(0.475f, 0.475f, 0.627f), tint(0.694f, 0.694f, 0.463f), tint(0.408f, 0.816f, 0.196f), tint(0.827f, 0.271f, 0.663f),
                          tint(0.749f, 0.365f, 0.369f)};
    const int big = side * 3;
    // The signs' size and extra line width: a cell may be only 26 px wide.
    const float size = side < 48 ? 0.62f : 0.58f, bold = side < 48 ? 0.035f : 0.02f;
    Image sheet(side * 21, side);
    for (int v = 1; v <= 21; ++v) {
        const Col base = v <= 5 ? blocks[v - 1] : hex(0xb8b8bc);
        Image tile(big, big);
        tile.paint(tile.all(), [&](V2 p) {
            const V2 q = (p - V2{float(big) / 2, float(big) / 2}) * (2 / float(big));
            const float in = 1 - std::max(std::fabs(q.x), std::fabs(q.y)), wide = 0.17f;
            const bool lit = q.x + q.y < 0;
            const float px = 2 / float(big);
            Col c = base * (1 + 0.07f * noise(q * 3.1f, uint32_t(v)) - 0.12f * (q.x + q.y));
            const Col flank = lit ? mix(base, hex(0xffffff), std::fabs(q.y) > std::fabs(q.x) ? 0.62f : 0.48f)
                                  : base * (std::fabs(q.y) > std::fabs(q.x) ? 0.28f : 0.38f);
            c = mix(flank, c, smooth(wide - px, wide + px, in));
            c = mix(c, base * 0.12f, cover((in - 0.035f) / px, 2));
            if (v > 5) {
                const auto stamp = [&](V2 at) { return glyph(v, at * (1 / size)) * size - bold; };
                c = mix(c, hex(0xffffff), 0.75f * cover(stamp(q - V2{0.05f, 0.05f}) / px, 2));
                const Col ink = special_ink(v);
                // Even white signs are stamped in dark ink.
                c = mix(c, ink * ink * (0.12f - 0.1f * std::min({ink.r, ink.g, ink.b})), cover(stamp(q) / px, 2));
            }
            return solid(c);
        });
        sheet.put(tile.scaled(side, side), {float((v - 1) * side), 0});
    }
    return sheet;
}

// The game's icon, as icon.svg has it: a piece on a tile of night.
Image icon() {
    const int size = 512;
    Image picture(size, size);
    const V2 middle{size / 2, size / 2};
    picture.paint(picture.all(), [&](V2 p) {
        const Col night = mix(hex(0x3a1a78), hex(0x0b0618), p.y / size);
        return solid(mix(night, hex(0xff2a8d), 0.45f * smooth(250, 0, length(p - V2{256, 280})))) * cover(box(p - middle, {248, 248}, 96));
    });
    const float side = 134;
    for (const V2 c : {V2{0, -1}, V2{-1, 0}, V2{0, 0}, V2{1, 0}})
        picture.paint(picture.all(), [&](V2 p) {
            const V2 q = p - V2{256, 321} - c * side;
            const Col ink = c.y < 0 ? hex(0xffb23a) : hex(0xff3a92);
            const float d = box(q, {side / 2 - 2, side / 2 - 2}, 12);
            const Col side = flank(q, mix(ink, hex(0xffffff), 0.55f), mix(ink, hex(0xffffff), 0.25f), ink * 0.6f, ink * 0.4f);
            return solid(mix(side, ink, smooth(20, 22, -d))) * cover(d);
        });
    return picture.scaled(size / 2, size / 2);
}

}  // namespace

int main(int, char** argv) {
    const std::string name = stem(argv[1]);
    const bool small = name[0] == 's';  // sheets sblocks_… are for cells of a few pixels: thinner rims, larger signs
    Sheet palisar{
        {tint(1.0f, 0.66f, 0.09f), tint(0.27f, 0.59f, 0.94f), tint(0.46f, 0.68f, 0.24f), tint(0.59f, 0.36f, 0.92f), tint(0.92f, 0.24f, 0.24f)},
        {hex(0x8c9ab8), 0.7f, 0.55f},
        {hex(0x141a30), 0.15f},
        small ? 0.10f : 0.17f,
        small ? 0.62f : 0.50f,
        even_light(hex(0xfff2dc) * 1.9f, hex(0xb8c8e8) * 0.7f, hex(0x3a3448) * 0.4f),
        small ? 0.04f : 0};
    Sheet daybreak{
        {tint(1.0f, 0.76f, 0.30f), tint(0.36f, 0.72f, 0.92f), tint(0.60f, 0.78f, 0.34f), tint(0.78f, 0.46f, 0.90f), tint(1.0f, 0.40f, 0.32f)},
        {hex(0xe0a878), 0.8f, 0.75f},
        {hex(0x2c1830), 0.15f},
        palisar.rim_width,
        palisar.sign,
        even_light(hex(0xffe0c0) * 1.9f, hex(0xe8b8c8) * 0.7f, hex(0x5a3048) * 0.4f),
        palisar.stroke};
    if (name == "block_tile") save(block_tile(), argv[2]);
    if (name == "icon") save(icon(), argv[2]);
    if (name.ends_with("_palisar")) save(enamel(palisar, small ? 32 : 96), argv[2]);
    if (name.ends_with("_daybreak")) save(enamel(daybreak, small ? 32 : 96), argv[2]);
    if (name.ends_with("_classic")) save(bevels(small ? 32 : 96), argv[2]);
}
