#include "ui/lobby/chat_rows.h"
#include "base/clock.h"
#include "core/ago.h"
#include "core/cosmetics.h"
#include "core/effects.h"
#include "core/looks.h"
#include "core/palette.h"
#include "net/net.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "ui/frame/main_screen.h"
#include "ui/lobby/chat_avatar.h"
#include "ui/lobby/chat_markup.h"
#include "ui/lobby/chat_pickers.h"
#include "ui/lobby/chat_text.h"
#include "ui/lobby/chat_tools.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/composer.h"
#include "ui/lobby/poll_card.h"
#include "ui/lobby/round_stats.h"
#include "ui/people/people.h"
#include "ui/people/profile_card.h"

static constexpr std::string_view SERVER_COLOR = "#8ea0c8", QUIET = "#5a5a72", QUOTE_COLOR = "#7a86a8",
                                  OWN_COLOR = "#50fa7b";
static constexpr float TAP_SLOP = 12;                 // a finger that has moved further scrolls, and doesn't tap
static std::string readable(std::string_view hex) {   // the colour, made readable on the theme's panel
    return "#" + legible(from_hex(hex, {}), classic_chrome() ? Color{1, 1, 1} : Palette->BG_PANEL.alpha(1)).hex();
}
Markup system_markup(const ChatEntry& entry, float size) {
    // One for each tone
    static constexpr std::string_view COLORS[] = {"#8a8aa5", "#5cff9d", "#ffd166", "#ff6b6b", "#6cf0a0", "#9aa0b4"};
    Markup line = entry.words;
    // The lines of players who enter have a size of their own, which is replaced by the chat's
    for (size_t at; (at = line.code.find(CosmeticStore::ENTRANCE_SIZE)) != std::string::npos;)
        line.code.replace(at, CosmeticStore::ENTRANCE_SIZE.size(), std::to_string(int(size) + 1));
    return rich("[color=%s]%s[/color]", readable(COLORS[size_t(entry.tone)]), line);
}

Markup sticker_markup(const std::string& raw, float width) {
    const int index = Protocol::find_sticker_idx(raw);
    const std::string file = CosmeticStore::sticker_file(index);
    return index < 0 || file.empty() || !file_exists(file) ? Markup() : rich("[img=%s width=%d]", file, int(width));
}
Markup quote_markup(const Quote& quote) {
    return rich("[color=%s]↱ [b]%s[/b]  [i]%s[/i][/color]", readable(QUOTE_COLOR), plain_text(quote.author),
        md_fmt(quote.snippet, {}, readable(QUOTE_COLOR)));
}
std::string now_hm(double time) {
    const Date date = local_date(time);
    return fmt("%02d:%02d", date.hour, date.minute);
}

// ---- Groups ----

ChatGroup::ChatGroup(const ChatEntry& first)
    : Column(phone_or(4, 3)), slot(first.slot), nick(first.nick), earlier(first.id > 0) {}
bool ChatGroup::takes(const ChatEntry& entry) const {
    if (earlier != (entry.id > 0) || person_key(nick) != person_key(entry.nick)) return false;
    return earlier || (slot == entry.slot && int64_t(entry.time / 60) - minute <= 1);
}
ChatBlock::ChatBlock(const ChatEntry& entry)
    : Column(3), nick(entry.nick), raw(entry.text), search_from(Protocol::name_key(entry.nick)), key(entry.key),
      can_react(entry.slot >= 0 || entry.id > 0) {}

ChatRows::ChatRows(MainScreen& main, Talk talk, std::function<bool()> looked_at, float scale)
    : scroll(add<ChatScroll>(std::move(looked_at))), _main(main), _talk(std::move(talk)),
      _tools(scroll.area().over().add<ChatTools>()) {
    set_skin(chat_skin(scale));
    _connect_tools();
}
std::string ChatRows::_color_of(const ChatEntry& entry) const {
    if (_talk.in_private && is_own_nick(entry.nick)) return readable(OWN_COLOR);
    return std::string(entry.slot == 0 && entry.id == 0 ? SERVER_COLOR : nick_color(entry.nick));
}
void ChatRows::set_redrawing(bool on) { scroll.redrawing = _redrawing = on; }

size_t ChatRows::room() const {
    const size_t there = std::max(size_t(scroll.rows().child_count()), _lines.size());
    return ChatScroll::MAX_CHAT_ROWS - std::min(there, size_t(ChatScroll::MAX_CHAT_ROWS));
}
void ChatRows::add_above(const Fn& add) {
    Column& rows = scroll.rows();
    const int there = rows.child_count();
    if (there == 0) return add();
    const auto newer = std::exchange(_lines, {});
    const Weak<ChatGroup> open = std::exchange(_group, {});
    add();
    for (int i = there; i < rows.child_count(); ++i) rows.child(i).move_to(rows, i - there);
    _lines.insert(_lines.end(), newer.begin(), newer.end());
    _group = open;
}

