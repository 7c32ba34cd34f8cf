// The rooms of the present server, and the one that we are in: asks for them, watches starred ones, changes rooms, and
// shows them as the lobby's column. The rooms themselves are Net->channels.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "ui/connect/channel_alerts.h"

class MainScreen;
class Control;

class ChannelList : public Owner {
public:
    explicit ChannelList(MainScreen&);
    void join(const std::string& room);   // "name" or "#name"; we are there when the server says so
    void refresh();                       // now, and on servers that don't tell of changes every few seconds
    // The rows, in the lobby's column for them; anew with each rebuild of the screens
    void build(Control& holder);
    Signal<> changed;

    // From a line of a server that tells it in words alone: "You have joined #pure". Empty: no such line
    static std::string room_in(const std::string& line, const std::string& our_nick);

private:
    static constexpr int REFRESH_MS = 8000, OWN_ROOM_MS = 2500;
    void _on_list();
    bool _needs_asking() const;

    MainScreen& _main;
    ChannelAlerts _alerts;
    Wait _refresh, _own_room;
    bool _asked_own_room = false;   // in this connection
};
