#include "ui/lobby/round_stats.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "net/net.h"
#include "platform/controls/controls.h"
#include "ui/kit/kit.h"
#include <cmath>

static constexpr StatColumn COLUMNS[] = {
    {"Lines", [](const GameStats& s) { return double(s.clr); }, true},
    {"4T", [](const GameStats& s) { return double(s.tet); }, true},
    {"Sent", [](const GameStats& s) { return double(s.sent); }, true},
    {"Recv", [](const GameStats& s) { return double(s.recv); }, false},
    {"Dn%", [](const GameStats& s) { return double(s.down); }, false, false, true},
    {"PPM", [](const GameStats& s) { return s.ppm; }, true},
    {"APM", [](const GameStats& s) { return s.apm; }, true, true},
    {"Yld%", [](const GameStats& s) { return double(s.yield); }, true, false, true},
};
static constexpr size_t COLUMN_COUNT = std::size(COLUMNS);
std::span<const StatColumn> gstat_cols() { return COLUMNS; }

std::string gstat_fmt(const GameStats& row, const StatColumn& column) {
    const double value = column.value(row);
    return (column.one_decimal ? fmt("%.1f", value) : fmt("%d", std::llround(value))) + (column.percent ? "%" : "");
}
std::vector<double> best_values(const std::vector<GameStats>& rows) {
    std::vector<double> best(COLUMN_COUNT);
    if (rows.size() < 2) return best;
    for (size_t i = 0; i < COLUMN_COUNT; ++i)
        for (const GameStats& row : rows)
            if (COLUMNS[i].hi) best[i] = std::max(best[i], COLUMNS[i].value(row));
    return best;
}
static std::string nick_at(int slot) {
    const auto& players = Net->server_table().players;
    const auto player = players.find(slot);
    return player == players.end() ? fmt("P%d", slot) : plain_text(player->second.nick);
}

std::vector<Award> mvp_winners(const std::vector<GameStats>& rows) {
    struct Kind {
        const char *emoji, *title, *done;
        Color accent;
        int (*metric)(const GameStats&);
    };
    static constexpr Kind KINDS[] = {
        {"⚔", "BERSERKER", "sent", {1, 0.42f, 0.36f}, [](const GameStats& s) { return s.sent; }},
        {"🛡", "SURVIVOR", "weathered", {0.42f, 0.86f, 1}, [](const GameStats& s) { return s.recv; }},
        {"🎯", "SNIPER", "4Tris", {1, 0.85f, 0.35f}, [](const GameStats& s) { return s.tet; }},
        {"⛏", "DIGGER", "dug", {0.52f, 0.92f, 0.5f}, [](const GameStats& s) { return std::min(s.recv, s.clr); }},
    };
    std::vector<Award> awards;
    for (const Kind& kind : KINDS) {
        int most = 0, slot = 0;
        for (const GameStats& row : rows)
            if (kind.metric(row) > most) most = kind.metric(row), slot = row.slot;
        if (most > 0 && rows.size() > 1)
            awards.push_back(
                {kind.emoji, tr(kind.title), kind.accent, nick_at(slot), fmt("%d %s", most, tr(kind.done))});
    }
    return awards;
}

// ---- As a panel ----

static Color gold() { return classic_chrome() ? Color{0.6f, 0.42f, 0} : Color{1, 0.85f, 0.27f}; }
static Color value_color() { return classic_chrome() ? Palette->TEXT_BRIGHT : Color{0.72f, 0.77f, 0.86f}; }
static Color on_panel(Color c) { return legible(c, classic_chrome() ? Color{1, 1, 1} : Color{0.05f, 0.04f, 0.11f}); }

