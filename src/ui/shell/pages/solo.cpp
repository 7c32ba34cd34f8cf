#include "core/this_player.h"
#include "core/web_lite.h"
#include "game/episode.h"
#include "ui/help/tutorial_practice.h"
#include "ui/shell/pages.h"
#include "ui/solo/daily.h"
#include "ui/solo/solo_games.h"

namespace {

constexpr int MOST_STARS = 3;   // most stars for a mission

struct Tile {   // all that a card shows
    std::string id{}, note{};
    const SoloGame* game = nullptr;
    bool operator==(const Tile&) const = default;
};

class SoloPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override;

private:
    std::string _note(const SoloGame&);
    std::vector<Tile> _tiles(std::string_view group);
    Control& _add_tile(Control& to, const Tile&);
    Shared<std::vector<SoloTable>> _tables{this, changed, solo_tables};
};

std::string SoloPage::_note(const SoloGame& game) {
    if (game.id == "daily") return Daily::tile_note();
    if (game.id == "zodiac") return tr("%d of 12 defeated", std::clamp(this_player().zodiac_cleared, 0, 12));
    if (game.id == "palisar") {
        int stars = 0, all = 0;
        for (int episode = 0; episode < Episode::count(); ++episode)
            for (const Value& mission : Episode::episode(episode)["missions"].list()) {
                stars += this_player().episode_stars[mission["id"].text()].integer();
                all += MOST_STARS;
            }
        return tr("%d of %d stars", stars, all);
    }
    for (const SoloTable& table : _tables())
        if (table.id == game.id) return tr("Best %s", table.runs.front().score);
    return "";
}
std::vector<Tile> SoloPage::_tiles(std::string_view group) {
    std::vector<Tile> tiles;
    for (const SoloGame& game : solo_games())
        if (game.group == group) tiles.push_back({std::string(game.id), _note(game), &game});
    return tiles;
}

Control* SoloPage::build(Control& head, Control& body) {
    const int columns = shell.shape().stacked ? 1 : scene.size().x < 1000 ? 2 : 4;   // the groups have 4, 8 and 5 cards
    Control& first = add_head(head, [columns] { return columns == 4 ? tr("Just you, the board and the bots") : ""; });
    Control& line = beside_tabs(head, first);
    auto& lessons = row_button(line, "LESSONS");
    lessons.set_tooltip("Seven short lessons on a real board");
    lessons.pressed.connect(this, [this] { main.lessons->start(); });
    auto& options = row_button(line, "BOTS AND ROTATION");
    options.set_tooltip("Bot difficulty and speed, and how pieces turn in solo games");
    options.pressed.connect(this, [this] { shell.go("settings/gameplay"); });
    std::vector<std::string_view> groups;
    for (const SoloGame& game : solo_games())
        if (groups.empty() || groups.back() != game.group) groups.push_back(game.group);
    for (const std::string_view group : groups) {
        add_caption(body, tr(group));
        auto& grid = body.add<Grid>(columns, Vec2{10, 10});
        fill_live(
            grid, [this, group] { return _tiles(group); },
            [this](Control& to, const Tile& tile) -> Control& { return _add_tile(to, tile); });
    }
    return body.find("marathon");
}
Control& SoloPage::_add_tile(Control& to, const Tile& tile) {
    auto& card = to.add<Card>(tr(tile.game->title), tr(tile.game->blurb), tile.id);
    card.name = tile.id;
    card.expand();
    card.set_min_size({0, 116});
    card.set_note(tile.note, legible(Palette->NEON_CYAN, Palette->BG_PANEL));
    card.set_left_out(!WebLite::solo_out(tile.id).empty());
    card.pressed.connect(this, [this, id = tile.id] { open_solo_game(main, id); });
    return card;
}

}

std::unique_ptr<Page> solo_page(Shell& shell) { return std::make_unique<SoloPage>(shell); }
