#include "ui/lobby/lobby.h"
#include "core/palette.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/connect/channel_list.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/decor.h"
#include "ui/kit/kit.h"
#include "ui/kit/scrolling.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/composer.h"
#include "ui/lobby/pm_convos.h"
#include "ui/lobby/room_notes.h"
#include "ui/lobby/search_bar.h"

static constexpr float GAP = 16, FOLDED = 30;

Lobby::Lobby(MainScreen& main)
    : notes(std::make_unique<RoomNotes>(main)), search(std::make_unique<SearchBar>(main)), _main(main) {
    const auto follow = [this](auto&... signals) { (signals.connect(this, [this] { _refresh.ask(); }), ...); };
    follow(main.room_controls->changed, main.channel_list->changed, Net->channel_changed, Net->channel_list,
        Net->state_changed, Net->logged_in);
    Net->winlist.connect(this, [this] { _refresh_winlist(); });
    Net->winrank_changed.connect(this, [this] { _refresh_winlist(); });
    // The server has told the kind of its lobby
    Net->vs_lobby_changed.connect(this, [this] { _refresh_winlist(); });
    Net->disconnected.connect(this, [this] { _refresh_winlist(); });
}
Lobby::~Lobby() = default;

float Lobby::scale() const {
    if (!is_phone() || phone_is_upright()) return menu_scale();
    return Settings->partyline_style == tabs_below ? 1.9f : 1.15f;
}
bool Lobby::fits_window() const { return phone_is_upright() == _upright; }
Lobby::Layout Lobby::_wanted_layout() {
    const int saved = Settings->partyline_style;
    const Layout chosen = saved >= columns && saved <= icon_tabs ? Layout(saved) : columns;
    return phone_is_upright() && chosen < tabs_below ? tabs_below : chosen;
}
bool Lobby::_has_rooms() const {
    return !no_channels && (Net->is_multichannel || Net->server_has_rooms || !Net->channels.empty());
}

void Lobby::build(Control& panel) {
    const Page open = !_main.pm_convos->shown().empty() ? private_chats : has_tabs() ? _page : room_chat;
    std::fill(std::begin(_areas), std::end(_areas), nullptr);
    std::fill(std::begin(_tabs), std::end(_tabs), nullptr);
    _standings = _rail = _people = nullptr;
    _outer = _inner = nullptr;
    _chat_lent = false;   // a screen that has borrowed the chat will ask for it again
    _page = room_chat;
    _fold = nullptr;
    _server = _address = nullptr;

    auto& room = panel.add();
    room.set_margin(is_phone() ? Sides{10, 8, 10, 8} : Sides{52, 40, 52, 40});
    _layout = _wanted_layout();
    _upright = phone_is_upright();
    if (_layout == grouped) _build_grouped(room);
    else if (has_tabs()) _build_tabbed(room, open);
    else _build_columns(room);
    _refresh_winlist();
    _refresh_controls();
    _refresh_rooms();
    _refresh_tabs();
}

void Lobby::opened() {
    if (Net->is_connected_to_server()) _main.channel_list->refresh();
    _refresh.ask();
    if (pads.count() > 0) {
        if (Button* const first = _ready->visible() ? _ready : _start; takes_focus(*first)) first->take_focus();
    } else if (!is_phone() && _main.chat_composer->field()) _main.chat_composer->field()->take_focus();
}
bool Lobby::back() {
    if (search->close()) return true;
    if (_main.pm_convos->shown().empty()) return false;
    show_room_chat();
    return true;
}
void Lobby::show_room_chat() {
    if (has_tabs()) show(room_chat);
    else if (!_main.pm_convos->shown().empty()) _main.pm_convos->show({});
}

// ---- Three columns

void Lobby::_build_columns(Control& to) {
    auto& row = to.add<Row>(GAP);
    _add_chat(row).expand(3);
    auto& side = row.add<Column>(12);
    side.set_min_size({phone_or(280, 240), 0});
    side.expand();
    auto& panel = framed_panel(side, Palette->NEON_CYAN);
    panel.expand();
    auto& lines = panel.add<Column>(8);
    lines.add<Label>("PLAYERS", section_ink());
    _add_players(lines).expand();
    add_panel_glow(panel, Palette->NEON_CYAN);
    _add_controls(side.add<Panel>(panel_box(12)).add<Column>(8));
    _add_standings(row);
}

