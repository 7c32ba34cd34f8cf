#include "ui/lobby/room_notes.h"
#include "base/clock.h"
#include "core/effects.h"
#include "core/looks.h"
#include "core/palette.h"
#include "net/net.h"
#include "ui/connect/connection.h"
#include "ui/frame/display_settings.h"
#include "ui/frame/main_screen.h"
#include "ui/lobby/chat_markup.h"
#include "ui/lobby/chat_text.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/line_intake.h"
#include "ui/lobby/lobby.h"
#include "ui/lobby/pm_convos.h"

static constexpr Color PIN{0.95f, 0.78f, 0.35f};

RoomNotes::RoomNotes(MainScreen& main) : _main(main) {
    Net->topic_changed.connect(this, [this](const std::string& topic) {
        _told.topic = topic;
        refresh();
    });
    Net->pinned_changed.connect(this, [this](const std::string& message) {
        _told.pinned = message;
        refresh();
    });
    Net->typing.connect(this, [this](int seat) {
        if (seat <= 0 || seat == Net->server_table().our_slot || _main.chat->is_muted(_main.chat->lines->nick_of(seat)))
            return;
        _told.typing[seat] = now_ms() + NOTICE_LASTS_MS;
        _show_typing();
    });
    const auto forget = [this](int seat) { _told.typing.erase(seat); };
    for (auto* said : {&Net->pline, &Net->plineact, &Net->player_left}) said->connect(this, forget);
    Net->player_moved.connect(this, forget);
    Net->logged_in.connect(this, [this] { _told.typing.clear(); });
    Net->disconnected.connect(this, [this] {
        _told = {};
        refresh();
    });
    Net->channel_changed.connect(this, &RoomNotes::refresh);
}

// ---- Above the chat

RoomNotes::Banner RoomNotes::_add_banner(Control& to, Color accent) {
    const Color ground =
        classic_chrome() ? Palette->BG_PANEL : Palette->BG_PANEL.alpha(1).mix(accent, 0.12f).alpha(0.92f);
    auto& panel = to.add<Panel>(
        Box{.fill = ground, .edge = accent, .radius = 4, .border = {3, 0, 0, 0}, .inner = {10, 4, 10, 4}});
    auto& words = panel.add<RichText>(
        Markup(), Ink{.size = float(chat_font_size()) - phone_or(0, 1), .color = Palette->TEXT_BRIGHT});
    words.set_overflow(Overflow::wrap);
    words.link_pressed.connect(this, [this](const std::string& target) { follow_link(_main, target); });
    return {panel, words};
}
void RoomNotes::build_banners(Control& to) {
    _topic_banner = _add_banner(to, Palette->NEON_CYAN);
    _pin_banner = _add_banner(to, PIN);
    refresh();
}
std::string RoomNotes::topic() const { return trim(plain_text(_told.topic)); }
void RoomNotes::refresh() {
    if (!_topic_banner.panel) return;
    const std::string room = Net->current_channel;
    const auto sign = [](Color c) { return Markup{fmt("[b][color=#%s]📌[/color][/b]  ", c.hex())}; };
    const Markup name = room.empty() ? Markup()
                                     : Markup{fill_markup("[b][color=#%s]#%s[/color][/b]  ",
                                           {legible(Palette->NEON_MAGENTA, Palette->BG_PANEL).hex(), escaped(room)})};
    _topic_banner.words->set_markup(sign(Palette->NEON_CYAN) + name + tnet_markup(_told.topic));
    _topic_banner.panel->set_visible(!topic().empty() && !_main.lobby->chat_is_lent());
    _pin_banner.words->set_markup(sign(PIN) + md_fmt(_told.pinned, ChatContext::now()));
    _pin_banner.panel->set_visible(!trim(plain_text(_told.pinned)).empty() && _main.pm_convos->shown().empty());
    _show_typing();
}

// ---- Who is typing

void RoomNotes::build_typing(Control& to) {
    auto& line = to.add<Label>(std::string(), Ink{.size = phone_or(15, 12)});
    line.set_overflow(Overflow::cut);   // never hidden, or the chat above this line would move
    _typing_line = line;
    _show_typing();
}
std::string RoomNotes::_typing_words() const {   // empty: nobody is typing
    const std::string dots(size_t(1 + now_ms() / DOTS_MS % 3), '.');
    std::vector<std::string> names;
    if (!_main.pm_convos->shown().empty()) {
        if (const std::string partner = _main.pm_convos->typing_partner(); !partner.empty()) names = {partner};
    } else {
        const auto& players = Net->server_table().players;
        for (const auto& [seat, until] : _told.typing)
            if (const auto player = players.find(seat); until > now_ms() && player != players.end())
                names.push_back(plain_text(player->second.nick));
    }
    if (names.empty()) return "";
    if (names.size() == 1) return tr("%s is typing%s", names[0], dots);
    return names.size() == 2 ? tr("%s and %s are typing%s", names[0], names[1], dots)
                             : tr("Several people are typing%s", dots);
}
void RoomNotes::_show_typing() {
    if (!_typing_line) return;
    const std::string words = _typing_words();
    _typing_line->set_text(words);
    if (words.empty()) return _frames.stop();
    const float shine = effects().ambience > 0 ? 0.6f * (0.5f + 0.5f * float(std::sin(0.004 * double(now_ms())))) : 0;
    _typing_line->set_tint(quiet_color().mix(Palette->NEON_CYAN, shine));
    if (!_frames.running()) _frames = each_frame(this, [this](float) { _show_typing(); });
}

void RoomNotes::typed(const std::string& text) {
    const std::string line = trim(text);
    if (line.empty() || line.starts_with('/') || now_ms() - _notice_ms < NOTICE_EVERY_MS) return;
    _notice_ms = now_ms();
    if (_main.pm_convos->shown().empty()) Net->send_typing();
    else _main.pm_convos->tell_typing();
}
