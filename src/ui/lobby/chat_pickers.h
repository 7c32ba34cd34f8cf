// Small windows beside the button that opened them: emoji, stickers, and the quick commands of a right click. A press
// beside them closes them.
#pragma once
#include "ui/kit/picker_popup.h"

class MainScreen;

// Tells the place in Protocol::REACTIONS
void open_emoji_picker(MainScreen&, Control& anchor, Action<int> chosen);
void open_sticker_picker(MainScreen&, Control& anchor, Action<int> chosen);   // in CosmeticStore::STICKERS
void show_partyline_menu(MainScreen&, Vec2 at);
