#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/connect/channel_list.h"
#include "ui/connect/connection.h"
#include "ui/fight/pugilox.h"
#include "ui/frame/display_settings.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/decor.h"
#include "ui/kit/popups.h"
#include "ui/kit/scenes/audio_viz.h"
#include "ui/kit/scrolling.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/composer.h"
#include "ui/lobby/friends.h"
#include "ui/lobby/lobby.h"
#include "ui/lobby/motd.h"
#include "ui/lobby/pm_convos.h"
#include "ui/lobby/room_notes.h"
#include "ui/lobby/roster.h"
#include "ui/lobby/search_bar.h"
#include "ui/lobby/winlist.h"
#include "ui/records/ranks.h"
#include "ui/records/records.h"

// ---- The chat

Control& Lobby::_add_chat(Control& to) {
    auto& home = to.add();   // keeps the chat's place while another screen has borrowed the chat
    home.set_min_size({260, 0});
    auto& panel = framed_panel(home, Palette->NEON_CYAN);
    _chat = panel;
    _chat_box = panel.box();
    _chat_home = home;
    if (!classic_chrome()) {   // the classic chat's white ground would cover nearly all of the spectrum
        auto& spectrum = panel.add<AudioViz>();
        spectrum.set_pointer(Pointer::ignore);
        _chat_spectrum = spectrum;
    }
    auto& lines = panel.add<Column>(6);
    _add_head(lines);
    notes->build_banners(lines);
    _main.motd->build_card(lines);
    _main.pm_convos->build_tabs(lines);
    search->build(lines);
    auto& pages = lines.add();
    pages.set_min_size({0, phone_lies_flat() ? 48 : phone_or(80, 140)});
    pages.expand();
    _main.chat->build(_main.pm_convos->build_pages(pages));
    notes->build_typing(lines);
    _main.pm_convos->build_reply(lines);
    _main.chat_composer->build(lines);
    if (has_tabs()) _add_controls(*(_chat_controls = lines.add<Column>(6)));
    add_panel_glow(panel, Palette->NEON_CYAN);
    return home;
}
void Lobby::lend_chat(Control& to) {
    if (!_chat) return;
    _chat->move_to(to);
    _chat_lent = true;
    _dress_chat();
}
void Lobby::take_chat_back() {
    if (!std::exchange(_chat_lent, false) || !_chat) return;
    _chat->move_to(*_chat_home);
    _dress_chat();
}
void Lobby::_dress_chat() {   // hides the head and the buttons while the chat is lent: the other screen has its own
    for (const Weak<Control>& part : {_chat_head, _chat_controls, _chat_spectrum})
        if (part) part->set_visible(!_chat_lent);
    Box box = *_chat_box;
    if (_chat_lent && !classic_chrome()) {
        box = card_box();
        box.fill = Palette->BG_PANEL.alpha(0.92f);
    }
    _chat->set_box(box);
    for (Control* part : _chat->children())
        if (dynamic_cast<PanelGlow*>(part)) part->set_visible(!_chat_lent);
    notes->refresh();
    _main.pm_convos->refresh();
}

void Lobby::_add_head(Control& to) {
    auto& head = to.add<Row>(8);
    _chat_head = head;
    _title = &head.add<MarqueeLabel>();
    _title->set_min_size({phone_or(104, 80), phone_or(24, 20)});
    _title->expand();
    Ink ink = strong_ink(phone_or(16, 14));
    ink.color = legible(Palette->NEON_PINK, Palette->BG_PANEL);
    _unread = &head.add<Label>(std::string(), ink);
    _main.chat->unread_changed.connect(_unread, [this] { _refresh_head(), _refresh_tabs(); });
    // Upright phones have no room for the rank beside icon tabs
    if (_layout != icon_tabs || !phone_is_upright()) _main.records->ratings->build_chip(head);
    _main.motd->build_button(head);
    _main.friends->build_button(head);
    _refresh_head();
}
void Lobby::_refresh_head() {
    const std::string way = is_phone() ? tr("two-finger tap") : tr("right-click");
    _title->setup(Net->channels.empty() || pads.count() > 0 ? tr("PARTYLINE") : tr("PARTYLINE  (%s for commands)", way),
        section_ink());
    const int unread = _main.chat->unread();
    _unread->set_text(unread > 0 ? fmt("● %d", unread) : std::string());
}

// ---- Lists

Control& Lobby::_add_players(Control& to) {
    auto& area = to.add<ScrollArea>();
    area.set_min_size({0, phone_or(60, 130)});
    style_scrollbar(area);
    attach_scroll_hint(area);
    _main.roster->build(area);
    return area;
}

