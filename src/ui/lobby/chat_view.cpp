#include "ui/lobby/chat_view.h"
#include "base/clock.h"
#include "base/kept_small.h"
#include "core/audio.h"
#include "core/room_name.h"
#include "core/settings.h"
#include "net/net.h"
#include "ui/connect/channel_list.h"
#include "ui/connect/connection.h"
#include "ui/connect/reconnect.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/toasts.h"
#include "ui/kit/flourishes.h"
#include "ui/kit/kit.h"
#include "ui/lobby/chat_log.h"
#include "ui/lobby/chat_rows.h"
#include "ui/lobby/chat_text.h"
#include "ui/lobby/line_intake.h"
#include "ui/lobby/lobby.h"
#include "ui/lobby/pm_convos.h"
#include "ui/lobby/roster.h"
#include "ui/shell/shell.h"
#include <algorithm>

static constexpr int LOAD_MS = 800;   // how long to wait for a room's history, which may never come
// How many rows of an old chat are drawn in a frame; about as many as a window shows
static constexpr size_t ROWS_A_FRAME = 30;

ChatView::ChatView(MainScreen& main) : lines(std::make_unique<LineIntake>(main)), _main(main) {
    Net->quote_hint.connect(this, [this](int slot, const std::string& author, const std::string& snippet) {
        if (slot >= 0 && slot < 10) _answers.announced[slot] = {author, snippet};
    });
    Net->react.connect(this, [this](int who, int slot, int hash, int occurrence, int emoji, bool on) {
        reactions.set(record.key_for(who, slot, hash, occurrence), emoji, std::to_string(who), on);
    });
    Net->player_joined.connect(this, [this](int seat) { record.arrived(seat); });
    Net->player_left.connect(this, [this](int seat) { _answers.announced.erase(seat); });
    Net->poll_state.connect(this, &ChatView::_on_poll);
    Net->game_stats.connect(this, &ChatView::_on_stats);
    Net->channel_list.connect(this, [this](const std::vector<Channel>& rooms) {
        // Rooms' names become links once the rooms are known
        if (!rooms.empty() && !std::exchange(_rooms_known, true) && record.has('#')) replay();
    });
    Net->logged_in.connect(this, [this] { _divider_due = outdated; });
    Net->disconnected.connect(this, [this](const std::string& reason) {
        record = {};
        reactions.clear();   // their keys have seats of the old connection
        _answers = {};
        _rooms_known = false;
        outdated = true;
        if (!_main.reconnect->takes(reason)) _arrived = _holder && _holder->shown();
    });
    Net->channel_changed.connect(this, &ChatView::_on_room);
}
ChatView::~ChatView() = default;

ChatRows* ChatView::_rows() const { return dynamic_cast<ChatRows*>(_page.get()); }
bool ChatView::_looked_at() const { return !_arrived || (_holder && _holder->shown()); }
void ChatView::_come_into_sight() {
    _arrived = true;
    if (_rows()) _rows()->scroll.reveal_divider();
    if (std::exchange(_log_unread, 0) > 0) unread_changed.emit();
}

// ---- Drawing the whole chat ----

