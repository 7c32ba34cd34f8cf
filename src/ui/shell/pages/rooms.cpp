#include "core/this_player.h"
#include "core/web_lite.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/connect/channel_browser.h"
#include "ui/connect/host_game.h"
#include "ui/frame/server_links.h"
#include "ui/shell/pages.h"
#include "ui/shell/pages/in_parts.h"
#include "ui/shell/pages/room_row.h"

namespace {

class RoomsPage : public Page {
public:
    explicit RoomsPage(Shell& shell) : Page(shell) {
        fresh = {"Refreshing rooms…", [this] { _ask(); }};
    }
    Control* build(Control& head, Control& body) override;
    void opened() override {
        if (Net->is_connected_to_server()) _ask();
    }

private:
    void _ask() {
        shell.ask_rooms();
        if (Net->is_connected_to_server()) Net->request_channel_users();
    }
    void _add_empty(Control& to);
    std::vector<RoomRow> _shown(bool active);
    bool _matches(const RoomRow&) const;
    std::string _note();

    Shared<std::vector<RoomRow>> _rooms{this, changed, [this] { return room_rows(main, _unfolded); }};
    ListFilter _filter;
    InParts _parts{shell};
    bool _empty_open = false;
    std::set<std::string> _unfolded;   // keys of rooms
    std::vector<RoomRow> _last[2];     // as the page shows them: those without players, and the others
};

std::vector<Chip> chips() {
    return {{"", tr("ALL")}, {"busy", tr("HAS PLAYERS")}, {"starred", is_phone() ? "★" : tr("★ STARRED")},
        {"type", tr("TYPE"),
            {{"classic", tr("Classic")}, {"specials", tr("Specials")}, {"fast", tr("Fast")}, {"cpu", tr("vs CPU")},
                {"other", tr("Other")}, {"played", tr("Played before")}}}};
}
bool RoomsPage::_matches(const RoomRow& row) const {
    if (!_filter.finds({row.id, row.title})) return false;
    if (_filter.chip == "busy") return row.players > 0;
    if (_filter.chip == "starred") return row.starred;
    if (_filter.chip == "played") return !row.history.empty();
    return _filter.chip.empty() || row.is(_filter.chip);
}
std::vector<RoomRow> RoomsPage::_shown(bool active) {
    std::vector<RoomRow> rows;
    for (const RoomRow& row : _rooms())
        if (row.active == active && _matches(row)) rows.push_back(row);
    if (shell.is_aimed_at()) rows = in_old_places(_last[active], rows);
    return _last[active] = rows;
}

std::string RoomsPage::_note() {   // shown when no room with players is listed
    if (_rooms().empty())
        return Net->is_connected_to_server()
                 ? tr("Fetching this server's rooms. A server with a single room lists none: you are in it.")
             : main.links->home_server().host.empty()
                 ? tr("Connect to a server to see its rooms.")
                 : tr("Connect to a server to see its rooms. Quick Match will pick one for you.");
    if (!_shown(true).empty()) return {};
    if (!_filter.narrows())
        return tr(
            "No games going right now. Open an empty room below and others will find you - or press Quick Match.");
    if (!_shown(false).empty())
        return tr("Nobody is playing in a room that matches yet. The matches are below, under EMPTY ROOMS.");
    if (_filter.chip == "starred" && this_player().starred_rooms.empty())
        return tr("No starred rooms yet. Press ☆ beside a room to star it.");
    return tr("No room matches that. Clear the filter to see all %d.", int(_rooms().size()));
}

Control* RoomsPage::build(Control& head, Control& body) {
    _parts.begin();
    for (auto& rows : _last) rows.clear();
    auto& line = add_head(head);
    const auto add = [&line](Text text, Text hint) -> Button& {
        auto& button = row_button(line, std::move(text));
        button.set_tooltip(std::move(hint));
        return button;
    };
    if (!shell.shape().slim)
        add("CARD BROWSER", "The classic channel picker, with art and per-room stats.").pressed.connect(this, [this] {
            main.channel_browser->open();
        });
    add("REFRESH", "Ask the server for the room list again").pressed.connect(this, [this] { shell.renew(); });
    add_filter(head, _filter, chips, "Find a room…");

    auto& list = body.add<Column>(8);
    add_live(
        list, [this] { return std::pair(_note(), Net->is_connected_to_server()); },
        [this](Control& to, const auto& now) {
            const auto& [note, connected] = now;
            if (note.empty()) return void(add_caption(to, "ACTIVE GAMES"));
            Control& card = add_note(to, note);
            if (connected) return;
            auto& ways = card.add<Flow>(Vec2{10, 8});
            row_button(ways, "QUICK MATCH", true).pressed.connect(this, [this] { shell.quick_match(); });
            add_way_to_servers(ways, shell);
            if (WebLite::solo_out("host").empty())
                row_button(ways, "HOST A GAME").pressed.connect(this, [this] { main.host_game->open_dialog(); });
        });
    add_list(
        list, [this] { return _parts.of(_shown(true)); },
        [this](Control& to, const RoomRow& row) -> Control& { return add_room_row(to, row, shell, _unfolded); });
    _add_empty(body);
    const std::vector<RoomRow> rows = _shown(true);
    // The focus goes to JOIN, not to the star before it
    return rows.empty() ? nullptr : body.find("join " + rows[0].id);
}

void RoomsPage::_add_empty(Control& to) {
    auto& bar = to.add<Button>();
    bar.name = "empty_rooms";
    Look look = small_look();
    look.ink.size = 13;
    bar.set_look(look);
    bar.set_align(Align::start);
    bar.set_min_size({0, 38});
    const auto open = [this] { return _empty_open || !trim(_filter.words).empty(); };
    add_list(
        to, [this, open] { return open() ? _parts.of(_shown(false)) : std::vector<RoomRow>(); },
        [this](Control& to, const RoomRow& row) -> Control& { return add_room_row(to, row, shell, _unfolded); });
    follow(
        bar, [this, open] { return std::pair(int(_shown(false).size()), open()); },
        [&bar](const auto& now) {
            bar.set_text((now.second ? "▾   " : "▸   ") + tr("EMPTY ROOMS  (%d)", now.first));
            bar.set_visible(now.first > 0);
        });
    bar.pressed.connect(this, [this] {
        _empty_open = !_empty_open;
        shell.refresh();
    });
}

}

std::unique_ptr<Page> rooms_page(Shell& shell) { return std::make_unique<RoomsPage>(shell); }
