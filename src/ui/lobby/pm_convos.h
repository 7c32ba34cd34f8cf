// Private conversations, each a tab of the chat beside that of the room.
#pragma once
#include "base/owner.h"
#include <string>

class MainScreen;
class Control;

class PmConvos : public Owner {
public:
    explicit PmConvos(MainScreen&);
    void open(const std::string& nick);
    void close_all();

    const std::string& shown() const { return _shown; }   // whose is on the screen, as ChatView::key_of(); empty: the room's chat
    void note_room_item();                         // somebody wrote in the room: its tab counts what isn't seen
    void send(const std::string& text);            // to the one on the screen; raw: stickers too
    bool possible() const;                         // this server carries private messages
    int unread(const std::string& nick) const;

private:
    MainScreen& _main;
    std::string _shown;
};
