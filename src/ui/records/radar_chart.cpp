#include "ui/records/radar_chart.h"
#include "core/looks.h"
#include "ui/records/card_export.h"
#include <algorithm>

std::string radar_name(const std::string& english) {
    constexpr const char* WHOLE = "Downstack";   // "Down" is also the name of a key, with another translation
    const std::string shown = tr(english == "Down" ? WHOLE : english);
    return shown == WHOLE ? english : shown;
}
RadarAxis radar_axis(const std::string& english, double value, double full, const std::string& disp) {
    return {radar_name(english), float(std::clamp(value / full, 0.0, 1.0)), disp};
}
std::vector<RadarAxis> radar_axes_for(const Map& statistics) {
    struct {
        const char *name, *field;
        double full;
        const char* format;
    } rows[] = {{"PPM", "ppm", 120, "%d"}, {"APM", "apm", 60, "%d"}, {"Win%", "winpct", 100, "%d%%"},
        {"4-Tris", "tetpct", 100, "%d%%"}, {"Yield", "yield", 100, "%d%%"}, {"Down", "down", 100, "%d%%"}};
    std::vector<RadarAxis> axes;
    for (auto& row : rows) {
        const double value = statistics[row.field].real();
        axes.push_back(radar_axis(row.name, value, row.full, fmt(row.format, std::round(value))));
    }
    return axes;
}

RadarChart::RadarChart() {
    set_pointer(Pointer::ignore);
    set_min_size({210, 190});
}
void RadarChart::set_data(std::vector<RadarAxis> axes, Color accent, Font font) {
    _radar.axes = std::move(axes);
    _radar.on_light = classic_chrome();
    _radar.accent = accent;
    if (font) _radar.font = font;
    redraw();
}

Vec2 Radar::_spoke(size_t i) const {
    const float angle = TAU * (float(i) / float(axes.size()) - 0.25f);
    return {std::cos(angle), std::sin(angle)};
}
std::vector<Vec2> Radar::_ring(Vec2 center, float radius) const {
    std::vector<Vec2> points;
    for (size_t i = 0; i <= axes.size(); ++i) points.push_back(center + _spoke(i) * radius);
    return points;
}

void Radar::draw(Canvas& c, Rect at) const {
    if (axes.size() < 3 || at.w < 40 || at.h < 40) return;
    const Vec2 center = at.center();
    // Leaves room for two lines of text around the web
    const float radius = std::max(24.f, std::min(at.w, at.h) / 2 - (2 * label_size + 8));
    _draw_grid(c, center, radius);
    _draw_names(c, center, radius);
    _draw_values(c, center, radius);
}
void Radar::_draw_grid(Canvas& c, Vec2 center, float radius) const {
    const Color color = accent.alpha(0.22f);
    for (int ring = 1; ring <= 4; ++ring) c.line(_ring(center, radius * float(ring) / 4), color, 1, Edge::smooth);
    for (size_t i = 0; i < axes.size(); ++i) c.line(center, center + _spoke(i) * radius, color, 1, Edge::smooth);
}
void Radar::_draw_names(Canvas& c, Vec2 center, float radius) const {
    Ink ink{.size = label_size, .font = font};
    if (!on_light) ink = CardExport::soft_rim(ink, std::max(4.f, label_size / 4));
    const Color names = on_light ? Color{0.05f, 0.05f, 0.08f} : Color{0.97f, 0.95f, 1},
                values = on_light ? accent.alpha(1).darker(0.45f) : accent.alpha(1).lighter(0.25f);
    for (size_t i = 0; i < axes.size(); ++i) {
        const Vec2 at = center + _spoke(i) * (radius + label_size + 2);
        ink.color = names;
        c.text(at - Vec2{0, 1}, axes[i].name, ink, Align::center);
        ink.color = values;
        c.text(at + Vec2{0, label_size + 1}, axes[i].disp, ink, Align::center);
    }
}
void Radar::_draw_values(Canvas& c, Vec2 center, float radius) const {
    std::vector<Vec2> points;
    // Drawn a little out of the middle, so that a 0 can be seen
    for (size_t i = 0; i < axes.size(); ++i)
        points.push_back(center + _spoke(i) * (radius * std::clamp(axes[i].v, 0.02f, 1.f)));
    c.polygon(points, accent.alpha(0.22f), Edge::smooth);
    std::vector<Vec2> edge = points;
    edge.push_back(points[0]);
    c.line(edge, accent.alpha(0.35f), 5, Edge::smooth);
    c.line(edge, accent.alpha(0.98f), 2, Edge::smooth);
    for (const Vec2 point : points) c.disc(point, 3, Color().alpha(0.95f));
}
