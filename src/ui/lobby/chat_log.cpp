#include "ui/lobby/chat_log.h"
#include "core/ago.h"
#include "core/looks.h"
#include "core/palette.h"
#include "platform/system/system.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/kit.h"
#include "ui/kit/scrolling.h"
#include "ui/lobby/chat_markup.h"
#include "ui/lobby/chat_rows.h"
#include "ui/lobby/chat_text.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/round_stats.h"

ChatLog::ChatLog(MainScreen& main, float scale)
    : _main(main), _area(add<ScrollArea>()), _text(_area.add<RichText>(Markup(), log_ink())) {
    set_skin(chat_skin(scale));
    style_scrollbar(_area, BarShows::while_hovered);
    _area.keep_end(true);
    _text.set_selectable(true);
    select_by_long_press(_text);
    _text.link_pressed.connect(this, [this](const std::string& target) { follow_link(_main, target); });
}
void ChatLog::add_note(const Markup& line) {
    _text.append(line);
    if (_text.paragraphs() > MAX_CHAT_PARAS) _text.drop_first(_text.paragraphs() - MAX_CHAT_PARAS);
}
void ChatLog::to_end() { _area.keep_end(true); }

void ChatLog::add_entry(const ChatEntry& entry) {
    const bool classic = classic_chrome();
    const std::string nick = plain_text(entry.nick), color = classic ? "#101014" : std::string(CHAT_COLOR);
    if (entry.kind == ChatEntry::system) return add_note(system_markup(entry, skin().ink.size));
    if (entry.kind == ChatEntry::poll) return _add_poll(entry.votes);
    if (entry.kind == ChatEntry::action) {
        const std::string purple = classic ? "#800080" : "#b07cff";
        return add_note(
            rich("[color=%s]* [b]%s[/b][/color] %s", purple, nick, md_fmt(entry.text, _main.chat->context(), purple)));
    }
    if (!entry.quote.author.empty()) add_note(quote_markup(entry.quote));
    const Markup sticker = sticker_markup(entry.text, phone_or(150, 120));
    const Markup since = entry.id == 0 ? Markup()
                                       : rich("[font_size=%d]%s[/font_size] ", int(std::max(12.f, skin().ink.size - 4)),
                                             ago(entry.time));
    add_note(since
             + rich("[color=%s][b]<[u]%s[/u]>[/b][/color] %s", color, nick,
                 sticker.code.empty() ? md_fmt(entry.text, _main.chat->context()) : sticker));
}
void ChatLog::add_divider(const std::string& words) {
    add_note(rich("[center][color=#%s]— %s —[/color][/center]", quiet_color().hex(), words));
}

void ChatLog::_add_poll(const Poll& poll) {
    const std::string
        yellow = legible(from_hex("#ffd945", {}), classic_chrome() ? Color{1, 1, 1} : Palette->BG_PANEL.alpha(1)).hex(),
        quiet = quiet_color().hex();
    const std::string head = poll.open ? tr("POLL by %s:", plain_text(poll.by)) : tr("FINAL RESULTS:");
    add_note(rich("[b][color=#%s]📊 %s[/color][/b] %s", yellow, head, plain_text(poll.question)));
    for (int i = 0; i < int(poll.options.size()); ++i) {
        const std::string text = fmt("%d. %s", i + 1, plain_text(poll.options[size_t(i)].text));
        if (poll.open)
            add_note(rich("   [link=cmd:/vote %d][color=#%s]%s[/color][/link]", i + 1, Palette->NEON_CYAN.hex(), text));
        else
            add_note(rich(
                "   %s  [color=#%s]%d (%d%%)[/color]", text, quiet, poll.options[size_t(i)].votes, poll.percent(i)));
    }
    if (poll.open) add_note(rich("   [color=#%s]%s[/color]", quiet, tr("Tap an option to vote.")));
}
void ChatLog::update_poll(const Poll& poll) {
    if (!poll.open) _add_poll(poll);   // shows only the result, as a new text for each vote would fill the log
}
void ChatLog::add_stats(int winner, const std::vector<GameStats>& stats) { add_note(gstats_markup(winner, stats)); }
