#include "ui/lobby/winlist.h"
#include "core/looks.h"
#include "core/palette.h"
#include "net/net.h"
#include "ui/lobby/chat_markup.h"
#include <optional>

namespace {
constexpr int MOST = 10;

struct Colors {
    std::string first, next, others, team, gap, own;
};
Colors colors() {
    if (classic_chrome()) return {"#ff0000", "#800000", "#101014", "#008080", "#555555", "#0050c8"};
    const auto ink = [](Color color) { return "#" + legible(color, Palette->BG_PANEL).hex(); };
    return {ink(Palette->NEON_YELLOW), ink(Palette->NEON_ORANGE), ink(Palette->TEXT_BRIGHT), ink(Palette->NEON_PURPLE),
        ink(Palette->TEXT_DIM), ink(Palette->NEON_CYAN)};
}

// The row for an entry: "tThe Reds;120" is a team, "pAnn;90" a player. No value for other texts.
std::optional<Markup> row_of(
    const std::string& entry, int place, const std::string& color, bool mark_team, bool you = false) {
    const size_t end = entry.find(';', 1);
    if (end == entry.npos) return {};
    Markup row{fill_markup("[b][color=%s]%d.[/color] ", {color, place})};
    if (mark_team && entry[0] == 't') row += Markup{fmt("[color=%s]<T> [/color]", colors().team)};
    row += Markup{"[u]"} + tnet_markup(entry.substr(1, end - 1), you ? color : colors().others) + Markup{"[/u]"};
    return row
         + Markup{fill_markup("[color=%s] — %s pts%s[/color][/b]",
             {color, escaped(plain_text(entry.substr(end + 1))), you ? "  (you)" : ""})};
}
}

Markup winlist_markup(const std::vector<std::string>& entries, const WinRank& own) {
    const Colors color = colors();
    std::vector<Markup> rows;
    for (const std::string& entry : entries) {
        const int place = int(rows.size()) + 1;
        if (place > MOST) break;
        if (const auto row = row_of(entry, place,
                place == 1   ? color.first
                : place <= 3 ? color.next
                             : color.others,
                true))
            rows.push_back(*row);
    }
    if (rows.empty()) {
        const std::string why = Net->is_builtin_server ? tr("Hosted games keep no winlist.") : tr("No standings yet");
        return {fill_markup("[color=%s]%s[/color]", {color.gap, escaped(why)})};
    }
    if (const int shown = int(rows.size()); own.rank > shown) {
        rows.push_back({fmt("[color=%s]   ⋮[/color]", color.gap)});
        int place = own.first;
        for (const std::string& entry : own.entries) {
            const bool you = place == own.rank;
            const auto row = row_of(entry, place, you ? color.own : color.others, false, you);
            if (row && place > shown) rows.push_back(*row);
            ++place;
        }
    }
    Markup all;
    for (const Markup& row : rows) all += (all.code.empty() ? Markup() : Markup{"\n"}) + row;
    return all;
}
