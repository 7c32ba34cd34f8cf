// The classic front menu.
#pragma once
#include "ui/frame/screen.h"

class MainScreen;

class ConnectScreen : public Screen {
public:
    explicit ConnectScreen(MainScreen&);
    void build(Control& panel) override;
    bool back() override;
    void open_connect_dialog();                    // server, port, mode and nick

private:
    MainScreen& _main;
};
