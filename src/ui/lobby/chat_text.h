// A chat text with working links. A link that leaves the game first asks the player.
#pragma once
#include "platform/controls/controls.h"

class MainScreen;

class ChatText : public RichText {
public:
    ChatText(MainScreen&, Markup, Overflow = Overflow::wrap);

private:
    void _light(const std::string& link);   // lights up the link of a room under the pointer
    Markup _words;
};
void follow_link(MainScreen&, const std::string& target);   // "https://...", "chan:PURE", "cmd:/vote 2"
Markup on_theme(Markup);           // changes a text's colours, which are made for dark themes, on light themes
Skin chat_skin(float scale = 1);   // for all controls with chat texts
