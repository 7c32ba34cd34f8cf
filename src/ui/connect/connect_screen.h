// The classic front menu: one card with the first choices, from QUICK PLAY to EXIT.
#pragma once
#include "platform/controls/controls.h"
#include "ui/kit/screen.h"

class MainScreen;

class ConnectScreen : public Screen {
public:
    explicit ConnectScreen(MainScreen&);
    void build(Control& panel) override;
    void opened() override;
    float scale() const override;
    void open_connect_dialog();   // server, port, mode and nick

private:
    void _add_entries(Control& to);
    void _add_corner(Control& to);
    void _follow_pads();
    void _show_status();

    MainScreen& _main;
    Weak<Button> _quick;
    Weak<Label> _status;
    Weak<Control> _pad_hint;
};
