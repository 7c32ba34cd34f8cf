#include "ui/kit/rank_crest.h"
#include "core/i18n.h"
#include <algorithm>

static constexpr Color hex(unsigned rgb) {
    return {float(rgb >> 16) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255};
}
const std::array<Color, 9> RankCrest::RANK_COLORS{hex(0xcd8a4e), hex(0xc7cad6), hex(0xffd945), hex(0xa9c7e0),
    hex(0x2ef2ff), hex(0xff219e), hex(0xff5a3c), hex(0xa46bff), hex(0xfff2b0)};
const Color RankCrest::RANK_PLACEMENT = hex(0xb98cff), RankCrest::RANK_UNRANKED = hex(0xaeacc8);

RankCrest::Badge RankCrest::badge_of(int tier, bool verified) {
    if (tier == TIER_UNRANKED) return {tier, false, "UNRANKED", RANK_UNRANKED};
    if (tier < 0) return {TIER_PLACEMENT, verified, "PLACEMENT", RANK_PLACEMENT};
    const int known = std::min(tier, RANK_MAX);
    return {known, verified, std::string(RANK_NAMES[size_t(known)]), RANK_COLORS[size_t(known)]};
}

std::array<Vec2, 5> RankCrest::shield(Vec2 at, float w) {
    const float h = height_of(w);
    return {at, at + Vec2{w, 0}, at + Vec2{w, 0.62f * h}, at + Vec2{w / 2, h}, at + Vec2{0, 0.62f * h}};
}

void RankCrest::draw_glow(Canvas& canvas, Vec2 at, float w, float scale, Color color) {
    constexpr int STEPS = 4;   // the glow fades outward
    for (int i = 1; i <= STEPS; ++i) {
        const float more = (scale - 1) * float(i) / STEPS;
        canvas.polygon(shield(at - Vec2{more * w / 2, more * 0.45f * height_of(w)}, (1 + more) * w),
            color.alpha(0.22f * 1.3f / STEPS), Edge::smooth);
    }
}
static void star(Canvas& canvas, Vec2 center, float radius, Color color) {
    std::array<Vec2, 10> points;
    for (size_t i = 0; i < points.size(); ++i) {
        const float angle = TAU * (float(i) / 10 - 0.25f), reach = i % 2 ? 0.45f * radius : radius;
        points[i] = center + Vec2{std::cos(angle), std::sin(angle)} * reach;
    }
    canvas.polygon(points, color, Edge::smooth);
}
static void draw_unranked(Canvas& canvas, Vec2 at, float w, const std::array<Vec2, 5>& shield, Color color) {
    const float k = w / 26;
    canvas.polygon(shield, {0.06f, 0.05f, 0.1f, 0.8f}, Edge::smooth);
    for (size_t i = 0; i < shield.size(); ++i) {
        const Vec2 from = shield[i], side = shield[(i + 1) % shield.size()] - from;
        const Vec2 dash = side * (3 * k / side.length());
        for (float done = 0; done < side.length(); done += 6 * k)
            canvas.line(from + side * (done / side.length()), from + side * (done / side.length()) + dash,
                color.alpha(0.85f), 1.4f * k, Edge::smooth);
    }
    const Rect bar{at.x + 0.3f * w, at.y + 0.4f * RankCrest::height_of(w), 0.4f * w, 2.5f * k};
    canvas.fill(bar.moved({1, 1}), {0, 0, 0, 0.6f});
    canvas.fill(bar, color);
}

// ---- Ornaments, in a grid of 26 x 32 for the shield ----

struct Smith {
    Canvas& canvas;
    Vec2 at;
    float k;
    Color color;

    Vec2 to(Vec2 p) const { return at + p * k; }
    void plate(std::vector<Vec2> points, Color c) const {
        for (Vec2& p : points) p = to(p);
        canvas.polygon(points, c, Edge::smooth);
    }
    void edge(std::vector<Vec2> points, Color c, float width) const {
        for (Vec2& p : points) p = to(p);
        canvas.line(points, c, width * k, Edge::smooth);
    }
};

