// The partyline, which is the room's chat: shown as rows or as a classic log, with unread rows and reactions.
// It takes texts raw, as the server sent them, and makes markup of them. Its record outlives a rebuild of the screens.
//
// chat_view.cpp    lines that come, and drawing all of them anew
// chat_submit.cpp  what the player sends: lines, replies, stickers, polls
//
// Its parts: ChatRecord keeps the lines, ChatPage shows them (as ChatRows or ChatLog), ChatScroll follows the newest row
// and counts unread ones; Reactions, ChatTools and the pickers are for single lines.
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

    // Lines that come
    void say(const Markup& line);         // a note of the program; it isn't kept when all is drawn anew
    void say(const Markup& line, Tone);   // an event in the room: centred, and kept
    void post(int slot, const std::string& raw, bool action, bool own = false);
    void clear();   // the record, too
    // Draws all anew at the end of the frame, after a change of style, size or language
    void replay() { _redraw.ask(); }
    void add(ChatEntry);   // shows a line and keeps it
    void add_divider(const char* english);
    const std::unique_ptr<LineIntake> lines;   // bring the server's lines here
    void end_load();                           // the history of a room that the player entered has come
    void redraw_now();
    void set_scale(float);   // of the texts, 0.3 to 1, for screens that enlarge everything

    // What the player sends
    void submit(const std::string& typed);                             // to the room
    void reply_to(const std::string& nick, const std::string& text);   // both raw
    void drop_reply() { _answers.ours = {}; }                          // the field was emptied
    void open_emoji_insert(Control& anchor, TextField& into);
    void open_sticker_picker(Control& anchor);
    void open_composer_more(Control& anchor);   // polls, search
    Signal<> search_wanted;

    // For the controls around the chat
    int unread() const;   // rows that came while the player read further up or looked elsewhere
    Signal<> unread_changed;
    std::vector<ChatBlock*> blocks();   // the lines on the page, for a search; none in the classic log
    void show(ChatBlock&);              // scrolls there and no longer follows new lines
    RichText* log() const;              // the classic log, if that is the style
    void to_end();                      // follows new lines again

    std::vector<std::pair<std::string, size_t>> sizes() const;   // of its lists, for the memory log
    static bool carries_tags();   // stickers, reactions and quotes reach the others in the room
    bool is_muted(const std::string& nick) const;
    void set_muted(const std::string& nick, bool);

    const ChatContext& context();   // for the markup of a line
    ChatRecord record;
    Reactions reactions;
    bool outdated = false;   // what is shown was said on an earlier connection

private:
    bool _hides(const ChatEntry&) const;
    void _alert(const ChatEntry&);
    void _on_poll(const Map&);
    void _on_stats(int winner, const std::vector<GameStats>&);
    void _on_room();
    void _send_sticker(int index);
    void _on_pointer(Event&);
    void _draw_part(size_t most);   // of `_older`
    void _draw_rest() { _draw_part(_older.size()); }
    bool _looked_at() const;
    void _come_into_sight();
    class ChatRows* _rows() const;   // null: the classic log, or no lobby

    MainScreen& _main;
    Weak<Control> _holder;
    Weak<ChatPage> _page;
    Soon _redraw{this, [this] { redraw_now(); }};
    ChatContext _context;
    struct Row {
        const char* divider = nullptr;   // English; or a line:
        ChatEntry entry{};
    };
    std::vector<Row> _older;   // when all is drawn anew, the newest rows come at once and these in the next frames
    Wait _next_part;
    struct Answers {                        // in this room
        std::map<int, Quote> announced{};   // what the next line of a seat answers
        Quote ours{};                       // what the line that the player writes answers
    } _answers;
    std::string _room;
    std::set<std::string> _visited;   // rooms, since the program began
    std::set<int> _fingers;           // down on the chat
    bool _redrawing = false, _rooms_known = false;
    bool _divider_due = false;   // the next line is the first one of this connection, below others
    // The player has seen the room since the connection began. Before that, no line counts as unread
    bool _arrived = false;
    bool _load_to_end = false;   // a history that comes is shown from its end: the player has been in that room
    int _log_unread = 0;         // lines of the classic log
    float _scale = 1;
    Wait _loading;
};
