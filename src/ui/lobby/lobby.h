// The classic lobby, where players wait between two rounds: chat, players, standings and rooms, in the layout that the
// player has chosen. This class creates the layout and the room's buttons; each part then adds its own controls.
//
// lobby.cpp         the layouts
// lobby_parts.cpp   the parts of every layout
#pragma once
#include "platform/controls/controls.h"
#include "ui/kit/screen.h"
#include "ui/play/room_controls.h"

class MainScreen;
class RoomNotes;
class SearchBar;
class MarqueeLabel;

class Lobby : public Screen {
public:
    enum Layout { columns, grouped, tabs_below, tabs_above, icon_tabs };   // the values of Settings->partyline_style
    enum Page { room_chat, players, private_chats, winlist, rooms, PAGES };

    explicit Lobby(MainScreen&);
    ~Lobby() override;
    void build(Control& panel) override;
    void opened() override;
    bool back() override;
    float scale() const override;
    bool fits_window() const override;

    const std::unique_ptr<RoomNotes> notes;   // topic, pinned message, who is typing
    const std::unique_ptr<SearchBar> search;

    bool no_channels = false;   // the server has only one room
    void show(Page);            // does nothing in layouts without tabs
    void show_room_chat();      // leaves other pages and private conversations
    bool has_tabs() const { return _layout >= tabs_below && !_chat_lent; }
    Page page() const { return _page; }
    void refresh() { _refresh.ask(); }   // updates the numbers on tabs, and the buttons

    void ask_for_team();

    // The game has only one chat panel. Another screen may borrow it, with its half-written text and its scroll
    // position.
    void lend_chat(Control& to);
    void take_chat_back();
    bool chat_is_lent() const { return _chat_lent; }

private:
    // lobby.cpp
    void _build_columns(Control& to);
    void _build_grouped(Control& to);
    void _build_tabbed(Control& to, Page open);
    void _add_standings(Control& to);
    void _fold_standings(bool);
    void _show_standings(Page);
    void _refresh_tabs();
    void _refresh_rooms();
    bool _has_rooms() const;
    static Layout _wanted_layout();   // upright phones always get tabs

    // lobby_parts.cpp
    Control& _add_chat(Control& to);
    void _add_head(Control& to);
    void _dress_chat();
    Control& _add_players(Control& to);
    Control& _add_winlist(Control& to);
    Control& _add_rooms(Control& to);
    void _add_controls(Control& to);
    void _refresh_controls();
    void _refresh_winlist();
    void _refresh_head();

    MainScreen& _main;
    Page _page = room_chat;
    bool _folded = false;   // the standings are folded

    bool _chat_lent = false;

    // build() sets all of these anew
    Weak<Panel> _chat;
    std::optional<Box> _chat_box;
    Weak<Control> _chat_home, _chat_head, _chat_controls, _chat_spectrum;
    Layout _layout = grouped;
    bool _upright = false;   // built for an upright phone
    Control *_areas[PAGES]{}, *_standings = nullptr, *_rail = nullptr;
    Toggle* _tabs[PAGES]{};
    Split *_outer = nullptr, *_inner = nullptr;
    Control* _people = nullptr;   // the right column of the layout `grouped`
    Button *_fold = nullptr, *_start = nullptr, *_ready = nullptr, *_seat = nullptr;
    Label *_ready_line = nullptr, *_server = nullptr, *_address = nullptr, *_unread = nullptr;
    RichText* _winlist = nullptr;
    MarqueeLabel* _title = nullptr;
    Soon _refresh{this, [this] { _refresh_controls(), _refresh_rooms(), _refresh_tabs(); }};
};