void ChatRows::add_entry(const ChatEntry& entry) {
    switch (entry.kind) {
        case ChatEntry::line: return _add_line(entry);
        case ChatEntry::sticker:   // a sticker has a group of its own
            close_group();
            _add_line(entry);
            return close_group();
        case ChatEntry::action: return _add_action(entry);
        case ChatEntry::system: return _add_system(entry);
        case ChatEntry::poll: return _add_poll(entry.votes);
    }
}
void ChatRows::_add_line(const ChatEntry& entry) {
    if (scroll.begin_add()) close_group();
    const bool blank = trim(plain_text(entry.text)).empty() && Protocol::find_sticker_idx(entry.text) < 0;
    if (blank) {   // a line with nothing but colour codes becomes a gap; further such lines add nothing
        if (_group) _group->newest->set_margin({0, 0, 0, _size() + 4});
        return scroll.after_add();
    }
    const bool joins = _group && _group->takes(entry);
    ChatGroup& group = joins ? *_group : _start_group(entry);
    group.minute = int64_t(entry.time / 60);
    ChatBlock& block = _add_block(group, entry);
    _fade_in(joins ? static_cast<Control&>(block) : *group.parent());
    scroll.after_add();
}
ChatGroup& ChatRows::_start_group(const ChatEntry& entry) {
    const std::string nick = entry.nick, color = _color_of(entry);
    const bool has_card = entry.slot > 0 && entry.id == 0;
    auto& row = scroll.rows().add<Row>(10);
    auto& avatar = row.add<ChatAvatar>(nick, _talk.in_private ? phone_or(42, 34) : phone_or(52, 42), entry.avatar);
    if (has_card) {
        avatar.set_cursor(Cursor::hand);
        avatar.input.connect(this, [this, nick](Event& e) {
            if (e.kind == (e.touch() ? Event::release : Event::press) && e.button == 1) _open_card(nick);
        });
    }
    auto& group = row.add<ChatGroup>(entry);
    group.expand();
    if (!_talk.in_private) _offer_tools(group);

    const Markup name =
        has_card ? rich("[link=card][b]%s[/b][/link]", plain_text(nick)) : rich("[b]%s[/b]", plain_text(nick));
    auto& head = group.add<RichText>(rich("[color=%s]%s[/color]%s  [font_size=%d][color=%s]%s[/color][/font_size]",
        color, name, has_card ? chat_badges(entry.slot) : Markup(), int(std::max(12.f, _size() - 4)), readable(QUIET),
        entry.id > 0 ? ago(entry.time) : now_hm(entry.time)));
    head.set_overflow(Overflow::cut);
    if (has_card) head.link_pressed.connect(this, [this, nick] { _open_card(nick); });
    // The server tells addresses to operators only
    if (const auto address = Net->player_ips.find(entry.slot); has_card && address != Net->player_ips.end())
        group.add<Label>(address->second, Ink{.size = std::max(12.f, _size() - 5), .color = quiet_color()});
    _group = group;
    return group;
}
ChatBlock& ChatRows::_add_block(ChatGroup& group, const ChatEntry& entry) {
    auto& block = group.add<ChatBlock>(entry);
    if (!entry.quote.author.empty()) block.add<ChatText>(_main, quote_markup(entry.quote));
    const Markup sticker = sticker_markup(entry.text, phone_or(150, 120));
    block.add<ChatText>(
        _main, sticker.code.empty() ? md_fmt(entry.text, _main.chat->context(), CHAT_COLOR, true) : sticker);
    block.bar = &block.add<ReactionBar>();
    _talk.reactions.attach(*block.bar, entry.key);
    group.newest = &block;
    if (_talk.in_private) _offer_tools(block);
    else if (_tools.over() == &group) later(this, [this, open = Weak<ChatGroup>(group)] { _show_tools(open.get()); });
    _lines.emplace_back(block);
    if (_lines.size() > ChatScroll::MAX_CHAT_ROWS) _drop_oldest();
    return block;
}
void ChatRows::_drop_oldest() {   // drops the oldest line, and its row if this was the row's last line
    if (ChatBlock* const oldest = _lines.front().get()) {
        const auto& group = static_cast<ChatGroup&>(*oldest->parent());
        (group.newest == oldest ? group.parent() : oldest)->remove();
    }
    _lines.pop_front();
}
std::vector<ChatBlock*> ChatRows::blocks() const {
    std::vector<ChatBlock*> all;
    scroll.rows().walk([&all](Control& control) {
        auto* const block = dynamic_cast<ChatBlock*>(&control);
        if (block) all.push_back(block);
        return !block;
    });
    return all;
}
void ChatRows::_open_card(const std::string& nick) {
    if (const int slot = slot_of_nick(nick); slot > 0) _main.people->profile_card->show_card(slot, _main.pointer_at());
}
void ChatRows::_fade_in(Control& fresh) const {
    if (_redrawing || _main.chat->record.receiving || !effects().lively()) return;
    fresh.fade_to(0, 0);
    fresh.fade_to(1, int(120 + 80 * effects().ambience_mul()), Ease::sine_out);
}

