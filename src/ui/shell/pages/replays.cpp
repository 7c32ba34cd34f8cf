#include "core/settings.h"
#include "game/replay.h"
#include "ui/connect/channel_cards.h"
#include "ui/records/records.h"
#include "ui/records/replay_list.h"
#include "ui/records/replays.h"
#include "ui/shell/pages.h"

namespace {

struct SavedGame {   // all that a card shows
    // id: the file's path; players: all names, for the search; channel: the room's name on the server
    std::string id{}, title{}, room{}, details{}, art{}, players{}, channel{};
    std::optional<bool> won{};
    bool starred = false, shared = false;
    bool operator==(const SavedGame&) const = default;

    static SavedGame of(const ReplayRecord&);
};

class ReplaysPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override;

private:
    static constexpr size_t MOST_ROOMS = 10;   // most rooms that get a chip; they fill two lines
    std::vector<SavedGame> _shown();
    std::vector<Chip> _chips();
    std::string _note();
    bool _narrow() const { return scene.size().x < 1000; }
    Control& _add_game(Control& to, const SavedGame&);
    void _open_menu(Button& more, const SavedGame&);

    Shared<std::vector<SavedGame>> _games{this, changed, [] {
                                              std::vector<SavedGame> games;
                                              for (const ReplayRecord& record : Replay->list())
                                                  games.push_back(SavedGame::of(record));
                                              return games;
                                          }};
    ListFilter _filter;
};

SavedGame SavedGame::of(const ReplayRecord& record) {
    SavedGame game{.id = record.path,
        .room = record.channel.empty() ? record.tag : ChannelCards::display_name(record.channel),
        .art = replay_art(record),
        .players = replay_label(record, false),
        .channel = record.channel,
        .won = record.won,
        .starred = record.fav,
        .shared = !record.web_url.empty()};
    std::set<std::string> others;
    std::string names;
    for (const auto& [seat, player] : record.players) {
        const std::string nick = plain_text(player.nick);
        if (seat == record.own_seat || !others.insert(nick).second) continue;
        if (others.size() <= 3) names += (names.empty() ? "" : ", ") + nick;
    }
    if (others.size() > 3) names += "…";
    game.title = others.empty() ? game.players : record.own_seat ? tr("You vs %s", names) : names;
    game.details =
        game.room + (game.room.empty() ? "" : "  ·  ") + replay_day(record) + "  ·  " + replay_length(record);
    return game;
}

std::vector<SavedGame> ReplaysPage::_shown() {
    std::vector<SavedGame> games;
    for (const SavedGame& game : _games()) {
        const bool fits = _filter.chip.empty() || (_filter.chip == "won" && game.won == true)
                       || (_filter.chip == "lost" && game.won == false) || (_filter.chip == "starred" && game.starred)
                       || _filter.chip == "in " + game.room;
        if (fits && _filter.finds({game.room, game.channel, game.players})) games.push_back(game);
    }
    return games;
}
std::vector<Chip> ReplaysPage::_chips() {
    std::vector<Chip> chips{{"won", tr("WON")}, {"lost", tr("LOST")}, {"starred", tr("★ STARRED")}};
    std::set<std::string> rooms;
    for (const SavedGame& game : _games())
        if (!game.room.empty()) rooms.insert(game.room);
    std::vector<Chip> each;
    for (const std::string& room : rooms) each.push_back({"in " + room, upper(room)});
    if (each.size() > (_narrow() ? 1 : MOST_ROOMS)) each = {{"rooms", tr("ROOM"), each}};
    chips.insert(chips.end(), each.begin(), each.end());
    return chips;
}
std::string ReplaysPage::_note() {
    const bool records = Settings->record_replays;
    if (_games().empty())
        return records
                 ? tr("No replays yet.\nOnline games are saved automatically — play or watch one, then come back here.")
                 : tr("Recording is off, so games aren't saved. Turn on Save replays in Settings, Gameplay.");
    if (_shown().empty())
        return trim(_filter.words).empty() ? tr("No replay matches that filter.") : tr("No replay matches that.");
    return records ? ""
                   : tr("Recording is off, so new games aren't saved. Turn on Save replays in Settings, Gameplay.");
}

