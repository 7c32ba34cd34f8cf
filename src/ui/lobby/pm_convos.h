// Private conversations. Each has a tab beside that of the room's chat, and a page that takes the chat's place. They last
// until the player closes them or the connection ends for good; a rebuild of the screens keeps them.
//
// pm_convos.cpp         messages that are sent and received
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

    void build_tabs(Control& to);
    void build_reply(Control& to);
    Control& build_pages(Control& to);    // answers with the page of the room's chat
    void open(const std::string& nick);   // leads the player to the lobby and shows the conversation there
    void close(const std::string& key);
    void close_all();
    void show(const std::string& key);   // empty: the room's chat
    void show_last();

    Signal<> opened;   // also the room's chat, by its notices: the screen that has borrowed it brings it into sight
    // The partner on the screen, by person_key(); empty: the room's chat is
    const std::string& shown() const { return _shown; }
    void note_room_item();               // a line came in the room; its tab counts those that the player doesn't see
    void refresh() { _refresh.ask(); }   // after another screen has borrowed the chat
    bool possible() const;               // the server carries private messages
    int unread(const std::string& nick) const;
    int unread() const;                // in all conversations
    std::string unread_from() const;   // the author of the newest unread message; empty: there is none

    void send(const std::string& typed);   // to the partner on the screen; stickers are tags in the text
    std::string* written();                // the half-written line to that partner; null: the room's chat is there
    void tell_typing() const;
    std::string typing_partner() const;               // the partner on the screen, while typing; else empty
    void set_online(const std::string& nick, bool);   // a player has entered or left the room

private:
    class Reactions;
    struct Convo;
    Convo* _find(const std::string& key) const;
    Convo& _ensure(const std::string& nick);
    bool _server_wide() const;   // messages reach players in other rooms
    bool _on_screen(const Convo&) const;

    // pm_convos.cpp
    void _on_message(const std::string& nick, const std::string& text, bool action);
    void _add(Convo&, ChatEntry);
    void _say(Convo&, const Markup&);
    void _add_said(Convo&, const std::string& nick, const std::string& text, bool action, const Quote& = {});
    void _reply_to(const std::string& nick, const std::string& text);
    void _show_reply();

    // pm_convos_tabs.cpp
    void _fill_tabs();
    void _build_page(Convo&);
    void _come_into_sight(const std::string& key);
    void _show_lobby();
    Button& _add_tab(const std::string& key, const std::string& text, int unread, bool closable);

    MainScreen& _main;
    std::vector<std::unique_ptr<Convo>> _convos;   // in the order in which they were opened
    std::string _shown;
    int _room_unread = 0;                  // lines in the room while a conversation is on the screen
    std::map<std::string, int> _avatars;   // portraits of partners in other rooms, by key
    Soon _refresh{this, [this] { _fill_tabs(); }};

    Weak<Control> _tabs_area, _tabs, _pages, _room_page, _nobody, _reply_chip;
    Weak<RichText> _reply_words;
};
