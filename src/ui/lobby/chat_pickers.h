// Small windows beside the button that opened them: emoji, stickers, and the quick commands of a right click. A press beside them closes them.
#pragma once
#include "ui/frame/dialog.h"

class MainScreen;

class PickerPopup : public Popup {
public:
    PickerPopup(Control& anchor, const Box&);      // over the anchor, or under it
    PickerPopup(Vec2 at, const Box&);              // its corner, as long as there is room
    Panel& card;

protected:
    void arrange() override;

private:
    Weak<Control> _anchor;
    Vec2 _at;
};
void open_emoji_picker(MainScreen&, Control& anchor, Action<int> chosen);     // tells the place in Protocol::REACTIONS
void open_sticker_picker(MainScreen&, Control& anchor, Action<int> chosen);   // in CosmeticStore::STICKERS
void show_partyline_menu(MainScreen&, Vec2 at);