Control* ReplaysPage::build(Control& head, Control& body) {
    Control& first = add_head(head, [this] { return _games().empty() ? "" : tr("%d saved", int(_games().size())); });
    auto& open = row_button(beside_tabs(head, first), "OPEN FILE");
    open.set_tooltip("Add a replay someone sent you");
    open.pressed.connect(this, [this] { main.records->replays->sharing.open_file(); });
    auto& filter = add_filter(head, _filter, [this] { return _chips(); }, "Find a player or room…");
    show_while(filter, [this] { return !_games().empty(); });

    add_live(
        body, [this] { return _note(); },
        [](Control& to, const std::string& note) {
            if (!note.empty()) add_note(to, note);
        });
    auto& grid = body.add<Grid>(shell.shape().single ? 1 : 2, Vec2{10, 10});
    fill_live(
        grid, [this] { return _shown(); },
        [this](Control& to, const SavedGame& game) -> Control& { return _add_game(to, game); });
    auto& foot = add_caption(body, tr("The last %d are kept. A starred one is kept for good.", ReplayFiles::KEPT));
    show_while(foot, [this] { return !_games().empty(); });
    return grid.child_count() > 0 ? grid.find("watch") : &open;
}

Control& ReplaysPage::_add_game(Control& to, const SavedGame& game) {
    const bool narrow = _narrow();
    const Color result = !game.won ? Palette->TEXT_DIM.alpha(0.3f) : *game.won ? good_color() : Palette->NEON_MAGENTA;
    auto& card = add_card(to, {8, 9, 10, 9});
    Box box = card.box();
    box.edge = result;
    box.border = {4, 1, 1, 1};
    card.set_box(box);
    card.expand();
    auto& line = card.add<Row>(10);
    auto& star = add_star(line, game.starred,
        game.starred ? Text("Starred: kept for good. Press to unstar")
                     : Text("Star it: kept when older replays are cleared out"));
    star.pressed.connect(&card, [game] { Replay->set_favorite(game.id, !game.starred); });
    if (!narrow) {   // a narrow card needs the room for its words
        auto& art = line.add<CardPicture>(game.art);
        art.set_min_size({56, 56});
    }
    auto& words = text_column(line);
    words.add<Label>(game.title, strong_ink(15)).set_overflow(Overflow::cut);
    auto& facts = words.add<Strip>(narrow ? Strip::down : Strip::across, narrow ? 2.f : 8.f);
    if (game.won) add_pill(facts, *game.won ? Text("WON") : Text("LOST"), result).place(Align::start, Align::center);
    add_wrapped(facts, game.details, quiet_ink(13)).expand();

    auto& watch = row_button(line, narrow ? "▶" : "▶  " + tr("WATCH"));
    watch.name = "watch";
    if (narrow) watch.set_min_size({46, press_height()});
    watch.pressed.connect(&card, [this, path = game.id] { main.records->replays->play(path); });
    auto& more = row_button(line, std::string("⋮"));
    more.name = "more " + game.id;
    more.set_tooltip("More: save a copy, share a link, delete");
    more.set_min_size({press_height(), press_height()});
    more.pressed.connect(&card, [this, &more, game] { _open_menu(more, game); });
    return card;
}
void ReplaysPage::_open_menu(Button& more, const SavedGame& game) {
    ReplaySharing& sharing = main.records->replays->sharing;
    SmallWindow menu = open_beside(more, main);
    menu.content.set_min_size({220, 0});
    add_menu_row(menu, {.text = "Save a copy", .act = [&sharing, path = game.id] { sharing.save_copy(path); }});
    add_menu_row(menu, {.text = game.shared ? Text("Copy link") : Text("Share link"),
                           .act = [&sharing, path = game.id] { sharing.share_link(path); }});
    auto& last = add_menu_row(menu, {.text = "Delete", .warns = true});
    press_twice(last, game.starred ? Text("Delete starred? Press again") : Text("Sure? Press again"),
        [&popup = menu.popup, path = game.id] {
            popup.remove();
            Replay->remove(path);
        });
}

}

std::unique_ptr<Page> replays_page(Shell& shell) { return std::make_unique<ReplaysPage>(shell); }
