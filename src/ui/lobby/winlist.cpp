#include "ui/lobby/winlist.h"
#include "core/looks.h"
#include "core/palette.h"
#include "core/themes.h"
#include "ui/lobby/chat_markup.h"
#include <optional>

namespace {
constexpr int MOST = 10;

struct Colors { const char *first, *next, *others, *team, *gap, *own; };
const Colors& colors() {
    static constexpr Colors CLASSIC{"#ff0000", "#800000", "#101014", "#008080", "#555555", "#0050c8"},
        RETRO{"#e0f8b0", "#b6d848", "#9bbc0f", "#8bac0f", "#6f8f2a", "#2ef2ff"}, NEON{"#ff5566", "#e07a7a", "#dcdcec", "#3ad6c0", "#6c5d8a", "#2ef2ff"};
    return classic_chrome() ? CLASSIC : live_theme().all_green ? RETRO : NEON;
}

// "tThe Reds;120" for a team, "pAnn;90" for a player; nothing for anything else.
std::optional<Markup> row_of(const std::string& entry, int place, const char* color, bool mark_team, bool you = false) {
    const size_t end = entry.find(';', 1);
    if (end == entry.npos) return {};
    Markup row{fill_markup("[b][color=%s]%d.[/color] ", {color, place})};
    if (mark_team && entry[0] == 't') row += Markup{fmt("[color=%s]<T> [/color]", colors().team)};
    row += Markup{"[u]"} + tnet_to_bbcode(entry.substr(1, end - 1), you ? color : colors().others) + Markup{"[/u]"};
    return row + Markup{fill_markup("[color=%s] — %s pts%s[/color][/b]", {color, escaped(plain_text(entry.substr(end + 1))), you ? "  (you)" : ""})};
}
}

Markup winlist_markup(const std::vector<std::string>& entries, const WinRank& own) {
    const Colors& color = colors();
    std::vector<Markup> rows;
    for (const std::string& entry : entries) {
        const int place = int(rows.size()) + 1;
        if (place > MOST) break;
        if (const auto row = row_of(entry, place, place == 1 ? color.first : place <= 3 ? color.next : color.others, true)) rows.push_back(*row);
    }
    if (rows.empty()) return {fill_markup("[color=%s]%s[/color]", {color.gap, escaped(tr("No standings yet"))})};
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
