#include "core/palette.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/toasts.h"
#include "ui/kit/kit.h"
#include "ui/kit/scrolling.h"
#include "ui/lobby/chat_log.h"
#include "ui/lobby/chat_rows.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/composer.h"
#include "ui/lobby/lobby.h"
#include "ui/lobby/pm_convo.h"
#include "ui/lobby/room_notes.h"
#include "ui/lobby/roster.h"
#include "ui/play/game_view.h"
#include "ui/play/round_flow.h"
#include "ui/shell/shell.h"
#include <cmath>

// ---- Opening and closing

PmConvos::Convo& PmConvos::_ensure(const std::string& nick) {
    if (Convo* const known = _find(person_key(nick))) {
        known->nick = nick;
        return *known;
    }
    constexpr size_t MOST = 50;   // a server may invent thousands of partners
    if (_convos.size() >= MOST) {
        const auto last = [this](const auto& convo) {
            return convo->key == _shown ? INFINITY : convo->lines.empty() ? 0 : convo->lines.back().time;
        };
        auto silent = _convos.begin();
        for (auto convo = silent; convo != _convos.end(); ++convo)
            if (last(*convo) < last(*silent)) silent = convo;
        close(std::string((*silent)->key));
    }
    _convos.push_back(std::make_unique<Convo>(nick));
    _build_page(*_convos.back());
    _refresh.ask();
    return *_convos.back();
}
void PmConvos::open(const std::string& nick) {
    if (!possible() || person_key(nick).empty()) return;
    const std::string key = _ensure(nick).key;
    // A round isn't left for a conversation
    const bool in_round = _main.game_view->showing() && _main.round->in_progress;
    if (!_main.screens->shows_room() && !in_round) _show_lobby();
    _shown = key;
    if (_main.lobby->has_tabs()) _main.lobby->show(Lobby::private_chats);
    else show(key);
    opened.emit();
    if (TextField* const field = _main.chat_composer->field(); field && !is_phone())
        later(field, [field] { field->take_focus(); });
}
void PmConvos::_show_lobby() {   // not by show_room(), which may open a round's result instead
    if (!shell_is_front()) return _main.screens->show_lobby();
    _main.shell->go("lobby");
    _main.screens->show(*_main.shell);
}
void PmConvos::close(const std::string& key) {
    const auto gone = std::find_if(_convos.begin(), _convos.end(), [&key](auto& convo) { return convo->key == key; });
    if (gone == _convos.end()) return;
    if ((*gone)->place) (*gone)->place->remove();
    _convos.erase(gone);
    if (_shown == key) _main.lobby->page() == Lobby::private_chats ? show_last() : show({});
    _main.roster->refresh();
    _refresh.ask();
}
void PmConvos::close_all() {
    for (const auto& convo : _convos)
        if (convo->place) convo->place->remove();
    _convos.clear();
    _main.toasts->hide_pm();
    show({});
}

void PmConvos::show(const std::string& key) {
    Convo* const convo = _find(key);
    _shown = convo ? key : "";
    _show_reply();
    if (!convo) _room_unread = 0;
    if (_room_page) _room_page->set_visible(!convo);
    if (_nobody) _nobody->set_visible(false);
    for (const auto& each : _convos)
        if (each->place) each->place->set_visible(each.get() == convo);
    if (convo) _come_into_sight(key);   // marks its messages as read, if the conversation is visible
    _main.chat_composer->show_partner(convo ? convo->nick : "");
    _main.lobby->notes->refresh();
    _main.roster->refresh();
    _refresh.ask();
}
void PmConvos::show_last() {   // the last open conversation, or else the first one
    show(_find(_shown) || _convos.empty() ? _shown : _convos[0]->key);
    if (!_convos.empty() || !_room_page) return;
    _room_page->set_visible(false);
    _nobody->set_visible(true);
}

// ---- Pages

