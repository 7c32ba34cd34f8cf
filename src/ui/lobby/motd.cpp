#include "ui/lobby/motd.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "ui/connect/channel_list.h"
#include "ui/frame/display_settings.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/popups.h"
#include "ui/lobby/chat_markup.h"
#include "ui/lobby/chat_text.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/motd_view.h"
#include "ui/shell/shell.h"

static constexpr float LOWEST_CARD = 24;

Motd::Motd(MainScreen& main) : _main(main) {
    Net->motd_block.connect(this, &Motd::_on_block);
    // Once the rooms are known, their names in the message become links
    Net->channel_list.connect(this, [this](const std::vector<Channel>& rooms) {
        if (rooms.empty() || std::exchange(_rooms_known, true)) return;
        if (_card && _card->visible()) _show_card(true);
        if (_window) _open_window();
    });
    scene.resized.connect(this, [this] {
        if (_card && _card->visible() && !_fits_card()) _show_card(false);   // the phone was turned
    });
    Game->game_started.connect(this, [this] {   // the message must not cover a round
        if (_window) _window->remove();
    });
    Net->disconnected.connect(this, [this] {
        _lines.clear();
        _rooms_known = false;
        if (_window) _window->remove();
        apply_mode();
    });
}

void Motd::_on_block(std::vector<std::string> lines) {
    while (!lines.empty() && trim(plain_text(lines.back())).empty()) lines.pop_back();
    if (lines.empty()) return;
    _lines = std::move(lines);
    apply_mode();
    const std::string mode = Settings->motd_mode, hash = _hash();
    const bool wanted = std::exchange(asked, false), known = Settings->motd_last_hash == hash,
               in_window = mode != "card" && mode != "off" && !known;
    if (mode == "inline") return _post();
    if (!wanted && !in_window) return;
    Settings->motd_last_hash = hash;
    Settings->save_settings();
    if (wanted) _open_window();
    else if (!std::exchange(_waits, true))   // already waiting, if the server has sent an earlier message
        _main.popups->after_dialogs(this, [this] {
            _waits = false;
            if (!Game->in_game) _open_window();   // a restored connection may lead into the middle of a round
        });
}
void Motd::apply_mode() {
    if (_window) _window->remove();
    if (_button) _button->set_visible(!_lines.empty() && Settings->motd_mode != "inline");
    _show_card(_fits_card());
}
// Phones held flat have no room for a card above the chat, so the button opens a window there.
bool Motd::_fits_card() const { return !_lines.empty() && Settings->motd_mode == "card" && !phone_lies_flat(); }
void Motd::_show() {
    if (_fits_card()) _show_card(!_card->visible());
    else _open_window();
}

std::string Motd::_hash() const {
    uint32_t hash = 2166136261;
    std::string text;
    for (const std::string& line : _lines) text += plain_text(line) + "\n";
    for (const char c : trim(text)) hash = (hash ^ uint8_t(c)) * 16777619;
    return std::to_string(hash);
}
Markup Motd::_markup() const {
    Markup all;
    for (const std::string& line : _lines)
        all += Markup{all.code.empty() ? "" : "\n"} + with_links(line, ChatContext::now());
    return all;
}

// ---- Ways to show the message

void Motd::_post() {
    for (const std::string& line : _lines) _main.chat->post(0, line, false);
}
void Motd::_open_window() {
    if (_lines.empty()) return;
    if (_window) _window->remove();
    auto& dialog = _main.popups->make_dialog("📜  MESSAGE OF THE DAY", Palette->NEON_PINK);
    if (_main.shell->showing()) fill_with_motd(dialog, _main, _lines);
    else {
        dialog.set_width(560);
        dialog.content().add<ChatText>(_main, _markup()).set_ink({.size = float(chat_font_size()) + phone_or(2, 0)});
    }
    dialog.button("Close", Palette->NEON_PINK).pressed.connect(&dialog, [&dialog] { dialog.remove(); });
    _window = Weak<Popup>(dialog);
}

void Motd::build_button(Control& head) {
    auto& button = flat_button(head, "📜 MOTD", legible(Palette->NEON_CYAN, Palette->BG_PANEL), phone_or(16, 14),
        "Show the message of the day");
    I18n->emoji_button(button);
    button.pressed.connect(this, &Motd::_show);
    _button = button;
    button.set_visible(!_lines.empty() && Settings->motd_mode != "inline");
}
void Motd::build_card(Control& holder) {
    const Color pink = Palette->NEON_PINK;
    auto& card = holder.add<Panel>(Box{.fill = Palette->BG_PANEL.alpha(1).mix(pink, 0.08f).alpha(0.94f),
        .edge = pink,
        .radius = 5,
        .border = {3, 1, 1, 1},
        .inner = {10, 6, 8, 6}});
    _card = card;
    auto& lines = card.add<Column>(4);
    auto& head = lines.add<Row>(6);
    Ink ink = strong_ink(phone_or(16, 13));
    ink.color = legible(pink, Palette->BG_PANEL);
    head.add<Label>("📜 MESSAGE OF THE DAY", ink).expand();
    flat_button(head, std::string("✕"), quiet_color(), phone_or(20, 14), "Hide (reopen with the 📜 MOTD button)")
        .pressed.connect(this, [this] { _show_card(false); });
    auto& area = lines.add<ScrollArea>();
    style_scrollbar(area);
    _card_area = area;
    _show_card(_fits_card());
}
void Motd::_show_card(bool on) {
    if (!_card) return;
    _card->set_visible(on);
    _card_area->clear();
    if (!on) return;
    auto& words = _card_area->add<ChatText>(_main, _markup());
    words.set_ink({.size = float(chat_font_size())});
    words.set_margin({0, 0, phone_or(18, 12), 0});
    words.resized.connect(&words,
        [this, &words] { _card_area->set_min_size({0, std::clamp(words.size().y, LOWEST_CARD, phone_or(240, 190))}); });
}
