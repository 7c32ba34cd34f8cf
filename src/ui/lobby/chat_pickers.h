// Small windows for emoji, stickers, and the quick commands of a right click. A press beside such a window closes it.
#pragma once
#include "ui/kit/picker_popup.h"

class MainScreen;

// chosen: gets the emoji's index in Protocol::REACTIONS
void open_emoji_picker(MainScreen&, Control& anchor, Action<int> chosen);
void open_sticker_picker(MainScreen&, Control& anchor, Action<int> chosen);   // index in CosmeticStore::STICKERS
void show_partyline_menu(MainScreen&, Vec2 at);
