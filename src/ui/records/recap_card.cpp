#include "ui/records/recap_card.h"
#include "core/maker.h"
#include "core/palette.h"
#include "ui/records/playtime.h"

using CardExport::line, CardExport::CAPTION_FS, CardExport::CAPTION_INK;

namespace {
constexpr Color GREEN{0.36f, 1, 0.62f};
constexpr size_t MOST_TILES = 6, MOST_NAMES = 3;

std::string join(const std::vector<std::string>& parts) {
    std::string out;
    for (const std::string& part : parts) out += (out.empty() ? "" : "  ·  ") + part;
    return out;
}
// The room, rival, fighter or mode that the month had most of; an empty name: none
struct Most {
    std::string name;
    int count;
};
Most most_of(const Value& pair) {
    const List& list = pair.list();
    return list.size() < 2 ? Most{"", 0} : Most{list[0].text(), list[1].integer()};
}
void draw_tile(Canvas& c, Rect at, const RecapCard::Tile& tile) {
    c.box(at, {.fill = {0.02f, 0.01f, 0.06f, 0.62f},
                  .edge = CardExport::readable(tile.color).alpha(0.55f),
                  .radius = 14,
                  .border = 2});
    line(c, at.at() + Vec2{18, 30}, tr(tile.caption), {.size = CAPTION_FS, .color = CAPTION_INK, .width = at.w - 36});
    line(c, at.at() + Vec2{18, 77}, tile.value, {.size = 44, .color = tile.color, .width = at.w - 36, .strong = true});
    line(c, at.at() + Vec2{18, at.h - 16}, tile.detail, {.size = 20, .color = CAPTION_INK, .width = at.w - 40});
}
}

std::vector<RecapCard::Tile> RecapCard::tiles_of(const Map& month) {
    const auto number = [&](const char* key) { return month[key].integer(); };
    const int online = number("online"), solo = number("solo"), fights = number("fights");
    const Most room = most_of(month["room"]), rival = most_of(month["rival"]), fighter = most_of(month["fighter"]),
               mode = most_of(month["mode"]);
    std::vector<std::string> games;
    if (online > 0) games.push_back(tr("%d online", online));
    if (solo > 0) games.push_back(tr("%d solo", solo));

    std::vector<Tile> tiles{{"GAMES", std::to_string(number("games")), join(games), Palette->NEON_CYAN}};
    const auto add = [&](bool earned, const char* caption, const std::string& value, const std::string& detail,
                         Color color) {
        if (earned) tiles.push_back({caption, value, detail, color});
    };
    add(online > 0, "WINS", std::to_string(number("wins")),
        tr("%d%% of online games", online ? 100.0 * number("wins") / online : 0), Palette->NEON_MAGENTA);
    add(number("streak") >= 2, "BEST STREAK", std::to_string(number("streak")), tr("wins in a row"),
        Palette->NEON_YELLOW);
    add(number("secs") >= 60, "TIME PLAYED", Playtime::text(number("secs")), "", GREEN);
    add(!room.name.empty(), "FAVOURITE ROOM", "#" + room.name,
        room.count == 1 ? tr("%d game", 1) : tr("%d games", room.count), Palette->NEON_PURPLE);
    add(rival.count >= 2, "TOP RIVAL", rival.name, tr("%d games together", rival.count), Palette->NEON_ORANGE);
    std::string fighter_name = fighter.name;
    std::replace(fighter_name.begin(), fighter_name.end(), '_', ' ');
    add(fights > 0 && !fighter.name.empty(), "PUGILOX", tr("%d won", number("fwins")),
        tr("of %d · mostly %s", fights, title_case(fighter_name)), Palette->NEON_MAGENTA);
    add(solo > 0 && !mode.name.empty(), "SOLO FAVOURITE", tr(mode.name),
        mode.count == 1 ? tr("%d run", 1) : tr("%d runs", mode.count), Palette->NEON_CYAN);
    add(number("lines") > 0, "LINES CLEARED", std::to_string(number("lines")), tr("in solo play"), GREEN);
    return tiles;
}

void RecapCard::draw(Canvas& c) const {
    const float wide = CardExport::SIZE.x;
    CardExport::ground(c, "", 0.6f, Palette->NEON_MAGENTA);
    line(c, {60, 104}, upper(tr("Your %s", tr(summary["month"].text()))),
        {.size = 62, .color = Palette->NEON_YELLOW, .width = wide - 350, .strong = true});
    const std::string where = tr("%s on Zelvarin", summary["year"].text());
    line(c, {60, 154}, nick.empty() ? where : where + "  ·  " + plain_text(nick),
        {.size = 28, .color = CardExport::bright(), .width = wide - 380});

    const auto tiles = tiles_of(summary);
    for (size_t i = 0; i < std::min(tiles.size(), MOST_TILES); ++i)
        draw_tile(c, {60 + float(i % 3) * 360, 196 + float(i / 3) * 146, 340, 128}, tiles[i]);
    line(c, {60, 514}, _unlocked(),
        {.size = 24, .color = Palette->NEON_YELLOW.mix(CardExport::bright(), 0.3f), .width = wide - 124});

    CardExport::logo(c, {wide - 268, 52, 220, 60});
    if (const std::string site = site_host(); !site.empty())
        line(c, {60, CardExport::SIZE.y - 50}, tr("Play free at %s", site),
            {.size = 24, .color = CAPTION_INK.mix(CardExport::bright(), 0.5f)});
}

std::string RecapCard::_unlocked() const {
    std::vector<std::string> names;
    for (const Value& pair : summary["achv"].list())
        if (pair.list().size() >= 2) names.push_back(tr(pair.list()[1].text()));
    if (names.empty()) return "";
    const size_t more = names.size() > MOST_NAMES ? names.size() - MOST_NAMES : 0;
    names.resize(names.size() - more);
    return tr("Unlocked: %s", join(names)) + (more ? "  " + tr("+%d more", more) : "");
}

void RecapCard::save(Owner* owner, std::function<void(std::string)> done, std::vector<std::string> folders) const {
    const std::string stem = "zelvarin-" + summary["key"].text("month") + "-" + CardExport::safe(nick);
    CardExport::save(owner, [this](Canvas& c) { draw(c); }, stem, std::move(done), std::move(folders));
}
