#include "ui/lobby/chat_view.h"
#include "ui/frame/main_screen.h"

ChatView::ChatView(MainScreen& main) : _main(main) {}
void ChatView::build(Control&) {}
void ChatView::say(const Markup&, Tone) {}
void ChatView::post(int, const std::string&, bool, bool) {}
void ChatView::submit(const std::string&) {}
void ChatView::clear() {}
void ChatView::replay() {}
std::string ChatView::key_of(const std::string&) { return {}; }
bool ChatView::is_muted(const std::string&) const { return {}; }
void ChatView::set_muted(const std::string&, bool) {}
std::vector<std::pair<std::string, size_t>> ChatView::sizes() const { return {}; }
