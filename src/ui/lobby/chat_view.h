// The partyline: what was said in the room, as rows or as a classic log, with its record, unread rows and reactions.
// Texts are raw, as the server sent them; markup is made here. What was said outlives a rebuild of the screens.
//
// chat_view.cpp    what is written, and the drawing anew
// chat_submit.cpp  what the player sends: lines, replies, stickers, polls
//
// The work is done by ChatRecord (what to draw anew), ChatPage (ChatRows or ChatLog: how it looks), ChatScroll
// (following and unread rows), Reactions, MessageTools and the pickers.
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
    void build(Control& holder);   // the rows; anew with each rebuild of the screens

    // What is written
    void say(const Markup& line);         // by the program, as it stands; gone when all is drawn anew
    void say(const Markup& line, Tone);   // what happened in the room: in the middle, and kept
    void post(int slot, const std::string& raw, bool action, bool own = false);
    void clear();   // the record too
    // All anew, at the end of the frame: after a change of style, size or language
    void replay() { _redraw.ask(); }
    void add(ChatEntry);   // shown and kept
    void add_divider(const char* english);
    const std::unique_ptr<LineIntake> lines;   // from the server to here
    void end_load();                           // what was said in another room before we came is there
    void redraw_now();
    void set_scale(float);   // of its texts, 0.3 to 1: on a screen that is larger itself

    // What the player sends
    void submit(const std::string& typed);                             // to the room
    void reply_to(const std::string& nick, const std::string& text);   // both raw
    void drop_reply() { _reply = {}; }                                 // the field was emptied
    void open_emoji_insert(Control& anchor, TextField& into);
    void open_sticker_picker(Control& anchor);
    void open_composer_more(Control& anchor);   // polls, search
    Signal<> search_wanted;

    // For what stands around it
    int unread() const;   // rows that came while the player read further up, or elsewhere
    Signal<> unread_changed;
    std::vector<ChatBlock*> blocks() const;   // the lines on the page, for a search; none in the classic log
    void show(ChatBlock&);                    // scrolls there and stops following
    RichText* log() const;                    // the classic log, if that is the style
    void to_end();                            // follows again

    std::vector<std::pair<std::string, size_t>> sizes() const;   // of its lists, for the memory log
    static std::string key_of(const std::string& nick);          // equal for the same person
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
    void _on_poll(const Map&), _on_stats(int winner, const std::vector<GameStats>&), _on_room();
    void _send_sticker(int index);
    void _on_pointer(Event&);
    bool _looked_at() const;
    void _come_into_sight();
    class ChatRows* _rows() const;   // null: the classic log, or no lobby

    MainScreen& _main;
    Weak<Control> _holder;
    Weak<ChatPage> _page;
    Soon _redraw{this, [this] { redraw_now(); }};
    ChatContext _context;
    std::map<int, Quote> _quotes;   // announced for the next line of that seat
    Quote _reply;                   // to whom and what, once it is sent
    std::string _room;
    std::set<std::string> _visited;   // rooms, since the program began
    std::set<int> _fingers;           // down on the chat
    bool _redrawing = false, _rooms_known = false;
    // The player has seen the room since the connection began; nothing is new to him before
    bool _arrived = false;
    bool _load_to_end = false;   // of a room: we have been there
    int _log_unread = 0;         // lines of the classic log
    float _scale = 1;
    Wait _loading;
};
