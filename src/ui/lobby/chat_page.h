// Where the chat is shown: as rows (ChatRows) or as a classic log (ChatLog). Each is thrown away and filled anew from
// the record.
#pragma once
#include "net/net_state.h"
#include "platform/controls/control.h"
#include "ui/lobby/chat_record.h"

class ChatPage : public Control {
public:
    virtual void add_entry(const ChatEntry&) = 0;
    virtual void add_note(const Markup&) = 0;   // a line of the program
    virtual void add_divider(const std::string& words) = 0;
    virtual void update_poll(const Poll&) = 0;   // one that was added
    virtual void add_stats(int winner, const std::vector<GameStats>&) = 0;
    virtual void to_end() = 0;
    virtual void set_redrawing(bool) {}   // all comes anew: nothing moves, nothing is unread
};
