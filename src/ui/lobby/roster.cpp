#include "ui/lobby/roster.h"
#include "base/clock.h"
#include "core/cosmetics.h"
#include "core/palette.h"
#include "game/fighters.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/frame/display_settings.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/taskbar_flash.h"
#include "ui/kit/kit.h"
#include "ui/lobby/chat_markup.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/entrances.h"
#include "ui/lobby/friends.h"
#include "ui/lobby/line_intake.h"
#include "ui/lobby/pm_convos.h"
#include "ui/people/people.h"
#include "ui/people/profile_card.h"
#include "ui/play/round_flow.h"
#include "ui/records/ranks.h"
#include "ui/records/seat_crest.h"
#include "ui/shell/pages/person.h"
#include "ui/shell/shell.h"

static constexpr int LONG_PRESS_MS = 450, INTRODUCTION_MS = 400;

Roster::Roster(MainScreen& main) : _main(main), _entrances(std::make_unique<Entrances>(main)) {
    Net->player_joined.connect(this, &Roster::_on_joined);
    Net->player_left.connect(this, &Roster::_on_left);
    Net->player_moved.connect(this, &Roster::_on_moved);
    Net->player_away.connect(this, [this](int seat, bool on, const std::string& why) {
        if (on) _away[seat] = why;
        else _away.erase(seat);
        refresh();
    });
    const auto forget = [this] {
        _came_ms = now_ms();
        _away.clear();
        refresh();
    };
    Net->logged_in.connect(this, forget);
    Net->disconnected.connect(this, forget);
    Net->channel_changed.connect(this, forget);
    const auto follow = [this](auto&... signals) { (signals.connect(this, [this] { refresh(); }), ...); };
    follow(Net->player_team, Net->flair_changed, Net->rating_pip, Net->vs_char_changed, Net->vs_title_changed,
        Net->spectate_state, Net->spectators_changed, Net->ready_state, main.round->changed);
}
Roster::~Roster() = default;

// ---- Players who come and go

void Roster::_on_joined(int seat, const std::string& nick) {
    if (now_ms() - _came_ms >= INTRODUCTION_MS) {
        _main.chat->say(Markup{"→  "} + rich("[b]%s[/b] has joined the game", plain_text(nick)), Tone::join);
        if (seat != Net->our_slot) _main.taskbar->flash();
    }
    _main.pm_convos->set_online(nick, true);
    _entrances->on_joined(seat, nick);
    refresh();
}
void Roster::_on_left(int seat, const std::string& nick) {
    _away.erase(seat);
    _main.chat->say(Markup{"←  "} + rich("[b]%s[/b] has left the game", plain_text(nick)), Tone::leave);
    _main.taskbar->flash();
    _main.pm_convos->set_online(nick, false);
    _entrances->on_left(seat, nick);
    refresh();
}
void Roster::_on_moved(int seat, const std::string& nick, const std::string& room) {
    _away.erase(seat);
    _main.chat->say(
        Markup{"⇢  "} + rich("[b]%s[/b] joined channel %s", plain_text(nick), plain_text(room)), Tone::join);
    if (seat != Net->our_slot) _main.taskbar->flash();
    _main.pm_convos->set_online(nick, false);
    refresh();
}

// ---- The list

void Roster::build(Control& holder, bool roomy) {
    auto& list = holder.add<Column>(2);
    if (!roomy) list.set_margin({0, 0, phone_or(18, 12), 0});   // leaves room for the scroll bar
    _places.push_back({list, roomy});
    _fill();
}
void Roster::_fill() {
    std::erase_if(_places, [](const Place& place) { return !place.list; });
    for (const Place& place : std::vector(_places)) {
        _list = place.list.get();
        _roomy = place.roomy;
        _fill_list();
    }
}
void Roster::_fill_list() {
    const Control* const focus = scene.focus();
    const std::string at = focus && _list->contains(focus) ? focus->name : "";
    _list->clear();
    std::map<int, SeatPlayer> seats = Net->server_table().players;
    const Table& table = Net->server_table();
    if (table.our_slot > 0 && !table.is_spectating) seats.try_emplace(table.our_slot);
    for (const auto& [seat, player] : seats) _add_seat(seat);
    _add_watchers();
    if (Control* const same = at.empty() ? nullptr : _list->find(at)) same->take_focus();
}

