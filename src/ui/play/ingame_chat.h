// Chat while a game is on the screen. On desktops a dock at the right edge, with the chat and who is watching, that
// folds to a narrow rail; on phones a strip at the foot or a panel that slides in. Also the line for typing where
// neither shows, and the wheel of quick messages. What was said outlives a rebuild of the screens.
//
// ingame_chat.cpp        lines, what is typed and received
// ingame_chat_dock.cpp   dock, phone panel, type bar
// ingame_chat_wheel.cpp  the quick messages
#pragma once
#include "base/format.h"
#include "platform/controls/controls.h"
#include "ui/play/quick_chat.h"
#include <deque>
#include <span>

class MainScreen;

class IngameChat : public Owner {
public:
    explicit IngameChat(MainScreen&);
    void build(Control& game_panel);   // above the wells; anew with each rebuild of the screens
    void opened();                     // folds everything when the game screen opens

    // Lines
    void game_chat(const Markup& line, bool own = false);   // into the log, whoever says it
    void submit(const std::string& typed);   // what the player wrote: a command, or a message to the players
    void clear();
    bool chat_log_readable() const;                                                          // the log is on the screen
    static Markup gmsg_markup(int slot, const std::string& nick, const std::string& body);   // nick and body: raw text
    static Markup biggify_emoji(const Markup&, int size);

    // Dock, phone panel, type bar
    static constexpr float RAIL = 30, DOCK = 320, FOOT = 128;   // widths on desktops; height at a phone's foot
    void set_open(bool);
    bool open() const { return _open; }
    void set_tab(int);     // 0 chat, 1 who is watching
    void start_typing();   // in the chat, or in a line at the foot where no chat shows
    void close_type_bar();
    bool fold_at(const Control* pressed);   // a press beside the open dock or panel closes it
    float foot_height() const;              // what the chat takes from the wells, on phones
    // The strip's lower left corner: above the touch bar, and beside the own well of a phone on its side
    void set_strip_corner(Vec2);

    // The wheel
    // name: of an emoji, for lists of them
    struct QuickMessage {
        std::string_view id, label, msg, name = {};
    };
    static std::span<const QuickMessage> catalog();   // QC_CATALOG: what the eight places can hold
    static std::span<const std::string_view> default_slots();
    static std::vector<QuickItem> qc_items();   // on the wheel now
    void open_wheel(bool by_pad = false);       // by_pad: the wheel also offers the line for typing
    void close_wheel();                         // sends what is pointed at
    void force_hide_wheel();                    // sends nothing
    bool wheel_open() const;

private:
    static constexpr size_t MOST_LINES = 200;
    static constexpr int MOST_UNREAD = 99, COOLDOWN_MS = 1500;

    void _on_gmsg(const std::string& raw);
    // Adds a message to the log, and shows a toast while the log can't be read
    void _say(const Markup& line, bool own = false);
    Control& _build_chat(Control& to);
    void _build_dock(Control&), _build_phone_panel(Control&);
    void _apply(bool animate), _refresh_watching(), _update_unread();
    void _on_picked(const QuickItem&);

    MainScreen& _main;
    std::deque<Markup> _lines;
    int _unread = 0, _tab = 0;
    bool _open = false;
    Vec2 _strip_corner;
    int64_t _picked_ms = -COOLDOWN_MS;
    Soon _watchers{this, [this] { _refresh_watching(); }};

    Weak<Control> _drawer, _chat_page, _watching_page;   // the dock's open part, or the phone's panel
    Weak<Button> _rail, _toggle;                         // toggle: of the phone's panel
    Weak<Control> _pip;
    Weak<Label> _pip_count;
    Weak<Toggle> _tabs[2];
    Weak<Column> _watching;
    Weak<RichText> _log;
    Weak<TextField> _input;
    Weak<Control> _type_bar;
    Weak<QuickChat> _wheel;
};