static void draw_wings(const Smith& smith, int feathers, float reach) {
    for (int i = feathers - 1; i >= 0; --i) {
        const float y = 5 + 4.6f * float(i), far = reach * (1 - 0.2f * float(i));
        for (const bool right : {false, true}) {
            const auto side = [right](float x, float y) { return Vec2{right ? 26 - x : x, y}; };
            smith.plate({side(2, y), side(-far, y - 5), side(-0.8f * far, y - 1), side(2, std::min(y + 5, 19.5f))},
                smith.color.darker(right ? 0.45f : 0.25f));
            smith.edge({side(0, y - 0.7f), side(-far, y - 5)}, smith.color.lighter(right ? 0.25f : 0.6f), 0.7f);
        }
    }
}
static void draw_cells(const Smith& smith, int count) {   // block cells that fall into the shield's tip
    constexpr float SIDE = 3.4f, STEP = SIDE + 0.5f;
    const int row = std::min(count, 3);
    for (int i = 0; i < count; ++i) {
        const Vec2 cell =
            i < 3 ? Vec2{13 + STEP * (float(i) - float(row) / 2), 20.6f} : Vec2{13 - STEP / 2, 20.6f + STEP};
        smith.canvas.box({smith.to(cell), Vec2{SIDE, SIDE} * smith.k}, {.fill = smith.color, .cut = 0.7f * smith.k});
    }
}
static void draw_gem(const Smith& smith) {
    const Vec2 left{9, 24}, top{13, 20.5f}, right{17, 24}, low{13, 29}, heart{13, 23.4f};
    smith.plate({left, top, right, low}, smith.color);
    smith.plate({left, top, heart}, smith.color.lighter(0.85f));
    smith.plate({top, right, heart}, smith.color.lighter(0.5f));
    smith.plate({heart, right, low}, smith.color.darker(0.4f));
}
static void draw_crown(const Smith& smith) {
    const std::vector<Vec2> points{
        {6, 0}, {4.6f, -5}, {9.6f, -2.6f}, {13, -6.4f}, {16.4f, -2.6f}, {21.4f, -5}, {20, 0}};
    smith.plate(points, smith.color.darker(0.2f));
    smith.edge({points.begin() + 1, points.end() - 1}, smith.color.lighter(0.7f), 0.7f);
}
static void draw_metal(const Smith& smith) {   // a bevelled rim, lit from the upper left
    const auto corners = [](float out) {       // the shield's corners, moved outward by `out`
        return std::array{Vec2{-out, -out}, Vec2{26 + out, -out}, Vec2{26 + out, 19.84f + 0.43f * out},
            Vec2{13, 32 + 1.37f * out}, Vec2{-out, 19.84f + 0.43f * out}};
    };
    const Color c = smith.color,
                shades[] = {c.lighter(0.5f), c.darker(0.2f), c.darker(0.42f), c.darker(0.12f), c.lighter(0.22f)};
    const auto outer = corners(1), inner = corners(-1), middle = corners(0), line = corners(0.8f);
    smith.plate({{0, 0}, {13, 0}, {13, 32}, {0, 19.84f}}, c.alpha(0.14f));
    // This line shows in the joints of the plates
    smith.edge({middle[0], middle[1], middle[2], middle[3], middle[4], middle[0]}, c, 2);
    for (size_t i = 0; i < outer.size(); ++i) {
        const size_t next = (i + 1) % outer.size();
        smith.plate({outer[i], outer[next], inner[next], inner[i]}, shades[i]);
    }
    smith.edge({line[4], line[0], line[1]}, c.lighter(0.8f), 0.5f);
}

static void draw_letter(Canvas& canvas, Vec2 center, int tier, float size, Color color) {
    const std::string_view letter = tier < 0 ? "?" : std::string_view("BSGPDMMMM").substr(size_t(tier), 1);
    const Font font = I18n->title_font(700);
    const Vec2 start = center - font.ink(letter, size).center();
    canvas.text(start + Vec2{1, 1}, letter, {.size = size, .color = Color{0, 0, 0, 0.7f}, .font = font});
    canvas.text(start, letter, {.size = size, .color = color.lighter(0.2f), .font = font});
}

void RankCrest::draw(Canvas& canvas, Vec2 at, float w, const Badge& badge, float letter_size) {
    const float h = height_of(w), k = w / 26;
    const Color color = badge.color;
    const auto outline = shield(at, w);
    if (badge.tier == TIER_UNRANKED) return draw_unranked(canvas, at, w, outline, color);

    const int tier = std::min(badge.tier, RANK_MAX);
    // On a smaller shield the ornaments would only blur
    const bool noble = tier >= 4, adorned = badge.verified && w * canvas.density() >= 24;
    const Smith smith{canvas, at, k, color};
    if (noble) draw_glow(canvas, at, w, 1.28f, color);
    if (adorned && noble) draw_wings(smith, std::min(tier - 3, 4), w < 80 ? 3.6f : 8);
    if (adorned && tier == RANK_MAX) draw_crown(smith);
    canvas.polygon(outline, {color.r * 0.22f, color.g * 0.22f, color.b * 0.22f, 0.95f}, Edge::smooth);
    if (badge.verified) draw_metal(smith);
    else
        canvas.line(std::array{outline[0], outline[1], outline[2], outline[3], outline[4], outline[0]},
            color.alpha(0.5f), 1.2f * k, Edge::smooth);
    if (adorned && noble) draw_gem(smith);
    else if (adorned) draw_cells(smith, tier + 1);

    draw_letter(canvas, at + Vec2{0.5f * w, 0.42f * h}, tier, letter_size, color);
    const float radius = 2.2f * k;
    for (int i = 0; i < tier - 5; ++i)
        star(canvas, at + Vec2{w / 2 + 2.6f * radius * (float(i) - float(tier - 6) / 2), 0.13f * h}, radius,
            color.lighter(0.35f));
}
void RankCrest::draw_label(
    Canvas& canvas, Vec2 at, float w, const Badge& badge, float size, const Color* color, bool shadow) {
    const Ink ink{.size = size,
        .color = color ? *color : badge.color,
        .font = I18n->title_font(700),
        .shadow = shadow ? Color{0, 0, 0, 0.75f} : CLEAR};
    canvas.text(at + Vec2{w / 2, height_of(w) + size + 2}, tr(badge.label), ink, Align::center);
}
