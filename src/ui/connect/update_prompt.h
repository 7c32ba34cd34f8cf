// The dialog that offers a new version, shows its download and ends with a restart. UpdateOffer decides what the dialog
// shows and when.
#pragma once
#include "core/update_offer.h"
#include "ui/kit/popups.h"

class MainScreen;

class UpdatePrompt : public Owner {
public:
    explicit UpdatePrompt(MainScreen&);
    void offer() { _offer.offer(); }   // called when the check at the program's start has found a new version

private:
    void _open();
    void _render();
    void _add_buttons();
    void _close(bool put_off);

    MainScreen& _main;
    UpdateOffer _offer;
    UpdateOffer::Step _step{};   // the step whose buttons are shown

    Weak<Dialog> _dialog;   // the dialog, and the controls in it:
    Label* _message = nullptr;
    Progress* _bar = nullptr;
    Column* _choices = nullptr;
};
