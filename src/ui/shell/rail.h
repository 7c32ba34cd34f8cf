// The shell's large buttons, one for each page: a column on the left, or a line at the bottom on phones. The open
// page's button is lit.
#pragma once
#include "platform/controls/controls.h"

class Shell;

class Rail : public Control {
public:
    explicit Rail(Shell&);
    void set_open(bool, bool moves = true);   // moves: a rail on the left slides in or out
    bool open() const { return _open; }
    void keep_clear(float foot);   // leaves this height free at the rail's lower end, where something else stands
    Control* lit() const;          // the open page's button

protected:
    float measure_width() const override, measure_height(float width) const override;
    void arrange() override;

private:
    Shell& _shell;
    Panel& _panel;
    ScrollArea& _scroll;
    Control* _buttons;
    bool _open = true;
    float _out = 1;   // how far the rail has slid in, 0 to 1
    Wait _slide;
};
void add_rail_grip(Control& to, Rail&, bool below);   // marks where a finger pulls the rail in or out
