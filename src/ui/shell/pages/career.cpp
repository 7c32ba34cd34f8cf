#include "core/settings.h"
#include "net/net.h"
#include "ui/connect/identify.h"
#include "ui/lobby/chat_avatar.h"
#include "ui/people/name_prompts.h"
#include "ui/people/people.h"
#include "ui/records/achievements.h"
#include "ui/records/playtime.h"
#include "ui/records/ranks.h"
#include "ui/records/records.h"
#include "ui/records/room_records.h"
#include "ui/shell/pages.h"

namespace {

struct Figure {
    std::string id{}, value{};                     // id: its caption
    bool operator==(const Figure&) const = default;
};

class CareerPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override;

private:
    std::vector<Figure> _figures() const;
};

std::vector<Figure> CareerPage::_figures() const {
    int games = 0, wins = 0;
    for (const RoomRecords::Mode& mode : main.records->rooms->mode_rows()) games += mode.games, wins += mode.wins;
    const int minutes = main.records->playtime->summary().total / 60;
    return {{"ONLINE GAMES", Achievements::with_commas(games)}, {"WINS", Achievements::with_commas(wins)}, {"SOLO GAMES", Achievements::with_commas(Settings->solo_games)},
        {"SOLO LINES", Achievements::with_commas(Settings->solo_lines_total)},
        {"DAY STREAK", std::to_string(Achievements::streak().days)}, {"PLAYED", minutes >= 60 ? fmt("%dh %02dm", minutes / 60, minutes % 60) : fmt("%dm", minutes)}};
}

Control* CareerPage::build(Control& head, Control& body) {
    add_head(head);
    auto& card = add_card(body).add<Row>(16);
    add_live(card, [] { return trim(Settings->nick); }, [](Control& to, const std::string& nick) { to.add<ChatAvatar>(nick, 64.f); });
    auto& words = text_column(card);
    auto& name = words.add<Label>(Text(), title_ink(24));
    name.set_overflow(Overflow::cut);
    follow(name, [] { return trim(Settings->nick); }, [&name](const std::string& nick) { name.set_text(nick.empty() ? tr("No name set") : nick); });
    auto& standing = words.add<Label>(Text(), strong_ink(14));
    follow(standing, [this] { return main.records->ratings->rating ? main.records->ratings->rating->rating : 0; }, [&standing](int rating) {
        Ink ink = strong_ink(14);
        if (rating > 0) ink.color = legible(rating_tier_color(rating), Palette->BG_PANEL);
        standing.set_ink(ink);
        standing.set_text(rating > 0 ? fmt("%s  ·  %d", rating_tier(rating), rating) : tr("No rating yet"));
    });
    auto& buttons = card.add<Strip>(shell.shape().stacked ? Strip::down : Strip::across, 8.f);
    buttons.place(Align::end, Align::center);
    row_button(buttons, "CHANGE NAME").pressed.connect(this, [this] { main.people->name_prompts->edit(); });
    row_button(buttons, "NICK PASSWORD").pressed.connect(this, [this] { main.identify->open_dialog(); });

    auto& grid = body.add<Grid>(shell.shape().stacked ? 2 : 3, Vec2{10, 10});
    fill_live(grid, [this] { return _figures(); }, [](Control& to, const Figure& figure) -> Control& {
        auto& tile = add_card(to);
        tile.expand();
        auto& lines = tile.add<Column>(2);
        lines.add<Label>(figure.value, title_ink(24));
        lines.add<Label>(tr(figure.id), small_ink(12));
        return tile;
    });
    return nullptr;
}

}

std::unique_ptr<Page> career_page(Shell& shell) { return std::make_unique<CareerPage>(shell); }
