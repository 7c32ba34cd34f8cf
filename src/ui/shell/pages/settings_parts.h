// Rows of the settings pages that belong to no option: rows with a button for an action, and rows for keys.
#pragma once
#include "core/option_table.h"

class Control;
class Options;
class Shell;

struct ActionRow {
    std::string_view group;
    const char *label, *action, *hint;   // the action may have a %d for `count`
    void (*act)(Shell&);
    bool (*there)() = nullptr;       // whether the row exists now; null: always
    const char* section = nullptr;   // caption above this row; null: the row belongs to the section before
    int (*count)() = nullptr;
    bool (*idle)(const Options&) = nullptr;   // true while the action has nothing to do

    bool shown() const { return !there || there(); }
};
std::span<const ActionRow> action_rows();   // in the order of the pages
void add_action_row(Control& to, Shell&, const ActionRow&);

struct KeySection {
    const char* title;
    std::vector<std::string> actions;
};
std::vector<KeySection> key_sections();   // for the keyboard
// Warns while another action has the same key
void add_key_row(Control& to, Shell&, const std::string& action, bool pad = false);
void add_about(Control& to, Shell&);
void add_update_state(Control& to, Shell&);