// ---- Tools ----

void ChatRows::_offer_tools(Control& over) {
    over.set_pointer(Pointer::pass);
    if (is_phone())
        over.input.connect(this, [this, &over](Event& e) {
            if (e.kind == Event::press) _touched = _main.pointer_at();
            else if (e.kind == Event::release && (_main.pointer_at() - _touched).length() <= TAP_SLOP)
                _show_tools(&over);
        });
    else {
        over.entered.connect(this, [this, &over] { _show_tools(&over); });
        over.left.connect(this, [this, &over] { _tools.leave(&over); });
    }
}
void ChatRows::_show_tools(Control* over) {
    const auto* const group = dynamic_cast<ChatGroup*>(over);
    ChatBlock* const line = group ? group->newest : static_cast<ChatBlock*>(over);
    _tools.show(over, line, line && line->can_react && _talk.reactions.possible(line->key));
}
void ChatRows::_connect_tools() {
    scroll.area().moved.connect(this, [this] {   // moves the tools along with their line
        if (_tools.at()) _show_tools(_tools.over());
    });
    if (is_phone()) scroll.area().scrolled.connect(this, [this] { _tools.hide(); });
    _tools.react.connect(this, [this](ChatBlock* block) {
        open_emoji_picker(
            _main, _tools, {this, [this, key = block->key](int emoji) { _talk.reactions.toggle(key, emoji); }});
    });
    _tools.reply.connect(this, [this](ChatBlock* block) { _talk.reply(block->nick, block->raw); });
    _tools.copy.connect(this, [this](ChatBlock* block) {   // in the room's chat, copies all lines of the group
        if (_talk.in_private) return set_clipboard(shown_form(block->raw));
        std::string all;
        for (const Control* line : block->parent()->children())
            if (const auto* said = dynamic_cast<const ChatBlock*>(line))
                all += (all.empty() ? "" : "\n") + shown_form(said->raw);
        set_clipboard(all);
    });
    _talk.reactions.chosen_by_player.connect(this, [this](const std::string& key) {
        if (is_phone()) _tools.hide();
        for (ChatBlock* block : blocks())
            if (block->key == key && !scroll.at_end()) scroll.reveal(*block);
        _main.chat_composer->write_on();
    });
}

// ---- Rows of other kinds ----

template <class F> void ChatRows::_add_row(F make) {
    scroll.begin_add();
    close_group();
    make(scroll.rows());
    scroll.after_add();
}
void ChatRows::_add_action(const ChatEntry& entry) {
    _add_row([&](Column& rows) {
        const std::string color = _color_of(entry);
        const Markup words = md_fmt(entry.text, _main.chat->context(), color);
        _fade_in(rows.add<ChatText>(
            _main, _talk.in_private ? rich("[color=%s][i]* %s[/i][/color]", color, words)
                                    : rich("[color=%s]✳ [b]%s[/b][/color] %s", color, plain_text(entry.nick), words)));
    });
}
void ChatRows::_add_system(const ChatEntry& entry) {
    _add_row([&](Column& rows) {
        auto& row = rows.add<ChatText>(_main, rich("[center]%s[/center]", system_markup(entry, _size())));
        row.set_ink({.size = std::max(12.f, _size() - 3)});
    });
}
void ChatRows::add_note(const Markup& line) {
    _add_row([&](Column& rows) { rows.add<ChatText>(_main, line).set_tint({1, 1, 1, 0.92f}); });
}
void ChatRows::add_divider(const std::string& words) {
    _add_row([&](Column& rows) {
        rows.add<RichText>(rich("[center][color=%s]— %s —[/color][/center]", readable(QUIET), words));
    });
}
void ChatRows::_add_poll(const Poll& poll) {
    _add_row([&](Column& rows) {
        auto& card = rows.add<PollCard>(poll, _size());
        card.voted.connect(this, [this](int option) {
            Net->send_pline(fmt("/vote %d", option + 1));
            _main.chat_composer->write_on();
        });
        std::erase_if(_poll_cards, [](auto& one) { return !one.second; });   // cards whose rows were dropped
        _poll_cards[poll.id] = card;
    });
}
void ChatRows::update_poll(const Poll& poll) {
    if (const Weak<PollCard> card = _poll_cards[poll.id]) card->update(poll);
    else _add_poll(poll);
}
void ChatRows::add_stats(int winner, const std::vector<GameStats>& stats) {
    _add_row([&](Column& rows) { add_round_stats(rows, winner, stats); });
}

std::string shown_form(const std::string& raw) {
    return Protocol::find_sticker_idx(raw) >= 0 ? "[sticker]" : plain_text(Protocol::code_to_emoji(raw));
}