void ChatView::build(Control& holder) {
    _holder = holder;
    holder.input.connect(this, &ChatView::_on_pointer);
    holder.shown_changed.connect(this, [this] {
        if (_holder && _holder->shown()) _come_into_sight();
    });
    redraw_now();
}
void ChatView::redraw_now() {
    if (!_holder) return;
    _context = ChatContext::now();
    _divider_due = false;   // the lines that are shown now belong to this connection
    _holder->clear();
    auto& box = classic_scroll_box(*_holder);
    box.set_pointer(Pointer::pass);
    if (Settings->modern_chat)
        _page = box.add<ChatRows>(
            _main, ChatRows::Talk{reactions, [this](auto& nick, auto& raw) { reply_to(nick, raw); }},
            [this] { return _looked_at(); }, _scale);
    else _page = box.add<ChatLog>(_main, _scale);
    if (_rows()) _rows()->scroll.unread_changed.connect(this, [this] { unread_changed.emit(); });

    _older.clear();
    const auto draw = [this](const std::deque<ChatEntry>& entries) {
        for (const ChatEntry& entry : entries)
            if (!_hides(entry)) _older.push_back({.entry = entry});
    };
    if (!record.snapshot.empty()) {
        _older.push_back({.divider = "earlier messages"});
        draw(record.snapshot);
        if (!record.receiving) _older.push_back({.divider = "new messages"});
    }
    draw(record.entries);
    const bool begins_at_start = _loading.running() && !_load_to_end;
    _draw_part(_rows() && !begins_at_start ? ROWS_A_FRAME : _older.size());
    if (_rows() && _loading.running()) _rows()->scroll.begin_load(_load_to_end);
    unread_changed.emit();
}
void ChatView::_draw_part(size_t most) {
    _next_part.stop();
    if (!_page || _older.empty()) return;
    if (_rows()) _older.erase(_older.begin(), _older.end() - ptrdiff_t(std::min(_older.size(), _rows()->room())));
    size_t from = _older.size() - std::min(most, _older.size());
    const auto continues = [this](size_t i) {   // true: line `i` is in the same group as the line before
        const ChatEntry &line = _older[i].entry, &before = _older[i - 1].entry;
        return line.kind == ChatEntry::line && before.kind == line.kind && same_person(line.nick, before.nick);
    };
    while (from > 0 && from < _older.size() && continues(from)) --from;

    _redrawing = true;
    _page->set_redrawing(true);
    const auto add = [this, from] {
        for (size_t i = from; i < _older.size(); ++i)
            if (const Row& row = _older[i]; row.divider) _page->add_divider(tr(row.divider));
            else _page->add_entry(row.entry);
    };
    _rows() ? _rows()->add_above(add) : add();
    _page->set_redrawing(false);
    _redrawing = false;
    _older.resize(from);
    if (from > 0) _next_part = after_frames(this, 1, [this] { _draw_part(ROWS_A_FRAME); });
}
const ChatContext& ChatView::context() {
    if (!_redrawing) _context = ChatContext::now();
    return _context;
}
void ChatView::set_scale(float scale) {
    scale = std::clamp(std::round(scale * 100) / 100, 0.3f, 1.f);
    if (std::exchange(_scale, scale) != scale) replay();
}
void ChatView::clear() {
    record.clear();
    _log_unread = 0;
    reactions.clear();
    redraw_now();
}

// Prepares the chat for the history of a new room, which comes within a moment. The view will show its end, or its
// start if the player has never been in this room.
void ChatView::_on_room() {
    const std::string room = room_key(Net->current_channel), before = std::exchange(_room, room);
    if (room.empty() || room == before) return;
    _load_to_end = !kept_small(_visited, room).insert(room).second;
    _answers = {};
    record.snapshot.clear();
    if (before.empty()) return;
    record = {};
    _loading = after_ms(this, LOAD_MS, [this] { end_load(); });
    clear();
    if (_holder) fade_in_anew(*_holder);
}
void ChatView::end_load() {
    _loading.stop();
    if (_rows()) _rows()->scroll.end_load();
}

// ---- New lines ----

bool ChatView::_hides(const ChatEntry& entry) const {
    const bool said =
        entry.kind == ChatEntry::line || entry.kind == ChatEntry::action || entry.kind == ChatEntry::sticker;
    return said && (entry.slot != 0 || entry.id > 0) && is_muted(entry.nick);   // the server can't be muted
}
void ChatView::add(ChatEntry entry) {
    if (_page && !_hides(entry)) _page->add_entry(entry);
    if (_page && !_rows() && !_looked_at()) ++_log_unread, unread_changed.emit();
    record.add(std::move(entry));
}
void ChatView::say(const Markup& line) {
    if (_page) _page->add_note(on_theme(line));
}
void ChatView::say(const Markup& line, Tone tone) {
    add({.kind = ChatEntry::system, .time = unix_time(), .words = line, .tone = tone});
    _main.pm_convos->note_room_item();
}
void ChatView::add_divider(const char* english) {
    if (_page) _page->add_divider(tr(english));
}