void Lobby::_add_standings(Control& to) {
    auto& panel = framed_panel(to, Palette->NEON_YELLOW);
    _standings = &panel;
    auto& lines = panel.add<Column>(8);
    auto& head = lines.add<Row>(4);
    _fold = &flat_button(head, std::string("»"), Palette->TEXT_BRIGHT, phone_or(32, 20), "Collapse / expand");
    _fold->pressed.connect(this, [this] { _fold_standings(!_folded); });
    for (const Page page : {winlist, rooms}) {
        auto& tab = add_tab(head, page == winlist ? Text("WINLIST") : Text("CHANNELS"), true);
        tab.toggled.connect(this, [this, page](bool on) {
            if (on) _show_standings(page);
        });
        _tabs[page] = &tab;
    }
    _areas[winlist] = &_add_winlist(lines);
    _areas[rooms] = &_add_rooms(lines);
    for (const Page page : {winlist, rooms}) _areas[page]->expand();
    add_panel_glow(panel, Palette->NEON_YELLOW);
    _tabs[winlist]->set_on(true);
    _page = winlist;
    _fold_standings(_folded);
}
void Lobby::_fold_standings(bool folded) {
    _folded = folded;
    _fold->set_text(std::string(folded ? "«" : "»"));
    _standings->set_min_size({folded ? FOLDED : phone_or(240, 250), 0});
    _standings->expand(folded ? 0 : 1);
    _show_standings(_page);
}
void Lobby::_show_standings(Page page) {
    _page = page;
    for (const Page each : {winlist, rooms}) {
        _areas[each]->set_visible(!_folded && each == page);
        _tabs[each]->set_visible(!_folded && (each == winlist || _has_rooms()));
    }
}

// ---- Rooms, chat and everything else, with bars to drag between them

void Lobby::_build_grouped(Control& to) {
    _outer = &to.add<Split>();
    auto& rail = framed_panel(*_outer, Palette->NEON_PURPLE);
    _rail = &rail;
    rail.set_min_size({phone_or(230, 200), 0});
    rail.expand(1);
    auto& lines = rail.add<Column>(8);
    _server = &lines.add<Label>(std::string(), section_ink());
    _address = &lines.add<Label>(std::string(), small_ink(phone_or(15, 12)));
    for (Label* label : {_server, _address}) label->set_overflow(Overflow::cut);
    Ink caption = small_ink(phone_or(15, 12));
    caption.color = legible(Palette->NEON_PURPLE, Palette->BG_PANEL);
    lines.add<Label>("CHANNELS", caption);
    _add_rooms(lines).expand();
    add_panel_glow(rail, Palette->NEON_PURPLE);

    _inner = &_outer->add<Split>();
    _inner->expand(4.8f);
    _add_chat(*_inner).expand(2.6f);
    auto& panel = framed_panel(*_inner, Palette->NEON_CYAN);
    panel.set_min_size({phone_or(240, 220), 0});
    _people = &panel;
    auto& column = panel.add<Column>(8);
    auto& tabs = column.add<Row>(6);
    auto& lists = column.add();
    lists.set_min_size({0, 120});
    lists.expand();
    Control* const pages[] = {&_add_players(lists), &_add_winlist(lists)};
    pages[1]->set_visible(false);
    for (int i = 0; i < 2; ++i) {
        auto& tab = add_tab(tabs, i == 0 ? Text("Players") : Text("Winlist"), !is_phone());
        tab.expand();
        tab.set_on(i == 0);
        tab.toggled.connect(pages[i], [page = pages[i]](bool on) { page->set_visible(on); });
    }
    _add_controls(column);
    add_panel_glow(panel, Palette->NEON_CYAN);

    for (auto [split, kept] :
        {std::pair{_outer, &Settings->modern_rail_split}, {_inner, &Settings->modern_rcol_split}}) {
        split->set_offset(float(*kept));
        split->moved.connect(this, [kept = kept](float offset) {
            *kept = int(std::lround(offset));
            Settings->save_settings_soon();
        });
    }
}
void Lobby::_refresh_rooms() {
    if (_standings) _show_standings(_has_rooms() ? _page : winlist);
    if (!_rail) return;
    _rail->set_visible(_has_rooms());
    _people->expand(_has_rooms() ? 1.f : 0.f);   // without a list of rooms, the chat gets its width
    _server->set_text(Net->mode.empty() ? tr("SERVER") : upper(Net->mode));
    _address->set_text(Settings->last_host.empty() ? tr("Not connected") : Settings->last_host);
}

