// The shell's large buttons, one a page: a column at the left, or a line below on phones. The page that shows is lit.
#pragma once
#include "platform/controls/controls.h"

class Shell;

class Rail : public Control {
public:
    explicit Rail(Shell&);
    void set_open(bool, bool moves = true);   // moves: a rail at the left slides
    bool open() const { return _open; }
    void keep_clear(float foot);   // height at the rail's lower end that something else covers
    Control* lit() const;          // the button of the page that shows

protected:
    float measure_width() const override, measure_height(float width) const override;
    void arrange() override;

private:
    Shell& _shell;
    Panel& _panel;
    ScrollArea& _scroll;
    Control* _buttons;
    bool _open = true;
    float _out = 1;   // how far it has slid, 0 to 1
    Wait _slide;
};
void add_rail_grip(Control& to, Rail&, bool below);   // marks where a finger pulls the rail in or out
