// What shows the lines of a chat: ChatRows or the classic ChatLog. A page is thrown away, and a new one filled from the
// record, whenever the style changes.
#pragma once
#include "net/net_state.h"
#include "platform/controls/control.h"
#include "ui/lobby/chat_record.h"

class ChatPage : public Control {
public:
    virtual void add_entry(const ChatEntry&) = 0;
    virtual void add_note(const Markup&) = 0;   // of the program
    virtual void add_divider(const std::string& words) = 0;
    virtual void update_poll(const Poll&) = 0;   // a poll that add_entry() brought
    virtual void add_stats(int winner, const std::vector<GameStats>&) = 0;
    virtual void to_end() = 0;
    virtual void set_redrawing(bool) {}   // known lines are added again: nothing moves, nothing is unread
};
