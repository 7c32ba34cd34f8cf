// Controls for pages about ranks.
#pragma once
#include "platform/controls/controls.h"
#include "ui/records/radar_chart.h"
#include "ui/records/ranks.h"

void add_figure(Control& to, const std::string& value, Text label);   // a number and its name, as a cell of a grid
Color crest_color(int tier);   // colour of a tier, given by its number in RankCrest, for texts on panels
Control& add_crest(Control& to, int tier, float width, bool verified = true);
// Progress to the next tier, in the next tier's colour
Progress& add_way_bar(Control& to, const RankSpan&, float height);
// A graph of a rating. Its height stands for at least 20 points, so that small changes look small. With less than two
// values it stays empty.
Control& add_sparkline(Control& to, std::vector<int> points, Vec2 size);
void add_radar(Control& to, std::vector<RadarAxis>, const std::string& note);
void add_radar_legend(Control& to, int columns);   // explains the axes of the radar