void ChatView::post(int slot, const std::string& raw, bool action, bool own) {
    own = own || (slot > 0 && slot == Net->server_table().our_slot);
    ChatEntry entry{.kind = action ? ChatEntry::action : ChatEntry::line,
        .slot = slot,
        .nick = lines->nick_of(slot),
        .text = raw,
        .time = unix_time()};
    if (!own && _hides(entry)) return void(_answers.announced.erase(slot));
    if (!action) {
        entry.key = record.next_key(slot, own ? Net->wire_form(raw) : raw);
        if (Protocol::find_sticker_idx(raw) >= 0) entry.kind = ChatEntry::sticker;
        // Unknown stickers, which only newer versions have, are left out
        if (entry.kind == ChatEntry::sticker && sticker_markup(raw, 1).code.empty()) return;
        if (const auto quote = _answers.announced.find(slot);
            quote != _answers.announced.end() && !trim(plain_text(raw)).empty()) {
            entry.quote = quote->second;
            _answers.announced.erase(quote);
        }
    }
    if (!own) _alert(entry);
    if (std::exchange(_divider_due, false)) _rows() ? _rows()->scroll.mark_next() : add_divider("new messages");
    add(std::move(entry));
}
void ChatView::_alert(const ChatEntry& entry) {
    _main.pm_convos->note_room_item();
    const bool sticker = entry.kind == ChatEntry::sticker;
    if (entry.slot > 0 && _main.shell->showing() && _holder && !_holder->shown()
        && !trim(plain_text(entry.text)).empty())
        _main.toasts->chat(entry.slot, sticker ? tr("sent a sticker 🃏") : entry.text, entry.kind == ChatEntry::action);
    if (entry.slot == 0 || (!sticker && !mentions_me(entry.text))) return;
    Audio->play_chat_ping("mention");
    if (!sticker && _holder) ripple(_main, *_holder);
}

void ChatView::_on_poll(const Map& state) {
    const Poll poll = Poll::read(state);
    if (!record.update(poll)) add({.kind = ChatEntry::poll, .time = unix_time(), .votes = poll});
    else if (_page) _draw_rest(), _page->update_poll(poll);
}
void ChatView::_on_stats(int winner, const std::vector<GameStats>& stats) {
    if (_page && !stats.empty()) _page->add_stats(winner, stats);
    _main.pm_convos->note_room_item();
}

// ---- For the controls around the chat ----

int ChatView::unread() const { return _rows() ? _rows()->scroll.unread() : _log_unread; }
std::vector<ChatBlock*> ChatView::blocks() {
    _draw_rest();
    return _rows() ? _rows()->blocks() : std::vector<ChatBlock*>();
}
void ChatView::show(ChatBlock& block) {
    if (_rows()) _rows()->scroll.reveal(block);
}
RichText* ChatView::log() const {
    auto* const log = dynamic_cast<ChatLog*>(_page.get());
    return log ? &log->text() : nullptr;
}
void ChatView::to_end() {
    if (_page) _page->to_end();
}
std::vector<std::pair<std::string, size_t>> ChatView::sizes() const {
    return {{"chat_lines", record.entries.size()}, {"chat_history", record.snapshot.size()},
        {"chat_reactions", reactions.size()}};
}

bool ChatView::carries_tags() { return Net->is_native() && !Net->server_table().is_spectating; }
bool ChatView::is_muted(const std::string& nick) const {
    return std::any_of(Settings->muted_nicks.begin(), Settings->muted_nicks.end(), same_nick_as(nick));
}
void ChatView::set_muted(const std::string& nick, bool on) {
    std::erase_if(Settings->muted_nicks, same_nick_as(nick));
    if (on) Settings->muted_nicks.push_back(trim(plain_text(nick)));
    Settings->save_settings();
    _main.roster->refresh();
    say(on ? rich("Muted %s — you won't see their messages", plain_text(nick)) : rich("Unmuted %s", plain_text(nick)),
        Tone::info);
}
