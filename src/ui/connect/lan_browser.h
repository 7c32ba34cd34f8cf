// The dialog with the games that other devices on the local network host.
#pragma once
#include "net/lan_scan.h"
#include "ui/kit/popups.h"

class LanBrowser : public Owner {
public:
    static void open(Popups&, Action<ServerAddress> pick);   // the dialog closes when the player picks a game
    LanBrowser(Dialog&, Action<ServerAddress> pick);         // lives as long as the dialog

private:
    void _scan();
    void _show(const LanScan::Found&);

    Dialog& _dialog;
    Action<ServerAddress> _pick;
    LanScan _scanner;
    Label* _status;
    Column* _list;
    int _found = 0;
};
