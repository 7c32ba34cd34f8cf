// The rooms of the present server: kept, sorted, refreshed, and shown as the lobby's column. Changes rooms.
#pragma once
#include "base/signals.h"
#include "net/net_state.h"

class MainScreen;
class Control;

class ChannelList : public Owner {
public:
    explicit ChannelList(MainScreen&);
    void join(const std::string& room);            // "name" or "#name"; for the player: says so and clears the chat
    void refresh();
    void build(Control&) {}                        // the rows, in the lobby's column for them; anew with each rebuild of the screens
    std::string current;                           // the room we are in, without "#"
    Signal<> changed, room_changed;

private:
    MainScreen& _main;
};
