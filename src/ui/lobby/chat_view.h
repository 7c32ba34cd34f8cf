// The partyline, which is the room's chat: shown as rows or as a classic log, with unread rows and reactions. Texts are
// given raw, as the server has sent them. The record of lines outlives a rebuild of the screens.
//
// chat_view.cpp    new lines, and drawing all lines anew
// chat_submit.cpp  the player's own lines, replies, stickers and polls
//
// Parts: ChatRecord stores the lines, ChatPage shows them (as ChatRows or ChatLog), ChatScroll follows the newest row
// and counts unread ones. Reactions, ChatTools and the pickers are for single lines.
#pragma once
#include "base/signals.h"
#include "platform/controls/control.h"
#include "ui/lobby/chat_markup.h"
#include "ui/lobby/chat_record.h"
#include "ui/lobby/reactions.h"
#include <set>

class MainScreen;
class LineIntake;
class RichText;
class TextField;
class ChatPage;
struct ChatBlock;
struct GameStats;

class ChatView : public Owner {
public:
    explicit ChatView(MainScreen&);
    ~ChatView() override;
    void build(Control& holder);   // called again with each rebuild of the screens

    // New lines
    void say(const Markup& line);         // a note of the program, which is lost when the chat is drawn anew
    void say(const Markup& line, Tone);   // an event in the room, which is centred and kept
    void post(int slot, const std::string& raw, bool action, bool own = false);
    void clear();   // also clears the record
    // Draws the chat anew at the end of the frame, for a new style, size or language
    void replay() { _redraw.ask(); }
    void add(ChatEntry);   // shows a line and keeps it
    void add_divider(const char* english);
    const std::unique_ptr<LineIntake> lines;   // gives this class the server's lines
    void end_load();                           // to be called when a new room's history has come
    void redraw_now();
    void set_scale(float);   // scale of the texts, 0.3 to 1, for screens that enlarge everything

    // The player's own lines
    void submit(const std::string& typed);                             // sends a line to the room
    void reply_to(const std::string& nick, const std::string& text);   // both raw
    void drop_reply() { _answers.ours = {}; }                          // the player has emptied the field
    void open_emoji_insert(Control& anchor, TextField& into);
    void open_sticker_picker(Control& anchor);
    void open_composer_more(Control& anchor);   // polls, search
    Signal<> search_wanted;

    // For the controls around the chat
    int unread() const;   // rows that came while the player read further up or had the chat hidden
    Signal<> unread_changed;
    std::vector<ChatBlock*> blocks();   // the lines on the page, for a search; empty for the classic log
    void show(ChatBlock&);              // scrolls to a line and stops following new ones
    RichText* log() const;              // the classic log; null in the other style
    void to_end();                      // follows new lines again

    std::vector<std::pair<std::string, size_t>> sizes() const;   // sizes of all lists, for the log of memory
    static bool carries_tags();   // true: the server passes stickers, reactions and quotes on to others
    bool is_muted(const std::string& nick) const;
    void set_muted(const std::string& nick, bool);

    const ChatContext& context();   // for the markup of a line
    ChatRecord record;
    Reactions reactions;
    bool outdated = false;   // the lines that are shown belong to an earlier connection

private:
    bool _hides(const ChatEntry&) const;
    void _alert(const ChatEntry&);
    void _on_poll(const Map&);
    void _on_stats(int winner, const std::vector<GameStats>&);
    void _on_room();
    void _send_sticker(int index);
    void _on_pointer(Event&);
    void _draw_part(size_t most);   // draws up to `most` rows of `_older`
    void _draw_rest() { _draw_part(_older.size()); }
    bool _looked_at() const;
    void _come_into_sight();
    class ChatRows* _rows() const;   // null: the chat is a classic log, or isn't built

    MainScreen& _main;
    Weak<Control> _holder;
    Weak<ChatPage> _page;
    Soon _redraw{this, [this] { redraw_now(); }};
    ChatContext _context;
    struct Row {
        const char* divider = nullptr;   // in English; null: the row is `entry`
        ChatEntry entry{};
    };
    // When the chat is drawn anew, the newest rows come at once, and these older rows in the next frames
    std::vector<Row> _older;
    Wait _next_part;
    struct Answers {                        // replies in this room
        std::map<int, Quote> announced{};   // by seat: the line that its next line answers
        Quote ours{};                       // the line that the player is answering
    } _answers;
    std::string _room;
    std::set<std::string> _visited;   // rooms in which the player has been since the program's start
    std::set<int> _fingers;           // fingers that touch the chat
    bool _redrawing = false, _rooms_known = false;
    bool _divider_due = false;   // the next line is the first one of a new connection, and gets a divider above it
    // The player has opened the chat since the connection began. Before this, no line counts as unread
    bool _arrived = false;
    bool _load_to_end = false;   // show the end of the next history, because the player has been in this room before
    int _log_unread = 0;         // unread lines of the classic log
    float _scale = 1;
    Wait _loading;
};
