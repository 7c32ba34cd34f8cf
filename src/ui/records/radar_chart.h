// A player's statistics as a web: a spoke for each, the values as a filled shape, names and figures at the ends.
#pragma once
#include "platform/controls/control.h"

struct RadarAxis {
    std::string name{};
    float v = 0;          // 0 to 1
    std::string disp{};   // the value as players read it
    bool operator==(const RadarAxis&) const = default;
};
std::string radar_name(const std::string& english);
RadarAxis radar_axis(const std::string& english, double value, double full, const std::string& disp);
// For the answer to "whois", a profile or the own record
std::vector<RadarAxis> radar_axes_for(const Map& statistics);

struct Radar {
    std::vector<RadarAxis> axes{};
    Color accent{0.2f, 0.9f, 1};
    Font font{};
    float label_size = 13;
    bool on_light = false;   // the chart stands on a light ground: dark letters, without a rim

    void draw(Canvas&, Rect) const;   // nothing for less than three axes or 40 units

private:
    void _draw_grid(Canvas&, Vec2 center, float radius) const, _draw_names(Canvas&, Vec2 center, float radius) const;
    void _draw_values(Canvas&, Vec2 center, float radius) const;
    Vec2 _spoke(size_t i) const;   // direction of a spoke; the first one points up
    std::vector<Vec2> _ring(Vec2 center, float radius) const;
};

class RadarChart : public Control {
public:
    RadarChart();
    void set_data(std::vector<RadarAxis>, Color accent, Font font = {});   // an empty font keeps the present one

protected:
    void draw(Canvas& c) override { _radar.draw(c, {{}, size()}); }

private:
    Radar _radar;
};
