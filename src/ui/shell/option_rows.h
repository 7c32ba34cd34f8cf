// The rows of settings pages: for an option of the table, for a setting that opens at a press, and for an action with a
// button. A row always shows the present value of its option.
#pragma once
#include "core/option_table.h"
#include "platform/controls/controls.h"

class Shell;

// An option with a list of values opens a page to choose from
void add_option_row(Control& to, Shell&, const OptionRow&);
Button& add_setting(Control& to, Text label, Text hint, Text value);   // the value stands on the right
Button& add_action(Control& to, Text label, Text hint, Text action);   // returns the button

struct OptionGroup {
    const char *key, *title, *blurb;
};
std::vector<OptionGroup> option_groups();   // only groups that this build has
