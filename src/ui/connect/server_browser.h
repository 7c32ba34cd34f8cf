// The dialog with the public list of servers.
#pragma once
#include "ui/connect/server_list.h"
#include "ui/kit/popups.h"

class ServerBrowser : public Owner {
public:
    static void open(Popups&, Action<ListedServer> pick);   // the dialog closes when the player picks a server
    ServerBrowser(Dialog&, Action<ListedServer> pick);      // lives as long as the dialog

private:
    void _show();
    Dialog& _dialog;
    Action<ListedServer> _pick;
    ServerList _list;
    Label* _status;
    Column* _rows;
};