static void add_award(Control& to, const Award& award, float base) {
    auto& card = to.add<Panel>(
        Box{.fill = award.accent.alpha(0.1f), .edge = award.accent.alpha(0.7f), .radius = 7, .border = 1, .inner = 6});
    card.expand();
    auto& column = card.add<Column>(1);
    const auto line = [&](const std::string& text, float size, Color color) {
        auto& label = column.add<Label>(text, Ink{.size = std::max(12.f, size), .color = color});
        label.set_align(Align::center);
        label.set_overflow(Overflow::cut);
    };
    line(fmt("%s %s", award.emoji, award.title), base - 3, on_panel(award.accent));
    line(award.nick, base - 2, classic_chrome() ? Palette->TEXT_BRIGHT : Color{1, 1, 1});
    line(award.detail, base - 4, value_color());
}
void add_round_stats(Control& to, int winner, const std::vector<GameStats>& rows) {
    const float base = to.skin().ink.size, size = std::max(12.f, base - 3);
    auto& panel =
        to.add<Panel>(Box{.fill = classic_chrome() ? Color{0.96f, 0.96f, 0.98f} : Color{0.05f, 0.04f, 0.11f, 0.96f},
            .edge = Palette->NEON_CYAN.alpha(0.85f),
            .radius = classic_chrome() ? 2.f : 8.f,
            .border = 1,
            .inner = 9});
    panel.set_margin({6, 0, 6, 0});
    auto& stack = panel.add<Column>(5);
    stack
        .add<Label>("🏁  " + tr("GAME STATS"),
            Ink{.size = size + 1, .color = on_panel(Palette->NEON_CYAN), .font = I18n->title_font(700)})
        .set_align(Align::center);
    if (const auto awards = mvp_winners(rows); !awards.empty()) {
        auto& line = stack.add<Grid>(2, Vec2{6, 6});
        fit_to_window(line, [&line, all = int(awards.size())] { line.set_columns(phone_is_upright() ? 2 : all); });
        for (const Award& award : awards) add_award(line, award, base);
    }
    auto& grid = stack.add<Grid>(int(COLUMN_COUNT) + 1, Vec2{10, 3});
    const auto cell = [&](const std::string& text, Color color, bool first) {
        auto& label = grid.add<Label>(text, Ink{.size = size, .color = color});
        if (!first) return label.set_align(Align::end);
        label.expand();
        label.set_overflow(Overflow::cut);
    };
    const Color head = on_panel({0.48f, 0.51f, 0.6f});
    cell(tr("Player"), head, true);
    for (const StatColumn& column : COLUMNS) cell(tr(column.title), head, false);
    const auto best = best_values(rows);
    for (size_t i = 0; i < rows.size(); ++i) {
        const bool won = winner > 0 && rows[i].slot == winner;
        const std::string nick = nick_at(rows[i].slot);
        cell(won ? "🏆 " + nick : fmt("%d. %s", i + 1, nick),
            won                ? gold()
            : classic_chrome() ? Palette->TEXT_BRIGHT
                               : Color{0.87f, 0.9f, 1},
            true);
        for (size_t c = 0; c < COLUMN_COUNT; ++c)
            cell(gstat_fmt(rows[i], COLUMNS[c]),
                best[c] > 0 && COLUMNS[c].value(rows[i]) >= best[c] ? gold() : value_color(), false);
    }
}

// ---- As text ----

Markup gstats_markup(int winner, const std::vector<GameStats>& rows) {
    const std::string shine = gold().hex(), plain = value_color().hex();
    Markup all, awards;
    for (const Award& award : mvp_winners(rows)) {
        if (!awards.code.empty()) awards += {"   ·   "};
        awards += rich("[color=#%s][font=emoji]%s[/font] %s[/color] %s (%s)", on_panel(award.accent).hex(), award.emoji,
            award.title, award.nick, award.detail);
    }
    if (!awards.code.empty()) all += rich("[center]%s[/center]\n", awards);
    all += rich("[center][b][color=#%s][font=emoji]🏁[/font]  %s[/color][/b][/center]\n",
        on_panel(Palette->NEON_CYAN).hex(), tr("GAME STATS"));
    all += rich("[table=%d][cell][color=#7a8199]%s[/color][/cell]", int(COLUMN_COUNT) + 1, tr("Player"));
    for (const StatColumn& column : COLUMNS)
        all += rich("[cell][right][color=#7a8199]%s[/color][/right][/cell]", tr(column.title));
    const auto best = best_values(rows);
    for (size_t i = 0; i < rows.size(); ++i) {
        const bool won = winner > 0 && rows[i].slot == winner;
        const Markup place = won ? Markup{"[font=emoji]🏆[/font] "} : rich("%d. ", i + 1);
        all += rich("[cell][color=#%s]%s%s[/color][/cell]", won ? shine : plain, place, nick_at(rows[i].slot));
        for (size_t c = 0; c < COLUMN_COUNT; ++c)
            all += rich("[cell][right][color=#%s]%s[/color][/right][/cell]",
                best[c] > 0 && COLUMNS[c].value(rows[i]) >= best[c] ? shine : plain, gstat_fmt(rows[i], COLUMNS[c]));
    }
    return all += {"[/table]"};
}
