// One private conversation: what was said, its reactions and its page. For the files of PmConvos.
#pragma once
#include "ui/lobby/chat_page.h"
#include "ui/lobby/pm_convos.h"
#include "ui/lobby/reactions.h"

// Reactions in private travel as messages that name a line by its author, the hash of its text, and how often the author
// had said the same before.
class PmConvos::Reactions : public ::Reactions {
public:
    explicit Reactions(const Convo& convo) : ::Reactions(false), _convo(convo) {}
    bool read(const std::string& nick, std::string_view marker);   // false: it is none
    bool possible(const std::string& key) const override { return knows(key); }

protected:
    std::string own_name(const std::string& key) const override;
    void send(const std::string& key, int emoji, bool on) const override;

private:
    const Convo& _convo;
};

struct PmConvos::Convo {
    explicit Convo(std::string nick) : nick(std::move(nick)), key(person_key(this->nick)), reactions(*this) {}
    std::string nick;   // raw, as last seen
    const std::string key;
    int unread = 0;
    bool offline = false;   // messages don't reach the partner
    struct Coming {         // of the partner's next message
        int64_t typing_until = 0;
        Quote quote{};   // what it answers
    } coming;
    struct Ours {   // half-written by the player
        std::string text{};
        Quote quote{};   // what it answers
    } ours;
    std::deque<ChatEntry> lines;
    std::map<std::pair<std::string, int>, int> said;   // how often, by author and hash
    Reactions reactions;
    Weak<Control> place;   // of its page
    Weak<ChatPage> page;
};