// ---- One part at a time, with tabs

static constexpr struct {
    const char *icon, *name;
} PAGE_NAMES[] = {{"💬", "Chat"}, {"👥", "Players"}, {"✉", "PMs"}, {"🏆", "Winlist"}, {"#", "Channels"}};

void Lobby::_build_tabbed(Control& to, Page open) {
    const bool rail = _layout == icon_tabs;
    auto& strip = to.add<Strip>(rail ? Strip::across : Strip::down, rail ? 8 : 6);
    auto& pages = strip.add();
    pages.expand();
    pages.set_clip(true, 8);
    auto& bar = strip.add<Strip>(rail ? Strip::down : Strip::across, 6);
    if (_layout != tabs_below) bar.move_to(strip, 0);

    auto& chat = _add_chat(pages);
    _areas[room_chat] = _areas[private_chats] = &chat;
    const auto frame = [&pages](Color accent) -> Panel& {
        auto& panel = framed_panel(pages, accent);
        add_panel_glow(panel, accent);
        return panel;
    };
    _add_players(*(_areas[players] = &frame(Palette->NEON_CYAN)));
    _add_winlist(*(_areas[winlist] = &frame(Palette->NEON_YELLOW)));
    _add_rooms(*(_areas[rooms] = &frame(Palette->NEON_PURPLE)));

    for (int i = 0; i < PAGES; ++i) {
        auto& tab = add_tab(bar, std::string());
        Look look = tab_look();
        look.ink.size = rail ? phone_or(28, 20) : phone_is_upright() ? 14 : phone_or(18, 14);
        if (phone_is_upright())
            for (Look::State* state : {&look.normal, &look.hover, &look.pressed, &look.disabled}) state->box->inner = 4;
        tab.set_look(look);
        tab.set_tooltip(tr(PAGE_NAMES[i].name));
        // wrapped: the icon stands above its word
        tab.set_overflow(phone_is_upright() ? Overflow::wrap : Overflow::cut);
        tab.set_min_size(rail ? Vec2{phone_or(76, 56), phone_or(64, 48)} : Vec2{0, phone_or(58, 0)});
        if (!rail) tab.expand();
        tab.toggled.connect(this, [this, i](bool on) {
            if (on) show(Page(i));
        });
        _tabs[i] = &tab;
    }
    show(open);
}
void Lobby::show(Page page) {
    if (!has_tabs() || !_tabs[page]) return;
    _page = page;
    for (Control* area : _areas) area->set_visible(area == _areas[page]);
    _tabs[page]->set_on(true);
    if (page == room_chat) _main.pm_convos->show({});
    if (page == private_chats) _main.pm_convos->show_last();
    _refresh_tabs();
}
void Lobby::_refresh_tabs() {
    if (!has_tabs() || !_tabs[room_chat]) return;
    for (int i = 0; i < PAGES; ++i) {
        const int count = i == room_chat && _page != room_chat ? _main.chat->unread()
                        : i == private_chats                   ? _main.pm_convos->unread()
                                                               : 0;
        std::string text = PAGE_NAMES[i].icon;
        if (_layout != icon_tabs) text += " " + tr(PAGE_NAMES[i].name) + (count > 0 ? fmt(" (%d)", count) : "");
        else if (count > 0) text += fmt(" %d", count);
        _tabs[i]->set_text(text);
    }
    _tabs[rooms]->set_visible(_has_rooms());
}
