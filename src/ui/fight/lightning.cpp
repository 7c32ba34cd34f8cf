#include "ui/fight/lightning.h"
#include "ui/field/particles.h"

std::vector<Vec2> lightning_way(Vec2 from, Vec2 to, int halvings, float wander) {
    std::vector<Vec2> points{from, to};
    const float length = (to - from).length();
    for (int i = 0; i < halvings; ++i) {
        std::vector<Vec2> finer;
        for (size_t p = 0; p + 1 < points.size(); ++p) {
            const Vec2 a = points[p], b = points[p + 1], way = (b - a) * (1 / std::max(0.001f, (b - a).length()));
            const float aside = fx_random.real(-1, 1) * length * wander / float(i + 2);
            finer.push_back(a);
            finer.push_back((a + b) * 0.5f + Vec2{-way.y, way.x} * aside);
        }
        finer.push_back(to);
        points = std::move(finer);
    }
    return points;
}

void draw_lightning(Canvas& canvas, std::span<const Vec2> points, Color color, float width) {
    canvas.line(points, color.alpha(0.16f * color.a), 4 * width, Edge::smooth);
    canvas.line(points, color.alpha(0.45f * color.a), 2 * width, Edge::smooth);
    canvas.line(points, color.alpha(0.9f * color.a), width, Edge::smooth);
    canvas.line(points, Color().alpha(0.85f * color.a), std::max(1.f, 0.4f * width), Edge::smooth);
}
