// When the player hears of an update, and what the prompt says and offers at each step. A version is offered once a
// run, never to a player who is busy, and not again once it was put off. The dialog itself belongs to the screens: it
// opens at `show`, is filled anew at each `changed` of the updater, and tells close().
#pragma once
#include "core/updater.h"

class UpdateOffer : public Owner {
public:
    // full: the update is a download in the browser; in the other steps it is installed in place
    enum class Step { ask, busy, done, error, full };

    explicit UpdateOffer(Updater&);
    std::function<bool()> player_is_busy = [] { return false; };   // plays or writes; the main screen knows
    Signal<> show;
    bool open = false;   // from `show` to close()

    void offer();   // after the updater's plan() at the start
    Step step() const;
    std::string message() const;
    std::string note() const;          // small, below the buttons; mostly empty
    std::string action_text() const;   // of the first button; empty: no buttons at all. The second one is "Later"
    bool act();                        // the first button; true: the dialog closes
    void close(bool put_off);          // put_off: by "Later" or an act() that closes, not by the close button

private:
    void _show_when_free();

    Updater& _updater;
    bool _pending = false, _told_installed = false;
    std::string _offered;   // version
    Wait _tries;
};
