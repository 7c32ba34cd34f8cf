// Private conversations: each has a tab beside that of the room's chat and a page that lies over it. They last until
// the player closes them or the connection ends for good, through every rebuild of the screens.
//
// pm_convos.cpp         what is sent and received
// pm_convos_tabs.cpp    tabs and pages
#pragma once
#include "base/signals.h"
#include "platform/controls/controls.h"
#include "ui/lobby/chat_record.h"
#include <deque>
#include <memory>
#include <vector>

class MainScreen;
class ChatRows;

class PmConvos : public Owner {
public:
    static constexpr size_t MOST_LINES = 300;
    static constexpr int TYPING_MS = 4500;
    explicit PmConvos(MainScreen&);
    ~PmConvos() override;

    void build_tabs(Control& to), build_reply(Control& to);
    Control& build_pages(Control& to);    // gives that of the room's chat
    void open(const std::string& nick);   // for the player: shows it, in the room's screen
    void close(const std::string& key), close_all();
    void show(const std::string& key), show_last();

    Signal<> opened;   // for the player: whoever shows the chat brings it into sight
    // Whose is on the screen, as ChatView::key_of(); empty: the room's chat
    const std::string& shown() const { return _shown; }
    void note_room_item();                // somebody wrote in the room: its tab counts what isn't seen
    void refresh() { _refresh_tabs(); }   // the chat stands elsewhere
    bool possible() const;                // this server carries private messages
    int unread(const std::string& nick) const;
    int unread() const;                // in all of them
    std::string unread_from() const;   // whose latest one isn't read; empty: nobody's

    void send(const std::string& typed);   // to the one on the screen; raw: stickers too
    void tell_typing() const;
    std::string typing_partner() const;               // of the one on the screen; empty: he isn't
    void set_online(const std::string& nick, bool);   // he came into our room, or left it

private:
    class Reactions;
    struct Convo;
    Convo* _find(const std::string& key) const;
    Convo& _ensure(const std::string& nick);
    bool _server_wide() const;   // messages reach players in other rooms
    bool _on_screen(const Convo&) const;

    // pm_convos.cpp
    void _on_message(const std::string& nick, const std::string& text, bool action);
    void _add(Convo&, ChatEntry), _say(Convo&, const Markup&);
    void _add_said(Convo&, const std::string& nick, const std::string& text, bool action);
    void _reply_to(const std::string& nick, const std::string& text), _drop_reply();

    // pm_convos_tabs.cpp
    void _refresh_tabs(), _build_page(Convo&), _come_into_sight(const std::string& key);
    Button& _add_tab(const std::string& key, const std::string& text, int unread, bool closable);

    MainScreen& _main;
    std::vector<std::unique_ptr<Convo>> _convos;   // in the order in which they were opened
    std::string _shown;
    int _room_unread = 0;                  // since a conversation is on the screen
    std::map<std::string, int> _avatars;   // that the server told of partners, by key
    Quote _reply;

    Weak<Control> _tabs_area, _tabs, _pages, _room_page, _nobody, _reply_chip;
    Weak<RichText> _reply_words;
};
