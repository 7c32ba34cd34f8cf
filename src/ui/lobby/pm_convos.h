// Private conversations. Each has a tab beside the tab of the room's chat, and a page that replaces the chat. A
// conversation lasts until the player closes it or the connection ends for good; a rebuild of the screens doesn't end
// it.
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
    Control& build_pages(Control& to);    // returns the page for the room's chat
    void open(const std::string& nick);   // opens the lobby with this conversation
    void close(const std::string& key);
    void close_all();
    void show(const std::string& key);   // empty: the room's chat
    void show_last();

    // A conversation, or the room's chat, was opened: a screen that has borrowed the chat has to show it
    Signal<> opened;
    // The partner whose conversation is open, by person_key(); empty: the room's chat is open
    const std::string& shown() const { return _shown; }
    void note_room_item();   // to be called for each new line in the room: the tab shows how many are unread
    void refresh() { _refresh.ask(); }   // to be called after another screen has borrowed the chat
    bool possible() const;               // true: the server has private messages
    int unread(const std::string& nick) const;
    int unread() const;                // unread messages in all conversations
    std::string unread_from() const;   // the author of the newest unread message; empty: there is none

    void send(const std::string& typed);   // sends to the open conversation's partner; a sticker is a tag in the text
    std::string* written();                // the half-written line for this partner; null: the room's chat is open
    void tell_typing() const;
    std::string typing_partner() const;               // the open conversation's partner while he is typing; else empty
    void set_online(const std::string& nick, bool);   // a player has entered or left the room

private:
    class Reactions;
    struct Convo;
    Convo* _find(const std::string& key) const;
    Convo& _ensure(const std::string& nick);
    bool _server_wide() const;   // true: messages also reach players in other rooms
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
    std::vector<std::unique_ptr<Convo>> _convos;   // the first opened one first
    std::string _shown;
    int _room_unread = 0;                  // lines that came in the room while a private conversation is open
    std::map<std::string, int> _avatars;   // portraits of partners in other rooms, by key
    Soon _refresh{this, [this] { _fill_tabs(); }};

    Weak<Control> _tabs_area, _tabs, _pages, _room_page, _nobody, _reply_chip;
    Weak<RichText> _reply_words;
};
