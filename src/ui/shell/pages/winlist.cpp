#include "ui/shell/pages/winlist.h"
#include "core/palette.h"
#include "net/net.h"
#include "ui/kit/kit.h"
#include "ui/kit/scrolling.h"
#include "ui/lobby/chat_markup.h"
#include "ui/shell/kit.h"
#include "ui/shell/live.h"
#include "ui/shell/shell.h"

namespace {

constexpr size_t MOST = 30;

struct Winner {
    std::string id{}, name{}, points{};
    int place = 0;
    bool team = false, own = false;
    bool operator==(const Winner&) const = default;
};

Winner winner(const std::string& entry, int place) {   // "tThe Reds;120" for a team, "pAnn;90" for a player
    const size_t end = entry.rfind(';');
    const bool points = end != entry.npos && end > 0, kind = entry.starts_with('t') || entry.starts_with('p');
    Winner one{.id = std::to_string(place),
        .name = trim(plain_text(entry.substr(0, points ? end : entry.npos).substr(kind))),
        .points = points ? plain_text(entry.substr(end + 1)) : "",
        .place = place,
        .team = entry.starts_with('t')};
    const std::string team = Protocol::name_key(Net->team);
    one.own = one.team ? !team.empty() && team == Protocol::name_key(one.name) : is_own_nick(one.name);
    return one;
}
std::vector<Winner> winners() {
    std::vector<Winner> all;
    for (const std::string& entry : Net->winlist_rows)
        if (!trim(entry).empty() && all.size() < MOST) all.push_back(winner(entry, int(all.size()) + 1));
    const int shown = int(all.size());
    int place = std::max(Net->winrank.first, 1);
    if (Net->winrank.rank <= shown) return all;
    for (const std::string& entry : Net->winrank.entries) {
        if (place > shown && !trim(entry).empty()) {
            if (int(all.size()) == shown && place > shown + 1) all.push_back({.id = "gap"});
            all.push_back(winner(entry, place));
            all.back().own = place == Net->winrank.rank;
        }
        ++place;
    }
    return all;
}

Control& add_winner(Control& to, const Winner& one, Shell& shell) {
    if (one.place == 0) {   // stands for the places between the first thirty and ours
        auto& gap = to.add<Label>(std::string("⋯"), quiet_ink(14));
        gap.set_align(Align::center);
        return gap;
    }
    auto& row = to.add<Button>();
    Look look = row_look(one.own);
    look.normal.box->inner = look.hover.box->inner = look.pressed.box->inner = {10, 6, 12, 6};
    row.set_look(look);
    row.set_min_size({0, phone_or(40, 32)});
    auto& line = row.add<Row>(10);
    const Color color = one.own ? legible(Palette->NEON_CYAN, Palette->BG_PANEL) : Palette->TEXT_BRIGHT;
    line.add<Label>(std::to_string(one.place), quiet_ink(13)).set_min_size({24, 0});
    Ink ink = strong_ink(14);
    ink.color = color;
    auto& name = line.add<Label>(one.team ? one.name + "  " + tr("(team)") : one.name, ink);
    name.set_overflow(Overflow::cut);
    name.expand();
    Ink points = strong_ink(14);
    points.color = legible(Palette->NEON_YELLOW, Palette->BG_PANEL);
    line.add<Label>(one.points, points);
    press_through(row);
    if (one.team) row.set_disabled(true);
    else row.pressed.connect(&row, [&shell, nick = one.name] { shell.go("who/" + nick); });
    return row;
}

}

void add_winlist(Control& to, Shell& shell) {
    auto& card = add_card(to, {8, 10, 8, 10});
    auto& lines = card.add<Column>(6);
    lines.add<Label>("WINLIST", small_ink(13)).set_margin({8, 0, 0, 0});
    auto& area = lines.add<ScrollArea>();
    area.expand();
    style_scrollbar(area);
    auto& list = area.add<Column>(2);
    fill_live(list.add<Column>(2), shell.changed, winners,
        [&shell](Control& to, const Winner& one) -> Control& { return add_winner(to, one, shell); });
    add_live(
        list, shell.changed,
        [] {
            const size_t shown = std::min(Net->winlist_rows.size(), MOST);
            return std::tuple(int(shown), Net->winrank.rank, Net->winrank.total, Net->is_builtin_server);
        },
        [](Control& to, const auto& now) {
            const auto [shown, rank, total, hosted] = now;
            if (shown == 0)
                add_wrapped(to, hosted ? Text("Hosted games keep no winlist.") : Text("No scores yet in this room."),
                    quiet_ink(14))
                    .set_margin({8, 0, 8, 0});
            if (rank <= shown) return;
            Ink ink = strong_ink(14);
            ink.color = legible(Palette->NEON_CYAN, Palette->BG_PANEL);
            add_wrapped(to, tr("You are #%d of %d", rank, std::max(rank, total)), ink).set_margin({10, 6, 8, 0});
        });
}
