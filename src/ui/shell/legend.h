// Explains the pad's buttons at the foot of the shell. Visible only while a pad is in use.
#pragma once
#include "platform/controls/controls.h"

class Shell;

class Legend : public Panel {
public:
    explicit Legend(Shell&);

private:
    void _show();
    Shell& _shell;
    bool _by_pad = false;
};
