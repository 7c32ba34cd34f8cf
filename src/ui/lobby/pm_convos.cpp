#include "ui/lobby/pm_convos.h"
#include "base/clock.h"
#include "base/encoding.h"
#include "base/kept_small.h"
#include "base/utf8.h"
#include "core/audio.h"
#include "net/net.h"
#include "net/wire_text.h"
#include "ui/connect/reconnect.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/taskbar_flash.h"
#include "ui/frame/toasts.h"
#include "ui/lobby/chat_avatar.h"
#include "ui/lobby/chat_markup.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/composer.h"
#include "ui/lobby/lobby.h"
#include "ui/lobby/pm_convo.h"
#include "ui/lobby/room_notes.h"
#include "ui/lobby/roster.h"

static constexpr int ELSEWHERE = 1000;   // stands for the seat of partners in other rooms

PmConvos::PmConvos(MainScreen& main) : _main(main) {
    Net->privmsg.connect(this, &PmConvos::_on_message);
    // The player has typed "/msg ann hi"
    Net->privmsg_self.connect(this, [this](const std::string& to, const std::string& text, bool action) {
        if (!possible()) return;
        Convo& convo = _ensure(to);
        convo.offline = false;
        _add_said(convo, own_nick(), text, action);
        open(to);
    });
    Net->pm_offline.connect(this, [this](const std::string& nick) {
        Convo* const convo = _find(person_key(nick));
        const Markup missed =
            rich("%s isn't online right now, so they didn't get that.", plain_text(convo ? convo->nick : nick));
        if (!convo) return _main.chat->say(missed);
        convo->offline = true;
        _say(*convo, missed);
        _refresh.ask();
    });
    Net->pm_flair.connect(this, [this](const std::string& nick, int avatar) {
        const std::string key = person_key(nick);
        kept_small(_avatars, key)[key] = avatar;
    });
    Net->disconnected.connect(this, [this](const std::string& reason) {
        _avatars.clear();
        if (!_main.reconnect->takes(reason)) close_all();
    });
    main.reconnect->changed.connect(this, [this] {
        if (!_main.reconnect->active() && !Net->is_connected_to_server()) close_all();
    });
}
PmConvos::~PmConvos() = default;

bool PmConvos::possible() const { return Net->is_native() && Net->is_connected_to_server(); }
bool PmConvos::_server_wide() const { return Net->is_native() && (Net->is_multichannel || Net->server_has_rooms); }
bool PmConvos::_on_screen(const Convo& convo) const { return convo.place && convo.place->shown(); }
PmConvos::Convo* PmConvos::_find(const std::string& key) const {
    const auto found = std::find_if(_convos.begin(), _convos.end(), [&key](auto& convo) { return convo->key == key; });
    return found == _convos.end() ? nullptr : found->get();
}
int PmConvos::unread(const std::string& nick) const {
    const Convo* const convo = _find(person_key(nick));
    return convo ? convo->unread : 0;
}
int PmConvos::unread() const {
    int sum = 0;
    for (const auto& convo : _convos) sum += convo->unread;
    return sum;
}
std::string PmConvos::unread_from() const {
    const Convo* latest = nullptr;
    for (const auto& convo : _convos)
        if (convo->unread > 0 && !convo->lines.empty()
            && (!latest || convo->lines.back().time >= latest->lines.back().time))
            latest = convo.get();
    return latest ? latest->nick : "";
}
std::string PmConvos::typing_partner() const {
    const Convo* const convo = _find(_shown);
    return convo && !convo->offline && convo->coming.typing_until > now_ms() ? plain_text(convo->nick) : "";
}
void PmConvos::set_online(const std::string& nick, bool on) {
    Convo* const convo = _find(person_key(nick));
    if (!convo || (!on && _server_wide())) return;
    convo->offline = !on;
    _refresh.ask();
}

// ---- Received

void PmConvos::_on_message(const std::string& nick, const std::string& text, bool action) {
    if (!possible() || person_key(nick).empty() || _main.chat->is_muted(nick)) return;
    if (text == Protocol::tag(Protocol::TYPING_PREFIX)) {
        if (Convo* const convo = _find(person_key(nick))) convo->coming.typing_until = now_ms() + TYPING_MS;
        return _main.lobby->notes->refresh();
    }
    Convo& convo = _ensure(nick);
    if (const std::string quote = Protocol::find_quote_tag(text); !quote.empty()) {
        convo.coming.quote = Protocol::parse_quote(quote);
        return;
    }
    if (convo.reactions.read(nick, text)) return;
    convo.offline = false;
    _add_said(convo, nick, text, action, convo.coming.quote);
    convo.coming = {};
    _main.taskbar->flash();
    if (!_on_screen(convo)) {
        ++convo.unread;
        Audio->play_chat_ping("pm");
        _main.toasts->pm(nick, Protocol::find_sticker_idx(text) >= 0 ? tr("sent a sticker 🃏") : text);
        _main.roster->refresh();
    }
    _refresh.ask();
}

