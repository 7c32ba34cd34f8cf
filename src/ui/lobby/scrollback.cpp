#include "ui/lobby/scrollback.h"
#include "net/net.h"
#include "ui/frame/main_screen.h"
#include "ui/lobby/chat_view.h"

Scrollback::Scrollback(MainScreen& main) : _main(main) {
    Net->channel_changed.connect(this, [] {
        if (!Net->current_channel.empty()) Net->request_history();
    });
    Net->hist_begin.connect(this, [this] { _on_begin(); });
    Net->hist_msg.connect(this, [this](int id, int64_t time, const std::string&, const std::string& author,
                                    const std::string& text, int avatar) { _on_msg(id, time, author, text, avatar); });
    Net->hist_end.connect(this, &Scrollback::_on_end);
    Net->hist_del.connect(this, [this](int id, int slot, int hash) { _on_delete(id, slot, hash); });
}

void Scrollback::_on_begin() {   // a new history replaces the old one
    ChatView& chat = *_main.chat;
    _in_order = !chat.outdated && chat.record.snapshot.empty() && chat.record.entries.empty();
    chat.outdated = false;
    chat.record.snapshot.clear();
    chat.record.receiving = true;
    chat.reactions.forget_history();
}
void Scrollback::_on_msg(int id, int64_t time, const std::string& author, const std::string& text, int avatar) {
    if (id <= 0) return;
    ChatEntry entry{.slot = -1,
        .nick = author,
        .text = text,
        .key = fmt("h:%d", id),
        .time = double(time),
        .id = id,
        .avatar = avatar};
    if (_in_order && _main.chat->record.snapshot.empty()) _main.chat->add_divider("earlier messages");
    if (_in_order) _main.chat->add(std::move(entry));
    else _main.chat->record.add(std::move(entry));
}
void Scrollback::_on_end() {
    ChatRecord& record = _main.chat->record;
    const bool quiet = record.entries.empty();   // no new line has come during the history
    record.end_history();
    if (!_in_order || !quiet) _main.chat->redraw_now();
    else if (!record.snapshot.empty()) _main.chat->add_divider("new messages");
    _main.chat->end_load();
}
void Scrollback::_on_delete(int id, int slot, int hash) {
    if (_main.chat->record.remove(id, slot, hash)) _main.chat->replay();
}