static Markup colored(std::string_view words, std::string_view hex) {
    return {fmt("[color=#%s]%s[/color]", hex, words)};
}

void Roster::_add_seat(int seat) {
    const Table& table = Net->server_table();
    const auto found = table.players.find(seat);
    const SeatPlayer player = found == table.players.end() ? SeatPlayer() : found->second;
    const bool own = seat == table.our_slot, away = _away.contains(seat);
    std::string nick = own ? own_nick() : player.nick;
    const bool named = !trim(plain_text(nick)).empty();
    if (!named) nick = fmt("P%d", seat);

    auto& row = _list->add<Button>();
    row.name = fmt("seat %d", seat);
    Look look = row_look(own);
    look.normal.box->inner = look.hover.box->inner = look.pressed.box->inner =
        _roomy ? Sides(4, 8, 10, 8) : Sides(4, 5, 6, 5);
    row.set_look(look);
    if (_roomy) row.set_min_size({0, phone_or(54, 46)});   // as high as rows that have a button for messages
    if (away) row.set_tooltip(plain_text(_away[seat]));
    auto& line = row.add<Row>(_roomy ? 12.f : 7.f);
    auto& bar = line.add<Panel>(Box{.fill = Palette->player_accent(seat), .radius = 2});
    bar.set_min_size({4, 0});
    const float size = float(list_font_size());
    line.add<Label>(std::to_string(seat), quiet_ink(size - 2));

    if (!_roomy && Net->ready_available && !_main.round->in_progress) {
        const auto ready = Net->ready_map.find(seat);
        const Color sign = ready == Net->ready_map.end() ? CLEAR
                         : ready->second                 ? good_color()
                                                         : Palette->TEXT_DIM.alpha(0.45f);
        auto& dot = line.add<Panel>(Box{.fill = sign,
            .glow = sign.alpha(ready != Net->ready_map.end() && ready->second ? 0.5f : 0),
            .radius = 5,
            .glow_size = 5});
        dot.set_min_size({9, 9});
        dot.place(Align::start, Align::center);
    }

    auto& words = line.add<Column>(0);
    words.expand();
    words.place(Align::fill, Align::center);
    const Color color = away ? quiet_color().alpha(0.7f)
                      : own  ? good_color()
                             : legible(Palette->player_accent(seat), Palette->BG_PANEL);
    words.add<RichText>(_signed_name(seat, nick, color, int(size)), Ink{.size = size, .color = color})
        .set_overflow(Overflow::cut);
    std::string about = trim(plain_text(own ? Net->team : player.team));
    if (const std::string record = _roomy && !own && !player.cpu ? record_against(nick) : ""; !record.empty())
        about += (about.empty() ? "" : "  ·  ") + record;
    if (!about.empty()) words.add<Label>(about, small_ink(phone_or(14, 12))).set_overflow(Overflow::cut);

    if (!own && Net->is_native() && named) add_badge(line, _main.pm_convos->unread(nick), Palette->NEON_PINK);
    if (_roomy) _add_marks(line, seat, nick);
    for (Control* part : line.children())   // the parts show their tooltips, but leave a press to the row
        if (!dynamic_cast<Button*>(part)) part->set_pointer(Pointer::pass);

    // The arcade shell has a page for every player. The classic lobby opens a card, which only native servers can fill
    if (named && (_roomy || _main.pm_convos->possible())) _open_by(row, seat, nick);
    else row.set_cursor(Cursor::arrow);
}
Markup Roster::_signed_name(int seat, const std::string& nick, Color color, int size) const {
    const Table& table = Net->server_table();
    const bool own = seat == table.our_slot, away = is_away(seat);
    const auto flair = table.flair.find(seat);
    const std::string style(
        own ? Cosmetics->name_style()
            : std::string(id_at(CosmeticStore::NAME_STYLES, flair == table.flair.end() ? 0 : flair->second.style)));
    Markup name = Markup{"[b]"} + name_markup(nick, away ? "none" : style, color.hex(), size);
    if (own) name += Markup{" "} + rich("%s", tr("(you)"));
    name += chat_badges(seat) + (_roomy ? Markup() : rank_pip(seat));
    if (!own && _main.friends->has(nick))
        name += colored("\u00a0★", legible({1, 0.82f, 0.4f}, Palette->BG_PANEL, 3).hex());
    if (away && !_roomy) name += colored("\u00a0\u00a0💤", "7a7a90");
    if (!own && Net->is_native() && _main.chat->is_muted(nick)) name += colored("\u00a0\u00a0🔇", "8a8a8a");
    return name + Markup{"[/b]"};
}
void Roster::_open_by(Button& row, int seat, const std::string& nick) {
    if (_roomy) {
        row.pressed.connect(&row, [this, nick] { _main.shell->go("who/" + trim(plain_text(nick))); });
        return;
    }
    row.input.connect(&row, [this, &row, seat](Event& e) {
        if (e.kind != Event::press || e.button != 2) return;
        e.used = true;
        _main.people->profile_card->show_card(seat, row.rect_in(_main).at() + row.pointer_at());
    });
    auto& since = row.attach<int64_t>(0);
    row.went_down.connect(&row, [&since] { since = now_ms(); });
    row.pressed.connect(&row, [this, &row, &since, seat] {
        const Rect at = row.rect_in(_main);
        _press(seat, scene.steering() ? at.center() : at.at() + row.pointer_at(), int(now_ms() - since));
    });
}
void Roster::_add_marks(Control& line, int seat, const std::string& nick) {
    const Table& table = Net->server_table();
    const bool own = seat == table.our_slot, cpu = Net->is_cpu(seat);
    if (cpu) add_pill(line, std::string("CPU"), Palette->NEON_CYAN);
    if (table.versus_mode && !table.fighter_of(seat).empty()) _add_fighter(line, seat);
    if (SeatCrest::badge(seat))
        line.add<SeatCrest>(seat, SeatCrest::Style{.width = 20, .letter = 12, .label = SeatCrest::in_tooltip})
            .place(Align::center, Align::center);
    const auto ready = Net->ready_map.find(seat);
    if (_away.contains(seat)) add_pill(line, "AWAY", warn_color());
    else if (Net->ready_available && !_main.round->in_progress) {
        const bool wide = scene.size().x >= 380;   // a narrow row has no room for more than the name
        if (ready != Net->ready_map.end() && ready->second)
            add_pill(line, wide ? Text("READY") : Text(std::string("✓")), good_color());
        else if (wide) line.add<Label>("not ready", quiet_ink(13));
    }
    if (own || cpu || !_main.pm_convos->possible()) return;
    auto& write = small_button(line, std::string());
    write.name = fmt("write %d", seat);
    write.set_tooltip(tr("Message %s", plain_text(nick)));
    write.set_min_size({phone_or(42, 36), phone_or(38, 30)});
    write.place(Align::center, Align::center);
    set_sign(write, "mail", 17);
    write.pressed.connect(this, [this, nick] { _main.pm_convos->open(nick); });
}
void Roster::_add_fighter(Control& line, int seat) {   // adds the fighter whose title the player has earned
    const Table& table = Net->server_table();
    const std::string fighter = table.fighter_of(seat);
    const auto told = table.vs_titles.find(seat);
    const int tier = seat == table.our_slot        ? Fighters::own_mastery(fighter).tier
                   : told == table.vs_titles.end() ? 0
                                                   : told->second;
    const Mastery earned = Fighters::mastery_of_tier(fighter, tier);
    if (tier == 0) return void(add_pill(line, Fighters::name(fighter), Palette->NEON_YELLOW));
    add_pill(line, upper(earned.title), Palette->NEON_YELLOW)
        .set_tooltip(tr("%d+ wins with %s", earned.wins, Fighters::name(fighter)));
}
// A short tap on a phone opens a private conversation. Any other press opens the player's card.
void Roster::_press(int seat, Vec2 at, int held_ms) {
    if (is_phone() && seat != Net->our_slot && held_ms < LONG_PRESS_MS)
        _main.pm_convos->open(_main.chat->lines->nick_of(seat));
    else _main.people->profile_card->show_card(seat, at);
}

void Roster::_add_watchers() {
    if (Net->spectators.empty()) return;
    std::string names;
    for (const std::string& nick : Net->spectators) names += (names.empty() ? "" : ", ") + plain_text(nick);
    auto& line = add_wrapped(
        *_list, fmt("👁 %d %s: %s", int(Net->spectators.size()), tr("watching"), names), quiet_ink(phone_or(14, 12)));
    line.set_margin({14, 6, 0, 0});
}
