// A piece of chat on the screen: its links lead somewhere, after a question when that is out of the game.
#pragma once
#include "platform/controls/controls.h"

class MainScreen;

class ChatText : public RichText {
public:
    ChatText(MainScreen&, Markup, Overflow = Overflow::wrap);

private:
    void _light(const std::string& link);   // a room's name under the pointer
    Markup _words;
};
void follow_link(MainScreen&, const std::string& target);   // "https://...", "chan:PURE", "cmd:/vote 2"
Markup on_theme(Markup);           // the program's colours are made for dark grounds: others on light ones
Skin chat_skin(float scale = 1);   // of all that shows chat
