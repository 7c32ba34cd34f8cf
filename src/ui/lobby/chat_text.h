// Chat text on the screen with links that work. Before a link leaves the game, the player is asked.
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
Markup on_theme(Markup);           // readable on light themes, too: the game's notes have colours for dark ones
Skin chat_skin(float scale = 1);   // for every control with chat in it
