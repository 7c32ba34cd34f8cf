#include "base/utf8.h"
#include "net/net.h"
#include "platform/controls/controls.h"
#include "platform/system/system.h"
#include "ui/connect/connection.h"
#include "ui/frame/main_screen.h"
#include "ui/lobby/chat_page.h"
#include "ui/lobby/chat_pickers.h"
#include "ui/lobby/chat_rows.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/composer.h"
#include "ui/lobby/line_intake.h"
#include "ui/lobby/pm_convos.h"
#include "ui/lobby/poll_card.h"

void ChatView::submit(const std::string& typed) {
    if (trim(typed).empty()) return;
    if (holds_password(typed)) {
        if (Net->wire_form(typed) == typed) return Net->send_pline(typed);
        // The server would get a different password
        return say(rich("Only the letters A to Z, digits and common signs reach the server unchanged."), Tone::info);
    }
    const std::string text = Protocol::emoji_to_code(typed);
    if (is_for_one(typed)) return Net->send_pline(text);
    const bool watching = Net->server_table().is_spectating;
    const int slot = watching ? _main.chat->lines->seat_of_watcher(own_nick()) : Net->server_table().our_slot;
    to_end();
    if (text.starts_with("/me ")) {
        const std::string rest = text.substr(4);
        Net->send_plineact(rest);
        post(slot, Net->wire_form(rest), true, watching);
    } else {
        if (!_answers.ours.author.empty() && carries_tags()) {   // the server relates the quote to the next line
            Net->send_pline(Protocol::quote_tag(_answers.ours.author, _answers.ours.snippet));
            _answers.announced[slot] = _answers.ours;
        }
        Net->send_pline(text);
        // With the changes that the server's protocol makes to the text
        post(slot, Net->wire_form(text), false, watching);
    }
    drop_reply();
}

void ChatView::reply_to(const std::string& nick, const std::string& text) {
    TextField* const field = _main.chat_composer->field();
    if (!field) return;
    const std::string author = plain_text(nick);
    _answers.ours = {author, Protocol::find_sticker_idx(text) >= 0 ? "sticker" : shortened(trim(plain_text(text)), 70)};
    const std::string before = field->text();
    field->set_caret(int(utf8_length(before)));
    field->type((before.empty() || before.ends_with(' ') ? "@" : " @") + author + " ");
    later(field, [field] { field->take_focus(); });
}

void ChatView::open_emoji_insert(Control& anchor, TextField& into) {
    open_emoji_picker(_main, anchor, {&into, [&into](int emoji) {
                                          into.take_focus();
                                          into.type(Protocol::REACTIONS[size_t(emoji)]);
                                      }});
}
void ChatView::open_sticker_picker(Control& anchor) {
    if (carries_tags() || !_main.pm_convos->shown().empty())
        ::open_sticker_picker(_main, anchor, {this, &ChatView::_send_sticker});
}
void ChatView::_send_sticker(int index) {
    const std::string tag = Protocol::sticker_tag(index);
    if (!_main.pm_convos->shown().empty()) return _main.pm_convos->send(tag);
    Net->send_pline(tag);
    post(Net->server_table().our_slot, tag, false);
}
void ChatView::open_composer_more(Control& anchor) {
    std::vector<Item> items{{.text = tr("Start a poll") + "  📊", .disabled = !Net->is_connected_to_server()},
        {.text = tr("Search chat") + "  🔍"}};
    std::vector<Fn> acts{[this] { open_poll_dialog(_main); }, [this] { search_wanted.emit(); }};
    const std::vector<ChatBlock*> all = _main.pm_convos->shown().empty() ? blocks() : std::vector<ChatBlock*>();
    const auto last =
        std::find_if(all.rbegin(), all.rend(), [](const ChatBlock* line) { return !is_own_nick(line->nick); });
    // Keys and pads can't reach the tools beside a line, so the menu offers a reply
    if (scene.steering() && last != all.rend()) {
        const ChatBlock& line = **last;
        items.push_back({.text = tr("Answer %s", plain_text(line.nick))});
        acts.push_back([this, nick = line.nick, raw = line.raw] { reply_to(nick, raw); });
        if (reactions.possible(line.key)) {
            items.push_back({.text = tr("React to %s", plain_text(line.nick))});
            acts.push_back([this, &anchor, key = line.key] {
                open_emoji_picker(_main, anchor, {this, [this, key](int emoji) { reactions.toggle(key, emoji); }});
            });
        }
    }
    open_menu(anchor, std::move(items), {this, [acts](int item) { acts[size_t(item)](); }});
}

// A right click or two fingers open the quick commands.
void ChatView::_on_pointer(Event& e) {
    if (!_holder) return;
    if (e.touch() && e.kind == Event::press) _fingers.insert(e.finger);
    if (e.kind == Event::release || e.kind == Event::cancel) _fingers.erase(e.finger);
    const bool right = e.kind == Event::press && !e.touch() && e.button == 2;
    if (!right && _fingers.size() < 2) return;
    _fingers.clear();
    e.used = true;
    show_partyline_menu(_main, e.at + _holder->rect_in(_main).at());
}