void PmConvos::_add_said(
    Convo& convo, const std::string& nick, const std::string& text, bool action, const Quote& quote) {
    const bool sticker = Protocol::find_sticker_idx(text) >= 0;
    const int hash = Protocol::msg_hash(text), seat = slot_of_nick(nick);
    const std::string author = person_key(nick);
    const std::pair line(author, hash);
    const std::string key = fmt("%s:%d:%d", author, hash, kept_small(convo.said, line, ChatRecord::MOST_SAID)[line]++);
    const auto avatar = _avatars.find(author);
    _add(convo, {.kind = action  ? ChatEntry::action
                       : sticker ? ChatEntry::sticker
                                 : ChatEntry::line,
                    .slot = seat > 0 ? seat : ELSEWHERE,
                    .nick = nick,
                    .text = text,
                    .key = key,
                    .time = unix_time(),
                    .quote = quote,
                    .avatar = seat > 0 || avatar == _avatars.end() ? 0 : avatar->second});
}
void PmConvos::_say(Convo& convo, const Markup& words) {
    _add(convo, {.kind = ChatEntry::system, .time = unix_time(), .words = rich("[i]%s[/i]", words)});
}
void PmConvos::_add(Convo& convo, ChatEntry entry) {
    if (convo.page) convo.page->add_entry(entry);
    convo.lines.push_back(std::move(entry));
    if (convo.lines.size() > MOST_LINES) convo.lines.pop_front();
}

// ---- Sent

void PmConvos::send(const std::string& typed) {
    Convo* const convo = _find(_shown);
    std::string text = Protocol::emoji_to_code(trim(typed));
    if (!convo || text.empty()) return;
    if (convo->offline && !_server_wide())
        return _say(*convo, rich("%s has left — they won't receive this.", plain_text(convo->nick)));
    convo->offline = false;
    const bool action = text.starts_with("/me ");
    if (action) text.erase(0, 4);
    const Quote reply = std::exchange(convo->ours.quote, {});
    if (!reply.author.empty()) Net->send_privmsg(convo->nick, Protocol::quote_tag(reply.author, reply.snippet));
    _show_reply();
    Net->send_privmsg(convo->nick, text, action);
    _add_said(*convo, own_nick(), Net->wire_form(text), action, reply);
    if (convo->page) convo->page->to_end();
    _refresh.ask();
}
std::string* PmConvos::written() {
    Convo* const convo = _find(_shown);
    return convo ? &convo->ours.text : nullptr;
}
void PmConvos::tell_typing() const {
    if (const Convo* const convo = _find(_shown); convo && !convo->offline)
        Net->send_privmsg(convo->nick, Protocol::tag(Protocol::TYPING_PREFIX));
}

// ---- Reactions. A message has the emoji, on or off, occurrence and hash in hexadecimal, then the author's key.

static constexpr size_t MARKER_HEAD = 2 + 2 + 4;

std::string PmConvos::Reactions::own_name(const std::string&) const { return person_key(own_nick()); }
void PmConvos::Reactions::send(const std::string& key, int emoji, bool on) const {
    // Searched from the end, since a nick may have colons
    const size_t second = key.rfind(':'),
                 first = second == key.npos || second == 0 ? key.npos : key.rfind(':', second - 1);
    if (first == key.npos) return;
    const auto hash = whole_number(key.substr(first + 1, second - first - 1)),
               occurrence = whole_number(key.substr(second + 1));
    if (!hash || !occurrence) return;
    const char bytes[] = {char(*occurrence), char(*hash >> 8), char(*hash)};
    Net->send_privmsg(_convo.nick, Protocol::tag(Protocol::PRIVATE_REACT_PREFIX,
                                       fmt("%d%d%s%s", emoji, int(on), to_hex({bytes, 3}), key.substr(0, first))));
}
bool PmConvos::Reactions::read(const std::string& nick, std::string_view text) {
    const std::string head = Protocol::tag(Protocol::PRIVATE_REACT_PREFIX);
    if (!text.starts_with(head)) return false;
    text.remove_prefix(head.size());
    const auto occurrence = Protocol::read_hex(text, 2, 2), hash = Protocol::read_hex(text, 4, 4);
    if (text.size() > MARKER_HEAD && occurrence && hash && text[0] >= '0' && text[0] <= '9')
        set(fmt("%s:%d:%d", text.substr(MARKER_HEAD), *hash, *occurrence), text[0] - '0', person_key(nick),
            text[1] == '1');
    return true;
}

// ---- Replies

void PmConvos::_reply_to(const std::string& nick, const std::string& text) {
    Convo* const convo = _find(_shown);
    if (!convo) return;
    const std::string snippet = Protocol::find_sticker_idx(text) >= 0
                                  ? "sticker"
                                  : shortened(trim(plain_text(Protocol::code_to_emoji(text))), 70);
    convo->ours.quote = {plain_text(nick), snippet};
    _show_reply();
    if (!_reply_chip) return;
    later(_reply_chip.get(), [this] {
        if (TextField* const field = _main.chat_composer->field()) field->take_focus();
    });
}
void PmConvos::_show_reply() {
    if (!_reply_chip) return;
    const Convo* const convo = _find(_shown);
    const Quote reply = convo ? convo->ours.quote : Quote();
    _reply_words->set_markup(rich("↱ %s [b]%s[/b]  [i]%s[/i]", tr("Replying to"), reply.author, reply.snippet));
    _reply_chip->set_visible(!reply.author.empty());
}
