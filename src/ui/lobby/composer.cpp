#include "ui/lobby/composer.h"
#include "core/cosmetics.h"
#include "core/palette.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/connect/connection.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/toasts.h"
#include "ui/kit/kit.h"
#include "ui/kit/layers.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/client_commands.h"
#include "ui/lobby/lobby.h"
#include "ui/lobby/pm_convos.h"
#include "ui/lobby/room_notes.h"
#include "ui/lobby/suggestions.h"

Composer::Composer(MainScreen& main) : commands(std::make_unique<ClientCommands>(main)), _main(main) {
    Net->logged_in.connect(this, &Composer::_offer_stickers);
    Net->spectate_state.connect(this, &Composer::_offer_stickers);
    const auto keep_caret = [this] {
        if (_caret || !_field || scene.focus() != _field.get()) return;
        _caret = _field->caret();
        after_frames(this, 2, [this] { _caret.reset(); });
    };
    scene.resized.connect(this, keep_caret);
    Palette->theme_changed.connect(this, keep_caret);
}
Composer::~Composer() = default;

// ---- The row

void Composer::build(Control& to) {
    auto& row = to.add<Row>(6);
    auto& tools = row.add<Row>(6);
    const Vec2 least{phone_or(46, 42), phone_or(54, 40)};
    Look look = small_look();
    look.ink.size = phone_or(24, 16);
    const auto add = [&look, least](Control& to, Text text, Text tip) -> Button& {
        auto& button = small_button(to, std::move(text));
        button.set_look(look);
        button.set_tooltip(std::move(tip));
        button.set_min_size(least);
        return button;
    };
    auto& emoji = add(tools, std::string("😊"), "Emoji");
    auto& stickers = add(tools, std::string(), "Stickers");
    stickers.set_icon(
        load_picture(CosmeticStore::sticker_file(position_of(CosmeticStore::STICKERS, "happy_t"))), phone_or(38, 26));
    auto& more = add(tools, std::string("⋯"), "Start a poll, search the chat");
    fit_to_window(tools, [&to, &row, &tools] {   // on upright phones the field gets a line of its own
        const bool upright = phone_is_upright();
        if (upright != (tools.parent() == &to)) upright ? tools.move_to(to, row.index() + 1) : tools.move_to(row, 0);
        for (Control* tool : tools.children()) tool->expand(upright);
    });

    _stickers = stickers;
    auto& field = row.add<TextField>(_written());
    field.expand();
    field.set_max_length(400);
    field.set_min_size({0, least.y});
    field.set_ink({.size = phone_or(20, 16)});
    field.input.connect(this, &Composer::_on_key);
    // The phone's keyboard covers half of the chat, so the newest lines are brought into view
    field.focused.connect(this, [this] {
        if (is_phone() && _main.pm_convos->shown().empty()) _main.chat->to_end();
    });
    field.edited.connect(this, &Composer::_on_edited);
    field.submitted.connect(this, &Composer::submit);
    _suggestions = std::make_unique<SuggestionList>(_main, field);
    _field = field;
    show_partner({});

    auto& send = add(row, std::string(), "Send");
    set_sign(send, "send", phone_or(24, 18));
    send.pressed.connect(this, [this] { submit(_field->text()); });
    emoji.pressed.connect(this, [this, &emoji] { write_on(), _main.chat->open_emoji_insert(emoji, *_field); });
    stickers.pressed.connect(this, [this, &stickers] { write_on(), _main.chat->open_sticker_picker(stickers); });
    more.pressed.connect(this, [this, &more] { write_on(), _main.chat->open_composer_more(more); });
    if (is_phone()) _build_preview();
    if (_caret)
        later(&field, [&field, caret = *_caret] {
            field.take_focus();
            field.set_caret(caret);
        });
}
void Composer::_offer_stickers() {
    if (_stickers) _stickers->set_visible(ChatView::carries_tags() || !_main.pm_convos->shown().empty());
}
void Composer::show_partner(const std::string& nick) {
    if (!_field) return;
    if (_field->text() != _written()) _set_text(_written());
    _offer_stickers();
    if (!nick.empty()) _field->set_hint(tr("Message %s…", plain_text(nick)));
    else _field->set_hint(is_phone() ? Text("Type a message…") : Text("Type a message and press Enter…"));
}
void Composer::_on_edited(const std::string& text) {
    _written() = text;
    _recalled = 0;
    if (_main.pm_convos->shown().empty()) {
        if (trim(text).empty()) _main.chat->drop_reply();
        _main.chat->to_end();
    }
    _main.lobby->notes->typed(text);
    _suggestions->refresh();
}
void Composer::_on_key(Event& e) {
    if (_suggestions->handle(e)) e.used = true;
    else if (e.kind == Event::key_down && (e.key == Key::up || e.key == Key::down)) {
        _recall(e.key == Key::up);
        e.used = true;
    }
}
std::string& Composer::_written() {
    std::string* const to_partner = _main.pm_convos->written();
    return to_partner ? *to_partner : _to_room;
}
void Composer::_set_text(const std::string& text) {
    _written() = text;
    _recalled = 0;
    _show_text(text);
}
void Composer::_show_text(const std::string& text) {
    if (!_field) return;
    _field->set_text(text);
    _field->set_caret(int(utf8_length(text)));
    _suggestions->hide();
}

