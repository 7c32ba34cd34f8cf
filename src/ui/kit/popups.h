// Opens pop-ups over the screens, each above all that are open already. Keys and pads stay inside the topmost one, and
// Back closes it.
//
//     Dialog& dialog = main.popups->make_dialog("HOST A GAME", Palette->NEON_CYAN);
//     dialog.content().add<TextField>(...);
//     dialog.button("Start", Palette->NEON_CYAN).pressed.connect(&dialog, [&dialog] { ...; dialog.remove(); });
//
// A change of theme or language closes all pop-ups. Actions that wait in after_dialogs() stay.
#pragma once
#include "base/signals.h"
#include "ui/kit/dialog.h"

class Popups : public Owner {
public:
    explicit Popups(Control& main);   // pop-ups become children of `main`

    Dialog& make_dialog(Text title, Color accent, Action<> on_close = {}, bool modal = true);
    // A message with the button "Got it" (popups_info.cpp). The heading may begin with an emoji. `preview` adds
    // controls between heading and text.
    using Fill = std::function<void(Control& to)>;
    Popup& show_info_popup(Text heading, Text body, const Fill& preview = {});
    // Back counts as "no"
    Dialog& ask(Text title, Text question, Text yes, Action<> on_yes, Text no = "Cancel", Action<> on_no = {});

    // Opens a pop-up of another class, such as a card or a ceremony. `level`: its least level, from `Layer`; 0: above
    // all that is open.
    template <class T, class... A> T& open(int level, A&&... args) {
        T& popup = _main.add<T>(std::forward<A>(args)...);
        _opened(popup, level);
        return popup;
    }

    Popup* top() const;   // what is drawn on top; null: none is open
    bool any_open() const { return top(); }
    bool back();                      // what the player's Back does; false: there was nothing to close
    void close_all();                 // for a new theme or language; asks no may_close()
    void after_dialogs(Owner*, Fn);   // calls the function at once, or when the last pop-up has closed

private:
    void _opened(Popup&, int level);
    void _look_after_waiting();
    Control& _main;
    std::vector<Weak<Popup>> _open;   // in the order of opening
    std::vector<Action<>> _waiting;
    Wait _look;
};
Panel& preview_frame(Control& to);   // a dark frame for the preview of an info pop-up