Control& Lobby::_add_winlist(Control& to) {
    auto& area = to.add<ScrollArea>();
    style_scrollbar(area, BarShows::while_hovered);
    _winlist = &classic_scroll_box(area).add<RichText>(
        Markup(), Ink{.size = float(list_font_size()), .font = I18n->mono_font()});
    _winlist->set_overflow(Overflow::wrap);
    _winlist->set_selectable(true);
    select_by_long_press(*_winlist);
    return area;
}
void Lobby::_refresh_winlist() {
    if (_winlist) _winlist->set_markup(winlist_markup(Net->winlist_rows, Net->winrank));
}

Control& Lobby::_add_rooms(Control& to) {
    auto& holder = to.add();
    _main.channel_list->build(holder);
    return holder;
}

// ---- The room's buttons. The main button is solid, the others are outlined.

void Lobby::_add_controls(Control& to) {
    RoomControls& room = *_main.room_controls;
    const bool wide = has_tabs();   // layouts with tabs are wide enough for all main buttons in one line
    auto& blocks = to.add<Strip>(wide ? Strip::across : Strip::down, 8);
    const auto add_block = [&blocks, wide](Color c) -> Button& {
        auto& block = block_button(blocks, std::string(), c);
        block.set_min_size({0, phone_or(50, 0)});
        if (wide) block.expand(), block.set_overflow(Overflow::wrap);
        return block;
    };
    _ready = &add_block(Palette->NEON_CYAN);
    _ready->pressed.connect(&room, &RoomControls::toggle_ready);
    _start = &add_block(good_color());
    _start->pressed.connect(&room, &RoomControls::toggle_start);
    _ready_line = &add_wrapped(to, std::string(), small_ink(phone_or(14, 12)));
    _ready_line->set_align(Align::center);

    _main.pugilox->add_buttons(to);
    const bool one_line = wide && scene.size().x > scene.size().y;
    auto& grid = to.add<Grid>(one_line ? 5 : 2, Vec2{8, 8});
    const auto add = [&grid](Text text) -> Button& {
        auto& button = small_button(grid, std::move(text));
        Look look = small_look();
        look.ink.size = phone_or(15, 12);
        button.set_look(look);
        button.set_overflow(Overflow::wrap);
        float longest = 0;   // width of the longest word, which must not be broken
        for (const std::string& word : split(button.text(), ' '))
            longest = std::max(longest, look.ink.font.width(word, look.ink.size));
        button.set_min_size({button.min_width() + std::ceil(longest), phone_or(44, 32)});
        button.expand();
        return button;
    };
    add("VIEW FIELDS").pressed.connect(this, [this] { _main.screens->show_game(); });
    add("CHANGE TEAM").pressed.connect(this, &Lobby::ask_for_team);
    _seat = &add(std::string());
    _seat->pressed.connect(&room, &RoomControls::toggle_seat);
    add(std::string("ARCADE")).pressed.connect(this, [this] {   // opens this room in the arcade shell
        Settings->shell_ui = true;
        Settings->save_settings();
        _main.screens->show_room();
    });
    add("DISCONNECT").pressed.connect(_main.connection.get(), &Connection::ask_to_leave);
}

static void show_face(Button& button, const RoomControls::Face& face) {
    button.set_visible(face.shown);
    set_block_text(button, face.text);
    button.set_disabled(!face.enabled);
    button.set_tooltip(face.tooltip);
}
void Lobby::_refresh_controls() {
    const RoomControls& room = *_main.room_controls;
    show_face(*_ready, room.ready());
    show_face(*_start, room.start());
    show_face(*_seat, room.seat());
    const bool ready_first = room.ready().shown;
    _start->set_look(ready_first ? glass_look(good_color()) : block_look(good_color()));
    _ready->set_look(room.is_ready() ? glass_look(good_color()) : block_look(Palette->NEON_CYAN));
    _ready_line->set_visible(ready_first);
    _ready_line->set_text(room.ready_line());
    _refresh_head();
}

void Lobby::ask_for_team() {
    auto& dialog = _main.popups->make_dialog("CHANGE TEAM", Palette->NEON_PURPLE);
    add_wrapped(dialog.content(), "Team name (leave blank for none)", label_ink()).set_align(Align::center);
    auto& field = dialog.content().add<TextField>(plain_text(Net->team));
    field.set_hint("Team");
    field.set_max_length(MAX_TEAM);
    const auto set = [this, &dialog](const std::string& typed) {
        const std::string team = trim(typed);
        Net->send_team(team);
        Settings->team = team;
        Settings->save_settings();
        _main.chat->say(rich("[color=#bd93f9]*** Team set to: %s[/color]", team.empty() ? "(none)" : team));
        dialog.remove();
        _main.chat_composer->write_on();
    };
    field.submitted.connect(&dialog, set);
    dialog.button("SET TEAM", Palette->NEON_PURPLE).pressed.connect(&dialog, [set, &field] { set(field.text()); });
    dialog.button("CLEAR", Palette->TEXT_DIM).pressed.connect(&dialog, [set] { set({}); });
    if (!is_phone()) later(&field, [&field] { field.take_focus(); });
}
