#include "ui/shell/pages/standing.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "ui/kit/kit.h"
#include "ui/kit/rank_crest.h"

void add_figure(Control& to, const std::string& value, Text label) {
    auto& lines = to.add<Column>(0);
    lines.expand();
    lines.add<Label>(value, title_ink(19)).set_overflow(Overflow::cut);
    add_wrapped(lines, std::move(label), small_ink(12));
}

Color crest_color(int tier) { return legible(RankCrest::badge_of(tier).color, Palette->BG_PANEL); }

Control& add_crest(Control& to, int tier, float width, bool verified) {
    auto& crest = to.add<Drawing>([badge = RankCrest::badge_of(tier, verified), width](Canvas& c) {
        const Vec2 size{width, RankCrest::height_of(width)};
        RankCrest::draw(c, (c.size() - size) * 0.5f, width, badge, width * 0.56f);
    });
    crest.set_pointer(Pointer::ignore);
    // Some crests have wings, which need room at both sides
    crest.set_min_size({1.25f * width, RankCrest::height_of(width)});
    return crest;
}

Progress& add_way_bar(Control& to, const RankSpan& span, float height) {
    const int next = tier_index(span.next_tier);
    const Color color = next < 0 ? Palette->NEON_CYAN : crest_color(next);
    auto& bar = to.add<Progress>(span.part());
    bar.set_pointer(Pointer::ignore);
    bar.set_look(
        {.track = {.fill = color.alpha(0.18f), .radius = height / 2}, .fill = {.fill = color, .radius = height / 2}});
    bar.set_min_size({0, height});
    return bar;
}

Control& add_sparkline(Control& to, std::vector<int> points, Vec2 size) {
    auto& line = to.add<Drawing>([points = std::move(points)](Canvas& c) {
        constexpr float LEAST = 20, EDGE = 2;
        const Vec2 room = c.size();
        if (points.size() < 2 || room.x <= 2 * EDGE || room.y <= 2 * EDGE) return;
        float low = float(*std::min_element(points.begin(), points.end())),
              high = float(*std::max_element(points.begin(), points.end()));
        if (high - low < LEAST) low = (low + high - LEAST) / 2, high = low + LEAST;
        std::vector<Vec2> way;
        for (size_t i = 0; i < points.size(); ++i)
            way.push_back({EDGE + (room.x - 2 * EDGE) * float(i) / float(points.size() - 1),
                EDGE + (room.y - 2 * EDGE) * (high - float(points[i])) / (high - low)});
        const Color color = points.back() >= points.front() ? Palette->NEON_CYAN : Palette->NEON_MAGENTA;
        for (size_t i = 1; i < way.size(); ++i)
            c.polygon(
                std::array{way[i - 1], way[i], Vec2{way[i].x, room.y}, Vec2{way[i - 1].x, room.y}}, color.alpha(0.14f));
        c.line(way, color.alpha(0.9f), 1.6f, Edge::smooth);
        c.disc(way.back(), 2.6f, color);
    });
    line.set_pointer(Pointer::ignore);
    line.set_min_size(size);
    return line;
}

void add_radar(Control& to, std::vector<RadarAxis> axes, const std::string& note) {
    auto& lines = to.add<Column>(2);
    auto& chart = lines.add<RadarChart>();
    chart.set_min_size({phone_or(264, 250), phone_or(226, 214)});
    chart.set_data(std::move(axes), Palette->NEON_CYAN, I18n->ui_font());
    if (!note.empty()) lines.add<Label>(note, small_ink(12)).set_align(Align::center);
}
void add_radar_legend(Control& to, int columns) {
    auto& grid = to.add<Grid>(columns, Vec2{18, 4});
    const std::pair<const char*, Text> axes[] = {{"PPM", "Pieces placed per minute."},
        {"APM", "Attack lines sent per minute."}, {"Win%", "Share of games won."},
        {"4-Tris", "Share of line clears that cleared four lines at once."},
        {"Yield", "Lines cleared per piece placed. 100% means one line for every three pieces."},
        {"Down", "Share of the garbage lines sent to you that you cleared."}};
    for (const auto& [name, words] : axes) {
        auto& row = grid.add<Row>(8);
        row.expand();
        row.add<Label>(radar_name(name), Ink{.size = 13, .color = legible(Palette->NEON_CYAN, Palette->BG_PANEL)})
            .set_min_size({52, 0});
        add_wrapped(row, words, small_ink(12)).expand();
    }
}