// ---- Sending

bool Composer::can_be_sent(const std::string& text) const {
    const bool arrives = !trim(Net->wire_form(Protocol::emoji_to_code(text))).empty();
    if (!arrives)
        _main.toasts->status(tr("Only the letters A to Z, digits and common signs reach the server unchanged."));
    return arrives;
}
void Composer::submit(const std::string& typed) {
    const std::string line = trim(typed);
    if (line.empty()) return write_on();
    if (!can_be_sent(line)) return;
    const bool secret = holds_password(line);
    if (!secret) history_push(typed);
    const std::string text = typed;
    // Before the line is sent: the answer may open another conversation, which has its own half-written line
    _set_text({});
    // Commands go to the server even while a private conversation is open
    const bool command = line[0] == '/' && !line.starts_with("/me ");
    if (secret) _main.chat->submit(line);
    else if (_run(line)) _main.lobby->show_room_chat();   // the answer appears in the room's chat
    else if (command || _main.pm_convos->shown().empty()) _main.chat->submit(text);
    else _main.pm_convos->send(text);
    if (_field && is_phone()) _field->drop_focus();
    write_on();
}
bool Composer::begin(const Event& key) {
    const std::string letter = key_name(key.key), small = lower(letter);
    if (!_field || !_field->shown() || utf8_length(letter) != 1 || (key.shift && small == letter)) return false;
    _field->take_focus();
    _field->type(key.shift ? letter : small);
    if (!std::exchange(_begun, true)) later(this, [this] { _begun = false; });
    return true;
}
void Composer::write_on() {
    if (_field && !is_phone() && !scene.steering()) _field->take_focus();
}
void Composer::command(const std::string& line) {
    if (holds_password(line)) _main.chat->submit(line);
    else if (!_run(line)) Net->send_pline(line);
}
bool Composer::_run(const std::string& line) {
    if (lower(line) == "/quit" || lower(line) == "/q") return _main.connection->ask_to_leave(), true;
    return commands->run(line);
}

void Composer::history_push(const std::string& text) {
    _recalled = 0;
    if (!_sent.empty() && _sent.back() == text) return;
    _sent.push_back(text);
    if (_sent.size() > CHAT_HISTORY_MAX) _sent.pop_front();
}
void Composer::_recall(bool older) {
    if (older ? _recalled == _sent.size() : _recalled == 0) return;
    _recalled = older ? _recalled + 1 : _recalled - 1;
    _show_text(_recalled == 0 ? _written() : _sent[_sent.size() - _recalled]);
}

// ---- Phones: the keyboard may hide the field, so its text is also shown at the top

void Composer::_build_preview() {
    if (_preview) _preview->remove();
    Box box = card_box();
    box.fill = Palette->BG_PANEL.alpha(0.98f);
    box.edge = Palette->NEON_CYAN;
    box.border = 2;
    box.inner = 18;
    auto& panel = _main.add<Panel>(box);
    panel.set_level(Layer::PRIVATE_MESSAGES);
    panel.set_pointer(Pointer::ignore);
    panel.place(Align::fill, Align::start);
    panel.set_margin({8, 10, 8, 0});
    panel.set_visible(false);
    _preview = panel;
    _suggestions->hang_below(panel);
    _preview_words = add_wrapped(panel, std::string(), {.size = 36, .color = Palette->TEXT_BRIGHT});
    each_frame(_field.get(), [this](float) { _show_preview(); });
}
void Composer::_show_preview() {
    const std::string text = _field->text();
    const bool hidden = scene.focus() == _field.get()
                     && _field->rect_in(scene.root()).bottom() > scene.size().y - scene.keyboard_height();
    const bool shown = hidden && !trim(text).empty() && !holds_password(text);
    _preview->set_visible(shown);
    if (shown) _preview_words->set_text("» " + Protocol::code_to_emoji(text));
}
