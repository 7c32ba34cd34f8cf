// One private conversation: its lines, reactions and page. Only for the files of PmConvos.
#pragma once
#include "ui/lobby/chat_page.h"
#include "ui/lobby/pm_convos.h"
#include "ui/lobby/reactions.h"

// Private reactions are sent as messages. Such a message identifies a line by its author, the hash of its text, and how
// often the author had said the same before.
class PmConvos::Reactions : public ::Reactions {
public:
    explicit Reactions(const Convo& convo) : ::Reactions(false), _convo(convo) {}
    bool read(const std::string& nick, std::string_view marker);   // false: the message is no reaction
    bool possible(const std::string& key) const override { return knows(key); }

protected:
    std::string own_name(const std::string& key) const override;
    void send(const std::string& key, int emoji, bool on) const override;

private:
    const Convo& _convo;
};

struct PmConvos::Convo {
    explicit Convo(std::string nick) : nick(std::move(nick)), key(person_key(this->nick)), reactions(*this) {}
    std::string nick;   // raw, as the partner has written it last
    const std::string key;
    int unread = 0;
    bool offline = false;   // the partner can't get messages now
    struct Coming {         // about the partner's next message
        int64_t typing_until = 0;
        Quote quote{};   // the line that it answers
    } coming;
    struct Ours {   // the player's half-written message
        std::string text{};
        Quote quote{};   // the line that it answers
    } ours;
    std::deque<ChatEntry> lines;
    std::map<std::pair<std::string, int>, int> said;   // how often a line was said, by author and hash
    Reactions reactions;
    Weak<Control> place;   // the control that holds the page
    Weak<ChatPage> page;
};
