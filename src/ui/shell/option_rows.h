// What lists of settings are made of: a row for an option of the table, one that is pressed as a whole, one with a
// button of its own. What a row shows follows its option, whoever changes it.
#pragma once
#include "core/option_table.h"
#include "platform/controls/controls.h"

class Shell;

void add_option_row(Control& to, Shell&, const OptionRow&);            // lists lead to a page of their own
Button& add_setting(Control& to, Text label, Text hint, Text value);   // what is set stands at the right
Button& add_action(Control& to, Text label, Text hint, Text action);   // gives its button

struct OptionGroup {
    const char *key, *title, *blurb;
};
std::vector<OptionGroup> option_groups();   // that this build has
