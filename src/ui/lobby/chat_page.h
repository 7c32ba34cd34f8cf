// Shows the lines of a chat, either as ChatRows or as the classic ChatLog. When the style changes, a new page is filled
// from the record.
#pragma once
#include "net/net_state.h"
#include "platform/controls/control.h"
#include "ui/lobby/chat_record.h"

class ChatPage : public Control {
public:
    virtual void add_entry(const ChatEntry&) = 0;
    virtual void add_note(const Markup&) = 0;   // a line that the program itself writes
    virtual void add_divider(const std::string& words) = 0;
    virtual void update_poll(const Poll&) = 0;   // for a poll that add_entry() has added
    virtual void add_stats(int winner, const std::vector<GameStats>&) = 0;
    virtual void to_end() = 0;
    // True while old lines are added again, which must not move or count as unread
    virtual void set_redrawing(bool) {}
};
