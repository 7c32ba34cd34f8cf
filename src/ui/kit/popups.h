// Everything that opens over the screens, one above the other: each lies over all that is open when it opens, keys and
// pads stay inside the topmost one, and Back closes what is drawn on top.
//
//     Dialog& dialog = main.popups->make_dialog("HOST A GAME", Palette->NEON_CYAN);
//     dialog.content().add<TextField>(...);
//     dialog.button("Start", Palette->NEON_CYAN).pressed.connect(&dialog, [&dialog] { ...; dialog.remove(); });
//
// A change of theme or language closes them all; what waits in after_dialogs() stays.
#pragma once
#include "base/signals.h"
#include "ui/kit/dialog.h"

class Popups : public Owner {
public:
    explicit Popups(Control& main);   // they become its children

    Dialog& make_dialog(Text title, Color accent, Action<> on_close = {}, bool modal = true);
    // popups_info.cpp: one message and "Got it". The heading may begin with an emoji. `preview` adds what stands
    // between both.
    using Fill = std::function<void(Control& to)>;
    Popup& show_info_popup(Text heading, Text body, const Fill& preview = {});
    // no: Back too
    Dialog& ask(Text title, Text question, Text yes, Action<> on_yes, Text no = "Cancel", Action<> on_no = {});

    // A layer of its own kind: a card, a ceremony. `level`: one of Layer, at least; 0: over all that is open.
    template <class T, class... A> T& open(int level, A&&... args) {
        T& popup = _main.add<T>(std::forward<A>(args)...);
        _opened(popup, level);
        return popup;
    }

    Popup* top() const;   // what is drawn on top; null: none is open
    bool any_open() const { return top(); }
    bool back();                      // as the player's Back; false: there was nothing to close
    void close_all();                 // for a new theme or language, without asking anybody
    void after_dialogs(Owner*, Fn);   // at once, or when the last one has closed

private:
    void _opened(Popup&, int level);
    void _look_after_waiting();
    Control& _main;
    std::vector<Weak<Popup>> _open;   // in the order of opening
    std::vector<Action<>> _waiting;
    Wait _look;
};
Panel& preview_frame(Control& to);   // dark, for what an info pop-up shows
