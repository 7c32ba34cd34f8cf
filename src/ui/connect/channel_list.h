// Keeps the server's list of rooms (Net->channels) and the player's own room up to date, joins rooms, and builds the
// lobby's column of rooms.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "ui/connect/channel_alerts.h"

class MainScreen;
class Control;

class ChannelList : public Owner {
public:
    explicit ChannelList(MainScreen&);
    void join(const std::string& room);   // "name" or "#name"; the room changes once the server says so
    void refresh();   // asks the server soon. Servers that don't tell of changes are asked every few seconds anyway
    // The lobby's column of rooms; called again with each rebuild of the screens
    void build(Control& holder);
    Signal<> changed;

    // The player's room, from a server's line like "You have joined #pure"; empty for other lines
    static std::string room_in(const std::string& line, const std::string& our_nick);

private:
    // Pauses between questions: each needs a connection of its own, and a server may change the player's room without
    // end
    static constexpr int REFRESH_MS = 8000, OWN_ROOM_MS = 2500, PAUSE_MS = 100;
    void _on_list();
    bool _needs_asking() const;

    MainScreen& _main;
    ChannelAlerts _alerts;
    Wait _refresh, _own_room, _ask_rooms, _ask_people;
    bool _asked_own_room = false;   // the server was asked for the player's room in this connection
};
