// The chat as rows: consecutive lines of one speaker are a group beside the speaker's picture. Each line has its own
// reactions.
#pragma once
#include "ui/lobby/chat_page.h"
#include "ui/lobby/chat_scroll.h"

class MainScreen;
class ChatTools;
class PollCard;
class ReactionBar;
class Reactions;

struct ChatBlock : Column {   // one line of the chat
    explicit ChatBlock(const ChatEntry&);
    const std::string nick, raw, search_from;   // search_from: the author's key, for "from:ann"
    const std::string key;
    const bool can_react;   // false for lines of watchers, whose numbers differ from client to client
    ReactionBar* bar = nullptr;
};

struct ChatGroup : Column {   // the lines of one speaker
    explicit ChatGroup(const ChatEntry& first);
    const int slot;
    const std::string nick;
    const bool earlier;   // lines from before the player came, which are joined whatever time lies between them
    int64_t minute = 0;   // when the last line was said, in minutes
    ChatBlock* newest = nullptr;
    bool takes(const ChatEntry&) const;
};

class ChatRows : public ChatPage {
public:
    struct Talk {
        Reactions& reactions;
        std::function<void(const std::string& nick, const std::string& raw)> reply;
        bool in_private = false;   // true: a private conversation; false: the room's chat
    };
    ChatRows(MainScreen&, Talk, std::function<bool()> looked_at, float scale);
    void add_entry(const ChatEntry&) override;
    void add_note(const Markup&) override;
    void add_divider(const std::string& words) override;
    void update_poll(const Poll&) override;
    void add_stats(int winner, const std::vector<GameStats>&) override;
    void to_end() override { scroll.to_end(); }
    void close_group() { _group = nullptr; }   // the next line begins a new group
    void set_redrawing(bool) override;
    void add_above(const Fn& add);   // puts the rows that `add` makes above all others
    size_t room() const;             // how many more lines fit before the oldest one is dropped
    std::vector<ChatBlock*> blocks() const;

    ChatScroll& scroll;

private:
    template <class F> void _add_row(F make);   // a row that belongs to no group
    void _add_line(const ChatEntry&);
    void _add_system(const ChatEntry&);
    void _add_action(const ChatEntry&);
    void _add_poll(const Poll&);
    ChatGroup& _start_group(const ChatEntry&);
    ChatBlock& _add_block(ChatGroup&, const ChatEntry&);
    void _drop_oldest();
    void _connect_tools();
    void _offer_tools(Control& over);
    void _show_tools(Control* over);
    std::string _color_of(const ChatEntry&) const;
    void _fade_in(Control&) const;
    void _open_card(const std::string& nick);
    float _size() const { return skin().ink.size; }

    MainScreen& _main;
    const Talk _talk;
    ChatTools& _tools;
    Weak<ChatGroup> _group;               // the newest group, which takes its speaker's next line
    std::deque<Weak<ChatBlock>> _lines;   // oldest first
    std::map<int, Weak<PollCard>> _poll_cards;
    Vec2 _touched;   // where a finger went down
    bool _redrawing = false;
};
Markup sticker_markup(const std::string& raw, float width);   // a sticker's picture; empty: the text has none
Markup quote_markup(const Quote&);                            // the quoted line above an answer
Markup system_markup(const ChatEntry&, float size);           // an event in the room, coloured by its tone
std::string shown_form(const std::string& raw);               // plain text, for the clipboard and the search
std::string now_hm(double time);                              // "20:41"
