// What pages about ranks are built with.
#pragma once
#include "platform/controls/controls.h"
#include "ui/records/radar_chart.h"
#include "ui/records/ranks.h"

void add_figure(Control& to, const std::string& value, Text label);   // a number and its name, as a cell of a grid
Color crest_color(int tier);   // of a tier by its number in RankCrest, for texts on panels
Control& add_crest(Control& to, int tier, float width, bool verified = true);
Progress& add_way_bar(Control& to, const RankSpan&, float height);   // to the next tier, in its colour
// A line that shows how a rating has changed. It covers at least 20 points, so that small changes look small. With less
// than two values it stays empty.
Control& add_sparkline(Control& to, std::vector<int> points, Vec2 size);
void add_radar(Control& to, std::vector<RadarAxis>, const std::string& note);
void add_radar_legend(Control& to, int columns);   // what its axes mean
