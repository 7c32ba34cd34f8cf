// Rows of the settings' pages that belong to no option: those with a button that does something, and those for keys.
#pragma once
#include "core/option_table.h"

class Control;
class Options;
class Shell;

struct ActionRow {
    std::string_view group;
    const char *label, *action, *hint;   // the action may have a %d for `count`
    void (*act)(Shell&);
    bool (*there)() = nullptr;       // null: always
    const char* section = nullptr;   // caption above this row; null: the section goes on
    int (*count)() = nullptr;
    bool (*idle)(const Options&) = nullptr;   // there is nothing to do now

    bool shown() const { return !there || there(); }
};
std::span<const ActionRow> action_rows();   // in the order of the pages
void add_action_row(Control& to, Shell&, const ActionRow&);

struct KeySection {
    const char* title;
    std::vector<std::string> actions;
};
std::vector<KeySection> key_sections();   // of the keyboard
// Warns while another action has the same key
void add_key_row(Control& to, Shell&, const std::string& action, bool pad = false);
void add_about(Control& to, Shell&);
void add_update_state(Control& to, Shell&);
