#include "ui/play/ingame_chat.h"
#include "core/cosmetics.h"
#include "core/looks.h"
#include "core/palette.h"
#include "game/game.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/taskbar_flash.h"
#include "ui/frame/toasts.h"
#include "ui/lobby/chat_markup.h"
#include "ui/lobby/chat_text.h"
#include "ui/lobby/composer.h"
#include "ui/play/attack_log.h"
#include "ui/play/game_view.h"
#include "ui/play/round_flow.h"

IngameChat::IngameChat(MainScreen& main) : _main(main) {
    Net->gmsg.connect(this, &IngameChat::_on_gmsg);
    Net->spectators_changed.connect(this, [this] { _watchers.ask(); });
    Net->state_changed.connect(this, [this] { _apply(false); });
    Game->game_started.connect(this, [this] {
        if (_input && scene.focus() != _input.get())
            _input->set_text("");   // a line that the last round's end cut short
        _apply(false);
    });
}

// ---- Lines ----

void IngameChat::game_chat(const Markup& line, bool own) {
    _lines.push_back(line);
    if (_log) _log->append(on_theme(line));
    if (_lines.size() > MOST_LINES) {
        _lines.pop_front();
        if (_log) _log->drop_first(1);
    }
    if (!own && !chat_log_readable()) _unread = std::min(_unread + 1, MOST_UNREAD);
    _update_unread();
}
void IngameChat::clear() {
    _lines.clear();
    _unread = 0;
    _update_unread();
    if (_log) _log->set_markup({});
}

void IngameChat::submit(const std::string& typed) {
    const std::string text = trim(typed);
    if (text.starts_with('/') || Protocol::holds_password(text)) _main.chat_composer->command(text);
    else if (!text.empty()) {
        if (!_main.round->in_progress) {   // nobody would read the message: it stays in the field
            if (scene.focus()) scene.focus()->drop_focus();
            return;
        }
        if (!_main.chat_composer->can_be_sent(text)) return;
        const std::string sent = Net->wire_form(Protocol::emoji_to_code(typed));   // what the others read
        Net->send_gmsg(sent);
        _say(gmsg_markup(Net->our_slot, own_nick(), sent), true);
    }
    if (_input) _input->set_text("");
    if (scene.typing()) scene.focus()->drop_focus();   // the keys steer again
}
void IngameChat::_say(const Markup& line, bool own) {
    game_chat(line, own);
    if (_main.game_view->showing() && !chat_log_readable()) _main.toasts->gmsg(line);
}

void IngameChat::_on_gmsg(const std::string& raw) {
    _main.taskbar->flash();
    const size_t blank = raw.find(' ');
    const auto slot = Net->is_native() && blank != raw.npos ? whole_number(raw.substr(0, blank)) : std::nullopt;
    if (!slot) return _say(tnet_markup(raw, "#bd93f9"));
    const std::string body = raw.substr(blank + 1);
    const auto player = Net->server_table().players.find(int(*slot));
    const Markup line =
        gmsg_markup(int(*slot), player == Net->server_table().players.end() ? "" : player->second.nick, body);
    if (*slot != RAID_BOSS || !Net->raid_active || !_main.game_view->showing()) return _say(line);
    game_chat(line);
    _main.toasts->boss_taunt(body);
}

Markup IngameChat::gmsg_markup(int slot, const std::string& nick, const std::string& body) {
    std::string name = trim(plain_text(nick));
    if (name.empty()) name = slot > 0 ? fmt("P%d", slot) : "?";
    std::string emblem = slot > 0 && slot == Net->our_slot ? Cosmetics->emblem() : "none";
    if (const auto flair = Net->flair.find(slot); slot > 0 && slot != Net->our_slot && flair != Net->flair.end())
        emblem = id_at(CosmeticStore::EMBLEMS, flair->second.emblem);
    const int glyph = std::max(0, position_of(CosmeticStore::EMBLEMS, emblem));
    Markup line{fill_markup("[b][color=#%s]%s[/color][/b]",
        {legible(slot > 0 ? Palette->player_accent(slot) : Palette->NEON_CYAN, Palette->BG_PANEL).hex(),
            escaped(name)})};
    if (glyph > 0) line += Markup{fmt(" [color=#ffce5a]%s[/color]", CosmeticStore::EMBLEM_GLYPH[glyph])};
    return line + Markup{"  "} + tnet_markup(body, "#d8d8e8");
}

// Emoji in a size of their own; tags are copied as they are.
Markup IngameChat::biggify_emoji(const Markup& line, int size) {
    const std::string& in = line.code;
    std::string out;
    bool large = false;
    const auto set_large = [&](bool on) {
        if (std::exchange(large, on) != on) out += on ? fmt("[font_size=%d]", size) : "[/font_size]";
    };
    for (size_t i = 0; i < in.size();) {
        size_t length = 1;
        if (in[i] == '[') {
            set_large(false);
            const size_t end = in.find(']', i);
            length = end == in.npos ? in.size() - i : end + 1 - i;
        } else {
            while (i + length < in.size() && (uint8_t(in[i + length]) & 0xC0) == 0x80) ++length;
            set_large(QuickChat::is_emoji(std::string_view(in).substr(i, length)));
        }
        out.append(in, i, length);
        i += length;
    }
    set_large(false);
    return {out};
}