Control& PmConvos::build_pages(Control& to) {
    _pages = to;
    auto& room = to.add();
    _room_page = room;
    auto& nobody =
        add_wrapped(to, "No private messages yet.\nTap a player's name to start one.", quiet_ink(phone_or(18, 14)));
    nobody.set_align(Align::center);
    nobody.set_margin({20, 0, 20, 0});
    nobody.set_visible(false);
    _nobody = nobody;
    for (const auto& convo : _convos) _build_page(*convo);
    later(&room, [this] { show(_shown); });   // later, when the controls around the pages are built
    return room;
}
void PmConvos::_build_page(Convo& convo) {
    if (!_pages) return;
    const ChatRows::Talk talk{
        convo.reactions, [this](const std::string& nick, const std::string& text) { _reply_to(nick, text); }, true};
    Control& place = classic_scroll_box(*_pages);
    convo.place = place;
    // Private conversations always follow the newest line
    if (Settings->modern_chat) convo.page = place.add<ChatRows>(_main, talk, [] { return true; }, 1.f);
    else convo.page = place.add<ChatLog>(_main, 1.f);
    place.shown_changed.connect(this, [this, key = convo.key] { _come_into_sight(key); });
    convo.page->set_redrawing(true);
    for (const ChatEntry& line : convo.lines) convo.page->add_entry(line);
    convo.page->set_redrawing(false);
    place.set_visible(convo.key == _shown);
}
void PmConvos::_come_into_sight(const std::string& key) {
    Convo* const convo = _find(key);
    if (!convo || !_on_screen(*convo) || std::exchange(convo->unread, 0) == 0) return;
    _main.toasts->hide_pm();
    _main.roster->refresh();
    _refresh.ask();
}

// ---- Tabs

void PmConvos::build_tabs(Control& to) {
    auto& area = to.add<ScrollArea>(ScrollArea::across);
    hide_scrollbar(area);
    area.set_min_size({0, phone_or(46, 34)});
    _tabs_area = area;
    _tabs = area.add<Row>(6);
    _refresh.ask();
}
void PmConvos::note_room_item() {
    if (_shown.empty()) return;
    ++_room_unread;
    _refresh.ask();
}
void PmConvos::_fill_tabs() {
    if (!_tabs) return;
    _main.lobby->refresh();
    _tabs_area->set_visible(
        !_convos.empty() && (!_main.lobby->has_tabs() || _main.lobby->page() == Lobby::private_chats));
    const std::string at = _tabs->contains(scene.focus()) ? scene.focus()->name : "";
    _tabs->clear();
    if (!_main.lobby->has_tabs()) _add_tab({}, tr("Partyline"), _room_unread, false);
    for (const auto& convo : _convos)
        _add_tab(
            convo->key, plain_text(convo->nick) + (convo->offline ? " " + tr("(offline)") : ""), convo->unread, true);
    if (Control* const same = at.empty() ? nullptr : _tabs->find(at)) same->take_focus();
    later(_tabs.get(), [this] {
        if (Control* const tab = _tabs->find("chat with " + _shown)) static_cast<ScrollArea&>(*_tabs_area).reveal(*tab);
    });
}
Button& PmConvos::_add_tab(const std::string& key, const std::string& text, int unread, bool closable) {
    const bool on = key == _shown;
    const Color cyan = Palette->NEON_CYAN, ink = on ? legible(Palette->BG_DEEP, cyan) : quiet_color();
    auto& tab = _tabs->add<Button>();
    Look look = chip_look();
    look.normal.box->inner = {12, 4, closable ? 6.f : 12.f, 4};
    if (on) look.normal.box->fill = look.normal.box->edge = cyan;
    look.hover = on ? look.normal : look.hover;
    tab.set_look(look);
    tab.name = "chat with " + key;
    tab.pressed.connect(this, [this, key] { show(key); });
    auto& row = tab.add<Row>(6);
    Ink words = strong_ink(phone_or(18, 14));
    words.color = ink;
    row.add<Label>(text, words);
    add_badge(row, unread, Palette->NEON_PINK);
    if (closable)
        flat_button(row, std::string("✕"), ink, phone_or(18, 13), "Close").pressed.connect(this, [this, key] {
            close(key);
        });
    return tab;
}

// ---- The chip above the field with the line that the player answers

void PmConvos::build_reply(Control& to) {
    auto& chip = to.add<Panel>(Box{.fill = Palette->BG_PANEL.alpha(0.96f),
        .edge = Palette->NEON_CYAN,
        .radius = 6,
        .border = {3, 1, 1, 1},
        .inner = {8, 3, 4, 3}});
    chip.set_visible(false);
    _reply_chip = chip;
    auto& row = chip.add<Row>(6);
    auto& words = row.add<RichText>(Markup(), quiet_ink(phone_or(16, 14)));
    words.set_overflow(Overflow::cut);
    words.expand();
    _reply_words = words;
    flat_button(row, std::string("✕"), quiet_color(), phone_or(20, 14), "Cancel reply").pressed.connect(this, [this] {
        if (Convo* const convo = _find(_shown)) convo->ours.quote = {};
        _show_reply();
    });
}
