// The chat as rows: the lines of one speaker stand together beside his face, each with its reactions.
#pragma once
#include "ui/lobby/chat_page.h"
#include "ui/lobby/chat_scroll.h"

class MainScreen;
class ChatTools;
class PollCard;
class ReactionBar;
class Reactions;

struct ChatBlock : Column {   // one line
    explicit ChatBlock(const ChatEntry&);
    const std::string nick, raw, search_from;   // search_from: whose it is, for the search
    const std::string key;
    const bool can_react;   // others can find it: seats of those who watch differ from client to client
    ReactionBar* bar = nullptr;
};

struct ChatGroup : Column {   // the lines of one speaker
    explicit ChatGroup(const ChatEntry& first);
    const int slot;
    const std::string nick;
    const bool earlier;   // said before we came: those belong together whenever they were said
    int64_t minute = 0;   // of the last line
    ChatBlock* newest = nullptr;
    bool takes(const ChatEntry&) const;
};

class ChatRows : public ChatPage {
public:
    struct Talk {
        Reactions& reactions;
        std::function<void(const std::string& nick, const std::string& raw)> reply;
        bool in_private = false;   // else the room's
    };
    ChatRows(MainScreen&, Talk, std::function<bool()> looked_at, float scale);
    void add_entry(const ChatEntry&) override;
    void add_note(const Markup&) override;
    void add_divider(const std::string& words) override;
    void update_poll(const Poll&) override;
    void add_stats(int winner, const std::vector<GameStats>&) override;
    void to_end() override { scroll.to_end(); }
    void close_group() { _group = nullptr; }   // the next line begins one of its own
    void set_redrawing(bool) override;
    std::vector<ChatBlock*> blocks() const;

    ChatScroll& scroll;

private:
    template <class F> void _add_row(F make);   // one that belongs to no group
    void _add_line(const ChatEntry&), _add_system(const ChatEntry&), _add_action(const ChatEntry&),
        _add_poll(const Poll&);
    ChatGroup& _start_group(const ChatEntry&);
    ChatBlock& _add_block(ChatGroup&, const ChatEntry&);
    void _drop_oldest();
    void _connect_tools(), _offer_tools(Control& over), _show_tools(Control* over);
    std::string _color_of(const ChatEntry&) const;
    void _fade_in(Control&) const;
    void _open_card(const std::string& nick);
    float _size() const { return skin().ink.size; }

    MainScreen& _main;
    const Talk _talk;
    ChatTools& _tools;
    Weak<ChatGroup> _group;               // the open one
    std::deque<Weak<ChatBlock>> _lines;   // oldest first
    std::map<int, Weak<PollCard>> _poll_cards;
    Vec2 _touched;   // where a finger went down
    bool _redrawing = false;
};
Markup sticker_bb(const std::string& raw, float width);   // its picture; empty: there is none in the text
Markup quote_bb(const Quote&);                            // what a line answers
Markup system_bb(const ChatEntry&, float size);           // in its tone
std::string shown_form(const std::string& raw);           // as it is read: for the clipboard and the search
std::string now_hm(double time);                          // "20:41"
