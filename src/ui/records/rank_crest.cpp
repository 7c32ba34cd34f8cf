#include "ui/records/rank_crest.h"
#include "core/i18n.h"
#include <algorithm>

static constexpr Color hex(unsigned rgb) { return {float(rgb >> 16) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255}; }
const std::array<Color, 9> RankCrest::RANK_COLORS{hex(0xcd8a4e), hex(0xc7cad6), hex(0xffd945), hex(0xa9c7e0), hex(0x2ef2ff), hex(0xff219e),
    hex(0xff5a3c), hex(0xa46bff), hex(0xfff2b0)};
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
            canvas.line(from + side * (done / side.length()), from + side * (done / side.length()) + dash, color.alpha(0.85f), 1.4f * k, Edge::smooth);
    }
    const Rect bar{at.x + 0.3f * w, at.y + 0.4f * RankCrest::height_of(w), 0.4f * w, 2.5f * k};
    canvas.fill(bar.moved({1, 1}), {0, 0, 0, 0.6f});
    canvas.fill(bar, color);
}

void RankCrest::draw(Canvas& canvas, Vec2 at, float w, const Badge& badge, float letter_size) {
    const float h = height_of(w), k = w / 26;
    const Color color = badge.color;
    const auto outline = shield(at, w);
    if (badge.tier == TIER_UNRANKED) return draw_unranked(canvas, at, w, outline, color);

    const int tier = std::min(badge.tier, RANK_MAX);
    if (tier >= 4) canvas.polygon(shield(at - Vec2{0.28f * w / 2, 0.28f * 0.45f * h}, 1.28f * w), color.alpha(0.22f), Edge::smooth);
    canvas.polygon(outline, {color.r * 0.22f, color.g * 0.22f, color.b * 0.22f, 0.95f}, Edge::smooth);
    std::array<Vec2, 6> edge;
    std::copy(outline.begin(), outline.end(), edge.begin());
    edge.back() = outline.front();
    canvas.line(edge, color.alpha(badge.verified ? 1 : 0.5f), (badge.verified ? 2 : 1.2f) * k, Edge::smooth);

    const std::string_view letter = tier < 0 ? "?" : std::string_view("BSGPDMMMM").substr(size_t(tier), 1);
    const Font font = I18n->title_font(700);
    const Vec2 start = at + Vec2{0.5f * w, 0.42f * h} - font.ink(letter, letter_size).center();
    canvas.text(start + Vec2{1, 1}, letter, {.size = letter_size, .color = Color{0, 0, 0, 0.7f}, .font = font});
    canvas.text(start, letter, {.size = letter_size, .color = color.lighter(0.2f), .font = font});

    const float radius = 2.2f * k;
    for (int i = 0; i < tier - 5; ++i) star(canvas, at + Vec2{w / 2 + 2.6f * radius * (float(i) - float(tier - 6) / 2), 0.13f * h}, radius, color.lighter(0.35f));
}
void RankCrest::draw_label(Canvas& canvas, Vec2 at, float w, const Badge& badge, float size, const Color* color, bool shadow) {
    const Ink ink{.size = size, .color = color ? *color : badge.color, .font = I18n->title_font(700), .shadow = shadow ? Color{0, 0, 0, 0.75f} : CLEAR};
    canvas.text(at + Vec2{w / 2, height_of(w) + size + 2}, tr(badge.label), ink, Align::center);
}
