// The chat as a classic log: one long text with a paragraph for each line.
#pragma once
#include "ui/lobby/chat_page.h"

class MainScreen;
class RichText;
class ScrollArea;

class ChatLog : public ChatPage {
public:
    static constexpr int MAX_CHAT_PARAS = 400;
    ChatLog(MainScreen&, float scale);
    void add_entry(const ChatEntry&) override;
    void add_note(const Markup&) override;
    void add_divider(const std::string& words) override;
    void update_poll(const Poll&) override;
    void add_stats(int winner, const std::vector<GameStats>&) override;
    void to_end() override;
    RichText& text() { return _text; }

private:
    void _add_poll(const Poll&);
    MainScreen& _main;
    ScrollArea& _area;
    RichText& _text;
};
